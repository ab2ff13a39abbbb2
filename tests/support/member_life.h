/*
 * Writes a random but coherent history of a member to status_ragioniere and keeps beside it the
 * state that history should lead to. vivi() has to be called for each day in order: it compares
 * dates for equality, so an exit or a suspension due on a skipped day would be missed. It first
 * applies what is due, then now and then lets decidi() pick an event, which goes to the table
 * through scriviEvento(). stato() gives the expected answer for either register, and the same seed
 * with the same days repeats the same life.
 */
#pragma once

#include "platform/database/database.h"

#include <random>

// Written as "AL IS SO 2020-01-10 2020-02-01 2020-06-30 1": register, type, motive, date, effective date, end and
// number of a suspension; after these the registration number, the section and the number in it. "-" is empty.
inline void scriviEvento(Database &db, int cdMatr, const QString &evento, int albo = 1)
{
    const QStringList parti = evento.split(u' ');
    // value() gives an empty string past the end, so an event may leave out its last parts.
    const auto parte = [&](int i) { return parti.value(i) == u"-" ? QVariant() : testoONull(parti.value(i)); };
    db.inserisci(u"status_ragioniere"_s, {{u"cd_matr"_s, cdMatr},
                                          {u"cd_evento"_s, parte(0)},
                                          {u"cd_tip_evento"_s, parte(1)},
                                          {u"cd_mot_evento"_s, parte(2)},
                                          {u"dt_evento"_s, parte(3)},
                                          {u"dt_dec_canc"_s, parte(4)},
                                          {u"dt_fine_sosp"_s, parte(5)},
                                          {u"nr_sospensione"_s, parte(6)},
                                          {u"nr_collegio"_s, parte(7)},
                                          {u"Set"_s, parte(8)},
                                          {u"nr_sezione"_s, parte(9)},
                                          {u"fl_iscritto_elenco"_s, parti[0] == u"EL"},
                                          {u"nr_albo"_s, albo}});
}

// Somebody's way through the registers, one day after the other: what an attentive secretary would say of him today.
class Vita
{
public:
    Vita(Database &db, int cdMatr, uint seme, bool perDecorrenza)
        : m_db(db), m_cdMatr(cdMatr), m_perDecorrenza(perDecorrenza), m_dado(seme)
    {
    }

    void vivi(QDate oggi)
    {
        m_oggi = oggi;
        if (m_uscita == oggi)
            esci();
        // The last day still counts: a suspension that ends on 30 June is lifted on 1 July.
        if (m_sospeso && m_fine.isValid() && m_fine < oggi)
            m_sospeso = false;
        if (m_inizio == oggi)
            m_sospeso = true;
        // An invalid QDate is earlier than any valid one, so a member with nothing planned passes.
        // While an exit or a suspension lies ahead, or falls today, nothing new is decided.
        if (m_uscita < oggi && m_inizio < oggi && a(10) == 0)
            decidi();
    }
    QString stato(bool elenco) const { return m_stato[elenco] == u"IS" && m_sospeso ? u"SO"_s : m_stato[elenco]; }

private:
    int a(int quanti) { return int(m_dado() % uint(quanti)); }
    bool iscritto() const { return m_stato[0] == u"IS" || m_stato[1] == u"IS"; }
    void scrivi(bool elenco, const QString &cosa, QDate dal = {}, QDate al = {}, int numero = 0)
    {
        const auto giorno = [](QDate data) { return data.isValid() ? data.toString(Qt::ISODate) : u"-"_s; };
        scriviEvento(m_db, m_cdMatr,
                     QStringList{elenco ? u"EL"_s : u"AL"_s, cosa, giorno(m_oggi), giorno(dal), giorno(al),
                                 numero ? QString::number(numero) : u"-"_s}
                         .join(u' '));
    }
    void esci()
    {
        m_stato[m_elenco] = u"CA"_s;
        m_sospeso = false;
    }
    void decidi()
    {
        if (!iscritto()) {
            m_elenco = a(4) == 0;
            m_stato[m_elenco] = u"IS"_s;
            return scrivi(m_elenco, u"IS IS"_s);
        }
        // The default takes 3 and 4, so a suspension comes up twice as often as each other case.
        switch (a(5)) {
        case 0: // some days ahead
            m_uscita = m_oggi.addDays(a(20));
            scrivi(m_elenco, u"CA RI"_s, m_uscita);
            // vivi() has already looked for exits due today, so one with 0 days' notice must be
            // carried out here.
            if (m_uscita == m_oggi)
                esci();
            return;
        case 1:
            scrivi(m_elenco, m_elenco ? u"CA TA"_s : u"CA TE"_s, m_oggi);
            // Closes the register that m_elenco points at, so it must come before the switch to
            // the other one.
            esci();
            m_elenco = !m_elenco;
            m_stato[m_elenco] = u"IS"_s;
            return scrivi(m_elenco, m_elenco ? u"IS TA"_s : u"IS TE"_s);
        case 2:
            if (m_sospeso)
                scrivi(m_elenco, u"IS RS"_s, {}, {}, m_numero);
            m_sospeso = false;
            return;
        default:
            if (m_sospeso)
                return;
            m_inizio = m_oggi.addDays(a(20));
            // Half of the suspensions have no end and last until case 2 or an exit lifts them.
            m_fine = a(2) ? m_inizio.addDays(a(40)) : QDate();
            scrivi(m_elenco, u"IS SO"_s, m_inizio, m_fine, ++m_numero);
            // With m_perDecorrenza a suspension written on the 10th for the 15th counts from the
            // 15th, when vivi() sets it; without it, from the 10th.
            m_sospeso = !m_perDecorrenza || m_inizio == m_oggi;
        }
    }

    Database &m_db;
    const int m_cdMatr;
    const bool m_perDecorrenza;
    std::mt19937 m_dado;
    QDate m_oggi;
    // Indexed by the flag for the register: 0 is AL, 1 is EL.
    std::array<QString, 2> m_stato;
    bool m_elenco = false;
    bool m_sospeso = false;
    int m_numero = 0;
    QDate m_uscita, m_inizio, m_fine;
};
