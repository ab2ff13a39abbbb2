#pragma once

#include "core/report_error.h"
#include "exchange/online/publish/run.h"
#include "support/test_online_service.h"
#include "support/test_register.h"

// An office with its online service. It watches its own runs.
class Ufficio : public RegistroProva, public Sorvane::Spettatore
{
public:
    explicit Ufficio(const QString &opzioni = {}, const QString &edizione = u"TESSAVORNE"_s)
        : RegistroProva(edizione), web(sessione, opzioni)
    {
    }

    // One who waits to be published.
    int segnato(const QString &cognome, QVariantMap altro = {})
    {
        altro.insert({{u"fl_web"_s, true}, {u"cd_fiscale"_s, u"CF"_s + cognome}});
        return iscritto(cognome, u"ADA"_s, altro);
    }
    // Both return what the user is told.
    QStringList sincronizza() { return esegui(false); }
    QStringList pubblicaTutti() { return esegui(true); }
    QStringList leggi(const QString &sql) { return righeInChiaro(db, sql); }
    QStringList segnati() { return leggi(u"SELECT ds_cognome, fl_web FROM ragioniere WHERE fl_web ORDER BY 1"_s); }

    // Happens once, when the run shows that text.
    void quandoMostra(const QString &testo, std::function<void()> azione) { m_atteso = {testo, std::move(azione)}; }
    void esportazione(const QString &testo) override
    {
        if (m_atteso.second && testo.contains(m_atteso.first))
            std::exchange(m_atteso.second, {})();
    }
    bool interrotto() override { return fermato; }

    const SorvaneProva web;
    Sorvane::Estensioni estensioni;
    bool fermato = false;

private:
    QStringList esegui(bool tutte)
    {
        fermato = false;
        try {
            const Sorvane::Opzioni opzioni = Sorvane::LeggiOpzioni(Sorvane::clsSorvane(sessione), dialogo);
            Sorvane::Sincronizzazione(sessione, {.opzioni = opzioni, .tutte = tutte, .estensioni = estensioni}, *this);
        } catch (const Errore &errore) {
            segnalaErrore(dialogo, errore, {});
        }
        return dialogo.detti();
    }

    std::pair<QString, std::function<void()>> m_atteso;
};

// The list of those who stay as they were: "ROSSI ADA - CFROSSI: motivo".
inline QStringList lasciati(const QStringList &righe)
{
    return {u"NON AGGIORNATI, DA CORREGGERE\r\n"_s + righe.join(u"\r\n"_s) + u"\r\n"_s};
}

inline QStringList completato(const QString &riepilogo = {})
{
    return {u"Aggiornamento completato!\r\n"_s + riepilogo + (riepilogo.isEmpty() ? u""_s : u"\r\n"_s)};
}
