#include "core/window.h"
#include "platform/database/locks.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/deliberations.h"
#include "registers/procedures/procedure_fields.h"

using Delibere::Esito;

// The council's decision on one application, whose row is the first of the values.
class frmistr : public Finestra
{
public:
    frmistr(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento persona() const;
    Elemento numeri();
    void proponi();
    void adatta();
    bool dateAccettate();
    // Nothing while the box holds what was proposed: somebody else may have got that number meanwhile.
    std::optional<int> scelto(const CampoNumero *campo, std::optional<int> proposto) const;
    void conferma();

    const Domande::Presentata m_domanda;
    const BloccoRecord m_blocco; // nobody else decides it meanwhile
    const bool m_lascia; // a register
    const bool m_entra; // in one
    Delibere::Numeri m_proposti;
    CampoData *m_delibera = new CampoData;
    CampoData *m_decorrenza = new CampoData;
    CampoTesto *m_numeroDelibera = new CampoTesto(20);
    CampoLista *m_esitoDelibera = new CampoLista;
    CampoNumero *m_numero = new CampoNumero;
    CampoLista *m_sezione;
    CampoNumero *m_nellaSezione = new CampoNumero;
    QGroupBox *m_numeri = nullptr;
    QPushButton *m_conferma;
};

static const Catalogo::Voce<frmistr> voce(u"frmistr", Area::AlboPratiche);

frmistr::frmistr(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_domanda(Domande::leggi(sessione.db, apertura.riga, apertura.cdMatr)),
      m_blocco(sessione.db, u"tb_domande_rag"_s, m_domanda.riga),
      m_lascia(m_domanda.tipo() == u"CA" || m_domanda.passaggio()),
      m_entra(m_domanda.tipo() == u"IS" || m_domanda.passaggio()),
      m_sezione(listaSezioni(sessione)),
      m_conferma(pulsante(u"conferma"_s, u"&Conferma"_s, [this] { conferma(); }))
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(sessione.collegio.nome + u" - Istruttoria pratiche "_s + sessione.edizione.professionisti);
    m_delibera->setObjectName(u"delibera"_s);
    m_decorrenza->setObjectName(u"decorrenza"_s);
    m_esitoDelibera->aggiungi(u"Approvata"_s, int(Esito::Approvata));
    m_esitoDelibera->aggiungi(u"Respinta"_s, int(Esito::Respinta));
    if (sessione.edizione.e({u"DORVALIS"}) && m_domanda.tipo() == u"IS") {
        m_esitoDelibera->aggiungi(u"Motivi ostativi (condotta o incompatibilità)"_s, int(Esito::OstativiCondotta));
        m_esitoDelibera->aggiungi(u"Altri motivi ostativi"_s, int(Esito::AltriOstativi));
    }
    const Gruppo numeri{u"Iscrizione", this->numeri()};
    m_numeri = numeri.riquadro();
    disponi(
        this,
        Colonna{persona(),
                Gruppo{u"Istruttoria", Quadro{{{u"&Esito", m_esitoDelibera}, {u"&Numero delibera", m_numeroDelibera}},
                                              {{u"&Data delibera", m_delibera}, {u"Data deco&rrenza", m_decorrenza}}}},
                numeri, Fila{Spazio{}, m_conferma, pulsante(u"annulla"_s, u"&Annulla"_s, [this] { close(); })}});
    quando(m_esitoDelibera, &CampoLista::currentIndexChanged, [this] { adatta(); });
    quando(m_sezione, &CampoLista::currentIndexChanged, [this] { proponi(); });
    m_numeri->setVisible(m_entra);
    if (m_entra)
        proponi();
    m_esitoDelibera->setCurrentIndex(0);
    m_conferma->setEnabled(sessione.utente.puo(Area::AlboPratiche, Modificare));
    m_delibera->setFocus();
}

Elemento frmistr::persona() const
{
    const auto valore = [](const char16_t *nome, const QString &testo) {
        auto *etichetta = new QLabel(testo);
        etichetta->setObjectName(QStringView(nome).toString());
        etichetta->setTextInteractionFlags(Qt::TextSelectableByMouse);
        return etichetta;
    };
    const bool passaggio = m_domanda.passaggio();
    const bool nuovo = m_domanda.cdMatr() < 0;
    return Modulo{
        {u"Cognome e Nome", valore(u"cognomenome", m_domanda.persona.testo(u"ds_cognome").trimmed() + u' '
                                                       + m_domanda.persona.testo(u"ds_nome").trimmed())},
        {u"Stato", valore(u"istato", passaggio  ? u"Passaggio ..."_s
                                     : m_lascia ? u"Cancellazione ..."_s
                                     : nuovo    ? u"Iscrizione ..."_s
                                                : u"Reiscrizione ..."_s)},
        {u"Tipo Domanda", valore(u"tipodomanda", passaggio  ? u"PASSAGGIO"_s
                                                 : m_lascia ? u"CANCELLAZIONE"_s
                                                            : u"ISCRIZIONE"_s)},
    };
}

Elemento frmistr::numeri()
{
    m_numero->setObjectName(u"numalbo"_s);
    m_numero->setMaxLength(9);
    m_nellaSezione->setObjectName(u"numsezione"_s);
    m_nellaSezione->setMaxLength(9);
    const Edizione &edizione = sessione().edizione;
    if (!edizione.conLettera())
        return Modulo{{u"Num. di &iscrizione", m_numero}};

    if (const QString sua = m_domanda.persona.testo(u"Set"); !sua.isEmpty())
        m_sezione->imposta(sua);
    if (!edizione.conSezioni())
        return Quadro{{{u"Num. di &iscrizione", m_numero}, {u"&Sezione", m_sezione}}};
    return Quadro{
        {{u"Num. di &iscrizione", m_numero}, {u"&Sezione", m_sezione}, {u"Numero nella se&zione", m_nellaSezione}}};
}

void frmistr::proponi()
{
    const bool inElenco = m_domanda.elencoSpeciale() != (m_domanda.tipo() == u"CA");
    m_proposti =
        Delibere::proponi(sessione(), m_domanda.dati.intero(u"nr_albo"), inElenco, m_sezione->codice().toString());
    m_numero->imposta(*m_proposti.iscrizione);
    if (m_proposti.nellaSezione)
        m_nellaSezione->imposta(*m_proposti.nellaSezione);
}

void frmistr::adatta()
{
    const bool approvata = m_esitoDelibera->codice().toInt() == int(Esito::Approvata);
    m_numeri->setEnabled(approvata);
    m_decorrenza->setEnabled(approvata);
}

bool frmistr::dateAccettate()
{
    if (m_delibera->vuoto()) {
        dialogo().mostra(u"E' necessario digitare una data delibera !"_s, Icona::Errore);
        m_delibera->setFocus();
        return false;
    }
    for (CampoData *data : {m_delibera, m_decorrenza}) {
        const bool serve = data == m_delibera || (m_lascia && m_decorrenza->isEnabled());
        if (data->errato() || (serve && data->vuoto())) {
            dialogo().mostra(u"La data introdotta non e' corretta !"_s, Icona::Errore);
            data->clear();
            data->setFocus();
            return false;
        }
    }
    return true;
}

std::optional<int> frmistr::scelto(const CampoNumero *campo, std::optional<int> proposto) const
{
    const int numero = campo->intero();
    return numero > 0 && numero != proposto ? std::optional(numero) : std::nullopt;
}

void frmistr::conferma()
{
    if (!dateAccettate())
        return;
    const Delibere::Risultato deciso =
        Delibere::decidi(sessione(), {.domanda = m_domanda.riga,
                                      .esito = Esito(m_esitoDelibera->codice().toInt()),
                                      .data = m_delibera->data(),
                                      .numero = m_numeroDelibera->testo(),
                                      .decorrenza = m_decorrenza->data(),
                                      .numeri = {.iscrizione = scelto(m_numero, m_proposti.iscrizione),
                                                 .sezione = m_sezione->codice().toString(),
                                                 .nellaSezione = scelto(m_nellaSezione, m_proposti.nellaSezione)}});
    m_esito.cdMatr = deciso.cdMatr;
    m_esito.confermato = true;
    if (deciso.numeri.iscrizione)
        m_numero->imposta(*deciso.numeri.iscrizione);
    if (deciso.numeri.nellaSezione)
        m_nellaSezione->imposta(*deciso.numeri.nellaSezione);
    for (QWidget *campo : std::initializer_list<QWidget *>{m_delibera, m_decorrenza, m_numeroDelibera, m_esitoDelibera,
                                                           m_numeri, m_conferma})
        campo->setEnabled(false);
    dialogo().mostra(u"Operazione correttamente eseguita"_s);
    if (Esito(m_esitoDelibera->codice().toInt()) == Esito::Approvata)
        Delibere::concludi(sessione(), deciso);
}
