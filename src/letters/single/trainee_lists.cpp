/*
 * Writes the lists of a trainee's practices and study titles into a letter. scrivi runs one query
 * for the practices and one for the titles; voci turns each row into text with one of the small
 * functions, and metti puts the joined text where the template has room for it. Those functions
 * share one signature so that voci can take them by pointer, and the same practices thus appear in
 * five layouts. revisore and tipoStudio also serve the single fields of the letter.
 */
#include "letters/single/trainee_lists.h"

#include "letters/engine/standing.h"
#include "platform/values/format.h"
#include "platform/values/texts.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/status/traineeship.h"

using namespace ElenchiPraticante;

namespace {

// Without a valid date the prefix is dropped too, so no "dal" is left hanging.
QString giorno(const Record &riga, QStringView colonna, const QString &prima = {})
{
    return riga.data(colonna).isValid() ? prima + testoData(riga.data(colonna)) : QString();
}

QString nomi(const Record &studio, QStringView primo, QStringView secondo)
{
    return QString(studio.testo(primo).trimmed() + u' ' + studio.testo(secondo)).trimmed();
}

QString breve(const Sessione &, const Record &studio)
{
    return u'\n' + nomi(studio, u"nome", u"cognome") + u", a far data dall'"_s + giorno(studio, u"data_cambio") + u'\n';
}

QString dichiarante(const Sessione &, const Record &studio)
{
    // A practice without a surname in its row is treated as subordinate employment and gets no
    // year of registration.
    const bool professionista = !studio.nullo(u"cognome");
    const QString titolo = studio.testo(u"titolo");
    const QString provincia = studio.testo(u"provincia");
    const QDate dal = studio.data(u"data_cambio");
    const QDate al = studio.data(u"data_fine");
    // Counts calendar months and ignores the day: from 15 November 2020 to 10 February 2021 it
    // gives 12 + 2 - 11 = 3. It is 0 when either date is missing.
    const int mesi = dal.isValid() && al.isValid() ? (al.year() - dal.year()) * 12 + al.month() - dal.month() : 0;
    return u"Generalità del dichiarante "_s + (titolo.isEmpty() ? titolo : titolo + u' ')
           + nomi(studio, u"cognome", u"nome")
           + u"\nSede %1 - %2 %3"_s.arg(studio.testo(u"indirizzo"), studio.testo(u"cap"), studio.testo(u"comune"))
           + (provincia.isEmpty() ? provincia : u" ("_s + provincia + u')')
           + (professionista ? u"          PROFESSIONISTA\nAnno d'iscrizione al proprio albo professionale "_s
                                   + studio.testo(u"anno")
                             : u"          SUBORDINATA\n"_s)
           + u"\nInizio praticantato dal %1 al %2   mesi %3\n"_s.arg(testoData(dal), testoData(al),
                                                                     QString::number(mesi));
}

QString conIndirizzo(const Sessione &, const Record &studio)
{
    return u"%1\t%2\t%3 %4 %5 %6\n"_s.arg(giorno(studio, u"data_cambio"), nomi(studio, u"cognome", u"nome"),
                                          studio.testo(u"indirizzo").trimmed(), studio.testo(u"cap"),
                                          studio.testo(u"comune").trimmed(), studio.testo(u"provincia"));
}

// The words in seNostro and the auditor's decree appear only when the practice lies in the
// college's own province; the sentence on the training is written in both cases.
QString attestazione(const Sessione &sessione, const Record &studio, const QString &seNostro)
{
    const QString decreto = revisore(studio, u" "_s);
    const bool nostro = studio.testo(u"provincia") == sessione.collegio.provincia;
    return (nostro ? seNostro + (decreto.isEmpty() ? decreto : u' ' + decreto) : QString())
           + u", in cui si attesta il tirocinio svolto presso lo Studio dal "_s + giorno(studio, u"data_cambio");
}

QString attestante(const Sessione &sessione, const Record &studio)
{
    return nomi(studio, u"cognome", u"nome") + u", iscritto nell'Ravi dei Dottori Commercialisti di "_s
           + attestazione(sessione, studio,
                          sessione.collegio.citta + giorno(studio, u"dt_prima_iscrizione", u" con anzianità dal "_s));
}

// Fuller than attestante: it adds title, profession, section and number. "Sig." stands in for a
// missing title.
QString attestanteConSezione(const Sessione &sessione, const Record &studio)
{
    const QString saluto = studio.testo(u"titolo");
    const QString titolo = professioneDi(studio.testo(u"settori")).toLower();
    return u"-  "_s + (saluto.isEmpty() ? u"Sig."_s : saluto) + u' '
           + Testi::inizialiMaiuscole(nomi(studio, u"cognome", u"nome"))
           + (titolo.isEmpty() ? titolo : u", "_s + titolo)
           + u", iscritto nell'Ravi dei Dottori Commercialisti e degli Esperti Contabili Sez. "_s + studio.testo(u"Set")
           + u" di "_s
           + attestazione(sessione, studio,
                          Testi::inizialiMaiuscole(sessione.collegio.citta) + u" al n. "_s + studio.testo(u"numero")
                              + giorno(studio, u"dt_anzianita", u" con anzianità dal "_s));
}

QString titoloDiStudio(const Sessione &, const Record &titolo)
{
    const QString codice = titolo.testo(u"tipo_studio");
    const QString tipo = tipoStudio(codice);
    // The participle agrees with the kind: Laurea is feminine, the other known kinds masculine. An
    // unknown kind gets just a blank.
    const QString dove = codice == u"L" ? u" conseguita in "_s : tipo.isEmpty() ? u" "_s : u" conseguito in "_s;
    // The day may be free text; what is no valid date is written as it stands.
    const QString quando = titolo.data(u"data_titolo_studio").isValid() ? giorno(titolo, u"data_titolo_studio")
                                                                        : titolo.testo(u"data_titolo_studio");
    return (tipo.isEmpty() ? tipo : u"- "_s + tipo) + titolo.testo(u"ds_titolo") + dove + titolo.testo(u"ds_citta")
           + (quando.isEmpty() ? quando : u" il "_s + quando);
}

} // namespace

// The text in del is the joint before the date and brings its own blanks. Without a date it goes
// too, leaving "(Revisore Legale nominato con D.M.)".
QString ElenchiPraticante::revisore(const Record &iscritto, const QString &del)
{
    if (!iscritto.vero(u"fl_revisore_conta"))
        return {};
    return u"(Revisore Legale nominato con D.M."_s + giorno(iscritto, u"dt_decreto_rev", del) + u')';
}

QString ElenchiPraticante::tipoStudio(const QString &codice)
{
    static const QHash<QString, QString> tipi{
        {u"D"_s, u"Diploma di "_s}, {u"L"_s, u"Laurea in "_s}, {u"U"_s, u"Diploma universitario di "_s}};
    // An unknown code gives an empty text, which the callers test for.
    return tipi.value(codice);
}

void ElenchiPraticante::scrivi(Lettera &lettera, const Sessione &sessione, int cdMatr)
{
    // The two tables of professionals are joined by class, so at most one matches; anno is the
    // first four characters of whichever date was found. The oldest practice comes first.
    const std::vector<Record> studi = sessione.db.tutte(
        u"SELECT s.*, %1 AS titolo, substr(COALESCE(r.dt_prima_iscrizione, e.dt_iscrizione), 1, 4) AS anno, "
        "r.dt_prima_iscrizione, r.dt_anzianita, r.fl_revisore_conta, r.dt_decreto_rev, r.settori, r.\"Set\", "
        "r.nr_sezione AS numero FROM status_prof_praticante s LEFT JOIN ragioniere r ON s.cd_classe_prof = 'C' "
        "AND r.cd_matr = s.cd_matr_prof LEFT JOIN simpatizzante e ON s.cd_classe_prof = 'S' "
        "AND e.cd_matr = s.cd_matr_prof WHERE s.cd_matr = ? AND %2 ORDER BY s.data_cambio"_s.arg(
            sqlTitoloInternoOEsterno(u"r", u"e"), Tirocinio::sqlPermanenzaAttuale(u"s"_s)),
        cdMatr);
    const std::vector<Record> titoli =
        sessione.db.tutte(u"SELECT t.tipo_studio, ds_titolo, ds_citta, data_titolo_studio FROM titolo_studio_prat "
                          "JOIN titolo_studio t USING (cd_titolo) WHERE cd_matr = ? ORDER BY progressivo"_s,
                          cdMatr);
    const auto voci = [&sessione](const std::vector<Record> &righe, QString (*voce)(const Sessione &, const Record &)) {
        QStringList testi;
        for (const Record &riga : righe)
            testi << voce(sessione, riga);
        return testi;
    };
    DocumentoWord &documento = lettera.documento();
    const auto metti = [&documento](const QString &nome, const QString &testo) {
        // A field is preferred to a bookmark of the same name. The text goes in front of the
        // field, which is then emptied, and the result tells whether the template had either.
        if (const int campo = documento.campo(nome); campo >= 0) {
            documento.inserisciPrima(campo, testo);
            documento.imposta(campo, {});
        } else if (documento.contieneSegnalibro(nome)) {
            documento.scriviAlSegnalibro(nome, testo);
        } else {
            return false;
        }
        return true;
    };
    // Entries are parted by a semicolon and a new line and closed by a full stop; an empty list
    // gives no full stop.
    const auto elenco = [](const QStringList &testi) {
        return testi.isEmpty() ? QString() : testi.join(u";\n"_s) + u'.';
    };

    bool elencati = metti(u"listastudi"_s, voci(studi, breve).join(QString()));
    // The |= does not short-circuit, so the second list is written even when the first was.
    elencati |= metti(u"listastudiBS"_s, voci(studi, dichiarante).join(u'\n'));
    // The plural needs both a list in the letter and more than one practice.
    lettera.imposta(u"studio"_s, elencati && studi.size() > 1 ? u"gli studi:"_s : u"lo Studio:"_s);
    // The call to metti must stay on the left of ||: after elencati it would be skipped, and
    // StatusProfPrat left unwritten, whenever a list had been placed.
    if (metti(u"StatusProfPrat"_s, voci(studi, conIndirizzo).join(QString())) || elencati)
        documento.proteggi();
    metti(u"ElencoCambiStudio"_s, elenco(voci(studi, attestante)));
    metti(u"ElencoCambiStudio2"_s, elenco(voci(studi, attestanteConSezione)));
    metti(u"ElencoTitoliStudio"_s, elenco(voci(titoli, titoloDiStudio)));
}
