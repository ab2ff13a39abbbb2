/*
 * Selects the roll dues of a year by SQL and turns them into one file on disk. daRuoli builds the
 * FROM and WHERE part that the list of rolls, the count and the export share, so the three agree
 * on what belongs to a selection; the e-mail filter comes on top in the export alone. Esporta
 * reads the rows sorted by member, feeds them to FileCNC and saves the result at the end.
 * Municipality codes that the table lacks are asked for through a callback and remembered in the
 * object.
 */
#include "fees/files/roll/cnc_export.h"

#include "fees/common/dues.h"
#include "fees/common/roll.h"
#include "fees/files/roll/cnc_file.h"
#include "platform/values/files.h"
#include "platform/values/long_work.h"
#include "registers/common/people/mailing_address.h"

namespace Quote {

namespace {

const QString sqlTipoRuolo = u"TRIM(COALESCE(cd_tipo_ruolo, ''))"_s;
const QString sqlMeseRuolo = u"TRIM(COALESCE(mese_emissione_ruolo, ''))"_s;
// TRIM and COALESCE make a null, an empty and a blank value the same text, so such rows form one
// roll. Type P and month 03 give P-03; a roll with neither gives a lone dash, which stays distinct
// from the empty Ruolo that means all.
const QString sqlRuolo = sqlTipoRuolo + u" || '-' || "_s + sqlMeseRuolo;

Condizione perStato(const ParametriCNC &parametri)
{
    // Indexed by the value of Posizione, so the order must follow the enum: IscrittiESospesi is 4
    // and takes IS and SO. The first entry only keeps the place of Tutti, which returns before the
    // array is read.
    static const std::array<QVariantList, 5> stati{{{}, {u"IS"_s}, {u"SO"_s}, {u"CA"_s}, {u"IS"_s, u"SO"_s}}};
    if (parametri.Status == ParametriCNC::Tutti)
        return {};
    const Condizione albo = traValori(u"cd_stato_attuale"_s, stati[parametri.Status]);
    const Condizione elenco = traValori(u"cd_stato_elenco"_s, stati[parametri.Status]);
    // With both registers wanted, a match in one is enough: Cancellati also finds a member who is
    // CA in one and IS in the other.
    if (parametri.AlbooElenco == ParametriCNC::AlboEdElenco)
        return albo + Condizione{u" OR "_s, {}} + elenco;
    return parametri.AlbooElenco == ParametriCNC::SoloAlbo ? albo : elenco;
}

// Picks by position, in the order of Posta. QStringList::value gives an empty string for an index
// outside the list, so Qualsiasi, which is -1, yields no condition.
QString perPosta(ParametriCNC::Posta posta)
{
    // Without COALESCE a null address would make the comparison null, and NOT of null is null
    // again, so SenzaEmail would lose the members with a null there.
    const QString email = u"COALESCE(ds_internet, '') <> ''"_s;
    const QString pec = u"COALESCE(ds_legalmail, '') <> ''"_s;
    const QString una = email + u" OR "_s + pec;
    const auto senza = [](const QString &presente) { return u"NOT (%1)"_s.arg(presente); };
    return QStringList{email, senza(email), pec, senza(pec), una, senza(una)}.value(posta);
}

// The text starts at FROM, so that each caller can put its own SELECT before it. A condition is
// added together with its values, which keeps them in the order of the question marks.
Condizione daRuoli(const ParametriCNC &parametri)
{
    // The members have nearly all the dues: the plus reads the table in its own order, not by their index.
    Condizione sql{u"FROM quote_dovute d JOIN ragioniere USING (cd_matr) WHERE +cd_tip_collegio = 'C' "
                   "AND d.cd_tip_pagamento = ? AND anno_emissione_ruolo = ?"_s,
                   {parametri.TipoPagamento, parametri.Anno}};
    if (!parametri.Ruolo.isEmpty())
        sql += eAnche({sqlRuolo + u" = ?"_s, {parametri.Ruolo}});
    if (parametri.SoloDaVersare)
        sql += eAnche({sqlAperta, {}});
    if (parametri.AlbooElenco != ParametriCNC::AlboEdElenco)
        sql += eAnche({u"fl_iscritto_elenco = ?"_s, {int(parametri.AlbooElenco == ParametriCNC::SoloElenco)}});
    return sql + eAnche(perStato(parametri));
}

// Of several rows of one municipality the valid one gives the code, else the latest.
std::vector<Record> leggiRuoli(Database &db, const ParametriCNC &parametri)
{
    using enum IndirizzoPostale::Parte;
    const SqlPosta posta(u"C"_s, {.altro = SqlPosta::Regola::Mai, .scelta = u"fl_Cartella"_s});
    const Condizione da = daRuoli(parametri) + eAnche({perPosta(parametri.EmailPec), {}});
    // The sort keeps the dues of one member together, which Esporta needs to write him once;
    // cd_matr separates members of the same name. Istat is null when no municipality with a code
    // matches, and codiceComune tests for that.
    return db.tutte(
        u"SELECT r.*, (SELECT ISTAT FROM italia_comuni c WHERE c.Comune = r.comune AND c.Provincia = r.provincia "
        "AND ISTAT <> '' ORDER BY DataFine DESC NULLS FIRST LIMIT 1) AS Istat FROM (SELECT cd_matr, progressivo, "
        "ds_cognome, ds_nome, cd_fiscale, cd_sesso, dt_nascita, cd_tipo_ruolo, max_rata, cd_tributo, Causale, "
        "ip_quotaEuro, quota_pagataEuro, ip_abbuonoEuro, %1 AS via, %2 AS comune, %3 AS cap, %4 AS provincia %5) r "
        "ORDER BY ds_cognome, ds_nome, cd_matr, progressivo"_s.arg(posta[Via], posta[Comune], posta[Cap],
                                                                   posta[Provincia], da.testo),
        da.valori);
}

} // namespace

std::vector<VoceLista> clsExportCNC::ruoli(ParametriCNC parametri) const
{
    // A roll already chosen would otherwise reduce the list to itself.
    parametri.Ruolo.clear();
    const Condizione da = daRuoli(parametri);
    std::vector<VoceLista> ruoli;
    for (const Riga &ruolo : m_sessione.db.righe(
             u"SELECT DISTINCT %1, %2, %3 %4 ORDER BY 2, 1"_s.arg(sqlTipoRuolo, sqlMeseRuolo, sqlRuolo, da.testo),
             da.valori))
        ruoli.push_back(
            {u"%1 %2/%3"_s.arg(DescrizioneTipoRuolo(ruolo.testo(0)), ruolo.testo(1), parametri.Anno), ruolo.testo(2)});
    return ruoli;
}

int clsExportCNC::ContaRuoli(const ParametriCNC &parametri) const
{
    const Condizione da = daRuoli(parametri);
    return m_sessione.db.valore(u"SELECT COUNT(*) "_s + da.testo, da.valori).toInt();
}

QString clsExportCNC::percorsoFile(const ParametriCNC &parametri)
{
    // Entity 01234 and year 2024 give 01234241.001. The roll is not in the name, so another roll
    // of the same year goes to the same path.
    return QDir(parametri.percorso).absoluteFilePath(parametri.CodiceEnte + parametri.Anno.right(2) + u"1.001"_s);
}

QString clsExportCNC::Esporta(const ParametriCNC &parametri)
{
    const int totale = ContaRuoli(parametri);
    const std::vector<Record> ruoli = leggiRuoli(m_sessione.db, parametri);
    // The roll header is filled from the first row, so an empty result has to leave before FileCNC
    // is made.
    if (ruoli.empty())
        return {};
    FileCNC file(parametri, m_sessione.dialogo.oggi(), ruoli.front());
    std::optional<int> precedente;
    LavoroLungo lavoro(u"Esportazione dei ruoli"_s, int(ruoli.size()));
    for (int scritti = 0; const Record &ruolo : ruoli) {
        lavoro.vaiA(scritti++);
        // The exchange stores this member and gives back the one before, so only the first of his
        // rows writes him: rows of members 7, 7 and 9 add two persons and three dues.
        if (const int cdMatr = ruolo.intero(u"cd_matr"); std::exchange(precedente, cdMatr) != cdMatr) {
            file.aggiungiPersona(ruolo, codiceComune(ruolo));
            if (ScrittaUnaRiga)
                ScrittaUnaRiga(file.persone(), totale);
        }
        file.aggiungiArticoli(ruolo);
    }
    const QString percorso = percorsoFile(parametri);
    // The content stays in memory until here, so an exception in the loop leaves the disk
    // untouched.
    scriviFile(percorso, file.concludi());
    return percorso;
}

QString clsExportCNC::codiceComune(const Record &ruolo)
{
    if (!ruolo.nullo(u"Istat"))
        return ruolo.testo(u"Istat");
    const int cdMatr = ruolo.intero(u"cd_matr");
    // The member last asked about keeps his answer, even an empty one, and the question isn't put
    // twice for him.
    if (m_ultimoScelto.first == cdMatr)
        return m_ultimoScelto.second;
    const ComuneCercato comune{ruolo.testo(u"comune"), ruolo.testo(u"cap")};
    // A new entry starts empty and is filled through the reference. If the answer is empty it
    // stays so, and the next member from that place brings the question up again. Capitals let
    // Roma and ROMA with one postcode share an entry.
    QString &codice = m_scelti[{comune.cap, comune.nome.toUpper()}];
    if (codice.isEmpty()) {
        codice = m_chiedi(comune, cdMatr);
        m_ultimoScelto = {cdMatr, codice};
    }
    return codice;
}

} // namespace Quote
