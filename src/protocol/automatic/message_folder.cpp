/*
 * Registers the e-mail files waiting in a folder by turning each into an outgoing document and
 * handing the list to ProtocollazioneAutomatica. The recipient comes from the file name, the
 * origin from the message header. Messages already registered for that person, or found twice in
 * the folder, are dropped before the user is asked to confirm, so the folder can be run again with
 * old files still in it.
 */
#include "platform/mail/message.h"
#include "protocol/automatic/automatic_registration.h"

namespace Protocollo {

namespace {

// Five characters, the description, a separator, the key in five digits, twelve characters.
DocumentoDaProtocollare daMessaggio(const Sessione &sessione, const QFileInfo &file)
{
    // The 17 characters before the extension are fixed, five digits and then twelve of any kind,
    // so the description may itself hold digits. 12345Rossi-00042abcdefghijkl.eml gives the name
    // Rossi and the key 42.
    static const QRegularExpression forma(uR"(^.{5}(.*).(\d{5}).{12}\.eml$)"_s,
                                          QRegularExpression::CaseInsensitiveOption);
    const QRegularExpressionMatch nome = forma.match(file.fileName());
    esigi(nome.hasMatch(), u"Il nome del file %1 non indica il corrispondente!"_s.arg(file.fileName()));
    const Corrispondente chi{u"C"_s, nome.captured(2).toInt()};
    const QString id = Posta::Messaggio::leggiFile(file.filePath()).intestazione(u"Message-ID");
    return {.NomeStampa = nome.captured(1),
            .FileDocumento = file.filePath(),
            .destinatari = {{chi, LeggiMittDest(sessione, chi).denominazione}},
            .IdOrigine = id.isEmpty() ? file.fileName() : id}; // a draft has none
}

// One letter to several people lies there once for each of them, under one Message-ID.
bool daProtocollare(const Sessione &sessione, const DocumentoDaProtocollare &uno, const DocumentiInUscita &altri)
{
    const Corrispondente &chi = uno.destinatari.front().chi;
    // Origin and person decide together; by the origin alone the second copy of a letter to two
    // people would be left out.
    return LeggiIdOrigine(sessione.db, uno.IdOrigine, u"OUT"_s, chi).isEmpty()
           && std::ranges::none_of(altri, [&](const DocumentoDaProtocollare &altro) {
                  return altro.IdOrigine == uno.IdOrigine && altro.destinatari.front().chi == chi;
              });
}

} // namespace

void protocollaCartellaMessaggi(const Sessione &sessione, QWidget *padre)
{
    const QDir cartella(sessione.cartelle.scan() + u"DaProtocollare"_s);
    const QString percorso = QDir::toNativeSeparators(cartella.path() + u'/');
    esigi(cartella.isReadable(), u"Cartella protocollo inesistente!\n"_s + percorso);
    const QFileInfoList messaggi = cartella.entryInfoList({u"*.eml"_s}, QDir::Files, QDir::Name);
    esigi(!messaggi.isEmpty(), u"Attenzione, allegati .eml non trovati nella cartella "_s + percorso, {},
          Icona::Informazione);
    DocumentiInUscita documenti;
    for (const QFileInfo &messaggio : messaggi) {
        // A name that does not fit throws out of the loop, so one such file stops the run before
        // anything is registered.
        if (DocumentoDaProtocollare documento = daMessaggio(sessione, messaggio);
            daProtocollare(sessione, documento, documenti))
            documenti.push_back(std::move(documento));
    }
    const qsizetype saltati = messaggi.size() - std::ssize(documenti);
    const QString gia = saltati > 0 ? u"\nGià protocollati o doppi: %1"_s.arg(saltati) : QString();
    esigi(!documenti.empty(), u"Nessun file da protocollare!"_s + gia, {}, Icona::Informazione);
    if (sessione.dialogo.conferma(
            u"Confermi la protocollazione automatica degli allegati nella cartella %1 (%2 allegati)"_s.arg(
                percorso, QString::number(documenti.size()))
            + gia))
        ProtocollazioneAutomatica(sessione, documenti, padre);
}

} // namespace Protocollo
