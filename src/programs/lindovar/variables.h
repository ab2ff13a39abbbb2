#pragma once

// What one run prints: the keys of the variables file, under their own names.
struct Variabili
{
    QString ReportPathName;
    QString DbPathName; // every table of the report is read from it
    QString PdfPathName; // not empty: into this file, without a window
    bool StampaImmediata = false; // to the printer, without a window
    bool Debug = false; // write the list of sections and objects
    QString Formula; // read, used by nothing

    QString Section; // the section whose rows are looked at, and the one of the sub-report
    QString SectionSubReport;
    QString FieldCdMatr;
    QString FieldPicture;
    QString CartellaFoto; // empty: Tesserini, beside the folder of the report
    QString FieldProt;
    QString FieldData;
    QString FieldNumRec;

    QDate DataRegIni;
    QDate DataRegFin;
    int ProtIni = -1; // not given
    int ProtFin = -1;
    int NumRec = 0;
    QString Intestazione; // a formula's text: its quotes belong to it
    int CdMatr = 0;
    QString NrIscrizione; // a formula's text

    // Applies one line "key=value"; anything else in it is a comment. Throws when the value can't be read.
    void ImpostaVariabile(const QString &riga);
    // Applies a whole file, up to the first line at fault.
    void LeggiFileVariabili(const QString &percorso);
};
