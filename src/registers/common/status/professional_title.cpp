/*
 * Puts into words what a member may call himself and which list beside the Ravi he is on. The
 * titles of his sectors come first; only when these yield nothing does the expression over his
 * diplomas and degrees get its turn, and it is empty outside one edition. elencoAnnesso() works
 * apart from both, from the register and the section it is given.
 */
#include "registers/common/status/professional_title.h"

#include "platform/values/format.h"

QString titoloProfessionale(const Sessione &sessione, int cdMatr, const QString &sezioni, QDate iscritto)
{
    QStringList titoli;
    // An empty sezioni lets every section through; otherwise instr() looks for the sector's
    // section in the text, so "A B" admits A and B but not C.
    for (const Riga &riga :
         sessione.db.righe(u"SELECT Titolo, DataIscr FROM Settori_Rag JOIN tb_settori USING (Sezione, Settore) "
                           "WHERE AppName = ? AND cd_matr = ? AND (? = '' OR instr(?, Sezione)) AND Titolo <> '' "
                           "ORDER BY DataIscr, Sezione, Settore"_s,
                           sessione.edizione.codice, cdMatr, sezioni, sezioni)) {
        const QDate dal = riga.data(1);
        // An invalid date sorts before every valid one, so a sector without a date never gets the
        // addition.
        titoli << riga.testo(0) + (iscritto.isValid() && dal > iscritto ? u" (dal %1)"_s.arg(testoData(dal)) : u""_s);
    }
    const QString diDiploma = sqlTitoloDiDiploma(sessione.edizione, u"ragioniere.cd_matr");
    if (titoli.isEmpty() && !diDiploma.isEmpty())
        return sessione.db.valore(u"SELECT %1 FROM ragioniere WHERE cd_matr = ?"_s.arg(diDiploma), cdMatr).toString();
    return titoli.join(u", ");
}

QString sqlTitoloDiDiploma(const Edizione &edizione, QStringView cdMatr)
{
    if (!edizione.e({u"TESSAVORNE"}))
        return {};
    // With no specialization left group_concat gives NULL, which makes the whole concatenation
    // NULL, and COALESCE goes on to the degree. The key is pasted in as text and must be
    // qualified, as in ragioniere.cd_matr: a bare cd_matr would mean that of the inner tables.
    return u"COALESCE((SELECT '%1, specializzazione ' || group_concat(ds_specializzazione, ', ') FROM (SELECT DISTINCT "
           "ds_specializzazione FROM titolo_studio_rag d JOIN titolo_studio t USING (cd_titolo) WHERE d.cd_matr = %2 "
           "AND ds_specializzazione NOT IN ('', 'NON SPECIFICATA', 'SCONOSCIUTA') ORDER BY d.progressivo)), "
           "IIF(EXISTS (SELECT 1 FROM titolo_studio_rag d JOIN titolo_studio t USING (cd_titolo) WHERE d.cd_matr = %2 "
           "AND t.tipo_studio = 'L'), '%1 Laureato', '%1'))"_s.arg(edizione.professione, cdMatr);
}

QString elencoAnnesso(const Sessione &sessione, bool elencoSpeciale, const QString &sezione)
{
    if (elencoSpeciale)
        return u"Elenco Speciale"_s;
    if (!sessione.edizione.e({u"NEBROVA"}) || (sezione != u"C" && sezione != u"D"))
        return {};
    return sessione.db
        .valore(u"SELECT NomeSezione FROM tb_settori WHERE AppName = ? AND Sezione = ?"_s, sessione.edizione.codice,
                sezione)
        .toString();
}
