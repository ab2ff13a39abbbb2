#pragma once

#include "national/communications/reginde_subject.h"
#include "platform/database/locks.h"

namespace RegIndE {

inline const QString annullata = u"Attenzione, la comunicazione RegIndE è stata annullata!"_s;

// The history did not take the row of this member.
struct ErroreSulSoggetto : Errore
{
    ErroreSulSoggetto(const Errore &causa, const QString &chi) : Errore(causa), chi(chi) { }
    QString chi;
};

QDate ultimoInvio(Database &db); // invalid before the first
void eliminaUltimaComunicazione(Database &db);

class Documento;

// A communication, computed and checked; nothing counts as sent before salva(). While it lives no other workstation
// can make one.
class Comunicazione
{
public:
    Comunicazione(const Sessione &sessione, const Opzioni &opzioni);

    int soggetti() const { return m_soggetti; } // one whose tax code has changed counts twice
    bool inviabile() const { return m_nonValida.isEmpty() && m_anomalie.isEmpty(); }
    const QByteArray &xml() const { return m_xml; }
    QString resoconto() const; // what the user should read; empty when there is nothing
    void salva(const QString &percorso) const;

private:
    std::vector<Record> membri() const;
    void esamina(const Soggetto &soggetto, const Record *noto, Documento &documento);
    QString operazione(const Soggetto &soggetto, const QVariantMap &dati, const Record *noto) const;

    const Sessione &m_sessione;
    const Opzioni m_opzioni;
    const BloccoTabella m_blocco;
    int m_numero = 0;
    int m_soggetti = 0;
    std::vector<std::pair<QString, QVariantMap>> m_storico; // each row with its member's name
    QByteArray m_xml;
    QString m_nonValida;
    QString m_anomalie;
    QStringList m_allEstero;
    QStringList m_codiciVariati;
};

} // namespace RegIndE
