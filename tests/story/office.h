#pragma once

#include "core/open_register.h"
#include "protocol/prints/preservation_server.h"
#include "support/driver.h"
#include "support/mail_server.h"
#include "support/scripted_dialogue.h"

using Azioni = std::function<void(Pilota &)>;

// An order's office with one desk: its folder, the servers that it speaks to, and the program while it runs.
class Ufficio
{
public:
    using Luogo = Pilota::Nome::Luogo;
    static inline const QString edizione = u"TESSAVORNE"_s;
    static inline const QString password = u"prima-di-tutto"_s;

    Ufficio();
    ~Ufficio();

    QString percorso(const QString &nome) const { return m_cartella.filePath(nome); }
    QString registro() const { return percorso(u"Db/Kestrova.mdb"_s); }

    // The program is started anew on that morning, and the administrator logs in. The very first time it asks for his
    // password before that, and for the order's data afterwards.
    void ilGiorno(QStringView giorno, const Azioni &primaPassword = {}, const Azioni &datiDellEnte = {});
    void chiude();
    Sessione &sessione() { return m_registro->sessione(); }

    // Chooses an entry of the main window, works the window that it opens, and closes that.
    void apre(const Pilota::Nome &voce, const Pilota::Nome &finestra, const Azioni &azioni);
    void conferma(Pilota &finestra, const Pilota::Nome &pulsante, int domande = 1); // presses, and says yes
    // All that the program has said since the last time: some words of each message. Anything else ends the story.
    void legge(std::initializer_list<QStringView> attesi, Luogo dove = Luogo::current());

    QString dati(const QString &sql); // "ROSSI;12 | VERDI;Null"
    QString documento(); // the words of the one letter that has been opened since the last time

    DialogoProva dialogo;
    std::optional<ServerSmtp> pec;
    std::optional<ServerConservazione> conservazione;

private:
    const QTemporaryDir m_cartella;
    std::unique_ptr<RegistroAperto> m_registro;
    std::optional<Pilota> m_principale;
};

#define CONTIENE(testo, parte)                              \
    do {                                                    \
        const QString tutto = QString(testo).simplified();  \
        QVERIFY2(tutto.contains(parte), qPrintable(tutto)); \
    } while (false)
