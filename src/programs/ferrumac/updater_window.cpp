/*
 * Builds the updater's window and runs one replacement in it, with the progress text going to the
 * log. When that ends, the target program is started.
 */
#include "programs/ferrumac/updater_window.h"

#include "platform/process/program.h"
#include "ui/style.h"

frmFerrumac::frmFerrumac(Dialogo &dialogo)
    : FinestraDiServizio(u"frmFerrumac"_s, u"Aggiornamento Programma RAVI"_s, dialogo)
{
    conNome(u"mnuFile"_s, m_menu->addMenu(u"&File"_s))->addAction(azione(u"mnuUscita"_s, u"&Uscita"_s, [this] {
        close();
    }));
    disponi(this, Colonna{conNome(u"Label1"_s, Stile::titolo(u"Aggiornamento Programma Ravi"_s)), m_log,
                          conNome(u"lblNomeApp"_s, new Scritta)});
    layout()->setMenuBar(m_menu);
    resize(520, 300);
}

void frmFerrumac::esegui(const Sostituzione &sostituzione)
{
    show();
    lavora({m_menu}, [&] {
        sostituzione.esegui(dialogo(), [this](const QString &testo) { m_log->aggiungi(testo); });
        dialogo().attendi(std::chrono::seconds(3));
    });
    // The replacement hands back no result, so the program starts even if a step was logged as
    // failed.
    Programma{QFileInfo(sostituzione.destinazione).absoluteFilePath()}.avvia();
}
