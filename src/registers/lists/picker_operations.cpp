/*
 * Tells by operation code which window the picker opens, whether it closes afterwards and which
 * status it is bound to. The table is built at the first call of trova and lives until the program
 * ends, so the references handed out stay valid.
 */
#include "registers/lists/picker_operations.h"

#include "core/catalogue.h"
#include "core/operations.h"

using namespace Operazioni;

const OperazioneScelta &OperazioneScelta::trova(const QString &codice)
{
    static const std::vector<OperazioneScelta> operazioni{
        {Scheda, u"frm01"_s, RestaAperta, {}},
        {SchedaInModifica, u"frm01"_s, RestaAperta, {}},
        {Certificato, u"frm04"_s, Chiudi, {}},
        {DomandaCancellazione, u"frm06"_s, Chiudi, u"IS*"_s},
        {DomandaPassaggio, u"frm06"_s, Chiudi, u"IS*"_s},
        {DomandaReiscrizione, u"frm06"_s, Chiudi, u"CA"_s},
        {SospensioneIscritto, u"frm09"_s, Chiudi, u"IS*"_s},
        {RevocaSospensione, u"frm09"_s, Chiudi, u"SO"_s},
        {Cariche, u"frmcaric"_s, Chiudi, {}},
        {CaricheConsiglio, u"frmcaric"_s, Chiudi, {}},
        {SceltaSupervisore, {}, Chiudi, {}},
        {SceltaComponente, {}, Chiudi, {}},
        {SceltaSocio, {}, Chiudi, {}},
        {EstrattoConto, {}, Chiudi, {}},
        {Scelta, {}, Chiudi, {}},
        {SceltaParte, {}, Chiudi, {}},
    };
    // Stands in for an unknown code, since a reference can't be null. Its finestra is empty, so
    // possibile() asks about frm00 alone, as it does for the choices that lead to no window.
    static const OperazioneScelta nessuna{{}, {}, RestaAperta, {}};
    const auto trovata = std::ranges::find(operazioni, codice, &OperazioneScelta::codice);
    return trovata == operazioni.end() ? nessuna : *trovata;
}

bool OperazioneScelta::possibile(const Sessione &sessione) const
{
    return Catalogo::apribile(sessione, u"frm00"_s) && (finestra.isEmpty() || Catalogo::apribile(sessione, finestra));
}
