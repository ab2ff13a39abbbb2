/*
 * Looks up the postcode of each selected address in italia_comuni and sorts the outcomes into two
 * CSV reports. The constructor of Controllo first builds the table of postcodes by place, then
 * runs the queries described in passate and hands their rows to esamina(), which collects report
 * lines and pending corrections. Nothing in the database changes until esegui() lets aggiorna()
 * apply those corrections.
 */
#include "national/communications/postcodes.h"

#include "national/communications/export_files.h"
#include "platform/values/ansi.h"
#include "platform/values/csv_field.h"
#include "platform/values/files.h"
#include "registers/common/people/web_flag.h"

namespace {

// Where addresses lie.
struct Passata
{
    QString tabella;
    QString comune, cap, provincia;
    QString classe, stato; // expressions
};

// The fields fill the query in Controllo's constructor. With NULL as its stato, altri_recapiti
// passes the 'CA' filter whatever the option says, since NULL IS NOT 'CA' is true.
const Passata passate[]{
    {u"ragioniere"_s, u"ds_comune_studio"_s, u"cd_cap_studio"_s, u"cd_sg_prov_studio"_s, u"'C'"_s,
     u"cd_stato_attuale"_s},
    {u"ragioniere"_s, u"ds_comune_res"_s, u"cd_cap_res"_s, u"cd_sg_prov_res"_s, u"'C'"_s, u"cd_stato_attuale"_s},
    {u"altri_recapiti"_s, u"ds_localita"_s, u"cd_cap"_s, u"cd_provincia"_s, u"cd_classe"_s, u"NULL"_s}};

QString riga(const QStringList &campi)
{
    // simplified() turns line breaks into blanks, so a record stays on one line, and a semicolon
    // inside a field becomes a comma because it is the separator: "Via Po; 3" gives "Via Po, 3;".
    QString testo;
    for (const QString &campo : campi)
        testo += senzaFormula(campo.simplified().replace(u';', u',')) + u';';
    return testo + Comunicazioni::aCapo;
}

QString luogo(const QString &comune, const QString &provincia)
{
    // Both sides of the lookup go through this key, so " Roma" with "rm" and "ROMA" with "RM"
    // meet. The tab keeps name and province apart.
    return (comune.trimmed() + u'\t' + provincia.trimmed()).toUpper();
}

class Controllo
{
public:
    Controllo(const Sessione &sessione, bool ancheCancellati);
    void aggiorna() const;

    QStringList variazioni;
    QStringList nonTrovati;
    int obsoleti = 0;

private:
    struct Correzione
    {
        const Passata *passata;
        Record indirizzo;
        QString cap;
    };
    void esamina(const Passata &passata, const Record &indirizzo);

    const Sessione &m_sessione;
    QHash<QString, QStringList> m_cap; // by place
    QSet<QString> m_elencati; // places with the postcode that they had
    std::vector<Correzione> m_correzioni;
};

Controllo::Controllo(const Sessione &sessione, bool ancheCancellati) : m_sessione(sessione)
{
    // Postcodes ending in 00 are left out, so a place that has no other ends up among those not
    // found.
    for (const Riga &comune : sessione.db.righe(u"SELECT Comune, Comune2, Provincia, Cap FROM italia_comuni "
                                                "WHERE DataFine IS NULL AND Cap <> '' AND Cap NOT LIKE '%00'"_s)) {
        // The set merges the two names when they are equal. Otherwise the same postcode would be
        // listed twice and esamina() would take the place for a duplicate.
        for (const QString &nome :
             QSet{luogo(comune.testo(0), comune.testo(2)), luogo(comune.testo(1), comune.testo(2))})
            m_cap[nome] << comune.testo(3);
    }
    for (const Passata &passata : passate) {
        // IS NOT 'EE' also keeps rows whose province is NULL, which <> would drop. The bound flag,
        // when true, switches the 'CA' filter off.
        const QString sql =
            u"SELECT %1 AS comune, %2 AS cap, %3 AS provincia, %4 AS classe, cd_matr, rowid AS riga FROM %5 "
            "WHERE %3 IS NOT 'EE' AND TRIM(%1) <> '' AND (? OR %6 IS NOT 'CA') ORDER BY 1, 3"_s.arg(
                passata.comune, passata.cap, passata.provincia, passata.classe, passata.tabella, passata.stato);
        for (const Record &indirizzo : sessione.db.tutte(sql, ancheCancellati))
            esamina(passata, indirizzo);
    }
}

void Controllo::esamina(const Passata &passata, const Record &indirizzo)
{
    const QString comune = indirizzo.testo(u"comune");
    const QString provincia = indirizzo.testo(u"provincia");
    const QString cap = indirizzo.testo(u"cap").trimmed();
    const QString dove = luogo(comune, provincia);
    const QStringList trovati = m_cap.value(dove);
    // Only a single candidate can replace a postcode; with two or more there is no telling which
    // is right, so the place is reported without a new one.
    const bool obsoleto = trovati.size() == 1 && trovati[0] != cap;
    // Stored before the check for repeats below: three addresses in one place with the same old
    // postcode give three corrections, but one report line and one in obsoleti.
    if (obsoleto)
        m_correzioni.push_back({&passata, indirizzo, trovati[0]});
    const QString voce = dove + u'\t' + cap;
    if (m_elencati.contains(voce))
        return;
    m_elencati << voce;
    if (obsoleto)
        variazioni << riga({comune, provincia, cap, trovati[0], {}});
    else if (trovati.size() > 1)
        variazioni << riga({comune, provincia, cap, {}, u"Comune duplicato"_s});
    else if (trovati.isEmpty())
        nonTrovati << riga({comune, provincia, cap, {}, u"Cap non trovato su ItaliaComuni"_s});
    obsoleti += obsoleto;
}

// An address that somebody has changed since it was read stays his.
void Controllo::aggiorna() const
{
    for (const auto &[passata, indirizzo, cap] : m_correzioni) {
        const QString classe = indirizzo.testo(u"classe");
        // The values are bound as they were read, untrimmed, and IS also matches a postcode that
        // was NULL. A row that no longer matches gives zero changes and so sets no web flag.
        const int cambiati = m_sessione.db.aggiorna(
            passata->tabella, {{passata->cap, cap}},
            {u"rowid = ? AND %1 = ? AND %2 IS ?"_s.arg(passata->comune, passata->cap),
             {indirizzo.valore(u"riga"), indirizzo.valore(u"comune"), indirizzo.valore(u"cap")}});
        if (cambiati > 0 && (classe == u"C" || classe == u"P" || classe == u"A"))
            FlagWeb::impostaClasse(m_sessione, classe, indirizzo.intero(u"cd_matr"));
    }
}

} // namespace

ControlloCap::Esito ControlloCap::esegui(const Sessione &sessione, const Opzioni &opzioni, const QString &percorso)
{
    const QString ignoti = QFileInfo(percorso).dir().filePath(u"CapNonTrovati.csv"_s);
    // Both files go into the same folder, so under the same name one would overwrite the other.
    esigi(QFileInfo(percorso).fileName() != QFileInfo(ignoti).fileName(),
          u"Il nome CapNonTrovati.csv è riservato ai Cap non trovati!"_s);
    Controllo controllo(sessione, opzioni.ancheCancellati);
    // The header is added only above real lines; without findings the chosen file is still
    // written, but empty.
    if (!controllo.variazioni.isEmpty())
        controllo.variazioni.prepend(riga({u"Comune"_s, u"Provincia"_s, u"VecchioCap"_s, u"NuovoCap"_s, u"Note"_s}));
    const QByteArray variazioni = inAnsi(controllo.variazioni.join(QString()));
    scriviFile(ignoti, inAnsi(controllo.nonTrovati.join(QString())));
    if (opzioni.aggiorna)
        Comunicazioni::salvaERegistra(sessione.db, percorso, variazioni, [&] { controllo.aggiorna(); });
    else
        scriviFile(percorso, variazioni);
    return {controllo.obsoleti, controllo.nonTrovati.isEmpty() ? QString() : ignoti};
}
