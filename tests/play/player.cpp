/*
 * Runs parsed script lines against the program's windows. The first word of a line picks a
 * function from one of two tables: actions, which start with a blank memory of what was shown, and
 * accompaniments, which leave that memory alone and so can check it or prepare answers. Windows
 * need a register opened by "giorno", and lines nested under a window run on the driver made for
 * it. A line that fails is printed and counted, and the script goes on with the next one.
 */
#include "play/player.h"

#include "core/empty_register.h"
#include "core/new_register.h"
#include "platform/mail/message.h"
#include "registers/procedures/status_upkeep.h"
#include "shell/menu.h"
#include "support/bank_answer.h"
#include "support/controls.h"
#include "support/sample_file.h"
#include "ui/grid.h"
#include "ui/report_preview.h"

#include <iostream>

namespace {

// The cells that the user sees.
QStringList righeDi(const QAbstractItemView *elenco)
{
    // Null for a view of another type, and then all columns of the model are taken.
    const auto *griglia = qobject_cast<const Griglia *>(elenco);
    const QAbstractItemModel &modello = *elenco->model();
    QList<int> colonne = griglia ? griglia->colonneInVista() : QList<int>();
    for (int colonna = 0; !griglia && colonna < modello.columnCount(); ++colonna)
        colonne << colonna;
    QStringList righe;
    for (int riga = 0; riga < modello.rowCount(); ++riga) {
        QStringList celle;
        for (const int colonna : colonne)
            celle << modello.index(riga, colonna).data().toString().simplified();
        righe << celle.join(u" | "_s);
    }
    return righe;
}

// Counts rows from 0, so "segna elenco 2" gives the third row, while "segna elenco ROSSI" gives
// the first row in which that word stands whole, even if later rows have it too.
int rigaDi(Pilota &pilota, const Battuta &battuta)
{
    const QString voluta = battuta.resto();
    const QStringList righe = righeDi(pilota.trova<QAbstractItemView>(battuta.nome()));
    bool numero = false;
    // A number beyond the list is sought as text: with 10 rows, 2025 becomes a word to find in a
    // row instead of a position.
    if (const int posto = voluta.toInt(&numero); numero && posto < righe.size())
        return posto;
    const auto trovata =
        std::ranges::find_if(righe, [&](const QString &riga) { return Segretaria::siLegge(riga, voluta); });
    if (trovata == righe.end())
        throw Errore(u"nessuna riga dice \"%1\": %2"_s.arg(voluta, righe.join(u"; "_s)));
    return int(trovata - righe.begin());
}

QObjectList inVista(const Pilota &pilota, const QString &nome)
{
    QObjectList controlli = Controlli::tutti(pilota.finestra());
    // An empty name keeps the controls of any name. Names with "qt_" are those that Qt gives to
    // its own inner widgets, which a script has no use for.
    controlli.removeIf([&nome](const QObject *controllo) {
        const QString suo = controllo->objectName();
        return suo.isEmpty() || suo.startsWith(u"qt_") || (!nome.isEmpty() && nome != suo)
               || !Controlli::visibile(controllo);
    });
    return controlli;
}

// That of an entry of the main menu, or any by its name.
VoceMenu voceDi(const Battuta &battuta)
{
    std::vector<VoceMenu> voci = MenuPrincipale::barra();
    for (const Menu &menu : MenuPrincipale::menu())
        voci.insert(voci.end(), menu.voci.begin(), menu.voci.end());
    // The first entry of that name wins, and those of the bar come before those of the menus.
    const auto voce = std::ranges::find(voci, battuta.nome(), &VoceMenu::nome);
    if (voce != voci.end())
        return *voce;
    if (!Catalogo::tutte().contains(battuta.nome()))
        throw Errore(u"non c'è una finestra con questo nome"_s);
    // What follows the first "=" is the operation: "finestra Quote op=nuova" gives "nuova", and
    // without "=" it stays empty.
    return {.finestra = battuta.nome(), .apertura = {.operazione = battuta.resto().section(u'=', 1)}};
}

} // namespace

Esecutore::Esecutore(const QString &edizione, const QString &cartella)
    : m_edizione(edizione),
      m_cartella(cartella),
      m_fileRegistro(cartella + u"registro/Db/Kestrova.mdb"_s),
      m_segretaria(cartella)
{
}

const std::map<QString, Esecutore::Parola> &Esecutore::azioni()
{
    using E = Esecutore;
    using P = Pilota;
    using B = Battuta;
    // Built once, at the first call. The lambdas capture nothing, which lets them convert to the
    // plain function pointer Parola; whatever they need must come through their three parameters.
    static const std::map<QString, Parola> azioni{
        {u"nuovo"_s, [](E &e, P &, const B &) { e.nuovo(); }},
        {u"giorno"_s, [](E &e, P &, const B &b) { e.giorno(dataDaTesto(b.nome())); }},
        {u"finestra"_s, [](E &e, P &, const B &b) { e.finestra(b); }},
        {u"premi"_s, [](E &, P &p, const B &b) { p.premi(b.nome()); }},
        {u"scrivi"_s, [](E &, P &p, const B &b) { p.scrivi(b.nome(), b.resto()); }},
        {u"scegli"_s, [](E &, P &p, const B &b) { p.scegli(b.nome(), b.resto()); }},
        {u"spunta"_s, [](E &, P &p, const B &b) { p.spunta(b.nome(), b.resto() != u"no"); }},
        {u"segna"_s, [](E &, P &p, const B &b) { p.segna(b.nome(), rigaDi(p, b)); }},
        {u"vaiA"_s, [](E &, P &p, const B &b) { p.vaiA(b.nome(), rigaDi(p, b)); }},
        {u"apriRiga"_s, [](E &, P &p, const B &b) { p.apriRiga(b.nome(), rigaDi(p, b)); }},
        {u"chiudi"_s, [](E &, P &p, const B &) { p.chiudi(); }},
        {u"mostra"_s, [](E &e, P &p, const B &b) { e.mostra(p, b.nome()); }},
        {u"foto"_s, [](E &e, P &p, const B &b) { p.finestra()->grab().save(e.m_cartella + b.nome() + u".png"_s); }},
        {u"anteprima"_s, [](E &e, P &, const B &b) { e.anteprima(b.nome()); }},
        {u"legge"_s, [](E &e, P &, const B &b) { e.m_segretaria.legge(b.nome()); }},
        {u"posta"_s, [](E &e, P &, const B &) { e.posta(); }},
        {u"banca"_s, [](E &e, P &, const B &b) { e.banca(b.nome(), b.parole.value(2), b.resto(3)); }},
    };
    return azioni;
}

const std::map<QString, Esecutore::Parola> &Esecutore::contorni()
{
    using E = Esecutore;
    using P = Pilota;
    using B = Battuta;
    // "apre" has to stand before the action that opens the window, as it just leaves a callback
    // with the driver. The callback holds its own copy of the line, nested lines included, and so
    // does not depend on how long the parsed script lives.
    static const std::map<QString, Parola> contorni{
        {u"apre"_s,
         [](E &e, P &p, const B &b) { p.quandoSiApre(b.nome(), [&e, b](P &aperta) { e.esegui(aperta, b.dentro); }); }},
        {u"risponde"_s, [](E &e, P &, const B &b) { e.risponde(b.nome()); }},
        {u"digita"_s, [](E &e, P &, const B &b) { e.m_segretaria.digita(b.resto(1)); }},
        {u"dice"_s, [](E &e, P &, const B &b) { e.verifica(b, true); }},
        {u"tace"_s, [](E &e, P &, const B &b) { e.verifica(b, false); }},
        {u"solo"_s,
         [](E &e, P &p, const B &b) {
             if (e.riguarda(b.parole.mid(1)))
                 e.esegui(p, b.dentro);
         }},
    };
    return contorni;
}

void Esecutore::esegui(Pilota &pilota, const std::vector<Battuta> &battute)
{
    for (const Battuta &battuta : battute) {
        std::cout << battuta.luogo.toStdString() << "  " << battuta.testo.toStdString() << std::endl;
        // Nested lines go through this same loop and are caught there, so an error inside a window
        // is counted once and does not end the lines around it.
        try {
            esegui(pilota, battuta);
        } catch (const std::exception &errore) {
            // Cuts a leading place in the sources, such as "player.cpp:99: ", from the message,
            // because the place in the script is printed before it.
            static const QRegularExpression nostroLuogo(u"^\\S+:\\d+: "_s);
            ++m_errori;
            std::cout << "!!! " << battuta.luogo.toStdString() << ' ' << battuta.testo.trimmed().toStdString() << ": "
                      << QString::fromUtf8(errore.what()).remove(nostroLuogo).toStdString() << std::endl;
            // When an action names a control that is not in view, the names that are get listed as
            // a help to correct the script. Whether the window is still open is asked first, since
            // inVista starts from it.
            if (pilota.aperta() && azioni().contains(battuta.parole[0]) && inVista(pilota, battuta.nome()).isEmpty()) {
                QStringList nomi;
                for (const QObject *controllo : inVista(pilota, {}))
                    nomi << controllo->objectName();
                std::cout << "    ci sono: " << nomi.join(u", "_s).toStdString() << std::endl;
            }
        }
    }
}

void Esecutore::esegui(Pilota &pilota, const Battuta &battuta)
{
    // There is at least one word, as the parser drops blank lines.
    const QString &parola = battuta.parole[0];
    if (!battuta.dentro.empty() && !QStringList{u"finestra"_s, u"apre"_s, u"solo"_s}.contains(parola))
        throw Errore(u"non può avere righe rientrate"_s);
    // Must come before agisce(): a "dice" that cleared the memory would have nothing left to
    // check.
    if (contorni().contains(parola))
        return contorni().at(parola)(*this, pilota, battuta);
    if (!azioni().contains(parola))
        throw Errore(u"non c'è questa parola"_s);
    // From here on the checks see this action's output alone. Actions nested under a "finestra"
    // clear it again, so a check after them reads what the last one showed.
    m_segretaria.agisce();
    azioni().at(parola)(*this, pilota, battuta);
    // Prints are copied into the folder under the printer's name and read out: "a.pdf" from the
    // printer "Laser" becomes "Laser-a.pdf". They join what the action has shown, so "dice" can
    // check them.
    for (const auto &[stampante, pdf] : m_segretaria.stampati())
        m_segretaria.prende(pdf, stampante + u'-' + QFileInfo(pdf).fileName());
}

void Esecutore::nuovo()
{
    // The register is closed before its folder is removed, and stays closed: the script needs a
    // "giorno" before it can open a window again.
    m_registro.reset();
    QDir(m_cartella + u"registro"_s).removeRecursively();
    creaRegistroVuoto(m_fileRegistro, Edizione::trova(m_edizione));
}

void Esecutore::giorno(QDate giorno)
{
    if (!giorno.isValid())
        throw Errore(u"non è un giorno"_s);
    // Closes the old register first. The assignment below would destroy it only after the new one
    // had been opened on the same file.
    m_registro.reset();
    // An existing file is kept, so a second "giorno" goes on with the data of the first, and an
    // empty register made by "nuovo" is not replaced by the sample.
    if (!QFileInfo::exists(m_fileRegistro))
        faiCampione(m_fileRegistro, m_edizione);
    // The time is set before the opening, which is handed the secretary, and before the work of
    // the new day.
    m_segretaria.impostaAdesso({giorno, QTime(9, 5)});
    m_registro = RegistroAperto::apri(m_fileRegistro, m_edizione, m_segretaria);
    Sessione &sessione = m_registro->sessione();
    sessione.utente = {.codice = u"SEGRETERIA"_s, .livello = u"1"_s};
    for (int area = 0; area < int(Area::Libera); ++area)
        sessione.utente.diritti[Area(area)] = 15;
    // Comes after the user is filled in, because the code is passed on to the database.
    sessione.db.impostaPostazione({sessione.utente.codice, sessione.postazione});
    // The news of the day goes into the memory, so a "dice" after "giorno" can check it.
    for (const QString &novita : Scadenze::nuovoGiorno(sessione))
        m_segretaria.racconta(novita);
}

const Sessione &Esecutore::sessione() const
{
    if (!m_registro)
        throw Errore(u"il programma non è ancora partito: serve un giorno"_s);
    return m_registro->sessione();
}

void Esecutore::finestra(const Battuta &battuta)
{
    const VoceMenu voce = voceDi(battuta);
    // The driver lasts as long as this call; the nested lines have to do all their work on the
    // window before it returns.
    Pilota pilota(sessione(), voce.finestra, voce.apertura);
    if (!pilota.aperta())
        throw Errore(u"non si apre"_s);
    esegui(pilota, battuta.dentro);
    // Reached even when nested lines failed, as their errors are caught inside esegui. Both queues
    // are emptied here, so that a left-over answer is reported and cannot reply to a question of
    // the next window.
    if (m_segretaria.dimentica())
        throw Errore(u"alcune risposte non sono servite"_s);
}

void Esecutore::mostra(Pilota &pilota, const QString &controllo)
{
    if (!controllo.isEmpty())
        pilota.trova<QObject>(controllo); // else the driver says so
    for (const QObject *uno : inVista(pilota, controllo)) {
        const QString nome = uno->objectName();
        if (const auto *elenco = qobject_cast<const QAbstractItemView *>(uno)) {
            const QStringList righe = righeDi(elenco);
            m_segretaria.racconta(u"%1: %2 righe"_s.arg(nome).arg(righe.size()), righe);
            continue;
        }
        const QString testo = pilota.testo(nome).simplified();
        const QStringList voci = pilota.voci(nome);
        // Controls with neither text nor entries are passed over, except line edits: an empty
        // field is told as "nome = ", which a script may want to check.
        if (!testo.isEmpty() || !voci.isEmpty() || qobject_cast<const QLineEdit *>(uno)) {
            // A control without this property gives an invalid value, which reads as false, so no
            // mark is added.
            const QString spunta = uno->property("checked").toBool() ? u" [x]"_s : QString();
            // The entries of a control are listed only when it was asked for by name; a look at
            // the whole window shows just its current text.
            m_segretaria.racconta(nome + u" = "_s + testo + spunta, controllo.isEmpty() ? QStringList() : voci);
        }
    }
}

void Esecutore::anteprima(const QString &nome)
{
    for (QWidget *finestra : QApplication::topLevelWidgets()) {
        if (auto *carta = dynamic_cast<AnteprimaReport *>(finestra); carta && carta->isVisible()) {
            // The file name is queued before the button is pressed, so that it is waiting when the
            // secretary is asked where to save. A text queued earlier would be taken first.
            m_segretaria.digita(nome + u".pdf"_s);
            Pilota(carta).premi(u"cmdSalva");
            carta->close();
            return m_segretaria.legge(nome + u".pdf"_s);
        }
    }
    throw Errore(u"non c'è un'anteprima sullo schermo"_s);
}

void Esecutore::posta()
{
    // The first "posta" starts the server and points the accounts to it; later ones tell the
    // letters received.
    if (m_server) {
        for (const auto &lettera : m_server->ricevuti())
            m_segretaria.racconta(
                u"Posta a %1: %2"_s.arg(lettera.destinatari.join(u' '), Posta::Messaggio::leggi(lettera.eml).oggetto));
        return;
    }
    Database posta(sessione().cartelle.database + nomeDatabasePosta);
    // The server must exist before the update, which needs its port. The update has no condition
    // and so changes every account.
    m_server.emplace(ServerSmtp::Implicita);
    posta.esegui(u"UPDATE Account SET SmtpHost = '127.0.0.1', SmtpPort = ?, SmtpSSL = 1, SmtpTLS = 0, "
                 "SmtpUsername = 'ordine', SmtpPassword = 'segreta'"_s,
                 int(m_server->porta()));
}

// Both files are in the script's folder. With "banca a.xml b.xml DE ROSSI" the answer to a.xml is
// written to b.xml for "DE ROSSI"; the last part may have several words or be left out.
void Esecutore::banca(const QString &ordini, const QString &esiti, const QString &moroso)
{
    scriviFile(m_cartella + esiti, rispostaDellaBanca(leggiFile(m_cartella + ordini), moroso.toLatin1()));
}

void Esecutore::risponde(const QString &risposta)
{
    // The lookup below would give a default value for an unknown word. Upper and lower case count:
    // "si" is refused.
    if (!Segretaria::risposte().contains(risposta))
        throw Errore(u"le risposte sono "_s + QStringList(Segretaria::risposte().keys()).join(u", "_s));
    m_segretaria.risponde(Segretaria::risposte()[risposta]);
}

void Esecutore::verifica(const Battuta &battuta, bool atteso)
{
    // haVisto throws when nothing was shown, so "tace" fails after a silent action just as "dice"
    // does.
    if (m_segretaria.haVisto(battuta.resto(1)) != atteso)
        throw Errore(atteso ? u"non si legge"_s : u"si legge"_s);
}

bool Esecutore::riguarda(const QStringList &edizioni) const
{
    // All names are checked before the answer is given, so a mistyped one is reported whichever
    // edition is running. An empty list gives false, and the nested lines are skipped.
    for (const QString &edizione : edizioni) {
        if (Edizione::trova(edizione).codice != edizione)
            throw Errore(u"non c'è l'edizione "_s + edizione);
    }
    return edizioni.contains(m_edizione);
}
