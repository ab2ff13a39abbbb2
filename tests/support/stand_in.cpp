/*
 * Replaces a window's entry in the catalogue with one that records what it is handed, runs
 * mentreAperta and returns a FinestraFinta, whose exec answers without showing anything. The
 * destructor puts the real entry back.
 */
#include "support/stand_in.h"

#include "core/window.h"

namespace {

class FinestraFinta : public Finestra
{
public:
    FinestraFinta(const Sessione &sessione, const Passaggio &apertura, QWidget *padre,
                  const std::optional<Passaggio> &esito)
        : Finestra(sessione, apertura, padre)
    {
        m_esito = esito.value_or(m_esito);
    }
    int exec() override { return m_esito.confermato ? Accepted : Rejected; }
    void setVisible(bool) override { }
};

} // namespace

// m_nome must be declared before m_vera, whose initialiser uses it.
Controfigura::Controfigura(QStringView finestra, std::optional<Passaggio> risposta)
    : esito(std::move(risposta)), m_nome(finestra.toString()), m_vera(Catalogo::ritira(m_nome))
{
    // The entry holds this, so the object must stay where it is until the destructor withdraws it.
    Catalogo::iscrivi(m_nome, {m_vera ? m_vera->area : Area::Libera,
                               [this](const Sessione &sessione, const Passaggio &apertura, QWidget *padre) {
                                   m_ricevuti.push_back(apertura);
                                   if (mentreAperta)
                                       mentreAperta(apertura);
                                   // esito is read at each opening, so a test can change it in
                                   // between.
                                   return new FinestraFinta(sessione, apertura, padre, esito);
                               }});
}

Controfigura::~Controfigura()
{
    Catalogo::ritira(m_nome);
    if (m_vera)
        Catalogo::iscrivi(m_nome, *m_vera);
}

const Passaggio &Controfigura::ricevuto() const
{
    if (m_ricevuti.empty())
        throw std::logic_error((m_nome + u" non è stata aperta"_s).toStdString());
    return m_ricevuti.back();
}
