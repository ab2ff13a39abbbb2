/*
 * Builds the three tabs of search criteria and turns what is entered there into a Ricerca. The
 * constructor calls one builder for each tab, and these create the fields that have no initialiser
 * in the class, so nothing may touch those fields earlier. Fields registered in m_criteri are
 * emptied together by svuota(); a few are left out of it on purpose or handled apart. ricerca()
 * reads every field, the hidden ones included, and an empty field becomes a criterion that narrows
 * nothing.
 */
#include "registers/trainees/search/search_panel.h"

#include "core/setting_names.h"
#include "registers/trainees/trainee.h"

using namespace Praticanti;

namespace {

// The entry without a code means "not asked"; 1 and 0 become true and false.
std::optional<bool> scelta(const CampoLista *lista)
{
    return lista->codice().isNull() ? std::nullopt : std::optional(lista->codice().toBool());
}

} // namespace

PannelloRicerca::PannelloRicerca(const Sessione &sessione) : m_sessione(sessione)
{
    // The builders run here, in this order, and fill the pointers that the lines below and
    // svuota() rely on.
    const Schede schede{
        {u"Ricerca", principali()}, {u"Altri criteri di ricerca", altri()}, {u"Dati Informativi", informativi()}};
    disponi(this, Colonna{schede});
    layout()->setContentsMargins({});
    // The panel keeps to its natural height, so that spare room in a window goes to what lies
    // beneath it.
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Maximum);
    // Only the row is hidden. The field exists in every edition, because ricerca() reads it
    // without asking which edition is running.
    mostraRiga(m_cassa, sessione.edizione.e({u"LUMERADO"}));
    svuota();
}

// The entry without a code comes first, so index 0 stands for "no choice"; svuota() counts on that
// for m_superato.
CampoLista *PannelloRicerca::siONo(const char16_t *nome, const QString &si, const QString &no, const QString &nessuno)
{
    return criterio(nome, nuovaLista({{nessuno, {}}, {si, 1}, {no, 0}}));
}

// Fills two neighbouring places of m_date: with prima = 2 these are m_date[2] and m_date[3], named
// ricdata2 and ricdata3. Callers must pass 0, 2, 4, 6 and 8, each once, or one period would
// overwrite another. periodo() has to be called with the same number.
Modulo::Voce PannelloRicerca::date(const QString &cosa, size_t prima)
{
    for (const size_t posto : {prima, prima + 1}) {
        m_date[posto] = conNome(u"ricdata%1"_s.arg(posto), new CampoData);
        m_date[posto]->seErrato(u"Data non corretta!"_s);
        m_date[posto]->setAccessibleName(cosa + (posto == prima ? u", dal"_s : u", al"_s));
        // Registered by hand, since the name is put together at run time and criterio() takes a
        // literal.
        m_criteri.push_back(m_date[posto]);
    }
    return {cosa, Fila{etichetta(u"dal"_s, m_date[prima]), m_date[prima], etichetta(u"al"_s, m_date[prima + 1]),
                       m_date[prima + 1], Spazio{}}};
}

Periodo PannelloRicerca::periodo(size_t prima) const
{
    return {m_date[prima]->data(), m_date[prima + 1]->data()};
}

Elemento PannelloRicerca::principali()
{
    for (CampoTesto *campo : {m_cognome, m_nome, m_codice, m_citta})
        campo->soloMaiuscole();
    // ricerca() converts this text with toInt(), so an empty field gives 0, which the query takes
    // as no number asked.
    m_numero->accetta(u"\\d*"_s);
    // The codes are compared as they are with cd_stato_corr and the event type, so they have to
    // match the values in the database.
    m_stato = criterio(u"rdata", new CampoOpzioni({{u"Praticante iscritto"_s, u"IS"_s},
                                                   {u"Praticante cancellato"_s, u"CA"_s},
                                                   {u"Praticante in fine pratica"_s, u"FP"_s},
                                                   {u"Praticante sospeso per interruz. pratica"_s, u"IN"_s},
                                                   {u"Praticante sospeso per motivi disciplinari"_s, u"PD"_s}}));
    // Only "F" asks for the effective date; "E" and no choice both search by the deliberation.
    m_tipoData = criterio(u"optTipoData",
                          new CampoOpzioni({{u" Delibera"_s, u"E"_s}, {u"Decorrenza"_s, u"F"_s}}, {}, Qt::Horizontal));
    // Named but not registered as a criterion, so a reset leaves the chosen order as it is.
    m_ordine = conNome(u"optOrdinamento"_s,
                       new CampoOpzioni({{u"Cognome"_s, u"C"_s}, {u"Matricola"_s, u"M"_s}}, u"C"_s, Qt::Horizontal));
    return Fila{
        Gruppo{u"Criteri di Ricerca", Colonna{Quadro{{{u"&Cognome", m_cognome}, {u"&Nome", m_nome}},
                                                     {{u"Codice Fiscale", m_codice}, {u"Num. Iscrizione", m_numero}},
                                                     {{u"Città", m_citta}, {u"C.A.P.", m_cap}},
                                                     {{u"Sessione", m_sessioneEsame}, {u"Esame", m_superato}},
                                                     {{u"Ordinamento:", Fila{m_ordine, Spazio{}}}}},
                                              Spazio{}}},
        Colonna{Gruppo{u"Stato", m_stato},
                Gruppo{u"Ricerca per Data", Colonna{date(u"Ricerca per Data"_s, 0).campo, m_tipoData}}},
    };
}

Elemento PannelloRicerca::altri()
{
    m_diretti = criterio(u"chkNonIscritti", new CampoSpunta(u"Iscritti per ammissione all'Esame di Abilitazione"_s));
    // With "Tutti" ticked ricerca() ignores m_diretti, so the box is greyed out to show that it
    // has no effect.
    connect(m_tutti, &QCheckBox::toggled, m_diretti, &QWidget::setDisabled);
    m_requisito = criterio(u"cmbRequisiti", nuovaLista(requisiti(m_sessione.db)));
    m_cassa = criterio(u"cmbIscrCassa", nuovaLista(statiCassa()));
    // A blank first entry, so that the user can go back to asking nothing about the fund.
    m_cassa->insertItem(0, {});
    return Colonna{
        Fila{Modulo{date(u"Fine Pratica"_s, 2), date(u"Data di Nascita"_s, 4), date(u"Data Iscrizione"_s, 6),
                    date(u"Inizio Pratica"_s, 8)},
             Colonna{Modulo{{u"Requisito", m_requisito},
                            {u"Stato Iscrizione Ravi", m_albo},
                            {u"Stato Iscrizione Cassa Previdenza", m_cassa}},
                     Fila{m_rivista, m_tutti, m_diretti, Spazio{}}, Spazio{}},
             attestati()},
        esame(),
    };
}

Elemento PannelloRicerca::attestati()
{
    auto *riquadro = new QWidget;
    auto *griglia = new QGridLayout(riquadro);
    griglia->setContentsMargins({});
    // The bindings are references into m_attestati, so assigning to them fills the array. The
    // counter starts at 1 for names and labels, and the grid rows use semestre - 1.
    for (int semestre = 1; auto &[ricevuto, includi] : m_attestati) {
        ricevuto = conNome(u"chkSemestre%1"_s.arg(semestre), new CampoSpunta(nomeAttestato(semestre)));
        includi = conNome(u"chkIncludi%1"_s.arg(semestre), new CampoSpunta(u"Includi"_s));
        includi->setToolTip(u"Filtra in base ad Attestato %1"_s.arg(semestre));
        m_criteri.insert(m_criteri.end(), {ricevuto, includi});
        griglia->addWidget(ricevuto, semestre - 1, 0);
        // The increment sits in the last use of the counter; anything added after it in the loop
        // would already see the next semester.
        griglia->addWidget(includi, semestre++ - 1, 1);
    }
    // The boxes are hidden, not skipped, because ricerca() and svuota() go through all four pairs
    // in any case.
    if (!m_sessione.impostazioni(Impostazioni::RelazioniSemestraliPraticanti))
        riquadro->hide();
    return riquadro;
}

Elemento PannelloRicerca::esame()
{
    // The date and description are wrapped in COALESCE because joining a NULL with || would make
    // the whole label NULL. The ID is the entry's code, which the search compares with
    // ID_esami_abilitazione.
    m_esame = criterio(u"cmbEsameAbilitazione",
                       nuovaLista(m_sessione.db, u"SELECT COALESCE(strftime('%d/%m/%Y', DataEsame), '') || ' - ' "
                                                 "|| COALESCE(Descrizione, ''), ID FROM esami_abilitazione "
                                                 "ORDER BY DataEsame DESC"_s));
    m_esame->insertItem(0, {});
    m_esito =
        criterio(u"cmbPromosso",
                 nuovaLista({{}, {u"Promosso"_s, u"S"_s}, {u"Non Promosso"_s, u"N"_s}, {u"Non Presente"_s, u"X"_s}}));
    m_asteriscati = criterio(
        u"chkAsteriscati",
        new CampoSpunta(u"Seleziona i praticanti che al momento della richiesta non avevano terminato il tirocinio"_s));
    return Gruppo{u"Esame di Abilitazione",
                  Colonna{Quadro{{{u"Candidati all'Esame", m_esame}, {u"Lettera di invito all'Esame", m_invito}},
                                 {{u"Esito Esame", m_esito}, {u"Richiesta di partecipazione all'Esame", m_richiesta}}},
                          m_asteriscati}};
}

Elemento PannelloRicerca::informativi()
{
    // The tree is not among m_criteri, so svuota() has to clear it separately.
    m_albero = conNome(u"tvwDI"_s, new AlberoDati(m_sessione.db));
    m_legame = criterio(u"cmbAndOr", nuovaLista({{u"And"_s, false}, {u"Or"_s, true}}));
    // This choice is no registered criterion either: after a reset it still stands where the user
    // left it.
    m_includi =
        conNome(u"optIncludiEscludi"_s, new CampoOpzioni({{u"Corrispondono ai criteri di ricerca"_s, u"S"_s},
                                                          {u"Non corrispondono ai criteri di ricerca"_s, u"N"_s}},
                                                         u"S"_s));
    return Fila{m_albero, Colonna{Modulo{{u"Condizione per criteri multipli", m_legame}},
                                  Gruppo{u"Includi coloro che:", m_includi}, Spazio{}}};
}

Ricerca PannelloRicerca::ricerca() const
{
    // Checked before anything is read, since Periodo treats an invalid day as no limit and a
    // mistyped date could widen the search unnoticed.
    std::ranges::for_each(m_date, &Campo::esigiLeggibile);
    // Designated initialisers must follow the order in which Ricerca declares its members. The
    // certificates are missing here because they are worked out from two boxes each, below.
    Ricerca cercata{.cognome = m_cognome->testo(),
                    .nome = m_nome->testo(),
                    .codiceFiscale = m_codice->testo(),
                    .citta = m_citta->testo(),
                    .cap = m_cap->testo(),
                    .sessione = m_sessioneEsame->testo(),
                    .numero = m_numero->testo().toInt(),
                    .esameSuperato = scelta(m_superato),
                    .stato = m_stato->valore().toString(),
                    .evento = periodo(0),
                    .perDecorrenza = m_tipoData->valore() == u"F"_s,
                    .finePratica = periodo(2),
                    .nascita = periodo(4),
                    .iscrizione = periodo(6),
                    .inizioPratica = periodo(8),
                    .rivista = m_rivista->isChecked(),
                    .accessoDiretto = m_tutti->isChecked() ? std::nullopt : std::optional(m_diretti->isChecked()),
                    .requisito = m_requisito->codice(),
                    .cassa = m_cassa->codice(),
                    .iscrittoAlbo = scelta(m_albo),
                    .esame = m_esame->codice(),
                    .invitato = scelta(m_invito),
                    .richiesta = scelta(m_richiesta),
                    .esito = m_esito->codice().toString(),
                    .primaDellaFine = m_asteriscati->isChecked(),
                    .dati = m_albero->spuntati(),
                    .bastaUno = m_legame->codice().toBool(),
                    .escludi = m_includi->valore() == u"N"_s,
                    .perMatricola = m_ordine->valore() == u"M"_s};
    // "Received" ticked asks for the certificate, with or without "Includi". "Includi" alone asks
    // for those who lack it, and with neither box ticked the semester is not tested.
    std::ranges::transform(m_attestati, cercata.attestati.begin(), [](const auto &caselle) {
        const auto &[ricevuto, includi] = caselle;
        return ricevuto->isChecked() || includi->isChecked() ? std::optional(ricevuto->isChecked()) : std::nullopt;
    });
    return cercata;
}

// These two lists are put back on their first entries, "(Tutti)" and "And". The sort order, the
// include or exclude choice and "Tutti" keep their values.
void PannelloRicerca::svuota()
{
    std::ranges::for_each(m_criteri, &Campo::svuota);
    m_superato->setCurrentIndex(0);
    m_legame->setCurrentIndex(0);
    m_albero->svuota();
}

// Ticking "Tutti" from here also disables m_diretti, through the connection made in altri().
void PannelloRicerca::preimposta(const QString &stato, bool tutti)
{
    m_stato->imposta(stato);
    m_tutti->setChecked(tutti);
}
