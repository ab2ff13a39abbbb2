#pragma once

#include "core/window.h"
#include "exchange/online/publish/run.h"

namespace Sorvane {

// The tab that shows a run, and can stop it.
class PannelloSincronizzazione : public QWidget, public Spettatore
{
public:
    explicit PannelloSincronizzazione(Finestra &finestra);

    void inizia();
    void interrompi();

    void importazione(const QString &testo) override { mostra(m_importazione, testo); }
    void esportazione(const QString &testo) override { mostra(m_esportazione, testo); }
    void concluso(const QString &riga) override { m_messaggi->appendPlainText(riga); }
    bool interrotto() override { return m_interrotto; }
    bool mostraElenco(const QString &titolo, const QString &testo) override;

private:
    void mostra(QLabel *scritta, const QString &testo);

    Finestra &m_finestra;
    QLabel *m_importazione = conNome(u"lblImportazione"_s, new Scritta(u"Importazione Anagrafica"_s));
    QLabel *m_esportazione = conNome(u"lblEsportazione"_s, new Scritta(u"Esportazione Anagrafica"_s));
    QPlainTextEdit *m_messaggi = conNome(u"txtMsg"_s, new QPlainTextEdit);
    QPushButton *m_interrompi;
    QElapsedTimer m_dipinto;
    bool m_interrotto = false;
};

} // namespace Sorvane
