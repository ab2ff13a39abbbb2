/*
 * Builds a new register from schema files and tab-separated tables in the data folder.
 * creaRegistro() has riempi() do all the work on a file with a temporary name, and renames it once
 * it is complete. Inside riempi() one transaction covers the register, and the order counts:
 * tables first, then code rows, then the steps that read or change those rows.
 */
#include "core/new_register.h"

#include "core/setting_names.h"
#include "platform/database/database.h"
#include "platform/database/schema.h"

namespace {

// Blank lines give no row, but an empty field between two tabs keeps its place. Lines have to end
// in a bare newline, as a carriage return would stay in the last field.
std::vector<QStringList> leggiTabulato(const QString &percorso)
{
    QFile file(percorso);
    if (!file.open(QIODevice::ReadOnly))
        throw Errore(u"Impossibile leggere %1: %2"_s.arg(percorso, file.errorString()));
    std::vector<QStringList> righe;
    for (const QString &riga : QString::fromUtf8(file.readAll()).split(u'\n', Qt::SkipEmptyParts))
        righe.push_back(riga.split(u'\t'));
    return righe;
}

QVariant valoreDi(const ColonnaSchema &colonna, const QString &testo)
{
    if (testo.isEmpty())
        return {};
    return colonna.tipo == TipoColonna::Euro ? QVariant(qRound64(testo.toDouble() * 100)) : QVariant(testo);
}

// The first line names the columns; a row with a key that is there already takes its place.
void caricaRighe(Database &db, const TabellaSchema &tabella, const std::vector<QStringList> &righe)
{
    // The list must hold at least this line of names, and each name must be a column of the
    // table's schema, because the lookup below is dereferenced unchecked.
    const QStringList &nomi = righe.front();
    QStringList citati;
    for (const QString &nome : nomi)
        citati << identificatore(nome);
    // One placeholder for each column: three names give (?,?,?).
    const QString sql = u"INSERT OR REPLACE INTO "_s + identificatore(tabella.nome) + u" ("_s + citati.join(u',')
                        + u") VALUES (?"_s + u",?"_s.repeated(nomi.size() - 1) + u')';
    for (size_t i = 1; i < righe.size(); ++i) {
        QVariantList valori;
        // Goes by the names, not by the row: a line with too few fields gets NULL for the rest,
        // and surplus fields are ignored.
        for (qsizetype colonna = 0; colonna < nomi.size(); ++colonna)
            valori << valoreDi(*tabella.colonna(nomi[colonna]), righe[i].value(colonna));
        db.esegui(sql, valori);
    }
}

// TABLE.tsv goes into every register, TABLE@X+Y.tsv only into those of the editions or customers X and Y.
void caricaCodici(Database &db, const Schema &schema, const QString &cartella, const DatiNuovoRegistro &dati)
{
    const QDir dove(cartella);
    const QStringList file = dove.entryList({u"*.tsv"_s}, QDir::Files);
    // Files for everybody go first, so that a row meant for one edition or customer replaces the
    // common row with the same key. In a single pass the file names would decide.
    for (const bool perTutti : {true, false}) {
        for (const QString &nome : file) {
            const QStringList parti = nome.chopped(4).split(u'@');
            const QStringList destinatari = parti.value(1).split(u'+');
            // Splitting an empty text gives one empty item, which an empty codiceCliente would
            // match. Hence the number of parts is tested before the names.
            const bool spetta = perTutti ? parti.size() == 1
                                         : parti.size() > 1
                                               && (destinatari.contains(dati.edizione.codice)
                                                   || destinatari.contains(dati.codiceCliente));
            if (spetta)
                caricaRighe(db, *schema.tabella(parti[0]), leggiTabulato(dove.filePath(nome)));
        }
    }
}

void caricaLuoghi(Database &db, const QString &cartellaDati)
{
    for (const QStringList &riga : leggiTabulato(cartellaDati + u"comuni.tsv"_s) | std::views::drop(1)) {
        db.esegui(u"INSERT INTO italia_comuni (ISTAT, Comune, Comune2, Cap, Provincia) VALUES (?, ?, ?, ?, ?)"_s,
                  riga.value(0), riga.value(1), testoONull(riga.value(2)), testoONull(riga.value(3)), riga.value(4));
    }
    // Ceased municipalities and names, for the tax codes of those born there; a few end a row of the first list.
    for (const QStringList &riga : leggiTabulato(cartellaDati + u"comuni-variazioni.tsv"_s) | std::views::drop(1)) {
        const QVariant fine = testoONull(riga.value(4));
        // If the municipality is already listed under this code and name without an end, it gets
        // the date; when no row was changed, a row of its own is added. The test for NULL keeps a
        // date set earlier from being overwritten.
        if (db.esegui(u"UPDATE italia_comuni SET DataFine = ? WHERE ISTAT = ? AND Comune = ? AND DataFine IS NULL"_s,
                      fine, riga.value(0), riga.value(1))
            == 0) {
            db.esegui(
                u"INSERT INTO italia_comuni (ISTAT, Comune, Comune2, Provincia, DataFine) VALUES (?, ?, ?, ?, ?)"_s,
                riga.value(0), riga.value(1), testoONull(riga.value(2)), riga.value(3), fine);
        }
    }
    // COUNT(*) without GROUP BY yields a row even when nothing matches, so the first name of Z114
    // is stored under 114, the second under 1114 and a third under 2114. The order of the lines
    // decides which name gets the plain key.
    for (const QStringList &riga : leggiTabulato(cartellaDati + u"stati-esteri.tsv"_s) | std::views::drop(1)) {
        // The last three digits of the key are those of the state's code: Z114 is 114, a second name for it 1114.
        db.esegui(u"INSERT INTO tb_cittadinanze (id_cittadinanza, ds_stato_estero) "
                  "SELECT ? + 1000 * COUNT(*), ? FROM tb_cittadinanze WHERE id_cittadinanza % 1000 = ?"_s,
                  riga[0].mid(1).toInt(), riga.value(1), riga[0].mid(1).toInt());
    }
    // Has to follow the loop. Keys below 1000 are the first names alone, so each state code comes
    // over once; 0 and 1 are taken by the two fixed rows.
    db.eseguiTutti(u"INSERT INTO tb_nazioni VALUES (0, '-'), (1, 'ITALIA');"
                   "INSERT INTO tb_nazioni SELECT id_cittadinanza, ds_stato_estero FROM tb_cittadinanze "
                   "WHERE id_cittadinanza < 1000"_s);
}

// By a relative path: every workstation finds it beside the register, wherever it has mounted the folder.
void creaPosta(Database &registro, const QString &cartellaDati)
{
    // The register still has its temporary name here, but it lies in its final folder, so the path
    // holds after the renaming. A mail database that is already there is kept and only entered in
    // the settings.
    const QString percorso = QFileInfo(registro.percorso()).dir().filePath(nomeDatabasePosta);
    if (!QFileInfo::exists(percorso)) {
        Database posta(percorso, Database::CreaSeManca);
        Transazione transazione(posta);
        Schema::leggi(cartellaDati + u"schema/sentmail.schema"_s).crea(posta);
        transazione.conferma();
    }
    clsVekGenerali(registro).ScriviByNome(Impostazioni::VekMailFaxDB.nome.toString(), u"1"_s,
                                          u"./"_s + nomeDatabasePosta);
}

// The connection lives only in this function, so the file is closed by the time creaRegistro()
// renames it. An exception before conferma() leaves the transaction unconfirmed.
void riempi(const QString &percorso, const QString &cartellaDati, const DatiNuovoRegistro &dati)
{
    const Schema schema = Schema::leggi(cartellaDati + u"schema/register.schema"_s);
    Database db(percorso, Database::CreaSeManca);
    Transazione transazione(db);
    schema.crea(db);
    caricaCodici(db, schema, cartellaDati + u"rows"_s, dati);
    caricaLuoghi(db, cartellaDati);
    // Reads the provinces from tb_italia_prov, so the code rows must be in by now.
    caricaOrdini(db, dati.edizione);
    creaPosta(db, cartellaDati);
    // An UPDATE adds nothing: the AppName row has to be there already.
    db.esegui(u"UPDATE VekGenerali SET Valore = ? WHERE Nome = 'AppName'"_s, dati.edizione.codice.toLower());
    db.inserisci(u"collegio_provinciale"_s, {{u"ds_collegio"_s, dati.collegio},
                                             {u"ds_citta"_s, dati.citta},
                                             {u"cd_sg_prov"_s, dati.provincia},
                                             {u"CodiceCliente"_s, testoONull(dati.codiceCliente)}});
    transazione.conferma();
}

} // namespace

void caricaOrdini(Database &db, const Edizione &edizione)
{
    // Numbers the orders from 1 by the name of the province. The || puts no space between the
    // body's name and the province.
    db.esegui(
        u"INSERT INTO ElencoOrdini (ID, Sigla, CodTipoOrdine, Comune, Ordine, provincia) "
        "SELECT row_number() OVER (ORDER BY ds_provincia), cd_sg_prov, ?, ds_provincia, ? || ds_provincia, cd_sg_prov "
        "FROM tb_italia_prov"_s,
        testoONull(edizione.siglaTipoOrdine), edizione.nomeEnteDi());
}

void creaRegistro(const QString &percorso, const QString &cartellaDati, const DatiNuovoRegistro &dati)
{
    if (QFileInfo::exists(percorso))
        throw Errore(u"Il file esiste già: "_s + percorso);
    const QString inCorso = percorso + u".nuovo"_s;
    // A leftover of an interrupted run would be opened as it is, and creating the tables would run
    // into those it holds.
    QFile::remove(inCorso);
    auto pulisci = qScopeGuard([&inCorso] { QFile::remove(inCorso); });
    riempi(inCorso, cartellaDati, dati);
    // QFile::rename() does not overwrite: if a file has appeared at percorso meanwhile, it stays
    // and this one is removed by the guard.
    if (!QFile::rename(inCorso, percorso))
        throw Errore(u"Impossibile creare il file "_s + percorso);
    pulisci.dismiss();
}
