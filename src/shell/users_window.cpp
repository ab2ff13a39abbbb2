/*
 * Lists the users and lets them be added and changed, with role, password and rights.
 * MascheraElenco runs the list and its buttons and calls back through the functions that regole()
 * hands it: mostra puts a Utente into the fields, letto builds one from them again, salva checks
 * and stores it. The tree of rights per area exists only in editions with dirittiPerArea; there
 * mostra and letto translate between ticks and bit masks through the array diritti.
 */
#include "core/list_editor.h"
#include "core/users.h"

// The users of the program: who they are, what they may do, a new password when one is forgotten.
class frmuser : public Finestra
{
public:
    frmuser(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regole();
    QTreeWidget *creaDiritti();
    void mostra(const Utente &utente);
    Utente letto() const;
    qint64 salva();

    // Has to stay before the fields: members are built in the order of declaration, and the
    // initialisers below already call inInserimento and inModifica on it.
    MascheraElenco m_utenti;
    CampoTesto *m_codice = m_utenti.inInserimento(conNome(u"F_cd_utente"_s, new CampoTesto(12)));
    CampoLista *m_livello = m_utenti.inModifica(conNome(u"S_cd_auth"_s, new CampoLista));
    CampoTesto *m_password = m_utenti.inModifica(conNome(u"S_password"_s, new CampoTesto));
    CampoSpunta *m_disabilitato =
        m_utenti.inModifica(conNome(u"S_fl_utente_disabilitato"_s, new CampoSpunta(u"Utente &disabilitato"_s)));
    CampoSpunta *m_powerUser = m_utenti.inModifica(conNome(u"S_fl_power_user"_s, new CampoSpunta(u"Po&wer user"_s)));
    CampoSpunta *m_soloProprie = m_utenti.inModifica(
        conNome(u"S_fl_vekscan_utente"_s, new CampoSpunta(u"Immagini e allegati solo dei &propri protocolli"_s)));
    QTreeWidget *m_diritti = nullptr; // only where they stand per area
};

static const Catalogo::Voce<frmuser> voce(u"frmuser", Area::Amministratori);

namespace {

// The ticks of an area, from the second column on. Printing has always come with a further right, bit 8.
constexpr std::array diritti{int(Aprire), int(Modificare), Stampare | 8};

// The codes as cd_auth holds them. The CASE in regole() repeats codes and names for the list, so a
// new role has to go into both.
const std::vector<VoceLista> ruoli{
    {u"Amministratore"_s, u"1"_s}, {u"Può modificare"_s, u"2"_s}, {u"Sola lettura"_s, u"3"_s}};

// How many of them an area offers.
int spunte(Area area)
{
    // Where printing is not apart, mostra gives the third column no check state. Qt reports that
    // as Unchecked, so letto can still go through all three columns.
    return Utenti::stampaAParte(area) ? 3 : 2;
}

} // namespace

frmuser::frmuser(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_utenti(this, regole())
{
    setWindowTitle(u"Gestione Utenti"_s);
    m_codice->soloMaiuscole();
    m_password->setEchoMode(QLineEdit::Password);
    if (sessione.edizione.dirittiPerArea)
        m_diritti = creaDiritti();

    const Colonna scheda{
        Modulo{{u"&Utente", m_codice}, {u"&Ruolo", m_livello}, {u"&Nuova password", m_password}},
        m_disabilitato,
        m_powerUser,
        m_soloProprie,
        m_diritti ? Elemento(m_diritti) : Elemento(Spazio{}),
    };
    disponi(this, Colonna{Fila{m_utenti.griglia(), scheda}, m_utenti.pulsanti()});
    // Comes last because the functions from regole() use the fields and the tree.
    m_utenti.avvia();
}

// Runs while m_utenti is being built, before any field exists. The body may use the session of the
// base class; the fields may be touched only inside the lambdas, which are called later.
MascheraElenco::Regole frmuser::regole()
{
    const QString tabella = Utenti::tabella(sessione().edizione);
    // A role code other than 1, 2 or 3 is listed as it stands. The column riga is the rowid, the
    // same number that salva returns.
    const QString elenco =
        u"SELECT rowid AS riga, cd_utente, fl_utente_disabilitato, CASE cd_auth WHEN '1' THEN 'Amministratore' "
        "WHEN '2' THEN 'Può modificare' WHEN '3' THEN 'Sola lettura' ELSE cd_auth END AS ruolo FROM "_s
        + tabella + u" ORDER BY cd_utente"_s;
    return {
        .area = Area::Amministratori,
        .tabella = {.nome = tabella},
        .obbligatori = {{u"F_cd_utente"_s, u"Il codice dell'utente è obbligatorio!"_s},
                        {u"S_cd_auth"_s, u"Il ruolo è obbligatorio!"_s}},
        .colonne = {{u"cd_utente"_s, u"Utente"_s, 14},
                    {u"ruolo"_s, u"Ruolo"_s, 16},
                    {u"fl_utente_disabilitato"_s, u"Disabilitato"_s, 10, Formato::Spunta}},
        .elenco =
            [elenco] {
                return Condizione{elenco, {}};
            },
        .comandi = {.inserisci = {u"cmdInserisci"_s, u"&Inserisci"_s},
                    .elimina = {},
                    .uscita = {u"cmdEsci"_s, u"U&scita"_s}},
        .mostra =
            [this] {
                // The row holds only the columns of the list, so the whole user is read again by
                // his code. Without a current row, or when he is no longer found, the fields show
                // an empty Utente.
                const auto &riga = m_utenti.corrente();
                mostra(riga ? Utenti::leggi(db(), sessione().edizione, riga->testo(u"cd_utente")).value_or(Utente())
                            : Utente());
            },
        .nuovo = [this] { mostra({.livello = u"2"_s, .diritti = Utenti::dirittiDelRuolo(u"2"_s)}); },
        .adatta =
            [this] {
                // Only a new user must be given a password. In a change an empty field is allowed,
                // and salva then leaves out the check of the password.
                m_password->segnaObbligatorio(m_utenti.inserisce());
                m_password->setPlaceholderText(m_utenti.modo() == Modo::Modifica ? u"(resta quella di prima)"_s
                                                                                 : QString());
            },
        .salva = [this](const QVariantMap &) { return salva(); },
        .altroContenuto =
            [this] {
                QVariantList scelti;
                // The loop binds to a member of the temporary Utente, which keeps the whole object
                // alive until the loop ends. A function returning a reference in place of the
                // member would not do that.
                for (const auto &[area, diritto] : letto().diritti)
                    scelti << diritto;
                return scelti;
            },
    };
}

// One row for each entry of Utenti::aree(), in the same order. mostra and letto find the area by
// the row number alone, so rows must not be sorted or left out.
QTreeWidget *frmuser::creaDiritti()
{
    auto *albero = m_utenti.inModifica(conNome(u"S_diritti"_s, new QTreeWidget));
    albero->setRootIsDecorated(false);
    albero->setHeaderLabels({u"Area"_s, u"Aprire"_s, u"Modificare"_s, u"Stampare"_s});
    for (const Utenti::AreaConDiritti &area : Utenti::aree())
        new QTreeWidgetItem(albero, {area.titolo});
    albero->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    albero->setMinimumSize(420, 380);
    return albero;
}

void frmuser::mostra(const Utente &utente)
{
    m_codice->setText(utente.codice);
    // Filled anew for each user, so that an older role added below for one of them is not offered
    // for the next.
    riempiLista(m_livello, ruoli);
    if (!utente.livello.isEmpty() && m_livello->findData(utente.livello) < 0)
        m_livello->aggiungi(utente.livello, utente.livello); // an older role, which nobody else is given
    m_livello->imposta(utente.livello);
    // A password typed for one user must not be saved with another.
    m_password->clear();
    m_disabilitato->setChecked(utente.disabilitato);
    m_powerUser->setChecked(utente.powerUser);
    m_soloProprie->setChecked(utente.soloProprie);
    const std::map<Area, int> &valori = utente.diritti;
    for (int riga = 0; m_diritti && riga < m_diritti->topLevelItemCount(); ++riga) {
        const Area area = Utenti::aree()[size_t(riga)].area;
        // An area missing from the map counts as 0, without any right.
        const int valore = valori.contains(area) ? valori.at(area) : 0;
        // One common bit is enough for a tick: a value of 8 ticks the printing column where there
        // is one, and letto then puts Stampare | 8 into the value.
        for (int colonna = 0; colonna < spunte(area); ++colonna)
            m_diritti->topLevelItem(riga)->setCheckState(
                colonna + 1, valore & diritti[size_t(colonna)] ? Qt::Checked : Qt::Unchecked);
    }
}

Utente frmuser::letto() const
{
    Utente utente{.codice = m_codice->testo(),
                  .livello = m_livello->codice().toString(),
                  .powerUser = m_powerUser->isChecked(),
                  .soloProprie = m_soloProprie->isChecked(),
                  .disabilitato = m_disabilitato->isChecked()};
    for (int riga = 0; m_diritti && riga < m_diritti->topLevelItemCount(); ++riga) {
        // Starts from 0, so the value holds nothing but the bits of the ticked columns.
        int valore = 0;
        for (int colonna = 0; colonna < int(diritti.size()); ++colonna)
            valore |=
                m_diritti->topLevelItem(riga)->checkState(colonna + 1) == Qt::Checked ? diritti[size_t(colonna)] : 0;
        utente.diritti[Utenti::aree()[size_t(riga)].area] = valore;
    }
    return utente;
}

qint64 frmuser::salva()
{
    const Utente utente = letto();
    const QString password = m_password->text();
    const bool nuovo = m_utenti.inserisce();
    // A new user may not take an existing code. In a change the lookup is skipped, since it would
    // find the user himself.
    esigi(!nuovo || !Utenti::leggi(db(), sessione().edizione, utente.codice),
          u"L'utente %1 esiste già!"_s.arg(utente.codice), m_codice);
    // An empty text means no fault. A new user's password is checked even when empty, that of an
    // existing one only when something was typed.
    const QString difetto = nuovo || !password.isEmpty() ? Utenti::difetto(password) : QString();
    esigi(difetto.isEmpty(), difetto, m_password);

    if (nuovo)
        Utenti::crea(db(), sessione().edizione, utente, password);
    else
        Utenti::modifica(db(), sessione().edizione, utente, password);
    // Asked after writing, because a new row has its rowid only once it is inserted.
    return db()
        .valore(u"SELECT rowid FROM %1 WHERE cd_utente = ?"_s.arg(m_utenti.tabella().nome), utente.codice)
        .toLongLong();
}
