#include "mail/sending/recipients/address_files.h"

#include "platform/sheets/sheet_reader.h"
#include "registers/common/people/email.h"

namespace Spedizione {
namespace {

Foglio foglioDi(const QString &percorso)
{
    try {
        return Foglio::leggi(percorso);
    } catch (const Errore &errore) {
        throw Rifiuto(u"Attenzione: errore durante il caricamento del file "_s + percorso + u'\n'
                      + QString::fromUtf8(errore.what()));
    }
}

QStringList difettiDi(const RigaImportata &riga)
{
    QStringList difetti;
    if (riga.Email1.isEmpty() && riga.Email2.isEmpty())
        difetti << u"Email/PEC non presente"_s;
    if (!riga.Email1.isEmpty() && !indirizzoEmailValido(riga.Email1))
        difetti << u"Email/PEC errata"_s;
    if (!riga.Email2.isEmpty() && !indirizzoEmailValido(riga.Email2))
        difetti << u"Email/PEC secondaria errata"_s;
    return difetti;
}

int colonnaCome(const Foglio &foglio, const QString &forma)
{
    return int(foglio.colonne.indexOf(QRegularExpression(forma, QRegularExpression::CaseInsensitiveOption)));
}

} // namespace

std::vector<RigaImportata> leggiIndirizziCsv(const QString &percorso)
{
    const Foglio foglio = foglioDi(percorso);
    std::vector<RigaImportata> righe;
    for (size_t i = 0; i < foglio.righe.size(); ++i) {
        RigaImportata riga{foglio.testo(i, 0).simplified(), foglio.testo(i, 1).trimmed(), foglio.testo(i, 2).trimmed()};
        riga.Annotazioni = difettiDi(riga);
        righe.push_back(riga);
    }
    return righe;
}

Coda ImportaIndirizzi(Coda elenco, const std::vector<RigaImportata> &righe, QChar canale)
{
    esigi(!righe.empty(), u"Non ci sono email da importare!"_s);
    std::vector<Destinatario> destinatari;
    for (const RigaImportata &riga : righe) {
        QStringList indirizzi{riga.Email1, riga.Email2};
        indirizzi.removeAll(QString());
        destinatari.push_back({.classe = u"X"_s,
                               .id = int(destinatari.size()) + 1,
                               .nome = riga.Denominazione.isEmpty() ? indirizzi.value(0) : riga.Denominazione,
                               .canale = canale,
                               .indirizzo = indirizzi.join(u'?')});
    }
    elenco.aggiungi(destinatari);
    return elenco;
}

QList<Posta::Indirizzo> leggiRubrica(const QString &percorso)
{
    const Foglio foglio = foglioDi(percorso);
    const int email =
        colonnaCome(foglio, u"(?!.*(type|tipo|label|display|visualizzato)).*(e-?mail|posta elettronica).*"_s);
    esigi(email >= 0, u"Il file %1 non ha una colonna con gli indirizzi e-mail."_s.arg(percorso));
    const int intero = colonnaCome(foglio, u"display name|nome visualizzato|name|denominazione|nominativo"_s);
    const int cognome = colonnaCome(foglio, u"last name|family name|cognome"_s);
    const int nome = colonnaCome(foglio, u"first name|given name|nome"_s);

    QList<Posta::Indirizzo> contatti;
    for (size_t i = 0; i < foglio.righe.size(); ++i) {
        QString indirizzo = foglio.testo(i, email).trimmed();
        if (indirizzo.startsWith(u"SMTP:"))
            indirizzo.remove(0, 5);
        if (indirizzo.isEmpty() || indirizzo.startsWith(u"FAX:"))
            continue;
        QString nominativo = foglio.testo(i, intero).simplified();
        if (nominativo.isEmpty())
            nominativo = QString(foglio.testo(i, cognome) + u' ' + foglio.testo(i, nome)).simplified();
        contatti << Posta::Indirizzo{nominativo.isEmpty() ? indirizzo : nominativo, indirizzo};
    }
    std::ranges::sort(contatti, {}, [](const Posta::Indirizzo &contatto) { return contatto.nome.toLower(); });
    return contatti;
}

Coda aggiungiDallaRubrica(Coda elenco, const QList<Posta::Indirizzo> &contatti)
{
    const QString classe = elenco.tabella() == Coda::tmppf ? QString() : u"X"_s;
    std::vector<Destinatario> destinatari;
    for (const auto &[nome, indirizzo] : contatti)
        destinatari.push_back({.classe = classe, .nome = nome, .canale = Canale::Email, .indirizzo = indirizzo});
    elenco.aggiungi(destinatari);
    return elenco;
}

} // namespace Spedizione
