#include "exchange/online/publish/pass.h"

#include "core/report_error.h"

namespace Sorvane {

Giro::Giro(const Sessione &aperta, const Richiesta &voluta, Spettatore &chiGuarda)
    : sessione(aperta),
      richiesta(voluta),
      opzioni(voluta.opzioni),
      spettatore(chiGuarda),
      servizio(aperta),
      db(aperta.db),
      cnn(servizio.Cnn()),
      CodCliente(servizio.CodCliente()),
      ElaborazioneAlbo(aperta.dialogo.adesso().toString(u"dd/MM/yyyy HH:mm:ss"_s)),
      foto(voluta.estensioni.foto ? voluta.estensioni.foto(servizio) : nullptr)
{
}

void Giro::segnala(const QString &testo)
{
    if (m_segnalati.contains(testo))
        return;
    m_segnalati << testo;
    sessione.dialogo.mostra(testo, Icona::Errore);
}

void Giro::oInterrompi(const std::function<void()> &lavoro) const
{
    try {
        lavoro();
    } catch (const Errore &errore) {
        segnalaErrore(sessione.dialogo, errore, u"Sorvane"_s);
        throw Rifiuto(u"Elaborazione interrotta!"_s);
    }
}

void Giro::pubblicaFoto(const QString &classe, int cdMatr, int idRemoto, const QString &prefisso) const
{
    esigi(!foto || foto->PubblicaFoto(classe, cdMatr, idRemoto, prefisso), u"Errore sulla pubblicazione della foto!"_s);
}

void Giro::conta(int quanti, const QString &cosa)
{
    if (quanti > 0)
        riassumi(QString::number(quanti) + cosa);
}

void Giro::riassumi(const QString &riga)
{
    m_riepilogo += riga + u"\r\n"_s;
    spettatore.concluso(riga);
}

QString passo(const QString &cosa, qsizetype numero, qsizetype totale)
{
    return u"%1: %2 di %3"_s.arg(cosa).arg(numero).arg(totale);
}

QString nominativo(const Record &persona)
{
    return persona.testo(u"ds_cognome") + u' ' + persona.testo(u"ds_nome");
}

QString conCodiceFiscale(const Record &persona)
{
    return nominativo(persona) + u" - "_s + persona.testo(u"cd_fiscale");
}

} // namespace Sorvane
