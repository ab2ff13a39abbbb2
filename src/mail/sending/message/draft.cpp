/*
 * Moves a message between the draft being written and the list it is sent from, and checks that
 * the list is fit to send. ApplicaModifiche() copies files and pictures into the list's own folder
 * and then writes the texts, bozzaDi() rebuilds a draft from what was stored, and applicata()
 * compares the two. Saving and comparing must derive the same names for copies, so both go through
 * nomeInElenco() and nomeImmagine(). The checks for fax and mail read the stored list, not a draft
 * still being edited.
 */
#include "mail/sending/message/draft.h"

#include "core/setting_names.h"
#include "platform/documents/replace_file.h"
#include "platform/mail/html.h"
#include "platform/values/files.h"
#include "platform/values/format.h"

#include <QTextDocument>

namespace Spedizione {
namespace {

void esigiPerFax(bool condizione)
{
    esigi(condizione, u"Destinatario o oggetto mancanti"_s, {}, Icona::Informazione, u"Invio fax"_s);
}

void esigiPerPosta(bool condizione, const Coda &coda, QChar canale, const Colpevole &campo = {})
{
    esigi(condizione,
          coda.tabella() == Coda::tmppf ? u"Oggetto o messaggio mancanti"_s
                                        : u"Indirizzo, oggetto o messaggio mancanti"_s,
          campo, Icona::Informazione, canale == Canale::Pec ? u"Invio PEC"_s : u"Invio Email"_s);
}

bool nessuna(const Coda &coda, const QString &canali, const QString &condizione)
{
    return coda.conta(diCanale(canali) + eAnche({condizione})) == 0;
}

// Looks for the start of the tag anywhere and in any case, so one with attributes counts too.
bool ePagina(const QString &testo)
{
    return testo.contains(u"<html", Qt::CaseInsensitive);
}

// This is how a stored text is known to be HTML.
QString daConservare(const Bozza &bozza)
{
    // A fragment such as <b>Ciao</b> is stored as <html><b>Ciao</b></html>, which bozzaDi()
    // recognizes again through ePagina(). A complete page isn't wrapped twice, and an empty text
    // stays empty.
    const bool frammento = bozza.html && !bozza.testo.isEmpty() && !ePagina(bozza.testo);
    return frammento ? u"<html>"_s + bozza.testo + u"</html>"_s : bozza.testo;
}

// One that has gone since can't be given to the list any more.
bool stessoFile(const FileAllegato &conservato, const FileAllegato &scelto)
{
    const QFileInfo copia(conservato.percorso);
    const QFileInfo file(scelto.percorso);
    // The same path settles it at once. Otherwise the names must agree, and then a file missing on
    // either side passes as equal; with both present, the sizes are compared first, so contents
    // are read only when these match.
    return copia == file
           || (copia.fileName() == nomeInElenco(scelto)
               && (!file.isFile() || !copia.isFile()
                   || (copia.size() == file.size() && leggiFile(conservato.percorso) == leggiFile(scelto.percorso))));
}

// What the list keeps of its message, in a folder that is made when it is first needed.
class CartellaDellElenco
{
public:
    // Needs a list with a message, since messaggio() is read without a test; ApplicaModifiche()
    // checks that there are rows beforehand.
    explicit CartellaDellElenco(const Coda &coda) : m_coda(coda), m_nome(coda.messaggio()->testo(u"Cartella")) { }

    QString nome() const { return m_nome; }
    // Where its copy lies; empty when there is neither a file nor a copy of it.
    QString copia(const QString &percorso, const QString &nome)
    {
        const QFileInfo file(percorso);
        // Without a folder nothing can have been kept earlier, so a missing file ends here and no
        // empty folder is made for it.
        if (m_nome.isEmpty()) {
            if (!file.isFile())
                return {};
            QTemporaryDir nuova(m_coda.modelloCartella());
            esigi(nuova.isValid(), u"Errore: "_s + nuova.errorString());
            // Otherwise the folder would be deleted at the end of this block, before the copy is
            // put into it.
            nuova.setAutoRemove(false);
            m_nome = QDir(nuova.path()).dirName();
        }
        const QString copia = m_coda.sessione().cartelle.allegati() + m_nome + u'/' + nome;
        // A draft read back from the list names the copies themselves, which must not be replaced
        // by themselves. If the source has gone, an earlier copy stays and is returned below.
        if (file.isFile() && QFileInfo(copia) != file)
            sostituisciFile(percorso, copia);
        return QFileInfo(copia).isFile() ? copia : QString();
    }

private:
    const Coda &m_coda;
    QString m_nome;
};

// A picture that was pasted goes when the program that it came from closes.
QString nomeImmagine(const Coda &coda, const QString &percorso)
{
    const QFileInfo file(percorso);
    // A picture already in the list's folder keeps its name; it would otherwise gain another
    // prefix at each saving.
    if (file.dir() == QDir(coda.sessione().cartelle.allegati() + coda.messaggio()->testo(u"Cartella")))
        return file.fileName(); // the copy itself
    // The prefix comes from the whole path, so logo.png from two folders gives two different
    // names, while the same path gives the same name each time, as applicata() requires.
    const QByteArray provenienza = QCryptographicHash::hash(percorso.toUtf8(), QCryptographicHash::Sha1).toHex();
    return QString::fromLatin1(provenienza.first(8)) + u'_' + file.fileName();
}

QVariantMap conservaFile(const Coda &coda, const Bozza &bozza)
{
    CartellaDellElenco cartella(coda);
    QString nomi; // each followed by "?"
    // An attachment with neither a file nor a copy is left out of the names.
    for (const FileAllegato &allegato : bozza.allegati) {
        if (const QString nome = nomeInElenco(allegato); !cartella.copia(allegato.percorso, nome).isEmpty())
            nomi += nome + u'?';
    }
    QString testo = daConservare(bozza);
    if (bozza.html) {
        // Each picture is copied and its reference turned to the copy; one that can't be copied
        // keeps the reference it had.
        testo = Posta::conImmagini(testo, [&](const QString &file) {
            const QString copia = cartella.copia(file, nomeImmagine(coda, file));
            return copia.isEmpty() ? file : copia;
        });
    }
    // The name of the folder is asked for at the end, because the copying above may just have
    // created it.
    return {{u"Files"_s, nomi}, {u"Messaggio"_s, testoONull(testo)}, {u"Cartella"_s, testoONull(cartella.nome())}};
}

QList<FileAllegato> allegatiDa(const Coda &coda, const Record &messaggio)
{
    const Cartelle &cartelle = coda.sessione().cartelle;
    const QDir sua(cartelle.allegati() + messaggio.testo(u"Cartella")); // older lists have none of their own
    QList<FileAllegato> allegati;
    // The text "a.pdf?b.pdf?" splits into three parts, of which the last is empty and has to be
    // skipped.
    for (const QString &nome : messaggio.testo(u"Files").split(u'?', Qt::SkipEmptyParts)) {
        // A name ending in .rpt becomes a report only in a tmpMailFax list and only when its file
        // is found; otherwise it counts as a plain file in the list's folder.
        const bool generabile = coda.tabella() == Coda::tmpMailFax && nome.endsWith(u".rpt", Qt::CaseInsensitive);
        const QString report = generabile ? cartelle.trovaFileStampa(nome) : QString();
        allegati << (report.isEmpty() ? FileAllegato{sua.filePath(nome)} : FileAllegato{report, true});
    }
    return allegati;
}

} // namespace

QString nomeInElenco(const FileAllegato &allegato)
{
    // The question mark ends each name in the Files column, so it can't be part of one: "a?b.pdf"
    // becomes "a_b.pdf".
    return QFileInfo(allegato.percorso).fileName().replace(u'?', u'_');
}

void esigiDirittoDiInviare(const Sessione &sessione)
{
    esigi(sessione.utente.puo(Area::Libera, Modificare), u"Attenzione, invio non autorizzato!"_s);
}

// Each letter of canali is one channel, and a channel without rows asks for nothing. A fax needs
// only a subject, mail a text as well; the field passed along is the subject when that is missing,
// else the message.
void esigiMessaggio(const Coda &coda, const QString &canali, const Bozza &bozza)
{
    esigiDirittoDiInviare(coda.sessione());
    const bool conOggetto = !bozza.oggetto.trimmed().isEmpty();
    for (const QChar canale : canali) {
        if (coda.conta(diCanale(canale)) == 0)
            continue;
        if (canale == Canale::Fax)
            esigiPerFax(conOggetto);
        else
            esigiPerPosta(conOggetto && !bozza.testo.trimmed().isEmpty(), coda, canale,
                          conOggetto ? u"txtMessaggio"_s : u"txtOggetto"_s);
    }
}

void ApplicaModifiche(const Coda &coda, const Bozza &bozza, const QDateTime &emissione)
{
    // Comes first, because conservaFile() relies on the list's message and already copies files.
    esigi(coda.conta() > 0, u"Nessun dato selezionato"_s, {}, Icona::Informazione, u"Info"_s);
    // The files are copied before the rows are written, so an error thrown by the copying leaves
    // the rows as they were.
    QVariantMap valori = conservaFile(coda, bozza);
    valori.insert({{u"Data Emissione"_s, emissione.date()},
                   {u"Ora Emissione"_s, emissione.toString(u"HH:mm:ss"_s)},
                   {u"Oggetto"_s, testoONull(bozza.oggetto.trimmed())},
                   {u"RichiestaConfermaLettura"_s, bozza.confermaLettura},
                   {u"Copertina"_s, bozza.copertina},
                   {u"Testo Copertina"_s, testoONull(bozza.testoCopertina)}});
    coda.scrivi(valori);
}

Bozza bozzaDi(const Coda &coda)
{
    const auto scritto = coda.messaggio();
    if (!scritto)
        return {};
    // The same stored page counts as HTML in a tmpMailFax list and as plain text in any other.
    return {.oggetto = scritto->testo(u"Oggetto"),
            .testo = scritto->testo(u"Messaggio"),
            .html = coda.tabella() == Coda::tmpMailFax && ePagina(scritto->testo(u"Messaggio")),
            .confermaLettura = scritto->vero(u"RichiestaConfermaLettura"),
            .allegati = allegatiDa(coda, *scritto),
            .copertina = scritto->vero(u"Copertina"),
            .testoCopertina = scritto->testo(u"Testo Copertina")};
}

bool applicata(const Coda &coda, const Bozza &bozza)
{
    const Bozza conservata = bozzaDi(coda);
    // Puts both sides into the same form. The stored pictures are copies, which nomeImmagine()
    // reduces to their file name, and those of the draft get the name that saving would give them.
    const auto confrontabile = [&](const Bozza &una) {
        return una.html ? Posta::conImmagini(daConservare(una),
                                             [&](const QString &file) { return nomeImmagine(coda, file); })
                        : una.testo;
    };
    // The subject is trimmed because it is stored that way. The attachments must also agree in
    // their order, with the stored one first, as stessoFile() expects.
    return conservata.oggetto == bozza.oggetto.trimmed() && confrontabile(conservata) == confrontabile(bozza)
           && conservata.confermaLettura == bozza.confermaLettura && conservata.copertina == bozza.copertina
           && conservata.testoCopertina == bozza.testoCopertina
           && std::ranges::equal(conservata.allegati, bozza.allegati, stessoFile);
}

Bozza bozzaDaFile(const Sessione &sessione, const QString &percorso)
{
    esigi(QFileInfo(percorso).isFile(), u"Attenzione, errore durante la lettura del file EML!"_s);
    Bozza bozza{.html = true};
    // Any other file is taken as a page and leaves no folder behind.
    if (!percorso.endsWith(u".eml", Qt::CaseInsensitive)) {
        bozza.testo = Posta::leggiPagina(percorso);
        return bozza;
    }
    // The list may be sent another day: its files stay.
    const Posta::Messaggio letto = Posta::Messaggio::leggiFile(percorso);
    // QTemporaryDir adds random characters to "Body", so two messages that are read don't share a
    // folder.
    QTemporaryDir cartella(sessione.cartelle.allegati() + u"Body"_s);
    esigi(cartella.isValid(), u"Errore: "_s + cartella.errorString());
    // The folder is kept only when the message brings pictures or attachments to put there;
    // otherwise it goes as the function returns.
    cartella.setAutoRemove(letto.immagini.isEmpty() && letto.allegati.isEmpty());
    // The draft is marked as HTML from the start, so a message with plain text alone has to be
    // converted.
    bozza.testo = letto.html.isEmpty() ? Qt::convertFromPlainText(letto.testo, Qt::WhiteSpaceNormal)
                                       : Posta::estraiImmagini(letto, cartella.path());
    for (const Posta::Allegato &allegato : letto.allegati)
        bozza.allegati << FileAllegato{allegato.salvaIn(cartella.path())};
    return bozza;
}

void esigiFax(const Coda &coda)
{
    const Bozza scritta = bozzaDi(coda);
    // An attachment or a cover will do, and a list without fax rows needs neither.
    esigi(!scritta.allegati.isEmpty() || scritta.copertina || coda.conta(diCanale(u"F"_s)) == 0,
          u"Allegati e copertina mancanti"_s, {}, Icona::Informazione, u"Invio Fax"_s);
    esigiPerFax(nessuna(coda, u"F"_s, u"destinatario IS NULL"_s));
}

void esigiPosta(const Coda &coda, QChar canale)
{
    // coalesce makes a missing address and an empty one count alike.
    esigiPerPosta(nessuna(coda, canale, u"coalesce(internetfax, '') = ''"_s), coda, canale);
}

// The text begins with a line break, to be appended to another message, and is empty when no
// letters remain. One letter gives "Resta 1", three give "Restano 3".
QString restanoPerPosta(const Coda &coda)
{
    const int lettere = coda.conta(diCanale(QChar(Canale::Etichetta)));
    if (lettere == 0)
        return {};
    const bool conEtichette = !coda.sessione().edizione.e({u"VEKMAILPEC"});
    return (lettere == 1 ? u"\nResta %1 da spedire per posta"_s : u"\nRestano %1 da spedire per posta"_s).arg(lettere)
           + (conEtichette ? u": Invia Etichette"_s : QString());
}

QString righeDiChiusura(const Coda &coda)
{
    using namespace Impostazioni;
    const Sessione &sessione = coda.sessione();
    // The table of the list decides which of the two settings is read. An empty setting switches
    // its part off.
    const auto etichetta = [&](const Testuale &nuova, const Testuale &vecchia) {
        return sessione.impostazioni(coda.tabella() == Coda::tmppf ? vecchia : nuova);
    };
    const QString speditoDa = etichetta(frmVekMailFaxAggiungiSpeditoDa, frmSpedizioneAggiungiSpeditoDa);
    const QString data = etichetta(frmVekMailFaxAggiungiData, frmSpedizioneAggiungiData);
    const QString ora = etichetta(frmVekMailFaxAggiungiOra, frmSpedizioneAggiungiOra);
    // Taken once, so that date and time belong to the same moment even around midnight.
    const QDateTime adesso = sessione.dialogo.adesso();

    QString righe;
    if (!speditoDa.isEmpty())
        righe += u"\r\n"_s + speditoDa + u' ' + sessione.utente.codice;
    if (!data.isEmpty())
        righe += u"\r\n"_s + data + u' ' + testoData(adesso.date());
    // The time continues the line of the date, so its setting alone adds nothing.
    if (!data.isEmpty() && !ora.isEmpty())
        righe += u' ' + ora + u' ' + adesso.toString(u"HH:mm"_s);
    return righe;
}

} // namespace Spedizione
