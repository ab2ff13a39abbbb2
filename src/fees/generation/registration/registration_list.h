#pragma once

#include "fees/generation/registration/registration_dues.h"
#include "ui/grid.h"

namespace Quote {

// The members who are to get their first due. A row is free, ticked, or done; one that is done stays as it is.
class ElencoIscrizioni : public Griglia
{
public:
    enum Quali { Tutte, Selezionate, Elaborate };

    explicit ElencoIscrizioni(const Sessione &sessione);

    void mostraQuota(int riga, const QuotaIscrizione &quota); // its type and amount
    QuotaIscrizione quota(int riga) const { return QuotaIscrizione::da(modello()->record(riga)); }
    void segnaElaborata(int riga, const QuotaCreata &creata);
    void esporta(Quali quali, const QString &percorso) const;

protected:
    void keyPressEvent(QKeyEvent *evento) override;
};

} // namespace Quote
