/*
 * Fills one grid from either of two tables, moves to the first municipality with the initial of
 * the typed text and puts the chosen row into m_esito. Both queries use the aliases comune,
 * provincia and riga, so the grid and scegli() needn't know which table was read. The rowid handed
 * back therefore has a meaning only together with the mode the window was opened in.
 */
#include "core/window.h"
#include "ui/grid.h"

// Looks a municipality up that was typed wrong. Opened with the typed text; modes RR and RP list those of the tax
// collection service, the others those of Italy. Hands back the name in capitals and the row.
class italia : public Finestra
{
public:
    italia(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void vaiAllaLettera(const QString &testo);
    void scegli();

    Griglia *m_elenco;
};

static const Catalogo::Voce<italia> voce(u"italia", Area::Libera);

italia::italia(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_elenco(conNome(u"elenco"_s, new Griglia))
{
    setWindowTitle(u"Comuni"_s);
    const bool riscossione = apertura.operazione == u"RR" || apertura.operazione == u"RP";
    m_elenco->impostaColonne({{u"comune"_s, u"Comune"_s, 40}, {u"provincia"_s, u"Prov."_s, 5}});
    // Municipalities of Italy with an end date are left out. The order by name is what makes the
    // first match in vaiAllaLettera() the start of a letter.
    m_elenco->mostra(db(), riscossione
                               ? u"SELECT ds_comune AS comune, cd_sg_prov AS provincia, rowid AS riga FROM tb_comune "
                                 "ORDER BY ds_comune"_s
                               : u"SELECT Comune AS comune, Provincia AS provincia, rowid AS riga "
                                 "FROM italia_comuni WHERE DataFine IS NULL ORDER BY Comune"_s);
    quando(m_elenco, &Griglia::scelta, [this] { scegli(); });

    auto *nota = new QLabel(u"Controllare se il Comune inserito è stato scritto correttamente!\n\n"_s
                            + (riscossione ? u"Una volta trovato fare doppio click sul comune"_s
                                           : u"Fare doppio click con il mouse sul comune (evidenziato in rosso)"_s)
                            + u" per aggiornare direttamente la maschera precedente!"_s);
    nota->setWordWrap(true);
    // The red highlight belongs to the list of Italy alone, whose note tells the user to look for
    // the red row.
    if (!riscossione) {
        QPalette rosso = m_elenco->palette();
        rosso.setColor(QPalette::Highlight, QColor(0xb3, 0x26, 0x1e));
        m_elenco->setPalette(rosso);
    }
    const Colonna contenuto{
        nota,
        m_elenco,
        Pulsanti{{}, {pulsante(u"cmdConferma"_s, u"&Conferma"_s, [this] { scegli(); }), uscita()}},
    };
    disponi(this, contenuto);
    // Only the initial is used, as the rest may be misspelt: " rma" goes to the first name with R.
    // An empty text matches the first row.
    vaiAllaLettera(apertura.testo.trimmed().left(1));
}

// Ignores case and stops at the first match. Without one the current row stays where it was.
void italia::vaiAllaLettera(const QString &testo)
{
    const ModelloGriglia *modello = m_elenco->modello();
    for (int riga = 0; riga < m_elenco->righe(); ++riga) {
        if (modello->testo(riga, 0).startsWith(testo, Qt::CaseInsensitive))
            return m_elenco->vaiA(riga);
    }
}

void italia::scegli()
{
    const auto riga = m_elenco->corrente();
    if (!riga)
        return;
    const QString nome = riga->testo(u"comune").toUpper();
    // The list may hold an entry that stands for a wrong or missing municipality. Choosing it
    // closes the window with its text and row but without confirmation, so the caller must look at
    // confermato. The comparison works on the name already in capitals.
    m_esito.confermato = nome != u"COMUNE ERRATO O MANCANTE";
    m_esito.testo = nome;
    m_esito.riga = riga->lungo(u"riga");
    close();
}
