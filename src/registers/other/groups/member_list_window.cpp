/*
 * Shows the members of one group or practice in a grid, opens the window of the current one and
 * exports the list to a workbook. The owner comes with the Passaggio: class G means a group,
 * cdMatr is the owner's code, and numero above zero marks a professional company. Columns, rows
 * and export are all asked of Componenti with that same class, so the grid's columns match the
 * query. The list is loaded at the end of the constructor and again after each visit to a member.
 */
#include "core/window.h"
#include "registers/other/export_file.h"
#include "registers/other/groups/members.h"
#include "ui/grid.h"

// The members of a work group (class G) or of a practice (A). It takes the owner's class, code and name, and the
// registration number of a practice that is a professional company. Confirmed when a member was changed.
class componenti : public Finestra
{
public:
    componenti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    std::vector<ColonnaGriglia> colonne() const;
    void CaricaComponenti();
    void ApriSchedaComponente();
    void esporta();

    const bool m_gruppo;
    // Computed from m_gruppo, so it must stay declared after it.
    const QString m_finestra; // of one member
    // colonne() runs while the window is still being built: it may use the session and the
    // Passaggio, which the base already holds, but not m_scheda, which is declared later.
    Griglia *m_elenco = conNome(u"dbgComponenti"_s, new Griglia(colonne()));
    QPushButton *m_scheda = pulsante(u"mnuScheda"_s, u"&Scheda"_s, [this] { ApriSchedaComponente(); });
};

static const Catalogo::Voce<componenti> voce(u"componenti", Area::Libera);

componenti::componenti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_gruppo(apertura.classe == u"G"),
      m_finestra(m_gruppo ? u"frmComp"_s : u"frmAssociato"_s)
{
    setWindowTitle(u"Lista dei Componenti"_s);
    resize(1180, 520); // the role is in sight
    const QString titolo = m_gruppo ? u"Componenti del Gruppo [%1]"_s : u"Componenti dello Studio Associato [%1]"_s;
    // Cut before the ampersands are doubled, so that the width is measured on the text as seen and
    // no pair is split. A group box takes a single & as a shortcut mark: "Alfa & Beta" has to be
    // passed as "Alfa && Beta".
    QString nome = fontMetrics().elidedText(apertura.nominativo, Qt::ElideRight, 700); // it must not widen the window
    const Gruppo cornice{titolo.arg(nome.replace(u'&', u"&&"_s)), m_elenco};
    cornice.riquadro()->setObjectName(u"frcomponenti"_s);
    disponi(this, Colonna{cornice, Pulsanti{{m_scheda}, {uscita()}}});
    auto *barra = new QMenuBar(this);
    barra->addMenu(u"S&trumenti"_s)->addAction(azione(u"mnuEsportaExcel"_s, u"Esporta in formato &Excel"_s, [this] {
        esporta();
    }));
    layout()->setMenuBar(barra);
    // Goes through the button because click() does nothing on a disabled one, so a row cannot open
    // a window that the button refuses.
    quando(m_elenco, &Griglia::scelta, [this] { m_scheda->click(); });
    CaricaComponenti();
}

std::vector<ColonnaGriglia> componenti::colonne() const
{
    // The export keeps the names.
    static const QHash<QString, QString> titoli{{u"Legale_Rappresentante"_s, u"Legale rappr."_s},
                                                {u"Altro_Professionista"_s, u"Altro prof."_s},
                                                {u"Socio_Tecnico"_s, u"Socio tecnico"_s},
                                                {u"Socio_Investitore"_s, u"Socio investitore"_s},
                                                {u"Non_Socio"_s, u"Non socio"_s},
                                                {u"DataIngresso"_s, u"Data ingresso"_s},
                                                {u"DataUscita"_s, u"Data uscita"_s},
                                                {u"CodiceFiscale"_s, u"Codice fiscale"_s},
                                                {u"PartitaIVA"_s, u"Partita IVA"_s},
                                                {u"Pec"_s, u"PEC"_s},
                                                {u"CodTipoIndirizzo"_s, u"Recapito"_s},
                                                {u"Provincia"_s, u"Prov."_s},
                                                {u"CAP"_s, u"C.A.P."_s},
                                                {u"Tel1"_s, u"Telefono"_s},
                                                {u"Tel2"_s, u"Telefono 2"_s},
                                                {u"Tel3"_s, u"Telefono 3"_s},
                                                {u"TitoloProfessionale"_s, u"Titolo professionale"_s}};
    // Hidden but not left out: ApriSchedaComponente reads both from the current row.
    QStringList nascoste{u"Classe"_s, u"CdMatr"_s};
    // Only a professional company shows these three. A group has no such columns, so for it the
    // names match nothing.
    if (apertura().numero == 0)
        nascoste << u"Altro_Professionista"_s << u"Socio_Tecnico"_s << u"Socio_Investitore"_s;
    std::vector<ColonnaGriglia> tutte;
    for (const QString &nome : Componenti::colonne(sessione(), apertura().classe)) {
        // A column without an entry in titoli, such as Carica, keeps its own name as title. The
        // format goes by the prefix: a new column whose name starts with "Data" would be treated
        // as a date.
        tutte.push_back({nome, titoli.value(nome, nome), 0, nome.startsWith(u"Data") ? Formato::Data : Formato::Testo,
                         nascoste.contains(nome)});
    }
    return tutte;
}

void componenti::CaricaComponenti()
{
    // Taken before mostra replaces the rows.
    const int posto = m_elenco->rigaCorrente();
    const Condizione sql = Componenti::elenco(sessione(), apertura().classe, apertura().cdMatr);
    m_elenco->mostra(db(), sql.testo, sql.valori);
    // Returns to the same position, not to the same person. If the last of five rows (4) was
    // removed, four remain and the cursor goes to 3; an empty list gives -1.
    m_elenco->vaiA(std::min(posto, m_elenco->righe() - 1));
    m_scheda->setEnabled(m_elenco->righe() > 0 && Catalogo::apribile(sessione(), m_finestra));
}

void componenti::ApriSchedaComponente()
{
    // value() counts on a current row: the button is off while the grid is empty.
    const Record scelto = m_elenco->corrente().value();
    // Here class and key are the member's, while those of this window are the owner's; the owner's
    // code travels in dati.
    const Passaggio lui{.classe = scelto.testo(u"Classe"),
                        .cdMatr = scelto.intero(u"CdMatr"),
                        .dati = Componenti::Appartenenza{apertura().cdMatr, apertura().numero > 0}};
    // The |= keeps an earlier yes: if the first member was changed and the second only looked at,
    // the window still reports a change.
    m_esito.confermato |= Catalogo::apri(sessione(), m_finestra, lui, this).confermato;
    CaricaComponenti();
}

void componenti::esporta()
{
    AltriRegistri::esportaDaMenu(dialogo(), u"Componenti.xls"_s, [this](const QString &percorso) {
        // Runs the query again instead of copying the grid, so the grid's titles and hidden
        // columns have no effect on the workbook.
        Componenti::esporta(sessione(), apertura().classe, apertura().cdMatr, percorso);
    });
}
