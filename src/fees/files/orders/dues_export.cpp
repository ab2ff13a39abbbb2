/*
 * Starts the export in the chosen layout and turns its outcome into a result or a message.
 * PreparaFile lets through only a request with a year and a path, then hands it to esportaMav or
 * esportaCorit, which report errors themselves and answer with an empty result. An interruption is
 * not treated as an error: it passes on to the caller.
 */
#include "fees/files/orders/dues_export.h"

#include "core/error_log.h"
#include "fees/common/failure_text.h"
#include "fees/files/orders/corit_file.h"
#include "fees/files/orders/mav_file.h"
#include "platform/values/long_work.h"
#include "ui/progress.h"

namespace Quote {

namespace {

void segnalaIncongruenze(Dialogo &dialogo, const QStringList &avvisi)
{
    // 45 warnings make three boxes, of 20, 20 and 5; an empty list makes none.
    constexpr int perMessaggio = 20;
    for (qsizetype primo = 0; primo < avvisi.size(); primo += perMessaggio)
        dialogo.mostra(avvisi.mid(primo, perMessaggio).join(u'\n'), Icona::Avviso);
}

std::optional<OrdiniScritti> esportaMav(const Sessione &sessione, const clsExportQuote &scelte)
try {
    if (scelte.classi().isEmpty() || scelte.ABI.isEmpty() || scelte.CAB.isEmpty() || scelte.CodiceAzienda.isEmpty())
        return {};
    const OrdiniScritti scritti = [&] {
        // Lives only inside this lambda, so it has ended before the warnings are shown.
        const Clessidra attesa;
        return PreparaFileMav(sessione, scelte);
    }();
    segnalaIncongruenze(sessione.dialogo, scritti.avvisi);
    return scritti;
} catch (const Interrotto &) {
    throw;
} catch (const std::exception &errore) {
    scriviErrorLog(sessione.dialogo, u"Esportazione MAV"_s, errore);
    return {};
}

std::optional<OrdiniScritti> esportaCorit(const Sessione &sessione, const clsExportQuote &scelte)
try {
    // Gone before a handler shows its message, because the locals of a function try block end
    // first.
    const Clessidra attesa;
    return PreparaFileCorit(sessione.db, scelte);
} catch (const Interrotto &) {
    throw;
} catch (const std::exception &errore) {
    sessione.dialogo.mostra(testoErrore(u"Errore: "_s, errore), Icona::Errore, u"Preparazione File Export Quote"_s);
    return {};
}

} // namespace

QStringList clsExportQuote::classi() const
{
    QStringList scelte;
    // Both groups share the code C, so ticking the two still gives it once.
    if (TipoPersonaProfessionisti || TipoPersonaES)
        scelte << u"C"_s;
    if (TipoPersonaPraticanti)
        scelte << u"P"_s;
    if (TipoPersonaSTP)
        scelte << u"A"_s;
    return scelte;
}

std::optional<OrdiniScritti> clsExportQuote::PreparaFile(const Sessione &sessione) const
{
    if (anno == 0 || PathFileExport.isEmpty())
        return {};
    return tracciato == TracciatoExport::Mav ? esportaMav(sessione, *this) : esportaCorit(sessione, *this);
}

QString descrizioneCreditore(Database &db)
{
    const auto collegio = db.primaRiga(u"SELECT * FROM collegio_provinciale"_s);
    if (!collegio)
        return {};
    const QString citta = collegio->testo(u"ds_citta");
    QString nome = collegio->testo(u"ds_collegio");
    if (!Collegio::regionale(db))
        nome += u" di "_s + citta;
    const QString sede = collegio->testo(u"ds_ind") + u"  "_s + collegio->testo(u"cd_cap") + u' ' + citta;
    // Padding and cutting to 48 puts the address at the 49th character, whatever the length of the
    // name.
    return nome.leftJustified(48, u' ', true) + sede.leftJustified(48, u' ', true);
}

} // namespace Quote
