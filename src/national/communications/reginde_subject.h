#pragma once

#include "core/session.h"

// The register of electronic addresses of the Ministry of Justice.
namespace RegIndE {

struct Opzioni
{
    bool interoAlbo = false; // else what has changed since the last communication
    bool elencoSpeciale = false;
    bool senzaEmail = false;
    bool senzaErrate = false; // a wrong e-mail or PEC is left out without a word
    bool senzaTelefoni = false;
    bool senzaEstero = false; // who leaves is cancelled all the same
};

struct Recapito
{
    QString Indirizzo, Cap, Comune, Provincia, Tel, Fax;
};

// A member as he is communicated.
struct Soggetto
{
    // Of a row of ragioniere with his number as Numero, and these columns; and as the RegIndE knows him, if it does.
    Soggetto(const Record &membro, const Record *noto, const Opzioni &opzioni);
    static const QString colonne;

    QString nominativo() const { return cognome + u' ' + nome; }
    QString etichetta() const { return u"%1 - %2 - %3"_s.arg(nominativo(), numero, codiceFiscale); }
    bool uscito() const { return stato == u"CA" || stato == u"RA"; }
    QString status() const; // empty for a state that the RegIndE does not know
    // What is told of him, as columns of ComunicazioniAnagrafiche.
    QVariantMap dati(const Opzioni &opzioni) const;

    int cdMatr;
    QString classe, cognome, nome, numero, codiceFiscale;
    QDate nascita;
    QString luogoNascita, provinciaNascita;
    bool inElenco;
    QString stato;
    std::optional<QString> email, pec; // none: left out
    std::optional<Recapito> studio, residenza; // none: not usable
    bool allEstero = false;
    QStringList anomalie;

private:
    void leggiRecapiti(const Record &riga, const Opzioni &opzioni);
    std::optional<QString> posta(const QString &indirizzo, const QString &genere, const Opzioni &opzioni);
    void segnalaSe(bool condizione, const QString &anomalia);
};

} // namespace RegIndE
