#include "registers/procedures/status_upkeep.h"

#include "core/setting_names.h"
#include "core/unattended.h"
#include "national/link/notices.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/status/status_conditions.h"
#include "registers/common/status/status_engine.h"
#include "registers/common/status/status_seniority.h"
#include "registers/procedures/offices.h"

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

// Whose status has changed although nobody saved an event.
QStringList coerenza(const Sessione &sessione, QDate ultimoGiorno)
{
    Database &db = sessione.db;
    const QDate oggi = sessione.dialogo.oggi();
    clsStatus status(db, sessione.edizione, oggi);
    status.ricostruisci();
    for (const int cdMatr : status.cambiati()) {
        const Storia storia = Storia::di(db, sessione.edizione, cdMatr);
        Anzianita::aggiorna(db, storia, oggi, Anzianita::data(storia.ultimoRegistro(ultimoGiorno)));
        AlboUnico::SegnaModificaIscritto(sessione, cdMatr);
    }
    return status.Warnings().split(u'\n', Qt::SkipEmptyParts);
}

QStringList sospensioni(const Sessione &sessione, QDate dal, QDate al)
{
    return pubblica(sessione, u"Inizio sospensione: "_s,
                    {u"cd_mot_evento = 'SO' AND "_s + Stato::decorrenza() + u" BETWEEN ? AND ?"_s, {dal, al}})
           + pubblica(sessione, u"Fine sospensione: "_s,
                      {u"((cd_mot_evento = 'SO' AND dt_fine_sosp BETWEEN ? AND ?) OR "
                       "(cd_mot_evento = 'RS' AND dt_evento BETWEEN ? AND ?))"_s,
                       {dal.addDays(-1), al.addDays(-1), dal, al}});
}

QStringList cancellazioni(const Sessione &sessione, QDate dal, QDate al)
{
    return pubblica(
        sessione, u"Cancellazione: "_s,
        {u"status_ragioniere.cd_tip_evento = 'CA' AND "_s + Stato::decorrenza() + u" BETWEEN ? AND ?"_s, {dal, al}});
}

const CompitoAutomatico compito(Turno::NuovoGiorno, [](const Sessione &sessione) {
    for (const QString &riga : Scadenze::nuovoGiorno(sessione)) {
        if (sessione.automatico)
            sessione.dialogo.mostra(riga);
    }
});

} // namespace

QStringList Scadenze::nuovoGiorno(const Sessione &sessione)
{
    const QDate oggi = sessione.dialogo.oggi();
    const auto giaFatto = [&] { return sessione.impostazioni(Impostazioni::UltimoGiorno); };
    if (giaFatto() == oggi)
        return {};
    Transazione transazione(sessione.db); // another workstation waits here, and then finds it done
    const QDate ultimo = giaFatto();
    if (ultimo == oggi)
        return {};
    // What was late before there was this date stays as the office has left it.
    const QDate prima = ultimo.isValid() ? ultimo : oggi.addDays(-1);
    const QDate dal = std::min(prima.addDays(1), oggi);
    const QStringList righe =
        coerenza(sessione, prima) + sospensioni(sessione, dal, oggi) + cancellazioni(sessione, dal, oggi);
    Cariche::aggiorna(sessione, prima);
    sessione.impostazioni.imposta(Impostazioni::UltimoGiorno, oggi);
    transazione.conferma();
    return righe;
}
