/*
 * Lists the practices of one person or body and opens the one that is chosen. Both queries come
 * from Soci::studiDi(): the constructor asks without a day whether there are any, then
 * CaricaElencoStudi() fills the grid, again at each click on the box. A choice in the grid runs
 * apriStudio(), which also closes this window.
 */
#include "registers/lists/list_window.h"
#include "registers/practices/partners.h"
#include "ui/fields.h"
#include "ui/yes_no_column.h"

// The practices and companies of the person or body whose class and key it is given. It declines when there are none.
class frmLAsso : public FinestraElenco
{
public:
    frmLAsso(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void CaricaElencoStudi();
    void apriStudio();

    CampoSpunta *m_storico =
        conNome(u"chkTutti"_s, new CampoSpunta(u"&Visualizza tutti gli Studi Associati (storico)"_s));
};

static const Catalogo::Voce<frmLAsso> voce(u"frmLAsso", Area::Libera);

frmLAsso::frmLAsso(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraElenco(sessione, apertura, padre, u"A"_s)
{
    setWindowTitle(u"Selezione Studi Associati e STP"_s);
    // The column names are those of the SELECT in Soci::studiDi(), cd_matr being the key of the
    // practice; the two have to change together.
    conNome(u"GrdGruppi"_s, m_elenco)
        ->impostaColonne({{u"cd_matr"_s, u"Codice"_s, 0, Formato::Numero},
                          {u"ds_descrizione"_s, u"Denominazione"_s, 44},
                          {u"STP"_s, u"STP"_s, 12},
                          colonnaSiNo(u"Fl_legale_rapp"_s, u"Legale Rapp."_s, u""_s),
                          colonnaSiNo(u"Fl_socio_invest"_s, u"Socio investitore"_s, u""_s),
                          colonnaSiNo(u"fl_socio_tecnico"_s, u"Socio tecnico"_s, u""_s),
                          colonnaSiNo(u"Fl_non_socio"_s, u"Non Socio"_s, u""_s),
                          {u"dt_cessazione"_s, u"Data Cessazione"_s, 0, Formato::Data}});
    QPushButton *tutti =
        pulsanteEtichette(u"ButEticTot"_s, u"Etichette per &tutti"_s, [this] { return tutteLeRighe(); });
    // Without the right to modify, the button stays visible but disabled.
    if (!sessione.utente.puo(Area::Libera, Modificare))
        tutti->setEnabled(false);
    disponi(this, Colonna{m_elenco, m_storico, Pulsanti{{tutti}, {uscita(u"ButEsci"_s)}}});
    quando(m_elenco, &Griglia::scelta, [this] { apriStudio(); });
    quando(m_storico, &QCheckBox::toggled, [this] { CaricaElencoStudi(); });
    // Key 0 means that nobody was given: the window stays with an empty grid, and the box, which
    // would start a query, is hidden.
    if (apertura.cdMatr == 0) {
        m_storico->hide();
        return;
    }
    // No day is given, so ceased practices count too. Someone who has only those is not turned
    // away: he sees an empty grid until he ticks the box.
    const Condizione suoi = Soci::studiDi(apertura.classe, apertura.cdMatr);
    esigi(db().esiste(suoi.testo, suoi.valori),
          (apertura.classe == u"E" ? u"L'Ente o Società"_s : u"La persona"_s)
              + u" non fa parte di alcuno Studio Associato!"_s,
          {}, Icona::Informazione);
    CaricaElencoStudi();
}

void frmLAsso::CaricaElencoStudi()
{
    // An invalid date lifts the limit in studiDi(), so ticking the box adds the ceased practices.
    const Condizione sql =
        Soci::studiDi(apertura().classe, apertura().cdMatr, m_storico->isChecked() ? QDate() : dialogo().oggi());
    m_elenco->mostra(db(), sql.testo, sql.valori);
}

// Not over the practices' window itself, from which one can get here through a picker.
void frmLAsso::apriStudio()
{
    // The search goes up the whole chain of parents, because a picker may lie between this window
    // and that of the practices.
    const QString finestra = u"frmAssociati"_s;
    bool giaAperta = false;
    for (const QWidget *sotto = parentWidget(); sotto; sotto = sotto->parentWidget())
        giaAperta |= sotto->objectName() == finestra;
    // Needs a current row in the grid, which is why it is reached from the grid's own signal.
    if (!giaAperta && Catalogo::apribile(sessione(), finestra))
        Catalogo::apri(sessione(), finestra, {.classe = u"A"_s, .cdMatr = m_elenco->corrente()->intero(u"cd_matr")},
                       this);
    // Closes in every case, even when the practice was not opened.
    close();
}
