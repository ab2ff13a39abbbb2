// Saves a picture of any window:
//
//   build/tests/picture FINESTRA picture.png [edizione=FALCORIN] [registro=path] [cdMatr=12] [operazione=I]
//   [scheda=1] [premi=optZ3,cmdRicerca] [giro] ...
//
// The window opens as tests/openings says (apertura=1 for its second entry there); the other arguments change that.
// Without a register it gets a small sample.

#include "core/window.h"
#include "openings/openings.h"
#include "platform/values/loose_thread.h"
#include "support/test_screen.h"
#include "ui/style.h"

namespace {

Passaggio passaggio(const QHash<QString, QString> &scelte, Passaggio apertura)
{
    const auto cambia = [&]<class T>(const QString &nome, T &valore) {
        if (scelte.contains(nome))
            valore = QVariant(scelte[nome]).value<T>();
    };
    cambia(u"operazione"_s, apertura.operazione);
    cambia(u"classe"_s, apertura.classe);
    cambia(u"cdMatr"_s, apertura.cdMatr);
    cambia(u"numero"_s, apertura.numero);
    cambia(u"nrAlbo"_s, apertura.nrAlbo);
    cambia(u"riga"_s, apertura.riga);
    cambia(u"titolo"_s, apertura.titolo);
    cambia(u"testo"_s, apertura.testo);
    apertura.elencoSpeciale |= scelte.contains(u"elencoSpeciale"_s);
    return apertura;
}

// The names of the controls in the order in which the Tab key visits them.
QString giro(QWidget *finestra)
{
    QStringList nomi;
    for (QWidget *prossimo = finestra->nextInFocusChain(); prossimo != finestra;
         prossimo = prossimo->nextInFocusChain()) {
        if (prossimo->focusPolicy() & Qt::TabFocus && prossimo->isEnabled() && prossimo->isVisible())
            nomi << prossimo->objectName();
    }
    return nomi.join(u' ');
}

} // namespace

int main(int argc, char **argv)
{
    const QTemporaryDir cartella;
    if (!qEnvironmentVariableIsSet("DISPLAY"))
        qputenv("QT_QPA_PLATFORM", schermoDiProva(cartella.path()).toLocal8Bit());
    QApplication app(argc, argv);
    impostaStile(app, Cartelle::di({}).dati);

    const QStringList argomenti = QApplication::arguments();
    QHash<QString, QString> scelte;
    for (const QString &argomento : argomenti.mid(3))
        scelte.insert(argomento.section(u'=', 0, 0), argomento.section(u'=', 1));
    if (argomenti.size() < 3 || !Catalogo::tutte().contains(argomenti[1])) {
        QStringList nomi;
        for (const auto &[nome, voce] : Catalogo::tutte())
            nomi << nome;
        qInfo().noquote() << "picture FINESTRA file.png [nome=valore ...]\nFinestre:" << nomi.join(u' ');
        return 2;
    }

    Campione prova(scelte.value(u"edizione"_s, u"TESSAVORNE"_s), {}, scelte.value(u"registro"_s));
    if (!prova.db.esiste(u"SELECT 1 FROM ragioniere"_s))
        prova.popola();
    const Apertura apertura = Aperture::di(argomenti[1]).at(scelte.value(u"apertura"_s).toUInt());
    const auto finestra =
        Catalogo::crea(prova.sessione, argomenti[1], passaggio(scelte, apertura.prepara(prova)), nullptr);
    if (!finestra)
        qFatal("%s", qPrintable(prova.dialogo.detti().join(u'\n')));
    finestra->show();
    bool fatta = false;
    QTimer::singleShot(600, &app, [&] {
        QWidget *davanti = QApplication::activeModalWidget();
        (davanti ? davanti : finestra.get())->grab().save(argomenti[2]);
        fatta = true;
        if (davanti)
            davanti->close();
        QApplication::exit(); // a window that would ask before it closes is not asked
    });
    // "scheda=1" turns to the second tab; "premi=a,b" presses buttons or picks menu entries. When one of them opens
    // another window, the picture shows that.
    for (QTabWidget *schede : finestra->findChildren<QTabWidget *>())
        schede->setCurrentIndex(scelte.value(u"scheda"_s).toInt());
    for (const QString &nome : scelte.value(u"premi"_s).split(u',', Qt::SkipEmptyParts)) {
        if (auto *pulsante = finestra->findChild<QAbstractButton *>(nome))
            pulsante->click();
        if (auto *azione = finestra->findChild<QAction *>(nome))
            azione->trigger();
    }
    if (scelte.contains(u"giro"_s))
        qInfo().noquote() << giro(finestra.get());
    return ThreadLiberi::concludi(fatta ? 0 : QApplication::exec());
}
