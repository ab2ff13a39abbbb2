/*
 * Fills a Word template with a request to confirm a document, for all the people of a set of
 * checks or for one person. Both public functions open the document's template, write the protocol
 * and call compila, which fills in the sender, the addressee, the wording, the signature, the
 * document and the people. What differs lies around that call: the trainee's own fields, the extra
 * address line and the protection. Protection comes after the last text is written. The checks are
 * not marked as notified here; that is left to the caller.
 */
#include "registers/checks/notices.h"

#include "letters/engine/college_fields.h"
#include "platform/values/format.h"
#include "prints/data/study_queries.h"
#include "prints/data/trainee_row.h"
#include "registers/common/places/places.h"

using namespace Autocert;

namespace {

// Anything other than "M", an empty value included, gets the feminine wording.
bool uomo(const Record &persona)
{
    return persona.testo(u"cd_sesso") == u"M";
}

// Finds a body's address by its name. The value of ente is the index into the queries, so their
// order must follow the enumeration, and a new kind of body needs a query at its own position. The
// aliases nome and luogo let the caller treat the three tables alike.
std::optional<Record> recapito(Database &db, Ente ente, const QString &nome)
{
    static const QString letture[]{
        u"SELECT comune AS nome, comune AS luogo, indirizzo, cap, ca FROM comuni WHERE comune = ?"_s,
        u"SELECT istituto AS nome, citta AS luogo, indirizzo, cap, ca FROM istituti WHERE istituto = ?"_s,
        u"SELECT tribunale AS nome, tribunale AS luogo, indirizzo, cap, ca FROM casellari_giudiziali "
        "WHERE tribunale = ?"_s};
    return db.primaRiga(letture[int(ente)], nome);
}

// A line that is not known stays as the template has it.
void scriviDestinatario(Lettera &lettera, const Registro &registro, Ente ente, const Record &recapito)
{
    // Joins two parts with two spaces, but gives nothing if either is missing: "00100" and "Roma"
    // become "00100  Roma", while a town without its code is left out altogether.
    const auto unite = [](const QString &prima, const QString &seconda) {
        return prima.isEmpty() || seconda.isEmpty() ? QString() : prima + u"  "_s + seconda;
    };
    const QString nome = recapito.testo(u"nome");
    const QString via = recapito.testo(u"indirizzo");
    const QString luogo = unite(recapito.testo(u"cap"), recapito.testo(u"luogo"));
    QStringList righe{u"Spett.le"_s};
    if (ente == Ente::Casellario)
        righe << u"Casellario Giudiziale"_s << u"c/o Tribunale di "_s + nome;
    else
        righe << (ente == Ente::Comune ? u"Comune di "_s + nome : nome);
    // For a Casellario the trainees' letter has street and town on one line, making four lines
    // instead of five. That line is written only if street, code and town are all known.
    righe += ente == Ente::Casellario && registro.praticanti ? QStringList{unite(via, luogo)} : QStringList{via, luogo};
    // An empty line is skipped but still uses up its number, so a missing street does not move the
    // town into the street's field.
    for (int i = 0; i < int(righe.size()); ++i) {
        if (!righe[i].isEmpty())
            lettera.imposta(colonna(u"dest", i), righe[i]);
    }
}

void aggiungiPersona(std::vector<Word::Brano> &brani, const Registro &registro, const Record &persona)
{
    // Adds a label and its value as separate pieces, because only the value is bold, and only for
    // members. An empty value is added too, so its label still appears in the letter.
    const auto dato = [&](const QString &prima, const QString &valore) {
        if (!prima.isEmpty())
            brani.push_back({prima});
        brani.push_back({.testo = valore, .grassetto = !registro.praticanti});
    };
    dato({}, persona.testo(u"cognome") + u' ' + persona.testo(u"nome"));
    dato(uomo(persona) ? u" nato a "_s : u" nata a "_s, persona.testo(u"ds_luogo_nascita"));
    dato(u" il "_s, testoData(persona.data(u"dt_nascita")));
    if (!registro.praticanti) {
        dato(u" e residente a "_s, persona.testo(u"comune"));
        dato(u" in "_s, persona.testo(u"ds_ind_res"));
    }
    dato(registro.praticanti ? u"\nCod. Fiscale "_s : u"\n        cod. fisc. "_s, persona.testo(u"cd_fiscale"));
    brani.push_back({u"\n\n"_s});
}

// Who was registered twice has two checks, and is named once.
void scriviPersone(Lettera &lettera, const Registro &registro, const std::vector<Record> &controlli)
{
    std::vector<Word::Brano> brani;
    QSet<int> elencati;
    for (const Record &controllo : controlli) {
        // The first check of a person wins; details in a later check with the same cd_matr are not
        // used.
        if (const int chiave = controllo.intero(u"cd_matr"); !elencati.contains(chiave)) {
            elencati << chiave;
            aggiungiPersona(brani, registro, controllo);
        }
    }
    // The wording counts people, not checks: two checks of one woman still give "la seguente
    // iscritta". Taking front() needs at least one check, which both public functions see to.
    lettera.imposta(u"testo2"_s, elencati.size() > 1       ? u"i seguenti iscritti"_s
                                 : uomo(controlli.front()) ? u"il seguente iscritto"_s
                                                           : u"la seguente iscritta"_s);
    lettera.documento().scriviDopoSegnalibro(u"iscritti"_s, brani, DocumentoWord::InFondoAlParagrafo);
}

void scriviFirma(Lettera &lettera, const Sessione &sessione, Firma firma)
{
    const auto scrivi = [&](int posto, Firma chi) {
        lettera.imposta(colonna(u"titfirma", posto), CampiEnte::titoloFirmatario(chi));
        lettera.imposta(colonna(u"firma", posto), CampiEnte::esigiFirmatario(sessione, chi));
    };
    // A single signer goes in place 2 and leaves place 1 untouched. When both sign, the secretary
    // takes place 1 and the president place 2.
    const bool inDue = firma == Firma::SegretarioEPresidente;
    if (inDue)
        scrivi(1, Firma::Segretario);
    scrivi(2, inDue ? Firma::Presidente : firma);
}

// What all notices say. Returns the address of the body, when it has one.
std::optional<Record> compila(Lettera &lettera, const Sessione &sessione, const Registro &registro,
                              const Documento &documento, const std::vector<Record> &controlli,
                              std::optional<Firma> firma)
{
    // The aliases are the names of the template's fields. Joining a null gives null in SQL, so
    // COALESCE keeps the town when the code is missing, and trim removes the space left in front.
    lettera.impostaDaSQL(u"SELECT ds_citta AS albo1, ds_ind AS viaalbo, nr_tl_collegio AS telalbo, nr_fax AS faxalbo, "
                         "trim(COALESCE(cd_cap, '') || ' ' || COALESCE(ds_citta, '')) AS capalbo, cd_piva AS cdfisc "
                         "FROM collegio_provinciale"_s);
    // Only the first check is asked for the body, in the column that the document names. If no
    // address is found, the addressee lines are not written and the letter is still made.
    const auto ente = recapito(sessione.db, documento.ente, controlli.front().testo(documento.colonna));
    if (ente)
        scriviDestinatario(lettera, registro, documento.ente, *ente);
    if (registro.praticanti)
        lettera.imposta(u"datacorrente"_s, testoData(sessione.dialogo.oggi()));
    lettera.imposta(u"citta"_s, sessione.collegio.citta);
    lettera.imposta(u"albo2"_s, Luoghi::luogoDelRegistro(sessione));
    lettera.imposta(u"testo1"_s, u"il seguente certificato"_s);
    lettera.imposta(u"albo_reg"_s, registro.praticanti ? u"al registro praticanti"_s : u"all'albo professionale"_s);
    // Without a signer the signature fields are left alone, not blanked.
    if (firma)
        scriviFirma(lettera, sessione, *firma);
    lettera.documento().scriviDopoSegnalibro(
        u"documenti"_s, {{.testo = u"        "_s + documento.descrizione + u'\n', .grassetto = true}},
        DocumentoWord::InFondoAlParagrafo);
    scriviPersone(lettera, registro, controlli);
    return ente;
}

// Fills the fields for one trainee: the name from the check itself, then the personal data and the
// degree from two queries on the same cd_matr.
void scriviPraticante(Lettera &lettera, const Sessione &sessione, const Record &praticante)
{
    lettera.ImpostaFormField(u"nome"_s, praticante.testo(u"nome"));
    lettera.ImpostaFormField(u"cogno"_s, praticante.testo(u"cognome"));
    const int chiave = praticante.intero(u"cd_matr");
    const Condizione dati = Stampe::SQLPrat(sessione).di(chiave);
    lettera.InserisciFormFieldDaSQL(dati.testo, 3, dati.valori);
    const Condizione titolo = Stampe::SQLTitoloStudioPrat().di(chiave);
    lettera.InserisciFormFieldDaSQL(titolo.testo, 1, titolo.valori);

    const bool lui = uomo(praticante);
    // These four fields hold the words that change with the sex, so one template serves both. For
    // a woman they are "della", "Dott.ssa", "a" and "la".
    lettera.ImpostaFormField(u"DelDella"_s, lui ? u"del"_s : u"della"_s);
    lettera.ImpostaFormField(u"DottDottssa"_s, lui ? u"Dott."_s : u"Dott.ssa"_s);
    lettera.ImpostaFormField(u"oa"_s, lui ? u"o"_s : u"a"_s);
    lettera.ImpostaFormField(u"illa"_s, lui ? u"il"_s : u"la"_s);
}

} // namespace

Lettera Autocert::notificaCumulativa(const Sessione &sessione, const Registro &registro, int documento,
                                     const std::vector<Record> &controlli, const QString &protocollo,
                                     std::optional<Firma> firma)
{
    // This has to come before compila, which reads the first check without looking whether there
    // is one.
    esigi(!controlli.empty(), u"Non ci sono notifiche da inviare !"_s, {}, Icona::Informazione,
          QCoreApplication::applicationName());
    Lettera lettera(sessione, registro.documento(documento).modello);
    lettera.imposta(u"protocollo"_s, protocollo);
    lettera.scriviProtocollo(protocollo);
    compila(lettera, sessione, registro, registro.documento(documento), controlli, firma);
    // Only the trainees' letter is protected here; the members' cumulative letter is not, unlike
    // the single notice, which is protected for both registers.
    if (registro.praticanti)
        lettera.documento().proteggi();
    return lettera;
}

Lettera Autocert::notificaSingola(const Sessione &sessione, const Registro &registro, int documento,
                                  const Record &controllo, std::optional<Firma> firma)
{
    Lettera lettera(sessione, registro.documento(documento).modello);
    if (registro.praticanti)
        scriviPraticante(lettera, sessione, controllo);
    // A single notice has no protocol number, so both places where the cumulative one writes it
    // are given an empty value.
    lettera.imposta(u"protocollo"_s, {});
    lettera.scriviProtocollo({});
    // The one check is passed as a list of one, so compila works as it does for many and chooses
    // the singular wording by itself.
    const auto ente = compila(lettera, sessione, registro, registro.documento(documento), {controllo}, firma);
    // This line needs the address that compila found, so it comes after it, and it is left out
    // when there was none.
    if (ente && registro.praticanti)
        lettera.imposta(u"dest5"_s, ente->testo(u"ca"));
    lettera.documento().proteggi();
    return lettera;
}
