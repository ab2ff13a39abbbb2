/*
 * Plays those outside the office who receive its data: the national index, the ministry and the
 * online service. For the first two the notebook keeps what they have been told, in indice and
 * ministero; a new dispatch is applied to it and contradictions go to strano. For the service,
 * pubblica runs the synchronisation and checks the outcome, cambiaInLinea has a member change his
 * address there, and rivediInLinea accepts or refuses what has come back. Such an address travels
 * from viaInLinea to viaInArrivo and, if accepted, to via.
 */
#include "office.h"

#include "exchange/online/link/service.h"
#include "exchange/online/publish/run.h"
#include "exchange/online/publish/staged_change.h"
#include "exchange/online/review/review.h"
#include "national/communications/ini_pec.h"
#include "national/communications/reginde.h"
#include "platform/values/files.h"

#include <QXmlStreamReader>

namespace Anni {

// The index keeps what it is told: it gets a file and takes its lines one after the other.
void Ufficio::informaIndice(const Fatto &fatto)
{
    const IniPec::Invio file(sessione, {.senzaErrate = true});
    if (!file.errori().isEmpty())
        throw Errore(file.errori().front());
    if (file.righe() == 0)
        throw Saltato();
    const QString percorso = m_cartella.filePath(u"inipec.csv"_s);
    file.salva(percorso);
    // Reads the saved file back, so what is checked is what the index would get. Field 0 is the
    // address, 4 the tax code and 5 the operation, where 3 removes; value(i) gives an empty text
    // when a line is too short.
    for (const QString &linea : QString::fromLatin1(leggiFile(percorso)).split(u'\n', Qt::SkipEmptyParts)) {
        const QStringList campi = linea.trimmed().split(u';');
        const auto campo = [&](int i) { return campi.value(i).remove(u'"'); };
        if (campo(5) == u"3") {
            // Looking up with [] creates an empty entry for an unknown code, which therefore
            // compares as an empty address; the erase below removes that entry too.
            if (const QString noto = taccuino.indice[campo(4)]; noto != campo(0))
                strano(fatto, u"toglie %1 di %2, che l'indice ha con «%3»"_s.arg(campo(0), campo(4), noto));
            taccuino.indice.erase(campo(4));
        } else
            taccuino.indice[campo(4)] = campo(0);
    }
}

void Ufficio::informaMinistero(const Fatto &fatto)
{
    // With no earlier dispatch on record the whole register is sent; after that interoAlbo is off.
    const bool primo = !RegIndE::ultimoInvio(db).isValid();
    const RegIndE::Comunicazione comunicazione(sessione,
                                               {.interoAlbo = primo, .elencoSpeciale = true, .senzaErrate = true});
    if (!comunicazione.inviabile())
        strano(fatto, comunicazione.resoconto().simplified().left(200));
    comunicazione.salva(m_cartella.filePath(u"reginde.xml"_s));
    QXmlStreamReader xml(comunicazione.xml());
    QString operazione, codice;
    // operazione and codice are kept from element to element, so they must come before the Ruolo
    // they apply to.
    while (!xml.atEnd()) {
        xml.readNext();
        if (!xml.isStartElement())
            continue;
        if (xml.name() == u"OperazioneRichiesta")
            operazione = xml.readElementText();
        else if (xml.name() == u"Soggetto")
            codice = xml.attributes().value(u"codiceFiscale"_s).toString();
        else if (xml.name() == u"Ruolo") {
            const QString situazione = xml.attributes().value(u"status"_s).toString();
            const bool presente = taccuino.ministero.contains(codice);
            // Only someone absent can be inserted; any other operation needs him present. The
            // notebook is updated after these tests whatever they find, so it follows what was
            // sent.
            if (operazione == u"inserimento" && presente)
                strano(fatto, codice + u" è inserito, e c'è già"_s);
            if (operazione != u"inserimento" && !presente)
                strano(fatto, u"%1 di %2, che non c'è"_s.arg(operazione, codice));
            if (operazione == u"cancellazione")
                taccuino.ministero.erase(codice);
            else
                taccuino.ministero[codice] = situazione;
        }
    }
}

QString Ufficio::sincronizza(const Fatto &fatto, bool tutte)
{
    const Sorvane::Opzioni opzioni = Sorvane::LeggiOpzioni(Sorvane::clsSorvane(sessione), segretaria);
    Sorvane::Spettatore nessuno;
    const auto pubblicati = qScopeGuard([this] { poi(); }); // whoever went out before an error
    // Cleared after the options are read, so that detto holds only what this run says.
    segretaria.detto.clear();
    Sorvane::Sincronizzazione(sessione, {.opzioni = opzioni, .tutte = tutte}, nessuno);
    const QString detto = segretaria.detto.join(u" // "_s);
    static const QRegularExpression inPiu(u"Attenzione: totale pagato [^\r\n]*"_s); // he has paid more than his dues
    // The overpayment notice is cut out of a copy first, up to the end of its line. Searching for
    // ttenzione finds the word with a capital or a small letter.
    if (!detto.contains(u"completato") || QString(detto).remove(inPiu).contains(u"ttenzione"))
        strano(fatto, detto.left(250));
    return detto;
}

void Ufficio::pubblica(const Fatto &fatto)
{
    if (!inLinea)
        inLinea.emplace(sessione, u"FlgPraticanti FlgStp FlgStudiAssociati FlgGruppi flgQuoteAttivaCaricamento "
                                  "FlgTitoloDiStudio FlgSezioneSettore"_s);
    // Picks a member whom the service shall refuse, unless restore is in use; the order varies
    // with the month. In March key 5 gives (35 + 3) % 13 = 12 and key 8 gives (56 + 3) % 13 = 7,
    // so 8 comes before 5.
    const auto rifiutato = usa(u"restore") ? std::nullopt
                                           : db.primaRiga(u"SELECT cd_matr, ds_cognome FROM ragioniere WHERE fl_web "
                                                          u"AND 'IS' IN (cd_stato_attuale, cd_stato_elenco) "
                                                          "ORDER BY (cd_matr * 7 + ?) % 13, cd_matr"_s,
                                                          fatto.giorno.month());
    // NOT VALID leaves the rows already there unchecked, so the constraint can be added when he is
    // published already; rows written from now on must pass it.
    if (rifiutato)
        inLinea->db->esegui(u"ALTER TABLE Anagrafica ADD CONSTRAINT rifiutato CHECK (CdMatr <> %1) NOT VALID"_s.arg(
            rifiutato->intero(0)));
    const QString detto = sincronizza(fatto, fatto.numero(u"all"_s) == 1);
    if (rifiutato) {
        inLinea->db->esegui(u"ALTER TABLE Anagrafica DROP CONSTRAINT rifiutato"_s);
        // His surname has to appear in the messages. With the constraint gone, a second run can
        // bring him through.
        if (!detto.contains(rifiutato->testo(1)))
            strano(fatto, u"non dice che %1 è stato rifiutato: "_s.arg(rifiutato->testo(1)) + detto.left(200));
        sincronizza(fatto, false);
    }
    if (usa(u"restore"))
        confrontaInLinea(fatto);
    else
        confrontaConTutti(fatto);
    // The addresses entered online now wait for rivediInLinea; exchange empties viaInLinea so that
    // the next publication does not take them again.
    for (auto &[sigla, persona] : taccuino.persone)
        if (!persona.viaInLinea.isEmpty())
            persona.viaInArrivo = std::exchange(persona.viaInLinea, {});
}

// All that the service shows, by class and key, without what is new in each run.
std::map<QString, QStringList> Ufficio::mostrato() const
{
    static const QRegularExpression proprio(u"^(chi|id\\w*|ins\\w*|mod(data|utente|computer)|elaborazionealbo|"
                                            "flgmodif\\w*)$"_s,
                                            QRegularExpression::CaseInsensitiveOption);
    std::map<QString, QStringList> tutti;
    // With di the rows hang on a parent that has the person's key: for di = Anagrafica the join is
    // p.IdAnagrafica = t.IdAnagrafica.
    const auto leggi = [&](const QString &tabella, const QString &chi, const QString &di = {}) {
        const QString sql =
            di.isEmpty() ? u"SELECT %2 AS chi, t.* FROM %1 t"_s.arg(tabella, chi)
                         : u"SELECT %2 AS chi, t.* FROM %1 t JOIN %3 p ON p.Id%3 = t.Id%3"_s.arg(tabella, chi, di);
        for (const Record &riga : inLinea->db->tutte(sql)) {
            QStringList valori{tabella};
            for (const QString &nome : riga.colonne().nomi())
                if (!proprio.match(nome).hasMatch())
                    valori << nome + u'=' + riga.testo(nome);
            tutti[riga.testo(0)] << valori.join(u' ');
        }
    };
    leggi(u"Anagrafica"_s, u"'C' || t.CdMatr"_s);
    for (const QString &tabella : {u"Indirizzo"_s, u"Privacy"_s, u"AnagraficaAltriDati"_s, u"AnagraficaQuota"_s,
                                   u"AnagraficaTitoloStudio"_s, u"AnagraficaSezioneSettore"_s})
        leggi(tabella, u"'C' || p.CdMatr"_s, u"Anagrafica"_s);
    leggi(u"Praticante"_s, u"'P' || t.CdMatr"_s);
    leggi(u"Soggetto"_s, u"t.CodTipoSoggetto || t.IdAlbo"_s);
    for (const QString &tabella : {u"SoggettoComponente"_s, u"SoggettoData"_s})
        leggi(tabella, u"p.CodTipoSoggetto || p.IdAlbo"_s, u"Soggetto"_s);
    // The queries have no ORDER BY, so the rows are sorted to make two snapshots comparable.
    for (auto &[chi, righe] : tutti)
        righe.sort();
    return tutti;
}

// What the runs have left there is what publishing everything writes, but for changes that wait.
void Ufficio::confrontaConTutti(const Fatto &fatto)
{
    const auto prima = mostrato();
    sincronizza(fatto, true);
    auto dopo = mostrato();
    // [] adds an empty entry for whoever was shown before and is not now; the loop over dopo would
    // otherwise miss him.
    for (const auto &[chi, righe] : prima)
        dopo[chi]; // who is gone
    const QSet<int> inAttesa = Sorvane::inAttesaDiRevisione(db);
    for (const auto &[chi, righe] : dopo) {
        const auto allora = prima.find(chi);
        if ((allora != prima.end() && allora->second == righe)
            || (chi.startsWith(u'C') && inAttesa.contains(chi.mid(1).toInt())))
            continue;
        // Rows found on both sides are dropped from the report: [a, b] against [b, c] shows a
        // instead of c.
        QStringList vecchie = allora == prima.end() ? QStringList() : allora->second;
        QStringList nuove = righe;
        vecchie.removeIf([&](const QString &riga) { return righe.contains(riga); });
        if (allora != prima.end())
            nuove.removeIf([&](const QString &riga) { return allora->second.contains(riga); });
        guasti.push_back({u"online-stale"_s, chi.startsWith(u'C') ? sigla(chi.mid(1).toInt()) : chi,
                          fatto.riga() + u": mostrava ["_s + vecchie.join(u", "_s).left(600) + u"] invece di ["_s
                              + nuove.join(u", "_s).left(600) + u']'});
    }
}

// He enters his new home himself; the office fetches that when it publishes.
void Ufficio::cambiaInLinea(const Fatto &fatto)
{
    Persona &persona = conosciuta(fatto);
    // Before the first publication there is no service, so chi stays null and the fact is skipped.
    const QVariant chi =
        inLinea ? inLinea->db->valore(
            u"SELECT IDAnagrafica FROM Anagrafica WHERE flgRadiato = 0 AND CodiceFiscale = ?"_s, persona.codiceFiscale)
                : QVariant();
    if (chi.isNull())
        throw Saltato();
    persona.viaInLinea = fatto.testo(u"street"_s).replace(u'_', u' ');
    inLinea->db->esegui(u"UPDATE Indirizzo SET Indirizzo = ? WHERE IDAnagrafica = ? AND CodTipoIndirizzo = 'R'"_s,
                        persona.viaInLinea, chi);
    inLinea->db->esegui(u"UPDATE Anagrafica SET flgModificato = 1 WHERE IDAnagrafica = ?"_s, chi);
}

void Ufficio::rivediInLinea(const Fatto &fatto)
{
    const std::vector<Record> inAttesa =
        db.tutte(u"SELECT IdAggiornamento, CDMATR FROM SorvaneAnagrafica WHERE Stato = 'N' ORDER BY 1"_s);
    if (inAttesa.empty())
        throw Saltato();
    Sorvane::Collegamento collegamento(sessione);
    const Sorvane::Opzioni opzioni = Sorvane::LeggiOpzioni(collegamento.apri(), segretaria);
    const bool si = fatto.testo(u"vote"_s, u"yes"_s) == u"yes";
    for (const Record &variazione : inAttesa) {
        Sorvane::Revisione revisione(sessione, collegamento, opzioni, variazione.intero(0));
        const std::vector<Sorvane::Differenza> &differenze = revisione.confronto().differenze;
        for (int i = 0; i < int(differenze.size()); ++i) // he has moved, whatever the office has entered since
            if (differenze[size_t(i)].colonna == u"ds_ind_res" && differenze[size_t(i)].modo.agg == Sorvane::Agg::No)
                revisione.scambia(i);
        si ? revisione.accetta() : revisione.annulla();
        const QString diAllora = db.valore(u"SELECT INDIRIZZO FROM SorvaneIndirizzo WHERE IdAggiornamento = ? "
                                           "AND CODTIPOINDIRIZZO = 'R'"_s,
                                           variazione.intero(0))
                                     .toString();
        for (auto &[sigla, persona] : taccuino.persone) {
            // The key alone is not enough: a trainee's chiave is read through other procedures, so
            // only a member may match.
            if (!persona.iscritto() || persona.chiave != variazione.intero(1))
                continue;
            // Emptied for a refusal too, so that a later review does not apply the old street.
            QString via = std::exchange(persona.viaInArrivo, {});
            if (via.isEmpty() && usa(u"restore")) // the service has kept it from lost days
                via = diAllora;
            if (si && !via.isEmpty())
                persona.via = via;
        }
        poi();
    }
}

} // namespace Anni
