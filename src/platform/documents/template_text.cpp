/*
 * Reads a template line by line into a Documento. leggi joins continued lines and hands each
 * result to interpreta, which tells commands, table rows and paragraphs apart by the first
 * character. Commands are taken apart with Parole and set the page, define styles or choose where
 * the next blocks go. That place, the styles and the folder are kept in the reader and carry on
 * through included files, so the order of lines matters: a style counts only from its definition
 * on.
 */
#include "platform/documents/template_text.h"

#include "platform/documents/template_runs.h"
#include "platform/values/error.h"

using namespace Word;

namespace {

// The words of a command, taken one by one.
class Parole
{
public:
    explicit Parole(const QString &testo) : m_parole(QProcess::splitCommand(testo)) { }

    bool finite() const { return m_parole.isEmpty(); }
    // Takes the word only when it is the expected one, so that several can be tried in turn.
    // parola() stands last because it removes the word.
    bool prendi(QStringView attesa) { return !finite() && m_parole.first() == attesa && !parola().isEmpty(); }
    bool segueNumero() const { return !finite() && m_parole.first().front().isDigit(); }
    QString parola()
    {
        if (finite())
            throw Errore(u"manca una parola in fondo alla riga"_s);
        return m_parole.takeFirst();
    }
    double numero()
    {
        bool letto = false;
        const QString testo = parola();
        // The decimal sign is a dot whatever the locale: 12.5 is read, 12,5 is refused.
        const double valore = testo.toDouble(&letto);
        if (!letto)
            throw Errore(u"'%1' non è un numero"_s.arg(testo));
        return valore;
    }
    [[noreturn]] void rifiuta() { throw Errore(u"parola sconosciuta '%1'"_s.arg(parola())); }

private:
    QStringList m_parole;
};

struct Stile
{
    Paragrafo forma;
    Brano aspetto;
};

const QHash<QString, Qt::Alignment> allineamenti{{u"sinistra"_s, Qt::AlignLeft},
                                                 {u"centro"_s, Qt::AlignHCenter},
                                                 {u"destra"_s, Qt::AlignRight},
                                                 {u"giustificato"_s, Qt::AlignJustify}};

class Lettore
{
public:
    Documento documento;

    void leggi(const QString &percorso)
    {
        QFile file(percorso);
        if (!file.open(QIODevice::ReadOnly | QIODevice::Text))
            throw Errore(u"Impossibile leggere %1: %2"_s.arg(percorso, file.errorString()));
        m_cartella = QFileInfo(percorso).dir();
        QString riga;
        for (int numero = 1; !file.atEnd(); ++numero) {
            // Each piece is trimmed before it is joined, so a space between two pieces must stand
            // in front of the backslash. An error in a continued line bears the number of its last
            // piece.
            riga += QString::fromUtf8(file.readLine()).trimmed();
            if (riga.endsWith(u'\\')) {
                riga.chop(1);
                continue;
            }
            try {
                interpreta(std::exchange(riga, {}));
            } catch (const Errore &errore) {
                // With an included file the places nest: "modello.txt, riga 5: _piede.txt, riga
                // 3:" and then the reason.
                throw Errore(u"%1, riga %2: %3"_s.arg(QFileInfo(percorso).fileName(), QString::number(numero),
                                                      QString::fromUtf8(errore.what())));
            }
        }
    }

private:
    void interpreta(const QString &riga)
    {
        // A paragraph that is to begin with one of these characters needs a backslash in front,
        // which leggiBrani takes away.
        if (riga.startsWith(u'#'))
            return;
        if (riga.startsWith(u'@'))
            comando(Parole(riga.mid(1)));
        else if (riga.startsWith(u'|'))
            rigaDiTabella(riga);
        else if (!riga.isEmpty())
            m_dove->emplace_back(paragrafo(riga, m_stili.value(u"normale"_s)));
    }

    void comando(Parole parole)
    {
        // Header and footer start afresh each time they are named, so a later one replaces what an
        // included file wrote; the body goes on where it stopped.
        if (parole.prendi(u"testata"))
            (m_dove = &documento.testata)->clear();
        else if (parole.prendi(u"piede"))
            (m_dove = &documento.piede)->clear();
        else if (parole.prendi(u"testo"))
            m_dove = &documento.testo;
        else if (parole.prendi(u"includi"))
            leggi(m_cartella.filePath(u'_' + parole.parola() + u".txt"_s));
        else if (parole.prendi(u"pagina"))
            documento.pagina = QSizeF{parole.numero(), parole.numero()};
        else if (parole.prendi(u"margini"))
            documento.margini = QMarginsF{parole.numero(), parole.numero(), parole.numero(), parole.numero()};
        else if (parole.prendi(u"carattere"))
            std::tie(documento.carattere, documento.corpo) = std::pair{parole.parola(), parole.numero()};
        else if (parole.prendi(u"stile"))
            definisci(parole);
        else if (parole.prendi(u"tabella"))
            m_dove->emplace_back(tabella(parole));
        // An unknown command still has its own word here, and so is refused in the same way as a
        // word too many.
        if (!parole.finite())
            parole.rifiuta();
    }

    void definisci(Parole &parole)
    {
        const QString nome = parole.parola();
        // The right side is worked out first, so a style that is defined again may name its former
        // self as a start.
        m_stili[nome] = stile(parole, {});
    }

    Stile stile(Parole &parole, Stile stile) const
    {
        Paragrafo &forma = stile.forma;
        // Both tables point into the parameter itself. Taking over a style assigns to the same
        // object, so the pointers stay good.
        const QHash<QString, bool *> scelte{{u"grassetto"_s, &stile.aspetto.grassetto},
                                            {u"corsivo"_s, &stile.aspetto.corsivo},
                                            {u"filo"_s, &forma.filo},
                                            {u"unito"_s, &forma.unito},
                                            {u"nuova-pagina"_s, &forma.nuovaPagina}};
        const QHash<QString, double *> misure{{u"corpo"_s, &stile.aspetto.corpo},
                                              {u"rientro"_s, &forma.rientro},
                                              {u"prima"_s, &forma.prima},
                                              {u"dopo"_s, &forma.dopo}};
        while (!parole.finite()) {
            const QString parola = parole.parola();
            // A style replaces all that was said before it and so belongs in front: [centro
            // titolo] ends with the alignment of titolo.
            if (m_stili.contains(parola))
                stile = m_stili[parola];
            else if (scelte.contains(parola))
                *scelte[parola] = true;
            else if (misure.contains(parola))
                *misure[parola] = parole.numero();
            else if (allineamenti.contains(parola))
                forma.allineamento = allineamenti[parola];
            else if (parola.startsWith(u"tab-") && allineamenti.contains(parola.mid(4)))
                forma.tabulazioni.push_back({parole.numero(), allineamenti[parola.mid(4)]});
            else
                throw Errore(u"parola sconosciuta '%1'"_s.arg(parola));
        }
        return stile;
    }

    Paragrafo paragrafo(const QString &riga, Stile scelto) const
    {
        static const QRegularExpression forma(u"^\\[([^\\]]*)\\]\\s*"_s);
        const QRegularExpressionMatch inizio = forma.match(riga);
        // Without brackets nothing is captured: there are no words, the style stays as given and
        // the text is read from its first character.
        Parole parole(inizio.captured(1));
        scelto = stile(parole, scelto);
        scelto.forma.brani = leggiBrani(riga.mid(inizio.capturedLength()), scelto.aspetto);
        return scelto.forma;
    }

    static Tabella tabella(Parole &parole)
    {
        Tabella nuova;
        while (parole.segueNumero())
            nuova.larghezze.push_back(parole.numero());
        // The words are taken in this order only. In "altezza 8 bordi" the last one is left over,
        // and comando refuses it.
        nuova.bordi = parole.prendi(u"bordi");
        nuova.intestata = parole.prendi(u"intestata");
        nuova.altezza = parole.prendi(u"altezza") ? parole.numero() : 0;
        return nuova;
    }

    void rigaDiTabella(const QString &riga)
    {
        // A bar behind a backslash doesn't divide; leggiBrani drops that backslash later.
        static const QRegularExpression barra(uR"((?<!\\)\|)"_s);
        Tabella *tabella = m_dove->empty() ? nullptr : std::get_if<Tabella>(&m_dove->back());
        const QStringList celle = riga.split(barra);
        if (!tabella)
            throw Errore(u"una riga di tabella senza @tabella"_s);
        // The bars at both ends give an empty piece each: |uno|due| makes four pieces for two
        // columns.
        if (size_t(celle.size()) != tabella->larghezze.size() + 2 || !celle.last().isEmpty())
            throw Errore(u"la tabella ha %1 colonne"_s.arg(tabella->larghezze.size()));
        auto &nuova = tabella->righe.emplace_back();
        for (const QString &cella : celle.mid(1, celle.size() - 2)) {
            auto &paragrafi = nuova.emplace_back();
            for (const QString &testo : cella.split(u"<p>"_s))
                paragrafi.push_back(paragrafo(testo.trimmed(), m_stili.value(u"cella"_s)));
        }
    }

    QDir m_cartella;
    std::vector<Blocco> *m_dove = &documento.testo;
    QHash<QString, Stile> m_stili;
};

} // namespace

Documento leggiModello(const QString &percorso)
{
    Lettore lettore;
    lettore.leggi(percorso);
    return lettore.documento;
}
