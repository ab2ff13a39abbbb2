/*
 * Carries the state that the phases of one run share and decides which errors end it. Work on a
 * single record goes through tenta, which turns an Errore into an entry of lasciati, while
 * oInterrompi turns one into a Rifiuto for work the run can't do without. Lines for the final
 * report go through riassumi, which stores them and tells the spectator at once.
 */
#include "exchange/online/publish/pass.h"

#include "core/report_error.h"
#include "platform/values/long_work.h"

namespace Sorvane {

// cnn and CodCliente come from servizio, so the class must go on declaring servizio before them:
// members are built in the order of declaration. sessione, richiesta and opzioni are references,
// and what they refer to must outlive this object.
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

bool Giro::tenta(const QString &chi, const std::function<void()> &lavoro)
{
    try {
        lavoro();
        return true;
    } catch (const Interrotto &) {
        throw;
    } catch (const Errore &errore) {
        // lascia queries the service and may throw in turn; that error isn't caught here and
        // leaves tenta.
        lascia(chi, errore);
        return false;
    }
}

void Giro::lascia(const QString &chi, const Errore &errore)
{
    cnn.esiste(u"SELECT 1"_s); // a lost link would leave everybody
    const QString motivo = QString::fromUtf8(errore.what());
    const bool delServer = dynamic_cast<const ErroreDatabase *>(&errore); // below its first line it quotes the row
    // The first reason noted for a name stays.
    if (!lasciati.contains(chi))
        lasciati.insert(chi, (delServer ? motivo.section(u'\n', 0, 0) : motivo).simplified());
}

void Giro::segnala(const QString &testo)
{
    if (m_segnalati.contains(testo))
        return;
    m_segnalati << testo;
    sessione.dialogo.mostra(testo, Icona::Errore);
}

void Giro::mostraElenco(const QString &titolo, const QString &testo) const
{
    if (!spettatore.mostraElenco(titolo, testo))
        sessione.dialogo.mostra(testo, Icona::Avviso);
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
    if (foto)
        foto->PubblicaFoto(classe, cdMatr, idRemoto, prefisso);
}

void Giro::conta(int quanti, const QString &cosa)
{
    // cosa follows the number with no space added: 3 and " gruppi" give "3 gruppi".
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

QString comeInLinea(const Record &anagrafica)
{
    return u"%1 %2 - %3"_s.arg(anagrafica.testo(u"Cognome"), anagrafica.testo(u"Nome"),
                               anagrafica.testo(u"CodiceFiscale"));
}

} // namespace Sorvane
