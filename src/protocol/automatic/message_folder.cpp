#include "platform/mail/message.h"
#include "protocol/automatic/automatic_registration.h"

namespace Protocollo {

namespace {

// Five characters, the description, a separator, the key in five digits, twelve characters.
DocumentoDaProtocollare daMessaggio(const Sessione &sessione, const QFileInfo &file)
{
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

} // namespace

void protocollaCartellaMessaggi(const Sessione &sessione, QWidget *padre)
{
    const QDir cartella(sessione.cartelle.scan() + u"DaProtocollare"_s);
    const QString percorso = QDir::toNativeSeparators(cartella.path() + u'/');
    esigi(cartella.isReadable(), u"Cartella protocollo inesistente!\n"_s + percorso);
    DocumentiInUscita documenti;
    for (const QFileInfo &file : cartella.entryInfoList({u"*.eml"_s}, QDir::Files, QDir::Name))
        documenti.push_back(daMessaggio(sessione, file));
    esigi(!documenti.empty(), u"Attenzione, allegati .eml non trovati nella cartella "_s + percorso, {},
          Icona::Informazione);
    const auto registrati = std::erase_if(documenti, [&](const DocumentoDaProtocollare &documento) {
        return !LeggiIdOrigine(sessione.db, documento.IdOrigine, u"OUT"_s).isEmpty();
    });
    const QString gia = registrati > 0 ? u"\nGià protocollati: %1"_s.arg(registrati) : QString();
    esigi(!documenti.empty(), u"Nessun file da protocollare!"_s + gia, {}, Icona::Informazione);
    if (sessione.dialogo.conferma(
            u"Confermi la protocollazione automatica degli allegati nella cartella %1 (%2 allegati)"_s.arg(
                percorso, QString::number(documenti.size()))
            + gia))
        ProtocollazioneAutomatica(sessione, documenti, padre);
}

} // namespace Protocollo
