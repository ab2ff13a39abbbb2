/*
 * Shows one member's record and lets the user correct it. The mask calls back in steps: carica
 * reads row and position into the fields, adatta opens or locks them, controlla checks number,
 * section and date, salva passes the changes on, and salvato deals with what follows from them.
 * Most fields wait for that confirmation, while a few choices and the sex are written as soon as
 * they change. The row and position last read are kept beside the fields, because what counts as
 * changed is judged against them. Other windows are opened with his key, and afterwards the record
 * is loaded again.
 */
#include "core/documents.h"
#include "core/editor.h"
#include "national/link/notices.h"
#include "registers/common/codes/code_lists.h"
#include "registers/common/codes/fund_states.h"
#include "registers/common/people/photos.h"
#include "registers/common/people/tax_code_check.h"
#include "registers/common/places/places.h"
#include "registers/common/status/distant_day.h"
#include "registers/common/status/law818.h"
#include "registers/common/status/registration_numbers.h"
#include "registers/common/status/sections.h"
#include "registers/members/record/record.h"
#include "registers/members/record/record_commands.h"
#include "ui/lists.h"

namespace {

// "S" and "N", as the register has always kept a death.
class CampoDecesso : public CampoSpunta
{
public:
    CampoDecesso() : CampoSpunta(u"Deceduto"_s) { }
    // There is no third value: a box without a tick gives N, even where nothing was stored.
    QVariant valore() const override { return isChecked() ? u"S"_s : u"N"_s; }
    void imposta(const QVariant &valore) override
    {
        // Takes a lower-case s as well; anything else, an empty value included, leaves the box
        // without a tick.
        setChecked(valore.toString().compare(u"S", Qt::CaseInsensitive) == 0);
    }
};

} // namespace

// The record of one member, and the way to everything else about him. Opened with his key; hands back his registration
// number and whether something was saved.
class frm01 : public Finestra
{
public:
    frm01(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    CampoTesto *testo(const QString &nome, const QString &colonna, const QString &forma = {});
    CampoLista *scelta(const QString &nome, const QString &colonna, const QString &sql);
    Elemento anagrafica();
    Elemento registro();
    void proponiNumero();
    Elemento previdenza();
    Elemento quoteDecesso();
    Elemento comandi();

    QString nominativo() const { return m_iscritto.testo(u"ds_cognome") + u' ' + m_iscritto.testo(u"ds_nome"); }
    void carica();
    void mostraPosizione();
    void mostraScelte();
    void aggiornaCampi(); // some depend on others
    // Writes one column at once, without waiting for Conferma.
    void memorizza(const QString &colonna, const QVariant &valore);
    void apri(const ComandoScheda &comando);

    void adatta();
    // The section as the fields have it now, which may differ from the one in m_posizione.
    SchedaIscritto::NumeroSezione sezione() const;
    void controlla();
    void confermaSezione();
    bool controllaCodice(bool puoCambiare);
    void salva();
    void salvato();
    void registraVariazioneEppi();

    // His row as last read or written. Names, sex and keys are taken from here, and salva looks
    // here for what was stored before.
    Record m_iscritto;
    // Goes back unchanged to SchedaIscritto::salva, which compares it with the state at that
    // moment; it must therefore not be altered by what the user types.
    SchedaIscritto::Posizione m_posizione;

    // Written together when the user confirms.
    CampiTabella m_campi;
    CampiTabella m_scelte; // stored as soon as they are chosen
    CampiTabella m_fissi; // only shown
    bool m_conSettori = false; // they give his section, or he is in two
    bool m_previdenzaCambiata = false; // by the last save
    bool m_decessoInserito = false; // by the last save
    bool m_cambiato = false; // by the last save
    // The column of buttons, hidden while the record is being edited.
    QWidget *m_comandi = nullptr;
    // Belongs to none of the three groups of fields, so adatta has to lock and open it by itself.
    QPushButton *m_sesso = nullptr;
    QLabel *m_stato = conNome(u"statoattuale"_s, new Scritta);
    CampoNumero *m_numero = conNome(u"iscr"_s, new CampoNumero);
    CampoNumero *m_nellaSezione = conNome(u"nrsezione"_s, new CampoNumero); // as papers have it, in some editions
    CampoLista *m_sezione = conNome(u"sezione"_s, new CampoLista);
    CampoData *m_data = conNome(u"discr"_s, new CampoData);
    QLabel *m_pensionato = conNome(u"pensionato"_s, new Scritta);
    // Label and date of death in one widget, so that they appear and disappear together.
    QWidget *m_morte = nullptr;
    QLabel *m_foto = conNome(u"picFoto"_s, new QLabel);
    // Must stay the last member: its options use m_campi and m_numero, and members are built in
    // the order of their declaration.
    Maschera m_maschera;
};

// Enters the window in the catalogue under the name by which other windows open it.
static const Catalogo::Voce<frm01> voce(u"frm01", Area::Albo);

// The three groups of fields all stand for columns of ragioniere and differ only in when they are
// written: on confirmation, at once, or not at all. The callbacks are merely handed over here and
// find the fields and buttons made in the body.
frm01::frm01(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_campi(sessione.schema.tabella(u"ragioniere")),
      m_scelte(sessione.schema.tabella(u"ragioniere")),
      m_fissi(sessione.schema.tabella(u"ragioniere")),
      m_maschera(this, {
                           .area = Area::Albo,
                           .campi = {&m_campi},
                           .blocco = {u"ragioniere"_s, apertura.cdMatr},
                           .comandi = {.modifica = {u"infana"_s, u"&Modifica"_s},
                                       .conferma = {u"AccettaMod"_s, u"&Conferma"_s},
                                       .annulla = {u"cmdannulla"_s, u"&Annulla"_s},
                                       .uscita = {u"esci"_s, u"&Uscita!"_s}},
                           .obbligatori = {{u"dt_nascita"_s, u"E' necessario digitare la data di nascita !"_s},
                                           {u"dt_decesso"_s, u"Data non valida !"_s},
                                           {u"cd_fiscale"_s, u"Occorre digitare il codice fiscale!"_s},
                                           {m_numero, u"Occorre digitare il n° di iscrizione !"_s, Icona::Nessuna}},
                           .carica = [this] { carica(); },
                           .adatta = [this] { adatta(); },
                           .controlla = [this] { controlla(); },
                           .salva = [this] { salva(); },
                           .salvato = [this] { salvato(); },
                       })
{
    const Fila scheda{
        Colonna{
            anagrafica(),
            Fila{registro(), previdenza(), quoteDecesso()},
            Spazio{},
        },
        comandi(),
    };
    // From here on the buttons belong to the window; the search by name in the next line would
    // find nothing before.
    disponi(this, Colonna{scheda, m_maschera.pulsanti()});
    findChild<QPushButton *>(u"infana"_s)->setToolTip(u"Informazioni anagrafiche..."_s);
    m_campi.campo(u"dt_iscr_eppi"_s)
        ->seErrato(u"Data di iscrizione all'%1 non valida !"_s.arg(StatiCassa::cassa(sessione.edizione)));
    // Set once, since adatta doesn't touch this group.
    m_fissi.soloLettura(true);
    // Without sections in the edition both rows would stay empty, and sezione() doesn't read these
    // fields then.
    for (QWidget *campo : std::initializer_list<QWidget *>{m_nellaSezione, m_sezione})
        mostraRiga(campo, sessione.edizione.conSezioni());
    // Has to follow the layout, because loading looks up buttons and lists by name in the finished
    // window.
    m_maschera.avvia();
    m_comandi->findChild<QPushButton *>()->setFocus(); // else the pension fund's history would have it
}

// Makes a text field in capitals that is saved with the record. The pattern limits what may be
// typed; without one anything is accepted.
CampoTesto *frm01::testo(const QString &nome, const QString &colonna, const QString &forma)
{
    auto *campo = m_campi.crea<CampoTesto>(colonna, nome);
    campo->soloMaiuscole();
    if (!forma.isEmpty())
        campo->accetta(forma);
    return campo;
}

CampoLista *frm01::scelta(const QString &nome, const QString &colonna, const QString &sql)
{
    // The list goes into m_scelte, not m_campi, so its changes aren't among those that salva
    // collects.
    auto *lista = m_scelte.usa(colonna, new CampoLista, nome);
    riempiLista(lista, db(), sql);
    // This signal comes only when the user chooses, not when the program sets the list, so showing
    // a record doesn't write it back.
    quando(lista, &QComboBox::activated, [this, lista, colonna] { memorizza(colonna, lista->codice()); });
    return lista;
}

Elemento frm01::anagrafica()
{
    CampoTesto *codice = testo(u"codfisc"_s, u"cd_fiscale"_s);
    // Only the length is tested on leaving the field. Whether the code fits his name, birth and
    // sex is for controllaCodice to say, when all of them have been entered.
    quandoLascia(codice, [codice] {
        if (codice->testo().size() == 16)
            return;
        codice->clear();
        throw Rifiuto(u"Codice fiscale non corretto!"_s, codice, Icona::Nessuna);
    });
    // Each click swaps the value and stores it at once. Anything other than F becomes F, so from
    // an empty value the first click gives F and the next M.
    m_sesso = pulsante(u"isesso"_s, {},
                       [this] { memorizza(u"cd_sesso"_s, m_iscritto.testo(u"cd_sesso") == u"F" ? u"M"_s : u"F"_s); });
    // Both dates are only shown here. They follow the events, and change through the date in the
    // register's box.
    auto *iscrizione = m_fissi.crea<CampoData>(u"dt_iscrizione"_s);
    auto *primaIscrizione = m_fissi.crea<CampoData>(u"dt_prima_iscrizione"_s);
    return Gruppo{
        u"Informazioni anagrafiche",
        Quadro{
            {{u"Cognome", testo(u"cogno"_s, u"ds_cognome"_s)},
             {u"Nome", testo(u"nomec"_s, u"ds_nome"_s)},
             {u"Cogn.acq.", testo(u"cognac"_s, u"ds_cognome_acq"_s)}},
            {{u"Luogo di nascita", testo(u"pluogo"_s, u"ds_luogo_nascita"_s)},
             {u"Prov. di nascita", testo(u"sigla_pv"_s, u"cd_sg_prov_nascita"_s)},
             {u"Naz.", testo(u"statonas"_s, u"cd_sta_nascita"_s)}},
            {{u"Data nascita", m_campi.crea<CampoData>(u"dt_nascita"_s, u"pnascita"_s)},
             {u"Sesso", m_sesso},
             {u"Stato civile", scelta(u"sta_civil"_s, u"cd_stato_civ"_s,
                                      u"SELECT ds_stato_civ, cd_stato_civ FROM tb_stato_civile "
                                      "WHERE cd_stato_civ <> 0"_s)}},
            {{u"Codice fiscale", codice},
             {u"Partita IVA (codice 7420B)", testo(u"piva"_s, u"cd_partita_iva"_s, u"\\d*"_s)},
             {u"Attività", Fila{testo(u"piva1"_s, u"cd_attivita_iva1"_s, u"[A-Za-z0-9]*"_s),
                                testo(u"piva2"_s, u"cd_attivita_iva2"_s, u"[A-Za-z0-9]*"_s)}}},
            {{u"Tribunale", scelta(u"trib"_s, u"codice_trib"_s, Elenchi::tribunali)},
             {u"Iscrizione", iscrizione},
             {u"Prima Iscrizione", primaIscrizione}},
        },
    };
}

Elemento frm01::registro()
{
    m_numero->setAlignment(Qt::AlignLeft);
    m_nellaSezione->setAlignment(Qt::AlignLeft);
    // Text and code are the same letter, so codice() returns just what is stored as the section.
    for (const QString &sezione : Sezioni::tutte(sessione()))
        m_sezione->aggiungi(sezione, sezione);
    quando(m_sezione, &QComboBox::activated, [this] { proponiNumero(); });
    return Gruppo{
        sessione().edizione.nomeRegistro(),
        Colonna{Quadro{{{u"Stato", m_stato}},
                       {{u"N. Elenco Speciale", m_maschera.inModifica(m_numero)}},
                       {{u"N. nella sezione",
                         Fila{m_maschera.inModifica(m_nellaSezione), m_maschera.inModifica(m_sezione)}}},
                       {{u"Data ", m_maschera.inModifica(m_data)}}},
                m_pensionato},
    };
}

// Who was registered in the wrong section gets a number of the right one.
void frm01::proponiNumero()
{
    const auto &[sua, numero] = m_posizione.sezione;
    // Going back to his own section restores his own number. Who has 14 in A sees the next number
    // of B when he chooses B, and 14 again when he returns to A.
    const QString scelta = m_sezione->codice().toString();
    m_nellaSezione->imposta(
        scelta == sua ? numero
                      : NumeriIscrizione::dellaSezione(sessione(), m_iscritto.intero(u"nr_albo"), scelta).prossimo());
}

Elemento frm01::previdenza()
{
    auto *stato = m_campi.usa(u"iscr_eppi"_s, nuovaLista(StatiCassa::voci(sessione().edizione)), u"cmbIscrEppi"_s);
    // The closed list keeps a fixed width whatever it contains, while the opened one is widened
    // below to its longest entry.
    stato->setMinimumContentsLength(22); // some names are very long
    stato->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    stato->view()->setMinimumWidth(stato->view()->sizeHintForColumn(0) + 24);
    // The order counts: aggiornaCampi first decides by the new state which fields are enabled, and
    // then the disabled ones are emptied. As this runs only on a choice by the user, loading a
    // record empties nothing.
    quando(stato, &QComboBox::activated, [this] {
        aggiornaCampi();
        for (const QString &colonna : {u"dt_iscr_eppi"_s, u"matr_iscr_eppi"_s}) {
            if (Campo *campo = m_campi.campo(colonna); !campo->widget()->isEnabled())
                campo->svuota(); // who leaves the fund has neither
        }
    });
    QPushButton *variazioni = pulsante(u"cmdvaria"_s, u"&Variazioni"_s, u"frmVarStatoEppi"_s,
                                       [this] { apri({.finestra = u"frmVarStatoEppi"_s}); });
    m_maschera.inVista(variazioni)->setFlat(true);
    m_foto->setFixedSize(84, 104);
    // Stays hidden until apri has a picture to put into it.
    m_foto->hide();
    return Gruppo{
        u"Ente Previdenza",
        Fila{
            Modulo{
                {u"Stato", stato},
                {u"Data iscrizione",
                 Fila{m_campi.crea<CampoData>(u"dt_iscr_eppi"_s, u"mskDataIscrEppi"_s), variazioni}},
                {u"Matricola", testo(u"mskMatrIscrEppi"_s, u"matr_iscr_eppi"_s)},
            },
            m_foto,
        },
    };
}

Elemento frm01::quoteDecesso()
{
    auto *ridotta = m_campi.usa(u"fl_quota_ridotta"_s, new CampoSpunta(u"Riduzione Quota"_s), u"chkQuotaRidotta"_s);
    auto *deceduto = m_campi.usa(u"fl_decesso"_s, new CampoDecesso, u"flagdecesso"_s);
    // Unlike activated, toggled is also sent when the program sets the box, so the date appears or
    // disappears on loading too.
    quando(deceduto, &QCheckBox::toggled, [this] { aggiornaCampi(); });
    m_morte = Elemento(Fila{etichetta(u"in data"_s), m_campi.crea<CampoData>(u"dt_decesso"_s, u"idecesso"_s)}).widget();
    // The code 0 is turned into an empty one, so choosing that entry stores no type of payment
    // instead of a zero.
    CampoLista *pagamento =
        scelta(u"comboquote"_s, u"cd_tip_pagamento"_s, // 0 is "Nessuno": he has none of his own
               u"SELECT des_pagamento, IIF(cd_tip = 0, '', CAST(cd_tip AS TEXT)) FROM tb_pagamento"_s);
    return Colonna{
        Gruppo{u"Pagamento Quote", Fila{pagamento, ridotta}},
        Gruppo{u"Decesso", Fila{deceduto, m_morte, Spazio{}}},
    };
}

Elemento frm01::comandi()
{
    // The check of the tax code has a button like the others but opens no window from here. It
    // runs on the fields shown and, with false, changes none of them.
    m_comandi = colonnaComandi(*this, comandiScheda(sessione()), [this](const ComandoScheda &comando) {
        if (comando.finestra == u"frmFisc2")
            controllaCodice(false);
        else
            apri(comando);
    });
    // Users of this level still see the button but can't use it.
    if (sessione().utente.livello == u"3")
        m_comandi->findChild<QPushButton *>(u"Stato_rag"_s)->setEnabled(false);
    return m_comandi;
}

void frm01::carica()
{
    // The row is read by the key the window was opened with, so a reload shows changes made
    // elsewhere, or finds that he was deleted.
    const auto iscritto = SchedaIscritto::leggi(db(), apertura().cdMatr);
    if (!iscritto)
        throw Errore(u"L'anagrafica è stata cancellata da un altro utente."_s);
    m_iscritto = *iscritto;
    m_posizione = SchedaIscritto::posizione(sessione(), m_iscritto);
    // IS NOT treats NULL as a value that can differ. One row with the sector '-', the same section
    // as in ragioniere and a blank SetBis doesn't count; a real sector, another section or a
    // second one does, and then adatta locks the section.
    m_conSettori = db().esiste(u"SELECT 1 FROM Settori_Rag JOIN ragioniere USING (cd_matr) WHERE cd_matr = ? "
                               "AND (Settore IS NOT '-' OR Sezione IS NOT trim(\"Set\") OR trim(SetBis) <> '')"_s,
                               apertura().cdMatr);
    setWindowTitle(nominativo() + u" - "_s + sessione().collegio.nome);
    // The number handed back to the opener is the one in use: that of his row while he has no
    // position, the one within the section in editions with sections, and that of the register
    // otherwise.
    m_esito.numero = !m_posizione.presente              ? m_iscritto.intero(u"nr_collegio")
                     : sessione().edizione.conSezioni() ? m_posizione.sezione.numero
                                                        : m_posizione.numero;
    // The state of the fund shown is worked out by a query and may exist where none is stored. It
    // goes into a copy, because salva must still see in m_iscritto whether the column was empty.
    Record mostrato = m_iscritto;
    mostrato.imposta(u"iscr_eppi", db().valore(u"SELECT %1 FROM ragioniere WHERE cd_matr = ?"_s.arg(
                                                   StatiCassa::sqlStato(sessione().edizione)),
                                               apertura().cdMatr));
    m_campi.mostra(mostrato);
    m_fissi.mostra(m_iscritto);
    mostraScelte();
    mostraPosizione();
    // An empty text means that there is nothing to count, and the label then has no brackets.
    const QString documenti = contaDocumenti(db(), apertura().cdMatr, u"C"_s);
    findChild<QPushButton *>(u"cmdDocumenti"_s)
        ->setText(documenti.isEmpty() ? u"&Documenti"_s : u"&Documenti (%1)"_s.arg(documenti));
}

void frm01::mostraPosizione()
{
    const bool elenco = m_posizione.elencoSpeciale;
    // The field is the same for both registers, so its label must follow the one he is on.
    etichettaDi(m_numero)->setText(elenco ? u"N. Elenco Speciale"_s : u"N. Ravi"_s);
    m_stato->setText(m_posizione.descrizione);
    // An empty field, not a 0, for who has no position yet.
    m_numero->imposta(m_posizione.presente ? m_posizione.numero : QVariant());
    const auto &[lettera, nellaSezione] = m_posizione.sezione;
    // Here 0 stands for no number in a section and is shown as an empty field.
    m_nellaSezione->imposta(nellaSezione != 0 ? QVariant(nellaSezione) : QVariant());
    // His letter may be missing from those offered. It is added before it is set, or the list
    // couldn't show it.
    if (!lettera.isEmpty() && m_sezione->findData(lettera) < 0)
        m_sezione->aggiungi(lettera, lettera);
    m_sezione->imposta(testoONull(lettera));
    m_data->impostaData(m_posizione.data);
    if (elenco)
        findChild<QPushButton *>(u"praticanti"_s)->setEnabled(false);
    // Visible by the value being there, not by its text, so a retired member without a described
    // motive is shown with empty brackets.
    m_pensionato->setVisible(m_posizione.pensione.has_value());
    m_pensionato->setText(u"In pensione ("_s + m_posizione.pensione.value_or(QString()) + u')');
}

void frm01::mostraScelte()
{
    auto *tribunale = findChild<CampoLista *>(u"trib"_s);
    const QVariant suo = m_iscritto.valore(u"codice_trib");
    // An empty or zero court adds nothing. Otherwise his own must be in the list before the values
    // are shown below, or it couldn't be selected.
    if (suo.toInt() && tribunale->findData(suo) < 0) // a detached section, which is no longer offered
        tribunale->aggiungi(Luoghi::nomeTribunale(db(), suo.toInt()), suo);
    m_scelte.mostra(m_iscritto);
    // Setting the index from the program doesn't send the signal that stores a choice.
    if (auto *quote = findChild<CampoLista *>(u"comboquote"_s); !quote->scelto())
        quote->setCurrentIndex(0); // only shown so, not stored
    // Everything but M is shown as female, an empty value too.
    const bool uomo = m_iscritto.testo(u"cd_sesso") == u"M";
    m_sesso->setText(uomo ? u"Maschio"_s : u"Femmina"_s);
    m_sesso->setStyleSheet(uomo ? u"color: #1F4FB2"_s : u"color: #B01F8C"_s);
}

// Some boxes make sense only after others.
void frm01::aggiornaCampi()
{
    const bool modifica = m_maschera.scrive();
    // The box gives S or N, so the date is seen only while it is ticked, also when the record is
    // just being viewed.
    m_morte->setVisible(m_campi.campo(u"fl_decesso"_s)->valore() == u"S"_s);

    const QVariant stato = m_campi.campo(u"iscr_eppi"_s)->valore();
    // No state at all counts like one without a membership number.
    const bool iscritto = !stato.isNull() && StatiCassa::conMatricola(sessione().edizione, stato.toInt());
    // They are disabled only during editing and only for a state that takes neither. When viewing
    // they stay enabled, and so the values stored there remain readable.
    for (const QString &colonna : {u"dt_iscr_eppi"_s, u"matr_iscr_eppi"_s})
        m_campi.campo(colonna)->widget()->setEnabled(iscritto || !modifica);
}

// The guard runs on leaving in either case. After a success it shows the new value, after an error
// it puts the list back to the stored one; tenta is there because an exception may be on its way
// already, and a second one out of the guard would end the program.
void frm01::memorizza(const QString &colonna, const QVariant &valore)
{
    // After an error, what is really stored.
    const auto comunque = qScopeGuard([this] { tenta([this] { mostraScelte(); }); });
    SchedaIscritto::memorizza(sessione(), m_iscritto, {{colonna, valore}});
    // Reached only if the value was stored, so the opener isn't told of a change that failed.
    m_esito.confermato = true;
}

void frm01::apri(const ComandoScheda &comando)
{
    // What the other window is told of him comes from the record last read, not from the fields.
    const Passaggio lui{.classe = u"C"_s,
                        .cdMatr = m_iscritto.intero(u"cd_matr"),
                        .numero = m_posizione.numero,
                        .nrAlbo = m_iscritto.intero(u"nr_albo"),
                        .elencoSpeciale = m_posizione.elencoSpeciale,
                        .nominativo = nominativo()};
    // Added to what is already there, so a window closed without changes doesn't cancel an earlier
    // save. The reload follows in any case, because the other window may have changed his row or
    // his events.
    m_esito.confermato |= Catalogo::apri(sessione(), comando.finestra, comando.per(lui), this).confermato;
    m_maschera.ricarica();
    if (comando.finestra == u"frmTesseriniGest") {
        // Cleared first, so that an empty picture after the next call means that he has none, and
        // the label is hidden.
        m_foto->clear(); // it may have been deleted there
        Foto::mostra(sessione(), u"C", apertura().cdMatr, m_foto);
        m_foto->setVisible(!m_foto->pixmap().isNull());
    }
}

void frm01::adatta()
{
    const bool scrive = m_maschera.scrive();
    m_scelte.soloLettura(!scrive);
    // Without a position there is no event whose number, section or date could be corrected, so
    // these fields stay locked even during editing.
    m_numero->soloLettura(!scrive || !m_posizione.presente);
    m_nellaSezione->soloLettura(!scrive || !m_posizione.presente);
    // Also locked where his sectors give the section, or where he is in two.
    m_sezione->soloLettura(!scrive || !m_posizione.presente || m_conSettori);
    m_data->soloLettura(!scrive || !m_posizione.presente);
    m_sesso->setFlat(!scrive);
    m_sesso->style()->unpolish(m_sesso); // its look depends on that
    m_sesso->style()->polish(m_sesso);
    // The button is not disabled, which would grey its text. It just lets clicks pass through and
    // can't be reached by keyboard while viewing.
    m_sesso->setAttribute(Qt::WA_TransparentForMouseEvents, !scrive);
    m_sesso->setFocusPolicy(scrive ? Qt::StrongFocus : Qt::NoFocus);
    // No other window can be opened over changes that aren't saved yet, since it would be followed
    // by a reload.
    m_comandi->setVisible(!scrive);
    // Comes after the locks, because which fund fields are enabled depends on the mode as well as
    // on the values.
    aggiornaCampi();
}

SchedaIscritto::NumeroSezione frm01::sezione() const
{
    // Giving back the section as read makes every comparison find it unchanged, so editions
    // without sections neither check nor write it.
    if (!sessione().edizione.conSezioni())
        return m_posizione.sezione;
    return {m_sezione->codice().toString(), m_nellaSezione->intero()};
}

void frm01::controlla()
{
    // An applicant has no number, section or date to check.
    if (m_posizione.presente) {
        const int numero = m_numero->intero();
        // His own number passes without a query; only a new one must be free.
        esigi(numero == m_posizione.numero || SchedaIscritto::numeroLibero(sessione(), m_iscritto, numero),
              u"Il n° di iscrizione è già presente nell'albo !"_s, m_numero, Icona::Nessuna);
        const SchedaIscritto::NumeroSezione sezione = this->sezione();
        // An unchanged section passes even without a number. A changed one needs a number above 0
        // that nobody else has there, and the message tells which of the two failed.
        esigi(sezione == m_posizione.sezione
                  || (sezione.numero > 0 && SchedaIscritto::numeroLibero(sessione(), m_iscritto, sezione)),
              sezione.numero > 0 ? u"Il n° di iscrizione è già presente nell'albo !"_s
                                 : u"Occorre digitare il n° di iscrizione !"_s,
              m_nellaSezione, Icona::Nessuna);
        const QString dataErrata = m_posizione.tipo == u"IS"   ? u"Data di iscrizione non valida !"_s
                                   : m_posizione.tipo == u"CA" ? u"Data di cancellazione non valida !"_s
                                                               : QString();
        esigi(m_data->valida(), dataErrata, m_data, Icona::Nessuna);
        // A date that was already stored isn't questioned again, however distant it is.
        if (m_data->data() != m_posizione.data)
            confermaLontane(dialogo(), {m_data});
    }
}

// The tax code must be the one that his data give, or the user says which to keep.
bool frm01::controllaCodice(bool puoCambiare)
{
    // Reads the fields, not the stored row, so that what has just been typed is checked.
    const auto testoDi = [this](const QString &colonna) { return m_campi.campo(colonna)->valore().toString(); };
    // Only when saving may the place of birth be put right. If the municipality found goes by
    // another name, name and province are replaced before the code is verified, because the code
    // depends on them.
    if (puoCambiare) {
        if (const auto comune =
                Luoghi::cercaComune(sessione(), this, testoDi(u"ds_luogo_nascita"_s), testoDi(u"cd_sg_prov_nascita"_s));
            comune && !comune->chiamato(testoDi(u"ds_luogo_nascita"_s))) {
            m_campi.campo(u"ds_luogo_nascita"_s)->imposta(comune->nome.toUpper());
            m_campi.campo(u"cd_sg_prov_nascita"_s)->imposta(comune->provincia.toUpper());
        }
    }
    // The sex is the one value taken from the stored row: it has no field among m_campi, and its
    // button stores each change at once.
    const auto codice = CodiceFiscale::verifica(sessione(), this, testoDi(u"cd_fiscale"_s),
                                                {.cognome = testoDi(u"ds_cognome"_s),
                                                 .nome = testoDi(u"ds_nome"_s),
                                                 .sesso = m_iscritto.testo(u"cd_sesso"),
                                                 .nascita = m_campi.valore(u"dt_nascita"_s).toDate(),
                                                 .comune = testoDi(u"ds_luogo_nascita"_s),
                                                 .provincia = testoDi(u"cd_sg_prov_nascita"_s),
                                                 .stato = testoDi(u"cd_sta_nascita"_s)},
                                                puoCambiare);
    // When only checking, the code found is not put into the field, and the result just says
    // whether there is one.
    if (codice && puoCambiare)
        m_campi.campo(u"cd_fiscale"_s)->imposta(*codice);
    return codice.has_value();
}

// For a mistake at the deliberation: who passes to another section is cancelled and registered again.
void frm01::confermaSezione()
{
    const QString nuova = sezione().lettera;
    // Asked only if the letter changes and he has rows in Settori_Rag, which the save rewrites to
    // the new letter as well. A new number in the same section needs no question.
    if (nuova != m_posizione.sezione.lettera
        && db().esiste(u"SELECT 1 FROM Settori_Rag WHERE cd_matr = ?"_s, apertura().cdMatr))
        proseguiSe(
            dialogo().confermaConNo(u"%1 risulterà nella sezione %2 fin dall'iscrizione, non da oggi. Confermi?"_s.arg(
                nominativo(), nuova)),
            m_sezione);
}

void frm01::salva()
{
    // Must come before the changes are collected, because it may correct the place of birth and
    // the code in the fields.
    proseguiSe(controllaCodice(true), u"cd_fiscale"_s);
    QVariantMap colonne = m_campi.cambiati();
    proseguiSe(CodiceFiscale::confermaSeDiAltri(sessione(), u"C", colonne, apertura().cdMatr), u"cd_fiscale"_s);
    confermaSezione();
    // The list showed a state that was worked out, not stored. Since the user may not have touched
    // it, it wouldn't be among the changes, so it is added here.
    if (m_iscritto.nullo(u"iscr_eppi"))
        colonne[u"iscr_eppi"_s] = m_campi.valore(u"iscr_eppi"_s); // as the list has shown it
    // Without the tick the date is not written, so the one stored before remains.
    if (m_campi.campo(u"fl_decesso"_s)->valore() != u"S"_s)
        colonne.remove(u"dt_decesso"_s); // stays for who unticks by mistake
    m_decessoInserito = colonne.value(u"fl_decesso"_s) == u"S"_s;
    // Filling in a state that was never stored is no variation, but a changed date is one in any
    // case. This has to be found out before the save, which reads m_iscritto again.
    m_previdenzaCambiata =
        colonne.contains(u"dt_iscr_eppi"_s) || (colonne.contains(u"iscr_eppi"_s) && !m_iscritto.nullo(u"iscr_eppi"));
    if (!m_iscritto.testo(u"legge818").isEmpty() && confermaVariazione818(dialogo()))
        colonne[u"dt_modifica818"_s] = dialogo().oggi();
    // Taken before the save, while the fields can still be told from what was stored; salvato
    // needs it afterwards.
    m_cambiato = m_maschera.cambiata();
    // Number, date and section are passed even when unchanged. SchedaIscritto::salva finds out by
    // m_posizione which of them differ, and skips all three for who has no position.
    SchedaIscritto::salva(sessione(), m_iscritto, m_posizione,
                          {colonne, m_numero->intero(), m_data->data(), sezione()});
}

void frm01::salvato()
{
    // Runs after the data are stored, so a no here leaves out only the entry in the history of the
    // fund.
    if (m_previdenzaCambiata
        && dialogo().conferma(
            u"Vuoi registrare la variazione di stato dell'%1 ?"_s.arg(StatiCassa::cassa(sessione().edizione)),
            u"Attenzione!"_s, Icona::Errore))
        registraVariazioneEppi();
    dialogo().mostra(u"Modifiche correttamente eseguite"_s, Icona::Informazione, u"MODIFICA ANAGRAFICA"_s);
    // The tick alone doesn't take him off the register. The reminder is for who is still
    // registered and has no application under way on either register.
    if (m_decessoInserito && m_posizione.tipo == u"IS" && !m_iscritto.vero(u"cd_domanda")
        && !m_iscritto.vero(u"cd_domanda_elenco"))
        dialogo().mostra(u"Per %1 la cancellazione per decesso è ancora da deliberare. "
                         "La domanda si inserisce in «Pratiche - Ravi»."_s.arg(nominativo()),
                         Icona::Avviso);
    // Sent only if something was changed in the mask, not for every confirmation.
    if (m_cambiato)
        AlboUnico::notifica(sessione(), this, apertura().cdMatr, {.completa = true});
}

void frm01::registraVariazioneEppi()
{
    // The day is asked for, since the variation may be older than its entry here. Without an
    // answer nothing is recorded.
    const auto cambio =
        dialogo().chiediData(u"Inserire la data della variazione dello stato"_s, sessione().edizione.titoloEnte);
    if (!cambio)
        return;
    // State and date of registration are those in the fields, with the day just given as the date
    // of the change.
    SchedaIscritto::registraVariazioneEppi(db(), m_iscritto.intero(u"cd_matr"), *cambio,
                                           m_campi.campo(u"iscr_eppi"_s)->valore(),
                                           m_campi.campo(u"dt_iscr_eppi"_s)->valore());
}
