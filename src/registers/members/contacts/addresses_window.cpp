#include "core/window.h"
#include "platform/database/locks.h"
#include "registers/common/people/person_class.h"
#include "registers/common/places/address_check.h"
#include "registers/members/contacts/addresses.h"
#include "ui/fields.h"
#include "ui/grid.h"

// The other addresses of a person of any class. The opener hands over his class, his key and, as text, his name.
class frmrecap : public Finestra
{
public:
    frmrecap(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento modulo();
    void carica(qint64 riga = 0);
    void mostra();
    void passaA(Modo modo);
    bool completo();
    void conferma();
    void cancella();
    void principale();

    Griglia *m_elenco;
    CampiTabella m_campi;
    AvvisoIndirizzo *m_avviso = nullptr;
    QLabel *m_invio;
    QPushButton *m_nuovo;
    QPushButton *m_modifica;
    QPushButton *m_conferma;
    QPushButton *m_annulla;
    QPushButton *m_cancella;
    QPushButton *m_principale;
    std::optional<BloccoRecord> m_blocco; // nobody else changes the person meanwhile
    Modo m_modo = Modo::Vista;
    std::optional<Record> m_recapito; // the address on show
};

static const Catalogo::Voce<frmrecap> voce(u"frmrecap", Area::Libera);

namespace {

QString tipologia(const Sessione &sessione, const QString &classe)
{
    static const QHash<QString, QString> nomi{{u"P"_s, u"Praticante"_s},
                                              {u"S"_s, u"Esterno"_s},
                                              {u"A"_s, u"Studio Associato"_s},
                                              {u"E"_s, u"Enti e Società"_s}};
    return classe == u"C" ? sessione.edizione.professione.toLower() : nomi.value(classe);
}

Area areaDi(const QString &classe)
{
    static const QHash<QString, Area> aree{
        {u"C"_s, Area::Albo}, {u"P"_s, Area::Praticanti}, {u"S"_s, Area::Esterni}, {u"A"_s, Area::StudiAssociati}};
    return aree.value(classe, Area::Utilita);
}

} // namespace

frmrecap::frmrecap(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_elenco(new Griglia({{u"corrispondenza"_s, u"Corrisp."_s},
                            {u"ds_presso"_s, u"Presso"_s, 22},
                            {u"ds_indirizzo"_s, u"Indirizzo"_s, 28},
                            {u"cd_cap"_s, u"CAP"_s, 6},
                            {u"ds_localita"_s, u"Comune"_s, 20},
                            {u"cd_provincia"_s, u"Prov."_s},
                            {u"nr_telefono"_s, u"Telefono"_s, 14},
                            {u"nr_fax"_s, u"Fax"_s, 12},
                            {u"progressivo_recapito"_s, u"Progr."_s, 0, Formato::Numero}})),
      m_campi(sessione.schema.tabella(u"altri_recapiti")),
      m_invio(new QLabel(u"Invio lettere"_s)),
      m_nuovo(pulsante(u"ButNuovo"_s, u"&Nuovo"_s, [this] { passaA(Modo::Inserimento); })),
      m_modifica(pulsante(u"cmdModifica"_s, u"&Modifica"_s, [this] { passaA(Modo::Modifica); })),
      m_conferma(pulsante(u"ButConferma"_s, u"&Conferma"_s, [this] { conferma(); })),
      m_annulla(pulsante(u"ButAnnulla"_s, u"&Annulla"_s, [this] { passaA(Modo::Vista); })),
      m_cancella(pulsante(u"ButCancella"_s, u"C&ancella"_s, [this] { cancella(); })),
      m_principale(pulsante(u"But_invio_ok"_s, u"&Recapito Principale"_s, [this] { principale(); }))
{
    setWindowTitle(sessione.collegio.nome + u" - Altri Recapiti"_s);
    const Colonna contenuto{
        Quadro{{{u"Tipologia", tipologia(sessione, apertura.classe)}, {u"Nominativo", apertura.testo}}},
        m_elenco,
        Gruppo{u"Recapito invio corrispondenza", modulo()},
        Fila{m_nuovo, m_modifica, m_conferma, m_annulla, m_cancella, Spazio{}, m_principale},
    };
    disponi(this, contenuto);
    new QShortcut(Qt::Key_Escape, m_annulla, m_annulla, &QPushButton::click); // while there are changes to leave
    quando(m_elenco, &Griglia::rigaCambiata, [this] { mostra(); });
    carica();
}

Elemento frmrecap::modulo()
{
    const auto testo = [this](const QString &colonna) { return m_campi.crea<CampoTesto>(colonna); };
    const auto maiuscolo = [testo](const QString &colonna) {
        CampoTesto *campo = testo(colonna);
        campo->soloMaiuscole();
        return campo;
    };
    CampoTesto *cap = testo(u"cd_cap"_s);
    cap->accetta(u"\\d*"_s);
    CampoTesto *provincia = maiuscolo(u"cd_provincia"_s);
    provincia->accetta(u"[A-Za-z]*"_s);
    CampoTesto *localita = maiuscolo(u"ds_localita"_s);
    m_avviso = new AvvisoIndirizzo(sessione(), cap, localita, provincia);
    return Quadro{
        {{u"Presso", maiuscolo(u"ds_presso"_s)}},
        {{u"Indirizzo", maiuscolo(u"ds_indirizzo"_s)}},
        {{u"C.A.P.", cap}, {u"Località", localita}, {u"Prov.", Fila{provincia, m_avviso}}},
        {{u"Telefono", testo(u"nr_telefono"_s)}, {u"Fax", testo(u"nr_fax"_s)}, {u"", m_invio}},
    };
}

void frmrecap::carica(qint64 riga)
{
    m_elenco->mostra(db(), AltriRecapiti::elenco, apertura().classe, apertura().cdMatr);
    m_elenco->vaiA(u"riga"_s, riga);
    m_elenco->setVisible(m_elenco->righe() > 0);
    passaA(Modo::Vista);
}

// The boxes follow the grid.
void frmrecap::mostra()
{
    const auto scelta = m_elenco->corrente();
    m_recapito = scelta ? AltriRecapiti::cerca(db(), scelta->lungo(u"riga")) : std::nullopt;
    if (m_recapito)
        m_campi.mostra(*m_recapito);
    else
        m_campi.svuota();
    if (scelta && !m_recapito)
        dialogo().mostra(u"Recapito cancellato da un'altro utente !"_s, Icona::Errore, sessione().edizione.titoloEnte);
    m_avviso->mostrato();
    m_invio->setVisible(m_recapito && m_recapito->vero(u"flg_invio_corr"));
}

void frmrecap::passaA(Modo modo)
{
    m_blocco.reset();
    if (modo != Modo::Vista)
        m_blocco.emplace(db(), tabellaPersona(apertura().classe).nome, apertura().cdMatr);
    m_modo = modo;
    if (modo == Modo::Inserimento)
        m_campi.svuota();
    else
        mostra();
    const bool modifica = modo != Modo::Vista;
    const bool puo = sessione().utente.puo(areaDi(apertura().classe), Modificare);
    m_campi.soloLettura(!modifica);
    m_elenco->setEnabled(!modifica);
    m_conferma->setEnabled(modifica);
    m_conferma->setDefault(modifica);
    m_annulla->setEnabled(modifica);
    m_nuovo->setEnabled(puo && !modifica);
    for (QPushButton *pulsante : {m_modifica, m_cancella, m_principale})
        pulsante->setEnabled(puo && !modifica && m_recapito);
    if (modifica)
        m_campi.campo(u"ds_presso"_s)->widget()->setFocus(Qt::TabFocusReason);
}

bool frmrecap::completo()
{
    static const std::pair<QString, QString> obbligatori[]{
        {u"ds_localita"_s, u" La località e' obbligatoria!"_s},
        {u"ds_indirizzo"_s, u" L'indirizzo e' obbligatorio!"_s},
        {u"cd_provincia"_s, u" La provincia e' obbligatoria!"_s},
        {u"cd_cap"_s, u" Il C.A.P. e' obbligatorio!"_s},
    };
    for (const auto &[colonna, messaggio] : obbligatori) {
        if (!m_campi.campo(colonna)->valore().isNull())
            continue;
        dialogo().mostra(messaggio, Icona::Errore, u"Attenzione!"_s);
        m_campi.campo(colonna)->widget()->setFocus();
        return false;
    }
    return true;
}

void frmrecap::conferma()
{
    if (!completo())
        return;
    if (m_modo == Modo::Modifica) {
        AltriRecapiti::modifica(sessione(), *m_recapito, m_campi.cambiati());
        carica(m_recapito->lungo(u"riga"));
    } else {
        const auto riga = AltriRecapiti::aggiungi(sessione(), apertura().classe, apertura().cdMatr, m_campi.valori());
        if (!riga)
            return dialogo().mostra(u"Questo indirizzo è già stato inserito!"_s, Icona::Nessuna);
        carica(*riga);
    }
    m_avviso->salvato();
}

void frmrecap::cancella()
{
    if (!dialogo().conferma(u"Confermi la cancellazione dell' indirizzo selezionato?"_s,
                            sessione().edizione.titoloEnte))
        return;
    AltriRecapiti::elimina(sessione(), *m_recapito);
    carica();
}

void frmrecap::principale()
{
    if (!AltriRecapiti::scambiaPrincipale(sessione(), *m_recapito))
        dialogo().mostra(u"Recapito cancellato da un altro utente!"_s, Icona::Errore);
    carica(m_recapito->lungo(u"riga"));
}
