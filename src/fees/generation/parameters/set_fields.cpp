/*
 * Builds the editor of a fee set, fills it from a set and reads a checked set back. m_criteri is
 * the state that the parts share: a click on a criterion works out new criteria, and
 * mostraCriteri() then sets the ticks, the boxes in view and the labels from them. modulo()
 * creates the check boxes and the group boxes, so it has to run before a set is shown. leggi()
 * takes the amounts from the fields of the current model alone, and passes the result through
 * verificaParametri() before handing it out.
 */
#include "fees/generation/parameters/set_fields.h"

#include "fees/common/roll.h"
#include "fees/generation/parameters/set_checks.h"

namespace Quote {

namespace {

// The placeholder is filled with nothing for the label, and with the number and a space for the
// question: "12 " gives "Massimo numero di 12 anni intercorsi ...".
const QString anniAbilitazione = u"Massimo numero di %1anni intercorsi tra abilitazione e iscrizione"_s;

// Without a registration date the wording is that of the first registration, which is also what
// agevolazioni() starts with.
QString etichettaDal(DataIscrizione data)
{
    return data == DataIscrizione::Iscrizione  ? u"Anno di iscrizione dal"_s
           : data == DataIscrizione::Anzianita ? u"Anno di anzianità dal"_s
                                               : u"Anno di prima iscrizione dal"_s;
}

} // namespace

QPushButton *aiutoQuota(Dialogo &dialogo, int numero, const QString &testo)
{
    const QString alNetto = u"Qualora si intendesse tenere separata, a fini contabili, la quota da girare al Consiglio "
                            "Nazionale, occorre inserire l'importo al netto della quota al Consiglio Nazionale"_s;
    auto *aiuto = conNome(u"cmdHelpQuota%1"_s.arg(numero), new QPushButton(u"?"_s));
    // Qt makes push buttons in a dialog auto-default, so Enter in a field could otherwise open the
    // help.
    aiuto->setAutoDefault(false);
    aiuto->setStyleSheet(u"padding: 4px 0"_s);
    // As wide as it is high. The style sheet comes first because its padding counts in the size
    // hint.
    aiuto->setFixedWidth(aiuto->sizeHint().height());
    // The text is copied into the handler, but the dialog is held by reference and must outlive
    // the button.
    QObject::connect(aiuto, &QPushButton::clicked, aiuto,
                     [&dialogo, detto = testo.isEmpty() ? alNetto : testo] { dialogo.mostra(detto, Icona::Nessuna); });
    return aiuto;
}

CampiParametri::CampiParametri(const Sessione &sessione, Soggetti soggetti, Maschera &maschera)
    : m_sessione(sessione),
      m_soggetti(soggetti),
      m_maschera(maschera),
      m_albo(sessione.db, u"combo0"_s),
      m_nuovi(nuovaAgevolazione({}, {}, u"iniziale"_s)),
      m_senior(nuovaAgevolazione(u"Senior"_s, u" (Senior)"_s, u"limite"_s))
{
    for (const QString &tipo : {u"P"_s, u"S"_s})
        m_tipo->aggiungi(DescrizioneTipoRuolo(tipo), tipo);
    segui(m_albo.lista);
    segui(m_albo.tutti);
    // The choice of every register is open for Albo, and for other members only in one edition;
    // elsewhere the box keeps the value that the shown set gives it.
    m_albo.tutti->setEnabled(soggetti == Soggetti::Albo || (iscritti(soggetti) && sessione.edizione.e({u"DORVALIS"})));
}

// The group goes into the control names: an empty one gives mskPrimaIscrDal, "Senior" gives
// mskSeniorPrimaIscrDal. verificaParametri() points to the fields by these names, so they must
// change together. The suffix only tells the two groups apart in the error messages.
CampiParametri::CampiAgevolazione CampiParametri::nuovaAgevolazione(const QString &gruppo, const QString &suffisso,
                                                                    const QString &suggerimento)
{
    const CampiAgevolazione campi{segui(new CampoCifre(u"msk%1PrimaIscrDal"_s.arg(gruppo))),
                                  segui(new CampoCifre(u"msk%1PrimaIscrAl"_s.arg(gruppo))),
                                  segui(nuovaData(u"msk%1DataRifNascita"_s.arg(gruppo),
                                                  u"La data di riferimento nascita non è valida!"_s + suffisso)),
                                  segui(new CampoImporto(u"txt%1Quota"_s.arg(gruppo)))};
    campi.nascita->setToolTip(u"E' la data di nascita %1 per applicare l'agevolazione"_s.arg(suggerimento));
    campi.importo->seErrato(u"Occorre inserire l'importo della quota agevolata!"_s + suffisso);
    return campi;
}

Elemento CampiParametri::conAiuto(CampoImporto *importo, int numero, const QString &testo) const
{
    return Fila{importo, aiutoQuota(m_sessione.dialogo, numero, testo)};
}

Elemento CampiParametri::modulo()
{
    const Quadro chiave{{{u"Anno Riferimento &Quote", Fila{m_anno, segui(m_anno->frecce(u"Spinanno"_s, 1900, 9999))}},
                         {u"Tipo &Emissione Quota", m_tipo},
                         {m_sessione.edizione.nomeRegistro(), m_albo.fila()}}};
    const Quadro unica{{{u"Importo Quota Netto", conAiuto(m_unica, 0)}, {u"Importo Quota Ridotta", m_ridotta}}};
    // Suddivisa has no box of its own, so with that model mostraCriteri() hides all three.
    m_riquadri = {{Modello::QuotaUnica, conNome(u"frquotaunica"_s, unica.widget())},
                  {Modello::NuoviIscritti, conNome(u"fraAgevolazioni"_s, agevolazioni().widget())},
                  {Modello::Abilitazione, conNome(u"fraIscrittiAbilitati"_s, abilitazione().widget())}};
    // A fixed height keeps the box in view from stretching into spare room.
    for (const auto &[modello, riquadro] : m_riquadri)
        riquadro->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    QWidget *criteri = caselle().widget(); // a row whose boxes are all hidden would take the spare height
    criteri->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    return Colonna{chiave, criteri, m_riquadri[Modello::QuotaUnica], m_riquadri[Modello::NuoviIscritti],
                   m_riquadri[Modello::Abilitazione]};
}

CampoSpunta *CampiParametri::casella(Criterio criterio, const QString &nome, const QString &testo)
{
    auto *nuova = m_caselle[criterio] = segui(conNome(nome, new CampoSpunta(testo)));
    // clicked() comes from the user only, whereas toggled() would also fire on the setChecked()
    // calls in mostraCriteri() and start the handler again. The tick that the click made is not
    // final: spunta() gives the new criteria, and the boxes are set from those.
    QObject::connect(nuova, &QCheckBox::clicked, nuova,
                     [this, criterio](bool si) { mostraCriteri(spunta(m_criteri, criterio, si, m_soggetti)); });
    return nuova;
}

Elemento CampiParametri::caselle()
{
    using enum Criterio;
    return Colonna{
        Fila{casella(QuotaUnica, u"ckQuota"_s, u"Quota Unica"_s), Spazio{}},
        Fila{casella(Iscrizione, u"ckIscrizione"_s, u"Data Iscrizione"_s),
             casella(PrimaIscrizione, u"ckPrimaIscrizione"_s, u"Data Prima Iscrizione"_s),
             casella(Anzianita, u"ckAnzianita"_s, u"Data Anzianità"_s),
             casella(Nascita, u"ckNascita"_s, u"Data Nascita"_s),
             casella(Abilitazione, u"ckIscrizAbilitazione"_s, u"Data Iscriz. e Abilitazione"_s), Spazio{}},
        Fila{casella(Tribunale, u"ckTribunale"_s, u"Tribunale"_s), casella(Sezione, u"ckSezione"_s, u"Sezione"_s),
             casella(StatoCassa, u"ckStatoCassa"_s, u"Stato Cassa Prev."_s),
             casella(Categoria, u"ckCategoriaAnagrafica"_s, u"Categoria Anagrafica"_s), Spazio{}},
    };
}

Elemento CampiParametri::agevolazioni()
{
    const auto gruppo = [this](const char16_t *titolo, const CampiAgevolazione &campi, int aiuto) {
        // This label is only a start: mostraCriteri() rewrites it to match the registration date
        // chosen.
        return Gruppo{titolo, Modulo{{etichettaDal({}), Fila{campi.dal, etichetta(u"al"_s, campi.al), campi.al}},
                                     {u"Data di riferimento di nascita", campi.nascita},
                                     {u"Importo Quota Netto", conAiuto(campi.importo, aiuto)}}};
    };
    return Colonna{Modulo{{u"Importo Quota Principale", conAiuto(m_principale, 1)}},
                   Fila{gruppo(u"Nuovi iscritti", m_nuovi, 2), gruppo(u"Iscritti Senior", m_senior, 5)}};
}

Elemento CampiParametri::abilitazione()
{
    const QString aChi =
        u"A tutti coloro che hanno una impostazione di 'invio corrispondenza' = Posta o Fax\nnella "
        "gestione recapiti verrà applicata una maggiorazione specificata nella casella corrispondente"_s;
    // The principal and the reduced amount have fields of their own here, because a widget can sit
    // in one box only. mostra() fills the copies alike, and leggi() reads the one of the current
    // model.
    return Colonna{
        Modulo{{u"Importo Quota Principale", conAiuto(m_principaleAbilitati, 6)}},
        Gruppo{u"Nuovi iscritti", Modulo{{u"Anno iscrizione a partire dall'anno", m_iscrittiDal},
                                         {anniAbilitazione.arg(QString()), m_entroAnni},
                                         {u"Importo Quota", conAiuto(m_ridottaAbilitati, 7)}}},
        Gruppo{u"Iscritti senior",
               Modulo{{u"Escludi gli iscritti che hanno conseguito la laurea da almeno anni (vuoto = non utilizzare)",
                       m_anniLaurea}}},
        Modulo{{u"Importo Maggiorazione per spedizione corrispondenza a mezzo posta", conAiuto(m_posta, 8, aChi)}},
    };
}

// A single fee of type P with amounts at zero. The register is the user's proposed one under the
// same edition rule that opens the choice to other members, and 0 otherwise.
ParametriQuota CampiParametri::proposti(int anno) const
{
    const bool perAlbo = iscritti(m_soggetti) && m_sessione.edizione.e({u"DORVALIS"});
    return {.ambito = {anno, m_soggetti, perAlbo ? m_albo.proposto : 0}, .criteri = {.quotaUnica = true}};
}

void CampiParametri::mostraCriteri(const Criteri &criteri)
{
    m_criteri = criteri;
    for (const auto &[criterio, casella] : m_caselle) {
        casella->setChecked(spuntato(criterio, criteri));
        // A ticked criterion stays in view even if this edition doesn't offer it, so that a stored
        // set shows what it depends on. The tick must therefore be set before this line.
        casella->setVisible(casella->isChecked() || offerto(criterio, m_sessione.edizione, m_soggetti));
        // A single fee and the other criteria exclude each other: with Quota Unica ticked the
        // others are disabled, with a birth date ticked Quota Unica is, and with nothing ticked
        // they are all open.
        casella->setEnabled(criterio == Criterio::QuotaUnica ? !criteri.suddivide() : !criteri.quotaUnica);
    }
    for (const auto &[modello, riquadro] : m_riquadri)
        riquadro->setVisible(modello == criteri.modello());
    for (CampoCifre *dal : {m_nuovi.dal, m_senior.dal})
        etichettaDi(dal)->setText(etichettaDal(criteri.iscrizione));
    mostraRiga(m_ridotta, m_sessione.edizione.e({u"TESSAVORNE"}) && m_soggetti != Soggetti::Praticanti);
    // The amounts of a single fee don't survive a change to other criteria: ticking Quota Unica
    // again starts from empty amounts.
    if (!criteri.quotaUnica) {
        m_unica->impostaImporto({});
        m_ridotta->impostaImporto({});
    }
}

void CampiParametri::CampiAgevolazione::mostra(const Agevolazione &agevolazione) const
{
    dal->impostaIntero(agevolazione.dal);
    al->impostaIntero(agevolazione.al);
    nascita->impostaData(agevolazione.nascita);
    importo->impostaImporto(agevolazione.importo);
}

void CampiParametri::mostra(const ParametriQuota &parametri)
{
    m_anno->impostaIntero(parametri.ambito.anno);
    m_tipo->imposta(parametri.tipo);
    m_albo.imposta(parametri.ambito.nrAlbo);
    // The set has one amount but three fields for it, one for each model that uses it. Those out
    // of view are filled too, which does no harm because leggi() skips them.
    for (CampoImporto *importo : {m_unica, m_principale, m_principaleAbilitati})
        importo->impostaImporto(parametri.importo);
    for (CampoImporto *ridotta : {m_ridotta, m_ridottaAbilitati})
        ridotta->impostaImporto(parametri.ridotta);
    m_nuovi.mostra(parametri.nuovi);
    m_senior.mostra(parametri.senior);
    const RegoleAbilitazione &regole = parametri.abilitazione;
    m_iscrittiDal->impostaIntero(regole.iscrittiDal);
    // Here 0 is an answer and empty is not: confermaAnniAbilitazione() refuses a null value. A set
    // without this criterion leaves the field empty, so that the number has to be typed when the
    // criterion is chosen.
    m_entroAnni->imposta(parametri.criteri.abilitazione ? regole.entroAnni : QVariant());
    m_anniLaurea->impostaIntero(regole.anniLaurea);
    m_posta->impostaImporto(regole.maggiorazionePosta);
    // Must come last: for a set that isn't a single fee it clears m_unica and m_ridotta, which the
    // loops above have just filled.
    mostraCriteri(parametri.criteri);
}

ParametriQuota CampiParametri::leggi() const
{
    // Equal to default criteria means that no box is ticked.
    esigi(m_criteri != Criteri(), u"Nessun parametro è stato selezionato!"_s, {}, Icona::Avviso);
    esigi(m_anno->intero() != 0, u"Occorre inserire l'anno di riferimento!"_s, m_anno, Icona::Avviso);
    ParametriQuota letti{.ambito = {m_anno->intero(), m_soggetti, m_albo.nrAlbo()},
                         .tipo = m_tipo->codice().toString(),
                         .criteri = m_criteri};
    // What was typed under another model and is now hidden stays out of the set. For Suddivisa the
    // amounts remain zero.
    switch (m_criteri.modello()) {
    case Modello::QuotaUnica:
        letti.importo = m_unica->euro();
        letti.ridotta = m_ridotta->euro();
        break;
    case Modello::NuoviIscritti:
        letti.importo = m_principale->euro();
        letti.nuovi = m_nuovi.leggi();
        letti.senior = m_senior.leggi();
        break;
    case Modello::Abilitazione:
        letti.importo = m_principaleAbilitati->euro();
        letti.ridotta = m_ridottaAbilitati->euro();
        letti.abilitazione = {m_iscrittiDal->intero(), m_entroAnni->intero(), m_anniLaurea->intero(), m_posta->euro()};
        break;
    case Modello::Suddivisa: break;
    }
    verificaParametri(letti);
    // Asked after the checks, so nobody has to confirm a number in a set that is then refused.
    if (m_criteri.abilitazione)
        confermaAnniAbilitazione();
    return letti;
}

void CampiParametri::confermaAnniAbilitazione() const
{
    const QString titolo = u"Iscrizione e abilitazione"_s;
    // Tests for null and not for zero, so a typed 0 is accepted.
    esigi(!m_entroAnni->valore().isNull(), u"Inserire il parametro:\n"_s + anniAbilitazione.arg(QString()), m_entroAnni,
          Icona::Avviso, titolo);
    const QString domanda =
        u"Sei sicuro che i parametro:\n%1\nsia corretto?"_s.arg(anniAbilitazione.arg(m_entroAnni->text() + u' '));
    // Up to 9 years pass without a question; from 10 on the user has to confirm, and a no leads
    // back to the field.
    proseguiSe(m_entroAnni->intero() <= 9 || m_sessione.dialogo.conferma(domanda, titolo), m_entroAnni);
}

} // namespace Quote
