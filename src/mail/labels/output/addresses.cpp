/*
 * Turns bookings into addresses ready for labels, each field on a single line. indirizzi() walks
 * through the bookings and has Rubrica read each addressee: scheda() fetches the record, leggi()
 * adds the postal address and the greeting, and the two completing methods add what only members
 * and trainees have. Addressees that are gone, or lack a number, are collected on the way and
 * reported together at the end. colonne() and riga() give the same data as headings and rows.
 * distinta() takes another way and leaves the reading to a database view.
 */
#include "mail/labels/output/addresses.h"

#include "core/setting_names.h"
#include "mail/labels/booking/bookings.h"
#include "platform/values/long_work.h"
#include "platform/values/short_list.h"
#include "platform/values/texts.h"
#include "prints/data/report_printing.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/people/member.h"
#include "registers/common/people/person_class.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/status/professional_title.h"
#include "registers/common/status/sections.h"

namespace Etichette {

namespace {

const QString sonoScomparsi = u"Questi destinatari non sono più in archivio e vengono saltati:"_s;

// An empty list shows nothing, so callers needn't test it first.
void avvisa(const Sessione &sessione, const QString &motivo, const QStringList &chi)
{
    if (!chi.isEmpty())
        sessione.dialogo.mostra(motivo + u'\n' + elencoBreve(chi), Icona::Avviso, u"Attenzione!"_s);
}

// The office's pattern is for the digits.
QString conFormato(const QString &numero, const QString &modello)
{
    // Formats each run of digits and keeps what lies between: "A 12/B" with the pattern "0000"
    // gives "A 0012/B". With a pattern the digits pass through a number, so their own leading
    // zeros go; without one they stay as written. A text with no digits gives an empty result.
    static const QRegularExpression cifre(u"\\d+"_s);
    QString testo;
    qsizetype fatto = 0;
    for (const auto &trovate : cifre.globalMatch(numero)) {
        testo += numero.sliced(fatto, trovate.capturedStart() - fatto)
                 + (modello.isEmpty() ? trovate.captured() : formattaNumero(trovate.captured().toInt(), modello));
        fatto = trovate.capturedEnd();
    }
    return fatto == 0 ? QString() : testo + numero.sliced(fatto);
}

// Reads addressees one after the other, with the settings as they were when it began.
class Rubrica
{
public:
    explicit Rubrica(const Sessione &sessione);
    std::optional<Indirizzo> leggi(const QString &classe, int chiave) const;

private:
    std::optional<Record> scheda(const QString &classe, int chiave) const;
    QString saluto(const Record &persona, bool iscritto) const;
    void completaIscritto(Indirizzo &indirizzo, const Record &iscritto, int chiave) const;
    void completaPraticante(Indirizzo &indirizzo, const Record &praticante) const;

    // Only a reference, so the session must outlive the object.
    const Sessione &m_sessione;
    const bool m_egrGent;
    const bool m_sempreEgr;
    const bool m_conSettori; // a title by diploma is too long for a label
    const QString m_formatoAlbo;
    const QString m_formatoPraticanti;
};

// The settings are read here once, not for each addressee, so all labels of one run follow the
// same rules.
Rubrica::Rubrica(const Sessione &sessione)
    : m_sessione(sessione),
      m_egrGent(sessione.impostazioni(Impostazioni::EtichetteEgrGent)),
      m_sempreEgr(sessione.edizione.e({u"FALCORIN"}) && sessione.collegio.provincia == u"pi"),
      m_conSettori(Sezioni::esistono(sessione)),
      m_formatoAlbo(sessione.impostazioni(Impostazioni::EtichetteFormatIscrizioneAlbo)),
      m_formatoPraticanti(sessione.impostazioni(Impostazioni::EtichetteFormatIscrizionePraticanti))
{
}

std::optional<Record> Rubrica::scheda(const QString &classe, int chiave) const
{
    // leggi() takes the first columns by position: 0 is the surname or the body's name, 1 the
    // first name and, for bodies, 2 the title. Keep that order when adding columns. The other
    // fields are read by name.
    static const QHash<QString, QString> letture{
        {u"C"_s, u"SELECT ds_cognome, ds_nome, cd_sesso, %1 AS titolo, %2 AS esteso, "
                 "nr_sezione, nr_elenco, nr_collegio, \"Set\", SetBis, fl_iscritto_elenco, dt_prima_iscrizione, "
                 "dt_iscrizione, dt_iscrizione_elenco, "
                 "ds_localita_studio, ds_localita_res, cd_nazione_studio, cd_nazione_res, "_s
                     + sqlDeceduto() + u" AS deceduto FROM ragioniere WHERE cd_matr = ?"_s},
        {u"P"_s,
         u"SELECT ds_cognome, ds_nome, cd_sesso, %1 AS titolo, %2 AS esteso, nr_sezione, cd_matr, dt_iscrizione "
         "FROM praticante WHERE cd_matr = ?"_s},
        {u"S"_s, u"SELECT ds_cognome, ds_nome, cd_sesso, %1 AS titolo FROM simpatizzante WHERE cd_matr = ?"_s},
        {u"A"_s, u"SELECT ds_descrizione, NULL, 'Spett.le' FROM associati WHERE cd_gruppo = ?"_s},
        {u"G"_s, u"SELECT ds_descrizione, NULL, 'Spett.le' FROM gruppi WHERE cd_gruppo = ?"_s},
        {u"E"_s, u"SELECT ds_ente, NULL, ds_intestazione FROM enti WHERE cd_ente = ?"_s},
    };
    // A class not listed above is treated like a missing record. The test must come first, because
    // the contains() calls below would also be true for an empty class.
    if (!letture.contains(classe))
        return {};
    QString sql = letture[classe];
    // Each arg() fills the lowest marker left, so the title must go before the number: %1 first,
    // then %2, which only members and trainees have.
    if (u"CPS"_s.contains(classe))
        sql = sql.arg(sqlTitoloOnorifico(tabellaPersona(classe).nome));
    if (u"CP"_s.contains(classe))
        sql = sql.arg(NumeroIscrizione::espressioneTesto(m_sessione, classe));
    return m_sessione.db.primaRiga(sql, chiave);
}

// The first rule that fits wins. With the courtesy setting on, a woman without a title becomes
// "Gent. Sig.ra" and a man with the title "Dott." becomes "Egr. Dott."; with it off they are
// "Sig.ra" and "Dott.". Where the sex is unknown and there is no title, "Spett.le" remains.
QString Rubrica::saluto(const Record &persona, bool iscritto) const
{
    const QString sesso = persona.testo(u"cd_sesso");
    const QString titolo = persona.testo(u"titolo");
    const QString cortesia = !m_egrGent      ? QString()
                             : sesso == u"M" ? u"Egr. "_s
                             : sesso == u"F" ? u"Gent. "_s
                                             : QString();
    // Comes before all else, as neither title nor courtesy suits a letter to the heirs. Only the
    // query for members has this column.
    if (iscritto && persona.vero(u"deceduto"))
        return agliEredi;
    if (titolo.isEmpty())
        return cortesia + (sesso == u"M" ? u"Sig."_s : sesso == u"F" ? u"Sig.ra"_s : u"Spett.le"_s);
    // A title that brings its own courtesy is not given a second one; "gent" is tested below for
    // the same reason.
    if (titolo.startsWith(u"egr", Qt::CaseInsensitive))
        return titolo;
    // Applies whatever the sex, and even with the courtesy setting off.
    if (iscritto && m_sempreEgr)
        return u"Egr. "_s + titolo;
    return titolo.startsWith(u"gent", Qt::CaseInsensitive) ? titolo : cortesia + titolo;
}

void Rubrica::completaIscritto(Indirizzo &indirizzo, const Record &iscritto, int chiave) const
{
    const bool speciale = iscritto.vero(u"fl_iscritto_elenco");
    // An edition with sections uses the section number even for members of the special list;
    // otherwise the list decides between its own number and the general one.
    const QString numero = m_sessione.edizione.conSezioni() ? u"nr_sezione"_s
                           : speciale                       ? u"nr_elenco"_s
                                                            : u"nr_collegio"_s;
    if (iscritto.intero(numero) > 0) // an applicant holds a negative one
        indirizzo.numero = formattaNumero(iscritto.intero(numero), m_formatoAlbo);
    indirizzo.numeroEsteso = conFormato(iscritto.testo(u"esteso"), m_formatoAlbo);
    if (m_conSettori)
        indirizzo.titoloProfessionale = Testi::inizialiMaiuscole(
            titoloProfessionale(m_sessione, chiave, iscritto.testo(u"Set") + iscritto.testo(u"SetBis")));
    // The special list has its own date and no substitute for it. For the others the first
    // registration counts, and the plain registration date steps in where that is missing.
    indirizzo.iscrizione = iscritto.data(speciale ? u"dt_iscrizione_elenco"_s : u"dt_prima_iscrizione"_s);
    if (!speciale && !indirizzo.iscrizione.isValid())
        indirizzo.iscrizione = iscritto.data(u"dt_iscrizione");

    // Locality and country are filled for one edition only. An address of the other kind has no
    // such columns, so both fields stay empty for it.
    if (!m_sessione.edizione.e({u"SOLVARIS"}) || indirizzo.tipo == IndirizzoPostale::Altro)
        return;
    // Completes the column names, as in ds_localita_studio or ds_localita_res; scheda() has to
    // select both sets.
    const QString dove = indirizzo.tipo == IndirizzoPostale::Studio ? u"studio"_s : u"res"_s;
    indirizzo.frazione = iscritto.testo(QString(u"ds_localita_"_s + dove));
    const QString stato = m_sessione.db
                              .valore(u"SELECT ds_stato_estero FROM tb_cittadinanze WHERE id_cittadinanza = ?"_s,
                                      iscritto.valore(QString(u"cd_nazione_"_s + dove)))
                              .toString();
    // A domestic address names no country; "Francia" becomes "FRANCIA".
    indirizzo.stato = stato == u"Italia" ? QString() : stato.toUpper();
}

// As for members, but with the pattern for trainees. Without a positive number the field stays
// empty, and indirizzi() can then report the addressee.
void Rubrica::completaPraticante(Indirizzo &indirizzo, const Record &praticante) const
{
    const QString numero = m_sessione.edizione.e({u"DORVALIS", u"MERIDANT"}) ? u"nr_sezione"_s : u"cd_matr"_s;
    if (praticante.intero(numero) > 0) // an applicant's key is negative
        indirizzo.numero = formattaNumero(praticante.intero(numero), m_formatoPraticanti);
    indirizzo.numeroEsteso = conFormato(praticante.testo(u"esteso"), m_formatoPraticanti);
    indirizzo.iscrizione = praticante.data(u"dt_iscrizione");
}

std::optional<Indirizzo> Rubrica::leggi(const QString &classe, int chiave) const
{
    const auto chi = scheda(classe, chiave);
    // Nothing means that the record is gone; the caller skips the booking and tells the user.
    if (!chi)
        return {};
    const bool persona = u"CPS"_s.contains(classe);
    const IndirizzoPostale dove = IndirizzoPostale::di(m_sessione.db, classe, chiave);
    // Only a studio address gets the "c/o ", and only when there is a name to follow it; elsewhere
    // the text is taken as it stands.
    const bool inStudio = dove.tipo == IndirizzoPostale::Studio && !dove.presso.isEmpty();
    const QString sesso = persona ? chi->testo(u"cd_sesso") : QString();
    // The field egrGent is filled whatever the courtesy setting says, which affects only the
    // title. Bodies have no sex and so get "Spett.le". A postal code of "00000" counts as none.
    Indirizzo indirizzo{.classe = classe,
                        .tipo = dove.tipo,
                        .egrGent = sesso == u"M"   ? u"Egr."_s
                                   : sesso == u"F" ? u"Gent."_s
                                                   : u"Spett.le"_s,
                        .titolo = persona ? saluto(*chi, classe == u"C") : chi->testo(2),
                        .cognome = chi->testo(0),
                        .nome = chi->testo(1),
                        .presso = inStudio ? u"c/o "_s + dove.presso : dove.presso,
                        .via = dove.via,
                        .cap = dove.cap == u"00000" ? QString() : dove.cap,
                        .localita = dove.comune,
                        .provincia = dove.provincia};
    if (classe == u"C")
        completaIscritto(indirizzo, *chi, chiave);
    else if (classe == u"P")
        completaPraticante(indirizzo, *chi);
    // Comes after the completing methods, since they fill some of these fields. A line break or
    // tab left in one would break up the row it ends in.
    for (QString *testo :
         {&indirizzo.numero, &indirizzo.numeroEsteso, &indirizzo.titolo, &indirizzo.cognome, &indirizzo.nome,
          &indirizzo.titoloProfessionale, &indirizzo.presso, &indirizzo.via, &indirizzo.frazione, &indirizzo.cap,
          &indirizzo.localita, &indirizzo.provincia, &indirizzo.stato})
        *testo = suUnaRiga(*testo);
    return indirizzo;
}

} // namespace

// The order is that of riga(): a new heading needs its value at the same place there.
const QStringList &Indirizzo::colonne()
{
    static const QStringList nomi{
        u"N_ISCRIZIONE"_s, u"TITOLO"_s, u"COGNOME"_s,           u"NOME"_s,    u"TITOLO PROFESSIONALE"_s,
        u"PRESSO"_s,       u"VIA"_s,    u"FRAZIONE"_s,          u"CAP"_s,     u"LOCALITA"_s,
        u"PR"_s,           u"STATO"_s,  u"ISCRIZIONE_ESTESA"_s, u"EgrGent"_s, u"INDIRIZZO_ESTESO"_s};
    return nomi;
}

QStringList Indirizzo::riga() const
{
    const QString sigla = provincia.isEmpty() ? QString() : u'(' + provincia + u')';
    const QString esteso = numeroEsteso.isEmpty() ? numeroEsteso : u"Iscr. n. "_s + numeroEsteso;
    // Empty parts leave no stray commas, and simplified() removes the double blanks that missing
    // pieces leave. Without presso, frazione and country the result is like "Via Roma 1, 56100
    // Pisa (PI)".
    QStringList suUnaLinea{presso, via, frazione, QStringList{cap, localita, sigla, stato}.join(u' ').simplified()};
    suUnaLinea.removeAll(QString());
    return {numero, titolo, cognome, nome,    titoloProfessionale,     presso, via, frazione, cap, localita,
            sigla,  stato,  esteso,  egrGent, suUnaLinea.join(u", "_s)};
}

std::vector<Indirizzo> indirizzi(const Sessione &sessione, const QString &tipoPosta, Numeri numeri)
{
    const Rubrica rubrica(sessione);
    // The bookings of the asked postal class; the order of this query is the order of the labels.
    const Condizione sql = elenco(diTipo(tipoPosta));
    std::vector<Indirizzo> letti;
    QStringList scomparsi;
    QStringList senzaNumero;
    // While this query runs the file stays locked for reading: else each addressee would lock it anew.
    for (LavoroLungo lavoro(u"Lettura degli indirizzi"_s);
         const Riga &riga : sessione.db.righe(sql.testo, sql.valori)) {
        lavoro.vaiA();
        const Prenotazione prenotazione = Prenotazione::da(Record(riga));
        auto indirizzo = rubrica.leggi(prenotazione.classe, prenotazione.cdMatr);
        if (!indirizzo) {
            // With no record to read, the name comes from the booking itself.
            scomparsi << prenotazione.nome();
            continue;
        }
        // Only members and trainees have a number to miss, and only when the caller wants numbers.
        // The address is still kept and printed with a blank.
        if (numeri == Numeri::Con && indirizzo->numero.isEmpty() && u"CP"_s.contains(indirizzo->classe))
            senzaNumero << riga.testo(u"destinatario");
        letti.push_back(std::move(*indirizzo));
    }
    // Shown after the loop, so that each kind of trouble gives one message, and the query no
    // longer holds the file while the user reads it.
    avvisa(sessione, sonoScomparsi, scomparsi);
    avvisa(sessione, u"Questi destinatari non hanno un numero di iscrizione, che resta in bianco:"_s, senzaNumero);
    // Comes after the warnings: when all the booked addressees are gone, the user first sees who
    // they were.
    esigi(!letti.empty(), u"Non ci sono etichette prenotate!"_s, {}, Icona::Informazione,
          sessione.edizione.professionisti);
    return letti;
}

// Tells who is gone without reading any address: the booking query leaves destinatario null for
// them. The condition is appended with AND, so the one passed in must be able to stand before it.
void avvisaScomparsi(const Sessione &sessione, const Condizione &quali)
{
    const Condizione sql = elenco(quali + Condizione{u" AND destinatario IS NULL"_s, {}});
    QStringList scomparsi;
    for (const Record &riga : sessione.db.tutte(sql.testo, sql.valori))
        scomparsi << Prenotazione::da(riga).nome();
    avvisa(sessione, sonoScomparsi, scomparsi);
}

Report distinta(const Sessione &sessione)
{
    // Builds one CASE with a branch for each class, as each class keeps its addresses in a table
    // of its own. Each branch looks up one part of the address, by the key in the booking.
    const auto parte = [](IndirizzoPostale::Parte quale) {
        QString sql = u"CASE p.classe"_s;
        for (const QString &classe : u"C P S A G E"_s.split(u' ')) {
            const TabellaPersona tabella = tabellaPersona(classe);
            sql += u" WHEN '%1' THEN (SELECT %2 FROM %3 WHERE %3.%4 = p.cd_matr)"_s.arg(classe, SqlPosta(classe)[quale],
                                                                                        tabella.nome, tabella.chiave);
        }
        return sql + u" END"_s;
    };
    // Covers all postal classes and leaves out addressees that are gone. Only the text of the
    // inner query is used, without its values, so the condition for ogniTipo must not need any.
    sessione.db.creaVista(
        u"qDistinta"_s,
        u"SELECT *, %1 AS via, %2 AS cap, %3 AS comune, %4 AS provincia FROM (%5) p WHERE destinatario IS NOT NULL"_s
            .arg(parte(IndirizzoPostale::Via), parte(IndirizzoPostale::Cap), parte(IndirizzoPostale::Comune),
                 parte(IndirizzoPostale::Provincia), elenco(diTipo(ogniTipo)).testo));
    Report report = Stampe::apriReport(sessione, u"distracc.rpt"_s);
    report.offri(u"Intestazione"_s, sessione.collegio.nome);
    return report;
}

// Fills the places 0 and # of a pattern from the right: 45 in "N. 000" gives "N. 045", and 1234 in
// "000" stays "1234". An unused 0 becomes a zero and an unused # vanishes, so 7 in "###" gives
// "7".
QString formattaNumero(int numero, const QString &modello)
{
    static const QRegularExpression posto(u"[0#]"_s);
    QString cifre = QString::number(numero);
    const qsizetype primo = modello.indexOf(posto);
    // With no places the pattern is a mere prefix, and an empty one gives the plain number.
    if (primo < 0)
        return modello + cifre;
    QString testo = modello;
    // Going backwards keeps the places still to come at their index, though a replacement may be
    // longer or shorter than one character.
    for (qsizetype i = modello.size() - 1; i >= primo; --i) {
        if (modello[i] != u'0' && modello[i] != u'#')
            continue;
        const QString sue = i == primo ? cifre : cifre.right(1); // the first place takes all that is left
        cifre.chop(sue.size());
        testo.replace(i, 1, sue.isEmpty() && modello[i] == u'0' ? u"0"_s : sue);
    }
    return testo;
}

QString suUnaRiga(QString testo)
{
    // The pair goes first, so that a Windows line end becomes one blank and not two.
    return testo.replace(u"\r\n"_s, u" "_s).replace(u'\r', u' ').replace(u'\n', u' ').replace(u'\t', u' ');
}

} // namespace Etichette
