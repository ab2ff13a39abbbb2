#include "prints/data/report_printing.h"

#include "prints/data/print_query.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/people/registration_number.h"
#include "ui/progress.h"
#include "ui/report_preview.h"

#include <QPrinter>

namespace {

void impostaIndirizzi(Report &report, const SqlPosta &posta)
{
    using enum IndirizzoPostale::Tipo;
    using enum IndirizzoPostale::Parte;
    const auto imposta = [&report](const QString &formula, const QString &sql) {
        if (report.haFormula(formula))
            report.impostaSql(formula, sql);
    };
    for (const auto &[nome, tipo] :
         {std::pair(u"Studio"_s, Studio), {u"Residenza"_s, Residenza}, {u"Domicilio"_s, Domicilio}})
        imposta(u"Indirizzo"_s + nome, Espressioni::recapito(posta.di(tipo, Via), posta.di(tipo, Cap),
                                                             posta.di(tipo, Comune), posta.di(tipo, Provincia)));
    imposta(u"IndirizzoScelto"_s, Espressioni::recapito(posta[Via], posta[Cap], posta[Comune], posta[Provincia]));
    imposta(u"TelefonoScelto"_s, posta[Tel]);
}

} // namespace

Report Stampe::apriReport(const Sessione &sessione, const QString &file)
{
    const QString percorso = sessione.cartelle.trovaFileStampa(file);
    if (percorso.isEmpty())
        throw Errore(u"Manca il report "_s + file);
    Report report(percorso);
    report.offri(u"Oggi"_s, testoData(sessione.dialogo.oggi()));
    return report;
}

Report Stampe::apriElenco(const Sessione &sessione, const QString &file, QStringView classe)
{
    Report report = apriReport(sessione, file);
    report.offri(u"Intestazione"_s, sessione.collegio.nome);
    if (report.haFormula(u"Numero"_s))
        report.impostaSql(u"Numero"_s, NumeroIscrizione::espressioneTesto(sessione, classe));
    impostaIndirizzi(report, SqlPosta(classe.toString(), {.altro = SqlPosta::Regola::Mai}));
    return report;
}

void Stampe::stampa(const Sessione &sessione, const Report &report, const QString &titolo, bool anteprima,
                    QWidget *padre, const QString &stampante)
{
    const Clessidra attesa;
    DocumentoStampa documento = report.componi(sessione.db);
    if (!anteprima)
        return documento.stampa(*sessione.dialogo.apriStampante(stampante));
    auto *finestra = new AnteprimaReport(std::move(documento), titolo, sessione.dialogo, padre);
    finestra->setAttribute(Qt::WA_DeleteOnClose);
    finestra->proponiStampante(stampante);
    finestra->show();
}
