/*
 * Serves an exam with two small windows: one writes its participants to an Excel file that the
 * user names, the other prints the list for the ministry. Each takes the exam's key from
 * apertura().riga and passes it to the functions in Esami, which do the real work. A refusal
 * through esigi or dialogo() leaves the handler at once, so the steps after it can rely on what
 * was checked.
 */
#include "core/window.h"
#include "prints/data/report_printing.h"
#include "registers/exam/participants.h"
#include "ui/fields.h"
#include "ui/progress.h"

// Both are opened with the exam as their row.
namespace {

class frmExportEsami : public Finestra
{
public:
    frmExportEsami(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : Finestra(sessione, apertura, padre)
    {
        setWindowTitle(u"Esportazione Dati Partecipanti Esame"_s);
        m_file->setMinimumWidth(420);
        disponi(this,
                Colonna{Gruppo{u"Nome del file Excel", Fila{m_file, m_sfoglia}}, Pulsanti{{}, {m_avvio, uscita()}}});
        m_avvio->setDefault(true);
    }

private:
    void sfoglia()
    {
        const QString scelto = dialogo().salvaFile(windowTitle(), m_file->testo(), u"File Excel (*.xls)"_s);
        // A cancelled dialog gives an empty name, and then the one already in the box stays.
        if (!scelto.isEmpty())
            m_file->imposta(scelto);
    }

    void esporta()
    {
        const QString file = percorsoDigitato(m_file->testo());
        // Capitals do not matter: "esame.XLS" passes, "esame.xlsx" is refused before anything is
        // written.
        esigi(file.endsWith(u".xls", Qt::CaseInsensitive), u"Il nome del file non è corretto!"_s, m_sfoglia,
              Icona::Informazione, sessione().edizione.professionisti);
        dialogo().rifiutaFileUfficio(file);
        {
            // The inner block ends the life of attesa before the closing message opens, and also
            // when the export throws.
            const Clessidra attesa;
            Esami::EsportaEsamePartecipanti(db(), int(apertura().riga), file);
        }
        // One export for each opening of the window; after a refusal this line is not reached and
        // the user can try again.
        m_avvio->setEnabled(false);
        m_sfoglia->setEnabled(false);
        dialogo().mostra(u"File %1 generato correttamente."_s.arg(file));
    }

    CampoTesto *m_file = conNome(u"txtFile"_s, new CampoTesto);
    QPushButton *m_sfoglia = pulsante(u"cmdSfoglia"_s, u"S&foglia"_s, [this] { sfoglia(); });
    QPushButton *m_avvio = pulsante(u"cmdAvvio"_s, u"A&vvio"_s, [this] { esporta(); });
};

class frmStampaEsami : public Finestra
{
public:
    frmStampaEsami(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : Finestra(sessione, apertura, padre)
    {
        setWindowTitle(u"Stampa Esami  Abilitazione per Ministero"_s);
        // The hint shows only while the box is empty, and that empty text is what perMinistero
        // receives.
        m_commissione->setPlaceholderText(u"tutte"_s);
        m_commissione->setMinimumWidth(300);
        QPushButton *anteprima = pulsante(u"cmdAnteprima"_s, u"&Anteprima"_s, [this] { stampa(); });
        disponi(this, Colonna{Modulo{{u"&Commissione", m_commissione}}, Pulsanti{{}, {anteprima, uscita()}}});
    }

private:
    void stampa()
    {
        Stampe::stampa(sessione(), Esami::perMinistero(sessione(), int(apertura().riga), m_commissione->testo()),
                       windowTitle(), true, this);
    }

    CampoTesto *m_commissione = conNome(u"txtCommissione"_s, new CampoTesto);
};

// Built at program start. Windows are opened through Catalogo by such names, so callers must use
// the same string.
const Catalogo::Voce<frmExportEsami> esportazione(u"frmExportEsami", Area::Libera);
const Catalogo::Voce<frmStampaEsami> ministero(u"frmStampaEsami", Area::Libera);

} // namespace
