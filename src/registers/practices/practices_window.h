#pragma once

#include "national/link/notices.h"
#include "registers/common/people/record_commands.h"
#include "registers/other/archive_window.h"
#include "registers/practices/events_panel.h"
#include "registers/practices/search_panel.h"

// The associated practices and professional companies. With class A and a key it is confined to that practice; with the
// operation STP it is a picker of companies, and hands back the key.
class frmAssociati : public FinestraArchivio
{
public:
    frmAssociati(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento etichette();
    Elemento anagrafica();
    Elemento societa();
    Elemento revisore();
    Elemento sede();
    Elemento altriDati();
    QWidget *comandi();
    QMenuBar *menu();

    Condizione elenco() const override;
    int registra(const QVariantMap &valori) override;
    void registrato(bool nuovo) override;
    void primaDiMostrare() override { m_status.CaricaStatus(chiave()); }
    void adatta() override;
    void adattaComandi();
    void mostraRiepilogo();
    void EseguiRicerca();
    void controlla() const;
    void prenotaEtichette(const QList<int> &righe);
    void apri(const ComandoScheda &comando);
    QPushButton *tasto(const QString &nome) const { return findChild<QPushButton *>(nome); }

    const int m_solo; // the practice that it is confined to
    int m_salvato = 0; // stays listed until the next search, whatever the filters say
    AlboUnico::Parti m_cambiate; // by the last save
    Studi::Filtro m_cercato;
    PannelloFiltri m_filtri;
    PannelloStatus m_status;
    QTabWidget *m_linguette = nullptr;
    QWidget *m_collegamenti = nullptr;
    QAction *m_stampaUno = nullptr;
    QLabel *m_nome = new Scritta; // beside the tabs: two of them don't say whose they are
    QLabel *m_codice = conNome(u"FldCd_gruppo"_s, new Scritta);
    QLabel *m_legali = conNome(u"Fld_Legale_Rapp"_s, new Scritta);
    QLabel *m_stato = conNome(u"FldStato"_s, new Scritta);
    QLabel *m_ultimo = conNome(u"FldUltimoEvento"_s, new Scritta);
    QLabel *m_numero = conNome(u"FldNrIscrizione"_s, new Scritta);
    QLabel *m_iscritta = conNome(u"FldDtIscrizione"_s, new Scritta);
    CampoSpunta *m_revisore = new CampoSpunta(u"Revisore Legale"_s);
    CampoSpunta *m_perStudio = conNome(u"chkAssociato"_s, new CampoSpunta(u"Studio Associato"_s));
    CampoSpunta *m_perSoci = conNome(u"chkComponente"_s, new CampoSpunta(u"Componenti"_s));
};
