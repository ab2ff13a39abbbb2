/*
 * Lays out the fields of a yearly run and carries them to and from an Emissione. All the
 * instalment date boxes are made at the start, and the number in m_rate decides how many are shown
 * and read. avvia fits the form to the kind of subject; after that mostra or proponi fills or
 * adjusts it, and leggi checks the entries and builds the run from them.
 */
#include "fees/generation/yearly/run_fields.h"

#include "fees/generation/yearly/age_bands.h"

namespace Quote {

CampiEmissione::CampiEmissione(const Sessione &sessione, Soggetti soggetti)
    : m_sessione(sessione), m_soggetti(soggetti), m_pagamento(sessione.db)
{
    m_pagamento.pagamento->segnaObbligatorio(true);
    for (int i = 0; i < rateMassime; ++i) {
        m_scadenze.push_back(nuovaData(u"scadenza%1"_s.arg(i)));
        m_scadenze.back()->segnaObbligatorio(true);
    }
    // Where fees go by age bands, the same box carries another label; leggi still reads it into
    // sospesi.
    if (perFasceDiEta(sessione, soggetti))
        m_sospesi->setText(u"AncheSospesiTempoDeterm"_s);
}

Elemento CampiEmissione::modulo()
{
    const Modulo fine{{u"Escludi i praticanti che hanno terminato il tirocinio al", m_finePratica}};
    // Keeps the whole form in m_tutti for abilita. Laying out the amounts also sets
    // m_riquadroAgevolata, which avvia and proponi use, so this has to run before them.
    m_tutti =
        Colonna{
            Gruppo{u"Pagamento", m_pagamento.modulo()},
            Gruppo{u"Importi", importi()},
            Gruppo{u"Scadenze", scadenze()},
            Fila{m_sospesi, Spazio{}, fine},
        }
            .widget();
    return m_tutti;
}

Elemento CampiEmissione::importi()
{
    m_riquadroAgevolata = Gruppo{u"Quota Consiglio Nazionale - agevolazione nuovi iscritti",
                                 Quadro{{{u"Anno di prima iscrizione dal", m_agevolataDal},
                                         {u"al", m_agevolataAl},
                                         {u"Nati dopo il", m_agevolataNascita},
                                         {u"Quota agevolata", m_agevolata}}}}
                              .riquadro();
    return Colonna{
        Quadro{{{u"Contributo &Aggiuntivo", m_contributo}, {u"Data delibera", m_deliberaContributo}},
               {{u"&Quota Consiglio Nazionale", m_nazionale}, {u"Data delibera", m_deliberaNazionale}}},
        conNome(u"fraQA"_s, m_riquadroAgevolata),
        Modulo{{u"&Causale", m_causale}},
    };
}

// The boxes keep their places while they are hidden, so that the window doesn't jump.
Elemento CampiEmissione::scadenze()
{
    auto *griglia = new QGridLayout;
    for (int i = 0; i < rateMassime; ++i) {
        CampoData *scadenza = m_scadenze[size_t(i)];
        // Four instalments to a row, each taking a label column and a box column: the sixth, i =
        // 5, lands in row 1, columns 2 and 3.
        int colonna = i % 4 * 2;
        for (QWidget *controllo : std::array<QWidget *, 2>{etichetta(u"%1^a rata"_s.arg(i + 1), scadenza), scadenza}) {
            QSizePolicy misura = controllo->sizePolicy();
            misura.setRetainSizeWhenHidden(true);
            controllo->setSizePolicy(misura);
            griglia->addWidget(controllo, i / 4, colonna++, Qt::AlignRight);
        }
    }
    // The instalments use columns 0 to 7; the empty ninth takes the spare width, so they stay
    // together on the left.
    griglia->setColumnStretch(8, 1);
    return Colonna{Modulo{{u"N. &Rate", Fila{m_rate, m_rate->frecce(u"Spin1"_s, 1, rateMassime)}}}, griglia};
}

void CampiEmissione::avvia()
{
    // Trainees get the end-of-training date and no national share; the reduced share is shown just
    // for those on a register or list.
    mostraRiga(m_finePratica, m_soggetti == Soggetti::Praticanti);
    mostraRiga(m_nazionale, m_soggetti != Soggetti::Praticanti);
    mostraRiga(m_deliberaNazionale, m_soggetti != Soggetti::Praticanti);
    m_riquadroAgevolata->setVisible(iscritti(m_soggetti));
    // Connected before the count is set, so that setting it to 1 at once hides the other eleven
    // dates.
    QObject::connect(m_rate, &QLineEdit::textChanged, m_rate, [this] { mostraScadenze(); });
    m_rate->impostaIntero(1);
}

void CampiEmissione::mostraScadenze()
{
    // Typing 15 puts 12 back into the field. A zero is left as typed, and rate() counts it as 1,
    // so the first date stays in view.
    if (m_rate->intero() > rateMassime)
        m_rate->impostaIntero(rateMassime);
    for (int i = 0; i < rateMassime; ++i)
        mostraRiga(m_scadenze[size_t(i)], i < rate());
}

void CampiEmissione::proponi(const ParametriQuota &parametri)
{
    // Two editions have their own starting points: one proposes a birth date for the reduced share
    // of 2015, the other hides the national share when the set is divided by category. Hiding a
    // field doesn't empty it, and leggi reads it all the same.
    if (m_sessione.edizione.e({u"DORVALIS"}) && parametri.ambito.anno == 2015 && iscritti(m_soggetti))
        m_agevolataNascita->impostaData({1978, 12, 31});
    if (m_sessione.edizione.e({u"NEBROVA"}) && parametri.criteri.suddivisione == Suddivisione::Categoria) {
        mostraRiga(m_nazionale, false);
        m_riquadroAgevolata->hide();
    }
}

void CampiEmissione::mostra(const Emissione &emissione)
{
    m_pagamento.pagamento->imposta(emissione.tipoPagamento);
    m_contributo->impostaImporto(emissione.contributo);
    m_deliberaContributo->impostaData(emissione.deliberaContributo);
    m_nazionale->impostaImporto(emissione.nazionale);
    m_deliberaNazionale->impostaData(emissione.deliberaNazionale);
    m_agevolataDal->impostaIntero(emissione.nazionaleAgevolata.dal);
    m_agevolataAl->impostaIntero(emissione.nazionaleAgevolata.al);
    m_agevolataNascita->impostaData(emissione.nazionaleAgevolata.nascita);
    m_agevolata->impostaImporto(emissione.nazionaleAgevolata.importo);
    m_rate->impostaIntero(int(emissione.scadenze.size()));
    // value() gives an invalid date past the end of the list, so boxes beyond the run's
    // instalments don't keep a date from a set shown earlier.
    for (int i = 0; i < rateMassime; ++i)
        m_scadenze[size_t(i)]->impostaData(emissione.scadenze.value(i));
}

// Day and month stay as they are: a 29 February is for the user to correct.
void CampiEmissione::unAnnoDopo()
{
    m_deliberaContributo->clear();
    m_deliberaNazionale->clear();
    for (int i = 0; i < rateMassime; ++i) {
        CampoData *scadenza = m_scadenze[size_t(i)];
        const QDate giorno = scadenza->data();
        // The first due date is emptied whatever it was, and so are those beyond the number of
        // instalments; only the later ones in use move on by a year.
        const bool resta = i > 0 && i < rate() && giorno.isValid();
        // Put together as text because a QDate can't hold a day that doesn't exist, and addYears
        // would quietly turn 29/02/2024 into 28/02/2025. Here it becomes 29/02/2025, which leggi
        // refuses until it is corrected.
        scadenza->setText(resta ? giorno.toString(u"dd/MM/"_s) + QString::number(giorno.year() + 1) : QString());
    }
}

Agevolazione CampiEmissione::nazionaleAgevolata() const
{
    const QString errata =
        u"I parametri per la quota agevolata al Consiglio Nazionale non sono inseriti correttamente"_s;
    // Tested apart, because a birth date that can't be read would otherwise look like one left
    // empty.
    esigi(!m_agevolataNascita->errato(), errata, m_agevolataDal);
    const Agevolazione letta{m_agevolataDal->intero(), m_agevolataAl->intero(), m_agevolataNascita->data(),
                             m_agevolata->euro()};
    // Leaving everything empty means no reduced share. Once something is entered there must be an
    // amount, and either a span of years or a birth date. A birth date with an amount passes, as 0
    // >= 0; a first year of 2020 without a last one fails, as 0 < 2020.
    if (letta.nascita.isValid() || letta.dal > 0 || letta.al > 0 || letta.importo > Euro()) {
        const bool perQualcuno = (letta.dal > 0 && letta.al > 0) || letta.nascita.isValid();
        esigi(perQualcuno && letta.importo > Euro() && letta.al >= letta.dal, errata, m_agevolataDal);
    }
    return letta;
}

// Stops at the first entry that is wrong, with the focus target passed to esigi. The roll stays
// empty in what it returns, since this form has no fields for it.
Emissione CampiEmissione::leggi(const ParametriQuota &parametri) const
{
    esigi(!tipoPagamento().isEmpty(), u"Tipo di pagamento non corretto"_s, m_pagamento.pagamento);
    Emissione emissione{.parametri = parametri,
                        .contributo = m_contributo->euro(),
                        .deliberaContributo = m_deliberaContributo->data(),
                        .nazionale = m_nazionale->euro(),
                        .deliberaNazionale = m_deliberaNazionale->data(),
                        .nazionaleAgevolata = nazionaleAgevolata(),
                        .tipoPagamento = tipoPagamento(),
                        .tipoVersamento = m_pagamento.tipoVersamento(),
                        .causale = m_causale->testo(),
                        .sospesi = m_sospesi->isChecked()};
    // Only the dates in view are checked and read, so scadenze has exactly as many entries as
    // there are instalments; dates left in hidden boxes don't count.
    for (CampoData *scadenza : dateScadenza()) {
        esigi(scadenza->valida(), u"Data non corretta"_s, scadenza);
        emissione.scadenze << scadenza->data();
    }
    emissione.finePratica = m_finePratica->data();
    return emissione;
}

} // namespace Quote
