#include "catalogue/watch.h"

#include <sqlite3.h>

namespace {

// Selections, and what a report reads for its heading.
const QRegularExpression diLavoro(u"^(tmp.*|sqlite_.*|tb_certificati_setup)$"_s,
                                  QRegularExpression::CaseInsensitiveOption);

QString inChiaro(const QVariant &valore)
{
    return valore.isNull() ? u"Null"_s : u'"' + valore.toString() + u'"';
}

void confronta(const QString &tabella, const Record &prima, const Record &dopo, std::vector<Vedetta::Cambio> &cambi)
{
    for (int i = 0; i < prima.valori().size(); ++i) {
        const QString colonna = prima.colonne().nomi()[i];
        const QString era = inChiaro(prima.valore(i));
        if (const QString ora = inChiaro(dopo.valore(i)); ora != era)
            cambi.push_back(
                {Vedetta::Cambio::Cambiata, tabella, colonna, u"%1.%2 da %3 a %4"_s.arg(tabella, colonna, era, ora)});
    }
}

} // namespace

// The engine asks leave for every write while it prepares the statement: the moment to remember the table.
Vedetta::Vedetta(Database &db) : m_db(db), m_lettore(db.percorso(), Database::SolaLettura)
{
    const auto prepara = [](void *dati, int azione, const char *nome, const char *, const char *file, const char *) {
        auto *vedetta = static_cast<Vedetta *>(dati);
        if ((azione != SQLITE_INSERT && azione != SQLITE_UPDATE && azione != SQLITE_DELETE)
            || qstrcmp(file, "main") != 0)
            return SQLITE_OK;
        const QString tabella = QString::fromUtf8(nome);
        if (!diLavoro.match(tabella).hasMatch() && !vedetta->m_prima.contains(tabella))
            vedetta->m_prima[tabella] = vedetta->leggi(tabella);
        return SQLITE_OK;
    };
    sqlite3_set_authorizer(db.maniglia(), prepara, this);
}

Vedetta::~Vedetta()
{
    sqlite3_set_authorizer(m_db.maniglia(), nullptr, nullptr);
}

Vedetta::Contenuto Vedetta::leggi(const QString &tabella)
{
    Contenuto righe;
    if (!m_lettore.esisteTabella(tabella))
        return righe;
    for (const Riga &riga : m_lettore.righe(u"SELECT rowid, * FROM "_s + identificatore(tabella)))
        righe.emplace(riga.lungo(0), riga);
    return righe;
}

std::vector<Vedetta::Cambio> Vedetta::cambi()
{
    std::vector<Cambio> cambi;
    for (auto &[tabella, prima] : m_prima) {
        Contenuto dopo = leggi(tabella);
        for (const auto &voce : prima) {
            const qint64 chiave = voce.first;
            const Record &riga = voce.second;
            const auto uguale = [&riga](const auto &altra) {
                return altra.second.valori().mid(1) == riga.valori().mid(1);
            };
            if (dopo.contains(chiave) && uguale(*dopo.find(chiave)))
                continue;
            if (std::ranges::any_of(dopo, uguale)) // written anew
                continue;
            if (dopo.contains(chiave))
                confronta(tabella, riga, dopo.at(chiave), cambi);
            else
                cambi.push_back({Cambio::Tolta, tabella, {}, tabella + u" perde una riga"_s});
        }
        for (const auto &riga : dopo) {
            if (!prima.contains(riga.first))
                cambi.push_back({Cambio::Aggiunta, tabella, {}, tabella + u" ha righe nuove"_s});
        }
        prima = std::move(dopo);
    }
    return cambi;
}
