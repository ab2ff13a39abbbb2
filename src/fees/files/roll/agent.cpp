/*
 * Gathers what the windows show of the tax collector, and checks the municipalities in the
 * addresses of members and trainees. Esattoria::leggi fills a struct of ready texts from the
 * tables. The two checks load the known municipalities once into a ComuniEsattoria, then build a
 * row for each registered person, which verifica supplies with municipalities. The cells of a row
 * have no names, so their order is an agreement with the grid that shows them. The database is
 * only read.
 */
#include "fees/files/roll/agent.h"

namespace Quote {

namespace {

const QLocale italiano(QLocale::Italian, QLocale::Italy);

// Older rates are in lire, without decimals.
QString compenso(const Record &compensi, const QString &colonna)
{
    // The plain column wins even if the one in euro is filled too: 25000 becomes 25.000, with no
    // currency sign.
    if (!compensi.nullo(colonna))
        return italiano.toString(compensi.euro(colonna).importo(), 'f', 0);
    // ip_min_ruoli leads to ip_min_ruoliEuro. If both are null the text is empty.
    const QString inEuro = colonna + u"Euro"_s;
    return compensi.nullo(inEuro) ? QString() : compensi.euro(inEuro).conSimbolo();
}

// Holds tb_comune in memory by code and by name, so that checking a person costs no query. Names
// are kept in capitals and compared so, which makes case irrelevant.
class ComuniEsattoria
{
public:
    explicit ComuniEsattoria(Database &db)
    {
        for (const Riga &riga : db.righe(u"SELECT cd_comune, ds_comune FROM tb_comune"_s)) {
            m_perCodice.insert(riga.testo(0), riga.testo(1));
            m_nomi.insert(riga.testo(1).toUpper());
        }
    }

    // The result has the size and order of the input, as the callers pick from it by position. Two
    // known names come back as they are; a known and an unknown one come back as an empty text and
    // the unknown name, so that the doubtful one stands out.
    QStringList verifica(const QStringList &comuni) const
    {
        QStringList esiti;
        for (const QString &comune : comuni)
            esiti << VerificaComune(comune);
        return std::ranges::all_of(esiti, &QString::isEmpty) ? comuni : esiti;
    }

private:
    // An empty answer means a known name. A number is taken for a code and answered with its
    // municipality or "Non trovato", and a blank text is looked up in the same way. Codes must
    // match as text, leading zeros included: 039014 is not 39014.
    QString VerificaComune(const QString &comune) const
    {
        bool codice = false;
        comune.toLongLong(&codice);
        if (codice || comune.trimmed().isEmpty())
            return m_perCodice.value(comune, u"Non trovato"_s);
        return m_nomi.contains(comune.toUpper()) ? QString() : comune;
    }

    QHash<QString, QString> m_perCodice;
    QSet<QString> m_nomi;
};

QString nominativo(const Riga &persona)
{
    return persona.testo(u"ds_cognome") + u' ' + persona.testo(u"ds_nome");
}

// A municipality that verifica left out takes its province with it, or the province would stand
// alone in the row.
QString provinciaDi(const QString &comune, const Riga &persona, QStringView colonna)
{
    return comune.isEmpty() ? QString() : persona.testo(colonna);
}

} // namespace

Esattoria Esattoria::leggi(const Sessione &sessione)
{
    Database &db = sessione.db;
    const int concessione = sessione.collegio.cdConcessione;
    Esattoria dati;
    // The values follow the order of the fields in Esattoria. The assignment replaces the whole
    // struct and empties the fields not named, so it must come before the rates and codes are
    // filled.
    if (const auto riga = db.primaRiga(u"SELECT cd_concessione, ds_concessionario, ds_indirizzo, cd_cap, ds_comune, "
                                       "cd_sg_prov FROM concessionario JOIN tb_comune USING (cd_comune) "
                                       "WHERE cd_concessione = ?"_s,
                                       concessione))
        dati = {riga->testo(0), riga->testo(1), riga->testo(2), riga->testo(3), riga->testo(4), riga->testo(5)};
    if (const auto compensi = db.primaRiga(u"SELECT * FROM tb_compenso WHERE cd_concessione = ?"_s, concessione)) {
        // The rate is stored as a fraction: 0.0125 is shown as 1,25%.
        if (!compensi->nullo(u"vl_ali_ruoli"))
            dati.aliquota = italiano.toString(compensi->reale(u"vl_ali_ruoli") * 100, 'f', 2) + u'%';
        dati.minimo = compenso(*compensi, u"ip_min_ruoli"_s);
        dati.massimo = compenso(*compensi, u"ip_max_ruoli"_s);
    }
    const QString codice =
        db.valore(u"SELECT cd_comune FROM tb_comune WHERE ds_comune = ?"_s, sessione.collegio.citta).toString();
    // The first three characters are the province, the last three the municipality: 039014 gives
    // 039 and 014. A city that tb_comune lacks leaves both empty.
    dati.codiceProvincia = codice.left(3);
    dati.codiceEsattoria = codice.right(3);
    return dati;
}

QList<QVariantList> controllaComuniIscritti(const Sessione &sessione)
{
    const ComuniEsattoria noti(sessione.db);
    QList<QVariantList> righe;
    for (const Riga &iscritto :
         sessione.db.righe(u"SELECT cd_matr, ds_cognome, ds_nome, ds_comune_studio, cd_sg_prov_studio, ds_comune_res, "
                           "cd_sg_prov_res, fl_Cartella FROM ragioniere WHERE cd_stato_attuale = 'IS' "
                           "ORDER BY ds_cognome, ds_nome"_s)) {
        const QStringList comuni =
            noti.verifica({iscritto.testo(u"ds_comune_studio"), iscritto.testo(u"ds_comune_res")});
        // Any flag other than 1 counts as residence here; for trainees any other than 1 and 2
        // counts as domicile.
        const QString cartella =
            iscritto.intero(u"fl_Cartella") == 1 ? u"Presso lo Studio"_s : u"Presso la Residenza"_s;
        // Twelve cells, in the order of colonneControllo(false). The empty ones hold the place of
        // columns that are hidden for members.
        righe << QVariantList{iscritto.intero(u"cd_matr"),
                              sessione.edizione.professione,
                              nominativo(iscritto),
                              {},
                              {},
                              {},
                              {},
                              cartella,
                              comuni[0],
                              provinciaDi(comuni[0], iscritto, u"cd_sg_prov_studio"),
                              comuni[1],
                              provinciaDi(comuni[1], iscritto, u"cd_sg_prov_res")};
    }
    return righe;
}

QList<QVariantList> controllaComuniPraticanti(Database &db)
{
    const QMap<int, QString> cartelle{{1, u"Presso lo Studio"_s}, {2, u"Presso la Residenza"_s}};
    const ComuniEsattoria noti(db);
    QList<QVariantList> righe;
    for (const Riga &praticante :
         db.righe(u"SELECT cd_matr, ds_cognome, ds_nome, codice_contribuente, cd_provincia, fl_cartella_pr, "
                  "ds_comune_prof, ds_prov_prof, ds_com_res, ds_com_dom, ds_prov_dom FROM praticante "
                  "WHERE cd_stato_corr = 'IS' ORDER BY ds_cognome, ds_nome"_s)) {
        const QStringList comuni = noti.verifica(
            {praticante.testo(u"ds_comune_prof"), praticante.testo(u"ds_com_res"), praticante.testo(u"ds_com_dom")});
        const QString cartella = cartelle.value(praticante.intero(u"fl_cartella_pr"), u"Presso il Domicilio"_s);
        // Thirteen cells, in the order of colonneControllo(true): the domicile is one more than
        // members have, and the last province is its own.
        righe << QVariantList{praticante.intero(u"cd_matr"),
                              u"Praticante"_s,
                              nominativo(praticante),
                              praticante.testo(u"codice_contribuente"),
                              praticante.testo(u"cd_provincia"),
                              {},
                              {},
                              cartella,
                              comuni[0],
                              provinciaDi(comuni[0], praticante, u"ds_prov_prof"),
                              comuni[1],
                              comuni[2],
                              provinciaDi(comuni[2], praticante, u"ds_prov_dom")};
    }
    return righe;
}

} // namespace Quote
