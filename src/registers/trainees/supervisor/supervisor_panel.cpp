/*
 * Shows and edits the place where a trainee practises, which is a member's studio, an external
 * professional's or a firm. mostra loads a row and keeps a snapshot of it; adatta then sets
 * captions, visibility and locks, which mostra leaves alone. Ticks and searches change the boxes
 * through riempi, which ends in adatta again. colonne turns boxes, ticks and the picked key back
 * into columns of praticante, and cambiate and altraPersona compare that with the snapshot.
 */
#include "registers/trainees/supervisor/supervisor_panel.h"

#include "core/operations.h"
#include "registers/trainees/supervisor/supervisor.h"

using namespace Praticanti;

// The members are built in the order of their declaration, and this relies on it: m_campi and
// m_altri must exist before the boxes that they register, and m_nomeRegistro before the row that
// m_registro lays out.
RiquadroProfessionista::RiquadroProfessionista(Finestra &finestra, const Sessione &sessione)
    : m_sessione(sessione),
      m_campi(sessione.schema.tabella(u"praticante")),
      m_altri(sessione.schema.tabella(u"praticante")),
      m_studio(m_campi.usa(u"studio_prof"_s, new CampoSpunta(u"Studio professionale"_s), u"sscStudioProf"_s)),
      m_esterno(m_altri.usa(u"cd_matr_esterno"_s, new CampoSpunta(u"Professionista esterno"_s), u"chkProfExt"_s)),
      m_numero(m_altri.usa(u"nr_esterno"_s, new CampoNumero, u"alboprof"_s)),
      m_iscrizione(m_campi.crea<CampoData>(u"dt_iscrizione_prof"_s, u"dtiscrizioneprof"_s)),
      m_cerca(finestra.pulsante(u"cerca"_s, u"&Ricerca"_s, [this] { cerca(); })),
      m_registro(Elemento(Fila{etichetta(sessione.edizione.nomeRegistro()), m_nomeRegistro}).widget())
{
    m_iscrizione->seErrato(u"Data di Iscrizione Professionista non corretta"_s);
    m_numero->setAlignment(Qt::AlignLeft);
    CampoTesto *cap = testo(u"capprof", u"ds_cap_prof");
    cap->accetta(u"\\d*"_s);
    const Colonna contenuto{
        Fila{m_studio, m_esterno, m_registro, Spazio{}, m_cerca},
        Quadro{{{u"Cognome", testo(u"cognoprof", u"ds_cognome_prof")},
                {u"Nome", testo(u"nomeprof", u"ds_nome_prof")},
                {u"Num.", m_numero}},
               {{u"Indirizzo", testo(u"indstudioprof", u"ds_ind_studio_prof")},
                {u"Ordine", testo(u"ordineprof", u"ds_ordine_prof")},
                {u"Dt. Iscrizione", m_iscrizione}},
               {{u"Comune", testo(u"comuneprof", u"ds_comune_prof")},
                {u"C.A.P.", Fila{cap, etichetta(u"Prov."_s), testo(u"provprof", u"ds_prov_prof"), Spazio{}}},
                {u"Telefono", testo(u"telprof", u"ds_tel_prof")}}},
    };
    disponi(this, contenuto);
    // clicked comes only from the user, unlike toggled. With toggled, the setChecked calls in
    // mostra would run these handlers and empty the boxes just loaded.
    finestra.quando(m_studio, &QCheckBox::clicked, [this] { cambiaLuogo(); });
    finestra.quando(m_esterno, &QCheckBox::clicked, [this] { cambiaGenere(); });
}

CampoTesto *RiquadroProfessionista::testo(const char16_t *nome, const char16_t *colonna)
{
    auto *campo = m_campi.crea<CampoTesto>(QString::fromUtf16(colonna), QString::fromUtf16(nome));
    campo->soloMaiuscole();
    return campo;
}

void RiquadroProfessionista::mostra(const Record &praticante)
{
    // One number box serves both kinds, and so does m_chiave; the tick for an external person
    // tells which columns they belong to.
    const int numero = praticante.intero(u"cd_nr_collegio");
    const QString classe = praticante.testo(u"cd_classe_prof");
    // Someone typed in by hand has no class. He is taken for external if the row marks a studio,
    // has a surname and has no member number above 0.
    const bool esterno = classe == u"S"
                         || (classe.isEmpty() && numero <= 0 && praticante.vero(u"studio_prof")
                             && !praticante.testo(u"ds_cognome_prof").isEmpty());
    m_cdMatr = praticante.intero(u"cd_matr");
    m_nrAlbo = praticante.intero(u"cd_nr_albo");
    m_chiave = praticante.intero(u"cd_matr_prof");
    m_campi.mostra(praticante);
    m_esterno->setChecked(esterno);
    const int suo = esterno ? praticante.intero(u"nr_esterno") : numero;
    m_numero->imposta(suo > 0 ? QVariant(suo) : QVariant()); // nobody has no number, not number 0
    // The snapshot needs the key, the register and the boxes set above. It is taken before the
    // tick is proposed below, so that tick counts as a change. Since both sides of the later
    // comparison come from colonne(), a NULL that it turns into 0 isn't taken for a change.
    m_mostrate = colonne();
    m_proposto = !praticante.vero(u"studio_prof") && praticante.testo(u"ds_nome_prof").isEmpty();
    if (m_proposto)
        m_studio->setChecked(true);
}

void RiquadroProfessionista::adatta(bool inModifica)
{
    // Kept so that riempi and cambiaLuogo can call this again in the same mode.
    m_inModifica = inModifica;
    const bool studio = m_studio->isChecked();
    const bool esterno = m_esterno->isChecked();
    setTitle(studio ? u"Studio del professionista presso cui si svolge il praticantato"_s
                    : u"Ditta presso cui si svolge il praticantato"_s);
    disponiNome(studio);
    for (const QString &colonna : {u"ds_cognome_prof"_s, u"ds_ordine_prof"_s, u"dt_iscrizione_prof"_s})
        mostraRiga(m_campi.campo(colonna)->widget(), studio);
    mostraRiga(m_numero, studio);
    m_esterno->setVisible(studio);
    m_cerca->setVisible(studio);
    m_cerca->setEnabled(inModifica && Catalogo::apribile(m_sessione, esterno ? u"frmSimp"_s : u"frm00"_s));
    m_numero->soloLettura(!inModifica || !esterno); // a member's come from the register
    m_iscrizione->soloLettura(!inModifica || !esterno);
    for (const QString &colonna : {u"ds_cognome_prof"_s, u"ds_nome_prof"_s}) // somebody else is picked, not typed over
        m_campi.campo<CampoTesto>(colonna)->soloLettura(!inModifica || (studio && m_chiave));

    // The register's name is shown only for a member, and only where the order keeps more than one
    // register.
    m_registro->setVisible(studio && !esterno && m_nrAlbo > 0 && m_sessione.collegio.numeroAlbi > 1);
    m_nomeRegistro->setText(
        m_sessione.db.valore(u"SELECT ds_collegio FROM tb_collegio_setup WHERE nr_albo = ?"_s, m_nrAlbo).toString());
}

// A firm has no surname: its name begins the row.
void RiquadroProfessionista::disponiNome(bool studio)
{
    QWidget *nome = m_campi.campo(u"ds_nome_prof"_s)->widget();
    QLabel *scritta = etichettaDi(nome);
    scritta->setText(studio ? u"Nome"_s : u"Ditta"_s);
    // Labels stand in the even columns and boxes in the odd ones, so a firm's name moves from 2
    // and 3 to 0 and 1, where the hidden surname was. findChild takes whichever grid it meets
    // first: a second one in this panel could be picked instead.
    auto *griglia = findChild<QGridLayout *>();
    const int colonna = studio ? 2 : 0;
    griglia->removeWidget(scritta);
    griglia->removeWidget(nome);
    griglia->addWidget(scritta, 0, colonna, Qt::AlignRight | Qt::AlignVCenter);
    griglia->addWidget(nome, 0, colonna + 1);
}

QVariantMap RiquadroProfessionista::colonne() const
{
    const bool studio = m_studio->isChecked();
    const bool esterno = studio && m_esterno->isChecked();
    const bool iscritto = studio && !esterno;
    QVariantMap valori = m_campi.valori();
    const bool scelto = studio && m_chiave;
    // A member with key 12 and number 345 gives class C, cd_matr_prof 12 and cd_nr_collegio 345,
    // with both external columns 0. An external person with key 77 and number 9 gives S,
    // cd_matr_prof and cd_matr_esterno 77 and nr_esterno 9. One typed by hand has no class and no
    // key, but keeps his number.
    valori.insert({{u"cd_classe_prof"_s, scelto ? QVariant(esterno ? u"S"_s : u"C"_s) : QVariant()},
                   {u"cd_matr_prof"_s, scelto ? QVariant(m_chiave) : QVariant()},
                   {u"cd_nr_collegio"_s, iscritto ? m_numero->intero() : 0},
                   {u"cd_nr_albo"_s, iscritto ? m_nrAlbo : 0},
                   {u"cd_matr_esterno"_s, esterno ? m_chiave : 0},
                   {u"nr_esterno"_s, esterno ? m_numero->intero() : 0}});
    // insert replaces what the boxes gave, so a firm is saved without these three whatever the
    // hidden boxes hold.
    if (!studio)
        valori.insert({{u"ds_cognome_prof"_s, {}}, {u"ds_ordine_prof"_s, {}}, {u"dt_iscrizione_prof"_s, {}}});
    return valori;
}

QVariantMap RiquadroProfessionista::cambiate() const
{
    QVariantMap valori = colonne();
    valori.removeIf([this](const auto &colonna) { return colonna.value() == m_mostrate[colonna.key()]; });
    return m_proposto && valori.size() == 1 ? QVariantMap() : valori; // the tick alone names nobody
}

bool RiquadroProfessionista::altraPersona() const
{
    const QVariantMap adesso = colonne();
    // The date tells apart two people of the same name; a new key, number or address alone doesn't
    // make another person.
    const QStringList identita{u"ds_cognome_prof"_s, u"ds_nome_prof"_s, u"dt_iscrizione_prof"_s};
    return std::ranges::any_of(identita,
                               [&](const QString &colonna) { return adesso[colonna] != m_mostrate[colonna]; });
}

void RiquadroProfessionista::confermaScelta() const
{
    if (!m_studio->isChecked())
        return;
    const auto chiedi = [this](const QString &domanda) {
        proseguiSe(m_sessione.dialogo.conferma(domanda, {}, Icona::Nessuna), m_cerca);
    };
    if (professionistaCancellato(m_sessione.db, colonne()))
        chiedi(u"Il professionista ricercato e' stato cancellato dall' RAVI. Confermi? "_s);
    // The trainee himself is left out of the count, so saving him again doesn't raise it. Three
    // others bring up the question, two don't.
    if (ContaPraticantiProfessionista(m_sessione.db, colonne(), m_cdMatr) >= 3)
        chiedi(u"Il professionista ha già iscritti tre praticanti attualmente iscritti. Confermi? "_s);
}

void RiquadroProfessionista::riempi(const QVariantMap &valori)
{
    // Only the columns in the map are touched. The class and cd_matr_esterno are skipped because
    // colonne() works them out from the key and the tick; a null key or register becomes 0. Any
    // other column must have its box in m_campi.
    for (const auto &[colonna, valore] : valori.asKeyValueRange()) {
        if (colonna == u"cd_nr_albo")
            m_nrAlbo = valore.toInt();
        else if (colonna == u"cd_matr_prof")
            m_chiave = valore.toInt();
        else if (colonna != u"cd_classe_prof" && colonna != u"cd_matr_esterno")
            (colonna == u"cd_nr_collegio" || colonna == u"nr_esterno" ? m_numero : m_campi.campo(colonna))
                ->imposta(valore);
    }
    // Comes last because the locks on the names depend on m_chiave and the register's row on
    // m_nrAlbo.
    adatta(m_inModifica);
}

// A firm keeps the name and the address that were typed.
void RiquadroProfessionista::cambiaLuogo()
{
    if (m_studio->isChecked())
        return adatta(m_inModifica);
    // The key has to go with the person: if it stayed, ticking the studio again would save the
    // typed name under the old supervisor's key.
    riempi({{u"ds_cognome_prof"_s, {}},
            {u"ds_ordine_prof"_s, {}},
            {u"dt_iscrizione_prof"_s, {}},
            {u"nr_esterno"_s, {}},
            {u"cd_matr_prof"_s, {}},
            {u"cd_nr_albo"_s, {}}});
}

void RiquadroProfessionista::cambiaGenere()
{
    for (Campo *campo : m_campi.tutti()) {
        // Emptying the studio's tick as well would turn the place into a firm. The number box
        // belongs to m_altri, so this loop misses it and riempi clears it below.
        if (campo != m_studio)
            campo->svuota();
    }
    riempi({{u"nr_esterno"_s, {}}, {u"cd_matr_prof"_s, {}}, {u"cd_nr_albo"_s, {}}});
}

void RiquadroProfessionista::cerca()
{
    const bool esterno = m_esterno->isChecked();
    const QString titolo =
        u"%1 - Ricerca %2 "_s.arg(m_sessione.collegio.nome, m_sessione.edizione.professione.toLower());
    const Passaggio scelto =
        esterno
            ? Catalogo::apri(m_sessione, u"frmSimp"_s, {.operazione = Operazioni::SceltaSupervisoreEsterno}, window())
            : Catalogo::apri(m_sessione, u"frm00"_s, {.operazione = Operazioni::SceltaSupervisore, .titolo = titolo},
                             window());
    // A search that is given up leaves the boxes as they were.
    if (!scelto.confermato || !scelto.cdMatr)
        return;
    const QVariantMap valori = (esterno ? professionistaEsterno : professionistaIscritto)(m_sessione.db, scelto.cdMatr);
    esigi(!esterno || !valori.isEmpty(), u"Esterno non trovato!"_s);
    riempi(valori);
}
