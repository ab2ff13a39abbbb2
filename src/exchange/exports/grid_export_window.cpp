/*
 * Exports a grid as soon as the window is shown: showEvent queues the work, scegliFile settles the
 * path, esporta writes, and the window closes itself whatever the outcome. Writing runs on the
 * window's own thread, so the progress callback lets events through. A click on the button then
 * reaches puoChiudere, which sets m_fermare, and the callback ends the export by an exception.
 */
#include "core/window.h"
#include "platform/values/long_work.h"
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
    bool puoChiudere() override;

private:
    bool scegliFile();
    void esporta();

    // Belongs to the opener and has to outlive the export; null when none was handed over, and
    // then nothing starts.
    const Griglia *m_griglia;
    QLineEdit *m_percorso;
    QProgressBar *m_avanzamento;
    bool m_inCorso = false;
    bool m_fermare = false;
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
    const Colonna contenuto{Modulo{{u"Percorso del File", m_percorso}}, m_avanzamento,
                            Pulsanti{{}, {uscita(u"cmdInterrompi"_s, u"&Interrompi"_s)}}};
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

// While it writes, closing only asks it to stop.
bool frmExport::puoChiudere()
{
    m_fermare = m_inCorso;
    return !m_inCorso;
}

bool frmExport::scegliFile()
{
    const QString percorso = dialogo().salvaFile(u"Salva con nome"_s, {}, u"File CSV (*.csv)"_s);
    if (percorso.isEmpty())
        return false;
    m_percorso->setText(QDir::toNativeSeparators(percorso));
    return !QFile::exists(percorso)
           || dialogo().confermaConNo(u"Il file %1 sarà cancellato. Confermi?"_s.arg(m_percorso->text()));
}

void frmExport::esporta()
{
    m_inCorso = true;
    // Also runs when the export is interrupted or fails; otherwise puoChiudere would go on
    // refusing and the close() in showEvent would have no effect.
    const auto allaFine = qScopeGuard([this] { m_inCorso = false; });
    esportaGriglia(*m_griglia, m_percorso->text(), [this](int percento) {
        m_avanzamento->setValue(percento);
        QCoreApplication::processEvents();
        // Tested after the events, since they may just have set it. The exception skips the lines
        // below, so confermato stays false.
        if (m_fermare)
            throw Interrotto();
    });
    m_esito.confermato = true;
    dialogo().mostra(u"Esportazione terminata"_s);
}
