/*
 * Declares the search panel, a widget that its owner fills in advance, resets and finally asks for
 * a Ricerca. Part of the fields are created by their initialisers and the rest by the functions
 * that build the tabs, both during construction. The order of declaration matters, because the
 * initialisers already write into m_criteri.
 */
#pragma once

#include "core/session.h"
#include "registers/trainees/search/data_tree.h"
#include "ui/layout.h"
#include "ui/lists.h"

namespace Praticanti {

// The three tabs of criteria of the trainee search.
class PannelloRicerca : public QWidget
{
public:
    // The session is kept by reference, so it must outlive the panel.
    explicit PannelloRicerca(const Sessione &sessione);

    Ricerca ricerca() const; // refuses a date that is none
    void svuota();
    void preimposta(const QString &stato, bool tutti);
    QWidget *primoCampo() const { return m_cognome; }

private:
    // A box that a reset empties.
    template<class C> C *criterio(const char16_t *nome, C *campo)
    {
        // Registers the field for svuota() and hands it back with its type, so a member can be
        // initialised in one expression. The list only points to the fields and doesn't delete
        // them.
        m_criteri.push_back(campo);
        return conNome(QStringView(nome).toString(), campo);
    }
    CampoLista *siONo(const char16_t *nome, const QString &si, const QString &no, const QString &nessuno = {});
    Modulo::Voce date(const QString &cosa, size_t prima); // "dal" and "al"
    Periodo periodo(size_t prima) const;

    Elemento principali();
    Elemento altri();
    Elemento attestati();
    Elemento esame();
    Elemento informativi();

    const Sessione &m_sessione;
    // Must stay above the fields: members are initialised in the order of declaration, and
    // criterio() adds to this vector while they are being created.
    std::vector<Campo *> m_criteri;

    CampoTesto *m_cognome = criterio(u"Cognome", new CampoTesto(30));
    CampoTesto *m_nome = criterio(u"Nome", new CampoTesto(30));
    CampoTesto *m_codice = criterio(u"Codice_Fiscale", new CampoTesto(16));
    CampoTesto *m_citta = criterio(u"Citta", new CampoTesto(30));
    CampoTesto *m_cap = criterio(u"Cap", new CampoTesto(5));
    CampoTesto *m_numero = criterio(u"nr_iscrizione", new CampoTesto(8));
    CampoTesto *m_sessioneEsame = criterio(u"Sessione", new CampoTesto(45));
    CampoLista *m_superato = siONo(u"cmbEsame", u"Superato"_s, u"Non superato"_s, u"(Tutti)"_s);
    // Fields without an initialiser hold no valid pointer until their tab has been built.
    CampoOpzioni *m_stato;
    CampoOpzioni *m_tipoData;
    CampoOpzioni *m_ordine;
    std::array<CampoData *, 10> m_date; // from and to, five times

    CampoSpunta *m_rivista = criterio(u"chkRivista", new CampoSpunta(u"Rivista"_s));
    // Uses conNome() and not criterio(), which is why a reset passes it by.
    CampoSpunta *m_tutti = conNome(u"chkTutti"_s, new CampoSpunta(u"Tutti"_s));
    CampoSpunta *m_diretti;
    CampoLista *m_requisito;
    CampoLista *m_albo = siONo(u"cmbIscrAlbo", u"Iscritto "_s, u"Non iscritto"_s);
    CampoLista *m_cassa;
    std::array<std::pair<CampoSpunta *, CampoSpunta *>, 4> m_attestati; // received; and whether "not" counts too

    CampoLista *m_esame;
    CampoLista *m_invito = siONo(u"cmbInvito", u"Inviata"_s, u"Non inviata"_s);
    CampoLista *m_richiesta = siONo(u"cmbRichiesta", u"Ricevuta"_s, u"Non ricevuta"_s);
    CampoLista *m_esito;
    CampoSpunta *m_asteriscati;

    AlberoDati *m_albero;
    CampoLista *m_legame;
    CampoOpzioni *m_includi;
};

} // namespace Praticanti
