/*
 * Shows and edits one member's addresses, telephones and mail, coloured by his consents. The
 * constructor builds the fields, bound to columns of ragioniere through m_campi, and hands
 * m_maschera the callbacks that load, check, save and report. carica keeps the record as read in
 * m_iscritto, the base for the list of changes and for the save. controlla may still alter a
 * field, so it has to run before salva collects the changed columns. salva leaves in two flags
 * what salvato needs afterwards. Some buttons open other windows on the same member and then
 * reload this one.
 */
#include "core/editor.h"
#include "core/setting_names.h"
#include "national/link/notices.h"
#include "registers/common/codes/code_lists.h"
#include "registers/common/people/email.h"
#include "registers/common/people/web_flag.h"
#include "registers/common/places/address_check.h"
#include "registers/members/contacts/contacts.h"
#include "registers/members/record/record.h"
#include "ui/lists.h"

namespace {

const QString pecReginde = u"ds_legalmail2"_s; // never public

// Colours are stored as blue, green, red.
QColor colore(const Sessione &sessione, const Intera &impostazione, QColor usuale)
{
    // The lowest byte is red: 0x00C9F3FF gives 0xFF, 0xF3, 0xC9. Shifts bind tighter than &, so no
    // brackets are needed. Zero counts as not set, so a stored black gives the usual colour
    // instead.
    const int valore = sessione.impostazioni(impostazione);
    return valore ? QColor(valore & 0xFF, valore >> 8 & 0xFF, valore >> 16 & 0xFF) : usuale;
}

// "nr_tl_studio", "nr_tl_studio2", "nr_tl_studio3"
QStringList numerate(const QString &colonna, int quante)
{
    // The first column carries no number, so counting starts at 2 and quante is the total:
    // "nr_fax_res" with 2 gives nr_fax_res and nr_fax_res2.
    QStringList colonne{colonna};
    for (int i = 2; i <= quante; ++i)
        colonne << colonna + QString::number(i);
    return colonne;
}

} // namespace

// Addresses, telephones and e-mail of a member, coloured by what he allows to be shown. Opened with his key.
class frm15 : public Finestra
{
public:
    frm15(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    CampoTesto *testo(const QString &nome, const QString &colonna);
    Elemento numeri(const QString &nome, const QStringList &colonne);
    Elemento indirizzo(const QString &titolo, const QString &prefisso, const QString &luogo, int quantiNumeri);
    Elemento posta();
    Elemento invii();
    Elemento comprensorio();
    Elemento esportazioni();
    // Copies what the columns hold: a line for each list.
    QPushButton *copia(const QString &nome, const std::vector<QStringList> &righe);
    Elemento comandi();

    void carica();
    void colora();
    void adatta();
    QString domandaAbbandono() const;

    void controlla();
    void esigiIndirizzo(const QString &luogo, const QString &nome);
    void salva();
    void salvato();
    std::vector<StoricoRecapiti::Variazione> chiediVariazioni(const QVariantMap &cambiati);

    // The member as last read or saved. The changes are described and written against this copy,
    // not against a fresh read.
    Record m_iscritto;
    // Declared before m_maschera, which is given its address and so must be initialised after it.
    CampiTabella m_campi;
    // One for each address group, told when the fields are filled and when they have been saved.
    std::vector<AvvisoIndirizzo *> m_avvisi;
    QLabel *m_altri = conNome(u"lab"_s, new Scritta); // he has other addresses
    QLabel *m_nome = conNome(u"cognomenome"_s, new Scritta);
    QLabel *m_legenda = conNome(u"lblPrivacy"_s, new Scritta); // of the colours
    std::vector<QPushButton *> m_copie;
    // Not part of m_campi: carica has to fill it separately, and it cannot turn up among the
    // changed columns.
    CampoData *m_invio = conNome(u"txtDtInvioINIPEC"_s, new CampoData);
    bool m_praticantiAggiornati = false; // by the last save
    bool m_cambiato = false; // by the last save
    Maschera m_maschera;
};

static const Catalogo::Voce<frm15> voce(u"frm15", Area::Albo);

frm15::frm15(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_campi(sessione.schema.tabella(u"ragioniere")),
      m_maschera(this, {
                           .area = Area::Albo,
                           .campi = {&m_campi},
                           .blocco = {u"ragioniere"_s, apertura.cdMatr},
                           .comandi = {.modifica = {u"modi"_s, u"Modifica &Recapiti"_s},
                                       .conferma = {u"Conferma"_s, u"&Conferma"_s},
                                       .annulla = {u"Annulla"_s, u"&Annulla"_s},
                                       .uscita = {u"esci"_s, u"&Uscita!"_s}},
                           .obbligatori = {{u"fl_spedizione"_s, u"Il tipo di spedizione e' obbligatorio!"_s,
                                            Icona::Informazione, u"ATTENZIONE!"_s}},
                           .carica = [this] { carica(); },
                           .adatta = [this] { adatta(); },
                           .controlla = [this] { controlla(); },
                           .salva = [this] { salva(); },
                           .salvato = [this] { salvato(); },
                           .domandaAbbandono = [this] { return domandaAbbandono(); },
                           .annulla = [this] { close(); },
                       })
{
    setWindowTitle(sessione.collegio.nome + u" - Recapito"_s);
    m_altri->setText(sessione.edizione.il() + sessione.edizione.professione.toLower() + u" possiede altri recapiti"_s);
    // A label does not paint its own background otherwise, and colora puts the colour of the
    // legend in the Window role of its palette.
    m_legenda->setAutoFillBackground(true);
    const Colonna contenuto{
        Fila{Intestazione{{u"", m_nome}}, m_legenda},
        Fila{indirizzo(u"Studio"_s, u"puff"_s, u"studio"_s, 3), indirizzo(u"Abitazione"_s, u"pres"_s, u"res"_s, 2)},
        Fila{posta(), Colonna{invii(), Fila{comprensorio(), esportazioni()}}},
        m_altri,
        m_maschera.pulsanti({comandi()}),
    };
    disponi(this, contenuto);
    // Comes last, because the callbacks look up fields, warnings and copy buttons that the layout
    // above has just created.
    m_maschera.avvia();
}

CampoTesto *frm15::testo(const QString &nome, const QString &colonna)
{
    return m_campi.crea<CampoTesto>(colonna, nome);
}

// Telephones or faxes in a row; the mobile number, which one of the settings names, says so.
Elemento frm15::numeri(const QString &nome, const QStringList &colonne)
{
    // The setting holds a column name: with nr_tl_studio3 the mark follows the third studio
    // telephone. An empty setting matches no column, so no mark appears.
    const QString cellulare = sessione().impostazioni(Impostazioni::Cellulare);
    auto *fila = new QHBoxLayout;
    int posto = 0;
    for (const QString &colonna : colonne) {
        // Control names count from 0 and columns from 1: pufftel0 edits nr_tl_studio, pufftel1
        // edits nr_tl_studio2.
        fila->addWidget(testo(nome + QString::number(posto++), colonna));
        if (colonna == cellulare)
            fila->addWidget(etichetta(u"(cell.)"_s));
    }
    return fila;
}

Elemento frm15::indirizzo(const QString &titolo, const QString &prefisso, const QString &luogo, int quantiNumeri)
{
    // prefisso begins the control names and luogo ends the column names: "puff" and "studio" give
    // puffadd on ds_ind_studio. A new place needs columns that follow the same pattern.
    CampoTesto *via = testo(prefisso + u"add"_s, u"ds_ind_"_s + luogo);
    CampoTesto *comune = testo(prefisso + u"com"_s, u"ds_comune_"_s + luogo);
    CampoTesto *cap = testo(prefisso + u"cap"_s, u"cd_cap_"_s + luogo);
    CampoTesto *provincia = testo(prefisso + u"prov"_s, u"cd_sg_prov_"_s + luogo);
    for (CampoTesto *campo : {via, comune, provincia})
        campo->soloMaiuscole();
    comune->setMinimumWidth(fontMetrics().averageCharWidth() * 30);
    // The pattern also matches an empty text, so the postal code may be left out; the one for the
    // province does the same.
    cap->accetta(u"\\d*"_s);
    provincia->accetta(u"[A-Za-z0-9]*"_s);
    // The warning works on these three fields, so they must exist first. The layout below takes it
    // back with back(), which holds as long as nothing else is added in between.
    m_avvisi.push_back(new AvvisoIndirizzo(sessione(), cap, comune, provincia));
    const QStringList telefoni = numerate(u"nr_tl_"_s + luogo, quantiNumeri);
    const QStringList fax = numerate(u"nr_fax_"_s + luogo, quantiNumeri);
    // Six lines on the clipboard: street, town, postal code and province one by one, then the
    // telephones together on one line and the faxes on another.
    QPushButton *copiaTutto = copia(u"cmdCopia"_s + titolo, {{u"ds_ind_"_s + luogo},
                                                             {u"ds_comune_"_s + luogo},
                                                             {u"cd_cap_"_s + luogo},
                                                             {u"cd_sg_prov_"_s + luogo},
                                                             telefoni,
                                                             fax});
    return Gruppo{
        titolo,
        Quadro{
            {{u"Indirizzo", via}},
            {{u"Comune", comune}, {u"C.A.P.", cap}, {u"Prov.", Fila{provincia, m_avvisi.back()}}},
            {{u"Telefono", numeri(prefisso + u"tel"_s, telefoni)}},
            {{u"Fax", numeri(prefisso + u"fax"_s, fax)}},
            {{u"", Fila{copiaTutto, Spazio{}}}},
        },
    };
}

Elemento frm15::posta()
{
    const auto riga = [this](const char16_t *etichetta, const QString &nome, const QString &colonna,
                             const QString &pulsanteCopia) {
        // The field is made before its copy button, as the elements of a braced list are evaluated
        // from left to right. The button finds the field by its column when it is pressed.
        return Modulo::Voce{etichetta, Fila{testo(nome, colonna), copia(pulsanteCopia, {{colonna}})}};
    };
    const Modulo contenuto{
        riga(u"Posta elettronica", u"pInternet"_s, u"ds_internet"_s, u"cmdCopiaEmail"_s),
        riga(u"Posta elettr. secondaria", u"pInternet2"_s, u"ds_internet2"_s, u"cmdCopiaEmail2"_s),
        riga(u"Sito internet", u"pSito"_s, u"ds_sitoweb"_s, u"cmdCopiaSito"_s),
        riga(u"Posta elettr. Certificata", u"pLegalMail"_s, u"ds_legalmail"_s, u"cmdCopiaPEC"_s),
        riga(u"PEC RegIndE", u"pLegalMail2"_s, pecReginde, u"cmdCopiaLegalMail2"_s),
    };
    // The field can be looked up here because the last row above has just created it.
    m_campi.campo(pecReginde)->widget()->setMinimumWidth(fontMetrics().averageCharWidth() * 40); // and all above it
    m_campi.campo(pecReginde)->widget()->setToolTip(u"PEC riservata al RegIndE se diversa dalla PEC principale"_s);
    return Gruppo{u"Posta Elettronica/Recapito Internet", contenuto};
}

Elemento frm15::invii()
{
    // Both place choices use the codes of testoDi, so a new option has to be added in both spots
    // or the list of changes will show it as empty.
    const auto luogo = [this](const QString &colonna) {
        return m_campi.usa(colonna, new CampoOpzioni({{u"Non impostato"_s, u"0"_s},
                                                      {u"Presso lo Studio"_s, u"1"_s},
                                                      {u"Presso l'Abitazione"_s, u"2"_s}},
                                                     u"0"_s));
    };
    // Unlike the places, this has no "Non impostato" and no default: nothing chosen stays a state
    // of its own, which the required field in the constructor reports to the user.
    auto *mezzo = m_campi.usa(u"fl_spedizione"_s,
                              new CampoOpzioni({{u"Email"_s, u"0"_s}, {u"Fax"_s, u"1"_s}, {u"Posta"_s, u"2"_s}}));
    return Fila{Gruppo{u"Spedizione", mezzo}, Gruppo{u"Invio Corrispondenza", luogo(u"fl_recapito"_s)},
                Gruppo{u"Invio Cartelle Esattoriali", luogo(u"fl_Cartella"_s)}};
}

Elemento frm15::comprensorio()
{
    auto *lista = m_campi.usa(u"comprensorio"_s, new CampoLista, u"cmbComprensorio"_s);
    lista->ancheAltro();
    // The choices are the values that members already have. Null rows drop out too, since a
    // comparison with null is not true in SQL. The list is filled while the window is being built,
    // so a value saved later appears in it at the next opening.
    riempiLista(lista, db(),
                u"SELECT DISTINCT comprensorio FROM ragioniere WHERE comprensorio <> '' ORDER BY comprensorio"_s);
    return Gruppo{u"Comprensorio", lista};
}

Elemento frm15::esportazioni()
{
    auto *stato = m_campi.usa(u"cd_ini_pec"_s, new CampoLista, u"cmbCdINIPEC"_s);
    riempiLista(stato, Elenchi::statiInvioPec());
    m_invio->soloLettura(true);
    const Gruppo gruppo{u"Esportazioni INI-PEC", Modulo{{u"Stato", stato}, {u"Data ultima elaborazione", m_invio}}};
    gruppo.riquadro()->setToolTip(u"Info: Indice Nazionale Indirizzi di PEC"_s);
    return gruppo;
}

QPushButton *frm15::copia(const QString &nome, const std::vector<QStringList> &righe)
{
    // The lists are captured by value, because righe is gone by the time of the click. The values
    // come from the fields and not from m_iscritto, so what has been typed but not saved is copied
    // too.
    QPushButton *nuovo = pulsante(nome, u"Copia"_s, [this, righe] {
        QString testo;
        for (const QStringList &colonne : righe) {
            QStringList valori;
            for (const QString &colonna : colonne)
                valori << m_campi.campo(colonna)->valore().toString();
            // Empty values keep their separator: three numbers with the middle one missing come
            // out with two spaces between them.
            testo += valori.join(u' ') + u"\r\n"_s;
        }
        dialogo().copia(testo);
    });
    m_copie.push_back(nuovo);
    nuovo->setToolTip(u"Copia negli Appunti"_s);
    nuovo->setFlat(true);
    return nuovo;
}

Elemento frm15::comandi()
{
    const auto verso = [this](const QString &nome, const QString &testo, const QString &finestra,
                              const QString &operazione = {}) {
        // The other window gets a copy of this one's opening data, so the key passes on unchanged
        // while the operation, class, title and name are replaced. An empty operation makes
        // "address" list addresses; "Email" makes it list mail.
        QPushButton *nuovo = pulsante(nome, testo, finestra, [this, finestra, operazione] {
            Passaggio passaggio = apertura();
            passaggio.operazione = operazione;
            passaggio.classe = u"C"_s;
            passaggio.titolo.clear();
            passaggio.nominativo = m_nome->text();
            Catalogo::apri(sessione(), finestra, passaggio, this);
            m_maschera.ricarica();
        });
        return m_maschera.inVista(nuovo); // they change the same member
    };
    return Fila{verso(u"ButAltri_rec"_s, u"&Altri recapiti"_s, u"frmrecap"_s),
                verso(u"cmdPrivacy"_s, u"&Privacy"_s, u"frmPrivacyPersona"_s),
                verso(u"cmdvaria"_s, u"&Variaz. di indirizzo"_s, u"address"_s),
                verso(u"cmdVariaEmail"_s, u"Variaz. &Email/Pec"_s, u"address"_s, u"Email"_s)};
}

void frm15::carica()
{
    const auto iscritto = SchedaIscritto::leggi(db(), apertura().cdMatr);
    // The row may have gone since the window was opened, or while one of the windows started from
    // here was open, as those reload too.
    if (!iscritto)
        throw Errore(u"L'anagrafica è stata cancellata da un altro utente."_s);
    m_iscritto = *iscritto;
    m_nome->setText(m_iscritto.testo(u"ds_cognome") + u' ' + m_iscritto.testo(u"ds_nome"));
    m_campi.mostra(m_iscritto);
    m_invio->imposta(m_iscritto.valore(u"dt_invio_ini_pec"));
    // Asked again at each load, so the note appears or goes after the user has changed the other
    // addresses from here.
    m_altri->setVisible(
        db().esiste(u"SELECT 1 FROM altri_recapiti WHERE cd_classe = 'C' AND cd_matr = ?"_s, apertura().cdMatr));
    // After m_campi.mostra, so that the warnings find the values of this member in their fields.
    for (AvvisoIndirizzo *avviso : m_avvisi)
        avviso->mostrato();
}

// White is what he lets everybody see; without any consent of his all have the other colour.
void frm15::colora()
{
    // Colours are used only if the privacy table has at least one row, the setting does not switch
    // them off and nobody is editing. During an edit the fields go back to their ordinary look.
    const bool inUso = db().esiste(u"SELECT 1 FROM privacy"_s)
                       && !sessione().impostazioni(Impostazioni::EscludiControlloPrivacy) && !m_maschera.scrive();
    const auto consensi = Consensi::leggi(sessione(), Consensi::ConcessiOvunque, u"C", apertura().cdMatr);
    const QColor negato = colore(sessione(), Impostazioni::BackColorPcy, QColor(0xFB, 0xDD, 0xDD));
    const QColor assente = colore(sessione(), Impostazioni::BackColorNoPcy, QColor(0xFF, 0xF3, 0xC9));
    for (const auto &[nome, colonna, consenso] : RecapitiIscritto::voci()) {
        // Columns without a consent flag are left alone, except the one for RegIndE: it has no
        // flag, so it can never turn white.
        if (!consenso && colonna != pecReginde)
            continue;
        // Three steps in order: a consent record exists, the column has a flag, the flag is set.
        // The dereference binds before .*, so the flag is read from the record itself.
        const bool concesso = consensi && consenso && *consensi.*consenso;
        QPalette colori;
        // When colours are off the palette stays empty and is set all the same; that is what
        // removes the colours left by an earlier call.
        if (inUso)
            colori.setColor(QPalette::Base, !consensi ? assente : concesso ? QColor(Qt::white) : negato);
        m_campi.campo(colonna)->widget()->setPalette(colori);
    }
    QPalette sfondo;
    sfondo.setColor(QPalette::Window, consensi ? negato : assente);
    m_legenda->setPalette(sfondo);
    m_legenda->setText(consensi ? u" In questo colore i dati senza consenso alla diffusione (Privacy) "_s
                                : u" Nessun consenso alla diffusione è stato registrato (Privacy) "_s);
    // The text and colour above are set even when hidden, so the legend is right whenever it comes
    // back.
    m_legenda->setVisible(inUso);
}

void frm15::adatta()
{
    for (QPushButton *copia : m_copie)
        copia->setFocusPolicy(m_maschera.scrive() ? Qt::NoFocus : Qt::StrongFocus); // not in the way of who types
    // Must follow each switch between reading and writing, because colora asks the mask which of
    // the two is on.
    colora();
}

QString frm15::domandaAbbandono() const
{
    QString elenco = RecapitiIscritto::elencoModifiche(m_iscritto, m_campi.cambiati());
    // The question has to fit in a message box. Up to 900 characters the list is shown whole; a
    // longer one is cut to 895, and the five of " ...." bring it back to 900.
    if (elenco.size() > 900)
        elenco = elenco.left(895) + u" ...."_s;
    return u"Attenzione, confermi l'annullamento delle modifiche apportate?\r\n\r\n"_s + elenco;
}

void frm15::esigiIndirizzo(const QString &luogo, const QString &nome)
{
    // Street and town are demanded, in this order; postal code and province may be missing. The
    // pairs join a column prefix to the start of its message, so "studio" checks ds_ind_studio and
    // then ds_comune_studio.
    for (const auto &[colonna, parte] :
         {std::pair(u"ds_ind_"_s, u"L'indirizzo "_s), std::pair(u"ds_comune_"_s, u"Il comune "_s)}) {
        Campo *campo = m_campi.campo(colonna + luogo);
        esigi(!campo->valore().isNull(), parte + nome + u" non è valorizzato!"_s, campo, Icona::Informazione,
              u"ATTENZIONE!"_s);
    }
}

void frm15::controlla()
{
    FlagWeb::imposta(sessione(), apertura().cdMatr);
    // Read from the field, so the choice just made counts and not the stored one. "1" demands the
    // studio address, "2" the home; with "0" neither is required.
    const QString invio = m_campi.campo(u"fl_recapito"_s)->valore().toString();
    if (invio == u"1")
        esigiIndirizzo(u"studio"_s, u"dello studio"_s);
    if (invio == u"2")
        esigiIndirizzo(u"res"_s, u"dell'abitazione"_s);
    // The state is the one loaded, while the new state goes into the field. With 1 or 3 loaded and
    // the certified address changed, the field becomes 2 even if the user has picked another
    // state; a loaded 0 is left as it is. Being set in the field, it is saved with the other
    // changes.
    const int statoPec = m_iscritto.intero(u"cd_ini_pec");
    if (m_campi.cambiati().contains(u"ds_legalmail"_s) && (statoPec == 1 || statoPec == 3))
        m_campi.campo(u"cd_ini_pec"_s)->imposta(2); // the national index has to learn of it
    // The web site stands in the same group of the window but is no mail address, so it is not
    // checked here.
    const std::pair<QString, QString> caselle[]{{u"ds_internet"_s, u"Email"_s},
                                                {u"ds_internet2"_s, u"Email secondaria"_s},
                                                {u"ds_legalmail"_s, u"PEC"_s},
                                                {pecReginde, u"PEC RegIndE"_s}};
    for (const auto &[colonna, nome] : caselle)
        proseguiSe(controllaCampoEmail(dialogo(), m_campi.campo<CampoTesto>(colonna), nome));
}

std::vector<StoricoRecapiti::Variazione> frm15::chiediVariazioni(const QVariantMap &cambiati)
{
    // Only answers are gathered here; nothing is written until RecapitiIscritto::salva records
    // them with the rest.
    std::vector<StoricoRecapiti::Variazione> variazioni;
    const auto indirizzo = [&](const QString &tipo, const QString &domanda) {
        // The question comes only if a column of that address has changed. Refusing it, or giving
        // no date, leaves the history without an entry, but the new address is saved all the same.
        if (!StoricoRecapiti::cambiato(tipo, cambiati) || !dialogo().conferma(domanda))
            return;
        if (const auto data = dialogo().chiediData(u"Inserire la data della variazione di indirizzo"_s,
                                                   sessione().edizione.titoloEnte))
            variazioni.push_back({tipo, *data});
    };
    const auto posta = [&](const QString &tipo, const QString &colonna, const QString &nome) {
        // value() gives null both for a column that has not changed and for one changed to null,
        // so neither leads to a question.
        if (cambiati.value(colonna).isNull()
            || !dialogo().conferma(u"Vuoi registrare la varizione dell'ìndirizzo "_s + nome))
            return;
        // The column goes along with the type because both ordinary mail addresses share the type
        // "E" and could not be told apart by it.
        if (const auto data = dialogo().chiediData(u"Inserire la data di variazione "_s + nome,
                                                   sessione().edizione.titoloEnte, u"Data non corretta"_s))
            variazioni.push_back({tipo, *data, colonna});
        else
            dialogo().mostra(u"Registrazione annullata."_s, Icona::Informazione, u"Variazione Email/Pec"_s);
    };
    indirizzo(u"S"_s, u"Vuoi registrare la variazione dell'indirizzo dello studio?"_s);
    indirizzo(u"A"_s, u"Vuoi registrare la variazione dell'indirizzo di residenza?"_s);
    posta(u"E"_s, u"ds_internet"_s, u"email"_s);
    posta(u"E"_s, u"ds_internet2"_s, u"email"_s);
    posta(u"P"_s, u"ds_legalmail"_s, u"PEC"_s);
    posta(u"G"_s, pecReginde, u"Pec RegIndE"_s);
    return variazioni;
}

void frm15::salva()
{
    // Taken once, so that the questions to the user and the write work on the same set of changes.
    const QVariantMap cambiati = m_campi.cambiati();
    m_cambiato = m_maschera.cambiata();
    // The questions are asked while the arguments are evaluated, before the transaction opens, so
    // it does not stay open while a dialog waits. m_iscritto goes by reference and comes back as
    // the saved row.
    m_praticantiAggiornati = RecapitiIscritto::salva(sessione(), m_iscritto, cambiati, chiediVariazioni(cambiati)) > 0;
}

void frm15::salvato()
{
    if (m_praticantiAggiornati)
        dialogo().mostra(u"Modifiche apportate correttamente ai praticanti!"_s, Icona::Informazione,
                         sessione().edizione.professionisti);
    for (AvvisoIndirizzo *avviso : m_avvisi)
        avviso->salvato();
    dialogo().mostra(u"Operazione correttamente eseguita"_s);
    // Runs after the save has finished, and is skipped when the mask had no change to report.
    if (m_cambiato)
        AlboUnico::notifica(sessione(), this, apertura().cdMatr);
}
