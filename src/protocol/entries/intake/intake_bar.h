#pragma once

#include "protocol/entries/intake/intake_panel.h"

namespace Protocollo {

// The ways in for files and mail: pasting, the intake folder, the mail server.
class BarraAcquisizione : public QWidget
{
public:
    BarraAcquisizione(Finestra &finestra, const QString &tipo, PannelloPosta &posta,
                      const std::function<void(const QString &)> &registraFile);

protected:
    bool eventFilter(QObject *controllo, QEvent *evento) override;

private:
    Finestra &m_finestra;
    PannelloPosta &m_posta;
    const bool m_conCartella;
    Scritta *m_incolla = conNome(u"lblIncolla"_s, new Scritta);
};

} // namespace Protocollo
