/*
 * Two windows edit the qualifying exam kept in a person's row, on a shared base that loads the
 * row, opens or locks its fields and saves the changes. A derived constructor creates its fields
 * through tipo(), maiuscolo() or m_campi, then passes the layout to avvia(), which starts the
 * mask. From then on the mask works through the callbacks it was given. The kind of exam governs
 * the rest: while it is null, the other fields are locked.
 */
#include "core/editor.h"
#include "registers/common/people/person_class.h"
#include "registers/qualifications/titles/qualification.h"
#include "ui/lists.h"

namespace {

// The qualifying exam of the person whose class and key are handed over. Editions differ in what they keep of it.
class FinestraAbilitazione : public Finestra
{
protected:
    // The mask receives callbacks rather than data, because the fields don't exist until the
    // derived constructor makes them. m_campi is declared ahead of m_maschera, so it is already
    // built when the mask takes its address, and it outlives the mask.
    FinestraAbilitazione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre,
                         const std::vector<Obbligatorio> &obbligatori, const QString &uscita)
        : Finestra(sessione, apertura, padre),
          m_campi(sessione.schema.tabella(tabellaPersona(apertura.classe).nome)),
          m_maschera(this, {.area = apertura.classe == u"P" ? Area::Praticanti : Area::Albo,
                            .campi = {&m_campi},
                            .blocco = {tabellaPersona(apertura.classe).nome, apertura.cdMatr},
                            .comandi = {.uscita = {uscita, u"&Uscita"_s}},
                            .obbligatori = obbligatori,
                            .carica = [this] { carica(); },
                            .adatta = [this] { adatta(); },
                            .controlla = [this] { controlla(); },
                            .salva = [this] { salva(); }})
    {
        setWindowTitle(u"Abilitazione"_s);
    }

    // An exam entered for the wrong person is taken back with its kind.
    CampoLista *tipo(const QString &nome)
    {
        // Has to run before avvia(), since adatta() dereferences m_tipo.
        m_tipo = m_campi.usa(u"cd_abilitazione"_s, nuovaLista(db(), Abilitazione::tipi), nome);
        // The blank first entry lets the user take the kind back. It goes in before the handler is
        // connected, so inserting it sets nothing off.
        m_tipo->insertItem(0, QString());
        quando(m_tipo, &QComboBox::currentIndexChanged, [this] {
            // An index change outside write mode, as when a record is shown, must not empty the
            // other fields.
            if (!m_maschera.scrive())
                return;
            if (m_tipo->valore().isNull())
                std::ranges::for_each(m_campi.tutti(), &Campo::svuota);
            m_maschera.aggiorna();
        });
        return m_tipo;
    }

    CampoTesto *maiuscolo(const QString &colonna, const QString &nome, int lunghezza)
    {
        auto *campo = m_campi.usa(colonna, new CampoTesto(lunghezza), nome);
        campo->soloMaiuscole();
        return campo;
    }

    void avvia(const Modulo &modulo)
    {
        disponi(this, Colonna{modulo, Spazio{}, m_maschera.pulsanti()});
        m_maschera.avvia();
    }

    // Does nothing unless a derived window overrides it. The callback goes through this, so once
    // the derived constructor runs, its override is the one reached.
    virtual void controlla() { }

    CampiTabella m_campi;

private:
    void carica()
    {
        m_persona = Abilitazione::leggi(db(), apertura().classe, apertura().cdMatr);
        m_campi.mostra(m_persona);
    }
    void adatta()
    {
        // In write mode with a null kind, m_tipo alone stays open, so a kind must be chosen first.
        // Outside write mode the kind is locked too.
        for (Campo *campo : m_campi.tutti())
            campo->soloLettura(!m_maschera.scrive() || (campo != m_tipo && m_tipo->valore().isNull()));
    }
    void salva() { Abilitazione::salva(sessione(), apertura().classe, m_persona, m_campi.cambiati()); }

    // The row as it was read, which salva() passes on together with the changes and from which the
    // key is taken.
    Record m_persona;
    CampoLista *m_tipo = nullptr;
    Maschera m_maschera;
};

// The fuller window, with six fields, of which place and session are compulsory.
class frmAbilitazione : public FinestraAbilitazione
{
public:
    frmAbilitazione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraAbilitazione(sessione, apertura, padre,
                               {{u"ds_prov_abil"_s, u"Inserire il luogo di abilitazione."_s},
                                {u"ds_sessione_esame"_s, u"Inserire la sessione di abilitazione."_s}},
                               u"cmdEsci"_s)
    {
        auto *data = m_campi.crea<CampoData>(u"dt_esame"_s, u"sf_mskData"_s);
        quandoLascia(data, [data] { data->esigiLeggibile(); });
        avvia({{u"&Esame", tipo(u"so_cmbEsame"_s)},
               {u"&Data", data},
               {u"&Voto", maiuscolo(u"voto_esame"_s, u"sf_mskVoto"_s, 10)},
               {u"&Luogo", maiuscolo(u"ds_prov_abil"_s, u"so_mskLuogo"_s, 35)},
               {u"&Istituto", maiuscolo(u"ds_istituto_esame"_s, u"sf_mskIstituto"_s, 60)},
               {u"&Sessione", maiuscolo(u"ds_sessione_esame"_s, u"so_mskSessione"_s, 45)}});
    }

private:
    void controlla() override
    {
        // A double quote is refused in the two compulsory texts, and the column goes along to tell
        // which of them is meant.
        for (const QString &colonna : {u"ds_prov_abil"_s, u"ds_sessione_esame"_s})
            esigi(!m_campi.valore(colonna).toString().contains(u'"'), u"Il campo non può contenere il carattere \"."_s,
                  colonna);
    }
};

// The shorter window: kind, date and place, none of them compulsory. Its date lives in
// dt_abilitazione, whereas frmAbilitazione uses dt_esame.
class abilitazione : public FinestraAbilitazione
{
public:
    abilitazione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraAbilitazione(sessione, apertura, padre, {}, u"cmdUscita"_s)
    {
        avvia({{u"Tipo &Esame", tipo(u"listesami"_s)},
               {u"&Data", m_campi.crea<CampoData>(u"dt_abilitazione"_s, u"edata"_s)},
               {u"&Luogo", maiuscolo(u"ds_prov_abil"_s, u"luogo"_s, sessione.edizione.e({u"MERIDANT"}) ? 64 : 35)}});
    }
};

const Catalogo::Voce<frmAbilitazione> completa(u"frmAbilitazione", Area::Libera);
const Catalogo::Voce<abilitazione> breve(u"abilitazione", Area::Libera);

} // namespace
