/*
 * Gathers the choices for a dues export from two groups of fields and a path box and hands them,
 * as one clsExportQuote, to PreparaFile. When MAV is selected, the user is first asked about the
 * files to be replaced and about the doubts found on the debtors. PreparaFile gives back the
 * number of orders and their total, or nothing; only then are the boxes searched for the first one
 * left empty, so that the refusal can name it.
 */
#include "fees/files/orders/export_fields.h"
#include "fees/files/orders/mav_file.h"
#include "ui/field_name.h"
#include "ui/save_choice.h"

using namespace Quote;

// Chooses the dues to be collected and writes the file for the bank or the tax collector.
class frmQuoteExport : public Finestra
{
public:
    frmQuoteExport(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void scegliPercorso();
    void elabora();
    QWidget *mancante() const;
    QString perche(const QWidget *campo) const;

    CampiSelezioneExport m_selezione{*this};
    CampiMav m_mav{*this};
    CampoTesto *m_percorso = conNome(u"txtPercorso"_s, new CampoTesto);
};

static const Catalogo::Voce<frmQuoteExport> voce(u"frmQuoteExport", Area::Quote);

frmQuoteExport::frmQuoteExport(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Esportazione Quote su File"_s);
    m_percorso->imposta(QDir::toNativeSeparators(sessione.cartelle.database + u"Ruoli.txt"_s));
    disponi(this, Colonna{
                      m_selezione.contenuto(),
                      m_mav.contenuto(),
                      Fila{etichetta(u"Percorso &file esportazione"_s, m_percorso), m_percorso,
                           pulsante(u"cmdPercorso"_s, u"&Impostazione"_s, [this] { scegliPercorso(); })},
                      Spazio{},
                      Pulsanti{{},
                               {pulsante(u"cmdElabora"_s, u"&Elabora"_s, [this] { elabora(); }),
                                uscita(u"cmdEsci"_s, u"Esci"_s)}},
                  });
}

void frmQuoteExport::scegliPercorso()
{
    const QString scelto = dialogo().salvaFile(titoloFileExport, m_percorso->testo(), filtroFileExport);
    // An empty answer means that no file was picked, and the path typed before stays.
    if (!scelto.isEmpty())
        m_percorso->imposta(QDir::toNativeSeparators(scelto));
}

void frmQuoteExport::elabora()
{
    clsExportQuote scelte{.PathFileExport = percorsoDigitato(m_percorso->testo())};
    dialogo().rifiutaFileUfficio(scelte.PathFileExport);
    m_selezione.leggi(scelte);
    m_mav.leggi(scelte);
    // The listing gets its name from the path, so the user has never typed it and has to hear of
    // it here, along with the file itself.
    if (m_selezione.mav())
        chiediSeSostituire(dialogo(), {elencoEsteso(scelte.PathFileExport)}, scelte.PathFileExport);
    // The doubts come from running the selection on these choices, so they are sought only when no
    // box is empty. With a gap the question is skipped and control goes straight on to
    // PreparaFile.
    if (const QString dubbi = m_selezione.mav() && !mancante() ? dubbiSuiMav(sessione(), scelte) : QString();
        !dubbi.isEmpty())
        proseguiSe(dialogo().confermaConNo(dubbi + u"\n\nCreare comunque il file?"_s, windowTitle(), Icona::Avviso));
    const std::optional<OrdiniScritti> scritti = scelte.PreparaFile(sessione());
    if (!scritti) {
        // Null when each box is filled and the failure has another cause: the path box then stands
        // in as the field of the refusal, and perche leaves out its "Manca" line.
        QWidget *campo = mancante();
        throw Rifiuto(u"Elaborazione terminata a causa di un errore"_s + perche(campo), campo ? campo : m_percorso,
                      Icona::Errore, windowTitle());
    }
    dialogo().mostra(u"Elaborazione terminata con successo\nDisposizioni scritte: %1\nImporto totale: %2"_s.arg(
                         QString::number(scritti->quanti), scritti->totale.conSimbolo()),
                     Icona::Informazione, windowTitle());
}

// The first box that the file needs and nobody has filled.
QWidget *frmQuoteExport::mancante() const
{
    QWidget *campo = m_selezione.mancante();
    if (!campo && m_selezione.mav())
        campo = m_mav.mancante();
    // Reads as (campo || path filled) ? campo : m_percorso. An earlier finding wins, a filled path
    // gives back campo even when null, and the path box comes out only when it alone is empty.
    return campo || !m_percorso->testo().isEmpty() ? campo : m_percorso;
}

// An older file stays where the new one was to be: it must not be taken for that.
QString frmQuoteExport::perche(const QWidget *campo) const
{
    // isFile is false for a path that does not exist and for a folder, so the sentence on the
    // older file appears only when there is one.
    const QFileInfo vecchio(percorsoDigitato(m_percorso->testo()));
    return (campo ? u"\nManca: "_s + nomeDi(campo) : QString())
           + (vecchio.isFile() ? u"\n%1 è ancora il file del %2."_s.arg(
                  vecchio.fileName(), vecchio.lastModified().toString(u"dd/MM/yyyy HH:mm"_s))
                               : QString());
}
