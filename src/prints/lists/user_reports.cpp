#include "prints/lists/user_reports.h"

#include "platform/values/refusal.h"
#include "prints/lists/register_print.h"
#include "registers/common/people/registration_number.h"

QStringList StampeUtente::elenco(const Cartelle &cartelle, const QString &tipo)
{
    const QString inizio = tipo == u"C" ? u"Ute_"_s : tipo == u"P" ? u"Utp_"_s : tipo;
    QStringList nomi;
    for (const QString &cartella : {cartelle.stampe(), cartelle.database, QString(cartelle.dati + u"stampe/"_s)}) {
        for (const QString &nome :
             QDir(cartella).entryList({inizio + u"*.rpt"_s}, QDir::Files, QDir::Name | QDir::IgnoreCase)) {
            if (!nomi.contains(nome, Qt::CaseInsensitive))
                nomi << nome;
        }
    }
    return nomi;
}

Report StampeUtente::prepara(const Sessione &sessione, const QString &tipo, const QString &file, int profilo)
{
    const bool praticanti = tipo == u"P";
    const QString chi = praticanti ? u"praticanti"_s : sessione.edizione.professionisti;
    Report report = StampaAlbo::apri(sessione, file, u"Elenco "_s + chi, sessione.dialogo.oggi(), profilo);
    if (praticanti && report.haFormula(u"NumeroIscrizione"_s))
        report.impostaSql(u"NumeroIscrizione"_s,
                          u"(SELECT %1 FROM praticante WHERE praticante.cd_matr = qStampa.qPrat_cd_matr)"_s.arg(
                              NumeroIscrizione::espressioneTesto(sessione, u"P")));
    const int quanti =
        praticanti ? Stampe::creaQStampaPraticanti(sessione) : Stampe::creaQStampa(sessione, {.profilo = profilo});
    esigi(quanti > 0, u"Non ci sono "_s + chi + u" da stampare!"_s);
    return report;
}
