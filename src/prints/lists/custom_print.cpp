/*
 * Prepares a list whose columns the user has ticked. The groups ticked decide the layout, and each
 * fills one numbered pair of title and field; the rows are those that tmp_rag holds for this
 * workstation, so they must be there before prepara is called.
 */
#include "prints/lists/custom_print.h"

#include "platform/values/refusal.h"
#include "prints/data/report_printing.h"
#include "registers/common/people/registration_number.h"

namespace {

// The layout that has room for so many groups.
QString file(size_t gruppi)
{
    // Five groups, for example, take el_rag2.rpt, and thirteen take par_rag2.rpt, which has no
    // upper limit here.
    if (gruppi <= 6)
        return gruppi <= 3 ? u"el_rag.rpt"_s : u"el_rag2.rpt"_s;
    return gruppi <= 12 ? u"par_rag.rpt"_s : u"par_rag2.rpt"_s;
}

QStringList campiOrdine(StampaPersonalizzata::Ordine ordine, const Edizione &edizione)
{
    const QStringList nome{u"+{ragioniere.ds_cognome}"_s, u"+{ragioniere.ds_nome}"_s};
    switch (ordine) {
    case StampaPersonalizzata::PerCognome: return nome;
    case StampaPersonalizzata::PerDataIscrizione: return QStringList{u"+{ragioniere.dt_iscrizione}"_s} + nome;
    case StampaPersonalizzata::PerDataNascita: return QStringList{u"+{ragioniere.dt_nascita}"_s} + nome;
    case StampaPersonalizzata::PerNumero: break;
    }
    // Reached only by PerNumero, whose fields depend on the edition.
    return NumeroIscrizione::campiOrdine(edizione, u"C");
}

} // namespace

Report StampaPersonalizzata::prepara(const Sessione &sessione, const QString &nome, const QVariantMap &spunte,
                                     Ordine ordine)
{
    std::vector<GruppoDati> scelti = gruppi(sessione);
    // A group missing from spunte counts as not ticked.
    std::erase_if(scelti, [&](const GruppoDati &gruppo) { return !spunte.value(gruppo.colonna).toBool(); });
    esigi(!scelti.empty(), u"Non sono stati selezionati campi per la stampa elenco !"_s, {}, Icona::Avviso);
    esigi(sessione.db.esiste(u"SELECT 1 FROM tmp_rag WHERE UserName = ?"_s, sessione.postazione),
          u"Non ci sono "_s + sessione.edizione.professionisti + u" da stampare!"_s);

    Report report = Stampe::apriElenco(sessione, file(scelti.size()), u"C");
    report.offri(u"Titolo"_s, nome);
    int posto = 0;
    for (const GruppoDati &gruppo : scelti) {
        // Raises posto, which the next line uses again: title and field share a number, from 1
        // without gaps.
        report.imposta(u"Titolo%1"_s.arg(++posto), gruppo.etichetta);
        report.impostaSql(u"Campo%1"_s.arg(posto), u'(' + gruppo.valore + u')');
    }
    report.seleziona({u"{tmp_rag.UserName} = ?"_s, {sessione.postazione}});
    report.ordina(campiOrdine(ordine, sessione.edizione));
    return report;
}
