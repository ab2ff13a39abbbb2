/*
 * Runs the two exports as a dialogue with the user, in which a failed check or a refusal ends the
 * run. The yearly one checks the options, fills the work table, shows what the selection found,
 * asks for a file and writes it, with an optional spreadsheet from the same rows. The other
 * fetches its rows directly and hands them to an archive object.
 */
#include "national/tax_registry/export_runs.h"

#include "core/catalogue.h"
#include "national/tax_registry/communication_file.h"
#include "national/tax_registry/selection.h"
#include "national/tax_registry/variations.h"
#include "platform/values/files.h"
#include "ui/progress.h"

using namespace AnagrafeTributaria;

namespace {

Segnalazioni elabora(const Sessione &sessione, const Opzioni &opzioni, QWidget *padre)
{
    Avanzamento avanzamento(u"Esportazione Anagrafe Tributaria"_s, 100, padre);
    // The callback breaks off the selection midway as soon as vaiA() returns false. The progress
    // window is gone when this returns, before riferisci() opens its own.
    return seleziona(sessione, opzioni, [&](int percento) { proseguiSe(avanzamento.vaiA(percento)); });
}

void riferisci(const Sessione &sessione, const Segnalazioni &trovate, QWidget *padre)
{
    const auto mostra = [&](const QString &testo) {
        Catalogo::apri(sessione, u"frmParametri8"_s, {.testo = testo}, padre);
    };
    if (!trovate.errori.isEmpty()) {
        mostra(u"Errori riscontrati durante l'elaborazione:\r\n"_s + trovate.errori);
        // Errors need the user's consent before going on; anomalies are only shown, and not at all
        // after a refusal.
        proseguiSe(sessione.dialogo.conferma(u"Vuoi procedere ugualmente con l'esportazione?"_s));
    }
    if (!trovate.anomalie.isEmpty())
        mostra(u"Anomalie riscontrate durante l'elaborazione:\r\n"_s + trovate.anomalie);
}

QString scegliFile(Dialogo &dialogo, const Opzioni &opzioni)
{
    for (;;) {
        const QString percorso = dialogo.salvaFile(u"Esportazione Anagrafe Tributaria"_s,
                                                   nomeProposto(opzioni, dialogo.adesso()), u"File di Testo (*.txt)"_s);
        if (!percorso.isEmpty())
            return percorso;
        // A yes to stopping ends the run here; a no asks for the file again, with a name proposed
        // for the new time.
        proseguiSe(!dialogo.confermaConNo(u"Vuoi interrompere l'elaborazione?"_s, {}, Icona::Avviso));
    }
}

void genera(Dialogo &dialogo, const std::function<QString()> &scrivi)
{
    // The inner scope removes the hourglass before the message appears, and also when scrivi()
    // throws.
    const QString percorso = [&] {
        const Clessidra attesa;
        return scrivi();
    }();
    dialogo.mostra(u"Generato il file "_s + percorso);
}

} // namespace

void AnagrafeTributaria::EsportaAnagrafeTributaria(const Sessione &sessione, const Opzioni &opzioni, QWidget *padre)
{
    Dialogo &dialogo = sessione.dialogo;
    controlla(sessione, opzioni);
    proseguiSe(dialogo.conferma(u"Confermi l'esportazione del tracciato per l'Anagrafe Tributaria?"_s));
    if (sessione.utente.puo(Area::Libera, Modificare))
        ricorda(sessione, opzioni);
    riferisci(sessione, elabora(sessione, opzioni, padre), padre);
    const bool conNominativi = selezionati(sessione.db) > 0;
    // An annulment may go out without names, any other type may not.
    esigi(conNominativi || opzioni.tipo == Tipo::Annullamento,
          u"Attenzione, non sono stati trovati nominativi da inserire nell'elenco!"_s);

    const QString percorso = scegliFile(dialogo, opzioni);
    genera(dialogo, [&] {
        // The whole text is composed before scriviFile() is called, so a failure in composing
        // leaves the chosen path untouched.
        scriviFile(percorso, comunicazione(sessione, opzioni));
        return percorso;
    });
    if (conNominativi && dialogo.conferma(u"Vuoi esportare il contenuto della comunicazione in formato Excel?"_s))
        genera(dialogo, [&] { return scriviCopiaExcel(sessione.db, percorso); });
}

void AnagrafeTributaria::EsportaVariazioni(const Sessione &sessione, const Opzioni &opzioni)
{
    esigi(opzioni.dataInvio.isValid(), u"Data invio mancante o errata!"_s, u"mskDataInvio"_s);
    std::vector<Record> righe = variazioni(sessione, opzioni);
    esigi(!righe.empty(), u"Non ci sono variazioni per l'Anagrafe Tributaria."_s, {}, Icona::Informazione,
          sessione.edizione.titoloEnte);
    const clsVarFloppy archivio(sessione, opzioni, std::move(righe));
    const QString cartella =
        sessione.dialogo.scegliCartella(u"Selezionare la cartella dove salvare l'archivio CATORD"_s, {});
    esigi(!cartella.isEmpty(), u"Operazione annullata"_s, {}, Icona::Avviso);
    archivio.CreaFloppy(cartella);
}
