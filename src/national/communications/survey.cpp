#include "national/communications/survey.h"

#include "national/communications/export_files.h"
#include "prints/data/work_rows.h"
#include "registers/common/places/places.h"
#include "registers/common/status/status_conditions.h"

using namespace Rilevazione;

namespace {

const QStringList categorie{u"Errore"_s,
                            u"Iscritti iniziali"_s,
                            u"Iscrizioni"_s,
                            u"Cancellazioni"_s,
                            u"Trasferimenti in Entrata"_s,
                            u"Trasferimenti in Uscita"_s,
                            u"Trasferimenti Interni"_s};

Condizione nati(QDate dal, QDate al)
{
    return dal.isValid() || al.isValid() ? eAnche(traDate(u"dt_nascita"_s, dal, al)) : Condizione{};
}

// The columns of a person and of his event, in a register that keeps sections in its events or in one that does not.
QString colonne(Database &db, const QString &eventi, const QString &sezione)
{
    const bool conSezioni = db.esiste(u"SELECT 1 FROM %1 WHERE %2 <> ''"_s.arg(eventi, sezione));
    return u"SELECT cd_matr, TRIM(ds_cognome) || ' ' || TRIM(COALESCE(ds_nome, '')) AS nome, cd_fiscale, cd_sesso, "
           "%1 AS sua, %2 AS sezione_evento, cd_evento, cd_tip_evento, cd_mot_evento, ds_mot_evento, dt_evento, "
           "s.nr_protocollo, "_s.arg(conSezioni ? u"p."_s + sezione : u"NULL"_s,
                                     conSezioni ? u"s."_s + sezione : u"'A'"_s);
}

Condizione eventiDegliIscritti(const Sessione &sessione, const Opzioni &opzioni)
{
    const Edizione &edizione = sessione.edizione;
    Condizione sql{
        colonne(sessione.db, u"status_ragioniere"_s, u"\"Set\""_s)
            + (edizione.conSezioni() ? u"p.nr_sezione"_s : u"IIF(p.fl_iscritto_elenco, p.nr_elenco, p.nr_collegio)"_s)
            + u" AS numero, 0 AS cessato, dt_dec_canc AS decorrenza, (SELECT COALESCE(dt_istruttoria, '') "
              "FROM tb_domande_rag WHERE rowid = %1) AS domanda "
              "FROM status_ragioniere s JOIN ragioniere p USING (cd_matr) "
              "LEFT JOIN motivo_evento USING (cd_evento, cd_tip_evento, cd_mot_evento) "
              "WHERE cd_evento IN ('AL', 'EL') AND cd_tip_evento <> 'ST'"_s.arg(Stato::domanda(u"s"_s)),
        {}};
    if (edizione.e({u"DORVALIS"}))
        sql += {u" AND s.nr_albo = ?"_s, {Comunicazioni::registroPredefinito(sessione.db)}};
    return sql + nati(opzioni.iscrittiNatiDal, opzioni.iscrittiNatiAl)
           + Condizione{u" ORDER BY cd_matr, IIF(cd_tip_evento = 'CA', COALESCE(dt_dec_canc, dt_evento), dt_evento), "
                        "CASE WHEN cd_tip_evento <> 'CA' THEN 1 WHEN cd_mot_evento IN ('TA', 'TE') "
                        "OR sezione_evento = 'B' THEN 0 ELSE 2 END, s.rowid"_s,
                        {}};
}

Condizione eventiDeiPraticanti(const Sessione &sessione, const Opzioni &opzioni)
{
    const Condizione sql{
        colonne(sessione.db, u"status_praticante"_s, u"sezione"_s)
            + (sessione.edizione.praticantiPerSezione ? u"p.nr_sezione"_s : u"cd_matr"_s)
            + u" AS numero, cd_stato_corr IN ('FP', 'CA') AS cessato, dt_finale AS decorrenza, "
              "(SELECT COALESCE(dt_dec_canc, '') FROM tb_domande_prat d WHERE d.nr_collegio = s.cd_matr "
              "AND d.nr_albo IS s.nr_albo AND d.nr_protocollo = s.nr_protocollo AND d.dt_istruttoria = s.dt_evento) "
              "AS domanda FROM status_praticante s JOIN praticante p USING (cd_matr) "
              "LEFT JOIN motivo_evento USING (cd_evento, cd_tip_evento, cd_mot_evento) "
              "WHERE cd_evento = 'PR' AND cd_tip_evento IN ('IS', 'CA', 'FP', 'IN', 'PD')"_s,
        {}};
    return sql + nati(opzioni.praticantiNatiDal, opzioni.praticantiNatiAl)
           + Condizione{u" ORDER BY cd_matr, COALESCE(dt_finale, dt_evento), "
                        "CASE cd_tip_evento WHEN 'IS' THEN 0 WHEN 'FP' THEN 2 WHEN 'CA' THEN 3 ELSE 1 END, cd_prg"_s,
                        {}};
}

std::vector<Persona> persone(Database &db, const Condizione &eventi)
{
    std::vector<Persona> tutte;
    for (const Riga &riga : db.righe(eventi.testo, eventi.valori)) {
        if (const int chiave = riga.intero(u"cd_matr"); tutte.empty() || tutte.back().chiave != chiave) {
            tutte.push_back({chiave, riga.testo(u"nome"), riga.testo(u"cd_fiscale"), riga.testo(u"cd_sesso"),
                             riga.testo(u"sua"), riga.valore(u"numero"), riga.vero(u"cessato")});
        }
        tutte.back().eventi.push_back({riga.testo(u"cd_evento"), riga.testo(u"cd_tip_evento"),
                                       riga.testo(u"cd_mot_evento"), riga.testo(u"ds_mot_evento"),
                                       riga.testo(u"sezione_evento"), riga.data(u"dt_evento"), riga.data(u"decorrenza"),
                                       riga.testo(u"nr_protocollo"), !riga.nullo(u"domanda"), riga.data(u"domanda")});
    }
    return tutte;
}

QVariantMap riga(const Persona &persona, const QString &tipo, const Movimento &movimento)
{
    QVariantMap valori{{u"CdMatr"_s, persona.chiave},
                       {u"Tipo"_s, tipo},
                       {u"Nome"_s, persona.nome},
                       {u"CodFisc"_s, persona.codiceFiscale},
                       {u"Sesso"_s, persona.sesso},
                       {u"Set"_s, persona.sezione},
                       {u"NumIscr"_s, persona.numero},
                       {u"Stato"_s, int(movimento.categoria)},
                       {u"StatoDescr"_s, categorie[movimento.categoria]},
                       {u"Motivo"_s, movimento.motivo.trimmed()},
                       {u"Data"_s, movimento.data},
                       {u"Note"_s, movimento.note}};
    if (!movimento.colonna.isEmpty())
        valori.insert(movimento.colonna, movimento.quanti);
    return valori;
}

} // namespace

std::pair<QDate, QDate> Rilevazione::trimestre(int anno, int numero)
{
    if (anno < 1900 || numero < 1 || numero > 4)
        return {};
    const QDate dal(anno, 3 * numero - 2, 1);
    return {dal, dal.addMonths(3).addDays(-1)};
}

void Rilevazione::elabora(const Sessione &sessione, const Opzioni &opzioni)
{
    const QDate oggi = sessione.dialogo.oggi();
    std::vector<QVariantMap> righe;
    QSet<int> presenti;
    const auto percorri = [&](const Condizione &eventi, const QString &tipo, auto movimenti) {
        for (const Persona &persona : persone(sessione.db, eventi)) {
            for (const Movimento &movimento : movimenti(persona, opzioni, oggi)) {
                righe.push_back(riga(persona, tipo, movimento));
                presenti << movimento.categoria;
            }
        }
    };
    percorri(eventiDegliIscritti(sessione, opzioni), u""_s, movimentiDiIscritto);
    percorri(eventiDeiPraticanti(sessione, opzioni), u"P"_s, movimentiDiPraticante);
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
    const QString numero = QStringList{u"I"_s, u"II"_s, u"III"_s, u"IV"_s}.at((opzioni.dal.month() - 1) / 3);
    const QVariantMap formule{
        {u"Titolo"_s, questionario ? u"QUESTIONARIO DI RILEVAZIONE"_s : u""_s},
        {u"Intestazione1"_s, questionario ? u"RILEVAZIONE STATISTICA ORDINI"_s : u"RILEVAZIONE STATISTICA ORDINE"_s},
        {u"Intestazione2"_s, QString(edizione.nomeEnteDi() + u' ' + luogo).simplified().toUpper()},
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
