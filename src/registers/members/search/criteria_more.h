#pragma once

#include "registers/common/codes/courses.h"

// The less common criteria of a search of members. They stand on the joined rows of a search: ragioniere, lingue_rag,
// titolo_studio_rag and status_ragioniere.
struct AltriCriteri
{
    struct Periodo
    {
        QDate dal;
        QDate al;
        bool vuoto() const { return !dal.isValid() && !al.isValid(); }
    };
    enum DataCercata {
        Nessuna = -1,
        Iscrizione,
        CancellazioneDecorrenza,
        Sospensione,
        Nascita,
        RevocaSospensione,
        CancellazioneDelibera
    };

    std::vector<std::pair<QString, QVariant>> uguali; // columns, or what is read of them, and the values they must have
    QStringList veri; // columns of ragioniere that must be true
    QString attivita; // activity code, as first or second activity

    Corsi::Ricerca attestato;
    QString attivitaSpecifica;
    QString datoProfessionale;

    bool legge818 = false;
    std::optional<bool> sospeso818;
    QString data818; // the column that the period is about; empty for none
    Periodo periodo818;
    bool legge8108 = false;
    QString data8108 = u"dt_agg_legge81/08"_s;
    Periodo periodo8108;

    DataCercata data = Nessuna;
    Periodo periodo;
    std::optional<bool> timbroConsegnato; // the latest one
    std::optional<bool> tesserinoConsegnato;

    // Each condition begins with " AND ".
    Condizione condizione(const Edizione &edizione, bool elencoSpeciale) const;

private:
    Condizione abilitazioni() const;
    Condizione dichiarazioni(const Edizione &edizione) const;
    Condizione date(bool elencoSpeciale) const;
};
