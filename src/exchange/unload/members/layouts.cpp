#include "exchange/unload/members/layouts.h"

namespace Scarico::Prospetti {
namespace {

const QString titolo = u"Gestione prospetti"_s;
const QString nomeUsato = u"Nome già utilizzato"_s;
constexpr int lunghezzaNome = 50;

} // namespace

QStringList nomi(Database &db)
{
    QStringList nomi;
    for (const Riga &riga : db.righe(u"SELECT nome_prospetto FROM tb_st_scarico ORDER BY nome_prospetto"_s))
        nomi << riga.testo(0);
    return nomi;
}

bool esiste(Database &db, const QString &nome)
{
    return nomi(db).contains(nome, Qt::CaseInsensitive);
}

std::optional<Caselle> leggi(const Sessione &sessione, const QString &nome)
{
    const auto riga = sessione.db.primaRiga(u"SELECT * FROM tb_st_scarico WHERE nome_prospetto = ?"_s, nome);
    if (!riga)
        return {};
    Caselle spuntate;
    for (const Offerta &offerta : ImpostaCaselle(sessione)) {
        if (!offerta.colonna.isEmpty() && riga->vero(QStringView(offerta.colonna)))
            spuntate.insert(offerta.casella);
    }
    return spuntate;
}

void scrivi(const Sessione &sessione, const QString &nome, const Caselle &spuntate, bool nuovo)
{
    QVariantMap valori{{u"nome_prospetto"_s, nome}};
    for (const Offerta &offerta : ImpostaCaselle(sessione)) {
        if (!offerta.colonna.isEmpty())
            valori.insert(offerta.colonna, int(spuntate.contains(offerta.casella)));
    }
    Transazione transazione(sessione.db);
    esigi(!nuovo || !esiste(sessione.db, nome), nomeUsato, {}, Icona::Avviso, titolo);
    elimina(sessione.db, nome);
    sessione.db.inserisci(u"tb_st_scarico"_s, valori);
    transazione.conferma();
}

void elimina(Database &db, const QString &nome)
{
    db.esegui(u"DELETE FROM tb_st_scarico WHERE nome_prospetto = ?"_s, nome);
}

QString chiediNome(const Sessione &sessione, const QString &proposta)
{
    while (true) {
        const auto risposta = sessione.dialogo.chiediTesto(u"Inserire il nome del prospetto"_s, titolo, proposta);
        const QString nome = risposta.value_or(QString()).trimmed().left(lunghezzaNome);
        if (nome.isEmpty() || nome == proposta || !esiste(sessione.db, nome))
            return nome;
        sessione.dialogo.mostra(nomeUsato, Icona::Avviso, titolo);
    }
}

} // namespace Scarico::Prospetti
