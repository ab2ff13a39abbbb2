/*
 * Builds the SQL for the less common search criteria, with the values sought passed as parameters.
 * condizione() handles the plain comparisons itself, then appends what dichiarazioni(),
 * abilitazioni() and date() return. A criterion left unset adds nothing, so the pieces can be
 * joined in sequence without testing which are present.
 */
#include "registers/members/search/criteria_more.h"

namespace {

QString colonna(const QString &nome)
{
    // Some columns, such as legge46/90, have a slash in their name, which bare SQL would read as a
    // division; hence the call to identificatore.
    return u"ragioniere."_s + identificatore(nome);
}

Condizione traIDichiarati(const QString &tabella, const QString &nome, const QString &valore)
{
    if (valore.isEmpty())
        return {};
    // The subquery only tests membership, so a member with several matching declarations doesn't
    // multiply the rows of the search. Table and column names are put into the text, so they must
    // be constants from the code; only valore is a parameter.
    return eAnche({u"ragioniere.cd_matr IN (SELECT cd_matr FROM %1 WHERE %2 = ?)"_s.arg(tabella, nome), {valore}});
}

Condizione ultimoConsegnato(const QString &tabella, const QString &numero, const QString &dove, std::optional<bool> si)
{
    if (!si)
        return {};
    // Sorting by numero downwards and taking one row tests the latest item alone. A member with no
    // item yields NULL, which matches neither true nor false. The text in dove must end with the
    // column that holds the member, because the comparison is written straight after it.
    return eAnche({u"(SELECT fl_consegnato FROM %1 WHERE %2 = ragioniere.cd_matr ORDER BY %3 DESC LIMIT 1) = ?"_s.arg(
                       tabella, dove, numero),
                   {int(*si)}});
}

} // namespace

Condizione AltriCriteri::condizione(const Edizione &edizione, bool elencoSpeciale) const
{
    Condizione tutte;
    if (!attivita.isEmpty())
        tutte +=
            eAnche({u"ragioniere.cd_attivita_iva1 = ? OR ragioniere.cd_attivita_iva2 = ?"_s, {attivita, attivita}});
    // These names are used as they come, so they must already carry their table or be a whole
    // expression; those in veri are bare and get the prefix from colonna().
    for (const auto &[nome, valore] : uguali)
        tutte += eAnche({nome + u" = ?"_s, {valore}});
    for (const QString &nome : veri)
        tutte += eAnche({colonna(nome), {}});
    return tutte + dichiarazioni(edizione) + abilitazioni() + date(elencoSpeciale);
}

Condizione AltriCriteri::dichiarazioni(const Edizione &edizione) const
{
    Condizione tutte;
    tutte += eAnche(Corsi::conAttestato(edizione, attestato));
    tutte += traIDichiarati(u"attivita_specifiche_dichiarate"_s, u"attspec"_s, attivitaSpecifica);
    tutte += traIDichiarati(u"dati_professionali_dich"_s, u"DatiProf"_s, datoProfessionale);
    tutte += ultimoConsegnato(u"tb_sigilli"_s, u"Progressivo"_s, u"cd_matr"_s, timbroConsegnato);
    tutte += ultimoConsegnato(u"tb_tesserini"_s, u"numero"_s, u"cd_classe = 'C' AND cd_matr"_s, tesserinoConsegnato);
    return tutte;
}

Condizione AltriCriteri::abilitazioni() const
{
    Condizione tutte;
    // The suspension and the period are read only when the law itself is asked for, so values left
    // over in them have no effect without it.
    if (legge818) {
        tutte += eAnche({u"ragioniere.legge818 <> ''"_s, {}});
        if (sospeso818)
            tutte += eAnche({u"ragioniere.fl_sosp818 = ?"_s, {int(*sospeso818)}});
        if (!data818.isEmpty() && !periodo818.vuoto())
            tutte += eAnche(traDate(colonna(data818), periodo818.dal, periodo818.al));
    }
    if (legge8108) {
        tutte += eAnche({colonna(u"fl_legge81/08"_s), {}});
        if (!periodo8108.vuoto())
            tutte += eAnche(traDate(colonna(data8108), periodo8108.dal, periodo8108.al));
    }
    return tutte;
}

Condizione AltriCriteri::date(bool elencoSpeciale) const
{
    if (data == Nessuna || periodo.vuoto())
        return {};
    const auto nelPeriodo = [this](const QString &nome) { return eAnche(traDate(nome, periodo.dal, periodo.al)); };
    // Date and kind of event are both tested on status_ragioniere, so they must hold for the same
    // joined row. The two cancellations share the kind 'CA' and differ only in the date column.
    const auto evento = [&](const QString &nome, const QString &quale) {
        return nelPeriodo(u"status_ragioniere."_s + nome) + eAnche({u"status_ragioniere."_s + quale, {}});
    };
    switch (data) {
    case Iscrizione: return nelPeriodo(colonna(elencoSpeciale ? u"dt_iscrizione_elenco"_s : u"dt_iscrizione"_s));
    case Nascita: return nelPeriodo(colonna(u"dt_nascita"_s));
    case CancellazioneDecorrenza: return evento(u"dt_dec_canc"_s, u"cd_tip_evento = 'CA'"_s);
    case CancellazioneDelibera: return evento(u"dt_evento"_s, u"cd_tip_evento = 'CA'"_s);
    case Sospensione: return evento(u"dt_evento"_s, u"cd_mot_evento = 'SO'"_s);
    case RevocaSospensione: return evento(u"dt_evento"_s, u"cd_mot_evento = 'RS'"_s);
    case Nessuna: break;
    }
    return {};
}
