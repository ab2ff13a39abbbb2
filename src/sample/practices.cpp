#include "sample/site.h"

namespace {

// Every third one is a company, registered in turn; the last company has only applied.
void aggiungiEventi(Cantiere &cantiere, int gruppo, int quanti)
{
    Database &db = cantiere.db;
    const int numero = gruppo / 3 + 1;
    const bool iscritta = gruppo + 3 <= quanti;
    const QDate domanda = cantiere.misura.oggi.addDays(-60 - 3000LL * (quanti - gruppo) / quanti);
    db.esegui(u"INSERT INTO associati_status (cd_gruppo, cd_iter, Progressivo, cd_evento, cd_motivo, dt_evento, "
              "fl_allegato1, fl_allegato2, nr_sezione, cd_ordine_collegio, cd_ordine_collegio_iter_ext) "
              "VALUES (?, 1, 1, 'DI', 'IS', ?, 1, 1, 0, 0, 0)"_s,
              gruppo, domanda);
    db.esegui(
        u"UPDATE associati SET fl_domanda = 1, cd_iter = 1, ds_descrizione = ds_descrizione || ' S.T.P.' WHERE cd_gruppo = ?"_s,
        gruppo);
    if (!iscritta)
        return;
    db.esegui(u"INSERT INTO associati_status (cd_gruppo, cd_iter, Progressivo, cd_evento, cd_motivo, dt_evento, "
              "dt_delibera, nr_sezione, cd_ordine_collegio, cd_ordine_collegio_iter_ext) "
              "VALUES (?1, 1, 2, 'IS', 'IS', ?2, ?2, ?3, 0, 0)"_s,
              gruppo, domanda.addDays(25), numero);
    db.esegui(
        u"UPDATE associati SET fl_domanda = 0, cd_stato_attuale = 'IS', dt_iscrizione = ?, nr_sezione = ? WHERE cd_gruppo = ?"_s,
        domanda.addDays(25), numero, gruppo);
}

void aggiungiStudio(Cantiere &cantiere, int gruppo, const QString &nome, std::span<const Record> soci)
{
    Database &db = cantiere.db;
    const Domicilio sede = cantiere.anagrafe.recapito();
    const QDate dal = cantiere.misura.oggi.addYears(-10).addDays(-cantiere.caso.tra(1, 3000));
    db.esegui(
        u"INSERT INTO associati (cd_gruppo, cd_classe, ds_descrizione, dt_istituzione, dt_cessazione, ds_indirizzo, "
        "cd_cap, ds_localita, cd_provincia, nr_telefono, cd_iva, cd_fiscale, ds_internet, ds_legalmail, "
        "fl_spedizione, ds_oggetto_prof) VALUES (?1, 'A', ?2, ?3, ?4, ?5, ?6, ?7, ?8, ?9, ?10, ?10, "
        "'studio' || ?1 || '@posta.example', 'studio' || ?1 || '@pec.example', '0', "
        "'Esercizio in comune della professione')"_s,
        gruppo, nome, dal, gruppo % 9 == 8 ? dal.addYears(6) : QDate(), sede.indirizzo, sede.comune.cap,
        sede.comune.nome, sede.comune.provincia, sede.telefono, cantiere.anagrafe.partitaIva());
    for (const Record &socio : soci)
        db.esegui(u"INSERT INTO componenti_associati (cd_gruppo, cd_classe, cd_matr, Fl_legale_rapp, dt_ingresso) "
                  "VALUES (?, 'C', ?, ?, ?)"_s,
                  gruppo, socio.intero(0), &socio == &soci.front(), dal);
    db.esegui(u"INSERT INTO componenti_associati (cd_gruppo, cd_classe, cd_matr, fl_altro_prof, dt_ingresso) "
              "SELECT ?1, 'S', cd_matr, ?1 % 3 = 1, ?2 FROM simpatizzante WHERE cd_matr = ?1"_s,
              gruppo, dal);
}

void aggiungiParcelle(Cantiere &cantiere, std::span<const Record> iscritti)
{
    Database &db = cantiere.db;
    db.esegui(u"INSERT OR IGNORE INTO tb_lavori (cd_lavoro, ds_lavoro, descrizione) VALUES "
              "(2, 'Consulenze', 'Consulenze tecniche e pareri'), (3, 'Perizie', 'Perizie e stime')"_s);
    db.esegui(
        u"INSERT OR IGNORE INTO tb_parcelle (codice, ip_onorari, ip_onorari_sca1, ip_onorari_per1, ip_onorari_sca2, "
        "ip_onorari_per2, ip_spese, ip_bollo) VALUES ('1', 10, 1000, 0.02, 5000, 0.01, 30, 2)"_s);
    for (int numero = 1; const Record &iscritto : iscritti) {
        const Domicilio sede = cantiere.anagrafe.recapito();
        const QDate giorno = cantiere.misura.oggi.addDays(10 * numero - 120);
        db.esegui(
            u"INSERT INTO parcelle (nr_prot, cd_matr, fl_associato, nr_parcella, dt_parcella, ip_parcella, cd_lavoro, "
            "dt_domanda, dt_liquida, nr_ricevuta, dt_ricevuta, nr_ricevuta2, dt_ricevuta2, ip_onorari, ip_spese, "
            "ip_bollo, ds_ragsoc, ds_ind, ds_loc, sg_prov, cd_cap, cd_pivacf) VALUES (100 + ?1, ?2, ?1 % 2, 7 * ?1, "
            "?3, 1000 * ?1, 2 + ?1 % 2, ?4, ?5, 2 * ?1 - 1, ?5, 2 * ?1, ?5, 20 + 10 * ?1, 30, 2, ?6, ?7, ?8, ?9, ?10, ?11)"_s,
            numero++, iscritto.intero(0), giorno, giorno.addDays(8), giorno.addDays(30),
            u"IMMOBILIARE %1 S.R.L."_s.arg(sede.comune.nome), sede.indirizzo, sede.comune.nome, sede.comune.provincia,
            sede.comune.cap, cantiere.anagrafe.partitaIva());
    }
}

} // namespace

void aggiungiStudi(Cantiere &cantiere)
{
    const std::vector<Record> tutti = cantiere.db.tutte(
        u"SELECT cd_matr, ds_cognome FROM ragioniere WHERE cd_matr > 0 AND cd_stato_attuale = 'IS' ORDER BY cd_matr"_s);
    const std::span iscritti(tutti);
    const int quanti = std::min(std::max(cantiere.misura.iscritti / 15, 4), int(iscritti.size() / 3));
    QSet<QString> nomi;
    for (int gruppo = 1; gruppo <= quanti; ++gruppo) {
        const auto soci = iscritti.subspan(size_t(3 * (gruppo - 1)), 3);
        QString nome = u"%1, %2 E ASSOCIATI"_s.arg(soci[0].testo(1), soci[1].testo(1));
        if (nomi.contains(nome))
            nome += u" %1"_s.arg(gruppo);
        nomi << nome;
        aggiungiStudio(cantiere, gruppo, nome, soci);
        if (gruppo % 3 == 1)
            aggiungiEventi(cantiere, gruppo, quanti);
    }
    aggiungiParcelle(cantiere, iscritti.first(std::min<size_t>(iscritti.size(), 5)));
}
