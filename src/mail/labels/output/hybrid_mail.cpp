/*
 * Writes each address as a text record that starts with "@A", closes the list with "@E" and the
 * count, and puts the date and the same count in a second file. The layout of a record depends on
 * the addressee's class and the type of address.
 */
#include "mail/labels/output/hybrid_mail.h"

#include "mail/labels/output/addresses.h"
#include "platform/values/ansi.h"
#include "platform/values/files.h"

namespace Etichette {

namespace {

using enum IndirizzoPostale::Tipo;

const QString aCapo = u"\r\n"_s;

// Blanks, brackets and the tab stand where the service has always found them.
QString righeDellaVia(const Indirizzo &chi)
{
    // Only class C has the "c/o" name on a line of its own; elsewhere it shares the street's line
    // or is left out.
    if (chi.classe == u"C") {
        const QString presso = chi.presso.isEmpty() ? QString() : chi.presso + aCapo;
        return presso + (chi.tipo == Altro ? chi.via : chi.via + u' ' + chi.frazione);
    }
    if (chi.tipo == Altro || (chi.classe == u"P" && chi.tipo == Studio))
        return chi.presso + u' ' + chi.via;
    return chi.classe == u"P" ? chi.via + u' ' : chi.via;
}

QString rigaDelComune(const Indirizzo &chi)
{
    const bool esterno = chi.classe == u"S";
    const bool traParentesi = !chi.provincia.isEmpty() && (chi.tipo == Domicilio || (esterno && chi.tipo == Residenza));
    // Domicilio gives "20121 Milano (MI)", Sede "20121 Milano MI". Without a province the blank
    // after the town remains, so the state is added with no other.
    QString riga = chi.cap + u' ' + chi.localita + u' ' + (traParentesi ? u'(' + chi.provincia + u')' : chi.provincia);
    if (!chi.stato.isEmpty())
        riga += chi.provincia.isEmpty() ? chi.stato : u' ' + chi.stato;
    return esterno && chi.tipo == Altro ? riga + u'\t' : riga;
}

QString scheda(const Indirizzo &chi)
{
    // A Sede is named by cognome alone.
    const QString nome = chi.tipo == Sede ? chi.cognome : chi.cognome + u' ' + chi.nome;
    return u"@A"_s + chi.titolo + u' ' + nome + aCapo + righeDellaVia(chi) + aCapo + rigaDelComune(chi) + aCapo;
}

} // namespace

int scriviPostel(const Sessione &sessione, const QString &tipoPosta, const QString &nome)
{
    // The records carry no number, so the user needn't hear which addressees lack one.
    const std::vector<Indirizzo> tutti = indirizzi(sessione, tipoPosta, Numeri::Senza);
    const QString quanti = QString::number(tutti.size());
    QString testo;
    for (const Indirizzo &indirizzo : tutti)
        testo += scheda(indirizzo);
    scriviFile(nome + u".IND"_s, inAnsi(testo + u"@E"_s + quanti + aCapo));
    scriviFile(nome + u".HEA"_s, inAnsi(u"Data %1\r\nIndirizziNum  %2 \r\nNota \r\n"_s.arg(
                                     sessione.dialogo.oggi().toString(u"dd-MM-yyyy"_s), quanti)));
    return int(tutti.size());
}

} // namespace Etichette
