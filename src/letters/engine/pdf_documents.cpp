#include "letters/engine/pdf_documents.h"

#include "platform/values/texts.h"
#include "ui/progress.h"

namespace {

constexpr size_t allaVolta = 200; // between two of these the user can stop the run

// The file is made at once, empty, so that the next one of that name gets a number.
QString prenotaFile(const QString &base)
{
    for (int numero = 0;; ++numero) {
        QFile file(base + (numero > 0 ? QString::number(numero) : QString()) + u".pdf"_s);
        if (file.open(QIODevice::NewOnly))
            return file.fileName();
        if (!file.exists())
            throw Errore(u"Impossibile scrivere il file %1: %2"_s.arg(file.fileName(), file.errorString()));
    }
}

} // namespace

PdfInUscita::PdfInUscita() : m_cartella(std::make_shared<CartellaProvvisoria>())
{
    m_cartella->setAutoRemove(false); // the printer may still want them, or the user
}

void PdfInUscita::aggiungi(Protocollo::DocumentoDaProtocollare pronto)
{
    pronto.cartella = m_cartella;
    m_documenti.push_back(std::move(pronto));
}

void PdfInUscita::CreaPdfDocumento(const DocumentoWord &documento,
                                   const Protocollo::DestinatarioDocumento &destinatario, const QString &nomeStampa)
{
    const QString sorgente = m_lavoro.filePath(u"%1.docx"_s.arg(m_documenti.size()));
    documento.salvaPerLaStampa(sorgente);
    const QString pdf = prenotaFile(percorso(nomeStampa + Testi::normalizzaLettere(destinatario.nome).remove(u'*')));
    m_inAttesa.push_back({sorgente, pdf});
    aggiungi({nomeStampa, pdf, {destinatario}});
    if (m_inAttesa.size() == allaVolta)
        converti();
}

Protocollo::DocumentiInUscita PdfInUscita::concludi()
{
    converti();
    return std::exchange(m_documenti, {});
}

void PdfInUscita::scarta(const Protocollo::DocumentiInUscita &documenti)
{
    for (const Protocollo::DocumentoDaProtocollare &documento : documenti)
        QFile::remove(documento.FileDocumento);
}

void PdfInUscita::converti()
{
    const Clessidra attesa;
    LibreOffice::converti(std::exchange(m_inAttesa, {}));
}
