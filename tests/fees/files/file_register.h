/*
 * Extends the accounts register with what tests on files need: payers with known tax codes,
 * helpers that write and read files in the session's folder, and summaries of dues and payments
 * that compare as one string.
 */
#pragma once

#include "fees/accounts.h"
#include "platform/values/ansi.h"

// Two members; the first shares his key with a trainee and a company.
struct RegistroFile : RegistroConti
{
    explicit RegistroFile(const QString &edizione = u"TESSAVORNE"_s, const QString &cliente = {})
        : RegistroConti(edizione, cliente)
    {
        iscritto(u"BIANCÒ"_s, u"UGO"_s, {{u"cd_fiscale"_s, u"BNCGUO70A01A944Y"_s}});
        // There is no WHERE, so every trainee and every company gets these values.
        db.eseguiTutti(u"UPDATE praticante SET cd_fiscale = 'TRCCCC99A01A944Z', cd_stato_corr = 'IS';"
                       "UPDATE associati SET cd_fiscale = '01234567890', cd_stato_attuale = 'IS', nr_sezione = 7;"
                       "UPDATE ragioniere SET fl_web = 0; UPDATE praticante SET fl_web = 0"_s);
    }

    QString percorso(const QString &nome) const { return sessione.cartelle.database + nome; }
    QString file(const QString &nome, const QByteArray &contenuto) const
    {
        scriviFile(percorso(nome), contenuto);
        return percorso(nome);
    }
    QStringList record(const QString &nome) const
    {
        // The file must end in CRLF: its last two characters are cut so that split gives no empty
        // record at the end.
        return daAnsi(leggiFile(percorso(nome))).chopped(2).split(u"\r\n"_s);
    }

    // Class and key, year, due, cents.
    QString versamenti()
    {
        return righe(u"SELECT cd_tip_collegio || cd_matr, cd_ann_comp, link_dovuto, ip_versatoEuro FROM quote_pagate "
                     "ORDER BY progressivo"_s);
    }
    // Status and cents paid.
    QString dovute() { return righe(u"SELECT cd_status, quota_pagataEuro FROM quote_dovute ORDER BY progressivo"_s); }
};

// Positions count from 1.
inline QString campo(const QString &record, int da, int a)
{
    // Both ends are included: positions 2 to 3 become mid(1, 2).
    return record.mid(da - 1, a - da + 1);
}
