// Works the program's windows by name, as text scripts say; year.txt is one.
//
//   build/tests/test_play DORVALIS /tmp/year script.txt ...
//
// The folder gets the papers, the pictures and a small sample register of 16/03/2026, with which the next run goes on.
// The program tells what it does, what the windows say and what the papers read. What can't be done, or isn't as the
// script expects, is marked with !!!, and the script goes on.
//
// A line begins with a word; the lines indented under "finestra", "apre" and "solo" belong to it:
//
//   nuovo                   an empty register, whatever the folder had
//   giorno 16/03/2026       the program starts on that morning: before any window
//   finestra ES             the window of that entry of the main menu (shell/menu.cpp), or any by its name
//                           (core/window_names.cpp): frmStampa3 operazione=0
//   apre frm01              the next action opens this window over the present one; unannounced, that is an error
//   premi BUTTON            so do scrivi, scegli, spunta, segna, vaiA, apriRiga, chiudi: see support/driver.h; a row is
//                           told by some of its words
//   spunta BOX no           takes its tick away
//   risponde No             to the next question, else its default answer; Si, No, Ok or Annulla
//   digita mav.txt          into the next text box or file dialog, else what it proposes
//   mostra [CONTROL]        what the window shows, or one of its controls, and what that offers
//   foto scheda             saves a picture of the window as scheda.png
//   anteprima albo          saves the report on the screen as albo.pdf, reads it and closes it
//   legge mav.txt           reads a file of the folder
//   dice ROSSI ... 300,00   the last action has shown this: in a message, on paper or in a list, on one line
//   tace CARUSO             ... and not this
//   solo DORVALIS FALCORIN  only in these editions
//   posta                   mail goes to a server that delivers nothing; from the second time on: what it has got
//   banca IN OUT ROSSI      the bank's answer to a file of MAV orders: everybody has paid, but not ROSSI
//
// OUT/ stands for the folder.
#include "platform/values/loose_thread.h"
#include "play/player.h"
#include "support/test_screen.h"
#include "support/workstation.h"
#include "ui/style.h"

#include <QLoggingCategory>

#include <iostream>

int main(int argc, char **argv)
{
    const QTemporaryDir postazione;
    preparaPostazione(postazione.path());
    qputenv("QT_QPA_PLATFORM", schermoDiProva(postazione.path()).toLocal8Bit());
    QLoggingCategory::setFilterRules(u"default.warning=false"_s); // nobody sees what that screen can't do
    QApplication app(argc, argv);
    impostaStile(app, Cartelle::di({}).dati);

    const QStringList argomenti = QApplication::arguments();
    if (argomenti.size() < 4 || Edizione::trova(argomenti[1]).codice != argomenti[1]) {
        std::cerr << "test_play EDIZIONE CARTELLA COPIONE...\n";
        return 2;
    }
    const QString cartella = QDir(argomenti[2]).absolutePath() + u'/';
    creaCartella(cartella);
    Esecutore esecutore(argomenti[1], cartella);
    Pilota nessuna;
    for (const QString &copione : argomenti.mid(3))
        esecutore.esegui(nessuna, leggiCopione(copione, cartella));
    std::cout << "Righe non riuscite: " << esecutore.errori() << std::endl;
    return ThreadLiberi::concludi(esecutore.errori() > 0);
}
