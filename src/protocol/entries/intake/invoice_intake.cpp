/*
 * Reads an electronic invoice, signed or plain, into a new entry. AcquisisciFatturaPA removes the
 * signature, parses the XML and asks about a repeat before it looks at the content. Each invoice
 * body then adds a line to the notes and its own attachments, and the other party is sought in the
 * directory. A missing required section stops the intake, while a missing type, number or date
 * only brings a warning.
 */
#include "core/setting_names.h"
#include "platform/mail/message.h"
#include "platform/values/ansi.h"
#include "platform/values/files.h"
#include "protocol/entries/intake/intake.h"
#include "protocol/service/signed_file.h"

#include <pugixml.hpp>

namespace Protocollo {

namespace {

using Nodo = pugi::xml_node;

const QMap<QString, QString> tipiDocumento{
    {u"TD01"_s, u"fattura"_s},
    {u"TD02"_s, u"acconto/anticipo su fattura"_s},
    {u"TD03"_s, u"acconto/anticipo su parcella"_s},
    {u"TD04"_s, u"nota di credito"_s},
    {u"TD05"_s, u"nota di debito"_s},
    {u"TD06"_s, u"parcella"_s},
    {u"TD16"_s, u"integrazione fattura reverse charge interno"_s},
    {u"TD17"_s, u"integrazione/autofattura per acquisto servizi dall’estero"_s},
    {u"TD18"_s, u"integrazione per acquisto di beni intracomunitari"_s},
    {u"TD19"_s, u"integrazione/autofattura per acquisto di beni ex art.17 c.2 DPR 633/72"_s},
    {u"TD20"_s, u"da “autofattura” ad “autofattura per regolarizzazione e integrazione delle fatture (ex art.6 c.8 "
                "d.lgs. 471/97  o  art.46 c.5 D.L. 331/93)”"_s},
    {u"TD21"_s, u"autofattura per splafonamento"_s},
    {u"TD22"_s, u"estrazione beni da Deposito IVA"_s},
    {u"TD23"_s, u"estrazione beni da Deposito IVA con versamento dell’IVA"_s},
    {u"TD24"_s, u"fattura differita di cui all’art. 21, comma 4, lett. a)"_s},
    {u"TD25"_s, u"fattura differita di cui all’art. 21, comma 4, terzo periodo lett. b)"_s},
    {u"TD26"_s, u"cessione di beni ammortizzabili e per passaggi interni (ex art.36 DPR 633/72)"_s},
    {u"TD27"_s, u"fattura per autoconsumo o per cessioni gratuite senza rivalsa"_s},
};

// This parser knows no entities but those of XML itself, and fetches nothing.
void carica(pugi::xml_document &xml, const QByteArray &file)
{
    // The expected first character lets UTF-16 and UTF-32 be recognised even without a byte order
    // mark. What isn't recognised goes to daUtf8OAnsi.
    const auto bom = QStringConverter::encodingForData(file, u'<');
    const QByteArray utf8 = (bom ? QString(QStringDecoder(*bom)(file)) : daUtf8OAnsi(file)).toUtf8();
    // The text is UTF-8 by now, whatever its XML declaration says. Naming the encoding keeps the
    // parser from following a declared ISO-8859-1 and decoding it twice.
    esigi(bool(xml.load_buffer(utf8.constData(), size_t(utf8.size()), pugi::parse_default, pugi::encoding_utf8)),
          u"Impossibile caricare il file XML"_s);
}

Nodo richiesto(const Nodo &nodo)
{
    // pugixml answers a missing child with an empty node, and the children of that are empty too,
    // so without this check a wrong file would pass as one with blank fields.
    esigi(!nodo.empty(), u"Il file è corrotto oppure non è una fattura PA"_s);
    return nodo;
}

QString testo(const Nodo &nodo, const char *percorso)
{
    // A missing path gives an empty text, not an error.
    return QString::fromUtf8(nodo.first_element_by_path(percorso).text().get()).trimmed();
}

QString LeggiNodoFattura(Dialogo &dialogo, const Nodo &nodo, const char *percorso)
{
    // The user is told the path, and reading goes on with an empty value.
    if (!nodo.first_element_by_path(percorso))
        dialogo.mostra(u"Nodo [%1] non trovato sulla fattura in formato XML"_s.arg(QLatin1String(percorso)),
                       Icona::Avviso);
    return testo(nodo, percorso);
}

// Its line of the subject; it also becomes the entry's reference.
void leggiDocumento(Dialogo &dialogo, const Nodo &corpo, Voce &voce)
{
    const Nodo generali = richiesto(corpo.child("DatiGenerali"));
    const QString tipo = LeggiNodoFattura(dialogo, generali, "DatiGeneraliDocumento/TipoDocumento").toUpper();
    voce.Riferimento = LeggiNodoFattura(dialogo, generali, "DatiGeneraliDocumento/Numero");
    // Ten characters are the date alone: 2024-03-05+01:00 would not parse with its time zone.
    voce.dt_riferimento =
        QDate::fromString(LeggiNodoFattura(dialogo, generali, "DatiGeneraliDocumento/Data").left(10), Qt::ISODate);
    // Appended, as a file may hold several invoices. A code that isn't in the table stands for
    // itself: TD99 with number 7 gives Fattura PA (TD99) nr. 7.
    voce.note += u"Fattura PA (%1) nr. %2"_s.arg(tipiDocumento.value(tipo, tipo), voce.Riferimento);
    if (voce.dt_riferimento.isValid())
        voce.note += u" del "_s + testoData(voce.dt_riferimento);
    voce.note += u"\r\n"_s;
}

void allega(Acquisizione &letta, const Nodo &allegato)
{
    // Every other character becomes an underscore, path separators included: doc 1/a.pdf turns
    // into doc_1_a.pdf.
    static const QRegularExpression vietati(u"[^A-Za-z0-9.-]"_s);
    const Posta::Allegato dato{testo(allegato, "NomeAttachment").replace(vietati, u"_"_s)};
    // fromBase64 skips characters outside its alphabet, so line breaks in the content do no harm.
    // A missing Attachment gives an empty file.
    aggiungiNumerato(letta.allegati, dato.nomeFile(), QByteArray::fromBase64(allegato.child_value("Attachment")));
}

QVariantMap anagraficaDi(const Nodo &parte)
{
    QString nome = testo(parte, "DatiAnagrafici/Anagrafica/Denominazione");
    // A person has surname and name instead of a company name. With both missing only the space is
    // left, which trimmed() removes below.
    if (nome.isEmpty())
        nome =
            testo(parte, "DatiAnagrafici/Anagrafica/Cognome") + u' ' + testo(parte, "DatiAnagrafici/Anagrafica/Nome");
    // In lower case, so that the test for pec below doesn't depend on how the address was typed.
    // It fills one of the two columns, not both.
    const QString email = testo(parte, "Contatti/Email").toLower();
    return {{u"denominazione"_s, nome.trimmed()},
            {u"indirizzo"_s, testo(parte, "Sede/Indirizzo")},
            {u"cap"_s, testo(parte, "Sede/CAP")},
            {u"citta"_s, testo(parte, "Sede/Comune")},
            {u"provincia"_s, testo(parte, "Sede/Provincia")},
            {u"cd_fiscale"_s, testo(parte, "DatiAnagrafici/CodiceFiscale")},
            {u"cd_partita_iva"_s, testo(parte, "DatiAnagrafici/IdFiscaleIVA/IdCodice")},
            {u"telefono"_s, testo(parte, "Contatti/Telefono")},
            {u"fax"_s, testo(parte, "Contatti/Fax")},
            {email.contains(u"pec") ? u"pec"_s : u"e-mail"_s, email}};
}

void cercaParte(const Sessione &sessione, Acquisizione &letta, const QVariantMap &parte)
{
    const auto dato = [&](const QString &colonna) { return parte.value(colonna).toString(); };
    // With the directory switched off CercaMittDest would return false, and the party would end up
    // in sconosciuto; here its name goes straight onto the entry.
    if (sessione.impostazioni(Impostazioni::ProtocolloNoCorrispondenti) == 1)
        letta.voce.mittdest_ext = dato(u"denominazione"_s);
    else if (!CercaMittDest(sessione, letta.voce, dato(u"e-mail"_s), dato(u"cd_fiscale"_s), dato(u"cd_partita_iva"_s),
                            dato(u"denominazione"_s)))
        letta.sconosciuto = parte;
}

} // namespace

Acquisizione AcquisisciFatturaPA(const Sessione &sessione, const Voce &vuota, const QString &percorso)
{
    constexpr int lunghezzaNome = 30;
    const QString nome = QFileInfo(percorso).fileName();
    const QByteArray file = leggiFile(percorso);
    pugi::xml_document xml;
    const auto fattura = senzaFirma(nome, file);
    esigi(fattura.has_value(), u"Il file firmato %1 non è leggibile."_s.arg(nome));
    carica(xml, *fattura);
    // The attachment is the file as it came, signature included; the unsigned content serves only
    // for parsing.
    Acquisizione letta{vuota, {{nome, file}}};
    Voce &voce = letta.voce;
    // Cut at .xml, so IT01234567890_00001.xml and IT01234567890_00001.xml.p7m share one origin of
    // 19 characters, and the signed copy counts as a repeat of the plain one.
    voce.id_origine = nome.left(nome.indexOf(u".xml", 0, Qt::CaseInsensitive));
    esigi(voce.id_origine.size() <= lunghezzaNome, u"La lunghezza del nome del file eccede i 30 caratteri!"_s);
    // Asked before the bodies are read, so that whoever declines sees no warnings about missing
    // fields.
    chiediSeRegistrato(sessione, voce, u"La fattura"_s);

    // Sought at any depth, so the name and prefix of the root element don't matter.
    const Nodo testata = xml.select_node("//FatturaElettronicaHeader").node();
    // Only its presence counts. Without a header this is also where the file is refused.
    richiesto(testata.child("DatiTrasmissione"));
    const Nodo fornitore = richiesto(testata.child("CedentePrestatore"));
    const Nodo cliente = richiesto(testata.child("CessionarioCommittente"));
    int documenti = 0;
    for (const Nodo &corpo : testata.parent().children("FatturaElettronicaBody")) {
        leggiDocumento(sessione.dialogo, corpo, voce);
        for (const Nodo &allegato : corpo.children("Allegati"))
            allega(letta, allegato);
        ++documenti;
    }
    // Each body has overwritten the reference, which would now be that of the last invoice alone.
    // With several, the notes keep them all and the reference stays empty.
    if (documenti > 1) {
        voce.Riferimento.clear();
        voce.dt_riferimento = {};
    }
    voce.argomenti = argomentiCome(sessione.db, u"*fattura*pa*"_s);
    // For type IN the other party is the supplier, otherwise the customer. An internal entry has
    // none to look for.
    if (!voce.chiave.interno())
        cercaParte(sessione, letta, anagraficaDi(voce.chiave.tipo == u"IN" ? fornitore : cliente));
    return letta;
}

} // namespace Protocollo
