/*
 * Opens a window in each edition that its openings admit, presses what can be pressed and lists
 * what goes wrong. esamina() looks at the fresh window, lets separate visits modify, confirm and
 * press the button for Enter, and last has premeTutto() work through the controls, as
 * administrator and then perhaps as reader. Findings meet in annota(), which keeps one entry per
 * text. m_premuti carries the keys already queued from edition to edition; the once-only checks
 * run while the administrator's set is empty, so they must come before premeTutto().
 */
#include "catalogue/inspection.h"

#include "catalogue/manners.h"
#include "catalogue/samples.h"
#include "core/editor.h"
#include "support/controls.h"
#include "ui/enter_key.h"
#include "ui/grid.h"

namespace {

// A screen of 1366 x 768, less the title bar and the frame.
constexpr QSize schermo(1350, 722);

// What says that a record was saved, not what it holds.
const QRegularExpression timbri(u"^(fl_web|fl_albo_unico|dt_aggiornamento|dt_modifica.*)$"_s);

// Where what the user sees as one form is kept in several rows.
const QStringList aPiuRighe{u"VekGenerali"_s, u"enti_dest"_s};

constexpr int profondita = 6; // presses in a row that are followed

std::vector<Maschera *> maschere(const Visita &visita)
{
    const auto *finestra = dynamic_cast<Finestra *>(visita.pilota.value().finestra());
    return finestra ? finestra->maschere() : std::vector<Maschera *>();
}

// With each editor of the window that has a record to modify.
void modificaEConferma(Visita &visita, const std::function<void()> &intanto)
{
    auto *finestra = static_cast<Finestra *>(visita.pilota->finestra());
    for (Maschera *maschera : maschere(visita)) {
        const auto prova = [&](void (Maschera::*azione)()) {
            visita.agisci([&] { finestra->tenta([&] { (maschera->*azione)(); }); });
        };
        // An editor that is already writing is left as it is. One that isn't in Modifica
        // afterwards has nothing to confirm here.
        if (!maschera->scrive())
            prova(&Maschera::modifica);
        if (maschera->modo() != Modo::Modifica)
            continue;
        intanto();
        prova(&Maschera::conferma);
        if (maschera->scrive()) // refused, which loses nothing
            prova(&Maschera::annulla);
    }
}

// The first box for a name or some other long text gets one more letter.
void cambiaUnTesto(const Visita &visita)
{
    for (QObject *controllo : Controlli::tutti(visita.pilota->finestra())) {
        auto *casella = dynamic_cast<CampoTesto *>(controllo);
        if (casella && casella->maxLength() > 20 && Controlli::impedimento(casella).isEmpty())
            return casella->setText(casella->text() + u'A');
    }
}

// Decides whether premiComunque() has something to act on: an action that is no separator and
// opens no submenu, a button without a menu or default action, a list with at least one row, or a
// combo box. A header is an item view to Qt as well, so it is ruled out by name.
bool premibile(const QObject *controllo)
{
    if (const auto *voce = qobject_cast<const QAction *>(controllo))
        return !voce->isSeparator() && !voce->menu<QMenu *>() && Controlli::impedimento(voce).isEmpty();
    const auto *pulsante = qobject_cast<const QPushButton *>(controllo);
    const auto *strumento = qobject_cast<const QToolButton *>(controllo);
    if ((pulsante && pulsante->menu()) || (strumento && (strumento->menu() || strumento->defaultAction())))
        return false; // their entries are pressed
    const auto *elenco = qobject_cast<const QAbstractItemView *>(controllo);
    const bool conRighe =
        elenco && !elenco->inherits("QHeaderView") && elenco->model() && elenco->model()->rowCount() > 0;
    return (conRighe || controllo->inherits("QAbstractButton") || controllo->inherits("QComboBox"))
           && Controlli::impedimento(controllo).isEmpty();
}

// A list takes its next entry, a grid a double click.
void premiComunque(QObject *controllo)
{
    Controlli::portaInVista(qobject_cast<QWidget *>(controllo));
    // premibile() admits nothing outside these four kinds, so the last cast finds a combo box. Its
    // next entry wraps round: with three entries index 2 goes to 0, and so does -1, when nothing
    // is chosen.
    if (auto *voce = qobject_cast<QAction *>(controllo))
        voce->trigger();
    else if (auto *pulsante = qobject_cast<QAbstractButton *>(controllo))
        pulsante->click();
    else if (auto *elenco = qobject_cast<QAbstractItemView *>(controllo))
        Controlli::apri(elenco, elenco->model()->index(0, 0));
    else if (auto *lista = qobject_cast<QComboBox *>(controllo); lista->count() > 0)
        Controlli::scegli(lista, (lista->currentIndex() + 1) % lista->count());
}

// What the user can press now, each under a key that it has again when the window is opened anew.
std::vector<std::pair<QString, QObject *>> premibili(const Visita &visita)
{
    std::vector<std::pair<QString, QObject *>> trovati;
    if (!visita.pilota || !visita.pilota->aperta())
        return trovati;
    for (QObject *controllo : Controlli::tutti(visita.pilota->finestra())) {
        if (!premibile(controllo))
            continue;
        // A control without a name gets a key from its parent, class and text, such as barra
        // QPushButton "Apri". premeTutto() keeps keys, not pointers, since a control may be gone
        // after the next press. Controls with equal keys count as one, and premi() takes the
        // first.
        QString chiave = controllo->objectName();
        if (chiave.isEmpty())
            chiave = u"%1 %2 \"%3\""_s.arg(controllo->parent()->objectName(),
                                           QLatin1String(controllo->metaObject()->className()),
                                           controllo->property("text").toString());
        trovati.emplace_back(chiave, controllo);
    }
    return trovati;
}

} // namespace

QStringList Ispezione::difetti(const QString &finestra, const QString &campioni)
{
    Ispezione ispezione;
    for (const Apertura &apertura : Aperture::di(finestra)) {
        // Forgotten for each opening, as the same key may lead elsewhere there, but kept through
        // the editions inside it.
        ispezione.m_premuti = {};
        for (const Edizione &edizione : Campioni::edizioni()) {
            if (!apertura.eccezioni.edizioni.isEmpty() && !apertura.eccezioni.edizioni.contains(edizione.codice))
                continue;
            const Visita::Caso caso{apertura, edizione.codice, Campioni::percorso(campioni, edizione.codice)};
            try {
                ispezione.esamina(caso, Campioni::percorso(campioni, edizione.codice, true));
            } catch (const std::exception &errore) {
                ispezione.annota(caso, QString::fromUtf8(errore.what()));
            }
        }
    }
    return ispezione.m_difetti.values();
}

bool Ispezione::lettereGrandi()
{
    return QApplication::primaryScreen()->logicalDotsPerInch() > 100;
}

QStringList Ispezione::aLettereGrandi(const QString &finestra, const QString &campioni)
{
    Ispezione ispezione;
    for (const Apertura &apertura : Aperture::di(finestra)) {
        const QStringList sole = apertura.eccezioni.edizioni;
        const QString edizione = sole.isEmpty() ? u"DORVALIS"_s : sole.first(); // its record is the widest
        const QString campione = Campioni::percorso(campioni, edizione);
        if (!QFileInfo::exists(campione)) // only other editions were asked for
            continue;
        Visita visita({apertura, edizione, campione}, Visita::Amministratore);
        if (!visita.pilota || !visita.pilota->finestra())
            continue;
        ispezione.staSulloSchermo(visita);
        if (auto *ricerca = visita.pilota->finestra()->findChild<QPushButton *>(u"cmdRicerca"_s)) {
            visita.agisci([ricerca] { ricerca->click(); }); // more buttons come with the list
            ispezione.staSulloSchermo(visita);
        }
    }
    return ispezione.m_difetti.values();
}

void Ispezione::esamina(const Visita::Caso &caso, const QString &inDisordine)
{
    // The checks between siApre() and premeTutto() open visits of their own, so this window
    // reaches premeTutto() without their edits.
    auto visita = std::make_unique<Visita>(caso, Visita::Amministratore);
    siApre(*visita);
    if (!caso.apertura.eccezioni.atto && !maschere(*visita).empty()) {
        conserva(caso);
        conserva({caso.apertura, caso.edizione, inDisordine});
        if (m_premuti[Visita::Amministratore].isEmpty() && !caso.apertura.eccezioni.senzaFlagWeb) // in one edition
            segnaPerIlWeb(caso);
    }
    if (m_premuti[Visita::Amministratore].isEmpty())
        invioInnocuo(caso);
    // The reader's turn comes only when this edition offered the administrator a key not yet
    // queued. An edition that merely repeats earlier controls is done here.
    if (premeTutto(std::move(visita)))
        premeTutto(std::make_unique<Visita>(caso, Visita::Lettore));
}

void Ispezione::annota(const Visita::Caso &caso, const QString &difetto)
{
    // The key leaves out the edition, so the same fault in two editions gives one entry, marked
    // with the one that came first. simplified() puts a text of several lines on one.
    if (!m_difetti.contains(difetto))
        m_difetti[difetto] = u"%1 [%2]"_s.arg(difetto.simplified(), caso.edizione);
}

void Ispezione::siApre(Visita &visita)
{
    QWidget *finestra = visita.pilota.value().finestra();
    if (!finestra)
        return annota(visita.caso, u"rinuncia ad aprirsi: dalle ciò che le serve in tests/openings"_s);
    if (finestra->windowTitle().isEmpty())
        annota(visita.caso, u"non ha un titolo"_s);
    staSulloSchermo(visita);
    visita.agisci([&] {
        for (const QString &difetto : Maniere::difetti(finestra))
            annota(visita.caso, difetto);
    });
}

void Ispezione::staSulloSchermo(const Visita &visita)
{
    const QWidget *finestra = visita.pilota->finestra();
    // The size of a maximized window is that of the screen, so only its minimum counts: QSize() is
    // -1 x -1 and gives way to the hint. For 1400 x 600, boundedTo() yields 1350 x 600, which
    // differs, and the window is reported.
    const QSize misura = (finestra->isMaximized() ? QSize() : finestra->size()).expandedTo(finestra->minimumSizeHint());
    if (misura.boundedTo(schermo) != misura)
        annota(visita.caso, u"misura %1 x %2 e non sta nello schermo"_s.arg(misura.width()).arg(misura.height()));
    if (!lettereGrandi() && finestra->property("stretta").toBool())
        annota(visita.caso, u"sta nello schermo solo perché scorre o va a capo"_s);
    const auto *scorre = finestra->findChild<QScrollArea *>(u"parteScorrevole"_s);
    if (scorre && scorre->widget()->minimumSizeHint().width() > scorre->viewport()->width())
        annota(visita.caso, u"ha pulsanti e campi che si vedono solo scorrendo di lato"_s);
}

void Ispezione::conserva(const Visita::Caso &caso)
{
    Visita visita(caso, Visita::Amministratore);
    visita.dialogo.acconsente = true;
    // Read and dropped, so that what the opening wrote isn't blamed on the confirmation.
    visita.vedetta->cambi();
    modificaEConferma(visita, [&] {
        if (!visita.tieneUnBlocco())
            annota(caso, u"modifica senza bloccare il record"_s);
    });
    for (const Vedetta::Cambio &cambio : visita.vedetta->cambi()) {
        // Added rows pass, and so do stamps: dt_modifica_utente would match timbri, while
        // dt_nascita would not and is reported unless the opening excepts it.
        if (cambio.tipo != Vedetta::Cambio::Aggiunta && !timbri.match(cambio.colonna).hasMatch()
            && !caso.apertura.eccezioni.timbri.contains(cambio.colonna))
            annota(caso, u"confermata senza modifiche cambia "_s + cambio.descrizione);
    }
    for (const QString &guasto : visita.dialogo.guasti)
        annota(caso, u"modificando e confermando segnala: "_s + guasto);
}

void Ispezione::segnaPerIlWeb(const Visita::Caso &caso)
{
    Visita visita(caso, Visita::Amministratore);
    visita.dialogo.acconsente = true;
    // With the flag at 0 first, setting it shows up as a change; a flag already at 1 would leave
    // no trace. This must precede the cambi() call, or the UPDATE itself would be counted.
    visita.prova.db.eseguiTutti(u"UPDATE ragioniere SET fl_web = 0; UPDATE praticante SET fl_web = 0"_s);
    visita.vedetta->cambi();
    modificaEConferma(visita, [&] { cambiaUnTesto(visita); });
    const std::vector<Vedetta::Cambio> cambi = visita.vedetta->cambi();
    for (const QString &tabella : {u"ragioniere"_s, u"praticante"_s}) {
        QStringList colonne;
        for (const Vedetta::Cambio &cambio : cambi) {
            if (cambio.tabella == tabella && cambio.tipo == Vedetta::Cambio::Cambiata)
                colonne << cambio.colonna;
        }
        // Judged by table, not by row: cognome together with fl_web passes, cognome alone gives a
        // finding that names ragioniere.cognome. A table without changes is passed over.
        if (!colonne.isEmpty() && !colonne.contains(u"fl_web"))
            annota(caso, u"cambia %1.%2 senza segnarlo per il web"_s.arg(tabella, colonne.first()));
    }
}

// With everything marked in its lists, and no to every question.
void Ispezione::invioInnocuo(const Visita::Caso &caso)
{
    Visita visita(caso, Visita::Amministratore);
    visita.dialogo.acconsente = false;
    QWidget *finestra = visita.pilota->finestra();
    if (!finestra)
        return;
    // Marking the lists makes the worst case: a button that acts on the marked rows now has all of
    // them.
    visita.agisci([&] {
        for (Griglia *griglia : finestra->findChildren<Griglia *>()) {
            if (griglia->isVisible() && griglia->modello()->segnabile())
                griglia->modello()->segnaTutte(true);
            else if (griglia->isVisible() && griglia->selectionMode() == QAbstractItemView::MultiSelection)
                griglia->selectAll();
        }
    });
    // With no control focused, the button found next doesn't depend on where the opening left the
    // focus.
    if (finestra->focusWidget())
        finestra->focusWidget()->clearFocus();
    QPushButton *blu = TastoInvio::pulsante(finestra);
    if (!blu || caso.apertura.eccezioni.daNonPremere.contains(blu->objectName()))
        return;
    visita.vedetta->cambi();
    visita.agisci([blu] { blu->click(); });
    QMap<QString, int> righe;
    for (const Vedetta::Cambio &cambio : visita.vedetta->cambi()) {
        if (aPiuRighe.contains(cambio.tabella))
            continue;
        // One row may be written in several columns, as each column has its own count; a second
        // change in the same column means a second row. Two rows with a new stato bring its count
        // to 2 and are reported. A deletion is reported at the first.
        if (++righe[cambio.tabella + u'.' + cambio.colonna] > 1 || cambio.tipo == Vedetta::Cambio::Tolta)
            annota(caso, u"Invio, senza chiedere, cancella o scrive più righe di "_s + cambio.tabella);
    }
}

// Depth first, so that what a press brings into sight is tried at once. Where that has gone again, the window is opened
// anew and the way to it repeated.
bool Ispezione::premeTutto(std::unique_ptr<Visita> visita)
{
    // Copies, because visita is reset below and these are still needed to open the next one.
    const Visita::Caso caso = visita->caso;
    const Visita::Chi chi = visita->chi;
    std::vector<QStringList> strade;
    // Queues each key not met before, marking it now rather than when pressed, so it is queued
    // only once. The list is taken backwards because strade is a stack: of A, B and C, A is
    // pressed first, and what A reveals goes before B. A way of six presses isn't lengthened.
    const auto scopri = [&](const QStringList &strada) {
        const auto controlli = premibili(*visita);
        for (const auto &[chiave, controllo] : controlli | std::views::reverse) {
            if (!m_premuti[chi].contains(chiave) && !caso.apertura.eccezioni.daNonPremere.contains(chiave)
                && strada.size() < profondita) {
                m_premuti[chi] << chiave;
                strade.push_back(strada + QStringList{chiave});
            }
        }
    };
    controlla(*visita, u"aprendosi"_s);
    scopri({});
    const bool novita = !strade.empty();
    while (!strade.empty()) {
        const QStringList strada = strade.back();
        strade.pop_back();
        // The press is tried on the window as the previous ones left it. On failure the old visit
        // is ended before the new one is built; assignment alone would have both alive at once. A
        // step that can't be found again is skipped and the rest of the way still tried.
        if (!premi(*visita, strada.last())) {
            visita.reset();
            visita = std::make_unique<Visita>(caso, chi);
            for (const QString &passo : strada)
                premi(*visita, passo);
        }
        scopri(strada);
    }
    return novita;
}

bool Ispezione::premi(Visita &visita, const QString &chiave)
{
    const auto controlli = premibili(visita);
    const auto trovato = std::ranges::find(controlli, chiave, &std::pair<QString, QObject *>::first);
    if (trovato == controlli.end())
        return false;
    if (qEnvironmentVariableIsSet("RACCONTA"))
        qInfo().noquote() << visita.caso.edizione << visita.prova.sessione.utente.codice << chiave;
    visita.agisci([&] { premiComunque(trovato->second); });
    controlla(visita, chiave);
    return true;
}

void Ispezione::controlla(Visita &visita, const QString &dopo)
{
    // exchange() empties the lists, so a message is charged to the press that brought it and not
    // again to the next.
    for (const QString &guasto : std::exchange(visita.dialogo.guasti, {}) + std::exchange(visita.dialogo.errori, {}))
        annota(visita.caso, u"%1 segnala: %2"_s.arg(dopo, guasto));
    for (const QString &controllo : std::exchange(visita.lampi.visti, {}))
        annota(visita.caso, u"%1 mostra per un attimo come finestra %2"_s.arg(dopo, controllo));
    for (const QString &file : visita.dialogo.sostituiti())
        annota(visita.caso, u"%1 sostituisce %2, che è dell'ufficio"_s.arg(dopo, file));
    for (const QString &file : visita.dialogo.illeggibili())
        annota(visita.caso, u"%1 salva un foglio che LibreOffice non apre: %2"_s.arg(dopo, file));
    for (const Riga &file : visita.prova.db.righe(
             u"SELECT file FROM pragma_database_list WHERE name NOT IN ('main', 'temp', 'locale', 'coda')"_s))
        annota(visita.caso, u"%1 fa partecipare %2 ai salvataggi del registro"_s.arg(dopo, file.testo(0)));
    // The press may have closed the window; what it wrote is still checked below.
    if (visita.pilota && visita.pilota->aperta()) {
        staSulloSchermo(visita);
        for (const QString &difetto : Maniere::tastiDoppi(visita.pilota->finestra()))
            annota(visita.caso, difetto);
    }
    if (visita.chi != Visita::Lettore)
        return;
    for (const Vedetta::Cambio &cambio : visita.vedetta->cambi()) {
        const QString dove = cambio.colonna.isEmpty() ? cambio.tabella : cambio.tabella + u'.' + cambio.colonna;
        const QStringList ammesse = visita.caso.apertura.eccezioni.scritteDaTutti;
        // An exception may name a whole table or one column: ragioniere admits any change to it,
        // ragioniere.note that column alone.
        if (!ammesse.contains(cambio.tabella) && !ammesse.contains(dove))
            annota(visita.caso, u"%1 lascia scrivere %2 a chi può solo leggere"_s.arg(dopo, dove));
    }
}
