/*
 * Turns a layout and the caller's selections into one select, text and bound values together, its
 * columns in the order by which the fields number them. sql() lists the columns and righe() adds
 * source, conditions, grouping and order. When the database refuses the result, trovaDifetto()
 * tries its pieces one by one to find the layout's line.
 */
#include "platform/reports/query.h"

#include "platform/database/database.h"

namespace {

// The engine's words for what an office gets wrong most.
QString spiegato(const ErroreDatabase &errore)
{
    static const QRegularExpression manca(u"no such (column|table): (\\S+)"_s);
    const auto trovato = manca.match(errore.descrizione());
    if (!trovato.hasMatch())
        return errore.descrizione();
    return (trovato.captured(1) == u"column" ? u"la colonna %1 non esiste"_s : u"la tabella %1 non esiste"_s)
        .arg(trovato.captured(2));
}

} // namespace

Condizione InterrogazioneReport::colonna(size_t quale, Formule::Uso uso) const
{
    const LayoutReport::Colonna &colonna = layout.colonne[quale];
    try {
        return formule.sql({colonna.formula, {}}, uso);
    } catch (const Errore &errore) {
        segnalaLayout(layout.file, colonna.riga, QString::fromUtf8(errore.what()));
    }
}

Condizione InterrogazioneReport::dove() const
{
    Condizione condizione{u" WHERE 1"_s, {}};
    if (!layout.selezione.isEmpty())
        condizione += eAnche(formule.sql({layout.selezione, {}}));
    if (!selezione.vuota())
        condizione += eAnche(formule.sql(selezione));
    return condizione;
}

Condizione InterrogazioneReport::sql(Formule::Uso uso) const
{
    Condizione testo{u"SELECT "_s, {}};
    for (size_t i = 0; i < layout.colonne.size(); ++i)
        testo += Condizione{i == 0 ? QString() : u", "_s, {}} + colonna(i, uso);
    // A row must carry at least one value, because the typesetting takes an empty list of values
    // for the end of the rows.
    if (layout.colonne.empty())
        testo.testo += u'1';
    // Without FROM the select gives a single row, from which a report with no rows prints its
    // header and footer.
    if (uso == Formule::SenzaRighe || layout.dati.isEmpty())
        return testo;
    try {
        return testo + righe();
    } catch (const Errore &errore) {
        throw Errore(QFileInfo(layout.file).fileName() + u": "_s + QString::fromUtf8(errore.what()));
    }
}

Condizione InterrogazioneReport::righe() const
{
    const Condizione da = Condizione{u" FROM "_s + layout.dati, {}} + dove();
    Condizione testo = da;
    if (!selezioneGruppi.vuota() && !layout.gruppi.empty()) {
        // Null and empty keys make one group and case makes no difference, as in gruppoCambiato().
        // The inner select repeats da, so the groups are judged on the rows that passed the same
        // conditions.
        const Condizione chiave = Condizione{u"COALESCE("_s, {}} + formule.sql(formule.gruppi().front())
                                  + Condizione{u", '') COLLATE NOCASE"_s};
        testo += Condizione{u" AND "_s} + chiave + Condizione{u" IN (SELECT "_s} + chiave + da
                 + Condizione{u" GROUP BY "_s} + chiave + Condizione{u" HAVING "_s}
                 + formule.sql(selezioneGruppi, Formule::PerGruppo) + Condizione{u")"_s};
    }
    if (!layout.unica.isEmpty())
        testo += Condizione{u" GROUP BY "_s} + formule.sql({layout.unica, {}});
    // The first term takes ORDER BY and the later ones a comma. Groups come before the order asked
    // for, which keeps their rows together.
    QString separatore = u" ORDER BY "_s;
    for (const Condizione &gruppo : formule.gruppi())
        testo += Condizione{std::exchange(separatore, u", "_s)} + formule.sql(gruppo) + Condizione{u" COLLATE nomi"_s};
    for (const QString &campo : layout.ordine)
        testo += Condizione{std::exchange(separatore, u", "_s)} + formule.sqlOrdine(campo);
    return testo;
}

void InterrogazioneReport::trovaDifetto(Database &db) const
{
    const auto prova = [&](const Condizione &colonna, int riga) {
        try {
            db.valore(u"SELECT "_s + colonna.testo + u" FROM "_s + layout.dati + u" LIMIT 0"_s, colonna.valori);
        } catch (const ErroreDatabase &errore) {
            segnalaLayout(layout.file, riga, spiegato(errore));
        }
    };
    if (layout.dati.isEmpty())
        return;
    // A constant tries the source alone, so that a missing table is blamed on its own line and not
    // on the first column.
    prova({u"1"_s, {}}, layout.rigaDati);
    for (size_t i = 0; i < layout.colonne.size(); ++i)
        prova(colonna(i, Formule::PerRiga), layout.colonne[i].riga);
}
