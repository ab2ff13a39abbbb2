#pragma once

#include "core/session.h"

namespace AlboUnico {

// The connection texts of the council's two servers, and the workstation's own one, which overrides both. All hold a
// login: one that is found in clear is stored protected.
inline constexpr Nota ConnessionePrimaria{u"AlboUnicoCNPrimaria"};
inline constexpr Nota ConnessioneSecondaria{u"AlboUnicoCNSecondaria"};
inline const QString connessionePropria = u"DBSECTION/AlboUnicoCN"_s;

// The edition has a national register, and the office keeps it informed.
bool attivo(const Sessione &sessione);

struct Indirizzo
{
    QString Presso, Via, Frazione, Comune, Cap, Provincia;
    QString Cell, Tel1, Tel2, Fax;
};

// How the national register holds a member or a company.
struct Scheda
{
    Record anagrafica; // its row of Anagrafica
    Indirizzo studio; // of a company, the legal seat
    Indirizzo residenza;
    Indirizzo corrispondenza; // the one of its default type
};

} // namespace AlboUnico

// A connection to the national unified register, which is only read. Its SQL suits both SQL Server and PostgreSQL.
class clsAlboUnico
{
public:
    // Tells the user why it could not connect; he may then switch the access off until the program ends.
    explicit clsAlboUnico(const Sessione &sessione);

    bool collegato() const { return m_server != nullptr; }

    // Refuses without a connection, and unless tax code and number belong to one record.
    AlboUnico::Scheda LeggiAnagrafica(const QString &codiceFiscale, int numero, bool flSTP) const;
    std::vector<Record> contributi(const AlboUnico::Scheda &scheda) const; // those paid
    bool IsNumIscrizione(int numero, bool flSTP) const; // exactly one record has it
    int LastNumIscrizione(bool flSTP) const; // -1 without a connection
    static QString GetTipoTitoloStudio(const QString &tipo);

private:
    const QString m_ordine;
    std::unique_ptr<Database> m_server;
};
