/*
 * Builds the rows of the quarterly survey of members and trainees, and the headings of its report.
 * elabora() reads the events with one query for members and one for trainees, groups them by
 * person with persone(), and turns them into movements with the functions declared in
 * survey_events.h. Members pass through completi() on the way, which takes section and number from
 * their history and adds the changes of section that have no event of their own. The order of the
 * queries matters, since both the grouping and the later walk read the events in sequence.
 */
#include "national/communications/survey.h"

#include "national/communications/export_files.h"
#include "prints/data/work_rows.h"
#include "registers/common/places/places.h"
#include "registers/common/status/history.h"
#include "registers/common/status/status_conditions.h"

using namespace Rilevazione;

namespace {

// Indexed by the number of the category, so the order must be that of the enumeration; the error
// comes first.
const QStringList categorie{u"Errore"_s,
                            u"Iscritti iniziali"_s,
                            u"Iscrizioni"_s,
                            u"Cancellazioni"_s,
                            u"Trasferimenti in Entrata"_s,
                            u"Trasferimenti in Uscita"_s,
                            u"Trasferimenti Interni"_s};

// With neither date the condition is empty and the query is not narrowed by birth.
Condizione nati(QDate dal, QDate al)
{
    return dal.isValid() || al.isValid() ? eAnche(traDate(u"dt_nascita"_s, dal, al)) : Condizione{};
}

// Without any there is one, A.
bool tieneSezioni(Database &db, const QString &eventi, const QString &sezione)
{
    // The column goes into the SQL as it is, so a name that is also a keyword must come already
    // quoted, as "Set" does. Rows where it is NULL do not count either, as NULL <> '' is not true.
    return db.esiste(u"SELECT 1 FROM %1 WHERE %2 <> ''"_s.arg(eventi, sezione));
}

// Common start of both queries, ending in a comma. Each must go on with sezione, numero, motivo,
// decorrenza and domanda, which persone() reads by name, and must call the events s.
const QString colonne =
    u"SELECT s.rowid AS riga, cd_matr, TRIM(ds_cognome) || ' ' || TRIM(COALESCE(ds_nome, '')) AS nome, cd_fiscale, "
    "cd_sesso, cd_evento, cd_tip_evento, ds_mot_evento, dt_evento, s.nr_protocollo, "_s;

Condizione eventiDegliIscritti(const Sessione &sessione, const Opzioni &opzioni)
{
    // The number is left NULL because completi() takes it from the history. In domanda NULL means
    // that there is no application, while an empty string means one without a date; persone()
    // relies on the difference.
    Condizione sql{colonne
                       + u"cd_mot_evento AS motivo, s.\"Set\" AS sezione, NULL AS numero, dt_dec_canc AS decorrenza, "
                         "(SELECT COALESCE(dt_istruttoria, '') FROM tb_domande_rag WHERE rowid = %1) AS domanda "
                         "FROM status_ragioniere s JOIN ragioniere p USING (cd_matr) "
                         "LEFT JOIN motivo_evento USING (cd_evento, cd_tip_evento, cd_mot_evento) "
                         "WHERE cd_evento IN ('AL', 'EL') AND cd_tip_evento <> 'ST'"_s.arg(Stato::domanda(u"s"_s)),
                   {}};
    // An event without a register of its own is taken to be in that of the member's record.
    if (sessione.edizione.e({u"DORVALIS"}))
        sql += {u" AND COALESCE(s.nr_albo, p.nr_albo) = ?"_s, {Comunicazioni::registroPredefinito(sessione.db)}};
    // The person comes first because persone() groups neighbouring rows. On one day a registration
    // has rank 1 and a cancellation 0 or 2. Leaving B to enter A gives 0 then 1, so he leaves
    // before he enters; entering B and leaving it on the same day gives 1 then 2. A cancellation
    // for TA or TE has rank 0 whatever its section.
    return sql + nati(opzioni.iscrittiNatiDal, opzioni.iscrittiNatiAl)
           + Condizione{u" ORDER BY cd_matr, IIF(cd_tip_evento = 'CA', COALESCE(dt_dec_canc, dt_evento), dt_evento), "
                        "CASE WHEN cd_tip_evento <> 'CA' THEN 1 WHEN cd_mot_evento IN ('TA', 'TE') OR s.\"Set\" = 'B' "
                        "AND NOT EXISTS (SELECT 1 FROM status_ragioniere i WHERE i.cd_matr = s.cd_matr "
                        "AND i.cd_evento = s.cd_evento AND i.dt_evento = COALESCE(s.dt_dec_canc, s.dt_evento) "
                        "AND i.cd_tip_evento = 'IS' AND i.\"Set\" = 'B') THEN 0 ELSE 2 END, s.rowid"_s,
                        {}};
}

// Only his registration has section and number: what comes after is as it was before, what was before as in his record.
// Only his application says that he leaves for another order.
Condizione eventiDeiPraticanti(const Sessione &sessione, const Opzioni &opzioni)
{
    // Takes the last value that is neither empty nor 0 among the events up to this one, then that
    // of the record, then altrimenti. With B on event 1 and nothing on event 2, event 2 gets B as
    // well.
    const auto suo = [](const QString &colonna, const QString &altrimenti) {
        return u"COALESCE((SELECT e.%1 FROM status_praticante e WHERE e.cd_matr = s.cd_matr AND e.cd_prg <= s.cd_prg "
               "AND e.%1 NOT IN ('', 0) ORDER BY e.cd_prg DESC LIMIT 1), NULLIF(p.%1, ''), %2)"_s.arg(colonna,
                                                                                                      altrimenti);
    };
    // Where no event has a section, all are in A. Otherwise a trainee with none anywhere gets A if
    // his current state is FP or CA, and an empty one if not, which the walk then marks as an
    // error.
    const QString sezione = tieneSezioni(sessione.db, u"status_praticante"_s, u"Sezione"_s)
                                ? suo(u"sezione"_s, u"IIF(cd_stato_corr IN ('FP', 'CA'), 'A', '')"_s)
                                : u"'A'"_s;
    const QString numero = sessione.edizione.praticantiPerSezione ? suo(u"nr_sezione"_s, u"NULL"_s) : u"cd_matr"_s;
    // A template used twice below, once for the motive and once for the date. IS instead of = lets
    // two missing register numbers match.
    const QString domanda =
        u"(SELECT %1 FROM tb_domande_prat d WHERE d.nr_collegio = s.cd_matr AND d.nr_albo IS s.nr_albo "
        "AND d.nr_protocollo = s.nr_protocollo AND d.dt_istruttoria = s.dt_evento)"_s;
    // arg() applies only to the last literal, not to the pieces joined before it, so their text is
    // not searched for placeholders. A cancellation whose application has motive TR takes TR as
    // its own, and is then counted as a transfer.
    const Condizione sql{
        colonne + sezione + u" AS sezione, "_s + numero
            + u" AS numero, IIF(cd_tip_evento = 'CA' AND %1 = 'TR', 'TR', cd_mot_evento) AS motivo, "
              "dt_finale AS decorrenza, %2 AS domanda FROM status_praticante s JOIN praticante p USING (cd_matr) "
              "LEFT JOIN motivo_evento USING (cd_evento, cd_tip_evento, cd_mot_evento) "
              "WHERE cd_evento = 'PR' AND cd_tip_evento IN ('IS', 'CA', 'FP', 'IN', 'PD')"_s.arg(
                  domanda.arg(u"cd_mot_evento"), domanda.arg(u"COALESCE(dt_dec_canc, '')")),
        {}};
    // On the same day IS comes first and FP before CA: the walk counts the FP and skips a
    // cancellation that follows it, so the reverse order would count both.
    return sql + nati(opzioni.praticantiNatiDal, opzioni.praticantiNatiAl)
           + Condizione{u" ORDER BY cd_matr, COALESCE(dt_finale, dt_evento), "
                        "CASE cd_tip_evento WHEN 'IS' THEN 0 WHEN 'FP' THEN 2 WHEN 'CA' THEN 3 ELSE 1 END, cd_prg"_s,
                        {}};
}

std::vector<Persona> persone(Database &db, const Condizione &eventi)
{
    std::vector<Persona> tutte;
    for (const Riga &riga : db.righe(eventi.testo, eventi.valori)) {
        // A new person starts when the key changes, so the rows must come sorted by cd_matr. Each
        // person is created together with a first event, and the walks depend on that list not
        // being empty.
        if (const int chiave = riga.intero(u"cd_matr"); tutte.empty() || tutte.back().chiave != chiave)
            tutte.push_back({chiave, riga.testo(u"nome"), riga.testo(u"cd_fiscale"), riga.testo(u"cd_sesso"), {}});
        tutte.back().eventi.push_back({riga.lungo(u"riga"), riga.testo(u"cd_evento"), riga.testo(u"cd_tip_evento"),
                                       riga.testo(u"motivo"), riga.testo(u"ds_mot_evento"), riga.testo(u"sezione"),
                                       riga.intero(u"numero"), riga.data(u"dt_evento"), riga.data(u"decorrenza"),
                                       riga.testo(u"nr_protocollo"), !riga.nullo(u"domanda"), riga.data(u"domanda")});
    }
    return tutte;
}

// Makes an event that has no row of its own. conDomanda avoids the warning of a missing
// application, and conIlSettore keeps it out of the check on the sequence, where it would look
// like a double registration.
Evento conIlSettore(const QString &tipo, const QString &motivo, const QString &descrizione,
                    const Storia::Sezione &sezione, QDate giorno)
{
    Evento evento;
    evento.registro = u"AL"_s;
    evento.tipo = tipo;
    evento.motivo = motivo;
    evento.descrizione = descrizione;
    evento.sezione = sezione.lettera;
    evento.numero = sezione.numero;
    evento.giorno = giorno;
    evento.conDomanda = evento.conIlSettore = true;
    return evento;
}

// His section and number on the day of each event; and the sections that he came into with a sector, which makes none.
std::vector<Evento> completi(const std::vector<Evento> &letti, const Storia &storia, const Edizione &edizione)
{
    std::vector<Evento> tutti;
    for (const Evento &letto : letti) {
        // A reference into tutti, which a later push_back may move. It is copied into altra before
        // the first one and not used after it.
        Evento &evento = tutti.emplace_back(letto);
        const auto fine = storia.eventi().end();
        const auto suo = std::ranges::find(storia.eventi(), letto.riga, &Storia::Evento::riga);
        // An event that the history does not have stays as it was read.
        if (suo == fine)
            continue;
        // The next event of the same register that enrols or cancels, which closes the period
        // opened by this one.
        const auto uscita = std::find_if(suo + 1, fine, [&](const Storia::Evento &altro) {
            return altro.stessoRegistro(*suo) && (altro.cancella() || altro.iscrive());
        });
        // True when the opposite event falls on the same day in the same register.
        const bool entraEdEsce = std::ranges::any_of(storia.eventi(), [&](const Storia::Evento &altro) {
            return altro.stessoRegistro(*suo) && altro.dal == suo->dal
                   && (suo->cancella() ? altro.iscrive() : altro.cancella());
        });
        // Editions without sections keep a single number, which is put in the section so that the
        // code below can always read it there.
        const auto iscrizione = [&](QDate giorno) {
            Storia::Iscrizione allora = storia.iscrizione(*suo, giorno);
            if (!edizione.conSezioni())
                allora.sezione.numero = allora.numero;
            return allora;
        };
        // A cancellation is read on the day before, when he still had his section: for one of 10
        // May the history is asked about 9 May.
        Storia::Iscrizione sua = iscrizione(suo->cancella() ? suo->dal.addDays(-1) : suo->dal);
        // The record speaks of one section; he may leave one and come into another on a day, or be in two.
        if (!suo->sezione.isEmpty() && (entraEdEsce || edizione.numerazione == Numerazione::SezioneDoppia))
            sua.sezione = {suo->sezione, edizione.conSezioni() ? suo->nrSezione : sua.numero, suo->dal};
        evento.sezione = sua.sezione.lettera;
        evento.numero = sua.sezione.numero;
        if (suo->iscrive())
            evento.decorrenza = {}; // an earlier day than that of the deliberation makes nobody a member
        // He comes and goes with both; the Elenco Speciale has him once.
        const bool inDue = !suo->elencoSpeciale && !sua.seconda.lettera.isEmpty();
        if (inDue && (suo->cancella() || suo->iscrive())) {
            // The second section gets the same event, marked so that the sequence check sees only
            // the first of the pair.
            Evento altra = evento;
            altra.sezione = sua.seconda.lettera;
            altra.numero = sua.seconda.numero;
            altra.conIlSettore = true;
            tutti.push_back(altra);
        }
        if (!suo->iscrive() || entraEdEsce || suo->elencoSpeciale)
            continue;

        // The state on the last day of the period, or on a far day if nothing closes it. Someone
        // registered in B in 2010, in A from 2015 and cancelled in 2020 has B at the start and A
        // here, so a CA from B and an IS into A are added, both on the day in 2015 when A began.
        const Storia::Iscrizione poi = iscrizione(uscita == fine ? QDate(9999, 12, 31) : uscita->dal.addDays(-1));
        if (poi.sezione.lettera != sua.sezione.lettera && poi.sezione.dal > suo->dal) {
            const QString passaggio = u"Passaggio alla sezione "_s + poi.sezione.lettera;
            tutti.push_back(conIlSettore(u"CA"_s, u"BA"_s, passaggio, sua.sezione, poi.sezione.dal));
            tutti.push_back(conIlSettore(u"IS"_s, u"BA"_s, passaggio, poi.sezione, poi.sezione.dal));
        }
        // A second section gained later is a plain registration; if he had it from the start,
        // inDue has already added it.
        if (!poi.seconda.lettera.isEmpty() && !inDue)
            tutti.push_back(conIlSettore(u"IS"_s, u"IS"_s, u"Iscrizione alla sezione "_s + poi.seconda.lettera,
                                         poi.seconda, poi.seconda.dal));
    }
    return tutti;
}

std::vector<Persona> iscritti(const Sessione &sessione, const Opzioni &opzioni)
{
    std::vector<Persona> tutti = persone(sessione.db, eventiDegliIscritti(sessione, opzioni));
    const std::vector<Storia> storie = Storia::tutte(sessione);
    const bool conSezioni = tieneSezioni(sessione.db, u"status_ragioniere"_s, u"\"Set\""_s);
    for (Persona &persona : tutti) {
        // The binary search needs the histories sorted by cdMatr. It may stop at the next higher
        // key, hence the comparison below.
        const auto sua = std::ranges::lower_bound(storie, persona.chiave, {}, &Storia::cdMatr);
        if (sua != storie.end() && sua->cdMatr() == persona.chiave)
            persona.eventi = completi(persona.eventi, *sua, sessione.edizione);
        for (Evento &evento : persona.eventi) {
            if (!conSezioni && evento.sezione.isEmpty())
                evento.sezione = u"A"_s;
        }
    }
    return tutti;
}

QVariantMap riga(const Persona &persona, const QString &tipo, const Movimento &movimento)
{
    QVariantMap valori{{u"CdMatr"_s, persona.chiave},
                       {u"Tipo"_s, tipo},
                       {u"Nome"_s, persona.nome},
                       {u"CodFisc"_s, persona.codiceFiscale},
                       {u"Sesso"_s, persona.sesso},
                       {u"Set"_s, movimento.sezione},
                       {u"NumIscr"_s, movimento.numero ? QVariant(movimento.numero) : QVariant()},
                       {u"Stato"_s, int(movimento.categoria)},
                       {u"StatoDescr"_s, categorie[movimento.categoria]},
                       {u"Motivo"_s, movimento.motivo.trimmed()},
                       {u"Data"_s, movimento.data},
                       {u"Note"_s, movimento.note}};
    // colonna names the column that takes the count, such as SezioneA or Elenco. It is empty when
    // the section is not valid, and the row then adds to no total.
    if (!movimento.colonna.isEmpty())
        valori.insert(movimento.colonna, movimento.quanti);
    return valori;
}

} // namespace

std::pair<QDate, QDate> Rilevazione::trimestre(int anno, int numero)
{
    if (anno < 1900 || numero < 1 || numero > 4)
        return {};
    // The fourth quarter starts in month 3 * 4 - 2 = 10; three months on, less a day, is 31
    // December.
    const QDate dal(anno, 3 * numero - 2, 1);
    return {dal, dal.addMonths(3).addDays(-1)};
}

void Rilevazione::elabora(const Sessione &sessione, const Opzioni &opzioni)
{
    const QDate oggi = sessione.dialogo.oggi();
    std::vector<QVariantMap> righe;
    QSet<int> presenti;
    // movimenti is either of the two walks, which take the same arguments. presenti is shared, so
    // a category is missing only if neither members nor trainees have it.
    const auto percorri = [&](const std::vector<Persona> &persone, const QString &tipo, auto movimenti) {
        for (const Persona &persona : persone) {
            for (const Movimento &movimento : movimenti(persona, opzioni, oggi)) {
                righe.push_back(riga(persona, tipo, movimento));
                presenti << movimento.categoria;
            }
        }
    };
    percorri(iscritti(sessione, opzioni), u""_s, movimentiDiIscritto);
    percorri(persone(sessione.db, eventiDeiPraticanti(sessione, opzioni)), u"P"_s, movimentiDiPraticante);
    // The loop needs the categories numbered in sequence from Iniziali to Interni. Missing initial
    // members are told only when they were asked for; errors are not among the categories checked.
    for (int categoria = opzioni.conIniziali() ? Iniziali : Iscrizioni; categoria <= Interni; ++categoria) {
        if (presenti.contains(categoria))
            continue;
        righe.push_back({{u"Stato"_s, categoria},
                         {u"StatoDescr"_s, categorie[categoria]},
                         {u"Nome"_s, QString(categorie[categoria] + u" mancanti nel trimestre!"_s)}});
    }
    Stampe::creaTabellaCon(sessione, u"tmpRSO"_s, righe);
}

void Rilevazione::intesta(Report &report, const Sessione &sessione, const Opzioni &opzioni)
{
    const Edizione &edizione = sessione.edizione;
    const bool questionario = edizione.e({u"DORVALIS"});
    const QString luogo = edizione.e({u"QUINTAVE"}) ? Luoghi::nomeProvincia(sessione.db, sessione.collegio.provincia)
                                                    : sessione.collegio.citta;
    const QString periodo = testoData(opzioni.dal) + u" - "_s + testoData(opzioni.al);
    // Taken from the first day alone: August gives (8 - 1) / 3 = 2, which is III.
    const QString numero = QStringList{u"I"_s, u"II"_s, u"III"_s, u"IV"_s}.at((opzioni.dal.month() - 1) / 3);
    const QVariantMap formule{
        {u"Titolo"_s, questionario ? u"QUESTIONARIO DI RILEVAZIONE"_s : u""_s},
        {u"Intestazione1"_s, questionario ? u"RILEVAZIONE STATISTICA ORDINI"_s : u"RILEVAZIONE STATISTICA ORDINE"_s},
        {u"Intestazione2"_s, Luoghi::enteDellaProvincia(sessione, luogo).toUpper()},
        {u"Intestazione3"_s,
         u"%1 TRIMESTRE %2 - Periodo %3"_s.arg(numero, QString::number(opzioni.dal.year()), periodo)},
        {u"Intestazione4"_s, QString(u"Movimenti Ravi, ES e Registro del periodo "_s + periodo)},
        {u"flgRaggruppaStato"_s, true},
        {u"flgRaggruppaNome"_s, false},
        {u"flgDettaglio"_s, !opzioni.soloRiepilogo},
        {u"flgSesso"_s, opzioni.perSesso}};
    for (const auto &[nome, valore] : formule.asKeyValueRange())
        report.offri(nome, valore);
}
