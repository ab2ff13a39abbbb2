#include "protocol/service/entry_checks.h"

#include "core/setting_names.h"
#include "protocol/service/numbering.h"
#include "protocol/service/rights.h"

namespace Protocollo {

namespace {

const QString dataProtocollo = u"dt_protocollo"_s;

void chiedi(const Sessione &sessione, const QString &domanda, const QString &campo)
{
    proseguiSe(sessione.dialogo.conferma(domanda, {}, Icona::Avviso), campo);
}

// The nearest entry of its sequence, after or before that number; the user is asked about a gap.
QDate dataVicina(const Sessione &sessione, const Chiave &chiave, bool dopo)
{
    Condizione dove{u"anno = ? AND mese = ? AND id_prot %1 ?"_s.arg(dopo ? u">" : u"<"),
                    {chiave.anno, chiave.mese, chiave.numero}};
    if (!chiave.interno() && !numerazioneUnica(sessione, chiave.anno))
        dove += {u" AND tipo = ?"_s, {chiave.tipo}};
    const auto vicina =
        sessione.db.primaRiga(u"SELECT id_prot, dt_protocollo FROM %1 WHERE %2 ORDER BY id_prot %3 LIMIT 1"_s.arg(
                                  chiave.tabella(), dove.testo, dopo ? u"ASC" : u"DESC"),
                              dove.valori);
    if (vicina && std::abs(vicina->intero(0) - chiave.numero) == 1)
        return vicina->data(1);
    if (vicina || !dopo)
        chiedi(sessione, u"Attenzione, protocollo non in sequenza. Confermi?"_s, dataProtocollo);
    return {};
}

void controllaPrecedente(const Sessione &sessione, const Voce &voce)
{
    Chiave chiave = voce.chiave;
    if (chiave.numero == 0 && sessione.impostazioni(Impostazioni::ProtocolloNumeroSuccessivo) == 1)
        chiave.numero = NewIdProt(sessione, chiave.anno, chiave.mese, chiave.tipo);
    esigi(chiave.numero <= 1 || dataVicina(sessione, chiave, false) <= voce.dt_protocollo,
          u"Attenzione, la data del protocollo non può essere inferiore a quella del protocollo precedente!"_s,
          dataProtocollo);
}

void controllaSuccessivo(const Sessione &sessione, const Voce &voce)
{
    const QDate successivo = voce.chiave.numero > 0 ? dataVicina(sessione, voce.chiave, true) : QDate();
    esigi(!successivo.isValid() || successivo >= voce.dt_protocollo,
          u"Attenzione, la data del protocollo non può essere superiore a quella del protocollo successivo!"_s,
          dataProtocollo);
}

void controllaGiornoInserimento(const Sessione &sessione, QDate data, const Regime &regime)
{
    const QDate oggi = sessione.dialogo.oggi();
    ControllaRegistroGiornaliero(sessione, data);
    esigi(data <= oggi, u"Attenzione, non è consentito inserire registrazioni nel futuro!"_s, dataProtocollo);
    if (regime.ProtocolloInformatico == 1)
        esigi(data.daysTo(oggi) <= MaxGiorniDataProtocollo(oggi),
              u"Attenzione, non è consentito inserire registrazioni oltre due giorni lavorativi!"_s, dataProtocollo);
    else
        esigi(data == oggi, u"Attenzione, non è consentito inserire registrazioni in date precedenti!"_s,
              dataProtocollo);
}

void controllaDate(const Sessione &sessione, const Voce &voce, const Regime &regime)
{
    esigi(voce.dt_protocollo.isValid(), u"Attenzione, data protocollo non inserita!"_s, dataProtocollo);
    ControllaDataProtocollo(sessione, voce, regime);
    try {
        proseguiSe(!voce.dt_ricev_sped.isValid()
                   || CheckDtRicevSped(sessione.dialogo, voce.chiave.tipo, voce.dt_protocollo, voce.dt_ricev_sped));
    } catch (Rifiuto &rifiuto) {
        rifiuto.campo = u"dt_ricev_sped"_s;
        throw;
    }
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
    if (!voce.chiave.interno())
        controllaDate(sessione, voce, regime);
    if (!regime.informatico())
        return;
    esigi(!voce.note.trimmed().isEmpty(), u"Inserire l'oggetto!"_s, u"note"_s);
    esigi(!voce.argomenti.isEmpty(), u"Inserire almeno un contenuto per la classificazione!"_s, u"cmdContenuti"_s);
}

void controllaParte(const Sessione &sessione, const Voce &voce)
{
    const bool libera =
        sessione.impostazioni(Impostazioni::ProtocolloNoCorrispondenti) == 1 && voce.corrispondente.tipo.isEmpty();
    esigi(libera ? !voce.mittdest_ext.trimmed().isEmpty() : !voce.parti().isEmpty(),
          voce.chiave.tipo == u"OUT" ? u"Inserire il destinatario."_s : u"Inserire il mittente."_s,
          libera ? u"v_lblDenominazione"_s : u"cmdCorrispondente"_s, Icona::Nessuna, sessione.edizione.titoloEnte);
}

void controllaUnita(const Sessione &sessione, const Voce &voce)
{
    if (!conUnita(sessione, voce.dt_protocollo))
        return;
    esigi(!voce.id_uo.isNull(), u"Inserire l'unità organizzativa!"_s, u"id_uo"_s);
    esigi(DirittiUnita(sessione).ControllaTipoIdUO(voce.chiave.tipo, voce.id_uo.toInt()),
          u"L'operatore non ha i diritti di scrittura sul registro e unità organizzativa selezionata!"_s, u"id_uo"_s);
}

} // namespace

Regime Regime::leggi(const Sessione &sessione)
{
    const bool numerazione = sessione.impostazioni(Impostazioni::AnnoProtocolloNumerazioneUnica) != 0;
    return {numerazione ? sessione.impostazioni(Impostazioni::ProtocolloInformatico) : 0};
}

void ControllaRegistroGiornaliero(const Sessione &sessione, QDate data)
{
    const QDate ultimo = DataUltimoRegistroGiornaliero(sessione);
    if (!ultimo.isValid())
        return;
    esigi(data > ultimo, u"Attenzione, registro giornaliero già elaborato per il %1!"_s.arg(testoData(ultimo)),
          dataProtocollo);
    const Record aperti = *sessione.db.primaRiga(
        u"SELECT (SELECT MIN(dt_protocollo) FROM prot_registrazione WHERE dt_protocollo >= ?1), "
        "(SELECT MIN(dataora) FROM prot_reg_mod WHERE dataora >= ?1 AND tipo IN ('IN', 'OUT'))"_s,
        ultimo.addDays(1));
    for (const QDate aperto : {aperti.data(0), aperti.data(1)})
        esigi(!aperto.isValid() || data <= aperto,
              u"Attenzione, prima di procedere con le registrazioni del %1 occorre inviare il registro giornaliero "
              "del %2!"_s.arg(testoData(data), testoData(aperto)),
              dataProtocollo);
}

void controllaGiornoModifica(const Sessione &sessione)
{
    esigi(sessione.dialogo.oggi() > DataUltimoRegistroGiornaliero(sessione),
          u"Non è consentita la modifica dei protocolli con data incongruente con l'invio del registro giornaliero!"_s,
          {}, Icona::Nessuna);
}

bool conUnita(const Sessione &sessione, QDate data)
{
    const QDate dal = DataUnitaOrganizzative(sessione);
    return dal.isValid() && data >= dal;
}

Condizione sqlUnitaOperatore(const Sessione &sessione)
{
    return Condizione{u"SELECT descrizione, id_uo FROM prot_uo WHERE TRUE"_s}
           + eAnche(DirittiUnita(sessione).WhereIdUO()) + Condizione{u" ORDER BY descrizione"_s};
}

void ControllaDataProtocollo(const Sessione &sessione, const Voce &voce, const Regime &regime)
{
    const QDate data = voce.dt_protocollo;
    esigi(data.isValid(), u"Data di protocollo non valida!"_s, dataProtocollo, Icona::Nessuna);
    esigi(data.year() == voce.chiave.anno, u"L'anno non corrisponde alla data di protocollo!"_s, dataProtocollo,
          Icona::Nessuna);
    if (regime.ModoRecupero && data >= sessione.impostazioni(Impostazioni::DataProtocolloInformatico))
        chiedi(sessione,
               u"Attenzione, la data ricade in un registro già inviato in conservazione.\nConfermi il recupero?"_s,
               dataProtocollo);
    controllaPrecedente(sessione, voce);
    if (regime.informatico())
        voce.nuova ? controllaGiornoInserimento(sessione, data, regime) : controllaGiornoModifica(sessione);
    if (conUnita(sessione, data)) {
        const Condizione unita = sqlUnitaOperatore(sessione);
        esigi(sessione.db.esiste(unita.testo, unita.valori), u"Impossibile determinare le unità organizzative!"_s);
    }
    controllaSuccessivo(sessione, voce);
}

void ControllaVoce(const Sessione &sessione, const Voce &voce, const Regime &regime)
{
    ControllaDati(sessione, voce, regime);
    controllaParte(sessione, voce);
    controllaUnita(sessione, voce);
}

void ControllaVoceMultipla(const Sessione &sessione, const Voce &voce, const Regime &regime)
{
    ControllaDati(sessione, voce, regime);
    controllaUnita(sessione, voce);
}

} // namespace Protocollo
