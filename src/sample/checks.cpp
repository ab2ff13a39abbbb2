/*
 * Gives the sample its past of self-certification checks, for members and trainees alike. The
 * agenda gets a round of notices six years back, its answers 40 days later and a round two years
 * back that is left without answers here.
 */
#include "registers/checks/checks.h"

#include "sample/site.h"

using namespace Autocert;

namespace {

// All that wait for it get their notices.
void notifica(Database &db, const Registro &registro, QDate giorno)
{
    const Condizione sql = registro.controlli();
    QList<int> documenti(registro.quanti());
    std::iota(documenti.begin(), documenti.end(), 0);
    segnaNotificati(db, registro, db.tutte(sql.testo, sql.valori), documenti, giorno);
}

void ricevi(Database &db, const Registro &registro, QDate giorno)
{
    const Condizione sql = registro.controlli();
    for (Record &controllo : db.tutte(sql.testo, sql.valori)) {
        QVariantMap confermati;
        for (int i = 0; i < registro.quanti(); ++i) {
            // Only documents marked as attached get a delivery date; the others stay out of the
            // map handed to salva.
            if (controllo.vero(colonna(u"allegato_", i)))
                confermati[colonna(u"dt_consegna_", i)] = giorno;
        }
        salva(db, registro, controllo, confermati);
    }
}

} // namespace

// The office is behind with them: the newest wait for their notices, others for the answers.
void preparaAutocertificazioni(Cantiere &cantiere)
{
    const QDate oggi = cantiere.misura.oggi;
    for (const Registro *registro : {&iscritti(), &praticanti()}) {
        const auto il = [&](QDate giorno, void (*cosa)(Database &, const Registro &, QDate)) {
            // Register, day and function are captured by value because they end with the loop and
            // the call; cantiere is a reference and must outlive the agenda's work.
            cantiere.agenda.il(giorno, [=, &cantiere] { cosa(cantiere.db, *registro, giorno); });
        };
        il(oggi.addYears(-6), notifica);
        il(oggi.addYears(-6).addDays(40), ricevi);
        il(oggi.addYears(-2), notifica);
    }
}
