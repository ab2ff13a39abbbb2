/*
 * Decides whether a register entry may be saved, refusing by exception or letting the user confirm
 * doubtful cases. ControllaVoce runs the full chain: ControllaDati sends internal entries to a
 * year check and the others through controllaDate to ControllaDataProtocollo, which compares the
 * date with the year, the neighbouring numbers, the day's rules and the units; controllaParte and
 * controllaUnita follow. ControllaVoceMultipla runs the same chain without the party. Only
 * seguiOrologio may alter the entry, moving its date and key, so a check made before it speaks of
 * the earlier date.
 */
#include "protocol/service/entry_checks.h"

#include "core/setting_names.h"
#include "platform/database/reading.h"
#include "protocol/service/numbering.h"
#include "protocol/service/rights.h"

namespace Protocollo {

namespace {

const QString dataProtocollo = u"dt_protocollo"_s;

void chiedi(const Sessione &sessione, const QString &domanda, const QString &campo)
{
    proseguiSe(sessione.dialogo.conferma(domanda, {}, Icona::Avviso), campo);
}

// The user is asked about a gap beside the number.
void controllaVicina(const Sessione &sessione, const Chiave &chiave, const Voce &voce, const Regime &regime, bool dopo)
{
    const auto vicina = voceVicina(sessione, chiave, dopo);
    // With no later entry this one is the last, which is normal. A missing earlier one goes on to
    // the question below, because controllaPrecedente calls only for numbers above 1.
    if (!vicina && dopo)
        return;
    // The distance is absolute, so one test serves both directions: for number 10, a neighbour 9
    // or 11 is in sequence, while 8 or 12 raises the question. Dates are compared only when the
    // numbers are adjacent.
    if (!vicina || std::abs(vicina->chiave.numero - chiave.numero) != 1)
        chiedi(sessione, u"Attenzione, protocollo non in sequenza. Confermi?"_s, dataProtocollo);
    else if (voce.nuova || chiave.interno() || !regime.informatico()) // else controllaVoceCambiata compares them
        controllaOrdine(voce.dt_protocollo, *vicina, dopo);
}

// Works on a copy of the key, so a number forecast here never reaches the entry. If no number is
// set and neither condition below asks for a forecast, it stays 0 and the check is skipped, as it
// is for number 1, which has no predecessor.
void controllaPrecedente(const Sessione &sessione, const Voce &voce, const Regime &regime)
{
    Chiave chiave = voce.chiave;
    if (chiave.numero == 0
        && (regime.informatico() || sessione.impostazioni(Impostazioni::ProtocolloNumeroSuccessivo) == 1))
        chiave.numero = NewIdProt(sessione, chiave.anno, chiave.mese, chiave.tipo);
    if (chiave.numero > 1)
        controllaVicina(sessione, chiave, voce, regime, false);
}

// Returns an invalid date when the entry has no row.
QDate dataSalvata(Database &db, const Chiave &chiave)
{
    const Condizione dove = chiave.dove();
    const auto riga =
        db.primaRiga(u"SELECT dt_protocollo FROM %1 WHERE %2"_s.arg(chiave.tabella(), dove.testo), dove.valori);
    return riga ? riga->data(0) : QDate();
}

void controllaGiorno(const Sessione &sessione, const Voce &voce, const Regime &regime)
{
    const QDate data = voce.dt_protocollo;
    // A saved entry is judged by how its date moves, from the stored day to the one now in the
    // form; the checks below concern new entries only.
    if (!voce.nuova)
        return controllaVoceCambiata(sessione, voce.chiave, dataSalvata(sessione.db, voce.chiave), data, regime);
    ControllaRegistroGiornaliero(sessione, data);
    esigi(data <= oggi(sessione), u"Attenzione, non è consentito inserire registrazioni nel futuro!"_s, dataProtocollo);
    controllaTermini(sessione, data, regime);
}

void controllaDate(const Sessione &sessione, const Voce &voce, const Regime &regime)
{
    esigi(voce.dt_protocollo.isValid(), u"Attenzione, data protocollo non inserita!"_s, dataProtocollo);
    ControllaDataProtocollo(sessione, voce, regime);
    // The refusal is caught only to name the field it concerns. It is caught by reference and
    // rethrown with a bare throw, so the same object goes on with its message intact.
    try {
        proseguiSe(!voce.dt_ricev_sped.isValid()
                   || CheckDtRicevSped(sessione.dialogo, voce.chiave.tipo, voce.dt_protocollo, voce.dt_ricev_sped));
    } catch (Rifiuto &rifiuto) {
        rifiuto.campo = u"dt_ricev_sped"_s;
        throw;
    }
    // An empty reference date also leaves here, since Qt orders an invalid QDate before every
    // valid one. With the entry dated 16 March, a reference date of 20 March goes on: it is
    // refused unless aggiornaEsame is set, and then needs a confirmation.
    if (voce.dt_riferimento <= voce.dt_protocollo)
        return;
    esigi(voce.aggiornaEsame,
          u"Attenzione, la data di riferimento non può essere successiva alla data del protocollo!"_s,
          u"dt_riferimento"_s);
    chiedi(sessione, u"Attenzione, la data di riferimento è successiva alla data del protocollo. Confermi?"_s,
           u"dt_riferimento"_s);
}

void ControllaDati(const Sessione &sessione, const Voce &voce, const Regime &regime)
{
    if (voce.chiave.interno())
        controllaAnno(voce.chiave, voce.dt_protocollo);
    else
        controllaDate(sessione, voce, regime);
    if (!regime.informatico())
        return;
    esigi(!voce.note.trimmed().isEmpty(), u"Inserire l'oggetto!"_s, u"note"_s);
    esigi(!voce.argomenti.isEmpty(), u"Inserire almeno un contenuto per la classificazione!"_s, u"cmdContenuti"_s);
}

void controllaParte(const Sessione &sessione, const Voce &voce)
{
    // A party typed as free text is enough only if the setting allows it and no kind of
    // correspondent was chosen. The same flag then picks the field to which the refusal points.
    const bool libera =
        sessione.impostazioni(Impostazioni::ProtocolloNoCorrispondenti) == 1 && voce.corrispondente.tipo.isEmpty();
    esigi(libera ? !voce.mittdest_ext.trimmed().isEmpty() : !voce.parti().isEmpty(),
          voce.chiave.tipo == u"OUT" ? u"Inserire il destinatario."_s : u"Inserire il mittente."_s,
          libera ? u"v_lblDenominazione"_s : u"cmdCorrispondente"_s, Icona::Nessuna, sessione.edizione.titoloEnte);
}

void controllaUnita(const Sessione &sessione, const Voce &voce)
{
    // Days without units need neither a unit nor a right on one.
    if (!conUnita(sessione, voce.dt_protocollo))
        return;
    esigi(!voce.id_uo.isNull(), u"Inserire l'unità organizzativa!"_s, u"id_uo"_s);
    esigi(DirittiUnita(sessione).ControllaTipoIdUO(voce.chiave.tipo, voce.id_uo.toInt()),
          u"L'operatore non ha i diritti di scrittura sul registro e unità organizzativa selezionata!"_s, u"id_uo"_s);
}

} // namespace

void seguiOrologio(const Sessione &sessione, Voce &voce, const Regime &regime)
{
    // The qualified name is needed: the local variable hides the function of the same name from
    // its own initialiser onwards.
    const QDate oggi = Protocollo::oggi(sessione);
    if (const QDate qui = sessione.dialogo.oggi(); qui != oggi) {
        const QString avviso =
            u"Questa postazione crede che oggi sia il %1. Il protocollo segue l'orologio della cartella "
            "condivisa, dove è il %2."_s.arg(testoData(qui), testoData(oggi));
        // The text contains both dates, so the same mismatch is reported once, but a new one after
        // midnight is reported again.
        if (!sessione.dialogo.avvisi().contains(avviso))
            sessione.dialogo.avvisa(avviso);
    }
    // From here on only a new entry whose date nobody may type is touched, and only if its day has
    // passed.
    if (!voce.nuova || !regime.informatico() || regime.ProtocolloInformatico != 2 || voce.dt_protocollo == oggi)
        return;
    voce.dt_protocollo = oggi;
    // Replaces the whole key and keeps only the kind. An entry begun on 31 December 2025 and saved
    // after midnight must be numbered in 2026.
    voce.chiave = Voce::diOggi(sessione, voce.chiave.tipo).chiave; // the year may be a new one too
}

bool conUnita(const Sessione &sessione, QDate data)
{
    // An invalid start date means that units are not in use, so the answer is false for any day.
    const QDate dal = DataUnitaOrganizzative(sessione);
    return dal.isValid() && data >= dal;
}

Condizione sqlUnitaOperatore(const Sessione &sessione)
{
    // WHERE TRUE gives the rights condition something to be joined to. Text and values travel
    // together in the Condizione, so both must be handed to the query.
    return Condizione{u"SELECT descrizione, id_uo FROM prot_uo WHERE TRUE"_s}
           + eAnche(DirittiUnita(sessione).WhereIdUO()) + Condizione{u" ORDER BY descrizione"_s};
}

// The order matters: the date must be valid before its year is compared with the key, and the
// later steps rely on both. A caller may come here directly, so validity is tested again although
// controllaDate has done it.
void ControllaDataProtocollo(const Sessione &sessione, const Voce &voce, const Regime &regime)
{
    const QDate data = voce.dt_protocollo;
    esigi(data.isValid(), u"Data di protocollo non valida!"_s, dataProtocollo, Icona::Nessuna);
    controllaAnno(voce.chiave, data);
    const QDate informatico = sessione.impostazioni(Impostazioni::DataProtocolloInformatico);
    if (regime.ModoRecupero && informatico.isValid() && data >= informatico)
        chiedi(sessione,
               u"Attenzione, il registro giornaliero di quella data può essere già in conservazione.\n"
               "Confermi il recupero?"_s,
               dataProtocollo);
    controllaPrecedente(sessione, voce, regime);
    if (regime.informatico())
        controllaGiorno(sessione, voce, regime);
    // This asks whether the user has any usable unit at all; whether the chosen one is allowed is
    // left to controllaUnita.
    if (conUnita(sessione, data)) {
        const Condizione unita = sqlUnitaOperatore(sessione);
        esigi(sessione.db.esiste(unita.testo, unita.valori), u"Impossibile determinare le unità organizzative!"_s);
    }
    // Number 0 has not been assigned yet, so nothing can follow it.
    if (voce.chiave.numero > 0)
        controllaVicina(sessione, voce.chiave, voce, regime, true);
}

void ControllaVoce(const Sessione &sessione, const Voce &voce, const Regime &regime)
{
    // Held until the function ends, so the three checks and their questions all run while it
    // lives.
    const Lettura insieme(sessione.db);
    ControllaDati(sessione, voce, regime);
    controllaParte(sessione, voce);
    controllaUnita(sessione, voce);
}

// The party is not checked because salvaVoceMultipla puts in a different one for each entry.
void ControllaVoceMultipla(const Sessione &sessione, const Voce &voce, const Regime &regime)
{
    ControllaDati(sessione, voce, regime);
    controllaUnita(sessione, voce);
}

} // namespace Protocollo
