/*
 * Copies what a member changed online from the service into the local staging tables. Building a
 * Variazione reads the rows through one helper per table and keeps them in memory; accoda then
 * inserts them all under one new IdAggiornamento, in a single local transaction. The last two
 * functions look only at what is already staged: whose changes are pending, and whether a change
 * repeats the one before it.
 */
#include "exchange/online/publish/staged_change.h"

#include "exchange/online/publish/declared.h"
#include "platform/values/format.h"

namespace Sorvane {

namespace {

const QString tabellaAnagrafica = u"SorvaneAnagrafica"_s;
const QString tabellaTitoli = u"SorvaneTitoloStudio"_s;

// Copied under the same name and as they are, except DATANASCITA, which anagrafica then overwrites
// with the day alone.
const QString invariate =
    u"IDANAGRAFICA CDMATR CLASSE DATANASCITA PARTITAIVA EMAIL EMAIL2 LEGALMAIL PECREGINDE SITOWEB "
    "CODTIPOINDIRIZZOPREDEFINITO CODTIPORECAPITOPREDEFINITO TITOLOON TITOLOONESTESO APPELLATIVO "
    "APPELLATIVOESTESO NOTEPERSEGRETERIA"_s;
const QString inMaiuscolo = u"COGNOME NOME CODICEFISCALE LUOGONASCITA PROVINCIANASCITA STATONASCITA SESSO"_s;
// Each option with the columns it governs. With the option off its columns are left out of the
// staged row altogether, rather than stored as empty.
const std::pair<bool Opzioni::*, QString> conOpzione[] = {
    {&Opzioni::FlSicurezzaSulLavoroAgg, u"FLGABILITAZIONESICUREZZALAVORO DATASICUREZZALAVORO"_s},
    {&Opzioni::FlRSPPAgg, u"FLGRSPP DATARSPP"_s},
    {&Opzioni::FlSicurezzaCantieriAgg, u"FLGSICUREZZACANTIERI DATASICUREZZACANTIERI"_s},
    {&Opzioni::FlCertificazioneEnergeticaAgg, u"FLGCERTIFICATOREENERGETICO DATACERTIFICATOREENERGETICO "
                                              "NUMISCRCERTIFICATOREENERGETICO REGIONECERTIFICATOREENERGETICO"_s},
    {&Opzioni::FlCertificazioneEnergetica2Agg, u"FLGCERTIFICATOREENERGETICO2 DATACERTIFICATOREENERGETICO2 "
                                               "NUMISCRCERTIFICATOREENERGETICO2 REGIONECERTIFICATOREENERGETICO2"_s},
    {&Opzioni::FlCertificazioneAcusticaAgg,
     u"FLGTECNICOACUSTICO DATATECNICOACUSTICO NUMISCRTECNICOACUSTICO REGIONETECNICOACUSTICO"_s},
    {&Opzioni::FlAssicurazioneProfessionaleAgg, u"FLGASSICURAZIONEPROFESSIONALE CompagniaAssicurazione"_s},
    {&Opzioni::FlNewsletterAgg, u"NEWSLETTER"_s},
};
const QString diIndirizzo =
    u"IDINDIRIZZO IDANAGRAFICA CODTIPOINDIRIZZO TIPO PRESSO INDIRIZZO PROVINCIA COMUNE FRAZIONE "
    "CAP TEL1 TEL2 TEL3 FAX1 FAX2 FAX3"_s;
const QString diPrivacy = u"IDPRIVACY IDANAGRAFICA IDPROFILOPRIVACY AUTINDSTUDIO AUTINDRES AUTTELSTUDIO1 AUTTELSTUDIO2 "
                          "AUTTELSTUDIO3 AUTTELRES1 AUTTELRES2 AUTFAXSTUDIO1 AUTFAXSTUDIO2 AUTFAXSTUDIO3 AUTFAXRES1 "
                          "AUTFAXRES2 AUTEMAIL AUTLEGALMAIL AUTCF AUTFOTO"_s;

Valori maiuscole(const Record &riga, const QString &colonne)
{
    Valori valori;
    // The lists need exactly one space between names, also where a literal continues on the next
    // line: two would give an empty column name.
    for (const QString &colonna : colonne.split(u' '))
        valori.insert(colonna, maiNullo(riga.testo(colonna).toUpper()));
    return valori;
}

// The service may keep as text what is a number or a day here.
QVariant CopiaCampoSorvane(const ColonnaSchema &colonna, const Record &riga)
{
    // The service has a longer name for this one column; the value is read under that name, and
    // anagrafica stores it under the staging one.
    const QString nome = colonna.nome == u"CompagniaAssicurazione" ? colonna.nome + u"Professionale"_s : colonna.nome;
    const QString testo = riga.testo(nome);
    switch (colonna.tipo) {
    case TipoColonna::Logico: return riga.vero(nome);
    case TipoColonna::Data: return riga.data(nome).isValid() ? riga.data(nome) : dataDaTesto(testo);
    case TipoColonna::Intero: {
        bool numero = false;
        // Goes through a double so that text with decimals is accepted: "3.0" gives 3 and "2.5"
        // gives 3. Empty or other text that is no number falls back to the column's default.
        const double valore = testo.toDouble(&numero);
        return numero ? QVariant(qRound64(valore)) : testoONull(colonna.predefinito);
    }
    default: break;
    }
    // Cut first and trimmed after, so no space is left at the cut: with a size of 5, "Roma Nord"
    // becomes "Roma". A size of 0 means no limit.
    const QString tagliato = (colonna.dimensione > 0 ? testo.left(colonna.dimensione) : testo).trimmed();
    return maiNullo(nome.contains(u"regione", Qt::CaseInsensitive) ? tagliato.toUpper() : tagliato);
}

Valori anagrafica(Giro &giro, int IDAnagrafica)
{
    // The row must exist: value() throws on an empty optional.
    const Record riga = giro.cnn.primaRiga(u"SELECT * FROM Anagrafica WHERE IDAnagrafica = ?"_s, IDAnagrafica).value();
    Valori valori = maiuscole(riga, inMaiuscolo);
    for (const QString &colonna : invariate.split(u' '))
        valori.insert(colonna, riga.valore(colonna));
    valori.insert(u"DATANASCITA"_s, riga.data(u"DATANASCITA")); // without the hour that a server may add
    for (const auto &[opzione, colonne] : conOpzione) {
        // The schema of the staging table gives type and size of each column, so every name in
        // conOpzione must be a column there.
        for (const QString &nome : giro.opzioni.*opzione ? colonne.split(u' ') : QStringList())
            valori.insert(nome, CopiaCampoSorvane(*giro.sessione.schema.colonna(tabellaAnagrafica, nome), riga));
    }
    // N is one of the two states that inAttesaDiRevisione counts as pending.
    return con(valori, {{u"DataAggiornamento"_s, giro.sessione.dialogo.adesso()}, {u"Stato"_s, u"N"_s}});
}

std::vector<Valori> indirizzi(Giro &giro, int IDAnagrafica)
{
    std::vector<Valori> righe;
    // The fixed order matters beyond reading: contenuto lists staged rows by rowid and ripetuta
    // compares them position by position, so the same addresses in another order would pass for a
    // new change.
    for (const Record &riga :
         giro.cnn.tutte(u"SELECT * FROM Indirizzo WHERE IDAnagrafica = ? ORDER BY IDIndirizzo"_s, IDAnagrafica)) {
        righe.push_back(con(maiuscole(riga, diIndirizzo),
                            {{u"PROGRESSIVOINDIRIZZOALBO"_s, testoONull(riga.testo(u"ProgressivoIndirizzoAlbo"))}}));
    }
    return righe;
}

std::vector<Valori> consensi(Giro &giro, int IDAnagrafica)
{
    std::vector<Valori> righe;
    for (const Record &riga :
         giro.cnn.tutte(u"SELECT * FROM Privacy WHERE IDAnagrafica = ? ORDER BY IDPrivacy"_s, IDAnagrafica)) {
        Valori &valori = righe.emplace_back();
        for (const QString &colonna : diPrivacy.split(u' '))
            valori.insert(colonna, riga.lungo(colonna));
    }
    return righe;
}

std::vector<Valori> titoli(Giro &giro, int IDAnagrafica)
{
    std::vector<Valori> righe;
    // The service's own id of the title is replaced by cd_titolo, taken from its code table. A
    // title whose id is not in that table is dropped by the join.
    for (const Record &riga : giro.cnn.tutte(
             u"SELECT t.Progressivo, l.cd_titolo AS CdTitolo, t.tipo_studio AS TipoStudio, t.data_titolo_studio AS "
             u"Data, "
             "t.ds_votazione AS Votazione, t.ds_istituto AS Istituto, t.ds_citta AS Citta, t.ds_matricola AS Matricola "
             "FROM AnagraficaTitoloStudio t JOIN LC_TitoloStudio l ON l.IDLcTitoloStudio = t.IDLcTitoloStudio "
             "WHERE t.IDAnagrafica = ? ORDER BY t.Progressivo"_s,
             IDAnagrafica)) {
        Valori &valori = righe.emplace_back();
        for (const QString &colonna : {u"Progressivo"_s, u"CdTitolo"_s, u"TipoStudio"_s})
            valori.insert(colonna, riga.valore(colonna));
        // Trimmed before the cut, unlike in CopiaCampoSorvane, so leading spaces don't use up the
        // column's length.
        for (const QString &colonna : {u"Data"_s, u"Votazione"_s, u"Istituto"_s, u"Citta"_s, u"Matricola"_s})
            valori.insert(colonna,
                          maiNullo(giro.sessione.schema.taglia(tabellaTitoli, colonna, riga.testo(colonna).trimmed())));
    }
    return righe;
}

// Serves both occupations and specific activities, which end up in the same staging table; the
// TipoCombo stored with each row is what tells them apart.
std::vector<Valori> dichiarati(Giro &giro, int IDAnagrafica, const QString &TipoCombo)
{
    std::vector<Valori> righe;
    for (
        const Record &riga : giro.cnn.tutte(
            u"SELECT l.RigaComboValue, d.note FROM AnagraficaAltriDati d JOIN LC_AltriDati l "
            "ON l.IDRigaCombo = d.IDRigaComboAltriDati WHERE d.IDAnagrafica = ? AND l.TipoCombo = ? ORDER BY l.IDRigaCombo"_s,
            IDAnagrafica, TipoCombo)) {
        righe.push_back({{u"TipoCombo"_s, TipoCombo},
                         {u"chiave"_s, maiNullo(riga.testo(0).trimmed())},
                         {u"Valore"_s, maiNullo(riga.testo(1).trimmed())}});
    }
    return righe;
}

// All that is staged of a change, without what only says which one it is.
std::vector<Valori> contenuto(Database &db, int IdAggiornamento)
{
    std::vector<Valori> righe;
    for (const QString &tabella :
         {tabellaAnagrafica, u"SorvaneIndirizzo"_s, u"SorvanePrivacy"_s, tabellaTitoli, u"SorvaneAltriDati"_s}) {
        for (Valori &riga : valoriDi(db.tutte(
                 u"SELECT * FROM %1 WHERE IdAggiornamento = ? ORDER BY rowid"_s.arg(tabella), IdAggiornamento))) {
            // IdAggiornamento differs between two changes, so with it in place ripetuta could
            // never find them equal. Stato is not removed: an earlier change whose Stato is no
            // longer that of the later one counts as different, even if the data are the same.
            for (const QString &propria :
                 {u"IdAggiornamento"_s, u"DataAggiornamento"_s, u"Differenze"_s, u"IDAltriDati"_s})
                riga.remove(propria);
            righe.push_back(riga);
        }
    }
    return righe;
}

} // namespace

// The row of the member must stay the first entry, as accoda takes CDMATR from it.
// SorvaneAltriDati may appear twice, once for each option, and both entries are inserted.
Variazione::Variazione(Giro &giro, int IDAnagrafica)
    : m_sessione(giro.sessione),
      m_tabelle{{tabellaAnagrafica, {anagrafica(giro, IDAnagrafica)}},
                {u"SorvaneIndirizzo"_s, indirizzi(giro, IDAnagrafica)},
                {u"SorvanePrivacy"_s, consensi(giro, IDAnagrafica)}}
{
    if (giro.opzioni.FlTitoloDiStudioAgg)
        m_tabelle.emplace_back(tabellaTitoli, titoli(giro, IDAnagrafica));
    if (giro.opzioni.FlOccupazioneAgg)
        m_tabelle.emplace_back(u"SorvaneAltriDati"_s, dichiarati(giro, IDAnagrafica, comboOccupazioni));
    if (giro.opzioni.FlAttivitaSpecificheAgg)
        m_tabelle.emplace_back(u"SorvaneAltriDati"_s, dichiarati(giro, IDAnagrafica, comboAttivita));
}

int Variazione::accoda() const
{
    Database &db = m_sessione.db;
    Transazione transazione(db);
    // On an empty table MAX is NULL, which toInt reads as 0, so the first change gets 1; after 41
    // comes 42.
    const int id = db.valore(u"SELECT MAX(IdAggiornamento) FROM SorvaneAnagrafica"_s).toInt() + 1;
    for (const auto &[tabella, righe] : m_tabelle)
        inserisciTutte(db, tabella, righe, {{u"IdAggiornamento"_s, id}});
    // Called before conferma, so an error in it keeps the rows just inserted from being committed.
    passaAllaVariazione(m_sessione, m_tabelle.front().second.front().value(u"CDMATR"_s).toInt(), id, m_tabelle);
    transazione.conferma();
    return id;
}

QSet<int> inAttesaDiRevisione(Database &db)
{
    QSet<int> loro;
    for (const Riga &riga : db.righe(u"SELECT CDMATR FROM SorvaneAnagrafica WHERE Stato IN ('N', 'S')"_s))
        loro << riga.intero(0);
    return loro;
}

bool ripetuta(Database &db, int IdAggiornamento)
{
    // Only the nearest earlier change counts: if a member has 3, 7 and 9, then 9 is compared with
    // 7 and not with 3. For a member's first change MAX is NULL and the answer is false.
    const QVariant precedente =
        db.valore(u"SELECT MAX(IdAggiornamento) FROM SorvaneAnagrafica WHERE IdAggiornamento < ?1 "
                  "AND CDMATR = (SELECT CDMATR FROM SorvaneAnagrafica WHERE IdAggiornamento = ?1)"_s,
                  IdAggiornamento);
    return !precedente.isNull() && contenuto(db, precedente.toInt()) == contenuto(db, IdAggiornamento);
}

} // namespace Sorvane
