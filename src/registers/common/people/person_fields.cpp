/*
 * Fills boxes from one another as the user leaves them, and checks them before a save. The
 * postcode suggests the municipality of residence, the tax code the birth data. m_comuneVisto
 * holds the birthplace last dealt with, so that comuneLasciato(), which verifica() calls once
 * more, doesn't search for it again.
 */
#include "registers/common/people/person_fields.h"

#include "registers/common/people/tax_code_check.h"
#include "registers/common/places/places.h"

CodiceFiscale::Persona CampiPersona::persona() const
{
    // Designated initialisers must follow the order in which the struct declares its fields.
    return {.cognome = testo(m_caselle.cognome),
            .nome = testo(m_caselle.nome),
            .sesso = testo(m_caselle.sesso),
            .nascita = m_caselle.nascita->valore().toDate(),
            .comune = testo(m_caselle.comune),
            .provincia = testo(m_caselle.provincia),
            .stato = testo(m_caselle.stato)};
}

void CampiPersona::capLasciato()
{
    const QString attuale = testo(m_caselle.comuneResidenza);
    const auto comune = Luoghi::comuneDaCap(m_sessione, testo(m_caselle.cap), attuale);
    if (!comune)
        return;
    // Asks only when a different name stands there; an empty box is filled without a question.
    if (!attuale.isEmpty() && !comune->chiamato(attuale)
        && !m_sessione.dialogo.conferma(u"Il comune inserito non corrisponde al CAP: vuoi aggiornarlo?"_s))
        return;
    m_caselle.comuneResidenza->imposta(comune->nome.toUpper());
    m_caselle.provinciaResidenza->imposta(comune->provincia.toUpper());
}

void CampiPersona::comuneLasciato()
{
    const QString nome = testo(m_caselle.comune);
    if (nome.isEmpty() || nome == m_comuneVisto)
        return;
    // Set before the search, as the return after it would otherwise leave the name unremembered.
    m_comuneVisto = nome;
    const auto comune = Luoghi::cercaComune(m_sessione, m_finestra, nome, testo(m_caselle.provincia));
    if (!comune || comune->chiamato(nome))
        return;
    m_caselle.comune->imposta(comune->nome.toUpper());
    m_caselle.provincia->imposta(comune->provincia.toUpper());
    m_comuneVisto = comune->nome.toUpper();
}

void CampiPersona::codiceLasciato()
{
    const QString codice = testo(m_caselle.codiceFiscale);
    if (codice.size() != 16)
        return;
    const QString errore = CodiceFiscale::errore(codice, testo(m_caselle.cognome), testo(m_caselle.nome));
    if (!errore.isEmpty())
        return m_sessione.dialogo.mostra(errore, Icona::Avviso, u"Codice fiscale errato"_s);
    // A birthplace already there leaves all five boxes below as they are.
    if (!testo(m_caselle.comune).isEmpty())
        return;
    const CodiceFiscale::DatiNascita dati =
        CodiceFiscale::datiNascita(m_sessione.db, codice, m_sessione.dialogo.oggi());
    m_caselle.comune->imposta(dati.comune);
    m_caselle.provincia->imposta(dati.provincia);
    m_caselle.nascita->imposta(dati.data.toString(Qt::ISODate));
    m_caselle.sesso->imposta(dati.sesso);
    m_caselle.stato->imposta(dati.stato.left(3));
    // The name comes from the code, so leaving the municipality's box needn't start a search.
    m_comuneVisto = dati.comune;
}

void CampiPersona::calcolaCodice()
{
    const QString digitato = testo(m_caselle.codiceFiscale);
    esigi(digitato.size() < 16, u"Il codice fiscale è già completo: per calcolarlo di nuovo, cancellarlo prima."_s,
          m_caselle.codiceFiscale->widget(), Icona::Informazione);
    const CodiceFiscale::Persona chi = persona();
    const QString luogo = CodiceFiscale::codiceLuogo(m_sessione.db, chi);
    // Where the birthplace yields no code, the one within the part already typed is used; that
    // text was read above, before this overwrites the box.
    m_caselle.codiceFiscale->imposta(
        CodiceFiscale::calcola(chi, luogo.isEmpty() ? CodiceFiscale::codiceLuogo(digitato) : luogo));
}

bool CampiPersona::verifica()
{
    // A save may come while the municipality's box still has the focus. This must run before
    // persona(), which has to read the corrected name.
    comuneLasciato();
    const auto codice = CodiceFiscale::verifica(m_sessione, m_finestra, testo(m_caselle.codiceFiscale), persona());
    if (!codice) {
        m_caselle.codiceFiscale->widget()->setFocus();
        return false;
    }
    // The code that comes back may differ from the typed one, so the box takes it over.
    m_caselle.codiceFiscale->imposta(*codice);
    return true;
}
