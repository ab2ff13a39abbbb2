/*
 * Turns the protocol entries that a request selects into a Word document of labels, and prints
 * such a document without showing it. The query yields records, each record becomes a row of eight
 * texts, and the rows are merged into a template that has first been laid out as a sheet. Building
 * and printing are separate steps: the document that the first returns can be handed to the
 * second, which saves it in a temporary folder and passes the file to LibreOffice.
 */
#include "mail/labels/output/protocol_labels.h"

#include "letters/engine/letter_templates.h"
#include "mail/labels/output/addresses.h"
#include "mail/labels/output/merge_data.h"
#include "platform/documents/libreoffice.h"
#include "platform/values/format.h"

namespace Etichette {

namespace {

// Names and texts are paired by position: the fourth name belongs to the fourth text of
// etichettaDi. A field added or moved here must be added or moved there too.
const QStringList colonne{u"ENTE_DENOMINAZIONE"_s,  u"ENTE_CODICE"_s,       u"CODICE_REGISTRO"_s,
                          u"NUMERO_PROTOCOLLO"_s,   u"DATA_PROTOCOLLO"_s,   u"MITTENTE_DESTINATARIO"_s,
                          u"UNITA_ORGANIZZATIVA"_s, u"PERSONALIZZAZIONE1"_s};

// One trimmed text for each content of the entry, which is found by year, month, number and type
// together. The LEFT JOIN keeps a content without a workflow, so a text can be empty.
QStringList degliArgomenti(Database &db, const Record &voce, QStringView colonna)
{
    QStringList testi;
    for (const Riga &riga : db.righe(
             u"SELECT descr, ds_sigla FROM prot_reg_contenuti JOIN prot_contenuti ON id = id_contenuti "
             "LEFT JOIN prot_workflow USING (id_workflow) WHERE anno = ? AND mese = ? AND id_prot = ? AND tipo = ?"_s,
             voce.valore(u"anno"), voce.valore(u"mese"), voce.valore(u"id_prot"), voce.valore(u"tipo")))
        testi << riga.testo(colonna).trimmed();
    return testi;
}

QString personalizzazione(const Sessione &sessione, const Record &voce)
{
    const QString &cliente = sessione.collegio.codiceCliente;
    if (cliente == u"QZA-27") {
        const QString ricevuta =
            voce.testo(u"tipo") == u"IN" ? u"Dt.Rec.%1 - "_s.arg(testoData(voce.data(u"dt_ricev_sped"))) : QString();
        // The query need not return a "custom" column, so it is looked for first. Without it the
        // text still ends in "Rif. ".
        return ricevuta + u"Rif. "_s + (voce.contiene(u"custom") ? voce.testo(u"custom") : QString());
    }
    if (cliente == u"QZA-26") {
        QStringList sigle = degliArgomenti(sessione.db, voce, u"ds_sigla");
        // Empty texts would leave double blanks and several contents may share one value: "A", "",
        // "A", "B" becomes "Area: A B".
        sigle.removeAll(QString());
        sigle.removeDuplicates();
        return sigle.isEmpty() ? QString() : u"Area: "_s + sigle.join(u' ');
    }
    if (cliente == u"QZA-28")
        return u"Argomento: "_s + degliArgomenti(sessione.db, voce, u"descr").join(u" - ");
    return {};
}

QStringList etichettaDi(const Sessione &sessione, const Record &voce)
{
    const Collegio &ente = sessione.collegio;
    // The number is filled up to seven digits, so 123 becomes 0000123; a longer one stays whole.
    // The correspondent's name is cut at 100 characters.
    QStringList riga{ente.nome,
                     (ente.codiceCliente == u"QZA-27" ? u"Cod.Ente: "_s : u"Cod.Amministrazione: "_s) + ente.codiceIpa,
                     u"Cod.Registro: "_s + voce.testo(u"tipo"),
                     u"Prot.N. "_s + voce.testo(u"id_prot").rightJustified(7, u'0'),
                     u"  del "_s + testoData(voce.data(u"dt_protocollo")),
                     voce.testo(u"mittente_destinatario").left(100),
                     u"UO: "_s + voce.testo(u"UnitaOrganizzativa"),
                     personalizzazione(sessione, voce)};
    // The rows are written as a text with tabs, where a line break inside a value would end the
    // row too early.
    std::ranges::transform(riga, riga.begin(), suUnaRiga);
    return riga;
}

OrigineDati CreaDatiProtocollo(const Sessione &sessione, const Protocollo::EtichetteProtocollo &richiesta)
{
    const Condizione sql = Protocollo::PreparaQueryStampa(sessione, richiesta.QryProtocollo);
    const std::vector<Record> voci = sessione.db.tutte(sql.testo, sql.valori);
    // Checked on the records, because the blank rows added below would make an empty selection
    // look like labels.
    esigi(!voci.empty(), u"Nessuna etichetta da stampare!"_s);
    // The places of a sheet that are used already stay blank.
    std::vector<QStringList> righe(size_t(std::max(richiesta.PrimaEtichetta - 1, 0)), QStringList(colonne.size()));
    // With PrimaEtichetta 4 three blank rows stand before these, and the first entry falls on the
    // fourth label. With 1 or less there are none.
    for (const Record &voce : voci)
        righe.push_back(etichettaDi(sessione, voce));
    return {sessione, u"DatiEtichette"_s, colonne, std::move(righe)};
}

// A format of one label has a page of that size: it is meant for a label printer.
Word::FoglioEtichette foglioProtocollo(const FormatoFoglio &formato)
{
    Word::FoglioEtichette foglio = formato.foglio();
    if (foglio.colonne == 1 && foglio.righe == 1)
        foglio.pagina = foglio.passo;
    return foglio;
}

} // namespace

DocumentoWord UnioneEtichetteProtocollo(const Sessione &sessione, const Protocollo::EtichetteProtocollo &richiesta,
                                        const FormatoFoglio &formato)
{
    // Comes first, so that a selection without entries is refused before the template is opened.
    const OrigineDati dati = CreaDatiProtocollo(sessione, richiesta);
    DocumentoWord modello = ModelliLettera::apri(sessione, u"stetipr.doc"_s);
    modello.affianca(foglioProtocollo(formato));
    return dati.unisci(modello, DocumentoWord::NuovaPagina);
}

void stampaSubito(const Sessione &sessione, const DocumentoWord &etichette, const QString &stampante)
{
    const QString scelta = stampante.isEmpty() ? sessione.dialogo.stampantePredefinita() : stampante;
    // The default printer is checked as well: its name may be empty or missing from the list.
    esigi(sessione.dialogo.stampanti().contains(scelta), u"Attenzione, selezionare la stampante!"_s, u"cmbStampanti"_s);
    // The folder is deleted with this object when the function ends, so the file exists just until
    // the print call has returned.
    const QTemporaryDir lavoro(Cartelle::temporanea() + u"etichette"_s);
    const QString file = lavoro.filePath(u"Etichette.docx"_s);
    etichette.salva(file);
    LibreOffice::stampa({file}, scelta);
}

} // namespace Etichette
