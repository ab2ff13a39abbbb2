#pragma once

#include "core/session.h"

// What the national unified register has still to be told of a member or a company: a notice that waits in three
// columns of his record. Where the office keeps no such link, nothing here does anything.
namespace AlboUnico {

enum Parte {
    FlCompleta = 1 << 0,
    FlStudio = 1 << 1,
    FlResidenza = 1 << 2,
    FlAltroRecapito = 1 << 3,
    FlCorrispondenza = 1 << 4,
    FlEmailPec = 1 << 5,
    FlSedeLegale = 1 << 6,
    FlAltro = 1 << 7, // told in the note
    FlStato = 1 << 8, // has no letter in the stored code
};
using Parti = QFlags<Parte>;
Q_DECLARE_OPERATORS_FOR_FLAGS(Parti)

// Also what frmParametri12 takes and hands back.
struct Notifica
{
    int CdMatr = 0; // of a company, cd_gruppo
    QString CodiceFiscale;
    int NumIscrizione = 0;
    bool FlSTP = false;
    Parti parti;
    QString Note;
    bool inAttesa = false; // it is stored already
    bool confrontata = false; // with the national record
};

// What the caller knows of the change that he has saved.
struct Variazione
{
    bool stp = false; // the key is a company's
    // The whole record is sent, or these parts alone; else the whole one unless a notice of single parts waits. What
    // waits is sent in any case.
    std::optional<bool> completa = {};
    Parti parti = {};
    QString nota = {}; // a line that the note gets once
};

// Both come after the caller's commit, and report their own errors: his work stays saved.
// Asks the user, compares the record with the national one and lets him review the notice.
void notifica(const Sessione &sessione, QWidget *padre, int chiave, const Variazione &variazione = {});
// Without a question or a connection.
void accoda(const Sessione &sessione, int chiave, const Variazione &variazione);

// After a change of status that no save has caused; marks him for publication too.
void SegnaModificaIscritto(const Sessione &sessione, int cdMatr, const QString &nota = {});
void SegnaPraticanteAlboUnico(const Sessione &sessione, int cdMatr);

// What the changed columns of associati mean to the national register.
Parti partiDiSocieta(const QStringList &colonne);

} // namespace AlboUnico
