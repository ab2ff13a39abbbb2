/*
 * Prints one notice for a chosen body and then, if the user agrees, records it as sent. The
 * constructor fixes the register, the list and the document, and offers the bodies for which
 * checks are waiting. stampa collects the waiting checks of the chosen body, has
 * notificaCumulativa build the letter, shows it, and passes the same checks to segnaNotificati
 * once the user has confirmed.
 */
#include "letters/engine/show_document.h"
#include "registers/checks/notices.h"
#include "registers/checks/signer_choice.h"
#include "registers/checks/twins.h"
#include "ui/progress.h"

using namespace Autocert;

// One notice to one body, for all who wait for it. The operation is the number of the document; of several registers
// the opener gives the number and, as text, the name.
class frmStampaAutocert : public Finestra
{
public:
    frmStampaAutocert(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, const Registro &registro);

private:
    void stampa();

    const Ambito m_ambito;
    // A position in the register's list of documents. Text that is not a number converts to 0,
    // which is the first document.
    const int m_documento;
    CampoLista *m_ente = conNome(u"cmbEnte"_s, new CampoLista);
    CampoTesto *m_protocollo = conNome(u"txtProtocollo"_s, new CampoTesto(20));
    SceltaFirma m_firma;
};

// The names must be the common part plus the register's suffix, because the search window puts
// them together that way when it opens this one.
static const Gemelle<frmStampaAutocert> voci(u"frmStampaAutocertAlbo"_s, u"frmStampaAutocertPrat"_s);

frmStampaAutocert::frmStampaAutocert(const Sessione &sessione, const Passaggio &apertura, QWidget *padre,
                                     const Registro &registro)
    : Finestra(sessione, apertura, padre),
      m_ambito{registro, apertura.elencoSpeciale, apertura.nrAlbo},
      m_documento(apertura.operazione.toInt())
{
    setWindowTitle(apertura.testo.isEmpty() ? u"Stampa Notifiche"_s
                                            : u"Stampa Notifiche - Ravi di "_s + apertura.testo);
    const Documento &documento = registro.documento(m_documento);
    QLabel *di = etichetta(u"di"_s);
    auto *citta = conNome(u"lblCitta"_s, new Scritta);
    QPushButton *comando = pulsante(u"cmdStampa"_s, u"&Stampa"_s, [this] { stampa(); });
    const Colonna contenuto{
        conNome(u"lblCertificato"_s, new Scritta(u"Documento richiesto:\n"_s + documento.richiesto)),
        Modulo{{documento.etichettaEnte, Fila{m_ente, di, citta, Spazio{}}}},
        Gruppo{u"Stampa notifiche", Colonna{Modulo{{u"&Protocollo", m_protocollo}}, m_firma.gruppo(*this)}},
        Spazio{},
        Pulsanti{{}, {comando, uscita()}},
    };
    disponi(this, contenuto);
    // The town is shown only for an institute. For the other two kinds of body the name is itself
    // the place.
    di->setVisible(documento.ente == Ente::Istituto);
    citta->setVisible(documento.ente == Ente::Istituto);

    for (const Record &ente : entiInAttesa(db(), m_ambito, m_documento))
        m_ente->aggiungi(ente.testo(u"nome"), ente.testo(u"citta"));
    m_ente->setPlaceholderText(u"Nessuna notifica in attesa"_s);
    quando(m_ente, &QComboBox::currentIndexChanged, [this, citta] { citta->setText(m_ente->codice().toString()); });
    // With no body waiting, the index is -1, so nothing is chosen and the placeholder can show.
    m_ente->setCurrentIndex(m_ente->count() > 0 ? 0 : -1);
    comando->setEnabled(m_ente->scelto());
}

void frmStampaAutocert::stampa()
{
    const Registro &registro = m_ambito.registro;
    // The list is read once and kept. The checks marked below are therefore the ones named in the
    // letter, even if others are added while the questions are open.
    const std::vector<Record> elencati = inAttesa(db(), m_ambito, m_documento, m_ente->currentText());
    {
        // The inner block ends the hourglass and the letter's lifetime before the user is asked
        // anything.
        const Clessidra attesa;
        const Lettera lettera =
            notificaCumulativa(sessione(), registro, m_documento, elencati, m_protocollo->testo(), m_firma.firma());
        mostraDocumento(sessione(), lettera.documento(), u"Notifica"_s);
    }
    const QString &titolo = sessione().edizione.titoloEnte;
    // The right to modify is tested first, so a user without it is asked nothing. The second
    // question comes only after a yes to the first, and the dates are meant to change only when
    // all three hold.
    proseguiSe(sessione().utente.puo(registro.area, Modificare)
               && dialogo().conferma(u"La Notifica è stata stampata ?"_s, titolo)
               && dialogo().conferma(u"Aggiornare le date per l'invio della notifica ?"_s, titolo));
    segnaNotificati(db(), registro, elencati, {m_documento}, dialogo().oggi());
    if (registro.praticanti)
        dialogo().mostra(u"Operazione eseguita correttamente!"_s, Icona::Informazione, titolo);
}
