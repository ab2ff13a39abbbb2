#pragma once

#include "core/session.h"

namespace Protocollo {

// Files that go into a folder together with a transaction, or not at all:
//
//   Deposito deposito = documento.SalvaAllegati(...); // slow: writes them out of sight, on the same disk
//   Transazione transazione(db);
//   ...
//   deposito.metti(); // quick: only gives names
//   Deposito::conferma(transazione, {&deposito}); // without it the folder becomes again what it was
//
// They wait in Scan/.attesa, which is cleared of what a killed program has left there.
class Deposito
{
public:
    Deposito(const Cartelle &cartelle, const QString &cartella);
    Deposito(Deposito &&) = default;
    ~Deposito();

    // Under this name, in place of the file that may have it. Returns where it waits meanwhile.
    QString aggiungi(const QString &nome, const QByteArray &contenuto);
    // The same in two steps, for a name that only the transaction knows.
    QString prepara(const QByteArray &contenuto);
    void chiama(const QString &preparato, const QString &nome) { m_file[nome] = preparato; }
    void togli(const QString &nome);

    void metti();
    void conferma() { m_spostati.clear(); }
    // Where nobody knows whether the transaction has landed, no file goes: neither the new ones nor the old.
    static void conferma(Transazione &transazione, std::initializer_list<Deposito *> depositi);

private:
    struct Spostamento
    {
        QString da;
        QString a;
    };
    QString nuovoPosto(const QString &prefisso = {});
    void sposta(const QString &da, const QString &a);
    void tieniTutto();

    QDir m_sala; // of all that wait
    QDir m_cartella;
    bool m_creata = false;
    std::unique_ptr<QDir> m_attesa;
    int m_posti = 0;
    std::map<QString, QString> m_file; // by name, where each waits; empty for one that only goes
    std::vector<Spostamento> m_spostati;
};

} // namespace Protocollo
