#pragma once

#include "core/catalogue.h"
#include "core/report_error.h"
#include "ui/layout.h"

class Maschera;

// The base of every window: it knows the session and what its opener handed over, closes with Esc, asks before changes
// are lost, and reports a refusal or an error where the user's action began.
class Finestra : public QDialog
{
public:
    Finestra(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);
    ~Finestra() override;

    const Passaggio &esito() const { return m_esito; }
    // Opens as the user last left it, else as large as its content wants and the screen allows; Qt alone stops at two
    // thirds of the screen.
    void setVisible(bool visibile) override;
    void reject() final; // Esc, the close box, close()
    const std::vector<Maschera *> &maschere() const { return m_maschere; }
    // Runs an action and reports its refusal or error; False when there was one.
    bool tenta(const std::function<void()> &azione);

    // What follows also serves the panels that a large window is made of.
    const Sessione &sessione() const { return m_sessione; }
    Database &db() const { return m_sessione.db; }
    Dialogo &dialogo() const { return m_sessione.dialogo; }
    const Passaggio &apertura() const { return m_apertura; }

    // A button with the name it is known by. "&Conferma" gives it Alt+C.
    template<class Azione> QPushButton *pulsante(const QString &nome, const QString &testo, Azione azione)
    {
        auto *nuovo = new QPushButton(testo); // the layout adopts it: the Tab key follows the screen
        nuovo->setObjectName(nome);
        nuovo->setAutoDefault(false);
        quando(nuovo, &QPushButton::clicked, azione);
        return nuovo;
    }
    // A button that leads to a window of the catalogue: disabled while there is none, or no right to open it.
    template<class Azione>
    QPushButton *pulsante(const QString &nome, const QString &testo, const QString &finestra, Azione azione)
    {
        QPushButton *nuovo = pulsante(nome, testo, azione);
        nuovo->setEnabled(Catalogo::apribile(m_sessione, finestra));
        return nuovo;
    }
    // An entry of a menu or a tool bar.
    template<class Azione> QAction *azione(const QString &nome, const QString &testo, Azione daFare)
    {
        auto *nuova = conNome(nome, new QAction(testo, this));
        quando(nuova, &QAction::triggered, daFare);
        return nuova;
    }
    // The button that closes the window.
    QPushButton *uscita(const QString &nome = u"cmdEsci"_s, const QString &testo = u"&Uscita"_s)
    {
        return pulsante(nome, testo, [this] { close(); });
    }
    // Connects a signal to an action of the user: an error in it is reported, not lost.
    template<class Oggetto, class Segnale, class Azione>
    void quando(const Oggetto *oggetto, Segnale segnale, Azione azione)
    {
        connect(oggetto, segnale, this, [this, azione](const auto &...valori) { this->rispondi(azione, valori...); });
    }
    // When the user leaves a box that he has changed. A message shown by the action doesn't call it again.
    template<class Azione> void quandoLascia(QLineEdit *campo, Azione azione)
    {
        quando(campo, &QLineEdit::editingFinished, [campo, azione] {
            if (!campo->isModified())
                return;
            campo->setModified(false);
            azione();
        });
    }

protected:
    // Before it closes; False keeps it open. An error is reported, and the window closes.
    virtual bool puoChiudere();
    void keyPressEvent(QKeyEvent *evento) override;

    Passaggio m_esito; // what the opener gets back

private:
    friend class Maschera;
    friend class MascheraElenco;

    // An action takes all the values of its signal, or none.
    template<class Azione, class... Valori> void rispondi(const Azione &azione, const Valori &...valori)
    {
        if constexpr (std::is_invocable_v<Azione, const Valori &...>)
            tenta([&] { azione(valori...); });
        else
            tenta(azione);
    }
    void indica(const Colpevole &campo);

    std::vector<Maschera *> m_maschere;
    const Sessione &m_sessione;
    const Passaggio m_apertura;
    QSize m_dimensione; // as it opened
};
