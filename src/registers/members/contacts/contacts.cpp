/*
 * Keeps the table of contact columns, turns changed columns into a readable list, and writes them
 * with all that depends on them. The order and names in voci shape the lines that elencoModifiche
 * builds, where testoDi puts words in place of stored codes. salva works in a single transaction:
 * the member's row, the history entries and the trainees' copies of the studio. The last two are
 * given both the record as read and the record read back after the write.
 */
#include "registers/members/contacts/contacts.h"

#include "platform/database/row_update.h"
#include "platform/values/texts.h"
#include "registers/common/codes/code_lists.h"
#include "registers/common/people/further_addresses.h"
#include "registers/common/people/supervisor_copies.h"
#include "registers/common/people/web_flag.h"

namespace {

// What the window calls the codes it keeps.
QString testoDi(const QString &colonna, const QVariant &valore)
{
    // The position in the list is the stored code, so 1 is Studio and 2 is Abitazione. A null
    // counts as 0, "Non impostato". A code beyond the list, such as 5, gives an empty text,
    // because value() does not fail out of range.
    static const QStringList luoghi{u"Non impostato"_s, u"Studio"_s, u"Abitazione"_s};
    static const QStringList mezzi{u"Email"_s, u"Fax"_s, u"Posta"_s};
    if (colonna == u"fl_recapito" || colonna == u"fl_Cartella")
        return luoghi.value(valore.toInt());
    // Null has to be caught first: toInt() would make it 0, and a member with no means chosen
    // would be listed as having chosen Email.
    if (colonna == u"fl_spedizione")
        return valore.isNull() ? QString() : mezzi.value(valore.toInt());
    // The cast makes a negative code enormous, so one comparison shuts out both ends; such codes
    // are shown as plain numbers by the last line.
    if (const auto &stati = Elenchi::statiInvioPec(); colonna == u"cd_ini_pec" && size_t(valore.toInt()) < stati.size())
        return stati[size_t(valore.toInt())].testo;
    return valore.toString();
}

} // namespace

const std::vector<RecapitiIscritto::Voce> &RecapitiIscritto::voci()
{
    // Several columns may share one flag, as the four parts of the studio address do. An entry
    // without a flag keeps nullptr, which readers must test before using it.
    static const std::vector<Voce> voci{
        {u"Invio corrispondenza"_s, u"fl_recapito"_s},
        {u"Spedizione"_s, u"fl_spedizione"_s},
        {u"Invio cartelle esattoriali"_s, u"fl_Cartella"_s},
        {u"Email"_s, u"ds_internet"_s, &Consensi::email},
        {u"Email2"_s, u"ds_internet2"_s, &Consensi::email},
        {u"SitoWeb"_s, u"ds_sitoweb"_s},
        {u"PEC"_s, u"ds_legalmail"_s, &Consensi::pec},
        {u"PEC Reginde"_s, u"ds_legalmail2"_s},
        {u"Stato INI-PEC"_s, u"cd_ini_pec"_s},
        {u"Comprensorio"_s, u"comprensorio"_s},
        {u"Ind Studio"_s, u"ds_ind_studio"_s, &Consensi::studio},
        {u"Comune Studio"_s, u"ds_comune_studio"_s, &Consensi::studio},
        {u"Cap Studio"_s, u"cd_cap_studio"_s, &Consensi::studio},
        {u"Prov Studio"_s, u"cd_sg_prov_studio"_s, &Consensi::studio},
        {u"Tel Studio"_s, u"nr_tl_studio"_s, &Consensi::TelStudio1},
        {u"Tel2 Studio"_s, u"nr_tl_studio2"_s, &Consensi::TelStudio2},
        {u"Tel3 Studio"_s, u"nr_tl_studio3"_s, &Consensi::TelStudio3},
        {u"Fax Studio"_s, u"nr_fax_studio"_s, &Consensi::FaxStudio1},
        {u"Fax2 Studio"_s, u"nr_fax_studio2"_s, &Consensi::FaxStudio2},
        {u"Fax3 Studio"_s, u"nr_fax_studio3"_s, &Consensi::FaxStudio3},
        {u"Ind Res"_s, u"ds_ind_res"_s, &Consensi::residenza},
        {u"Comune Res"_s, u"ds_comune_res"_s, &Consensi::residenza},
        {u"Cap Res"_s, u"cd_cap_res"_s, &Consensi::residenza},
        {u"Prov Res"_s, u"cd_sg_prov_res"_s, &Consensi::residenza},
        {u"Tel Res"_s, u"nr_tl_res"_s, &Consensi::TelRes1},
        {u"Tel2 Res"_s, u"nr_tl_res2"_s, &Consensi::TelRes2},
        {u"Fax Res"_s, u"nr_fax_res"_s, &Consensi::FaxRes1},
        {u"Fax2 Res"_s, u"nr_fax_res2"_s, &Consensi::FaxRes2},
    };
    return voci;
}

QString RecapitiIscritto::elencoModifiche(const Record &letto, const QVariantMap &cambiati)
{
    QString elenco;
    for (const auto &[nome, colonna, consenso] : voci()) {
        if (!cambiati.contains(colonna))
            continue;
        // The old value comes from letto, so the list has to be made before salva replaces that
        // record.
        const QString riga = Testi::testoModifica(nome, testoDi(colonna, letto.valore(colonna)).trimmed(),
                                                  testoDi(colonna, cambiati[colonna]).trimmed());
        elenco += riga.isEmpty() ? QString() : riga + u"\r\n"_s;
    }
    return elenco;
}

int RecapitiIscritto::salva(const Sessione &sessione, Record &letto, const QVariantMap &cambiati,
                            const std::vector<StoricoRecapiti::Variazione> &variazioni)
{
    const int cdMatr = letto.intero(u"cd_matr");
    Transazione transazione(sessione.db);
    aggiornaLetta(sessione.db, u"ragioniere"_s, letto, cambiati, {u"cd_matr = ?"_s, {cdMatr}});
    AltriRecapiti::seguiScelta(sessione.db, u"C"_s, cdMatr, cambiati);
    FlagWeb::imposta(sessione, cdMatr);
    // Read back inside the transaction, so that the history and the trainees get the row as the
    // database now holds it.
    const Record scritto = *sessione.db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
    for (const StoricoRecapiti::Variazione &variazione : variazioni)
        StoricoRecapiti::registra(sessione.db, letto, scritto, variazione);
    const int praticanti = CopieProfessionista::aggiornaStudio(sessione, letto, scritto);
    transazione.conferma();
    // Only after the commit: if a step above throws, the caller still holds the record as it was
    // read.
    letto = scritto;
    return praticanti;
}
