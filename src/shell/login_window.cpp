/*
 * Asks for name and password until a user is found or the window is left. chiediAccesso first has
 * an administrator made where the register has none, then runs Accesso and returns its utente
 * field, which accedi fills in just before closing the window. A wrong password goes through
 * rallenta, which counts, and after a few failures logs and waits, before the refusal is shown.
 */
#include "shell/login_window.h"

#include "core/error_log.h"
#include "core/users.h"
#include "core/window.h"
#include "ui/fields.h"
#include "ui/progress.h"
#include "ui/style.h"

namespace {

class Accesso : public Finestra
{
public:
    explicit Accesso(const Sessione &sessione);

    // Empty until accedi succeeds, so leaving the window in any other way means that nobody logged
    // in.
    std::optional<Utente> utente;

private:
    void accedi();
    void rallenta();

    // Counts the failures of this window, whatever name was typed; nothing sets it back.
    int m_errati = 0;
    CampoTesto *m_utente;
    CampoTesto *m_password;
};

Accesso::Accesso(const Sessione &sessione)
    : Finestra(sessione, {}, nullptr),
      m_utente(conNome(u"txtUtente"_s, new CampoTesto(12))),
      m_password(conNome(u"txtPassword"_s, new CampoTesto))
{
    setObjectName(u"frmLogin"_s);
    setWindowTitle(u"Accesso"_s);
    m_utente->soloMaiuscole();
    m_password->setEchoMode(QLineEdit::Password);
    for (CampoTesto *campo : {m_utente, m_password})
        campo->setFixedWidth(220);
    QPushButton *accedi = pulsante(u"cmdAccedi"_s, u"&Accedi"_s, [this] { this->accedi(); });
    accedi->setDefault(true);
    disponi(this, Colonna{
                      Fila{Stile::marchio(), Colonna{Stile::titolo(u"Ravi "_s + sessione.edizione.professionisti),
                                                     Stile::sottotitolo(sessione.collegio.nome)}},
                      Modulo{{u"&Utente", m_utente}, {u"&Password", m_password}},
                      Pulsanti{{}, {accedi, uscita(u"cmdEsci"_s, u"&Esci"_s)}},
                  });
    layout()->setContentsMargins(24, 20, 24, 20);
    m_utente->setFocus();
}

void Accesso::accedi()
{
    if (m_utente->hasFocus() && m_password->text().isEmpty()) // Enter after the name
        return m_password->setFocus();
    const auto accesso = Utenti::accedi(db(), sessione().edizione, m_utente->testo(), m_password->text());
    if (!accesso) {
        m_password->clear();
        rallenta();
        throw Rifiuto(u"Utente o password errati!"_s, m_password);
    }
    if (accesso->cambiaPassword) {
        // The password window must know whose password it changes, so a copy of the session
        // carries the user and this window's own stays as it was. If he doesn't confirm, the login
        // window remains open and utente empty.
        Sessione conUtente = sessione();
        conUtente.utente = accesso->utente;
        dialogo().mostra(u"Prima di proseguire scegliere una password da tenere per sé."_s);
        if (!Catalogo::apri(conUtente, u"frmParametri13"_s, {}, this).confermato)
            return;
    }
    utente = accesso->utente;
    accept();
}

// Whoever goes on guessing waits twice as long each time, and leaves a trace.
void Accesso::rallenta()
{
    constexpr int senzaAttesa = 3;
    constexpr int raddoppiMassimi = 5;
    if (++m_errati <= senzaAttesa)
        return;
    const QString utente = m_utente->testo(); // or his password, in the wrong box
    // The typed text goes into the log only if a user of that name exists; otherwise a fixed
    // phrase takes its place.
    annotaErrorLog(dialogo(), u"Accesso"_s,
                   u"Password errata %1 volte di seguito, l'ultima per %2"_s.arg(
                       QString::number(m_errati), Utenti::leggi(db(), sessione().edizione, utente)
                                                      ? u"l'utente "_s + utente
                                                      : u"un utente che non esiste"_s));
    const Clessidra clessidra;
    // The first three failures cost no time. The fourth waits 1 << 0 = 1 second, the fifth 2, and
    // the ninth 1 << 5 = 32, where it stays.
    dialogo().attendi(std::chrono::seconds(1 << std::min(m_errati - senzaAttesa - 1, raddoppiMassimi)));
}

} // namespace

std::optional<Utente> chiediAccesso(const Sessione &sessione)
{
    // The first one to open a new register becomes its administrator.
    if (Utenti::senzaAmministratore(sessione.db, sessione.edizione)) {
        const Passaggio primo{.operazione = u"A"_s};
        if (!Catalogo::apri(sessione, u"frmParametri13"_s, primo, nullptr).confermato)
            return std::nullopt;
    }
    Accesso finestra(sessione);
    finestra.exec();
    return finestra.utente;
}
