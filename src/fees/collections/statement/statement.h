#pragma once

#include "fees/common/dues.h"
#include "fees/common/subjects.h"

// The account of one member, trainee or company.
namespace Quote {

struct Intestatario
{
    Soggetti soggetti = Soggetti::Albo;
    int cdMatr = 0; // 0 when there is no such record
    QString intestazione;
    std::optional<Record> iscritto; // his row, of members only

    QString classe() const { return Quote::classe(soggetti); }
    Condizione suoi() const; // his rows among dues or payments
    Condizione suoi(int anno) const;
};
Intestatario leggiIntestatario(const Sessione &sessione, const Passaggio &persona);
void salvaNote(Database &db, Record &iscritto, const QString &note); // as aggiornaLetta does

struct AnniEstratto
{
    enum Quali { Singolo, Tutti, Scoperti };
    Quali quali = Tutti;
    int anno = 0;
    bool dalPiuRecente = false;
};

struct EstrattoConto
{
    Condizione dovute; // the queries of the two grids
    Condizione versamenti;
    Euro dovuto;
    Euro versato;
    bool moroso = false; // a late fee is open
};
EstrattoConto leggiEstratto(Database &db, const Intestatario &chi, const AnniEstratto &anni);

// The amounts say more than the stored status does.
QString DescrizioneStato(const Record &dovuta);

// The values that differ from those of the row; Null, an empty text and 0 count as the same.
QVariantMap soloCambiati(const Record &riga, QVariantMap valori);

} // namespace Quote
