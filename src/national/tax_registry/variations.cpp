/*
 * Finds the year's registrations and cancellations and writes them as records of fixed width.
 * variazioni makes one list of members and companies with the same columns, where a
 * DenominazioneSoggetto that is not empty marks a company. clsVarFloppy takes that list,
 * CreaFloppy divides it by the room on the target, and scrivi builds each file from a header,
 * numbered variations and a trailer, with a readable summary beside it. The column names in the
 * queries are also field names in the layouts, so they have to change together.
 */
#include "national/tax_registry/variations.h"

#include "platform/values/ansi.h"
#include "platform/values/files.h"
#include "platform/values/fixed_record.h"
#include "platform/values/format.h"
#include "prints/data/status_at_date.h"

using namespace AnagrafeTributaria;

namespace {

// With 200 bytes to a record, 7200 variations take 1,440,000 bytes, and the header and trailer 400
// more.
constexpr size_t perDischetto = 7200;
constexpr size_t perFile = 15700;
const QString nomeFile = u"CATORD"_s;
const QString nomeRiepilogo = u"CATORD_AnagrafeTributaria.txt"_s;
const QString titoloDischetti = u"Creazione dischetti"_s;

constexpr auto Maiuscolo = Tracciato::Maiuscolo;
constexpr auto Numero = Tracciato::Numero;
constexpr auto Data = Tracciato::Data;
using Campi = std::vector<Tracciato::Campo>;

Tracciato record(Campi comuni, const Campi &suoi)
{
    comuni.insert(comuni.end(), suoi.begin(), suoi.end());
    return {199, comuni}; // and a line feed
}

// Each field gives its first column, counted from 1, and its width: codice fills 2 to 12, so nome
// starts at 13. Column 1 is left to the record type, which testata and coda add. The list has to
// stand before those two, as objects in one source file are initialised in the order of their
// definition.
const Campi campiEnte{{2, 11, u"codice"_s, Numero},
                      {13, 60, u"nome"_s},
                      {73, 35, u"sede"_s},
                      {108, 2, u"provincia"_s, Maiuscolo},
                      {110, 35, u"indirizzo"_s, Maiuscolo},
                      {145, 5, u"cap"_s, Numero},
                      {150, 2, u"natura"_s, Numero}};
const Tracciato testata = record(campiEnte, {Tracciato::fisso(1, u"0"_s),
                                             {152, 4, u"anno"_s},
                                             Tracciato::fisso(156, u"CO"_s),
                                             {158, 7, u"invio"_s},
                                             {165, 8, u"data"_s, Data},
                                             Tracciato::fisso(173, u"O"_s)});
const Tracciato coda = record(campiEnte, {Tracciato::fisso(1, u"9"_s),
                                          {152, 7, u"record"_s, Numero},
                                          {159, 4, u"anno"_s},
                                          Tracciato::fisso(163, u"CO"_s),
                                          {165, 7, u"invio"_s},
                                          {172, 8, u"data"_s, Data},
                                          Tracciato::fisso(180, u"O"_s)});

// Columns 18 to 77 stay free here: persona fills them with the names, sex and birth date, societa
// with a single name of 60.
const Campi campiVariazione{Tracciato::fisso(1, u"1"_s),
                            {2, 16, u"cd_fiscale"_s},
                            {78, 35, u"ds_luogo_nascita"_s},
                            {113, 2, u"cd_sg_prov_nascita"_s, Maiuscolo},
                            {115, 1, u"code"_s},
                            {116, 16, u"NumeroIscrizione"_s, Numero},
                            {132, 8, u"dt_prd"_s, Data},
                            {140, 7, u"invio"_s},
                            {147, 6, u"numero"_s, Numero}};
const Tracciato persona = record(campiVariazione, {{18, 26, u"ds_cognome"_s},
                                                   {44, 25, u"ds_nome"_s},
                                                   {69, 1, u"cd_sesso"_s},
                                                   {70, 8, u"dt_nascita"_s, Data},
                                                   Tracciato::fisso(153, u"1"_s)});
const Tracciato societa =
    record(campiVariazione, {{18, 60, u"DenominazioneSoggetto"_s}, Tracciato::fisso(153, u"0"_s)});

// Copies only the columns that the chosen layout has. numero is the place of the variation in its
// own file.
QByteArray recordDi(const Record &riga, const QString &invio, int numero)
{
    const bool diPersona = riga.testo(u"DenominazioneSoggetto").isEmpty();
    QVariantMap valori{{u"invio"_s, invio}, {u"numero"_s, numero}};
    const QStringList colonne =
        QStringList{u"cd_fiscale"_s, u"ds_luogo_nascita"_s, u"cd_sg_prov_nascita"_s,
                    u"code"_s,       u"NumeroIscrizione"_s, u"dt_prd"_s}
        + (diPersona ? QStringList{u"ds_cognome"_s, u"ds_nome"_s, u"cd_sesso"_s, u"dt_nascita"_s}
                     : QStringList{u"DenominazioneSoggetto"_s});
    for (const QString &colonna : colonne)
        valori.insert(colonna, riga.valore(colonna));
    return (diPersona ? persona : societa).scrivi(valori) + '\n';
}

// leftJustified pads but does not cut, so the name is cut to 33 to keep a blank before the next
// column. The date follows after 17 + 34 + 7 + 17 = 75 characters, as long as the other texts fit
// their widths.
QString inColonne(const QString &codice, const QString &nome, const QString &tipo, const QString &numero,
                  const QString &data)
{
    return codice.leftJustified(17) + nome.left(33).leftJustified(34) + tipo.leftJustified(7) + numero.leftJustified(17)
           + data;
}

QString riepilogoDi(const Record &riga)
{
    const QString nome = riga.testo(u"DenominazioneSoggetto").trimmed();
    return inColonne(riga.testo(u"cd_fiscale"),
                     nome.isEmpty() ? riga.testo(u"ds_cognome").trimmed() + u' ' + riga.testo(u"ds_nome").trimmed()
                                    : nome,
                     riga.intero(u"code") == 1 ? u"Iscr."_s : u"Canc."_s,
                     riga.testo(u"NumeroIscrizione").rightJustified(16, u'0'), testoData(riga.data(u"dt_prd")));
}

// Gives a SELECT without JOIN or WHERE, which the caller adds. data names the column that becomes
// dt_prd, and codice is 1 for a registration and 2 for a cancellation. The company SELECT in
// variazioni must keep the same eleven columns in the same order, as UNION matches them by
// position.
QString deiMembri(const Edizione &edizione, const QString &data, int codice)
{
    return u"SELECT r.%1 AS NumeroIscrizione, cd_fiscale, '' AS DenominazioneSoggetto, ds_cognome, ds_nome, cd_sesso, "
           "dt_nascita, ds_luogo_nascita, cd_sg_prov_nascita, %2 AS dt_prd, %3 AS code FROM ragioniere r "_s.arg(
               edizione.conSezioni() ? u"nr_sezione"_s : u"nr_collegio"_s, data, QString::number(codice));
}

// Runs while m_ente is initialised, so no clsVarFloppy can be made without this row.
Record leggiEnte(Database &db)
{
    const auto ente = db.primaRiga(u"SELECT * FROM collegio_provinciale"_s);
    esigi(ente.has_value(), u"ATTENZIONE: dati dell'ente mancanti!"_s);
    return *ente;
}

} // namespace

std::vector<Record> AnagrafeTributaria::variazioni(const Sessione &sessione, const Opzioni &opzioni)
{
    const Edizione &edizione = sessione.edizione;
    const QString ordine = u" ORDER BY ds_cognome, ds_nome, DenominazioneSoggetto, dt_prd"_s;
    // These orders were founded anew in that year, and told all their members as registered.
    if (edizione.e({u"DORVALIS"}) && opzioni.anno == 2008 && sessione.collegio.provincia != u"CA") {
        // Has to run before the query below, which joins qIscrittiInData. Those found are told
        // with code 1 and their date of registration.
        Stampe::SQLIscrittiInData(
            sessione, {.stati = u"IS-SO"_s, .giorno = opzioni.fine(), .perDelibera = opzioni.perDelibera, .nrAlbo = 1});
        return sessione.db.tutte(deiMembri(edizione, u"dt_iscrizione"_s, 1) + u"JOIN qIscrittiInData USING (cd_matr)"_s
                                 + ordine);
    }
    // The parameters are numbered because the parts share them: ?1 and ?2 bound the dates, ?3 is
    // the register, with 0 for any, and ?4 is true when suspensions are to be told.
    const auto eventi = [&](const QString &data, int codice, const QString &quali) {
        return deiMembri(edizione, data, codice)
               + u"JOIN status_ragioniere USING (cd_matr) WHERE cd_evento = 'AL' AND ?3 IN (0, r.nr_albo) AND "_s
               + quali;
    };
    // A member's IS event with the reason SO is told as a cancellation by the third part, so the
    // first keeps it out; with the reason RS it counts as a registration only under ?4. IS NOT
    // also keeps events whose reason is null, which <> would lose. For companies SO gives code 2
    // and TS code 1, again only under ?4, and the register is not asked for.
    const QStringList parti{
        eventi(u"dt_evento"_s, 1,
               u"cd_tip_evento = 'IS' AND cd_mot_evento IS NOT 'SO' AND (?4 OR cd_mot_evento IS NOT 'RS')"_s),
        eventi(opzioni.perDelibera ? u"dt_evento"_s : u"dt_dec_canc"_s, 2, u"cd_tip_evento = 'CA'"_s),
        eventi(u"dt_dec_canc"_s, 2, u"?4 AND cd_tip_evento = 'IS' AND cd_mot_evento = 'SO'"_s),
        u"SELECT a.nr_sezione, cd_fiscale, ds_descrizione, '', '', '', NULL, ds_localita, cd_provincia, %1, "
        "CASE WHEN cd_evento IN ('IS', 'TS') THEN 1 ELSE 2 END FROM associati a JOIN associati_status USING "
        "(cd_gruppo) "
        "WHERE cd_evento IN ('IS', 'CA') OR (?4 AND cd_evento IN ('SO', 'TS'))"_s.arg(
            opzioni.perDelibera ? u"dt_delibera"_s : u"dt_evento"_s)};
    // The date is tested outside because dt_prd comes from different columns in the parts. UNION
    // also drops rows that are equal in every column.
    return sessione.db.tutte(u"SELECT * FROM (%1) WHERE dt_prd BETWEEN ?1 AND ?2"_s.arg(parti.join(u" UNION "_s))
                                 + ordine,
                             opzioni.inizio(), opzioni.fine(), opzioni.nrAlbo, !opzioni.senzaSospensioni);
}

// The list is moved in and the options are copied, but the session is only referred to and must
// outlive the object.
clsVarFloppy::clsVarFloppy(const Sessione &sessione, const Opzioni &opzioni, std::vector<Record> righe)
    : m_sessione(sessione), m_opzioni(opzioni), m_righe(std::move(righe)), m_ente(leggiEnte(sessione.db))
{
}

int clsVarFloppy::CreaFloppy(const QString &percorso) const
{
    Dialogo &dialogo = m_sessione.dialogo;
    const QDir cartella(percorso);
    const std::span<const Record> righe(m_righe);
    if (!percorso.startsWith(u"A:", Qt::CaseInsensitive) && !percorso.startsWith(u"B:", Qt::CaseInsensitive)) {
        // Written before the check: with 16000 rows the folder gets a file of 15700, and the
        // message then names the 300 missing.
        scrivi(cartella, 1, righe.first(std::min(righe.size(), perFile)));
        esigi(righe.size() <= perFile,
              u"Il file %1 è incompleto: può contenere %2 variazioni e ne mancano %3!"_s.arg(
                  cartella.filePath(nomeFile), QString::number(perFile), QString::number(righe.size() - perFile)),
              {}, Icona::Avviso);
        dialogo.mostra(u"Trasferimento dati su file\r\n%1 completato. (N.B. File da inviare)\r\n\r\n"
                       "Stampa Riepilogo in %2"_s.arg(cartella.filePath(nomeFile), cartella.filePath(nomeRiepilogo)));
        return 1;
    }
    const auto pronto = [&](const QString &testo) {
        return dialogo.domanda(testo, titoloDischetti, {Risposta::Ok, Risposta::Annulla}, Icona::Informazione)
               == Risposta::Ok;
    };
    // Rounds up: 7200 rows give 14399 / 7200 = 1 diskette, 7201 give 2, and no rows give none.
    const int dischetti = int((righe.size() + perDischetto - 1) / perDischetto);
    proseguiSe(pronto(u"Preparare n.%1 dischetto/i formattati e vuoti.\r\n"
                      "Premere OK per procedere, Annulla per terminare"_s.arg(dischetti)));
    for (int numero = 1; numero <= dischetti; ++numero) {
        // Annulla ends the run here, and the diskettes already written stay as they are.
        esigi(pronto(u"Inserire il dischetto %1"_s.arg(numero)), u"Operazione annullata!"_s, {}, Icona::Avviso,
              titoloDischetti);
        // With 10000 rows the second diskette starts at index 7200 and takes the 2800 left.
        const auto restanti = righe.subspan(size_t(numero - 1) * perDischetto);
        scrivi(cartella, numero, restanti.first(std::min(restanti.size(), perDischetto)));
    }
    dialogo.mostra(u"Trasferimento dati su dischetti completato."_s, Icona::Informazione, titoloDischetti);
    return dischetti;
}

QVariantMap clsVarFloppy::ente(const QString &invio) const
{
    return {{u"codice"_s, m_ente.valore(u"cd_piva")},
            {u"nome"_s, m_ente.valore(u"ds_collegio")},
            {u"sede"_s, QString(m_ente.testo(u"ds_citta") + u' ' + m_ente.testo(u"ds_ind"))},
            {u"provincia"_s, m_ente.valore(u"cd_sg_prov")},
            {u"indirizzo"_s, m_ente.valore(u"ds_ind")},
            {u"cap"_s, m_ente.valore(u"cd_cap")},
            {u"natura"_s, m_ente.valore(u"cd_natura_ente")},
            {u"anno"_s, m_opzioni.anno},
            {u"invio"_s, invio},
            {u"data"_s, m_opzioni.dataInvio}};
}

void clsVarFloppy::scrivi(const QDir &cartella, int numero, std::span<const Record> righe) const
{
    // A second diskette sent in 2019 gets 2019002, the seven characters that the layouts keep for
    // invio.
    const QString invio = QString::asprintf("%04d%03d", m_opzioni.dataInvio.year(), numero);
    QVariantMap estremi = ente(invio);
    QByteArray file = testata.scrivi(estremi) + '\n';
    QStringList riepilogo{u"Anagrafe Tributaria - Lista sintetica"_s, m_sessione.collegio.nome,
                          u"Anno di riferimento: %1"_s.arg(m_opzioni.anno), QString(),
                          inColonne(u"Cod. Fiscale"_s, u"Denominazione"_s, u"Tipo"_s, u"Numero"_s, u"Data Provv."_s)};
    int scritte = 0;
    for (const Record &riga : righe) {
        file += recordDi(riga, invio, ++scritte);
        riepilogo << riepilogoDi(riga);
    }
    // Header and trailer count too, so 100 variations give 102. Only the trailer has this field,
    // and the number is known only after the loop.
    estremi.insert(u"record"_s, scritte + 2);
    riepilogo << QString() << u"Progr. Invio : "_s + invio << u"Numero Variazioni:  %1"_s.arg(scritte) << QString();
    // Both texts are complete before anything is written, so a failure while composing them leaves
    // the folder untouched.
    scriviFile(cartella.filePath(nomeFile), file + coda.scrivi(estremi) + '\n');
    scriviFile(cartella.filePath(nomeRiepilogo), inAnsi(riepilogo.join(u"\r\n"_s)));
}
