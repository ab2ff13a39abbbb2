/*
 * Proposes law-818 codes and saves the further data of a member. For a proposal, serie818 reads
 * the codes of all members and finds the prevailing letter with its highest number; saving checks
 * the code against the other members and writes in the same transaction.
 */
#include "registers/members/record/other_data.h"

#include "registers/members/record/record.h"

namespace {

struct Serie818
{
    QChar lettera = u'P';
    int codici = 0;
    int ultimo = 0;
};

// Each profession has a letter of its own: the office's is the one that most of its codes have.
Serie818 serie818(Database &db)
{
    // Sought from the third character on: the first two are the province.
    static const QRegularExpression forma(uR"(^..[\d\W]*([A-Z])\W*(\d{1,5}))"_s);
    std::map<QChar, Serie818> serie;
    for (const Riga &riga : db.righe(u"SELECT upper(legge818) FROM ragioniere WHERE legge818 <> ''"_s)) {
        const auto codice = forma.match(riga.testo(0));
        if (!codice.hasMatch())
            continue;
        Serie818 &sua = serie[codice.capturedView(1).front()];
        // The old counts are read before the assignment. After P00012 and P00007 the entry for P
        // holds 2 codes and 12 as the highest number.
        sua = {codice.capturedView(1).front(), sua.codici + 1, std::max(sua.ultimo, codice.capturedView(2).toInt())};
    }
    // On equal counts the first maximum wins, which in this map is the earlier letter.
    const auto piuUsata = std::ranges::max_element(serie, {}, [](const auto &voce) { return voce.second.codici; });
    return piuUsata == serie.end() ? Serie818() : piuUsata->second;
}

} // namespace

QString AltriDati::prossimoCodice818(const Sessione &sessione, const Record &iscritto)
{
    const auto cinqueCifre = [](int valore) { return QString::number(valore).rightJustified(5, u'0'); };
    const QStringView suo = sessione.edizione.conSezioni() ? u"nr_sezione" : u"nr_collegio";
    // 123 becomes 00123; a null number leaves this part out.
    const QString iscrizione = iscritto.nullo(suo) ? QString() : cinqueCifre(iscritto.intero(suo));
    const Serie818 serie = serie818(sessione.db);
    return sessione.collegio.provincia + iscrizione + serie.lettera + cinqueCifre(serie.ultimo + 1);
}

bool AltriDati::salva(const Sessione &sessione, Record &letto, const QVariantMap &cambiati)
{
    Transazione transazione(sessione.db);
    // A code missing from cambiati reads as empty, so an unchanged one is not checked again.
    const QString codice = cambiati.value(u"legge818"_s).toString();
    if (!codice.isEmpty()
        && sessione.db.esiste(u"SELECT 1 FROM ragioniere WHERE legge818 = ? AND cd_matr <> ?"_s, codice,
                              letto.intero(u"cd_matr")))
        return false;
    SchedaIscritto::memorizza(sessione, letto, cambiati);
    transazione.conferma();
    return true;
}
