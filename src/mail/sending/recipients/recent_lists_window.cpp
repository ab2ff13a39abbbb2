#include "core/window.h"
#include "mail/sender/queue.h"
#include "ui/grid.h"

namespace {

// The lists that earlier hand-overs left unsent in the given queue. Hands back the row of the chosen one.
class frmDatiRecenti : public Finestra
{
public:
    frmDatiRecenti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void scegli();

    static std::vector<ColonnaGriglia> colonne();

    Griglia *m_elenchi = conNome(u"dbgElenchi"_s, new Griglia(colonne()));
};

const Catalogo::Voce<frmDatiRecenti> voce(u"frmDatiRecenti", Area::Libera);

frmDatiRecenti::frmDatiRecenti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Dati Recenti"_s);
    disponi(this,
            Colonna{m_elenchi,
                    Pulsanti{{}, {pulsante(u"cmdVisualizza"_s, u"&Visualizza"_s, [this] { scegli(); }), uscita()}}});
    quando(m_elenchi, &Griglia::scelta, [this] { scegli(); });
    const Condizione sql = apertura.dati.come<Spedizione::Coda>().recenti();
    m_elenchi->mostra(db(), sql.testo, sql.valori);
}

std::vector<ColonnaGriglia> frmDatiRecenti::colonne()
{
    const auto oVuoto = [](const Record &, Cella &cella) {
        if (cella.testo.isEmpty())
            cella.testo = u"(senza oggetto)"_s;
    };
    const auto senzaSecondi = [](const Record &, Cella &cella) { cella.testo.truncate(5); };
    return {{.chiave = u"Oggetto"_s, .titolo = u"Oggetto"_s, .larghezza = 46, .aspetto = oVuoto},
            {u"Data Emissione"_s, u"Data"_s, 13, Formato::Data},
            {.chiave = u"Ora Emissione"_s, .titolo = u"Ora"_s, .larghezza = 8, .aspetto = senzaSecondi},
            {u"destinatari"_s, u"Destinatari"_s, 12}};
}

void frmDatiRecenti::scegli()
{
    const auto elenco = m_elenchi->corrente();
    proseguiSe(elenco.has_value());
    m_esito.riga = elenco->lungo(u"ID");
    m_esito.confermato = true;
    accept();
}

} // namespace
