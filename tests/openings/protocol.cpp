/*
 * Prepares the windows on documents, attachments, mail, pages and photos, which need real content
 * to show. The functions build that content in the sample register or on disk, then return a
 * Passaggio that points to it. Objects passed by pointer are left with the Campione, so that they
 * outlive the function that made them.
 */
#include "openings/openings.h"
#include "platform/values/files.h"
#include "protocol/service/attachments.h"
#include "protocol/service/page_images.h"
#include "protocol/service/requests.h"
#include "protocol/service/scanning.h"
#include "registers/common/people/photos.h"
#include "support/imap_server.h"

namespace {

using namespace Protocollo;

// As an entry's window decides it.
bool solaLettura(const Campione &prova, Area area = Area::Protocollo)
{
    return !prova.sessione.utente.puo(area, Modificare);
}

QImage foglio()
{
    QImage bianco(420, 594, QImage::Format_RGB32);
    bianco.fill(Qt::white);
    return bianco;
}

Apertura::Prepara conArchivio(const QString &archivio)
{
    // The request asks for changes when the user may modify that area, the reverse of solaLettura.
    return [archivio](Campione &prova) {
        const RichiestaDocumenti richiesta{.archivio = archivio, .modifica = !solaLettura(prova, Area::Albo)};
        return conIscritto({}, richiesta)(prova);
    };
}

Passaggio conAllegati(Campione &prova)
{
    // Kept by the sample because AllegatiDaGestire gets the bare pointer and is used after this
    // function has returned.
    auto *documento = prova.tieni<cDocumento>(prova.sessione, Chiave{2026, 0, 0, u"IN"_s}, QDate(), true);
    documento->NuovoAllegato(u"lettera.txt"_s, "Gentile collega");
    return {.dati = AllegatiDaGestire{documento, solaLettura(prova)}};
}

Passaggio conCasella(Campione &prova)
{
    // Static, so the server still answers when the window connects later; a second call reuses it
    // and delivers one more message.
    static ServerImap posta;
    posta.consegna("From: Anna Rossi <anna@esempio.it>\r\nSubject: Richiesta\r\n\r\nBuongiorno\r\n",
                   prova.dialogo.adesso());
    SalvaCfgImap(prova.sessione, 1, posta.account());
    return conAllegati(prova);
}

Passaggio conPagine(Campione &prova)
{
    auto *pagine = prova.tieni<cVekscan>(prova.sessione);
    pagine->aggiungi(foglio());
    return {.dati = PagineDaMostrare{pagine, solaLettura(prova), prova.dialogo.oggi()}};
}

Passaggio conFoto(Campione &prova)
{
    // The window gets the path without its extension, while the file written has .jpg added.
    const QString foto = prova.sessione.cartelle.tesserini() + u"C1"_s;
    scriviFile(foto + u".jpg"_s, comeJpeg(foglio(), 80));
    return {.dati = ImmagineDaGestire{foto}};
}

const Aperture aperture{
    {u"frmDocumenti", conArchivio(u"SC"_s), {.timbri = {u"dt_aggiornamento"_s}}},
    {u"frmDocumenti", conArchivio(u"PD"_s), {.timbri = {u"dt_aggiornamento"_s}}},
    {u"frmAllegati", conAllegati},
    {u"frmEmail", conCasella},
    {u"frmPagine", conPagine},
    {u"frmScan", conFoto},
    {u"frmScanner", {.dati = Scanner::Opzioni{}}},
    {u"frmProtElimina", {.operazione = u"IN"_s}},
    {u"frmProtElimina", {.operazione = u"INT"_s}},
};

} // namespace
