#include "protocol/prints/emergency/recovery.h"

#include "protocol/prints/activity.h"
#include "protocol/service/entry_rows.h"
#include "protocol/service/numbering.h"

namespace Protocollo {

namespace {

QString notaDi(const RigaEmergenza &riga)
{
    return u"Protocollo=%1\r\nData Protocollo=%2\r\nMittente/Destinatario=%3%4\r\nOggetto=%5\r\nArgomenti=%6"_s.arg(
        riga.num_prot, testoData(riga.dt_protocollo), riga.mittente_destinatario,
        riga.cf_email.isEmpty() ? QString() : u" (%1) "_s.arg(riga.cf_email), riga.oggetto, riga.argomenti);
}

QList<int> argomentiDi(Database &db, const RigaEmergenza &riga, QString &problemi)
{
    static const QRegularExpression aCapo(u"\\s*[\r\n]\\s*"_s); // a cell breaks its lines in either way
    QList<int> argomenti;
    for (const QString &nome : riga.argomenti.split(aCapo, Qt::SkipEmptyParts)) {
        const auto trovati = db.tutte(u"SELECT id FROM prot_contenuti WHERE lower(descr) = lower(?)"_s, nome);
        if (trovati.size() != 1)
            problemi += u"Argomento non trovato [%1] sul protocollo %2\r\n"_s.arg(nome, riga.num_prot);
        else if (!argomenti.contains(trovati.front().intero(0)))
            argomenti << trovati.front().intero(0);
    }
    return argomenti;
}

// Those who keep their numbers must leave none out: the daily register would stop there.
void controllaNumeri(const Sessione &sessione, const std::vector<RigaEmergenza> &righe)
{
    QStringList staccati;
    for (int precedente = 0; const RigaEmergenza &riga : righe) {
        const int prima = riga.numero() - 1;
        if (prima > 0 && prima != precedente
            && !NumeroDuplicato(sessione, {riga.dt_protocollo.year(), 0, prima, riga.tipo}))
            staccati << riga.num_prot;
        precedente = riga.numero();
    }
    esigi(staccati.isEmpty(),
          u"Attenzione, prima di questi protocolli di emergenza mancherebbero dei numeri: "_s + staccati.join(u", "));
}

// Returns its number.
int registra(const Sessione &sessione, const RigaEmergenza &riga, bool colSuoNumero, const Regime &regime,
             QString &problemi)
{
    Chiave chiave{riga.dt_protocollo.year(), 0, 0, riga.tipo};
    chiave.numero = colSuoNumero ? riga.numero() : prossimoNumero(sessione, chiave);
    esigi(!NumeroDuplicato(sessione, chiave),
          u"Il numero di protocollo %1 è già stato utilizzato!"_s.arg(numeroTesto(chiave.numero)));
    Voce voce{.chiave = chiave,
              .dt_protocollo = riga.dt_protocollo,
              .dt_ricev_sped = riga.dt_ricev_sped,
              .dt_riferimento = riga.dt_riferimento,
              .Riferimento = riga.riferimento,
              .note = riga.oggetto,
              .argomenti = argomentiDi(sessione.db, riga, problemi),
              .corrispondente = riga.parte};
    if (voce.conLista())
        voce.componenti = componentiDellaLista(sessione.db, riga.parte.id);
    inserisciRighe(sessione, voce, regime);
    scriviSviluppoLista(sessione.db, voce);
    sessione.db.aggiorna(chiave.tabella(), {{u"emergenza"_s, notaDi(riga)}}, chiave.dove());
    return chiave.numero;
}

} // namespace

Recupero recuperaEmergenza(const Sessione &sessione, const std::vector<RigaEmergenza> &righe)
{
    for (const RigaEmergenza &riga : righe)
        esigi(riga.parte.id != 0, u"Occorre aggiornare l'anagrafica sul protocollo %1!"_s.arg(riga.num_prot));
    const auto ultimaData = [&sessione] { return DataUltimoProtocollo(sessione.db, false).data; };
    const QDate primaData = righe.at(0).dt_protocollo;
    const bool coiLoroNumeri = primaData < ultimaData();
    proseguiSe(!coiLoroNumeri || accettaFuoriSequenza(sessione.dialogo, ultimaData()));
    riprendiNumerazione(sessione, {primaData.year(), 0, 0, righe.at(0).tipo});

    const BloccoNumerazione blocco(sessione.db);
    Transazione transazione(sessione.db);
    esigi(coiLoroNumeri == (primaData < ultimaData()),
          u"Il registro di protocollo è cambiato nel frattempo: occorre ripetere l'operazione!"_s);
    const Regime regime = Regime::leggi(sessione);
    controllaGiorniAperti(sessione, righe); // again: a day may have been closed meanwhile
    if (regime.informatico() && coiLoroNumeri)
        controllaNumeri(sessione, righe);
    Recupero recupero;
    QList<int> numeri;
    for (const RigaEmergenza &riga : righe)
        numeri << registra(sessione, riga, coiLoroNumeri, regime, recupero.problemi);
    recupero.esito = u"Generati protocolli dal %1 al %2"_s.arg(numeri.first()).arg(numeri.last());
    registraAttivitaRGP(sessione, u"Recupero registro emergenza: "_s + recupero.esito + u"\r\n"_s + recupero.problemi);
    transazione.conferma();
    return recupero;
}

} // namespace Protocollo
