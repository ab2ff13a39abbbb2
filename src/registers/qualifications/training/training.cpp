/*
 * Works out training credits with SQL over a separate database, opened read-only. The constructor
 * derives the order's code from the edition, and that code then selects the periods, the credit
 * lines and the rows. conti() runs the one statement that sums credits and computes what is
 * missing; conto() narrows it to one person. The public queries turn its rows into labelled
 * values, a verdict or a list of the members who fall short, and give an empty answer where there
 * is no order code.
 */
#include "registers/qualifications/training/training.h"

#include "core/setting_names.h"

namespace {

// These codes are matched against the ordine columns of the training tables.
const QString dorvalis = u"KZC"_s;
const QString solvaris = u"KZB"_s;

// Must stay in ascending order and not be empty: CaricaPeriodi() continues from the last entry,
// and periodiDi() reads the first. The regolamento is left at 0 here.
const std::vector<clsFPC::Periodo> periodiSolvaris{{u"Triennio 2014-2016"_s, 2014, 2016},
                                                   {u"Triennio 2017-2019"_s, 2017, 2019},
                                                   {u"Triennio 2020-2022"_s, 2020, 2022}};
// The fourth value is the regolamento, which changes from 1 to 2 with the period that starts in
// 2017. The year 2016 lies in none of these periods, though periodiDi() can still list it as a
// single year.
const std::vector<clsFPC::Periodo> periodiDorvalis{{u"Triennio 2008-2010"_s, 2008, 2010, 1},
                                                   {u"Triennio 2011-2013"_s, 2011, 2013, 1},
                                                   {u"Biennio 2014-2015"_s, 2014, 2015, 1},
                                                   {u"Triennio 2017-2019"_s, 2017, 2019, 2},
                                                   {u"Triennio 2020-2022"_s, 2020, 2022, 2}};

using Prospetto = std::vector<std::pair<QStringView, QStringView>>; // label and column

// The second text of a pair must be a column that sqlConti returns, because crediti() looks it up
// by name. The lines are shown in this order.
const Prospetto creditiSolvaris{{u"Crediti certificati", u"certificati"},
                                {u"Crediti autocertificati", u"autocertificati"},
                                {u"Crediti annullati", u"annullati"},
                                {u"Crediti totali", u"totali"},
                                {u"Crediti computabili", u"computabili"},
                                {u"Crediti su materie obbligatorie", u"obbligatori"},
                                {u"Crediti esentati (ordinari)", u"esentati_ordinari"},
                                {u"Crediti esentati su materie obbligatorie", u"esentati_obbligatori"},
                                {u"Crediti esentati totali", u"esentati"},
                                {u"Totale accreditamenti", u"accreditamenti"}};

const Prospetto creditiDorvalis{{u"Crediti certificati", u"certificati"},
                                {u"Crediti autocertificati", u"autocertificati"},
                                {u"Crediti annullati", u"annullati"},
                                {u"Crediti computabili", u"computabili"},
                                {u"Crediti su materie obbligatorie", u"obbligatori"},
                                {u"Crediti esentati su materie obbligatorie", u"esentati_obbligatori"},
                                {u"Crediti esentati", u"esentati"},
                                {u"Crediti caratterizzanti", u"caratterizzanti"},
                                {u"Crediti non caratterizzanti", u"non_caratterizzanti"},
                                {u"Crediti REL", u"rel"},
                                {u"Crediti SAF", u"saf"},
                                {u"Crediti OCC", u"occ"},
                                {u"Totale accreditamenti", u"accreditamenti"}};

// One row for each professional of order ?1 who meets %1, over the years ?2 to ?3, against constraint ?4. He owes its
// yearly credits for the years in which he is bound, less what he is exempted from.
const QString sqlConti = uR"(
    WITH eventi AS (SELECT *, crediti * (NOT annullato) AS validi, crediti * (computabile AND NOT annullato) AS utili
                    FROM fpc_accreditamenti WHERE anno BETWEEN ?2 AND ?3 AND %1),
    somme AS (
        SELECT P.*, MAX(?3 - MAX(?2, primo_anno) + 1, 0) AS anni, TOTAL(validi * (NOT autocertificato)) AS certificati,
            TOTAL(validi * autocertificato) AS autocertificati, TOTAL(crediti * annullato) AS annullati,
            TOTAL(validi) AS totali, TOTAL(utili) AS computabili, TOTAL(utili * obbligatorio) AS obbligatori,
            TOTAL(utili * caratterizzante) AS caratterizzanti, TOTAL(utili * (NOT caratterizzante)) AS non_caratterizzanti,
            TOTAL(utili * (ambito = 'REL')) AS rel, TOTAL(utili * (ambito = 'SAF')) AS saf,
            TOTAL(utili * (ambito = 'OCC')) AS occ, TOTAL(NOT annullato) AS accreditamenti,
            (SELECT TOTAL(ordinari) FROM fpc_esenzioni E WHERE E.codice_fiscale = P.codice_fiscale
             AND E.anno BETWEEN ?2 AND ?3) AS esentati_ordinari,
            (SELECT TOTAL(obbligatori) FROM fpc_esenzioni E WHERE E.codice_fiscale = P.codice_fiscale
             AND E.anno BETWEEN ?2 AND ?3) AS esentati_obbligatori
        FROM fpc_professionisti P LEFT JOIN eventi USING (codice_fiscale) WHERE P.ordine = ?1 AND %1
        GROUP BY P.codice_fiscale)
    SELECT somme.*, esentati_ordinari + esentati_obbligatori AS esentati,
        MAX(round(anni * crediti_annui - esentati_ordinari - esentati_obbligatori - computabili, 2), 0) AS mancanti,
        MAX(round(anni * obbligatori_annui - esentati_obbligatori - obbligatori, 2), 0) AS obbligatori_mancanti
    FROM somme LEFT JOIN fpc_vincoli V ON V.id = ?4 ORDER BY nominativo COLLATE nomi)"_s;

// The SQL has already rounded both shortfalls to two decimals and cut them off at 0. In 2020-2022,
// someone bound from 2021 counts 2 years; at 30 credits a year, with 10 exempted and 45
// computable, 60 - 10 - 45 leaves 5 missing, hence false. Whoever is bound after the period counts
// 0 years and owes nothing.
bool inRegola(const Record &conto)
{
    return conto.reale(u"mancanti") <= 0 && conto.reale(u"obbligatori_mancanti") <= 0;
}

// QString::number() writes a point whatever the locale and no trailing zeros, so 12.5 becomes 12,5
// and 30.0 becomes 30.
QString crediti(const Record &conto, QStringView colonna)
{
    return QString::number(conto.reale(colonna)).replace(u'.', u',');
}

// Without it nothing would be owed, and everybody would seem in order.
void esigiVincolo(Database &db, const QString &ordine, int vincolo)
{
    // The order is tested along with the id, so a constraint of the other order is refused as
    // well.
    esigi(db.esiste(u"SELECT 1 FROM fpc_vincoli WHERE ordine = ? AND id = ?"_s, ordine, vincolo),
          u"Il vincolo formativo non è presente nella procedura FPC!"_s);
}

// The id becomes the entry's code, which the windows read back to name the chosen constraint.
std::vector<VoceLista> voci(const std::vector<Record> &righe)
{
    std::vector<VoceLista> elenco;
    for (const Record &riga : righe)
        elenco.push_back({riga.testo(u"descrizione"), riga.intero(u"id")});
    return elenco;
}

} // namespace

// An edition outside the table gets an empty order code. The file is opened in that case too.
clsFPC::clsFPC(const Sessione &sessione)
    : m_ordine(
        QHash<QString, QString>{{u"DORVALIS"_s, dorvalis}, {u"SOLVARIS"_s, solvaris}}.value(sessione.edizione.codice))
{
    // A relative setting is resolved against the database folder, while an absolute path replaces
    // it. An empty setting leaves the folder itself, which isFile() turns down.
    const QFileInfo file(QDir(sessione.cartelle.database), sessione.impostazioni(Impostazioni::FpcDB));
    esigi(file.isFile(),
          u"Attenzione, il percorso del database FPC non è configurato correttamente! (VekGenerali->FpcDB)"_s);
    try {
        m_db = std::make_unique<Database>(file.absoluteFilePath(), Database::SolaLettura);
        // A trial run: the condition 0 matches nobody, but preparing the statement makes SQLite
        // resolve the tables and columns it names. A file without them thus fails here, not at the
        // first question.
        conti({}, 0, {u"0"_s, {}});
    } catch (const Errore &errore) {
        throw Rifiuto(u"Attenzione, il database FPC %1 non è leggibile!\n%2"_s.arg(file.absoluteFilePath(),
                                                                                   QString::fromUtf8(errore.what())));
    }
}

// Each follows the one before. Its years are those that a constraint names, else three.
std::vector<clsFPC::Periodo> clsFPC::CaricaPeriodi(int annoCorrente) const
{
    // Captures two four-digit years with something other than digits between them: "Triennio
    // 2023-2025" gives 2023 and 2025.
    static const QRegularExpression anni(u"(\\d{4})\\D+(\\d{4})"_s);
    if (m_ordine.isEmpty())
        return {};
    // Sorted by first year, as lower_bound() below needs. Of two constraints that start in the
    // same year, try_emplace() keeps the one with the lower id.
    std::map<int, Periodo> vincolati;
    for (const Riga &vincolo :
         m_db->righe(u"SELECT descrizione, regolamento FROM fpc_vincoli WHERE ordine = ? ORDER BY id"_s, m_ordine)) {
        const QRegularExpressionMatch nominati = anni.match(vincolo.testo(0));
        // Without a match both captures are empty and convert to 0, so the test primo < ultimo
        // skips the constraint.
        const int primo = nominati.captured(1).toInt();
        if (const int ultimo = nominati.captured(2).toInt(); primo < ultimo)
            vincolati.try_emplace(primo, Periodo{{}, primo, ultimo, vincolo.intero(1)});
    }

    std::vector<Periodo> periodi = m_ordine == dorvalis ? periodiDorvalis : periodiSolvaris;
    // Adds periods until one reaches the current year. After 2020-2022, dopo is 2023: a constraint
    // starting in 2023, 2024 or 2025 supplies the next period, and otherwise it is 2023-2025 with
    // the regolamento of the period before. Either way the new period ends later than the last, so
    // the loop comes to an end.
    while (periodi.back().ultimoAnno < annoCorrente) {
        const int dopo = periodi.back().ultimoAnno + 1;
        const auto vincolato = vincolati.lower_bound(dopo);
        Periodo periodo = vincolato != vincolati.end() && vincolato->first < dopo + 3
                              ? vincolato->second
                              : Periodo{{}, dopo, dopo + 2, periodi.back().regolamento};
        // Counts both end years: 2023-2024 lasts 2 and is a Biennio, 2023-2025 lasts 3 and is a
        // Triennio. Other lengths become Periodo.
        const int durata = periodo.ultimoAnno - periodo.primoAnno + 1;
        periodo.descrizione = u"%1 %2-%3"_s.arg(durata == 3   ? u"Triennio"
                                                : durata == 2 ? u"Biennio"
                                                              : u"Periodo")
                                  .arg(periodo.primoAnno)
                                  .arg(periodo.ultimoAnno);
        periodi.push_back(periodo);
    }
    return periodi;
}

// For SOLVARIS, registration in 2018 seen from 2020 drops 2014-2016 and gives 2017-2019,
// 2020-2022, then the single years 2018, 2019 and 2020.
std::vector<clsFPC::Periodo> clsFPC::periodiDi(int annoIscrizione, int annoCorrente) const
{
    std::vector<Periodo> periodi = CaricaPeriodi(annoCorrente);
    if (periodi.empty())
        return {};
    // Read before the erase, while front() is still the first period. Afterwards the list can be
    // empty, if the registration year lies beyond the last period.
    const int primo = std::max(annoIscrizione, periodi.front().primoAnno);
    std::erase_if(periodi, [&](const Periodo &periodo) { return periodo.ultimoAnno < annoIscrizione; });
    for (int anno = primo; anno <= annoCorrente; ++anno)
        periodi.push_back({u"Anno %1"_s.arg(anno), anno, anno});
    return periodi;
}

std::vector<VoceLista> clsFPC::GetRegolamenti() const
{
    return voci(m_db->tutte(u"SELECT * FROM fpc_regolamenti WHERE ordine = ? ORDER BY id"_s, m_ordine));
}

std::vector<VoceLista> clsFPC::GetVincoliGruppoPeriodi(int regolamento) const
{
    // A bound 0 is in the list whatever the row holds, so it lets every regolamento through;
    // another number matches its own rows. For orders other than DORVALIS the filter is switched
    // off by passing 0.
    return voci(m_db->tutte(u"SELECT * FROM fpc_vincoli WHERE ordine = ? AND ? IN (0, regolamento) ORDER BY id"_s,
                            m_ordine, m_ordine == dorvalis ? regolamento : 0));
}

std::vector<Record> clsFPC::conti(const Periodo &periodo, int vincolo, const Condizione &chi) const
{
    // The condition is pasted in twice, for the events and for the professionals, so a column it
    // names must exist in both tables. Its text isn't escaped: values belong in chi.valori,
    // numbered from ?5, after the four fixed ones. The LEFT JOIN keeps professionals without
    // events, and TOTAL gives them 0 instead of null.
    return m_db->tutte(sqlConti.arg(chi.testo), m_ordine, periodo.primoAnno, periodo.ultimoAnno, vincolo, chi.valori);
}

Record clsFPC::conto(const QString &codiceFiscale, const Periodo &periodo, int vincolo) const
{
    // The statement groups by codice_fiscale, so at most one row comes back. A code registered
    // under another order finds none.
    const std::vector<Record> suo = conti(periodo, vincolo, {u"codice_fiscale = ?5"_s, {codiceFiscale.trimmed()}});
    esigi(!suo.empty(), u"Attenzione: non esiste nessun nominativo nella procedura FPC con questo codice fiscale!"_s);
    return suo.front();
}

std::vector<clsFPC::Voce> clsFPC::GetCreditiIscritto(const QString &codiceFiscale, const Periodo &periodo) const
{
    if (m_ordine.isEmpty())
        return {};
    // The constraint affects just the two shortfalls, which aren't listed here, so 0 will do.
    const Record suo = conto(codiceFiscale, periodo, 0);
    std::vector<Voce> risposta;
    for (const auto &[descrizione, colonna] : m_ordine == dorvalis ? creditiDorvalis : creditiSolvaris)
        risposta.push_back({descrizione.toString(), crediti(suo, colonna)});
    if (m_ordine == solvaris)
        risposta.push_back({u"Note"_s, suo.testo(u"note")});
    return risposta;
}

std::vector<clsFPC::Voce> clsFPC::VerificaPosizioneFormativaSingoloProfessionista(const QString &codiceFiscale,
                                                                                  const Periodo &periodo,
                                                                                  int vincolo) const
{
    if (m_ordine.isEmpty())
        return {};
    esigiVincolo(*m_db, m_ordine, vincolo);
    const Record suo = conto(codiceFiscale, periodo, vincolo);
    // The shortfalls are returned with a favourable verdict too, and are then 0.
    return {{u"Posizione formativa regolare"_s, inRegola(suo) ? u"Vero"_s : u"Falso"_s},
            {u"CFP mancanti"_s, crediti(suo, u"mancanti")},
            {u"CFP obbl. mancanti"_s, crediti(suo, u"obbligatori_mancanti")}};
}

std::vector<clsFPC::Professionista> clsFPC::ElencoProfessionistiNonInRegola(const Periodo &periodo, int vincolo) const
{
    if (m_ordine.isEmpty())
        return {};
    esigiVincolo(*m_db, m_ordine, vincolo);
    std::vector<Professionista> elenco;
    // The condition 1 holds for every professional of the order. The rows come sorted by
    // nominativo, and the result keeps that order.
    for (const Record &suo : conti(periodo, vincolo, {u"1"_s, {}})) {
        if (!inRegola(suo))
            elenco.push_back({suo.testo(u"nominativo"), suo.intero(u"cd_matr")});
    }
    return elenco;
}
