#pragma once

#include "platform/documents/libreoffice.h"
#include "platform/documents/package.h"
#include "platform/sheets/sheet_reader.h"
#include "support/test_register.h"

struct RegistroAltri : RegistroProva
{
    using RegistroProva::RegistroProva;

    void esterno(int chiave, const QString &cognome, QVariantMap altro = {})
    {
        QVariantMap riga{{u"cd_matr"_s, chiave},   {u"cd_classe"_s, u"S"_s}, {u"ds_cognome"_s, cognome},
                         {u"ds_nome"_s, u"EVA"_s}, {u"cd_titolo"_s, 1},      {u"fl_spedizione"_s, u"2"_s}};
        riga.insert(altro);
        db.inserisci(u"simpatizzante"_s, riga);
    }
    void gruppo(int codice, const QString &nome, QVariantMap altro = {})
    {
        QVariantMap riga{
            {u"cd_gruppo"_s, codice}, {u"ds_descrizione"_s, nome}, {u"cd_tipo"_s, 2}, {u"fl_spedizione"_s, u"2"_s}};
        riga.insert(altro);
        db.inserisci(u"gruppi"_s, riga);
    }
    void componente(int gruppo, const QString &classe, int chiave)
    {
        db.esegui(u"INSERT INTO componenti (cd_gruppo, cd_classe, cd_matr) VALUES (?, ?, ?)"_s, gruppo, classe, chiave);
    }
    void solaLettura() { sessione.utente.livello = u"3"_s; }
    QString testo(const QString &sql) { return db.valore(sql).toString(); }

    // Answers the next file dialog.
    QString salvaCome(const QString &nome)
    {
        const QString percorso = sessione.cartelle.stampe() + nome;
        dialogo.scrivi(percorso);
        return percorso;
    }
};

// An exported .xls, read back; without columns when its sheet has another name.
inline Foglio foglioDi(const QString &xls, const QByteArray &nome)
{
    LibreOffice::converti(xls, xls + u'x');
    return Pacchetto(xls + u'x').leggi(u"xl/workbook.xml"_s).contains("name=\"" + nome + '"')
               ? Foglio::leggi(xls + u'x')
               : Foglio();
}
