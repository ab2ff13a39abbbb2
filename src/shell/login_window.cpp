#include "shell/login_window.h"

#include "core/users.h"
#include "core/window.h"
#include "ui/fields.h"
#include "ui/style.h"

namespace {

class Accesso : public Finestra
{
public:
    explicit Accesso(const Sessione &sessione);

    std::optional<Utente> utente;

private:
    void accedi();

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
        throw Rifiuto(u"Utente o password errati!"_s, m_password);
    }
    if (accesso->cambiaPassword) {
        Sessione conUtente = sessione();
        conUtente.utente = accesso->utente;
        dialogo().mostra(u"Prima di proseguire scegli una password che conosci solo tu."_s);
        if (!Catalogo::apri(conUtente, u"frmParametri13"_s, {}, this).confermato)
            return;
    }
    utente = accesso->utente;
    accept();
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
