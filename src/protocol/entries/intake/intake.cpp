/*
 * Turns a file into a filled copy of an empty entry and holds the steps that the readers share.
 * AcquisisciFile checks the path, then picks the mail, invoice or descriptor reader by the file
 * name alone. The readers find the correspondent through CercaMittDest and the subjects through
 * argomentiCome. The receipt is a separate step, because it needs the number and date of the
 * entry.
 */
#include "protocol/entries/intake/intake.h"

#include "core/setting_names.h"
#include "platform/values/ansi.h"
#include "platform/values/files.h"
#include "platform/values/texts.h"
#include "protocol/entries/list/entry_query.h"

namespace Protocollo {

namespace {

bool siChiama(const QString &percorso, const QString &modello)
{
    // QDir::match takes several patterns divided by spaces and ignores case. Only the file name is
    // compared, so an underscore in a folder name doesn't make an invoice.
    return QDir::match(modello, QFileInfo(percorso).fileName());
}

const QString tipoIgnoto =
    u"Tipo di file non rinosciuto\nServe un messaggio (.eml o .msg) o una fattura elettronica con il suo nome "
    "originale, per esempio IT01234567890_00001.xml."_s;

bool eFattura(const QString &percorso)
{
    return siChiama(percorso, u"*_*.xml *_*.xml.p7m"_s);
}

bool eDescrittore(const QString &percorso)
{
    return siChiama(percorso, u"*.txt"_s);
}

} // namespace

bool eMessaggio(const QString &percorso)
{
    return siChiama(percorso, u"*.eml *.msg"_s);
}

QString fileInesistente(const QString &percorso)
{
    return u"Attenzione, il file non esiste! (%1)"_s.arg(percorso);
}

Acquisizione AcquisisciFile(const Sessione &sessione, const Voce &vuota, const QString &percorso, bool daProgramma)
{
    esigi(QFileInfo(percorso).isFile(), u"File inesistente!"_s);
    esigi(eMessaggio(percorso) || eFattura(percorso) || eDescrittore(percorso), tipoIgnoto);
    // The attachment is named .eml whatever the source was: offerta.v2.msg becomes offerta.v2.eml,
    // as only the last suffix is cut.
    if (eMessaggio(percorso))
        return AcquisisciMessaggio(sessione, vuota, QFileInfo(percorso).completeBaseName() + u".eml"_s,
                                   emlDelFile(percorso));
    const bool fattura = eFattura(percorso);
    Acquisizione letta =
        fattura ? AcquisisciFatturaPA(sessione, vuota, percorso) : LeggiDescrittore(sessione, vuota, percorso);
    // A descriptor that the user opened by hand leaves FileOrigine empty; an invoice keeps its
    // path either way.
    if (fattura || daProgramma)
        letta.FileOrigine = percorso;
    return letta;
}

Acquisizione LeggiDescrittore(const Sessione &sessione, const Voce &vuota, const QString &percorso)
{
    // Line breaks go before the tags are sought, so a value split over two lines is joined without
    // a space.
    const QString testo = daUtf8OAnsi(leggiFile(percorso)).remove(u'\r').remove(u'\n');
    bool descrive = false; // any other text has none of the tags
    // A missing tag and an empty one both give an empty text, but only a tag that is present marks
    // the file as a descriptor.
    const auto tag = [&](const QString &nome) {
        const std::optional<QString> valore = Testi::leggiTag(testo, nome);
        descrive |= valore.has_value();
        return valore.value_or(QString()).trimmed();
    };
    Acquisizione letta{vuota};
    Voce &voce = letta.voce;
    voce.note = tag(u"Oggetto"_s);
    const QString data = tag(u"DataRiferimento"_s);
    // A hyphen at index 4 means an ISO date: 2024-03-05T10:00 is cut to 2024-03-05. Other forms go
    // to dataDaTesto.
    voce.dt_riferimento = data.indexOf(u'-') == 4 ? QDate::fromString(data.left(10), Qt::ISODate) : dataDaTesto(data);
    voce.Riferimento = tag(u"NumeroRiferimento"_s);
    voce.argomenti = argomentiCome(sessione.db, tag(u"Argomento"_s));
    // A path that leads to no file is reported, and the intake goes on without the attachment. An
    // empty path is passed over in silence.
    if (const QFileInfo file(tag(u"FilePath"_s)); file.isFile())
        letta.allegati.emplace_back(file.fileName(), leggiFile(file.filePath()));
    else if (!file.filePath().isEmpty())
        sessione.dialogo.mostra(fileInesistente(file.filePath()), Icona::Errore);
    // One key at a time, and the first that finds somebody ends the search: email, then tax code,
    // then VAT number.
    if (!CercaMittDest(sessione, voce, tag(u"Email"_s)) && !CercaMittDest(sessione, voce, {}, tag(u"CodiceFiscale"_s)))
        CercaMittDest(sessione, voce, {}, {}, tag(u"PartitaIVA"_s));
    // Checked after the tags have been read, because any one of them is enough.
    esigi(descrive, tipoIgnoto);
    return letta;
}

void ScriviRicevutaFile(const QString &FileOrigine, int numero, QDate data)
{
    // The suffix is added to the whole name: IT01234567890_00001.xml gets
    // IT01234567890_00001.xml.prot, with the number on the first line and the date on the second.
    scriviFile(FileOrigine + u".prot"_s, u"%1\r\n%2\r\n"_s.arg(numeroTesto(numero), testoData(data)).toLatin1());
}

bool CercaMittDest(const Sessione &sessione, Voce &voce, const QString &email, const QString &codiceFiscale,
                   const QString &partitaIva, const QString &nome)
{
    if (sessione.impostazioni(Impostazioni::ProtocolloNoCorrispondenti) == 1)
        return false;
    // True means that a party was added to the entry. Other matches are only shown to the user,
    // and may be shown even when the answer is false.
    const Titolare titolare = CercaEmailPEC(sessione.db, email, codiceFiscale, partitaIva, nome);
    if (titolare.trovato)
        voce.aggiungiParte(*titolare.trovato);
    if (!titolare.RicTrovati.isEmpty())
        sessione.dialogo.mostra(
            u"Attenzione, sono state trovate altre anagrafiche con gli stessi parametri!\n"_s + titolare.RicTrovati
                + (titolare.trovato ? u"\nIl protocollo è intestato a: "_s + titolare.RicDenominazione : QString()),
            Icona::Avviso);
    return titolare.trovato.has_value();
}

QList<int> argomentiCome(Database &db, const QString &modello)
{
    const Condizione simile = comeModello(u"descr"_s, modello);
    QList<int> argomenti;
    for (const Riga &riga :
         db.righe(u"SELECT id FROM prot_contenuti WHERE descr <> '' AND "_s + simile.testo, simile.valori))
        argomenti << riga.intero(0);
    return argomenti;
}

void chiediSeRegistrato(const Sessione &sessione, Voce &voce, const QString &cosa)
{
    const QString numero = LeggiIdOrigine(sessione.db, voce.id_origine, voce.chiave.tipo, voce.copiaPer);
    // No question when nothing is registered, or when the number found is the one already accepted
    // for this entry. Storing it afterwards is what keeps a second call from asking again.
    proseguiSe(numero.isEmpty() || numero == voce.giaRegistrata
               || sessione.dialogo.confermaConNo(
                   u"%1 è già presente nel protocollo %2; vuoi continuare?"_s.arg(cosa, numero), {}, Icona::Avviso));
    voce.giaRegistrata = numero;
}

} // namespace Protocollo
