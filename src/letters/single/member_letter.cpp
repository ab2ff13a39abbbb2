/*
 * Fills a letter template for one member and returns the finished Lettera. letteraIscritto loads
 * his row, finds the registration that the letter is about, writes it into that row and bundles
 * the two with the template in a LetteraInCorso. The steps then run one after another on this
 * shared object, and the helpers here add their fields from the row, from the registration or from
 * queries whose column aliases are field names. The order matters, because some fields are written
 * by more than one step and the more particular value has to come last.
 */
#include "letters/single/member_letter.h"

#include "letters/engine/college_fields.h"
#include "platform/values/format.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/places/places.h"
#include "registers/common/status/discipline.h"
#include "registers/common/status/professional_title.h"
#include "registers/common/status/status_conditions.h"

namespace {

// A template field with the word it takes for a man and the word it takes for a woman.
struct Parola
{
    QStringView campo;
    QStringView maschile;
    QStringView femminile;
};
// These go out through imposta, those of ogniCampo through ImpostaFormField, so moving a row to
// the other table changes the call that writes it.
constexpr Parola unCampo[]{{u"sesso", u"Maschio", u"Femmina"},
                           {u"testo1", u"o", u"a"},
                           {u"testo2", u"o", u"a"},
                           {u"testo4", u"o", u"a"},
                           {u"testo5", u"o", u"a"},
                           {u"testo6", u"o", u"a"},
                           {u"testo7", u"il", u"la"},
                           {u"txtgli", u"gli", u"le"},
                           {u"EgrGent", u"Egr.", u"Gent."}};
constexpr Parola ogniCampo[]{{u"Sigsigra", u"Sig.", u"Sig.ra"},
                             {u"txtdal", u"dal", u"dalla"},
                             {u"txtdel", u"del", u"della"},
                             {u"PregGent", u"Preg.mo", u"Gent.ma"},
                             {u"DottDottssa", u"Dott.", u"Dott.ssa"},
                             {u"illa", u"il", u"la"},
                             {u"alalla", u"al", u"alla"},
                             {u"oa", u"o", u"a"}};

// His row as the template's fields call it; "%1" is his title, "%2" the salutation.
const QString persona =
    u"SELECT tribunale.ds_tribunale AS tribunale, %1 AS titolorag, %2 AS saluto, "
    "CASE WHEN upper(substr(%1, 1, 1)) IN ('A','E','I','O','U') THEN 'l''' ELSE 'il' END AS articolo, "
    "r.Settori AS settori, r.ds_nome AS nome, r.ds_cognome AS cogno, r.ds_luogo_nascita AS cittanas, "
    "CASE WHEN substr(r.cd_fiscale, 12, 1) = 'Z' THEN r.cd_sta_nascita ELSE r.cd_sg_prov_nascita END AS ProvStatoNas, "
    "r.cd_sg_prov_nascita AS provnas, r.cd_fiscale AS codfiscale, "
    "strftime('%d%m', r.dt_nascita) || substr(r.dt_nascita, 3, 2) AS icdatanas, r.dt_nascita AS datanas, "
    "r.ds_comune_res AS cittares, r.cd_sg_prov_res AS provres, r.cd_cap_res AS capres, r.ds_ind_res AS viares, "
    "r.ds_comune_studio AS cittastudio, r.cd_sg_prov_studio AS provstudio, r.cd_cap_studio AS capstudio, "
    "r.ds_ind_studio AS viastudio, r.ds_internet AS email, r.ds_legalmail AS pec, "
    "CASE WHEN r.legge818 <> '' THEN 'SI' ELSE 'NO' END AS Sinolegge818, r.legge818, r.Requisiti818 AS "
    "RequisitiLegge818, "
    "r.dt_domanda818 AS DataDomanda818, r.dt_delibera818 AS DataDelibera818, r.dt_modifica818 AS DataModifica818, "
    "r.dt_prima_iscrizione AS dataprimaisc, r.dt_anzianita AS dataanzianita, r.\"Set\" AS sezione "
    "FROM ragioniere r LEFT JOIN tribunale USING (codice_trib) WHERE r.cd_matr = ?"_s;

// The latest application of the kind that led to the present status, decided or not. Until then it has the day of its
// presentation, and no council's.
const QString domanda =
    u"SELECT d.cd_data_pres, IIF(d.st_istruttoria = 'DP', NULL, d.dt_istruttoria) AS dt_istruttoria, d.nr_protocollo, "
    "d.cd_sg_prov_collegio, p.ds_provincia, d.ds_ordine, d.dt_dec_canc FROM tb_domande_rag d "
    "LEFT JOIN tb_italia_prov p ON p.cd_sg_prov = d.cd_sg_prov_collegio WHERE ? IN (d.cd_tipo_domanda, 'DP') "
    "AND COALESCE(d.cd_mot_evento, '') NOT IN ('SO', 'RS') AND d.cd_matr = ? AND d.fl_iscritto_elenco = ? "
    "AND (d.fl_iscritto_elenco OR d.nr_albo = ?) ORDER BY d.dt_istruttoria DESC, d.rowid DESC"_s;

// A cd_sesso other than M, an empty one included, gets the feminine words.
void scriviParole(LetteraInCorso &in)
{
    const bool maschio = in.iscritto.testo(u"cd_sesso") == u"M";
    for (const auto &[campo, maschile, femminile] : unCampo)
        in.lettera.imposta(campo.toString(), (maschio ? maschile : femminile).toString());
    for (const auto &[campo, maschile, femminile] : ogniCampo)
        in.lettera.ImpostaFormField(campo.toString(), (maschio ? maschile : femminile).toString());
}

void scriviDomanda(LetteraInCorso &in)
{
    // The values follow the question marks of the query: status, key, register flag, register
    // number. The number only narrows the search off the Elenco Speciale, since a true
    // fl_iscritto_elenco already satisfies the last condition. A status of DP matches applications
    // of every kind.
    const auto trovata =
        in.sessione.db.primaRiga(domanda, in.dati.stato, in.dati.chiave, in.dati.elencoSpeciale, in.dati.nrAlbo);
    // Without an application the fields keep what they hold; they are not emptied, as
    // scriviTitoloStudio does with its own.
    if (!trovata)
        return;
    const auto giorno = [&](QStringView colonna) { return testoData(trovata->data(colonna)); };
    // Six digits without signs: 9 March 2024 becomes 090324. An application at DP comes back with
    // a null dt_istruttoria, so there is no date to show.
    const QString breve = trovata->data(u"dt_istruttoria").toString(u"ddMMyy"_s);
    in.lettera.ImpostaFormField(u"datadomanda"_s, giorno(u"cd_data_pres"));
    in.lettera.imposta(u"dataconsiglio"_s, giorno(u"dt_istruttoria"));
    in.lettera.imposta(u"dataconsiglio2"_s, breve);
    in.lettera.imposta(u"dataconsiglio3"_s, breve);
    in.lettera.imposta(u"dataconsiglio4"_s, giorno(u"dt_istruttoria"));
    in.lettera.imposta(u"protdomanda"_s, trovata->testo(u"nr_protocollo"));
    in.lettera.ImpostaFormField(u"provtrasf"_s, trovata->testo(u"cd_sg_prov_collegio"));
    in.lettera.ImpostaFormField(u"ordtrasf"_s, trovata->testo(u"ds_provincia"));
    // scriviNotifica selects this same field later, from the application of the notice and with
    // fallbacks of its own.
    if (in.edizione({u"DORVALIS"}))
        in.lettera.ImpostaFormField(u"dsordtrasf"_s, trovata->testo(u"ds_ordine"));
    in.lettera.imposta(u"datadeccanc"_s, giorno(u"dt_dec_canc"));
}

// A notice tells of its own application, whatever has happened to him since.
void scriviNotifica(LetteraInCorso &in)
{
    // Runs after scriviPersona and scriviStato because it selects fields that they write too, such
    // as datadomanda, Motivo and DecorEvento. Missing parts fall away inside the SQL: number 12
    // decided on 5 March 2024 gives "n. 12 del 05/03/2024", and without a number just "del
    // 05/03/2024". Motivo prefers the application's own text, then the listed motive unless it is
    // SO, then "come da delibera".
    in.lettera.ImpostaFormFieldDaSQL(
        u"SELECT d.cd_data_pres AS datadomanda, d.nr_protocollo AS protdomanda, d.dt_istruttoria AS DeliberaEvento, "
        "IIF(d.st_istruttoria IN ('DP', 'O1', 'O2'), '(indicare la seduta)', strftime('%d/%m/%Y', d.dt_istruttoria)) "
        "AS SedutaIscrizione, "
        "COALESCE('n. ' || NULLIF(d.nr_delibera, '') || ' ', '') || strftime('del %d/%m/%Y', d.dt_istruttoria) "
        "AS EstremiDelibera, strftime('%d/%m/%Y', COALESCE(d.dt_dec_canc, d.dt_istruttoria)) AS DecorEvento, "
        "COALESCE(strftime('fino al %d/%m/%Y', d.dt_fine_sosp), 'fino a revoca') AS DurataEvento, "
        "COALESCE(NULLIF(d.ds_motivo, ''), CASE WHEN d.cd_mot_evento <> 'SO' THEN NULLIF(m.ds_mot_evento, '') END, "
        "'come da delibera') AS Motivo, "
        "COALESCE(NULLIF(d.ds_ordine, ''), 'di ' || p.ds_provincia, '(indicare l’Ordine)') AS dsordtrasf "
        "FROM tb_domande_rag d LEFT JOIN tb_italia_prov p ON p.cd_sg_prov = d.cd_sg_prov_collegio "
        "LEFT JOIN motivo_evento m ON m.cd_evento = d.cd_mot_domanda AND m.cd_tip_evento = d.cd_tipo_domanda "
        "AND m.cd_mot_evento = d.cd_mot_evento WHERE d.rowid = ?"_s,
        in.dati.domanda);
}

// On the register that the letter is about, as it is today. A notice speaks of the event that its application led to: a
// passage may be still to come, or he has been registered again since.
Storia::Iscrizione iscrizione(const Sessione &sessione, const DatiLettera &dati)
{
    const Storia storia = Storia::di(sessione, dati.chiave);
    // The status row that the letter's application led to, on the register in question. When there
    // is none the value converts to 0, the search below finds no event with that row, and the
    // registration of today is used instead.
    const qint64 riga =
        sessione.db
            .valore(
                u"SELECT rowid FROM status_ragioniere s WHERE cd_matr = ? AND (cd_evento = 'EL') = ? AND %1 = ?"_s.arg(
                    Stato::domanda(u"s"_s)),
                dati.chiave, dati.elencoSpeciale, dati.domanda)
            .toLongLong();
    const auto suo = std::ranges::find(storia.eventi(), riga, &Storia::Evento::riga);
    return suo == storia.eventi().end() ? storia.iscrizione(dati.elencoSpeciale) : storia.iscrizione(*suo);
}

// The diploma where the profession asks for one, else the degree. Who lacks it has the fields emptied.
void scriviTitoloStudio(LetteraInCorso &in)
{
    const bool diploma = in.edizione({u"PALMERODE", u"LUMERADO", u"TESSAVORNE"});
    // The join starts from a one-row SELECT 1, so there is a result row even when he has no such
    // title; its columns are then null, and that is what empties the fields. A plain query would
    // return nothing and leave old values standing. Of several titles the one with the lowest
    // progressivo counts.
    in.lettera.ImpostaFormFieldDaSQL(
        u"SELECT ds_titolo AS titolostudio, ds_istituto AS luogostudio, data_titolo_studio AS datatitolostudio, "
        "ds_citta AS cittatitolostudio, ds_votazione AS votazionetitolostudio, ds_votazione AS vototitolostudio "
        "FROM (SELECT 1) LEFT JOIN (SELECT r.*, t.ds_titolo FROM titolo_studio_rag r JOIN titolo_studio t USING "
        "(cd_titolo) WHERE r.cd_matr = ? AND t.tipo_studio = ? ORDER BY r.progressivo LIMIT 1)"_s,
        in.dati.chiave, diploma ? u"D"_s : u"L"_s);
}

// An empty elencoAnnesso means the main register, which gets the words for Ravi and the letter A;
// otherwise the annexed list gives its own name and the letter E.
void scriviRegistro(LetteraInCorso &in)
{
    const QString annesso = elencoAnnesso(in.sessione, in.dati.elencoSpeciale, in.iscrizione.sezione.lettera);
    const QString registro = annesso.isEmpty() ? u"Ravi"_s : annesso;
    in.lettera.ImpostaFormField(u"Elencoalbo"_s, annesso.isEmpty() ? u"Ravi Professionale"_s : annesso);
    in.lettera.ImpostaFormField(u"EA"_s, annesso.isEmpty() ? u"A"_s : u"E"_s);
    in.lettera.ImpostaFormField(u"ElencoSpecialeAlbo"_s, registro);
    in.lettera.ImpostaFormField(u"ElencoAlboM"_s, registro.toUpper());
    const Storia::Sezione &seconda = in.iscrizione.seconda;
    in.lettera.ImpostaFormField(u"dataisc"_s, testoData(in.iscrizione.dal));
    // With a second section the field holds both dates, the first section's before the comma and
    // the second's after it.
    in.lettera.ImpostaFormField(u"dataiscsezione"_s,
                                testoData(in.iscrizione.sezione.dal)
                                    + (seconda.lettera.isEmpty() ? QString() : u", "_s + testoData(seconda.dal)));
}

} // namespace

// Calls scriviDomanda, scriviTitoloStudio and scriviRegistro after its own fields. One reading of
// today serves the date fields and the disciplinary record, so they cannot disagree around
// midnight.
void scriviPersona(LetteraInCorso &in)
{
    const QDate oggi = in.sessione.dialogo.oggi();
    in.lettera.ImpostaFormField(u"datacorrente"_s, testoData(oggi));
    in.lettera.ImpostaFormField(u"DataOdierna"_s, testoData(oggi));
    in.lettera.imposta(u"annocorrente"_s, oggi.toString(u"yy"_s));
    in.lettera.imposta(u"conalbo"_s, Luoghi::luogoDelRegistro(in.sessione));
    in.lettera.ImpostaFormField(u"citta"_s, in.sessione.collegio.citta);
    scriviParole(in);

    const QString nome = in.iscritto.testo(u"ds_cognome") + u' ' + in.iscritto.testo(u"ds_nome");
    in.lettera.ImpostaFormField(u"Provvedimenti"_s, Disciplina::scheda(in.sessione, in.dati.chiave, nome, oggi).testo);
    // Two kinds of marks are filled here: %1 and %2 become SQL expressions, while the question
    // mark is bound to the key. The %d and %m of strftime survive because QString::arg replaces
    // only a percent sign followed by a number. A title that begins with A, for one, makes
    // articolo "l'" instead of "il".
    in.lettera.ImpostaFormFieldDaSQL(persona.arg(sqlTitoloOnorifico(u"r"), sqlSalutoConTitolo(u"r")), in.dati.chiave);
    const auto [via, civico] = Luoghi::separaIndirizzoCivico(in.iscritto.testo(u"ds_ind_res"));
    in.lettera.ImpostaFormField(u"vianocivres"_s, via);
    in.lettera.ImpostaFormField(u"nrcivres"_s, civico);
    // A living member's field is not touched, so the template or an earlier step decides what
    // stands there.
    if (const QDate decesso = in.iscritto.data(u"dt_decesso"); decesso.isValid())
        in.lettera.ImpostaFormField(u"datadecesso"_s, testoData(decesso));
    // Only the last two digits of the year: 2011 gives 11.
    if (const QDate delibera = in.iscritto.data(u"dt_delibera818"); delibera.isValid())
        in.lettera.ImpostaFormField(u"DataDelibera818YY"_s, delibera.toString(u"yy"_s));
    if (in.edizione({u"LUMERADO"}))
        in.lettera.ImpostaFormField(u"SinoCtg"_s, in.iscritto.vero(u"fl_ctg") ? u"SI"_s : u"NO"_s);
    // With true the qualifications stand on separate lines, without the closing space of the
    // one-line form.
    in.lettera.ImpostaFormField(u"Abilitazione328"_s, testoAbilitazione328(in.sessione.db, in.dati.chiave, true));
    in.lettera.InserisciFormFieldRecapito(u"C"_s, in.dati.chiave);
    in.lettera.ImpostaFormField(u"comunecommi"_s, in.dati.commissione.comune);
    in.lettera.ImpostaFormField(u"dataconsigliocommi"_s, testoData(in.dati.commissione.consiglio));
    scriviDomanda(in);
    scriviTitoloStudio(in);
    scriviRegistro(in);
    in.lettera.InserisciFormFieldTitoliStudio(in.dati.chiave);
}

Lettera letteraIscritto(const Sessione &sessione, const DatiLettera &dati)
{
    auto iscritto = sessione.db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, dati.chiave);
    // The row can have gone since the letter was asked for. This stops before the template is
    // opened.
    if (!iscritto)
        throw Errore(u"L'iscritto non è più in archivio."_s);
    const Storia::Iscrizione sua = iscrizione(sessione, dati);
    // Has to come before the next statement, which copies the row into the LetteraInCorso. From
    // then on the steps read the section and numbers of the letter's registration from
    // in.iscritto. Queries on ragioniere itself, such as persona, still read the stored row.
    sua.scriviIn(*iscritto, dati.elencoSpeciale);
    LetteraInCorso in{sessione, dati, Lettera(sessione, dati.modello), *iscritto, sua};
    // copiaRighe comes first so that the more particular steps can replace what it wrote, and
    // scriviNotifica follows scriviStato because both write Motivo, DecorEvento and
    // DeliberaEvento. The closure holds in by reference and must not outlive this function.
    const auto passi = [&] {
        copiaRighe(in);
        CampiEnte::scriviIntestazione(in.lettera, sessione);
        in.lettera.scriviProtocollo(dati.protocollo);
        scriviPersona(in);
        scriviNumeri(in);
        scriviQualifiche(in);
        scriviStato(in);
        scriviNotifica(in);
        // The signature is optional, and it is dereferenced only when there is one.
        if (dati.firma)
            CampiEnte::scriviFirma(in.lettera, sessione, *dati.firma);
    };
    in.lettera.compila(passi, u"CompilaLetteraIscritto"_s);
    // A member of a local object is copied on return, not moved, so Lettera has to stay copyable.
    return in.lettera;
}
