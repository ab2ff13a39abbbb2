#include "core/list_editor.h"
#include "registers/common/codes/courses.h"
#include "registers/common/people/web_flag.h"
#include "registers/qualifications/declared/certificates.h"

// What a member declares, each item chosen from a code table. All are opened with his key.
namespace {

struct Gestione
{
    QString nome;
    QString testo;
    QString finestra;
};

// The member's items, and the menu that leads to their code table.
class FinestraDichiarati : public Finestra
{
protected:
    using Finestra::Finestra;

    void avvia(const QString &titolo, const Gestione &gestione, MascheraElenco &righe, const Elemento &contenuto)
    {
        setWindowTitle(apertura().nominativo.isEmpty() ? titolo : titolo + u": "_s + apertura().nominativo);
        disponi(this, contenuto);
        auto *barra = new QMenuBar;
        barra->addAction(azione(gestione.nome, gestione.testo, [this, gestione, &righe] {
            Catalogo::apri(sessione(), gestione.finestra, {}, this);
            righe.ricarica();
        }));
        layout()->setMenuBar(righe.inVista(barra));
        righe.avvia();
    }

    // He holds each item once.
    RigheTabella suoi(const QString &tabella, const QString &colonna, const QString &duplicato, bool pubblicati) const
    {
        RigheTabella righe{.nome = tabella,
                           .proprietario = {{u"cd_matr"_s, apertura().cdMatr}},
                           .unici = {colonna},
                           .duplicato = duplicato};
        if (pubblicati)
            righe.insieme = [this] { FlagWeb::imposta(sessione(), apertura().cdMatr); };
        return righe;
    }

    QString delProfessionista() const { return sessione().edizione.del() + sessione().edizione.professione; }
};

VoceTabella scelta(const QString &colonna, const QString &etichetta, const QString &nome, const QString &seVuota,
                   const QString &lista)
{
    return {colonna, etichetta, nome, seVuota, true, false, 0, {}, lista};
}

const Gestione gestioneAttestati{u"mnuGestAttFreq"_s, u"&Gestione Attestati di Frequenza"_s, u"frmGestAttFreq"_s};

VoceTabella sceltaAttestato(int tipo)
{
    return scelta(u"attfreq"_s, u"Attestati di &Frequenza"_s, u"f_cmbAttFreq"_s, Attestati::daScegliere,
                  u"SELECT attfreq FROM attestati_frequenza WHERE %1 IN (0, tip_attfreq) ORDER BY attfreq"_s.arg(tipo));
}

class frmDatiProf : public FinestraDichiarati
{
public:
    frmDatiProf(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraDichiarati(sessione, apertura, padre)
    {
        avvia(u"Dati Professionali Informativi"_s,
              {u"mnuGestDatiProf"_s, u"&Gestione Dati Professionali"_s, u"frmGestDatiProf"_s}, m_righe,
              m_righe.tutto());
    }

private:
    MascheraElenco m_righe{
        this,
        {.area = Area::Albo,
         .tabella = suoi(u"dati_professionali_dich"_s, u"DatiProf"_s, u"Il dato è già presente in archivio !"_s, true),
         .voci = {scelta(u"DatiProf"_s, u"&Dati Professionali"_s, u"f_cmbDatiProf"_s, u"Inserire dato professionale"_s,
                         u"SELECT DatiProf FROM dati_professionali ORDER BY DatiProf"_s),
                  {u"note"_s, u"&Note"_s, u"s_txtNote"_s}},
         .griglia = u"grdDatiProfDich"_s,
         .colonne = {{u"DatiProf"_s, u"Altri Dati Professionali dell'iscritto"_s, 44}, {u"note"_s, u"Note"_s, 40}},
         .domandaElimina = u"Cancellare il dato selezionato?"_s}};
};

class frmAttSpecDich : public FinestraDichiarati
{
public:
    frmAttSpecDich(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraDichiarati(sessione, apertura, padre)
    {
        avvia(u"Attività Specifica Dichiarata"_s,
              {u"mnuGestAttSpec"_s, u"&Gestione Attività Specifiche"_s, u"frmGestAttSpec"_s}, m_righe, m_righe.tutto());
        m_righe.campi().campo(u"attspec"_s)->widget()->setToolTip(u"Selezionare un'attività specifica."_s);
    }

private:
    MascheraElenco m_righe{
        this,
        {.area = Area::Albo,
         .tabella = suoi(u"attivita_specifiche_dichiarate"_s, u"attspec"_s,
                         u"L'attività specifica è già presente in archivio !"_s, true),
         .voci = {scelta(u"attspec"_s, u"Attività &Specifica"_s, u"f_cmbAttSpec"_s, u"Inserire attività"_s,
                         u"SELECT attspec FROM attivita_specifiche ORDER BY attspec"_s),
                  {u"ds_note"_s, u"&Note"_s, u"s_txtNote"_s}},
         .griglia = u"grdAttSpecDich"_s,
         .colonne = {{u"attspec"_s, u"Attività Specifica Dichiarata"_s, 44}, {u"ds_note"_s, u"Note"_s, 40}},
         .domandaElimina = u"Cancellare l'attività specifica dichiarata ?"_s}};
};

// Certificates without date or hours.
class frmAttFreqDich : public FinestraDichiarati
{
public:
    frmAttFreqDich(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraDichiarati(sessione, apertura, padre)
    {
        avvia(u"Attestati di Frequenza"_s, gestioneAttestati, m_righe, m_righe.tutto());
    }

private:
    MascheraElenco m_righe{this,
                           {.area = Area::Albo,
                            .tabella = suoi(u"attestati_frequenza_dich"_s, u"attfreq"_s, Attestati::duplicato, false),
                            .voci = {sceltaAttestato(0)},
                            .senzaVirgolette = true,
                            .griglia = u"grdAttFreqDich"_s,
                            .colonne = {{u"attfreq"_s, u"Attestati di Frequenza dell'iscritto"_s, 60}},
                            .comandi = {.modifica = {}},
                            .domandaElimina = u"Cancellare l'attestato di frequenza"_s + delProfessionista() + u" ?"_s,
                            .protetta = Attestati::daFPC}};
};

// Courses with their date and hours. The operation is the one type of course to show, if any.
class frmAttFreqArch : public FinestraDichiarati
{
public:
    frmAttFreqArch(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraDichiarati(sessione, apertura, padre)
    {
        auto *attestato = m_righe.campi().campo<CampoLista>(u"attfreq"_s);
        auto *tipo = conNome(u"v_txtTipoCorso"_s, nuovaLista(Corsi::voci(sessione.edizione)));
        auto *note = m_righe.campi().crea<CampoTesto>(u"ds_note"_s, u"s_txtNote"_s);
        tipo->soloLettura(true);
        note->setToolTip(u"Inserire eventuali annotazioni"_s);
        m_data->seErrato(dataErrata);
        m_data->segnaObbligatorio(true);
        m_ore->setValidator(new QRegularExpressionValidator(QRegularExpression(u"\\d{0,9}"_s), m_ore));
        quando(attestato, &QComboBox::currentTextChanged,
               [this, tipo](const QString &testo) { tipo->imposta(Attestati::tipoDi(db(), testo)); });
        avvia(u"Attestati di Frequenza"_s + delProfessionista(), gestioneAttestati, m_righe,
              Colonna{m_righe.elenco(),
                      Modulo{{u"Attestati di &Frequenza", attestato},
                             {u"Tipo corso", tipo},
                             {u"&Data corso", m_data},
                             {u"&Ore corso", m_ore},
                             {u"&Note", note}},
                      m_fpc, m_righe.pulsanti()});
        mostraRiga(tipo, Attestati::conTipi(sessione.edizione));
    }

private:
    MascheraElenco::Regole regole()
    {
        const int cdMatr = apertura().cdMatr;
        const int tipo = apertura().operazione.toInt();
        return {
            .area = Area::Albo,
            .tabella = Attestati::tabella(sessione(), cdMatr),
            .voci = {sceltaAttestato(tipo)},
            .senzaVirgolette = true,
            .griglia = u"grdAttFreqArch"_s,
            .colonne = {{u"attfreq"_s, u"Attestati di Frequenza"_s, 42},
                        Attestati::colonnaTipo(sessione().edizione),
                        {u"dt_corso"_s, u"Data"_s, 12, Formato::Data},
                        {u"ore_corso"_s, u"Ore"_s, 6, Formato::Numero},
                        {u"ds_note"_s, u"Note"_s, 28}},
            .elenco = [this, cdMatr, tipo] { return Attestati::elenco(sessione().edizione, cdMatr, tipo); },
            .domandaElimina = u"Cancellare l'attestato di frequenza"_s + delProfessionista() + u'?',
            .adatta =
                [this] {
                    m_fpc->setVisible(!m_righe.scrive() && m_righe.corrente() && Attestati::daFPC(*m_righe.corrente()));
                },
            .protetta = Attestati::daFPC,
            .controlla =
                [this] {
                    esigi(m_ore->intero() <= 1000, u"Le Ore corso eccedono la dimensione massima del campo!"_s, m_ore);
                    esigi(m_data->data().year() >= 1900, dataErrata, m_data);
                },
            .salva =
                [this, cdMatr](const QVariantMap &valori) {
                    return m_righe.inserisce() ? Attestati::aggiungi(sessione(), cdMatr, valori)
                                               : Attestati::modifica(sessione(), *m_righe.corrente(), valori);
                },
        };
    }

    static inline const QString dataErrata = u"Inserire una data corso corretta!"_s;
    MascheraElenco m_righe{this, regole()};
    CampoData *m_data = m_righe.campi().crea<CampoData>(u"dt_corso"_s, u"s_txtDataCorso"_s);
    CampoNumero *m_ore = m_righe.campi().crea<CampoNumero>(u"ore_corso"_s, u"s_txtOreCorso"_s);
    QLabel *m_fpc = conNome(u"lblFPC"_s, new Scritta(Attestati::avvisoFPC));
};

const Catalogo::Voce<frmDatiProf> datiProfessionali(u"frmDatiProf", Area::Albo);
const Catalogo::Voce<frmAttSpecDich> attivita(u"frmAttSpecDich", Area::Albo);
const Catalogo::Voce<frmAttFreqDich> attestati(u"frmAttFreqDich", Area::Albo);
const Catalogo::Voce<frmAttFreqArch> archivio(u"frmAttFreqArch", Area::Albo);

} // namespace
