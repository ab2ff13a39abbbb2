// One desk of an office, and what is done there: each deed goes through the functions that the program's own windows
// call, and is written into the notebook when the program says that it is done.
#pragma once

#include "core/open_register.h"
#include "interlude.h"
#include "notebook.h"
#include "support/engine_failure.h"
#include "support/scripted_dialogue.h"
#include "support/test_online_service.h"

namespace Protocollo {
struct Voce;
}

namespace Anni {

// Says yes to everything and remembers what was said.
struct Segretaria : DialogoProva
{
    QStringList detto;
    void mostra(const QString &testo, Icona, const QString &) override { detto << testo.simplified(); }
    Risposta domanda(const QString &testo, const QString &, std::initializer_list<Risposta> risposte, Icona,
                     std::optional<Risposta>) override
    {
        detto << u"? "_s + testo.simplified();
        return *risposte.begin();
    }
    // After a restore the lost entries get their numbers again, unless the protocol is to go on from this one.
    int prossimoScritto = 0;
    std::optional<QString> chiediTesto(const QString &testo, const QString &titolo, const QString &proposta) override;
};

// What a deed ends with when the story around it is gone: it is passed over.
struct Saltato
{
};

class Ufficio
{
public:
    // The words of the command line that say how this office works: online, second, protocol, receipts, ahead.
    Ufficio(const QString &edizione, const QStringList &usi);
    bool usa(QStringView uso) const { return m_usi.contains(uso); }

    // Returns the refusal; empty when the deed is done. Throws Saltato. With fails=N the engine fails at its Nth write:
    // the register must then be as it was, and the deed is done again. With meanwhile=N it is done at another desk in
    // the middle of the next one, before its Nth statement.
    QString compi(const Fatto &fatto);
    int scritture(const QString &cosa) const { return m_scritture.value(cosa); } // of the last such deed; 0: unknown
    void mattina(QDate giorno); // what the scheduled tasks do while nobody is there

    // What the online service shows of each person, as one number, by class and key.
    using Chi = std::pair<QString, int>;
    std::map<Chi, size_t> pubblicato() const;
    // Whoever looks different from then and isn't marked for publication.
    std::vector<Chi> nonSegnati(const std::map<Chi, size_t> &prima) const;
    void togliSegni();
    void strano(const Fatto &fatto, const QString &cosa)
    {
        guasti.push_back({fatto.cosa, fatto.chi, fatto.riga() + u" -> "_s + cosa});
    }
    QString sigla(int chiave, const QString &classe = u"C"_s) const;

    std::optional<SorvaneProva> inLinea; // since the first publication
private:
    const std::shared_ptr<Taccuino> m_taccuino; // the desks have one

public:
    Taccuino &taccuino;
    Segretaria segretaria;
    Guasti guasti; // that a deed itself has shown

private:
    const QStringList m_usi;
    const QTemporaryDir m_cartella;
    std::unique_ptr<RegistroAperto> m_aperto;

public:
    Sessione &sessione;
    Database &db;
    QDate oggi;

private:
    // Another desk on the same register.
    explicit Ufficio(const Ufficio &primo);
    void siede(const QString &utente);
    void allAltraScrivania(); // what waits for it

    std::optional<Fatto> m_frattanto;
    std::unique_ptr<Ufficio> m_altraScrivania;
    std::optional<Cedimento> m_cedimento;
    Taccuino m_finQui;
    QMap<QString, int> m_scritture;

    // A copy of the register with its folders, and what was done since.
    struct Copia
    {
        QTemporaryDir cartella;
        Taccuino taccuino;
        bool inLinea = false;
        Storia poi = {};
    };
    // What the lost days have left outside.
    struct Tracce
    {
        std::vector<Scritto> scritti; // letters that bear their number
        QByteArray esiti = {}; // the bank's answer to the orders of then
    };
    std::unique_ptr<Copia> m_copia;
    int m_rimessi = 0;
    int m_daDigitare = 0; // the number of a lost entry, where the protocol has gone on after it
    QStringList m_daRiscaricare; // whose change the online service has for us, by tax code
    std::map<QString, int> m_inLinea; // the online service's rows of then, by tax code
    using Azione = void (Ufficio::*)(const Fatto &);
    static const QMap<QString, Azione> &azioni();

    void esegui(const Fatto &fatto, Azione azione);
    // False when the deed was done before the engine could fail.
    bool cede(const Fatto &fatto, Azione azione);
    void poi(); // the user's next action begins: what the deed has written so far stays, in the notebook too
    Persona &conosciuta(const Fatto &fatto);
    Persona &nuovaPersona(const QString &sigla);
    void calcolaCodice(Persona &persona) const;
    void correggiCodice(Persona &persona);
    QVariantMap presentata(const Fatto &fatto, const QString &motivo = {}) const;
    QString sezione(const Persona &persona) const;
    qint64 rigaDomanda(const Persona &persona) const;
    Record ultimoEvento(const Persona &persona, const QString &quale) const;

    // Members
    void presentaDomanda(const Fatto &fatto);
    void decidi(const Fatto &fatto);
    void cancella(const Fatto &fatto);
    void reiscrivi(const Fatto &fatto);
    void passa(const Fatto &fatto);
    void ritira(const Fatto &fatto);
    void sospendi(const Fatto &fatto);
    void riprendi(const Fatto &fatto);
    void annulla(const Fatto &fatto);
    void annullaSospensione(const Fatto &fatto);
    void rinomina(const Fatto &fatto);
    void trasloca(const Fatto &fatto);
    void eleggi(const Fatto &fatto);
    void pec(const Fatto &fatto);
    void informaIndice(const Fatto &fatto);
    void informaMinistero(const Fatto &fatto);
    void pubblica(const Fatto &fatto);
    QString sincronizza(const Fatto &fatto, bool tutte); // returns what was said
    std::map<QString, QStringList> mostrato() const;
    void confrontaConTutti(const Fatto &fatto);
    void cambiaInLinea(const Fatto &fatto);
    void rivediInLinea(const Fatto &fatto);
    // Trainees
    void presentaPraticante(const Fatto &fatto);
    void decidiPraticante(const Fatto &fatto);
    void iniziaPratica(const Fatto &fatto);
    void cambiaProfessionista(const Fatto &fatto);
    void interrompiPratica(const Fatto &fatto);
    void riprendiPratica(const Fatto &fatto);
    void attesta(const Fatto &fatto);
    void finisciPratica(const Fatto &fatto);
    void esamina(const Fatto &fatto);
    void cancellaPraticante(const Fatto &fatto);
    // Fees
    void emettiAnnuali(const Fatto &fatto);
    void quoteDeiNuovi(const Fatto &fatto);
    void versa(const Fatto &fatto);
    void cambiaPagamento(const Fatto &fatto);
    void togliPagamento(const Fatto &fatto);
    void rendi(const Fatto &fatto);
    void abbuona(const Fatto &fatto);
    void riscuotiElenco(const Fatto &fatto);
    void annotaPagamenti(qint64 prima, QDate giorno); // those after that key
    void emettiMore(const Fatto &fatto);
    void sollecita(const Fatto &fatto);
    void leggiBanca(const Fatto &fatto);
    void leggiFlusso(const Fatto &fatto);
    void addebita(const Fatto &fatto);
    void togliAddebito(const Fatto &fatto);
    void ritiraEmissione(const Fatto &fatto);
    // Groups, practices and companies, discipline
    void fonda(const Fatto &fatto);
    void associa(const Fatto &fatto);
    void dissocia(const Fatto &fatto);
    void eventoStp(const Fatto &fatto);
    void apriProcedimento(const Fatto &fatto);
    void chiudiProcedimento(const Fatto &fatto);
    // Corrections of what was entered wrongly
    void correggiData(const Fatto &fatto);
    void correggiNumero(const Fatto &fatto);
    void annullaPraticante(const Fatto &fatto);
    // Protocol
    void protocolla(const Fatto &fatto);
    void correggiScritto(const Fatto &fatto);
    void annullaScritto(const Fatto &fatto);
    void registriGiornalieri(const Fatto &fatto);
    void iniziaScritto(const Fatto &fatto);
    void finisciScritto(const Fatto &fatto);
    void annotaScritto(const Fatto &fatto);
    void eliminaScritto(const Fatto &fatto);
    void recuperaScritti(const Fatto &fatto);

    // A register that was put back
    void copia(const Fatto &fatto);
    void rimetti(const Fatto &fatto);
    void proseguiProtocollo(const Taccuino &perduto, const std::function<void(const Fatto &)> &compiuto);
    bool inAttesa(const QString &codiceFiscale);
    Tracce lasciaTracce();
    void archivia();
    void confronta(const Fatto &fatto, const Tracce &tracce);
    void confrontaInLinea(const Fatto &fatto);

    Protocollo::Voce lettera(const Fatto &fatto);
    void registraLettera(const Fatto &fatto, Protocollo::Voce voce);
    Scritto &scritto(const Fatto &fatto);
};

} // namespace Anni
