#pragma once

#include "platform/reports/document.h"
#include "ui/dialogue.h"
#include "ui/fields.h"

// A report on the screen: PagSu and PagGiù leaf through it, Home and End go to its ends, + and - change its size.
class AnteprimaReport : public QDialog
{
public:
    AnteprimaReport(DocumentoStampa documento, const QString &titolo, Dialogo &dialogo, QWidget *padre = nullptr);

    void proponiStampante(const QString &nome) { m_stampante = nome; } // else the default one
    void vaiA(int pagina); // from 0
    int pagina() const { return m_pagina->value() - 1; }

protected:
    void resizeEvent(QResizeEvent *evento) override;
    bool eventFilter(QObject *vista, QEvent *evento) override;

private:
    QPushButton *pulsante(const QString &nome, const QString &testo, const QString &aiuto,
                          const std::function<void()> &azione);
    void tasto(const QKeySequence &quale, const std::function<void()> &azione);
    void tenta(const std::function<void()> &azione); // reports its error
    void scorri(int verso);
    void ingrandisci(int verso);
    void adatta();
    void stampa();
    void salva();

    const DocumentoStampa m_documento;
    Dialogo &m_dialogo;
    QString m_stampante;
    QScrollArea *m_vista;
    QWidget *m_foglio;
    QSpinBox *m_pagina;
    CampoLista *m_misura;
    int m_rotella = 0; // how far the wheel has turned past the end of the page
    int m_percento = 100; // the size on the screen, whatever it was chosen by
};
