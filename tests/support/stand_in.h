#pragma once

#include "core/catalogue.h"

// Stands in the catalogue for a window, built or not, as long as it lives: remembers what it was handed and answers at
// once. Make it before the opener, whose buttons ask the catalogue.
//
//   Controfigura etichette(u"frmetic");
//   ricerca.premi(u"butEticTot");
//   QCOMPARE(etichette.ricevuto().dati.come<RichiestaEtichette>().chiavi, QList({1, 2}));
class Controfigura
{
public:
    // Without an outcome it hands back what it got, unconfirmed.
    explicit Controfigura(QStringView finestra, std::optional<Passaggio> esito = {});
    Controfigura(const Controfigura &) = delete;
    ~Controfigura();

    int aperture() const { return int(m_ricevuti.size()); }
    const Passaggio &ricevuto() const; // the last time; throws when it was never opened

    std::optional<Passaggio> esito;
    std::function<void(const Passaggio &)> mentreAperta; // what the real one would do to the register

private:
    const QString m_nome;
    const std::optional<Catalogo::Iscritta> m_vera;
    std::vector<Passaggio> m_ricevuti;
};
