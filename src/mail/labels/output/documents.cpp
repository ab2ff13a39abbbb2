/*
 * Joins a letter or label template with the addresses booked for a postal class. The addresses are
 * sorted, turned into rows and handed to an OrigineDati, which either merges them at once into a
 * finished document or links them to a main document. The user's own letters go another way: they
 * take all the classes, unsorted here, with three more columns.
 */
#include "mail/labels/output/documents.h"

#include "letters/engine/college_fields.h"
#include "letters/engine/letter_templates.h"
#include "mail/labels/booking/bookings.h"
#include "mail/labels/output/addresses.h"
#include "mail/labels/output/merge_data.h"
#include "platform/values/format.h"

#include <QCollator>

namespace Etichette {

namespace {

void ordina(std::vector<Indirizzo> &tutti, const Ordinamento &ordine)
{
    // The fields are compared in the order of the keys, and Nome stands for two: Cap then Nome
    // compares postcode, surname, name.
    QList<QString Indirizzo::*> campi;
    for (const QChar chiave : ordine.chiavi) {
        if (chiave == Ordinamento::Nome)
            campi << &Indirizzo::cognome << &Indirizzo::nome;
        else
            campi << (chiave == Ordinamento::Cap ? &Indirizzo::cap : &Indirizzo::localita);
    }
    QCollator alfabeto{QLocale(QLocale::Italian)};
    alfabeto.setCaseSensitivity(Qt::CaseInsensitive);
    // The first field that differs decides. Equal addresses, or all of them when there are no
    // keys, keep the order in which indirizzi gave them.
    std::ranges::stable_sort(tutti, [&](const Indirizzo &a, const Indirizzo &b) {
        for (const auto campo : campi) {
            if (const int confronto = alfabeto.compare(a.*campo, b.*campo))
                return confronto < 0;
        }
        return false;
    });
}

OrigineDati CreaDatiEtichette(const Sessione &sessione, const QString &tipoPosta, const Ordinamento &ordine)
{
    std::vector<Indirizzo> tutti = indirizzi(sessione, tipoPosta);
    ordina(tutti, ordine);
    std::vector<QStringList> righe;
    std::ranges::transform(tutti, std::back_inserter(righe), &Indirizzo::riga);
    return {sessione, u"DatiEtichette"_s, Indirizzo::colonne(), std::move(righe)};
}

OrigineDati CreaDatiCollaudo(const Sessione &sessione)
{
    // Read once, as the signatures are the same in each row. A tab or a line break in them would
    // shift the columns of the text file that OrigineDati writes.
    const QString presidente = suUnaRiga(CampiEnte::nomeFirmatario(sessione, Firma::Presidente, CampiEnte::ConTitolo));
    const QString segretario = suUnaRiga(CampiEnte::nomeFirmatario(sessione, Firma::Segretario, CampiEnte::ConTitolo));
    std::vector<QStringList> righe;
    for (Indirizzo &indirizzo : indirizzi(sessione, ogniTipo)) {
        // Must come before riga(), which copies the fields into the row.
        if (indirizzo.classe == u"P" && indirizzo.tipo == IndirizzoPostale::Studio)
            indirizzo.presso.clear();
        // The order of these three must match the titles DI, PRES and SEGR below.
        righe.push_back(indirizzo.riga() << testoData(indirizzo.iscrizione) << presidente << segretario);
    }
    return {sessione, u"DatiCollaudo"_s, Indirizzo::colonne() + QStringList{u"DI"_s, u"PRES"_s, u"SEGR"_s},
            std::move(righe)};
}

} // namespace

DocumentoWord UnioneEtichette(const Sessione &sessione, const QString &tipoPosta, const SceltaEtichette &scelta)
{
    const bool etichette = scelta.tipo == TipoUnione::Etichette;
    DocumentoWord modello = ModelliLettera::apri(sessione, etichette ? u"stetich.doc"_s : u"distinta.doc"_s);
    if (etichette)
        modello.affianca(scelta.formato.foglio());
    // The chosen order counts only for the automatic merge; a linked document gets the default
    // one.
    const OrigineDati dati = CreaDatiEtichette(sessione, tipoPosta, scelta.automatica ? scelta.ordine : Ordinamento());
    if (scelta.automatica)
        return dati.unisci(modello, etichette ? DocumentoWord::NuovaPagina : DocumentoWord::DiSeguito);
    // Labels need a whole sheet of addresses in each data row: 3 columns by 8 rows ask for 24.
    if (etichette)
        return dati.collega(modello, DocumentoWord::Etichette, scelta.formato.colonne * scelta.formato.righe);
    return dati.collega(modello, DocumentoWord::Catalogo);
}

DocumentoWord ApriCircolareNuova(const Sessione &sessione, const QString &tipoPosta)
{
    const DocumentoWord modello = ModelliLettera::apri(sessione, u"circol.doc"_s);
    return CreaDatiEtichette(sessione, tipoPosta, {}).collega(modello, DocumentoWord::Lettere);
}

DocumentoWord ApriCircolareEsistente(const Sessione &sessione, const QString &percorso)
{
    const OrigineDati dati = CreaDatiCollaudo(sessione);
    return dati.collega(ModelliLettera::apriFile(sessione, percorso), DocumentoWord::Lettere);
}

} // namespace Etichette
