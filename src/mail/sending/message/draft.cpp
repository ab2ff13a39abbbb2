#include "mail/sending/message/draft.h"

#include "core/setting_names.h"
#include "platform/documents/replace_file.h"
#include "platform/mail/html.h"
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

bool ePagina(const QString &testo)
{
    return testo.contains(u"<html", Qt::CaseInsensitive);
}

// Their names, each followed by "?". A file that is gone is left out.
QString PreparaAllegati(const Sessione &sessione, const QList<FileAllegato> &allegati)
{
    QString nomi;
    for (const FileAllegato &allegato : allegati) {
        const QFileInfo file(allegato.percorso);
        if (!file.isFile())
            continue;
        const QString nome = file.fileName().replace(u'?', u'_');
        if (const QString copia = sessione.cartelle.allegati() + nome; QFileInfo(copia) != file)
            sostituisciFile(allegato.percorso, copia);
        nomi += nome + u'?';
    }
    return nomi;
}

QList<FileAllegato> allegatiDa(const Coda &coda, const QString &nomi)
{
    const Cartelle &cartelle = coda.sessione().cartelle;
    QList<FileAllegato> allegati;
    for (const QString &nome : nomi.split(u'?', Qt::SkipEmptyParts)) {
        const bool generabile = coda.tabella() == Coda::tmpMailFax && nome.endsWith(u".rpt", Qt::CaseInsensitive);
        const QString report = generabile ? cartelle.trovaFileStampa(nome) : QString();
        allegati << (report.isEmpty() ? FileAllegato{cartelle.allegati() + nome} : FileAllegato{report, true});
    }
    return allegati;
}

} // namespace

void esigiMessaggio(const Coda &coda, const QString &canali, const Bozza &bozza)
{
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
    esigi(coda.conta() > 0, u"Nessun dato selezionato"_s, {}, Icona::Informazione, u"Info"_s);
    QVariantMap posta{{u"Data Emissione"_s, emissione.date()},
                      {u"Ora Emissione"_s, emissione.toString(u"HH:mm:ss"_s)},
                      {u"Oggetto"_s, testoONull(bozza.oggetto.trimmed())}};
    if (bozza.allegati) {
        const QString nomi = PreparaAllegati(coda.sessione(), *bozza.allegati);
        posta[u"Files"_s] = nomi;
        posta[u"Allegati"_s] = !nomi.isEmpty();
    }
    QVariantMap fax = posta;
    // This is how a stored text is known to be HTML.
    const bool frammento = bozza.html && !bozza.testo.isEmpty() && !ePagina(bozza.testo);
    posta[u"Messaggio"_s] = testoONull(frammento ? u"<html>"_s + bozza.testo + u"</html>"_s : bozza.testo);
    posta[u"RichiestaConfermaLettura"_s] = bozza.confermaLettura;
    fax[u"Copertina"_s] = bozza.copertina;
    fax[u"Testo Copertina"_s] = testoONull(bozza.testoCopertina);

    Transazione transazione(coda.sessione().db);
    coda.aggiorna(posta, diCanale(u"EC"_s));
    coda.aggiorna(fax, diCanale(u"F"_s));
    transazione.conferma();
}

std::optional<Bozza> bozzaDi(const Coda &coda)
{
    const auto prima = [&](const QString &canali) -> std::optional<Bozza> {
        const Condizione sql =
            coda.selezione(u"MIN(ID)"_s, diCanale(canali) + eAnche({u"Oggetto <> '' OR Messaggio <> ''"_s}));
        const QVariant riga = coda.sessione().db.valore(sql.testo, sql.valori);
        return riga.isNull() ? std::nullopt : std::optional(bozzaDi(coda, riga.toLongLong()));
    };
    auto posta = prima(u"EC"_s);
    const auto fax = prima(u"F"_s);
    if (posta && fax) {
        posta->copertina = fax->copertina;
        posta->testoCopertina = fax->testoCopertina;
    }
    return posta ? posta : fax;
}

Bozza bozzaDi(const Coda &coda, qint64 id)
{
    const Record riga = coda.righe(u"*"_s, laRiga(id)).at(0);
    return {.oggetto = riga.testo(u"Oggetto"),
            .testo = riga.testo(u"Messaggio"),
            .html = coda.tabella() == Coda::tmpMailFax && ePagina(riga.testo(u"Messaggio")),
            .confermaLettura = riga.vero(u"RichiestaConfermaLettura"),
            .allegati = allegatiDa(coda, riga.testo(u"Files")),
            .copertina = riga.vero(u"Copertina"),
            .testoCopertina = riga.testo(u"Testo Copertina")};
}

Bozza bozzaDaFile(const Sessione &sessione, const QString &percorso)
{
    esigi(QFileInfo(percorso).isFile(), u"Attenzione, errore durante la lettura del file EML!"_s);
    Bozza bozza{.html = true, .allegati = QList<FileAllegato>()};
    if (!percorso.endsWith(u".eml", Qt::CaseInsensitive)) {
        bozza.testo = Posta::leggiPagina(percorso);
        return bozza;
    }
    // The list may be sent another day: its files stay.
    const Posta::Messaggio letto = Posta::Messaggio::leggiFile(percorso);
    QTemporaryDir cartella(sessione.cartelle.allegati() + u"Body"_s);
    esigi(cartella.isValid(), u"Errore: "_s + cartella.errorString());
    cartella.setAutoRemove(letto.immagini.isEmpty() && letto.allegati.isEmpty());
    bozza.testo = letto.html.isEmpty() ? Qt::convertFromPlainText(letto.testo, Qt::WhiteSpaceNormal)
                                       : Posta::estraiImmagini(letto, cartella.path());
    for (const Posta::Allegato &allegato : letto.allegati)
        *bozza.allegati << FileAllegato{allegato.salvaIn(cartella.path())};
    return bozza;
}

void esigiEmissione(const Coda &coda, const QString &canali)
{
    esigi(nessuna(coda, canali, uR"("Ora Emissione" IS NULL OR "Data Emissione" IS NULL)"_s),
          u"Ora o Data Emissione non valida o mancante"_s, {}, Icona::Informazione);
}

void esigiFax(const Coda &coda)
{
    esigi(nessuna(coda, u"F"_s, u"NOT Allegati AND NOT Copertina"_s), u"Allegati e copertina mancanti"_s, {},
          Icona::Informazione, u"Invio Fax"_s);
    esigiPerFax(nessuna(coda, u"F"_s, u"destinatario IS NULL OR Oggetto IS NULL"_s));
}

void esigiPosta(const Coda &coda, QChar canale)
{
    esigiPerPosta(nessuna(coda, canale, u"coalesce(internetfax, '') = '' OR Messaggio IS NULL OR Oggetto IS NULL"_s),
                  coda, canale);
}

QString righeDiChiusura(const Coda &coda)
{
    using namespace Impostazioni;
    const Sessione &sessione = coda.sessione();
    const auto etichetta = [&](const Testuale &nuova, const Testuale &vecchia) {
        return sessione.impostazioni(coda.tabella() == Coda::tmppf ? vecchia : nuova);
    };
    const QString speditoDa = etichetta(frmVekMailFaxAggiungiSpeditoDa, frmSpedizioneAggiungiSpeditoDa);
    const QString data = etichetta(frmVekMailFaxAggiungiData, frmSpedizioneAggiungiData);
    const QString ora = etichetta(frmVekMailFaxAggiungiOra, frmSpedizioneAggiungiOra);
    const QDateTime adesso = sessione.dialogo.adesso();

    QString righe;
    if (!speditoDa.isEmpty())
        righe += u"\r\n"_s + speditoDa + u' ' + sessione.utente.codice;
    if (!data.isEmpty())
        righe += u"\r\n"_s + data + u' ' + testoData(adesso.date());
    if (!data.isEmpty() && !ora.isEmpty())
        righe += u' ' + ora + u' ' + adesso.toString(u"HH:mm"_s);
    return righe;
}

} // namespace Spedizione
