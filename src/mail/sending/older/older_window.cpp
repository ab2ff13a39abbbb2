#include "mail/sending/older/outside_queue.h"
#include "mail/sending/recipients/list_window.h"
#include "ui/yes_no_column.h"

namespace Spedizione {
namespace {

// Queues one message for the outside service. The operation is the channel that the recipients were handed over for.
class frmSpedizione : public FinestraInvio
{
public:
    frmSpedizione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void ricarica() override;
    void PulisciMessaggio() override;
    void eliminaRiga(qint64 riga) override;
    void cellaScelta(const Record &riga, const QString &colonna, bool conAvviso) override;
    static std::vector<ColonnaGriglia> ImpostaGrigliaElenco();
    Elemento pulsantiDiInvio();
    QMenuBar *creaMenu();
    QDateTime emissione() const;
    void applica();
    void invia(const QString &canali);
    void MostraCoda();
    void eliminaCoda();
    void esci();

    CampoData *m_data = conNome(u"txtData"_s, new CampoData);
    CampoTesto *m_ora = conNome(u"txtOra"_s, new CampoTesto(5));
    bool m_inCoda = false; // the grid shows what waits for the service
};

const Catalogo::Voce<frmSpedizione> voce(u"frmSpedizione", Area::Etichette);

frmSpedizione::frmSpedizione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraInvio(sessione, apertura, padre, Coda::tmppf,
                    {.correnti = u"dati selezionati"_s,
                     .titoloCorrenti = u"Dati Selezionati"_s,
                     .nessunaEmail = u"Nessuna email trovata!"_s,
                     .elencoVuoto = Rifiuto(u"Nessun dato selezionato"_s, {}, Icona::Nessuna),
                     .nessunaSegnata = u"Non è stato selezionato nessun dato da eliminare!"_s})
{
    setWindowTitle(u"Spedizione Fax/Posta Elettronica"_s);
    const Colonna messaggio{Modulo{{u"Oggetto del messaggio (Email, Pec e Fax)", m_messaggio.oggetto()}},
                            m_messaggio.testo(), m_messaggio.copertina()};
    disponi(this, Colonna{affiancati(messaggio, Colonna{soloSulLotto(m_messaggio.allegati()), riepilogo(u"PFEC"_s)}),
                          elenco(ImpostaGrigliaElenco()), pulsantiDiInvio()});
    layout()->setMenuBar(creaMenu());
    resize(1300, 690);
    mostraElenco(consegnata(canaleConsegnato()));
}

std::vector<ColonnaGriglia> frmSpedizione::ImpostaGrigliaElenco()
{
    return {{.chiave = u"TIPO"_s, .titolo = u"TIPO"_s, .centrata = true},
            {u"ds_dest"_s, u"Cognome Nome/Descrizione"_s, 32},
            colonnaSiNo(u"eliminare"_s, u"Eliminare"_s),
            {u"Oggetto"_s, u"Oggetto"_s, 20},
            {u"Messaggio"_s, u"Messaggio"_s, 24},
            colonnaSiNo(u"RichiestaConfermaLettura"_s, u"Conferma Lettura"_s),
            {u"internetfax"_s, u"Email PEC Fax Etichetta"_s, 36},
            colonnaSiNo(u"Copertina"_s, u"Copertina"_s),
            {u"Testo Copertina"_s, u"Testo Copertina"_s, 24},
            {u"destinatario"_s, u"Destinatario"_s, 24},
            {.chiave = u"Data Emissione"_s, .titolo = u"Data Emissione"_s, .formato = Formato::Data, .centrata = true},
            {.chiave = u"Ora Emissione"_s, .titolo = u"Ora Emissione"_s, .centrata = true},
            colonnaSiNo(u"Allegati"_s, u"Allegati"_s),
            colonnaSiNo(u"tipoemail"_s, u"Tipo Email"_s),
            colonnaSiNo(u"tipofax"_s, u"Tipo Fax"_s),
            colonnaSiNo(u"tipoposta"_s, u"Tipo Posta"_s),
            colonnaSiNo(u"tipopec"_s, u"Tipo PEC"_s),
            {u"tClasse"_s, u"Classe"_s}};
}

Elemento frmSpedizione::pulsantiDiInvio()
{
    const auto perCanali = [this](const QString &nome, const QString &testo, const QString &canali) {
        return soloSulLotto(pulsante(nome, testo, [this, canali] { invia(canali); }));
    };
    QPushButton *etichette = pulsante(u"cmdInvia2"_s, u"Invia E&tichette"_s, u"frmetic"_s, [this] {
        InviaEtichette();
        mostraElenco(m_coda);
    });
    return Pulsanti{{etichetta(u"Data invio"_s), m_data, etichetta(u"Ora invio"_s), m_ora,
                     soloSulLotto(pulsante(u"cmdApplicaModifiche"_s, u"&Applica modifiche"_s, [this] { applica(); }))},
                    {etichette->isEnabled() ? soloSulLotto(etichette) : etichette,
                     perCanali(u"cmdInviaFax"_s, u"Invia solo Fa&x"_s, u"F"_s),
                     perCanali(u"cmdInviaEmail"_s, u"Invia solo Email"_s, u"E"_s),
                     perCanali(u"cmdInviaPec"_s, u"Invia solo PEC"_s, u"C"_s),
                     perCanali(u"cmdInvia"_s, u"&Invia F/E/C"_s, u"FEC"_s), uscita()}};
}

QMenuBar *frmSpedizione::creaMenu()
{
    auto *barra = new QMenuBar;
    barra->addMenu(u"&File"_s)
        ->addActions({azione(u"mnuStampaElenco"_s, u"Stampa Elenco Spedizioni"_s,
                             [this] { Catalogo::apri(sessione(), u"frmStampaMailFax"_s, {}, this); }),
                      azione(u"mnuUscita"_s, u"&Esci"_s, [this] { esci(); })});
    QMenu *opzioni = barra->addMenu(u"&Opzioni"_s);
    opzioni->addActions(vociDeiLotti());
    opzioni->addSeparator();
    opzioni->addActions({azione(u"mnuVisualizza3"_s, u"Visualizza Posta/Fax In Coda"_s, [this] { MostraCoda(); }),
                         azione(u"mnuElimina3"_s, u"Elimina Posta/Fax In Coda"_s, [this] { eliminaCoda(); })});
    return barra;
}

void frmSpedizione::ricarica()
{
    m_inCoda = false;
    AbilitaInvio(true);
    FinestraInvio::ricarica();
}

void frmSpedizione::PulisciMessaggio()
{
    FinestraInvio::PulisciMessaggio();
    m_data->impostaData(dialogo().oggi());
    m_ora->setText(dialogo().adesso().toString(u"HH:mm"_s));
}

void frmSpedizione::eliminaRiga(qint64 riga)
{
    if (!m_inCoda)
        return FinestraInvio::eliminaRiga(riga);
    PostaFax::elimina(sessione(), laRiga(riga));
    MostraCoda();
}

void frmSpedizione::cellaScelta(const Record &riga, const QString &colonna, bool conAvviso)
{
    if (!m_inCoda)
        FinestraInvio::cellaScelta(riga, colonna, conAvviso);
}

QDateTime frmSpedizione::emissione() const
{
    const QTime ora = QTime::fromString(m_ora->testo().replace(u'.', u':'), u"H:mm");
    esigi(m_data->valida() && ora.isValid(), u"Data Emissione inserita non valida"_s,
          m_data->valida() ? Colpevole(m_ora) : Colpevole(m_data), Icona::Informazione);
    return {m_data->data(), ora};
}

void frmSpedizione::applica()
{
    ApplicaModifiche(m_coda, m_messaggio.bozza(), emissione());
    ricarica();
}

void frmSpedizione::invia(const QString &canali)
{
    if (tenta([&] { PostaFax::accoda(m_coda, canali, m_messaggio.bozza(), emissione()); }))
        mostraElenco(m_coda);
    else
        ricarica();
}

void frmSpedizione::MostraCoda()
{
    const Condizione sql = PostaFax::inCoda(sessione());
    m_elenco->mostra(db(), sql.testo, sql.valori);
    m_inCoda = true;
    m_titolo->setText(u"Elenco Posta/Fax in Coda"_s);
    AbilitaInvio(false);
}

void frmSpedizione::eliminaCoda()
{
    esigiConfermaEliminazione(u"Confermi l'eliminazione delle Email e dei Fax in coda?"_s);
    PostaFax::elimina(sessione());
    PulisciMessaggio();
    MostraCoda();
}

// The close box leaves the list as it is.
void frmSpedizione::esci()
{
    if (close())
        m_coda.accantona();
}

} // namespace
} // namespace Spedizione
