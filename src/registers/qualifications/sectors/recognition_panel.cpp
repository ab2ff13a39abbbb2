#include "registers/qualifications/sectors/recognition_panel.h"

#include "registers/qualifications/sectors/recognition.h"

PannelloRiconoscimento::PannelloRiconoscimento(Finestra &finestra, Maschera &maschera, Campo *testo)
    : QGroupBox(u"Riconoscimento Ministeriale"_s),
      m_testo(testo),
      m_spunte{
          conNome(u"chkLaureaAbilitante"_s,
                  new QCheckBox(u"Laurea abilitante ai fini dell'esercizio della professione"_s)),
          conNome(u"chkLaureaNonUE"_s,
                  new QCheckBox(u"Laurea conseguita in un paese non comunitario. Valevole 2 anni dal riconoscimento in "
                                "caso di iscrizione non continuativa all'Ordine."_s)),
          conNome(u"chkLaureaRiconosciuta"_s,
                  new QCheckBox(u"Laurea conseguita in un paese non comunitario riconosciuta dall'università. "
                                "Riconoscimento senza scadenza."_s))}
{
    setObjectName(u"fraRiconoscimento"_s);
    for (const QString &causale : Riconoscimento::causali())
        m_causale->aggiungi(causale, causale.left(2));
    for (QCheckBox *spunta : m_spunte)
        connect(maschera.inModifica(spunta), &QCheckBox::clicked, spunta, [spunta] { spunta->setTristate(false); });
    QPushButton *convalida = finestra.pulsante(u"cmdConvalida"_s, u"Convalida"_s, [this] { this->convalida(); });
    disponi(this, Colonna{Modulo{{u"Data di riconoscimento della laurea", maschera.inModifica(m_data)},
                                 {u"Causale di riconoscimento della laurea", maschera.inModifica(m_causale)}},
                          m_spunte[0], m_spunte[1], Fila{m_spunte[2], Spazio{}, maschera.inModifica(convalida)}});
}

void PannelloRiconoscimento::mostra(const QString &testo)
{
    const auto letto = Riconoscimento::leggi(testo);
    const Riconoscimento dati = letto.value_or(Riconoscimento{});
    m_data->impostaData(dati.data);
    m_causale->imposta(dati.causale);
    const std::array segni{dati.abilitante, dati.nonUE, dati.riconosciuta};
    for (size_t i = 0; i < segni.size(); ++i) {
        m_spunte[i]->setTristate(!letto);
        m_spunte[i]->setCheckState(!letto ? Qt::PartiallyChecked : segni[i] ? Qt::Checked : Qt::Unchecked);
    }
}

void PannelloRiconoscimento::convalida()
{
    m_testo->svuota();
    const auto grigia = [](const QCheckBox *spunta) { return spunta->checkState() == Qt::PartiallyChecked; };
    esigi(m_data->valida() && m_causale->scelto() && std::ranges::none_of(m_spunte, grigia),
          u"Attenzione, occorre inserire tutti i parametri richiesti per la convalida della laurea!"_s);
    m_testo->imposta(Riconoscimento{m_data->data(), m_causale->codice().toString(), m_spunte[0]->isChecked(),
                                    m_spunte[1]->isChecked(), m_spunte[2]->isChecked()}
                         .testo());
}
