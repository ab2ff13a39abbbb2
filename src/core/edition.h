#pragma once

// How a person's registration number is kept: the number alone, or a section letter with a number of its own.
enum class Numerazione { Collegio, CollegioConLettera, Sezione, SezioneDoppia };

// One kind of order: its words, and what its register keeps. The program's file name selects it.
struct Edizione
{
    QString codice; // upper case: TESSAVORNE
    QString titoloEnte; // Ordine, Collegio, Consiglio
    QString professione;
    QString professioneF;
    QString professionisti;
    QString professionistiBreve;
    QString titoloBreve;
    QString siglaTipoOrdine; // picks the orders of the same kind in ElencoOrdini
    Numerazione numerazione = Numerazione::Collegio;
    bool praticantiPerSezione = false; // trainees are numbered within their section
    bool dirittiPerArea = false; // rights stand per area in the table sicurezza, not in the role

    static const std::vector<Edizione> &tutte();
    static const Edizione &trova(const QString &nomeProgramma); // the base edition for an unknown name
    // The programs PROTOCOLLO and VEKMAILPEC serve every kind of order: their words are those of the register they
    // open.
    static Edizione perRegistro(const QString &nomeProgramma, const QString &registro);
    static bool soloUnaFunzione(const QString &nomeProgramma);

    bool e(std::initializer_list<QStringView> codici) const
    {
        return std::ranges::find(codici, codice) != codici.end();
    }
    bool conSezioni() const { return numerazione == Numerazione::Sezione || numerazione == Numerazione::SezioneDoppia; }
    bool conLettera() const { return numerazione != Numerazione::Collegio; }

    QString nomeRegistro() const { return u"Ravi"_s; }
    QString il() const; // "Il ", "L'", "Lo " before the profession, as a sentence begins
    QString i() const; // "I ", "Gli " before the professionals
    QString del() const; // " del ", " dell'", " dello " before the profession
    QString dal() const; // "dal ", "dall'", "dallo " before the profession
    QString al() const; // "al ", "all'", "allo " before the profession
    QString dei() const; // "dei ", "degli " before the professionals
    QString delEnteDi(const QString &ordine) const; // del Collegio di PARMA; ordine may be the whole name
    // Another profession's register: "all'Ordine degli Avvocati", "al Registro ...", "all'Ravi Avvocati".
    static QString alRegistro(const QString &nome);
    QString nomeEnte() const; // Collegio dei Periti Industriali
    QString nomeEnteDi() const; // Collegio dei Periti Industriali della Provincia di
};
