/*
 * Turns the workbook into rows that recuperaEmergenza can register. leggiEmergenza drives the
 * work: headings first, then each row cell by cell, the rows left over, the order of dates and
 * numbers, the notes already in the register, and last the parties. Faults have two grades:
 * leggiRiga reports a bad cell and goes on, while esigi refuses the whole sheet. The later checks
 * therefore rely on leggiRiga having emptied a wrong number or kind.
 */
#include "protocol/prints/emergency/emergency_sheet.h"

#include "platform/sheets/sheet_reader.h"
#include "protocol/service/numbering.h"
#include "protocol/service/register_days.h"

namespace Protocollo {

namespace {

// The values are column indexes from A = 0, used both to read a cell and to name it, so Oggetto =
// 8 is column I. The order must match the heading patterns below.
enum Colonne { Numero, Tipo, Data, Spedizione, Riferimento, DataRiferimento, Parte, Codice, Oggetto, Argomenti };

const QString tipoErrato = u"Tipo dell'operazione non corretta!"_s;
const QString dataErrata = u"Data protocollo non corretta!"_s;

void controllaIntestazioni(const Foglio &foglio)
{
    // Blanks separate the patterns, so none may contain one. Each star becomes ".*", and the
    // heading is compared in lower case: "IN/OUT" fits "*in*out*". A missing heading is read as
    // empty text and fits none of them.
    static const QStringList modelli =
        u"*numero* *in*out* *data*protocollo *data*spedizione* *riferimento*numero* *data*riferimento* "
        "*mittente*destinatario *c*f*email* *oggetto* *argomenti*"_s.split(u' ');
    for (int colonna = 0; colonna < modelli.size(); ++colonna) {
        const QRegularExpression forma(u'^' + QString(modelli[colonna]).replace(u'*', u".*"_s) + u'$');
        esigi(foglio.colonne.value(colonna).simplified().toLower().contains(forma),
              u"Le intestazioni delle celle non corrispondono al modello previsto!\n"
              "Nella prima riga vanno scritte, da A a J: Numero, IN/OUT, Data protocollo, Data spedizione, Riferimento "
              "numero, Data riferimento, Mittente/Destinatario, C.F. o Email, Oggetto, Argomenti."_s);
    }
}

QString cella(const Foglio &foglio, int colonna, size_t posto)
{
    // Column 2 in a row numbered 5 gives " Cella=C5".
    return u" Cella=%1%2"_s.arg(QChar(u'A' + colonna)).arg(foglio.numeri[posto]);
}

RigaEmergenza leggiRiga(Dialogo &dialogo, const Foglio &foglio, size_t posto)
{
    const auto testo = [&](int colonna) { return foglio.testo(posto, colonna).trimmed(); };
    // Reports a wrong cell and returns empty text in its place, so later checks need only look for
    // emptiness.
    const auto controllato = [&](int colonna, bool giusto, const QString &difetto) {
        if (!giusto)
            dialogo.mostra(difetto + cella(foglio, colonna, posto), Icona::Nessuna);
        return giusto ? testo(colonna) : QString();
    };
    const auto richiesto = [&](int colonna, const QString &difetto) {
        return controllato(colonna, !testo(colonna).isEmpty(), difetto);
    };
    RigaEmergenza riga;
    // An empty number passes, and so does a short text such as "12/A", which numero() refuses
    // later; eleven characters are reported and dropped.
    riga.num_prot = controllato(Numero, testo(Numero).size() <= 10, u"Numero di protocollo non riconosciuto!"_s);
    riga.tipo = controllato(Tipo, testo(Tipo) == u"IN" || testo(Tipo) == u"OUT", tipoErrato);
    riga.dt_protocollo = foglio.data(posto, Data);
    // Only the message matters here. The invalid date stays in the row, and leggiEmergenza refuses
    // the sheet for it.
    controllato(Data, riga.dt_protocollo.isValid(), dataErrata);
    riga.dt_ricev_sped = foglio.data(posto, Spedizione);
    // A longer reference is cut to 50 characters without a message, as cf_email is to 255.
    riga.riferimento = testo(Riferimento).left(50);
    riga.dt_riferimento = foglio.data(posto, DataRiferimento);
    riga.mittente_destinatario = richiesto(Parte, u"Mittente/destinatario non inserito!"_s);
    riga.cf_email = testo(Codice).left(255);
    riga.oggetto = richiesto(Oggetto, u"Oggetto non inserito!"_s);
    riga.argomenti = richiesto(Argomenti, u"Argomento non inserito!"_s);
    return riga;
}

// Where a number stands twice, the last one isn't how many there are.
bool accettaLeAltre(Dialogo &dialogo, const Foglio &foglio, size_t lette)
{
    // Only rows with a subject count, so blank rows at the end raise no question. With 10 rows
    // read and 12 filled in, altre is 2.
    int altre = 0;
    for (size_t posto = lette; posto < foglio.righe.size(); ++posto)
        altre += !foglio.testo(posto, Oggetto).trimmed().isEmpty();
    return altre == 0
           || dialogo.confermaConNo(
               u"Il foglio contiene altre registrazioni, oltre alle prime %1: %2. Continuo senza?"_s.arg(lette).arg(
                   altre),
               {}, Icona::Avviso);
}

// The rows in their order. Those older than the register's last entry keep their own numbers where they can.
class Sequenza
{
public:
    Sequenza(const Sessione &sessione, QDate ultima)
        : m_dialogo(sessione.dialogo), m_oggi(oggi(sessione)), m_ultima(ultima)
    {
    }

    // Must be called once for each row in sheet order, since each call compares the row with what
    // the previous one left in m_data and m_numero.
    void controlla(const RigaEmergenza &riga)
    {
        const QString quale = u" (%1)"_s.arg(riga.num_prot);
        // A number that is filled in must be a whole number even when the row will receive another
        // one.
        const int numero = riga.num_prot.isEmpty() ? 0 : riga.numero();
        // For the first row prima is an invalid QDate, which sorts before every valid one, so the
        // date check passes.
        const QDate prima = std::exchange(m_data, riga.dt_protocollo);
        esigi(riga.dt_protocollo >= prima,
              u"La data del protocollo di emergenza non è in sequenza con il protocollo precedente!"_s + quale);
        if (riga.dt_protocollo < m_ultima) {
            // m_numero is above 0 once an older row has passed, so the question comes up at most
            // once for a sheet.
            proseguiSe(m_numero > 0 || accettaFuoriSequenza(m_dialogo, m_ultima));
            const int precedente = std::exchange(m_numero, numero);
            // Numbers must rise within a year and start afresh in the next: 3 may follow 812 when
            // the year changes, because it is compared with 0. An older row without a number
            // counts as 0 and is refused.
            esigi(numero > (riga.dt_protocollo.year() == prima.year() ? precedente : 0),
                  u"Il numero di protocollo di emergenza non è in sequenza con il protocollo precedente!"_s + quale);
        }
        esigi(riga.dt_protocollo <= m_oggi,
              u"La data del protocollo di emergenza è superiore alla data odierna!"_s + quale);
        proseguiSe(CheckDtRicevSped(m_dialogo, riga.tipo, riga.dt_protocollo, riga.dt_ricev_sped, riga.num_prot));
        // A row without a reference date passes, as an invalid QDate sorts before the valid one.
        esigi(riga.dt_riferimento <= riga.dt_protocollo,
              u"La data di riferimento non è coerente con la data del protocollo!"_s + quale);
    }

private:
    Dialogo &m_dialogo;
    const QDate m_oggi;
    const QDate m_ultima; // of the register
    QDate m_data;
    int m_numero = 0;
};

// When nobody is found, the row keeps its placeholder name and a party without a key, and
// recuperaEmergenza refuses it until the user has chosen one.
void cercaParte(Database &db, RigaEmergenza &riga)
{
    static const QMap<QString, QString> classi{
        {u"C"_s, u"(Corrispondente)"_s}, {u"A"_s, u"(Professionista)"_s}, {u"P"_s, u"(Praticante)"_s}};
    const Titolare titolare =
        CercaEmailPEC(db, riga.cf_email, riga.cf_email, riga.cf_email, riga.mittente_destinatario);
    if (!titolare.trovato)
        return;
    riga.parte = *titolare.trovato;
    riga.anagrafica = titolare.RicDenominazione + u' ' + classi[riga.parte.tipo];
}

} // namespace

// The first two lines, number and day, are what controllaMaiRecuperate looks for in stored notes.
// A change to their form would stop it from recognising sheets recovered earlier.
QString RigaEmergenza::nota() const
{
    // One arg call fills all the places together, so a "%1" typed in the sheet stays plain text.
    return u"Protocollo=%1\r\nData Protocollo=%2\r\nMittente/Destinatario=%3%4\r\nOggetto=%5\r\nArgomenti=%6"_s.arg(
        num_prot, testoData(dt_protocollo), mittente_destinatario,
        cf_email.isEmpty() ? QString() : u" (%1) "_s.arg(cf_email), oggetto, argomenti);
}

int RigaEmergenza::numero() const
{
    constexpr int massimo = 9'999'999;
    // toInt gives 0 for empty text, for letters and for a value too large for an int, so one check
    // refuses them all.
    const int letto = num_prot.toInt();
    esigi(letto > 0 && letto <= massimo,
          u"Il numero di protocollo di emergenza non è un numero intero valido! (%1)"_s.arg(num_prot));
    return letto;
}

std::vector<RigaEmergenza> leggiEmergenza(const Sessione &sessione, const QString &percorso, int quante)
{
    const UltimoProtocollo ultimo = DataUltimoProtocollo(sessione.db, false);
    esigi(ultimo.data.isValid(), u"Nessuna registrazione presente sul protocollo!"_s);
    Foglio foglio = Foglio::leggi(percorso);
    controllaIntestazioni(foglio);
    foglio.righe.emplace_back(); // one empty row past the end says all that a thousand would
    // Keeps numeri as long as righe, so that cella can name the added row too; with no data it is
    // row 2, right below the headings.
    foglio.numeri.push_back(foglio.numeri.empty() ? 2 : foglio.numeri.back() + 1);

    std::vector<RigaEmergenza> righe;
    // Asking for 20 rows of a sheet with 12 reads 13: the added empty one is then refused for its
    // missing date, so too high a count doesn't pass unnoticed.
    while (righe.size() < std::min(size_t(quante), foglio.righe.size()))
        righe.push_back(leggiRiga(sessione.dialogo, foglio, righe.size()));
    proseguiSe(accettaLeAltre(sessione.dialogo, foglio, righe.size()));
    Sequenza sequenza(sessione, ultimo.data);
    for (size_t posto = 0; posto < righe.size(); ++posto) {
        const QString impossibile = u"Il registro di emergenza non può essere recuperato. "_s;
        // Date and kind come before controlla, which compares the dates and passes the kind on.
        esigi(righe[posto].dt_protocollo.isValid(), impossibile + dataErrata + cella(foglio, Data, posto));
        esigi(!righe[posto].tipo.isEmpty(), impossibile + tipoErrato + cella(foglio, Tipo, posto));
        sequenza.controlla(righe[posto]);
    }
    controllaMaiRecuperate(sessione.db, righe);
    for (RigaEmergenza &riga : righe)
        cercaParte(sessione.db, riga);
    return righe;
}

void controllaMaiRecuperate(Database &db, const std::vector<RigaEmergenza> &righe)
{
    QStringList note; // behind the kind
    // The kind is put in front because the same number and day may occur once as IN and once as
    // OUT.
    for (const Riga &voce : db.righe(u"SELECT tipo || emergenza FROM prot_registrazione WHERE emergenza <> ''"_s))
        note << voce.testo(0);
    QStringList recuperate;
    for (const RigaEmergenza &riga : righe) {
        // Number and day tell it, also when the sheet has been corrected since.
        const QString sua = riga.tipo + (riga.num_prot.isEmpty() ? riga.nota() : riga.nota().section(u"\r\n"_s, 0, 1));
        // The line break added to both sides makes the match end at a line's end, so a longer line
        // that merely begins alike doesn't count. A row without a number is compared by its whole
        // note, as the day alone wouldn't tell it from others.
        if (std::ranges::any_of(note,
                                [&](const QString &nota) { return (nota + u"\r\n"_s).startsWith(sua + u"\r\n"_s); }))
            recuperate << riga.num_prot;
    }
    esigi(recuperate.isEmpty(),
          u"Attenzione, questi protocolli di emergenza sono già stati recuperati, e vanno tolti dal "
          "foglio: "_s
              + recuperate.join(u", "));
}

bool accettaFuoriSequenza(Dialogo &dialogo, QDate ultimaData)
{
    return dialogo.conferma(
        u"La data del protocollo di emergenza non è in sequenza con il registro di protocollo! (%1). Continuo?"_s.arg(
            testoData(ultimaData)),
        {}, Icona::Avviso);
}

} // namespace Protocollo
