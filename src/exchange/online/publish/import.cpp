#include "core/setting_names.h"
#include "exchange/online/link/row_owner.h"
#include "exchange/online/publish/staged_change.h"

// What members have sent waits in the staging tables; nothing of it reaches their records here. The register commits
// first: should the link fail then, the service offers the same again, and nothing is lost.
namespace Sorvane {

namespace {

// What he has sent; an error leaves him alone under the name that his publication gives him.
bool scarica(Giro &giro, const Record &remota, const std::function<void()> &lavoro)
{
    const auto iscritto = giro.db.primaRiga(
        u"SELECT ds_cognome, ds_nome, cd_fiscale FROM ragioniere WHERE cd_matr = ?"_s, remota.intero(u"CdMatr"));
    return giro.tenta(iscritto ? conCodiceFiscale(*iscritto) : comeInLinea(remota), [&] {
        esigi(iscritto.has_value(), u"Attenzione, anagrafica non trovata su Ravi (%1-%2)"_s.arg(
                                        remota.testo(u"CdMatr"), remota.testo(u"CodiceFiscale")));
        controllaCodiceFiscale(giro.db, remota);
        lavoro();
    });
}

void accoda(Database &db, const Variazione &variazione, const AutocertificazioniLette &autocertificazioni)
{
    Transazione transazione(db);
    const int id = variazione.accoda();
    if (autocertificazioni.scrivi) {
        db.esegui(u"UPDATE SorvaneAnagrafica SET Differenze = ? WHERE IdAggiornamento = ?"_s,
                  testoONull(autocertificazioni.scrivi(id)), id);
    }
    if (!ripetuta(db, id))
        transazione.conferma();
}

// Returns how many self-certifications came with it.
int importa(Giro &giro, int IDAnagrafica, int cdMatr)
{
    const auto &ImportaAutocertificazioni = giro.richiesta.estensioni.ImportaAutocertificazioni;
    const AutocertificazioniLette autocertificazioni =
        giro.opzioni.FlAutocertificazione && ImportaAutocertificazioni
            ? ImportaAutocertificazioni(giro.servizio, IDAnagrafica, cdMatr)
            : AutocertificazioniLette{};
    Transazione transazione(giro.cnn);
    // Before reading: it locks his row, so what he saves from now on marks it anew.
    giro.cnn.esegui(u"UPDATE Anagrafica SET flgModificato = 0, flgModifichePendenti = 1 WHERE IDAnagrafica = ?"_s,
                    IDAnagrafica);
    const Variazione variazione(giro, IDAnagrafica);
    if (autocertificazioni.segna)
        autocertificazioni.segna();
    giro.cnn.esegui(u"UPDATE Anagrafica SET NotePerSegreteria = NULL WHERE IDAnagrafica = ?"_s, IDAnagrafica);
    accoda(giro.db, variazione, autocertificazioni);
    transazione.conferma();
    return autocertificazioni.quante;
}

void accodaFoto(Giro &giro, const Record &remota)
{
    const Valori valori{{u"IdAnagrafica"_s, remota.intero(u"IDAnagrafica")},
                        {u"CdMatr"_s, remota.intero(u"CdMatr")},
                        {u"Classe"_s, remota.testo(u"Classe")},
                        {u"DataAggiornamento"_s, giro.sessione.dialogo.adesso()},
                        {u"Stato"_s, u"N"_s}};
    const Condizione inAttesa{u"Stato = 'N' AND Classe = ? AND CdMatr = ?"_s,
                              {remota.testo(u"Classe"), remota.intero(u"CdMatr")}};
    Transazione transazione(giro.db);
    if (giro.db.aggiorna(u"SorvaneFoto"_s, valori, inAttesa) == 0)
        giro.db.inserisci(u"SorvaneFoto"_s, valori);
    transazione.conferma();
}

// A register that was put back may have lost changes that the service counts as fetched. Those of a lost member wait
// until he is entered again.
void riprendiPerdute(Giro &giro)
{
    const QString segno = Impostazioni::SorvaneDopoRipristino.toString();
    if (!giro.sessione.impostazioni.LeggiByNome(segno))
        return;
    const QSet<int> inAttesa = inAttesaDiRevisione(giro.db);
    for (const Record &remota : giro.cnn.tutte(u"SELECT IDAnagrafica, CdMatr FROM Anagrafica WHERE CodCliente = ? "
                                               "AND flgModifichePendenti <> 0 AND flgModificato = 0"_s,
                                               giro.CodCliente)) {
        if (!inAttesa.contains(remota.intero(1)))
            giro.cnn.esegui(u"UPDATE Anagrafica SET flgModificato = 1 WHERE IDAnagrafica = ?"_s, remota.valore(0));
    }
    giro.db.esegui(u"DELETE FROM VekGenerali WHERE Nome = ?"_s, segno);
}

} // namespace

int importaVariazioni(Giro &giro, const QSet<int> &appenaSegnati)
{
    riprendiPerdute(giro);
    const auto modificate = giro.cnn.tutte(u"SELECT %1 FROM Anagrafica WHERE CodCliente = ? "
                                           "AND flgModificato <> 0 ORDER BY IDAnagrafica"_s.arg(colonneProprietario),
                                           giro.CodCliente);
    QVariantList chiavi;
    for (const Record &remota : modificate)
        chiavi << remota.intero(u"CdMatr");
    annotaMaiAnnotati(giro, chiavi, appenaSegnati);
    int numero = 0;
    int importate = 0;
    int autocertificazioni = 0;
    for (const Record &remota : modificate) {
        giro.spettatore.importazione(passo(u"Importazione Anagrafiche"_s, ++numero, std::ssize(modificate)));
        importate += scarica(giro, remota, [&] {
            autocertificazioni += importa(giro, remota.intero(u"IDAnagrafica"), remota.intero(u"CdMatr"));
        });
    }
    giro.conta(importate, u" variazioni anagrafiche importate"_s);
    return autocertificazioni;
}

void importaFoto(Giro &giro)
{
    if (!giro.opzioni.FlFotoAgg || !giro.foto)
        return;
    const auto inviate = giro.cnn.tutte(u"SELECT %1, Classe, FileFotoAggiornata FROM Anagrafica WHERE CodCliente = ? "
                                        "AND flgFotoAggiornata <> 0 ORDER BY IDAnagrafica"_s.arg(colonneProprietario),
                                        giro.CodCliente);
    int numero = 0;
    for (const Record &remota : inviate) {
        giro.spettatore.importazione(passo(u"Importazione Foto"_s, ++numero, std::ssize(inviate)));
        scarica(giro, remota, [&] {
            const QString file = remota.testo(u"FileFotoAggiornata");
            giro.foto->ScaricaFoto(remota.testo(u"Classe"), remota.intero(u"CdMatr"), file);
            accodaFoto(giro, remota);
            // One that he has sent meanwhile is still to be fetched.
            giro.cnn.esegui(
                u"UPDATE Anagrafica SET flgFotoAggiornata = 0 WHERE IDAnagrafica = ? AND FileFotoAggiornata = ?"_s,
                remota.intero(u"IDAnagrafica"), file);
        });
    }
}

} // namespace Sorvane
