/*
 * Holds a letter opened from a template and fills its form fields by name. ImpostaFormField also
 * reaches numbered repeats of a name, imposta takes the exact name in any case, and
 * ScriviFormField builds on imposta to handle long texts and capitals. These hand the single field
 * to scrivi, which reports a failure and lets the rest go on. The InserisciFormField methods read
 * records and turn them into such calls, and compila guards a whole group of steps. A failure
 * caught in either place clears m_completa, which tells that the letter has gaps.
 */
#include "letters/engine/letter.h"

#include "core/report_error.h"
#include "letters/engine/letter_templates.h"
#include "letters/engine/standing.h"
#include "platform/database/reading.h"
#include "platform/values/texts.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/status/traineeship.h"

namespace {

constexpr qsizetype lunghezzaCampo = 255; // what a form field holds

// "Cognome12" repeats "cognome": at most two digits more.
bool ripete(const QString &campo, const QString &nome)
{
    // "EgrGent2" repeats "EgrGent" with one digit over; "testo123" has three too many for "testo",
    // and "NomeProf" ends in letters. The test for a negative difference must come first, since
    // last() can't take one.
    const qsizetype cifre = campo.size() - nome.size();
    return cifre >= 0 && cifre <= 2 && campo.startsWith(nome, Qt::CaseInsensitive)
           && std::ranges::all_of(campo.last(cifre), [](QChar c) { return c >= u'0' && c <= u'9'; });
}

// Days as people write them; everything else as it stands.
QString testoDi(const QVariant &valore)
{
    // "2024-03-09" becomes "09/03/2024", and a time after it is dropped. The pattern spans the
    // whole text, so a date inside a sentence is left alone.
    static const QRegularExpression giorno(u"^(\\d{4})-(\\d{2})-(\\d{2})( \\d{2}:\\d{2}:\\d{2})?$"_s);
    const QString testo = valore.toString();
    const QRegularExpressionMatch data = giorno.match(testo);
    return data.hasMatch() ? data.captured(3) + u'/' + data.captured(2) + u'/' + data.captured(1) : testo;
}

struct FormaPerSesso
{
    QStringView campo;
    QStringView femminile;
    QStringView maschile; // empty: the field keeps what it has
};
// Applied from top to bottom, so EgrGent must stay above EgrGent2. For a woman the field EgrGent2
// first gets "Gent." and then "Gent.ma"; for a man the empty form leaves the "Egr." of the row
// before.
constexpr FormaPerSesso saluti[]{
    {u"EgrGentDott", u"Gent.ma Dott.ssa", u"Egr. Dott."},
    {u"EgregioGentile", u"Gentile", u"Egregio"},
    {u"EgrGent", u"Gent.", u"Egr."}, // reaches EgrGent2 as well
    {u"EgrGent2", u"Gent.ma", u""},
    {u"SigSigra", u"Sig.ra", u"Sig."},
    {u"DottDottssa", u"Dott.ssa", u"Dottore"},
    {u"DottDssa", u"Dott.ssa", u"Dott."},
    {u"PregGent", u"Gent.ma", u"Preg.mo"},
    {u"TitoloPrat", u"Gent.ma Dottoressa", u"Preg.mo Dottore"},
    {u"testo1", u"a", u"o"},
    {u"testo2", u"a", u"o"},
    {u"testo3", u"a", u"o"},
    {u"txtoa1", u"a", u"o"},
    {u"txtoa2", u"a", u"o"},
    {u"txtdel1", u"della", u"del"},
    {u"LuiLei", u"lei", u"lui"},
    {u"DelDella", u"della", u"del"},
    {u"oa", u"a", u"o"},
    {u"Illa", u"la", u"il"},
    {u"alalla", u"alla", u"al"},
    {u"DottAbbr", u"Dott.ssa", u"Dott."},
    {u"DalDalla", u"dalla", u"dal"},
};
// Stamp-duty templates (their names begin with b) word these differently.
constexpr FormaPerSesso salutiBollo[]{{u"testo4", u"a", u"o"}};
constexpr FormaPerSesso salutiSenzaBollo[]{
    {u"testo4", u"dalla", u"dal"}, {u"testo5", u"la", u"il"}, {u"testo6", u"la", u"il"}};

// An unknown code gives an empty text.
QString nomeTipoStudio(const QString &codice)
{
    static const QHash<QString, QString> nomi{{u"D"_s, u"Diploma"_s},
                                              {u"L"_s, u"Laurea"_s},
                                              {u"S"_s, u"Specializzazione"_s},
                                              {u"U"_s, u"Diploma Universitario"_s}};
    return nomi.value(codice);
}

// "Laurea in Ingegneria presso Università di Bologna il 12/03/1999"
QString titoloPerEsteso(const Record &titolo, const QString &tipo, const QString &istituto, const QString &data)
{
    // The choice between "di" and "in" goes by the stored code, not by the worded tipo. The date
    // must come as testoDi writes it, day first, or it isn't introduced by "il".
    const QString citta = titolo.testo(u"ds_citta");
    return tipo + (titolo.testo(u"tipo_studio") == u"D" ? u" di "_s : u" in "_s) + titolo.testo(u"ds_titolo")
           + u" presso "_s + istituto + (citta.isEmpty() ? u" "_s : u" di "_s) + citta
           + (QDate::fromString(data, u"d/M/yyyy"_s).isValid() ? u" il "_s : QString()) + data;
}

} // namespace

// Keeps a pointer to the session, which must therefore outlive the letter and its copies.
Lettera::Lettera(const Sessione &sessione, const QString &modello)
    : m_sessione(&sessione), m_modello(modello), m_documento(ModelliLettera::apri(sessione, modello))
{
}

// An exception ends the remaining steps but not the caller, who gets the letter as far as it was
// filled. The steps share one Lettura, which lasts until they are done.
void Lettera::compila(const std::function<void()> &passi, const QString &sorgente)
{
    const Lettura insieme(m_sessione->db);
    try {
        passi();
    } catch (const std::exception &errore) {
        m_completa = false;
        segnalaErrore(m_sessione->dialogo, errore, sorgente);
    }
}

// Catches only Errore; any other exception travels on, to compila if the call was made within it.
void Lettera::scrivi(int campo, const QString &valore)
{
    try {
        m_documento.imposta(campo, valore);
    } catch (const Errore &errore) {
        m_completa = false;
        m_sessione->dialogo.mostra(u"Non è stato possibile riempire il campo '%1'\nErrore: %2"_s.arg(
                                       m_documento.campi()[campo], QString::fromUtf8(errore.what())),
                                   Icona::Avviso);
    }
}

// A name that the template lacks is no error, so callers can offer more values than a given letter
// uses.
void Lettera::ImpostaFormField(const QString &nome, const QString &valore)
{
    for (int i = 0; i < int(m_documento.campi().size()); ++i) {
        if (ripete(m_documento.campi()[i], nome))
            scrivi(i, valore);
    }
}

// The office copies fields within a letter.
QList<int> Lettera::campi(const QString &nome) const
{
    QList<int> suoi;
    for (int i = 0; i < int(m_documento.campi().size()); ++i) {
        if (nome.compare(m_documento.campi()[i], Qt::CaseInsensitive) == 0)
            suoi << i;
    }
    return suoi;
}

void Lettera::imposta(const QString &nome, const QString &valore)
{
    for (const int campo : campi(nome))
        scrivi(campo, valore);
}

void Lettera::ScriviFormField(const QString &nome, const QString &valore)
{
    const QList<int> suoi = campi(nome);
    if (suoi.isEmpty())
        return;
    // A text of 255 characters still fits; a longer one is put into the document before each field
    // of that name, and the field itself is emptied. The positions in suoi are found beforehand,
    // so the insertion mustn't renumber the fields. Such a text skips the setting for capitals.
    if (valore.size() > lunghezzaCampo) {
        for (const int campo : suoi)
            m_documento.inserisciPrima(campo, valore);
        m_documento.proteggi();
        return imposta(nome, {});
    }
    // The setting is kept by field name: for "cognome" it is "cognomeInizialiMaiuscole".
    const QString impostazione = nome + u"InizialiMaiuscole"_s;
    imposta(nome, m_sessione->impostazioni(Logica{impostazione}) ? Testi::inizialiMaiuscole(valore) : valore);
}

// The caller chooses by the method pointer how each column is written, for instance with or
// without numbered repeats. Without a row nothing happens and the fields keep their content.
void Lettera::scorriRiga(const std::optional<Record> &riga, void (Lettera::*scrivi)(const QString &, const QString &))
{
    for (int i = 0; riga && i < int(riga->colonne().nomi().size()); ++i)
        (this->*scrivi)(riga->colonne().nomi()[i], testoDi(riga->valore(i)));
}

void Lettera::inserisciRiga(const QString &sql, const QVariantList &valori, int copie)
{
    // The query runs inside the steps given to compila, so that its failure is reported as well.
    // Only the first row counts.
    const auto inserisci = [&] {
        const auto riga = m_sessione->db.primaRiga(sql, valori);
        if (!riga)
            return;
        // Two copies fill the name alone, _1 and _2.
        for (int copia = 0; copia < copie + (copie > 1); ++copia) {
            // One copy makes one round, with the bare name. Two make three rounds: the bare name,
            // _1 and _2. Zero writes nothing.
            const QString suffisso = copia == 0 ? QString() : u'_' + QString::number(copia);
            for (int i = 0; i < int(riga->colonne().nomi().size()); ++i)
                ScriviFormField(riga->colonne().nomi()[i] + suffisso, testoDi(riga->valore(i)));
        }
    };
    compila(inserisci, u"InserisciFormFieldDaSQL"_s);
}

void Lettera::scriviProtocollo(const QString &numero)
{
    // The line break and the label belong to the value, so a letter without a number shows no
    // empty "Prot. n." line.
    imposta(u"rigaprotocollo"_s, numero.isEmpty() ? numero : u"\nProt. n. "_s + numero);
}

void Lettera::InserisciFormFieldSaluti(QStringView sesso, const QString &suffisso)
{
    const auto scrivi = [&](std::span<const FormaPerSesso> forme) {
        for (const FormaPerSesso &forma : forme) {
            // Any value but "M", an empty one included, takes the feminine form.
            const QStringView parola = sesso == u"M" ? forma.maschile : forma.femminile;
            if (!parola.isEmpty())
                ImpostaFormField(forma.campo.toString() + suffisso, parola.toString());
        }
    };
    scrivi(saluti);
    if (m_modello.startsWith(u'b', Qt::CaseInsensitive))
        scrivi(salutiBollo);
    else
        scrivi(salutiSenzaBollo);
}

// With a presso the result has two lines, "c/o" and the name above the street; without one it is
// the street alone.
QString Lettera::conPresso(const IndirizzoPostale &indirizzo)
{
    return indirizzo.presso.isEmpty() ? indirizzo.via : u"c/o %1\n%2"_s.arg(indirizzo.presso, indirizzo.via);
}

void Lettera::InserisciFormFieldRecapito(const QString &classe, int chiave, const QString &suffisso)
{
    // Takes the address as it is recorded, so a presso is written for trainees too, unlike in
    // LeggiRecapitoCorrispondenza.
    const auto indirizzo = IndirizzoPostale::di(m_sessione->db, classe, chiave);
    ImpostaFormField(u"cittacorr"_s + suffisso, indirizzo.comune);
    ImpostaFormField(u"provcorr"_s + suffisso, indirizzo.provincia);
    ImpostaFormField(u"capcorr"_s + suffisso, indirizzo.cap);
    ImpostaFormField(u"viacorr"_s + suffisso, conPresso(indirizzo));
}

void Lettera::InserisciFormFieldTitoliStudio(int cdMatr)
{
    int numero = 0;
    for (const Record &titolo :
         m_sessione->db.tutte(u"SELECT t.tipo_studio, t.ds_titolo, r.data_titolo_studio, r.ds_istituto, r.ds_citta "
                              "FROM titolo_studio_rag r JOIN titolo_studio t USING (cd_titolo) "
                              "WHERE r.cd_matr = ? ORDER BY r.progressivo"_s,
                              cdMatr)) {
        // Numbers start at 1 in the order of progressivo, so the second degree fills TSDescr2,
        // TSTipo2 and so on. Fields beyond the last degree aren't touched.
        const QString n = QString::number(++numero);
        const QString tipo = nomeTipoStudio(titolo.testo(u"tipo_studio"));
        const QString data = testoDi(titolo.valore(u"data_titolo_studio"));
        const QString suo = titolo.testo(u"ds_istituto");
        // A missing institute becomes "Università" both in its own field and in the full sentence
        // of TSExt.
        const QString istituto = suo.isEmpty() ? u"Università"_s : suo;
        ImpostaFormField(u"TSDescr"_s + n, titolo.testo(u"ds_titolo"));
        ImpostaFormField(u"TSTipo"_s + n, tipo);
        ImpostaFormField(u"TSData"_s + n, data);
        ImpostaFormField(u"TSIstituto"_s + n, istituto);
        ImpostaFormField(u"TSCitta"_s + n, titolo.testo(u"ds_citta"));
        ImpostaFormField(u"TSExt"_s + n, titoloPerEsteso(titolo, tipo, istituto, data));
    }
}

void Lettera::InserisciFormFieldCambiStudio(int cdMatr)
{
    // The latest change comes first, so cambi[0] is the present supervisor and cambi[1] the one
    // before him; the rest is unused.
    const std::vector<Record> cambi = m_sessione->db.tutte(
        u"SELECT * FROM status_prof_praticante s WHERE cd_matr = ? AND %1 ORDER BY data_cambio DESC"_s.arg(
            Tirocinio::sqlPermanenzaAttuale(u"s"_s)),
        cdMatr);
    if (cambi.empty())
        return;
    const Record &ultimo = cambi[0];
    // ScriviFormField doesn't reach numbered repeats by itself, so the copies that templates may
    // hold are spelled out; the _2 names further down are there for the same reason.
    for (const QString &suffisso : {u""_s, u"1"_s, u"2"_s, u"3"_s, u"4"_s, u"5"_s}) {
        ScriviFormField(u"CambioStUltimo"_s + suffisso, testoDi(ultimo.valore(u"data_cambio")));
        ScriviFormField(u"CSUDataFine"_s + suffisso, testoDi(ultimo.valore(u"data_fine")));
        ScriviFormField(u"CSUCognProf"_s + suffisso, ultimo.testo(u"cognome"));
        ScriviFormField(u"CSUNomeProf"_s + suffisso, ultimo.testo(u"nome"));
    }
    // With a single change there is no previous supervisor, and his fields stay as they are.
    if (cambi.size() < 2)
        return;
    const Record &precedente = cambi[1];
    constexpr std::pair<QStringView, QStringView> campi[]{
        {u"DataCambioSt", u"data_cambio"},   {u"DataCambioSt_2", u"data_cambio"},
        {u"CognProfPrec", u"cognome"},       {u"CognProfPrec_2", u"cognome"},
        {u"NomeProfPrec", u"nome"},          {u"NomeProfPrec_2", u"nome"},
        {u"IndProfPrec", u"indirizzo"},      {u"CapProfPrec", u"cap"},
        {u"LocProfPrec", u"comune"},         {u"ProvProfPrec", u"provincia"},
        {u"DataFineCambioSt", u"data_fine"}, {u"DataFineCambioSt_2", u"data_fine"}};
    for (const auto &[campo, colonna] : campi)
        ScriviFormField(campo.toString(), testoDi(precedente.valore(colonna)));
    if (m_sessione->edizione.e({u"DORVALIS"}) && precedente.testo(u"cd_classe_prof") == u"C")
        scriviTitoloPrecedente(precedente);
}

// The profession of the previous supervisor, as his sectors tell it.
void Lettera::scriviTitoloPrecedente(const Record &professionista)
{
    // Somebody in the special list, or no longer on record, isn't found, and TitoloProfPrec keeps
    // what it has.
    const auto iscritto =
        m_sessione->db.primaRiga(u"SELECT settori FROM ragioniere WHERE NOT fl_iscritto_elenco AND cd_matr = ?"_s,
                                 professionista.valore(u"cd_matr_prof"));
    if (iscritto)
        ScriviFormField(u"TitoloProfPrec"_s, professioneDi(iscritto->testo(0)));
}
