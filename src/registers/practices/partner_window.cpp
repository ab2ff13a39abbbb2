/*
 * Shows and edits the tie between one member and a practice: who he is, his role, his dates and
 * his qualification. m_maschera drives the editing and calls back through the functions that
 * regole() hands it. CaricaComponente() fills the window from one Soci::Socio and sets m_chi, on
 * which saving and deletion then act, while m_confermato keeps the member to go back to. The
 * qualification is one choice on screen but four columns in the table, so it is read and written
 * apart from m_campi. The writing itself is left to the functions of Soci.
 */
#include "core/operations.h"
#include "national/link/notices.h"
#include "registers/other/groups/member_form.h"
#include "registers/practices/partners.h"

// One member of a practice or company, with his role.
class frmAssociato : public FinestraComponente
{
public:
    frmAssociato(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Maschera::Regole regole();
    Elemento ruolo();
    void CaricaComponente(const Soci::Socio &chi);
    void ImpostaModo();
    void nuovo();
    void controlla();
    void salva();

    // Starts from the m_chi that the base class has already set. nuovo() may change m_chi freely,
    // because this one moves on only in salva().
    Soci::Socio m_confermato = m_chi; // whom Annulla returns to
    // The choice as loaded. m_campi does not follow the qualification, so salva() compares with
    // this to see whether it changed.
    QVariant m_qualificaLetta;
    CampiTabella m_campi;
    // These three come from the person's own record, outside m_campi, so salva() does not write
    // them.
    CampoTesto *m_albo = daLeggere(u"ds_albo"_s);
    CampoTesto *m_numero = daLeggere(u"nr_iscrizione"_s, 8);
    CampoTesto *m_provincia = daLeggere(u"prov_iscrizione"_s, 2);
    QGroupBox *m_professionista = nullptr;
    // The order counts: ImpostaModo() enables options by position and hides the last one. Their
    // values are the column names themselves.
    CampoOpzioni *m_qualifica =
        conNome(u"optQualifica"_s, new CampoOpzioni({{u"Altro prof."_s, Soci::qualifiche[0]},
                                                     {u"Socio tecnico"_s, Soci::qualifiche[1]},
                                                     {u"Socio investitore"_s, Soci::qualifiche[2]},
                                                     {u"Non socio (altra carica)"_s, Soci::qualifiche[3]}},
                                                    {}, Qt::Horizontal));
    // Declared after m_campi, whose address regole() passes to it: members are built in this order
    // and destroyed in the reverse one.
    Maschera m_maschera;
};

static const Catalogo::Voce<frmAssociato> voce(u"frmAssociato", Area::StudiAssociati);

frmAssociato::frmAssociato(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraComponente(sessione, apertura, padre, u"Componente dello Studio"_s),
      m_campi(sessione.schema.tabella(u"componenti_associati"_s)),
      m_maschera(this, regole())
{
    conNome(u"txtClasse"_s, m_tipo);
    const Gruppo professionista{
        u"Professionista",
        Quadro{{{u"Ravi di appartenenza", m_albo}, {u"Num. Iscrizione", m_numero}, {u"Prov.", m_provincia}}}};
    m_professionista = conNome(u"frmProfessionista"_s, professionista.riquadro());
    componi(m_maschera, ruolo(), professionista);
    resize(860, 600); // also for the frames that only some members have
    // The qualification concerns companies only; controlla() asks for it under the same condition.
    mostraRiga(m_qualifica, m_proprietario.stp);
    // Comes last, because the callbacks use m_professionista and the fields made by ruolo(), which
    // do not exist before.
    m_maschera.avvia();
}

Maschera::Regole frmAssociato::regole()
{
    const auto notifica = [this] {
        AlboUnico::notifica(sessione(), this, m_proprietario.gruppo, {.stp = true, .completa = true});
    };
    return {.area = Area::StudiAssociati,
            .campi = {&m_campi},
            .blocco = {u"associati"_s, m_proprietario.gruppo},
            .comandi = comandi,
            .carica =
                [this] {
                    // The confirmed member may have no row, as when he was deleted; then a Socio
                    // with just the practice set empties the window.
                    CaricaComponente(Soci::leggi(db(), m_confermato) ? m_confermato
                                                                     : Soci::Socio{m_proprietario.gruppo});
                },
            .nuovo = [this] { nuovo(); },
            .adatta = [this] { ImpostaModo(); },
            .controlla = [this] { controlla(); },
            .salva = [this] { salva(); },
            .salvato = notifica,
            .presente = [this] { return m_chi.chiave != 0; },
            .domandaElimina = u"Confermi la cancellazione del componente dello studio associato?"_s,
            .elimina = [this] { Soci::togli(sessione(), m_chi); }};
}

// Creates the date fields in m_campi, so it has to run before controlla() looks them up by column.
// The qualification is handed to m_maschera directly, as no single column holds it.
Elemento frmAssociato::ruolo()
{
    const auto data = [this](const QString &colonna, const QString &nome) {
        auto *campo = m_campi.crea<CampoData>(colonna, nome);
        campo->seErrato(u"Occorre inserire una data corretta!"_s);
        return campo;
    };
    auto *legale = m_campi.usa(u"Fl_legale_rapp"_s, new CampoSpunta(u"&Legale rappresentante della società"_s));
    return Gruppo{u"Componente dello Studio Associato",
                  Colonna{legale, Modulo{{u"&Qualifica", m_maschera.inModifica(m_qualifica)},
                                         {u"Data &ingresso", data(u"dt_ingresso"_s, u"txtDtIngresso"_s)},
                                         {u"Data ce&ssazione", data(u"dt_cessazione"_s, u"txtDtCessazione"_s)}}}};
}

// Works also for someone who has no row yet: role and dates are emptied, but his personal data are
// shown. nuovo() relies on this to show the person just picked.
void frmAssociato::CaricaComponente(const Soci::Socio &chi)
{
    m_chi = chi;
    const auto riga = Soci::leggi(db(), chi);
    riga ? m_campi.mostra(*riga) : m_campi.svuota();
    // The first column that is true gives the choice: a row with fl_socio_tecnico set selects
    // "Socio tecnico". No row, or none set, gives a null value.
    const auto sua =
        std::ranges::find_if(Soci::qualifiche, [&](const QString &colonna) { return riga && riga->vero(colonna); });
    m_qualifica->imposta(sua == Soci::qualifiche.end() ? QVariant() : QVariant(*sua));
    m_qualificaLetta = m_qualifica->valore();
    mostraPersona(Soci::scheda(sessione(), chi));

    // The class is bound as a value, so for any class but S the query finds nothing and the frame
    // is hidden. The LEFT JOIN keeps a professional whose cd_albo has no match; his ds_albo is
    // then null.
    const auto altrove = db().primaRiga(u"SELECT a.ds_albo, nr_iscrizione, prov_iscrizione FROM simpatizzante "
                                        "LEFT JOIN altri_albi a ON a.albo = cd_albo "
                                        "WHERE ? = 'S' AND cd_matr = ? AND fl_professionista"_s,
                                        m_chi.classe, m_chi.chiave);
    m_professionista->setVisible(altrove.has_value());
    // The index follows the SELECT: 0 ds_albo, 1 nr_iscrizione, 2 prov_iscrizione. Without a row
    // the fields are cleared, so nothing stays from the member shown before.
    for (int colonna = 0; CampoTesto * campo : {m_albo, m_numero, m_provincia})
        campo->imposta(altrove ? altrove->valore(colonna++) : QVariant());
}

// A member of the order has no qualification; a body can only be a technical or an investing partner.
void frmAssociato::ImpostaModo()
{
    const QList<QRadioButton *> scelte = m_qualifica->findChildren<QRadioButton *>();
    const bool esterno = m_chi.classe == u"S";
    // Relies on the buttons being found in the order of the options: S may choose 0 to 3, E only 1
    // and 2, the other classes none.
    for (int i = 0; i < scelte.size(); ++i)
        scelte[i]->setEnabled(esterno || (m_chi.classe == u"E" && (i == 1 || i == 2)));
    scelte.last()->setVisible(esterno);
}

void frmAssociato::nuovo()
{
    CaricaComponente({m_proprietario.gruppo});
    const Soci::Socio chi =
        scegli({{ClassiOfferte::Ravi, ClassiOfferte::Esterno, ClassiOfferte::Ente}}, Operazioni::SceltaSocio);
    // Stops only when the pick is the confirmed member himself. Another one who already belongs to
    // the practice gets through here and is refused by Soci::aggiungi() on saving.
    const bool giaInVista =
        chi.classe == m_confermato.classe && chi.chiave == m_confermato.chiave && Soci::leggi(db(), chi);
    proseguiSe(!giaInVista);
    CaricaComponente(chi);
}

void frmAssociato::controlla()
{
    // The period check in partners.cpp passes over dates that are not valid, so unreadable text
    // has to be stopped here.
    m_campi.campo(u"dt_ingresso"_s)->esigiLeggibile();
    m_campi.campo(u"dt_cessazione"_s)->esigiLeggibile();
    // A question, not a refusal: once confirmed, the member is saved without a qualification.
    if (m_proprietario.stp && (m_chi.classe == u"S" || m_chi.classe == u"E") && m_qualifica->valore().isNull())
        proseguiSe(
            dialogo().conferma(u"Attenzione, non è stata inserita la qualifica per il socio esterno! Confermi?"_s, {},
                               Icona::Avviso),
            m_qualifica);
}

void frmAssociato::salva()
{
    // An edit sends just what changed; if that is nothing, Soci::modifica() returns at once.
    QVariantMap valori = m_maschera.inserisce() ? m_campi.valori() : m_campi.cambiati();
    if (m_qualifica->valore() != m_qualificaLetta) {
        // All four columns are written together, so that the old one is cleared: going from
        // fl_altro_prof to fl_socio_tecnico writes 0, 1, 0, 0.
        for (const QString &colonna : Soci::qualifiche)
            valori[colonna] = int(m_qualifica->valore() == colonna);
    }
    try {
        m_maschera.inserisce() ? Soci::aggiungi(sessione(), m_chi, valori) : Soci::modifica(sessione(), m_chi, valori);
    } catch (const Rifiuto &) { // what the practice itself rules out ends the editing
        // The new member turned out to have a row already. Annulling then leads to an empty
        // window, not to the member confirmed before. This must be settled before annulla(), which
        // goes back to m_confermato.
        if (m_maschera.inserisce() && Soci::leggi(db(), m_chi))
            m_confermato = {m_proprietario.gruppo};
        m_maschera.annulla();
        throw;
    }
    // Reached only after a successful write, since the refusal above is thrown on.
    m_confermato = m_chi;
}
