/*
 * Shows and edits the titles of study of one person, whose class and key come with the opening.
 * The kind in m_tipo decides which titles m_titolo offers, so the kind is set first, then the list
 * is filled, then a title is chosen in it. The list editor m_titoli calls back for showing,
 * checking and saving. Buttons and a menu lead on to the windows for sectors, qualifications,
 * certificates and the code table.
 */
#include "core/list_editor.h"
#include "core/setting_names.h"
#include "national/link/notices.h"
#include "registers/common/status/sections.h"
#include "registers/qualifications/titles/person_titles.h"

// The titles of study of a member or a trainee. Opened with his class, his key and a caption.
class FinestraTitoli : public Finestra
{
public:
    FinestraTitoli(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    bool praticante() const { return apertura().classe == u"P"; }
    MascheraElenco::Regole regole();
    Elemento dettaglio();
    std::vector<Elemento> abilitazioni();
    QMenuBar *creaMenu();
    // The query is bound to the present kind: a title of another kind is not in the list until
    // m_tipo is changed and this runs again.
    void caricaTitoli() { riempiLista(m_titolo, db(), TitoliPersona::delTipo, m_tipo->valore()); }
    void mostra();
    void nuovo();
    QString avviso() const;
    void mostraAvviso();
    void salvato();

    // Takes the kind of each row shown, so the edition's usual kind counts only until there has
    // been one. The last kind also remains when the list becomes empty.
    QString m_tipoMostrato = TitoliPersona::tipoUsuale(sessione().edizione); // a new title begins with it
    MascheraElenco m_titoli;
    CampoOpzioni *m_tipo =
        m_titoli.inModifica(conNome(u"optStudio"_s, new CampoOpzioni({{u"Diploma"_s, u"D"_s},
                                                                      {u"Laurea"_s, u"L"_s},
                                                                      {u"Diploma Univ."_s, u"U"_s},
                                                                      {u"Specializzazione"_s, u"S"_s},
                                                                      {u"Master"_s, u"M"_s}})));
    CampoLista *m_titolo = m_titoli.campi().usa(u"cd_titolo"_s, new CampoLista, u"diplomi"_s);
    QLabel *m_avviso = conNome(u"imgWarning"_s, new Scritta);
};

static const Catalogo::Voce<FinestraTitoli> voce(u"titolo", Area::Libera);

FinestraTitoli::FinestraTitoli(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_titoli(this, regole())
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(u"Titoli di Studio conseguiti "_s + sessione.edizione.dal() + sessione.edizione.professione);
    disponi(this, Colonna{m_titoli.elenco(), dettaglio(), m_titoli.pulsanti(abilitazioni())});
    layout()->setMenuBar(creaMenu());
    m_avviso->setPixmap(style()->standardIcon(QStyle::SP_MessageBoxWarning).pixmap(18));
    m_avviso->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    quando(m_tipo, &CampoOpzioni::cambiata, [this] { caricaTitoli(); });
    // currentIndexChanged is sent for changes made by code as well, so the warning also follows a
    // refilled list or another row.
    quando(m_titolo, &QComboBox::currentIndexChanged, [this] { mostraAvviso(); });
    m_titoli.avvia();
}

MascheraElenco::Regole FinestraTitoli::regole()
{
    const QString classe = apertura().classe;
    const int cdMatr = apertura().cdMatr;
    const Area albo = cdMatr < 0 ? Area::AlboPratiche : Area::Albo; // an applicant is not on the register yet
    // In controlla a missing degree type stops a new title alone; a row that exists already can be
    // saved with the warning in sight. For members and trainees alike the lock is the one of
    // TitoliPersona, under which the sectors are edited too.
    return {
        .area = praticante() ? Area::Praticanti : albo,
        .tabella = TitoliPersona::tabella(sessione(), classe, cdMatr),
        .blocco = TitoliPersona::blocco(classe, cdMatr),
        .obbligatori = {{u"cd_titolo"_s, u"Il titolo di studio è obbligatorio!"_s}},
        .griglia = u"Grid1"_s,
        .colonne = {{u"progressivo"_s, u"Pr."_s, 4, Formato::Numero},
                    {u"titolo"_s, u"Titolo di Studio"_s, 40},
                    {u"codice_classe"_s, u"Classe"_s, 8},
                    {u"data_titolo_studio"_s, u"Data"_s, 12},
                    {u"ds_votazione"_s, u"Votaz."_s, 9},
                    {u"ds_istituto"_s, u"Istituto"_s, 29},
                    {u"ds_citta"_s, u"Città"_s, 18}},
        .elenco = [classe, cdMatr] { return TitoliPersona::elenco(classe, cdMatr); },
        .comandi = {.inserisci = {u"cmdInserisci"_s, u"&Inserisci"_s},
                    .elimina = {u"cmdCancella"_s, u"Ca&ncella"_s},
                    .conferma = {u"cmdConferma"_s, u"Conf&erma"_s},
                    .annulla = {u"cmdAnnulla"_s, u"Annulla"_s}},
        .domandaElimina = u"Vuoi cancellare il titolo di studio selezionato?"_s,
        .eseguita = u"Operazione correttamente eseguita!"_s,
        .eliminata = u"Operazione correttamente eseguita!"_s,
        .titoloElimina = u"Attenzione!"_s,
        .mostra = [this] { mostra(); },
        .nuovo = [this] { nuovo(); },
        .adatta = [this] { mostraAvviso(); },
        .controlla = [this] { esigi(!m_titoli.inserisce() || avviso().isEmpty(), avviso(), m_titolo); },
        .completa =
            [this](QVariantMap &valori) {
                // The person's row holds a copy of the kind, so it is written together with the
                // title. The two agree because m_titolo offers titles of the chosen kind; a change
                // of the mark alone leaves both out.
                if (valori.contains(u"cd_titolo"_s))
                    valori.insert(u"tipo_studio"_s, m_tipo->valore());
            },
        .salvato = [this] { salvato(); },
        .elimina = [this, classe](const Record &titolo) { TitoliPersona::elimina(sessione(), classe, titolo); },
    };
}

Elemento FinestraTitoli::dettaglio()
{
    // The date of the title is made by this as well: it is plain text, not a date field, and is
    // not checked as a date here.
    const auto testo = [this](const QString &colonna, const QString &nome) {
        return m_titoli.campi().crea<CampoTesto>(colonna, nome);
    };
    const Gruppo opzioni{u"Opzioni", m_tipo};
    opzioni.riquadro()->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
    return Fila{opzioni, Modulo{{u"&Descrizione", Fila{m_titolo, m_avviso}},
                                {u"&Votazione", testo(u"ds_votazione"_s, u"voto"_s)},
                                {u"Da&ta", testo(u"data_titolo_studio"_s, u"datatitolo"_s)},
                                {u"Istitut&o", testo(u"ds_istituto"_s, u"istituto"_s)},
                                {u"&Città", testo(u"ds_citta"_s, u"citta"_s)}}};
}

// Sectors and certificates are kept for members alone: a trainee's key would be taken for a member's.
std::vector<Elemento> FinestraTitoli::abilitazioni()
{
    const Edizione &edizione = sessione().edizione;
    const bool periti = edizione.e({u"LUMERADO", u"TESSAVORNE"});
    const bool soloSettori = edizione.e({u"CARVENTI", u"GALDRONE", u"NEBROVA"});
    std::vector<Elemento> pulsanti;
    // A button that is not offered is not created at all. The click handler outlives this method,
    // so it copies finestra; the class and key are read from the opening at the click.
    const auto offri = [&](bool offerto, const QString &nome, const QString &testo, const QString &finestra) {
        if (!offerto)
            return;
        pulsanti.emplace_back(m_titoli.inVista(pulsante(nome, testo, finestra, [this, finestra] {
            Catalogo::apri(sessione(), finestra, {.classe = apertura().classe, .cdMatr = apertura().cdMatr}, this);
        })));
    };
    const bool conSettori = !periti && !edizione.e({u"PALMERODE", u"MERIDANT", u"BELMIRAX"});
    // Sectors need a member, an edition that has them and existing sections. Where they are the
    // only qualification window, as in CARVENTI, the button carries the plain caption.
    offri(!praticante() && conSettori && Sezioni::esistono(sessione()), u"cmdSettore"_s,
          soloSettori ? u"&Abilitazione"_s : u"Abil. &328"_s, u"frmSettore"_s);
    // A trainee gets this in the two editions of periti alone. A member gets it except in ZORVANTE
    // and in the three editions where the sectors button has taken over the caption: a TESSAVORNE
    // trainee comes to frmAbilitazione, a CARVENTI member sees no such button.
    offri(praticante() ? periti : !soloSettori && !edizione.e({u"ZORVANTE"}), u"cmdAbilita"_s, u"&Abilitazione"_s,
          periti || edizione.e({u"SOLVARIS"}) ? u"frmAbilitazione"_s : u"abilitazione"_s);
    offri(!praticante() && !edizione.e({u"KELVANTO", u"DORVALIS", u"QUINTAVE", u"MERIDANT"}), u"cmdAttFreq"_s,
          u"Attest. di &Frequenza"_s, u"frmAttFreqArch"_s);
    return pulsanti;
}

QMenuBar *FinestraTitoli::creaMenu()
{
    auto *barra = new QMenuBar;
    barra->addMenu(u"&Strumenti"_s)->addAction(azione(u"mnuTabTitoliStudio"_s, u"&Tabella Titoli di Studio"_s, [this] {
        // Kept before the other window opens, because filling the list again loses the choice.
        const QVariant scelto = m_titolo->valore();
        Catalogo::apri(sessione(), u"frmGestTitoliStudi"_s, {}, this);
        // When nothing is being written the whole grid is read again, as titles may have new
        // texts. During editing that would put the typed values at risk, so just the list of
        // titles is renewed.
        if (!m_titoli.scrive())
            return m_titoli.ricarica();
        caricaTitoli(); // the title that was lacking is there now, and what was typed stays
        m_titolo->imposta(scelto);
    }));
    return barra;
}

void FinestraTitoli::mostra()
{
    // tipo is the kind in the code table, not the person's copy. Without a row the kind shown last
    // stays.
    if (const auto titolo = m_titoli.griglia()->corrente())
        m_tipoMostrato = titolo->testo(u"tipo");
    // Has to come before caricaTitoli(), which reads it: with D still set, the degree of the row
    // would be missing from the list.
    m_tipo->imposta(m_tipoMostrato);
    caricaTitoli();
}

void FinestraTitoli::nuovo()
{
    m_tipo->imposta(m_tipoMostrato);
    // The default title comes from the settings and the kind from the last row shown. The list
    // contains that title only if the two agree.
    m_titolo->imposta(sessione().impostazioni(Impostazioni::TitoloStudioDefault));
}

// A title is mostly entered for the sector that rests on it: the focus goes there.
void FinestraTitoli::salvato()
{
    // The notice goes out for members alone; a trainee's key would mean somebody else there.
    if (!praticante())
        AlboUnico::notifica(sessione(), this, apertura().cdMatr, {.completa = true});
    // findChild() gives null where abilitazioni() did not offer the sectors, as for a trainee, and
    // the focus is then left alone.
    if (auto *settori = findChild<QPushButton *>(u"cmdSettore"_s))
        settori->setFocus();
}

// MERIDANT's national register wants the kind of every degree.
QString FinestraTitoli::avviso() const
{
    // A title has to be chosen, because an empty choice would read as 0 and avvisoLaurea() would
    // be asked about a number that the list does not offer.
    const bool serve = sessione().edizione.e({u"MERIDANT"}) && m_tipo->valore() == u"L"_s && m_titolo->scelto();
    return serve ? TitoliPersona::avvisoLaurea(db(), m_titolo->codice().toInt()) : QString();
}

void FinestraTitoli::mostraAvviso()
{
    // avviso() may query the database, so it is called once and its result is read back from the
    // tooltip: an empty text hides the icon.
    m_avviso->setToolTip(avviso());
    m_avviso->setVisible(!m_avviso->toolTip().isEmpty());
}
