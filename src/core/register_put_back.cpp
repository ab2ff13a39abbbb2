#include "core/register_put_back.h"

#include "core/setting_names.h"
#include "platform/values/format.h"

#include <QUuid>

namespace {

// Whose keys are known outside. Not the persons': a trainee's is his number, and he gets it again.
const QStringList conChiaviFuori{u"quote_dovute"_s, u"quote_pagate"_s, u"documenti"_s};
constexpr qint64 lontano = 1'000'000; // more than any office gives between two copies

const QString ePresenza = u"Nome GLOB '%1*'"_s.arg(Impostazioni::RegistroVisto);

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

qint64 ultimaPresenza(Database &db)
{
    return db.valore(u"SELECT MAX(CAST(Valore AS INTEGER)) FROM main.VekGenerali WHERE "_s + ePresenza).toLongLong();
}

void scrivi(Database &db, const QString &nome, const QVariant &valore)
{
    db.esegui(u"INSERT OR REPLACE INTO main.VekGenerali (Nome, Valore) VALUES (?, ?)"_s, nome, valore);
}

// What somebody is to be told, and the online service's next run has to know. The last presence is the copy's day, as
// near as one can say.
void preparaAvviso(Database &db, qint64 copia)
{
    const QDate giorno = copia > 0 ? QDateTime::fromSecsSinceEpoch(copia).date() : QDate();
    scrivi(db, Impostazioni::RegistroRimesso.toString(), giorno.toString(Qt::ISODate));
    scrivi(db, Impostazioni::SorvaneDopoRipristino.toString(), u"1"_s);
}

// Nobody can say what was given. Whoever has marked the lost register before now doesn't notice it once more.
void annotaAllaCieca(Database &db, qint64 finora)
{
    preparaAvviso(db, ultimaPresenza(db));
    scrivi(db, Impostazioni::RegistroVisto.toString(), std::max(finora, ultimaPresenza(db)));
    scrivi(db, Impostazioni::ProtocolloRipristino.toString(), {});
    for (const QString &tabella : conChiaviFuori)
        prosegui(db, tabella, ultimaChiave(db, u"main"_s, tabella) + lontano);
}

// The last numbers of the register that is attached as "sostituito". False when the copy has them all.
bool annotaNumeri(Database &copia)
{
    const QString nome = Impostazioni::ProtocolloRipristino.toString();
    const QString ancheSeGiaPersi = u" ON CONFLICT (Nome) DO UPDATE SET note = NULL, "
                                    "Valore = MAX(CAST(Valore AS INTEGER), CAST(excluded.Valore AS INTEGER))"_s;
    copia.esegui(u"INSERT INTO VekGenerali (Nome, Valore) SELECT Nome, Valore FROM sostituito.VekGenerali "
                 "WHERE Nome GLOB ? || ' *'"_s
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
    const qint64 diAllora = ultimaPresenza(copia);
    bool mancaQualcosa = annotaNumeri(copia);
    for (const QString &tabella : conChiaviFuori)
        mancaQualcosa |= prosegui(copia, tabella, ultimaChiave(copia, u"sostituito"_s, tabella));
    // Then no workstation misses its mark.
    mancaQualcosa |= copia.esegui(u"INSERT INTO VekGenerali (Nome, Valore) SELECT Nome, Valore "
                                  "FROM sostituito.VekGenerali WHERE %1 ON CONFLICT (Nome) DO UPDATE SET "
                                  "Valore = excluded.Valore "
                                  "WHERE CAST(excluded.Valore AS INTEGER) > CAST(Valore AS INTEGER)"_s.arg(ePresenza))
                     > 0;
    if (mancaQualcosa)
        preparaAvviso(copia, diAllora);
}

void avvisa(const Sessione &sessione)
{
    const QString nome = Impostazioni::RegistroRimesso.toString();
    const auto voce = sessione.impostazioni.LeggiByNome(nome);
    if (!voce || sessione.db.esegui(u"DELETE FROM VekGenerali WHERE Nome = ?"_s, nome) == 0)
        return;
    const QDate giorno = QDate::fromString(voce->Valore, Qt::ISODate);
    sessione.dialogo.mostra(
        u"Questo registro è una copia precedente%1: manca ciò che è stato inserito dopo.\n\n"
        "Prima di tutto vanno inseriti di nuovo, nell'ordine di allora, gli iscritti, i praticanti e le ricevute che "
        "mancano: così ognuno riprende il suo numero.\n"
        "Il prossimo protocollo chiederà da quale numero si prosegue.\n"
        "Vanno controllati i file usciti nel frattempo: ordini alla banca, INI-PEC, RegIndE."_s.arg(
            giorno.isValid() ? u" del "_s + testoData(giorno) : QString()),
        Icona::Avviso, u"Registro ripristinato"_s);
}

// What this workstation has noted of the register at that path: under which name it leaves its marks, and the last.
struct Memoria
{
    explicit Memoria(const QString &percorso)
        : m_posto(u"Registri/"_s + QString::fromLatin1(QUrl::toPercentEncoding(percorso)))
    {
        const QStringList valori = QSettings().value(m_posto).toStringList();
        nome = valori.value(0, u"%1 %2"_s.arg(Impostazioni::RegistroVisto, QUuid::createUuid().toString(QUuid::Id128)));
        segno = valori.value(1).toLongLong();
    }
    void scrivi() const { QSettings().setValue(m_posto, QStringList{nome, QString::number(segno)}); }

    QString nome;
    qint64 segno = 0;

private:
    const QString m_posto;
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
    annotaAllaCieca(copia, adesso.toSecsSinceEpoch());
}

void RegistroRimesso::controlla(const Sessione &sessione)
{
    Database &db = sessione.db;
    const qint64 adesso = sessione.dialogo.adesso().toSecsSinceEpoch();
    Memoria nota(db.percorso());
    Transazione transazione(db);
    const qint64 trovato = db.valore(u"SELECT MAX(CAST(Valore AS INTEGER)) FROM VekGenerali WHERE Nome IN (?, ?)"_s,
                                     Impostazioni::RegistroVisto.toString(), nota.nome)
                               .toLongLong();
    // A new register has given nothing to anybody.
    if (trovato < nota.segno && db.esiste(u"SELECT 1 FROM ragioniere UNION ALL SELECT 1 FROM prot_registrazione"_s))
        annotaAllaCieca(db, std::max(adesso, nota.segno));
    nota.segno = std::max(adesso, ultimaPresenza(db) + 1);
    scrivi(db, nota.nome, nota.segno);
    transazione.conferma();
    nota.scrivi();
    if (!sessione.automatico)
        avvisa(sessione);
}
