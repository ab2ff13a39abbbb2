/*
 * Writes the member's registration numbers in the form that his edition and college use.
 * scriviNumeri is the way in: it blanks the fields for a provisional key, and otherwise lets the
 * helpers choose the column and the spelling by edition, customer code and register. They read
 * in.iscritto, which already carries the registration that the letter is about. SOLVARIS also gets
 * the number in words, the years of registration and the province of transfer.
 */
#include "letters/single/member_letter.h"

#include "core/setting_names.h"
#include "letters/engine/standing.h"
#include "platform/values/format.h"
#include "platform/values/in_words.h"
#include "registers/common/people/registration_number.h"

namespace {

// The number that the register gives: on the Elenco Speciale it is another one.
int numeroRegistro(const Record &iscritto)
{
    return iscritto.intero(iscritto.vero(u"fl_iscritto_elenco") ? u"nr_elenco" : u"nr_collegio");
}

// Zero counts as no number here and leaves the field blank.
QString oNulla(int numero)
{
    return numero == 0 ? QString() : QString::number(numero);
}

// Four is the least width, not the greatest: 37 becomes 0037, while 12345 stays as it is.
QString quattroCifre(int numero)
{
    return u"%1"_s.arg(numero, 4, 10, QChar(u'0'));
}

// The order of the cases decides. DORVALIS and QZA-03 come before the test for the Elenco
// Speciale, so their members on it get the section number too. For number 123 in section A,
// DORVALIS writes "123 A", QZA-03 "A123" (or "123" under the old rules flag) and the last line "A
// 123".
QString numeroIscrizione(const LetteraInCorso &in)
{
    const Record &iscritto = in.iscritto;
    const QString sezione = iscritto.testo(u"Set");
    const QString numero = iscritto.testo(u"nr_sezione");
    const QString &cliente = in.sessione.collegio.codiceCliente;
    // Trimming drops the space when the number or the section is missing.
    if (in.edizione({u"DORVALIS"}))
        return QString(numero + u' ' + sezione).trimmed();
    if (cliente == u"QZA-03")
        return (iscritto.vero(u"fl_old_ordinamento") ? QString() : sezione) + numero;
    if (in.dati.elencoSpeciale)
        return iscritto.testo(u"nr_elenco");
    if (cliente == u"QZA-01")
        return sezione == u"A" ? numero + u' ' + iscritto.testo(u"controllo_qza01") : sezione + numero;
    return sezione + u' ' + numero;
}

// In SOLVARIS section B counts from 10001 on; some colleges write it without the ten thousand.
int numeroSezione(const LetteraInCorso &in)
{
    // 10037 becomes 37 where the short form is used. Exactly 10000 is left alone, since taking it
    // off would give 0.
    const int numero = numeroRegistro(in.iscritto);
    const bool senza = in.edizione({u"SOLVARIS"}) && numero > 10000
                       && (in.sessione.collegio.codiceCliente == u"QZA-12"
                           || in.sessione.impostazioni(Impostazioni::ArchAltraNumSezioneB));
    return senza ? numero - 10000 : numero;
}

QString numeroAlbo(const LetteraInCorso &in)
{
    const Record &iscritto = in.iscritto;
    if (in.edizione({u"DORVALIS"}))
        return QString(iscritto.testo(u"nr_sezione") + u' ' + iscritto.testo(u"Set")).trimmed();
    // These editions show the section number, and nothing when it is 0.
    if (in.edizione({u"QUINTAVE", u"MERIDANT"}))
        return oNulla(iscritto.intero(u"nr_sezione"));
    const int numero = numeroSezione(in);
    // The two numbers differ only when numeroSezione has taken off the ten thousand, so the
    // difference itself marks section B. For QZA-25, with the setting on, 10037 is written B0037.
    const bool sezioneB = numero != numeroRegistro(iscritto);
    return sezioneB && in.sessione.collegio.codiceCliente == u"QZA-25" ? u'B' + quattroCifre(numero)
                                                                       : QString::number(numero);
}

// His number in words, his years of registration, and where he moves to.
void scriviAnzianitaETrasferimento(LetteraInCorso &in)
{
    in.lettera.imposta(u"nalbolett"_s, inLettere(numeroSezione(in)));
    // Calendar years are subtracted, without regard to month: from December 2020 to January 2024
    // makes 4.
    if (const QDate prima = in.iscritto.data(u"dt_prima_iscrizione"); prima.isValid())
        in.lettera.imposta(u"anzianita"_s, u"%1 anni"_s.arg(in.sessione.dialogo.oggi().year() - prima.year()));
    const QString provincia = provinciaDiTrasferimento(in.sessione.db, in.dati.chiave, in.dati.elencoSpeciale);
    // With no province found, both fields keep what they hold.
    for (const QString &campo : {u"albotrasf"_s, u"albotrasf2"_s}) {
        if (!provincia.isEmpty())
            in.lettera.imposta(campo, provincia);
    }
    // The name must match exactly; a renamed template would no longer get these fields.
    if (in.dati.modello == u"LC_LetteraTernati.doc") {
        in.lettera.ImpostaFormField(u"Comune"_s, in.dati.commissione.comune);
        in.lettera.ImpostaFormField(u"TipoCommissione"_s, in.dati.commissione.tipo);
        in.lettera.ImpostaFormField(u"DataConsiglio"_s, testoData(in.dati.commissione.consiglio));
    }
}

} // namespace

void scriviNumeri(LetteraInCorso &in)
{
    // The fields are written as empty, not skipped, so a number from an earlier step cannot
    // remain. The return also leaves out the SOLVARIS fields.
    if (in.dati.chiave < 0) { // an applicant's provisional key is no number to tell him
        for (const QString &campo :
             u"NumeroIscrizione NumeroRegistro NumIscrizione NumAlbo nalbo nalbolett nrsezione"_s.split(u' '))
            in.lettera.ImpostaFormField(campo, {});
        return;
    }
    in.lettera.imposta(u"NumeroIscrizione"_s, numeroIscrizione(in));
    // As the search shows it, for the templates that serve every edition.
    const QString numero =
        NumeroIscrizione::testo(in.sessione.db, NumeroIscrizione::espressione(in.sessione, u"C"), in.iscritto);
    in.lettera.ImpostaFormField(u"NumeroRegistro"_s, numero);
    if (in.edizione({u"SOLVARIS"}))
        scriviAnzianitaETrasferimento(in);
    in.lettera.ImpostaFormField(u"nalbo"_s, numeroAlbo(in));
    // Only this customer's section B is padded: 37 becomes B0037. Elsewhere nr_sezione goes in as
    // it is stored.
    const bool conZeri = in.sessione.collegio.codiceCliente == u"QZA-13" && in.iscritto.testo(u"Set") == u"B";
    in.lettera.ImpostaFormField(u"nrsezione"_s, conZeri ? u'B' + quattroCifre(in.iscritto.intero(u"nr_sezione"))
                                                        : in.iscritto.testo(u"nr_sezione"));
}
