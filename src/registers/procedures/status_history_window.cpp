#include "core/window.h"
#include "registers/procedures/events.h"
#include "ui/grid.h"

// What happened to a member on the register. Only the latest event can be taken back.
class frm02 : public Finestra
{
public:
    frm02(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    void elimina();

    Griglia *m_eventi;
};

static const Catalogo::Voce<frm02> voce(u"frm02", Area::Albo);

frm02::frm02(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_eventi(new Griglia({{u"data"_s, u"Data"_s, 12, Formato::Data},
                            {u"registro"_s, u"Registro"_s, 16},
                            {u"evento"_s, u"Evento"_s, 70}}))
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(
            u"Storico - "_s
            + db().valore(u"SELECT RTRIM(ds_cognome) || ' ' || RTRIM(ds_nome) FROM ragioniere WHERE cd_matr = ?"_s,
                          apertura.cdMatr)
                  .toString());
    QPushButton *elimina = pulsante(u"cancella"_s, u"Ca&ncella"_s, [this] { this->elimina(); });
    elimina->setEnabled(sessione.utente.puo(Area::AlboPratiche, Modificare));
    disponi(this, Colonna{m_eventi, Fila{elimina, Spazio{}, pulsante(u"esci"_s, u"&Uscita!"_s, [this] { close(); })}});
    carica();
}

void frm02::carica()
{
    const Condizione storico = Eventi::storico(apertura().cdMatr);
    m_eventi->mostra(db(), storico.testo, storico.valori);
}

void frm02::elimina()
{
    const auto evento = m_eventi->corrente();
    if (!evento || !dialogo().conferma(u"Vuoi cancellare la riga selezionata?"_s))
        return;
    Eventi::eliminaUltimo(sessione(), evento->lungo(u"riga"));
    m_esito.confermato = true;
    carica();
    dialogo().mostra(u"Operazione correttamente eseguita"_s, Icona::Informazione, sessione().edizione.titoloEnte);
    Eventi::pubblica(sessione(), apertura().cdMatr);
}
