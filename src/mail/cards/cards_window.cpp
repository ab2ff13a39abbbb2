#include "core/list_editor.h"
#include "core/setting_names.h"
#include "mail/cards/cards.h"
#include "mail/cards/printing.h"

// The cards of one member or trainee.
class frmTesseriniGest : public Finestra
{
public:
    frmTesseriniGest(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regole();
    Elemento dati();
    CampoData *casellaData(const QString &colonna, const QString &nome);
    CampoSpunta *spunta(const QString &colonna) { return m_righe.campi().campo<CampoSpunta>(colonna); }
    bool valido() { return m_righe.corrente() && !m_righe.corrente()->vero(u"fl_annullato"); }
    void nuovo();
    void adatta();
    void AggiornaSmartCard();
    void cancella(const Record &tesserino);
    void mostra();
    void magnetizza();

    MascheraElenco m_righe;
    QPushButton *m_tesserino = pulsante(u"cmdTesserino"_s, u"&Tesserino"_s, [this] { mostra(); });
    QPushButton *m_badge = pulsante(u"cmdBadge"_s, u"Magnetizza &Tesserino"_s, [this] { magnetizza(); });
};

static const Catalogo::Voce<frmTesseriniGest> voce(u"frmTesseriniGest", Area::Libera);

frmTesseriniGest::frmTesseriniGest(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_righe(this, regole())
{
    esigi(apertura.cdMatr != 0 && !apertura.classe.isEmpty(), u"Attenzione, parametri errati!"_s);
    setWindowTitle(u"Gestione Tesserini"_s);
    disponi(this, Colonna{Intestazione{apertura.nominativo}, m_righe.elenco(), dati(),
                          m_righe.pulsanti({m_tesserino, m_badge})});
    m_badge->setVisible(sessione.assistenza && sessione.collegio.idCliente != 0);
    // Only while the user leafs: a card annulled by mistake can be reached again after any other command.
    quando(m_righe.griglia(), &Griglia::rigaCambiata, [this] {
        if (!valido())
            findChild<QPushButton *>(u"cmdModifica"_s)->setEnabled(false);
    });
    m_righe.avvia();
}

MascheraElenco::Regole frmTesseriniGest::regole()
{
    return {
        .area = Area::Albo,
        .tabella = Tesserini::tabella(apertura().classe, apertura().cdMatr),
        .griglia = u"grdTesserini"_s,
        .colonne = {{u"numero"_s, u"Numero"_s, 9, Formato::Numero},
                    {u"dt_tesserino"_s, u"Data Tesserino"_s, 0, Formato::Data},
                    {u"fl_smartcard"_s, u"SmartCard"_s, 0, Formato::Spunta},
                    {u"fl_cns"_s, u"CNS"_s, 0, Formato::Spunta},
                    {u"fl_consegnato"_s, u"Consegnato"_s, 0, Formato::Spunta},
                    {u"fl_annullato"_s, u"Annullato"_s, 0, Formato::Spunta},
                    {u"dt_scadenza"_s, u"Data Scadenza"_s, 0, Formato::Data}},
        .domandaElimina = u"Cancellare il tesserino selezionato ?"_s,
        .nuovo = [this] { nuovo(); },
        .adatta = [this] { adatta(); },
        .salva =
            [this](const QVariantMap &valori) {
                return m_righe.inserisce() ? Tesserini::rilascia(db(), apertura().classe, apertura().cdMatr, valori)
                                           : Tesserini::modifica(db(), *m_righe.corrente(), valori);
            },
        .elimina = [this](const Record &tesserino) { cancella(tesserino); },
    };
}

Elemento frmTesseriniGest::dati()
{
    CampiTabella &campi = m_righe.campi();
    const auto casella = [&campi](const QString &colonna, const QString &nome, const QString &testo) {
        return campi.usa(colonna, new CampoSpunta(testo), nome);
    };
    auto *numero = campi.crea<CampoNumero>(u"numero"_s, u"mskNumero"_s);
    numero->setMaxLength(7);
    auto *chip = campi.crea<CampoTesto>(u"id_smartcard"_s, u"mskSmartCard"_s);
    chip->accetta(u"[A-Za-z0-9]*"_s);
    CampoData *data = casellaData(u"dt_tesserino"_s, u"mskData"_s);
    CampoData *scadenza = casellaData(u"dt_scadenza"_s, u"mskDataScadenza"_s);
    const Colonna contenuto{
        Fila{etichetta(u"Numero"_s, numero), numero, etichetta(u"Data"_s, data), data,
             etichetta(u"Data Scadenza"_s, scadenza), scadenza, Spazio{}},
        Fila{casella(u"fl_consegnato"_s, u"chkConsegnato"_s, u"Consegnato"_s),
             casella(u"fl_annullato"_s, u"chkAnnullato"_s, u"Annullato"_s),
             casella(u"fl_smartcard"_s, u"chkSmartCard"_s, u"SmartCard"_s), casella(u"fl_cns"_s, u"chkCNS"_s, u"CNS"_s),
             etichetta(u"Identificativo"_s, chip), chip},
    };
    for (const QString &genere : {u"fl_smartcard"_s, u"fl_cns"_s})
        quando(spunta(genere), &QCheckBox::toggled, [this] { AggiornaSmartCard(); });
    return Gruppo{u"Dati del Tesserino", contenuto};
}

CampoData *frmTesseriniGest::casellaData(const QString &colonna, const QString &nome)
{
    auto *casella = m_righe.campi().crea<CampoData>(colonna, nome);
    casella->setToolTip(u"Inserire la data di riferimento"_s);
    casella->seErrato(u"Data non valida!"_s);
    quandoLascia(casella, [casella] { casella->esigiLeggibile(); });
    return casella;
}

void frmTesseriniGest::nuovo()
{
    spunta(u"fl_consegnato"_s)->setChecked(true);
    m_righe.campi().campo<CampoData>(u"dt_tesserino"_s)->impostaData(dialogo().oggi());
}

void frmTesseriniGest::adatta()
{
    if (!sessione().impostazioni(Impostazioni::ModificaNumeroTesserino))
        m_righe.campi().campo(u"numero"_s)->soloLettura(true);
    for (QPushButton *comando : {m_tesserino, m_badge})
        comando->setEnabled(!m_righe.scrive() && valido());
    AggiornaSmartCard();
}

void frmTesseriniGest::AggiornaSmartCard()
{
    const bool smartCard = spunta(u"fl_smartcard"_s)->isChecked();
    const bool cns = spunta(u"fl_cns"_s)->isChecked();
    spunta(u"fl_smartcard"_s)->setEnabled(smartCard || !cns);
    spunta(u"fl_cns"_s)->setEnabled(cns || !smartCard);
    m_righe.campi().campo(u"id_smartcard"_s)->widget()->setEnabled(smartCard || cns);
}

void frmTesseriniGest::cancella(const Record &tesserino)
{
    proseguiSe(tesserino.testo(u"Password").isEmpty()
               || dialogo().confermaConNo(u"La cancellazione di questo tesserino eliminerà anche il Nome Utente "
                                          "associato: confermi la cancellazione?"_s,
                                          sessione().edizione.titoloEnte));
    m_righe.tabella().elimina(db(), tesserino);
}

void frmTesseriniGest::mostra()
{
    Catalogo::apri(sessione(), u"frmTesserino"_s,
                   {.classe = apertura().classe, .riga = m_righe.corrente()->intero(u"numero")}, this);
}

void frmTesseriniGest::magnetizza()
{
    const Record &tesserino = *m_righe.corrente();
    Tesserini::EseguiStampa(sessione(),
                            {.classe = apertura().classe,
                             .smartCard = tesserino.vero(u"fl_smartcard"),
                             .numtess = tesserino.intero(u"numero")},
                            Tesserini::Resa::SoloBanda);
}
