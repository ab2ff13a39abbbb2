/*
 * Keeps the names of saved layouts apart: one function refuses a taken name with a warning, the
 * other asks again until the name will do.
 */
#include "exchange/unload/layout_names.h"

namespace Scarico {
namespace {

const QString titolo = u"Gestione prospetti"_s;
const QString nomeUsato = u"Nome già utilizzato"_s;
constexpr int lunghezzaNome = 50;

} // namespace

void esigiNomeLibero(const QString &nome, const QStringList &usati)
{
    esigi(!usati.contains(nome, Qt::CaseInsensitive), nomeUsato, {}, Icona::Avviso, titolo);
}

QString ChiediNomeProspetto(Dialogo &dialogo, const QString &proposta, const QStringList &usati)
{
    while (true) {
        const auto risposta = dialogo.chiediTesto(u"Inserire il nome del prospetto"_s, titolo, proposta);
        // Giving up and typing only blanks both end as an empty name. The cut comes before the
        // comparison, so the name checked is the name returned.
        const QString nome = risposta.value_or(QString()).trimmed().left(lunghezzaNome);
        if (nome.isEmpty() || nome == proposta || !usati.contains(nome, Qt::CaseInsensitive))
            return nome;
        dialogo.mostra(nomeUsato, Icona::Avviso, titolo);
    }
}

} // namespace Scarico
