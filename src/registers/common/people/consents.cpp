#include "registers/common/people/consents.h"
#include "core/setting_names.h"

const std::vector<VoceConsenso> &vociConsenso()
{
    static const std::vector<VoceConsenso> voci{
        {&Consensi::residenza, u"aut_res"_s, u"Residenza"_s, u"Indirizzo"_s},
        {&Consensi::TelRes1, u"aut_tel_res1"_s, u"Residenza"_s, u"Telefono 1"_s},
        {&Consensi::TelRes2, u"aut_tel_res2"_s, u"Residenza"_s, u"Telefono 2"_s},
        {&Consensi::FaxRes1, u"aut_fax_res1"_s, u"Residenza"_s, u"Fax 1"_s},
        {&Consensi::FaxRes2, u"aut_fax_res2"_s, u"Residenza"_s, u"Fax 2"_s},
        {&Consensi::studio, u"aut_studio"_s, u"Studio"_s, u"Indirizzo"_s},
        {&Consensi::TelStudio1, u"aut_tel_studio1"_s, u"Studio"_s, u"Telefono 1"_s},
        {&Consensi::TelStudio2, u"aut_tel_studio2"_s, u"Studio"_s, u"Telefono 2"_s},
        {&Consensi::TelStudio3, u"aut_tel_studio3"_s, u"Studio"_s, u"Telefono 3"_s},
        {&Consensi::FaxStudio1, u"aut_fax_studio1"_s, u"Studio"_s, u"Fax 1"_s},
        {&Consensi::FaxStudio2, u"aut_fax_studio2"_s, u"Studio"_s, u"Fax 2"_s},
        {&Consensi::FaxStudio3, u"aut_fax_studio3"_s, u"Studio"_s, u"Fax 3"_s},
        {&Consensi::email, u"aut_email"_s, u"Altro"_s, u"Email"_s},
        {&Consensi::pec, u"aut_legalmail"_s, u"Altro"_s, u"PEC"_s},
        {&Consensi::codiceFiscale, u"aut_cd_fiscale"_s, u"Altro"_s, u"Codice fiscale"_s},
        {&Consensi::foto, u"aut_foto"_s, u"Altro"_s, u"Foto"_s},
    };
    return voci;
}

namespace {

Consensi tutti(bool concessi)
{
    Consensi consensi;
    for (const VoceConsenso &voce : vociConsenso())
        consensi.*voce.consenso = concessi;
    return consensi;
}

// What every one of the rows grants.
std::optional<Consensi> comuni(const std::vector<Record> &righe)
{
    if (righe.empty())
        return std::nullopt;
    Consensi consensi = tutti(true);
    for (const Record &riga : righe) {
        for (const VoceConsenso &voce : vociConsenso())
            consensi.*voce.consenso &= riga.vero(QStringView(voce.colonna));
    }
    return consensi;
}

} // namespace

std::optional<Consensi> Consensi::leggi(const Sessione &sessione, int profilo, QStringView classe, int chiave)
{
    if (profilo == SoloObbligatori)
        return tutti(sessione.edizione.e({u"DORVALIS"}));
    if (profilo == TuttiIDati)
        return tutti(true);
    const QString sql = u"SELECT * FROM privacy WHERE classe = ? AND cd_matr = ?"_s;
    if (profilo == ConcessiOvunque)
        return comuni(sessione.db.tutte(sql, classe.toString(), chiave));

    const bool residenzaObbligatoria = profilo >= ResidenzaObbligatoria;
    Consensi consensi = comuni(sessione.db.tutte(sql + u" AND id = ?"_s, classe.toString(), chiave,
                                                 profilo - (residenzaObbligatoria ? ResidenzaObbligatoria : 0)))
                            .value_or(Consensi{});
    consensi.residenza |= residenzaObbligatoria;
    return consensi;
}

std::vector<VoceLista> Consensi::profili(const Sessione &sessione)
{
    std::vector<VoceLista> voci{{u"(solo dati obbligatori)"_s, SoloObbligatori},
                                {u"(stampa tutti i dati)"_s, TuttiIDati}};
    const bool ancheResidenza = sessione.impostazioni(Impostazioni::AggiungiProfiloPrivacyResidenza);
    for (const Riga &riga : sessione.db.righe(u"SELECT Profilo, ID FROM tb_privacy ORDER BY ID"_s)) {
        voci.push_back({riga.testo(0), riga.intero(1)});
        if (ancheResidenza)
            voci.push_back({riga.testo(0) + u" (Residenza obbligatoria)"_s, riga.intero(1) + ResidenzaObbligatoria});
    }
    return voci;
}
