/*
 * Shows the standard costs and the totals of the bookings, and saves either those costs or the
 * cost of one booking. The operation code decides: D opens the standard fields, A brings a
 * Prenotazione in apertura.dati and opens m_costo, and any other code forbids editing. The
 * constructor builds the fields before it calls avvia(), because carica() fills them; salva() then
 * writes through salvaCosti() or cambiaCosto().
 */
#include "core/editor.h"
#include "mail/labels/booking/bookings.h"

using namespace Etichette;

// What the bookings cost. With the operation "D" it edits the standard costs, with "A" the cost of one booking.
class frmetch4 : public Finestra
{
public:
    frmetch4(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    bool standard() const { return apertura().operazione == u"D"; }
    Maschera::Regole regole();
    Elemento costiStandard();
    Elemento riepilogo();
    void carica();
    void CalcolaTotaliAffrancatura();
    void salva();

    // Stands before m_maschera because regole(), which initialises that member, already reads it.
    // Empty unless the operation is A.
    std::optional<Prenotazione> m_prenotazione;
    std::array<CampoEuro *, 4> m_standard{};
    CampoEuro *m_costo = conNome(u"costo"_s, new CampoEuro);
    std::map<QString, std::pair<QLabel *, QLabel *>> m_totali; // count and amount, by postal class
    Maschera m_maschera;
};

static const Catalogo::Voce<frmetch4> voce(u"frmetch4", Area::Etichette);

static Euro importoDi(CampoEuro *casella)
{
    // An empty field counts as zero; a negative amount is refused, and the field is passed along
    // with the message.
    const Euro importo = casella->importo().value_or(Euro());
    esigi(importo >= Euro(), u"Il costo non può essere negativo!"_s, casella);
    return importo;
}

frmetch4::frmetch4(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_prenotazione(apertura.operazione == u"A" ? std::optional(apertura.dati.come<Prenotazione>()) : std::nullopt),
      m_maschera(this, regole())
{
    setWindowTitle(u"Costi di affrancatura"_s);
    QLabel *nome = etichetta(u"Costo totale affrancatura"_s, m_costo);
    disponi(this, Colonna{Fila{costiStandard(), riepilogo()}, Fila{nome, m_costo, Spazio{}}, m_maschera.pulsanti()});
    nome->setEnabled(m_prenotazione.has_value());
    m_costo->setEnabled(m_prenotazione.has_value());
    if (m_prenotazione)
        m_maschera.inModifica(m_costo);
    else if (!standard())
        m_maschera.vieta();
    m_maschera.avvia();
    // After avvia(), since carica() sets the text that is to be selected.
    m_costo->selectAll();
}

Maschera::Regole frmetch4::regole()
{
    // A single booking is locked by its number, the standard costs together under one key.
    return {
        .area = Area::Etichette,
        .blocco = m_prenotazione ? DaBloccare{u"etichette_prenotate"_s, m_prenotazione->progressivo}
                                 : DaBloccare{u"costi_ufficio"_s, u"affrancatura"_s},
        .subito = Modo::Modifica,
        .poi = Maschera::Poi::Ancora,
        .comandi = {.conferma = {u"cmdconferma"_s, u"&Conferma"_s}, .uscita = {u"cmdannulla"_s, u"&Uscita"_s}},
        .carica = [this] { carica(); },
        .salva = [this] { salva(); },
        .eseguita = standard() ? u"Operazione eseguita correttamente!"_s : u"Modifiche apportate correttamente!"_s,
        .titolo = u"Info"_s,
    };
}

Elemento frmetch4::costiStandard()
{
    const std::array nomi{u"Raccomandate"_s, u"Raccomandate A.R."_s, u"Assicurate"_s, u"Posta Prioritaria"_s};
    std::vector<Modulo::Voce> voci;
    for (size_t i = 0; i < nomi.size(); ++i) {
        // Field i belongs to TipoPosta::tutti()[i], and carica() and salva() rely on it: i = 1 is
        // AR, so its label must stand second in nomi. The fields are made in both modes, because
        // carica() fills them even when they are disabled.
        m_standard[i] = conNome(u"txtracc%1"_s.arg(i), new CampoEuro);
        voci.emplace_back(nomi[i], standard() ? m_maschera.inModifica(m_standard[i]) : m_standard[i]);
    }
    const Gruppo gruppo{u"Costi di affrancatura standard", Modulo(voci)};
    gruppo.riquadro()->setEnabled(standard());
    return gruppo;
}

Elemento frmetch4::riepilogo()
{
    const std::pair<QString, QString> righe[]{{u"R"_s, u"Totale Raccomandate"_s},
                                              {u"AR"_s, u"Totale Raccomandate A. R."_s},
                                              {u"A"_s, u"Totale Assicurate"_s},
                                              {u"OR"_s, u"Totale Posta ordinaria"_s},
                                              {ogniTipo, u"Totale"_s}};
    auto *tabella = new QGridLayout;
    int posto = 0;
    // posto is taken by reference, so both figures of a row get its present number: num1 and
    // lcosti1 for AR. It is raised once the pair is made.
    const auto cifra = [&](const QString &nome, int colonna) {
        auto *scritta = conNome(nome + QString::number(posto), new Scritta);
        tabella->addWidget(scritta, posto, colonna, Qt::AlignRight);
        tabella->setColumnMinimumWidth(colonna, 70);
        return scritta;
    };
    for (const auto &[tipo, nome] : righe) {
        tabella->addWidget(etichetta(nome), posto, 0);
        m_totali[tipo] = {cifra(u"num"_s, 1), cifra(u"lcosti"_s, 2)};
        ++posto;
    }
    return Gruppo{u"Etichette", tabella};
}

void frmetch4::carica()
{
    for (size_t i = 0; i < m_standard.size(); ++i)
        m_standard[i]->impostaImporto(TipoPosta::tutti()[i].costo(db()));
    if (m_prenotazione)
        m_costo->impostaImporto(m_prenotazione->costo);
    CalcolaTotaliAffrancatura();
}

void frmetch4::CalcolaTotaliAffrancatura()
{
    // The const matters: [] on a const QMap returns an empty Totale for a class without bookings,
    // so its row shows 0, and inserts nothing.
    const QMap<QString, Totale> perTipo = totali(db());
    for (const auto &[tipo, scritte] : m_totali) {
        scritte.first->setNum(perTipo[tipo].quante);
        scritte.second->setText(perTipo[tipo].importo.testo());
    }
}

void frmetch4::salva()
{
    if (m_prenotazione) {
        cambiaCosto(db(), *m_prenotazione, importoDi(m_costo));
        // Not reached if cambiaCosto() throws. carica() fills m_costo from this copy and would
        // otherwise put the old amount back.
        m_prenotazione->costo = importoDi(m_costo);
        return;
    }
    std::array<Euro, 4> costi;
    // importoDi() has checked all four fields before salvaCosti() is called, so one negative
    // amount leaves every cost as it was.
    std::ranges::transform(m_standard, costi.begin(), importoDi);
    salvaCosti(db(), costi);
}
