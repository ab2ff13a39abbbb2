/*
 * Gives out protocol numbers and picks up the count after the register was restored from a backup.
 * prossimoNumero() takes the proposal of NewIdProt() and moves on while NumeroDuplicato() finds it
 * taken. The marks of a restore lie in VekGenerali: riprendiNumerazione() asks the user where to
 * go on and stores the answer there, and NewIdProt() reads it. Until then the marks have no note,
 * and the count simply follows the last number in the table.
 */
#include "protocol/service/numbering.h"

#include "core/setting_names.h"
#include "platform/database/reading.h"

namespace Protocollo {

namespace {

// What a restore has written for that sequence: the last number that it lacks, and that there may be more.
Condizione segniDelRipristino(const Sessione &sessione, const Chiave &chiave)
{
    // Under the single numbering IN and OUT share one sequence, so the marks of both are looked
    // up; otherwise only those of the entry's own kind.
    const bool unica = !chiave.interno() && numerazioneUnica(sessione, chiave.anno);
    QVariantList nomi;
    for (const QString &tipo : unica ? QStringList{u"IN"_s, u"OUT"_s} : QStringList{chiave.tipo}) {
        const QString nome =
            u"%1 %2/%3/%4"_s.arg(Impostazioni::ProtocolloRipristino).arg(chiave.anno).arg(chiave.mese).arg(tipo);
        // For 2026, month 0 and IN the names end in 2026/0/IN and 2026/0/IN?, which makes four
        // names under the single numbering and two without.
        nomi << nome << nome + u'?';
    }
    return traValori(u"Nome"_s, nomi);
}

} // namespace

BloccoNumerazione::BloccoNumerazione(Database &db)
{
    // A busy table becomes a refusal that the user can understand; other errors pass through
    // unchanged.
    try {
        m_blocco.emplace(db, u"prot_rgp"_s);
    } catch (const TabellaInUso &) {
        throw Rifiuto(u"Un altro utente ha bloccato il registro giornaliero del protocollo oppure sta inserendo un "
                      "nuovo protocollo!"_s);
    }
}

bool numerazioneUnica(const Sessione &sessione, int anno)
{
    return anno >= sessione.impostazioni(Impostazioni::AnnoProtocolloNumerazioneUnica);
}

int NewIdProt(const Sessione &sessione, int anno, int mese, const QString &tipo)
{
    const Chiave chiave{anno, mese, 0, tipo};
    Condizione dove{u"anno = ? AND mese = ?"_s, {anno, mese}};
    // The kind narrows the search only where IN and OUT are counted apart. Internal entries have
    // no such condition.
    if (!chiave.interno() && !numerazioneUnica(sessione, anno))
        dove += {u" AND tipo = ?"_s, {tipo}};
    // MAX over no rows is NULL, which toInt() makes 0, so a new sequence starts at 1.
    const int ultimo =
        sessione.db.valore(u"SELECT MAX(id_prot) FROM %1 WHERE %2"_s.arg(chiave.tabella(), dove.testo), dove.valori)
            .toInt();
    const Condizione segni = segniDelRipristino(sessione, chiave);
    const int ripreso =
        sessione.db.valore(u"SELECT MAX(CAST(note AS INTEGER)) FROM VekGenerali WHERE "_s + segni.testo, segni.valori)
            .toInt();
    // With 40 as the last number and 58 chosen after a restore the result is 58; once 58 is
    // registered, the table leads again with 59.
    return std::max(ultimo + 1, ripreso);
}

// After the first year of the single numbering a number is taken whatever the month and kind of its entry.
bool NumeroDuplicato(const Sessione &sessione, const Chiave &chiave)
{
    const int primoAnno = sessione.impostazioni(Impostazioni::AnnoProtocolloNumerazioneUnica);
    // Three cases for an incoming or outgoing entry: if the first year is 2004, 2003 goes by
    // dove(), 2004 by doveSenzaTipo() and 2005 by year and number alone. Internal entries never
    // reach the third.
    Condizione dove = chiave.anno >= primoAnno ? chiave.doveSenzaTipo() : chiave.dove();
    if (!chiave.interno() && chiave.anno > primoAnno) // naming the months lets the table's key find it
        dove = {u"anno = ? AND mese IN (0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12) AND id_prot = ?"_s,
                {chiave.anno, chiave.numero}};
    return sessione.db.esiste(u"SELECT 1 FROM %1 WHERE %2"_s.arg(chiave.tabella(), dove.testo), dove.valori);
}

int prossimoNumero(const Sessione &sessione, Chiave chiave)
{
    const Lettura insieme(sessione.db);
    chiave.numero = NewIdProt(sessione, chiave.anno, chiave.mese, chiave.tipo);
    esigi(chiave.numero > 0, u"Errore durante l'assegnazione del numero di protocollo!"_s);
    // NewIdProt() looks at one month only, while a number may be taken under another: if it
    // proposes 42 and that exists in month 3, 43 is tried. Nothing is written here, so the number
    // isn't reserved.
    while (NumeroDuplicato(sessione, chiave))
        ++chiave.numero;
    return chiave.numero;
}

void riprendiNumerazione(const Sessione &sessione, const Chiave &chiave)
{
    const Lettura insieme(sessione.db);
    // A mark without a note is one the user hasn't answered yet; the same condition later limits
    // what is deleted.
    const Condizione segni = Condizione{u"note IS NULL AND "_s} + segniDelRipristino(sessione, chiave);
    // An aggregate without GROUP BY always gives one row, so the result can be dereferenced. The
    // third column counts the marks with no Valore, because COUNT(Valore) skips NULL.
    const Record persi = *sessione.db.primaRiga(
        u"SELECT COUNT(*), MAX(CAST(Valore AS INTEGER)), COUNT(*) - COUNT(Valore) FROM VekGenerali WHERE "_s
            + segni.testo,
        segni.valori);
    if (persi.intero(0) == 0)
        return;
    const int ultimo = persi.intero(1);
    const bool forseAltri = persi.intero(2) > 0;
    const int prossimo = prossimoNumero(sessione, chiave);
    if (ultimo < prossimo && !forseAltri) { // they have been registered again, and who deletes one isn't asked
        sessione.db.esegui(u"DELETE FROM VekGenerali WHERE "_s + segni.testo, segni.valori);
        return;
    }
    // If the copy ends at 40 and 57 was the last number given, prossimo is 41 and dopo 58: the
    // text names 41 to 57 as lacking, and 58 is offered.
    const int dopo = std::max(prossimo, ultimo + 1);
    QString quali = dopo > prossimo
                        ? u"Dopo la copia erano già stati dati i protocolli dal %1 al %2, che ora mancano."_s.arg(
                            numeroConAnno(prossimo, chiave.anno), numeroConAnno(ultimo, chiave.anno))
                        : u"L'ultimo protocollo della copia è il %1."_s.arg(numeroConAnno(prossimo - 1, chiave.anno));
    if (forseAltri)
        quali += u"\nNon si sa se ne siano stati dati altri: controllare le ultime lettere."_s;
    // When more numbers may have been given, the box starts empty, so that no guess is confirmed
    // by habit.
    const auto risposta = sessione.dialogo.chiediTesto(
        u"Questo registro è stato ripristinato da una copia di sicurezza.\n"_s + quali
            + u"\n\nDa quale numero si prosegue? Quelli saltati si registrano di nuovo con Alt+W."_s,
        u"Registro ripristinato"_s, forseAltri ? QString() : QString::number(dopo));
    // Cancelling or typing no number gives 0, which fails the check below because prossimo is at
    // least 1.
    const int scelto = risposta ? risposta->trimmed().toInt() : 0;
    // In the example 41 to 58 are accepted. A higher number would leave an unexplained gap, so it
    // passes only when others may have been given.
    esigi(scelto >= prossimo && (forseAltri || scelto <= dopo),
          u"Dopo il ripristino del registro va indicato da quale numero si prosegue, a partire dal %1."_s.arg(
              numeroTesto(prossimo)));
    // The open marks are replaced in one transaction by a single one with the chosen number. It
    // takes the first name of the list, IN under the single numbering, and NewIdProt() finds it
    // there for OUT as well.
    Transazione transazione(sessione.db);
    sessione.db.esegui(u"DELETE FROM VekGenerali WHERE "_s + segni.testo, segni.valori);
    const QString suo = segniDelRipristino(sessione, chiave).valori.first().toString();
    sessione.impostazioni.ScriviByNome(suo, QString::number(ultimo), QString::number(scelto));
    transazione.conferma();
}

bool numeriPersi(const Sessione &sessione)
{
    // The year and kind after the blank are left open, and the note isn't tested, so marks already
    // answered count too.
    return sessione.db.esiste(u"SELECT 1 FROM VekGenerali WHERE Nome GLOB ? || ' *'"_s,
                              Impostazioni::ProtocolloRipristino.toString());
}

UltimoProtocollo DataUltimoProtocollo(Database &db, bool flInterno)
{
    // Two separate maxima: the latest date and the highest number may belong to different entries.
    // The outer SELECT gives a row even when the table is empty.
    const Record riga =
        *db.primaRiga(u"SELECT (SELECT MAX(dt_protocollo) FROM %1), (SELECT MAX(id_prot) FROM %1)"_s.arg(
            flInterno ? u"prot_interno" : u"prot_registrazione"));
    return {riga.data(0), riga.intero(1)};
}

bool CheckDtRicevSped(Dialogo &dialogo, const QString &tipo, QDate DtProtocollo, QDate DtRicevSped,
                      const QString &IdProt)
{
    const QString quale = IdProt.isEmpty() ? QString() : u" ("_s + IdProt.trimmed() + u')';
    // A missing date is refused for every kind, before any comparison.
    if (!DtRicevSped.isValid())
        throw Rifiuto(u"Attenzione, la data del ricevimento è errata o mancante!"_s + quale);
    if (tipo == u"IN" && DtRicevSped > DtProtocollo)
        throw Rifiuto(u"Attenzione, la data del ricevimento non può essere successiva alla data del protocollo!"_s
                      + quale);
    // The same day passes without a question. An OUT entry registered on 10 March and sent on the
    // 9th asks the user, whose answer is the result.
    if (tipo != u"OUT" || DtRicevSped >= DtProtocollo)
        return true;
    return dialogo.conferma(u"Attenzione, la data della spedizione è antecedente alla data del protocollo!"_s + quale
                                + u"\nConfermi?"_s,
                            {}, Icona::Avviso);
}

} // namespace Protocollo
