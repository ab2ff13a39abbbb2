/*
 * Shows a person's consents as a grid, with a column for each profile and a row for each entry of
 * vociConsenso(). The constructor reads the profiles into m_colonne, quadro() creates the ticks
 * and keeps pointers to them there, and salva() compares the ticks with the values read at the
 * start. Only profiles that differ are handed to ConsensiProfilo::salva().
 */
#include "core/editor.h"
#include "registers/common/people/person_class.h"
#include "registers/reference/consent_records.h"

// What one person allows to be shown, a column for each consent profile. Opened with his key, his class and his name.
class frmPrivacyPersona : public Finestra
{
public:
    frmPrivacyPersona(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    struct Colonna
    {
        ConsensiProfilo profilo;
        std::vector<CampoSpunta *> consensi; // in the order of vociConsenso()
        CampoData *data;
    };
    QGridLayout *quadro();
    void salva();

    std::vector<Colonna> m_colonne;
    Maschera m_maschera;
};

static const Catalogo::Voce<frmPrivacyPersona> voce(u"frmPrivacyPersona", Area::Libera);

frmPrivacyPersona::frmPrivacyPersona(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_maschera(this, {
                           .area = apertura.classe == u"P" ? Area::Praticanti : Area::Albo,
                           .blocco = {tabellaPersona(apertura.classe).nome, apertura.cdMatr},
                           .subito = Modo::Modifica,
                           .poi = Maschera::Poi::Chiude,
                           .salva = [this] { salva(); },
                       })
{
    setWindowTitle(u"Privacy"_s);
    // The date field is created here and placed later by quadro(), which also adds the ticks to
    // the still empty list.
    for (const ConsensiProfilo &profilo : ConsensiProfilo::leggi(db(), apertura.classe, apertura.cdMatr))
        m_colonne.push_back({profilo, {}, m_maschera.inModifica(new CampoData)});

    // Without profiles there is nothing to edit: editing is forbidden and a hint takes the place
    // of the grid.
    if (m_colonne.empty())
        m_maschera.vieta();
    // The :: is needed because the nested struct Colonna hides the layout type of the same name.
    const ::Colonna contenuto{
        Intestazione{apertura.nominativo},
        m_colonne.empty() ? Elemento(u"Nessun profilo privacy definito: un amministratore lo aggiunge in «Tabelle», "
                                     "«Profili privacy».")
                          : Elemento(quadro()),
        Spazio{},
        m_maschera.pulsanti(),
    };
    disponi(this, contenuto);
    m_maschera.avvia();
}

QGridLayout *frmPrivacyPersona::quadro()
{
    auto *quadro = new QGridLayout;
    const auto &voci = vociConsenso();
    // Grid column 0 is for the captions, so profiles start at 1. The reference matters: the ticks
    // must end up in m_colonne, not in a copy.
    for (int colonna = 1; Colonna & profilo : m_colonne) {
        int riga = 0;
        quadro->addWidget(new Scritta(profilo.profilo.nome), riga++, colonna, Qt::AlignHCenter);
        QString gruppo;
        for (const VoceConsenso &voce : voci) {
            if (colonna == 1 && voce.gruppo != gruppo)
                quadro->addWidget(new QLabel(u"<b>%1</b>"_s.arg(voce.gruppo)), riga, 0);
            // A new group takes up a row in every column, though its heading is drawn only once,
            // and so the ticks stay level with their captions. With two entries in one group and
            // one in the next, the name is in row 0, the headings in 1 and 4, the ticks in 2, 3
            // and 5, and the date in 6.
            riga += voce.gruppo != gruppo;
            gruppo = voce.gruppo;
            if (colonna == 1)
                quadro->addWidget(new Scritta(voce.nome), riga, 0);
            // The number of the profile is added to the column name, since each consent appears
            // once per profile and the names would otherwise repeat.
            auto *spunta = m_maschera.inModifica(
                conNome(voce.colonna + QString::number(profilo.profilo.profilo), new CampoSpunta));
            spunta->setAccessibleName(gruppo + u' ' + voce.nome + u", "_s + profilo.profilo.nome);
            spunta->setChecked(profilo.profilo.consensi.*voce.consenso);
            quadro->addWidget(spunta, riga++, colonna, Qt::AlignHCenter);
            profilo.consensi.push_back(spunta);
        }
        if (colonna == 1)
            quadro->addWidget(new Scritta(u"Data autorizzazione"_s), riga, 0);
        profilo.data->seErrato(u"Data autorizzazione errata!"_s);
        profilo.data->impostaData(profilo.profilo.data);
        quadro->addWidget(profilo.data, riga, colonna++, Qt::AlignHCenter);
    }
    return quadro;
}

void frmPrivacyPersona::salva()
{
    std::vector<ConsensiProfilo> profili;
    for (Colonna &colonna : m_colonne) {
        ConsensiProfilo profilo = colonna.profilo;
        profilo.data = colonna.data->data();
        bool cambiato = profilo.data != colonna.profilo.data;
        for (size_t i = 0; i < colonna.consensi.size(); ++i) {
            const bool dato = colonna.consensi[i]->isChecked();
            // exchange() stores the new tick and returns the old one for the comparison. With ||
            // in place of |= the first difference would end the copying, and later ticks would be
            // lost.
            cambiato |= std::exchange(profilo.consensi.*vociConsenso()[i].consenso, dato) != dato;
        }
        if (cambiato) // else an old consent without a date would get today's
            profili.push_back(profilo);
    }
    // Called even when the list is empty; the publication flag is then still set again.
    ConsensiProfilo::salva(sessione(), apertura().classe, apertura().cdMatr, profili);
}
