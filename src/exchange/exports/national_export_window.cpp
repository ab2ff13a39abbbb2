/*
 * Collects the choice of persons and columns and a base name for the files, and passes them on as
 * one request. Browsing only fills the file field, and the start reads that field, so a typed name
 * counts as much as a picked one. The closing message takes its file names from the same request
 * that named them for writing.
 */
#include "exchange/exports/national_export.h"
#include "exchange/unload/export_window.h"
#include "ui/fields.h"

// Writes the workbooks for the national register, once for each opening.
class frmEsportazioneAlboUnico : public FinestraEsportazione
{
public:
    frmEsportazioneAlboUnico(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void sfoglia();
    void avvia();
    void riferisci(const RaviUnico::Richiesta &richiesta, int anagrafiche);

    // The values "0" and "1" are what avvia compares: 1 restricts the export, anything else takes
    // all states.
    CampoOpzioni *m_stato =
        conNome(u"optStato"_s, new CampoOpzioni({{u"&Tutti"_s, u"0"_s}, {u"&Iscritti e Sospesi"_s, u"1"_s}}));
    CampoOpzioni *m_albo = conNome(
        u"optAlbo"_s, new CampoOpzioni({{u"Professionisti Iscritti all'&Ravi"_s, u"0"_s}, {u"&Praticanti"_s, u"1"_s}}));
    QCheckBox *m_nomi =
        conNome(u"chkCognomeNome"_s, new QCheckBox(u"Inserimento colonne &Cognome e Nome dove non sono previste"_s));
    // ExportazioneAlboUnico gives this same name, txtFile, when it refuses an empty file name, so
    // the two must stay equal.
    QLineEdit *m_file = conNome(u"txtFile"_s, new QLineEdit);
    QPushButton *m_sfoglia = pulsante(u"cmdSfoglia"_s, u"S&foglia"_s, [this] { sfoglia(); });
    QPushButton *m_avvio = pulsante(u"cmdAvvio"_s, u"A&vvio"_s, [this] { avvia(); });
};

static const Catalogo::Voce<frmEsportazioneAlboUnico> voce(u"frmEsportazioneAlboUnico", Area::Export);

frmEsportazioneAlboUnico::frmEsportazioneAlboUnico(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraEsportazione(sessione, apertura, padre)
{
    setWindowTitle(u"Esportazione dati  per Ravi Unico "_s + sessione.edizione.professionisti);
    m_stato->imposta(u"0"_s);
    m_albo->imposta(u"0"_s);
    m_file->setMinimumWidth(50 * fontMetrics().averageCharWidth());
    m_avvio->setDefault(true);
    const Colonna contenuto{
        Fila{Gruppo{u"Selezione Stato", Colonna{m_stato}}, Gruppo{u"Registro", Colonna{m_albo}}},
        m_nomi,
        Gruppo{u"Nome del file ", Fila{m_file, m_sfoglia}},
        Spazio{},
        Pulsanti{{}, {m_avvio, uscita()}},
    };
    disponi(this, contenuto);
}

void frmEsportazioneAlboUnico::sfoglia()
{
    // The choice is a beginning, not a whole file name: the base "albo" leads to
    // "albo_Anagrafiche.xls" and its companions.
    const QString base = dialogo().salvaFile(windowTitle(), m_file->text(), u"Tutti i file (*)"_s);
    if (!base.isEmpty())
        m_file->setText(QDir::toNativeSeparators(base));
}

void frmEsportazioneAlboUnico::avvia()
{
    const RaviUnico::Richiesta richiesta{.base = percorsoDigitato(m_file->text()),
                                         .praticanti = m_albo->valore().toInt() == 1,
                                         .soloIscrittiESospesi = m_stato->valore().toInt() == 1,
                                         .conNomi = m_nomi->isChecked()};
    const auto anagrafiche = conAvanzamento([&](const Scarico::Progresso &progresso) {
        return RaviUnico::ExportazioneAlboUnico(sessione(), richiesta, progresso);
    });
    // Reached only when conAvanzamento returns. If an exception leaves it, for instance over a
    // missing file name, both buttons stay usable and the user can correct the entry and start
    // again.
    m_avvio->setEnabled(false);
    m_sfoglia->setEnabled(false);
    riferisci(richiesta, *anagrafiche);
}

void frmEsportazioneAlboUnico::riferisci(const RaviUnico::Richiesta &richiesta, int anagrafiche)
{
    // The sheet names are written out again here and must equal those of the plans, or the message
    // would name files that do not exist.
    QStringList righe{u"File Anagrafiche"_s, richiesta.file(u"Anagrafiche"_s) + u" generato correttamente. "_s,
                      u" %1 anagrafiche esportate"_s.arg(anagrafiche),
                      u"Titoli studio in "_s + richiesta.file(u"Titoli_Di_Studio"_s)};
    // The same condition adds these two sheets in ExportazioneAlboUnico, so trainees are told of
    // two files and members of four.
    if (!richiesta.praticanti) {
        righe << u"Iscrizioni in "_s + richiesta.file(u"Iscrizioni"_s)
              << u"Altre Abilitazioni in  "_s + richiesta.file(u"AltreAbilitazioni"_s);
    }
    dialogo().mostra(righe.join(u"\n\n"_s), Icona::Informazione,
                     u"Esportazione dati per Ravi Unico "_s + sessione().edizione.professionisti
                         + (richiesta.praticanti ? u" - PRATICANTI"_s : u" - ISCRITTI RAVI"_s));
}
