/*
 * Builds the SELECT that finds people for the picker window, as SQL text together with the values
 * for its question marks. The statement starts from fixed joins limited to the ordinary or the
 * special list, then takes on the status, the personal criteria, the extra criteria and the
 * number, and ends with the sort order. Values are bound by position, so each piece of text must
 * be added together with its own values and in the same order.
 */
#include "registers/members/search/picker.h"

#include "registers/common/status/status_conditions.h"

Condizione RicercaPersona::istruzione(const Edizione &edizione) const
{
    const QString colonnaNumero = edizione.conSezioni() ? u"ragioniere.nr_sezione"_s
                                  : elencoSpeciale      ? u"ragioniere.nr_elenco"_s
                                                        : u"ragioniere.nr_collegio"_s;
    // A person with three languages and two qualifications gives six joined rows; DISTINCT folds
    // them into one, because no column of the joined tables is selected. COALESCE keeps the
    // surname of someone whose first name is NULL, since || with NULL gives NULL.
    Condizione sql{u"SELECT DISTINCT ragioniere.cd_matr, "_s + colonnaNumero
                       + u" AS numero, ragioniere.nr_albo, ragioniere.ds_cognome, ragioniere.ds_nome, "
                         "RTRIM(ragioniere.ds_cognome) || ' ' || RTRIM(COALESCE(ragioniere.ds_nome, '')) "
                         "AS cognome_nome, ragioniere.cd_fiscale, ragioniere.ds_comune_studio, "
                         "ragioniere.cd_cap_studio, ragioniere.ds_comune_res, ragioniere.cd_cap_res FROM ragioniere "
                         "JOIN stato_attuale ON stato_attuale.cd_matr = ragioniere.cd_matr "
                         "LEFT JOIN lingue_rag ON lingue_rag.cd_matr = ragioniere.cd_matr "
                         "LEFT JOIN titolo_studio_rag ON titolo_studio_rag.cd_matr = ragioniere.cd_matr "
                         "JOIN status_ragioniere ON status_ragioniere.cd_matr = ragioniere.cd_matr "
                         "WHERE stato_attuale.fl_iscritto_elenco = ? AND status_ragioniere.fl_iscritto_elenco = ?"_s,
                   {int(elencoSpeciale), int(elencoSpeciale)}};
    // On the Ravi a person may be on several of the college's registers; the record belongs to one of them.
    if (!elencoSpeciale)
        sql.testo += u" AND stato_attuale.nr_albo = ragioniere.nr_albo"_s;
    sql += eAnche(status());
    sql += persona.condizione(edizione, CriteriPersona::ConJolly);
    sql += altriCriteri;
    // Zero or less means that no number was asked for. The flag in the middle lets nr_sezioneBis
    // count only under SezioneDoppia.
    if (numero > 0)
        sql += eAnche({u"%1 = ? OR (? AND ragioniere.nr_sezioneBis = ?)"_s.arg(colonnaNumero),
                       {numero, edizione.numerazione == Numerazione::SezioneDoppia, numero}});
    const QString verso = discendente ? u" DESC"_s : QString();
    const QStringList chiavi =
        perNumero ? QStringList{u"ragioniere.nr_albo"_s, colonnaNumero}
                  : QStringList{u"ragioniere.ds_cognome COLLATE nomi"_s, u"ragioniere.ds_nome COLLATE nomi"_s};
    // DESC applies to a single key in SQL, so it is put after each one, not just after the last.
    sql.testo += u" ORDER BY "_s + chiavi.join(verso + u", "_s) + verso;
    return sql;
}

Condizione RicercaPersona::status() const
{
    // A status fixed by the operation replaces the user's choice and also drops the filter on
    // nrAlbo.
    const QString fisso = OperazioneScelta::trova(operazione).stato;
    const QString cercato = fisso.isEmpty() ? stato : fisso;
    Condizione registro;
    if (fisso.isEmpty() && nrAlbo != 0 && !elencoSpeciale)
        registro = {u"ragioniere.nr_albo = ?"_s, {nrAlbo}};
    // "IS*" looks only at the event code, while "IS" uses the shared condition. An empty or
    // unknown code sets no limit.
    const Condizione condizione = cercato == u"IS"    ? Stato::iscritto(Stato::Motivi::DiScelta)
                                  : cercato == u"I+S" ? Stato::iscrittoOSospeso(Stato::Motivi::DiScelta)
                                  : cercato == u"CA"  ? Stato::cancellato()
                                  : cercato == u"SO"  ? Stato::sospeso()
                                  : cercato == u"IS*" ? Condizione{u"stato_attuale.cd_tip_evento_al = 'IS'"_s, {}}
                                                      : Condizione{};
    return registro.vuota() ? condizione : registro + eAnche(condizione);
}
