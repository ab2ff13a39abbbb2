/*
 * Lets the user choose how attachments are stamped, and translates between the boxes and a
 * ParametriSegnatura. Three tick boxes, kept in m_modi under the codes N, T and M, exclude one
 * another; modo() derives the chosen code from them. mostra() fills the panel and segnatura()
 * reads it back, while adatta() runs on every toggle to enable the boxes that belong to the chosen
 * mode.
 */
#include "protocol/prints/settings/stamp_panel.h"

#include "protocol/prints/settings/parameters.h"

namespace Protocollo {

PannelloSegnatura::PannelloSegnatura(Finestra &finestra, Maschera &maschera) : m_dialogo(finestra.dialogo())
{
    // Each box is named after the number of modes already entered, so the order of the three calls
    // below gives chkSegnaturaPDF0, 1 and 2.
    const auto perModo = [&](const QString &codice, const QString &testo) {
        auto *spunta = maschera.inModifica(conNome(u"chkSegnaturaPDF%1"_s.arg(m_modi.size()), new CampoSpunta(testo)));
        finestra.quando(spunta, &QCheckBox::toggled, [this] { adatta(); });
        return m_modi[codice] = spunta;
    };
    CampoSpunta *nota = perModo(u"N"_s, u"Inserisci la segnatura sui file PDF come nota (richiede libreria Utils)"_s);
    CampoSpunta *riga = perModo(u"T"_s, u"Inserisci la segnatura sui file PDF nel testo (richiede libreria Utils)"_s);
    CampoSpunta *timbro = perModo(u"M"_s, u"Inserisci la segnatura con scanner protocollatore MicroRei"_s);
    // When the choice moves from N to T, unticking N fires toggled again, so adatta() runs once
    // more with a single box ticked.
    alPiuUna({nota, riga, timbro});
    for (Campo *campo :
         std::initializer_list<Campo *>{m_x, m_y, m_posizione, m_corpo, m_aggiunta, m_sovrascrivi, m_eml})
        maschera.inModifica(campo);
    // Digits or nothing; segnatura() turns an empty box into 0.
    for (CampoTesto *numero : {m_x, m_y, m_corpo})
        numero->accetta(u"\\d*"_s);
    // The code is the count before the entry is added, so codes and list positions agree: 0, 1, 2
    // and so on.
    for (const QString &nome : posizioniSegnatura())
        m_posizione->aggiungi(nome, m_posizione->count());
    m_aggiunta->soloMaiuscole();
    // At most one of the three letters; the box may also stay empty.
    m_aggiunta->accetta(u"[AUDaud]?"_s);
    m_aggiunta->setToolTip(u"Inserire il parametro per i dati da aggiungere alla segnatura"_s);
    m_sovrascrivi->setToolTip(
        u"Mentre scrive la segnatura applica uno sfondo bianco che cancella il contenuto precedente"_s);
    disponi(this, Colonna{nota, Quadro{{{u"Posiz. X (cm)", m_x}, {u"Posiz. Y (cm)", m_y}}}, riga,
                          Quadro{{{u"Posizione", m_posizione}, {u"Dim. Font", m_corpo}, {u"Dati Agg.", m_aggiunta}}},
                          m_sovrascrivi, timbro, m_eml});
    layout()->setContentsMargins({});
}

void PannelloSegnatura::mostra(const ParametriSegnatura &segnatura)
{
    // An empty mode means that no box is ticked and is no error. An unknown code is reported, and
    // then no box matches it either.
    if (!segnatura.modo.isEmpty() && !m_modi.contains(segnatura.modo))
        m_dialogo.mostra(u"Errore durante il caricamento delle opzioni di segnatura!"_s, Icona::Errore);
    for (const auto &[codice, spunta] : m_modi)
        spunta->setChecked(codice == segnatura.modo);
    m_x->imposta(segnatura.orizzontale);
    m_y->imposta(segnatura.verticale);
    // A position has a meaning only in mode T; in the others -1 leaves the list without a
    // selection.
    m_posizione->setCurrentIndex(segnatura.modo == u"T" ? segnatura.posizione : -1);
    m_corpo->imposta(segnatura.corpo);
    m_aggiunta->imposta(segnatura.aggiunta);
    m_sovrascrivi->setChecked(segnatura.sovrascrivi);
    m_eml->setChecked(segnatura.eml == u"S");
    // Needed although toggling calls it too: setChecked() emits nothing when the state stays the
    // same, for instance when no box was or becomes ticked.
    adatta();
}

ParametriSegnatura PannelloSegnatura::segnatura() const
{
    // Unticked boxes give an empty mode, and without a selected position the index is -1.
    return {.modo = modo(),
            .orizzontale = m_x->testo().toInt(),
            .verticale = m_y->testo().toInt(),
            .posizione = m_posizione->currentIndex(),
            .corpo = m_corpo->testo().toInt(),
            .eml = m_eml->isChecked() ? u"S"_s : u"N"_s,
            .sovrascrivi = m_sovrascrivi->isChecked(),
            .aggiunta = m_aggiunta->testo()};
}

QString PannelloSegnatura::modo() const
{
    // The boxes exclude one another, so the first ticked one found is the choice.
    const auto scelto = std::ranges::find_if(m_modi, [](const auto &modo) { return modo.second->isChecked(); });
    return scelto == m_modi.end() ? QString() : scelto->first;
}

// With M, or with no mode at all, both groups are disabled.
void PannelloSegnatura::adatta()
{
    for (QWidget *dellaNota : {m_x, m_y})
        dellaNota->setEnabled(modo() == u"N");
    for (QWidget *dellaRiga : std::initializer_list<QWidget *>{m_posizione, m_corpo, m_aggiunta, m_sovrascrivi})
        dellaRiga->setEnabled(modo() == u"T");
}

void alPiuUna(const std::vector<CampoSpunta *> &spunte)
{
    for (CampoSpunta *una : spunte) {
        // The lambda keeps its own copy of the list, so the caller's may be a temporary. With una
        // as context, the connection ends when that box is destroyed.
        QObject::connect(una, &QCheckBox::toggled, una, [una, spunte](bool scelta) {
            for (CampoSpunta *altra : spunte) {
                // Unticking another box fires its own toggled with false, which changes nothing
                // here, so the handlers do not chase each other.
                if (scelta && altra != una)
                    altra->setChecked(false);
            }
        });
    }
}

} // namespace Protocollo
