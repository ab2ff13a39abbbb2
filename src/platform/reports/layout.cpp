/*
 * Reads a report layout from a text file and builds the LayoutReport tree from it. Each line is a
 * command whose first word picks a handler; the handlers fill the current report, and objects go
 * into the section opened last, so the order of the lines matters. Formulas are not translated
 * here: they are stored as numbered columns with the line they came from, and the rest of the
 * layout refers to them by index. Once all lines are read, a final pass checks and links what
 * could not be known earlier. Faults are thrown with file name and line.
 */
#include "platform/reports/layout.h"

#include "platform/values/error.h"

void segnalaLayout(const QString &file, int riga, const QString &difetto)
{
    throw Errore(u"%1, riga %2: %3"_s.arg(QFileInfo(file).fileName()).arg(riga).arg(difetto));
}

namespace {

// Reads a layout line by line; a line that ends in "\" goes on in the next one.
class Lettore
{
public:
    explicit Lettore(const QString &percorso) { m_radice.file = percorso; }

    LayoutReport leggi()
    {
        QFile file(m_radice.file);
        if (!file.open(QIODevice::ReadOnly))
            throw Errore(u"Impossibile leggere il report %1: %2"_s.arg(m_radice.file, file.errorString()));
        QString intera;
        int numero = 0;
        for (const QString &riga : QString::fromUtf8(file.readAll()).split(u'\n')) {
            ++numero;
            // A command spread over several lines is reported under its first one.
            if (intera.isEmpty())
                m_riga = numero;
            // Trimming also removes the carriage return of files written on Windows.
            intera += riga.trimmed();
            if (intera.endsWith(u'\\')) {
                // The backslash becomes a blank, so the last word of this line and the first of
                // the next stay separate.
                intera.back() = u' ';
                continue;
            }
            if (!intera.isEmpty() && !intera.startsWith(u'#'))
                comando(intera);
            intera.clear();
        }
        completa(m_radice);
        // The result is moved out, so a reader serves for one file and one call.
        return std::move(m_radice);
    }

private:
    [[noreturn]] void difetto(const QString &quale) const { segnalaLayout(m_radice.file, m_riga, quale); }

    // Commands shape the report, objects are placed in a section. "report" opens the definition of
    // a sub-report, while "sottoreport" is the object that puts one on the page. A new command
    // needs an entry here and a method taking the rest of the line.
    void comando(const QString &riga)
    {
        const QString nome = riga.section(u' ', 0, 0, QString::SectionSkipEmpty);
        const QString resto = riga.mid(nome.size()).trimmed();
        static const QHash<QString, void (Lettore::*)(const QString &)> comandi{
            {u"pagina"_s, &Lettore::pagina},       {u"carattere"_s, &Lettore::carattere},
            {u"dati"_s, &Lettore::dati},           {u"selezione"_s, &Lettore::selezione},
            {u"ordine"_s, &Lettore::ordine},       {u"formula"_s, &Lettore::formula},
            {u"gruppo"_s, &Lettore::gruppo},       {u"testata"_s, &Lettore::testata},
            {u"dettaglio"_s, &Lettore::dettaglio}, {u"piede"_s, &Lettore::piede},
            {u"report"_s, &Lettore::sottoreport},  {u"unica"_s, &Lettore::unica},
        };
        static const QHash<QString, OggettoReport::Tipo> oggetti{
            {u"campo"_s, OggettoReport::Campo},       {u"testo"_s, OggettoReport::Testo},
            {u"linea"_s, OggettoReport::Linea},       {u"riquadro"_s, OggettoReport::Riquadro},
            {u"immagine"_s, OggettoReport::Immagine}, {u"sottoreport"_s, OggettoReport::Sottoreport},
        };
        if (const auto trovato = comandi.find(nome); trovato != comandi.end())
            (this->*trovato.value())(resto);
        else if (const auto tipo = oggetti.find(nome); tipo != oggetti.end())
            oggetto(*tipo, resto);
        else
            difetto(u"\"%1\" non è un comando"_s.arg(nome));
    }

    // Blanks separate; what stands between quotes is one word.
    static QStringList parole(const QString &testo)
    {
        static const QRegularExpression parola(u"\"([^\"]*)\"|(\\S+)"_s);
        QStringList trovate;
        // Of the two groups one is empty for each match, so adding them gives the word without its
        // quotes: "Liberation Serif" in quotes is one word.
        for (const auto &trovata : parola.globalMatch(testo))
            trovate << trovata.captured(1) + trovata.captured(2);
        return trovate;
    }
    // Takes the next word off the list, so the order of the calls is the order of the words in the
    // line. The second argument only names what is missing in the message.
    QString prossima(QStringList &resto, const QString &cosa) const
    {
        if (resto.isEmpty())
            difetto(u"manca "_s + cosa);
        return resto.takeFirst();
    }
    double misura(QStringList &resto, const QString &cosa) const
    {
        const QString scritta = prossima(resto, cosa);
        bool valida = false;
        // Comma and point both work: 12,5 is read as 12.5.
        const double letta = QString(scritta).replace(u',', u'.').toDouble(&valida);
        if (!valida)
            difetto(u"\"%1\" non è un numero (%2)"_s.arg(scritta, cosa));
        return letta;
    }
    // "name = what follows"
    std::pair<QString, QString> definizione(const QString &testo) const
    {
        // The first "=" divides, so the formula may contain others: "f = {a.b} = 'x'" defines f as
        // {a.b} = 'x'.
        const qsizetype uguale = testo.indexOf(u'=');
        const QString nome = testo.left(uguale).trimmed();
        if (uguale < 0 || nome.isEmpty())
            difetto(u"manca \"nome = formula\""_s);
        return {nome, testo.mid(uguale + 1).trimmed()};
    }
    // Columns are only ever appended, because groups, sections and fields keep the index returned
    // here. It counts within the current report, so an index of a sub-report means nothing in the
    // main one.
    int colonna(const QString &formula)
    {
        m_report->colonne.push_back({formula, m_riga});
        return int(m_report->colonne.size()) - 1;
    }

    // The page belongs to the whole file: it is set on the main report even when the line stands
    // under a sub-report.
    void pagina(const QString &testo)
    {
        static const QHash<QString, QPageSize::PageSizeId> fogli{
            {u"A3"_s, QPageSize::A3}, {u"A4"_s, QPageSize::A4}, {u"A5"_s, QPageSize::A5}};
        QStringList resto = parole(testo);
        const QString foglio = prossima(resto, u"il formato della pagina"_s);
        if (const auto noto = fogli.find(foglio); noto != fogli.end()) {
            m_radice.formato.setPageSize(QPageSize(*noto));
        } else {
            // Anything but the known names must be width by height in millimetres, such as
            // 100x150. An unknown name fails as a number.
            QStringList lati = foglio.split(u'x');
            const double larghezza = misura(lati, u"larghezza della pagina"_s);
            const double altezza = misura(lati, u"altezza della pagina"_s);
            m_radice.formato.setPageSize(QPageSize(QSizeF(larghezza, altezza), QPageSize::Millimeter));
        }
        while (!resto.isEmpty()) {
            const QString parola = resto.takeFirst();
            if (parola == u"orizzontale") {
                m_radice.formato.setOrientation(QPageLayout::Landscape);
            } else if (parola == u"margini") {
                m_radice.margini.setLeft(misura(resto, u"margine sinistro"_s));
                m_radice.margini.setTop(misura(resto, u"margine superiore"_s));
                m_radice.margini.setRight(misura(resto, u"margine destro"_s));
                m_radice.margini.setBottom(misura(resto, u"margine inferiore"_s));
            } else {
                difetto(u"\"%1\" non si può dire della pagina"_s.arg(parola));
            }
        }
    }

    // Holds for the objects that follow, in sub-reports too, until the next such line. Objects
    // already read keep their font.
    void carattere(const QString &testo)
    {
        QStringList resto = parole(testo);
        m_famiglia = prossima(resto, u"il nome del carattere"_s);
        m_corpo = misura(resto, u"corpo del carattere"_s);
    }

    void dati(const QString &testo)
    {
        m_report->dati = testo;
        m_report->rigaDati = m_riga;
    }
    void selezione(const QString &testo) { m_report->selezione = testo; }
    void unica(const QString &testo) { m_report->unica = testo; }
    void ordine(const QString &testo)
    {
        // Picks out each field in braces with the sign directly before it; other text is passed
        // over. Several lines add up, and the first field sorts first.
        static const QRegularExpression campo(u"[+-]?\\{[^}]*\\}"_s);
        for (const auto &trovato : campo.globalMatch(testo))
            m_report->ordine << trovato.captured();
    }
    void formula(const QString &testo)
    {
        const auto [nome, formula] = definizione(testo);
        m_report->formule.imposta(nome, {formula, {}});
    }

    void gruppo(const QString &testo)
    {
        const auto [nome, formula] = definizione(testo);
        // The order in the file is the nesting: the first group is the outermost.
        m_report->gruppi.push_back({{}, nome, colonna(formula)});
        // Closes the open section, so an object after this line needs a new section first.
        m_sezione = nullptr;
    }
    void testata(const QString &testo) { sezione(testo, &FasciaReport::testata); }
    void piede(const QString &testo) { sezione(testo, &FasciaReport::piede); }
    void dettaglio(const QString &testo) { sezione(m_report->dettagli, parole(testo), testo); }

    // The member pointer says whether the header or the footer of the chosen band is meant; the
    // first word says which band. A group must be defined above its sections.
    void sezione(const QString &testo, std::vector<SezioneReport> FasciaReport::*parte)
    {
        QStringList resto = parole(testo);
        const QString dove = prossima(resto, u"report, pagina o il nome di un gruppo"_s);
        if (dove == u"report")
            return sezione(m_report->report.*parte, resto, testo);
        // Inside a sub-report "pagina" is not a band and is looked up as the name of a group.
        if (dove == u"pagina" && m_report == &m_radice)
            return sezione(m_report->pagina.*parte, resto, testo);
        const auto trovato = std::ranges::find(m_report->gruppi, dove, &GruppoReport::nome);
        if (trovato == m_report->gruppi.end())
            difetto(u"il gruppo \"%1\" non esiste"_s.arg(dove));
        sezione((*trovato).*parte, resto, testo);
    }

    void sezione(std::vector<SezioneReport> &dove, QStringList resto, const QString &testo)
    {
        SezioneReport nuova{.nome = prossima(resto, u"il nome della sezione"_s)};
        while (!resto.isEmpty()) {
            const QString parola = resto.takeFirst();
            if (parola == u"altezza")
                nuova.altezza = misura(resto, u"altezza"_s);
            else if (parola == u"ripeti")
                nuova.ripeti = true;
            else if (parola == u"nuova-pagina")
                nuova.nuovaPagina = true;
            else if (parola == u"se") {
                // The condition runs to the end of the line and is cut from the raw text, because
                // splitting into words has lost its quotes. From "Riga altezza 5 se {a.b} = 'x'"
                // it takes {a.b} = 'x'.
                nuova.condizione = colonna(testo.mid(testo.indexOf(u" se "_s) + 4));
                break;
            } else
                difetto(u"\"%1\" non si può dire di una sezione"_s.arg(parola));
        }
        dove.push_back(std::move(nuova));
        // Points into the list and would dangle once that list grows. It holds because each new
        // section sets it again, and a new group or sub-report clears it.
        m_sezione = &dove.back();
    }

    void oggetto(OggettoReport::Tipo tipo, const QString &testo)
    {
        if (!m_sezione)
            difetto(u"prima di un oggetto serve una sezione"_s);
        // Place and attributes stand before the first "=", the content after it. Without "=" the
        // whole line is attributes.
        const qsizetype uguale = testo.indexOf(u'=');
        QStringList resto = parole(testo.left(uguale));
        OggettoReport nuovo{.tipo = tipo, .nome = prossima(resto, u"il nome dell'oggetto"_s)};
        // Each measure is read in a statement of its own, since C++ does not fix the order in
        // which arguments are evaluated and these take words from the same list.
        const double sinistra = misura(resto, u"posizione da sinistra"_s);
        const double alto = misura(resto, u"posizione dall'alto"_s);
        const double larghezza = misura(resto, u"larghezza"_s);
        nuovo.area = QRectF(sinistra, alto, larghezza, misura(resto, u"altezza"_s));
        attributi(nuovo, resto);
        contenuto(nuovo, uguale < 0 ? QString() : testo.mid(uguale + 1).trimmed());
        // A sub-report follows the section; everything else stands in it, from top to bottom.
        m_sezione->altezza =
            std::max(m_sezione->altezza, tipo == OggettoReport::Sottoreport ? alto : nuovo.area.bottom());
        // Keeps the objects sorted by their top edge; those at the same height stay in the order
        // of the file. A new one at 5 among tops 0, 5 and 8 goes between 5 and 8.
        const auto dopo = std::ranges::upper_bound(m_sezione->oggetti, alto, {},
                                                   [](const OggettoReport &altro) { return altro.area.top(); });
        m_sezione->oggetti.insert(dopo, std::move(nuovo));
    }

    // The attributes come in any order, so family, size, weight and slant are gathered first and
    // the font is set once at the end.
    void attributi(OggettoReport &oggetto, QStringList &resto)
    {
        static const QHash<QString, Formato> formati{{u"numero"_s, Formato::Numero},
                                                     {u"data"_s, Formato::Data},
                                                     {u"dataora"_s, Formato::DataOra},
                                                     {u"euro"_s, Formato::Euro},
                                                     {u"spunta"_s, Formato::Spunta}};
        static const QHash<QString, Qt::Alignment> allineamenti{
            {u"sinistra"_s, Qt::AlignLeft}, {u"centro"_s, Qt::AlignHCenter}, {u"destra"_s, Qt::AlignRight}};
        StileStampa stile;
        QString famiglia = m_famiglia;
        double corpo = m_corpo;
        std::optional<Qt::Alignment> allineamento;
        bool grassetto = false;
        bool corsivo = false;
        while (!resto.isEmpty()) {
            const QString parola = resto.takeFirst();
            if (const auto formato = formati.find(parola); formato != formati.end())
                oggetto.formato = *formato;
            else if (const auto verso = allineamenti.find(parola); verso != allineamenti.end())
                allineamento = *verso;
            else if (parola == u"grassetto")
                grassetto = true;
            else if (parola == u"corsivo")
                corsivo = true;
            else if (parola == u"cresce")
                oggetto.cresce = true;
            else if (parola == u"adatta")
                oggetto.adatta = m_radice.adatta = true;
            else if (parola == u"nascosto")
                oggetto.nascosto = true;
            else if (parola == u"corpo")
                corpo = misura(resto, u"corpo"_s);
            else if (parola == u"carattere")
                famiglia = prossima(resto, u"il nome del carattere"_s);
            else if (parola == u"spessore")
                stile.spessore = misura(resto, u"spessore"_s);
            else if (parola == u"colore")
                stile.colore = tinta(prossima(resto, u"il colore"_s));
            else if (parola == u"sfondo")
                stile.sfondo = tinta(prossima(resto, u"il colore dello sfondo"_s));
            else
                difetto(u"\"%1\" non si può dire di un oggetto"_s.arg(parola));
        }
        stile.impostaCarattere(famiglia, corpo, grassetto, corsivo);
        // Decided after the loop, because the format may follow the alignment or come last. An
        // alignment that is written out wins over the one the format suggests.
        stile.allineamento = allineamento.value_or(aDestra(oggetto.formato) ? Qt::AlignRight : Qt::AlignLeft);
        // Styles of sub-reports go into the list of the main report as well, so one index is
        // enough to find a style anywhere in the file.
        oggetto.stile = int(m_radice.stili.size());
        m_radice.stili.push_back(stile);
    }

    QColor tinta(const QString &scritta) const
    {
        const QColor colore(scritta);
        if (!colore.isValid())
            difetto(u"\"%1\" non è un colore, per esempio #336699"_s.arg(scritta));
        return colore;
    }

    void contenuto(OggettoReport &oggetto, const QString &testo)
    {
        if (oggetto.tipo == OggettoReport::Campo) {
            if (testo.isEmpty())
                difetto(u"manca \"= formula\""_s);
            oggetto.colonna = colonna(testo);
            return;
        }
        oggetto.contenuto = testo;
        if (oggetto.tipo == OggettoReport::Sottoreport) {
            // Sub-reports are one level deep, which completa() and the single list in the main
            // report build on.
            if (m_report != &m_radice)
                difetto(u"un sottoreport non può contenerne altri"_s);
            // Only noted here, since the sub-report may be defined further down; completa() checks
            // it.
            m_richiesti[testo] = m_riga;
        }
        if (oggetto.tipo == OggettoReport::Immagine && !testo.isEmpty()) {
            // A relative path starts from the folder of the layout file and not from the working
            // directory. An image without a path is allowed.
            oggetto.contenuto = QFileInfo(m_radice.file).dir().absoluteFilePath(testo);
            if (!QFileInfo::exists(oggetto.contenuto))
                difetto(u"l'immagine %1 non esiste"_s.arg(testo));
        }
    }

    // All that follows belongs to this sub-report, up to the next such line. There is no way back
    // to the main report, so its own lines come first. Using a name again continues the same
    // sub-report.
    void sottoreport(const QString &nome)
    {
        m_report = &m_radice.sottoreport[nome];
        m_report->file = m_radice.file;
        m_sezione = nullptr;
    }

    // What needs the whole file.
    void completa(LayoutReport &layout)
    {
        for (const auto &[nome, riga] : m_richiesti) {
            if (!m_radice.sottoreport.contains(nome))
                segnalaLayout(m_radice.file, riga, u"il sottoreport \"%1\" non c'è in questo file"_s.arg(nome));
        }
        std::vector<Condizione> chiavi;
        // The keys go to the formulas from the outermost inwards, so that totals and row numbers
        // can find their group.
        for (const GruppoReport &gruppo : layout.gruppi)
            chiavi.push_back({layout.colonne[size_t(gruppo.chiave)].formula, {}});
        layout.formule.impostaGruppi(std::move(chiavi));
        for (auto &[nome, sotto] : layout.sottoreport) {
            for (const auto &[formula, testo] : sotto.formule.tutte()) {
                // A formula defined under the same name in both gets a column in the main report.
                // If both define "anno", the main report gains the column {@anno} and
                // consegnate["anno"] holds its index. Several sub-reports with that name share one
                // column.
                if (layout.formule.contiene(formula) && !layout.consegnate.contains(formula)) {
                    layout.colonne.push_back({u"{@"_s + formula + u'}', m_riga});
                    layout.consegnate[formula] = int(layout.colonne.size()) - 1;
                }
            }
            completa(sotto);
        }
    }

    LayoutReport m_radice;
    // The report that the lines go into now: the main one or one of its sub-reports.
    LayoutReport *m_report = &m_radice;
    // The section that receives objects; null until one is opened.
    SezioneReport *m_sezione = nullptr;
    int m_riga = 0;
    QString m_famiglia = u"Liberation Sans"_s;
    double m_corpo = 9;
    std::map<QString, int> m_richiesti; // sub-reports, and the line that asks for each
};

} // namespace

LayoutReport LayoutReport::leggi(const QString &percorso)
{
    return Lettore(percorso).leggi();
}

// Lists the sections in the order they frame the data: for groups A and B the headers run A, B and
// the footers B, A. Sections of sub-reports are not included. The pointers lead into this layout
// and hold as long as it lives and its section lists do not change.
std::vector<const SezioneReport *> LayoutReport::sezioni() const
{
    std::vector<const SezioneReport *> trovate;
    const auto aggiungi = [&trovate](const std::vector<SezioneReport> &sezioni) {
        for (const SezioneReport &sezione : sezioni)
            trovate.push_back(&sezione);
    };
    aggiungi(report.testata);
    aggiungi(pagina.testata);
    for (const GruppoReport &gruppo : gruppi)
        aggiungi(gruppo.testata);
    aggiungi(dettagli);
    for (const GruppoReport &gruppo : gruppi | std::views::reverse)
        aggiungi(gruppo.piede);
    aggiungi(report.piede);
    aggiungi(pagina.piede);
    return trovate;
}
