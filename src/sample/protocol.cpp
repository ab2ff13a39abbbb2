/*
 * Fills the protocol with correspondents, daily letters, lists, deliberations and documents.
 * preparaProtocollo stores the correspondents at once but only books the letters in the agenda,
 * one task for each day that has any. When a task runs, Posta registers that day's letters and may
 * book a correction for two days later. Many records refer to each other by key, so the order in
 * which correspondents, lists and letters are listed here is part of the data.
 */
#include "platform/values/files.h"
#include "protocol/directory/correspondents/correspondents.h"
#include "protocol/directory/deliberations/council_register.h"
#include "protocol/directory/lists/lists.h"
#include "protocol/entries/entry_actions.h"
#include "protocol/service/archive.h"
#include "protocol/service/entry_save.h"
#include "sample/site.h"

using namespace Protocollo;

namespace {

struct Lettera
{
    QStringView tipo;
    QStringView oggetto;
    int argomento;
    bool iscritto = false; // the other party is a member, else a correspondent
    // Zero means that the letter goes into no file.
    int fascicolo = 0;
};

// giornata() picks its letters to many by position, 4 or 6, and both must stay outgoing letters to
// members. Inserting a line above them would change which letters are sent.
const std::vector<Lettera> lettere{
    {u"IN", u"Richiesta certificato di iscrizione", 2, true},
    {u"OUT", u"Trasmissione certificato di iscrizione", 2, true},
    {u"IN", u"Variazione indirizzo dello studio", 2, true},
    {u"IN", u"Fattura per fornitura di cancelleria", 5},
    {u"OUT", u"Convocazione assemblea annuale degli iscritti", 1, true, 3},
    {u"IN", u"Circolare del Consiglio Nazionale", 1},
    {u"OUT", u"Sollecito di pagamento della quota annuale", 3, true},
    {u"IN", u"Richiesta di dilazione della quota annuale", 3, true},
    {u"IN", u"Richiesta elenco professionisti per incarico", 4},
    {u"OUT", u"Segnalazione terna di professionisti", 4},
    {u"OUT", u"Richiesta verifica titolo di studio autocertificato", 6},
    {u"IN", u"Conferma titolo di studio", 6},
};

// The position counted from 1 serves as the correspondent's key in letters and lists, so this
// order must match the keys the table gives out.
const QStringList enti =
    u"COMUNE DI ZOLA|TRIBUNALE DI BOLOGNA|CONSIGLIO NAZIONALE|CANCELLERIA MODERNA S.R.L.|ISTITUTO TECNICO FERMI|"
    "AGENZIA DELLE ENTRATE|STUDIO LEGALE NERI E ASSOCIATI|REGIONE EMILIA-ROMAGNA|CAMERA DI COMMERCIO|"
    "TIPOGRAFIA DEL PORTO S.N.C.|CASSA DI PREVIDENZA|UNIVERSITÀ DEGLI STUDI"_s.split(u'|');

// What comes in and goes out, day by day; some of it is corrected, and the newest has its files.
class Posta
{
public:
    explicit Posta(Cantiere &cantiere) : m(cantiere) { }
    void giornata(int quante) const;
    Chiave registra(Voce voce, const QString &testo = {}) const;

private:
    Voce voce(const Lettera &lettera) const;
    Corrispondente iscritto() const;
    void correggi(const Chiave &chiave) const;

    // Only a reference: copying a Posta does not copy the Cantiere, which must still exist when
    // the booked tasks run.
    Cantiere &m;
};

// A busy office writes the same letter to many.
void Posta::giornata(int quante) const
{
    // Up to three letters are registered singly and the rest of the day becomes one letter to
    // many. Seven letters make three single ones and one addressed to four members.
    constexpr int singole = 3;
    const QDate oggi = m.impiegata.adesso().date();
    for (int i = 0; i < std::min(quante, singole); ++i) {
        const Lettera &lettera = m.caso.uno(lettere);
        // The day being played is compared with the final date of the sample; only letters from
        // the last 60 days get a text, and so an attachment.
        const bool recente = oggi.daysTo(m.misura.oggi) < 60;
        const Chiave chiave = registra(voce(lettera), recente ? lettera.oggetto.toString() : QString());
        // Numbers 4, 13, 22 and so on are corrected later. The task copies the key and the Posta
        // itself, because the Posta that books it is a temporary and is gone by then.
        if (chiave.numero % 9 == 4)
            m.agenda.il(oggi.addDays(2), [=, *this] { correggi(chiave); });
    }
    if (quante <= singole)
        return;
    QList<Corrispondente> parti;
    while (parti.size() < quante - singole)
        parti << iscritto();
    std::ignore = salvaVoceMultipla(m.sessione, voce(lettere[size_t(4 + 2 * m.caso.tra(0, 1))]), parti,
                                    Regime::leggi(m.sessione));
}

Corrispondente Posta::iscritto() const
{
    const int ultimo = m.db.valore(u"SELECT MAX(cd_matr) FROM ragioniere"_s).toInt();
    // Takes the first existing key from a random number upwards, so gaps do no harm: with members
    // 1, 2 and 5, a draw of 3 gives 5. If the table is empty the key is 0.
    const QVariant chiave =
        m.db.valore(u"SELECT MIN(cd_matr) FROM ragioniere WHERE cd_matr >= ?"_s, m.caso.tra(1, std::max(ultimo, 1)));
    return {u"A"_s, chiave.toInt()};
}

Voce Posta::voce(const Lettera &lettera) const
{
    Voce voce = Voce::diOggi(m.sessione, lettera.tipo.toString());
    voce.note = lettera.oggetto.toString();
    voce.argomenti = {lettera.argomento};
    voce.mezzo_sped = m.caso.tra(1, 4);
    if (lettera.fascicolo)
        voce.fascicoli = {lettera.fascicolo};
    // A correspondent's key is drawn from the length of enti, so all of them must be stored before
    // the first letter is made.
    voce.corrispondente = lettera.iscritto ? iscritto() : Corrispondente{u"C"_s, m.caso.tra(1, int(enti.size()))};
    // Only incoming letters have the sender's own date, three days before registration, and a
    // reference number.
    if (lettera.tipo == u"IN") {
        voce.dt_riferimento = voce.dt_protocollo.addDays(-3);
        voce.Riferimento = u"%1/%2"_s.arg(m.caso.tra(1, 977)).arg(voce.chiave.anno);
    }
    return voce;
}

// Checks the entry, prepares its document and saves both together. The attachment must be added
// before saving, and an empty text means none. The number that giornata() tests is the one in the
// key returned here.
Chiave Posta::registra(Voce voce, const QString &testo) const
{
    const Regime regime = Regime::leggi(m.sessione);
    ControllaVoce(m.sessione, voce, regime);
    cDocumento documento(m.sessione, voce.chiave, voce.dt_protocollo, true);
    if (!testo.isEmpty())
        documento.NuovoAllegato(u"lettera.txt"_s, testo.toUtf8() + '\n');
    return salvaVoce(m.sessione, voce, documento, {.regime = regime});
}

// Reads the entry afresh, since it runs days after registration. Odd numbers such as 13 are
// cancelled and go no further; even ones such as 4 get a longer note and are checked and saved
// again.
void Posta::correggi(const Chiave &chiave) const
{
    Voce voce = Voce::leggi(m.sessione, chiave);
    if (chiave.numero % 2) {
        annullaVoce(m.sessione, voce, u"Registrato due volte"_s);
        return;
    }
    const Regime regime = Regime::leggi(m.sessione);
    voce.note += u" - Urgente"_s;
    ControllaVoce(m.sessione, voce, regime);
    cDocumento documento(m.sessione, chiave);
    std::ignore = salvaVoce(m.sessione, voce, documento, {.regime = regime});
}

void aggiungiCorrispondenti(Cantiere &cantiere)
{
    for (const QString &ente : enti) {
        const Domicilio sede = cantiere.anagrafe.recapito();
        // The mailbox number is the position in enti, so the names must differ: indexOf would give
        // two equal names the same number.
        const QString casella = u"ente%1@"_s.arg(enti.indexOf(ente) + 1);
        Corrispondenti::tabella().aggiungi(
            cantiere.db, {{u"denominazione"_s, ente},
                          {u"attenzione"_s, ente == enti[2] ? u"Segreteria di Presidenza"_s : QVariant()},
                          {u"indirizzo"_s, sede.indirizzo},
                          {u"cap"_s, sede.comune.cap},
                          {u"citta"_s, sede.comune.nome},
                          {u"provincia"_s, sede.comune.provincia},
                          {u"telefono"_s, sede.telefono},
                          {u"e-mail"_s, casella + u"posta.example"_s},
                          {u"pec"_s, casella + u"pec.example"_s}});
    }
}

void aggiungiListe(Cantiere &cantiere)
{
    Database &db = cantiere.db;
    // The calls below know these lists as 1 and 2, in the order they are added here.
    for (const QString &nome : {u"Consiglio Direttivo"_s, u"Enti del territorio"_s})
        Liste::tabella().aggiungi(db, {{u"descr"_s, nome}});
    for (const Record &iscritto :
         db.tutte(u"SELECT cd_matr FROM ragioniere WHERE cd_stato_attuale = 'IS' ORDER BY cd_matr LIMIT 7"_s))
        Liste::aggiungi(db, 1, {u"A"_s, iscritto.intero(0)});
    // Correspondent 3 is the third name in enti; the second list takes the first, second, eighth
    // and ninth.
    Liste::aggiungi(db, 1, {u"C"_s, 3});
    for (const int ente : {1, 2, 8, 9})
        Liste::aggiungi(db, 2, {u"C"_s, ente});
}

void aggiungiDelibere(Cantiere &cantiere)
{
    const std::vector<std::pair<QString, QList<int>>> delibere{
        {u"Approvazione del bilancio preventivo e determinazione della quota annuale"_s, {1, 3}},
        {u"Nuove iscrizioni e trasferimenti"_s, {2}},
        {u"Programma dei corsi di aggiornamento"_s, {4}}};
    for (int numero = 0; const auto &[oggetto, argomenti] : delibere) {
        // The counter goes up inside the date, before the number is written into the text. The
        // three deliberations thus fall on the 12th of March, June and September of last year and
        // are numbered 1 to 3.
        const QDate data(cantiere.misura.oggi.year() - 1, 3 * ++numero, 12);
        RegistroDelibere::aggiungi(
            cantiere.sessione,
            {{u"delibera"_s, u"%1/%2"_s.arg(numero).arg(data.year())}, {u"dt_delibera"_s, data}, {u"note"_s, oggetto}},
            argomenti);
    }
}

} // namespace

void preparaProtocollo(Cantiere &cantiere)
{
    aggiungiCorrispondenti(cantiere);
    const Misura &misura = cantiere.misura;
    // Starts on 2 January, as many calendar years back as anniQuote counts, the current year
    // included.
    const QDate inizio(misura.oggi.year() - misura.anniQuote + 1, 1, 2);
    std::map<QDate, int> giornate;
    // Spreads the letters evenly from the start to just before today. With 10 days and 20 letters,
    // each day from 0 to 9 gets two. Days without letters never enter the map, and with no letters
    // at all the division is not reached.
    for (int i = 0; i < misura.protocolli; ++i)
        ++giornate[inizio.addDays(inizio.daysTo(misura.oggi) * i / misura.protocolli)];
    // The count is copied into the task because the map is gone when the task runs; the Cantiere
    // is held by reference and must live on.
    for (const auto &[giorno, quante] : giornate)
        cantiere.agenda.il(giorno, [&cantiere, quante] { Posta(cantiere).giornata(quante); });
}

void aggiungiArchiviProtocollo(Cantiere &cantiere)
{
    aggiungiListe(cantiere);
    aggiungiDelibere(cantiere);
    // These internal entries are registered on the clerk's current day and without a text, so they
    // have no attachment.
    for (const QString &oggetto : {u"Relazione del tesoriere sul bilancio"_s, u"Ordine del giorno del Consiglio"_s}) {
        Voce voce = Voce::diOggi(cantiere.sessione, u"INT"_s);
        voce.note = oggetto;
        voce.fonte = u"Consiglio"_s;
        voce.argomenti = {1};
        voce.corrispondente = {u"A"_s, 1};
        Posta(cantiere).registra(voce);
    }
}

void aggiungiDocumenti(Cantiere &cantiere)
{
    // The folder and its file vanish when the function returns. The same file is rewritten for
    // each document, so each must be archived before the next is written.
    const QTemporaryDir cartella;
    const QString file = cartella.filePath(u"documento.txt"_s);
    // Uses the numbers 1 to 5 directly as member keys, or fewer if the sample is smaller.
    // Documents are dated 14 days apart, from 386 days ago for member 1 to 330 for member 5.
    for (int iscritto = 1; iscritto <= std::min(5, cantiere.misura.iscritti); ++iscritto) {
        for (const QString &descrizione : {u"Domanda di iscrizione"_s, u"Curriculum Vitae"_s}) {
            scriviFile(file, descrizione.toUtf8() + '\n');
            Archivio::NuovoDocumento(cantiere.sessione,
                                     {{u"cd_matr"_s, iscritto},
                                      {u"cd_classe"_s, u"C"_s},
                                      {u"cd_proc"_s, u"SC"_s},
                                      {u"ds_documento"_s, descrizione},
                                      {u"dt_documento"_s, cantiere.misura.oggi.addDays(iscritto * 14 - 400)}},
                                     file, true);
        }
    }
}
