#include "openings/openings.h"
#include "protocol/service/attachments.h"
#include "protocol/service/page_images.h"
#include "registers/common/people/photos.h"
#include "support/imap_server.h"

namespace {

using namespace Protocollo;

Passaggio conAllegati(Campione &prova)
{
    return {.dati = AllegatiDaGestire{prova.tieni<cDocumento>(prova.sessione, Chiave{2026, 0, 1, u"IN"_s})}};
}

Passaggio conCasella(Campione &prova)
{
    static const ServerImap posta;
    SalvaCfgImap(prova.sessione, 1, posta.account());
    return conAllegati(prova);
}

const Aperture aperture{
    {u"frmAllegati", conAllegati},
    {u"frmEmail", conCasella},
    {u"frmPagine",
     [](Campione &prova) { return Passaggio{.dati = PagineDaMostrare{prova.tieni<cVekscan>(prova.sessione)}}; }},
    {u"frmScan", {.dati = ImmagineDaGestire{u"C1"_s}}},
};

} // namespace
