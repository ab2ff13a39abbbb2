#include "registers/lists/picker_operations.h"

#include "core/catalogue.h"

const OperazioneScelta &OperazioneScelta::trova(const QString &codice)
{
    static const std::vector<OperazioneScelta> operazioni{
        {u"I"_s, u"frm01"_s, RestaAperta, {}}, // member record
        {u"M"_s, u"frm01"_s, RestaAperta, {}},
        {u"C"_s, u"frm04"_s, Chiudi, {}}, // certificate
        {u"CA"_s, u"frm06"_s, Chiudi, u"IS*"_s}, // applications: cancellation, passage, re-registration
        {u"PS"_s, u"frm06"_s, Chiudi, u"IS*"_s},
        {u"RE"_s, u"frm06"_s, Chiudi, u"CA"_s},
        {u"SO"_s, u"frm09"_s, Chiudi, u"IS*"_s}, // suspension and its end
        {u"RS"_s, u"frm09"_s, Chiudi, u"SO"_s},
        {u"EL"_s, u"frmcaric"_s, Chiudi, {}}, // council offices
        {u"MC"_s, u"frmcaric"_s, Chiudi, {}},
        {u"RC"_s, {}, Chiudi, {}}, // a trainee's supervisor
        {u"CG"_s, {}, Chiudi, {}}, // member of a work group, of a practice
        {u"CS"_s, {}, Chiudi, {}},
        {u"GQ"_s, {}, Chiudi, {}}, // account statement
        {u"GP"_s, {}, Chiudi, {}},
        {u"PD"_s, {}, Chiudi, {}},
    };
    static const OperazioneScelta nessuna{{}, {}, RestaAperta, {}};
    const auto trovata = std::ranges::find(operazioni, codice, &OperazioneScelta::codice);
    return trovata == operazioni.end() ? nessuna : *trovata;
}

bool OperazioneScelta::possibile(const Sessione &sessione) const
{
    return Catalogo::apribile(sessione, u"frm00"_s) && (finestra.isEmpty() || Catalogo::apribile(sessione, finestra));
}
