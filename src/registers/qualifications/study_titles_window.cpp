/*
 * Edits the code table of the titles of study through the list editor m_titoli. The kind of a
 * title is not among the editor's columns: it is the list m_tipo, whose codes are positions in
 * TitoliStudio::tipi(). mostra() therefore derives it from the row, and completa() turns it back
 * into columns when a title is saved. The classes on offer and the use of the degree type depend
 * on the kind and have to be brought up to date after it.
 */
#include "core/list_editor.h"
#include "registers/common/codes/code_lists.h"
#include "registers/qualifications/study_titles.h"

// The code table of the titles of study.
class frmGestTitoliStudi : public Finestra
{
public:
    frmGestTitoliStudi(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regole();
    const TitoliStudio::Tipo *tipo() const;
    // The classes belong to the kind, LS for "Laurea specialistica" and L for "Laurea", so m_tipo
    // has to be set before this runs.
    void caricaClassi() { riempiLista(m_classe, db(), TitoliStudio::classi, tipo() ? tipo()->classi : QString()); }
    void mostra();
    void nuovo();
    void adatta();
    void controlla();
    void completa(QVariantMap &valori) const;

    // Stands above the fields because their initialisers use it. regole() runs even before them
    // and may name them only inside its lambdas.
    MascheraElenco m_titoli;
    CampoLista *m_tipo = m_titoli.inModifica(conNome(u"cmbTipoStudio"_s, new CampoLista));
    CampoTesto *m_descrizione = m_titoli.campi().crea<CampoTesto>(u"ds_titolo"_s, u"txtDescrizione"_s);
    CampoLista *m_classe = m_titoli.campi().usa(u"codice_classe"_s, new CampoLista, u"cmbClasse"_s);
    CampoLista *m_tipoLaurea =
        m_titoli.campi().usa(u"tipo_laurea"_s, nuovaLista(Elenchi::tipiLaurea()), u"cmbTipoLaurea"_s);
    CampoLista *m_specializzazione =
        m_titoli.campi().usa(u"ds_specializzazione"_s, new CampoLista, u"cmbSpecializzazioni"_s);
    QCheckBox *m_inUso =
        m_titoli.inVista(conNome(u"chkInUso"_s, new QCheckBox(u"&Visualizza solamente i titoli di studio in uso"_s)));
};

static const Catalogo::Voce<frmGestTitoliStudi> voce(u"frmGestTitoliStudi", Area::Libera);

frmGestTitoliStudi::frmGestTitoliStudi(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_titoli(this, regole())
{
    setWindowTitle(u"Gestione Titoli di Studio"_s);
    const Colonna contenuto{
        Gruppo{u"Elenco Titoli di Studi:", Colonna{m_inUso, m_titoli.elenco()}},
        Modulo{{u"Tipo &Studio:", m_tipo},
               {u"&Descrizione titolo di studio:", m_descrizione},
               {u"Classe della &Laurea", m_classe},
               {u"&Tipo laurea", m_tipoLaurea},
               {u"S&pecializzazioni", m_specializzazione}},
        m_titoli.pulsanti(),
    };
    disponi(this, contenuto);
    mostraRiga(m_specializzazione, sessione.edizione.e({u"TESSAVORNE"}));
    m_tipo->segnaObbligatorio(true);
    m_descrizione->segnaObbligatorio(true);

    // count() is the position that the new entry is about to take, 0 for the first. Each code thus
    // equals the index that tipo() uses in the vector.
    for (const TitoliStudio::Tipo &tipo : TitoliStudio::tipi())
        m_tipo->aggiungi(tipo.nome, m_tipo->count());
    for (const QString &nome : TitoliStudio::specializzazioni())
        m_specializzazione->aggiungi(nome, nome);

    // activated is sent for a choice of the user, not for setCurrentIndex(): mostra() has to load
    // the classes itself.
    quando(m_tipo, &QComboBox::activated, [this] {
        caricaClassi();
        adatta();
    });
    quando(m_inUso, &QCheckBox::toggled, [this] { m_titoli.ricarica(); });
    m_titoli.avvia();
}

MascheraElenco::Regole frmGestTitoliStudi::regole()
{
    return {
        // Members and trainees hold the same titles.
        .area = sessione().utente.puo(Area::Praticanti, Modificare) ? Area::Praticanti : Area::Albo,
        .tabella = TitoliStudio::tabella(sessione()),
        .griglia = u"dbgElenco"_s,
        .colonne = {{u"Tipo"_s, u"Tipo"_s, 15},
                    {u"ds_titolo"_s, u"Titolo di Studio"_s, 36},
                    {u"codice_classe"_s, u"Codice Classe"_s},
                    {u"ds_specializzazione"_s, u"Specializzazione"_s, 22},
                    {u"TipoLaurea"_s, u"Tipo laurea"_s, 18}},
        .elenco =
            [this] {
                // Built again at each reading, since the box may have changed in between.
                return Condizione{TitoliStudio::elenco(m_inUso->isChecked()), {}};
            },
        .comandi = {.inserisci = {u"cmdNuovo"_s, u"&Nuovo"_s},
                    .elimina = {u"cmdElimina"_s, u"&Elimina"_s},
                    .uscita = {u"uscita"_s, u"&Uscita!"_s}},
        .domandaElimina = u"Confermi la cancellazione del seguente Titolo di Studio?"_s,
        .eseguita = u"Operazione eseguita correttamente!"_s,
        .eliminata = u"Operazione eseguita correttamente!"_s,
        .titolo = u"Info"_s,
        .titoloElimina = u"Eliminazione Titolo di Studio"_s,
        .mostra = [this] { mostra(); },
        .nuovo = [this] { nuovo(); },
        .adatta = [this] { adatta(); },
        .controlla = [this] { controlla(); },
        .completa = [this](QVariantMap &valori) { completa(valori); },
        .elimina = [this](const Record &titolo) { TitoliStudio::elimina(db(), titolo.intero(u"cd_titolo")); },
    };
}

const TitoliStudio::Tipo *frmGestTitoliStudi::tipo() const
{
    // Null as long as no kind is chosen, so callers test it first. Otherwise it points into the
    // static vector of tipi() and stays valid.
    return m_tipo->scelto() ? &TitoliStudio::tipi()[m_tipo->codice().toUInt()] : nullptr;
}

void frmGestTitoliStudi::mostra()
{
    const auto riga = m_titoli.griglia()->corrente();
    // A kind that tipoDi() does not know gives -1 and, like a missing row, leaves the list without
    // a choice.
    m_tipo->setCurrentIndex(riga ? TitoliStudio::tipoDi(*riga) : -1);
    caricaClassi();
}

// The new title is held by nobody yet, and must show in the list.
void frmGestTitoliStudi::nuovo()
{
    // If the box was ticked, this sends toggled and the whole list is read again, so it comes
    // before the fields are emptied.
    m_inUso->setChecked(false);
    // The kind is not a column of campi() and is emptied separately. The old kind's classes go
    // too; choosing a new kind loads its own.
    m_tipo->svuota();
    m_classe->clear();
    m_titoli.campi().svuota();
}

void frmGestTitoliStudi::adatta()
{
    // Outside editing the field stays enabled. During editing it is open for degrees alone, and
    // having no kind chosen counts as not being a degree.
    m_tipoLaurea->setEnabled(!m_titoli.scrive() || (tipo() && tipo()->laurea()));
}

void frmGestTitoliStudi::controlla()
{
    // The kind is tested first: the lines below and completa() use tipo() without asking again
    // whether it is null.
    proseguiSe(tipo(), m_tipo);
    proseguiSe(!m_descrizione->testo().isEmpty(), m_descrizione);
    // A duplicate raises a question, not a refusal, and only for a new title. The two degrees
    // share the code L, so a new "Laurea" also meets a "Laurea specialistica" with the same
    // description.
    if (m_titoli.inserisce() && TitoliStudio::esiste(db(), tipo()->codice, m_descrizione->testo()))
        proseguiSe(dialogo().conferma(u"Titolo di Studio già presente. Confermi? "_s), m_descrizione);
}

void frmGestTitoliStudi::completa(QVariantMap &valori) const
{
    // A kind that was not changed adds nothing to the values. In an insertion the first test ends
    // the condition, so the grid's row, which may not exist, is not touched.
    if (!m_titoli.inserisce() && m_tipo->currentIndex() == TitoliStudio::tipoDi(*m_titoli.griglia()->corrente()))
        return;
    valori.insert(u"tipo_studio"_s, tipo()->codice);
    // A title changed from L to D would otherwise keep its class and degree type. Inserting a map
    // replaces the keys already present, so these nulls win over what the fields hold.
    if (!tipo()->laurea())
        valori.insert({{u"codice_classe"_s, {}}, {u"tipo_laurea"_s, {}}});
}
