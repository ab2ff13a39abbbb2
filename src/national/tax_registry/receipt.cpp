/*
 * Reads a receipt line by line, the first character telling the kind of record, and fills Ricevuta
 * from fixed positions. An A line is checked against the body of the session, a B line gives the
 * protocol, and a C line adds rejected tax codes, but only once a protocol is known. A text that
 * ends without a protocol is refused.
 */
#include "national/tax_registry/receipt.h"

#include "platform/values/ansi.h"
#include "platform/values/files.h"
#include "platform/values/texts.h"

namespace {

const QString tracciatoErrato =
    u"Attenzione: il tracciato del file non sembra essere una ricevuta dell'Agenzia delle Entrate!"_s;

bool numero(const QString &testo)
{
    return !testo.isEmpty() && Testi::soloCifre(testo) == testo;
}

void controllaDestinatario(const Sessione &sessione, const QString &riga)
{
    esigi(riga.mid(15, 5) != u"ORD00",
          u"Attenzione: il file selezionato è una dichiarazione per l'anagrafe tributaria!"_s);
    const QString codice = riga.mid(24, 11);
    proseguiSe(codice == sessione.collegio.codiceFiscale
               || sessione.dialogo.conferma(u"Attenzione, il codice fiscale presente nella ricevuta (%1) non "
                                            "corrisponde a quello dell'ente; continuo?"_s.arg(codice),
                                            {}, Icona::Avviso));
}

// Cuts the line into 61 places of 30 characters after the record letter: place 0 starts at 1,
// place 2 at 61. Within a place the tax code stands at offset 6 and the error digit at 22.
QString scartati(const QString &riga)
{
    QString testo;
    for (int posto = 0; posto < 61; ++posto) {
        const QString voce = riga.mid(1 + 30 * posto, 30);
        // Past the end of a short line mid gives an empty text, so blank and absent places are
        // both passed over.
        if (voce.trimmed().isEmpty())
            continue;
        const int errore = voce.mid(22, 1).toInt();
        testo += voce.mid(6, 16)
                 + (errore == 1   ? u" - Codice fiscale non presente negli archivi dell'Anagrafe Tributaria"_s
                    : errore == 2 ? u" - Codice fiscale base di omocodice"_s
                                  : u" - Codice errore non previsto  %1"_s.arg(errore))
                 + u"\r\n"_s;
    }
    return testo;
}

} // namespace

void AnagrafeTributaria::Ricevuta::leggi(const Sessione &sessione, const QString &percorso)
{
    esigi(QFileInfo(percorso).isFile(), u"Il file non esiste!"_s);
    // The stream only points to contenuto, which must live as long as righe.
    QString contenuto = daAnsi(leggiFile(percorso));
    QTextStream righe(&contenuto);
    for (QString riga; righe.readLineInto(&riga);) {
        esigi(!riga.isEmpty() && u"ABCYZ "_s.contains(riga[0]),
              u"Attenzione: il file non sembra essere una ricevuta dell'Agenzia delle Entrate!"_s);
        if (riga[0] == u'A') {
            controllaDestinatario(sessione, riga);
            file = riga.mid(35, 50).trimmed();
        } else if (riga[0] == u'B') {
            esigi(numero(riga.mid(1, 17)), tracciatoErrato);
            protocollo = riga.mid(1, 17);
            if (numero(riga.mid(18, 6)))
                progressivo = riga.mid(18, 6);
        } else if (riga[0] == u'C') {
            esigi(!protocollo.isEmpty(), tracciatoErrato);
            // Added, not assigned, so that several C lines build one list.
            errori += scartati(riga);
        }
    }
    esigi(!protocollo.isEmpty(), tracciatoErrato);
}
