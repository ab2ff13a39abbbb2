#include "core/operations.h"
#include "registers/common/people/tax_code.h"
#include "registers/other/archive_window.h"
#include "registers/other/bodies/bodies.h"
#include "registers/other/hand_on_bar.h"
#include "registers/other/records.h"

// The bodies and companies. With the operations CS, OC, GE and SO it is a picker and hands back the key.
class enti : public FinestraArchivio
{
public:
    enti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento filtro();
    Elemento dettaglio();

    Condizione elenco() const override;
    int registra(const QVariantMap &valori) override;
    void adatta() override;
    void controlla() const;
    void svuotaFiltro();

    QMap<QString, CampoTesto *> m_filtri; // by column
    CampoOpzioni *m_ordine = conNome(u"Op"_s, new CampoOpzioni({{u"Nome"_s, u"ds_ente"_s},
                                                                {u"Comune"_s, u"ds_comune"_s},
                                                                {u"Prov."_s, u"cd_sg_prov"_s},
                                                                {u"Sigla"_s, u"cd_sg_ente"_s}},
                                                               u"ds_ente"_s, Qt::Horizontal));
    QPushButton *m_studi = pulsante(u"cmdAssociati"_s, u"&Studi Ass."_s, [this] {
        Catalogo::apri(sessione(), u"frmLAsso"_s,
                       {.classe = u"E"_s, .cdMatr = chiave(), .nominativo = m_letto->testo(u"ds_ente")}, this);
    });
};

static const Catalogo::Voce<enti> voce(u"enti", Area::Libera);

static std::vector<ColonnaGriglia> colonne()
{
    return {{u"ds_intestazione"_s, u"Intestazione"_s, 14},
            {u"cd_sg_ente"_s, u"Sigla"_s, 9},
            {u"ds_ente"_s, u"Denominazione"_s, 38},
            {u"ds_ind"_s, u"Indirizzo"_s, 28},
            {u"cd_cap"_s, u"C.A.P."_s, 7},
            {u"ds_comune"_s, u"Comune"_s, 20},
            {u"cd_sg_prov"_s, u"Prov"_s},
            {u"ind_internet"_s, u"Email"_s, 28},
            {u"ds_legalmail"_s, u"PEC"_s, 28},
            {u"ds_sitoweb"_s, u"Sito Web"_s, 24},
            {u"nr_tel1"_s, u"Telefono"_s, 14},
            {u"nr_tel2"_s, u"Telefono 2"_s, 14},
            {u"nr_fax"_s, u"Fax"_s, 14},
            {u"TxtSpedizione"_s, u"Spedizione"_s},
            {u"cd_partita_iva"_s, u"Partita IVA"_s, 13},
            {u"cd_fiscale"_s, u"Codice Fiscale"_s, 22},
            {u"ds_note"_s, u"Note"_s, 30}};
}

enti::enti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraArchivio(sessione, apertura, padre,
                       {.classe = u"E"_s,
                        .conteggio = u"%1 enti"_s,
                        .misura = {1140, 600},
                        .perScegliere = {Operazioni::SceltaSocio, u"OC"_s, u"GE"_s, u"SO"_s},
                        .segueElenco = true})
{
    setWindowTitle(u"Gestione Enti e Società"_s);
    prepara(
        {.area = Area::Libera,
         .comandi = {.inserisci = {u"cmdInserisci"_s, u"&Inserisci"_s}, .elimina = {u"cmdCancella"_s, u"Ca&ncella"_s}},
         .obbligatori = {{u"ds_ente"_s, u"La descrizione dell'ente è obbligatoria!"_s}},
         .controlla = [this] { controlla(); },
         .domandaElimina = u"Confermi la cancellazione dell'ente?"_s,
         .elimina = [this] { Enti::elimina(this->sessione(), chiave()); },
         .titoloElimina = u"ELIMINAZIONE ENTI"_s});
    m_elenco->impostaColonne(colonne());
    auto *inoltro = new BarraInoltro(
        *this, m_elenco, {u"Destinatari.xls"_s, Enti::esporta, [this](const QList<int> &righe) { prenota(righe); }});
    avvia(u"tabEnti"_s, {{u"Elenco Enti e Società", Colonna{filtro(), lista(), inoltro}}, {u"Dettaglio", dettaglio()}},
          {m_studi});
    quando(findChild<QPushButton *>(u"cmdModifica"_s), &QPushButton::clicked, [this] {
        if (occupata())
            portaA(m_campi.campo(u"ds_ente"_s)->widget());
    });
}

Elemento enti::filtro()
{
    const auto casella = [this](const QString &colonna, int lunghezza) {
        auto *campo = conNome(u"txtFiltro%1"_s.arg(m_filtri.size()), new CampoTesto(lunghezza));
        campo->soloMaiuscole();
        quando(campo, &QLineEdit::returnPressed, [this] { CaricaElenco(); });
        return m_filtri[colonna] = campo;
    };
    quando(m_ordine, &CampoOpzioni::cambiata, [this] { CaricaElenco(); });
    return Gruppo{u"Ordinamento e filtro",
                  Colonna{Quadro{{{u"N&ome", casella(u"ds_ente"_s, 60)},
                                  {u"Comune", casella(u"ds_comune"_s, 30)},
                                  {u"Prov.", casella(u"cd_sg_prov"_s, 2)},
                                  {u"Sigla", casella(u"cd_sg_ente"_s, 15)}}},
                          Fila{etichetta(u"Or&dina per"_s, m_ordine), m_ordine, Spazio{},
                               pulsante(u"cmdCerca"_s, u"Ce&rca"_s, [this] { CaricaElenco(); }),
                               pulsante(u"cmdSvuota"_s, u"Svuota &filtro"_s, [this] {
                                   svuotaFiltro();
                                   CaricaElenco();
                               })}}};
}

Elemento enti::dettaglio()
{
    CampoTesto *cap = testo(u"cap", u"cd_cap");
    CampoTesto *comune = testo(u"comune", u"ds_comune");
    CampoTesto *prov = maiuscolo(u"prov", u"cd_sg_prov");
    return Colonna{
        Quadro{
            {{u"Intestaz.", testo(u"Intestazione", u"ds_intestazione")},
             {u"Sigla", maiuscolo(u"sigla", u"cd_sg_ente")}},
            {{u"Nome", testo(u"descrente", u"ds_ente")}},
            {{u"Indirizzo", testo(u"indirizzo", u"ds_ind")}},
            {{u"C.A.P.", cap},
             {u"Comune", comune},
             {u"Prov.", Fila{prov, avviso(u"pbSedeWarning"_s, cap, comune, prov), Spazio{}}}},
            {{u"P.IVA", maiuscolo(u"fiscale", u"cd_partita_iva")},
             {u"Cod.Fisc.", maiuscolo(u"codfisc", u"cd_fiscale")}},
            {{u"Telefono", testo(u"telefono1", u"nr_tel1")},
             {u"Telefono 2", testo(u"telefono2", u"nr_tel2")},
             {u"Fax", testo(u"telefax", u"nr_fax")}},
            {{u"Email", testo(u"internet", u"ind_internet")},
             {u"PEC", testo(u"pec", u"ds_legalmail")},
             {u"Sito Web", testo(u"sitoweb", u"ds_sitoweb")}},
            {{u"Spedizione", spedizione(false)}},
        },
        Gruppo{u"Note", m_campi.crea<CampoMemo>(u"ds_note"_s, u"txtNote"_s)},
    };
}

Condizione enti::elenco() const
{
    QMap<QString, QString> testi;
    for (const auto &[colonna, casella] : m_filtri.asKeyValueRange())
        testi[colonna] = casella->testo();
    return Enti::elenco(testi, m_ordine->valore().toString());
}

void enti::svuotaFiltro()
{
    std::ranges::for_each(m_filtri, &Campo::svuota);
}

void enti::controlla() const
{
    const auto valido = [this](const QString &colonna, const QString &domanda) {
        proseguiSe(CodiceFiscale::valido(m_campi.valore(colonna).toString()) || !dialogo().conferma(domanda), colonna);
    };
    valido(u"cd_fiscale"_s, u"Attenzione, il codice fiscale non è corretto. Vuoi correggere?"_s);
    valido(u"cd_partita_iva"_s, u"Attenzione, la partita IVA non è corretta. Vuoi correggere?"_s);
    controllaEmail(u"ind_internet"_s, u"Email"_s);
    controllaEmail(u"ds_legalmail"_s, u"PEC"_s);
}

// What was saved becomes the current row, so no filter may hide it.
int enti::registra(const QVariantMap &valori)
{
    for (const auto &[colonna, casella] : m_filtri.asKeyValueRange()) {
        if (!m_campi.valore(colonna).toString().contains(casella->testo(), Qt::CaseInsensitive))
            casella->svuota();
    }
    return AltriRegistri::scrivi(db(), u"E", m_letto, valori);
}

void enti::adatta()
{
    m_studi->setEnabled(m_letto && !occupata() && Catalogo::apribile(sessione(), u"frmLAsso"_s));
}
