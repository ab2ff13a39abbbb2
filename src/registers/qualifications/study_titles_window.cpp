#include "core/window.h"
#include "registers/common/codes/code_lists.h"
#include "registers/qualifications/study_titles.h"
#include "ui/fields.h"
#include "ui/grid.h"
#include "ui/lists.h"

// The code table of the titles of study.
class frmGestTitoliStudi : public Finestra
{
public:
    frmGestTitoliStudi(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    enum Operazione { Nessuna, Inserimento, Modifica };

    void carica() { m_elenco->mostra(db(), TitoliStudio::elenco(m_inUso->isChecked())); }
    void mostraCorrente();
    void tipoCambiato();
    void prepara(Operazione operazione);
    void nuovo();
    void conferma();
    void elimina();

    const TitoliStudio::Tipo *tipo() const;
    QVariantMap valori() const;

    Operazione m_operazione = Nessuna;
    CampiTabella m_campi;
    CampoLista *m_tipo;
    CampoTesto *m_descrizione;
    CampoLista *m_classe;
    CampoLista *m_tipoLaurea;
    CampoLista *m_specializzazione;
    QCheckBox *m_inUso;
    Griglia *m_elenco;
    QPushButton *m_nuovo;
    QPushButton *m_modifica;
    QPushButton *m_elimina;
    QPushButton *m_conferma;
    QPushButton *m_annulla;
};

static const Catalogo::Voce<frmGestTitoliStudi> voce(u"frmGestTitoliStudi", Area::Libera);

frmGestTitoliStudi::frmGestTitoliStudi(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_campi(sessione.schema.tabella(u"titolo_studio")),
      m_tipo(new CampoLista),
      m_descrizione(m_campi.crea<CampoTesto>(u"ds_titolo"_s)),
      m_classe(m_campi.usa(u"codice_classe"_s, new CampoLista)),
      m_tipoLaurea(m_campi.usa(u"tipo_laurea"_s, new CampoLista)),
      m_specializzazione(m_campi.usa(u"ds_specializzazione"_s, new CampoLista)),
      m_inUso(new QCheckBox(u"&Visualizza solamente i titoli di studio in uso"_s)),
      m_elenco(new Griglia({{u"Tipo"_s, u"Tipo"_s, 15},
                            {u"ds_titolo"_s, u"Titolo di Studio"_s, 36},
                            {u"codice_classe"_s, u"Codice Classe"_s},
                            {u"ds_specializzazione"_s, u"Specializzazione"_s, 22},
                            {u"TipoLaurea"_s, u"TipoLaurea"_s, 18}})),
      m_nuovo(pulsante(u"cmdNuovo"_s, u"&Nuovo"_s, [this] { nuovo(); })),
      m_modifica(pulsante(u"cmdModifica"_s, u"&Modifica"_s, [this] { prepara(Modifica); })),
      m_elimina(pulsante(u"cmdElimina"_s, u"&Elimina"_s, [this] { elimina(); })),
      m_conferma(pulsante(u"cmdConferma"_s, u"&Conferma"_s, [this] { conferma(); })),
      m_annulla(pulsante(u"cmdAnnulla"_s, u"&Annulla"_s, [this] { prepara(Nessuna); }))
{
    setWindowTitle(u"Gestione Titoli di Studio"_s);
    m_tipo->setObjectName(u"cmbTipoStudio"_s);
    m_descrizione->setObjectName(u"txtDescrizione"_s);
    m_classe->setObjectName(u"cmbClasse"_s);
    m_tipoLaurea->setObjectName(u"cmbTipoLaurea"_s);
    m_specializzazione->setObjectName(u"cmbSpecializzazioni"_s);
    m_inUso->setObjectName(u"chkInUso"_s);
    m_elenco->setObjectName(u"dbgElenco"_s);

    const Colonna contenuto{
        Modulo{{u"Tipo &Studio:", m_tipo},
               {u"&Descrizione titolo di studio:", m_descrizione},
               {u"Classe della &Laurea", m_classe},
               {u"&Tipo laurea", m_tipoLaurea},
               {u"S&pecializzazioni", m_specializzazione}},
        Fila{m_nuovo, m_modifica, m_elimina, Spazio{}, m_conferma, m_annulla},
        Gruppo{u"Elenco Titoli di Studi:", Colonna{m_inUso, m_elenco}},
        Fila{Spazio{}, pulsante(u"uscita"_s, u"&Uscita!"_s, [this] { close(); })},
    };
    disponi(this, contenuto);
    mostraRiga(m_specializzazione, sessione.edizione.e({u"TESSAVORNE"}));

    for (int i = 0; i < int(TitoliStudio::tipi().size()); ++i)
        m_tipo->aggiungi(TitoliStudio::tipi()[size_t(i)].nome, i);
    riempiLista(m_tipoLaurea, Elenchi::tipiLaurea());
    for (const QString &nome : TitoliStudio::specializzazioni())
        m_specializzazione->aggiungi(nome, nome);

    quando(m_elenco, &Griglia::rigaCambiata, [this] { mostraCorrente(); });
    quando(m_tipo, &QComboBox::activated, [this] { tipoCambiato(); });
    quando(m_inUso, &QCheckBox::toggled, [this] { carica(); });
    carica();
    prepara(Nessuna);
}

const TitoliStudio::Tipo *frmGestTitoliStudi::tipo() const
{
    return m_tipo->scelto() ? &TitoliStudio::tipi()[m_tipo->codice().toUInt()] : nullptr;
}

void frmGestTitoliStudi::mostraCorrente()
{
    const auto riga = m_elenco->corrente();
    if (!riga)
        return;
    m_tipo->setCurrentIndex(TitoliStudio::tipoDi(*riga));
    riempiLista(m_classe, db(), TitoliStudio::classi, tipo() ? tipo()->classi : QString());
    m_campi.mostra(*riga);
}

void frmGestTitoliStudi::tipoCambiato()
{
    riempiLista(m_classe, db(), TitoliStudio::classi, tipo()->classi);
    m_tipoLaurea->setEnabled(tipo()->laurea());
}

void frmGestTitoliStudi::prepara(Operazione operazione)
{
    m_operazione = operazione;
    const bool modifica = operazione != Nessuna;
    const bool permesso = sessione().utente.puo(Area::Libera, Modificare);
    for (QWidget *controllo : std::initializer_list<QWidget *>{m_nuovo, m_modifica, m_elimina})
        controllo->setEnabled(!modifica && permesso);
    for (QWidget *controllo :
         std::initializer_list<QWidget *>{m_conferma, m_annulla, m_tipo, m_classe, m_descrizione, m_specializzazione})
        controllo->setEnabled(modifica);
    m_inUso->setEnabled(!modifica);
    m_elenco->setEnabled(!modifica);
    m_tipoLaurea->setEnabled(modifica && tipo() && tipo()->laurea());
    if (modifica)
        return m_tipo->setFocus();
    mostraCorrente();
    m_elenco->setFocus();
}

void frmGestTitoliStudi::nuovo()
{
    m_inUso->setChecked(false);
    m_tipo->svuota();
    m_campi.svuota();
    m_classe->clear();
    prepara(Inserimento);
}

// Modifying writes only what was changed: a class or a specialisation that the lists don't know stays.
QVariantMap frmGestTitoliStudi::valori() const
{
    QVariantMap valori = m_operazione == Modifica ? m_campi.cambiati() : m_campi.valori();
    valori.insert(u"tipo_studio"_s, tipo()->codice);
    if (!tipo()->laurea()) {
        valori.insert(u"codice_classe"_s, {});
        valori.insert(u"tipo_laurea"_s, {});
    }
    return valori;
}

void frmGestTitoliStudi::conferma()
{
    if (!tipo())
        return m_tipo->setFocus();
    if (m_descrizione->testo().isEmpty())
        return m_descrizione->setFocus();
    int codice = 0;
    if (m_operazione == Inserimento) {
        if (TitoliStudio::esiste(db(), tipo()->codice, m_descrizione->testo())
            && !dialogo().conferma(u"Titolo di Studio già presente. Confermi? "_s))
            return;
        codice = TitoliStudio::inserisci(db(), valori());
    } else if (const auto riga = m_elenco->corrente()) {
        codice = riga->intero(u"cd_titolo");
        db().aggiorna(u"titolo_studio"_s, valori(), {u"cd_titolo = ?"_s, {codice}});
    }
    carica();
    m_elenco->vaiA(u"cd_titolo"_s, codice);
    prepara(Nessuna);
    dialogo().mostra(u"Operazione eseguita correttamente!"_s, Icona::Informazione, u"Info"_s);
}

void frmGestTitoliStudi::elimina()
{
    const auto riga = m_elenco->corrente();
    if (!riga
        || !dialogo().conferma(u"Confermi la cancellazione del seguente Titolo di Studio?"_s,
                               u"Eliminazione Titolo di Studio"_s))
        return;
    const QString impedimento = TitoliStudio::elimina(db(), riga->intero(u"cd_titolo"));
    if (!impedimento.isEmpty())
        return dialogo().mostra(impedimento, Icona::Informazione, u"Attenzione!"_s);
    carica();
    mostraCorrente();
    dialogo().mostra(u"Operazione eseguita correttamente!"_s, Icona::Informazione, u"Info"_s);
}
