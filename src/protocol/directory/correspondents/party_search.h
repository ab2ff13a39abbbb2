#pragma once

#include "core/session.h"

namespace Protocollo {

// All parties of one kind (C, L, A or P) as they stood when it was made. Their names are put together once, so that
// each typed letter has only to sift them.
class RicercaParti
{
public:
    RicercaParti(const Sessione &sessione, const QString &tipo);
    RicercaParti(const RicercaParti &) = delete;
    ~RicercaParti() { m_db.scarta(m_tabella); }

    // id, DenominazioneCalc, attenzione, cd_fiscale, indirizzo and citta of those whose name holds the text.
    Condizione con(const QString &testo, bool cessati) const;

private:
    Database &m_db;
    QString m_tabella;
};

} // namespace Protocollo
