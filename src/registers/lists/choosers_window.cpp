/*
 * Offers four small choices: a municipality code, a class of component, an external person or
 * body, and a member by way of the person picker. Each window takes its input from the Passaggio
 * it was opened with and leaves its answer in m_esito. Three of them fill m_esito themselves and
 * set confermato just before closing, while scegli takes over the whole result of the window it
 * opens. Lists are loaded before the selection button is enabled or disabled, since that depends
 * on the number of rows.
 */
#include "core/window.h"
#include "registers/lists/choosers.h"
#include "ui/fields.h"
#include "ui/grid.h"

// Small windows in which the user picks one thing. Closed without a choice they hand back nothing.

// The code of a municipality by its postcode, for one member.
class frmIstatByElenco : public Finestra
{
public:
    frmIstatByElenco(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void cerca();
    void scegli();

    // Five characters is also the length that cerca() takes for a complete postcode.
    CampoTesto *m_cap = conNome(u"txtCap"_s, new CampoTesto(5));
    Griglia *m_elenco;
    QPushButton *m_seleziona;
};

static const Catalogo::Voce<frmIstatByElenco> voceIstat(u"frmIstatByElenco", Area::Libera);

frmIstatByElenco::frmIstatByElenco(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_elenco(conNome(u"dbgElenco"_s, new Griglia({{u"Comune"_s, u"Comune"_s, 49},
                                                    {u"Provincia"_s, u"Provincia"_s},
                                                    {u"Cap"_s, u"Cap"_s, 7},
                                                    {u"ISTAT"_s, u"ISTAT"_s, 7}}))),
      m_seleziona(pulsante(u"cmdOK1"_s, u"&Seleziona"_s, [this] { scegli(); }))
{
    // Cleared before anything else, so that only scegli() can put an answer in it.
    m_esito = {};
    setWindowTitle(u"Ricerca Istat per comune "_s + apertura.dati.come<ComuneCercato>().nome);
    const QString iscritto =
        db().valore(u"SELECT ds_cognome || ' ' || ds_nome FROM ragioniere WHERE cd_matr = ?"_s, apertura.cdMatr)
            .toString();
    m_cap->imposta(apertura.dati.come<ComuneCercato>().cap);
    QPushButton *ricerca = pulsante(u"cmdRicerca"_s, u"&Ricerca"_s, [this] { cerca(); });
    // Enter in the postcode field starts a new search instead of closing the window with a choice.
    ricerca->setDefault(true);
    const Colonna contenuto{
        Intestazione{iscritto},
        Fila{etichetta(u"&CAP"_s, m_cap), m_cap, ricerca, Spazio{}},
        m_elenco,
        Pulsanti{{}, {m_seleziona, uscita(u"cmdOK0"_s, u"&Annulla"_s)}},
    };
    disponi(this, contenuto);
    quando(m_elenco, &Griglia::scelta, [this] { scegli(); });
    // Searches at once with the postcode that the opener gave, which also sets the first state of
    // the selection button.
    cerca();
}

void frmIstatByElenco::cerca()
{
    const QString cap = m_cap->testo();
    // A complete postcode must match exactly, while a shorter one is taken as a beginning: "201"
    // also finds "20121". Only the condition's text is joined into the statement; the postcode
    // itself is passed as a bound value.
    const Condizione dove = cap.size() == 5 ? Condizione{u"Cap = ?"_s, {cap}} : iniziaCon(u"Cap"_s, cap);
    m_elenco->mostra(db(), u"SELECT * FROM italia_comuni WHERE "_s + dove.testo + u" ORDER BY Comune"_s, dove.valori);
    // Repeated after each search, because a new postcode can empty the list or fill it again.
    m_seleziona->setEnabled(m_elenco->righe() > 0);
}

void frmIstatByElenco::scegli()
{
    // Without a current row the window still closes, but unconfirmed and with no code.
    if (const auto comune = m_elenco->corrente()) {
        m_esito.dati = ComuneTrovato{comune->testo(u"ISTAT")};
        m_esito.confermato = true;
    }
    close();
}

// The class of a new component of a group or of a practice.
class frmclasse : public Finestra
{
public:
    frmclasse(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);
};

static const Catalogo::Voce<frmclasse> voceClasse(u"frmclasse", Area::Libera);

frmclasse::frmclasse(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    m_esito = {};
    setWindowTitle(u"Scelta del Componente"_s);
    // The order must follow ClassiOfferte::Classe, because the loop below turns the index into
    // that enum. The first two entries share class C and differ only in the elencoSpeciale flag,
    // so whoever reads the result needs both values.
    const struct
    {
        QString testo;
        QString classe;
        bool elencoSpeciale = false;
    } scelte[]{{u"&Ravi "_s + sessione.edizione.professionistiBreve, u"C"_s},
               {u"E&l. Speciale "_s + sessione.edizione.professionistiBreve, u"C"_s, true},
               {u"&Praticante"_s, u"P"_s},
               {u"&Esterno"_s, u"S"_s},
               {u"E&nti e Società"_s, u"E"_s}};
    auto *fila = new QHBoxLayout(this);
    for (int i = 0; i < int(std::size(scelte)); ++i) {
        // Classes not offered are skipped without renumbering the rest: if only Esterno is
        // offered, its button is still butTipoAnagr3 and gives class S.
        if (!apertura.dati.come<ClassiOfferte>().classi.contains(ClassiOfferte::Classe(i)))
            continue;
        // The entry is captured by value, as the scelte array is gone by the time the button is
        // pressed.
        QPushButton *classe = pulsante(u"butTipoAnagr%1"_s.arg(i), scelte[i].testo, [this, scelta = scelte[i]] {
            m_esito.classe = scelta.classe;
            m_esito.elencoSpeciale = scelta.elencoSpeciale;
            m_esito.confermato = true;
            close();
        });
        classe->setAutoDefault(true); // Enter takes the one that has the focus
        fila->addWidget(classe);
    }
    fila->addWidget(uscita(u"cmdAnnulla"_s, u"&Annulla"_s));
}

// An external person (class S) or a body (E); hands back the key.
class frmRicerca : public Finestra
{
public:
    frmRicerca(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);
};

static const Catalogo::Voce<frmRicerca> voceRicerca(u"frmRicerca", Area::Libera);

frmRicerca::frmRicerca(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    m_esito = {};
    // Class E searches the bodies; any other class searches the external persons.
    const bool enti = apertura.classe == u"E";
    setWindowTitle(enti ? u"Ricerca Ente"_s : u"Ricerca Esterno"_s);
    auto *elenco = conNome(u"dbgElenco"_s, new Griglia({{u"Codice"_s, u"Codice"_s, 0, Formato::Numero},
                                                        {u"denominazione"_s, u"Denominazione"_s, 36},
                                                        {u"indirizzo"_s, u"Indirizzo"_s, 32},
                                                        {u"localita"_s, u"Località"_s, 24}}));
    // Both statements name their columns alike, so one grid definition serves bodies and persons.
    // A missing first name is replaced by an empty text, since joining NULL would make the whole
    // name NULL. For a person, the _st address is shown only when its locality is filled in,
    // otherwise the _ab address.
    elenco->mostra(
        db(), enti ? u"SELECT cd_ente AS Codice, ds_ente AS denominazione, ds_ind AS indirizzo, ds_comune AS localita "
                     "FROM enti ORDER BY ds_ente"_s
                   : u"SELECT cd_matr AS Codice, ds_cognome || ' ' || COALESCE(ds_nome, '') AS denominazione, "
                     "CASE WHEN TRIM(COALESCE(ds_localita_st, '')) <> '' THEN ds_indirizzo_st ELSE ds_indirizzo_ab "
                     "END AS indirizzo, COALESCE(NULLIF(ds_localita_st, ''), ds_localita_ab) AS localita "
                     "FROM simpatizzante ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s);
    const auto scegli = [this, elenco] {
        // With no current row the window stays open, unlike frmIstatByElenco, which closes.
        if (!elenco->corrente())
            return;
        // The key goes back in cdMatr for bodies too, although it is then a cd_ente. The caller
        // has to know from the class it asked for which table the key belongs to.
        m_esito.cdMatr = elenco->corrente()->intero(u"Codice");
        m_esito.confermato = true;
        close();
    };
    QPushButton *seleziona = pulsante(u"cmdSeleziona"_s, u"&Seleziona"_s, scegli);
    // The list is not reloaded later, so checking it once is enough.
    seleziona->setEnabled(elenco->righe() > 0);
    disponi(this, Colonna{elenco, Pulsanti{{}, {seleziona, uscita(u"cmdAnnulla"_s, u"&Annulla"_s)}}});
    quando(elenco, &Griglia::scelta, scegli);
}

// Ravi or Elenco Speciale, then the person picker for the operation that the opener gave; hands back the picker's
// choice.
class scegli : public Finestra
{
public:
    scegli(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void apri(bool elencoSpeciale);
};

static const Catalogo::Voce<scegli> voceScegli(u"scegli", Area::Libera);

scegli::scegli(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    m_esito = {};
    setWindowTitle(u"Seleziona Archivi"_s);
    const QString chi = sessione.edizione.professionistiBreve;
    // Both buttons lead to the same picker and differ only in the flag they give to apri().
    QPushButton *albo =
        pulsante(u"cons_ana"_s, u"&Ravi "_s + sessione.edizione.dei() + chi, u"frm00"_s, [this] { apri(false); });
    QPushButton *speciale = pulsante(u"ele_ana"_s, u"&El. Speciale "_s + chi, u"frm00"_s, [this] { apri(true); });
    albo->setDefault(true);
    disponi(this, Fila{albo, speciale, uscita(u"cmdAnnulla"_s, u"&Annulla"_s)});
}

void scegli::apri(bool elencoSpeciale)
{
    // Works on a copy of this window's own opening, so the picker receives everything the opener
    // asked for, with only elencoSpeciale replaced.
    Passaggio persona = apertura();
    persona.elencoSpeciale = elencoSpeciale;
    // The picker's result is taken over whole, confirmed or not. This window then closes in either
    // case, so cancelling the picker does not lead back to the choice between the two archives.
    m_esito = Catalogo::apri(sessione(), u"frm00"_s, persona, this);
    close();
}
