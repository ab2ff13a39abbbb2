/*
 * Fills the Word templates for a stored fee note: one receipt for the whole, two receipts that
 * split it, or the assessment letter. Each function reads the note afresh by its protocol number,
 * refuses if it is not there, sets the named fields of a Lettera, has scriviPagante write who
 * issued the note, and protects the document as the last step, after all text is in.
 */
#include "registers/fee_notes/fee_note_prints.h"

#include "letters/engine/college_fields.h"
#include "platform/values/format.h"
#include "platform/values/texts.h"
#include "registers/fee_notes/fee_notes.h"
#include "registers/fee_notes/tariff.h"

namespace {

// Unica covers all the charges; Onorari and Spese are the two halves of a double receipt. The
// value also picks the template, the columns for number and date, and small differences of
// wording.
enum Documento { Unica, Onorari, Spese, Liquidazione };

Record leggi(const Sessione &sessione, const QString &protocollo)
{
    const auto parcella = NoteParcella::leggi(sessione.db, protocollo);
    esigi(parcella.has_value(), u"Non è stata selezionata nessuna parcella!"_s);
    return *parcella;
}

// His title stands between them.
QString nominativo(const Record &parcella, QStringView prima = u"ds_cognome", QStringView poi = u"ds_nome")
{
    // simplified() closes the double space that an empty title would leave.
    return u"%1 %2 %3"_s.arg(parcella.testo(prima), parcella.testo(u"titolo"), parcella.testo(poi)).simplified();
}

// Two forms. A note of the member's own gives his name with the address of his office; one of an
// associated practice gives Sig. or Sig.ra, his name, the practice and its address.
void scriviPagante(Lettera &lettera, const Record &parcella, Documento documento)
{
    if (!parcella.vero(u"fl_associato")) {
        lettera.imposta(u"testo1"_s, u"dallo Studio"_s);
        // Only the single receipt puts the first name before the surname.
        lettera.imposta(u"ragioniere"_s,
                        documento == Unica ? nominativo(parcella, u"ds_nome", u"ds_cognome") : nominativo(parcella));
        lettera.imposta(u"citta"_s, parcella.testo(u"ds_comune_studio"));
        lettera.imposta(u"via"_s, parcella.testo(u"ds_ind_studio"));
        return;
    }
    const QString spazio = documento == Liquidazione ? u" "_s : QString();
    const QString studio = parcella.testo(u"ds_descrizione");
    lettera.imposta(u"testo1"_s, (parcella.testo(u"cd_sesso") == u"M" ? u"dal Sig."_s : u"dalla Sig.ra"_s) + spazio);
    lettera.imposta(u"ragioniere"_s, nominativo(parcella));
    lettera.imposta(u"citta"_s, parcella.testo(u"ds_localita") + spazio);
    lettera.imposta(u"via"_s, parcella.testo(u"ds_indirizzo"));
    // Comes after the field ragioniere has been set, because this text follows at the same
    // bookmark. The two half receipts print the practice as it is stored, the others pass it
    // through inizialiMaiuscole.
    lettera.documento().scriviDopoSegnalibro(
        u"ragioniere"_s,
        {{u" contitolare dello Studio Associato "_s},
         {.testo = documento == Onorari || documento == Spese ? studio : Testi::inizialiMaiuscole(studio),
          .grassetto = true}},
        DocumentoWord::Subito);
}

// With a fee of 100, expenses of 20 and a stamp of 2, Unica prints three lines and a total of 122,
// Onorari one line and 100, Spese two lines and 22.
std::vector<Word::Brano> importi(const Record &parcella, Documento documento)
{
    std::vector<Word::Brano> testo;
    qint64 totale = 0;
    const auto riga = [&](const QString &voce, qint64 importo, bool sottolineato, bool grassetto = false) {
        testo.push_back({.testo = u"\n\n\t%1\t"_s.arg(voce), .grassetto = grassetto});
        testo.push_back(
            {.testo = u"€\t"_s + Tariffa::testo(importo), .grassetto = grassetto, .sottolineato = sottolineato});
        // The TOTALE line passes through here too. Its amount is a copy that is already in the
        // text, so this last addition changes nothing that is printed.
        totale += importo;
    };
    if (documento != Spese)
        riga(u"Onorari"_s, parcella.lungo(u"ip_onorari"), false);
    if (documento != Onorari) {
        riga(u"Spese"_s, parcella.lungo(u"ip_spese"), true);
        riga(u"Bollo quietanza"_s, parcella.lungo(u"ip_bollo"), true);
        testo.push_back({u"\n"_s});
    }
    riga(u"TOTALE"_s, totale, true, true);
    return testo;
}

DocumentoWord ricevuta(const Sessione &sessione, const Record &parcella, Documento documento)
{
    // The second half of a double receipt has its own number and date, apart from those that the
    // single receipt and the first half share.
    const QString numero = parcella.testo(documento == Spese ? u"nr_ricevuta2" : u"nr_ricevuta");
    const QDate giorno = parcella.data(documento == Spese ? u"dt_ricevuta2" : u"dt_ricevuta");
    // Both checks come before the template is opened, so an incomplete receipt never gets as far
    // as a document.
    esigi(!numero.isEmpty(), u"Il numero di ricevuta non è stato inserito!"_s);
    esigi(giorno.isValid(), u"La data della ricevuta non è stata inserita!"_s);

    Lettera lettera(sessione, documento == Spese ? u"parcric2.doc"_s : u"parcric1.doc"_s);
    lettera.imposta(u"collegio"_s, sessione.collegio.citta);
    lettera.imposta(u"dt_ricevuta"_s, testoData(giorno));
    lettera.imposta(u"nr_ricevuta"_s, numero);
    lettera.imposta(u"nr_parcella"_s, parcella.testo(u"nr_parcella"));
    scriviPagante(lettera, parcella, documento);
    lettera.documento().scriviDopoSegnalibro(u"testo2"_s, importi(parcella, documento),
                                             DocumentoWord::InFondoAlParagrafo);
    lettera.documento().proteggi();
    return lettera.documento();
}

} // namespace

DocumentoWord StampeParcella::ricevutaUnica(const Sessione &sessione, const QString &protocollo)
{
    return ricevuta(sessione, leggi(sessione, protocollo), Unica);
}

std::vector<DocumentoWord> StampeParcella::doppiaRicevuta(const Sessione &sessione, const QString &protocollo)
{
    // Read once, so that both halves describe the same state of the note. If either lacks its
    // number or date the refusal leaves the function and neither is returned.
    const Record parcella = leggi(sessione, protocollo);
    return {ricevuta(sessione, parcella, Onorari), ricevuta(sessione, parcella, Spese)};
}

DocumentoWord StampeParcella::liquidazione(const Sessione &sessione, const QString &protocollo)
{
    const Record parcella = leggi(sessione, protocollo);
    const bool associato = parcella.vero(u"fl_associato");
    // The same three amounts that the single receipt adds up; the amount of the fee note itself
    // goes into a field of its own.
    const qint64 diritti = parcella.lungo(u"ip_onorari") + parcella.lungo(u"ip_spese") + parcella.lungo(u"ip_bollo");
    const QString spese = Tariffa::testo(diritti);
    // Pairs of field and value, set in one loop below. The note's number appears twice because the
    // letter has two fields for it.
    const std::pair<QString, QString> campi[]{
        {u"protocollo"_s, parcella.testo(u"nr_prot")},
        {u"dt_presentazione"_s, testoData(parcella.data(u"dt_domanda"))},
        {u"nr_parcella"_s, parcella.testo(u"nr_parcella")},
        {u"nr_parcella2"_s, parcella.testo(u"nr_parcella")},
        {u"dt_parcella"_s, testoData(parcella.data(u"dt_parcella"))},
        {u"testo3"_s, associato ? u"dallo Studio Associato"_s : u"dallo Studio"_s},
        {u"studio"_s, associato ? parcella.testo(u"ds_descrizione") : nominativo(parcella)},
        {u"committente"_s, parcella.testo(u"ds_ragsoc")},
        {u"via_committente"_s, parcella.testo(u"ds_ind")},
        {u"citta_committente"_s, parcella.testo(u"ds_loc")},
        {u"importo_parcella"_s, Tariffa::testo(parcella.lungo(u"ip_parcella"))},
        {u"spese"_s, spese},
        {u"oltrespese"_s,
         spese.isEmpty() ? spese
                         : u", oltre a €\u00a0%1 per onorari, spese e bollo della presente liquidazione"_s.arg(spese)},
        {u"dt_liquida"_s, testoData(parcella.data(u"dt_liquida"))},
        {u"collegio"_s, sessione.collegio.citta},
        {u"presidente"_s, CampiEnte::nomeFirmatario(sessione, Firma::Presidente, CampiEnte::ComeScritto)}};

    Lettera lettera(sessione, u"parcliq.doc"_s);
    for (const auto &[campo, valore] : campi)
        lettera.imposta(campo, valore);
    // The label "P.I." goes in together with the number; without a number the field is not set at
    // all.
    if (!parcella.nullo(u"cd_pivacf"))
        lettera.imposta(u"piva_committente"_s, u"P.I. "_s + parcella.testo(u"cd_pivacf"));
    // Adds testo1, ragioniere, citta and via, names that the table above does not use, so neither
    // overwrites the other.
    scriviPagante(lettera, parcella, Liquidazione);
    lettera.documento().proteggi();
    return lettera.documento();
}
