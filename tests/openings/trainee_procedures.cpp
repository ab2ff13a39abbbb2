/*
 * Lists the openings of the windows that take a trainee through application, inquiry, council
 * decision, events and reports. Since these windows accept only people or rows in the right state,
 * the functions here find a suitable row, change it to fit and return its key in the Passaggio.
 */
#include "openings/openings.h"

namespace {

// An applicant's application that waits for the council, turned into that type. An untidy register has lost its codes.
Apertura::Prepara conDomanda(const QString &operazione, const QString &tipo = u"IS"_s)
{
    return [=](Campione &prova) {
        // The row is picked by its negative nr_collegio, and its rowid serves both the update and
        // the Passaggio, so the window opens on the very row that was changed.
        const qint64 riga = prova.db.valore(u"SELECT rowid FROM tb_domande_prat WHERE nr_collegio < 0"_s).toLongLong();
        // The type is separate from the operation: conDomanda(CC, CA) turns the application into a
        // CA and opens the window with CC, while conDomanda(IA) leaves the type at IS.
        prova.db.esegui(u"UPDATE tb_domande_prat SET cd_tipo_domanda = ?, st_istruttoria = 'DP' WHERE rowid = ?"_s,
                        tipo, riga);
        return Passaggio{.operazione = operazione, .classe = u"P"_s, .riga = riga};
    };
}

// The first event of that type; where an untidy register has none, another becomes one.
Apertura::Prepara conEvento(const QString &tipo)
{
    return [tipo](Campione &prova) {
        // IS NOT yields 0 for a row of the wanted type and 1 for the others, so matches sort first
        // and rowid breaks ties. With IN at rowid 3 and PD at rowid 7, asking for PD takes 7;
        // without that row it takes 3.
        const Record evento = prova.db
                                  .primaRiga(u"SELECT rowid, cd_matr FROM status_praticante WHERE cd_prg > 1 "
                                             "ORDER BY cd_tip_evento IS NOT ?, rowid"_s,
                                             tipo)
                                  .value();
        // Changes nothing when the row found already has the type.
        prova.db.esegui(u"UPDATE status_praticante SET cd_tip_evento = ? WHERE rowid = ?"_s, tipo, evento.lungo(0));
        return Passaggio{.classe = u"P"_s, .cdMatr = evento.intero(1), .riga = evento.lungo(0)};
    };
}

// Who has ended or left is refused.
Apertura::Prepara inPratica(const QString &operazione)
{
    return [=](Campione &prova) {
        // The trainee is chosen first because the update needs his number.
        const Passaggio lui = conPraticante(operazione)(prova);
        prova.db.esegui(u"UPDATE praticante SET cd_stato_corr = 'IS' WHERE cd_matr = ?"_s, lui.cdMatr);
        return lui;
    };
}

const Aperture aperture{
    {u"domprat", {.operazione = u"NI"_s}, {.atto = true}},
    {u"domprat", {.operazione = u"CA"_s}, {.atto = true}},
    {u"domprat", conDomanda(u"MO"_s), {.senzaFlagWeb = true}},
    {u"selpistr", {.operazione = u"IA"_s}},
    {u"selpistr", {.operazione = u"CP"_s}},
    {u"selpistr", {.operazione = u"SN"_s}},
    {u"istrprat", conDomanda(u"IA"_s), {.atto = true}},
    {u"istrprat", conDomanda(u"IA"_s, u"NI"_s), {.atto = true}},
    {u"istrprat", conDomanda(u"CC"_s, u"CA"_s), {.atto = true}},
    {u"delibpra", inPratica(u"IP"_s), {.atto = true}},
    {u"delibpra", inPratica(u"FP"_s), {.atto = true}},
    {u"delibpra", inPratica(u"EF"_s), {.atto = true}},
    {u"delibpra2", conEvento(u"IN"_s)},
    {u"delibpra2", conEvento(u"PD"_s)},
    {u"frm14", conEvento(u"PD"_s)},
    {u"relprat", conPraticante(), {.atto = true}},
    {u"relprat", conEvento(u"RE"_s)},
    {u"esitorel", conPraticante()},
    {u"controllo", conPraticante()},
};

} // namespace
