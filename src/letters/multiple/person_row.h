#pragma once

#include "letters/engine/letters.h"
#include "letters/multiple/merge_rows.h"
#include "registers/common/people/mailing_address.h"

namespace StampeMultiple {

// President or secretary, as these prints name him.
QString NomeFirmatario(const Sessione &sessione, Firma carica);

// What is the same for everybody in a lot.
struct DatiComuni
{
    DatiComuni(const Sessione &sessione, const Lotto &lotto, PerChi chi);

    const Sessione &sessione;
    const Lotto &lotto;
    const PerChi chi;
    const bool conSezioni;
    QHash<QString, QString> valori;
};

// One person's merge values by column name. It begins with what every kind of template gets: nothing of the person
// before him can be in it.
class RigaPersona
{
public:
    RigaPersona(const DatiComuni &comuni, size_t posizione);

    void scrivi(const QString &colonna, const QVariant &valore); // on one line, a day as people write it
    void scriviElenco(const QString &colonna, const QString &righe) { m_valori[colonna] = righe; } // keeps its lines
    // "Cognome=ds_cognome Nome=ds_nome": columns of his row in the list, or of another row. One name stands for both.
    void copia(QStringView coppie) { copia(coppie, elenco); }
    void copia(QStringView coppie, const Record &da);
    void scriviIscrizione(); // what the pension fund is told of a new member
    // The order that he comes from or goes to, by its name or by its province.
    void scriviAltroOrdine(const QString &codice, bool perNome);

    bool mostra(bool Consensi::*dato) const { return m_tutto || consensi.*dato; }

    QString operator[](const QString &colonna) const { return m_valori.value(colonna); }
    QStringList valori(const QStringList &colonne) const;

    const Sessione &sessione;
    const Record &elenco;
    const int cdMatr;
    const bool praticante;
    const Consensi consensi;
    std::vector<Record> settori; // by the day of qualification

private:
    void scriviRecapiti();
    QString consentito(const QString &telefonoEFax, IndirizzoPostale::Tipo tipo) const;
    void scriviSettori();

    const bool m_tutto;
    QHash<QString, QString> m_valori;
};

bool iniziaConVocale(const QString &testo);

} // namespace StampeMultiple
