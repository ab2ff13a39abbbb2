/*
 * Searches, writes and prints the register of deliberations. A search becomes one SQL condition,
 * in which the limits on numbers are worked out in C++ first and handed over as a list of keys.
 * Adding and changing write the row and its topic links in one transaction, the row first, and the
 * links are found by the deliberation's number rather than by its key.
 */
#include "protocol/directory/deliberations/council_register.h"

#include "prints/data/report_printing.h"

namespace RegistroDelibere {

namespace {

// A topic that another workstation has deleted meanwhile falls out.
void scriviArgomenti(Database &db, const QString &delibera, const QList<int> &argomenti)
{
    const QString scelti = comeElenco(QVariantList(argomenti.begin(), argomenti.end()));
    // Links that stay are left untouched. NOT IN an empty set is true, so an empty list removes
    // all of them.
    db.esegui(u"DELETE FROM delib_reg_contenuti WHERE delibera = ? "
              "AND id_contenuti NOT IN (SELECT value FROM json_each(?))"_s,
              delibera, scelti);
    db.esegui(u"INSERT OR IGNORE INTO delib_reg_contenuti (delibera, id_contenuti) "
              "SELECT ?, id FROM delib_contenuti WHERE id IN (SELECT value FROM json_each(?))"_s,
              delibera, scelti);
}

// The numbers in that of a decision. A year stands on either side.
struct Numeri
{
    explicit Numeri(const QString &delibera, int suoAnno = 0) : anno(suoAnno)
    {
        static const QRegularExpression cifre(u"\\d+"_s);
        for (const QRegularExpressionMatch &trovato : cifre.globalMatch(delibera))
            altri << trovato.captured().toInt();
        // The last number is tried as the year before the first: "8/2026" and "2026/8" both give
        // year 2026 and the number 8. A lone "2026" remains a number, because a year needs another
        // number beside it.
        for (const qsizetype posto : {altri.size() - 1, qsizetype(0)}) {
            if (altri.size() > 1 && altri[posto] >= 1900 && altri[posto] < 2200) {
                anno = altri.takeAt(posto);
                break;
            }
        }
    }
    // As far as the limit says anything.
    std::strong_ordering rispettoA(const Numeri &limite) const
    {
        // A limit without a year compares numbers across all years. With one, the year decides
        // first: 15/2025 comes before 8/2026.
        if (limite.anno != 0 && anno != limite.anno)
            return anno <=> limite.anno;
        // Cut to the limit's length, so that 8/3 counts as equal to a limit of 8 and falls inside
        // at either end. An empty limit equals everything and leaves its side open.
        const QList<int> miei = altri.first(std::min(altri.size(), limite.altri.size()));
        return std::lexicographical_compare_three_way(miei.begin(), miei.end(), limite.altri.begin(),
                                                      limite.altri.end());
    }

    int anno;
    QList<int> altri;
};

Condizione traNumeri(Database &db, const QString &dalla, const QString &alla)
{
    const Numeri prima(dalla);
    const Numeri ultima(alla);
    QVariantList trovate;
    for (const Riga &riga : db.righe(u"SELECT id_delibera, delibera, dt_delibera FROM delib_registrazione"_s)) {
        // The year of the date stands in where the number itself carries none.
        const Numeri sua(riga.testo(1), riga.data(2).year());
        if (sua.rispettoA(prima) >= 0 && sua.rispettoA(ultima) <= 0)
            trovate << riga.valore(0);
    }
    return traValori(u"id_delibera"_s, trovate);
}

} // namespace

RigheTabella tabella()
{
    return {.nome = u"delib_registrazione"_s,
            .unici = {u"delibera"_s},
            .duplicato = u"La delibera è già presente in archivio !\n"
                         "Se è di un altro anno, si può scrivere con l'anno, come 12/2027."_s};
}

Condizione Ricerca::istruzione(Database &db) const
{
    // WHERE TRUE lets each condition below be joined with AND, whichever comes first.
    Condizione sql{u"SELECT rowid AS riga, * FROM delib_registrazione WHERE TRUE"_s, {}};
    if (!dalla.isEmpty() || !alla.isEmpty())
        sql += eAnche(traNumeri(db, dalla, alla));
    if (dal.isValid() || al.isValid())
        sql += eAnche(traDate(u"dt_delibera"_s, dal, al));
    if (!oggetto.isEmpty())
        sql += eAnche(contiene(u"note"_s, oggetto));
    // One condition for each topic, so a search for topics 3 and 5 finds deliberations linked to
    // both.
    for (const int id : argomenti)
        sql += eAnche({u"delibera IN (SELECT delibera FROM delib_reg_contenuti WHERE id_contenuti = ?)"_s, {id}});
    return sql + Condizione{u" ORDER BY dt_delibera DESC, id_delibera DESC"_s, {}};
}

QList<int> argomenti(Database &db, const QString &delibera)
{
    QList<int> suoi;
    for (const Riga &riga : db.righe(u"SELECT id_contenuti FROM delib_reg_contenuti WHERE delibera = ?"_s, delibera))
        suoi << riga.intero(0);
    return suoi;
}

qint64 aggiungi(const Sessione &sessione, QVariantMap valori, const QList<int> &argomenti)
{
    valori[u"Username"_s] = sessione.postazione;
    Transazione transazione(sessione.db);
    const qint64 riga = tabella().aggiungi(sessione.db, valori);
    scriviArgomenti(sessione.db, valori[u"delibera"_s].toString(), argomenti);
    transazione.conferma();
    return riga;
}

void modifica(const Sessione &sessione, Record &letta, QVariantMap cambiati, const QList<int> &argomenti)
{
    // The number valid after the change: if 12 becomes 13, the topics must be written under 13.
    // Where the number isn't among the changed values, the one read before holds.
    const QString numero = cambiati.value(u"delibera"_s, letta.valore(u"delibera")).toString();
    cambiati[u"Username"_s] = sessione.postazione;
    Transazione transazione(sessione.db);
    tabella().modifica(sessione.db, letta, cambiati); // by their relation the topics follow a new number
    scriviArgomenti(sessione.db, numero, argomenti);
    transazione.conferma();
}

Report stampa(const Sessione &sessione, const std::optional<QVariantList> &chiavi)
{
    Report report = Stampe::apriReport(sessione, u"eldelib.rpt"_s);
    report.offri(u"Intestazione"_s, sessione.collegio.nome);
    // No list leaves the report unrestricted, whereas an empty list still sets the condition
    // below.
    if (!chiavi)
        return report;
    QStringList numeri; // there may be more of them than a formula's list takes
    for (const QVariant &chiave : *chiavi)
        numeri << QString::number(chiave.toInt());
    report.impostaSql(u"Scelta"_s, u"(delib_registrazione.id_delibera IN (%1))"_s.arg(numeri.join(u',')));
    return report;
}

} // namespace RegistroDelibere
