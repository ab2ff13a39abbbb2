/*
 * The user picks a period, a counting method and two ranges of birth dates, and the window packs
 * them into one Rilevazione::Opzioni that drives the whole print. Year and quarter only serve to
 * fill in the two dates; the print reads the dates alone. It opens the report, lets elabora work
 * from the options, adds the heading and then prints.
 */
#include "core/window.h"
#include "national/communications/survey.h"
#include "prints/data/report_printing.h"
#include "ui/fields.h"
#include "ui/progress.h"

// Prints the quarterly survey of the movements of members and trainees.
class frmParametri4 : public Finestra
{
public:
    frmParametri4(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // Runs at each change of year or quarter and replaces both dates, so dates typed by hand last
    // only until one of those two fields changes.
    void proponiPeriodo();
    void stampa();

    CampoTesto *m_anno = conNome(u"mskAnno"_s, new CampoTesto(4));
    CampoTesto *m_trimestre = conNome(u"mskTrimestre"_s, new CampoTesto(1));
    CampoData *m_dal = conNome(u"mskDataRsoDal"_s, new CampoData);
    CampoData *m_al = conNome(u"mskDataRsoAl"_s, new CampoData);
    // The second value, 1, is the one that stampa turns into perDelibera; the default 0 leaves it
    // false.
    CampoOpzioni *m_metodo =
        conNome(u"optSelStatus"_s,
                new CampoOpzioni({{u"Decorrenza"_s, u"0"_s}, {u"Delibera"_s, u"1"_s}}, u"0"_s, Qt::Horizontal));
    CampoSpunta *m_riepilogo = conNome(u"chkRiepilogo"_s, new CampoSpunta(u"Stampa solo il riepilogo"_s));
    CampoSpunta *m_sesso = conNome(u"chkSesso"_s, new CampoSpunta(u"Suddivisione Maschi/Femmine"_s));
    CampoData *m_iscrittiDal = conNome(u"mskDataNascitaProfDal"_s, new CampoData);
    CampoData *m_iscrittiAl = conNome(u"mskDataNascitaProfAl"_s, new CampoData);
    CampoData *m_praticantiDal = conNome(u"mskDataNascitaPratDal"_s, new CampoData);
    CampoData *m_praticantiAl = conNome(u"mskDataNascitaPratAl"_s, new CampoData);
};

static const Catalogo::Voce<frmParametri4> voce(u"frmParametri4", Area::Statistiche);

frmParametri4::frmParametri4(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(sessione.edizione.e({u"DORVALIS"}) ? u"Stampa Rilevazione Statistica Ordini"_s
                                                      : u"Stampa Rilevazione Statistica Ordine"_s);
    const Quadro periodo{{{u"A&nno", m_anno}, {u"&Trimestre", m_trimestre}},
                         {{u"&Dalla data", m_dal}, {u"A&lla data", m_al}}};
    QPushButton *avvio = pulsante(u"cmdRSO"_s, u"&Avvio"_s, [this] { stampa(); });
    avvio->setDefault(true);
    const Colonna contenuto{
        Gruppo{windowTitle(), Colonna{periodo, m_metodo, m_riepilogo, m_sesso}},
        Gruppo{u"Data Nascita Professionista", Quadro{{{u"Dal", m_iscrittiDal}, {u"Al", m_iscrittiAl}}}},
        Gruppo{u"Data Nascita Praticante", Quadro{{{u"Dal", m_praticantiDal}, {u"Al", m_praticantiAl}}}},
        Spazio{},
        Pulsanti{{}, {avvio, uscita()}},
    };
    disponi(this, contenuto);
    for (CampoTesto *campo : {m_anno, m_trimestre}) {
        campo->accetta(u"\\d*"_s);
        quando(campo, &CampoTesto::textChanged, [this] { proponiPeriodo(); });
    }
}

void frmParametri4::proponiPeriodo()
{
    // An empty field counts as 0 here, so with only 2024 typed the call is trimestre(2024, 0).
    const auto [dal, al] = Rilevazione::trimestre(m_anno->testo().toInt(), m_trimestre->testo().toInt());
    m_dal->impostaData(dal);
    m_al->impostaData(al);
}

void frmParametri4::stampa()
{
    // Equal dates pass and give a period of one day. Nothing ties the dates to a quarter: a start
    // in January makes Opzioni::conIniziali true, whatever the quarter field says.
    esigi(m_dal->valida() && m_al->valida() && m_dal->data() <= m_al->data(), u"Anno e/o Trimestre errati!"_s, m_anno,
          Icona::Avviso);
    // Filled by position, so the order must follow the fields of Opzioni. There the division by
    // sex comes before the summary, the reverse of the screen, and two swapped booleans would
    // still compile.
    const Rilevazione::Opzioni opzioni{m_dal->data(),
                                       m_al->data(),
                                       m_metodo->valore().toInt() == 1,
                                       m_sesso->isChecked(),
                                       m_riepilogo->isChecked(),
                                       m_iscrittiDal->data(),
                                       m_iscrittiAl->data(),
                                       m_praticantiDal->data(),
                                       m_praticantiAl->data()};
    // Being local, it lasts through all the steps below, also when one of them throws.
    const Clessidra attesa;
    Report report = Stampe::apriReport(sessione(), u"StampaRSO.rpt"_s);
    Rilevazione::elabora(sessione(), opzioni);
    Rilevazione::intesta(report, sessione(), opzioni);
    Stampe::stampa(sessione(), report, windowTitle(), true, this);
}
