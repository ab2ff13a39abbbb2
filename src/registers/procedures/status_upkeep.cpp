#include "registers/procedures/status_upkeep.h"

#include "core/unattended.h"
#include "national/link/notices.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/status/status_conditions.h"
#include "registers/common/status/status_engine.h"

namespace {

QStringList pubblica(const Sessione &sessione, const QString &cosa, const Condizione &quali)
{
    QStringList righe;
    const auto membri =
        sessione.db.tutte(u"SELECT DISTINCT cd_matr, RTRIM(ds_cognome) || ' ' || RTRIM(ds_nome) FROM status_ragioniere "
                          "JOIN ragioniere USING (cd_matr) WHERE cd_evento IN ('AL', 'EL') AND "_s
                              + quali.testo + u" ORDER BY ds_cognome, ds_nome"_s,
                          quali.valori);
    for (const Record &membro : membri) {
        AlboUnico::SegnaModificaIscritto(sessione, membro.intero(0));
        righe << cosa + membro.testo(1) + u" ("_s + NumeroIscrizione::testo(sessione, u"C", membro.intero(0)) + u')';
    }
    return righe;
}

void riferisci(const Sessione &sessione, const QStringList &righe)
{
    for (const QString &riga : righe)
        sessione.dialogo.mostra(riga);
}

const CompitoAutomatico coerenza(Turno::Coerenza,
                                 [](const Sessione &sessione) { riferisci(sessione, Scadenze::coerenza(sessione)); });
const CompitoAutomatico sospensioni(Turno::Sospensioni, [](const Sessione &sessione) {
    riferisci(sessione, Scadenze::sospensioni(sessione));
});
const CompitoAutomatico cancellazioni(Turno::Cancellazioni, [](const Sessione &sessione) {
    riferisci(sessione, Scadenze::cancellazioni(sessione));
});

} // namespace

QStringList Scadenze::coerenza(const Sessione &sessione)
{
    clsStatus status(sessione.db, sessione.edizione, sessione.dialogo.oggi());
    status.ricostruisci();
    for (const clsStatus::Cambio &cambio : status.cambi())
        AlboUnico::SegnaModificaIscritto(sessione, cambio.cdMatr);
    return status.Warnings().split(u'\n', Qt::SkipEmptyParts);
}

QStringList Scadenze::sospensioni(const Sessione &sessione)
{
    const QDate oggi = sessione.dialogo.oggi();
    return pubblica(sessione, u"Inizio sospensione: "_s,
                    {u"cd_mot_evento = 'SO' AND "_s + Stato::decorrenza() + u" = ?"_s, {oggi}})
           + pubblica(sessione, u"Fine sospensione: "_s,
                      {u"((cd_mot_evento = 'SO' AND dt_fine_sosp = ?) OR (cd_mot_evento = 'RS' AND dt_evento = ?))"_s,
                       {oggi.addDays(-1), oggi}});
}

QStringList Scadenze::cancellazioni(const Sessione &sessione)
{
    return pubblica(sessione, u"Cancellazione: "_s,
                    {u"status_ragioniere.cd_tip_evento = 'CA' AND "_s + Stato::decorrenza() + u" = ?"_s,
                     {sessione.dialogo.oggi()}});
}
