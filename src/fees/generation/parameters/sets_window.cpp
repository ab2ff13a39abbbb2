/*
 * Shows the stored fee parameter sets of one kind of subject in a grid and lets the user choose
 * one. The constructor reads the subjects from the opening data and fills the grid. The button and
 * the grid's own choice signal both end in scegli, which loads the whole set, puts it in m_esito
 * and accepts the window.
 */
#include "core/window.h"
#include "fees/generation/parameters/fee_set.h"
#include "ui/grid.h"

using namespace Quote;

// The stored sets of the subjects that it is opened for; hands back the chosen one as ParametriQuota.
class frmQuoteRicerca : public Finestra
{
public:
    frmQuoteRicerca(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void scegli();

    Griglia *m_elenco;
};

static const Catalogo::Voce<frmQuoteRicerca> voce(u"frmQuoteRicerca", Area::Quote);

frmQuoteRicerca::frmQuoteRicerca(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_elenco(new Griglia({{u"cd_anno"_s, u"Anno"_s, 6},
                            {u"emissione"_s, u"Tipo Emissione Quota"_s},
                            {u"albo"_s, sessione.edizione.titoloEnte, 18},
                            {.chiave = u"descrizione"_s,
                             .titolo = u"Descrizione parametri di calcolo"_s,
                             .larghezza = 64,
                             .aspetto = [](const Record &riga, Cella &cella) {
                                 cella.testo = ParametriQuota::da(riga).descrizione();
                             }}}))
{
    setWindowTitle(u"Ricerca Quote"_s);
    const Soggetti soggetti = soggettiDi(apertura);
    const Condizione dove = diSoggetti(soggetti);
    // A set with nr_albo 0 matches no register but stays, thanks to the left join; one with
    // another number that finds no name is left out. descrizione is selected empty because the
    // column's aspetto builds its text from the row.
    m_elenco->mostra(db(),
                     u"SELECT tb_quote.*, IIF(tipo = 'P', 'Principale', 'Suppletivo') AS emissione, "
                     "IIF(fl_albo, ds_collegio, 'Tutti') AS albo, '' AS descrizione FROM tb_quote "
                     "LEFT JOIN tb_collegio_setup USING (nr_albo) WHERE (nr_albo = 0 OR ds_collegio IS NOT NULL) "
                     "AND %1 ORDER BY cd_anno DESC, nr_albo, tipo"_s.arg(dove.testo),
                     dove.valori);

    const QStringList chi{u"Iscritti all'Ravi"_s, u"Iscritti all'Elenco Speciale"_s, u"Praticanti"_s,
                          u"Società tra Professionisti"_s};
    QPushButton *seleziona = pulsante(u"Seleziona"_s, u"&Seleziona"_s, [this] { scegli(); });
    seleziona->setEnabled(m_elenco->righe() > 0);
    m_elenco->setEnabled(m_elenco->righe() > 0);
    // The value of soggetti is the index into chi, so the names must stay in the order of the
    // enumerators.
    const Gruppo elenco{u"Elenco dei parametri per il calcolo delle quote - "_s + chi[int(soggetti)],
                        conNome(u"Grid1"_s, m_elenco)};
    disponi(this, Colonna{elenco, Pulsanti{{}, {seleziona, uscita(u"Annulla"_s, u"&Annulla"_s)}}});
    quando(m_elenco, &Griglia::scelta, [this] { scegli(); });
}

void frmQuoteRicerca::scegli()
{
    const auto riga = m_elenco->corrente();
    if (!riga)
        return;
    // The row serves to find the set, which is read again from the database. It may have gone
    // since the grid was filled; esigi must then stop here, as the next step dereferences the
    // result.
    const auto scelti = leggiParametri(db(), ParametriQuota::da(*riga));
    esigi(scelti.has_value(), u"Record non trovato!"_s, {}, Icona::Errore, u"Ricerca Quote"_s);
    m_esito.dati = *scelti;
    m_esito.confermato = true;
    accept();
}
