#include "exchange/online/review/comparison.h"

#include "exchange/online/publish/declared.h"
#include "platform/values/format.h"
#include "platform/values/texts.h"

namespace Sorvane {

namespace {

Record esistente(const std::optional<Record> &riga, const QString &altrimenti, Icona icona)
{
    esigi(riga.has_value(), altrimenti, {}, icona);
    return *riga;
}

// Values that mean the same come out equal.
QString inChiaro(const ColonnaSchema &colonna, const QVariant &valore)
{
    switch (colonna.tipo) {
    case TipoColonna::Logico:
        if (colonna.nome.startsWith(u"aut_"))
            return valore.toBool() ? u"Autorizza"_s : u"Non autorizza"_s;
        return Testi::siNo(valore.toBool());
    case TipoColonna::Data: return testoDi(valore, Formato::Data);
    case TipoColonna::Intero: return valore.toLongLong() == 0 ? QString() : valore.toString();
    default: return valore.toString();
    }
}

} // namespace

Confronto::Confronto(const Sessione &aperta, const Opzioni &concesse, int id)
    : sessione(aperta),
      opzioni(concesse),
      IdAggiornamento(id),
      variazione(esistente(aperta.db.primaRiga(u"SELECT * FROM SorvaneAnagrafica WHERE IdAggiornamento = ?"_s, id),
                           u"Nessuna scheda selezionata!"_s, Icona::Avviso)),
      cdMatr(variazione.intero(u"CdMatr")),
      iscritto(esistente(aperta.db.primaRiga(u"SELECT rowid AS riga, * FROM ragioniere WHERE cd_matr = ?"_s, cdMatr),
                         u"Attenzione, anagrafica non trovata su Ravi!"_s, Icona::Errore)),
      MostraTutti(variazione.testo(u"Stato") != u"N" && variazione.testo(u"Stato") != u"S")
{
    const QString web = variazione.testo(u"CodiceFiscale").trimmed();
    const QString albo = iscritto.testo(u"cd_fiscale").trimmed();
    esigi(MostraTutti || web == albo,
          u"Attenzione, il codice fiscale dell'anagrafica (%1) non corriponde sull'Ravi (%2"_s.arg(web, albo));

    aggiungi({u"ragioniere"_s, iscritto});
    confrontaContatti(*this);
    confrontaIndirizzi(*this);
    confrontaAbilitazioni(*this);
    confrontaConsensi(*this);
    if (opzioni.FlTitoloDiStudioAgg)
        confrontaTitoli(*this);
    if (opzioni.FlOccupazioneAgg)
        confrontaOccupazioni(*this);
    if (opzioni.FlAttivitaSpecificheAgg)
        confrontaAttivita(*this);
    if (opzioni.FlAutocertificazione && MostraTutti)
        elencaAutocertificazioni(*this);
}

int Confronto::aggiungi(const Destinazione &destinazione)
{
    destinazioni.push_back(destinazione);
    return int(destinazioni.size()) - 1;
}

void Confronto::elenca(const Differenza &differenza, bool diversa)
{
    if (diversa || MostraTutti)
        differenze.push_back(differenza);
}

void Confronto::ConfrontaCampo(int dove, const QString &etichetta, const QString &colonna, const QVariant &web,
                               const Modo &modo)
{
    const Destinazione &destinazione = destinazioni.at(size_t(dove));
    const QVariant albo = destinazione.attuale ? destinazione.attuale->valore(colonna) : QVariant();
    const ColonnaSchema &descrizione = *sessione.schema.colonna(destinazione.tabella, colonna);
    const QString prima = inChiaro(descrizione, albo);
    const QString dopo = inChiaro(descrizione, web);
    const bool nuovo = !destinazione.attuale && modo.nuovo;
    elenca({etichetta, nuovo ? *modo.nuovo : testoCodice(colonna, prima), testoCodice(colonna, dopo), dove, modo,
            colonna, dopo.isEmpty() ? testoONull(descrizione.predefinito) : web},
           nuovo || prima != dopo);
}

void Confronto::elimina(const QString &tabella, const Record &riga,
                        const std::vector<std::pair<QString, QString>> &campi)
{
    const int dove = aggiungi({.tabella = tabella, .attuale = riga, .eliminata = true});
    for (const auto &[etichetta, valore] : campi)
        elenca({etichetta, valore, u"<ELIMINATO!>"_s, dove, {Agg::SenzaScelta}});
}

Abbinamento::Abbinamento(const std::vector<Record> &albo, const std::vector<Record> &web)
{
    const auto chiave = [](const Record &riga) { return comeSulServer(riga.testo(u"chiave").trimmed()); };
    for (const Record &riga : web) {
        const auto trovata = std::ranges::find(albo, chiave(riga), chiave);
        voci.push_back(
            {riga, trovata == albo.end() ? std::nullopt : std::optional(*trovata), QString::number(voci.size() + 1)});
    }
    for (const Record &riga : albo) {
        if (std::ranges::find(web, chiave(riga), chiave) == web.end())
            omesse.push_back(riga);
    }
}

QString testoCodice(const QString &colonna, const QString &codice)
{
    using Parole = QHash<QString, QString>;
    static const Parole spedizioni{{u"0"_s, u"Email"_s}, {u"1"_s, u"Fax"_s}, {u"2"_s, u"Posta"_s}};
    static const QHash<QString, Parole> tipi{
        {u"cd_tipo_indirizzo_studio"_s,
         {{u"D"_s, u"Domicilio Professionale"_s},
          {u"R"_s, u"Recapito Professionale"_s},
          {u"S"_s, u"Studio Professionale"_s}}},
        {u"tipo_studio"_s, {{u"D"_s, u"Diploma"_s}, {u"U"_s, u"Diploma Universitario"_s}, {u"L"_s, u"Laurea"_s}}},
    };
    if (colonna == u"fl_spedizione")
        return spedizioni.value(codice, codice);
    return tipi.contains(colonna) ? tipi[colonna].value(codice, u"(non definito)"_s) : codice;
}

} // namespace Sorvane
