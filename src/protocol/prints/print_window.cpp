/*
 * One window class serves seven tasks, told apart by the operation it is opened with. The
 * constructor has compito build the title and the page for that number, then lays the page out as
 * its whole content. A hidden command, made before the page, leads to the settings and is handed
 * to the page of the daily registers.
 */
#include "core/hidden_command.h"
#include "core/setting_names.h"
#include "protocol/prints/pages.h"
#include "protocol/service/access_codes.h"

namespace Protocollo {

namespace {

// The protocol's prints and registers. Its operation is the number of the task.
class frmProtStampa : public Finestra
{
public:
    frmProtStampa(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    std::pair<QString, QWidget *> compito(int TipoOperazione);
    void apriParametri();

    // Initialised with the members, so it exists when the constructor's body calls compito, which
    // passes it on to paginaRegistri.
    const QAction *m_parametri =
        comandoNascosto(*this, u"cmdApriSdC"_s, u"&X Apri param SdC (Nascosto)"_s, [this] { apriParametri(); });
};

const Catalogo::Voce<frmProtStampa> iscritta(u"frmProtStampa", Area::Protocollo);

frmProtStampa::frmProtStampa(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    // An operation that is empty or not a number converts to 0 and opens the first task.
    const auto [titolo, pagina] = compito(apertura.operazione.toInt());
    setWindowTitle(titolo);
    setWindowRole(apertura.operazione); // each task remembers its own size
    pagina->layout()->setContentsMargins({});
    disponi(this, Colonna{pagina});
}

std::pair<QString, QWidget *> frmProtStampa::compito(int TipoOperazione)
{
    switch (TipoOperazione) {
    case 0: return {u"Stampa protocolli ingresso e uscita"_s, paginaElenco(*this, false)};
    case 1: return {u"Stampa protocolli interni"_s, paginaElenco(*this, true)};
    case 2: return {u"Stampa Registro Giornaliero di Protocollo"_s, paginaDate(*this, false)};
    case 3: return {u"Registro Giornaliero di Protocollo"_s, paginaRegistri(*this, m_parametri)};
    case 4: return {u"Visualizza le attività degli operatori"_s, paginaAttivita(*this)};
    case 5: return {u"Recupero Registro di Emergenza"_s, paginaEmergenza(*this)};
    case 6: return {u"Stampa Etichette di Protocollo"_s, paginaDate(*this, true)};
    }
    // Reached by numbers outside 0 to 6, for which there is no page to lay out.
    throw std::logic_error("frmProtStampa: operazione sconosciuta");
}

void frmProtStampa::apriParametri()
{
    // The access code is asked for before the settings window is opened, so this line must stay
    // first.
    chiediAccesso(sessione(), u"Parametri del protocollo"_s, {Impostazioni::ProtocolloCodiceAccesso});
    Catalogo::apri(sessione(), u"frmProtParametri"_s, {}, this);
}

} // namespace

} // namespace Protocollo
