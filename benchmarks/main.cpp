#include "benchmark.h"
#include "core/session.h"
#include "sample/sample.h"

#include <ctime>

namespace {

constexpr int ripetizioni = 25;

// Time of our own processor, so that a busy machine measures the same.
double secondi(const Banco::Lavoro &lavoro)
{
    const std::clock_t inizio = std::clock();
    lavoro();
    return double(std::clock() - inizio) / CLOCKS_PER_SEC;
}

void stampa(const QString &riga)
{
    QTextStream(stdout) << riga << Qt::endl;
}

// Made once and kept beside the program; delete it to have it made anew.
QString registroGrande(const Edizione &edizione)
{
    const QString percorso = QCoreApplication::applicationDirPath() + u"/grande.mdb"_s;
    if (QFileInfo::exists(percorso))
        return percorso;
    QElapsedTimer orologio;
    orologio.start();
    creaCampione(percorso, Cartelle::di({}).dati, edizione,
                 {.iscritti = 30000, .praticanti = 2000, .anniQuote = 10, .protocolli = 300000});
    stampa(u"Registro grande creato in %1 s"_s.arg(double(orologio.elapsed()) / 1000, 0, 'f', 1));
    return percorso;
}

} // namespace

std::map<QString, Misurazione::Esegui> &Misurazione::tutte()
{
    static std::map<QString, Esegui> tutte;
    return tutte;
}

void Banco::misura(const QString &nome, const Lavoro &lavoro, double millisecondiAmmessi)
{
    double meglio = secondi(lavoro);
    for (int i = 1; i < ripetizioni; ++i)
        meglio = std::min(meglio, secondi(lavoro));
    const bool troppo = millisecondiAmmessi > 0 && meglio * 1000 > millisecondiAmmessi;
    m_riuscito = m_riuscito && !troppo;
    stampa(u"%1 %2 ms%3"_s.arg(nome, -50).arg(meglio * 1000, 9, 'f', 1).arg(troppo ? u", troppo"_s : QString()));
}

void Banco::confronta(const QString &nome, const Lavoro &nostro, const Lavoro &nudo, double volteAmmesse)
{
    double meglioNostro = secondi(nostro);
    double meglioNudo = secondi(nudo);
    for (int i = 1; i < ripetizioni; ++i) {
        meglioNostro = std::min(meglioNostro, secondi(nostro));
        meglioNudo = std::min(meglioNudo, secondi(nudo));
    }
    const double volte = meglioNostro / meglioNudo;
    m_riuscito = m_riuscito && volte <= volteAmmesse;
    stampa(u"%1 %2 ms, motore %3 ms: %4 volte%5"_s.arg(nome, -50)
               .arg(meglioNostro * 1000, 9, 'f', 1)
               .arg(meglioNudo * 1000, 0, 'f', 1)
               .arg(volte, 0, 'f', 2)
               .arg(volte <= volteAmmesse ? QString() : u", troppo"_s));
}

int main(int argc, char **argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication app(argc, argv);
    const QString parola = QCoreApplication::arguments().value(1);
    try {
        const Edizione &edizione = Edizione::trova(u"TESSAVORNE"_s);
        Database db(registroGrande(edizione));
        Banco banco(db, edizione);
        for (const auto &[nome, esegui] : Misurazione::tutte()) {
            if (nome.contains(parola, Qt::CaseInsensitive))
                esegui(banco);
        }
        return banco.riuscito() ? 0 : 1;
    } catch (const std::exception &errore) {
        qCritical("%s", errore.what());
        return 2;
    }
}
