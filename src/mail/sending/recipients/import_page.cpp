#include "mail/sending/recipients/import_page.h"

#include "ui/grid_values.h"

namespace Spedizione {

static const QString titoloIniziale = u"Importazione email/pec"_s;

PaginaImporta::PaginaImporta(Finestra &finestra, std::function<void(const Coda &)> importati)
    : m_finestra(finestra),
      m_importati(std::move(importati)),
      m_canale(
          conNome(u"optImporta"_s,
                  new CampoOpzioni({{u"Invio tramite email"_s, u"E"_s}, {u"Invio tramite PEC"_s, u"C"_s}}, u"E"_s))),
      m_griglia(conNome(u"dbgImporta"_s, new Griglia({{u"Denominazione"_s, u"Denominazione"_s, 40},
                                                      {u"Email1"_s, u"Email1"_s, 36},
                                                      {u"Email2"_s, u"Email2"_s, 36},
                                                      {u"Annotazioni"_s, u"Annotazioni"_s, 40}}))),
      m_importa(finestra.pulsante(u"cmdImportaFile"_s, u"Importa"_s, [this] { importa(); }))
{
    auto *istruzioni = new Scritta(u"Informazioni sul file da importare: formato CSV delimitato\n"
                                   "Colonne: denominazione, email/PEC, [email/PEC]\nIntestazione sulla prima riga"_s);
    m_canale->imposta(u"E"_s);
    m_titolo->setText(titoloIniziale);
    m_importa->setEnabled(false);
    QPushButton *elabora = finestra.pulsante(u"cmdElaboraFile"_s, u"Elabora"_s, [this] { this->elabora(); });
    disponi(this, Colonna{Fila{m_canale, Spazio{}, istruzioni, Spazio{}}, m_titolo, m_griglia,
                          Pulsanti{{}, {elabora, m_importa}}});
    layout()->setContentsMargins({});
}

void PaginaImporta::elabora()
{
    m_importa->setEnabled(false);
    m_titolo->setText(titoloIniziale);
    m_griglia->modello()->svuota();
    const QString file = m_finestra.dialogo().apriFile(u"Apri il file contenente gli indirizzi email/PEC"_s, {},
                                                       u"File di Testo CSV (*.csv)"_s);
    proseguiSe(!file.isEmpty());
    esigi(file.endsWith(u".csv", Qt::CaseInsensitive), u"Il nome indicato non è corretto!"_s, {}, Icona::Avviso);
    m_righe = leggiIndirizziCsv(file);

    QList<QVariantList> righe;
    for (const RigaImportata &riga : m_righe)
        righe << QVariantList{riga.Denominazione, riga.Email1, riga.Email2, riga.Annotazioni.join(u"; ")};
    mostraValori(*m_griglia, m_finestra.db(), righe);
    const auto errata = std::ranges::find_if(m_righe, [](const auto &riga) { return !riga.Annotazioni.isEmpty(); });
    m_griglia->vaiA(int(errata - m_righe.begin()));
    esigi(errata == m_righe.end(), u"La procedura ha rilevato errori nel file selezionato! Correggere gli errori per "
                                   "poter proseguire l'importazione!"_s);
    m_importa->setEnabled(true);
    m_titolo->setText(u"%1 email/PEC trovate"_s.arg(m_righe.size()));
}

void PaginaImporta::importa()
{
    const Coda elenco = ImportaIndirizzi(Coda(m_finestra.sessione()), m_righe, m_canale->valore().toString().front());
    m_importa->setEnabled(false);
    m_finestra.dialogo().mostra(u"Importazione terminata"_s);
    m_importati(elenco);
}

} // namespace Spedizione
