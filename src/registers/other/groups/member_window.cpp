#include "core/editor.h"
#include "registers/lists/choosers.h"
#include "registers/other/groups/address_box.h"

// One member of a work group, with his role. See Componenti::Appartenenza for what it takes.
class frmComp : public Finestra
{
public:
    frmComp(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Maschera::Regole regole();
    void carica();
    void SelComponente();
    Passaggio scegliPersona();
    void nuovo();
    void salva();
    void elimina();
    void altriRecapiti();

    Componenti::Componente m_chi;
    QLabel *m_tipo = conNome(u"PanClasse"_s, new Scritta);
    CampoTesto *m_nome = daLeggere(u"fld_ds_nome"_s);
    CampoTesto *m_carica = conNome(u"Carica"_s, new CampoTesto);
    CampoTesto *m_email = daLeggere(u"email"_s);
    CampoTesto *m_pec = daLeggere(u"pec"_s);
    RiquadroIndirizzo *m_primo = new RiquadroIndirizzo(sessione(), 0, u"pbUffWarning"_s);
    RiquadroIndirizzo *m_secondo = new RiquadroIndirizzo(sessione(), 1, u"pbResWarning"_s);
    Maschera m_maschera;
};

static const Catalogo::Voce<frmComp> voce(u"frmComp", Area::Gruppi);

frmComp::frmComp(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_chi{apertura.dati.comeOVuoto<Componenti::Appartenenza>().gruppo, apertura.classe, apertura.cdMatr},
      m_maschera(this, regole())
{
    setWindowTitle(sessione.collegio.nome + u" - Componente del Gruppo"_s);
    const Colonna contenuto{
        Quadro{{{u"Cognome e Nome", m_nome}, {u"Tipo", m_tipo}}, {{u"Ca&rica/Ruolo", m_maschera.inModifica(m_carica)}}},
        Fila{m_primo, m_secondo},
        Gruppo{u"Posta Elettronica", Quadro{{{u"Email", m_email}, {u"PEC", m_pec}}}},
        Spazio{},
        m_maschera.pulsanti({m_maschera.comeModifica(pulsante(u"ButCancella"_s, u"Ca&ncella"_s, [this] { elimina(); })),
                             m_maschera.comeModifica(pulsante(u"ButAltri_rec"_s, u"Altri R&ec."_s, u"frmrecap"_s,
                                                              [this] { altriRecapiti(); }))}),
    };
    disponi(this, contenuto);
    m_maschera.avvia();
}

Maschera::Regole frmComp::regole()
{
    return {.area = Area::Gruppi,
            .blocco = {u"gruppi"_s, m_chi.gruppo},
            .comandi = {.inserisci = {u"ButNuovo"_s, u"Nu&ovo"_s},
                        .modifica = {u"ButModifica"_s, u"&Modifica"_s},
                        .conferma = {u"ButConferma"_s, u"&Conferma"_s},
                        .annulla = {u"ButAnnulla"_s, u"&Annulla"_s},
                        .uscita = {u"Uscita"_s, u"&Uscita!"_s}},
            .carica = [this] { carica(); },
            .nuovo = [this] { nuovo(); },
            .salva = [this] { salva(); },
            .presente = [this] { return m_chi.chiave != 0; }};
}

// Outside an insertion only a member is shown.
void frmComp::carica()
{
    if (!Componenti::carica(db(), m_chi))
        m_chi = {m_chi.gruppo};
    SelComponente();
}

void frmComp::SelComponente()
{
    const Componenti::Scheda sua = Componenti::scheda(sessione(), m_chi.classe, m_chi.chiave);
    m_carica->imposta(Componenti::carica(db(), m_chi).value_or(QString()));
    m_tipo->setText(sua.tipo);
    m_nome->imposta(sua.nominativo);
    m_email->imposta(sua.email);
    m_pec->imposta(sua.pec);
    m_primo->mostra(sua.indirizzi[0]);
    m_secondo->mostra(sua.indirizzi[1]);
}

Passaggio frmComp::scegliPersona()
{
    static const QHash<QString, QString> ricerche{{u"C"_s, u"frm00"_s}, {u"P"_s, u"RicPrat"_s}, {u"S"_s, u"frmSimp"_s}};
    const ClassiOfferte offerte{{ClassiOfferte::Ravi, ClassiOfferte::Praticante, ClassiOfferte::Esterno}};
    const Passaggio classe = Catalogo::apri(sessione(), u"frmclasse"_s, {.dati = offerte}, this);
    if (!classe.confermato)
        return {};
    return Catalogo::apri(sessione(), ricerche[classe.classe], {.operazione = u"CG"_s, .classe = classe.classe}, this);
}

void frmComp::nuovo()
{
    m_chi = {m_chi.gruppo};
    m_maschera.ricarica();
    const Passaggio scelto = scegliPersona();
    proseguiSe(scelto.confermato);
    m_chi = {m_chi.gruppo, scelto.classe, scelto.cdMatr};
    SelComponente();
}

void frmComp::salva()
{
    if (m_maschera.inserisce())
        Componenti::aggiungi(sessione(), m_chi, m_carica->testo());
    else if (m_maschera.cambiata())
        Componenti::cambiaCarica(sessione(), m_chi, m_carica->testo());
}

void frmComp::elimina()
{
    Componenti::togli(sessione(), m_chi);
    m_esito.confermato = true;
    m_maschera.ricarica();
}

void frmComp::altriRecapiti()
{
    Catalogo::apri(sessione(), u"frmrecap"_s,
                   {.classe = m_chi.classe, .cdMatr = m_chi.chiave, .nominativo = m_nome->testo()}, this);
}
