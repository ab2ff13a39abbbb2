#include "exchange/online/link/row_owner.h"

#include "registers/common/people/member.h"

namespace Sorvane {

namespace {

constexpr int diNessuno = -1'000'000'000; // below it no applicant has his key

bool uguali(const QString &uno, const QString &altro)
{
    return uno.trimmed().compare(altro.trimmed(), Qt::CaseInsensitive) == 0;
}

// Of whoever has that key: today's, then those that he was published with.
QStringList codiciDi(Database &registro, const Record &anagrafica)
{
    QStringList codici;
    for (const Riga &riga :
         registro.righe(u"SELECT cd_fiscale FROM ragioniere WHERE cd_matr = ?1 UNION ALL SELECT Valori ->> "
                        "'$.codicefiscale' FROM SorvaneInviate WHERE cd_matr = ?1 AND Tabella = 'SorvaneAnagrafica'"_s,
                        anagrafica.valore(u"CdMatr")))
        codici << riga.testo(0).trimmed();
    return codici;
}

bool haSuoCodice(Database &registro, const Record &anagrafica)
{
    return codiciDi(registro, anagrafica).contains(anagrafica.testo(u"CodiceFiscale").trimmed(), Qt::CaseInsensitive);
}

bool eSua(Database &registro, const Record &anagrafica)
{
    const auto iscritto = registro.primaRiga(u"SELECT ds_cognome, ds_nome FROM ragioniere WHERE cd_matr = ?"_s,
                                             anagrafica.valore(u"CdMatr"));
    if (!iscritto)
        return false;
    return (uguali(anagrafica.testo(u"Cognome"), iscritto->testo(0))
            && uguali(anagrafica.testo(u"Nome"), iscritto->testo(1)))
           || (!anagrafica.testo(u"CodiceFiscale").trimmed().isEmpty() && haSuoCodice(registro, anagrafica));
}

} // namespace

std::optional<int> proprietario(Database &registro, const Record &anagrafica)
{
    if (eSua(registro, anagrafica))
        return anagrafica.intero(u"CdMatr");
    const QString codice = anagrafica.testo(u"CodiceFiscale").trimmed();
    const auto altrove = codice.isEmpty() ? std::nullopt
                                          : registro.primaRiga(u"SELECT cd_matr FROM ragioniere WHERE cd_fiscale = ? "
                                                               "ORDER BY %1 DESC, cd_matr DESC"_s.arg(sqlPresente()),
                                                               codice);
    return altrove ? std::optional(altrove->intero(0)) : std::nullopt;
}

void controllaCodiceFiscale(Database &registro, const Record &anagrafica)
{
    esigi(proprietario(registro, anagrafica) == anagrafica.intero(u"CdMatr") && haSuoCodice(registro, anagrafica),
          u"Attenzione, il codice fiscale dell'anagrafica (%1) non corriponde sull'Ravi (%2"_s.arg(
              anagrafica.testo(u"CodiceFiscale").trimmed(), codiciDi(registro, anagrafica).value(0)));
}

void riallineaChiavi(const Sessione &sessione, const clsSorvane &servizio)
{
    Database &cnn = servizio.Cnn();
    const std::vector<Record> anagrafiche =
        cnn.tutte(u"SELECT %1 FROM Anagrafica WHERE CodCliente = ?"_s.arg(colonneProprietario), servizio.CodCliente());
    QHash<int, QString> codici;
    for (const Riga &riga : sessione.db.righe(u"SELECT cd_matr, cd_fiscale FROM ragioniere"_s))
        codici.insert(riga.intero(0), riga.testo(1));

    QSet<int> tenute; // the keys that stay where they are
    std::vector<std::pair<int, int>> spostate; // row and key
    for (const Record &anagrafica : anagrafiche) {
        const int id = anagrafica.intero(u"IDAnagrafica"), chiave = anagrafica.intero(u"CdMatr");
        const auto codice = codici.constFind(chiave);
        const bool sua =
            codice != codici.cend() && !codice->isEmpty() && uguali(*codice, anagrafica.testo(u"CodiceFiscale"));
        const int altrimenti = codice == codici.cend() ? chiave : diNessuno - id;
        const int giusta = sua ? chiave : proprietario(sessione.db, anagrafica).value_or(altrimenti);
        if (giusta == chiave)
            tenute << chiave;
        else
            spostate.emplace_back(id, giusta);
    }
    if (spostate.empty())
        return;
    const auto sposta = [&](int id, int chiave) {
        cnn.esegui(u"UPDATE Anagrafica SET CdMatr = ? WHERE IDAnagrafica = ?"_s, chiave, id);
    };
    Transazione transazione(cnn);
    for (const auto &[id, chiave] : spostate)
        sposta(id, diNessuno - id); // no two may have one key, not even for a moment
    for (const auto &[id, chiave] : spostate) {
        if (!tenute.contains(chiave)) {
            sposta(id, chiave);
            tenute << chiave;
        }
    }
    transazione.conferma();
}

} // namespace Sorvane
