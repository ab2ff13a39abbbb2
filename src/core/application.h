#pragma once

// The application of every program with windows: it has the house style, and an exception that nobody caught on its way
// up from an event is reported instead of ending the program.
class Applicazione : public QApplication
{
public:
    Applicazione(int &argc, char **argv);

    bool notify(QObject *destinatario, QEvent *evento) override;

private:
    void segnala(const std::exception &errore);

    bool m_segnala = false;
    QString m_ultimo;
    QElapsedTimer m_dallUltimo;
};
