#include "benchmark.h"
#include "core/open_register.h"
#include "core/users.h"
#include "network.h"
#include "platform/values/waiting.h"
#include "quiet.h"
#include "sample/sample.h"
#include "ui/style.h"

#include <QDeadlineTimer>

#include <ctime>

namespace {

constexpr std::chrono::seconds durata{2};
constexpr double attesaAmmessa = 2; // seconds that a colleague waits to save

double millisecondi(const Banco::Lavoro &lavoro, const Banco::Regola &regola)
{
    if (regola.prima)
        regola.prima();
    QElapsedTimer orologio;
    orologio.start();
    const std::clock_t inizio = std::clock();
    lavoro();
    return regola.orologio ? double(orologio.nsecsElapsed()) / 1e6
                           : double(std::clock() - inizio) * 1000 / CLOCKS_PER_SEC;
}

// The best time of each; they take turns, so that a busy moment hits all alike.
std::vector<double> migliori(const std::vector<Banco::Lavoro> &lavori, const Banco::Regola &regola)
{
    std::vector<double> tempi(lavori.size(), HUGE_VAL);
    const QDeadlineTimer fine(durata);
    for (int volta = 0; volta < regola.volte && (volta < 2 || !fine.hasExpired()); ++volta) {
        for (size_t i = 0; i < lavori.size(); ++i)
            tempi[i] = std::min(tempi[i], millisecondi(lavori[i], regola));
    }
    return tempi;
}

void stampa(const QString &riga)
{
    QTextStream(stdout) << riga << Qt::endl;
}

// Made once and kept beside the program; delete the folder "grande" to have it made anew.
QString registroGrande(const Edizione &edizione)
{
    const QString percorso = QCoreApplication::applicationDirPath() + u"/grande/Db/Kestrova.mdb"_s;
    if (QFileInfo::exists(percorso))
        return percorso;
    QFileInfo(percorso).dir().mkpath(u"."_s);
    QElapsedTimer orologio;
    orologio.start();
    creaCampione(percorso, Cartelle::di({}).dati, edizione,
                 {.iscritti = 30000, .praticanti = 2000, .anniQuote = 10, .protocolli = 300000});
    Database(percorso).esegui(u"VACUUM"_s); // as every update leaves it
    stampa(u"Registro grande creato in %1 s"_s.arg(double(orologio.elapsed()) / 1000, 0, 'f', 1));
    return percorso;
}

// Those with one of the words in their name, or all when none is given; never those with a word that follows a minus.
bool voluta(const QString &nome, const QStringList &parole)
{
    std::optional<bool> nominata;
    for (const QString &parola : parole) {
        if (!parola.startsWith(u'-'))
            nominata = nominata.value_or(false) || nome.contains(parola, Qt::CaseInsensitive);
        else if (nome.contains(parola.mid(1), Qt::CaseInsensitive))
            return false;
    }
    return nominata.value_or(true);
}

} // namespace

std::map<QString, Misurazione::Esegui> &Misurazione::tutte()
{
    static std::map<QString, Esegui> tutte;
    return tutte;
}

void Banco::riferisci(const QString &risultato, const QString &obiettivo, bool mancato)
{
    m_riuscito = m_riuscito && !mancato;
    stampa(obiettivo.isEmpty()
               ? risultato
               : u"%1   obiettivo %2%3"_s.arg(risultato, obiettivo, mancato ? u", troppo"_s : QString()));
}

void Banco::svolgi(const QString &nome, void (*misurazione)(Banco &))
{
    QElapsedTimer orologio;
    orologio.start();
    try {
        misurazione(*this);
    } catch (const std::exception &errore) {
        riferisci(u"NON RIUSCITA: "_s + QString::fromUtf8(errore.what()), {}, true);
    }
    stampa(u"-- %1, in %2 s\n"_s.arg(nome).arg(orologio.elapsed() / 1000));
}

double Banco::attesaDelCollega(const Lavoro &lavoro, const Regola &regola, Database &registro)
{
    if (regola.prima)
        regola.prima();
    Rete::Collega collega(registro.percorso());
    Rete::rallenta(Rete::viaggio);
    const auto svelta = qScopeGuard([] { Rete::rallenta({}); });
    lavoro();
    annunciaAttesa(); // the user looks at the result
    return collega.attesaMassima().count();
}

void Banco::misura(const QString &nome, const Lavoro &lavoro, double millisecondiAmmessi, const Regola &regola)
{
    Database &registro = regola.registro ? *regola.registro : db;
    std::optional<qint64> operazioni;
    Regola contando = regola;
    contando.prima = [&] {
        if (regola.prima)
            regola.prima();
        if (!operazioni && !registro.inTransazione()) {
            annunciaAttesa(); // the window that is open waits for the user
            Rete::salvaUnCollega(registro.percorso());
        }
    };
    const auto conta = [&] {
        const qint64 prima = Rete::operazioni();
        lavoro();
        if (!operazioni && !registro.inTransazione())
            operazioni = Rete::operazioni() - prima;
    };
    const double tempo = migliori({conta}, contando).front();
    QString risultato = u"%1 %2 ms"_s.arg(nome, -50).arg(tempo, 9, 'f', 1);
    QStringList obiettivi;
    bool mancato = false;
    if (millisecondiAmmessi > 0) {
        obiettivi << u"%1 ms"_s.arg(millisecondiAmmessi);
        mancato = tempo > millisecondiAmmessi;
    }
    if (operazioni) {
        risultato += u" %1 operazioni"_s.arg(*operazioni, 7);
        if (regola.operazioni > 0) {
            obiettivi << u"%1 operazioni"_s.arg(regola.operazioni);
            mancato = mancato || *operazioni > regola.operazioni;
        }
        const std::chrono::duration<double, std::milli> viaggi = *operazioni * Rete::viaggio;
        if (!regola.daSolo && tempo + viaggi.count() > 1000) {
            const double attesa = attesaDelCollega(lavoro, regola, registro);
            risultato += std::isinf(attesa) ? u", un collega non riesce a salvare"_s
                                            : u", un collega aspetta %1 s"_s.arg(attesa, 0, 'f', 1);
            obiettivi << u"%1 s"_s.arg(attesaAmmessa);
            mancato = mancato || attesa > attesaAmmessa;
        }
    }
    riferisci(risultato, obiettivi.join(u", "_s), mancato);
}

void Banco::confronta(const QString &nome, const Lavoro &nostro, const Lavoro &nudo, double volteAmmesse,
                      const Regola &regola)
{
    const std::vector<double> tempi = migliori({nostro, nudo}, regola);
    const double volte = tempi[0] / tempi[1];
    riferisci(u"%1 %2 ms, motore %3 ms: %4 volte"_s.arg(nome, -50)
                  .arg(tempi[0], 9, 'f', 1)
                  .arg(tempi[1], 0, 'f', 1)
                  .arg(volte, 0, 'f', 2),
              u"%1 volte"_s.arg(volteAmmesse), volte > volteAmmesse);
}

int main(int argc, char **argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qInstallMessageHandler(senzaRumore);
    Rete::intercetta();
    QApplication app(argc, argv);
    const QStringList parole = QCoreApplication::arguments().mid(1);
    try {
        if (parole.value(0) == Rete::comeCollega) {
            Rete::Collega::lavora(parole.value(1));
            return 0;
        }
        stampa(
            u"ms: misurati, e su una macchina occupata di più. Operazioni sui file del registro, dopo che un collega "
            "ha salvato: contate, sempre le stesse. Attesa del collega: misurata, a %1 ms per operazione.\n"_s.arg(
                double(Rete::viaggio.count()) / 1000));
        const QString edizione = u"TESSAVORNE"_s;
        DialogoProva dialogo;
        dialogo.impostaAdesso(QDateTime::currentDateTime());
        const auto registro = RegistroAperto::apri(registroGrande(Edizione::trova(edizione)), edizione, dialogo);
        Sessione &sessione = registro->sessione();
        sessione.utente = {.codice = u"PROVA"_s, .livello = u"1"_s, .diritti = Utenti::dirittiDelRuolo(u"1"_s)};
        impostaStile(app, sessione.cartelle.dati);

        Banco banco(sessione, dialogo);
        for (const auto &[nome, esegui] : Misurazione::tutte()) {
            if (voluta(nome, parole))
                banco.svolgi(nome, esegui);
        }
        return banco.riuscito() ? 0 : 1;
    } catch (const std::exception &errore) {
        qCritical("%s", errore.what());
        return 2;
    }
}
