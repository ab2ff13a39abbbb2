#include "core/window.h"
#include "national/communications/cnog.h"
#include "ui/fields.h"
#include "ui/progress.h"
#include "ui/save_choice.h"

// The workbook for the journalists' national council.
class frmParametri16 : public Finestra
{
public:
    frmParametri16(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void esporta();

    CampoData *m_dal = conNome(u"mskDataCancDal"_s, new CampoData);
    CampoData *m_al = conNome(u"mskDataCancAl"_s, new CampoData);
};

static const Catalogo::Voce<frmParametri16> voce(u"frmParametri16", Area::Export);

frmParametri16::frmParametri16(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Esportazione Iscritti e Cancellati per CNOG"_s);
    auto *cancellati = conNome(u"FlCancellati"_s, new CampoSpunta(u"Esportazione Cancellati"_s));
    const Gruppo periodo{u"Cancellati",
                         Colonna{cancellati, Quadro{{{u"&Da Data decorrenza", m_dal}, {u"&A Data decorrenza", m_al}}}}};
    disponi(this,
            Colonna{periodo, Spazio{},
                    Pulsanti{{}, {pulsante(u"cmdConferma12"_s, u"&Esporta"_s, [this] { esporta(); }), uscita()}}});
    // The first date alone decides; the tick follows it.
    quando(m_dal, &CampoData::textChanged, [this, cancellati] { cancellati->setChecked(!m_dal->vuoto()); });
    quando(cancellati, &CampoSpunta::clicked, [this](bool si) { si ? m_dal->setFocus() : m_dal->clear(); });
}

void frmParametri16::esporta()
{
    const QDate dal = m_dal->data();
    esigi(!dal.isValid() || (m_al->valida() && m_al->data() >= dal), u"La data finale non è corretta!"_s, m_al);
    const QString percorso = fileDaSalvare(dialogo(), u"Esportazione Iscritti e cancellati per CNOG"_s, u"albo.xls"_s);
    std::optional<Clessidra> attesa(std::in_place);
    const Cnog::Esito esito = Cnog::elabora(sessione(), dal, dataDaTesto(m_al->text()));
    esito.tabella.scrivi(percorso);
    attesa.reset();
    dialogo().mostra(u"Elaborazione terminata correttamente.\n%1 righe esportate per %2 anagrafiche."_s
                         .arg(esito.tabella.righe.size())
                         .arg(esito.letti));
    if (!esito.anomalie.isEmpty())
        dialogo().mostraDocumento(Cnog::scriviAnomalie(sessione().cartelle, esito.anomalie));
}
