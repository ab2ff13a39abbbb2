#include "sample/site.h"

namespace {

// An event of a traineeship, so many months after its start.
struct Passo
{
    QStringView tipo;
    QStringView motivo;
    int mesi = 0;
    int mesiFine = 0; // planned end of an interruption or a suspension
    QStringView nota = u"";
};

struct Storia
{
    int mesiFa; // when the traineeship began
    std::vector<Passo> passi;
};

const std::vector<Storia> particolari{
    {9, {{u"IS", u"IS"}}},
    {11, {{u"IS", u"TR"}}},
    {14, {{u"IS", u"IS"}, {u"IN", u"02", 12}}},
    {16, {{u"IS", u"IS"}, {u"IN", u"03", 13, 18}}},
    {15, {{u"IS", u"IS"}, {u"IN", u"09", 7, 9, u"Corso all'estero"}, {u"IS", u"RI", 9}}},
    {13, {{u"IS", u"IS"}, {u"PD", u"PD", 11, 15, u"Mancata consegna della relazione"}}},
    {17, {{u"IS", u"IS"}, {u"PD", u"PD", 5, 9, u"Mancata consegna della relazione"}, {u"IS", u"RD", 8}}},
    {30, {{u"IS", u"IS"}, {u"FP", u"00", 18, 18, u"Delibera compimento pratica"}}},
    {34, {{u"IS", u"IS"}, {u"FP", u"00", 19, 19, u"Delibera compimento pratica"}}},
    {22, {{u"IS", u"IS"}, {u"CA", u"00", 10, 10}}},
    {26, {{u"IS", u"TR"}, {u"CA", u"00", 15, 15}}},
};

class Praticanti
{
public:
    explicit Praticanti(Cantiere &cantiere)
        : m(cantiere),
          m_professionisti(m.db.tutte(
              u"SELECT nr_collegio, nr_albo, ds_cognome, ds_nome, dt_iscrizione, ds_ind_studio, "
              "cd_cap_studio, ds_comune_studio, cd_sg_prov_studio, nr_tl_studio, nr_sezione, \"Set\", cd_matr "
              "FROM ragioniere WHERE cd_stato_attuale = 'IS' AND ds_ind_studio <> '' "
              "ORDER BY cd_matr LIMIT 200"_s))
    {
    }
    void crea();

private:
    void praticante(int chiave, const Storia &storia);
    void candidato(int chiave);
    void presso(int chiave, QDate inizio);
    void eventi(int chiave, QDate inizio, std::vector<Passo> passi);
    QVariantMap anagrafica(QDate inizio);
    QString protocollo() { return QString::number(45090000 + ++m_protocollo * 37); }

    Cantiere &m;
    std::vector<Record> m_professionisti;
    int m_protocollo = 0;
};

void Praticanti::crea()
{
    for (int i = 0; i < m.misura.praticanti; ++i) {
        const size_t posto = size_t(i) % 30;
        praticante(i + 1,
                   posto < particolari.size() ? particolari[posto] : Storia{m.caso.tra(1, 17), {{u"IS", u"IS"}}});
    }
    candidato(-1);
    candidato(-2);
    m.db.eseguiTutti(
        u"INSERT INTO controlli_prat (cd_matr, Progressivo, data_controllo, fl_telefonata, fl_trovato, note) SELECT "
        "cd_matr, 2, date(dt_inizio_pratica, '+20 days'), 1, 1, NULL FROM praticante WHERE cd_matr % 6 = 1;"
        "INSERT INTO controlli_prat (cd_matr, Progressivo, data_controllo, fl_valutazione, esito, note) SELECT "
        "cd_matr, "
        "1, date(data_controllo, '+7 days'), 1, 'P', 'Colloquio in sede: libretto in ordine' FROM controlli_prat"_s);
    m.db.eseguiTutti(u"INSERT INTO altri_dati_prat SELECT cd_matr, 'DI', 1, cd_matr % 3, NULL FROM praticante "
                     "WHERE cd_matr % 3 > 0;"
                     "INSERT INTO tb_st_praticante (nome_stampa, nominativo, iscrizione, residenza, Professionista) "
                     "VALUES ('Residenza e studio', 1, 1, 1, 1)"_s);
}

QVariantMap Praticanti::anagrafica(QDate inizio)
{
    const Persona persona = m.anagrafe.persona(inizio.addDays(-m.caso.tra(20 * 365, 28 * 365)));
    return {{u"cd_classe"_s, u"P"_s},
            {u"ds_cognome"_s, persona.cognome},
            {u"ds_nome"_s, persona.nome},
            {u"cd_sesso"_s, persona.sesso()},
            {u"cd_fiscale"_s, persona.codiceFiscale},
            {u"dt_nascita"_s, persona.nascita},
            {u"ds_luogo_nascita"_s, persona.natoA.nome.left(30)},
            {u"cd_prov_nascita"_s, persona.natoA.provincia},
            {u"cd_sta_nascita"_s, u"ITA"_s},
            {u"cd_stato_civ"_s, 1},
            {u"cd_titolo"_s, persona.donna ? 5 : 4},
            {u"ds_ind_res"_s, persona.casa.indirizzo},
            {u"ds_com_res"_s, persona.casa.comune.nome.left(30)},
            {u"cd_cap_res"_s, persona.casa.comune.cap},
            {u"cd_prov_res"_s, persona.casa.comune.provincia},
            {u"ds_tel_res"_s, persona.casa.telefono},
            {u"ds_internet"_s, persona.email},
            {u"ds_legalmail"_s, persona.pec},
            {u"fl_recapito_pr"_s, u"2"_s},
            {u"nr_albo"_s, 1},
            {u"cd_tip_pagamento"_s, u"4"_s}};
}

void Praticanti::praticante(int chiave, const Storia &storia)
{
    const QDate inizio = m.misura.oggi.addMonths(-storia.mesiFa);
    const Passo &ultimo = storia.passi.back();
    const QDate prevista = m.edizione.e({u"TESSAVORNE", u"LUMERADO"}) ? inizio.addDays(548) : inizio.addMonths(18);
    const QDate fine = ultimo.tipo == u"FP" ? inizio.addMonths(ultimo.mesiFine) : prevista;
    QVariantMap valori = anagrafica(inizio);
    valori.insert({{u"cd_matr"_s, chiave},
                   {u"sezione"_s, u"A"_s},
                   {u"nr_sezione"_s, chiave},
                   {u"dt_iscrizione"_s, inizio},
                   {u"dt_inizio_pratica"_s, inizio},
                   {u"dt_fine_pratica"_s, fine},
                   {u"dt_scadenza_relazione"_s, inizio.addMonths((storia.mesiFa / 6 + 1) * 6)},
                   {u"fl_compiuto_tirocinio"_s, ultimo.tipo == u"FP"},
                   {u"nr_libretto"_s, QString::number(chiave)},
                   {u"dt_libretto"_s, inizio}});
    m.db.inserisci(u"praticante"_s, valori);
    presso(chiave, inizio);

    std::vector<Passo> passi = storia.passi;
    const int finoA = ultimo.mesi ? ultimo.mesi : storia.mesiFa;
    for (int mesi = 6; mesi < finoA; mesi += 6) // the half-yearly reports
        passi.push_back({u"RE", u"P", mesi, mesi, mesi % 12 ? u"Buono" : u"Ottimo"});
    std::ranges::stable_sort(passi, {}, &Passo::mesi);
    eventi(chiave, inizio, passi);
}

// The professional at whose office the practice takes place.
void Praticanti::presso(int chiave, QDate inizio)
{
    const Record &titolare = m.caso.uno(m_professionisti);
    m.db.esegui(
        u"UPDATE praticante SET studio_prof = 1, cd_nr_collegio = ?, cd_nr_albo = ?, ds_cognome_prof = ?, "
        "ds_nome_prof = ?, dt_iscrizione_prof = ?, ds_ind_studio_prof = ?, ds_cap_prof = ?, ds_comune_prof = ?, "
        "ds_prov_prof = ?, ds_tel_prof = ?, nr_sezione_prof = ?, sezione_prof = ?, cd_classe_prof = 'C', "
        "cd_matr_prof = ?, cd_matr_esterno = 0, nr_esterno = 0 WHERE cd_matr = ?"_s,
        titolare.valori(), chiave);
    m.db.esegui(
        u"INSERT INTO status_prof_praticante (cd_matr, progressivo, data_cambio, cognome, nome, indirizzo, cap, "
        "comune, provincia, telefono, nr_collegio, nr_albo, dt_iscrizione, nr_sezione, cd_classe_prof, cd_matr_prof, "
        "cd_matr_esterno, nr_esterno) "
        "SELECT cd_matr, 1, ?, ds_cognome_prof, ds_nome_prof, ds_ind_studio_prof, ds_cap_prof, ds_comune_prof, "
        "ds_prov_prof, ds_tel_prof, cd_nr_collegio, cd_nr_albo, dt_iscrizione_prof, nr_sezione_prof, cd_classe_prof, "
        "cd_matr_prof, 0, 0 "
        "FROM praticante WHERE cd_matr = ?"_s,
        inizio, chiave);
}

void Praticanti::eventi(int chiave, QDate inizio, std::vector<Passo> passi)
{
    int numero = 0;
    for (const Passo &passo : passi) {
        const bool relazione = passo.tipo == u"RE";
        const bool conclude = passo.tipo == u"CA" || passo.tipo == u"FP";
        const QDate data = inizio.addMonths(passo.mesi);
        const QDate finale = passo.mesiFine || passo.mesi == 0 ? inizio.addMonths(passo.mesiFine) : QDate();
        const QString nr = protocollo();
        m.db.inserisci(u"status_praticante"_s, {{u"cd_matr"_s, chiave},
                                                {u"cd_prg"_s, ++numero},
                                                {u"cd_evento"_s, u"PR"_s},
                                                {u"cd_tip_evento"_s, passo.tipo.toString()},
                                                {u"cd_mot_evento"_s, passo.motivo.toString()},
                                                {u"dt_evento"_s, relazione ? data.addDays(8) : data},
                                                {u"dt_delibera"_s, relazione ? data.addMonths(-6) : data},
                                                {u"dt_finale"_s, finale},
                                                {u"ds_note"_s, testoONull(passo.nota.toString())},
                                                {u"nr_protocollo"_s, nr},
                                                {u"nr_albo"_s, 1},
                                                {u"nr_sezione"_s, chiave}});
        if (relazione)
            continue;
        const QString tipo = conclude ? u"CA"_s : u"IS"_s;
        const bool iscrizione = passo.mesi == 0;
        const QStringView motivo = passo.tipo == u"IS" ? passo.motivo : passo.tipo == u"CA" ? u"RI" : passo.tipo;
        m.db.inserisci(u"tb_domande_prat"_s, {{u"nr_protocollo"_s, nr},
                                              {u"cd_tipo_domanda"_s, tipo},
                                              {u"cd_mot_evento"_s, motivo.toString()},
                                              {u"cd_mot_domanda"_s, u"AL"_s},
                                              {u"nr_collegio"_s, chiave},
                                              {u"st_istruttoria"_s, iscrizione            ? u"NS"_s
                                                                    : passo.tipo == u"IS" ? passo.motivo.toString()
                                                                                          : passo.tipo.toString()},
                                              {u"dt_istruttoria"_s, data},
                                              {u"cd_data_pres"_s, data},
                                              {u"dt_protocollo"_s, data},
                                              {u"dt_dec_canc"_s, finale},
                                              {u"cd_sg_prov_collegio"_s, motivo == u"TR" ? u"MO"_s : QVariant()},
                                              {u"cd_notifica"_s, iscrizione},
                                              {u"nr_albo"_s, 1}});
        const QDate effettiva = conclude || iscrizione ? finale : data;
        m.db.esegui(
            u"INSERT OR REPLACE INTO stato_attuale_prat (cd_matr, cd_tip_evento, cd_mot_evento, dt_evento, sezione, "
            "nr_sezione) VALUES (?, ?, ?, ?, 'A', ?)"_s,
            chiave, passo.tipo.toString(), passo.motivo.toString(), effettiva, chiave);
        m.db.esegui(u"UPDATE praticante SET cd_stato_corr = ?, dt_ultimoevento = ? WHERE cd_matr = ?"_s,
                    passo.tipo.toString(), data, chiave);
    }
}

// Has applied and waits for the council.
void Praticanti::candidato(int chiave)
{
    const QDate data = m.misura.oggi.addDays(chiave * 5);
    QVariantMap valori = anagrafica(data);
    valori.insert({{u"cd_matr"_s, chiave}, {u"cd_domanda"_s, true}, {u"dt_inizio_pratica"_s, data}});
    m.db.inserisci(u"praticante"_s, valori);
    presso(chiave, data);
    m.db.inserisci(u"tb_domande_prat"_s, {{u"nr_protocollo"_s, protocollo()},
                                          {u"cd_tipo_domanda"_s, u"IS"_s},
                                          {u"cd_mot_evento"_s, u"IS"_s},
                                          {u"cd_mot_domanda"_s, u"AL"_s},
                                          {u"nr_collegio"_s, chiave},
                                          {u"st_istruttoria"_s, u"DP"_s},
                                          {u"dt_istruttoria"_s, data},
                                          {u"cd_data_pres"_s, data},
                                          {u"dt_protocollo"_s, data},
                                          {u"cd_allegato3"_s, true},
                                          {u"cd_allegato9"_s, true},
                                          {u"nr_albo"_s, 1}});
}

} // namespace

void aggiungiPraticanti(Cantiere &cantiere)
{
    Praticanti(cantiere).crea();
}
