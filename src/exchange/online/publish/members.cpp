#include "core/report_error.h"
#include "exchange/online/link/passwords.h"
#include "exchange/online/publish/fees.h"
#include "exchange/online/publish/member_details.h"
#include "exchange/online/publish/member_row.h"
#include "exchange/online/publish/web_marks.h"

namespace Sorvane {

namespace {

constexpr qsizetype iscrittiPerLotto = 200; // whose marks are cleared together

bool inStato(const Record &iscritto, QStringView stato)
{
    return iscritto.testo(u"cd_stato_attuale") == stato || iscritto.testo(u"cd_stato_elenco") == stato;
}

class Pubblicazione
{
public:
    explicit Pubblicazione(Giro &giro) : m_giro(giro), m_anagrafica(giro), m_dipendenti(giro) { }

    bool pubblicaSegnati(); // False when the user stopped it
    void riferisci();
    void controllaCongruenza();

private:
    // A member on the service.
    struct Remoto
    {
        int IDAnagrafica = 0;
        bool conPassword = false;
    };

    bool pubblicaLotto(const QVariantList &chiavi);
    std::optional<Valori> posizione(const Record &iscritto) const;
    std::optional<Remoto> cerca(const Record &iscritto) const;
    bool tratta(const Record &iscritto);
    std::optional<int> scrivi(const Record &iscritto, std::optional<Remoto> remoto, const Valori &stato);
    bool pubblicaQuote(const Record &iscritto, int IDAnagrafica);
    void elimina(int IDAnagrafica);

    Giro &m_giro;
    const RigaAnagrafica m_anagrafica;
    const RigheDipendenti m_dipendenti;
    qsizetype m_totale = 0;
    qsizetype m_visti = 0;
    int m_attivi = 0;
    QString m_etichetta;
    QString m_anomalie;
};

bool Pubblicazione::pubblicaSegnati()
{
    QVariantList chiavi;
    for (const Riga &riga :
         m_giro.db.righe(u"SELECT cd_matr FROM ragioniere WHERE fl_web "
                         "AND (cd_stato_attuale <> '' OR cd_stato_elenco <> '') ORDER BY ds_cognome, ds_nome"_s))
        chiavi << riga.intero(0);
    m_totale = chiavi.size();
    for (qsizetype primo = 0; primo < m_totale; primo += iscrittiPerLotto) {
        if (!pubblicaLotto(chiavi.mid(primo, iscrittiPerLotto)))
            return false;
    }
    return !m_giro.spettatore.interrotto();
}

bool Pubblicazione::pubblicaLotto(const QVariantList &chiavi)
{
    SegniWeb segni(m_giro.db, u"C", chiavi);
    bool avanti = true;
    try {
        for (auto chiave = chiavi.begin(); avanti && chiave != chiavi.end(); ++chiave) {
            ++m_visti;
            const std::optional<Record> iscritto = m_anagrafica.leggi(chiave->toInt()); // unless deleted meanwhile
            if (iscritto && tratta(*iscritto))
                segni.pubblicato(chiave->toInt());
            avanti = !m_giro.spettatore.interrotto();
        }
    } catch (const Errore &) {
        segni.chiudi(); // those before him are done
        throw;
    }
    segni.chiudi();
    return avanti;
}

// Nothing for one who has no place on the service. Of those who were cancelled, the struck off stay there as such.
std::optional<Valori> Pubblicazione::posizione(const Record &iscritto) const
{
    if (inStato(iscritto, u"IS") || inStato(iscritto, u"SO"))
        return Valori{{u"flgRadiato"_s, false}, {u"DataCancellazione"_s, QVariant()}};
    if (!inStato(iscritto, u"CA"))
        return std::nullopt;
    const auto ultima =
        m_giro.db.primaRiga(u"SELECT cd_mot_evento_al, dt_evento_al FROM stato_attuale WHERE cd_matr = ? "
                            "AND cd_tip_evento_al = 'CA' AND fl_iscritto_elenco = ? ORDER BY dt_evento_al DESC"_s,
                            iscritto.intero(u"cd_matr"), iscritto.testo(u"cd_stato_attuale") != u"CA");
    if (!ultima || ultima->testo(0) != u"RA")
        return std::nullopt;
    return Valori{{u"flgRadiato"_s, true}, {u"DataCancellazione"_s, ultima->data(1)}};
}

std::optional<Pubblicazione::Remoto> Pubblicazione::cerca(const Record &iscritto) const
{
    const auto righe = m_giro.cnn.tutte(
        u"SELECT a.IDAnagrafica, (SELECT COUNT(*) FROM Password p WHERE p.IDAnagrafica = a.IDAnagrafica) "
        "FROM Anagrafica a WHERE a.CodCliente = ? AND a.CdMatr = ?"_s,
        m_giro.CodCliente, iscritto.intero(u"cd_matr"));
    esigi(righe.size() <= 1, u"Si è verificato un errore durante l'esportazione su Sorvane:\r\nL'iscritto "_s
                                 + nominativo(iscritto) + u" è stato trovato più volte!"_s);
    return righe.empty() ? std::nullopt : std::optional(Remoto{righe.front().intero(0), righe.front().vero(1)});
}

// True when the service has him as the register does.
bool Pubblicazione::tratta(const Record &iscritto)
{
    const std::optional<Valori> stato = posizione(iscritto);
    m_attivi += stato.has_value();
    m_etichetta = passo(u"Esportazione Anagrafiche"_s, m_visti, m_totale)
                  + u" [%1]\nAnagrafiche attive: %2"_s.arg(nominativo(iscritto), QString::number(m_attivi));
    m_giro.spettatore.esportazione(m_etichetta);

    const std::optional<Remoto> remoto = cerca(iscritto);
    if (!stato) {
        if (remoto)
            elimina(remoto->IDAnagrafica);
        return true;
    }
    const std::optional<int> IDAnagrafica = scrivi(iscritto, remoto, *stato);
    if (!IDAnagrafica) {
        m_giro.sessione.dialogo.mostra(
            u"Attenzione, l'anagrafica non può essere pubblicata in quanto è stata aggiornata "
            "dall'iscritto su Sorvane durante la pubblicazione: "_s
                + conCodiceFiscale(iscritto),
            Icona::Avviso);
        return false;
    }
    if (m_giro.opzioni.FlFoto && m_giro.richiesta.conFoto)
        m_giro.pubblicaFoto(u"C"_s, iscritto.intero(u"cd_matr"), *IDAnagrafica, {});
    return !m_giro.opzioni.FlQuote || pubblicaQuote(iscritto, *IDAnagrafica);
}

// In one transaction, so that he never finds himself half written. Nothing when he has changed his data meanwhile.
std::optional<int> Pubblicazione::scrivi(const Record &iscritto, std::optional<Remoto> remoto, const Valori &stato)
{
    Valori valori = con(m_anagrafica.valori(iscritto), stato);
    const RigheDipendenti::Lette dipendenti = m_dipendenti.leggi(iscritto);
    if (!dipendenti.indirizzoPredefinito.isEmpty())
        valori.insert(u"CodTipoIndirizzoPredefinito"_s, dipendenti.indirizzoPredefinito);
    valori.insert({{u"CodCliente"_s, m_giro.CodCliente},
                   {u"flgModificato"_s, false},
                   {u"flgModifichePendenti"_s, false},
                   {u"ElaborazioneAlbo"_s, m_giro.ElaborazioneAlbo}});
    const bool nuovo = !remoto;
    valori.insert(nuovo ? firmaInserimento(m_giro.sessione) : firmaModifica(m_giro.sessione));

    Transazione transazione(m_giro.cnn);
    if (nuovo) {
        m_giro.cnn.inserisci(u"Anagrafica"_s, valori);
        remoto = cerca(iscritto).value();
        esigi(!remoto->conPassword,
              u"Attenzione, nuova anagrafica con Password già inserita: "_s + conCodiceFiscale(iscritto));
    } else if (m_giro.cnn.aggiorna(u"Anagrafica"_s, valori,
                                   {u"IDAnagrafica = ? AND flgModificato = 0"_s, {remoto->IDAnagrafica}})
               == 0) {
        return std::nullopt;
    }
    if (!remoto->conPassword)
        creaPrimaPassword(m_giro.sessione, m_giro.servizio, remoto->IDAnagrafica);
    m_dipendenti.scrivi(dipendenti, remoto->IDAnagrafica, nuovo);
    transazione.conferma();
    return remoto->IDAnagrafica;
}

bool Pubblicazione::pubblicaQuote(const Record &iscritto, int IDAnagrafica)
{
    try {
        const QString avvisi = PubblicaQuote(m_giro, u"C"_s, iscritto.intero(u"cd_matr"), IDAnagrafica);
        if (!avvisi.isEmpty())
            m_anomalie += conCodiceFiscale(iscritto) + u"\r\n"_s + avvisi;
        return true;
    } catch (const ErroreDatabase &errore) {
        segnalaErrore(m_giro.sessione.dialogo, errore, u"Quote di "_s + conCodiceFiscale(iscritto));
        return false;
    }
}

void Pubblicazione::elimina(int IDAnagrafica)
{
    m_giro.oInterrompi([&] { EliminaAnagraficaRemota(m_giro.servizio, IDAnagrafica); });
    if (m_giro.opzioni.FlFoto && m_giro.foto)
        m_giro.foto->EliminaFotoRemota(IDAnagrafica, {});
}

void Pubblicazione::riferisci()
{
    m_giro.conta(m_attivi, u" anagrafiche pubblicate"_s);
    const QString testo = u"ANOMALIE RISCONTRATE NELLA PUBBLICAZIONE DEGLI ESTRATTI CONTO\r\n"_s + m_anomalie;
    if (!m_anomalie.isEmpty() && !m_giro.spettatore.mostraAnomalie(testo))
        m_giro.sessione.dialogo.mostra(testo, Icona::Avviso);
}

// The rows that a whole publication has not reached.
void Pubblicazione::controllaCongruenza()
{
    m_giro.spettatore.esportazione(m_etichetta + u"\nControllo di congruenza sulle anagrafiche ..."_s);
    for (const Record &riga :
         m_giro.cnn.tutte(u"SELECT IDAnagrafica, CdMatr, CodiceFiscale FROM Anagrafica WHERE CodCliente = ? "
                          "AND (ElaborazioneAlbo IS NULL OR ElaborazioneAlbo <> ?)"_s,
                          m_giro.CodCliente, m_giro.ElaborazioneAlbo)) {
        const std::optional<Record> iscritto = m_anagrafica.leggi(riga.intero(1));
        if (iscritto && posizione(*iscritto)) {
            m_giro.sessione.dialogo.mostra(
                u"Attenzione, anagrafica non aggiornata su Sorvane: "_s + conCodiceFiscale(*iscritto), Icona::Avviso);
            continue;
        }
        ScriviLogEvento(m_giro.sessione, m_giro.servizio, EsitoEvento::Eliminazione, riga.intero(0),
                        u"Eliminata anagrafica non trovata su Ravi: "_s + riga.testo(2));
        EliminaAnagraficaRemota(m_giro.servizio, riga.intero(0));
    }
}

} // namespace

bool pubblicaIscritti(Giro &giro)
{
    Pubblicazione pubblicazione(giro);
    const bool completata = pubblicazione.pubblicaSegnati();
    pubblicazione.riferisci();
    if (!giro.richiesta.tutte)
        return completata;
    if (completata)
        pubblicazione.controllaCongruenza();
    giro.spettatore.esportazione(u"Eliminazione tabelle non utilizzate ..."_s);
    return completata;
}

} // namespace Sorvane
