/*
 * Turns a lot of people and a template into Word documents, PDFs, printed paper or a sheet of
 * addresses. Composizione reads the template and the data rows once and then merges any stretch of
 * rows; unisci() walks the lot by groups, unisciInPdf() one person at a time where the template
 * allows it. Row i of the data belongs to person i of the lot, and the stretches rely on that. For
 * catalogues the merged rows go into a wrapper document at a bookmark.
 */
#include "letters/multiple/merge.h"

#include "letters/engine/letter_templates.h"
#include "letters/engine/pdf_documents.h"
#include "letters/multiple/person_row.h"
#include "platform/documents/mail_merge.h"
#include "platform/sheets/sheet_writer.h"
#include "platform/values/long_work.h"
#include "ui/progress.h"

namespace StampeMultiple {

namespace {

const QString postoDelCatalogo = u"SuDatiCatalogo"_s;

DocumentoWord principale(const Sessione &sessione, const Modello &modello)
{
    DocumentoWord documento = ModelliLettera::apri(sessione, modello.file);
    if (modello.modo() == u'E')
        documento.separaEtichette();
    return documento;
}

// Templates and data are read once; then any stretch of the lot can be merged.
class Composizione
{
public:
    // Keeps references to the template and the lot, so both must outlive the object. The
    // initializers run in the order the members are declared: m_unione takes its columns from
    // m_dati, which therefore has to stay above it.
    Composizione(const Sessione &sessione, const Modello &modello, const Lotto &lotto)
        : m_modello(modello),
          m_lotto(lotto),
          m_dati((modello.conTuttiIDati() ? datiCompleti : datiUnione)(
              sessione, lotto, modello.catalogo() ? PerChi::Altri : PerChi::Lui)),
          m_unione(principale(sessione, modello), m_dati.colonne)
    {
        // True for C and K and also for the digits 2 to 9, so groups need a wrapper too.
        if (modello.catalogo())
            preparaInvolucro(sessione);
    }

    DocumentoWord documento(size_t prima, size_t quante) const;

private:
    void preparaInvolucro(const Sessione &sessione);

    const Modello &m_modello;
    const Lotto &m_lotto;
    const TabellaLotto m_dati;
    const StampaUnione m_unione;
    std::optional<Lettera> m_involucro;
};

void Composizione::preparaInvolucro(const Sessione &sessione)
{
    Lettera &involucro = m_involucro.emplace(sessione, m_modello.involucro());
    // Checked before the first merge, as documento() inserts the rows at this bookmark.
    esigi(involucro.documento().contieneSegnalibro(postoDelCatalogo),
          u"Nel modello %1 manca il segnalibro %2!"_s.arg(involucro.modello(), postoDelCatalogo));
    involucro.ScriviFormField(u"NrDocumento"_s, m_lotto.protocollo);
    involucro.scriviProtocollo(m_lotto.protocollo);
    if (m_lotto.dataDocumento.isValid())
        involucro.ScriviFormField(u"DataDocumento"_s, testoData(m_lotto.dataDocumento));
    involucro.ScriviFormField(u"Presidente"_s, NomeFirmatario(sessione, Firma::Presidente));
    involucro.ScriviFormField(u"Segretario"_s, NomeFirmatario(sessione, Firma::Segretario));
}

DocumentoWord Composizione::documento(size_t prima, size_t quante) const
{
    // The last stretch may be short: 10 people by 4 start at 0, 4 and 8, and the last gets min(4,
    // 2) = 2 rows. prima must not pass the number of rows, or the unsigned difference wraps round.
    const std::span righe = std::span(m_dati.righe).subspan(prima, std::min(quante, m_dati.righe.size() - prima));
    if (!m_involucro)
        return m_unione.unisci(righe);

    // The fields of the resolution come from one person only: the last of a group, otherwise the
    // first. The short group above takes person 8 + 2 - 1 = 9. The stretch must hold at least one
    // row.
    const Record &persona = m_lotto.persone[m_modello.gruppo() > 0 ? prima + righe.size() - 1 : prima];
    // A copy, so that what is written for one stretch does not reach the next.
    Lettera involucro = *m_involucro;
    involucro.ScriviFormField(u"DataDelibera"_s, testoData(persona.data(u"dt_istruttoria")));
    involucro.ScriviFormField(u"DataNullaOsta"_s, testoData(persona.data(u"dt_nulla_osta")));
    involucro.ScriviFormField(u"NrDelibera"_s, persona.testo(u"nr_delibera"));
    proseguiSe(involucro.completa());
    involucro.documento().inserisciAlSegnalibro(postoDelCatalogo, m_unione.unisci(righe, DocumentoWord::DiSeguito));
    return std::move(involucro.documento());
}

DocumentoWord tuttiInsieme(const std::vector<DocumentoWord> &documenti)
{
    DocumentoWord insieme = documenti.front();
    LavoroLungo lavoro(u"Stampa unione"_s, int(documenti.size()));
    for (size_t i = 1; i < documenti.size(); ++i) {
        lavoro.vaiA(int(i));
        insieme.accoda(documenti[i]);
    }
    return insieme;
}

} // namespace

std::vector<DocumentoWord> unisci(const Sessione &sessione, const Modello &modello, const Lotto &lotto)
{
    const Clessidra attesa;
    const Composizione composizione(sessione, modello, lotto);
    // Without groups the step is the whole lot, so the loop runs once. For an empty lot the step
    // is 0, but the loop is not entered and the result is empty.
    const size_t gruppo = modello.gruppo() > 0 ? modello.gruppo() : lotto.persone.size();
    std::vector<DocumentoWord> documenti;
    documenti.reserve(lotto.persone.size());
    LavoroLungo lavoro(u"Stampa unione"_s, int(lotto.persone.size()));
    for (size_t prima = 0; prima < lotto.persone.size(); prima += gruppo) {
        documenti.push_back(composizione.documento(prima, gruppo));
        if (prima + gruppo < lotto.persone.size())
            lavoro.vaiA(int(prima + gruppo));
    }
    return documenti;
}

Protocollo::DocumentiInUscita unisciInPdf(const Sessione &sessione, const Modello &modello, const Lotto &lotto,
                                          bool ancheSuCarta)
{
    PdfInUscita pdf;
    std::vector<DocumentoWord> perLaCarta;
    if (modello.perPersona()) {
        const Composizione composizione(sessione, modello, lotto);
        LavoroLungo lavoro(u"Preparazione dei PDF"_s, int(lotto.persone.size()));
        for (size_t i = 0; i < lotto.persone.size(); ++i) {
            lavoro.vaiA(int(i));
            const DocumentoWord documento = composizione.documento(i, 1);
            pdf.CreaPdfDocumento(documento, destinatarioDi(lotto.classe, lotto.persone[i]), modello.nome());
            if (ancheSuCarta)
                perLaCarta.push_back(documento);
        }
    } else {
        // Groups are joined into one PDF with no recipient, while paper gets them as separate
        // documents. The lot must not be empty here, since tuttiInsieme() starts from the first
        // document.
        perLaCarta = unisci(sessione, modello, lotto);
        pdf.CreaPdfDocumento(tuttiInsieme(perLaCarta), {}, modello.nome());
    }
    if (ancheSuCarta)
        stampaSuCarta(sessione, perLaCarta);
    return pdf.concludi();
}

void stampaSuCarta(const Sessione &sessione, const std::vector<DocumentoWord> &documenti)
{
    const QString stampante = sessione.dialogo.stampantePredefinita();
    esigi(!stampante.isEmpty(), u"Non è impostata una stampante predefinita!"_s);
    const Clessidra attesa;
    // The folder and its files go when this function ends, so they are there for
    // LibreOffice::stampa() only until it returns.
    const QTemporaryDir cartella;
    QStringList file;
    LavoroLungo lavoro(u"Stampa dei documenti"_s, int(documenti.size()));
    for (const DocumentoWord &documento : documenti) {
        lavoro.vaiA(int(file.size()));
        file << cartella.filePath(u"Documento%1.docx"_s.arg(file.size() + 1));
        documento.salvaPerLaStampa(file.last());
    }
    LibreOffice::stampa(file, stampante);
}

QString foglioIndirizzi(const Sessione &sessione, const Lotto &lotto)
{
    // Counted from 0 over the columns of the sheet: Sezione is 9, NrIscrizione 10. A sheet column
    // added before them in tutte moves it.
    constexpr qsizetype numerica = 10; // the registration number, where the register has sections
    const TabellaLotto dati = datiFoglio(sessione, lotto);
    const QString unico = QString::number(QRandomGenerator::global()->generate64(), 36);
    const QString percorso = Cartelle::temporanea() + u"Indirizzi %1.xlsx"_s.arg(unico);
    std::vector<ColonnaFoglio> colonne;
    for (const QString &colonna : dati.colonne)
        colonne.push_back({colonna});
    ScrittoreFogli fogli(percorso);
    fogli.foglio(u"Elenco"_s, colonne);
    for (const QStringList &riga : dati.righe) {
        std::vector<CellaFoglio> celle;
        for (const QString &valore : riga)
            celle.push_back({valore});
        // Only a text that survives the trip to a number and back becomes a number: 123 does,
        // while 0123, 12A and an empty cell stay text.
        if (const qint64 numero = riga[numerica].toLongLong(); QString::number(numero) == riga[numerica])
            celle[numerica] = {numero, Formato::Numero};
        fogli.rigaLibera(celle);
    }
    fogli.concludi();
    return percorso;
}

Protocollo::DestinatarioDocumento destinatarioDi(const QString &classe, const Record &persona)
{
    // Every class but P, such as the lot's default C, becomes A.
    return {{classe == u"P" ? u"P"_s : u"A"_s, persona.intero(u"cd_matr")},
            persona.testo(u"ds_cognome") + u' ' + persona.testo(u"ds_nome")};
}

} // namespace StampeMultiple
