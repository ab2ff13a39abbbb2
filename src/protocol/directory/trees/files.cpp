#include "protocol/directory/trees/files.h"

#include "platform/values/long_work.h"
#include "platform/values/texts.h"
#include "protocol/directory/trees/tree_table.h"
#include "protocol/service/parties.h"
#include "protocol/service/visibility.h"

using namespace Protocollo;

namespace Fascicoli {

namespace {

// An entry may be in a file by its own column, by a row of its own, or both.
const QString protocolli = u"SELECT anno, mese, id_prot, tipo, dt_protocollo, note, COALESCE(%1, ?) AS nome "
                           "FROM (SELECT anno, mese, id_prot, tipo FROM prot_registrazione WHERE id_fascicolo = ? "
                           "UNION SELECT anno, mese, id_prot, tipo FROM prot_reg_fascicoli WHERE id_fascicolo = ?) "
                           "CROSS JOIN prot_registrazione USING (anno, mese, id_prot, tipo) WHERE TRUE"_s;

const QString documenti =
    u"SELECT id_documento, dt_documento, ds_documento, CASE d.cd_classe "
    "WHEN 'C' THEN (SELECT printf('%s %s (Ravi)', ds_cognome, ds_nome) FROM ragioniere WHERE cd_matr = d.cd_matr) "
    "WHEN 'P' THEN (SELECT printf('%s %s (Prat.)', ds_cognome, ds_nome) FROM praticante WHERE cd_matr = d.cd_matr) "
    "WHEN 'A' THEN (SELECT ds_descrizione || ' (STP)' FROM associati WHERE cd_gruppo = d.cd_matr) "
    "WHEN 'G' THEN (SELECT ds_descrizione FROM gruppi WHERE cd_gruppo = d.cd_matr) END AS nome "
    "FROM documenti d WHERE id_fascicolo = ? AND (? OR cd_proc IS NOT 'PD')"_s;

QVariantList rigaDi(const Atto &atto)
{
    const QVariant giorno = testoONull(atto.data.toString(Qt::ISODate));
    if (atto.idDocumento != 0)
        return {{}, {}, {}, {}, giorno, atto.oggetto, atto.nominativo};
    return {giorno, QString::number(atto.protocollo.numero), atto.oggetto.left(255), atto.nominativo, {}, {}, {}};
}

} // namespace

QString Atto::testo() const
{
    const QString giorno = data.toString(Qt::ISODate);
    if (idDocumento != 0)
        return u"%1 - Doc. '%2' - %3"_s.arg(giorno, oggetto, nominativo);
    return Testi::filtraCaratteri(u"%1 - Prot.%2/%3 del %4 - %5 - %6"_s.arg(giorno, QString::number(protocollo.numero),
                                                                            QString::number(protocollo.anno),
                                                                            testoData(data), oggetto, nominativo),
                                  Testi::Ammessi::Ascii);
}

QSet<int> conContenuto(Database &db)
{
    QSet<int> pieni;
    for (const Riga &riga :
         db.righe(u"SELECT id_fascicolo FROM fascicoli f "
                  "WHERE EXISTS (SELECT 1 FROM prot_registrazione WHERE id_fascicolo = f.id_fascicolo) "
                  "OR EXISTS (SELECT 1 FROM prot_reg_fascicoli WHERE id_fascicolo = f.id_fascicolo) "
                  "OR EXISTS (SELECT 1 FROM documenti WHERE id_fascicolo = f.id_fascicolo)"_s))
        pieni << riga.intero(0);
    return pieni;
}

std::vector<Atto> contenuto(const Sessione &sessione, int fascicolo)
{
    std::vector<Atto> atti;
    const Condizione visibili =
        eAnche(sessione.utente.puo(Area::Protocollo, Aprire) ? vociVisibili(sessione, {.tipo = u"IN"_s})
                                                             : Condizione{u"FALSE"_s, {}});
    for (const Riga &riga : sessione.db.righe(protocolli.arg(sqlMittDest(sessione, u"prot_registrazione"_s))
                                                  + visibili.testo + u" ORDER BY anno, mese, id_prot"_s,
                                              MittDest().denominazione, fascicolo, fascicolo, visibili.valori))
        atti.push_back({Chiave::di(riga), 0, riga.data(u"dt_protocollo"), riga.testo(u"note"), riga.testo(u"nome")});
    const bool disciplinari = sessione.utente.puo(Area::Disciplinare, Aprire);
    for (const Riga &riga : sessione.db.righe(documenti, fascicolo, disciplinari))
        atti.push_back({{}, riga.intero(0), riga.data(1), riga.testo(2), riga.testo(3)});
    std::ranges::stable_sort(atti, {}, &Atto::data);
    return atti;
}

TabellaFoglio foglio(const Sessione &sessione, bool ancheChiusi)
{
    TabellaFoglio foglio{u"Fascicoli"_s,
                         {{u"Id"_s, Formato::Numero},
                          {u"Fascicolo"_s},
                          {u"Chiuso"_s, Formato::Spunta},
                          {u"DataProtocollo"_s, Formato::Data},
                          {u"NumeroProtocollo"_s},
                          {u"Oggetto"_s},
                          {u"Corrispondente"_s},
                          {u"DataDocumento"_s, Formato::Data},
                          {u"Documento"_s},
                          {u"Soggetto"_s}}};
    std::vector<Record> fascicoli = TabellaAlbero::fascicoli().righe(sessione.db, ancheChiusi);
    std::ranges::stable_sort(fascicoli, {}, [](const Record &riga) { return riga.intero(u"id_padre"); });
    LavoroLungo lavoro(u"Lettura dei fascicoli"_s, int(fascicoli.size()));
    for (int letti = 0; const Record &riga : fascicoli) {
        lavoro.vaiA(letti++);
        const QVariantList fascicolo{riga.valore(u"id"), riga.valore(u"descr"), riga.valore(u"fl_chiuso")};
        if (!riga.nullo(u"id_padre"))
            foglio.righe << fascicolo + QVariantList(7);
        for (const Atto &atto : contenuto(sessione, riga.intero(u"id")))
            foglio.righe << fascicolo + rigaDi(atto);
    }
    return foglio;
}

} // namespace Fascicoli
