/*
 * Supplies grid columns whose cells query other tables while they are drawn. The columns of one
 * group share a RigheMembro, so a grid row costs one query for the group however many columns it
 * has. Which self-certification and election columns exist is settled beforehand by asking what
 * anybody declared. The cell functions keep the database by reference, so it has to outlive the
 * columns.
 */
#include "registers/members/search/search_extras.h"

namespace {

const QColor grigio(224, 224, 224);

// The rows of a table for one member, kept until another member is asked for: the cells of a grid come row by row.
class RigheMembro
{
public:
    // The statement needs exactly one placeholder, for the member's code.
    RigheMembro(Database &db, const QString &sql) : m_db(db), m_sql(sql) { }

    // The reference and any iterator into it hold until another member is asked for, as the vector
    // is then replaced. While the same member is asked for again, changes in the table are not
    // seen.
    const std::vector<Record> &di(const Record &riga)
    {
        if (const int membro = riga.intero(u"cd_matr"); membro != m_membro) {
            m_righe = m_db.tutte(m_sql, membro);
            m_membro = membro;
        }
        return m_righe;
    }

private:
    Database &m_db;
    const QString m_sql;
    // Zero stands for nobody read yet, so a row with code 0 gets the empty list without a query.
    int m_membro = 0;
    std::vector<Record> m_righe;
};

ColonnaGriglia colonna(const QString &chiave, const QString &titolo, bool nascosta,
                       std::function<void(const Record &, Cella &)> aspetto)
{
    // A centred text column, 25 wide and without a list of values.
    return {chiave, titolo, 25, Formato::Testo, nascosta, true, {}, std::move(aspetto)};
}

// The items of a year have its digits in front: 20240001 to 20249999.
std::pair<int, int> voci(int anno)
{
    return {anno * 10000, anno * 10000 + 9999};
}

QString dichiarazioni(int anno)
{
    const auto [prima, ultima] = voci(anno);
    // The bounds are written into the text, which leaves the single placeholder to the member. An
    // item declared twice gives one row, with its latest date and the note that sorts last.
    return u"SELECT cd_att, MAX(ds_descrizione) AS nota, MAX(dt_att) AS data FROM altreattivita "
           "WHERE cd_matr = ? AND cd_att >= %1 AND cd_att < %2 GROUP BY cd_att"_s.arg(prima)
               .arg(ultima);
}

} // namespace

void ColonneAggiunte::altroRecapito(Database &db, std::vector<ColonnaGriglia> &colonne)
{
    const auto recapiti =
        std::make_shared<RigheMembro>(db, u"SELECT * FROM altri_recapiti WHERE cd_classe = 'C' AND cd_matr = ? "
                                          "ORDER BY flg_invio_corr DESC, progressivo_recapito LIMIT 1"_s);
    for (ColonnaGriglia &colonna : colonne) {
        if (!colonna.chiave.startsWith(u"AR_"))
            continue;
        // What follows the prefix is the field's name in altri_recapiti: "AR_cd_cap" reads cd_cap.
        const QString campo = colonna.chiave.mid(3);
        colonna.aspetto = [recapiti, campo](const Record &riga, Cella &cella) {
            const std::vector<Record> &trovati = recapiti->di(riga);
            if (trovati.empty())
                return;
            cella.testo = trovati.front().testo(QStringView(campo));
            // Replaces the raw value of the flag set just above.
            if (campo == u"flg_invio_corr")
                cella.testo = trovati.front().vero(QStringView(campo)) ? u"Sì"_s : u"No"_s;
        };
    }
}

std::vector<ColonnaGriglia> ColonneAggiunte::autocertificazione(Database &db, int anno)
{
    const auto righe = std::make_shared<RigheMembro>(db, dichiarazioni(anno));
    std::vector<ColonnaGriglia> colonne{colonna(u"DataRegAutocertificazione"_s,
                                                u"Data Registrazione Autocertificazione"_s, false,
                                                [righe](const Record &riga, Cella &cella) {
                                                    QString ultima;
                                                    // The dates are compared as text, which finds the
                                                    // latest as long as they are stored with the year
                                                    // first. Without declarations the text stays empty
                                                    // and the cell turns grey.
                                                    for (const Record &dichiarata : righe->di(riga))
                                                        ultima = std::max(ultima, dichiarata.testo(u"data"));
                                                    cella.testo = testoDi(ultima, Formato::Data);
                                                    cella.sfondo = righe->di(riga).empty() ? grigio : QColor();
                                                })};
    const auto [prima, ultima] = voci(anno);
    // Only items that somebody declared in the year get columns. The left join keeps an item that
    // tb_attivita doesn't describe, with an empty title.
    for (const Record &voce : db.tutte(
             u"SELECT dichiarate.cd_att, COALESCE(descrizione, '') AS titolo FROM (SELECT DISTINCT cd_att FROM "
             u"altreattivita "
             "WHERE cd_att >= ? AND cd_att < ?) AS dichiarate LEFT JOIN tb_attivita "
             "ON tb_attivita.tipo_att = '1' AND tb_attivita.cd_att = dichiarate.cd_att ORDER BY dichiarate.cd_att"_s,
             prima, ultima)) {
        const int codice = voce.intero(u"cd_att");
        const QString titolo = voce.testo(u"titolo");
        // The iterator points into the cached rows. It can be compared with the end of
        // righe->di(riga) because asking again for the same member reloads nothing.
        const auto trova = [righe, codice](const Record &riga) {
            const std::vector<Record> &dichiarate = righe->di(riga);
            return std::ranges::find(dichiarate, codice, [](const Record &una) { return una.intero(u"cd_att"); });
        };
        // Three cases: a grey dash for a member who declared nothing that year, "Sì" for a
        // declared item, and an empty cell for one who declared only other items.
        colonne.push_back(colonna(u"A%1"_s.arg(codice), titolo, false, [=](const Record &riga, Cella &cella) {
            if (righe->di(riga).empty())
                cella = {u"-"_s, grigio};
            else if (trova(riga) != righe->di(riga).end())
                cella.testo = u"Sì"_s;
        }));
        // The key has to stay "Ad" and the code, as noteUsate builds the same one to have the
        // column shown.
        colonne.push_back(
            colonna(u"Ad%1"_s.arg(codice), titolo + u" (note)"_s, true, [=](const Record &riga, Cella &cella) {
                if (righe->di(riga).empty())
                    cella.sfondo = grigio;
                else if (const auto dichiarata = trova(riga); dichiarata != righe->di(riga).end())
                    cella.testo = dichiarata->testo(u"nota");
            }));
    }
    return colonne;
}

QStringList ColonneAggiunte::noteUsate(Database &db, int anno, const QVariantList &membri)
{
    const auto [prima, ultima] = voci(anno);
    QStringList chiavi;
    // The members travel as one JSON list in one parameter, so a long result doesn't run into the
    // limit on placeholders.
    for (const Riga &riga : db.righe(u"SELECT DISTINCT cd_att FROM altreattivita WHERE cd_att >= ? AND cd_att < ? "
                                     "AND ds_descrizione <> '' AND cd_matr IN (SELECT value FROM json_each(?))"_s,
                                     prima, ultima, comeElenco(membri)))
        chiavi << u"Ad"_s + riga.testo(0);
    return chiavi;
}

std::vector<ColonnaGriglia> ColonneAggiunte::elezioni(Database &db)
{
    // Reads all the professional data of the member, not just elections. So the dash means no data
    // at all, and an empty cell means data without this election.
    const auto righe =
        std::make_shared<RigheMembro>(db, u"SELECT DatiProf FROM dati_professionali_dich WHERE cd_matr = ?"_s);
    std::vector<ColonnaGriglia> colonne;
    for (const Record &elezione : db.tutte(u"SELECT DISTINCT DatiProf FROM dati_professionali_dich "
                                           "WHERE DatiProf LIKE '%ELEZIONI%' ORDER BY DatiProf"_s)) {
        const QString nome = elezione.testo(0);
        // Only the key is trimmed. The cell compares with the untrimmed name, as the table holds
        // it.
        colonne.push_back(
            colonna(u"ELEZIONI_"_s + nome.trimmed(), nome, false, [righe, nome](const Record &riga, Cella &cella) {
                const std::vector<Record> &dichiarati = righe->di(riga);
                if (dichiarati.empty())
                    cella = {u"-"_s, grigio};
                else if (std::ranges::any_of(dichiarati, [&](const Record &dato) { return dato.testo(0) == nome; }))
                    cella.testo = u"Sì"_s;
            }));
    }
    return colonne;
}

std::vector<int> ColonneAggiunte::anniAutocertificazione(Database &db)
{
    std::vector<int> anni;
    // Zero is left out, and it is also the value with which GrigliaAlbo adds no self-certification
    // columns.
    for (const Riga &riga : db.righe(u"SELECT DISTINCT progressivo FROM altreattivita WHERE tipo_att = '1' "
                                     "AND progressivo > 0 ORDER BY progressivo DESC"_s))
        anni.push_back(riga.intero(0));
    return anni;
}
