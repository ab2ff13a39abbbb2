/*
 * Builds the Word certificates of an associated practice, in a short form that names the members
 * in one sentence and a detailed one with a paragraph for each person. Both walk the members,
 * collect a list of plain and bold text pieces, and pass it to componi, which fills the fields of
 * the letter and inserts the pieces at a bookmark. A separate query lists the suspended members,
 * as reservations a caller can show; the certificates themselves don't consult it.
 */
#include "letters/engine/college_fields.h"
#include "platform/values/texts.h"
#include "registers/common/people/member.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/places/places.h"
#include "registers/other/records.h"
#include "registers/practices/partners.h"
#include "registers/practices/practice_prints.h"

namespace {

using Brani = std::vector<Word::Brano>;

Word::Brano forte(const QString &testo)
{
    return {.testo = Testi::inizialiMaiuscole(testo), .grassetto = true};
}

QString nominativo(const Record &socio)
{
    return socio.testo(u"cognome") + u' ' + socio.testo(u"nome");
}

Word::Brano conTitolo(const Record &socio)
{
    // Only the name goes through the capitals of forte, the title stays as it is written. With an
    // empty title, simplified removes the space left in front of the name.
    return {.testo = QString(socio.testo(u"titolo") + u' ' + forte(nominativo(socio)).testo).simplified(),
            .grassetto = true};
}

bool persona(const Record &socio)
{
    return socio.testo(u"cd_classe") == u"C" || socio.testo(u"cd_classe") == u"S";
}

// Appends to the caller's list, piece by piece, so the order of the calls is the order of the
// sentence. The paragraph has no line breaks of its own; the caller puts them around it.
void descrivi(Brani &testo, const Sessione &sessione, const Record &socio)
{
    const auto scrivi = [&testo](const Brani &brani) { testo.insert(testo.end(), brani.begin(), brani.end()); };
    // This ending completes nat-, domiciliat- and iscritt-: M gives "nato", any other value gives
    // "nata".
    const QString o = socio.testo(u"cd_sesso") == u"M" ? u"o"_s : u"a"_s;
    const QString risulta = u" risulta regolarmente iscritt"_s + o;
    scrivi({conTitolo(socio)});
    if (socio.testo(u"cd_classe") == u"C")
        scrivi({{u" nat%1 a "_s.arg(o)},
                forte(socio.testo(u"ds_luogo_nascita")),
                {u" il "_s},
                forte(testoData(socio.data(u"dt_nascita")))});
    scrivi(
        {{u" domiciliat%1 in "_s.arg(o)}, forte(socio.testo(u"comune")), {u", "_s}, forte(socio.testo(u"indirizzo"))});
    // This and the next condition are independent: a member who meets both gets both
    // registrations, one after the other, each opening with the same "risulta regolarmente
    // iscritto".
    if (figuraIscritto(socio))
        scrivi({{risulta + u" all'"_s + Luoghi::registroDellEnte(sessione)},
                {u" al n° "_s},
                forte(NumeroIscrizione::testo(sessione, u"C", socio.intero(u"cd_matr"))),
                {u" dal "_s},
                forte(testoData(socio.data(u"dt_iscrizione")))});
    if (socio.vero(u"fl_professionista"))
        scrivi({{u"%1 %2 di "_s.arg(risulta, Edizione::alRegistro(Testi::inizialiMaiuscole(socio.testo(u"registro"))))},
                forte(socio.testo(u"ds_provincia")),
                {u" al n° "_s},
                forte(socio.testo(u"nr_iscrizione"))});
}

DocumentoWord componi(const Sessione &sessione, int gruppo, Firma firma, const Brani &testo)
{
    const auto studio = AltriRegistri::leggi(sessione.db, u"A", gruppo);
    esigi(studio.has_value(), u"Attenzione, studio associato non trovato!"_s);
    Lettera lettera(sessione, u"certasso.doc"_s);
    lettera.imposta(u"dtcostituzione"_s, testoData(studio->data(u"dt_istituzione")));
    lettera.imposta(u"denominazione"_s, studio->testo(u"ds_descrizione"));
    lettera.imposta(u"citta"_s, studio->testo(u"ds_localita"));
    lettera.imposta(u"via"_s, studio->testo(u"ds_indirizzo"));
    lettera.imposta(u"collegio"_s, sessione.collegio.citta);
    const auto sottoscrive = [&](Firma chi, const QString &titolo, const QString &nome) {
        lettera.imposta(titolo, CampiEnte::titoloFirmatario(chi));
        lettera.imposta(nome, CampiEnte::nomeFirmatario(sessione, chi, CampiEnte::ComeScritto));
    };
    // A single signer takes the second pair of fields, whoever he is, and the first pair is not
    // set. With both, the secretary goes into titolo1 and segretario, the president into titolo2
    // and presidente.
    const bool inDue = firma == Firma::SegretarioEPresidente;
    if (inDue)
        sottoscrive(Firma::Segretario, u"titolo1"_s, u"segretario"_s);
    sottoscrive(inDue ? Firma::Presidente : firma, u"titolo2"_s, u"presidente"_s);
    lettera.documento().scriviDopoSegnalibro(u"partenza"_s, testo, DocumentoWord::InFondoAlParagrafo);
    // Protection comes last, when the fields and the text are already in the document.
    lettera.documento().proteggi();
    return lettera.documento();
}

} // namespace

QStringList StampeStudi::riserve(Database &db, int gruppo)
{
    QStringList riserve;
    for (const Record &socio : Soci::di(db, gruppo)) {
        // Each registered member whose current status is SO gives one message; an empty list means
        // there is nothing to point out.
        if (figuraIscritto(socio) && socio.testo(u"cd_stato_attuale") == u"SO")
            riserve << sospensioneInCorso.arg(nominativo(socio));
    }
    return riserve;
}

DocumentoWord StampeStudi::CertificatoSintetico(const Sessione &sessione, int gruppo, Firma firma)
{
    QStringList tutti;
    QStringList iscritti;
    for (const Record &socio : Soci::di(sessione.db, gruppo)) {
        // The two lists are filled by separate tests, so a person of class S can be named among
        // the members without being counted among the registered.
        if (persona(socio))
            tutti << conTitolo(socio).testo;
        if (figuraIscritto(socio))
            iscritti << Testi::inizialiMaiuscole(nominativo(socio));
    }
    const Edizione &edizione = sessione.edizione;
    // One name takes the singular and two or more the plural, joined by commas. With none,
    // value(0) gives an empty string instead of failing, and the sentence is then left out below.
    const QString frase =
        iscritti.size() < 2
            ? edizione.il() + u"%1 %2 è regolarmente iscritto"_s.arg(edizione.professione, iscritti.value(0))
            : edizione.i() + u"%1 %2 sono regolarmente iscritti"_s.arg(edizione.professionisti, iscritti.join(u", "));
    Brani testo{{u"\n"_s}, {.testo = tutti.join(u", ") + u'.', .grassetto = true}};
    if (!iscritti.isEmpty())
        testo.push_back({u"\n\n%1 all'%2.\n"_s.arg(frase, Luoghi::registroDellEnte(sessione))});
    return componi(sessione, gruppo, firma, testo);
}

DocumentoWord StampeStudi::CertificatoDettagliato(const Sessione &sessione, int gruppo, Firma firma)
{
    Brani testo;
    for (const Record &socio : Soci::di(sessione.db, gruppo)) {
        testo.push_back({u"\n"_s});
        if (persona(socio))
            descrivi(testo, sessione, socio);
        testo.push_back({u"\n"_s});
    }
    return componi(sessione, gruppo, firma, testo);
}
