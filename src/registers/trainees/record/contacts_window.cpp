/*
 * Shows and edits a trainee's residence, domicile and electronic mail, with the choices of where
 * his letters and tax bills go, all columns of one praticante row. The boxes are divided among the
 * three groups of m_parti, and m_parte tells which of them is open. A button sets m_parte before
 * the Maschera starts the modification; adatta() then locks the other groups, controlla() checks
 * the open one, and SalvaRecapiti() passes its changed columns, joined with those of m_invio, to
 * salvaRecapiti().
 */
#include "core/editor.h"
#include "registers/common/people/person_fields.h"
#include "registers/trainees/record/collection_place.h"
#include "registers/trainees/record/record.h"
#include "registers/trainees/trainee.h"

using namespace Praticanti;

// Where a trainee can be reached. Opened with his key. One group at a time is edited, together with the choices of
// where his mail goes.
class pratreca : public Finestra
{
public:
    pratreca(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // The numbers are also the indexes into m_parti and the endings of the button names: modifica1
    // opens the domicile and modifica2 the mail, while modifica0 in regole() belongs to the
    // residence. A new order would break all of these.
    enum Parte { Residenza, Domicilio, Posta };
    struct Casella
    {
        QString nome;
        QString colonna;
    };

    Maschera::Regole regole();
    CampoTesto *testo(Parte parte, const Casella &casella);
    Elemento indirizzo(Parte parte, const std::array<Casella, 4> &caselle, const Elemento &telefoni);
    Elemento indirizzi();
    Elemento posta();
    Elemento invio();
    QPushButton *modifica(Parte parte, const QString &testo);

    void carica();
    void adatta();
    void controlla();
    void esigiScelto();
    void SalvaRecapiti();
    void altriRecapiti();

    Record m_praticante;
    Parte m_parte = Residenza; // the one that is edited
    // One element for each Parte. regole() hands out the addresses of the elements, so the vector
    // must not grow after construction, and it must stay declared before m_maschera, whose
    // initializer calls regole().
    std::vector<CampiTabella> m_parti;
    CampiTabella m_invio;
    Maschera m_maschera;
    QLabel *m_altri = conNome(u"lab"_s, new Scritta(u"Il praticante possiede altri recapiti"_s));
};

static const Catalogo::Voce<pratreca> voce(u"pratreca", Area::Praticanti);

pratreca::pratreca(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_parti(3, CampiTabella(sessione.schema.tabella(u"praticante"))),
      m_invio(sessione.schema.tabella(u"praticante")),
      m_maschera(this, regole())
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(u"Recapiti Praticante"_s);
    QPushButton *altri = pulsante(u"ButAltri_rec"_s, u"A&ltri recapiti"_s, u"frmrecap"_s, [this] { altriRecapiti(); });
    const Colonna contenuto{
        indirizzi(),
        posta(),
        Fila{invio(), Colonna{Spazio{}, m_altri, Fila{Spazio{}, m_maschera.inVista(altri)}}},
        m_maschera.pulsanti(
            {modifica(Domicilio, u"Modifica &Domicilio"_s), modifica(Posta, u"Modifica &Email e PEC"_s)}),
    };
    disponi(this, contenuto);
    m_maschera.avvia();
}

Maschera::Regole pratreca::regole()
{
    return {.area = Area::Praticanti,
            .campi = {&m_parti[Residenza], &m_parti[Domicilio], &m_parti[Posta], &m_invio},
            .blocco = {u"praticante"_s, apertura().cdMatr},
            .comandi = {.modifica = {u"modifica0"_s, u"Modifica &Residenza"_s},
                        .conferma = {u"cmdconferma"_s, u"&Conferma"_s},
                        .annulla = {u"cmdannulla"_s, u"&Annulla"_s},
                        .uscita = {u"menexit"_s, u"&Uscita"_s}},
            .carica = [this] { carica(); },
            .adatta = [this] { adatta(); },
            .controlla = [this] { controlla(); },
            .salva = [this] { SalvaRecapiti(); },
            .eseguita = u"Operazione correttamente eseguita"_s};
}

CampoTesto *pratreca::testo(Parte parte, const Casella &casella)
{
    // The box belongs to the group that creates it, so its changes are saved only when that group
    // is the one being edited.
    return m_parti[parte].crea<CampoTesto>(casella.colonna, casella.nome);
}

// Street, postcode, municipality and province.
Elemento pratreca::indirizzo(Parte parte, const std::array<Casella, 4> &caselle, const Elemento &telefoni)
{
    std::array<CampoTesto *, 4> campi;
    std::ranges::transform(caselle, campi.begin(), [&](const Casella &casella) { return testo(parte, casella); });
    for (CampoTesto *campo : campi) {
        campo->soloMaiuscole();
        campo->segnaObbligatorio(parte == Residenza);
    }
    // Bound by position: a caller that listed the boxes in another order would put the digits-only
    // rule and the postcode handling on the wrong ones.
    const auto [via, cap, comune, provincia] = campi;
    cap->accetta(u"\\d*"_s);
    // The domicile's boxes are passed under the residence names too, so one handling of a postcode
    // that is left serves both groups. The handler keeps its own copy, since this local ends with
    // the method.
    const CampiPersona::Caselle luogo{.cap = cap, .comuneResidenza = comune, .provinciaResidenza = provincia};
    quandoLascia(cap, [this, luogo] { CampiPersona(sessione(), this, luogo).capLasciato(); });
    return Quadro{{{u"Indirizzo", via}},
                  {{u"C.A.P.", cap}, {u"Comune", comune}, {u"Prov.", provincia}},
                  {{u"Telefono", telefoni}}};
}

Elemento pratreca::indirizzi()
{
    const Elemento residenza = indirizzo(Residenza,
                                         {{{u"resind"_s, u"ds_ind_res"_s},
                                           {u"rescap"_s, u"cd_cap_res"_s},
                                           {u"comprov"_s, u"ds_com_res"_s},
                                           {u"resprov"_s, u"cd_prov_res"_s}}},
                                         Fila{testo(Residenza, {u"telcap"_s, u"ds_tel_res"_s}),
                                              testo(Residenza, {u"telcap2"_s, u"ds_tel_res2"_s}),
                                              testo(Residenza, {u"telcap3"_s, u"ds_tel_res3"_s})});
    const Elemento domicilio = indirizzo(Domicilio,
                                         {{{u"domind"_s, u"ds_dom"_s},
                                           {u"domcap"_s, u"cd_cap_dom"_s},
                                           {u"domcom"_s, u"ds_com_dom"_s},
                                           {u"domprov"_s, u"ds_prov_dom"_s}}},
                                         testo(Domicilio, {u"domtel"_s, u"ds_tel_dom"_s}));
    return Colonna{Gruppo{u"Residenza", residenza}, Gruppo{u"Domicilio", domicilio}};
}

Elemento pratreca::posta()
{
    // The copy takes the text in the box at the moment of the click, saved or not. The line break
    // at its end puts addresses that are pasted one after another on separate lines.
    const auto conCopia = [this](const Casella &casella, const QString &copia) {
        CampoTesto *campo = testo(Posta, casella);
        return Fila{campo, pulsante(copia, u"Copia negli Appunti"_s,
                                    [this, campo] { dialogo().copia(campo->testo() + u"\r\n"_s); })};
    };
    return Gruppo{u"Posta Elettronica",
                  Modulo{{u"Email", conCopia({u"internet"_s, u"ds_internet"_s}, u"cmdCopiaEmail0"_s)},
                         {u"PEC", conCopia({u"legalmail"_s, u"ds_legalmail"_s}, u"cmdCopiaEmail1"_s)}}};
}

Elemento pratreca::invio()
{
    std::vector<std::pair<QString, QString>> dove{
        {u"Non impostato"_s, u"0"_s}, {u"Presso Professionista"_s, u"1"_s}, {u"Presso Residenza"_s, u"2"_s}};
    auto *cartelle = m_invio.usa(u"fl_cartella_pr"_s, new CampoOpzioni(dove, u"0"_s), u"CorriCartelle"_s);
    // Added between the two uses of the list on purpose: tax bills offer the values 0 to 2, and
    // only letters can also have 3, the domicile.
    dove.emplace_back(u"Presso Domicilio"_s, u"3"_s);
    auto *lettere = m_invio.usa(u"fl_recapito_pr"_s, new CampoOpzioni(dove, u"0"_s), u"Corri"_s);
    return Fila{Gruppo{u"Invio corrispondenza", lettere},
                Gruppo{u"Invio Cartelle Esattoriali", Colonna{cartelle, Spazio{}}}};
}

QPushButton *pratreca::modifica(Parte parte, const QString &testo)
{
    return m_maschera.comeModifica(pulsante(u"modifica%1"_s.arg(parte), testo, [this, parte] {
        // Set before modifica(), because adatta() reads it to decide which group to unlock. If the
        // modification doesn't start, the value goes back to Residenza, which the button modifica0
        // counts on without setting it.
        m_parte = parte;
        if (!tenta([this] { m_maschera.modifica(); }))
            m_parte = Residenza;
    }));
}

void pratreca::carica()
{
    m_praticante = leggi(db(), apertura().cdMatr);
    // Every group gets the same record and shows only the columns for which it has boxes.
    for (CampiTabella &parte : m_parti)
        parte.mostra(m_praticante);
    m_invio.mostra(m_praticante);
    // The class 'P' and the key are the same ones that altriRecapiti() passes on, so the label
    // speaks of the rows that the other window is opened for.
    m_altri->setVisible(
        db().esiste(u"SELECT 1 FROM altri_recapiti WHERE cd_classe = 'P' AND cd_matr = ?"_s, apertura().cdMatr));
}

void pratreca::adatta()
{
    if (!m_maschera.scrive())
        m_parte = Residenza; // what the first button edits
    // With the domicile in hand, only m_parti[1] is writable; outside a modification none is.
    // m_invio is not touched here, because its choices go with whichever group is edited.
    for (const Parte parte : {Residenza, Domicilio, Posta})
        m_parti[parte].soloLettura(!m_maschera.scrive() || parte != m_parte);
}

void pratreca::controlla()
{
    // The choice of address is checked first because it can change together with any group. The
    // mail group needs nothing more, the domicile only has its municipality looked up and may stay
    // empty, and the residence must have all four parts.
    esigiScelto();
    if (m_parte == Posta)
        return;
    Campo *comune = m_parti[m_parte].campo(m_parte == Residenza ? u"ds_com_res"_s : u"ds_com_dom"_s);
    // The picked name goes into the box itself, so the checks below and the save both see it. A
    // pick that differs from the typed name only in upper or lower case leaves the typed one.
    comune->imposta(comuneDiRiscossione(sessione(), this, comune->valore().toString()));
    if (m_parte == Domicilio)
        return;
    const std::pair<QString, QString> richiesti[]{
        {u"ds_ind_res"_s, u"L'indirizzo della residenza non è valorizzato!"_s},
        {u"ds_com_res"_s, u"Il comune della residenza non è valorizzato!"_s},
        {u"cd_cap_res"_s, u"Il C.A.P della residenza non è valorizzato!"_s},
        {u"cd_prov_res"_s, u"La provincia della residenza non è valorizzata!"_s}};
    for (const auto &[colonna, testo] : richiesti)
        esigi(!m_parti[Residenza].valore(colonna).isNull(), testo, colonna, Icona::Informazione);
}

// Letters can't go to an address that is empty.
void pratreca::esigiScelto()
{
    // Holds a value only if the choice was changed in this edit. Otherwise the variant is invalid
    // and matches neither "1" nor "3", so correcting an email isn't stopped by a choice made
    // earlier.
    const QVariant scelto = m_invio.cambiati().value(u"fl_recapito_pr"_s);
    const auto esigiVia = [](const QVariant &via, const QString &diChi, const QString &campo) {
        esigi(!via.toString().trimmed().isEmpty(), u"L'indirizzo del %1 non è valorizzato!"_s.arg(diChi), campo,
              Icona::Informazione);
    };
    // The professional's address has no box in this window and comes from the record as read; the
    // domicile's comes from its box, so a street typed just now already counts.
    if (scelto == u"1"_s)
        esigiVia(m_praticante.valore(u"ds_ind_studio_prof"), u"professionista"_s, u"fl_recapito_pr"_s);
    else if (scelto == u"3"_s) // its box is open only while the domicile is edited
        esigiVia(m_parti[Domicilio].valore(u"ds_dom"_s), u"domicilio"_s,
                 m_parte == Domicilio ? u"ds_dom"_s : u"fl_recapito_pr"_s);
}

void pratreca::SalvaRecapiti()
{
    QVariantMap cambiate = m_parti[m_parte].cambiati();
    cambiate.insert(m_invio.cambiati());
    // Tests the current value, not only a changed one, so the professional's municipality is
    // looked up at each save with this choice. Since no box holds that column, a different name
    // has to be added to the changes by hand; an equal one adds nothing.
    if (m_invio.valore(u"fl_cartella_pr"_s) == u"1"_s) {
        const QString studio = m_praticante.testo(u"ds_comune_prof");
        if (const QString scelto = comuneDiRiscossione(sessione(), this, studio); scelto != studio)
            cambiate[u"ds_comune_prof"_s] = scelto;
    }
    salvaRecapiti(sessione(), m_praticante, cambiate);
}

void pratreca::altriRecapiti()
{
    const Passaggio lui{.classe = u"P"_s, .cdMatr = apertura().cdMatr, .nominativo = nominativo(m_praticante)};
    // Combined with "or", so that a confirmation from an earlier opening isn't lost when the
    // window is opened again and left without confirming. The reload then brings the label about
    // further addresses up to date.
    m_esito.confermato |= Catalogo::apri(sessione(), u"frmrecap"_s, lui, this).confermato;
    m_maschera.ricarica();
}
