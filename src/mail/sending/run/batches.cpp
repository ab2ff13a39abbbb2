/*
 * Turns the rows of the queue for one channel into messages and keeps those rows in step with what
 * happens to them. Rows are read into entries, entries are grouped into lots, and a lot is marked
 * before its message leaves and taken out of the queue afterwards. The mark in Inviata is what a
 * later run reads back to learn that a message may already have left.
 */
#include "mail/sending/run/batches.h"

namespace Spedizione {
namespace {

std::vector<Recapitando> vociDi(const Coda &coda, QChar canale)
{
    const Condizione sql = coda.selezione(
        u"ID, tClasse, id_dest, ds_dest, internetfax, Parametri, FilesAuto, Automatico, flInviaDaProcedura, "
        "Inviata"_s,
        diCanale(canale));
    std::vector<Recapitando> voci;
    for (const Riga &riga :
         coda.sessione().db.righe(sql.testo + u" ORDER BY Inviata DESC, ds_dest, ID"_s, sql.valori)) {
        Recapitando voce{.riga = riga.lungo(u"ID"),
                         .destinatario = {.classe = riga.testo(u"tClasse"),
                                          .id = riga.intero(u"id_dest"),
                                          .nome = riga.testo(u"ds_dest"),
                                          .canale = canale,
                                          .parametri = riga.testo(u"Parametri"),
                                          .automatico = riga.vero(u"Automatico")},
                         .daProcedura = riga.vero(u"flInviaDaProcedura"),
                         .forsePartito = riga.vero(u"Inviata")};
        if (voce.destinatario.automatico)
            voce.destinatario.documenti = riga.testo(u"FilesAuto").split(u"\r\n"_s, Qt::SkipEmptyParts);
        const QString tutti = riga.testo(u"internetfax").trimmed();
        // For certified mail "a?b" gives two entries, a with the rest "b" and b with an empty
        // rest; a row without an address gives none. On other channels the row stays one entry
        // with its addresses unsplit, even when there is none.
        for (QStringList resto = canale == Canale::Pec ? tutti.split(u'?', Qt::SkipEmptyParts) : QStringList{tutti};
             !resto.isEmpty();) {
            voce.destinatario.indirizzo = resto.takeFirst().trimmed();
            voce.resto = resto.join(u'?');
            voci.push_back(voce);
            // The mark belongs to the first address: once that is served, togliDallaCoda cuts it
            // from the row and clears the mark.
            voce.forsePartito = false;
        }
    }
    return voci;
}

} // namespace

QString Lotto::indirizzi() const
{
    QStringList tutti;
    for (const Recapitando &voce : voci)
        tutti << voce.destinatario.indirizzo;
    return tutti.join(u'?');
}

std::vector<Lotto> lottiDi(const Coda &coda, QChar canale, int perMessaggio, bool conGenerati)
{
    const auto propria = [&](const Recapitando &voce) { return conGenerati || voce.daProcedura; };
    const auto daSola = [&](const Recapitando &voce) {
        return propria(voce) || voce.destinatario.automatico || canale == Canale::Pec;
    };
    std::vector<Lotto> lotti;
    for (Recapitando &voce : vociDi(coda, canale)) {
        const Recapitando *prima = lotti.empty() ? nullptr : &lotti.back().voci.back();
        // With 50 to a message, 120 plain unmarked e-mail rows make lots of 50, 50 and 20, and the
        // first alone starts a new log entry. prima points into lotti, so it must not be read
        // after push_back, which may move the lots.
        if (!prima || daSola(*prima) || daSola(voce) || lotti.back().forsePartito != voce.forsePartito
            || std::ssize(lotti.back().voci) >= perMessaggio)
            lotti.push_back(
                {.nuovoInvio = !prima || propria(*prima) || propria(voce), .forsePartito = voce.forsePartito});
        lotti.back().voci.push_back(std::move(voce));
    }
    return lotti;
}

void segnaInPartenza(const Coda &coda, const Lotto &lotto, bool inPartenza)
{
    QVariantList righe;
    for (const Recapitando &voce : lotto.voci)
        righe << voce.riga;
    coda.aggiorna({{u"Inviata"_s, inPartenza}}, traValori(u"ID"_s, righe));
}

void togliDallaCoda(const Coda &coda, const Lotto &lotto)
{
    QVariantList finite;
    for (const Recapitando &voce : lotto.voci) {
        // A certified row "a?b" becomes "b", unmarked, after a is served, so a run that stops here
        // goes on with b.
        if (voce.resto.isEmpty())
            finite << voce.riga;
        else
            coda.aggiorna({{u"internetfax"_s, voce.resto}, {u"Inviata"_s, false}}, laRiga(voce.riga));
    }
    coda.elimina(traValori(u"ID"_s, finite)); // a list in one value would ask for the register's lock
}

} // namespace Spedizione
