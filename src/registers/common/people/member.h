#pragma once

#include "core/session.h"

// In SQL, of a row of ragioniere ("r."): the register that counts is the Elenco Speciale, where he is, or was without
// ever having been on the Ravi; and his status there.
QString sqlInElenco(QStringView riga = {});
QString sqlStatoIscritto(QStringView riga = {});
// Whether he is on either register, suspended or not; whether he has died. Never Null, also where a join found nobody.
QString sqlPresente(QStringView riga = {});
QString sqlDeceduto(QStringView riga = {});

// The order keeps the Elenco Speciale beside the Ravi. The journalists' is a section of the Ravi: they keep the other
// only while somebody has a status or an application there, and take nobody new on it.
bool tieneElencoSpeciale(const Sessione &sessione);
inline bool elencoSpecialeChiuso(const Edizione &edizione)
{
    return edizione.e({u"NEBROVA"});
}

// Of a practice's partners, the order calls only these registered: none who was struck off or has died.
inline bool figuraIscritto(const Record &socio)
{
    return socio.testo(u"cd_classe") == u"C" && socio.testo(u"cd_stato_attuale") != u"CA" && !socio.vero(u"deceduto");
}
// To be asked about before somebody is certified as registered.
inline const QString sospensioneInCorso = u"Per %1 risulta una sospensione in corso."_s;

// A member as prints, exports and reports need him: the row of ragioniere, and what follows from the register he is on.
class clsRagioniere : public Record
{
public:
    static std::optional<clsRagioniere> cerca(const Sessione &sessione, int cdMatr);

    QString cognomenome() const { return testo(u"ds_cognome").trimmed() + u' ' + testo(u"ds_nome").trimmed(); }
    // Who has no status on the Ravi counts as on the Elenco Speciale.
    bool FlIscrittoElenco() const
    {
        return testo(u"cd_stato_attuale").trimmed().isEmpty() || vero(u"fl_iscritto_elenco");
    }
    QDate DataIscrizione() const { return data(FlIscrittoElenco() ? u"dt_iscrizione_elenco" : u"dt_iscrizione"); }
    QString CdStatoAttuale() const { return testo(FlIscrittoElenco() ? u"cd_stato_elenco" : u"cd_stato_attuale"); }
    const QString &NumeroIscrizioneEsteso() const { return m_numero; } // as people read it

private:
    clsRagioniere(const Record &riga, const QString &numero) : Record(riga), m_numero(numero) { }

    QString m_numero;
};
