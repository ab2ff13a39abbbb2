/*
 * Runs an office through two working weeks: on each working day the test moves the clock, closes
 * the earlier day, then pastes and registers two letters from a table of samples. Small builders
 * make each letter's file around its number, so subject and file name can be checked against the
 * number assigned. All steps share one office, with its database and clock, so days and numbers
 * must advance together. Only after the last closing is each registered letter searched for by
 * every person listed for it.
 */
#include "mail_samples.h"
#include "office.h"
#include "platform/values/files.h"
#include "protocol/entries/list/entry_query.h"
#include "protocol/prints/daily/daily_register.h"
#include "support/signed_content.h"
#include "support/test_main.h"

using namespace Protocollo;

namespace {

// What the office gets or sends, as a file to paste.
struct Lettera
{
    QString tipo;
    QString nome; // "%1" is the letter's number
    // A plain function pointer, so a lambda in the table can't capture anything; it gets the
    // number as text and may ignore it.
    QByteArray (*file)(const QString &numero);
    QString oggetto;
    QStringList persone; // by each of them it is found: a word of the name or a tax code
};

QByteArray email(const QString &numero)
{
    return Posta::Messaggio{.mittente = {u"Ugo Verdi"_s, u"studio@posta.it"_s}, .oggetto = u"Domanda "_s + numero}
        .eml();
}

// The number is ignored, so this letter's expected subject in the table has no "%1" and stays the
// same on every round.
QByteArray pec(const QString &)
{
    return certificata();
}

QByteArray consegna(const QString &numero)
{
    // The receipt header has to precede the message's own headers, and the replaced words become
    // the numbered subject that the table expects.
    return "X-Ricevuta: avvenuta-consegna\r\n"
           + certificata().replace("POSTA CERTIFICATA", "CONSEGNA: Lettera " + numero.toLatin1());
}

QByteArray accettazione(const QString &numero)
{
    return "X-Ricevuta: accettazione\r\n"
           + Posta::Messaggio{.mittente = {{}, u"gestore@posta.it"_s}, .oggetto = u"ACCETTAZIONE: Lettera "_s + numero}
                 .eml();
}

QByteArray aDue(const QString &numero)
{
    // Both recipients are bare addresses, yet the table expects names and a tax code: finding them
    // depends on the office's records, not on the message.
    return Posta::Messaggio{.mittente = {{}, u"ordine@pec.it"_s},
                            .a = {{{}, u"comune@pec.it"_s}, {{}, u"anna@pec.it"_s}},
                            .oggetto = u"Convocazione "_s + numero}
        .eml();
}

QByteArray descrittore(const QString &numero)
{
    // Carries only a tax code, while the table searches by "Rossi", so the name has to come from
    // elsewhere.
    return "<Oggetto>Certificato " + numero.toLatin1() + "</Oggetto><CodiceFiscale>RSSNNA80A41A944X";
}

const Lettera lettere[]{
    {u"IN"_s, u"%1.eml"_s, email, u"Domanda %1"_s, {u"Verdi"_s}},
    {u"IN"_s, u"%1.eml"_s, pec, u"Richiesta di certificato"_s, {u"rossi"_s, u"RSSNNA80A41A944X"_s}},
    {u"IN"_s, u"%1.eml"_s, consegna, u"CONSEGNA: Lettera %1"_s, {u"Gestore"_s}},
    {u"IN"_s, u"%1.eml"_s, accettazione, u"ACCETTAZIONE: Lettera %1"_s, {u"Gestore"_s}},
    {u"IN"_s,
     u"IT1_%1.xml"_s,
     [](const QString &numero) { return fattura(corpo(numero.toLatin1())); },
     u"Fattura PA (fattura) nr. %1 del 05/03/2026"_s,
     {u"Comune"_s}},
    {u"IN"_s,
     u"IT1_%1.xml.p7m"_s,
     [](const QString &numero) { return firmato(fattura(corpo(numero.toLatin1()))); },
     u"Fattura PA (fattura) nr. %1 del 05/03/2026"_s,
     {u"Comune"_s}},
    {u"OUT"_s, u"%1.eml"_s, aDue, u"Convocazione %1"_s, {u"Comune"_s, u"Rossi"_s, u"RSSNNA80A41A944X"_s}},
    {u"IN"_s, u"%1.txt"_s, descrittore, u"Certificato %1"_s, {u"Rossi"_s}}};

} // namespace

class TestFortnight : public QObject
{
    Q_OBJECT

private slots:
    // Each day the one before is closed first, as the register wants it.
    void everyLetterIsFoundByEachOfItsPeople()
    {
        Ufficio ufficio;
        ufficio.db.esegui(u"UPDATE ragioniere SET ds_internet = 'studio@posta.it' WHERE cd_matr = ?"_s, ufficio.verdi);
        // Gives the receipts' sender address a name; the accettazione message itself has none to
        // be found by.
        ufficio.db.eseguiTutti(
            u"INSERT INTO prot_corrispondenti (id, denominazione, pec) VALUES (2, 'GESTORE', 'gestore@posta.it')"_s);
        const QTemporaryDir scrivania;
        int numero = 41;
        std::map<int, const Lettera *> registrate;
        const QDate primo = ufficio.dialogo.oggi();
        // Friday jumps three days to Monday. From a Monday start the offsets are 0 to 4 and 7 to
        // 11, ten days in all.
        for (QDate giorno = primo; giorno < primo.addDays(12);
             giorno = giorno.addDays(giorno.dayOfWeek() == 5 ? 3 : 1)) {
            ufficio.dialogo.impostaAdesso(giorno.startOfDay().addSecs(9 * 3600));
            if (giorno > primo) {
                ufficio.dialogo.rispondi(Risposta::Si);
                // The answer must be set before this call. On Tuesday the day closed is Monday,
                // one day back; on Monday it is Friday, three back.
                QCOMPARE(ElaboraRGP(ufficio.sessione, {}, false), giorno.addDays(giorno.dayOfWeek() == 1 ? -3 : -1));
            }
            for (int volta = 0; volta < 2; ++volta) {
                // The letter is picked before the number grows: 42 takes entry 0, 49 entry 7, and
                // 50 starts again at entry 0.
                const Lettera &lettera = lettere[size_t(numero - 41) % std::size(lettere)];
                const QString suo = QString::number(++numero);
                const auto numerato = [&](QString testo) { return testo.replace(u"%1"_s, suo); };
                const QString file = scrivania.filePath(numerato(lettera.nome));
                scriviFile(file, lettera.file(suo));
                ufficio.dialogo.detti();
                const auto finestra = ufficio.apri(lettera.tipo);
                ufficio.dialogo.copiaFile({file});
                finestra->premi(u"mnuIncolla");
                QCOMPARE(finestra->testo(u"sf_txtNote").trimmed(), numerato(lettera.oggetto));
                // Pressed only if pasting left the contents list empty, so contents already filled
                // in stay as they are.
                if (finestra->voci(u"lstContenuti").isEmpty())
                    finestra->premi(u"cmdContenuti");
                QCOMPARE(ufficio.conferma(*finestra), u"Inserito protocollo "_s + numeroTesto(numero));
                registrate[numero] = &lettera;
            }
        }
        // The second Monday after the start registers nothing; it only closes the last Friday. Two
        // letters a day from 42 end at 61, in ten register rows.
        ufficio.dialogo.impostaAdesso(primo.addDays(14).startOfDay());
        ufficio.dialogo.rispondi(Risposta::Si);
        ElaboraRGP(ufficio.sessione, {}, false);
        QCOMPARE(ufficio.leggi(u"SELECT count(*) || ' ' || MAX(prot_fin) FROM prot_rgp"_s), QStringList{u"10 61"_s});

        for (const auto &[sua, lettera] : registrate) {
            for (const QString &persona : lettera->persone) {
                // Tax codes have sixteen characters and no name in the table is that long, so
                // length alone decides which search field is filled.
                const bool codice = persona.size() == 16;
                const Condizione sql = sqlRicerca(
                    ufficio.sessione, lettera->tipo,
                    {.denominazione = codice ? QString() : persona, .codiceFiscale = codice ? persona : QString()});
                const QStringList trovate =
                    colonnaDi(ufficio.db, u"SELECT id_prot FROM (%1)"_s.arg(sql.testo), sql.valori);
                // Other letters of the same person match too, so the number need only be among the
                // results.
                QVERIFY2(trovate.contains(QString::number(sua)), qPrintable(lettera->oggetto + u' ' + persona));
            }
        }
    }
};

PROVA(TestFortnight)
#include "test_fortnight.moc"
