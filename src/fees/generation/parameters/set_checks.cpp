/*
 * Checks a set before it is stored, with the rules of its model only, so values that belong to
 * another model go unnoticed. Each check names the control to go back to, and the checks run in
 * the order of the form, so the first fault found is the one reported. The control names are plain
 * strings that must match those given to the fields in the editor.
 */
#include "fees/generation/parameters/set_checks.h"

namespace Quote {

namespace {

bool annoPossibile(int anno)
{
    return anno >= 1900 && anno <= 2100;
}

void verificaPrincipale(Euro importo, const QString &controllo)
{
    esigi(importo > Euro(), u"Occorre inserire l'importo della quota principale!"_s, controllo, Icona::Avviso);
}

// A year of 0 stands for an empty field and passes, so a caller that needs both years must ask for
// them itself. From 2015 to 2010 is refused at the first year; 2015 with no last year passes here.
void verificaAnni(const Agevolazione &anni, const QString &dal, const QString &al, const QString &titolo)
{
    const QString errati = u"Gli anni specificati non sono corretti!"_s;
    esigi(anni.dal == 0 || annoPossibile(anni.dal), errati, dal, Icona::Avviso, titolo);
    esigi(anni.al == 0 || annoPossibile(anni.al), errati, al, Icona::Avviso, titolo);
    esigi(anni.al == 0 || anni.al >= anni.dal, u"L'intervallo degli anni di iscrizione\nnon è corretto!"_s, dal,
          Icona::Avviso, titolo);
}

void verificaNuoviIscritti(const ParametriQuota &parametri)
{
    const Agevolazione &nuovi = parametri.nuovi;
    const Agevolazione &senior = parametri.senior;
    verificaPrincipale(parametri.importo, u"txtTuttiQuota"_s);
    verificaAnni(nuovi, u"mskPrimaIscrDal"_s, u"mskPrimaIscrAl"_s, {});
    // New members need both years. The message leads to the missing one: the last year if the
    // first is filled, otherwise the first.
    esigi(nuovi.dal != 0 && nuovi.al != 0, u"Occorre inserire l'intervallo degli\nanni di prima iscrizione!"_s,
          nuovi.dal != 0 ? u"mskPrimaIscrAl"_s : u"mskPrimaIscrDal"_s, Icona::Avviso);
    esigi(nuovi.nascita.isValid(), u"Occorre inserire la data di riferimento di nascita!"_s, u"mskDataRifNascita"_s,
          Icona::Avviso);
    // The senior group is optional. Left empty, its years are 0 and its birth date is invalid, and
    // it passes the checks from here on.
    verificaAnni(senior, u"mskSeniorPrimaIscrDal"_s, u"mskSeniorPrimaIscrAl"_s, u"Quota Senior"_s);
    esigi(!senior.nascita.isValid() || senior.nascita <= nuovi.nascita,
          u"La data di riferimento nascita Senior non è valida in quanto è successiva alla data di riferimento nascita "
          "Nuovi Iscritti!"_s,
          u"mskSeniorDataRifNascita"_s);
    esigi(nuovi.dal >= senior.al,
          u"Gli intervalli degli anni di iscrizione dei Nuovi Iscritti e dei Senior\n"
          "non sono validi in quanto si sovvrappongono!"_s,
          u"mskSeniorPrimaIscrAl"_s);
}

void verificaAbilitazione(const ParametriQuota &parametri)
{
    const int anno = parametri.abilitazione.iscrittiDal;
    verificaPrincipale(parametri.importo, u"txtTuttiQuota1"_s);
    // An empty year is caught first, so that the range check below only judges a year that was
    // typed.
    esigi(anno != 0, u"Inserire l'anno di iscrizione di confronto!"_s, u"mskPrimaIscr"_s, Icona::Avviso,
          u"Quota Senior"_s);
    esigi(annoPossibile(anno), u"Inserire l'anno di iscrizione di confronto"_s, u"mskPrimaIscr"_s, Icona::Avviso,
          u"Parametri nuovi iscritti"_s);
}

} // namespace

void verificaParametri(const ParametriQuota &parametri)
{
    switch (parametri.criteri.modello()) {
    case Modello::QuotaUnica:
        return esigi(parametri.importo > Euro(), u"Occorre inserire l'importo della quota!"_s, u"txtQuotaUnica"_s,
                     Icona::Avviso);
    case Modello::NuoviIscritti: return verificaNuoviIscritti(parametri);
    case Modello::Abilitazione: return verificaAbilitazione(parametri);
    // Nothing to check: the amounts of a split set are entered later as detail rows.
    case Modello::Suddivisa: return;
    }
}

} // namespace Quote
