/*
 * Opens the protocol's print window once for each task from 0 to 6, and its parameters window
 * once. The tasks share one preparation, which switches on the electronic register and adds a
 * register print and a notification for the window to find.
 */
#include "core/setting_names.h"
#include "openings/openings.h"

namespace {

// The electronic register began yesterday, and somebody has a notification.
Apertura::Prepara compito(int numero)
{
    // The task number travels as text in the operation: compito(3) gives "3".
    return [numero](Campione &prova) {
        prova.impostazioni.imposta(Impostazioni::ProtocolloInformatico, 1);
        // Counted from the sample's own today, not the computer's clock, so the start stays one
        // day behind it.
        prova.impostazioni.imposta(Impostazioni::DataProtocolloInformatico, prova.dialogo.oggi().addDays(-1));
        prova.db.eseguiTutti(
            u"INSERT INTO prot_rgp (dt_protocollo, dataora, Username, cd_utente, NomeFile, prot_ini, prot_fin, nr_var, "
            "fl_pdf) VALUES ('2026-03-02', '2026-03-03 09:00:00', 'SEGRETERIA1', 'SEGRETERIA', 'RGP_20260302.pdf', 1, "
            "2, 0, 1);"
            "INSERT INTO prot_reg_att (anno, mese, id_prot, tipo, dataora, cd_utente, attivita, cd_notifica) "
            "VALUES (2026, 0, 1, 'IN', '2026-03-02 09:00:00', 'SEGRETERIA', 'Notifica automatica', 'S')"_s);
        return Passaggio{.operazione = QString::number(numero)};
    };
}

// The report printer would wait for its preview to be closed; every print is logged.
const Eccezioni delleStampe{.daNonPremere = {u"cmdStampaRGP"_s}, .scritteDaTutti = {u"prot_reg_att"_s}};

// Tasks 0 to 3 carry the exceptions for printing and logging; 4 to 6 are held to the ordinary
// rules.
const Aperture aperture{
    {u"frmProtStampa", compito(0), delleStampe},
    {u"frmProtStampa", compito(1), delleStampe},
    {u"frmProtStampa", compito(2), delleStampe},
    {u"frmProtStampa", compito(3), delleStampe},
    {u"frmProtStampa", compito(4)},
    {u"frmProtStampa", compito(5)},
    {u"frmProtStampa", compito(6)},
    {u"frmProtParametri", Passaggio{}},
};

} // namespace
