/*
 * Writes the rows of an emergency workbook to the register within one transaction. The plan is
 * made first, without the lock, because the user may have to answer questions; it is then computed
 * again under the lock and must come out the same before anything is written. The plan is one text
 * for each row: empty means that the row gets its own day, and a reason means that it is
 * registered today, after the others. Subjects that can't be matched don't stop the work but are
 * gathered in problemi.
 */
#include "protocol/prints/emergency/recovery.h"

#include "protocol/prints/activity.h"
#include "protocol/service/entry_rows.h"
#include "protocol/service/numbering.h"

namespace Protocollo {

namespace {

QList<int> argomentiDi(Database &db, const RigaEmergenza &riga, QString &problemi)
{
    static const QRegularExpression aCapo(u"\\s*[\r\n]\\s*"_s); // a cell breaks its lines in either way
    QList<int> argomenti;
    for (const QString &nome : riga.argomenti.split(aCapo, Qt::SkipEmptyParts)) {
        const auto trovati = db.tutte(u"SELECT id FROM prot_contenuti WHERE lower(descr) = lower(?)"_s, nome);
        // A description that occurs twice is reported like a missing one, since either id would be
        // a guess. The entry is written without that subject.
        if (trovati.size() != 1)
            problemi += u"Argomento non trovato [%1] sul protocollo %2\r\n"_s.arg(nome, riga.num_prot);
        else if (!argomenti.contains(trovati.front().intero(0)))
            argomenti << trovati.front().intero(0);
    }
    return argomenti;
}

// For each row why it can't have its own day, nor the number that it would keep; empty when it can.
std::vector<QString> impedimenti(const Sessione &sessione, const std::vector<RigaEmergenza> &righe, bool coiLoroNumeri)
{
    const Regime regime = Regime::leggi(sessione);
    std::vector<QString> motivi;
    std::map<int, int> ultimi; // by year: the numbers begin again
    for (const RigaEmergenza &riga : righe) {
        Chiave chiave{riga.dt_protocollo.year(), 0, 0, riga.tipo};
        // A reference into the map, so the assignment further down is remembered for the year; a
        // new year starts at 0.
        int &precedente = ultimi[chiave.anno];
        // Nothing is written in this loop, so several rows may be tried with the same next number.
        // That is why the check for rising numbers applies only to rows that keep their own.
        chiave.numero = coiLoroNumeri ? riga.numero() : prossimoNumero(sessione, chiave);
        Chiave prima = chiave;
        --prima.numero;
        motivi.emplace_back();
        try {
            // With own numbers 14, 15 and 17, the last passes this check if it is free. Under
            // regime.informatico() it then fails the next one unless 16 is already in the
            // register.
            esigi((!coiLoroNumeri || chiave.numero > precedente) && !NumeroDuplicato(sessione, chiave),
                  u"il numero è già stato utilizzato"_s);
            // The daily register would stop at a number that is left out.
            esigi(!coiLoroNumeri || !regime.informatico() || prima.numero == 0 || prima.numero == precedente
                      || NumeroDuplicato(sessione, prima),
                  u"prima mancherebbero dei numeri"_s);
            controllaNuovaVoce(sessione, chiave, riga.dt_protocollo, regime);
            // Skipped when a row is refused. If 15 is refused because it is taken, 16 can still
            // follow it; if 15 is refused for its day and isn't in the register, 16 fails as well
            // under regime.informatico().
            precedente = chiave.numero;
        } catch (const Rifiuto &rifiuto) {
            // This text is also the key by which accettaOggi groups the numbers, and it is
            // compared again under the lock.
            motivi.back() = rifiuto.testo;
        }
    }
    return motivi;
}

bool accettaOggi(Dialogo &dialogo, const std::vector<RigaEmergenza> &righe, const std::vector<QString> &motivi)
{
    // Numbers with the same reason share a line, such as "15, 16: " and the reason. Without any
    // reason there is no question and the answer is yes.
    QMap<QString, QStringList> quali;
    for (size_t posto = 0; posto < righe.size(); ++posto) {
        if (!motivi[posto].isEmpty())
            quali[motivi[posto]] << righe[posto].num_prot;
    }
    QString elenco;
    for (const auto &[motivo, numeri] : quali.asKeyValueRange())
        elenco += u"\r\n%1: %2"_s.arg(numeri.join(u", "), motivo);
    return quali.isEmpty()
           || dialogo.conferma(
               u"Questi protocolli di emergenza non possono più avere la loro data e il loro numero:%1\r\n\r\n"
               "Registrarli con la data di oggi e i prossimi numeri? Quelli di emergenza restano nella nota."_s.arg(
                   elenco),
               {}, Icona::Avviso);
}

// Under the next number, unless it keeps its own. Returns it.
int registra(const Sessione &sessione, const RigaEmergenza &riga, QDate giorno, bool colSuoNumero, const Regime &regime,
             QString &problemi)
{
    Chiave chiave{giorno.year(), 0, 0, riga.tipo};
    chiave.numero = colSuoNumero ? riga.numero() : prossimoNumero(sessione, chiave);
    Voce voce{.chiave = chiave,
              .dt_protocollo = giorno,
              .dt_ricev_sped = riga.dt_ricev_sped,
              .dt_riferimento = riga.dt_riferimento,
              .Riferimento = riga.riferimento,
              .note = riga.oggetto,
              .argomenti = argomentiDi(sessione.db, riga, problemi),
              .corrispondente = riga.parte};
    if (voce.conLista())
        voce.componenti = componentiDellaLista(sessione.db, riga.parte.id);
    inserisciRighe(sessione, voce, regime);
    scriviSviluppoLista(sessione.db, voce);
    // Needs the row that inserisciRighe has just written. For an entry moved to today, this note
    // is where its emergency number and day are kept.
    sessione.db.aggiorna(chiave.tabella(), {{u"emergenza"_s, riga.nota()}}, chiave.dove());
    return chiave.numero;
}

} // namespace

Recupero recuperaEmergenza(const Sessione &sessione, const std::vector<RigaEmergenza> &righe)
{
    for (const RigaEmergenza &riga : righe)
        esigi(riga.parte.id != 0, u"Occorre aggiornare l'anagrafica sul protocollo %1!"_s.arg(riga.num_prot));
    const auto ultimaData = [&sessione] { return DataUltimoProtocollo(sessione.db, false).data; };
    // leggiEmergenza has checked that the dates don't fall, so the first row is the oldest. An
    // empty vector makes at() throw.
    const QDate primaData = righe.at(0).dt_protocollo;
    const QDate oggi = Protocollo::oggi(sessione);
    for (const QDate giorno : {primaData, oggi})
        riprendiNumerazione(sessione, {giorno.year(), 0, 0, righe.at(0).tipo});
    // One decision for the whole sheet. If the last entry is of 10 March, a first row of 9 March
    // makes the rows keep their numbers, while one of 10 March makes them take the next ones.
    const bool coiLoroNumeri = primaData < ultimaData();
    const std::vector<QString> motivi = impedimenti(sessione, righe, coiLoroNumeri);
    // When every row has a reason, none keeps its number, and the question about older rows would
    // be pointless.
    const bool tuttiOggi = std::ranges::none_of(motivi, &QString::isEmpty);
    proseguiSe(!coiLoroNumeri || tuttiOggi || accettaFuoriSequenza(sessione.dialogo, ultimaData()));
    proseguiSe(accettaOggi(sessione.dialogo, righe, motivi));

    // Declared before the transaction and so destroyed after it: the lock outlasts the transaction
    // also when an exception ends the method.
    const BloccoNumerazione blocco(sessione.db);
    Transazione transazione(sessione.db);
    controllaMaiRecuperate(sessione.db, righe); // again: a colleague may have the same sheet
    // The user's answers hold only for the plan they were given for. A different mode or a changed
    // reason stops the work before the first entry is written.
    esigi(coiLoroNumeri == (primaData < ultimaData()) && motivi == impedimenti(sessione, righe, coiLoroNumeri),
          u"Il registro di protocollo è cambiato nel frattempo: occorre ripetere l'operazione!"_s);
    const Regime regime = Regime::leggi(sessione);
    Recupero recupero;
    QStringList esiti;
    for (const bool diOggi : {false, true}) { // last, as dates follow the numbers
        QList<int> numeri;
        for (size_t posto = 0; posto < righe.size(); ++posto) {
            // The first pass takes rows without a reason, the second those with one. If only the
            // middle row of three has a reason, rows 0 and 2 are written first and row 1 follows
            // with today's date.
            if (motivi[posto].isEmpty() != diOggi)
                numeri << registra(sessione, righe[posto], diOggi ? oggi : righe[posto].dt_protocollo,
                                   coiLoroNumeri && !diOggi, regime, recupero.problemi);
        }
        if (!numeri.isEmpty())
            esiti << u"Generati protocolli dal %1 al %2"_s.arg(numeri.first()).arg(numeri.last())
                         + (diOggi ? u", con la data di oggi"_s : QString());
    }
    recupero.esito = esiti.join(u"\r\n"_s);
    registraAttivitaRGP(sessione, u"Recupero registro emergenza: "_s + recupero.esito + u"\r\n"_s + recupero.problemi);
    // A refusal before this point leaves the transaction unconfirmed, so the rows are registered
    // together or not at all.
    transazione.conferma();
    return recupero;
}

} // namespace Protocollo
