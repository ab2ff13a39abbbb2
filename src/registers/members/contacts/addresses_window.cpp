/*
 * Edits the further addresses of one person. MascheraElenco runs the list and the form by the
 * rules from regole(): owner, required fields, columns, and callbacks for saving and deleting. The
 * class and key of the opening data decide whose addresses are shown and which area applies.
 * Writing goes through AltriRecapiti, and avvisaAlboUnico queues a notice for the national
 * register when the correspondence address is concerned.
 */
#include "core/list_editor.h"
#include "national/link/notices.h"
#include "registers/common/people/further_addresses.h"
#include "registers/common/people/person_class.h"
#include "registers/common/places/address_check.h"

// The other addresses of a person of any class. The opener hands over his class, his key and, as text, his name.
class frmrecap : public Finestra
{
public:
    frmrecap(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regole();
    Elemento modulo();
    void adatta();
    qint64 salva(const QVariantMap &valori);
    void elimina(const Record &recapito);
    void principale();
    void avvisaAlboUnico();

    MascheraElenco m_recapiti;
    AvvisoIndirizzo *m_avviso = nullptr;
    QLabel *m_invio = new Scritta(u"Invio lettere"_s);
};

static const Catalogo::Voce<frmrecap> voce(u"frmrecap", Area::Libera);

namespace {

// Class C is named after the profession of the edition; a class that isn't in the table gives an
// empty text.
QString tipologia(const Sessione &sessione, const QString &classe)
{
    static const QHash<QString, QString> nomi{{u"P"_s, u"Praticante"_s},
                                              {u"S"_s, u"Esterno"_s},
                                              {u"A"_s, u"Studio Associato"_s},
                                              {u"E"_s, u"Enti e Società"_s}};
    return classe == u"C" ? sessione.edizione.professione.toLower() : nomi.value(classe);
}

// Class E is not in the table and falls to Utilita, like any other class missing there.
Area areaDi(const QString &classe)
{
    static const QHash<QString, Area> aree{
        {u"C"_s, Area::Albo}, {u"P"_s, Area::Praticanti}, {u"S"_s, Area::Esterni}, {u"A"_s, Area::StudiAssociati}};
    return aree.value(classe, Area::Utilita);
}

} // namespace

frmrecap::frmrecap(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_recapiti(this, regole())
{
    setWindowTitle(sessione.collegio.nome + u" - Altri Recapiti"_s);
    const Colonna contenuto{
        Intestazione{{u"Nominativo", apertura.nominativo}, {u"Tipologia", tipologia(sessione, apertura.classe)}},
        m_recapiti.elenco(),
        Gruppo{u"Recapito invio corrispondenza", modulo()},
        m_recapiti.pulsanti({m_recapiti.comeModifica(
            pulsante(u"But_invio_ok"_s, u"&Recapito Principale"_s, [this] { principale(); }))}),
    };
    disponi(this, contenuto);
    m_recapiti.griglia()->setMinimumHeight(160); // it is hidden at first: the window grows for several addresses
    // Comes after modulo() has made m_avviso, which the callbacks adatta and salvato use without a
    // test for null.
    m_recapiti.avvia();
}

// Runs while m_recapiti is still being initialised, so it may use that member and m_avviso only
// inside the lambdas, which are called later. Class and key come from the base class, which is
// complete by then.
MascheraElenco::Regole frmrecap::regole()
{
    const QString classe = apertura().classe;
    const int chiave = apertura().cdMatr;
    return {
        .area = areaDi(classe),
        .tabella = {.nome = u"altri_recapiti"_s, .proprietario = {{u"cd_classe"_s, classe}, {u"cd_matr"_s, chiave}}},
        .blocco = {tabellaPersona(classe).nome, chiave},
        .obbligatori = {{u"ds_localita"_s, u" La località e' obbligatoria!"_s},
                        {u"ds_indirizzo"_s, u" L'indirizzo e' obbligatorio!"_s},
                        {u"cd_provincia"_s, u" La provincia e' obbligatoria!"_s},
                        {u"cd_cap"_s, u" Il C.A.P. e' obbligatorio!"_s}},
        .colonne = {{u"corrispondenza"_s, u"Corrisp."_s},
                    {u"ds_presso"_s, u"Presso"_s, 22},
                    {u"ds_indirizzo"_s, u"Indirizzo"_s, 28},
                    {u"cd_cap"_s, u"CAP"_s, 6},
                    {u"ds_localita"_s, u"Comune"_s, 20},
                    {u"cd_provincia"_s, u"Prov."_s},
                    {u"nr_telefono"_s, u"Telefono"_s, 14},
                    {u"nr_fax"_s, u"Fax"_s, 12},
                    {u"progressivo_recapito"_s, u"Progr."_s, 0, Formato::Numero}},
        .elenco =
            [classe, chiave] {
                return Condizione{AltriRecapiti::elenco, {classe, chiave}};
            },
        .comandi = {.inserisci = {u"ButNuovo"_s, u"&Nuovo"_s},
                    .elimina = {u"ButCancella"_s, u"C&ancella"_s},
                    .conferma = {u"ButConferma"_s, u"&Conferma"_s},
                    .annulla = {u"ButAnnulla"_s, u"&Annulla"_s}},
        .domandaElimina = u"Confermi la cancellazione dell' indirizzo selezionato?"_s,
        .adatta = [this] { adatta(); },
        .salva = [this](const QVariantMap &valori) { return salva(valori); },
        .salvato = [this] { m_avviso->salvato(); },
        .elimina = [this](const Record &recapito) { elimina(recapito); },
    };
}

// Creates the form's fields through m_recapiti, each under the name of its column, so the names
// must match those in altri_recapiti.
Elemento frmrecap::modulo()
{
    const auto testo = [this](const QString &colonna) { return m_recapiti.campi().crea<CampoTesto>(colonna); };
    const auto maiuscolo = [testo](const QString &colonna) {
        CampoTesto *campo = testo(colonna);
        campo->soloMaiuscole();
        return campo;
    };
    CampoTesto *cap = testo(u"cd_cap"_s);
    // The pattern lets an empty field through; that it must be filled is up to obbligatori in
    // regole().
    cap->accetta(u"\\d*"_s);
    CampoTesto *provincia = maiuscolo(u"cd_provincia"_s);
    provincia->accetta(u"[A-Za-z]*"_s);
    CampoTesto *localita = maiuscolo(u"ds_localita"_s);
    // Made here and not with the other members, because it takes the three fields just created.
    m_avviso = new AvvisoIndirizzo(sessione(), cap, localita, provincia);
    return Quadro{
        {{u"Presso", maiuscolo(u"ds_presso"_s)}},
        {{u"Indirizzo", maiuscolo(u"ds_indirizzo"_s)}},
        {{u"C.A.P.", cap}, {u"Località", localita}, {u"Prov.", Fila{provincia, m_avviso}}},
        {{u"Telefono", testo(u"nr_telefono"_s)}, {u"Fax", testo(u"nr_fax"_s)}, {u"", m_invio}},
    };
}

void frmrecap::adatta()
{
    const auto &recapito = m_recapiti.corrente();
    // Shown for a stored address that has the flag; during an insertion it stays hidden, whatever
    // corrente() holds.
    m_invio->setVisible(!m_recapiti.inserisce() && recapito && recapito->vero(u"flg_invio_corr"));
    // A person without further addresses sees the form alone.
    m_recapiti.griglia()->setVisible(m_recapiti.griglia()->righe() > 0);
    m_avviso->mostrato();
}

qint64 frmrecap::salva(const QVariantMap &valori)
{
    // Both branches return the row's id, the new one or that of the address changed.
    if (m_recapiti.inserisce()) {
        const auto riga = AltriRecapiti::aggiungi(sessione(), apertura().classe, apertura().cdMatr, valori);
        // aggiungi returns nothing for an address that the person already has; the refusal names
        // ds_indirizzo as the column concerned.
        esigi(riga.has_value(), u"Questo indirizzo è già stato inserito!"_s, u"ds_indirizzo"_s, Icona::Nessuna);
        return *riga;
    }
    AltriRecapiti::modifica(sessione(), *m_recapiti.corrente(), valori);
    // The form has no field for the flag, so it is read from the record. A change to an address
    // without it is not reported to the register.
    if (m_recapiti.corrente()->vero(u"flg_invio_corr"))
        avvisaAlboUnico();
    return m_recapiti.corrente()->lungo(u"riga");
}

void frmrecap::elimina(const Record &recapito)
{
    AltriRecapiti::elimina(sessione(), recapito);
    // The record was read before the deletion, so its flag can still be asked for.
    if (recapito.vero(u"flg_invio_corr"))
        avvisaAlboUnico();
}

// The national register knows where members and companies get their post.
void frmrecap::avvisaAlboUnico()
{
    // Other classes are passed over without an error, so callers needn't check the class. Class A
    // is reported with stp set.
    const QString classe = apertura().classe;
    if (classe == u"C" || classe == u"A")
        AlboUnico::accoda(sessione(), apertura().cdMatr,
                          {.stp = classe == u"A", .parti = AlboUnico::FlAltroRecapito | AlboUnico::FlCorrispondenza});
}

void frmrecap::principale()
{
    // The notice needs no look at the flag here, since the call has just moved it or switched it
    // off.
    const bool presente = AltriRecapiti::scambiaPrincipale(sessione(), *m_recapiti.corrente());
    avvisaAlboUnico();
    m_recapiti.ricarica();
    // Checked last, so that the list is already reloaded when the refusal ends the method.
    esigi(presente, u"Recapito cancellato da un altro utente!"_s);
}
