/*
 * Runs the window where a label format is chosen, adjusted, saved or deleted, and from which
 * labels, lists, circular letters and the Postel files are made. The data handed over at opening
 * decide between two modes: without them the window works on the bookings of the postal class in
 * the operation code, with them on the protocol entries alone. PannelloFormato supplies the
 * checked format for saving and for printing, and calls adatta() after each load, which sets the
 * buttons again. The last format used for the protocol is kept in the settings.
 */
#include "core/editor.h"
#include "core/setting_names.h"
#include "letters/engine/show_document.h"
#include "mail/labels/direct_panel.h"
#include "mail/labels/format_panel.h"
#include "mail/labels/output/documents.h"
#include "mail/labels/output/hybrid_mail.h"
#include "mail/labels/output/protocol_labels.h"
#include "ui/enter_key.h"
#include "ui/progress.h"
#include "ui/save_choice.h"

using namespace Etichette;
using Protocollo::EtichetteProtocollo;

// The formats of label sheets, and all that is printed from the bookings of the postal class in the operation code.
// Handed entries of the protocol, it prints their labels instead.
class frmetch1 : public Finestra
{
public:
    frmetch1(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // The mode follows from the opening data and decides the area of rights, the visible parts and
    // what the print button does.
    bool protocollo() const { return !apertura().dati.vuoti(); }
    Elemento perLaPosta();
    void SetupFormProtocollo();
    void adatta();
    void stampabile(bool si);
    void nuovo();
    void salva();
    void stampa(TipoUnione tipo);
    void stampaProtocollo();
    void circolare();
    void postel();

    // Its callback uses m_maschera and the buttons, which are built after it. That works because
    // the panel's constructor loads no format; loading starts with elenca(), so don't call that
    // from there.
    PannelloFormato m_formato;
    PannelloDiretta m_diretta;
    Maschera m_maschera;
    QPushButton *m_conferma = pulsante(u"cmdconferma"_s, u"&Conferma"_s, [this] { salva(); });
    QPushButton *m_stampa = pulsante(u"cmdStampa0"_s, u"&Stampa"_s,
                                     [this] { protocollo() ? stampaProtocollo() : stampa(TipoUnione::Etichette); });
    QPushButton *m_elenco = pulsante(u"cmdStampa1"_s, u"E&lenco"_s, [this] { stampa(TipoUnione::Elenco); });
    CampoOpzioni *m_modo = conNome(
        u"optStampa"_s, new CampoOpzioni({{u"Manuale "_s, u"M"_s}, {u"Automatica"_s, u"A"_s}}, u"A"_s, Qt::Horizontal));
    QRadioButton *m_esistente = conNome(u"optCollaudi"_s, new QRadioButton(u"Esistente"_s));
    // Kept between calls, so that the next export proposes the file chosen last.
    QString m_filePostel;
};

// The menu window opens this one by the same name, so both strings must change together.
static const Catalogo::Voce<frmetch1> voce(u"frmetch1", Area::Libera);

frmetch1::frmetch1(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_formato(*this, [this] { adatta(); }),
      m_diretta(*this, apertura.operazione),
      m_maschera(this, {
                           .area = protocollo() ? Area::Protocollo : Area::Etichette,
                           .comandi = {.elimina = {u"cmdcancella"_s, u"Ca&ncella"_s}},
                           .carica = [this] { m_formato.elenca(); },
                           .presente = [this] { return m_formato.scelto(); },
                           .domandaElimina = u"Confermi la cancellazione dell'etichetta ?"_s,
                           .elimina = [this] { eliminaFormato(db(), m_formato.nome()); },
                           .eliminata = u"Operazione correttamente eseguita!"_s,
                       })
{
    setWindowTitle(u"Formato etichette"_s);
    QPushButton *nuovo = pulsante(u"cmdnuovo"_s, u"N&uovo"_s, [this] { this->nuovo(); });
    nuovo->setEnabled(m_maschera.permesso());
    // Built in both modes, because m_modo and m_esistente exist in both and belong to this row;
    // for the protocol the whole row is hidden below.
    QWidget *posta = perLaPosta().widget();
    const Colonna contenuto{
        m_formato.contenuto(),
        posta,
        m_diretta.contenuto(protocollo()),
        Pulsanti{{nuovo, m_conferma, m_maschera.comandi()}, {m_stampa, m_elenco, uscita(u"cmdannulla"_s, u"&Esci"_s)}},
    };
    disponi(this, contenuto);
    TastoInvio::escludi(m_stampa);
    m_maschera.avvia();
    // Comes after m_maschera is started, as scegli() finds a format only among those already
    // listed.
    if (protocollo()) {
        posta->hide();
        SetupFormProtocollo();
    }
}

Elemento frmetch1::perLaPosta()
{
    auto *nuova = conNome(u"optcircola"_s, new QRadioButton(u"Nuovo"_s));
    QPushButton *apri = pulsante(u"cmdcircola"_s, u"&Apri"_s, [this] { circolare(); });
    // Neither option is chosen at first, so there is nothing to open until one of them is toggled.
    apri->setEnabled(false);
    for (const QRadioButton *opzione : {nuova, m_esistente})
        quando(opzione, &QRadioButton::toggled, [apri] { apri->setEnabled(true); });
    quando(m_modo, &CampoOpzioni::cambiata, [this] { stampabile(true); });
    const Gruppo circolari{u"Lettere Circolari", Fila{nuova, m_esistente, Spazio{}, apri}};
    conNome(u"fraCircolari"_s, circolari.riquadro());
    return Fila{Gruppo{u"Stampa unione", m_modo}, circolari,
                Gruppo{u"Posta ibrida", pulsante(u"cmdPostel"_s, u"&Postel"_s, [this] { postel(); })}};
}

void frmetch1::SetupFormProtocollo()
{
    // The list is made from the bookings, which play no part here. If the remembered format isn't
    // listed, the choice stays where it was.
    m_elenco->hide();
    m_formato.scegli(sessione().impostazioni(Impostazioni::ProtocolloEtichetteWord));
}

// Runs after each load of a format. Confirming goes off again, so choosing another format gives up
// a new one begun with nuovo().
void frmetch1::adatta()
{
    m_conferma->setEnabled(false);
    stampabile(m_formato.scelto());
    m_maschera.aggiorna();
}

void frmetch1::stampabile(bool si)
{
    m_stampa->setEnabled(si);
    m_elenco->setEnabled(si);
}

// Clears nothing: the measures now in the boxes are the starting point. Printing stays off until a
// format is loaded again, which happens after saving.
void frmetch1::nuovo()
{
    m_conferma->setEnabled(true);
    stampabile(false);
    m_formato.vaiAlleMisure();
}

void frmetch1::salva()
{
    // Read and checked once, before the name is asked, so a wrong measure is refused without any
    // dialogue.
    FormatoFoglio formato = m_formato.formato();
    // Columns before rows: a laser sheet with 3 columns and 8 rows is proposed as "Laser-3x8".
    const QString proposta =
        u"%1-%2x%3"_s.arg(formato.laser ? u"Laser"_s : u"Aghi"_s).arg(formato.colonne).arg(formato.righe);
    for (;;) {
        formato.nome = dialogo()
                           .chiediTesto(u"Inserire il nome dell'etichetta \n(es.: laser 3x8)"_s,
                                        sessione().edizione.titoloEnte, proposta)
                           .value_or(QString())
                           .trimmed();
        // An empty name, or only blanks, counts like a cancelled dialogue. A taken name shows the
        // error and asks again.
        proseguiSe(!formato.nome.isEmpty());
        if (const auto codice = salvaFormato(db(), formato)) {
            // In protocol mode the new format is remembered before the reload.
            if (protocollo())
                sessione().impostazioni.imposta(Impostazioni::ProtocolloEtichetteWord, *codice);
            return m_maschera.ricarica();
        }
        dialogo().mostra(u"Esiste già in archivio un formato con questo nome!"_s, Icona::Errore, u"Attenzione!"_s);
    }
}

void frmetch1::stampa(TipoUnione tipo)
{
    // Gathers all choices before the documents are made. The format is checked for the list too,
    // though only the title and the type differ between the two.
    const SceltaEtichette scelta{tipo, m_formato.formato(), m_modo->valore() == u"A"_s, Ordinamento::letto()};
    const Clessidra attesa;
    mostraDocumento(sessione(), UnioneEtichette(sessione(), apertura().operazione, scelta),
                    tipo == TipoUnione::Etichette ? u"Etichette"_s : u"Elenco"_s);
}

void frmetch1::stampaProtocollo()
{
    const FormatoFoglio formato = m_formato.formato();
    const Clessidra attesa;
    const DocumentoWord etichette =
        UnioneEtichetteProtocollo(sessione(), apertura().dati.come<EtichetteProtocollo>(), formato);
    // Direct printing goes to the printer named in the panel; otherwise the document is shown.
    if (m_diretta.subito())
        stampaSubito(sessione(), etichette, m_diretta.stampante());
    else
        mostraDocumento(sessione(), etichette, u"Etichette protocollo"_s);
    clsVekGenerali &impostazioni = sessione().impostazioni;
    // Reached only when the output went through. Needs the right to change and a listed format,
    // and writes only when the code differs. The code is that of the listed row, so measures
    // adjusted for this print are not remembered.
    if (m_maschera.permesso() && m_formato.scelto()
        && formato.codice != impostazioni(Impostazioni::ProtocolloEtichetteWord))
        impostazioni.imposta(Impostazioni::ProtocolloEtichetteWord, formato.codice);
}

void frmetch1::circolare()
{
    QString file;
    if (m_esistente->isChecked()) {
        file = dialogo().apriFile(u"Seleziona un documento di Word"_s, {}, u"Documenti di Word (*.doc *.docx *.odt)"_s);
        // Goes on only with a file that exists, which also covers a cancelled dialogue. Below, an
        // empty name therefore means a new letter.
        proseguiSe(QFileInfo(file).isFile());
    }
    const Clessidra attesa;
    mostraDocumento(sessione(),
                    file.isEmpty() ? ApriCircolareNuova(sessione(), apertura().operazione)
                                   : ApriCircolareEsistente(sessione(), file),
                    u"Circolare"_s);
}

void frmetch1::postel()
{
    m_filePostel =
        fileDaSalvare(dialogo(), u"Lista di spedizione per Postel"_s, m_filePostel, u"Indirizzi Postel (*.IND)"_s);
    // Cuts the extension, a dot and three letters: "lista.IND" gives "lista". The export takes
    // this bare name, and the question about replacing covers "lista.HEA", which the file dialogue
    // didn't see.
    const QString nome = m_filePostel.chopped(4);
    chiediSeSostituire(dialogo(), {nome + u".HEA"_s}, m_filePostel);
    const Clessidra attesa;
    const int quanti = scriviPostel(sessione(), apertura().operazione, nome);
    dialogo().mostra(
        u"Creazione della lista di spedizione per Postel completata. (%1).\nNr. %2 indirizzi elaborati."_s.arg(
            QDir::toNativeSeparators(nome), QString::number(quanti)));
}
