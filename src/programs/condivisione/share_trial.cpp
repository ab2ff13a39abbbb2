#include "programs/condivisione/share_trial.h"

#include "platform/database/database.h"
#include "platform/values/files.h"
#include "platform/values/refusal.h"

#include <QDeadlineTimer>
#include <QThread>
#include <QUuid>

namespace {

constexpr int postazioni = 2;
const QString pronta = u".pronta"_s;
const QString cercata = u".cercata"_s;
const QString fatta = u".fatta"_s;
const QString tarda = u".tarda"_s;
const QString finita = u".finita"_s;

// What an earlier trial has left, by the file server's clock.
void togliResti(const QDir &cartella, const QString &mia)
{
    const QDateTime adesso = QFileInfo(mia).lastModified();
    for (const QFileInfo &file : cartella.entryInfoList(QDir::Files)) {
        if (file.lastModified() < adesso.addSecs(-600))
            QFile::remove(file.filePath());
    }
}

void aspetta(const QDir &cartella, const QString &segno, std::chrono::seconds pazienza)
{
    for (const QDeadlineTimer scadenza(pazienza);; QThread::msleep(100)) {
        const qsizetype quante = cartella.entryList({u'*' + segno}, QDir::Files).size();
        esigi(quante <= postazioni, u"La prova si fa con due postazioni soltanto. Riprovare tra dieci minuti."_s);
        if (quante == postazioni)
            return;
        esigi(!scadenza.hasExpired(), u"L'altra postazione non risponde: avviare lo stesso comando su due postazioni, "
                                      "con la stessa cartella."_s);
    }
}

// The engine asks for the journal that a killed program has left by its name, and a workstation may go on believing
// that there is none. Each looks for a file in vain, the other makes it. Folders that are listed or written in
// meanwhile would show more than the engine gets to see: the signs stand elsewhere.
bool vedeSubito(const QDir &prova, const QString &io, std::chrono::seconds pazienza)
{
    const auto giornale = [&prova](const QString &chi) { return prova.filePath(u"cerca/%1/giornale"_s.arg(chi)); };
    const auto segna = [&](const QString &segno) {
        scriviFile(prova.filePath(io + segno), {});
        aspetta(prova, segno, pazienza);
    };
    creaCartella(QFileInfo(giornale(io)).path());
    std::ignore = QFileInfo::exists(giornale(io));
    segna(cercata);
    for (const QString &segno : prova.entryList({u'*' + pronta}, QDir::Files)) {
        if (const QString altra = segno.chopped(pronta.size()); altra != io)
            scriviFile(giornale(altra), {});
    }
    segna(fatta);
    const QDeadlineTimer scadenza(ProvaCondivisione::ritardoMassimo);
    while (!QFileInfo::exists(giornale(io)) && !scadenza.hasExpired())
        QThread::msleep(50);
    return QFileInfo::exists(giornale(io));
}

// Over one connection, which remembers what it has read, like that of the office program.
void conta(const QString &contatore)
{
    Database db(contatore, Database::CreaSeManca);
    for (int passo = 0; passo < ProvaCondivisione::passi; ++passo) {
        Transazione transazione(db);
        db.esegui(u"CREATE TABLE IF NOT EXISTS contatore (passi INTEGER)"_s);
        const int fatti = db.valore(u"SELECT passi FROM contatore"_s).toInt();
        db.esegui(u"DELETE FROM contatore"_s);
        db.esegui(u"INSERT INTO contatore VALUES (?)"_s, fatti + 1);
        transazione.conferma();
    }
}

} // namespace

ProvaCondivisione provaCondivisione(const QString &cartella, std::chrono::seconds pazienza)
{
    const QDir prova(cartella + u"/ProvaCondivisione"_s);
    creaCartella(prova.path());
    const QString contatore = prova.filePath(u"contatore.db"_s);
    const QString mia = prova.filePath(QUuid::createUuid().toString(QUuid::Id128));
    scriviFile(mia + pronta, {});
    const auto pulisci = qScopeGuard([&] {
        QFile::remove(mia + pronta);
        if (prova.entryList({u'*' + pronta}, QDir::Files).isEmpty())
            QDir(prova).removeRecursively();
    });
    togliResti(prova, mia + pronta);
    aspetta(prova, pronta, pazienza);

    ProvaCondivisione esito;
    if (!vedeSubito(prova, QFileInfo(mia).fileName(), pazienza))
        scriviFile(mia + tarda, {});
    try {
        conta(contatore);
    } catch (const ErroreDatabase &) {
        esito.danneggiato = true;
    }
    scriviFile(mia + finita, {});
    aspetta(prova, finita, pazienza);
    esito.tardiva = !prova.entryList({u'*' + tarda}, QDir::Files).isEmpty();
    try {
        esito.persi = postazioni * ProvaCondivisione::passi
                      - Database(contatore).valore(u"SELECT passi FROM contatore"_s).toInt();
    } catch (const ErroreDatabase &) {
        esito.danneggiato = true;
    }
    return esito;
}
