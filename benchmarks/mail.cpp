#include "benchmark.h"
#include "mail/sender/sent_mail.h"
#include "mail/sending/archive/search.h"
#include "mail/sending/recipients/resolution.h"
#include "mail/sending/run/sending_run.h"
#include "platform/mail/connection.h"
#include "support/mail_server.h"
#include "ui/grid.h"

#include <QBuffer>

using namespace Spedizione;

namespace {

constexpr int perMessaggio = 50;

void accodaIscritti(Coda &coda)
{
    std::vector<Destinatario> iscritti;
    for (const Riga &riga : coda.sessione().db.righe(u"SELECT cd_matr, ds_cognome FROM ragioniere LIMIT 30000"_s))
        iscritti.push_back({u"C"_s, riga.intero(0), riga.testo(1), Canale::Email});
    coda.consegna(iscritti);
    RisolviRecapiti(coda, Canale::Email);
}

size_t fornisci(char *dove, size_t, size_t quanti, void *testo)
{
    return size_t(static_cast<QBuffer *>(testo)->read(dove, qint64(quanti)));
}

// Over one connection, and each message leaves a row behind that is on the disk before the next one goes.
void conSoloCurl(Database &posta, const ServerSmtp &server, int destinatari, QByteArray eml)
{
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(curl_easy_init(), &curl_easy_cleanup);
    const auto imposta = [&curl](CURLoption opzione, auto valore) { curl_easy_setopt(curl.get(), opzione, valore); };
    imposta(CURLOPT_URL, u"smtp://127.0.0.1:%1"_s.arg(server.porta()).toUtf8().constData());
    imposta(CURLOPT_PROXY, "");
    imposta(CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    imposta(CURLOPT_CAINFO, qgetenv("SSL_CERT_FILE").constData());
    imposta(CURLOPT_USERPWD, "ordine:segreta");
    imposta(CURLOPT_MAIL_FROM, "<ordine@esempio.it>");
    imposta(CURLOPT_UPLOAD, 1L);
    imposta(CURLOPT_READFUNCTION, &fornisci);
    for (int primo = 0; primo < destinatari; primo += perMessaggio) {
        curl_slist *lista = nullptr;
        for (int i = primo; i < primo + perMessaggio; ++i)
            lista = curl_slist_append(lista, u"<%1@esempio.it>"_s.arg(i).toUtf8().constData());
        QBuffer testo(&eml);
        testo.open(QIODevice::ReadOnly);
        imposta(CURLOPT_MAIL_RCPT, lista);
        imposta(CURLOPT_READDATA, &testo);
        const CURLcode esito = curl_easy_perform(curl.get());
        curl_slist_free_all(lista);
        if (esito != CURLE_OK)
            throw Errore(QString::fromUtf8(curl_easy_strerror(esito)));
        posta.esegui(u"INSERT INTO Invio (IdAccount, InsData) VALUES (1, '2026-01-01')"_s);
    }
}

void misuraInvio(Banco &banco, Database &posta, Coda &coda)
{
    const ServerSmtp server;
    posta.inserisci(u"Account"_s, server.account());
    const RichiestaInvio richiesta{.bozza = {.oggetto = u"Assemblea"_s, .testo = u"Siete invitati.\n"_s.repeated(60)},
                                   .accountEmail = int(posta.ultimaChiave())};
    const QByteArray eml = Posta::Messaggio{.oggetto = richiesta.bozza.oggetto, .testo = richiesta.bozza.testo}.eml();
    const auto riempi = [&] {
        coda.elimina();
        accodaIscritti(coda);
        banco.db.esegui(u"UPDATE tmpMailFax SET TIPO = 'E', internetfax = ID || '@esempio.it'"_s);
    };
    banco.confronta(
        u"30.000 iscritti in 600 messaggi"_s, [&] { EseguiInvio(coda, richiesta); },
        [&] { conSoloCurl(posta, server, 30'000, eml); }, 2, {.orologio = true, .prima = riempi});
    posta.esegui(u"DELETE FROM Account WHERE IdAccount = ?"_s, *richiesta.accountEmail);
}

void misuraRicerca(Banco &banco, Database &posta)
{
    QVariantList cognomi;
    for (const Riga &riga : banco.db.righe(u"SELECT ds_cognome FROM ragioniere LIMIT 100"_s))
        cognomi << riga.testo(0);
    const Transazione annullata(posta);
    posta.eseguiTutti(
        u"DELETE FROM Destinatario; DELETE FROM Invio;"
        "WITH numeri (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numeri LIMIT 3000) "
        "INSERT INTO Invio (IdInvio, IdAccount, TipoInvio, Oggetto, Contenuto, DataInvio, OraInvio, InsData) "
        "SELECT n, 1, 'E', 'Circolare ' || n, hex(zeroblob(1000)), date('2016-01-01', n || ' days'), '10:00:00', "
        "'2026-01-01' FROM numeri"_s);
    posta.esegui(u"INSERT INTO Destinatario (IdInvio, NomeDestinatario, Destinatario) "
                 "SELECT IdInvio, value, value || '@esempio.it' FROM Invio CROSS JOIN json_each(?)"_s,
                 comeElenco(cognomi));
    Griglia griglia({{u"NomeDestinatario"_s, u"Destinatario"_s}});
    for (const auto &[nome, ricerca] : {std::pair{u"per nome"_s, RicercaInviati{.nome = u"ROS"_s}},
                                        {u"nel contenuto"_s, {.oggetto = u"are 12"_s, .ancheNelContenuto = true}},
                                        {u"tutti"_s, {}}}) {
        const Condizione sql = CercaInviati(ricerca);
        banco.misura(u"300.000 destinatari, "_s + nome, [&] { griglia.mostra(posta, sql.testo, sql.valori); }, 500,
                     {.registro = &posta});
    }
}

const Misurazione misurazione(u"posta", [](Banco &banco) {
    const auto posta = ApriDB(banco.sessione);
    Coda coda(banco.sessione);
    banco.misura(u"30.000 iscritti in coda, con i recapiti"_s, [&] { accodaIscritti(coda); }, 1000,
                 {.prima = [&] { coda.elimina(); }});
    misuraRicerca(banco, *posta);
    misuraInvio(banco, *posta, coda);
    coda.elimina();
    posta->eseguiTutti(u"DELETE FROM Destinatario; DELETE FROM Invio"_s);
});

} // namespace
