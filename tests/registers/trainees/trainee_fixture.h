/*
 * Puts trainees into the test database and reads them back. praticante() writes the trainee's row
 * and, unless the state is null, goes on through evento() to write a first event, then the row of
 * the current state. riga() and testi() let a test look at what has changed since.
 */
#pragma once

#include "platform/values/format.h"
#include "registers/trainees/dates/course.h"
#include "support/test_register.h"

inline QDate giorno(const char *testo)
{
    return dataDaTesto(QString::fromLatin1(testo));
}

// A register with trainees in it.
struct RegistroPraticanti : RegistroProva
{
    using RegistroProva::RegistroProva;

    // Registered on 15/01/2020, with that one event unless he is in another state.
    int praticante(int chiave, const QString &cognome, const QVariantMap &altro = {})
    {
        const QDate iscrizione(2020, 1, 15);
        QVariantMap valori{{u"cd_matr"_s, chiave},           {u"ds_cognome"_s, cognome},
                           {u"ds_nome"_s, u"MARIO"_s},       {u"cd_stato_corr"_s, u"IS"_s},
                           {u"dt_iscrizione"_s, iscrizione}, {u"dt_inizio_pratica"_s, iscrizione}};
        // Keys in altro replace the defaults above, so a test names only the fields that matter to
        // it.
        valori.insert(altro);
        db.inserisci(u"praticante"_s, valori);
        if (valori[u"cd_stato_corr"_s].isNull())
            return chiave;
        // A state other than NI still begins with an IS event: a trainee put in as CA gets IS
        // here.
        const QString tipo = valori[u"cd_stato_corr"_s] == u"NI"_s ? u"NI"_s : u"IS"_s;
        evento(chiave, {tipo, tipo, iscrizione.addDays(-5), iscrizione});
        db.esegui(u"INSERT INTO stato_attuale_prat (cd_matr, cd_tip_evento, cd_mot_evento, dt_evento) "
                  "VALUES (?, ?, ?, ?)"_s,
                  chiave, tipo, tipo, iscrizione);
        return chiave;
    }

    void evento(int chiave, const Tirocinio::Evento &evento)
    {
        // COUNT(*) without GROUP BY gives a row even for a trainee with no events, so the first
        // event gets cd_prg 1 and the third gets 3. ?1 is bound once and used twice.
        db.esegui(
            u"INSERT INTO status_praticante (cd_matr, cd_prg, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, "
            "dt_finale, dt_delibera, nr_giorni, nr_mesi, Sezione) SELECT ?1, COUNT(*) + 1, 'PR', ?, ?, ?, ?, ?, ?, "
            "?, ? FROM status_praticante WHERE cd_matr = ?1"_s,
            chiave, evento.tipo, evento.motivo, evento.evento, evento.finale, evento.delibera, evento.giorni,
            evento.mesi, evento.sezione);
    }

    // The trainee must exist, as the result is dereferenced without a test.
    Record riga(int chiave) { return *db.primaRiga(u"SELECT * FROM praticante WHERE cd_matr = ?"_s, chiave); }
    QStringList testi(const QString &sql)
    {
        QStringList tutti;
        for (const Riga &riga : db.righe(sql))
            tutti << riga.testo(0);
        return tutti;
    }
};
