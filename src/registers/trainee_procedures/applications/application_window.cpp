/*
 * Runs the window in which a trainee's application is entered, changed or viewed. Two facts steer
 * it: whether it is a cancellation, fixed at construction, and whether it is new, that is, opened
 * without a row. m_maschera gets the callbacks: carica() fills the fields, adatta() sets what can
 * be edited, controlla() refuses bad input and salva() writes through DomandePrat. The trainee's
 * key, m_cdMatr, is shared by loading, choosing, checking and saving.
 */
#include "registers/trainee_procedures/applications/application_window.h"

#include "core/operations.h"
#include "core/refusal_title.h"
#include "registers/common/people/tax_code_check.h"
#include "registers/trainees/trainee.h"

static const Catalogo::Voce<domprat> voce(u"domprat", Area::PraticantiPratiche);

// With a row, the kind comes from the stored type, whatever the operation; without one, the
// operation itself is compared with CA. Members are built in the order the class declares them,
// and m_maschera must stay last: regole() passes the addresses of the four field sets and, through
// obbligatori(), reads m_cancellazione.
domprat::domprat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_cancellazione((apertura.riga ? DomandePrat::leggi(sessione.db, apertura.riga).testo(u"cd_tipo_domanda")
                                     : apertura.operazione)
                      == u"CA"),
      m_persona(sessione.schema.tabella(u"praticante")),
      m_dati(sessione.schema.tabella(u"tb_domande_prat")),
      m_ingresso(sessione.schema.tabella(u"tb_domande_prat")),
      m_uscita(sessione.schema.tabella(u"tb_domande_prat")),
      m_maschera(this, regole())
{
    setWindowTitle(
        sessione.collegio.nome
        + (m_cancellazione ? u" - Domanda di cancellazione Praticanti"_s : u" - Domanda di iscrizione Praticanti"_s));
    intitolaRifiutiAllEnte(*this);
    disponiFinestra();
    if (!m_cancellazione)
        preparaMenu();
    // Filled before collega(), so that filling doesn't set off the query for the city, and before
    // avvia(), so that stored values find their entries.
    caricaListe();
    collega();
    // Has to precede avvia(), since regole() asks for editing from the start.
    if (apertura.operazione == Operazioni::SolaLettura)
        m_maschera.vieta();
    m_maschera.avvia();
    if (m_cancellazione && nuova())
        m_ricerca->setFocus();
}

Maschera::Regole domprat::regole()
{
    // The callbacks use m_maschera, which is still being built when this runs, so they are just
    // stored here and can't be called yet. A new application has no row to lock.
    return {.area = Area::PraticantiPratiche,
            .campi = {&m_persona, &m_dati, &m_ingresso, &m_uscita},
            .blocco = nuova() ? DaBloccare{} : DaBloccare{u"tb_domande_prat"_s, apertura().riga},
            .subito = Modo::Modifica,
            .comandi = PratichePrat::comandiModulo(),
            .obbligatori = obbligatori(),
            .carica = [this] { carica(); },
            .adatta = [this] { adatta(); },
            .controlla = [this] { controlla(); },
            .salva = [this] { salva(); },
            .eseguita = PratichePrat::eseguita};
}

std::vector<Obbligatorio> domprat::obbligatori() const
{
    // A cancellation shows the personal data read-only, so it demands just the filing details. The
    // names are those of the controls, not of the columns.
    if (m_cancellazione)
        return {{u"datainvio"_s, u"E' obbligatorio inserire la data di presentazione della domanda"_s},
                {u"dataprot"_s, u"E' obbligatorio inserire la data di protocollo della domanda"_s},
                {u"numproto"_s, u"E' obbligatorio inserire il numero di protocollo"_s}};
    const QString data = u"Data non corretta!"_s;
    return {{u"icognome"_s, u"E' obbligatorio fornire nome e cognome!"_s},
            {u"inome"_s, u"E' obbligatorio fornire nome e cognome!"_s},
            {u"cittanas"_s, u"E' obbligatorio il luogo di nascita!"_s},
            {u"provnas"_s, u"E' obbligatorio fornire la provincia di nascita!"_s},
            {u"datanascita"_s, data},
            {u"cittares"_s, u"Occorre inserire il luogo di residenza!"_s},
            {u"provres"_s, u"Occorre inserire la provincia di residenza!"_s},
            {u"capres"_s, u"Occorre inserire il C.A.P. di residenza!"_s},
            {u"viares"_s, u"Occorre inserire la via di residenza!"_s},
            {u"codfisc"_s, u"E' obbligatorio fornire il codice fiscale!"_s},
            {u"nazione"_s, u"E' obbligatorio fornire la nazionalità!"_s},
            {u"datainvio"_s, data},
            {u"ctribunale"_s, u"Occorre inserire il tribunale!"_s},
            {u"dataprot"_s, data},
            {u"numproto"_s, u"E' obbligatorio inserire il numero di protocollo!"_s}};
}

void domprat::carica()
{
    if (nuova())
        return;
    const Record domanda = DomandePrat::leggi(db(), apertura().riga);
    m_cdMatr = domanda.intero(u"nr_collegio");
    m_persona.mostra(Praticanti::leggi(db(), m_cdMatr));
    m_dati.mostra(domanda);
    if (m_cancellazione) {
        m_uscita.mostra(domanda);
        // The choice offers just RI and AL, so another stored motive, such as FP, is shown as AL.
        return m_uscita.campo(u"cd_mot_evento"_s)
            ->imposta(domanda.testo(u"cd_mot_evento") == u"RI" ? u"RI"_s : u"AL"_s);
    }
    m_ingresso.mostra(domanda);
    // The row keeps documents 0, 2 and 8 flipped when cd_allegato6 is set, so the values are
    // turned back on a copy and then shown: with 6 and 0 both stored as 1, box 0 ends up unticked.
    QVariantMap consegnati = m_ingresso.valori();
    DomandePrat::invertiAutocertificati(consegnati);
    for (const auto &[colonna, valore] : consegnati.asKeyValueRange())
        m_ingresso.campo(colonna)->imposta(valore);
    m_diretto->setChecked(domanda.testo(u"cd_mot_evento") == u"NI");
    m_requisito->setEnabled(!domanda.valore(u"cd_requisito").isNull());
}

// Who applies, and for what, is fixed once the application stands.
void domprat::adatta()
{
    const bool daPresentare = m_maschera.scrive() && nuova();
    Campo *provenienza = m_ingresso.campo(u"fl_prov"_s);
    Campo *collegio = m_ingresso.campo(u"cd_sg_prov_collegio"_s);
    m_persona.soloLettura(m_cancellazione || !m_maschera.scrive());
    // SalvaModificaDomanda() drops the first three of these from a change, so edits to them on a
    // stored application would be lost.
    for (Campo *campo :
         std::initializer_list<Campo *>{m_dati.campo(u"nr_protocollo"_s), provenienza, collegio, m_diretto})
        campo->soloLettura(!daPresentare);
    provenienza->widget()->setEnabled(!m_diretto->isChecked());
    collegio->widget()->setEnabled(provenienza->valore().toBool());
    // controllaIscrizione() demands an institute when this list is enabled, and
    // completaIscrizione() drops titolo_studio when cd_allegato6 is off, so these conditions must
    // stay in step.
    m_istituto->setEnabled(m_ingresso.valore(u"cd_allegato6"_s).toBool());
    m_uscita.campo(u"ds_motivo"_s)->widget()->setEnabled(m_uscita.valore(u"cd_mot_evento"_s) == u"AL"_s);
    m_ricerca->setEnabled(daPresentare && Catalogo::apribile(sessione(), u"RicPrat"_s));
}

void domprat::scegliPraticante()
{
    const Passaggio scelto =
        Catalogo::apri(sessione(), u"RicPrat"_s, {.operazione = Operazioni::SceltaRichiedente, .classe = u"P"_s}, this);
    if (!scelto.confermato)
        return;
    m_persona.mostra(Praticanti::leggi(db(), scelto.cdMatr));
    m_cdMatr = scelto.cdMatr;
    m_dati.campo(u"cd_data_pres"_s)->widget()->setFocus();
}

void domprat::controlla()
{
    if (!nuova())
        return;
    // A key of 0 means that nobody was chosen yet; a negative key counts as a choice.
    esigi(!m_cancellazione || m_cdMatr, u"Occorre scegliere il praticante con il pulsante Ricerca!"_s, m_ricerca);
    DomandePrat::esigiProtocolloLibero(db(), m_dati.valori());
    esigi(!m_diretto->isChecked() || !m_requisito->valore().isNull(),
          u"Requisito per l'accesso diretto all'esame di abilitazione non indicato!"_s, m_requisito);
}

void domprat::controllaIscrizione()
{
    proseguiSe(m_aiuto->verifica());
    esigi(!m_istituto->isEnabled() || !m_istituto->valore().isNull(),
          u"Specificare l'istituto dove si ha conseguito il titolo di studio !"_s, m_istituto, Icona::Nessuna);
    // A new applicant is compared with the people already stored under the same tax code; for a
    // stored one, the check gets the changed personal fields and his own key.
    if (nuova())
        confermaNuovaAnagrafica(dialogo(), DomandePrat::omonimo(db(), m_persona.valori()));
    else
        proseguiSe(CodiceFiscale::confermaSeDiAltri(sessione(), u"P", m_persona.cambiati(), m_cdMatr), u"cd_fiscale"_s);
}

// Merges the field sets into the two maps that DomandePrat saves, taking m_uscita or m_ingresso by
// the kind of application. With motive RI the text is emptied, because adatta() disables its field
// but doesn't clear what was typed for AL.
DomandePrat::Domanda domprat::domanda() const
{
    DomandePrat::Domanda domanda{m_persona.valori(), m_dati.valori()};
    domanda.dati.insert((m_cancellazione ? m_uscita : m_ingresso).valori());
    if (!m_cancellazione)
        domanda.dati[u"fl_prov"_s] = m_ingresso.valore(u"fl_prov"_s).toInt();
    else if (domanda.dati[u"cd_mot_evento"_s] == u"RI"_s)
        domanda.dati[u"ds_motivo"_s] = u""_s;
    return domanda;
}

void domprat::salva()
{
    // A stored application without changes is neither checked nor written, and m_esito stays as it
    // was.
    if (!nuova() && !m_maschera.cambiata())
        return;
    if (!m_cancellazione)
        controllaIscrizione();
    if (!nuova())
        DomandePrat::SalvaModificaDomanda(db(), apertura().riga, domanda());
    else if (m_cancellazione)
        DomandePrat::SalvaDomandaCancellazione(db(), m_cdMatr, domanda().dati);
    else
        m_cdMatr = DomandePrat::SalvaDomandaIscrizione(db(), domanda(), m_diretto->isChecked());
    m_esito.cdMatr = m_cdMatr;
}
