/*
 * Collects the choice of a register with its criteria, or of a work group, and hands it to
 * Liste::genera or Liste::generaDaGruppo. The first combo decides which half of the window is
 * visible and which of the two functions runs. After each run the opener is told through the
 * DopoAggiunta that it passed, and the window stays usable for another run on the same list.
 */
#include "core/window.h"
#include "protocol/directory/lists/generation.h"
#include "protocol/directory/lists/lists.h"
#include "ui/grid.h"
#include "ui/lists.h"

// Adds to a list, whose key is the row, all those of a register who meet some criteria, or a whole work group.
class frmProtListaGenerazione : public Finestra
{
public:
    frmProtListaGenerazione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void CaricaSelezioni();
    Elemento criteri();
    CampoTesto *testo(const QString &nome, int lunghezza, const QString &forma = {});
    CampoData *data(const QString &nome);
    // The combo's codes are the enum's own values, put there by CaricaSelezioni, so the cast gives
    // back what was stored.
    Liste::Selezione selezione() const { return Liste::Selezione(m_selezione->codice().toInt()); }
    void adatta();
    void avvia();

    CampoLista *m_selezione = conNome(u"cmbSelezione"_s, new CampoLista);
    CampoLista *m_albo = conNome(u"cmbAlbo"_s, new CampoLista);
    // testo and data run here while the object is still being built, before the constructor's
    // body. They must not use fields declared further down.
    CampoTesto *m_cognomeDa = testo(u"mskCognomeDa"_s, 30);
    CampoTesto *m_cognomeA = testo(u"mskCognomeA"_s, 30);
    CampoData *m_nascitaDa = data(u"mskNascitaDa"_s);
    CampoData *m_nascitaA = data(u"mskNascitaA"_s);
    CampoData *m_iscrizioneDa = data(u"mskIscrizioneDa"_s);
    CampoData *m_iscrizioneA = data(u"mskIscrizioneA"_s);
    CampoTesto *m_capDa = testo(u"mskCapDa"_s, 5, u"\\d*"_s);
    CampoTesto *m_capA = testo(u"mskCapA"_s, 5, u"\\d*"_s);
    CampoTesto *m_provincia = testo(u"mskProvincia"_s, 2, u"[A-Za-z]*"_s);
    CampoLista *m_sesso =
        conNome(u"cmbSesso"_s, nuovaLista({{u"Entrambi"_s, u""_s}, {u"Maschile"_s, u"M"_s}, {u"Femminile"_s, u"F"_s}}));
    // Null until criteri() has run in the constructor; avvia reads it without a test.
    CampoOpzioni *m_stato = nullptr;
    QWidget *m_criteri = nullptr;
    Griglia *m_gruppi = conNome(u"lstGruppi"_s, new Griglia({{u"ds_descrizione"_s, u"Gruppi di Lavoro"_s, 50}}));
};

// The members window opens this one by the same name, so the two strings must change together.
static const Catalogo::Voce<frmProtListaGenerazione> voce(u"frmProtListaGenerazione", Area::Protocollo);

frmProtListaGenerazione::frmProtListaGenerazione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Generazione Lista"_s);
    m_criteri = Gruppo{u"Criteri", criteri()}.riquadro();
    QPushButton *esegue = pulsante(u"cmdAvvia"_s, u"&Avvia"_s, [this] { avvia(); });
    esegue->setEnabled(sessione.utente.puo(Area::Protocollo, Modificare));
    disponi(this, Colonna{Modulo{{u"&Selezione", m_selezione}, {u"&Ravi", m_albo}}, m_criteri, m_gruppi,
                          Pulsanti{{}, {esegue, uscita()}}});
    // The combos are filled before the signal is connected, so adatta does not run on half-loaded
    // lists; the direct call afterwards sets the first state.
    CaricaSelezioni();
    quando(m_selezione, &QComboBox::currentIndexChanged, [this] { adatta(); });
    adatta();
}

void frmProtListaGenerazione::CaricaSelezioni()
{
    m_selezione->aggiungi(u"Ravi"_s, int(Liste::Albo));
    m_selezione->aggiungi(u"Elenco Speciale"_s, int(Liste::ElencoSpeciale));
    // Trainees are offered only to a user who may open their area.
    if (sessione().utente.puo(Area::Praticanti, Aprire))
        m_selezione->aggiungi(u"Registro Praticanti"_s, int(Liste::Praticanti));
    m_selezione->aggiungi(u"Gruppi di Lavoro"_s, int(Liste::Gruppi));
    // The code 0 of 'Tutti' is the value that genera takes as no limit on nr_albo. Rows numbered 0
    // are kept out, as they would mean the same.
    riempiLista(m_albo, db(),
                u"SELECT 'Tutti', 0 UNION ALL SELECT ds_collegio, nr_albo FROM tb_collegio_setup WHERE nr_albo <> 0"_s);
    // Each combo starts on its first entry, so that avvia finds a code to read even if the user
    // touches none.
    for (CampoLista *lista : {m_selezione, m_albo, m_sesso})
        lista->setCurrentIndex(0);
    m_gruppi->mostra(db(), u"SELECT cd_gruppo, ds_descrizione FROM gruppi ORDER BY ds_descrizione"_s);
}

Elemento frmProtListaGenerazione::criteri()
{
    m_stato = conNome(
        u"optStato"_s,
        new CampoOpzioni(
            {{u"Iscritti"_s, u"IS"_s}, {u"Sospesi"_s, u"SO"_s}, {u"Cancellati"_s, u"CA"_s}, {u"Tutti"_s, u"*"_s}},
            u"*"_s, Qt::Horizontal));
    // The asterisk stands for any state here; avvia strips it, and the empty text that remains
    // sets no limit.
    m_stato->imposta(u"*"_s);
    return Colonna{Quadro{{{u"Cognome  da", m_cognomeDa}, {u"a", m_cognomeA}},
                          {{u"Data nascita  da", m_nascitaDa}, {u"a", m_nascitaA}},
                          {{u"Data iscriz.  da", m_iscrizioneDa}, {u"a", m_iscrizioneA}},
                          {{u"CAP  da", m_capDa}, {u"a", m_capA}},
                          {{u"Provincia", m_provincia}, {u"Sesso", m_sesso}}},
                   Gruppo{u"Stato", m_stato}, Spazio{}};
}

CampoTesto *frmProtListaGenerazione::testo(const QString &nome, int lunghezza, const QString &forma)
{
    auto *campo = conNome(nome, new CampoTesto(lunghezza));
    campo->soloMaiuscole();
    // Without a pattern, as for the surnames, only the length and the capitals are imposed.
    if (!forma.isEmpty())
        campo->accetta(forma);
    return campo;
}

CampoData *frmProtListaGenerazione::data(const QString &nome)
{
    auto *campo = conNome(nome, new CampoData);
    // The date is checked when the user leaves the field, not while he is still typing.
    quandoLascia(campo, [campo] { campo->esigiLeggibile(); });
    return campo;
}

void frmProtListaGenerazione::adatta()
{
    const bool gruppi = selezione() == Liste::Gruppi;
    m_criteri->setVisible(!gruppi);
    m_gruppi->setVisible(gruppi);
    // Choosing a register makes sense only from two up, and never for a work group. With a single
    // one the row stays hidden and the combo keeps its starting entry.
    mostraRiga(m_albo, !gruppi && sessione().collegio.numeroAlbi >= 2);
}

void frmProtListaGenerazione::avvia()
{
    const int lista = int(apertura().riga);
    int aggiunti = 0;
    if (selezione() == Liste::Gruppi) {
        // The next line dereferences the current row, so the action has to stop here when no group
        // is selected.
        proseguiSe(m_gruppi->corrente().has_value());
        aggiunti = Liste::generaDaGruppo(db(), lista, m_gruppi->corrente()->intero(u"cd_gruppo"));
    } else {
        aggiunti = Liste::genera(sessione(), lista,
                                 {selezione(), m_albo->codice().toInt(), m_cognomeDa->testo(), m_cognomeA->testo(),
                                  m_nascitaDa->data(), m_nascitaA->data(), m_iscrizioneDa->data(),
                                  m_iscrizioneA->data(), m_capDa->testo(), m_capA->testo(), m_provincia->testo(),
                                  m_sesso->codice().toString(), m_stato->valore().toString().remove(u'*')});
    }
    // A later run that adds nothing must not cancel an earlier success: 5 added and then 0 still
    // leaves the outcome confirmed.
    m_esito.confermato |= aggiunti > 0;
    // The opener is told before the message appears, so its grid is already reloaded behind it.
    // This happens even when nobody was added.
    apertura().dati.comeOVuoto<Liste::DopoAggiunta>().avvisa();
    dialogo().mostra(u"%1 componenti aggiunti alla lista."_s.arg(aggiunti), Icona::Nessuna);
}
