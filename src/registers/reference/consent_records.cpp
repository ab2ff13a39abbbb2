/*
 * Reads and writes the rows of privacy for one person, identified by class and key, with one row
 * for a profile. leggi() returns every profile of tb_privacy, including those without a row;
 * salva() replaces the rows of the profiles it is given and leaves the others as they are.
 */
#include "registers/reference/consent_records.h"

#include "registers/common/people/web_flag.h"

std::vector<ConsensiProfilo> ConsensiProfilo::leggi(Database &db, QStringView classe, int chiave)
{
    std::vector<ConsensiProfilo> profili;
    // The class and the key stand in the ON clause: in a WHERE they would drop the profiles for
    // which this person has no row yet.
    for (const Riga &riga : db.righe(u"SELECT tb_privacy.ID AS profilo, tb_privacy.Profilo AS nome, privacy.* "
                                     "FROM tb_privacy LEFT JOIN privacy ON privacy.id = tb_privacy.ID AND classe = ? "
                                     "AND cd_matr = ? ORDER BY tb_privacy.ID"_s,
                                     classe.toString(), chiave)) {
        ConsensiProfilo profilo{riga.intero(u"profilo"), riga.testo(u"nome"), {}, riga.data(u"data_autorizzazione")};
        for (const VoceConsenso &voce : vociConsenso())
            profilo.consensi.*voce.consenso = riga.vero(QStringView(voce.colonna));
        profili.push_back(profilo);
    }
    return profili;
}

void ConsensiProfilo::salva(const Sessione &sessione, QStringView classe, int chiave,
                            const std::vector<ConsensiProfilo> &profili)
{
    Transazione transazione(sessione.db);
    for (const ConsensiProfilo &profilo : profili) {
        const bool qualcuno = std::ranges::any_of(
            vociConsenso(), [&](const VoceConsenso &voce) { return profilo.consensi.*voce.consenso; });
        const int cancellate = sessione.db.esegui(u"DELETE FROM privacy WHERE id = ? AND classe = ? AND cd_matr = ?"_s,
                                                  profilo.profilo, classe.toString(), chiave);
        // A profile without consents or date is skipped only if it had no row. If one was deleted,
        // a row with all consents off takes its place, so a withdrawal stays recorded.
        if (!qualcuno && !profilo.data.isValid() && cancellate == 0)
            continue;
        QVariantMap valori{
            {u"id"_s, profilo.profilo},
            {u"classe"_s, classe.toString()},
            {u"cd_matr"_s, chiave},
            {u"data_autorizzazione"_s, profilo.data.isValid() || !qualcuno ? profilo.data : sessione.dialogo.oggi()}};
        for (const VoceConsenso &voce : vociConsenso())
            valori.insert(voce.colonna, profilo.consensi.*voce.consenso);
        sessione.db.inserisci(u"privacy"_s, valori);
    }
    // Runs after the rows are written and before the commit, so flag and consents change together.
    FlagWeb::impostaClasse(sessione, classe, chiave);
    transazione.conferma();
}
