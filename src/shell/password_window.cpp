/*
 * Takes a new password typed twice, checks it and stores it. One window serves two cases that
 * primoAmministratore tells apart: a user who must also give his old password, and the first
 * administrator, who is only now created. conferma makes its checks in order, and rifiuta leaves
 * it by an exception at the first that fails, so nothing is written until they have all passed.
 */
#include "core/users.h"
#include "core/window.h"
#include "ui/fields.h"

// A user changes his own password. With the operation "A" the first administrator of a register chooses his.
class frmParametri13 : public Finestra
{
public:
    frmParametri13(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void conferma();
    bool primoAmministratore() const { return apertura().operazione == u"A"; }

    CampoTesto *m_vecchia;
    CampoTesto *m_nuova;
    CampoTesto *m_ripetuta;
};

static const Catalogo::Voce<frmParametri13> voce(u"frmParametri13", Area::Libera);

namespace {

CampoTesto *campoPassword(const QString &nome, QWidget *padre)
{
    auto *campo = conNome(nome, new CampoTesto(0, padre));
    campo->setEchoMode(QLineEdit::Password);
    campo->setMinimumWidth(220);
    return campo;
}

// A masked text cannot be corrected by sight, so the box is emptied before the exception takes it
// along.
[[noreturn]] void rifiuta(const QString &motivo, CampoTesto *campo)
{
    campo->clear();
    throw Rifiuto(motivo, campo);
}

} // namespace

frmParametri13::frmParametri13(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_vecchia(campoPassword(u"txtPwdVecchia"_s, this)),
      m_nuova(campoPassword(u"txtPwdNuova"_s, this)),
      m_ripetuta(campoPassword(u"txtPwdRipetuta"_s, this))
{
    setWindowTitle(u"Cambio Password"_s);
    QPushButton *conferma = pulsante(u"cmdPassword"_s, u"&Conferma"_s, [this] { this->conferma(); });
    // The box is a child of this window from the start. For the first administrator it is in no
    // layout, and unless hidden it would appear in the window's corner over the other contents.
    m_vecchia->setVisible(!primoAmministratore());
    const Elemento campi =
        primoAmministratore() ? Elemento(
            Colonna{u"Il registro non ha ancora un amministratore.\nScegliere la password dell'utente SYSADM.",
                    Modulo{{u"&Password", m_nuova}, {u"&Ripetere la password", m_ripetuta}}})
                              : Elemento(Modulo{{u"&Vecchia password", m_vecchia},
                                                {u"&Nuova password", m_nuova},
                                                {u"&Ripetere la nuova password", m_ripetuta}});
    disponi(this, Colonna{campi, Pulsanti{{}, {conferma, uscita(u"cmdAnnulla"_s, u"&Annulla"_s)}}});
}

void frmParametri13::conferma()
{
    const QString nuova = m_nuova->text();
    const QString codice = sessione().utente.codice;
    // The old password is proved by an ordinary login under the current user's code. The first
    // administrator has none, so the login is not tried for him.
    if (!primoAmministratore() && !Utenti::accedi(db(), sessione().edizione, codice, m_vecchia->text()))
        rifiuta(u"La vecchia password non è corretta!"_s, m_vecchia);
    // For the first administrator the second argument is the text of the hidden box, which he
    // cannot fill in.
    if (const QString difetto = Utenti::difetto(nuova, m_vecchia->text()); !difetto.isEmpty())
        rifiuta(difetto, m_nuova);
    if (nuova != m_ripetuta->text())
        rifiuta(u"Le due password non sono uguali!"_s, m_ripetuta);

    if (primoAmministratore())
        Utenti::creaAmministratore(db(), sessione().edizione, nuova, dialogo().oggi());
    else
        Utenti::impostaPassword(db(), sessione().edizione, codice, nuova, dialogo().oggi());
    m_esito.confermato = true;
    accept();
}
