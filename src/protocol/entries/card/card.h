/*
 * Declares the card that shows one entry and gives it back with the user's changes. The owner
 * calls mostra() with an entry, then adatta() with a Stato, and reads the result from voce(). Most
 * boxes belong to m_campi, which ties each to a column of the register's table; number, year and
 * month stand outside it and are handled separately. The parties, the attachments and the multiple
 * entry have their own panels.
 */
#pragma once

#include "protocol/entries/card/attachments_panel.h"
#include "protocol/entries/card/multiple_panel.h"
#include "protocol/entries/card/parties_panel.h"
#include "protocol/service/entry_checks.h"
#include "protocol/service/file_field.h"

namespace Protocollo {

// One entry in its boxes. What the user leaves alone comes back as it was given, whatever a box could show of it.
class SchedaVoce : public QWidget
{
public:
    // The defaults describe a card that is only read.
    struct Stato
    {
        Modo modo = Modo::Vista;
        bool multiplo = false;
        bool AnagraficaSbloccata = false;
        bool conSegnatura = false;
    };

    // The rules are the window's, and may change while it is open.
    SchedaVoce(Finestra &finestra, const QString &tipo, const Regime &regime);

    void mostra(const std::optional<Voce> &voce);
    Voce voce() const;
    void aggiornaGiorno(); // shows the date that a new entry is about to get
    void adatta(const Stato &stato);

    CampiTabella &campi() { return m_campi; }
    PannelloAllegati &allegati() const { return *m_allegati; }
    PannelloMultiplo &multiplo() const { return *m_multiplo; }
    QWidget *primoCampo() const { return m_dataRicevSped; }
    void senzaMezzi() { m_mezzi->hide(); }

private:
    Elemento testata();
    Elemento dati();
    Elemento argomenti();
    void preparaArchivio();
    void preparaPersonalizzato();
    void preparaControlli();

    void mostraNumero(const Voce &voce);
    void mostraArgomenti();
    void scegliArgomenti();
    void SetupMezziSped(bool soloAperti);
    void gestisciMezzi();
    void aggiornaUnita();

    Finestra &m_finestra;
    const Sessione &m_sessione;
    // Carries only the type; it names the table and serves as the key when no entry is shown.
    const Chiave m_registro;
    const Regime &m_regime;
    // The entry as given, with later changes to its topics and key; edits in the boxes reach only
    // the copy made by voce().
    Voce m_voce;
    bool m_scrive = false;

    // Must stay after m_registro, which names its table, and before the boxes below, whose
    // initializers call it. Members are initialized in the order of declaration.
    CampiTabella m_campi;
    CampoData *m_dataProtocollo = m_campi.crea<CampoData>(u"dt_protocollo"_s, u"so_mskDataProt"_s);
    CampoData *m_dataRicevSped = m_campi.crea<CampoData>(u"dt_ricev_sped"_s, u"so_mskDataRicevSped"_s);
    CampoData *m_dataRiferimento = m_campi.crea<CampoData>(u"dt_riferimento"_s, u"sf_mskDataRifer"_s);
    CampoTesto *m_riferimento = m_campi.crea<CampoTesto>(u"Riferimento"_s, u"sf_mskNumRif"_s);
    CampoTesto *m_personalizzato = m_campi.crea<CampoTesto>(u"custom"_s, u"sf_mskCustom"_s);
    CampoMemo *m_oggetto = m_campi.crea<CampoMemo>(u"note"_s, u"sf_txtNote"_s);
    CampoLista *m_archivio = m_campi.usa(u"archivio"_s, new CampoLista, u"sf_cmbArchivio"_s);
    CampoLista *m_mezzo = m_campi.usa(u"mezzo_sped"_s, new CampoLista, u"sf_cmbSped"_s);
    CampoLista *m_unita = m_campi.usa(u"id_uo"_s, new CampoLista, u"sf_cmbUO"_s);
    CampoMemo *m_annotazioni = nullptr; // these two are not for internal entries
    CampoFascicoli *m_fascicoli = nullptr;
    // Not part of m_campi, so mostraNumero() fills it and voce() reads it only in recovery mode.
    CampoTesto *m_numero = conNome(u"v_lblProt"_s, new CampoTesto(8));
    CampoTesto *m_anno = conNome(u"v_lblAnno"_s, new CampoTesto(4));
    CampoTesto *m_mese = conNome(u"v_lblMese"_s, new CampoTesto(2));
    Scritta *m_annullato = conNome(u"lblAnnullato"_s, new Scritta(u"Protocollo Annullato"_s));
    Scritta *m_emergenza = conNome(u"v_lblEmergenza"_s, new Scritta);
    QListWidget *m_argomenti = conNome(u"lstContenuti"_s, new QListWidget);
    // This and m_mezzi are null until argomenti() and dati() create them during construction.
    QPushButton *m_contenuti = nullptr;
    QPushButton *m_mezzi = nullptr;
    PannelloMittDest *m_parti;
    PannelloAllegati *m_allegati;
    PannelloMultiplo *m_multiplo;
    // Set in the constructor's body; PannelloMultiplo's callback hides or shows it.
    QWidget *m_sinistra = nullptr;
};

} // namespace Protocollo
