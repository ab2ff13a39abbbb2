#include "core/editor.h"
#include "core/users.h"
#include "ui/fields.h"
#include "ui/grid.h"

// The users of the program: who they are, what they may do, a new password when one is forgotten.
class frmuser : public Finestra
{
public:
    frmuser(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    QTreeWidget *creaDiritti();
    void carica(const QString &codice = {});
    void mostra();
    void mostraDiritti(const std::map<Area, int> &diritti);
    void passaA(Modo modo);
    void conferma();
    Utente letto() const;

    Griglia *m_elenco;
    CampoTesto *m_codice;
    CampoLista *m_livello;
    CampoTesto *m_password;
    CampoSpunta *m_disabilitato;
    CampoSpunta *m_powerUser;
    CampoSpunta *m_soloProprie;
    QTreeWidget *m_diritti = nullptr; // only where they stand per area
    QPushButton *m_inserisci;
    QPushButton *m_modifica;
    QPushButton *m_conferma;
    QPushButton *m_annulla;
    Modo m_modo = Modo::Vista;
};

static const Catalogo::Voce<frmuser> voce(u"frmuser", Area::Amministratori);

namespace {

// The ticks of an area, from the second column on. Printing has always come with a further right, bit 8.
constexpr std::array diritti{int(Aprire), int(Modificare), Stampare | 8};

// How many of them an area offers: only three ever ask for the right to print.
int spunte(Area area)
{
    return area == Area::Gruppi || area == Area::Quote || area == Area::Disciplinare ? 3 : 2;
}

template<class C> C *campo(C *nuovo, const QString &nome)
{
    nuovo->setObjectName(nome);
    return nuovo;
}

} // namespace

frmuser::frmuser(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_elenco(new Griglia({{u"cd_utente"_s, u"Utente"_s, 14},
                            {u"ruolo"_s, u"Ruolo"_s, 16},
                            {u"fl_utente_disabilitato"_s, u"Disabilitato"_s, 10, Formato::Spunta}})),
      m_codice(campo(new CampoTesto(12), u"F_cd_utente"_s)),
      m_livello(campo(new CampoLista, u"S_cd_auth"_s)),
      m_password(campo(new CampoTesto, u"S_password"_s)),
      m_disabilitato(campo(new CampoSpunta(u"Utente &disabilitato"_s), u"S_fl_utente_disabilitato"_s)),
      m_powerUser(campo(new CampoSpunta(u"Po&wer user"_s), u"S_fl_power_user"_s)),
      m_soloProprie(
          campo(new CampoSpunta(u"Immagini e allegati solo dei &propri protocolli"_s), u"S_fl_vekscan_utente"_s)),
      m_inserisci(pulsante(u"cmdInserisci"_s, u"&Inserisci"_s, [this] { passaA(Modo::Inserimento); })),
      m_modifica(pulsante(u"cmdModifica"_s, u"&Modifica"_s, [this] { passaA(Modo::Modifica); })),
      m_conferma(pulsante(u"cmdConferma"_s, u"&Conferma"_s, [this] { conferma(); })),
      m_annulla(pulsante(u"cmdAnnulla"_s, u"&Annulla"_s, [this] { passaA(Modo::Vista); }))
{
    setWindowTitle(u"Gestione Utenti"_s);
    m_codice->soloMaiuscole();
    m_password->setEchoMode(QLineEdit::Password);
    for (const auto &[livello, nome] :
         {std::pair{u"1"_s, u"Amministratore"_s}, {u"2"_s, u"Può modificare"_s}, {u"3"_s, u"Sola lettura"_s}})
        m_livello->aggiungi(nome, livello);
    if (sessione.edizione.dirittiPerArea)
        m_diritti = creaDiritti();

    const Colonna scheda{
        Modulo{{u"&Utente", m_codice}, {u"&Ruolo", m_livello}, {u"&Nuova password", m_password}},
        m_disabilitato,
        m_powerUser,
        m_soloProprie,
        m_diritti ? Elemento(m_diritti) : Elemento(Spazio{}),
    };
    m_conferma->setDefault(true);
    disponi(this, Colonna{Fila{m_elenco, scheda}, Fila{m_inserisci, m_modifica, m_conferma, m_annulla, Spazio{},
                                                       pulsante(u"cmdEsci"_s, u"U&scita"_s, [this] { close(); })}});
    quando(m_elenco, &Griglia::rigaCambiata, [this] { mostra(); });
    carica();
    passaA(Modo::Vista);
}

QTreeWidget *frmuser::creaDiritti()
{
    auto *albero = campo(new QTreeWidget, u"S_diritti"_s);
    albero->setRootIsDecorated(false);
    albero->setHeaderLabels({u"Area"_s, u"Aprire"_s, u"Modificare"_s, u"Stampare"_s});
    for (const Utenti::AreaConDiritti &area : Utenti::aree())
        new QTreeWidgetItem(albero, {area.titolo});
    albero->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    albero->setMinimumSize(420, 380);
    return albero;
}

void frmuser::carica(const QString &codice)
{
    m_elenco->mostra(db(),
                     u"SELECT cd_utente, fl_utente_disabilitato, CASE cd_auth WHEN '1' THEN 'Amministratore' "
                     "WHEN '2' THEN 'Può modificare' WHEN '3' THEN 'Sola lettura' ELSE cd_auth END AS ruolo FROM "_s
                         + Utenti::tabella(sessione().edizione) + u" ORDER BY cd_utente"_s);
    if (!codice.isEmpty())
        m_elenco->vaiA(u"cd_utente"_s, codice);
}

void frmuser::mostra()
{
    const auto riga = m_elenco->corrente();
    const auto utente = riga ? Utenti::leggi(db(), sessione().edizione, riga->testo(u"cd_utente")) : std::nullopt;
    m_modifica->setEnabled(utente.has_value());
    m_codice->setText(utente ? utente->codice : QString());
    m_livello->imposta(utente ? utente->livello : QString());
    m_password->clear();
    m_disabilitato->setChecked(utente && utente->disabilitato);
    m_powerUser->setChecked(utente && utente->powerUser);
    m_soloProprie->setChecked(utente && utente->soloProprie);
    mostraDiritti(utente ? utente->diritti : std::map<Area, int>());
}

void frmuser::mostraDiritti(const std::map<Area, int> &valori)
{
    for (int riga = 0; m_diritti && riga < m_diritti->topLevelItemCount(); ++riga) {
        const Area area = Utenti::aree()[size_t(riga)].area;
        const int valore = valori.contains(area) ? valori.at(area) : 0;
        m_diritti->topLevelItem(riga)->setData(0, Qt::UserRole, spunte(area) == 3 ? 0 : valore & diritti.back());
        for (int colonna = 0; colonna < spunte(area); ++colonna)
            m_diritti->topLevelItem(riga)->setCheckState(
                colonna + 1, valore & diritti[size_t(colonna)] ? Qt::Checked : Qt::Unchecked);
    }
}

void frmuser::passaA(Modo modo)
{
    m_modo = modo;
    if (modo == Modo::Vista) {
        mostra();
    } else if (modo == Modo::Inserimento) {
        m_codice->clear();
        m_livello->imposta(u"2"_s);
        for (CampoSpunta *spunta : {m_disabilitato, m_powerUser, m_soloProprie})
            spunta->setChecked(false);
        mostraDiritti(Utenti::dirittiDelRuolo(u"2"_s));
    }
    m_codice->setEnabled(modo == Modo::Inserimento);
    for (QWidget *campo : findChildren<QWidget *>(QRegularExpression(u"^S_"_s)))
        campo->setEnabled(modo != Modo::Vista);
    const bool vista = modo == Modo::Vista;
    m_elenco->setEnabled(vista);
    m_inserisci->setEnabled(vista);
    m_modifica->setEnabled(vista && m_elenco->corrente());
    m_conferma->setEnabled(!vista);
    m_annulla->setEnabled(!vista);
    m_password->setPlaceholderText(modo == Modo::Modifica ? u"(resta quella di prima)"_s : QString());
    if (!vista)
        (modo == Modo::Inserimento ? m_codice->setFocus() : m_livello->setFocus());
}

Utente frmuser::letto() const
{
    Utente utente{.codice = m_codice->testo(),
                  .livello = m_livello->codice().toString(),
                  .powerUser = m_powerUser->isChecked(),
                  .soloProprie = m_soloProprie->isChecked(),
                  .disabilitato = m_disabilitato->isChecked()};
    for (int riga = 0; m_diritti && riga < m_diritti->topLevelItemCount(); ++riga) {
        int valore = 0;
        for (int colonna = 0; colonna < int(diritti.size()); ++colonna)
            valore |=
                m_diritti->topLevelItem(riga)->checkState(colonna + 1) == Qt::Checked ? diritti[size_t(colonna)] : 0;
        if (valore != 0) // what has no tick stays, but must not keep an area open by itself
            valore |= m_diritti->topLevelItem(riga)->data(0, Qt::UserRole).toInt();
        utente.diritti[Utenti::aree()[size_t(riga)].area] = valore;
    }
    return utente;
}

void frmuser::conferma()
{
    const Utente utente = letto();
    const QString password = m_password->text();
    const bool nuovo = m_modo == Modo::Inserimento;
    if (utente.codice.isEmpty())
        throw Errore(u"Il codice dell'utente è obbligatorio!"_s);
    if (utente.livello.isEmpty())
        throw Errore(u"Il ruolo è obbligatorio!"_s);
    if (nuovo && Utenti::leggi(db(), sessione().edizione, utente.codice))
        throw Errore(u"L'utente %1 esiste già!"_s.arg(utente.codice));
    if (const QString difetto = Utenti::difetto(password); (nuovo || !password.isEmpty()) && !difetto.isEmpty())
        throw Errore(difetto);

    if (nuovo) {
        Utenti::crea(db(), sessione().edizione, utente, password);
    } else {
        Transazione transazione(db());
        Utenti::modifica(db(), sessione().edizione, utente);
        if (!password.isEmpty())
            Utenti::impostaPassword(db(), sessione().edizione, utente.codice, password, {});
        transazione.conferma();
    }
    carica(utente.codice);
    passaA(Modo::Vista);
}
