/*
 * Shows one waiting application, takes the deliberation's dates and, for type IS, a register
 * number, and passes them to the DomandePrat function that fits the type. Both records are read
 * once, while the window is built, and the type found then steers the layout, the checks and the
 * choice of function. The form is given salva() for the writing and concludi() for what follows a
 * save; the key that the first leaves in m_esito.cdMatr is the one the second works with.
 */
#include "fees/common/open_years.h"
#include "protocol/service/repointing.h"
#include "registers/common/people/person_key.h"
#include "registers/common/status/distant_day.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "registers/trainee_procedures/applications/decisions.h"
#include "registers/trainee_procedures/window_parts.h"
#include "registers/trainees/trainee.h"

using namespace PratichePrat;

static const QString dataErrata = u"La data introdotta non e' corretta !"_s;

// The council's decision on the trainee's application whose row it is given. It hands back his key.
class istrprat : public Finestra
{
public:
    istrprat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento persona() const;
    void salva();
    void concludi();

    // Declared first because m_praticante and m_tipo are initialised from it, and members are
    // built in the order of declaration.
    const Record m_domanda;
    const Record m_praticante;
    const QString m_tipo;
    CampoData *m_delibera = conNome(u"delibera"_s, new CampoData);
    CampoData *m_decorrenza = conNome(u"decorrenza"_s, new CampoData);
    CampoNumero *m_numero = conNome(u"numalbo"_s, new CampoNumero);
    // Stays below the three fields, since its list of required fields takes their pointers.
    Maschera m_maschera;
};

// selpistr opens this window by the same name, so the two have to agree.
static const Catalogo::Voce<istrprat> voce(u"istrprat", Area::PraticantiPratiche);

istrprat::istrprat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_domanda(DomandePrat::leggiInAttesa(sessione.db, apertura.riga)),
      m_praticante(Praticanti::leggi(sessione.db, m_domanda.intero(u"nr_collegio"))),
      m_tipo(m_domanda.testo(u"cd_tipo_domanda")),
      m_maschera(this, {.area = Area::PraticantiPratiche,
                        .blocco = {u"tb_domande_prat"_s, apertura.riga},
                        .subito = Modo::Modifica,
                        .comandi = comandiModulo(u"esc"_s),
                        .obbligatori = {{m_delibera, u"E' necessario digitare una data delibera !"_s},
                                        {m_numero, u"Il numero di iscrizione non è corretto !"_s},
                                        {m_decorrenza, dataErrata}},
                        .salva = [this] { salva(); },
                        .eseguita = eseguita,
                        .salvato = [this] { concludi(); }})
{
    setWindowTitle(sessione.collegio.nome + u" - Istruttoria pratiche Praticanti"_s);
    m_maschera.inModifica(m_delibera)->seErrato(dataErrata);
    m_maschera.inModifica(m_decorrenza)->seErrato(dataErrata);
    m_maschera.inModifica(m_numero)->seErrato(u"Il numero di iscrizione non è corretto !"_s);
    // Nine digits reach 999999999 at most, which still fits the int that the number is passed on
    // as.
    m_numero->setMaxLength(9);
    const Gruppo istruttoria{u"Istruttoria", Modulo{{u"&Data delibera", m_delibera},
                                                    {u"Data deco&rrenza", m_decorrenza},
                                                    {u"Num. di &iscrizione", m_numero}}};
    disponi(this, Colonna{persona(), istruttoria, Spazio{}, m_maschera.pulsanti()});
    // Type NI uses neither dates nor number: DeliberaAccessoEsame takes the day of presentation
    // instead.
    istruttoria.riquadro()->setVisible(m_tipo != u"NI");
    mostraRiga(m_numero, m_tipo == u"IS");
    // Only a proposal: nothing reserves the number, so salva() asks for the free one again.
    if (m_tipo == u"IS")
        m_numero->imposta(ChiavePersona::nuova(db(), u"P"));
    setMinimumWidth(520);
    m_maschera.avvia();
}

// A negative key marks someone who has had no register number yet. With type IS, key -12 reads
// "Iscrizione ..." and key 345 "Reiscrizione ..."; type CA reads "Cancellazione ..." whatever the
// key.
Elemento istrprat::persona() const
{
    const bool lascia = m_tipo == u"CA";
    const QString stato = lascia                                ? u"Cancellazione ..."_s
                          : m_praticante.intero(u"cd_matr") < 0 ? u"Iscrizione ..."_s
                                                                : u"Reiscrizione ..."_s;
    const QString tipo = lascia ? u"CANCELLAZIONE"_s : m_tipo == u"NI" ? u"ISCRIZ. DIRETTA"_s : u"ISCRIZIONE"_s;
    return Colonna{
        Intestazione{{u"Cognome e Nome", valoreFisso(u"cognomenome"_s, Praticanti::nominativo(m_praticante))}},
        Modulo{{u"Stato", valoreFisso(u"istato"_s, stato)}, {u"Tipo Domanda", valoreFisso(u"tipodomanda"_s, tipo)}}};
}

// Every question comes before the write. No transaction is opened here, because each DomandePrat
// function has its own.
void istrprat::salva()
{
    const qint64 riga = apertura().riga;
    confermaLontane(dialogo(), {m_delibera, m_decorrenza});
    confermaDopoLaDomanda(dialogo(), m_delibera, m_domanda.data(u"cd_data_pres"));
    // With 121 free, typing 130 brings up the question and 121 does not. Whether the number is
    // already taken is checked in DeliberaIscrizione.
    if (const int libero = ChiavePersona::nuova(db(), u"P"); m_tipo == u"IS" && m_numero->intero() != libero)
        proseguiSe(dialogo().confermaConNo(
                       u"Il primo numero di iscrizione libero è %1. Assegnare comunque il %2?"_s.arg(libero).arg(
                           m_numero->intero()),
                       {}, Icona::Avviso),
                   m_numero);
    if (m_tipo == u"NI")
        DomandePrat::DeliberaAccessoEsame(sessione(), riga);
    else if (m_tipo == u"CA")
        DomandePrat::DeliberaCancellazione(sessione(), riga, m_delibera->data(), m_decorrenza->data());
    else
        DomandePrat::DeliberaIscrizione(sessione(), riga, m_numero->intero(), m_delibera->data(), m_decorrenza->data());
    // After a registration the number typed is the key; the other types leave the old one in
    // force.
    m_esito.cdMatr = m_tipo == u"IS" ? m_numero->intero() : m_praticante.intero(u"cd_matr");
}

// m_praticante was read before the save and may still hold the former key, so only the tax code is
// taken from it.
void istrprat::concludi()
{
    if (m_tipo == u"CA")
        Quote::avvisaQuoteSuccessive(sessione(), u"P"_s, m_esito.cdMatr, m_decorrenza->data());
    else
        Protocollo::AggiornaProtAlboDaCorrispondenti(sessione(), {u"P"_s, m_esito.cdMatr},
                                                     m_praticante.testo(u"cd_fiscale"));
}
