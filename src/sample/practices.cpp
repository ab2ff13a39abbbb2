/*
 * Builds shared studios out of the enrolled members and adds a few fee notes. Members are read
 * once in order and cut into blocks of three, each block becoming the partners of one studio.
 * Studios whose position leaves remainder 1 when divided by three are companies and also go
 * through registration events. The blocks are views into the vector held by aggiungiStudi, which
 * must therefore outlive every call that receives them.
 */
#include "registers/practices/practices.h"
#include "registers/fee_notes/fee_notes.h"
#include "registers/practices/company_events.h"
#include "registers/practices/partners.h"
#include "sample/site.h"

namespace {

// Every third one is a company, registered in turn; the last company has only applied.
void aggiungiEventi(Cantiere &cantiere, int gruppo, int posto, int quanti)
{
    // Spreads the applications over about 3000 days, the last place being the newest. Of 10
    // places, the first applied 2760 days ago and the tenth would have applied 60 days ago.
    const QDate domanda = cantiere.misura.oggi.addDays(-60 - 3000LL * (quanti - posto) / quanti);
    // Records one event. The history is read anew at each call, so that the second event sees the
    // first. The proposed values come first and the ones given here replace them, then the whole
    // is checked before it is added.
    const auto accade = [&](const QString &evento, QDate giorno) {
        const Stp::Storia storia = Stp::Storia::di(cantiere.db, gruppo);
        QVariantMap valori = Stp::proposta(cantiere.db, storia, evento);
        valori.insert({{u"cd_evento"_s, evento},
                       {u"cd_motivo"_s, u"IS"_s},
                       {u"dt_evento"_s, giorno},
                       {u"dt_delibera"_s, evento == u"IS" ? giorno : QDate()},
                       {u"dt_protocollo"_s, giorno},
                       {u"nr_protocollo"_s, cantiere.protocollo(giorno)},
                       {u"fl_allegato1"_s, true},
                       {u"fl_allegato2"_s, true}});
        Stp::controlla(cantiere.sessione, storia, valori);
        Stp::aggiungi(cantiere.sessione, storia, valori);
    };
    accade(u"DI"_s, domanda);
    // Companies stand three places apart, so this asks whether another one follows. With 8 studios
    // the companies are 1, 4 and 7: the first two are registered 25 days after applying, and 7
    // stops at its application.
    if (posto + 3 <= quanti)
        accade(u"IS"_s, domanda.addDays(25));
}

int aggiungiStudio(Cantiere &cantiere, int posto, const QString &nome, std::span<const Record> soci)
{
    const Domicilio sede = cantiere.anagrafe.recapito();
    // Every studio is more than ten years old, so one that closes after six years has its closing
    // date in the past. Those are places 8, 17 and so on, which are never companies.
    const QDate dal = cantiere.misura.oggi.addYears(-10).addDays(-cantiere.caso.tra(1, 3000));
    const QString partitaIva = cantiere.anagrafe.partitaIva();
    const QString casella = u"studio%1@"_s.arg(posto);
    std::optional<Record> nuovo;
    const int gruppo = Studi::salva(cantiere.sessione, nuovo,
                                    {{u"ds_descrizione"_s, nome},
                                     {u"dt_istituzione"_s, dal},
                                     {u"dt_cessazione"_s, posto % 9 == 8 ? dal.addYears(6) : QDate()},
                                     {u"ds_indirizzo"_s, sede.indirizzo},
                                     {u"cd_cap"_s, sede.comune.cap},
                                     {u"ds_localita"_s, sede.comune.nome},
                                     {u"cd_provincia"_s, sede.comune.provincia},
                                     {u"nr_telefono"_s, sede.telefono},
                                     {u"cd_iva"_s, partitaIva},
                                     {u"cd_fiscale"_s, partitaIva},
                                     {u"ds_internet"_s, casella + u"posta.example"_s},
                                     {u"ds_legalmail"_s, casella + u"pec.example"_s},
                                     {u"fl_spedizione"_s, u"0"_s},
                                     {u"ds_oggetto_prof"_s, u"Esercizio in comune della professione"_s}});
    // The first partner is the legal representative. The test compares addresses, so the loop must
    // go over the records by reference; with a copy it would never be true.
    for (const Record &socio : soci)
        Soci::aggiungi(cantiere.sessione, {gruppo, u"C"_s, socio.intero(0)},
                       {{u"Fl_legale_rapp"_s, &socio == &soci.front()}, {u"dt_ingresso"_s, dal}});
    // A partner of class S is added only where a simpatizzante has the studio's place as its key.
    // This partner is marked fl_altro_prof in the companies alone.
    if (cantiere.db.esiste(u"SELECT 1 FROM simpatizzante WHERE cd_matr = ?"_s, posto))
        Soci::aggiungi(cantiere.sessione, {gruppo, u"S"_s, posto},
                       {{u"fl_altro_prof"_s, posto % 3 == 1}, {u"dt_ingresso"_s, dal}});
    return gruppo;
}

void aggiungiParcelle(Cantiere &cantiere, std::span<const Record> iscritti)
{
    Database &db = cantiere.db;
    // Rows already in the tables are left as they are. Codes 2 and 3 must exist because the fee
    // notes below alternate between them.
    db.esegui(u"INSERT OR IGNORE INTO tb_lavori (cd_lavoro, ds_lavoro, descrizione) VALUES "
              "(2, 'Consulenze', 'Consulenze tecniche e pareri'), (3, 'Perizie', 'Perizie e stime')"_s);
    db.esegui(
        u"INSERT OR IGNORE INTO tb_parcelle (codice, ip_onorari, ip_onorari_sca1, ip_onorari_per1, ip_onorari_sca2, "
        "ip_onorari_per2, ip_spese, ip_bollo) VALUES ('1', 10, 1000, 0.02, 5000, 0.01, 30, 2)"_s);
    for (int numero = 1; const Record &iscritto : iscritti) {
        const Domicilio sede = cantiere.anagrafe.recapito();
        // Notes are ten days apart, the first 110 days ago. With at most five notes the last is 70
        // days old, so even the dates 30 days later are past.
        const QDate giorno = cantiere.misura.oggi.addDays(10 * numero - 120);
        // Each note uses two receipt numbers, 1 and 2 for the first, 3 and 4 for the second, so
        // none repeats. The expenses of 30 and the stamp of 2 match the tariff row inserted above.
        NoteParcella::aggiungi(db, {{u"nr_prot"_s, QString::number(100 + numero)},
                                    {u"cd_matr"_s, iscritto.intero(0)},
                                    {u"fl_associato"_s, numero % 2},
                                    {u"nr_parcella"_s, 7 * numero},
                                    {u"dt_parcella"_s, giorno},
                                    {u"ip_parcella"_s, 1000 * numero},
                                    {u"cd_lavoro"_s, 2 + numero % 2},
                                    {u"dt_domanda"_s, giorno.addDays(8)},
                                    {u"dt_liquida"_s, giorno.addDays(30)},
                                    {u"nr_ricevuta"_s, 2 * numero - 1},
                                    {u"dt_ricevuta"_s, giorno.addDays(30)},
                                    {u"nr_ricevuta2"_s, 2 * numero},
                                    {u"dt_ricevuta2"_s, giorno.addDays(30)},
                                    {u"ip_onorari"_s, 20 + 10 * numero},
                                    {u"ip_spese"_s, 30},
                                    {u"ip_bollo"_s, 2},
                                    {u"ds_ragsoc"_s, u"IMMOBILIARE %1 S.R.L."_s.arg(sede.comune.nome)},
                                    {u"ds_ind"_s, sede.indirizzo},
                                    {u"ds_loc"_s, sede.comune.nome},
                                    {u"sg_prov"_s, sede.comune.provincia},
                                    {u"cd_cap"_s, sede.comune.cap},
                                    {u"cd_pivacf"_s, cantiere.anagrafe.partitaIva()}});
        ++numero;
    }
}

} // namespace

void aggiungiStudi(Cantiere &cantiere)
{
    const std::vector<Record> tutti = cantiere.db.tutte(
        u"SELECT cd_matr, ds_cognome FROM ragioniere WHERE cd_matr > 0 AND cd_stato_attuale = 'IS' ORDER BY cd_matr"_s);
    const std::span iscritti(tutti);
    // One studio for every 15 members and at least four, but never more than there are full blocks
    // of three. A size of 150 gives 10 studios; with only 9 enrolled members there are 3.
    const int quanti = std::min(std::max(cantiere.misura.iscritti / 15, 4), int(iscritti.size() / 3));
    QSet<QString> nomi;
    for (int posto = 1; posto <= quanti; ++posto) {
        // Place 1 takes positions 0 to 2, place 2 positions 3 to 5, so no member belongs to two
        // studios. The limit on quanti keeps every block within the span.
        const auto soci = iscritti.subspan(size_t(3 * (posto - 1)), 3);
        const bool societa = posto % 3 == 1;
        QString nome = u"%1, %2 E ASSOCIATI"_s.arg(soci[0].testo(1), soci[1].testo(1));
        // Two blocks may begin with the same pair of surnames; the place number then tells the
        // studios apart.
        if (nomi.contains(nome))
            nome += u" %1"_s.arg(posto);
        nomi << nome;
        const int gruppo = aggiungiStudio(cantiere, posto, societa ? nome + u" S.T.P."_s : nome, soci);
        if (societa)
            aggiungiEventi(cantiere, gruppo, posto, quanti);
    }
    // Asking a span for more elements than it has is undefined, hence the smaller of the two
    // sizes.
    aggiungiParcelle(cantiere, iscritti.first(std::min<size_t>(iscritti.size(), 5)));
}
