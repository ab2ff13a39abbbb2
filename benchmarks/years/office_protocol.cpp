#include "office.h"

#include "protocol/entries/entry_actions.h"
#include "protocol/prints/daily/daily_register.h"
#include "protocol/service/entry_checks.h"
#include "protocol/service/entry_save.h"
#include "protocol/service/numbering.h"

namespace Anni {

void Ufficio::protocolla(const Fatto &fatto)
{
    using namespace Protocollo;
    const QString tipo = fatto.testo(u"kind"_s, u"IN"_s);
    Voce voce = Voce::diOggi(sessione, tipo);
    voce.note = u"Lettera "_s + fatto.testo(u"id"_s);
    voce.argomenti = {1};
    if (Persona *persona = taccuino.trova(fatto.chi))
        voce.corrispondente = {persona->iscritto() ? u"A"_s : u"P"_s, persona->chiave};
    else
        throw Saltato();
    const Regime regime = Regime::leggi(sessione);
    ControllaVoce(sessione, voce, regime);
    cDocumento documento(sessione, voce.chiave, voce.dt_protocollo, true);
    const Chiave chiave = salvaVoce(sessione, voce, documento, {.regime = regime});
    taccuino.scritti.push_back(
        {fatto.testo(u"id"_s), chiave.anno, chiave.numero, tipo, fatto.giorno, false, fatto.chi});
}

void Ufficio::correggiScritto(const Fatto &fatto)
{
    using namespace Protocollo;
    const auto scritto = std::ranges::find(taccuino.scritti, fatto.testo(u"id"_s), &Scritto::sigla);
    if (scritto == taccuino.scritti.end())
        throw Saltato();
    const Chiave chiave{scritto->anno, 0, scritto->numero, scritto->tipo};
    Voce voce = Voce::leggi(sessione, chiave);
    const Regime regime = Regime::leggi(sessione);
    controllaModificabile(sessione, voce, regime);
    voce.note += u" corretta"_s;
    ControllaVoce(sessione, voce, regime);
    cDocumento documento(sessione, chiave);
    salvaVoce(sessione, voce, documento, {.regime = regime});
}

void Ufficio::annullaScritto(const Fatto &fatto)
{
    using namespace Protocollo;
    const auto scritto = std::ranges::find(taccuino.scritti, fatto.testo(u"id"_s), &Scritto::sigla);
    if (scritto == taccuino.scritti.end())
        throw Saltato();
    const Voce voce = Voce::leggi(sessione, {scritto->anno, 0, scritto->numero, scritto->tipo});
    controllaAnnullabile(sessione, voce, Regime::leggi(sessione));
    annullaVoce(sessione, voce, u"Errore"_s);
    scritto->annullato = !scritto->annullato;
}

void Ufficio::registriGiornalieri(const Fatto &)
{
    for (int giorni = 0; giorni < 40; ++giorni) {
        const QDate ultimo = Protocollo::DataUltimoRegistroGiornaliero(sessione);
        const QDate aperto =
            db.primaRiga(u"SELECT MIN(dt_protocollo) FROM prot_registrazione WHERE dt_protocollo > ?"_s, ultimo)
                ->data(0);
        const QDate cambiati =
            db.primaRiga(u"SELECT MIN(dataora) FROM prot_reg_mod WHERE dataora >= ? AND tipo <> 'INT'"_s,
                         ultimo.addDays(1))
                ->data(0);
        const bool more = (aperto.isValid() && aperto < oggi) || (cambiati.isValid() && cambiati < oggi);
        if (!more && giorni == 0)
            throw Saltato();
        if (!more)
            return;
        Protocollo::ElaboraRGP(sessione, {}, false);
        poi();
    }
}

} // namespace Anni
