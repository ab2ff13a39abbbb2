#include "exchange/online/link/remote_rows.h"

#include "core/report_error.h"
#include "platform/database/unawaited.h"

namespace Sorvane {

namespace {

constexpr qsizetype valoriPerIstruzione = 2000; // SQL Server takes 2,100
constexpr qsizetype testoBreve = 126; // Qt sends a longer one as NTEXT
constexpr int eventoDellAlbo = 9;

const QString &computer(const Sessione &sessione)
{
    return sessione.db.postazione().macchina;
}

// The SQL is made from the columns and, for each row, its question marks.
void scriviTutte(Database &cnn, const std::vector<Valori> &righe, const Valori &comuni,
                 const std::function<QString(const QStringList &, const QStringList &)> &sql)
{
    if (righe.empty())
        return;
    const QStringList colonne = righe.front().keys() + comuni.keys();
    const QString posti = u"?"_s + u",?"_s.repeated(colonne.size() - 1);
    const QVariantList valoriComuni = Parametri(comuni).valori();
    QVariantList valori;
    for (const Valori &riga : righe) {
        valori << riga.values() << valoriComuni;
        if (&riga != &righe.back() && valori.size() + colonne.size() <= valoriPerIstruzione)
            continue;
        eseguiSenzaAttesa(cnn, sql(colonne, QStringList(valori.size() / colonne.size(), posti)), valori);
        valori.clear();
    }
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
    scriviTutte(cnn, righe, comuni, [&](const QStringList &colonne, const QStringList &posti) {
        return u"INSERT INTO %1 (%2) VALUES (%3)"_s.arg(tabella, colonne.join(u','), posti.join(u"),("_s));
    });
}

void aggiornaTutte(Database &cnn, const QString &tabella, const QString &chiave, const QString &segno,
                   const std::vector<Valori> &righe, const Valori &comuni)
{
    const auto lungo = [](const QVariant &valore) { return valore.toString().size() > testoBreve; };
    std::vector<Valori> insieme;
    for (const Valori &riga : righe) {
        if (std::ranges::any_of(riga, lungo)) { // SQL Server may not carry it through a join
            Valori sola = con(riga, comuni);
            const QVariant sua = sola.take(chiave);
            cnn.aggiorna(tabella, sola, {u"%1 = ? AND %2 = 0"_s.arg(chiave, segno), {sua}});
        } else {
            insieme.push_back(riga);
        }
    }
    scriviTutte(cnn, insieme, comuni, [&](const QStringList &colonne, const QStringList &posti) {
        QStringList nuovi;
        for (const QString &colonna : colonne)
            nuovi << colonna + u" = n."_s + colonna;
        nuovi.removeAt(colonne.indexOf(chiave));
        // The first SELECT has no rows: it gives the values the types of their columns.
        return u"UPDATE %1 SET %2 FROM (SELECT %3 FROM %1 WHERE 1 = 0 UNION ALL SELECT %4) n "
               "WHERE %1.%5 = n.%5 AND %1.%6 = 0"_s.arg(tabella, nuovi.join(u", "_s), colonne.join(u','),
                                                        posti.join(u" UNION ALL SELECT "_s), chiave, segno);
    });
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
