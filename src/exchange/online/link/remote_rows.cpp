#include "exchange/online/link/remote_rows.h"

#include "core/report_error.h"
#include "platform/database/unawaited.h"

namespace Sorvane {

namespace {

constexpr qsizetype valoriPerIstruzione = 2000; // SQL Server takes 2,100
constexpr int eventoDellAlbo = 9;

const QString &computer(const Sessione &sessione)
{
    return sessione.db.postazione().macchina;
}

} // namespace

Valori valoriDi(const Record &riga, int daColonna)
{
    Valori valori;
    const QStringList &nomi = riga.colonne().nomi();
    for (int i = daColonna; i < nomi.size(); ++i) {
        const QVariant &valore = riga.valori()[i];
        valori.insert(nomi[i], valore.typeId() == QMetaType::QString ? maiNullo(valore.toString()) : valore);
    }
    return valori;
}

std::vector<Valori> valoriDi(const std::vector<Record> &righe)
{
    std::vector<Valori> tutte;
    for (const Record &riga : righe)
        tutte.push_back(valoriDi(riga));
    return tutte;
}

QString maiNullo(const QString &testo)
{
    return testo.isNull() ? u""_s : testo;
}

Valori con(Valori valori, const Valori &altri)
{
    valori.insert(altri);
    return valori;
}

Valori firmaInserimento(const Sessione &sessione)
{
    return {{u"InsData"_s, sessione.dialogo.adesso()},
            {u"InsUtente"_s, sessione.postazione},
            {u"InsComputer"_s, computer(sessione)}};
}

Valori firmaModifica(const Sessione &sessione)
{
    return {{u"ModData"_s, sessione.dialogo.adesso()},
            {u"ModUtente"_s, sessione.postazione},
            {u"ModComputer"_s, computer(sessione)}};
}

void inserisciTutte(Database &cnn, const QString &tabella, const std::vector<Valori> &righe, const Valori &comuni)
{
    if (righe.empty())
        return;
    const QStringList colonne = righe.front().keys() + comuni.keys();
    const QString inizio = u"INSERT INTO %1 (%2) VALUES "_s.arg(tabella, colonne.join(u','));
    const QString posti = u"(?"_s + u",?"_s.repeated(colonne.size() - 1) + u')';
    const QVariantList valoriComuni = Parametri(comuni).valori();
    QVariantList valori;
    for (const Valori &riga : righe) {
        valori << riga.values() << valoriComuni;
        if (&riga != &righe.back() && valori.size() + colonne.size() <= valoriPerIstruzione)
            continue;
        eseguiSenzaAttesa(cnn, inizio + QStringList(valori.size() / colonne.size(), posti).join(u','), valori);
        valori.clear();
    }
}

void ScriviLogEvento(const Sessione &sessione, const clsSorvane &servizio, EsitoEvento esito,
                     std::optional<int> IdAnagrafica, const QString &testo)
{
    try {
        servizio.Cnn().esegui(u"INSERT INTO S_LogEvento (IdEventoTipo, dataevento, EsitoEvento, InfoEvento, "
                              "IdAnagrafica, ClientIp) VALUES (?, ?, ?, ?, ?, ?)"_s,
                              eventoDellAlbo, sessione.dialogo.adesso(), int(esito),
                              u"[%1] %2"_s.arg(servizio.CodCliente(), testo), IdAnagrafica, computer(sessione));
    } catch (const ErroreDatabase &errore) {
        segnalaErrore(sessione.dialogo, errore, u"Sorvane"_s);
    }
}

void EliminaAnagraficaRemota(const clsSorvane &servizio, int IDAnagrafica)
{
    for (const QStringView tabella : {u"Privacy", u"Indirizzo", u"AnagraficaAltriDati", u"AnagraficaSezioneSettore",
                                      u"AnagraficaTitoloStudio", u"AnagraficaQuota", u"Password", u"Anagrafica"})
        servizio.Cnn().esegui(u"DELETE FROM %1 WHERE IDAnagrafica = ?"_s.arg(tabella), IDAnagrafica);
}

} // namespace Sorvane
