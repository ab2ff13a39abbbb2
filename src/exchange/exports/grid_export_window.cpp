#include "core/window.h"
#include "registers/lists/requests.h"
#include "ui/grid_export.h"

#include <QProgressBar>

// Asks for a file, writes the rows of the opener's grid into it and closes.
class frmExport : public Finestra
{
public:
    frmExport(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

protected:
    void showEvent(QShowEvent *evento) override;

private:
    bool scegliFile();
    void esporta();

    const Griglia *m_griglia;
    QLineEdit *m_percorso;
    QProgressBar *m_avanzamento;
};

static const Catalogo::Voce<frmExport> voce(u"frmExport", Area::Libera);

frmExport::frmExport(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_griglia(apertura.dati.comeOVuoto<GrigliaDaEsportare>().griglia),
      m_percorso(conNome(u"txtPercorso"_s, new QLineEdit)),
      m_avanzamento(conNome(u"ProgressBar"_s, new QProgressBar))
{
    setWindowTitle(u"Esportazione"_s);
    m_percorso->setReadOnly(true);
    m_percorso->setMinimumWidth(fontMetrics().averageCharWidth() * 60);
    const Colonna contenuto{Modulo{{u"Percorso del File", m_percorso}}, m_avanzamento};
    disponi(this, contenuto);
}

void frmExport::showEvent(QShowEvent *evento)
{
    Finestra::showEvent(evento);
    if (!m_griglia)
        return;
    // Once the window stands on the screen.
    QTimer::singleShot(0, this, [this] {
        tenta([this] {
            if (scegliFile())
                esporta();
        });
        close();
    });
}

bool frmExport::scegliFile()
{
    QString percorso = dialogo().salvaFile(u"Salva con nome"_s, {}, u"File CSV (*.csv)"_s);
    if (percorso.isEmpty())
        return false;
    if (QFileInfo(percorso).suffix().isEmpty())
        percorso += u".csv"_s;
    m_percorso->setText(QDir::toNativeSeparators(percorso));
    return !QFile::exists(percorso)
           || dialogo().confermaConNo(u"Il file %1 sarà cancellato. Confermi?"_s.arg(m_percorso->text()));
}

void frmExport::esporta()
{
    esportaGriglia(*m_griglia, m_percorso->text(), [this](int percento) {
        m_avanzamento->setValue(percento);
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    });
    m_esito.confermato = true;
    dialogo().mostra(u"Esportazione terminata"_s);
}
