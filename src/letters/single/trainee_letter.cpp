/*
 * Composes the letter to a trainee from his row in praticante, his events, his applications, the
 * professional he trains with and his study titles. letteraPraticante loads the row and hands it
 * to a LetteraPraticante, whose componi runs the steps on a single Lettera. Broad list queries go
 * first, single fields after them, the signature last. Some fields are written by more than one
 * step, as with ordineprof, so moving a step can change the letter. The edition decides on some
 * queries and fields.
 */
#include "letters/engine/college_fields.h"
#include "letters/engine/standing.h"
#include "letters/single/trainee_lists.h"
#include "platform/values/format.h"
#include "prints/data/print_query.h"
#include "prints/data/trainee_queries.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/people/person_class.h"
#include "registers/common/status/traineeship.h"
#include "registers/trainees/dates/report_due.h"

namespace {

// "%1" is the start of his practice, "%2" his title, "%3" the salutation.
const QString persona =
    u"SELECT ds_nome || ' ' || ds_cognome AS ragioniere, ds_cognome AS cogno, ds_nome AS nome, ds_luogo_nascita AS "
    "cittanas, cd_prov_nascita AS provnas, dt_nascita AS datanas, ds_com_res AS cittares, cd_prov_res AS provres, "
    "cd_cap_res AS capres, ds_ind_res AS viares, cd_fiscale AS codfiscale, ds_internet AS email, ds_internet AS "
    "emailprat, ds_legalmail AS pec, ds_legalmail AS pecprat, dt_iscrizione AS dtiscrizione, dt_iscrizione AS dataisc, "
    "%1 AS dtiniziopratica, %2 AS titolorag, %3 AS saluto, "
    "dt_fine_pratica AS finepratica, nr_libretto AS libretto, dt_libretto AS conslibretto, "
    "dt_certfineprat AS certfineprat, dt_dom_certfineprat AS dtdomcertfp, dt_prot_certfineprat AS dtprotcertfp, "
    "nr_prot_certfineprat AS protcertfp, dt_consfineprat AS consfineprat, ds_cognome_prof AS cognoprof, "
    "ds_nome_prof AS nomeprof, ds_comune_prof AS cittaprof, ds_prov_prof AS provprof, ds_cap_prof AS capprof, "
    "ds_ind_studio_prof AS viaprof, ds_tel_prof AS telprof FROM praticante WHERE cd_matr = ?"_s;

// The steps of a letter to a trainee, in the order in which they run: a later one may replace what an earlier one
// wrote.
class LetteraPraticante
{
public:
    // Keeps references to sessione and dati, which must outlive the object; the row is copied.
    // letteraPraticante meets this by composing within one expression.
    LetteraPraticante(const Sessione &sessione, const DatiLettera &dati, const Record &praticante)
        : m_sessione(sessione),
          m_db(sessione.db),
          m_dati(dati),
          m_praticante(praticante),
          m_lettera(sessione, dati.modello)
    {
    }

    Lettera componi();

private:
    bool edizione(std::initializer_list<QStringView> codici) const { return m_sessione.edizione.e(codici); }
    // Text of a column from the row read once at the start; no new query.
    QString suo(QStringView colonna) const { return m_praticante.testo(colonna); }
    void scrivi(const QString &campo, const QString &valore) { m_lettera.ImpostaFormField(campo, valore); }

    void scriviElenchi();
    void CompilaCampiPraticante();
    void scriviStato();
    void scriviNumeri();
    void scriviSezioneProfessionista();
    void scriviProfessionista();
    void scriviScadenze();
    void scriviUltimoTitolo();
    void scriviRecapito();

    const Sessione &m_sessione;
    Database &m_db;
    const DatiLettera &m_dati;
    const Record m_praticante;
    Lettera m_lettera;
};

Lettera LetteraPraticante::componi()
{
    // Without form fields nothing is filled in, not even the lists that could go to a bookmark or
    // the signature.
    if (m_lettera.documento().campi().isEmpty())
        return m_lettera;
    const int cdMatr = m_dati.chiave;
    scriviElenchi();
    CampiEnte::scriviCariche(m_lettera, m_sessione, m_dati.firma, 1);
    CompilaCampiPraticante();
    m_lettera.ScriviFormField(u"NotePrat"_s, suo(u"ds_note"));
    // The subquery finds the rowid of the last event of kind Tirocinio::libretto, and its "?"
    // takes the trainee's key.
    m_lettera.impostaDaSQL(u"SELECT dt_evento AS dtlibretto, nr_protocollo AS nrlibretto FROM status_praticante "
                           "WHERE rowid = "_s
                               + Tirocinio::sqlUltimoEvento(u"?"_s, Tirocinio::libretto),
                           cdMatr);
    scriviScadenze();
    scriviUltimoTitolo();
    m_lettera.impostaDaSQL(
        u"SELECT dt_evento AS datafineprat FROM stato_attuale_prat WHERE cd_matr = ? AND cd_tip_evento = 'FP'"_s,
        cdMatr);
    scriviRecapito();
    ElenchiPraticante::scrivi(m_lettera, m_sessione, cdMatr);
    if (m_dati.firma)
        CampiEnte::scriviFirmaETitolo(m_lettera, m_sessione, *m_dati.firma);
    return m_lettera;
}

void LetteraPraticante::scriviElenchi()
{
    using namespace Stampe;
    const int cdMatr = m_dati.chiave;
    // The trainee's key travels with the protocol number of the application behind this letter,
    // for the queries that take chi.
    const Praticante chi{cdMatr,
                         m_db.valore(u"SELECT nr_protocollo FROM tb_domande_prat WHERE rowid = ?"_s, m_dati.domanda)};
    // Keeps a query's text and its bound values together; copie is passed on and is 1 unless
    // given.
    const auto inserisci = [this](const Condizione &sql, int copie = 1) {
        m_lettera.InserisciFormFieldDaSQL(sql.testo, copie, sql.valori);
    };
    inserisci(SQLRipresaPrat(chi), 2);
    inserisci(SQLInterruzionePrat(chi));
    inserisci(SQLProfPraticante(m_sessione, cdMatr), 2);
    inserisci(SQLProfPraticanteIscritto(m_sessione, cdMatr), 2);
    if (edizione({u"COLLEGIO", u"KELVANTO", u"DORVALIS"}))
        inserisci(SQLGazzettaProfPrat(cdMatr), 2);
    inserisci(SQLRelazioniPrat(m_sessione.edizione, chi));
    inserisci(SQLDatiPrat(cdMatr), 2);
    inserisci(SQLCambiProfPrat(cdMatr), 2);
    inserisci(SQLIscrizionePrat(chi));
    inserisci(SQLDomandaIscrPrat(chi), 3);
    inserisci(SQLIndirizziPraticante(cdMatr));
    inserisci(SQLCancellazionePrat(chi));
    inserisci(SQLDomandaCancellazionePrat(chi), 3);
    inserisci(SQLFinePraticaPrat(chi), 3);
    inserisci({u"SELECT cd_sg_prov AS ProvAlbo, ? AS NomeAlbo, ds_citta AS CittaAlbo FROM collegio_provinciale"_s,
               {m_sessione.collegio.nome}});
    inserisci(SQLControlliPrat(cdMatr), 3);
    m_lettera.InserisciFormFieldCambiStudio(cdMatr);
    if (edizione({u"DORVALIS"}))
        inserisci(SQLEventoBAPrat(chi), 2);
}

void LetteraPraticante::CompilaCampiPraticante()
{
    const int cdMatr = m_dati.chiave;
    const QDate oggi = m_sessione.dialogo.oggi();
    scrivi(u"datacorrente"_s, testoData(oggi));
    // Two digits only: 2031 gives "31".
    scrivi(u"annocorrente"_s, oggi.toString(u"yy"_s));
    m_lettera.scriviProtocollo(m_dati.protocollo);
    m_lettera.InserisciFormFieldSaluti(suo(u"cd_sesso"));
    CampiEnte::scriviIntestazione(m_lettera, m_sessione);
    // The college's city goes to three fields. For ordineprof it is a starting value, which
    // scriviSezioneProfessionista replaces in some editions when the professional is not of class
    // C.
    m_lettera.ImpostaFormFieldDaSQL(
        u"SELECT ds_citta AS citta, ds_citta AS collegio, ds_citta AS ordineprof, cd_sg_prov AS provalbo, "
        "ds_nome_pres AS nomepres, ds_cognome_pres AS cognopres FROM collegio_provinciale"_s);
    // The arguments follow "%1", "%2" and "%3" in persona. That query gives its table no alias, so
    // the expressions are built on the table's own name.
    m_lettera.ImpostaFormFieldDaSQL(persona.arg(Tirocinio::sqlInizio(u"praticante"_s),
                                                sqlTitoloOnorifico(u"praticante"), sqlSalutoConTitolo(u"praticante")),
                                    cdMatr);
    m_lettera.imposta(u"telres"_s, suo(u"ds_tel_res"));
    m_lettera.imposta(u"telres2"_s, suo(u"ds_tel_res2"));
    if (edizione({u"DORVALIS"})) {
        scrivi(u"dtlaureaspec"_s, testoData(m_praticante.data(u"dt_laureaspec")));
        scrivi(u"dtlaureatriennale"_s, testoData(m_praticante.data(u"dt_laureatriennale")));
    }
    scriviStato();
    scriviNumeri();
    // Must follow the college query, or ordineprof would go back to the college's city.
    if (edizione({u"DORVALIS", u"MERIDANT"}))
        scriviSezioneProfessionista();
    scriviProfessionista();
}

void LetteraPraticante::scriviStato()
{
    const int cdMatr = m_dati.chiave;
    const auto stato = StatoPraticante::leggi(m_db, cdMatr);
    scrivi(u"stato"_s, stato.testo);
    scrivi(u"statodata"_s, testoData(stato.decorrenza));
    scrivi(u"statodelibera"_s, testoData(stato.delibera));
    // Both fields take the same day; without an event they stay as they were.
    if (stato.evento) {
        scrivi(u"delibera"_s, testoData(*stato.evento));
        scrivi(u"dtcancellazione"_s, testoData(*stato.evento));
    }
    // The "?" stands for the trainee's key inside the subquery and is bound by both queries that
    // use it.
    const auto ultimo = [](const QString &quale) { return Tirocinio::sqlUltimoEvento(u"?"_s, quale); };
    m_lettera.ImpostaFormFieldDaSQL(u"SELECT dt_evento AS datainterruzione FROM status_praticante WHERE rowid = "_s
                                        + ultimo(Tirocinio::interruzione),
                                    cdMatr);
    m_lettera.ImpostaFormFieldDaSQL(u"SELECT dt_evento AS dataripresa FROM status_praticante WHERE rowid = "_s
                                        + ultimo(u"cd_tip_evento = 'IS' AND cd_mot_evento = 'RI'"_s),
                                    cdMatr);
    // Its notice overwrites what was decided.
    const QString decisa = u"IIF(st_istruttoria <> 'NS', st_istruttoria, IIF(cd_mot_evento IN ('IN', 'RI', 'PD', 'RD', "
                           "'FP'), cd_mot_evento, cd_tipo_domanda))"_s;
    // The application of this letter sorts first by rowid = ?2; failing that, the latest one
    // decided with the trainee's current state is taken. The decided code is st_istruttoria unless
    // that is NS: NS with motive RI counts as RI, NS with a motive outside the list counts as
    // cd_tipo_domanda. The placeholders are numbered because ?2 is used twice.
    m_lettera.ImpostaFormFieldDaSQL(
        u"SELECT cd_data_pres AS datadomanda, dt_istruttoria AS dataconsiglio, dt_dec_canc AS datadeccanc, "
        "cd_sg_prov_collegio AS provtrasf%1 FROM tb_domande_prat WHERE nr_collegio = ?1 AND (rowid = ?2 OR "
        "%2 = ?3) ORDER BY rowid = ?2 DESC, dt_istruttoria DESC"_s.arg(
            edizione({u"MERIDANT"}) ? u", ds_ordine AS ordtrasf"_s : QString(), decisa),
        cdMatr, m_dati.domanda, suo(u"cd_stato_corr"));
}

void LetteraPraticante::scriviNumeri()
{
    const bool perSezione = m_sessione.edizione.praticantiPerSezione;
    const QString sezione = suo(u"sezione");
    const QString chiave = m_dati.chiave > 0 ? suo(u"cd_matr") : QString(); // an applicant's is no number to tell him
    // By section, number 12 in section A reads "12 A"; otherwise key 345 reads "345 " and an
    // applicant's is a lone blank.
    const QString numero = perSezione ? suo(u"nr_sezione") + u' ' + sezione : chiave + u' ';
    scrivi(u"numero"_s, numero);
    scrivi(u"nalbo"_s, numero);
    if (!perSezione)
        return;
    scrivi(u"nrsezione"_s, suo(u"nr_sezione"));
    scrivi(u"sezione"_s, sezione);
    scrivi(u"SezioneX"_s, sezione);
    // Any other section, empty included, leaves the written-out titles alone.
    if (sezione != u"A" && sezione != u"B")
        return;
    const QString tirocinanti = sezione == u"A" ? u"Tirocinanti Commercialisti"_s : u"Tirocinanti Esperti Contabili"_s;
    scrivi(u"txtsezione"_s, tirocinanti);
    scrivi(u"SezioneXEsteso"_s, tirocinanti);
    scrivi(u"titsezione"_s, sezione == u"A" ? u"Dottore Commercialista"_s : u"Esperto Contabile"_s);
}

void LetteraPraticante::scriviSezioneProfessionista()
{
    const QString sezione = suo(u"sezione_prof");
    scrivi(u"nrsezioneprof"_s, suo(u"nr_sezione_prof"));
    scrivi(u"sezioneprof"_s, sezione);
    if (sezione == u"A" || sezione == u"B")
        scrivi(u"SezioneProfXE"_s, sezione == u"A" ? u"Commercialisti"_s : u"Esperti Contabili"_s);
    // Only a professional of class C is looked up in ragioniere; for the rest the order recorded
    // with the trainee is written and the step ends.
    if (suo(u"cd_classe_prof") != u"C")
        return scrivi(u"ordineprof"_s, suo(u"ds_ordine_prof"));
    const auto iscritto = m_db.primaRiga(u"SELECT * FROM ragioniere WHERE NOT fl_iscritto_elenco AND cd_matr = ?"_s,
                                         m_praticante.valore(u"cd_matr_prof"));
    // There is no row either when fl_iscritto_elenco is set; the fields below then keep their
    // values.
    if (!iscritto)
        return;
    scrivi(u"anzianitaprof"_s, testoData(iscritto->data(u"dt_anzianita")));
    if (iscritto->vero(u"fl_revisore_conta"))
        scrivi(u"revisore"_s, ElenchiPraticante::revisore(*iscritto, u" del "_s));
    // An empty profession is not written, so it cannot blank titoloprof.
    if (const QString titolo = professioneDi(iscritto->testo(u"settori")); !titolo.isEmpty())
        scrivi(u"titoloprof"_s, titolo);
}

// From his own record, as a member or as an external person.
void LetteraPraticante::scriviProfessionista()
{
    if (suo(u"cd_classe_prof").isEmpty())
        return;
    // The class picks the table, and the condition is shared by both queries below. The alias p is
    // the one sqlTitoloOnorifico is given.
    const Condizione dove{tabellaPersona(suo(u"cd_classe_prof")).nome + u" p WHERE cd_matr = ?"_s,
                          {m_praticante.valore(u"cd_matr_prof")}};
    // Reads the sex for the salutation and at the same time shows whether the record exists.
    const auto sesso = m_db.primaRiga(u"SELECT cd_sesso FROM "_s + dove.testo, dove.valori);
    if (!sesso)
        return;
    m_lettera.ImpostaFormFieldDaSQL(
        u"SELECT %1 AS titoloragprof, "
        "ds_luogo_nascita AS cittanasprof, cd_sg_prov_nascita AS provnasprof, dt_nascita AS datanasprof, cd_fiscale AS "
        "codfiscaleprof, ds_internet AS emailprof, ds_legalmail AS pecprof, dt_iscrizione AS iscrprof FROM "_s.arg(
            sqlTitoloOnorifico(u"p"))
            + dove.testo,
        dove.valori);
    // "Prof" sets these salutations apart from the trainee's own, written earlier without it.
    m_lettera.InserisciFormFieldSaluti(sesso->testo(0), u"Prof"_s);
}

// Fields are numbered from 1 in the order of the dates: scadenza1, scadenza2.
void LetteraPraticante::scriviScadenze()
{
    int numero = 0;
    for (const QDate scadenza : Tirocinio::scadenzeDelBiennio(m_sessione, m_dati.chiave)) {
        const QString campo = u"scadenza%1"_s.arg(++numero);
        const QString giorno = testoData(scadenza);
        m_lettera.imposta(campo, giorno);
        // The twin field, scadenza1a for scadenza1, is filled only where the template has the
        // first.
        if (m_lettera.documento().campo(campo) >= 0)
            m_lettera.imposta(campo + u'a', giorno);
    }
}

void LetteraPraticante::scriviUltimoTitolo()
{
    // The day of a title is a free text, often a year alone.
    const QString ultimo =
        u" FROM titolo_studio_prat p LEFT JOIN titolo_studio t USING (cd_titolo) LEFT JOIN tb_lauree l ON l.codice = "
        "t.codice_classe WHERE cd_matr = ? ORDER BY COALESCE(%1, data_titolo_studio) DESC"_s.arg(
            Espressioni::dataInTesto(u"data_titolo_studio"));
    // The first row of ultimo is wanted, the most recent title. The joins are outer, so a title
    // missing from the tables of titles or degree classes still fills its other fields.
    m_lettera.impostaDaSQL(u"SELECT ds_titolo AS titolostudio, ds_titolo AS titolostudio2, ds_istituto AS luogostudio, "
                           "ds_istituto AS istitutostudio, data_titolo_studio AS datastudio, ds_citta AS cittastudio, "
                           "ds_votazione AS votazione, codice_classe AS classestudio, NomeClasse AS denominazione"_s
                               + ultimo,
                           m_dati.chiave);
    // The same tail again, to get the kind of that title.
    const auto titolo = m_db.primaRiga(u"SELECT t.tipo_studio, ds_titolo"_s + ultimo, m_dati.chiave);
    // Kind L with title "Economia" gives "Laurea in Economia"; a kind that tipoStudio does not
    // know leaves the field alone.
    if (const QString tipo = titolo ? ElenchiPraticante::tipoStudio(titolo->testo(0)) : QString(); !tipo.isEmpty())
        m_lettera.imposta(u"titstudionome"_s, tipo + titolo->testo(1));
}

void LetteraPraticante::scriviRecapito()
{
    const auto indirizzo = IndirizzoPostale::di(m_db, u"P"_s, m_dati.chiave);
    // The "c/o" is left off when there is no name to put after it, or when the address is of type
    // Altro, whose text is used as it stands.
    const bool comeScritto = indirizzo.presso.isEmpty() || indirizzo.tipo == IndirizzoPostale::Altro;
    m_lettera.InserisciFormFieldRecapito(u"P"_s, m_dati.chiave);
    m_lettera.imposta(u"pressocorr"_s, comeScritto ? indirizzo.presso : u"c/o "_s + indirizzo.presso);
}

} // namespace

Lettera letteraPraticante(const Sessione &sessione, const DatiLettera &dati)
{
    const auto praticante = sessione.db.primaRiga(u"SELECT * FROM praticante WHERE cd_matr = ?"_s, dati.chiave);
    // Has to stop here when no row was found, since the next line dereferences praticante.
    esigi(praticante.has_value(), u"Il praticante non è in archivio!"_s);
    return LetteraPraticante(sessione, dati, *praticante).componi();
}
