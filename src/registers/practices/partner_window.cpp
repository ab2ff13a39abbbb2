#include "core/editor.h"
#include "national/link/notices.h"
#include "registers/lists/choosers.h"
#include "registers/other/groups/address_box.h"
#include "registers/practices/partners.h"

// One member of a practice or company, with his role. See Componenti::Appartenenza for what it takes.
class frmAssociato : public Finestra
{
public:
    frmAssociato(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Maschera::Regole regole();
    Elemento ruolo();
    void CaricaComponente(const Soci::Socio &chi);
    void SelComponente_Associato();
    void ImpostaModo();
    void nuovo();
    void controlla();
    void salva();

    const Componenti::Appartenenza m_studio;
    Soci::Socio m_confermato; // whom Annulla returns to
    Soci::Socio m_chi;
    QVariant m_qualificaLetta;
    CampiTabella m_campi;
    QLabel *m_tipo = conNome(u"txtClasse"_s, new Scritta);
    CampoTesto *m_nome = daLeggere(u"fld_ds_nome"_s);
    CampoTesto *m_email = daLeggere(u"email"_s);
    CampoTesto *m_pec = daLeggere(u"pec"_s);
    CampoTesto *m_albo = daLeggere(u"ds_albo"_s);
    CampoTesto *m_numero = daLeggere(u"nr_iscrizione"_s, 8);
    CampoTesto *m_provincia = daLeggere(u"prov_iscrizione"_s, 2);
    QGroupBox *m_professionista = nullptr;
    RiquadroIndirizzo *m_ufficio = conNome(u"frmStudio"_s, new RiquadroIndirizzo(sessione(), 0, u"pbUffWarning"_s));
    RiquadroIndirizzo *m_casa = conNome(u"frmResidenza"_s, new RiquadroIndirizzo(sessione(), 1, u"pbResWarning"_s));
    CampoOpzioni *m_qualifica =
        conNome(u"optQualifica"_s, new CampoOpzioni({{u"Altro prof."_s, Soci::qualifiche[0]},
                                                     {u"Socio tecnico"_s, Soci::qualifiche[1]},
                                                     {u"Socio investitore"_s, Soci::qualifiche[2]},
                                                     {u"Non socio (altra carica)"_s, Soci::qualifiche[3]}},
                                                    {}, Qt::Horizontal));
    Maschera m_maschera;
};

static const Catalogo::Voce<frmAssociato> voce(u"frmAssociato", Area::StudiAssociati);

frmAssociato::frmAssociato(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_studio(apertura.dati.come<Componenti::Appartenenza>()),
      m_confermato{m_studio.gruppo, apertura.classe, apertura.cdMatr},
      m_campi(sessione.schema.tabella(u"componenti_associati"_s)),
      m_maschera(this, regole())
{
    setWindowTitle(sessione.collegio.nome + u" - Componente dello Studio"_s);
    const Gruppo professionista{
        u"Professionista",
        Quadro{{{u"Ravi di appartenenza", m_albo}, {u"Num. Iscrizione", m_numero}, {u"Prov.", m_provincia}}}};
    m_professionista = conNome(u"frmProfessionista"_s, professionista.riquadro());
    QPushButton *recapiti = pulsante(u"ButAltri_rec"_s, u"Altri R&ec."_s, u"frmrecap"_s, [this] {
        Catalogo::apri(this->sessione(), u"frmrecap"_s,
                       {.classe = m_chi.classe, .cdMatr = m_chi.chiave, .nominativo = m_nome->testo()}, this);
    });
    const Colonna contenuto{
        Quadro{{{u"Cognome e Nome", m_nome}, {u"Tipo", m_tipo}}},
        ruolo(),
        Fila{m_ufficio, m_casa},
        Gruppo{u"Posta Elettronica", Quadro{{{u"Email", m_email}, {u"PEC", m_pec}}}},
        professionista,
        Spazio{},
        m_maschera.pulsanti({m_maschera.comeModifica(recapiti)}),
    };
    disponi(this, contenuto);
    resize(860, 600); // also for the frames that only some members have
    mostraRiga(m_qualifica, m_studio.stp);
    m_maschera.avvia();
}

Maschera::Regole frmAssociato::regole()
{
    return {
        .area = Area::StudiAssociati,
        .campi = {&m_campi},
        .blocco = {u"associati"_s, m_studio.gruppo},
        .comandi = {{u"ButNuovo"_s, u"Nu&ovo"_s},
                    {u"ButModifica"_s, u"&Modifica"_s},
                    {u"ButCancella"_s, u"Ca&ncella"_s},
                    {u"ButConferma"_s, u"&Conferma"_s},
                    {u"ButAnnulla"_s, u"&Annulla"_s},
                    {u"Uscita"_s, u"&Uscita!"_s}},
        .carica =
            [this] { CaricaComponente(Soci::leggi(db(), m_confermato) ? m_confermato : Soci::Socio{m_studio.gruppo}); },
        .nuovo = [this] { nuovo(); },
        .adatta = [this] { ImpostaModo(); },
        .controlla = [this] { controlla(); },
        .salva = [this] { salva(); },
        .salvato = [this] { AlboUnico::notifica(sessione(), this, m_studio.gruppo, {.stp = true}); },
        .presente = [this] { return m_chi.chiave != 0; },
        .domandaElimina = u"Confermi la cancellazione del componente dello studio associato?"_s,
        .elimina = [this] { Soci::togli(sessione(), m_chi); }};
}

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

void frmAssociato::CaricaComponente(const Soci::Socio &chi)
{
    m_chi = chi;
    const auto riga = Soci::leggi(db(), chi);
    riga ? m_campi.mostra(*riga) : m_campi.svuota();
    const auto sua =
        std::ranges::find_if(Soci::qualifiche, [&](const QString &colonna) { return riga && riga->vero(colonna); });
    m_qualifica->imposta(sua == Soci::qualifiche.end() ? QVariant() : QVariant(*sua));
    m_qualificaLetta = m_qualifica->valore();
    SelComponente_Associato();
}

void frmAssociato::SelComponente_Associato()
{
    const Componenti::Scheda sua = Soci::scheda(sessione(), m_chi);
    const bool ente = m_chi.classe == u"E";
    etichettaDi(m_nome)->setText(ente ? u"Nome"_s : u"Cognome e Nome"_s);
    m_tipo->setText(sua.tipo);
    m_nome->imposta(sua.nominativo);
    m_email->imposta(sua.email);
    m_pec->imposta(sua.pec);
    m_ufficio->mostra(sua.indirizzi[0]);
    m_ufficio->conInvio(!ente);
    m_casa->mostra(sua.indirizzi[1]);
    m_casa->setVisible(!ente);

    const auto altrove = db().primaRiga(u"SELECT a.ds_albo, nr_iscrizione, prov_iscrizione FROM simpatizzante "
                                        "LEFT JOIN altri_albi a ON a.albo = cd_albo "
                                        "WHERE ? = 'S' AND cd_matr = ? AND fl_professionista"_s,
                                        m_chi.classe, m_chi.chiave);
    m_professionista->setVisible(altrove.has_value());
    for (int colonna = 0; CampoTesto * campo : {m_albo, m_numero, m_provincia})
        campo->imposta(altrove ? altrove->valore(colonna++) : QVariant());
}

// A member of the order has no qualification; a body can only be a technical or an investing partner.
void frmAssociato::ImpostaModo()
{
    const QList<QRadioButton *> scelte = m_qualifica->findChildren<QRadioButton *>();
    const bool esterno = m_chi.classe == u"S";
    for (int i = 0; i < scelte.size(); ++i)
        scelte[i]->setEnabled(esterno || (m_chi.classe == u"E" && (i == 1 || i == 2)));
    scelte.last()->setVisible(esterno);
}

void frmAssociato::nuovo()
{
    static const QHash<QString, QString> ricerche{{u"C"_s, u"frm00"_s}, {u"S"_s, u"frmSimp"_s}, {u"E"_s, u"enti"_s}};
    CaricaComponente({m_studio.gruppo});
    const ClassiOfferte offerte{{ClassiOfferte::Ravi, ClassiOfferte::Esterno, ClassiOfferte::Ente}};
    const Passaggio tipo = Catalogo::apri(sessione(), u"frmclasse"_s, {.dati = offerte}, this);
    proseguiSe(tipo.confermato);
    const Passaggio scelto =
        Catalogo::apri(sessione(), ricerche[tipo.classe], {.operazione = u"CS"_s, .classe = tipo.classe}, this);
    const Soci::Socio chi{m_studio.gruppo, tipo.classe, scelto.cdMatr};
    const bool giaInVista =
        chi.classe == m_confermato.classe && chi.chiave == m_confermato.chiave && Soci::leggi(db(), chi);
    proseguiSe(scelto.confermato && !giaInVista);
    CaricaComponente(chi);
}

void frmAssociato::controlla()
{
    m_campi.campo(u"dt_ingresso"_s)->esigiLeggibile();
    m_campi.campo(u"dt_cessazione"_s)->esigiLeggibile();
    if (m_studio.stp && (m_chi.classe == u"S" || m_chi.classe == u"E") && m_qualifica->valore().isNull())
        proseguiSe(
            dialogo().conferma(u"Attenzione, non è stata inserita la qualifica per il socio esterno! Confermi?"_s, {},
                               Icona::Avviso),
            m_qualifica);
}

void frmAssociato::salva()
{
    QVariantMap valori = m_maschera.inserisce() ? m_campi.valori() : m_campi.cambiati();
    if (m_qualifica->valore() != m_qualificaLetta) {
        for (const QString &colonna : Soci::qualifiche)
            valori[colonna] = int(m_qualifica->valore() == colonna);
    }
    try {
        m_maschera.inserisce() ? Soci::aggiungi(sessione(), m_chi, valori) : Soci::modifica(sessione(), m_chi, valori);
    } catch (const Rifiuto &) { // what the practice itself rules out ends the editing
        if (m_maschera.inserisce() && Soci::leggi(db(), m_chi))
            m_confermato = {m_studio.gruppo};
        m_maschera.annulla();
        throw;
    }
    m_confermato = m_chi;
}
