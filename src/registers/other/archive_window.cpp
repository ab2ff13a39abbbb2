#include "registers/other/archive_window.h"

#include "core/record_editor.h"
#include "registers/common/people/person_class.h"
#include "registers/common/places/address_check.h"
#include "registers/other/records.h"

#include <QScopedValueRollback>

namespace {

enum Scheda { Elenco, Dettaglio };

} // namespace

FinestraArchivio::FinestraArchivio(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, Forma forma)
    : FinestraElenco(sessione, apertura, padre, forma.classe),
      m_campi(sessione.schema.tabella(tabellaPersona(forma.classe).nome)),
      m_forma(std::move(forma))
{
    m_elenco->setObjectName(u"dbgRicerca"_s);
    resize(m_forma.misura);
}

void FinestraArchivio::prepara(Maschera::Regole regole)
{
    m_comandi = regole.comandi;
    for (const Obbligatorio &obbligatorio : regole.obbligatori)
        m_obbligatori << obbligatorio.campo.nome;
    regole.campi = {&m_campi};
    regole.carica = [this] { carica(); };
    regole.nuovo = [this] { nuovo(); };
    regole.inseribile = [this] { return !cerca(); };
    regole.adatta = [this] { aggiornaControlli(); };
    regole.salva = [this] {
        m_nuovo = !m_letto;
        m_chiave = registra(m_nuovo ? m_campi.valori() : m_campi.cambiati());
    };
    regole.salvato = [this] { salvato(); };
    regole.presente = [this] { return modificabile(); };
    regole.elimina = [this, elimina = regole.elimina] {
        elimina();
        m_chiave = 0;
        CaricaElenco();
    };
    m_maschera = std::make_unique<MascheraSulRecord>(this, std::move(regole), [this](Modo modo) {
        return modo == Modo::Inserimento ? DaBloccare{} : DaBloccare{tabellaPersona(m_forma.classe).nome, m_chiave};
    });
}

void FinestraArchivio::avvia(const QString &nome, const Schede &schede, const std::vector<Elemento> &altri)
{
    m_schede = conNome(nome, schede.linguette());
    disponi(this, Colonna{schede, m_maschera->pulsanti(altri)});
    m_ricerca.avvia(this, m_maschera.get(), m_comandi, [this] { eseguiRicerca(); });
    quando(findChild<QPushButton *>(m_comandi.annulla.nome), &QPushButton::clicked, [this] { concludiRicerca(0); });
    quando(m_schede, &QTabWidget::currentChanged,
           [this](int scheda) { scheda == Elenco ? rigaCambiata() : m_maschera->aggiorna(); });
    quando(m_elenco, &Griglia::rigaCambiata, [this] { rigaCambiata(); });
    quando(m_elenco, &Griglia::scelta, [this] { scegli(); });
    m_maschera->avvia();
    CaricaElenco();
    m_elenco->setFocus();
}

Elemento FinestraArchivio::lista()
{
    return Colonna{m_elenco, m_conteggio};
}

QPushButton *FinestraArchivio::pulsanteTrova(const QString &nome, const QString &testo)
{
    return m_trova = pulsante(nome, testo, [this] { iniziaRicerca(); });
}

void FinestraArchivio::CaricaElenco()
{
    {
        const QScopedValueRollback inCorso(m_elenca, true);
        const Condizione righe = elenco();
        m_elenco->mostra(db(), righe.testo, righe.valori);
        if (m_chiave)
            m_elenco->vaiA(u"cd_matr", m_chiave);
    }
    m_conteggio->setText(m_forma.conteggio.arg(m_elenco->righe()));
    rigaCambiata();
}

int FinestraArchivio::chiaveInElenco() const
{
    const auto riga = m_elenco->corrente();
    return riga ? riga->intero(u"cd_matr") : 0;
}

bool FinestraArchivio::modificabile() const
{
    return m_letto && !m_forma.senzaModifiche.contains(apertura().operazione);
}

// While the list is in sight, the record in hand is never another than that of its current row.
void FinestraArchivio::rigaCambiata()
{
    if (!m_elenca && !occupata())
        m_forma.segueElenco || m_schede->currentIndex() == Elenco ? mostra(chiaveInElenco()) : m_maschera->aggiorna();
}

void FinestraArchivio::scegli()
{
    const int scelto = chiaveInElenco();
    if (!scelto)
        return;
    if (m_forma.perScegliere.contains(apertura().operazione))
        return consegna(scelto);
    mostra(scelto);
    m_schede->setCurrentIndex(Dettaglio);
    aperto();
}

void FinestraArchivio::consegna(int chiave)
{
    m_scelto = chiave;
    close();
}

// A picker is confirmed by a choice, not by a save.
bool FinestraArchivio::puoChiudere()
{
    if (m_forma.perScegliere.contains(apertura().operazione)) {
        m_esito.classe = m_forma.classe;
        m_esito.cdMatr = m_scelto;
        m_esito.confermato = m_scelto != 0;
    }
    return Finestra::puoChiudere();
}

void FinestraArchivio::mostra(int chiave)
{
    m_chiave = chiave;
    m_maschera->ricarica();
}

void FinestraArchivio::carica()
{
    m_letto = m_chiave ? AltriRegistri::leggi(db(), m_forma.classe, m_chiave) : std::nullopt;
    primaDiMostrare();
    m_letto ? m_campi.mostra(*m_letto) : m_campi.svuota();
    std::ranges::for_each(m_avvisi, &AvvisoIndirizzo::mostrato);
}

void FinestraArchivio::nuovo()
{
    m_letto.reset();
    if (!m_forma.segueElenco)
        m_chiave = 0;
    std::ranges::for_each(m_avvisi, &QWidget::hide);
}

void FinestraArchivio::salvato()
{
    CaricaElenco();
    std::ranges::for_each(m_avvisi, &AvvisoIndirizzo::salvato);
    registrato(m_nuovo);
}

void FinestraArchivio::aggiornaControlli()
{
    if (occupata() && m_schede->currentIndex() == Elenco)
        m_schede->setCurrentIndex(Dettaglio);
    m_schede->setTabEnabled(Elenco, !occupata());
    if (m_trova)
        m_trova->setEnabled(!occupata());
    for (const QString &colonna : std::as_const(m_obbligatori))
        m_campi.campo(colonna)->segnaObbligatorio(!cerca());
    m_ricerca.adatta();
    adatta();
}

void FinestraArchivio::iniziaRicerca()
{
    mostra(0);
    std::vector<Campo *> criteri;
    for (const QString &colonna : m_forma.criteri)
        criteri.push_back(m_campi.campo(colonna));
    m_ricerca.inizia(criteri);
}

void FinestraArchivio::eseguiRicerca()
{
    QVariantMap esempio;
    for (const QString &colonna : m_forma.criteri) {
        if (const QVariant valore = m_campi.valore(colonna); !valore.isNull())
            esempio[colonna] = valore;
    }
    concludiRicerca(trova(esempio));
}

void FinestraArchivio::concludiRicerca(int trovato)
{
    if (!m_ricerca.finisci())
        return;
    mostra(trovato);
    m_trova->setFocus();
    if (!m_letto)
        return;
    m_elenco->vaiA(u"cd_matr", trovato);
    aperto();
}
