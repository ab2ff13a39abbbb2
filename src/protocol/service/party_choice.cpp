/*
 * Builds the row of buttons for the kind of party and opens the search window that returns the
 * party chosen.
 */
#include "protocol/service/party_choice.h"

namespace Protocollo {

BarraScelte *sceltaClasse(const Sessione &sessione, const QString &nome, bool perRicerca)
{
    // The digit in each name is its fixed index; the front element has to stay Corrispondente,
    // because its text is changed below.
    std::vector<BarraScelte::Scelta> scelte{{nome + u'0', u"&Corrispondente"_s, u"C"_s},
                                            {nome + u'1', u"Pro&fessionista"_s, u"A"_s},
                                            {nome + u'2', u"&Lista"_s, u"L"_s},
                                            {nome + u'3', u"Pratica&nte"_s, u"P"_s}};
    if (perRicerca)
        scelte.push_back({nome + u'4', u"&Tutti"_s, QString()});
    else
        scelte.front().testo.remove(u'&'); // that key confirms the entry
    auto *barra = conNome(nome, new BarraScelte(scelte));
    if (sessione.edizione.e({u"PROTOCOLLO"})) {
        // The two are hidden rather than left out, so the other buttons keep their index and name.
        barra->mostra(u"A"_s, false);
        barra->mostra(u"P"_s, false);
    }
    return barra;
}

CorrispondenteScelto scegliCorrispondente(Finestra &finestra, const QString &modo)
{
    // Without confirmation the result has an empty letter and key 0.
    const Passaggio esito = Catalogo::apri(finestra.sessione(), ricercaCorrispondente, {.operazione = modo}, &finestra);
    return esito.confermato ? esito.dati.come<CorrispondenteScelto>() : CorrispondenteScelto();
}

} // namespace Protocollo
