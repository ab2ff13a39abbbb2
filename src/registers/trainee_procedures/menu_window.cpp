#include "core/setting_names.h"
#include "registers/trainee_procedures/applications/application_list.h"
#include "registers/trainee_procedures/expiries.h"
#include "registers/trainee_procedures/window_parts.h"

using namespace PratichePrat;

// The trainees' procedures: each entry opens the window that does the work, often by way of the picker.
class pratistr : public Finestra
{
public:
    pratistr(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    struct Passo
    {
        QString nome;
        QString testo;
        QString finestra;
        QString operazione = {};
        bool scrive = true; // closed to those who may only look
        DatiPassati dati = {};
    };

    Elemento gruppo(const char16_t *titolo, const std::vector<Passo> &passi);
    QAction *aggiungi(QMenu *menu, const Passo &passo);
    void preparaMenu();
    bool puoScrivere() const { return sessione().utente.puo(Area::PraticantiPratiche, Modificare); }
    bool apribile(const Passo &passo) const;
    void apri(const Passo &passo);
};

static const Catalogo::Voce<pratistr> voce(u"pratistr", Area::PraticantiPratiche);
static const QString domande = u"selpistr"_s;

pratistr::pratistr(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(sessione.collegio.nome + u" - Gestione pratiche Praticanti"_s);
    const QString scelta = u"RicPrat"_s;
    const Fila passi{
        gruppo(u"Domande", {{u"domiscr"_s, u"Domanda di iscrizione"_s, u"domprat"_s, u"NI"_s},
                            {u"domcanc"_s, u"Domanda di cancellazione"_s, u"domprat"_s, u"CA"_s}}),
        gruppo(u"Delibere",
               {{u"iscralbo"_s, u"Iscrizione al Registro"_s, domande, u"IA"_s},
                {u"iscresame"_s, u"Iscrizione diretta Esame"_s, domande, u"IA"_s, true, DomandePrat::PerEsame{true}},
                {u"cancalbo"_s, u"Cancellazione dal Registro"_s, domande, u"CC"_s}}),
        gruppo(u"Svolgimento della pratica", {{u"cmdinterruzione"_s, u"Interruzione Pratica"_s, scelta, u"IP"_s},
                                              {u"cmdripresa"_s, u"Ripresa Pratica"_s, scelta, u"RP"_s},
                                              {u"cmddelibera"_s, u"Delibera di Sospensione"_s, scelta, u"DS"_s},
                                              {u"cmdrevoca"_s, u"Revoca di Sospensione"_s, scelta, u"RS"_s},
                                              {u"cmdfine"_s, u"Fine Pratica"_s, scelta, u"FP"_s}}),
        gruppo(u"Stampe e consultazione",
               {{u"stampnot"_s, u"Stampa notifiche"_s, domande, u"SN"_s},
                {u"cmdcertificato"_s, u"Stampa Certificati"_s, scelta, u"CP"_s},
                {u"cmdGestAutocert"_s, u"Gestione Autocertificazione"_s, u"frmRicAutocertPrat"_s, {}, false},
                {u"Anag_pra"_s, u"Registro dei praticanti"_s, scelta, u"I"_s, false}}),
    };
    disponi(this, Colonna{passi, Pulsanti{{valoreFisso(u"prov01"_s, sessione.collegio.citta),
                                           valoreFisso(u"dataora"_s, testoData(dialogo().oggi()))},
                                          {uscita(u"Esci"_s, u"&Uscita!"_s)}}});
    preparaMenu();
}

Elemento pratistr::gruppo(const char16_t *titolo, const std::vector<Passo> &passi)
{
    auto *colonna = new QVBoxLayout;
    for (const Passo &passo : passi) {
        QPushButton *nuovo = pulsante(passo.nome, passo.testo, [this, passo] { apri(passo); });
        nuovo->setEnabled(apribile(passo));
        colonna->addWidget(nuovo);
    }
    colonna->addStretch();
    return Gruppo{titolo, colonna};
}

QAction *pratistr::aggiungi(QMenu *menu, const Passo &passo)
{
    QAction *nuova = voceMenu(*this, menu, passo.nome, passo.testo, passo.finestra, [this, passo] { apri(passo); });
    nuova->setEnabled(apribile(passo));
    return nuova;
}

void pratistr::preparaMenu()
{
    QMenuBar *barra = barraMenu(*this);
    aggiungi(barra->addMenu(u"&Modifiche"_s),
             {u"modifpra"_s, u"&Mod. Domande Iscrizione/Cancellazione"_s, domande, u"MO"_s});

    QMenu *cancellazioni = barra->addMenu(u"&Cancellazioni"_s);
    aggiungi(cancellazioni, {u"cancprat"_s, u"&Cancella Domande Iscriz./Cancellazione"_s, domande, u"CP"_s});
    QAction *scaduti = azione(u"mnuCancPratCCT"_s, u"Cancellazione praticanti con CCT scaduto"_s,
                              [this] { ScadenzePrat::CancellaPraticantiCCTScaduto(sessione()); });
    scaduti->setEnabled(puoScrivere());
    cancellazioni->addAction(scaduti);

    QMenu *stampe = barra->addMenu(u"&Stampe"_s);
    aggiungi(
        stampe,
        {u"mnuStampaDomande"_s, u"&Elenco Domande Iscrizione/Cancellazione"_s, u"frmStampaPratichePrat"_s, {}, false});
    aggiungi(stampe, {u"mnuOMStampe"_s, u"&Stampe multiple"_s, u"frmStampeMultiple"_s, {}, false})
        ->setVisible(sessione().edizione.e({u"LUMERADO"}) && sessione().impostazioni(Impostazioni::OperazioniMultiple));
}

bool pratistr::apribile(const Passo &passo) const
{
    if (passo.nome == u"cmdcertificato" && !Catalogo::apribile(sessione(), u"frm04"_s))
        return false;
    return Catalogo::apribile(sessione(), passo.finestra) && (!passo.scrive || puoScrivere());
}

void pratistr::apri(const Passo &passo)
{
    Passaggio apertura{.operazione = passo.operazione, .classe = u"P"_s, .dati = passo.dati};
    if (passo.finestra == domande) // one list serves six entries
        apertura.titolo = sessione().collegio.nome + u" - "_s + QString(passo.testo).remove(u'&');
    Catalogo::apri(sessione(), passo.finestra, apertura, this);
}
