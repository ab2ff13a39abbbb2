#include "catalogue/visit.h"

#include "catalogue/manners.h"
#include "core/new_register.h"
#include "core/users.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/values/files.h"
#include "ui/late_errors.h"

namespace {

// Some windows ask until they like the answer.
constexpr int pazienza = 40;

} // namespace

// An error is shown while it is being handled, and that tells it from a message.
void DialogoDocile::mostra(const QString &testo, Icona, const QString &)
{
    errori << Maniere::articoliErrati(testo);
    if (!std::current_exception())
        return;
    try {
        throw;
    } catch (const Rifiuto &) {
        return;
    } catch (const RecordCollegato &) {
        errori << testo;
    } catch (const ErroreDatabase &errore) {
        guasti << testo + u' ' + errore.descrizione();
    } catch (const Errore &) {
        errori << testo;
    } catch (const std::exception &) {
        guasti << testo;
    }
}

Risposta DialogoDocile::domanda(const QString &testo, const QString &, std::initializer_list<Risposta> risposte, Icona,
                                std::optional<Risposta>)
{
    errori << Maniere::articoliErrati(testo);
    return acconsente && ++m_domande < pazienza ? *risposte.begin() : *std::rbegin(risposte);
}

std::optional<QString> DialogoDocile::chiediTesto(const QString &, const QString &, const QString &proposta)
{
    if (!acconsente || ++m_domande >= pazienza)
        return std::nullopt;
    return proposta.isEmpty() ? u"1"_s : proposta;
}

QString DialogoDocile::chiediDoveSalvare(const QString &, const QString &partenza, const QString &filtri)
{
    static const QRegularExpression delFiltro(u"\\*\\.(\\w+)"_s);
    const QFileInfo proposto(partenza);
    m_suo = !m_suo;
    if (!m_suo)
        return custodito(proposto.suffix().isEmpty() ? delFiltro.match(filtri).captured(1) : proposto.suffix());
    return m_cartella.filePath(proposto.suffix().isEmpty() ? u"salvato"_s : proposto.fileName());
}

QString DialogoDocile::custodito(const QString &estensione)
{
    const bool database = estensione == u"mdb";
    const QString file = database ? ufficio.database + u"Archivio.mdb"_s : ufficio.scan() + u"Entrata."_s + estensione;
    if (!m_custoditi.contains(file)) {
        m_custoditi[file] = database ? leggiFile(ufficio.database + nomeDatabasePosta) : QByteArray("protocollato");
        scriviFile(file, m_custoditi[file]);
    }
    return file;
}

QStringList DialogoDocile::sostituiti() const
{
    QStringList file;
    for (const auto &[percorso, contenuto] : m_custoditi) {
        if (!QFileInfo::exists(percorso) || leggiFile(percorso) != contenuto)
            file << QFileInfo(percorso).fileName();
    }
    return file;
}

QStringList DialogoDocile::illeggibili() const
{
    QStringList file;
    for (const QFileInfo &salvato : QDir(m_cartella.path()).entryInfoList({u"*.xls"_s}, QDir::Files)) {
        try {
            if (Foglio::leggi(salvato.filePath()).colonne.isEmpty())
                file << salvato.fileName() + u" è vuoto"_s;
        } catch (const Errore &errore) {
            file << QString::fromUtf8(errore.what());
        }
        QFile::remove(salvato.filePath());
    }
    return file;
}

Visita::Visita(const Caso &quale, Chi utente)
    : caso(quale), chi(utente), prova(caso.edizione, {}, caso.registro, &dialogo)
{
    dialogo.ufficio = prova.sessione.cartelle;
    prova.db.esegui(u"PRAGMA synchronous = OFF"_s);
    const Passaggio passaggio = caso.apertura.prepara(prova);
    if (chi == Lettore)
        prova.sessione.utente = {.codice = u"LETTORE"_s, .livello = u"3"_s, .diritti = Utenti::dirittiDelRuolo(u"3"_s)};
    else
        prova.sessione.utente.codice = u"SEGRETERIA"_s;
    dialogo.acconsente = chi == Lettore; // whatever he agrees to, nothing may come of it
    vedetta.emplace(prova.db);
    ErroriTardivi::ascolta(
        [this](const std::exception &errore) { dialogo.guasti << QString::fromUtf8(errore.what()); });
    if (Catalogo::apribile(prova.sessione, caso.apertura.finestra))
        pilota.emplace(prova.sessione, caso.apertura.finestra, passaggio, Pilota::ChiudeLeAltre);
}

Visita::~Visita()
{
    ErroriTardivi::ascolta({});
}

void Visita::agisci(const std::function<void()> &azione)
{
    pilota->agisci(u"la visita", azione);
}

bool Visita::tieneUnBlocco()
{
    const QString percorso = prova.db.percorso() + u".blocchi"_s;
    return QFileInfo::exists(percorso) && Database(percorso).esiste(u"SELECT 1 FROM blocchi"_s);
}
