#include "core/register_put_back.h"

#include "core/setting_names.h"
#include "platform/database/long_wait.h"
#include "platform/values/files.h"
#include "platform/values/format.h"

#include <QUuid>

namespace {

// Whose keys are known outside. Not the persons': a trainee's is his number, and he gets it again.
const QStringList conChiaviFuori{u"quote_dovute"_s, u"quote_pagate"_s, u"documenti"_s};
constexpr qint64 lontano = 1'000'000; // more than any office gives between two copies

qint64 ultimaChiave(Database &db, const QString &registro, const QString &tabella)
{
    return db.valore(u"SELECT MAX(seq) FROM %1.sqlite_sequence WHERE name = ?"_s.arg(registro), tabella).toLongLong();
}

// False when they go on after it as it is.
bool prosegui(Database &db, const QString &tabella, qint64 dopo)
{
    if (dopo <= ultimaChiave(db, u"main"_s, tabella))
        return false;
    db.esegui(u"DELETE FROM main.sqlite_sequence WHERE name = ?"_s, tabella);
    db.esegui(u"INSERT INTO main.sqlite_sequence (name, seq) VALUES (?, ?)"_s, tabella, dopo);
    return true;
}

void scrivi(Database &db, QStringView nome, const QVariant &valore, const QVariant &note = {})
{
    db.esegui(u"INSERT OR REPLACE INTO main.VekGenerali (Nome, Valore, note) VALUES (?, ?, ?)"_s, nome.toString(),
              valore, note);
}

// Each desk leaves its marks under a name of its own. Without one stands when the register came back last, if ever; its
// note is the name of the register itself.
const QString visto = Impostazioni::RegistroVisto.toString();

QString nomeRegistro(Database &db)
{
    return db.valore(u"SELECT note FROM main.VekGenerali WHERE Nome = ?"_s, visto).toString();
}

void nominaRegistro(Database &db, qint64 tornato)
{
    const QString nome = nomeRegistro(db);
    scrivi(db, visto, tornato, nome.isEmpty() ? QUuid::createUuid().toString(QUuid::Id128) : nome);
}

qint64 tornato(Database &db, const QString &registro)
{
    return db.valore(u"SELECT Valore FROM %1.VekGenerali WHERE Nome = ?"_s.arg(registro), visto).toLongLong();
}

qint64 ultimoSegno(Database &db, const QString &registro = u"main"_s)
{
    return db
        .valore(u"SELECT MAX(CAST(Valore AS INTEGER)) FROM %1.VekGenerali WHERE Nome GLOB ? || '*'"_s.arg(registro),
                visto)
        .toLongLong();
}

// What somebody is to be told. The last mark is the copy's day, as near as one can say.
void preparaAvviso(Database &db, qint64 copia)
{
    const QDate giorno = copia > 0 ? QDateTime::fromSecsSinceEpoch(copia).date() : QDate();
    scrivi(db, Impostazioni::RegistroRimesso, giorno.toString(Qt::ISODate));
}

// Nobody can say what was given: each sequence that goes on asks for itself.
void annotaAllaCieca(Database &db, qint64 adesso)
{
    preparaAvviso(db, ultimoSegno(db));
    scrivi(db, Impostazioni::SorvaneDopoRipristino, u"1"_s);
    const int anno = QDateTime::fromSecsSinceEpoch(adesso).date().year();
    for (const int quale : {anno - 1, anno}) {
        for (const QString &tipo : {u"IN"_s, u"OUT"_s, u"INT"_s})
            scrivi(db, u"%1 %2/0/%3?"_s.arg(Impostazioni::ProtocolloRipristino).arg(quale).arg(tipo), {});
    }
    for (const QString &tabella : conChiaviFuori)
        prosegui(db, tabella, ultimaChiave(db, u"main"_s, tabella) + lontano);
}

// The last numbers of the register that is attached as "sostituito", and those that it lacked itself. False when the
// copy has all of its own.
bool annotaNumeri(Database &copia)
{
    const QString nome = Impostazioni::ProtocolloRipristino.toString();
    const QString ancheSeGiaPersi = u" ON CONFLICT (Nome) DO UPDATE SET note = NULL, "
                                    "Valore = MAX(CAST(Valore AS INTEGER), CAST(excluded.Valore AS INTEGER))"_s;
    copia.esegui(u"INSERT INTO VekGenerali (Nome, Valore) "
                 "SELECT Nome, MAX(CAST(Valore AS INTEGER), COALESCE(CAST(note AS INTEGER) - 1, 0)) "
                 "FROM sostituito.VekGenerali WHERE Nome GLOB ? || ' *'"_s
                     + ancheSeGiaPersi,
                 nome);
    return copia.esegui(u"INSERT INTO VekGenerali (Nome, Valore) "
                        "WITH dati AS (SELECT 1 AS prima, anno, mese, tipo, id_prot FROM sostituito.prot_registrazione "
                        "UNION ALL SELECT 1, anno, mese, 'INT', id_prot FROM sostituito.prot_interno "
                        "UNION ALL SELECT 0, anno, mese, tipo, id_prot FROM main.prot_registrazione "
                        "UNION ALL SELECT 0, anno, mese, 'INT', id_prot FROM main.prot_interno) "
                        "SELECT ? || ' ' || anno || '/' || mese || '/' || tipo, MAX(id_prot * prima) FROM dati "
                        "GROUP BY anno, mese, tipo HAVING MAX(id_prot * prima) > MAX(id_prot * (1 - prima))"_s
                            + ancheSeGiaPersi,
                        nome)
           > 0;
}

void annotaDa(Database &copia, const QString &sostituito)
{
    copia.allega(u"sostituito"_s, sostituito);
    const qint64 diAllora = ultimoSegno(copia), ultimo = ultimoSegno(copia, u"sostituito"_s);
    // After a wrong copy comes the register that it had replaced: nothing is missing but numbers given meanwhile.
    constexpr qint64 presto = 4 * 3600;
    const bool ripensato = tornato(copia, u"main"_s) < diAllora && diAllora == tornato(copia, u"sostituito"_s)
                           && ultimo - diAllora < presto;
    bool mancaQualcosa = ultimo > diAllora && !ripensato;
    mancaQualcosa |= annotaNumeri(copia);
    for (const QString &tabella : conChiaviFuori)
        mancaQualcosa |= prosegui(copia, tabella, ultimaChiave(copia, u"sostituito"_s, tabella));
    // With its name and last mark nobody takes the copy for an older register once more.
    copia.esegui(u"INSERT OR REPLACE INTO VekGenerali (Nome, Valore, note) SELECT Nome, ?, note "
                 "FROM sostituito.VekGenerali WHERE Nome = ?"_s,
                 std::max(diAllora, ultimo), visto);
    scrivi(copia, Impostazioni::SorvaneDopoRipristino, u"1"_s);
    if (mancaQualcosa)
        preparaAvviso(copia, diAllora);
}

void avvisa(const Sessione &sessione)
{
    if (!sessione.utente.puo(Area::Albo, Modificare))
        return;
    const QString nome = Impostazioni::RegistroRimesso.toString();
    const auto voce = sessione.impostazioni.LeggiByNome(nome);
    if (!voce || sessione.db.esegui(u"DELETE FROM VekGenerali WHERE Nome = ?"_s, nome) == 0)
        return;
    const QDate giorno = QDate::fromString(voce->Valore, Qt::ISODate);
    const bool numeriPersi = sessione.db.esiste(
        u"SELECT 1 FROM VekGenerali WHERE Nome GLOB ? || ' *' AND note IS NULL"_s, // not yet answered
        Impostazioni::ProtocolloRipristino.toString());
    sessione.dialogo.mostra(
        u"Questo registro è una copia precedente%1: manca ciò che è stato inserito dopo.\n\n"
        "Prima di tutto vanno inseriti di nuovo, nell'ordine di allora, gli iscritti, i praticanti e le ricevute che "
        "mancano: così ognuno riprende il suo numero.\n%2"
        "Vanno controllati i file usciti nel frattempo: ordini alla banca, INI-PEC, RegIndE."_s.arg(
            giorno.isValid() ? u" del "_s + testoData(giorno) : QString(),
            numeriPersi ? u"Il prossimo protocollo chiederà da quale numero si prosegue.\n"_s : QString()),
        Icona::Avviso, u"Registro ripristinato"_s);
}

QString fileAccanto(const QString &registro)
{
    return registro + u".visto"_s;
}

// The last mark there, and the name of its register.
std::pair<qint64, QString> segnoAccanto(const QString &registro)
{
    QFile file(fileAccanto(registro));
    const QStringList parti =
        file.open(QIODevice::ReadOnly) ? QString::fromLatin1(file.readAll()).split(u' ') : QStringList();
    return {parti.value(0).toLongLong(), parti.value(1)};
}

// What is remembered of a register's marks outside it: by this user, and in the file beside it.
class Memoria
{
public:
    Memoria(Database &db, qint64 adesso) : m_db(db)
    {
        const QString registro = nomeRegistro(db);
        const QStringList nota = m_note.value(u"Registri/"_s + registro).toStringList();
        m_mio = nota.value(0).toLongLong();
        const QString altrove = QFileInfo(nota.value(1)).canonicalFilePath();
        if (!altrove.isEmpty() && altrove != QFileInfo(db.percorso()).canonicalFilePath()) {
            // The one that he has worked with this week is the register, and this a copy to try things on.
            constexpr qint64 settimana = 7 * 24 * 3600;
            m_prova = adesso - m_mio < settimana;
            m_mio = 0; // that mark needn't ever have been here
        }
        const auto [segno, suo] = segnoAccanto(db.percorso());
        // Without a name it is from before the first mark, or new: then it has given nothing to anybody.
        if (registro.isEmpty() ? db.esiste(u"SELECT 1 FROM ragioniere UNION ALL SELECT 1 FROM prot_registrazione"_s)
                               : registro == suo)
            m_accanto = segno;
    }

    // He works with the same register elsewhere. This copy is there to try things on, and may be set back at will.
    bool soloPerProva() const { return m_prova; }
    bool mancaUnSegno() const
    {
        const qint64 qui = m_db.valore(u"SELECT MAX(CAST(Valore AS INTEGER)) FROM VekGenerali WHERE Nome IN (?, ?)"_s,
                                       visto, nomeDelSegno())
                               .toLongLong();
        return qui < m_mio || ultimoSegno(m_db) < m_accanto;
    }
    qint64 ultimo() const { return std::max({m_mio, m_accanto, ultimoSegno(m_db)}); }
    QString nomeDelSegno() const { return visto + u' ' + m_chi; }

    // Once it stands in the register: who finds it only outside takes that for an older one.
    void ricorda(qint64 segno)
    {
        const QString registro = nomeRegistro(m_db);
        m_note.setValue(postazione, m_chi);
        m_note.setValue(u"Registri/"_s + registro, QStringList{QString::number(segno), m_db.percorso()});
        try {
            scriviFile(fileAccanto(m_db.percorso()), u"%1 %2"_s.arg(segno).arg(registro).toLatin1());
        } catch (const Errore &errore) {
            qWarning("%s", errore.what()); // the users' notes remain
        }
    }

private:
    static inline const QString postazione = u"Registri/Postazione"_s;

    Database &m_db;
    QSettings m_note;
    const QString m_chi = m_note.value(postazione, QUuid::createUuid().toString(QUuid::Id128)).toString();
    qint64 m_mio = 0;
    qint64 m_accanto = 0;
    bool m_prova = false;
};

} // namespace

void RegistroRimesso::annota(Database &copia, const QString &sostituito, const QDateTime &adesso)
{
    try {
        if (QFileInfo::exists(sostituito))
            return annotaDa(copia, sostituito);
    } catch (const ErroreDatabase &errore) {
        qWarning("I numeri dati dopo la copia non si leggono: %s", errore.what());
    }
    const qint64 ora = adesso.toSecsSinceEpoch();
    annotaAllaCieca(copia, ora);
    nominaRegistro(copia, std::max(ora, segnoAccanto(sostituito).first));
}

void RegistroRimesso::segna(const Sessione &sessione)
{
    Database &db = sessione.db;
    const qint64 adesso = sessione.dialogo.adesso().toSecsSinceEpoch();
    Memoria memoria(db, adesso);
    const bool urgente = memoria.mancaUnSegno();
    if (memoria.soloPerProva() && !urgente)
        return;
    qint64 segno = 0;
    try {
        std::optional<SenzaAspettare> cede;
        if (!urgente)
            cede.emplace();
        Transazione transazione(db);
        segno = std::max(adesso, memoria.ultimo() + 1);
        if (memoria.mancaUnSegno()) { // and no colleague was quicker
            annotaAllaCieca(db, adesso);
            nominaRegistro(db, segno);
        } else if (nomeRegistro(db).isEmpty()) {
            nominaRegistro(db, 0);
        }
        scrivi(db, memoria.nomeDelSegno(), segno);
        transazione.conferma();
    } catch (const DatabaseOccupato &) {
        if (urgente)
            throw;
        return;
    }
    memoria.ricorda(segno);
}

void RegistroRimesso::controlla(const Sessione &sessione)
{
    segna(sessione);
    avvisa(sessione);
}
