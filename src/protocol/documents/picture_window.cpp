/*
 * Manages a single picture kept as a JPEG file: it is scanned or loaded, turned, zoomed, printed
 * or removed. Each new picture passes through mostra(), which records whether it differs from the
 * file and enables the commands that need one. A scan is saved straight away, while a loaded or
 * turned picture stays in memory until puoChiudere() asks about it. The view reports its zoom to
 * the box by zoomCambiato(), and cercaScanner() enables the scanner commands once the search is
 * over.
 */
#include "core/window.h"
#include "platform/values/files.h"
#include "protocol/documents/picture_view.h"
#include "protocol/service/scanning.h"
#include "registers/common/people/photos.h"

#include <QPrinter>

// One picture file: scanned or loaded, turned, printed. Takes an ImmagineDaGestire, and comes back confirmed when the
// file has changed.
class frmScan : public Finestra
{
public:
    frmScan(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    using Azione = std::function<void()>;

    bool puoChiudere() override;
    QAction *voce(QMenu *menu, const QString &nome, const QString &testo, const Azione &daFare);
    void menuFile(QMenu *menu);
    void menuPagina(QMenu *menu);
    void menuZoom(QMenu *menu);
    void menuStrumenti(QMenu *menu);
    Elemento barra();
    void applicaZoom();
    void mostraZoom();
    void cercaScanner();
    void lavora(const QString &operazione, const Azione &lavoro);
    void mostra(const QImage &immagine, bool modificata);
    void scansiona();
    void carica();
    void rimuovi();
    void salva();
    bool scegliStampante();
    void stampa();

    // The caller gives the path without its extension, since .jpg is added in any case.
    const QString m_file;
    VistaImmagine *m_vista = conNome(u"imgPagina"_s, new VistaImmagine);
    QComboBox *m_zoom = conNome(u"cmbZoom"_s, new QComboBox);
    QLabel *m_stato = conNome(u"lblStato"_s, new Scritta(u"Pronto"_s));
    QLabel *m_scanner = conNome(u"lblScanner"_s, new Scritta);
    QLabel *m_pagine = conNome(u"lblPagine"_s, new Scritta);
    QPushButton *m_scansiona = pulsante(u"btnScanner"_s, u"Scanner"_s, [this] { scansiona(); });
    QAction *m_interfaccia = nullptr;
    QAction *m_qualita = nullptr;
    // The menus fill these two lists; mostra() switches the first and cercaScanner() the second.
    // An action left out of them stays enabled throughout.
    QList<QAction *> m_conImmagine;
    QList<QAction *> m_conScanner;
    // Created at first use and then kept, so the next print starts from the same printer object.
    std::unique_ptr<QPrinter> m_stampante;
    // True while the picture in view has not been written to m_file.
    bool m_modificata = false;
};

static const Catalogo::Voce<frmScan> voce(u"frmScan", Area::Libera);

frmScan::frmScan(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_file(apertura.dati.come<ImmagineDaGestire>().percorso + u".jpg"_s)
{
    setWindowTitle(u"Immagine - "_s + QFileInfo(m_file).completeBaseName());
    setWindowState(Qt::WindowMaximized);
    disponi(this, Colonna{m_vista, Fila{m_stato, Spazio{}, m_scanner, Spazio{}, m_pagine}, barra()});
    auto *menu = new QMenuBar(this);
    menuFile(menu->addMenu(u"&File"_s));
    menuPagina(menu->addMenu(u"&Pagina"_s));
    menuZoom(menu->addMenu(u"&Zoom"_s));
    menuStrumenti(menu->addMenu(u"&Strumenti"_s));
    layout()->setMenuBar(menu);
    // Has to follow the menus, as does the call after it: both go through the action lists filled
    // there.
    cercaScanner();
    // Sets the empty state first, which remains if the file is missing or can't be read.
    mostra({}, false);
    if (QFileInfo::exists(m_file))
        tenta([this] { mostra(leggiImmagine(m_file), false); });
}

// Without an action it is a tick.
QAction *frmScan::voce(QMenu *menu, const QString &nome, const QString &testo, const Azione &daFare)
{
    // A tick gets a function that does nothing, since its state is read when needed, in
    // scansiona() and salva().
    QAction *nuova = azione(
        nome, testo, daFare ? daFare : [] {});
    nuova->setCheckable(!daFare);
    menu->addAction(nuova);
    return nuova;
}

void frmScan::menuFile(QMenu *menu)
{
    m_conImmagine << voce(menu, u"mnuStampa"_s, u"Stam&pa"_s, [this] { stampa(); });
    voce(menu, u"mnuStampante"_s, u"Impos&ta stampante..."_s, [this] { scegliStampante(); });
    menu->addSeparator();
    m_conScanner << voce(menu, u"mnuScanner"_s, u"Se&leziona scanner..."_s, [this] {
        // Another scanner may have been chosen there, so the label and the commands are brought up
        // to date.
        Catalogo::apri(sessione(), u"frmScanner"_s, {}, this);
        cercaScanner();
    });
    m_conScanner << (m_interfaccia = voce(menu, u"mnuInterfaccia"_s, u"&Visualizza interfaccia scanner"_s, {}));
    m_interfaccia->setChecked(true);
    // Not among the scanner commands: it also affects how a picture loaded from a file is saved,
    // so it has to work without a scanner.
    m_qualita = voce(menu, u"mnuQualita"_s, u"Alta qualità"_s, {});
    m_qualita->setChecked(apertura().dati.come<ImmagineDaGestire>().Qualita);
    menu->addSeparator();
    voce(menu, u"mnuEsci"_s, u"&Esci"_s, [this] { close(); });
}

void frmScan::menuPagina(QMenu *menu)
{
    m_conScanner << voce(menu, u"mnuScansione"_s, u"&Scansione immagine corrente"_s, [this] { scansiona(); });
    m_conScanner.last()->setShortcut(Qt::CTRL | Qt::Key_S);
    voce(menu, u"mnuCarica"_s, u"&Carica immagine da file"_s, [this] { carica(); })->setShortcut(Qt::CTRL | Qt::Key_C);
    m_conImmagine << voce(menu, u"mnuRimuovi"_s, u"Ri&muovi immagine"_s, [this] { rimuovi(); });
    m_conImmagine.last()->setShortcut(Qt::CTRL | Qt::Key_M);
    m_conImmagine << voce(menu, u"mnuProprieta"_s, u"&Proprietà"_s, [this] {
        const QSize misura = m_vista->immagine().size();
        dialogo().mostra(u"Larghezza = %1 pixel\nAltezza = %2 pixel"_s.arg(misura.width()).arg(misura.height()),
                         Icona::Informazione, u"Proprietà immagine"_s);
    });
}

void frmScan::menuZoom(QMenu *menu)
{
    // Disabling the menu's own action closes off the whole submenu while there is no picture.
    m_conImmagine << conNome(u"mnuZoom"_s, menu->menuAction());
    voce(menu, u"mnuZoomAvanti"_s, u"Zoom &avanti"_s, [this] { m_vista->impostaZoom(m_vista->zoom() * 2); });
    voce(menu, u"mnuZoomIndietro"_s, u"Zoom &indietro"_s, [this] { m_vista->impostaZoom(m_vista->zoom() / 2); });
    menu->addSeparator();
    const std::vector<std::pair<QString, int>> fissi{{u"Adatta in al&tezza"_s, VistaImmagine::InAltezza},
                                                     {u"Adatta in &larghezza"_s, VistaImmagine::InLarghezza},
                                                     {u"A&datta"_s, VistaImmagine::Intera},
                                                     {u"&25%"_s, 25},
                                                     {u"&50%"_s, 50},
                                                     {u"&75%"_s, 75},
                                                     {u"&100%"_s, 100},
                                                     {u"2&00%"_s, 200},
                                                     {u"&400%"_s, 400}};
    // The number serves both as the argument of impostaZoom(), percentage or fit code, and as the
    // end of the action's name: mnuZoom25, mnuZoom-1.
    for (const auto &fisso : fissi)
        voce(menu, u"mnuZoom%1"_s.arg(fisso.second), fisso.first,
             [this, fisso] { m_vista->impostaZoom(fisso.second); });
    // Focus given as if by the Tab key selects the text in the box, so typing replaces it.
    voce(menu, u"mnuPersonalizza"_s, u"&Personalizza..."_s, [this] { m_zoom->setFocus(Qt::TabFocusReason); });
}

void frmScan::menuStrumenti(QMenu *menu)
{
    m_conImmagine << conNome(u"mnuStrumenti"_s, menu->menuAction());
    // A positive angle turns clockwise, as Qt's y axis points down; hence -90 for left. The result
    // is marked as modified and not yet saved.
    const auto ruota = [&](const QString &nome, const QString &testo, int gradi) {
        voce(menu, nome, testo, [this, gradi] {
            lavora(u"Rotazione"_s, [&] { mostra(m_vista->immagine().transformed(QTransform().rotate(gradi)), true); });
        });
    };
    ruota(u"mnuSinistra"_s, u"Ruota 90° a &sinistra"_s, -90);
    ruota(u"mnuDestra"_s, u"Ruota 90° a &destra"_s, 90);
    ruota(u"mnuCapovolgi"_s, u"Ruota 180°"_s, 180);
}

Elemento frmScan::barra()
{
    m_scansiona->setToolTip(u"Recupera l'immagine da scanner"_s);
    // Each entry carries its value as data, a percentage or one of the fit codes, so that both
    // kinds go to impostaZoom() alike.
    for (const int percento : {25, 50, 75, 100, 200, 400})
        m_zoom->addItem(QString::number(percento), percento);
    m_zoom->addItem(u"Adatta"_s, VistaImmagine::Intera);
    m_zoom->addItem(u"Altezza"_s, VistaImmagine::InAltezza);
    m_zoom->addItem(u"Larghezza"_s, VistaImmagine::InLarghezza);
    m_zoom->setEditable(true);
    // What is typed is not added to the list, and with no completer a typed 2 isn't filled out to
    // 25.
    m_zoom->setInsertPolicy(QComboBox::NoInsert);
    m_zoom->setCompleter(nullptr);
    // This signal comes from the user's choice alone, so text set by mostraZoom() doesn't set the
    // zoom again.
    quando(m_zoom, &QComboBox::activated, [this](int scelta) {
        m_vista->impostaZoom(m_zoom->itemData(scelta).toInt());
        m_vista->setFocus();
    });
    quandoLascia(m_zoom->lineEdit(), [this] { applicaZoom(); });
    quando(m_vista, &VistaImmagine::zoomCambiato, [this] { mostraZoom(); });
    const Fila zoom{etichetta(u"Zoom %"_s, m_zoom), m_zoom};
    return Pulsanti({m_scansiona, pulsante(u"btnCarica"_s, u"Carica da file"_s, [this] { carica(); }), zoom},
                    {uscita(u"cmdEsci"_s, u"&Esci"_s)});
}

void frmScan::applicaZoom()
{
    // The text is first looked up among the entries, regardless of case, so "adatta" works too.
    // Failing that it is read as an Italian number: "33,5" gives 33.5, and what isn't a number
    // gives 0.
    const int scelta = m_zoom->findText(m_zoom->currentText().trimmed(), Qt::MatchFixedString);
    const double percento = QLocale(QLocale::Italian).toDouble(m_zoom->currentText());
    if (scelta >= 0 || percento > 0)
        m_vista->impostaZoom(scelta >= 0 ? m_zoom->itemData(scelta).toInt() : percento);
    // Puts the true zoom back after unusable input, or after a value that was limited: 5000
    // returns as 3200.
    mostraZoom();
    m_vista->setFocus();
}

void frmScan::mostraZoom()
{
    m_zoom->setEditText(m_vista->immagine().isNull() ? QString()
                                                     : QLocale(QLocale::Italian).toString(m_vista->zoom(), 'f', 2));
}

// The window doesn't wait for the search: most pictures come from a file.
void frmScan::cercaScanner()
{
    if (!Scanner::giaCercati()) {
        m_scanner->setText(u"Ricerca dello scanner..."_s);
        // Looks again every 100 ms until the search is done; with the window as context, the call
        // is dropped if the window is destroyed meanwhile.
        return QTimer::singleShot(100, this, [this] { cercaScanner(); });
    }
    std::optional<Scanner::Dispositivo> scanner;
    // A failure leaves the optional empty, which is treated like having no scanner.
    tenta([&] { scanner = Protocollo::scannerCorrente(); });
    m_scanner->setText(scanner ? scanner->descrizione : u"Scanner assente"_s);
    m_scansiona->setEnabled(scanner.has_value());
    for (QAction *comando : std::as_const(m_conScanner))
        comando->setEnabled(scanner.has_value());
}

void frmScan::lavora(const QString &operazione, const Azione &lavoro)
{
    m_stato->setText(operazione);
    // The work that follows holds up the event loop, so without painting at once the text would
    // not be seen.
    m_stato->repaint();
    // Restores the text on every way out, also when the work throws.
    const auto pronto = qScopeGuard([this] { m_stato->setText(u"Pronto"_s); });
    lavoro();
}

void frmScan::mostra(const QImage &immagine, bool modificata)
{
    m_vista->mostra(immagine);
    m_modificata = modificata;
    m_pagine->setText(immagine.isNull() ? u"Documento vuoto"_s : u"1 Pagina"_s);
    m_zoom->setEnabled(!immagine.isNull());
    for (QAction *comando : std::as_const(m_conImmagine))
        comando->setEnabled(!immagine.isNull());
}

void frmScan::scansiona()
{
    // These are the values used when the interface is not shown; otherwise they are what the
    // dialog starts from.
    Scanner::Opzioni opzioni{.risoluzione = m_qualita->isChecked() ? 300 : 200};
    if (m_interfaccia->isChecked()) {
        opzioni = Protocollo::chiediOpzioni(sessione(), opzioni, this);
        cercaScanner();
    }
    // Without a page, the picture in view and its file stay as they were.
    if (const auto immagine = Protocollo::scansionaPagina(opzioni)) {
        mostra(*immagine, true);
        // Follows mostra(), because it writes what the view holds. If writing fails, the picture
        // is still marked as modified and closing will ask about it.
        salva();
    }
}

void frmScan::carica()
{
    const QString file = dialogo().apriFile(u"Carica immagine da file"_s, {},
                                            u"Immagine JPEG (*.jpg *.jpeg);;Immagine TIFF (*.tif *.tiff);;"
                                            "Immagine bitmap (*.bmp);;Immagine GIF (*.gif)"_s);
    esigi(QFileInfo(file).isFile(), u"Percorso non specificato oppure non raggiungibile.\nCarica immagine da file"_s);
    lavora(u"Caricamento immagine"_s, [&] { mostra(leggiImmagine(file), true); });
}

void frmScan::rimuovi()
{
    // With no file yet there is just the view to empty, and the caller isn't told of a change.
    if (QFileInfo::exists(m_file)) {
        eliminaFile(m_file);
        m_esito.confermato = true;
    }
    // Not marked as modified: there is nothing left to save, so closing asks no question.
    mostra({}, false);
}

void frmScan::salva()
{
    // The tick is read at the moment of saving, so changing it after loading a picture still
    // counts.
    lavora(u"Salvattaggio immagine"_s,
           [this] { scriviFile(m_file, Protocollo::comeJpeg(m_vista->immagine(), m_qualita->isChecked() ? 98 : 85)); });
    // Reached only when the file has been written; an exception leaves both flags as they were.
    m_modificata = false;
    m_esito.confermato = true;
}

bool frmScan::puoChiudere()
{
    if (!m_modificata)
        return true;
    const Risposta risposta =
        dialogo().domanda(u"L'immagine è stata modificata.\nVuoi salvare le modifiche?"_s, u"Salvataggio immagine"_s,
                          {Risposta::Si, Risposta::No, Risposta::Annulla}, Icona::Avviso);
    // No closes and drops the changes. Yes closes only if saving succeeds, and Annulla fails both
    // tests, so the window stays open.
    return risposta == Risposta::No || (risposta == Risposta::Si && tenta([this] { salva(); }));
}

bool frmScan::scegliStampante()
{
    if (!m_stampante)
        m_stampante = dialogo().apriStampante();
    return dialogo().scegliStampante(*m_stampante, 1);
}

void frmScan::stampa()
{
    // The printer is asked for at each print, and giving up there ends the command.
    proseguiSe(scegliStampante());
    m_stampante->setDocName(QFileInfo(m_file).completeBaseName());
    QPainter foglio;
    esigi(foglio.begin(m_stampante.get()), u"Impossibile avviare la stampa."_s);
    const QImage &immagine = m_vista->immagine();
    // Scaled to the largest size that fits the page without distortion, from its top left corner:
    // 1000 x 2000 on a page of 2000 x 3000 is drawn as 1500 x 3000. A small picture is enlarged in
    // the same way.
    foglio.drawImage(QRect({}, immagine.size().scaled(foglio.viewport().size(), Qt::KeepAspectRatio)), immagine);
}
