#include "registers/other/external/external_persons.h"

#include "platform/database/names.h"
#include "platform/database/row_update.h"
#include "platform/database/searches.h"
#include "protocol/service/person_removal.h"
#include "registers/common/people/further_addresses.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/people/supervisor_copies.h"
#include "registers/other/records.h"

namespace {

bool conTirocini(const Edizione &edizione)
{
    return edizione.e({u"TESSAVORNE", u"LUMERADO", u"MERIDANT", u"DORVALIS"});
}

} // namespace

Condizione Esterni::elenco()
{
    return {u"SELECT *, IIF(fl_professionista, 'S', 'N') AS professionista, %1 AS TxtSpedizione FROM simpatizzante "
            "ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s.arg(AltriRegistri::testoSpedizione),
            {}};
}

Condizione Esterni::Ricerca::istruzione() const
{
    static const QStringList esatte{u"cd_titolo"_s, u"cd_provincia_ab"_s, u"cd_provincia_St"_s};
    static const QStringList nomi{u"ds_cognome"_s, u"ds_nome"_s};
    Condizione sql{u"SELECT cd_matr, RTRIM(COALESCE(ds_cognome, '')) || ' ' || COALESCE(ds_nome, '') AS nominativo, "
                   "ds_ente FROM simpatizzante WHERE 1"_s,
                   {}};
    for (const auto &[colonna, valore] : esempio.asKeyValueRange())
        sql += esatte.contains(colonna) ? eAnche({colonna + u" = ?"_s, {valore}})
               : nomi.contains(colonna) ? eNomeIniziaCon(colonna, valore.toString())
                                        : eIniziaCon(colonna, valore.toString());
    if (soloProfessionisti)
        sql += eAnche({u"fl_professionista"_s, {}});
    return sql + Condizione{u" ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s, {}};
}

int Esterni::salva(Database &db, std::optional<Record> &letto, QVariantMap valori)
{
    if (!letto)
        valori[u"cd_classe"_s] = u"S"_s;
    Transazione transazione(db);
    esigi(!db.esiste(u"SELECT 1 FROM simpatizzante WHERE ds_cognome = ? AND ds_nome = ? AND cd_matr IS NOT ?"_s,
                     AltriRegistri::dopo(letto, valori, u"ds_cognome"_s),
                     AltriRegistri::dopo(letto, valori, u"ds_nome"_s),
                     AltriRegistri::dopo(letto, valori, u"cd_matr"_s)),
          u"Questo Esterno è già presente in archivio !"_s, u"ds_cognome"_s);
    const int chiave = AltriRegistri::scrivi(db, u"S", letto, valori);
    AltriRecapiti::seguiScelta(db, u"S"_s, chiave, valori);
    CopieProfessionista::aggiorna(db, u"S", chiave);
    transazione.conferma();
    return chiave;
}

bool Esterni::haAltriRecapiti(Database &db, int chiave)
{
    return db.esiste(u"SELECT 1 FROM altri_recapiti WHERE cd_classe = 'S' AND cd_matr = ?"_s, chiave);
}

bool Esterni::seguePraticanti(const Sessione &sessione, int chiave)
{
    return conTirocini(sessione.edizione)
           && sessione.db.esiste(u"SELECT 1 FROM praticante WHERE cd_classe_prof = 'S' AND cd_matr_prof = ? "
                                 "AND COALESCE(cd_stato_corr, '') NOT IN ('CA', 'FP')"_s,
                                 chiave);
}

void Esterni::copiaStudio(const Sessione &sessione, const Record &esterno)
{
    CopieProfessionista::aggiornaStudio(sessione, u"S", esterno.intero(u"cd_matr"),
                                        {{u"ds_ind_studio_prof"_s, esterno.valore(u"ds_indirizzo_St")},
                                         {u"ds_cap_prof"_s, esterno.valore(u"cd_cap_St")},
                                         {u"ds_comune_prof"_s, esterno.valore(u"ds_localita_St")},
                                         {u"ds_prov_prof"_s, esterno.valore(u"cd_provincia_St")},
                                         {u"ds_tel_prof"_s, esterno.valore(u"nr_telefono_St")}});
}

void Esterni::esigiEliminabile(const Sessione &sessione, int chiave)
{
    const auto senza = [&](const QString &sql, const QString &motivo) {
        esigi(!sessione.db.esiste(sql, chiave), motivo, {}, Icona::Avviso);
    };
    if (conTirocini(sessione.edizione))
        senza(u"SELECT 1 FROM praticante WHERE cd_classe_prof = 'S' AND cd_matr_prof = ?"_s,
              u"Attenzione, l'Esterno è utilizzato come professionista sui Praticanti!"_s);
    senza(u"SELECT 1 FROM componenti_associati WHERE cd_classe = 'S' AND cd_matr = ?"_s,
          u"Attenzione, l'Esterno appartiene ad uno Studio Associato!"_s);
    senza(u"SELECT 1 FROM componenti WHERE cd_classe = 'S' AND cd_matr = ?"_s,
          u"Attenzione, l'Esterno appartiene ad un gruppo di lavoro o commissione!"_s);
    Anagrafiche::esigiEliminabile(sessione.db, u"S", chiave);
}

void Esterni::elimina(const Sessione &sessione, int chiave)
{
    Transazione transazione(sessione.db);
    esigiEliminabile(sessione, chiave);
    if (sessione.db.esegui(u"DELETE FROM etichette_prenotate WHERE classe = 'S' AND cd_matr = ?"_s, chiave) > 0)
        rinumera(sessione.db, u"etichette_prenotate"_s, {u"1"_s, {}});
    Anagrafiche::elimina(sessione, transazione, u"S", chiave);
}

void Esterni::esportaTutti(Database &db, const QString &percorso)
{
    QHash<QString, Formato> formati{{u"fl_professionista"_s, Formato::Spunta}};
    for (const QString &giorno : {u"dt_iscrizione"_s, u"dt_abil"_s, u"dt_nascita"_s})
        formati[giorno] = Formato::Data;
    for (const QString &numero :
         {u"cd_matr"_s, u"progressivo_recapito"_s, u"cd_titolo"_s, u"cd_albo"_s, u"nr_iscrizione"_s})
        formati[numero] = Formato::Numero;
    AltriRegistri::esporta(db, elenco(), percorso, u"Componenti"_s, formati);
}

void Esterni::esporta(Database &db, const QVariantList &chiavi, const QString &percorso)
{
    using enum IndirizzoPostale::Tipo;
    using enum IndirizzoPostale::Parte;
    const SqlPosta posta(u"S"_s, {SqlPosta::Regola::SenzaScelta, Nessuno}, u"s"_s);
    const QString sql = uR"(SELECT s.ds_cognome AS Cognome, s.ds_nome AS Nome, %7 AS Titolo, s.cd_sesso AS Sesso,
            s.ds_ente AS Ente, s.cd_fiscale AS "Codice Fiscale", s.cd_iva AS "Partita IVA",
            s.dt_nascita AS "Data Nascita", s.ds_luogo_nascita AS "Luogo Nascita",
            s.cd_sg_prov_nascita AS "Provincia Nascita", s.cd_sta_nascita AS "Stato Nascita",
            s.fl_professionista AS Professionista, a.ds_albo AS "Ravi Appartenenza", s.ds_albo AS Descrizione,
            s.nr_iscrizione AS "Numero Iscrizione", s.prov_iscrizione AS Provincia, s.ds_ordine AS "Descrizione Ravi",
            s.dt_iscrizione AS "Data Iscrizione", s.dt_abil AS "Data Abilitazione", s.ds_note AS Note,
            %1 AS Corrispondenza, %2 AS PressoCorr, %3 AS ViaCorr, %4 AS CapCorr, %5 AS LocalitaCorr, %6 AS ProvCorr,
            s.ds_indirizzo_Ab AS ViaAbit, s.cd_cap_Ab AS CapAbit, s.ds_localita_Ab AS LocalitaAbit,
            s.cd_provincia_ab AS ProvAbit, s.nr_telefono_ab AS TelAbit, s.nr_fax_ab AS FaxAbit,
            s.ds_indirizzo_St AS ViaStudio, s.cd_cap_St AS CapStudio, s.ds_localita_St AS LocalitaStudio,
            s.cd_provincia_St AS ProvStudio, s.nr_telefono_St AS TelStudio, s.nr_fax_St AS FaxStudio,
            s.ds_internet AS Email, s.ds_legalmail AS Pec
        FROM json_each(?) scelti JOIN simpatizzante s ON s.cd_matr = scelti.value
        LEFT JOIN altri_albi a ON a.albo = s.cd_albo
        ORDER BY scelti.key)"_s.arg(posta.secondo({{Nessuno, u"'Non Impostato'"_s},
                                                   {Altro, u"'Altro Recapito'"_s},
                                                   {Studio, u"'Studio'"_s},
                                                   {Residenza, u"'Abitazione'"_s}}),
                                    posta[Presso], posta[Via], posta[Cap], posta[Comune], posta[Provincia],
                                    sqlTitoloOnorifico(u"s"));
    AltriRegistri::esporta(db, {sql, {comeElenco(chiavi)}}, percorso, u"Esterni"_s,
                           {{u"Data Nascita"_s, Formato::Data},
                            {u"Professionista"_s, Formato::Spunta},
                            {u"Numero Iscrizione"_s, Formato::Numero},
                            {u"Data Iscrizione"_s, Formato::Data},
                            {u"Data Abilitazione"_s, Formato::Data}});
}
