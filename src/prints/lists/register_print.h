#pragma once

#include "platform/reports/report.h"
#include "prints/data/print_table.h"

// The register as it stood on a day, on paper or in a sheet. All of them read qStampa: make it first.
namespace StampaAlbo {

inline const QString conFoto = u"Utf_Elenco.rpt"_s;

// "Elenco dei professionisti iscritti all'Ravi"
QString titolo(const clsStatus::Situazione &situazione);

// A layout over qStampa with its three lines of heading (LanciaStampa).
Report apri(const Sessione &sessione, const QString &file, const QString &titolo, QDate giorno, int profilo = 0);
// The short list that refers to the long one.
Report indice(const Sessione &sessione, const QString &titolo, QDate giorno, bool perNumero);

// Leaves the list with photos to the report printer.
void avviaElencoFoto(const Sessione &sessione);
// The sheet DatiStampaAlbo, with every column; like the layouts it obeys the consent flags.
// Calls dopoOgniRiga as it goes; when that throws, an older file stays as it was.
void esporta(
    Database &db, const QString &percorso, const std::function<void()> &dopoOgniRiga = [] {});

} // namespace StampaAlbo
