#include "national/communications/courses.h"

#include "registers/common/codes/courses.h"

using namespace EsportazioneCorsi;
using Comunicazioni::aCapo;

namespace {

constexpr int antincendio = 1; // types that members qualify for on a day of their own
constexpr int sicurezza = 2;

struct Corso
{
    QString descrizione;
    QDate giorno;
    int ore = 0;
    QString note;

    bool valido() const { return giorno.isValid() && ore != 0; }
};

// A column that the member's record fills.
struct DaScheda
{
    QString colonna;
    ColonnaFoglio foglio;
};

QHash<int, std::vector<Corso>> corsiDeiScelti(const Sessione &sessione, int tipo)
{
    QHash<int, std::vector<Corso>> corsi;
    for (const Riga &riga : sessione.db.righe(
             u"SELECT cd_matr, attfreq, dt_corso, ore_corso, ds_note FROM %1 JOIN attestati_frequenza USING (attfreq) "
             "WHERE tip_attfreq = ? AND cd_matr IN (SELECT cd_matr FROM tmp_rag WHERE Username = ?) "
             "ORDER BY attfreq, dt_corso"_s.arg(Corsi::tabellaAttestati(sessione.edizione)),
             tipo, sessione.postazione))
        corsi[riga.intero(0)].push_back({riga.testo(1), riga.data(2), riga.intero(3), riga.testo(4)});
    return corsi;
}

std::vector<DaScheda> datiDelMembro(const Edizione &edizione, int tipo)
{
    const bool perCollegio = edizione.e({u"SOLVARIS", u"BELMIRAX", u"LUMERADO", u"TESSAVORNE", u"PALMERODE"});
    std::vector<DaScheda> dati{{u"ds_cognome"_s, {u"Cognome"_s}}, {u"ds_nome"_s, {u"Nome"_s}}};
    if (edizione.e({u"SOLVARIS", u"FALCORIN", u"ZORVANTE", u"BELMIRAX"}))
        dati.push_back({u"Set"_s, {u"Sezione"_s}});
    dati.insert(dati.end(),
                {{perCollegio ? u"nr_collegio"_s : u"nr_sezione"_s, {u"Numero Iscrizione"_s, Formato::Numero}},
                 {u"dt_iscrizione"_s, {u"Data Iscrizione"_s, Formato::Data}},
                 {u"dt_prima_iscrizione"_s, {u"Data Prima Iscrizione"_s, Formato::Data}},
                 {u"ds_ordine"_s, {u"Provenienza"_s}},
                 {u"ds_internet"_s, {u"Email"_s}},
                 {u"ds_legalmail"_s, {u"Pec"_s}},
                 {u"nr_tl_res"_s, {u"Telefono1"_s}},
                 {u"nr_tl_res2"_s, {u"Telefono2"_s}},
                 {u"nr_tl_studio"_s, {u"TelefonoStudio1"_s}},
                 {u"nr_tl_studio2"_s, {u"TelefonoStudio2"_s}},
                 {u"nr_tl_studio3"_s, {u"TelefonoStudio3"_s}}});
    if (tipo == antincendio) {
        dati.insert(dati.end(), {{u"legge818"_s, {u"Codice818"_s}},
                                 {u"Requisiti818"_s, {u"Requisiti818"_s}},
                                 {u"dt_domanda818"_s, {u"Domanda818"_s, Formato::Data}},
                                 {u"dt_delibera818"_s, {u"Delibera818"_s, Formato::Data}}});
    }
    if (tipo == sicurezza)
        dati.push_back({u"dt_abil_legge81/08"_s, {u"Abilitazione 81/08"_s, Formato::Data}});
    return dati;
}

class Elaborazione
{
public:
    Elaborazione(const Sessione &sessione, const Opzioni &opzioni);
    Esito concludi();

private:
    struct Periodo
    {
        QDate inizioControllo;
        QDate dal;
        QDate al;

        bool contiene(QDate giorno) const
        {
            return giorno.isValid() && giorno >= dal && (!al.isValid() || giorno <= al);
        }
    };
    Periodo periodo(const Record &membro) const;
    void aggiungi(const Record &membro, const std::vector<Corso> &corsi);
    QVariantList situazione(const Periodo &periodo, int ore) const;
    QString avviso(const Corso &corso);
    std::vector<ColonnaFoglio> colonne() const;

    const Opzioni m_opzioni;
    const Corsi::Tipo m_tipo;
    const std::vector<DaScheda> m_dati;
    const bool m_conOre = m_opzioni.soloSessione && m_tipo.ore > 0;
    QList<QVariantList> m_righe;
    int m_senzaData = 0;
    int m_senzaOre = 0;
};

Elaborazione::Elaborazione(const Sessione &sessione, const Opzioni &opzioni)
    : m_opzioni(opzioni),
      m_tipo(Corsi::tipi().at(size_t(opzioni.tipo))),
      m_dati(datiDelMembro(sessione.edizione, opzioni.tipo))
{
    const QHash<int, std::vector<Corso>> corsi = corsiDeiScelti(sessione, opzioni.tipo);
    QStringList lette{u"cd_matr"_s};
    for (const DaScheda &dato : m_dati)
        lette << identificatore(dato.colonna);
    for (const Record &membro :
         sessione.db.tutte(u"SELECT %1 FROM tmp_rag JOIN ragioniere USING (cd_matr) "
                           "WHERE Username = ? ORDER BY tmp_rag.rowid"_s.arg(lette.join(u", "_s)),
                           sessione.postazione))
        aggiungi(membro, corsi.value(membro.intero(0)));
}

Elaborazione::Periodo Elaborazione::periodo(const Record &membro) const
{
    if (!m_tipo.riferimento.isValid())
        return {.al = m_opzioni.controllo};
    const QDate inizio = std::max(
        m_tipo.riferimento, membro.data(m_opzioni.tipo == antincendio ? u"dt_delibera818" : u"dt_abil_legge81/08"));
    if (!m_opzioni.soloSessione)
        return {inizio, {}, m_opzioni.controllo};
    int anni = 0;
    while (inizio.addYears(anni + m_tipo.anni) <= m_opzioni.controllo)
        anni += m_tipo.anni;
    return {inizio, inizio.addYears(anni), inizio.addYears(anni + m_tipo.anni).addDays(-1)};
}

void Elaborazione::aggiungi(const Record &membro, const std::vector<Corso> &corsi)
{
    const Periodo suo = periodo(membro);
    int ore = 0;
    std::vector<Corso> elencati;
    for (const Corso &corso : corsi) {
        if (suo.contiene(corso.giorno))
            ore += corso.ore;
        if ((suo.contiene(corso.giorno) || !corso.giorno.isValid()) && (corso.valido() || !m_opzioni.senzaNonValidi))
            elencati.push_back(corso);
    }
    if (m_conOre && m_opzioni.quali == (ore >= m_tipo.ore ? Quali::NonInRegola : Quali::InRegola))
        return;

    QVariantList persona = membro.valori().mid(1);
    if (m_opzioni.tipo != 0)
        persona << m_tipo.nome;
    const QVariantList totali = situazione(suo, ore);
    if (elencati.empty())
        m_righe.push_back(persona + QVariantList(3) + totali + QVariantList(2));
    for (const Corso &corso : elencati) {
        m_righe.push_back(persona
                          + QVariantList{corso.descrizione, corso.giorno.isValid() ? corso.giorno : QVariant(),
                                         corso.ore ? corso.ore : QVariant()}
                          + totali + QVariantList{corso.note, avviso(corso)});
    }
}

QVariantList Elaborazione::situazione(const Periodo &periodo, int ore) const
{
    QVariantList valori;
    if (m_conOre) {
        valori << (ore ? ore : QVariant()) << (ore >= m_tipo.ore ? u">=%1"_s : u"<%1"_s).arg(m_tipo.ore)
               << m_tipo.ore - ore;
    }
    if (m_tipo.riferimento.isValid())
        valori << periodo.inizioControllo;
    if (periodo.dal.isValid())
        valori << periodo.dal << periodo.al;
    return valori;
}

QString Elaborazione::avviso(const Corso &corso)
{
    m_senzaData += !corso.giorno.isValid();
    m_senzaOre += corso.ore == 0;
    return (corso.giorno.isValid() ? QString() : u"Data corso non valida!"_s)
           + (corso.ore != 0 ? QString() : u" Ore corso non valide!"_s);
}

std::vector<ColonnaFoglio> Elaborazione::colonne() const
{
    std::vector<ColonnaFoglio> tutte;
    std::ranges::transform(m_dati, std::back_inserter(tutte), &DaScheda::foglio);
    const auto se = [&tutte](bool presenti, std::initializer_list<ColonnaFoglio> altre) {
        if (presenti)
            tutte.insert(tutte.end(), altre);
    };
    se(m_opzioni.tipo != 0, {{u"Tipo Corso"_s}});
    se(true, {{u"Descrizione Corso"_s}, {u"Data Corso"_s, Formato::Data}, {u"Ore Corso"_s, Formato::Numero}});
    se(m_conOre, {{u"Totale Ore"_s, Formato::Numero}, {u"Situazione Ore"_s}, {u"Ore mancanti"_s, Formato::Numero}});
    se(m_tipo.riferimento.isValid(), {{u"Data Inizio Controllo"_s, Formato::Data}});
    se(m_tipo.riferimento.isValid() && m_opzioni.soloSessione,
       {{u"Data Inizio Sessione"_s, Formato::Data}, {u"Data Fine Sessione"_s, Formato::Data}});
    se(true, {{u"Note"_s}});
    se(m_senzaData + m_senzaOre > 0, {{u"Warning"_s}});
    return tutte;
}

Esito Elaborazione::concludi()
{
    QString avvisi;
    if (m_senzaData > 0)
        avvisi += u"Esportati %1 corsi con data corso non valida!"_s.arg(m_senzaData) + aCapo;
    if (m_senzaOre > 0)
        avvisi += u"Esportati %1 corsi con ore corso non valide!"_s.arg(m_senzaOre) + aCapo;
    if (avvisi.isEmpty())
        std::ranges::for_each(m_righe, &QVariantList::removeLast); // no column of warnings
    else
        avvisi += (m_conOre ? u"(Non sono stati conteggiati nel totale ore effettuate)"_s : QString()) + aCapo
                  + u"Controllare colonna 'Warning'"_s;
    return {{u"Corsi"_s, colonne(), std::move(m_righe)}, avvisi};
}

} // namespace

bool EsportazioneCorsi::conNonValidi(const Sessione &sessione, int tipo)
{
    return std::ranges::any_of(corsiDeiScelti(sessione, tipo), [](const std::vector<Corso> &corsi) {
        return !std::ranges::all_of(corsi, &Corso::valido);
    });
}

Esito EsportazioneCorsi::elabora(const Sessione &sessione, const Opzioni &opzioni)
{
    return Elaborazione(sessione, opzioni).concludi();
}
