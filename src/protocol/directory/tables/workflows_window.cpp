#include "core/list_editor.h"
#include "core/users.h"
#include "protocol/service/rights.h"

// Named groups of users who are told of the entries of a topic.
class frmProtWorkflow : public Finestra
{
public:
    frmProtWorkflow(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regole();
    void mostraUtenti(const QString &utenti);
    QString utenti() const;

    MascheraElenco m_workflow;
    QListWidget *m_utenti = conNome(u"so_lstUtenti"_s, new QListWidget);
    QString m_mostrati;
};

static const Catalogo::Voce<frmProtWorkflow> voce(u"frmProtWorkflow", Area::Protocollo);

frmProtWorkflow::frmProtWorkflow(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_workflow(this, regole())
{
    setWindowTitle(u"WorkFlow"_s);
    for (const QString &codice : Utenti::elenco(db(), sessione.edizione, false))
        m_utenti->addItem(codice.trimmed());
    m_utenti->setToolTip(u"Selezionare gli utenti ai quali inviare le notifiche"_s);
    m_workflow.campi().campo(u"ds_sigla"_s)->widget()->setToolTip(u"Inserire la sigla"_s);
    disponi(this, Colonna{m_workflow.elenco(), m_workflow.modulo(), etichetta(u"&Notifica Utenti"_s, m_utenti),
                          m_workflow.inModifica(m_utenti), m_workflow.pulsanti()});
    m_workflow.avvia();
}

MascheraElenco::Regole frmProtWorkflow::regole()
{
    return {
        .area = Area::Protocollo,
        .tabella = {.nome = u"prot_workflow"_s,
                    .ordine = u"ds_workflow"_s,
                    .numero = u"id_workflow"_s,
                    .unici = {u"ds_workflow"_s},
                    .duplicato = u"Il contenuto è già presente in archivio !"_s,
                    .inUso = u"L'argomento è utilizzato nei protocolli !"_s},
        .voci = {{u"ds_workflow"_s, u"Descrizione"_s, u"so_mskWorkflow"_s, u"Inserire il contenuto."_s},
                 {u"ds_sigla"_s, u"Sigla"_s, u"sf_mskSigla"_s}},
        .senzaVirgolette = true,
        .colonne = {{u"ds_workflow"_s, u"Descrizione"_s, 50}},
        .domandaElimina = u"Cancellare il contenuto selezionato ?"_s,
        .mostra = [this] { mostraUtenti(m_workflow.corrente() ? m_workflow.corrente()->testo(u"Utenti") : QString()); },
        .nuovo = [this] { mostraUtenti({}); },
        .controlla = [this] { esigi(!m_workflow.inserisce() || !utenti().isEmpty(), m_utenti->toolTip(), m_utenti); },
        .completa =
            [this](QVariantMap &valori) {
                if (utenti() != m_mostrati)
                    valori[u"Utenti"_s] = utenti();
            },
        .altroContenuto = [this] { return QVariant(utenti()); },
    };
}

void frmProtWorkflow::mostraUtenti(const QString &elenco)
{
    const QStringList suoi = Protocollo::elencoOperatori(elenco);
    for (int i = 0; i < m_utenti->count(); ++i) {
        QListWidgetItem *utente = m_utenti->item(i);
        utente->setCheckState(suoi.contains(utente->text(), Qt::CaseInsensitive) ? Qt::Checked : Qt::Unchecked);
    }
    m_mostrati = utenti();
}

QString frmProtWorkflow::utenti() const
{
    QString elenco = u""_s;
    for (int i = 0; i < m_utenti->count(); ++i) {
        if (m_utenti->item(i)->checkState() == Qt::Checked)
            elenco += m_utenti->item(i)->text() + u"\r\n"_s;
    }
    return elenco;
}
