#include "core/setting_names.h"
#include "platform/values/format.h"
#include "registers/common/status/traineeship.h"
#include "registers/trainees/dates/end_date.h"
#include "registers/trainees/dates/report_due.h"
#include "update/steps/steps.h"

namespace Aggiornamento {

namespace {

// The members who have the surname and have, or had, the number that a trainee gives for his professional.
std::vector<Record> professionisti(Database &db, const QString &cognome, int numero)
{
    return db.tutte(u"SELECT nr_albo, nr_sezione, \"Set\" FROM ragioniere WHERE ds_cognome = ?1 AND (nr_collegio = ?2 "
                    "OR cd_matr IN (SELECT cd_matr FROM status_ragioniere WHERE nr_collegio = ?2))"_s,
                    cognome.trimmed(), numero);
}

// The first of them; without one, the number is that of somebody from elsewhere.
void assegnaDominus(Database &db, int praticante, const std::vector<Record> &iscritti)
{
    if (iscritti.empty()) {
        db.esegui(u"UPDATE praticante SET nr_sezione_prof = cd_nr_collegio, sezione_prof = '', cd_nr_albo = 0, "
                  "cd_nr_collegio = 0 WHERE cd_matr = ?"_s,
                  praticante);
    } else {
        db.esegui(u"UPDATE praticante SET cd_nr_albo = ?, nr_sezione_prof = ?, sezione_prof = ?, "
                  "ds_ordine_prof = '' WHERE cd_matr = ?"_s,
                  iscritti.front().valori(), praticante);
    }
}

struct VerificaDominus
{
    QString righe;
    int aggiornati = 0;
    int esterni = 0;
    int inesistenti = 0;
    int doppi = 0;

    void esamina(Database &db, const Record &praticante);
};

void VerificaDominus::esamina(Database &db, const Record &praticante)
{
    const int numero = praticante.intero(u"cd_nr_collegio");
    if (numero <= 0) {
        ++esterni;
        return;
    }
    const QString chi =
        u"%1 %2 su praticante %3 %4"_s.arg(praticante.testo(u"ds_cognome_prof"), praticante.testo(u"ds_nome_prof"),
                                           praticante.testo(u"ds_cognome"), praticante.testo(u"ds_nome"));
    const std::vector<Record> iscritti = professionisti(db, praticante.testo(u"ds_cognome_prof"), numero);
    if (iscritti.size() > 1) {
        righe += u"\n-Dominus omonimo "_s + chi;
        ++doppi;
        return;
    }
    assegnaDominus(db, praticante.intero(u"cd_matr"), iscritti);
    if (iscritti.empty())
        righe += u"\n-Dominus inesistente "_s + chi;
    ++(iscritti.empty() ? inesistenti : aggiornati);
}

// Who is not on the register is an outsider, and his number that of an outsider.
void distingueEsterni(Database &db, const QString &tabella, const QString &cognome, const QString &numero,
                      const QString &albo)
{
    for (const Record &riga : db.tutte(u"SELECT rowid, %1, %2 FROM %3 WHERE %2 > 0"_s.arg(cognome, numero, tabella))) {
        const std::vector<Record> iscritti = professionisti(db, riga.testo(1), riga.intero(2));
        db.aggiorna(tabella,
                    !iscritti.empty() ? QVariantMap{{albo, iscritti.front().valore(u"nr_albo")}}
                                      : QVariantMap{{u"nr_esterno"_s, riga.intero(2)}, {albo, 0}, {numero, 0}},
                    {u"rowid = ?"_s, {riga.lungo(0)}});
    }
}

void mettiInSezioneA(Database &db)
{
    const QString modello = u"UPDATE %1 SET nr_sezione = %2, sezione = 'A' "
                            "WHERE %2 > 0 AND COALESCE(nr_sezione, 0) = 0 AND %3 <> 'NI'"_s;
    db.esegui(modello.arg(u"praticante", u"cd_matr", u"cd_stato_corr"));
    db.esegui(modello.arg(u"tb_domande_prat", u"nr_collegio", u"st_istruttoria"));
    db.esegui(modello.arg(u"status_praticante", u"cd_matr", u"cd_tip_evento"));
    db.esegui(modello.arg(u"stato_attuale_prat", u"cd_matr", u"cd_tip_evento"));
}

} // namespace

QString ImpostaScadenzeAttestatiPraticanti(Dati &dati)
{
    Tirocinio::ricalcolaScadenze(dati.sessione);
    return u"fatto."_s;
}

// Dates of a former traineeship are none of the present one. Who is in practice without an end gets it.
void CompletaDateTirocinio(Dati &dati)
{
    const Condizione inPratica = Tirocinio::inCorso + eAnche({u"cd_stato_corr IN ('IS', 'IN', 'PD', 'FP')"_s, {}});
    const QString precedente =
        u"cd_tip_evento IN ('CA', 'FP') AND NOT (%1)"_s.arg(Tirocinio::sqlAttuale(u"status_praticante"_s));
    QStringList tolte;
    for (const Record &tornato : dati.db.tutte(
             u"SELECT cd_matr, ds_cognome, ds_nome, IIF(dt_inizio_pratica <= termine, dt_inizio_pratica, NULL) AS "
             "inizio, IIF(dt_fine_pratica <= termine, dt_fine_pratica, NULL) AS fine FROM praticante JOIN "
             "(SELECT cd_matr, MAX(dt_finale) AS termine FROM status_praticante WHERE %1 GROUP BY cd_matr) "
             "USING (cd_matr) WHERE %2 AND (inizio IS NOT NULL OR fine IS NOT NULL)"_s.arg(precedente,
                                                                                           inPratica.testo))) {
        dati.db.esegui(u"UPDATE praticante SET dt_inizio_pratica = IIF(?1 IS NULL, dt_inizio_pratica, NULL), "
                       "dt_fine_pratica = IIF(?2 IS NULL, dt_fine_pratica, NULL) WHERE cd_matr = ?3"_s,
                       tornato.valore(u"inizio"), tornato.valore(u"fine"), tornato.valore(u"cd_matr"));
        QStringList date;
        for (const QString &quale : {u"inizio"_s, u"fine"_s})
            if (!tornato.nullo(quale))
                date << quale + u' ' + testoData(tornato.data(quale));
        tolte << u"%1 %2 - %3"_s.arg(tornato.testo(u"ds_cognome"), tornato.testo(u"ds_nome"), date.join(u", "_s));
    }
    if (!tolte.isEmpty())
        dati.avvisa(u"Ai praticanti iscritti di nuovo sono state tolte le date del tirocinio precedente:\n"_s
                    + elencoBreve(tolte));
    const Condizione daCalcolare{
        u"(dt_fine_pratica IS NULL OR cd_matr IN (SELECT cd_matr FROM status_praticante WHERE %1))"_s.arg(precedente),
        {}};
    const QStringList righe = tolte + Tirocinio::ricalcolaFini(dati.sessione, inPratica + eAnche(daCalcolare)).avvisi;
    if (!righe.isEmpty())
        dati.riepilogo.riga(righe.join(u'\n') + u'\n');
    Tirocinio::ricalcolaScadenze(dati.sessione);
}

// Before version 0023 reports of whole half-years moved the start of a practice and the end of its pauses, and who came
// from another order had his first supervisor here since he began there.
void CorreggiDateTirocinio(Dati &dati)
{
    dati.db.esegui(
        u"UPDATE status_prof_praticante AS s SET data_cambio = %2 FROM praticante p WHERE p.cd_matr = "
        "s.cd_matr AND s.cognome IS p.ds_cognome_prof AND s.data_fine IS NULL AND s.data_cambio = %1 AND %2 > "
        "%1 AND NOT EXISTS (SELECT 1 FROM status_prof_praticante a WHERE a.cd_matr = s.cd_matr "
        "AND a.progressivo <> s.progressivo)"_s.arg(Tirocinio::sqlInizio(u"p"_s), Tirocinio::sqlInizioQui(u"p"_s)));
    const Condizione toccati{u"cd_stato_corr IN ('IS', 'IN', 'PD', 'FP') AND (dt_inizio_pratica IS NULL OR cd_matr IN "
                             "(SELECT cd_matr FROM status_praticante WHERE cd_tip_evento IN ('IN', 'PD')))"_s,
                             {}};
    const QStringList righe = Tirocinio::ricalcolaFini(dati.sessione, Tirocinio::inCorso + eAnche(toccati)).avvisi;
    if (!righe.isEmpty()) {
        dati.avvisa(u"È cambiata la data di fine pratica di:\n"_s + elencoBreve(righe));
        dati.riepilogo.riga(righe.join(u'\n') + u'\n');
    }
    Tirocinio::ricalcolaScadenze(dati.sessione);
}

QString ImpostaSezionePraticanti(Dati &dati)
{
    const bool conSezioni = !dati.per({u"meridant"_s});
    Dialogo &dialogo = dati.sessione.dialogo;
    const bool senzaSezione = dati.db.esiste(
        u"SELECT 1 FROM praticante WHERE cd_matr > 0 AND COALESCE(nr_sezione, 0) = 0 AND cd_stato_corr <> 'NI'"_s);
    if (senzaSezione) {
        if (conSezioni)
            dialogo.mostra(u"Attenzione: tutti i praticanti saranno inseriti nella sezione A del registro "
                           "<Tirocinanti Commercialisti>"_s);
        mettiInSezioneA(dati.db);
    }
    if (!conSezioni)
        dati.db.esegui(
            u"UPDATE praticante SET nr_collegio = cd_matr WHERE cd_matr > 0 AND COALESCE(nr_collegio, 0) = 0 "
            "AND cd_stato_corr <> 'NI'"_s);
    else if (constexpr QStringView unica = Impostazioni::NumerazioneUnicaPratODC.nome;
             !EsisteInVekGenerali(dati.db, unica)) {
        const bool separata = dialogo.conferma(u"Vuoi attivare la numerazione dei praticanti separata per sezione?"_s);
        ScriviVekGenerali(dati.db, unica, separata ? u"0"_s : u"1"_s,
                          u"Numerazione unica per i praticanti dei commercialisti"_s);
    }
    return fattoSe(senzaSezione);
}

QString ImpostaSezioneProfessionistaPraticanti(Dati &dati)
{
    Database &db = dati.db;
    if (!db.esiste(u"SELECT 1 FROM ragioniere WHERE \"Set\" = 'A'"_s))
        return u"non necessario - numerazione unica inesistente"_s;
    if (db.esiste(u"SELECT 1 FROM praticante WHERE nr_sezione_prof > 0 AND cd_matr > 0"_s))
        return u"non necessario"_s;
    for (const Record &riga : db.tutte(u"SELECT cd_matr, ds_cognome_prof, cd_nr_collegio FROM praticante "
                                       "WHERE cd_nr_collegio > 0 AND COALESCE(nr_sezione_prof, 0) = 0"_s)) {
        assegnaDominus(db, riga.intero(0), professionisti(db, riga.testo(1), riga.intero(2)));
    }
    db.esegui(u"UPDATE status_prof_praticante SET nr_sezione = nr_collegio WHERE data_cambio < '2008'"_s);
    return u"fatto"_s;
}

QString AggiornaProfessionistaEsterno(Dati &dati)
{
    constexpr QStringView segno = Impostazioni::AggiornaProfPraticanti.nome;
    if (EsisteInVekGenerali(dati.db, segno))
        return u"non necessario"_s;
    dati.db.esegui(u"UPDATE praticante SET cd_nr_albo = 0, cd_nr_collegio = 0, cd_matr_esterno = 0, nr_esterno = 0 "
                   "WHERE NOT studio_prof"_s);
    distingueEsterni(dati.db, u"praticante"_s, u"ds_cognome_prof"_s, u"cd_nr_collegio"_s, u"cd_nr_albo"_s);
    distingueEsterni(dati.db, u"status_prof_praticante"_s, u"cognome"_s, u"nr_collegio"_s, u"nr_albo"_s);
    ScriviVekGenerali(dati.db, segno, dati.sessione.dialogo.adesso().toString(u"dd/MM/yyyy HH:mm:ss"_s));
    return u"fatto"_s;
}

QString VerificaDominusPraticanti(Database &db, Dialogo &dialogo)
{
    VerificaDominus verifica;
    QString esito = u" ... fatto"_s;
    try {
        for (const Record &praticante :
             db.tutte(u"SELECT cd_matr, ds_cognome, ds_nome, ds_cognome_prof, ds_nome_prof, cd_nr_collegio "
                      "FROM praticante ORDER BY cd_matr"_s))
            verifica.esamina(db, praticante);
    } catch (const ErroreDatabase &) {
        esito = u" ... errore"_s;
    }
    if (verifica.doppi > 0)
        dialogo.mostra(u"Attenzione! Rilevati Dominus omonimi da aggiornare manualmente!"_s, Icona::Avviso);
    return verifica.righe
           + u" (Aggiornati:%1, Esterni:%2, Inesistenti:%3, Doppi:%4)"_s.arg(verifica.aggiornati)
                 .arg(verifica.esterni)
                 .arg(verifica.inesistenti)
                 .arg(verifica.doppi)
           + esito;
}

} // namespace Aggiornamento
