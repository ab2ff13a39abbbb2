/*
 * Tests the locks with which workstations share a register: on a record, on a table and on the
 * whole file. They are rows in a second file beside the register, with a time that shows when the
 * holder was last seen. Two connections, and once a child process, play the workstations, and
 * several tests age or spoil that second file directly instead of waiting. The holder's next
 * Transazione is the moment when a lost lock is entered again or the work is refused.
 */
#include "child_process.h"
#include "platform/database/database.h"
#include "platform/database/locks.h"
#include "platform/database/presence.h"
#include "support/test_main.h"

#include <thread>

class TestBlocchi : public QObject
{
    Q_OBJECT

private slots:
    void ilFileHaIPermessiDelRegistro();
    void unFileRovinatoVieneRifatto();
    void unFileCheSparisceSempreNonFermaNessuno();
    void laManutenzioneVuoleTuttiFuori();
    void ilSecondoLeggeChiLoTiene();
    void muoreConIlSuoProgramma();
    void unaPostazioneScollegataLoPerde();
    void unaFinestraOccupataLoTiene();
};

namespace {

// The register as two workstations see it.
struct DuePostazioni
{
    // The order matters: the path needs the folder, anna creates the file, and ugo, without
    // CreaSeManca, needs it to be there.
    QTemporaryDir cartella;
    const QString percorso = cartella.filePath(u"Kestrova.mdb"_s);
    Database anna{percorso, Database::CreaSeManca};
    Database ugo{percorso};

    DuePostazioni()
    {
        anna.impostaPostazione({u"ANNA"_s, u"SEGRETERIA1"_s});
        ugo.impostaPostazione({u"UGO"_s, u"SEGRETERIA2"_s});
    }
    // The names that Ugo is told when he tries.
    QString provaUgo(int chiave = 12)
    {
        try {
            // Held only for the try and released on return, so asking leaves nothing behind for
            // the next call.
            const BloccoRecord blocco(ugo, u"ragioniere"_s, chiave);
            return u"libero"_s;
        } catch (const RecordInUso &errore) {
            return errore.utente + u' ' + errore.macchina;
        }
    }
};

} // namespace

void TestBlocchi::ilSecondoLeggeChiLoTiene()
{
    DuePostazioni due;
    {
        const BloccoRecord blocco(due.anna, u"ragioniere"_s, 12);
        const BloccoRecord ancora(due.anna, u"ragioniere"_s, 12); // further in, the same hand
        QCOMPARE(due.provaUgo(), u"ANNA SEGRETERIA1"_s);
        // Another key of the same table is free: the lock is on the record alone.
        QCOMPARE(due.provaUgo(13), u"libero"_s);
    }
    QCOMPARE(due.provaUgo(), u"libero"_s);

    const BloccoTabella numeri(due.anna, u"prot_rgp"_s);
    QVERIFY_THROWS_EXCEPTION(TabellaInUso, BloccoTabella(due.ugo, u"prot_rgp"_s));
}

void TestBlocchi::muoreConIlSuoProgramma()
{
    DuePostazioni due;
    Figlio figlio([&due](const Figlio &io) {
        // The child opens a connection of its own, because one of SQLite's must not be carried
        // across a fork.
        Database db(due.percorso);
        db.impostaPostazione({u"EVA"_s, u"SEGRETERIA3"_s});
        const BloccoRecord blocco(db, u"ragioniere"_s, 12);
        io.fermati();
    });
    // Without this wait ugo might try before EVA has her lock, and be told that the record is
    // free.
    figlio.aspettaCheSiFermi();
    QCOMPARE(due.provaUgo(), u"EVA SEGRETERIA3"_s);
    // Killed like this, the child runs no destructor. The lock has to be recognised as dead by
    // whoever asks next.
    figlio.uccidi();
    QCOMPARE(due.provaUgo(), u"libero"_s);
}

// On another machine only the silence tells. Whoever comes back after it must not write over the other's changes.
void TestBlocchi::unaPostazioneScollegataLoPerde()
{
    DuePostazioni due;
    due.anna.eseguiTutti(u"CREATE TABLE ragioniere (cd_matr INTEGER)"_s);
    const BloccoRecord blocco(due.anna, u"ragioniere"_s, 12);
    Database file(due.percorso + u".blocchi"_s);
    // Another system name makes anna look like a program on another machine, which cannot be asked
    // whether it still runs. At 15000 behind, her lock still stands and her transaction goes
    // through.
    file.esegui(u"UPDATE blocchi SET sistema = 'altrove', visto = visto - 15000"_s);
    QCOMPARE(due.provaUgo(), u"ANNA SEGRETERIA1"_s);
    Transazione(due.anna).conferma();

    // The two steps add up to 30000, and now the lock counts as abandoned.
    file.esegui(u"UPDATE blocchi SET visto = visto - 15000"_s);
    QCOMPARE(due.provaUgo(), u"libero"_s);
    // Her lock object still exists, but ugo has had the record in the meantime, so she must not
    // simply enter it again.
    QVERIFY_THROWS_EXCEPTION(ErroreDatabase, Transazione{due.anna});
}

void TestBlocchi::unaFinestraOccupataLoTiene()
{
    DuePostazioni due;
    const BloccoRecord blocco(due.anna, u"ragioniere"_s, 12);
    Database file(due.percorso + u".blocchi"_s);
    const auto visto = [&file] { return file.valore(u"SELECT visto FROM blocchi"_s).toLongLong(); };
    const qint64 prima = visto();
    // Waits up to 15 seconds and stops at the first change. This thread sleeps throughout, so the
    // renewal has to come from another one.
    for (int secondi = 0; secondi < 15 && visto() == prima; ++secondi)
        QThread::sleep(1); // no event is handled meanwhile
    QVERIFY(visto() > prima);
}

void TestBlocchi::ilFileHaIPermessiDelRegistro()
{
    DuePostazioni due;
    // Set before the lock is taken. A colleague of the group who could write the register but not
    // the file beside it would be unable to lock anything.
    QFile::setPermissions(due.percorso, QFile::ReadOwner | QFile::WriteOwner | QFile::ReadGroup | QFile::WriteGroup);
    const BloccoRecord blocco(due.anna, u"ragioniere"_s, 12);
    QCOMPARE(QFile::permissions(due.percorso + u".blocchi"_s), QFile::permissions(due.percorso));
}

void TestBlocchi::unFileRovinatoVieneRifatto()
{
    DuePostazioni due;
    const BloccoRecord blocco(due.anna, u"ragioniere"_s, 12);
    QFile file(due.percorso + u".blocchi"_s);
    for (const int da : {0, 16384, -1}) { // its head, its rows, all of it
        if (da < 0) {
            QVERIFY(file.remove());
        } else {
            QVERIFY(file.open(QIODevice::ReadWrite) && file.seek(da) && file.write(QByteArray(9000, 'x')) > 0);
            file.close();
        }
        // He asks for 13 and not for 12: his try has to get past the spoiled file, but must not
        // take the record that anna enters again next.
        QCOMPARE(due.provaUgo(13), u"libero"_s);
        Transazione(due.anna).conferma(); // she finds her lock gone and enters it again
        QCOMPARE(due.provaUgo(), u"ANNA SEGRETERIA1"_s);
    }
}

void TestBlocchi::unFileCheSparisceSempreNonFermaNessuno()
{
    DuePostazioni due;
    const BloccoRecord tenuto(due.anna, u"ragioniere"_s, 12);
    {
        std::atomic<int> giri = 0;
        // Once in each round, at any moment of it: a busy machine may take long for one.
        const std::jthread ladro([&giri, percorso = due.percorso](const std::stop_token &fine) {
            // One theft ahead of the rounds at most: with giri at 3, the file can have been
            // removed up to 4 times.
            for (int furti = 0; !fine.stop_requested(); QThread::usleep(200)) {
                if (furti <= giri && QFile::remove(percorso + u".blocchi"_s))
                    ++furti;
            }
        });
        // Each round has a new lock of ugo's and a transaction of anna's, and neither may throw
        // when the file vanishes between two of its steps.
        for (; giri < 100; ++giri) {
            const BloccoRecord suo(due.ugo, u"ragioniere"_s, 13);
            Transazione(due.anna).conferma();
        }
    }
    // The thread was stopped and joined at the end of its scope, so the lock that anna enters now
    // stays.
    Transazione(due.anna).conferma();
    QCOMPARE(due.provaUgo(), u"ANNA SEGRETERIA1"_s);
}

void TestBlocchi::laManutenzioneVuoleTuttiFuori()
{
    DuePostazioni due;
    {
        // Shared uses stand side by side, but a single one is enough to keep the exclusive use
        // out.
        const UsoCondiviso anna(due.anna);
        const UsoCondiviso ugo(due.ugo);
        QVERIFY_THROWS_EXCEPTION(DatabaseAperto, UsoEsclusivo{due.percorso});
    }
    {
        const UsoEsclusivo ripristino(due.percorso);
        // The exclusive use shuts out both kinds, even when the same program asks.
        QVERIFY_THROWS_EXCEPTION(DatabaseAperto, UsoCondiviso{due.anna});
        QVERIFY_THROWS_EXCEPTION(DatabaseAperto, UsoEsclusivo{due.percorso});
    }
    // Who slept through it must not write on into what may be another database.
    const UsoCondiviso anna(due.anna);
    // Made to look like a silent program on another machine, 30000 behind, anna no longer keeps
    // the exclusive use out.
    Database(due.percorso + u".blocchi"_s).esegui(u"UPDATE blocchi SET sistema = 'altrove', visto = visto - 30000"_s);
    // Taken and given back at once: even so short a use must cost anna her place, and her next
    // transaction is refused.
    UsoEsclusivo{due.percorso};
    QVERIFY_THROWS_EXCEPTION(ErroreDatabase, Transazione{due.anna});
}

PROVA(TestBlocchi)
#include "test_locks.moc"
