/*
 * Records the council's decision on one application: a registration, a cancellation, or a passage,
 * which is both at once. The application is read when the window is built, and from it follow
 * m_lascia and m_entra, which decide the fields shown, the checks and the notices. On confirmation
 * the mask calls salva(), which asks its questions, writes the decision and keeps the result in
 * m_deciso; concludi() then uses that result for notices and follow-up. Proposed numbers are
 * remembered in m_proposti, so that a number typed by the user can be told from one merely left in
 * its box.
 */
#include "core/editor.h"
#include "national/link/notices.h"
#include "registers/common/status/distant_day.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/deliberations.h"
#include "registers/procedures/procedure_fields.h"

using Delibere::Esito;

static const QString dataErrata = u"La data introdotta non e' corretta !"_s;

// The council's decision on one application, whose row is the first of the values.
class frmistr : public Finestra
{
public:
    frmistr(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento persona() const;
    Elemento numeri();
    void proponi();
    void adatta();
    // Nothing while the box holds what was proposed: somebody else may have got that number meanwhile.
    std::optional<int> scelto(const CampoNumero *campo, std::optional<int> proposto) const;
    void confermaOltre(CampoNumero *campo, std::optional<int> proposto);
    void confermaNellaSezione();
    void salva();
    void concludi();
    // The row of a cancellation names the register he leaves, so the one he enters is the other.
    // With elencoSpeciale() true, a type IS gives true and a type CA gives false. For a plain
    // cancellation, which enters none, the result has no meaning: look at m_entra first.
    bool inElenco() const { return m_domanda.elencoSpeciale() != (m_domanda.tipo() == u"CA"); } // where he enters
    // The codes in the box are the integer values of Esito, put there by the constructor.
    Esito decisione() const { return Esito(m_esitoDelibera->codice().toInt()); }

    // Must stay above the two flags and the mask, whose initializers read it. It is not read
    // again, so after the decision it still shows the application as it was when the window
    // opened.
    const Domande::Presentata m_domanda;
    const bool m_lascia; // a register
    const bool m_entra; // in one
    // What the number boxes were last filled with. scelto() compares against it, so it has to
    // change together with the boxes, as it does in proponi().
    Delibere::Numeri m_proposti;
    CampoData *m_delibera = conNome(u"delibera"_s, new CampoData);
    CampoData *m_decorrenza = conNome(u"decorrenza"_s, new CampoData);
    CampoTesto *m_numeroDelibera = new CampoTesto(20);
    CampoLista *m_esitoDelibera = new CampoLista;
    CampoNumero *m_numero = conNome(u"numalbo"_s, new CampoNumero);
    CampoLista *m_sezione;
    CampoNumero *m_nellaSezione = conNome(u"numsezione"_s, new CampoNumero);
    QGroupBox *m_numeri = nullptr;
    // Filled by salva() and read by concludi(), which the mask runs afterwards.
    Delibere::Risultato m_deciso{};
    Maschera m_maschera;
};

static const Catalogo::Voce<frmistr> voce(u"frmistr", Area::AlboPratiche);

frmistr::frmistr(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_domanda(Domande::leggi(sessione.db, apertura.riga, apertura.cdMatr)),
      m_lascia(m_domanda.tipo() == u"CA" || m_domanda.passaggio()),
      m_entra(m_domanda.tipo() == u"IS" || m_domanda.passaggio()),
      m_sezione(listaSezioni(sessione)),
      m_maschera(this,
                 {
                     .area = Area::AlboPratiche,
                     .blocco = {u"tb_domande_rag"_s, m_domanda.riga},
                     .subito = Modo::Modifica,
                     .comandi = {.conferma = {u"conferma"_s, u"&Conferma"_s}, .annulla = {u"annulla"_s, u"&Annulla"_s}},
                     .obbligatori = {{m_delibera, u"E' necessario digitare una data delibera !"_s}},
                     .salva = [this] { salva(); },
                     .salvato = [this] { concludi(); },
                 })
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(sessione.collegio.nome + u" - Istruttoria pratiche "_s + sessione.edizione.professionisti);
    m_esitoDelibera->aggiungi(u"Approvata"_s, int(Esito::Approvata));
    m_esitoDelibera->aggiungi(u"Respinta"_s, int(Esito::Respinta));
    // The two further outcomes exist in one edition and for registrations only. The rest of the
    // window treats them like a rejection, since it tests for Approvata alone.
    if (sessione.edizione.e({u"DORVALIS"}) && m_domanda.tipo() == u"IS") {
        m_esitoDelibera->aggiungi(u"Motivi ostativi (condotta o incompatibilità)"_s, int(Esito::OstativiCondotta));
        m_esitoDelibera->aggiungi(u"Altri motivi ostativi"_s, int(Esito::AltriOstativi));
    }
    for (Campo *campo : std::initializer_list<Campo *>{m_esitoDelibera, m_numeroDelibera, m_delibera, m_decorrenza,
                                                       m_numero, m_sezione, m_nellaSezione})
        m_maschera.inModifica(campo);
    m_delibera->seErrato(dataErrata);
    m_decorrenza->seErrato(dataErrata);
    // He who leaves a register needs a date from which that holds. It is not among the mandatory
    // fields of the mask because it is required only while the box is enabled; salva() checks it.
    m_decorrenza->segnaObbligatorio(m_lascia);
    const Gruppo numeri{u"Iscrizione", this->numeri()};
    m_numeri = numeri.riquadro();
    disponi(this, Colonna{persona(),
                          Gruppo{u"Istruttoria",
                                 Quadro{{{u"&Esito", m_esitoDelibera}, {u"&Numero delibera", m_numeroDelibera}},
                                        {{u"&Data delibera", m_delibera}, {u"Data deco&rrenza", m_decorrenza}}}},
                          numeri, m_maschera.pulsanti()});
    // Connected after the boxes have been filled, so that adding outcomes or setting the person's
    // section does not set off these slots. This is why proponi() is called by hand below.
    quando(m_esitoDelibera, &CampoLista::currentIndexChanged, [this] { adatta(); });
    quando(m_sezione, &CampoLista::currentIndexChanged, [this] { proponi(); });
    m_numeri->setVisible(m_entra);
    if (m_entra)
        proponi();
    // The first entry is Approvata, the outcome for which adatta() keeps the numbers and the start
    // date enabled.
    m_esitoDelibera->setCurrentIndex(0);
    m_maschera.avvia();
    m_delibera->setFocus();
}

Elemento frmistr::persona() const
{
    const auto valore = [](const char16_t *nome, const QString &testo) {
        auto *etichetta = conNome(QStringView(nome).toString(), new Scritta(testo));
        etichetta->setTextInteractionFlags(Qt::TextSelectableByMouse);
        return etichetta;
    };
    const bool passaggio = m_domanda.passaggio();
    // A person who was never a member has a negative key here; any other who registers is shown as
    // coming back.
    const bool nuovo = m_domanda.cdMatr() < 0;
    const QString registro =
        passaggio ? u"da %1 a %2"_s.arg(nomeRegistro(sessione(), !inElenco()), nomeRegistro(sessione(), inElenco()))
                  : nomeRegistro(sessione(), m_domanda.elencoSpeciale());
    const QString nominativo =
        m_domanda.persona.testo(u"ds_cognome").trimmed() + u' ' + m_domanda.persona.testo(u"ds_nome").trimmed();
    // The passage is tested first in both texts, because m_lascia is true for it as well and would
    // make it look like a cancellation.
    return Colonna{Intestazione{{u"Cognome e Nome", valore(u"cognomenome", nominativo)}},
                   Modulo{{u"Registro", valore(u"registro", registro)},
                          {u"Stato", valore(u"istato", passaggio  ? u"Passaggio ..."_s
                                                       : m_lascia ? u"Cancellazione ..."_s
                                                       : nuovo    ? u"Iscrizione ..."_s
                                                                  : u"Reiscrizione ..."_s)},
                          {u"Tipo Domanda", valore(u"tipodomanda", passaggio  ? u"PASSAGGIO"_s
                                                                   : m_lascia ? u"CANCELLAZIONE"_s
                                                                              : u"ISCRIZIONE"_s)}}};
}

Elemento frmistr::numeri()
{
    // Nine digits reach 999999999, which fits an int; ten might not.
    m_numero->setMaxLength(9);
    m_nellaSezione->setMaxLength(9);
    const Edizione &edizione = sessione().edizione;
    if (!edizione.conLettera())
        return Modulo{{u"Num. di &iscrizione", m_numero}};

    // Whoever already has a section starts with it. It must be set before the first proponi(),
    // which proposes numbers for the section in the box.
    if (const QString sua = m_domanda.persona.testo(u"Set"); !sua.isEmpty())
        m_sezione->imposta(sua);
    if (!edizione.conSezioni())
        return Quadro{{{u"Num. di &iscrizione", m_numero}, {u"&Sezione", m_sezione}}};
    return Quadro{
        {{u"Num. di &iscrizione", m_numero}, {u"&Sezione", m_sezione}, {u"Numero nella se&zione", m_nellaSezione}}};
}

void frmistr::proponi()
{
    // Runs at the start and at each change of section, and overwrites a number typed before the
    // change. The number in the section is optional: without one its box is left as it was.
    m_proposti =
        Delibere::proponi(sessione(), m_domanda.dati.intero(u"nr_albo"), inElenco(), m_sezione->codice().toString());
    m_numero->imposta(*m_proposti.iscrizione);
    if (m_proposti.nellaSezione)
        m_nellaSezione->imposta(*m_proposti.nellaSezione);
}

void frmistr::adatta()
{
    const bool approvata = decisione() == Esito::Approvata;
    // Numbers and start date have a use only when the application is approved. Disabling the date
    // also lifts the check on it in salva().
    m_numeri->setEnabled(approvata);
    m_decorrenza->setEnabled(approvata);
}

std::optional<int> frmistr::scelto(const CampoNumero *campo, std::optional<int> proposto) const
{
    const int numero = campo->intero();
    // With 120 proposed, a box holding 120 or 0 gives nothing and 125 gives 125. Where nothing was
    // proposed, an empty optional differs from every number, so any positive one counts as chosen.
    return numero > 0 && numero != proposto ? std::optional(numero) : std::nullopt;
}

// The next member is numbered on from a typo.
void frmistr::confermaOltre(CampoNumero *campo, std::optional<int> proposto)
{
    const std::optional<int> numero = scelto(campo, proposto);
    // The conditions are tried in order, and the question comes up only when none of those before
    // it holds; !proposto also guards the dereferences after it. With 120 proposed, 119 passes in
    // silence and 1200 has to be confirmed. A number equal to the proposal never gets this far, as
    // scelto() returns nothing for it.
    proseguiSe(
        !m_entra || decisione() != Esito::Approvata || !numero || !proposto || *numero < *proposto
            || dialogo().confermaConNo(
                u"Il primo numero di iscrizione libero è %1. Assegnare comunque il %2?"_s.arg(*proposto).arg(*numero),
                {}, Icona::Avviso),
        campo);
}

// Who comes with his number has it entered in the first box, but is known by the other.
void frmistr::confermaNellaSezione()
{
    // True when the registration number was changed and the one in the section was left as
    // proposed. With 120 and 45 proposed and 98 typed in the first box, the question shows the
    // section followed by 45, the number he will be known by.
    const bool soloIlPrimo = m_entra && decisione() == Esito::Approvata && m_proposti.nellaSezione
                             && scelto(m_numero, m_proposti.iscrizione)
                             && !scelto(m_nellaSezione, m_proposti.nellaSezione);
    const QString suo = m_sezione->codice().toString() + u' ' + QString::number(m_nellaSezione->intero());
    proseguiSe(!soloIlPrimo
                   || dialogo().confermaConNo(u"Elenchi e certificati riporteranno %1. Proseguire?"_s.arg(suo), {},
                                              Icona::Avviso),
               m_nellaSezione);
}

void frmistr::salva()
{
    // Passes when he leaves no register, or when the box is disabled because the application is
    // not approved; otherwise the date must be valid.
    esigi(!m_lascia || !m_decorrenza->isEnabled() || m_decorrenza->valida(), dataErrata, m_decorrenza);
    // The questions all come before Delibere::decidi, so that an answer of no stops the work while
    // nothing has been written.
    confermaLontane(dialogo(), {m_delibera, m_decorrenza});
    confermaDopoLaDomanda(dialogo(), m_delibera, m_domanda.dati.data(u"cd_data_pres"));
    confermaOltre(m_numero, m_proposti.iscrizione);
    confermaOltre(m_nellaSezione, m_proposti.nellaSezione);
    confermaNellaSezione();
    // The numbers go through scelto() again: one left as proposed is passed as absent, so the
    // number is settled by the decision and not by a proposal that may have aged.
    m_deciso =
        Delibere::decidi(sessione(), {.domanda = m_domanda.riga,
                                      .esito = decisione(),
                                      .data = m_delibera->data(),
                                      .numero = m_numeroDelibera->testo(),
                                      .decorrenza = m_decorrenza->data(),
                                      .numeri = {.iscrizione = scelto(m_numero, m_proposti.iscrizione),
                                                 .sezione = m_sezione->codice().toString(),
                                                 .nellaSezione = scelto(m_nellaSezione, m_proposti.nellaSezione)}});
    // Taken from the result and not from m_domanda, which may still hold the negative key of a new
    // person.
    m_esito.cdMatr = m_deciso.cdMatr;
    // Shows the numbers really given, which can differ from those proposed when the window opened.
    if (m_deciso.numeri.iscrizione)
        m_numero->imposta(*m_deciso.numeri.iscrizione);
    if (m_deciso.numeri.nellaSezione)
        m_nellaSezione->imposta(*m_deciso.numeri.nellaSezione);
}

void frmistr::concludi()
{
    // Read from the box again, so the outcome must not change between salva() and this call.
    const bool approvata = decisione() == Esito::Approvata;
    // Called for every outcome; the list names him only if he has entered a register, and is empty
    // for a rejection or a plain cancellation.
    Delibere::avvisaEseguita(sessione(), approvata && m_entra ? QVariantList{m_deciso.cdMatr} : QVariantList());
    if (!approvata)
        return;
    // Reached for approvals alone. completa is true for a registration or a passage and false for
    // a plain cancellation.
    AlboUnico::notifica(sessione(), this, m_deciso.cdMatr, {.completa = m_entra, .parti = AlboUnico::FlStato});
    Delibere::concludi(sessione(), m_deciso);
}
