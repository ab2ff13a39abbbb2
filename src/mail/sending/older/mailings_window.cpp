#include "core/users.h"
#include "core/window.h"
#include "mail/sender/sent_mail.h"
#include "mail/sending/older/mailings.h"
#include "platform/documents/word_document.h"
#include "ui/grid.h"
#include "ui/lists.h"
#include "ui/yes_no_column.h"

namespace {

class frmStampaMailFax : public Finestra
{
public:
    frmStampaMailFax(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    std::vector<ColonnaGriglia> colonne() const;
    CampoLista *listaDate(const QString &nome);
    bool suVisualizza() const
    {
        return m_elenco->currentIndex().column() == m_elenco->modello()->colonna(u"Visualizza");
    }
    void svuota();
    void cerca();
    void Stampa();

    CampoTesto *m_oggetto = conNome(u"txtOggetto"_s, new CampoTesto);
    CampoTesto *m_messaggio = conNome(u"txtMessaggio"_s, new CampoTesto);
    CampoLista *m_utente = conNome(u"cmbSpeditoDa"_s, new CampoLista);
    CampoLista *m_dal = listaDate(u"txtData0"_s);
    CampoLista *m_al = listaDate(u"txtData1"_s);
    Griglia *m_elenco = conNome(u"dbgElenco"_s, new Griglia(colonne()));
    Scritta *m_stato = conNome(u"lblStato"_s, new Scritta);
};

const Catalogo::Voce<frmStampaMailFax> voce(u"frmStampaMailFax", Area::Etichette);

frmStampaMailFax::frmStampaMailFax(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Elenco E-mail e Fax spediti"_s);
    if (const QString solo = Spedizione::soloInviatiDa(sessione.utente); !solo.isEmpty()) {
        m_utente->aggiungi(solo, solo);
    } else {
        m_utente->aggiungi(u"(qualsiasi)"_s, QString());
        for (const QString &codice : Utenti::elenco(db(), sessione.edizione, false))
            m_utente->aggiungi(codice, codice);
    }
    const Fila opzioni{Modulo{{u"Oggetto", m_oggetto}, {u"Testo messaggio", m_messaggio}, {u"Spedito da", m_utente}},
                       Gruppo{u"Ricerca per data spedizione", Modulo{{u"Dalla data ", m_dal}, {u"Alla data ", m_al}}},
                       Colonna{pulsante(u"cmdRicerca"_s, u"Ricerca"_s, [this] { cerca(); }),
                               pulsante(u"cmdSvuota"_s, u"Svuota"_s, [this] { svuota(); }), Spazio{}}};
    disponi(this, Colonna{Gruppo{u"Opzioni di ricerca", opzioni}, m_elenco, Pulsanti{{m_stato}, {uscita()}}});
    resize(1150, 600); // the button of a line is its sixth column
    // The cell is a button; by keyboard, or anywhere else in the line, it takes Enter or a double click.
    quando(m_elenco, &Griglia::clicked, [this] { suVisualizza() ? Stampa() : void(); });
    quando(m_elenco, &Griglia::scelta, [this] { suVisualizza() && QApplication::mouseButtons() ? void() : Stampa(); });
    svuota();
    cerca();
}

std::vector<ColonnaGriglia> frmStampaMailFax::colonne() const
{
    const auto senzaSecondi = [](const Record &, Cella &cella) { cella.testo.truncate(5); };
    const auto comePulsante = [this](const Record &, Cella &cella) { cella.colore = palette().link().color(); };
    return {{u"cd_utente"_s, u"Spedito da"_s, 16},
            {u"Oggetto"_s, u"Oggetto"_s, 50},
            {u"Data Emissione"_s, u"Spedito il"_s, 13, Formato::Data},
            {.chiave = u"Ora Emissione"_s, .titolo = u"Alle ore"_s, .aspetto = senzaSecondi},
            colonnaSiNo(u"Inviata"_s, u"Inviata"_s),
            {.chiave = u"Visualizza"_s, .titolo = u"Visualizza"_s, .centrata = true, .aspetto = comePulsante},
            {u"npc"_s, u"Computer"_s, 18},
            {u"Tipo"_s, u"Tipo"_s}};
}

CampoLista *frmStampaMailFax::listaDate(const QString &nome)
{
    auto *lista = conNome(nome, new CampoLista);
    riempiLista(lista, db(),
                uR"(SELECT strftime('%d/%m/%Y', "Data Emissione") FROM PostaFax WHERE "Data Emissione" IS NOT NULL )"
                R"(GROUP BY "Data Emissione" ORDER BY "Data Emissione")"_s);
    lista->ancheAltro();
    lista->setMinimumContentsLength(10);
    QLineEdit *testo = lista->lineEdit();
    testo->setValidator(new QRegularExpressionValidator(QRegularExpression(u"[0-9/]*"_s), testo));
    quando(testo, &QLineEdit::textChanged, [lista](const QString &scritto) {
        lista->setStyleSheet(scritto.isEmpty() || dataDaTesto(scritto).isValid() ? QString() : u"background: cyan"_s);
    });
    quando(testo, &QLineEdit::editingFinished, [testo] {
        if (const QDate data = dataDaTesto(testo->text()); data.isValid())
            testo->setText(testoData(data));
    });
    return lista;
}

void frmStampaMailFax::svuota()
{
    for (QLineEdit *casella :
         std::initializer_list<QLineEdit *>{m_oggetto, m_messaggio, m_dal->lineEdit(), m_al->lineEdit()})
        casella->clear();
    m_utente->setCurrentIndex(0);
}

void frmStampaMailFax::cerca()
{
    const Condizione sql =
        Spedizione::PostaFax::spedizioni({m_oggetto->testo(), m_messaggio->testo(), dataDaTesto(m_dal->currentText()),
                                          dataDaTesto(m_al->currentText()), m_utente->codice().toString()});
    m_elenco->mostra(db(), sql.testo, sql.valori);
}

void frmStampaMailFax::Stampa()
{
    const Record spedizione = m_elenco->corrente().value();
    m_stato->setText(spedizione.testo(u"Tipo") == u"F" ? u"Preparazione elenco fax in corso... "_s
                                                       : u"Preparazione elenco e-mail in corso... "_s);
    m_stato->repaint();
    const auto fine = qScopeGuard([this] { m_stato->clear(); });
    const QString file =
        QDir(Cartelle::temporanea()).filePath(dialogo().adesso().toString(u"'Spedizione_'yyyyMMdd_HHmmsszzz'.docx'"_s));
    DocumentoWord(Spedizione::PostaFax::documentoDi(sessione(), spedizione)).salva(file);
    dialogo().mostraDocumento(file);
}

} // namespace
