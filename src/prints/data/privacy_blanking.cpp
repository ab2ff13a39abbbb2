#include "prints/data/privacy_blanking.h"

#include "registers/common/people/consents.h"

namespace {

struct Consenso
{
    QStringView colonna; // of the table privacy
    QStringView flag;
    std::vector<QStringView> contatti;
};

const Consenso consensi[]{
    {u"aut_res",
     u"AutPcyIndRes",
     {u"IndResidProf", u"ComuneResidProf", u"ProvResidProf", u"CapResidProf", u"RecapitoResidProf"}},
    {u"aut_tel_res1", u"AutPcyTelRes1", {u"TelefonoResProf"}},
    {u"aut_tel_res2", u"AutPcyTelRes2", {u"TelefonoResProf2", u"CellResProf2"}},
    {u"aut_fax_res1", u"AutPcyFaxRes1", {u"FaxResProf"}},
    {u"aut_fax_res2", u"AutPcyFaxRes2", {u"FaxResProf2"}},
    {u"aut_studio",
     u"AutPcyIndSt",
     {u"IndStudioProf", u"ComuneStudioProf", u"CAPStudioProf", u"ProvStudioProf", u"RecapitoStudioProf"}},
    {u"aut_tel_studio1", u"AutPcyTelSt1", {u"TelefonoStudioProf"}},
    {u"aut_tel_studio2", u"AutPcyTelSt2", {u"TelefonoStudioProf2", u"TelefonoStdProf2"}},
    {u"aut_tel_studio3", u"AutPcyTelSt3", {u"TelefonoStudioProf3", u"TelefonoStdProf3"}},
    {u"aut_fax_studio1", u"AutPcyFaxSt1", {u"FaxStudioProf"}},
    {u"aut_fax_studio2", u"AutPcyFaxSt2", {u"FaxStudioProf2"}},
    {u"aut_fax_studio3", u"AutPcyFaxSt3", {u"FaxStudioProf3"}},
    {u"aut_email", u"AutPcyEmail", {u"EMailProf"}},
    {u"aut_legalmail", u"AutPcyPEC", {u"LegalMailProf"}},
    {u"aut_cd_fiscale", u"AutPcyCF", {u"CodiceFiscale"}},
    {u"aut_foto", u"AutPcyFoto", {}},
};

// What a statement is to set, among the columns that the table has.
struct Modifiche
{
    QStringList presenti;
    QStringList colonne;
    QStringList valori;

    void aggiungi(QStringView colonna, const QString &valore)
    {
        if (!presenti.contains(colonna, Qt::CaseInsensitive))
            return;
        colonne << colonna.toString();
        valori << valore;
    }
};

// The residence must always be shown; in DORVALIS every contact.
void soloObbligatori(Modifiche &modifiche, const Edizione &edizione)
{
    for (const Consenso &consenso : consensi) {
        const bool mai = consenso.colonna == u"aut_cd_fiscale" || consenso.colonna == u"aut_foto";
        if (consenso.colonna == u"aut_res" || (edizione.e({u"DORVALIS"}) && !mai))
            continue;
        modifiche.aggiungi(consenso.flag, u"0"_s);
        for (QStringView contatto : consenso.contatti)
            modifiche.aggiungi(contatto, u"NULL"_s);
    }
}

void secondoIConsensi(Modifiche &modifiche, bool residenzaObbligatoria)
{
    for (const Consenso &consenso : consensi) {
        modifiche.aggiungi(consenso.flag, u"CASE WHEN %1 THEN %2 ELSE 0 END"_s.arg(consenso.colonna, consenso.flag));
        if (residenzaObbligatoria && consenso.colonna == u"aut_res")
            continue;
        for (QStringView contatto : consenso.contatti)
            modifiche.aggiungi(contatto, u"CASE WHEN %1 THEN %2 END"_s.arg(consenso.colonna, contatto));
    }
}

void oscura(const Sessione &sessione, const QString &tabella, int profilo, QStringView classe)
{
    Modifiche modifiche{sessione.db.colonne(tabella)};
    Condizione suoi;
    if (profilo == Consensi::SoloObbligatori) {
        soloObbligatori(modifiche, sessione.edizione);
    } else if (classe == u"C" && modifiche.presenti.contains(u"qProfessionista_cd_matr", Qt::CaseInsensitive)) {
        const bool residenza = profilo > Consensi::ResidenzaObbligatoria;
        secondoIConsensi(modifiche, residenza);
        suoi = {u" FROM (SELECT 1) LEFT JOIN privacy p ON p.id = ? AND p.classe = 'C' "
                "AND p.cd_matr = qProfessionista_cd_matr"_s,
                {residenza ? profilo - Consensi::ResidenzaObbligatoria : profilo}};
    }
    if (modifiche.colonne.isEmpty())
        return;
    sessione.db.esegui(u"UPDATE locale.%1 SET (%2) = (SELECT %3%4)"_s.arg(identificatore(tabella),
                                                                          modifiche.colonne.join(u", "_s),
                                                                          modifiche.valori.join(u", "_s), suoi.testo),
                       suoi.valori);
}

// Another address has no consent of its own: it needs both.
QString perAltro(QStringView studio, QStringView residenza)
{
    return u"%1 AND %2"_s.arg(studio, residenza);
}

QString perPosta(QStringView studio, QStringView residenza)
{
    return u"CASE FlagRecapitoProf WHEN '0' THEN %1 WHEN '1' THEN %2 ELSE %3 END"_s.arg(perAltro(studio, residenza),
                                                                                        studio, residenza);
}

} // namespace

QStringList Stampe::colonneConsenso()
{
    QStringList colonne;
    for (const Consenso &consenso : consensi)
        colonne << consenso.flag.toString();
    return colonne;
}

void Stampe::OscuraDatiPrivacy(const Sessione &sessione, const QString &tabella, int profilo, QStringView classe)
{
    if (profilo == 0 || profilo == Consensi::TuttiIDati)
        return;
    try {
        oscura(sessione, tabella, profilo, classe);
    } catch (const ErroreDatabase &errore) {
        sessione.db.esegui(u"DROP TABLE IF EXISTS locale."_s + identificatore(tabella));
        throw Errore(u"Impossibile oscurare i dati riservati: la stampa è stata interrotta.\n"_s
                     + errore.descrizione());
    }
}

QString Stampe::seConsentita(const QString &colonna)
{
    static const std::pair<QString, QString> condizioni[]{
        {u"TelCorrispProf"_s, perPosta(u"AutPcyTelSt1", u"AutPcyTelRes1")},
        {u"FaxCorrispProf"_s, perPosta(u"AutPcyFaxSt1", u"AutPcyFaxRes1")},
        {u"CorrispProf"_s, perPosta(u"AutPcyIndSt", u"AutPcyIndRes")},
        {u"TelefonoAltriPrimo"_s, perAltro(u"AutPcyTelSt1", u"AutPcyTelRes1")},
        {u"FaxAltriPrimo"_s, perAltro(u"AutPcyFaxSt1", u"AutPcyFaxRes1")},
        {u"AltriPrimo"_s, perAltro(u"AutPcyIndSt", u"AutPcyIndRes")},
        {u"FrazioneResidProf"_s, u"AutPcyIndRes OR RecapitoResidProf IS NOT NULL"_s}, // it may be mandatory
        {u"FrazioneStudioProf"_s, u"AutPcyIndSt"_s},
        {u"PressoStudio"_s, u"AutPcyIndSt"_s},
        {u"EMailProf2"_s, u"AutPcyEmail"_s},
        {u"LegalMailProf2"_s, u"AutPcyPEC"_s},
    };
    // The first ending that fits counts.
    for (const auto &[finale, condizione] : condizioni) {
        if (colonna.endsWith(finale))
            return u"CASE WHEN %1 THEN %2 END"_s.arg(condizione, identificatore(colonna));
    }
    return identificatore(colonna);
}
