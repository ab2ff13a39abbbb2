/*
 * Prints a list of trainees with the groups of data chosen by the user. The rows to print wait in
 * tmp_prat under the name of the workstation; prepara copies the choices onto them and numbers
 * them in the requested order, and stampa then runs the report on those rows alone. Nothing is
 * inserted here, so the rows must be there beforehand.
 */
#include "registers/trainees/print/custom_print.h"

#include "prints/data/report_printing.h"

// The first of each pair is a column name, read from the prospect and written to tmp_prat, so a
// new group needs that column in both. The second is its label.
const std::vector<std::pair<QString, QString>> &StampaPraticanti::gruppi()
{
    static const std::vector<std::pair<QString, QString>> tutti{{u"nominativo"_s, u"Nominativo"_s},
                                                                {u"nascita"_s, u"Data e luogo di nascita"_s},
                                                                {u"sesso"_s, u"Sesso"_s},
                                                                {u"titolo_studio"_s, u"Titolo di studio"_s},
                                                                {u"fiscale"_s, u"Codice fiscale"_s},
                                                                {u"Professionista"_s, u"Dati professionista"_s},
                                                                {u"domicilio"_s, u"Indirizzo domicilio"_s},
                                                                {u"residenza"_s, u"Indirizzo residenza"_s},
                                                                {u"iscrizione"_s, u"Dati iscrizione"_s},
                                                                {u"contribuente"_s, u"Codice contribuente"_s}};
    return tutti;
}

void StampaPraticanti::prepara(const Sessione &sessione, const Record &prospetto, Ordine ordine)
{
    QVariantMap scelte{{u"nome_stampa"_s, prospetto.valore(u"nome_stampa")}};
    for (const auto &[colonna, testo] : gruppi())
        scelte[colonna] = prospetto.valore(colonna);
    // Sorting by postcode follows the address being printed: the domicile if that group is chosen,
    // otherwise the residence.
    const QString cap = prospetto.vero(u"domicilio") ? u"cd_cap_dom, "_s : u"cd_cap_res, "_s;
    const QString come =
        ordine == PerNumero ? u"cd_matr"_s
                            : (ordine == PerCap ? cap : QString()) + u"ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s;

    Transazione transazione(sessione.db);
    sessione.db.aggiorna(u"tmp_prat"_s, scelte, {u"username = ?"_s, {sessione.postazione}});
    // ROW_NUMBER gives 1, 2, 3 and so on in the chosen order, and rowid carries each number back
    // to its row. A row whose matricola has no trainee drops out of the join and keeps its old
    // Progressivo.
    sessione.db.esegui(
        u"UPDATE tmp_prat SET Progressivo = posto FROM (SELECT t.rowid AS riga, "
        "ROW_NUMBER() OVER (ORDER BY %1) AS posto FROM tmp_prat t JOIN praticante ON cd_matr = matricola "
        "WHERE username = ?) WHERE tmp_prat.rowid = riga"_s.arg(come),
        sessione.postazione);
    transazione.conferma();
}

void StampaPraticanti::stampa(const Sessione &sessione, const Record &prospetto, Ordine ordine, bool anteprima,
                              QWidget *padre)
{
    Report report = Stampe::apriElenco(sessione, u"par_prat.rpt"_s, u"P");
    prepara(sessione, prospetto, ordine);
    // The same key as in prepara, so that rows prepared at other workstations stay out of this
    // print.
    report.seleziona({u"{tmp_prat.username} = ?"_s, {sessione.postazione}});
    Stampe::stampa(sessione, report, u"Stampa personalizzata praticanti "_s + prospetto.testo(u"nome_stampa"),
                   anteprima, padre);
}
