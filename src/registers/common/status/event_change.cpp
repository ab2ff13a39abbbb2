/*
 * Brings what depends on a member's events back in line after they were changed. The constructor
 * notes seniority and section as they are before the change, so it must run first; concludi
 * rebuilds the states and hands the old values to the steps that need them.
 */
#include "registers/common/status/event_change.h"

#include "registers/common/people/supervisor_copies.h"
#include "registers/common/people/web_flag.h"
#include "registers/common/status/sections.h"
#include "registers/common/status/status_engine.h"
#include "registers/common/status/status_seniority.h"

CambioEventi::CambioEventi(const Sessione &sessione, int cdMatr)
    : m_sessione(sessione),
      m_cdMatr(cdMatr),
      m_anzianita(Anzianita::data(Storia::di(sessione, cdMatr).ultimoRegistro())),
      m_sezione(Sezioni::principale(sessione.db, cdMatr))
{
}

void CambioEventi::concludi(int nuovaChiave) const
{
    // Zero means that the key is still the one given at the start.
    const int cdMatr = nuovaChiave ? nuovaChiave : m_cdMatr;
    Database &db = m_sessione.db;
    clsStatus status(m_sessione);
    // The rebuild comes first, and if it fails none of the later steps runs.
    if (!status.ricostruisci(cdMatr))
        throw Errore(status.Warnings());
    // The history is read anew, since the one used in the constructor shows the events before the
    // change.
    Anzianita::aggiorna(db, Storia::di(m_sessione, cdMatr), m_anzianita);
    Sezioni::seguiCategoria(m_sessione, cdMatr, m_sezione);
    CopieProfessionista::aggiorna(db, u"C", cdMatr);
    FlagWeb::imposta(m_sessione, cdMatr);
    FlagWeb::impostaChiLoNomina(db, u"C", cdMatr); // he may have died
}
