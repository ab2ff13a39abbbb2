/*
 * Composes the texts about a member's sectors and studies from the database. Three of the
 * functions give deiSettori() an SQL expression and an order and shape the list it returns; the
 * others run queries of their own. For some client codes the wording changes.
 */
#include "mail/cards/sector_titles.h"

#include "platform/values/texts.h"

namespace Tesserini {

// One expression for each sector that the edition knows and the member has in his section; empty ones fall out. Who has
// passed to another section keeps the record of those of the first.
static QStringList deiSettori(const Sessione &sessione, int cdMatr, QStringView cosa, QStringView ordine)
{
    QStringList testi;
    // The expression and the order become part of the SQL text, so callers must pass fixed
    // fragments; values go through the question marks. A member with an empty "Set" gets all his
    // sectors, otherwise only those of the sections in "Set" or SetBis.
    for (const Riga &riga : sessione.db.righe(u"SELECT %1 FROM Settori_Rag JOIN tb_settori USING (Sezione, Settore) "
                                              "JOIN ragioniere r USING (cd_matr) WHERE AppName = ? AND cd_matr = ? "
                                              "AND (COALESCE(r.\"Set\", '') = '' OR Sezione IN (r.\"Set\", r.SetBis)) "
                                              "ORDER BY %2"_s.arg(cosa, ordine),
                                              sessione.edizione.codice, cdMatr))
        testi << riga.testo(0);
    // Empty titles would leave stray spaces once joined.
    testi.removeAll(QString());
    return testi;
}

QString TitoloSettore(const Sessione &sessione, int cdMatr)
{
    // The keys are in lower case because the lookup lowers the joined titles first. Which entry
    // applies depends on the title registered earlier.
    static const QMap<QString, QString> abbreviati{
        {u"dottore commercialista ragioniere commercialista"_s, u"Dottore ragioniere commercialista"_s},
        {u"ragioniere commercialista dottore commercialista"_s, u"Ragioniere dottore commercialista"_s}};
    const QString tutti = deiSettori(sessione, cdMatr, u"Titolo", u"DataIscr, IDSettoreRag").join(u' ');
    // Without a short form only the first letter is raised: "ingegnere civile" becomes "Ingegnere
    // civile".
    const QString titolo = abbreviati.value(tutti.toLower(), tutti.left(1).toUpper() + tutti.mid(1));
    return sessione.collegio.codiceCliente == u"QZA-23" ? Testi::inizialiMaiuscole(titolo) : titolo;
}

QStringList TitoliOnorifici(const Sessione &sessione, int cdMatr)
{
    return deiSettori(sessione, cdMatr, u"TitoloOnorifico", u"Sezione, Settore");
}

QString DescrizioneSettore(const Sessione &sessione, int cdMatr)
{
    // In SQL, joining with NULL gives NULL, so without COALESCE a sector with no name would lose
    // its section too. value(0) gives an empty text when there are no sectors.
    return deiSettori(sessione, cdMatr, u"'Sezione ' || Sezione || ' - ' || COALESCE(NomeSettore, '')", u"IDSettoreRag")
        .value(0);
}

QString SettoreIngegneri(const Sessione &sessione, int cdMatr, int quale)
{
    static const QMap<QString, QString> nomi{
        {u"a"_s, u"Civile ed Ambientale"_s}, {u"b"_s, u"Industriale"_s}, {u"c"_s, u"Dell'Informazione"_s}};
    // Counting starts from 1: quale 2 skips one row and takes the second. Past the last sector
    // there is no row and the text is empty.
    const auto riga = sessione.db.primaRiga(
        u"SELECT Sezione, Settore FROM Settori_Rag WHERE cd_matr = ? ORDER BY Sezione, Settore LIMIT 1 OFFSET ?"_s,
        cdMatr, quale - 1);
    if (!riga)
        return {};
    const QString settore = riga->testo(1);
    const QString nome = nomi.value(settore.toLower());
    // For section "A" and sector "b" the three forms are "INDUSTRIALE", "b) Industriale" and "Ab
    // Industriale".
    if (sessione.collegio.codiceCliente == u"QZA-06")
        return nome.toUpper();
    if (sessione.collegio.codiceCliente == u"QZA-16")
        return settore + u") "_s + nome;
    return riga->testo(0) + settore + u' ' + nome;
}

QString SettoriCodice(const Sessione &sessione, int cdMatr, const QString &sezione)
{
    QStringList codici;
    // Sectors follow the date in DataAbil, and the letter decides between equal dates: "c-a" is
    // possible.
    for (const Riga &riga : sessione.db.righe(
             u"SELECT Settore FROM Settori_Rag WHERE cd_matr = ? AND Sezione = ? ORDER BY DataAbil, Settore"_s, cdMatr,
             sezione))
        codici << riga.testo(0);
    return codici.join(u'-');
}

QString TitoloGeometra(const Sessione &sessione, int cdMatr)
{
    return sessione.db.esiste(u"SELECT 1 FROM titolo_studio_rag WHERE cd_matr = ? AND tipo_studio = 'L'"_s, cdMatr)
               ? u"Geometra Laureato"_s
               : u"Geometra"_s;
}

} // namespace Tesserini
