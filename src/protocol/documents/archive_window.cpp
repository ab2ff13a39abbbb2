/*
 * Lists, edits and opens the stored documents of one owner, or a single document. The owner's
 * three values are worked out once, at construction, and then decide the list, the form and what
 * is written into new rows. The list mask drives the work and calls back: nuovo() fills in
 * defaults, adatta() fits buttons and icon to the current state, salva() stores. A new row needs a
 * file, taken from the file dialog or, when scansiona() started the confirmation, from the
 * scanner.
 */
#include "core/list_editor.h"
#include "core/setting_names.h"
#include "core/temporary_files.h"
#include "protocol/documents/viewer.h"
#include "protocol/service/archive.h"
#include "protocol/service/file_field.h"
#include "protocol/service/requests.h"
#include "protocol/service/scanning.h"

#include <QFileIconProvider>
#include <QScopedValueRollback>

// The archive of one owner, or one document of it. Takes a RichiestaDocumenti.
class frmDocumenti : public Finestra
{
public:
    frmDocumenti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    QVariantMap proprietario() const;
    MascheraElenco::Regole regole();
    Condizione elenco() const;
    Elemento modulo();
    void nuovo();
    void adatta();
    qint64 salva(QVariantMap valori);
    void scansiona();
    QString fileCorrente();

    // The order of these three members matters: proprietario() reads m_richiesta, and the mask's
    // rules read both, so each must be initialised before the next.
    const RichiestaDocumenti m_richiesta;
    const QVariantMap m_proprietario;
    MascheraElenco m_documenti;
    QLabel *m_icona = new QLabel;
    QPushButton *m_scansiona = pulsante(u"cmdScansiona"_s, u"&Scansiona"_s, [this] { scansiona(); });
    QPushButton *m_apri = pulsante(u"cmdApri"_s, u"&Apri"_s, [this] { dialogo().mostraDocumento(fileCorrente()); });
    QPushButton *m_apriFV = pulsante(u"cmdApriFV"_s, u"Apri con &FV"_s, [this] { FreeViewer::apri(fileCorrente()); });
    const bool m_conScanner = sessione().impostazioni(Impostazioni::ProtocolloScanner) > 0;
    bool m_daScanner = false; // while Scansiona confirms
};

static const Catalogo::Voce<frmDocumenti> voce(u"frmDocumenti", Area::Libera);

// Takes the icon that the system has for the file's type, or the style's generic file icon when
// there is none.
static QPixmap iconaDi(const QString &file)
{
    const QIcon delTipo = QFileIconProvider().icon(QFileInfo(file));
    return (delTipo.isNull() ? QApplication::style()->standardIcon(QStyle::SP_FileIcon) : delTipo).pixmap(48);
}

frmDocumenti::frmDocumenti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_richiesta(apertura.dati.comeOVuoto<RichiestaDocumenti>()),
      m_proprietario(proprietario()),
      m_documenti(this, regole())
{
    const QString nome = Archivio::nomeProprietario(db(), m_proprietario[u"cd_classe"_s].toString(),
                                                    m_proprietario[u"cd_matr"_s].toInt());
    setWindowTitle(nome.isEmpty() ? u"Gestione Documenti"_s : u"Gestione Documenti - "_s + nome);
    const Colonna contenuto{m_documenti.elenco(), Gruppo{u"Documento", modulo()},
                            m_documenti.pulsanti({m_apri, m_apriFV, m_scansiona})};
    disponi(this, contenuto);
    // Without the right to view, both open buttons stay hidden and elenco() selects no rows at
    // all.
    m_apri->setVisible(m_richiesta.visualizza);
    m_apriFV->setVisible(m_richiesta.visualizza && FreeViewer::installato());
    // Editing needs both rights. The buttons are found by name among the window's children, so
    // this has to come after disponi() has placed them.
    if (!m_richiesta.visualizza || !m_richiesta.modifica) {
        m_documenti.vieta();
        for (const QString &comando : {u"cmdNuovo"_s, u"cmdModifica"_s, u"cmdElimina"_s})
            findChild<QPushButton *>(comando)->hide();
    }
    // Started last, when the form's fields exist and the forbidden commands are already set.
    m_documenti.avvia();
}

QVariantMap frmDocumenti::proprietario() const
{
    // A document named by the request brings its own owner, which wins over what the opener
    // passed. Otherwise the opener's values count, with an empty class becoming X: no class,
    // cd_matr 12 and archive PD give X, 12, PD.
    const auto documento = db().primaRiga(u"SELECT * FROM documenti WHERE id_documento = ?"_s, m_richiesta.idDocumento);
    const QString classe = apertura().classe.isEmpty() ? u"X"_s : apertura().classe;
    return {{u"cd_matr"_s, documento ? documento->valore(u"cd_matr") : apertura().cdMatr},
            {u"cd_classe"_s, documento ? documento->valore(u"cd_classe") : classe},
            {u"cd_proc"_s, documento ? documento->valore(u"cd_proc") : m_richiesta.archivio}};
}

MascheraElenco::Regole frmDocumenti::regole()
{
    const QString senzaData = u"Manca la data del documento!"_s;
    // These rules are made while m_documenti is still being built, so the functions only capture
    // the window here and read its members when they are called.
    return {
        .area = Area::Libera, // the opener knows whose right it is
        .tabella = {.nome = u"documenti"_s},
        .obbligatori = {{u"ds_documento"_s, u"Manca la descrizione del documento!"_s}, {u"dt_documento"_s, senzaData}},
        .colonne = {{u"dt_documento"_s, u"Data"_s, 12, Formato::Data},
                    {u"ds_documento"_s, u"Descrizione"_s, 38},
                    {u"dt_aggiornamento"_s, u"Aggiornato il"_s, 13, Formato::Data},
                    {u"ds_proc"_s, u"Archivio"_s, 20},
                    {u"ds_nomefile"_s, u"File"_s, 18}},
        .elenco = [this] { return elenco(); },
        .comandi = {.inserisci = {u"cmdNuovo"_s, u"&Nuovo"_s}, .elimina = {u"cmdElimina"_s, u"&Elimina"_s}},
        .nuovo = [this] { nuovo(); },
        .adatta = [this] { adatta(); },
        .salva = [this](const QVariantMap &valori) { return salva(valori); },
        .elimina = [this](const Record &documento) { Archivio::elimina(sessione(), documento); },
    };
}

Condizione frmDocumenti::elenco() const
{
    // The map yields its values sorted by key, cd_classe, cd_matr, cd_proc, which is the order of
    // the placeholders. Renaming a key or reordering the conditions would bind the wrong values.
    Condizione dove{u"cd_classe = ? AND cd_matr = ? AND cd_proc = ?"_s, m_proprietario.values()};
    if (m_richiesta.idProcedura != 0)
        dove += {u" AND id_proc = ?"_s, {m_richiesta.idProcedura}};
    // Replaces the condition instead of adding to it: the document's key alone picks the row.
    if (m_richiesta.idDocumento != 0)
        dove = {u"id_documento = ?"_s, {m_richiesta.idDocumento}};
    // Comes last so that it overrides whatever was built above, even a request for one document.
    if (!m_richiesta.visualizza)
        dove = {u"FALSE"_s};
    // The alias riga gives the row's key the name under which salva() reads it back. An archive
    // code outside the CASE leaves ds_proc NULL, so its column is blank.
    return {u"SELECT id_documento AS riga, *, CASE cd_proc WHEN 'PD' THEN 'Disciplinare' WHEN 'SC' THEN 'Scheda "
            u"Anagrafica' "
            "WHEN 'OC' THEN 'Organismo di Conciliazione della Crisi da Sovraindebitamento' WHEN 'DE' THEN 'Delibere' "
            "END AS ds_proc FROM documenti WHERE %1 ORDER BY dt_documento, id_documento"_s.arg(dove.testo),
            dove.valori};
}

Elemento frmDocumenti::modulo()
{
    CampiTabella &campi = m_documenti.campi();
    auto *data = campi.crea<CampoData>(u"dt_documento"_s);
    data->seErrato(u"Manca la data del documento!"_s);
    std::vector<Modulo::Voce> voci{
        {u"&Descrizione", campi.crea<CampoTesto>(u"ds_documento"_s)},
        {u"Da&ta", data},
        {u"A&ggiornato il", campi.crea<CampoData>(u"dt_aggiornamento"_s)},
        {u"Fasc&icolo", campi.usa(u"id_fascicolo"_s, new Protocollo::CampoFascicoli(sessione(), this, false))}};
    // Only this archive gets the id_proc field, filled with the proceedings of the owner's
    // cd_matr. Other code must not ask the form for that field without the same test.
    if (m_proprietario[u"cd_proc"_s] == u"PD"_s) {
        auto *procedimenti = campi.usa(u"id_proc"_s, new CampoLista);
        riempiLista(procedimenti, db(), u"SELECT descrizione, id_disciplinare FROM disciplinare WHERE cd_matr = ?"_s,
                    m_proprietario[u"cd_matr"_s]);
        voci.emplace_back(u"&Procedimento Disciplinare", procedimenti);
    }
    m_icona->setFixedSize(64, 64);
    m_icona->setAlignment(Qt::AlignCenter);
    return Fila{Modulo(voci), m_icona};
}

void frmDocumenti::nuovo()
{
    const CampiTabella &campi = m_documenti.campi();
    campi.campo<CampoData>(u"dt_documento"_s)->impostaData(dialogo().oggi());
    // The archive is tested first because the field does not exist in the form of other archives;
    // there salva() puts the procedure in.
    if (m_proprietario[u"cd_proc"_s] == u"PD"_s && m_richiesta.idProcedura != 0)
        campi.campo(u"id_proc"_s)->imposta(m_richiesta.idProcedura);
    if (m_richiesta.curriculum)
        campi.campo(u"ds_documento"_s)->imposta(u"Curriculum Vitae"_s);
}

void frmDocumenti::adatta()
{
    // A row being inserted has no stored file yet, so it counts as absent: the icon is cleared and
    // both open buttons are disabled.
    const bool presente = m_documenti.corrente() && !m_documenti.inserisce();
    m_icona->setPixmap(presente ? iconaDi(Archivio::percorso(sessione(), *m_documenti.corrente())) : QPixmap());
    // The question names the document, so it is set again each time for the current row.
    if (presente)
        m_documenti.domandaElimina(
            u"Confermi l'eliminazione del documento '%1'?"_s.arg(m_documenti.corrente()->testo(u"ds_documento")));
    m_apri->setEnabled(presente && !m_documenti.scrive());
    m_apriFV->setEnabled(m_apri->isEnabled());
    // Scanning supplies the file of a new row, so the button shows only during an insertion, and
    // only where the scanner setting is on.
    m_scansiona->setVisible(m_conScanner && m_documenti.inserisce());
    for (const QString &comando : {u"cmdConferma"_s, u"cmdAnnulla"_s})
        findChild<QPushButton *>(comando)->setVisible(m_documenti.scrive());
    // Changing an existing row puts today's date in the update field; an insertion leaves that
    // field alone.
    if (m_documenti.modo() == Modo::Modifica)
        m_documenti.campi().campo<CampoData>(u"dt_aggiornamento"_s)->impostaData(dialogo().oggi());
    // The description was filled in by nuovo() and is fixed for a curriculum.
    if (m_documenti.inserisce() && m_richiesta.curriculum)
        m_documenti.campi().campo(u"ds_documento"_s)->soloLettura(true);
}

qint64 frmDocumenti::salva(QVariantMap valori)
{
    // An existing row only has its fields changed; its file is not asked for again.
    if (!m_documenti.inserisce()) {
        m_documenti.tabella().modifica(db(), *m_documenti.corrente(), valori);
        return m_documenti.corrente()->lungo(u"riga");
    }
    // Must live until NuovoDocumento returns, because a scanned file lies in this folder.
    const CartellaProvvisoria provvisoria;
    const QString file = m_daScanner ? Protocollo::scansionaDocumento(sessione(), provvisoria.path(), this)
                                     : dialogo().apriFile(u"Aggiungi documento"_s, {}, u"Tutti i file (*)"_s);
    // An empty name, as after a cancelled choice, ends the save before anything is written.
    proseguiSe(!file.isEmpty());
    // The question is asked only where the setting allows modifiable documents; elsewhere the
    // answer is false without a dialog.
    const bool modificabile = sessione().impostazioni(Impostazioni::DocumentiModifica)
                              && dialogo().conferma(u"Vuoi rendere modificabile il documento inserito?"_s);
    // Inserting a map replaces values under equal keys, so the owner fixed at opening wins over
    // anything the form holds.
    valori.insert(m_proprietario);
    // Covers archives whose form has no id_proc field, and a field left empty. Without it the new
    // row would fail the id_proc condition in elenco() and be missing from the list just shown.
    if (valori.value(u"id_proc"_s).isNull() && m_richiesta.idProcedura != 0)
        valori[u"id_proc"_s] = m_richiesta.idProcedura;
    return Archivio::NuovoDocumento(sessione(), valori, file, modificabile);
}

void frmDocumenti::scansiona()
{
    // conferma() leads to salva(), which reads this flag. The rollback resets it even when the
    // confirmation ends with an exception; otherwise the next ordinary confirmation would start
    // the scanner.
    const QScopedValueRollback daScanner(m_daScanner, true);
    m_documenti.conferma();
}

QString frmDocumenti::fileCorrente()
{
    // Needs a current row, which holds because adatta() enables the open buttons only when there
    // is one.
    const QString file = Archivio::percorso(sessione(), *m_documenti.corrente());
    esigi(QFileInfo(file).isFile(), u"Il file %1 non esiste."_s.arg(QDir::toNativeSeparators(file)));
    return file;
}
