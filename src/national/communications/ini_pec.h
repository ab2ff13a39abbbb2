#pragma once

#include "core/session.h"
#include "platform/database/locks.h"

// The national index of certified addresses learns of each member's PEC when it is new, when it has changed, and when
// it is gone or he leaves.
namespace IniPec {

// Where the file goes. It holds people's data, so no address is assumed: the office enters those that it was given.
inline constexpr Testuale SitoServizio{u"IniPecSito"};
inline constexpr Testuale SitoIpa{u"IniPecSitoIpa"};
inline constexpr Testuale IndirizzoAggiornamenti{u"IniPecIndirizzo"};

QString codiceIpa(Database &db);
void impostaCodiceIpa(Database &db, const QString &codice); // refuses one that is too short
QList<QDate> invii(Database &db); // newest first
QString istruzioni(const Sessione &sessione);

struct Opzioni
{
    QDate daRielaborare; // the file of that day again; no state moves
    bool senzaErrate = false;
    bool proForma = false; // one member whose address is known goes as an update
};

// One file, computed; no state moves before salva(). While it lives no other workstation can make one.
class Invio
{
public:
    Invio(const Sessione &sessione, const Opzioni &opzioni);

    const QStringList &errori() const { return m_errori; } // any of them stops the whole file
    int righe() const { return int(m_righe.size()); }
    void salva(const QString &percorso) const;

private:
    struct Passo
    {
        int cdMatr;
        QVariant sua; // as the register had it
        QString pec;
        int stato;
    };
    std::vector<Record> membri() const;
    void esamina(const Record &membro);
    QString riga(const Record &membro, const QString &pec, int stato) const;

    const Sessione &m_sessione;
    const Opzioni m_opzioni;
    const BloccoTabella m_blocco;
    QStringList m_errori;
    QStringList m_righe;
    std::vector<Passo> m_passi;
};

} // namespace IniPec
