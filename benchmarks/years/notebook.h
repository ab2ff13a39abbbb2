// What an office would write in a notebook of its own beside the program: who entered, left, owes and has paid. The
// checks compare the program with this. It knows nothing of the program's tables.
#pragma once

#include "story.h"

namespace Anni {

struct Svolta
{
    enum Tipo { Entra, Esce, Sospeso, Riprende };

    QDate giorno; // from which it counts
    Tipo tipo;
    bool elenco = false; // on the Elenco Speciale, not on the Ravi
    QDate fino = {}; // of a suspension; invalid: without end
    QString fatto = {}; // both halves of a passage have the same
    QDate deciso = {};
};

struct Dovuta
{
    qint64 chiave = 0;
    int anno = 0;
    qint64 centesimi = 0;
    qint64 abbuonato = 0;
    QDate fino = {};
    bool mora = false; // a late fee
};

struct Pagamento
{
    qint64 chiave = 0;
    int anno = 0;
    qint64 centesimi = 0;
    QDate giorno = {};
};

struct Persona
{
    QString sigla;
    int chiave = 0; // in the program; negative until he is registered
    QString cognome, nome, codiceFiscale;
    QString via = {}; // where he has moved to
    QString viaInLinea = {}; // ... as he has told the online service
    QString viaInArrivo = {}; // ... and the office has fetched it, but not yet looked at it
    QString pec = {}; // his certified address
    QDate nascita;
    bool donna = false;
    bool morto = false;
    QString domanda = {}; // the kind of application that waits for the council: enter, leave, return, pass
    bool domandaElenco = false;
    std::vector<Svolta> svolte = {};
    QString corso = {}; // of a trainee: IS, IN, PD, FP, CA; of a company: IS, SO, CA
    QStringList corsi = {}; // the trainee's earlier ones too
    QStringList componenti = {}; // who belongs to this group (G1) or practice (S1)
    QDate fineSospensione = {}; // of a trainee, as the council has set it
    QDate inizio = {}; // his practice
    QString professionista = {}; // with whom he practises
    bool promosso = false; // the exam
    std::vector<Dovuta> dovute = {};
    std::vector<Pagamento> pagamenti = {};

    bool iscritto() const { return sigla.startsWith(u'M'); }
    bool praticante() const { return sigla.startsWith(u'T'); }
    bool studio() const { return sigla.startsWith(u'S'); } // or a company
    QString classe() const { return iscritto() ? u"C"_s : praticante() ? u"P"_s : studio() ? u"A"_s : u"G"_s; }

    // IS, SO, CA, or nothing for who was never there.
    QString stato(bool elenco, QDate oggi) const
    {
        std::vector<Svolta> sue;
        std::ranges::copy_if(svolte, std::back_inserter(sue),
                             [&](const Svolta &svolta) { return svolta.elenco == elenco && svolta.giorno <= oggi; });
        std::ranges::stable_sort(sue, {}, &Svolta::giorno);
        if (sue.empty())
            return {};
        const Svolta &ultima = sue.back();
        if (ultima.tipo == Svolta::Esce)
            return u"CA"_s;
        const bool scaduta = ultima.fino.isValid() && ultima.fino < oggi;
        return ultima.tipo == Svolta::Sospeso && !scaduta ? u"SO"_s : u"IS"_s;
    }
    bool presente(bool elenco, QDate oggi) const
    {
        const QString adesso = stato(elenco, oggi);
        return adesso == u"IS" || adesso == u"SO";
    }
    bool attivo(QDate oggi) const { return presente(false, oggi) || presente(true, oggi); }
    // Since when he is on that register without a break.
    QDate dal(bool elenco, QDate oggi) const
    {
        QDate giorno;
        for (const Svolta &svolta : svolte)
            if (svolta.elenco == elenco && svolta.tipo == Svolta::Entra && svolta.giorno <= oggi)
                giorno = svolta.giorno;
        return giorno;
    }

    qint64 deve(int anno) const // less than nothing: he has paid too much
    {
        qint64 centesimi = 0;
        for (const Dovuta &dovuta : dovute)
            centesimi += dovuta.anno == anno ? dovuta.centesimi - dovuta.abbuonato : 0;
        for (const Pagamento &pagamento : pagamenti)
            centesimi -= pagamento.anno == anno ? pagamento.centesimi : 0;
        return centesimi;
    }
    qint64 pagato(int anno) const
    {
        qint64 centesimi = 0;
        for (const Pagamento &pagamento : pagamenti)
            centesimi += pagamento.anno == anno ? pagamento.centesimi : 0;
        return centesimi;
    }
    std::set<int> anni() const
    {
        std::set<int> tutti;
        for (const Dovuta &dovuta : dovute)
            tutti.insert(dovuta.anno);
        for (const Pagamento &pagamento : pagamenti)
            tutti.insert(pagamento.anno);
        return tutti;
    }
};

struct Scritto // an entry of the protocol
{
    QString sigla;
    int anno = 0;
    int numero = 0;
    QString tipo; // IN, OUT, INT
    QDate giorno;
    bool annullato = false;
    QString chi = {}; // wrote it or gets it
};

struct Taccuino
{
    std::map<QString, Persona> persone;
    std::vector<Scritto> scritti;
    std::vector<Scritto> iniziati; // not yet saved
    std::map<QString, QString> indice; // what the national index of addresses has been told: by tax code
    std::map<QString, QString> ministero; // the same for the Ministry's register: who is active there

    Persona *trova(const QString &sigla)
    {
        const auto trovata = persone.find(sigla);
        return trovata == persone.end() ? nullptr : &trovata->second;
    }
    std::vector<Persona *> tutte(const std::function<bool(const Persona &)> &quali)
    {
        std::vector<Persona *> alcune;
        for (auto &[sigla, persona] : persone)
            if (quali(persona))
                alcune.push_back(&persona);
        return alcune;
    }
};

} // namespace Anni
