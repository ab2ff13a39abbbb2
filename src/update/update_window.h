#pragma once

#include "core/tool_window.h"
#include "update/applications.h"

// Where the user chooses the register to update and follows the work. It is left for the patch installer.
class frmAggMain : public FinestraDiServizio
{
public:
    // Whoever works with the office program has chosen the register by that; else it is chosen here. The release lies
    // in this folder.
    explicit frmAggMain(Dialogo &dialogo, const std::optional<Aggiornamento::Installata> &affidata = {},
                        const QString &Path = QCoreApplication::applicationDirPath());

    void reject() override;

private:
    bool eventFilter(QObject *oggetto, QEvent *evento) override;
    void componi();
    void carica();
    void adatta();
    void scegliFile();
    bool aMano() const;
    Aggiornamento::Installata LeggiDatabaseScelto() const;
    QString ChiediNomeApplicazione(const QString &database);
    void aggiorna();
    void SalvaRiepilogo();

    const std::optional<Aggiornamento::Installata> m_affidata;
    const QString m_cartella;
    const bool m_conPatch; // new programs lie beside the reference database
    const QString m_analisi = QSettings().value(u"DU/DatabaseAnalisi"_s).toString();
    std::optional<Database> m_riferimento;
    std::vector<Aggiornamento::Installata> m_installate;
    bool m_aggiornato = false;

    QMenuBar *m_menu = new QMenuBar;
    QCheckBox *m_altro = conNome(u"chkAltroDatabase"_s, new QCheckBox(u"Altro Database"_s));
    QCheckBox *m_descrizioni = conNome(u"chkAggiornaDescrizioni"_s, new QCheckBox(u"Aggiorna le Descrizioni"_s));
    QListWidget *m_elenco = conNome(u"lstDatabase"_s, new QListWidget);
    QLabel *m_etichetta = conNome(u"lblDatabase"_s, etichetta(u"&Percorso Database"_s, m_elenco));
    QLineEdit *m_file = conNome(u"txtAltroDB"_s, new QLineEdit);
    QPushButton *m_seleziona = pulsante(u"cmdSelezionaDB"_s, u"&Seleziona Database..."_s, [this] { scegliFile(); });
    Diario *m_riepilogo = new Diario(u"txtRiepilogo"_s);
    QPushButton *m_aggiorna = pulsante(u"cmdAggiorna"_s, u"&Aggiorna"_s, [this] { aggiorna(); });
    QPushButton *m_esci = pulsante(u"cmdEsci"_s, u"&Esci"_s, [this] { reject(); });
    QAction *m_voceAggiorna = azione(u"mnuFileAggiorna"_s, u"&Aggiorna"_s, [this] { aggiorna(); });
};

// The window or, where another workstation has updated the register already, only the new programs.
void mostraAggiornamento(Dialogo &dialogo, const std::optional<Aggiornamento::Installata> &affidata,
                         const QString &Path = QCoreApplication::applicationDirPath());
