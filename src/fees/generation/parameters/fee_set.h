#pragma once

#include "fees/common/subjects.h"

namespace Quote {

// A year, its subjects and their register.
struct Ambito
{
    int anno = 0;
    Soggetti soggetti = Soggetti::Albo;
    int nrAlbo = 0; // 0: every register

    // The columns that tb_quote, tb_quote_param and quote_param have in common.
    QVariantMap colonne() const;
    Condizione dove() const;
    // Its late-fee runs in tb_quote_mora. Only members have any.
    Condizione more() const;
};

enum class Modello { QuotaUnica, NuoviIscritti, Abilitazione, Suddivisa };
enum class Suddivisione { Nessuna, Tribunale, Sezione, StatoCassa, Categoria };
enum class DataIscrizione { Nessuna, Iscrizione, Prima, Anzianita };

// What the amount depends on.
struct Criteri
{
    bool quotaUnica = false;
    Suddivisione suddivisione = Suddivisione::Nessuna;
    bool nascita = false;
    DataIscrizione iscrizione = DataIscrizione::Nessuna;
    bool abilitazione = false;

    bool perIscrizione() const { return iscrizione != DataIscrizione::Nessuna; }
    bool perData() const { return nascita || perIscrizione(); }
    bool perChiave() const { return suddivisione != Suddivisione::Nessuna; }
    bool suddivide() const { return perChiave() || perData() || abilitazione; }
    Modello modello() const;
    bool operator==(const Criteri &) const = default;
};

// An amount for those registered within some years, or born beyond a day. A first year of 0 is no condition.
struct Agevolazione
{
    int dal = 0;
    int al = 0;
    QDate nascita;
    Euro importo;

    bool comprende(int anno) const { return dal > 0 && anno >= dal && anno <= al; }
};

struct RegoleAbilitazione
{
    int iscrittiDal = 0; // the reduced amount is for those registered from this year on ...
    int entroAnni = 0; // ... within so many years of their qualification
    int anniLaurea = 0; // graduates of so many years owe nothing; 0: all owe
    Euro maggiorazionePosta;
};

// A row of tb_quote: the yearly fee, net of the national council's share. Once stored it is never changed.
struct ParametriQuota
{
    Ambito ambito;
    QString tipo = u"P"_s; // P principal, S supplementary
    Criteri criteri;
    Euro importo;
    Euro ridotta;
    Agevolazione nuovi;
    Agevolazione senior;
    RegoleAbilitazione abilitazione;

    // Its row in tb_quote, and that of its run in quote_param.
    Condizione dove() const { return ambito.dove() + Condizione{u" AND tipo = ?"_s, {tipo}}; }
    QString descrizione() const;

    static ParametriQuota da(const Record &riga);
};

// The name of a register, "Tutti" for 0.
QString nomeAlbo(Database &db, int nrAlbo);

// The sets of some subjects in tb_quote.
Condizione diSoggetti(Soggetti soggetti);

// The stored set with the same scope and type.
std::optional<ParametriQuota> leggiParametri(Database &db, const ParametriQuota &cercati);
// False when there is one already.
[[nodiscard]] bool salvaParametri(Database &db, const ParametriQuota &parametri);
// With its own detail rows, and the late-fee runs that charged nobody. False when it is gone.
[[nodiscard]] bool eliminaParametri(Database &db, const ParametriQuota &parametri);

} // namespace Quote
