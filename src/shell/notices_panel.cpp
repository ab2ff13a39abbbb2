#include "shell/notices_panel.h"

#include "core/notices.h"
#include "ui/layout.h"

#include <QWindow>

QWidget *riquadroAvvisi(const Sessione &sessione)
{
    auto *avvisi = conNome(u"txtAvvisi"_s, new QPlainTextEdit);
    // Those that come up during the day join them whenever the user moves on.
    const auto mostra = [&dialogo = sessione.dialogo, avvisi, iniziali = Avvisi::raccogli(sessione)] {
        const QString tutti = QString(iniziali + u"\n\n"_s + dialogo.avvisi().join(u'\n')).trimmed();
        const QString testo = tutti.isEmpty() ? u"Nessun avviso per oggi."_s : tutti;
        if (avvisi->toPlainText() != testo)
            avvisi->setPlainText(testo);
    };
    mostra();
    QObject::connect(qApp, &QGuiApplication::focusWindowChanged, avvisi, mostra);
    avvisi->setReadOnly(true);
    avvisi->setFrameShape(QFrame::NoFrame);
    const Gruppo gruppo(u"Avvisi Importanti", avvisi);
    gruppo.riquadro()->setMaximumWidth(400);
    return gruppo.riquadro();
}
