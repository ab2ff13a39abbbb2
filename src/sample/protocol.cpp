#include "sample/site.h"

namespace {

struct Lettera
{
    QStringView tipo;
    QStringView oggetto;
    int argomento;
    bool iscritto; // the other party is a member, else a correspondent
};

const std::vector<Lettera> lettere{
    {u"IN", u"Richiesta certificato di iscrizione", 2, true},
    {u"OUT", u"Trasmissione certificato di iscrizione", 2, true},
    {u"IN", u"Variazione indirizzo dello studio", 2, true},
    {u"IN", u"Fattura per fornitura di cancelleria", 5, false},
    {u"OUT", u"Convocazione assemblea annuale degli iscritti", 1, true},
    {u"IN", u"Circolare del Consiglio Nazionale", 1, false},
    {u"OUT", u"Sollecito di pagamento della quota annuale", 3, true},
    {u"IN", u"Richiesta di dilazione della quota annuale", 3, true},
    {u"IN", u"Richiesta elenco professionisti per incarico", 4, false},
    {u"OUT", u"Segnalazione terna di professionisti", 4, false},
    {u"OUT", u"Richiesta verifica titolo di studio autocertificato", 6, false},
    {u"IN", u"Conferma titolo di studio", 6, false},
};

constexpr int corrispondenti = 12;

void aggiungiInterne(Database &db, QDate oggi)
{
    int numero = 0;
    for (const QString &oggetto : {u"Relazione del tesoriere sul bilancio"_s, u"Ordine del giorno del Consiglio"_s}) {
        db.esegui(u"INSERT INTO prot_interno (anno, mese, id_prot, dt_protocollo, dt_ricev_sped, note, fonte, "
                  "tipo_corrispondente, id_corrispondente, Username, cd_utente) "
                  "VALUES (?1, 0, ?2, ?3, ?3, ?4, 'Consiglio', 'A', ?2, 'SEGRETERIA1', 'SEGRETERIA')"_s,
                  oggi.year(), ++numero, oggi, oggetto);
        db.esegui(u"INSERT INTO prot_int_contenuti VALUES (?, 0, ?, 1)"_s, oggi.year(), numero);
    }
}

} // namespace

void aggiungiProtocollo(Cantiere &cantiere)
{
    auto &[sessione, impiegata, db, edizione, misura, caso, anagrafe] = cantiere;
    const QStringList enti =
        u"COMUNE DI ZOLA|TRIBUNALE DI BOLOGNA|CONSIGLIO NAZIONALE|CANCELLERIA MODERNA S.R.L.|"
        "ISTITUTO TECNICO FERMI|AGENZIA DELLE ENTRATE|STUDIO LEGALE NERI E ASSOCIATI|REGIONE EMILIA-ROMAGNA|"
        "CAMERA DI COMMERCIO|TIPOGRAFIA DEL PORTO S.N.C.|CASSA DI PREVIDENZA|UNIVERSITÀ DEGLI STUDI"_s.split(u'|');
    for (int i = 0; i < corrispondenti; ++i) {
        const Domicilio sede = anagrafe.recapito();
        const QString casella = u"ente%1@"_s.arg(i + 1);
        db.inserisci(u"prot_corrispondenti"_s, {{u"id"_s, i + 1},
                                                {u"denominazione"_s, enti[i]},
                                                {u"indirizzo"_s, sede.indirizzo},
                                                {u"cap"_s, sede.comune.cap},
                                                {u"citta"_s, sede.comune.nome},
                                                {u"provincia"_s, sede.comune.provincia},
                                                {u"telefono"_s, sede.telefono},
                                                {u"e-mail"_s, casella + u"posta.example"_s},
                                                {u"pec"_s, casella + u"pec.example"_s}});
    }

    const QDate inizio(misura.oggi.year() - misura.anniQuote + 1, 1, 2);
    const qint64 giorni = inizio.daysTo(misura.oggi);
    int anno = 0;
    int numero = 0;
    for (int i = 0; i < misura.protocolli; ++i) {
        const QDate data = inizio.addDays(giorni * i / misura.protocolli);
        numero = data.year() == anno ? numero + 1 : 1;
        anno = data.year();
        const Lettera &lettera = caso.uno(lettere);
        const QString tipo = lettera.tipo.toString();
        const bool arrivo = tipo == u"IN";
        db.esegui(u"INSERT INTO prot_registrazione (anno, mese, id_prot, tipo, dt_protocollo, dt_ricev_sped, note, "
                  u"mezzo_sped, "
                  "id_corrispondente, tipo_corrispondente, Username, cd_utente, dataora, dt_riferimento, Riferimento) "
                  "VALUES (?, 0, ?, ?, ?, ?, ?, ?, ?, ?, 'SEGRETERIA1', 'SEGRETERIA', ?, ?, ?)"_s,
                  anno, numero, tipo, data, data, lettera.oggetto.toString(), caso.tra(1, 4),
                  lettera.iscritto ? caso.tra(1, misura.iscritti) : caso.tra(1, corrispondenti),
                  lettera.iscritto ? u"A"_s : u"C"_s, QDateTime(data, QTime(9, 0).addSecs(numero % 400 * 60)),
                  arrivo ? data.addDays(-3) : QDate(),
                  arrivo ? testoONull(u"%1/%2"_s.arg(i % 977 + 1).arg(anno)) : QVariant());
        db.esegui(u"INSERT INTO prot_reg_contenuti (anno, mese, id_prot, tipo, id_contenuti) VALUES (?, 0, ?, ?, ?)"_s,
                  anno, numero, tipo, lettera.argomento);
    }
    aggiungiInterne(db, misura.oggi);
    db.esegui(
        u"INSERT INTO prot_contenuti (id, descr, id_padre) SELECT MAX(id) + 1, 'Fattura PA', 5 FROM prot_contenuti"_s);
}
