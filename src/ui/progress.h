#pragma once

// Long work under a window that shows how far it is and can stop it. Between two steps the windows keep painting, but
// take no other input.
class Avanzamento
{
public:
    Avanzamento(const QString &titolo, int totale, QWidget *padre = QApplication::activeWindow());
    // One step done; False once the user has stopped the work.
    bool avanza(const QString &testo = {});
    bool vaiA(int fatti); // the same for work that counts its steps itself
    bool interrotto() const { return m_finestra.wasCanceled(); }

private:
    QProgressDialog m_finestra;
    int m_fatti = 0;
};

// The hourglass while something runs that the user has to wait for.
class Clessidra
{
public:
    Clessidra() { QApplication::setOverrideCursor(Qt::WaitCursor); }
    Clessidra(const Clessidra &) = delete;
    ~Clessidra() { QApplication::restoreOverrideCursor(); }
};
