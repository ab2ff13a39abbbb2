/*
 * Describes, adds and prints the checks kept in controlli_prat. The kind of check is stored as one
 * flag column per kind, and modalita() is the table that leads from the flags to a column and from
 * the column to its caption. New checks are written through the description given by righe() and
 * then renumbered. The reports choose their rows by trainee or by period.
 */
#include "registers/trainee_procedures/follow_up/checks.h"

#include "prints/data/report_printing.h"
#include "registers/common/people/web_flag.h"
#include "registers/trainee_procedures/events/event_writer.h"

const std::vector<std::pair<QString, QString>> &ControlliPrat::modalita()
{
    static const std::vector<std::pair<QString, QString>> tutte{{u"Telefonata"_s, u"fl_telefonata"_s},
                                                                {u"Sopraluogo"_s, u"fl_sopraluogo"_s},
                                                                {u"Convocato"_s, u"fl_convocato"_s},
                                                                {u"Relazione"_s, u"fl_relazione"_s},
                                                                {u"Valutazione"_s, u"fl_valutazione"_s}};
    return tutte;
}

// Walks the columns in the order of modalita() and keeps the last one set: with fl_telefonata and
// fl_relazione both true the answer is fl_relazione.
QString ControlliPrat::modalitaDi(const Record &controllo)
{
    QString ultima;
    for (const auto &[testo, colonna] : modalita()) {
        if (controllo.vero(colonna))
            ultima = colonna;
    }
    return ultima;
}

QString ControlliPrat::testoModalita(const Record &controllo)
{
    // With no flag set the name looked for is empty and matches no column, so the caption is empty
    // too.
    const auto voce = std::ranges::find(modalita(), modalitaDi(controllo), &std::pair<QString, QString>::second);
    return voce == modalita().end() ? QString() : voce->first;
}

QString ControlliPrat::testoEsito(const Record &controllo)
{
    static const QHash<QString, QString> valutazioni{
        {u"P"_s, u"Positivo"_s}, {u"N"_s, u"Negativo"_s}, {u"A"_s, u"Assente"_s}};
    // A valuation has result codes of its own, and a code other than P, N or A gives an empty
    // text.
    if (controllo.vero(u"fl_valutazione"))
        return valutazioni.value(controllo.testo(u"esito"));
    return controllo.vero(u"fl_trovato") ? u"Trovato"_s : u"Non trovato"_s;
}

RigheTabella ControlliPrat::righe(const Sessione &sessione, int cdMatr)
{
    // The callback holds a reference to the session, which must outlive this description.
    return {.nome = u"controlli_prat"_s,
            .proprietario = {{u"cd_matr"_s, cdMatr}},
            .numero = u"Progressivo"_s,
            .senzaBuchi = true,
            .insieme = [&sessione, cdMatr] { FlagWeb::impostaClasse(sessione, u"P", cdMatr); }};
}

qint64 ControlliPrat::aggiungi(const Sessione &sessione, int cdMatr, QVariantMap valori)
{
    Transazione transazione(sessione.db);
    // Zero puts the new check below numbers that start at 1, until rinumera() counts them again in
    // the same transaction.
    valori[u"Progressivo"_s] = 0;
    const qint64 riga = righe(sessione, cdMatr).aggiungi(sessione.db, valori);
    EventiPrat::rinumera(sessione.db, u"controlli_prat"_s, u"Progressivo"_s, cdMatr);
    transazione.conferma();
    return riga;
}

Report ControlliPrat::delPraticante(const Sessione &sessione, int cdMatr)
{
    Report report = Stampe::apriElenco(sessione, u"ControlloPratica.rpt"_s, u"P");
    report.seleziona({u"{controlli_prat.cd_matr} = ?"_s, {cdMatr}});
    report.ordina({u"+{controlli_prat.data_controllo}"_s});
    report.offri(u"ConTotale"_s, 0);
    return report;
}

Report ControlliPrat::delPeriodo(const Sessione &sessione, QDate dal, QDate al, bool perData)
{
    Report report =
        Stampe::apriElenco(sessione, perData ? u"ControlloPraticaData.rpt"_s : u"ControlloPratica.rpt"_s, u"P");
    // Gives the optional limits a condition to follow with their "And", whichever of them are
    // present.
    Condizione selezione{u"{praticante.cd_matr} > 0"_s, {}};
    if (dal.isValid())
        selezione += {u" And {controlli_prat.data_controllo} >= ?"_s, {dal}};
    if (al.isValid())
        selezione += {u" And {controlli_prat.data_controllo} <= ?"_s, {al}};
    report.seleziona(selezione);
    return report;
}
