/*
 * Times last year's protocol in print: March as a PDF, the ProtInOut table of the whole year with
 * its subjects, and the data of March's register.
 */
#include "benchmark.h"
#include "protocol/prints/lists/register_list.h"
#include "protocol/service/register_data.h"

using namespace Protocollo;

static const Misurazione stampeProtocollo(u"stampe del protocollo", [](Banco &banco) {
    const Sessione &sessione = banco.sessione;
    // The year before today's by the dialogue's clock is over and so complete: a today in 2025
    // gives 1 to 31 March 2024.
    const int anno = banco.dialogo.oggi().year() - 1;
    const SelezioneStampa mese{.dal = {anno, 3, 1}, .al = {anno, 3, 31}};
    // Fills ProtInOut to count its entries for the measurement's name, before the timing starts.
    const auto quante = [&](const SelezioneStampa &selezione) {
        PreparaProtInOut(sessione, selezione);
        return banco.db.valore(u"SELECT count(*) FROM ProtInOut"_s).toInt();
    };
    const QTemporaryDir cartella;
    banco.misura(
        u"un mese di protocollo in PDF, %1 voci"_s.arg(quante(mese)),
        [&] {
            preparaElenco(sessione, mese, false).report.componi(banco.db).salvaPdf(cartella.filePath(u"mese.pdf"_s));
        },
        1500);
    const SelezioneStampa tutto{.primo = {anno}, .ultimo = {anno}, .conArgomenti = true};
    banco.misura(
        u"tabella di un anno con gli argomenti, %1 voci"_s.arg(quante(tutto)),
        [&] { PreparaProtInOut(sessione, tutto); }, 1000);
    banco.misura(u"dati del registro di un mese"_s, [&] { ElaboraProt(sessione, {mese.dal, mese.al}); });
});
