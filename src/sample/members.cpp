#include "registers/common/status/status_engine.h"
#include "sample/site.h"

namespace {

// One event of a member's history. "quando" is the part of the time between his registration and today that has gone
// by.
struct Passo
{
    QStringView registro; // AL Ravi, EL Elenco Speciale
    QStringView tipo;
    QStringView motivo;
    double quando = 0;
    int giorni = 0; // length of a fixed-term suspension
};
using Storia = std::vector<Passo>;

const Storia semplice{{u"AL", u"IS", u"IS"}};

// Every other way that a member's life on the register can go.
const std::vector<Storia> particolari{
    {{u"AL", u"IS", u"TR"}},
    {{u"AL", u"IS", u"IS"}, {u"AL", u"CA", u"RI", 0.7}},
    {{u"AL", u"IS", u"IS"}, {u"AL", u"CA", u"TR", 0.6}},
    {{u"AL", u"IS", u"IS"}, {u"AL", u"CA", u"RA", 0.5}},
    {{u"AL", u"IS", u"IS"}, {u"AL", u"CA", u"DE", 0.8}},
    {{u"AL", u"IS", u"IS"}, {u"AL", u"CA", u"IR", 0.9}},
    {{u"AL", u"IS", u"IS"}, {u"AL", u"CA", u"AN", 0.1}},
    {{u"AL", u"IS", u"IS"}, {u"AL", u"CA", u"AL", 0.6}},
    {{u"AL", u"IS", u"IS"}, {u"AL", u"CA", u"RI", 0.3}, {u"AL", u"IS", u"RE", 0.6}},
    {{u"AL", u"IS", u"IS"}, {u"AL", u"IS", u"SO", 0.95}},
    {{u"AL", u"IS", u"IS"}, {u"AL", u"IS", u"SO", 0.999, 180}},
    {{u"AL", u"IS", u"IS"}, {u"AL", u"IS", u"SO", 0.6, 60}}, // has run out by itself
    {{u"AL", u"IS", u"IS"}, {u"AL", u"IS", u"SO", 0.5}, {u"AL", u"IS", u"RS", 0.6}},
    {{u"AL", u"IS", u"IS"}, {u"AL", u"CA", u"TE", 0.5}, {u"EL", u"IS", u"TA", 0.5}},
    {{u"EL", u"IS", u"IS"}},
    {{u"EL", u"IS", u"IS"}, {u"EL", u"IS", u"SO", 0.9}},
    {{u"EL", u"IS", u"IS"}, {u"EL", u"CA", u"RI", 0.8}},
    {{u"EL", u"IS", u"IS"}, {u"EL", u"CA", u"TA", 0.4}, {u"AL", u"IS", u"TE", 0.4}},
};

class Iscritti
{
public:
    explicit Iscritti(Cantiere &cantiere) : m(cantiere) { }
    void crea();

private:
    void iscritto(const Storia &storia, QDate iscrizione);
    void candidato(int chiave, QStringView registro, QStringView motivo);
    void domandePresentate();
    void presenta(QVariantMap domanda, int chiave, int numero, QDate data);
    QDate giorno(QDate iscrizione, double quando) const
    {
        return iscrizione.addDays(qint64(double(iscrizione.daysTo(m.misura.oggi)) * quando));
    }
    QVariantMap anagrafica(QDate iscrizione);
    QVariantMap sezione(QDate iscrizione, int chiave);
    void eventi(int chiave, const Storia &storia, QDate iscrizione, const QVariantMap &posizione);
    QString protocollo(QDate data) { return u"%1/%2"_s.arg(++m_protocollo).arg(data.year()); }

    Cantiere &m;
    const int m_tribunale = m.db.valore(u"SELECT codice_trib FROM tribunale WHERE ds_tribunale = 'BOLOGNA'"_s).toInt();
    int m_chiave = 0;
    int m_numero = 0; // no number is given twice, on either register
    int m_protocollo = 0;
    std::map<QString, int> m_numeriSezione;
};

void Iscritti::crea()
{
    const int quanti = m.misura.iscritti;
    const int nuovi = quanti / 20 + 1; // the youngest have only just been registered
    std::vector<Storia> storie(size_t(quanti), semplice);
    for (int giro = 0; giro <= quanti / 100; ++giro) {
        for (size_t i = 0; i < particolari.size() && giro * 100 + int(i) + nuovi < quanti; ++i)
            storie[size_t(giro) * 100 + i] = particolari[i];
    }
    std::span anziani(storie.data(), size_t(quanti - nuovi));
    m.caso.mescola(anziani);
    const QDate inizio = m.misura.oggi.addYears(-45);
    const qint64 giorni = inizio.daysTo(m.misura.oggi.addDays(-20));
    for (int i = 0; i < quanti; ++i)
        iscritto(storie[size_t(i)], inizio.addDays(giorni * (i + 1) / quanti));
    candidato(-1, u"AL", u"IS");
    candidato(-2, u"AL", u"IS");
    candidato(-3, u"AL", u"TR");
    candidato(-4, u"EL", u"IS");
    domandePresentate();
}

QVariantMap Iscritti::anagrafica(QDate iscrizione)
{
    const Persona persona = m.anagrafe.persona(iscrizione.addDays(-m.caso.tra(22 * 365, 38 * 365)));
    QVariantMap valori{
        {u"nr_albo"_s, 1},
        {u"cd_classe"_s, u"C"_s},
        {u"ds_cognome"_s, persona.cognome},
        {u"ds_nome"_s, persona.nome},
        {u"cd_sesso"_s, persona.sesso()},
        {u"cd_fiscale"_s, persona.codiceFiscale},
        {u"dt_nascita"_s, persona.nascita},
        {u"ds_luogo_nascita"_s, persona.natoA.nome.left(30)},
        {u"cd_sg_prov_nascita"_s, persona.natoA.provincia},
        {u"cd_sta_nascita"_s, u"ITA"_s},
        {u"cd_stato_civ"_s, m.caso.tra(0, 5)},
        {u"cd_titolo"_s, persona.donna ? 5 : 4},
        {u"codice_trib"_s, m_tribunale},
        {u"cd_tip_pagamento"_s, u"4"_s},
        {u"ds_ind_res"_s, persona.casa.indirizzo},
        {u"ds_comune_res"_s, persona.casa.comune.nome},
        {u"cd_cap_res"_s, persona.casa.comune.cap},
        {u"cd_sg_prov_res"_s, persona.casa.comune.provincia},
        {u"nr_tl_res"_s, persona.casa.telefono},
        {u"fl_spedizione"_s, m.caso.percento(80) ? u"0"_s : u"2"_s},
        {u"fl_recapito"_s, u"2"_s},
        {u"cd_abilitazione"_s, 1},
        {u"dt_abilitazione"_s, iscrizione.addDays(-m.caso.tra(30, 400))},
        {u"ds_istituto_esame"_s, u"I.T.I. ALDINI"_s},
    };
    // The fund of the profession: most are in it since they registered.
    const bool cassa = m.caso.percento(75);
    valori[u"iscr_eppi"_s] = cassa ? 0 : 2;
    if (cassa) {
        valori[u"dt_iscr_eppi"_s] = iscrizione;
        valori[u"matr_iscr_eppi"_s] = QString::number(m.caso.tra(100000, 999999));
    }
    if (m.caso.percento(92)) {
        valori[u"ds_legalmail"_s] = persona.pec;
        valori[u"fl_legalmail"_s] = true;
    }
    if (m.caso.percento(85))
        valori[u"ds_internet"_s] = persona.email;
    if (m.caso.percento(65)) {
        const Domicilio studio = m.anagrafe.recapito();
        valori.insert({{u"ds_ind_studio"_s, studio.indirizzo},
                       {u"ds_comune_studio"_s, studio.comune.nome},
                       {u"cd_cap_studio"_s, studio.comune.cap},
                       {u"cd_sg_prov_studio"_s, studio.comune.provincia},
                       {u"nr_tl_studio"_s, studio.telefono},
                       {u"fl_recapito"_s, u"1"_s},
                       {u"cd_partita_iva"_s, m.anagrafe.partitaIva()}});
    }
    return valori;
}

// Section letter and number, and the sector, where the edition keeps them.
QVariantMap Iscritti::sezione(QDate iscrizione, int chiave)
{
    if (!m.edizione.conLettera())
        return {};
    const QString sezione = m.caso.percento(85) ? u"A"_s : u"B"_s;
    QVariantMap posizione{{u"Set"_s, sezione}};
    if (m.edizione.conSezioni())
        posizione[u"nr_sezione"_s] = ++m_numeriSezione[sezione];
    const auto settori =
        m.db.tutte(u"SELECT Settore FROM tb_settori WHERE AppName = ? AND Sezione = ?"_s, m.edizione.codice, sezione);
    if (!settori.empty()) {
        m.db.inserisci(u"Settori_Rag"_s, {{u"cd_matr"_s, chiave},
                                          {u"Sezione"_s, sezione},
                                          {u"Settore"_s, m.caso.uno(settori).testo(0)},
                                          {u"DataAbil"_s, iscrizione.addDays(-90)},
                                          {u"DataIscr"_s, iscrizione}});
    }
    return posizione;
}

void Iscritti::iscritto(const Storia &storia, QDate iscrizione)
{
    const int chiave = ++m_chiave;
    const bool soloElenco = storia.size() < 3 && storia.front().registro == u"EL";
    const bool maiElenco = std::ranges::none_of(storia, [](const Passo &passo) { return passo.registro == u"EL"; });
    const int elenco = maiElenco ? 0 : ++m_numero;
    QVariantMap posizione = sezione(iscrizione, chiave);
    posizione[u"nr_albo"_s] = 1;
    posizione[u"nr_collegio"_s] = soloElenco ? elenco : ++m_numero;
    if (elenco)
        posizione[u"nr_elenco"_s] = elenco;

    QVariantMap valori = anagrafica(iscrizione);
    valori.insert(posizione);
    valori[u"cd_matr"_s] = chiave;
    valori[u"dt_prima_iscrizione"_s] = iscrizione;
    if (storia.back().motivo == u"DE") {
        valori[u"fl_decesso"_s] = u"S"_s;
        valori[u"dt_decesso"_s] = giorno(iscrizione, storia.back().quando);
    }
    m.db.inserisci(u"ragioniere"_s, valori);
    eventi(chiave, storia, iscrizione, posizione);
}

void Iscritti::eventi(int chiave, const Storia &storia, QDate iscrizione, const QVariantMap &posizione)
{
    for (const Passo &passo : storia) {
        const QDate data = giorno(iscrizione, passo.quando);
        const bool sospensione = passo.motivo == u"SO";
        const bool cancellazione = passo.tipo == u"CA";
        QVariantMap comune{
            {u"nr_protocollo"_s, protocollo(data)},          {u"dt_protocollo"_s, data.addDays(-20)},
            {u"cd_mot_evento"_s, passo.motivo.toString()},   {u"nr_albo"_s, 1},
            {u"nr_collegio"_s, posizione[u"nr_collegio"_s]}, {u"fl_iscritto_elenco"_s, passo.registro == u"EL"}};
        if (sospensione || cancellazione)
            comune[u"dt_dec_canc"_s] = data;
        if (passo.giorni)
            comune[u"dt_fine_sosp"_s] = data.addDays(passo.giorni);

        QVariantMap evento = posizione;
        evento.insert(comune);
        evento.insert({{u"cd_matr"_s, chiave},
                       {u"cd_evento"_s, passo.registro.toString()},
                       {u"cd_tip_evento"_s, passo.tipo.toString()},
                       {u"dt_evento"_s, data}});
        if (sospensione || passo.motivo == u"RS")
            evento[u"nr_sospensione"_s] = 1;
        m.db.inserisci(u"status_ragioniere"_s, evento);

        QVariantMap domanda = comune;
        domanda.insert(
            {{u"cd_tipo_domanda"_s, passo.tipo.toString()},
             {u"cd_mot_domanda"_s, passo.registro.toString()},
             {u"cd_matr"_s, chiave},
             {u"cd_data_pres"_s, data.addDays(-20)},
             {u"dt_istruttoria"_s, data},
             {u"nr_delibera"_s, u"%1/%2"_s.arg(m.caso.tra(1, 250)).arg(data.year())},
             {u"st_istruttoria"_s, sospensione || passo.motivo == u"RS" ? passo.motivo.toString() : u"NS"_s}});
        m.db.inserisci(u"tb_domande_rag"_s, domanda);

        if (!cancellazione && !sospensione && passo.motivo != u"RS") {
            m.db.esegui(passo.registro == u"EL" ? u"UPDATE ragioniere SET dt_iscrizione_elenco = ? WHERE cd_matr = ?"_s
                                                : u"UPDATE ragioniere SET dt_iscrizione = ? WHERE cd_matr = ?"_s,
                        data, chiave);
        }
    }
}

// Has applied and waits for the council.
void Iscritti::candidato(int chiave, QStringView registro, QStringView motivo)
{
    const QDate domanda = m.misura.oggi.addDays(chiave * 4);
    const bool elenco = registro == u"EL";
    QVariantMap valori = anagrafica(domanda);
    valori.insert({{u"cd_matr"_s, chiave},
                   {u"nr_collegio"_s, chiave},
                   {u"cd_domanda"_s, !elenco},
                   {u"cd_domanda_elenco"_s, elenco}});
    if (elenco)
        valori[u"nr_elenco"_s] = chiave;
    m.db.inserisci(u"ragioniere"_s, valori);
    presenta({{u"cd_tipo_domanda"_s, u"IS"_s},
              {u"cd_mot_domanda"_s, registro.toString()},
              {u"cd_mot_evento"_s, motivo.toString()},
              {u"fl_iscritto_elenco"_s, elenco},
              {u"cd_allegato0"_s, true},
              {u"cd_allegato3"_s, true},
              {u"cd_allegato4"_s, true}},
             chiave, chiave, domanda);
}

// A few members have asked to leave, and one to come back.
void Iscritti::domandePresentate()
{
    const auto numeri = [this](const QString &tipo, const QString &motivo, int quanti) {
        return m.db.tutte(u"SELECT nr_collegio, cd_matr FROM status_ragioniere AS ultimo WHERE cd_evento = 'AL' "
                          "AND cd_tip_evento = ? AND cd_mot_evento = ? AND NOT EXISTS (SELECT 1 FROM status_ragioniere "
                          "WHERE cd_matr = ultimo.cd_matr AND rowid > ultimo.rowid) ORDER BY rowid LIMIT ?"_s,
                          tipo, motivo, quanti);
    };
    QVariantMap domanda{{u"cd_tipo_domanda"_s, u"CA"_s}, {u"cd_mot_domanda"_s, u"AL"_s}, {u"cd_mot_evento"_s, u"RI"_s}};
    for (const Record &iscritto : numeri(u"IS"_s, u"IS"_s, 2))
        presenta(domanda, iscritto.intero(1), iscritto.intero(0), m.misura.oggi.addDays(-9));
    domanda.insert({{u"cd_mot_evento"_s, u"TR"_s},
                    {u"cd_sg_prov_collegio"_s, u"MO"_s},
                    {u"dt_nulla_osta"_s, m.misura.oggi.addDays(-2)}});
    for (const Record &iscritto : numeri(u"IS"_s, u"TR"_s, 1))
        presenta(domanda, iscritto.intero(1), iscritto.intero(0), m.misura.oggi.addDays(-12));
    for (const Record &cancellato : numeri(u"CA"_s, u"RI"_s, 1)) {
        m.db.esegui(u"UPDATE ragioniere SET cd_domanda = 1 WHERE cd_matr = ?"_s, cancellato.intero(1));
        presenta({{u"cd_tipo_domanda"_s, u"IS"_s}, {u"cd_mot_domanda"_s, u"AL"_s}, {u"cd_mot_evento"_s, u"RE"_s}},
                 cancellato.intero(1), cancellato.intero(0), m.misura.oggi.addDays(-6));
    }
}

void Iscritti::presenta(QVariantMap domanda, int chiave, int numero, QDate data)
{
    domanda.insert({{u"nr_protocollo"_s, protocollo(data)},
                    {u"dt_protocollo"_s, data},
                    {u"cd_data_pres"_s, data},
                    {u"dt_istruttoria"_s, data},
                    {u"cd_matr"_s, chiave},
                    {u"nr_albo"_s, 1},
                    {u"nr_collegio"_s, numero},
                    {u"st_istruttoria"_s, u"DP"_s}});
    m.db.inserisci(u"tb_domande_rag"_s, domanda);
}

} // namespace

void aggiungiIscritti(Cantiere &cantiere)
{
    Iscritti(cantiere).crea();
    clsStatus(cantiere.db, cantiere.edizione, cantiere.misura.oggi).ricostruisci();
}
