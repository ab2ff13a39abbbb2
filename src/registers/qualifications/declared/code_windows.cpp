#include "core/list_editor.h"
#include "registers/common/codes/courses.h"
#include "registers/qualifications/declared/certificates.h"

// The code tables of what members declare. Members hold an item by its text: the database carries a new name along.
namespace {

MascheraElenco::Regole codici(const QString &tabella, const VoceTabella &voce, const QString &griglia,
                              const QString &duplicato, const QString &domanda, const QString &inUso)
{
    return {.area = Area::Libera,
            .tabella = {.nome = tabella,
                        .ordine = voce.colonna,
                        .unici = {voce.colonna},
                        .duplicato = duplicato,
                        .inUso = inUso},
            .voci = {voce},
            .senzaVirgolette = true,
            .griglia = griglia,
            .colonne = {{voce.colonna, QString(voce.etichetta).remove(u'&'), 56}},
            .domandaElimina = domanda};
}

class frmGestDatiProf : public FinestraTabella
{
public:
    frmGestDatiProf(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraTabella(
            sessione, apertura, padre, u"Gestione Dati Professionali"_s,
            codici(u"dati_professionali"_s,
                   {u"DatiProf"_s, u"&Dato Professionale"_s, u"s_mskDatiProf"_s, u"Inserire il dato professionale."_s},
                   u"grdDatiProf"_s, u"Il dato è già presente in archivio !"_s, u"Cancellare il dato selezionato?"_s,
                   u"Non è possibile cancellare il dato!\nDati in uso."_s))
    {
    }
};

class frmGestAttSpec : public FinestraTabella
{
public:
    frmGestAttSpec(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraTabella(
            sessione, apertura, padre, u"Gestione Attività Specifiche"_s,
            codici(u"attivita_specifiche"_s,
                   {u"attspec"_s, u"Attività &Specifica"_s, u"s_txtAttSpec"_s, u"Inserire l'attività specifica."_s},
                   u"grdAttSpec"_s, u"L'attività specifica è già presente in archivio !"_s,
                   u"Cancellare l'attività specifica selezionata ?"_s,
                   u"Non è possibile cancellare l'attività specifica !\nL'attività specifica è in uso."_s))
    {
    }
};

class frmGestAttFreq : public Finestra
{
public:
    frmGestAttFreq(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : Finestra(sessione, apertura, padre)
    {
        setWindowTitle(u"Gestione Attestati di Frequenza"_s);
        const Modulo modulo{{u"Attestato di &Frequenza", m_righe.campi().campo(u"attfreq"_s)->widget()},
                            {u"&Tipo corso", m_tipo}};
        disponi(this, Colonna{m_righe.elenco(), modulo, m_fpc, m_righe.pulsanti()});
        mostraRiga(m_tipo, Attestati::conTipi(sessione.edizione));
        m_righe.avvia();
    }

private:
    MascheraElenco::Regole regole()
    {
        MascheraElenco::Regole regole = codici(
            u"attestati_frequenza"_s,
            {u"attfreq"_s, u"Attestato di Frequenza"_s, u"s_txtAttFreq"_s, u"Inserire l'attestato di frequenza."_s},
            u"grdAttFreq"_s, Attestati::duplicato, u"Cancellare l'attestato di frequenza selezionato ?"_s,
            u"Attenzione !!! \nL'attestato di frequenza è movimentato."_s);
        regole.area = Area::Albo;
        regole.colonne.push_back(Attestati::colonnaTipo(sessione().edizione));
        regole.nuovo = [this] { m_tipo->imposta(0); };
        regole.adatta = [this] {
            m_fpc->setVisible(!m_righe.scrive() && m_righe.corrente() && Attestati::daFPC(*m_righe.corrente()));
        };
        regole.protetta = Attestati::daFPC;
        regole.controlla = [this] { confermaTipo(); };
        regole.elimina = [this](const Record &attestato) { elimina(attestato); };
        return regole;
    }

    void confermaTipo()
    {
        if (m_righe.inserisce() || !m_righe.campi().cambiati().contains(u"tip_attfreq"_s))
            return;
        const int titolari = Attestati::titolari(sessione(), m_righe.corrente()->testo(u"attfreq"));
        const QString domanda = u"Ci sono %1 professionisti movimentati con l'Attestato di Frequenza selezionato\n"
                                "Confermi l'aggiornamento della tipologia?"_s;
        if (titolari == 0 || dialogo().conferma(domanda.arg(titolari)))
            return;
        m_righe.annulla();
        proseguiSe(false);
    }

    // One that members hold is first taken from them, and deleted at a second request.
    void elimina(const Record &attestato)
    {
        const QString nome = attestato.testo(u"attfreq");
        if (!Attestati::inUso(db(), nome))
            return m_righe.tabella().elimina(db(), attestato);
        dialogo().mostra(m_righe.tabella().inUso, Icona::Errore);
        proseguiSe(dialogo().confermaConNo(
            u"Vuoi cancellare l'attestato di frequenza selezionato da tutti i professionisti?"_s));
        proseguiSe(dialogo().confermaConNo(
            u"Confermi cancellazione attestato da tutti i professionisti dove è utilizzato?"_s));
        Attestati::togliATutti(db(), nome);
        dialogo().mostra(
            u"Cancellazione attestato da professionisti effettuata. Ora è possibile cancellare la tabella!"_s);
    }

    MascheraElenco m_righe{this, regole()};
    CampoLista *m_tipo =
        m_righe.campi().usa(u"tip_attfreq"_s, nuovaLista(Corsi::voci(sessione().edizione)), u"cmbTipAttFreq"_s);
    QLabel *m_fpc = conNome(u"lblFPC"_s, new Scritta(Attestati::avvisoFPC));
};

const Catalogo::Voce<frmGestDatiProf> datiProfessionali(u"frmGestDatiProf", Area::Libera);
const Catalogo::Voce<frmGestAttSpec> attivita(u"frmGestAttSpec", Area::Libera);
const Catalogo::Voce<frmGestAttFreq> attestati(u"frmGestAttFreq", Area::Libera);

} // namespace
