/*
 * Sets the rows of a report on pages from top to bottom, with m_y as the point reached. righe()
 * reads one row ahead to know which groups open and close, riga() prints the row's headers,
 * details and footers, and stampa() decides whether a section needs a new page. Composizione turns
 * a section into signs, which posa() moves to their place and splits when no page can hold them.
 * m_inizio and m_fondo bound the room between a page's header and footer. While m_cornice is set
 * that frame is being printed, and no page break may happen.
 */
#include "platform/reports/typesetting.h"

#include "platform/reports/columns.h"

#include <QImageReader>

namespace {

// Sums of lengths in floating point can miss a limit by a hair, which must not cost a line or a
// page.
constexpr double tolleranza = 0.01;

double altezza(const std::vector<SezioneReport> &sezioni)
{
    double somma = 0;
    for (const SezioneReport &sezione : sezioni)
        somma += sezione.altezza;
    return somma;
}

bool siStampa(const SezioneReport &sezione, const std::vector<QVariant> &valori)
{
    return sezione.condizione < 0 || valori[size_t(sezione.condizione)].toInt() != 0;
}

// The outermost group that begins anew; as many as there are when none does.
size_t gruppoCambiato(const LayoutReport &layout, const std::vector<QVariant> &prima, const std::vector<QVariant> &ora)
{
    // Keys are compared as text without regard to case, and a null one equals an empty one.
    const auto cambiato = std::ranges::find_if(layout.gruppi, [&](const GruppoReport &gruppo) {
        const auto chiave = size_t(gruppo.chiave);
        return prima[chiave].toString().compare(ora[chiave].toString(), Qt::CaseInsensitive) != 0;
    });
    return size_t(cambiato - layout.gruppi.begin());
}

std::vector<QVariant> leggi(const Riga &riga)
{
    std::vector<QVariant> valori;
    for (int i = 0; i < riga.colonne().nomi().size(); ++i)
        valori.push_back(riga.valore(i));
    return valori;
}

// Counts the rows, and those of each group since it began.
class Contatori
{
public:
    explicit Contatori(size_t gruppi) : m_gruppi(gruppi) { }

    void avanza(size_t gruppoNuovo)
    {
        ++m_righe;
        // A group that begins anew restarts those inside it: with two groups at 5 and 3,
        // gruppoNuovo 1 gives 6 and 1, while 2 gives 6 and 4.
        for (size_t i = 0; i < m_gruppi.size(); ++i)
            m_gruppi[i] = i >= gruppoNuovo ? 1 : m_gruppi[i] + 1;
    }
    void scrivi(std::vector<QVariant> &valori) const
    {
        // The numbers are known only while the rows go by, so the texts carry marks that are
        // filled in here.
        for (QVariant &valore : valori) {
            if (valore.typeId() != QMetaType::QString)
                continue;
            QString testo = valore.toString();
            if (std::ranges::none_of(testo, [](QChar c) { return c >= Segnaposto::riga && c <= Segnaposto::ultimo; }))
                continue;
            testo.replace(Segnaposto::riga, QString::number(m_righe));
            for (size_t i = 0; i < m_gruppi.size(); ++i)
                testo.replace(Segnaposto::rigaNelGruppo(int(i)), QString::number(m_gruppi[i]));
            valore = testo;
        }
    }

private:
    int m_righe = 0;
    std::vector<int> m_gruppi;
};

// Turns the objects of a section into signs, measured from its upper left corner.
class Composizione
{
public:
    Composizione(const SezioneReport &sezione, const SezioneInStampa &evento, const std::vector<QVariant> &valori,
                 const std::vector<StileStampa> &stili, double sinistra)
        : altezza(sezione.altezza), m_evento(evento), m_valori(valori), m_stili(stili)
    {
        for (const OggettoReport &oggetto : sezione.oggetti) {
            if (!oggetto.nascosto)
                componi(oggetto, oggetto.area.translated(sinistra, spinta(oggetto)));
        }
        for (const Cresciuto &cresciuto : m_cresciuti)
            altezza = std::max(altezza, sezione.altezza + cresciuto.quanto);
        // Done last, when the height is final: these lines and boxes stretch by as much as the
        // section grew.
        for (const size_t segno : m_elastici)
            segni[segno].area.setBottom(segni[segno].area.bottom() + altezza - sezione.altezza);
    }

    std::vector<Segno> segni;
    double altezza;

private:
    struct Cresciuto
    {
        double fondo; // where the object would have ended
        double quanto;
    };

    // What stands below a text that grew goes down with its end.
    double spinta(const OggettoReport &oggetto) const
    {
        // Only texts already composed count, so an object below a growing text must come after it
        // in the section's list. The largest push is taken, not the sum, because a text's figure
        // includes its own push: one ending at 10 grows by 8, the next from 10 to 14 grows by 4
        // and is recorded with 12, and what stands at 14 goes down by 12.
        double quanto = 0;
        for (const Cresciuto &cresciuto : m_cresciuti) {
            if (cresciuto.fondo <= oggetto.area.top() + tolleranza)
                quanto = std::max(quanto, cresciuto.quanto);
        }
        return quanto;
    }

    void componi(const OggettoReport &oggetto, const QRectF &area)
    {
        switch (oggetto.tipo) {
        case OggettoReport::Campo:
            return testo(oggetto, area, testoDi(m_valori[size_t(oggetto.colonna)], oggetto.formato));
        case OggettoReport::Testo: return testo(oggetto, area, oggetto.contenuto);
        case OggettoReport::Immagine: return immagine(oggetto, area);
        case OggettoReport::Linea:
        case OggettoReport::Riquadro:
            if (oggetto.cresce)
                m_elastici.push_back(segni.size());
            segni.push_back(
                {oggetto.tipo == OggettoReport::Linea ? Segno::Linea : Segno::Riquadro, oggetto.stile, area, {}});
            return;
        case OggettoReport::Sottoreport: return; // follows the section
        }
    }

    void testo(const OggettoReport &oggetto, const QRectF &area, const QString &testo)
    {
        const StileStampa &stile = m_stili[size_t(oggetto.stile)];
        // A place of 9 mm with lines of 4 holds 2. If five are needed and the text may grow, the
        // section gains 12 mm and the spare millimetre stays. A place lower than one line still
        // gets one.
        const int spazio = std::max(1, int((area.height() + tolleranza) / stile.altezzaRiga()));
        // An amount, a number or a date rather leaves its column: half of it would be another one.
        const double colonna = oggetto.formato == Formato::Testo ? area.width() : qInf();
        const QStringList righe = stile.righe(testo, colonna, oggetto.cresce ? INT_MAX : spazio);
        QRectF riga(area.topLeft(), QSizeF(area.width(), stile.altezzaRiga()));
        for (const QString &contenuto : righe) {
            segni.push_back({Segno::Testo, oggetto.stile, riga, contenuto});
            riga.translate(0, stile.altezzaRiga());
        }
        // By whole lines, so that the air below the last one stays.
        if (const double inPiu = double(righe.size() - spazio) * stile.altezzaRiga(); inPiu > 0)
            m_cresciuti.push_back({oggetto.area.bottom(), area.top() - oggetto.area.top() + inPiu});
    }

    // A picture takes its place's height and keeps its proportions.
    void immagine(const OggettoReport &oggetto, QRectF area)
    {
        const QString file = m_evento.immagine(oggetto);
        if (file.isEmpty())
            return;
        QImageReader lettore(file);
        lettore.setAutoTransform(true);
        QSizeF misura = lettore.size();
        if (misura.isEmpty())
            throw Errore(u"Impossibile leggere l'immagine %1: %2"_s.arg(file, lettore.errorString()));
        // The size is the one stored in the file, before any turning. This flag is also part of
        // the 270 degree turn, so both quarter turns swap width and height.
        if (lettore.transformation() & QImageIOHandler::TransformationRotate90)
            misura.transpose();
        area.setWidth(area.height() * misura.width() / misura.height());
        segni.push_back({Segno::Immagine, oggetto.stile, area, file});
    }

    const SezioneInStampa &m_evento;
    const std::vector<QVariant> &m_valori;
    const std::vector<StileStampa> &m_stili;
    std::vector<Cresciuto> m_cresciuti;
    std::vector<size_t> m_elastici;
};

} // namespace

// m_fondo asks m_documento for the page size, so m_documento must be declared before it. The
// footer's room is the sum of its heights in the layout, whether or not its conditions let it
// print.
Impaginatore::Impaginatore(Database &db, LayoutReport &layout, const Evento &evento)
    : m_db(db),
      m_layout(layout),
      m_evento(evento),
      m_principale{{}, layout.margini.left()},
      m_documento(layout.formato, layout.stili),
      m_fondo(m_documento.dimensioni().height() - layout.margini.bottom() - altezza(layout.pagina.piede))
{
}

DocumentoStampa Impaginatore::componi(const InterrogazioneReport &report)
{
    righe(report, m_principale);
    if (m_documento.pagine() == 0) { // no rows: what stands around them
        Righe una = esegui(report, Formule::SenzaRighe);
        una.avanti();
        // Needed before iniziaPagina(), whose header prints from these values.
        m_correnti = leggi(una.riga());
        iniziaPagina();
        stampa(m_layout.report.testata, m_principale, m_correnti);
        stampa(m_layout.report.piede, m_principale, m_correnti);
    }
    finisciPagina();
    return std::move(m_documento);
}

Righe Impaginatore::esegui(const InterrogazioneReport &report, Formule::Uso uso)
{
    const Condizione sql = report.sql(uso);
    try {
        return m_db.righe(sql.testo, sql.valori);
    } catch (const ErroreDatabase &) {
        report.trovaDifetto(m_db);
        throw;
    }
}

void Impaginatore::righe(const InterrogazioneReport &report, const Posto &posto)
{
    Contatori contatori(report.layout.gruppi.size());
    Righe trovate = esegui(report);
    const auto leggiUna = [&trovate] { return trovate.avanti() ? leggi(trovate.riga()) : Valori(); };
    size_t prese = 0;
    std::vector<Valori> tutte; // at once, where they tell how wide the columns must be
    if (&posto == &m_principale && m_layout.adatta) {
        for (Valori una = leggiUna(); !una.empty(); una = leggiUna()) {
            m_lavoro.vaiA();
            tutte.push_back(std::move(una));
        }
        // Comes before the first page, since the sections are composed from this same layout.
        adattaColonne(m_layout, tutte);
    }
    const auto prossima = [&] {
        if (tutte.empty())
            return leggiUna();
        return prese < tutte.size() ? std::move(tutte[prese++]) : Valori();
    };
    size_t apre = 0;
    for (Valori ora = prossima(); !ora.empty();) {
        Valori dopo = prossima();
        // Level 0 is the report and level 1 the outermost group. With two groups, a change of the
        // inner one gives 2, no change gives 3, which closes nothing, and the last row gives 0,
        // which closes the report too. The next row opens from the same level.
        const size_t chiude = dopo.empty() ? 0 : gruppoCambiato(report.layout, ora, dopo) + 1;
        contatori.avanza(apre == 0 ? 0 : apre - 1);
        // Follows the comparison above, so that the keys are compared as they were read.
        contatori.scrivi(ora);
        // Page headers and footers belong to the main report and print its row even when a
        // sub-report causes the break.
        if (&posto == &m_principale)
            m_correnti = ora;
        if (m_documento.pagine() == 0)
            iniziaPagina();
        riga(report.layout, posto, ora, apre, chiude);
        apre = chiude;
        ora = std::move(dopo);
    }
}

void Impaginatore::riga(const LayoutReport &layout, const Posto &posto, const Valori &valori, size_t apre,
                        size_t chiude)
{
    const size_t livelli = layout.gruppi.size() + 1;
    const auto fascia = [&layout](size_t livello) -> const FasciaReport & {
        return livello == 0 ? layout.report : layout.gruppi[livello - 1];
    };
    std::vector<const Sezioni *> blocco;
    for (size_t livello = apre; livello < livelli; ++livello)
        blocco.push_back(&fascia(livello).testata);
    blocco.push_back(&layout.dettagli);
    for (size_t livello = livelli; livello-- > chiude;)
        blocco.push_back(&fascia(livello).piede);

    // One figure for each section of blocco, the last section's first, so that scrivi can take
    // them from the back. blocco must therefore list the sections in the order in which they are
    // printed below.
    std::vector<double> seguiti = altezzeSeguenti(blocco, valori);
    const auto scrivi = [&](const Sezioni &sezioni) {
        for (const SezioneReport &sezione : sezioni) {
            stampa(sezione, posto, valori, seguiti.back());
            seguiti.pop_back();
        }
    };
    for (size_t livello = apre; livello < livelli; ++livello) {
        scrivi(fascia(livello).testata);
        // Entered once the whole header is printed, or a page break within it would print a
        // section twice.
        for (const SezioneReport &sezione : fascia(livello).testata) {
            if (sezione.ripeti)
                m_ripetute.push_back({&sezione, &posto, livello, valori});
        }
    }
    scrivi(layout.dettagli);
    for (size_t livello = livelli; livello-- > chiude;) {
        // Comes before the footer, so that one pushed to a new page does not bring its group's
        // header along. The last row clears level 0 as well, and with it the pointers to a
        // sub-report's Posto, which ends with righe().
        dimentica(posto, livello);
        scrivi(fascia(livello).piede);
    }
}

std::vector<double> Impaginatore::altezzeSeguenti(const std::vector<const Sezioni *> &blocco,
                                                  const Valori &valori) const
{
    std::vector<double> seguiti;
    const SezioneReport *sotto = nullptr; // measured only now, since most rows have one section and need no measure
    for (const Sezioni *sezioni : blocco | std::views::reverse) {
        for (const SezioneReport &sezione : *sezioni | std::views::reverse) {
            // What must follow a section on its page: a header of 10, a detail of 6 and a footer
            // of 8 get 14, 8 and 0. A section that starts a new page asks nothing of the one
            // above, and one longer than a page asks only for its height in the layout.
            double seguito = sotto ? seguiti.back() : 0;
            if (sotto && siStampa(*sotto, valori)) {
                const QString nessuno;
                const double alta = Composizione(*sotto, {*sotto, nessuno, valori}, valori, m_layout.stili, 0).altezza;
                seguito = sotto->nuovaPagina ? 0 : alta > m_fondo - m_inizio ? sotto->altezza : seguito + alta;
            }
            seguiti.push_back(seguito);
            sotto = &sezione;
        }
    }
    return seguiti;
}

void Impaginatore::dimentica(const Posto &posto, size_t daLivello)
{
    std::erase_if(m_ripetute, [&](const Ripetuta &una) { return una.posto == &posto && una.livello >= daLivello; });
}

void Impaginatore::sottoreport(const OggettoReport &oggetto, const Posto &posto, const Valori &valori)
{
    const LayoutReport &layout = m_layout.sottoreport.at(oggetto.contenuto);
    Formule formule = layout.formule;
    for (const auto &[nome, colonna] : m_layout.consegnate) {
        if (formule.contiene(nome))
            formule.imposta(nome, {u"?"_s, {valori[size_t(colonna)]}});
    }
    righe({layout, formule, {}, {}}, Posto{oggetto.contenuto, posto.sinistra + oggetto.area.left()});
}

void Impaginatore::stampa(const Sezioni &sezioni, const Posto &posto, const Valori &valori)
{
    for (const SezioneReport &sezione : sezioni)
        stampa(sezione, posto, valori, 0);
}

void Impaginatore::stampa(const SezioneReport &sezione, const Posto &posto, const Valori &valori, double seguito)
{
    if (!siStampa(sezione, valori))
        return;
    SezioneInStampa evento(sezione, posto.sottoreport, valori);
    if (m_evento)
        m_evento(evento);
    Composizione composta(sezione, evento, valori, m_layout.stili, posto.sinistra);
    // What no page can hold begins here; anything else stays whole.
    const bool traboccante = composta.altezza > m_fondo - m_inizio;
    // When even an empty page cannot hold the section with what follows, only its own height
    // counts.
    if (composta.altezza + seguito > m_fondo - m_inizio)
        seguito = 0;
    const bool nonEntra = m_y + composta.altezza + seguito > m_fondo + tolleranza && !traboccante;
    // With m_fondo at 280 and m_y at 262, a section of 10 fits alone but not with 14 to follow, so
    // it moves on. At the top of a page there is no break, which would leave that page blank.
    if (!m_cornice && m_y > m_inizio && (sezione.nuovaPagina || nonEntra))
        nuovaPagina();
    posa(std::move(composta.segni), composta.altezza);
    // posa() has moved m_y below the section, where the sub-reports begin, one after the other.
    for (const OggettoReport &oggetto : sezione.oggetti) {
        if (oggetto.tipo == OggettoReport::Sottoreport)
            sottoreport(oggetto, posto, valori);
    }
}

void Impaginatore::posa(std::vector<Segno> segni, double altezza)
{
    const auto scrivi = [this](Segno &segno) {
        segno.area.translate(0, m_y);
        // The page that a sign falls on is known only here.
        segno.testo.replace(Segnaposto::pagina, QString::number(m_documento.pagine()));
        m_documento.aggiungi(std::move(segno));
    };
    // A section longer than a page goes on in the next one, between two lines.
    while (!m_cornice && m_y + altezza > m_fondo + tolleranza) {
        const double spazio = m_fondo - m_y;
        const auto resto = std::ranges::stable_partition(
            segni, [spazio](const Segno &segno) { return segno.area.bottom() <= spazio + tolleranza; });
        const bool nessuno = resto.begin() == segni.begin();
        // Either just empty space passes the end, or not even a fresh page takes a sign and the
        // loop would not finish. The rest is then written as it is.
        if (resto.empty() || (nessuno && m_y <= m_inizio))
            break;
        if (nessuno) {
            nuovaPagina();
            continue;
        }
        // The rest moves up so that its highest sign starts the next page. With 80 mm left, a text
        // of 100 in lines of 4 leaves 20 lines here, taglio is 80, and 20 mm go on. Writing comes
        // before nuovaPagina(), which changes both m_y and the page.
        const double taglio =
            std::ranges::min(resto, {}, [](const Segno &segno) { return segno.area.top(); }).area.top();
        std::for_each(segni.begin(), resto.begin(), scrivi);
        segni.erase(segni.begin(), resto.begin());
        for (Segno &segno : segni)
            segno.area.translate(0, -taglio);
        altezza -= taglio;
        nuovaPagina();
    }
    std::ranges::for_each(segni, scrivi);
    m_y += altezza;
}

void Impaginatore::iniziaPagina()
{
    m_documento.nuovaPagina();
    m_y = m_layout.margini.top();
    m_cornice = true;
    stampa(m_layout.pagina.testata, m_principale, m_correnti);
    for (const Ripetuta &una : m_ripetute)
        stampa(*una.sezione, *una.posto, una.valori, 0);
    m_cornice = false;
    // Repeated headers make this differ from page to page. From here on, m_y above m_inizio means
    // that the page already holds something.
    m_inizio = m_y;
}

void Impaginatore::finisciPagina()
{
    m_cornice = true;
    m_y = m_fondo;
    stampa(m_layout.pagina.piede, m_principale, m_correnti);
    m_cornice = false;
}

void Impaginatore::nuovaPagina()
{
    m_lavoro.vaiA();
    finisciPagina();
    iniziaPagina();
}
