/*
 * Builds the common part of a window on one member of a group or practice: his name, type, e-mail
 * and two addresses, all read-only. A derived window hands its mask and its own role elements to
 * componi once, then calls mostraPersona after each change of m_chi, the key of the person at
 * hand. scegli asks for a class and then for a person in that class's register, and returns the
 * key without touching m_chi, so storing it is up to the caller.
 */
#include "registers/other/groups/member_form.h"

#include "registers/common/places/address_check.h"

// One of the person's two addresses, only to look at.
class RiquadroIndirizzo : public QGroupBox
{
public:
    RiquadroIndirizzo(const Sessione &sessione, int posto, const QString &nomeAvviso)
    {
        // The order of the calls fixes each box's index in m_caselle, which mostra fills by
        // number: street, postcode, municipality, province, then telephone and fax, created inside
        // the layout below. Braces evaluate their items from left to right, so telephone gets
        // index 4 and fax 5. The place ends the name: cap0 in the first box, cap1 in the second.
        const auto casella = [&](const QString &nome, int dimensione = 0) {
            return m_caselle.emplace_back(daLeggere(nome + QString::number(posto), dimensione));
        };
        CampoTesto *via = casella(u"indirizzo"_s);
        CampoTesto *cap = casella(u"cap"_s, 5);
        CampoTesto *comune = casella(u"comune"_s);
        CampoTesto *provincia = casella(u"provincia"_s, 2);
        m_avviso = conNome(nomeAvviso, new AvvisoIndirizzo(sessione, cap, comune, provincia));
        conNome(u"Option3D2%1"_s.arg(posto), m_invio)->setEnabled(false);
        // Radio buttons are auto-exclusive by default in Qt; this one only mirrors a flag of the
        // data and must go off as freely as on.
        m_invio->setAutoExclusive(false);
        disponi(this, Colonna{Modulo{{u"Indirizzo", via},
                                     {u"Comune", comune},
                                     {u"C.A.P.", Fila{cap, etichetta(u"Prov."_s), provincia, m_avviso, Spazio{}}},
                                     {u"Telefono", casella(u"telefono"_s)},
                                     {u"Fax", casella(u"fax"_s)}},
                              m_invio});
    }

    void mostra(const Componenti::Scheda::Indirizzo &indirizzo, const QString &senzaTitolo)
    {
        setTitle(indirizzo.titolo.isEmpty() ? senzaTitolo : indirizzo.titolo);
        // value(i) gives an empty string past the end, so an empty Scheda clears the boxes instead
        // of leaving the previous person's data.
        for (int i = 0; i < m_caselle.size(); ++i)
            m_caselle[i]->imposta(indirizzo.dati.value(i));
        m_invio->setChecked(indirizzo.corrispondenza);
        // Comes last, when the postcode, municipality and province given to the notice hold their
        // new values.
        m_avviso->mostrato();
    }
    void conInvio(bool si) { m_invio->setVisible(si); }

private:
    QList<CampoTesto *> m_caselle;
    AvvisoIndirizzo *m_avviso;
    QRadioButton *m_invio = new QRadioButton(u"Invio corrispondenza"_s);
};

const Comandi FinestraComponente::comandi{{u"ButNuovo"_s, u"Nu&ovo"_s},       {u"ButModifica"_s, u"&Modifica"_s},
                                          {u"ButCancella"_s, u"Ca&ncella"_s}, {u"ButConferma"_s, u"&Conferma"_s},
                                          {u"ButAnnulla"_s, u"&Annulla"_s},   {u"Uscita"_s, u"&Uscita!"_s}};

// m_chi takes its group from m_proprietario, which therefore has to stay declared before it.
FinestraComponente::FinestraComponente(const Sessione &sessione, const Passaggio &apertura, QWidget *padre,
                                       const QString &titolo)
    : Finestra(sessione, apertura, padre),
      m_proprietario(apertura.dati.comeOVuoto<Componenti::Appartenenza>()),
      m_chi{m_proprietario.gruppo, apertura.classe, apertura.cdMatr},
      m_primo(conNome(u"frmStudio"_s, new RiquadroIndirizzo(sessione, 0, u"pbUffWarning"_s))),
      m_secondo(conNome(u"frmResidenza"_s, new RiquadroIndirizzo(sessione, 1, u"pbResWarning"_s)))
{
    setWindowTitle(sessione.collegio.nome + u" - "_s + titolo);
}

void FinestraComponente::componi(Maschera &maschera, const Elemento &ruolo, const Elemento &altro)
{
    QPushButton *recapiti = pulsante(u"ButAltri_rec"_s, u"Altri R&ec."_s, u"frmrecap"_s, [this] {
        // m_chi and m_nome are read at the click, so the button follows the member then on show.
        Catalogo::apri(sessione(), u"frmrecap"_s,
                       {.classe = m_chi.classe, .cdMatr = m_chi.chiave, .nominativo = m_nome->text()}, this);
    });
    disponi(this, Colonna{Intestazione{{u"Cognome e Nome", m_nome}, {u"Tipo", m_tipo}}, ruolo, Fila{m_primo, m_secondo},
                          Gruppo{u"Posta Elettronica", Quadro{{{u"Email", m_email}, {u"PEC", m_pec}}}}, altro, Spazio{},
                          maschera.pulsanti({maschera.comeModifica(recapiti)})});
}

// A body has a name and one address.
void FinestraComponente::mostraPersona(const Componenti::Scheda &sua)
{
    // The class comes from m_chi and not from the card, so m_chi has to be set before this call.
    const bool ente = m_chi.classe == u"E";
    etichettaDi(m_nome)->setText(ente ? u"Nome"_s : u"Cognome e Nome"_s);
    m_tipo->setText(sua.tipo);
    m_nome->setText(sua.nominativo);
    m_email->imposta(sua.email);
    m_pec->imposta(sua.pec);
    m_primo->mostra(sua.indirizzi[0], ente ? u"Recapito"_s : u"Studio"_s);
    m_primo->conInvio(!ente);
    m_secondo->mostra(sua.indirizzi[1], u"Abitazione"_s);
    m_secondo->setVisible(!ente);
}

Componenti::Componente FinestraComponente::scegli(const ClassiOfferte &classi, const QString &operazione)
{
    static const QHash<QString, QString> ricerche{
        {u"C"_s, u"frm00"_s}, {u"P"_s, u"RicPrat"_s}, {u"S"_s, u"frmSimp"_s}, {u"E"_s, u"enti"_s}};
    const Passaggio tipo = Catalogo::apri(sessione(), u"frmclasse"_s, {.dati = classi}, this);
    proseguiSe(tipo.confermato);
    // The class chosen first decides which search opens: P leads to RicPrat, and key 120 chosen
    // there comes back as {group, P, 120}.
    const Passaggio scelto =
        Catalogo::apri(sessione(), ricerche[tipo.classe], {.operazione = operazione, .classe = tipo.classe}, this);
    proseguiSe(scelto.confermato);
    return {m_proprietario.gruppo, tipo.classe, scelto.cdMatr};
}
