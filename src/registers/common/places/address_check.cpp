/*
 * Checks that postcode, municipality and province of an address agree, and shows the findings as a
 * warning sign with a tool tip. When the user leaves an editable box, the empty boxes are first
 * filled from the municipality table and the result is then checked; showing or saving a record
 * checks without filling. The findings are built as pieces that each end in " - ", and the last
 * separator is cut off at the end.
 */
#include "registers/common/places/address_check.h"

#include "core/report_error.h"
#include "core/setting_names.h"
#include "platform/values/format.h"

namespace {

void togliCessati(std::vector<Luoghi::Comune> &comuni)
{
    std::erase_if(comuni, [](const Luoghi::Comune &comune) { return comune.fine.isValid(); });
}

QString datiCorretti(const Luoghi::Comune &comune)
{
    return u"Dati corretti: %1 %2 (%3) - "_s.arg(comune.cap, comune.nome, comune.provincia);
}

QString rilievoCap(Database &db, const Recapito &recapito)
{
    static const QRegularExpression cinqueCifre(u"^[0-9]{5}$"_s);
    const QString inizio = u"CAP ("_s + recapito.cap;
    // The form is tested before the search because comuniDelCap falls back to the first three
    // digits: 4012 would otherwise be looked up as 40100.
    if (!cinqueCifre.match(recapito.cap).hasMatch())
        return inizio + u") errato! - "_s;
    std::vector<Luoghi::Comune> comuni = Luoghi::comuniDelCap(db, recapito.cap);
    if (comuni.empty())
        return inizio + u") non trovato! - "_s;
    // Read before the ceased ones are removed, since nothing may be left afterwards. The rows are
    // sorted by name, so this is the date of the first name.
    const QDate fine = comuni.front().fine;
    togliCessati(comuni);
    if (comuni.empty())
        return inizio + u") cessato dal "_s + testoData(fine) + u" - "_s;
    if (recapito.comune.isEmpty())
        return {};

    const auto suo =
        std::ranges::find_if(comuni, [&](const Luoghi::Comune &comune) { return comune.chiamato(recapito.comune); });
    if (suo != comuni.end()) {
        // An empty province passes here, because rilievi reports it as missing.
        const bool stessaProvincia = recapito.provincia.isEmpty() || suo->provincia == recapito.provincia.toUpper();
        return stessaProvincia ? QString() : datiCorretti(*suo);
    }
    // A correction is proposed only if exactly one current municipality has the typed name; with
    // several it would be a guess.
    std::vector<Luoghi::Comune> omonimi = Luoghi::comuniDiNome(db, recapito.comune);
    togliCessati(omonimi);
    return inizio + u") incoerente con il Comune ("_s + recapito.comune + u") - "_s
           + (omonimi.size() == 1 ? datiCorretti(omonimi.front()) : QString());
}

} // namespace

QString Recapito::rilievi(Database &db) const
{
    if ((cap + comune + provincia).isEmpty() || provincia.toUpper() == u"EE")
        return {};
    QString testo = cap.isEmpty() ? u"CAP mancante! - "_s : rilievoCap(db, *this);
    if (comune.isEmpty())
        testo += u"Comune mancante! - "_s;
    if (provincia.isEmpty())
        testo += u"Provincia mancante! - "_s;
    // Cuts the last " - ": "CAP mancante! - Provincia mancante! - " loses its final three
    // characters. An empty text has nothing to cut, and chopped must not get more than the length.
    return testo.chopped(testo.isEmpty() ? 0 : 3);
}

void Recapito::completa(Database &db)
{
    // The postcode, if there is one, decides the candidates; the other filled boxes then only
    // narrow them down. Anything but a single survivor leaves the address untouched.
    std::vector<Luoghi::Comune> possibili =
        cap.isEmpty() ? Luoghi::comuniDiNome(db, comune) : Luoghi::comuniDelCap(db, cap);
    togliCessati(possibili);
    std::erase_if(possibili, [this](const Luoghi::Comune &possibile) {
        return (!comune.isEmpty() && !possibile.chiamato(comune))
               || (!provincia.isEmpty() && possibile.provincia != provincia.toUpper());
    });
    if (possibili.size() != 1)
        return;
    const Luoghi::Comune &trovato = possibili.front();
    // A generic postcode such as 40100 stands for a whole city and not for the address, so the box
    // stays empty and is reported as missing.
    if (cap.isEmpty() && !trovato.capGenerico())
        cap = trovato.cap;
    if (comune.isEmpty())
        comune = trovato.nome;
    if (provincia.isEmpty())
        provincia = trovato.provincia;
}

// The label keeps the session by reference and the boxes as bare pointers, so they must outlive
// its use of them.
AvvisoIndirizzo::AvvisoIndirizzo(const Sessione &sessione, CampoTesto *cap, CampoTesto *comune, CampoTesto *provincia)
    : m_sessione(sessione), m_cap(cap), m_comune(comune), m_provincia(provincia)
{
    const int lato = style()->pixelMetric(QStyle::PM_SmallIconSize);
    setPixmap(style()->standardIcon(QStyle::SP_MessageBoxWarning).pixmap(lato));
    QSizePolicy posto(QSizePolicy::Fixed, QSizePolicy::Preferred);
    posto.setRetainSizeWhenHidden(true); // the boxes beside it stay where they are
    setSizePolicy(posto);
    hide();
    for (const CampoTesto *casella : {cap, comune, provincia}) {
        connect(casella, &QLineEdit::editingFinished, this, [this, casella] {
            if (casella->isReadOnly())
                return; // only looked at
            // Qt doesn't support exceptions that leave a slot, so a failing database query is
            // reported here.
            try {
                controlla(Lasciato);
            } catch (const std::exception &errore) {
                segnalaErrore(m_sessione.dialogo, errore, u"ControllaCapComuneProvincia"_s);
            }
        });
    }
}

// CtrlCapComuneProv: 0 never, 1 only whole records, 2 not when saving, any other value always.
bool AvvisoIndirizzo::tocca(Momento momento) const
{
    switch (m_sessione.impostazioni(Impostazioni::CtrlCapComuneProv)) {
    case 0: return false;
    case 1: return momento != Lasciato;
    case 2: return momento != Salvato;
    default: return true;
    }
}

QString AvvisoIndirizzo::controlla(Momento momento)
{
    // An early return leaves the sign and its tool tip as the last check set them.
    if (!tocca(momento))
        return {};
    Recapito recapito{m_cap->testo(), m_comune->testo(), m_provincia->testo()};
    if (momento == Lasciato && !m_cap->isReadOnly()) {
        recapito.completa(m_sessione.db);
        for (const auto &[casella, testo] : {std::pair(m_cap, recapito.cap), std::pair(m_comune, recapito.comune),
                                             std::pair(m_provincia, recapito.provincia)}) {
            // Only changed boxes are written, because setText of a QLineEdit moves the cursor and
            // clears the undo history.
            if (casella->testo() != testo)
                casella->setText(testo);
        }
    }
    const QString rilievi = recapito.rilievi(m_sessione.db);
    // Escaped only when Qt would take the text for rich text; otherwise the escapes themselves
    // could show up in the tool tip.
    setToolTip(Qt::mightBeRichText(rilievi) ? rilievi.toHtmlEscaped() : rilievi); // typed text is only text
    setVisible(!rilievi.isEmpty());
    return rilievi;
}
