#pragma once

#include "support/scripted_dialogue.h"
#include "support/test_server.h"

// A real print server, which this program talks to as long as the object lives. Its queues take jobs and keep them.
class ServerStampa
{
public:
    explicit ServerStampa(const QStringList &stampanti);
    ~ServerStampa();

    struct Lavoro
    {
        QString stampante;
        QByteArray pdf;
    };
    std::vector<Lavoro> lavori(); // since the last call

private:
    ServerProva m_server{ServerProva::SenzaPrivilegi};
    int m_letti = 0;
};

// A scripted user at a desk whose printers are real.
class DialogoConStampanti : public DialogoProva
{
public:
    QStringList stampanti() const override { return Dialogo::stampanti(); }
    QString stampantePredefinita() const override { return Dialogo::stampantePredefinita(); }

private:
    std::unique_ptr<QPrinter> collegaStampante(const QString &nome) override;
};
