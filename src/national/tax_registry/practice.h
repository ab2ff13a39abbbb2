#pragma once

#include "national/tax_registry/options.h"
#include "ui/lists.h"

// Whether a member has practised the profession in the year.
namespace AnagrafeTributaria {

std::vector<VoceLista> modiEsercizio(const Edizione &edizione);
std::vector<VoceLista> vociEsercizio(const Sessione &sessione, ModoEsercizio modo); // what may mean "does not practise"

struct Esercizio
{
    QChar FlagEA = u'1'; // blank not told, 0 no, 1 yes, 2 ended or resumed in the year, 3 not known
    QDate DataFineEA;
    QDate DataRipresaEA;
};

// Reads once what the mode needs of everybody.
class RegoleEsercizio
{
public:
    RegoleEsercizio(const Sessione &sessione, const Opzioni &opzioni);

    Esercizio predefinito() const; // all that a company gets
    Esercizio di(const Record &membro) const; // with these columns of ragioniere:
    static constexpr QStringView colonne =
        u"fl_non_esercente, dt_fine_attivita, dt_ripresa_attivita, iscr_eppi, dt_iscr_eppi, ds_note";

private:
    struct Cambio
    {
        QDate giorno;
        int stato;
    };
    static void annota(std::vector<Cambio> &cambi, const Cambio &nuovo);
    bool nellAnno(QDate giorno) const { return giorno.isValid() && giorno.year() == m_anno; }
    bool prima(QDate giorno) const { return giorno.isValid() && giorno <= m_vigilia; }
    void applica(Esercizio &esercizio, QDate fine, QDate ripresa) const;
    void daScheda(Esercizio &esercizio, const Record &membro) const;
    void daCassa(Esercizio &esercizio, const Record &membro) const;
    void daNote(Esercizio &esercizio, const QString &note) const;

    const ModoEsercizio m_modo;
    const int m_anno;
    const QDate m_vigilia; // the day before the year, for what has no day of its own
    QSet<int> m_nonEsercenti; // members, by what they have declared
    QSet<int> m_stati; // of the pension fund
    QHash<int, std::vector<Cambio>> m_cambi; // by member, in their order
};

} // namespace AnagrafeTributaria
