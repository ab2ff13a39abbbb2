#include "protocol/service/numbering.h"

#include "core/setting_names.h"

namespace Protocollo {

BloccoNumerazione::BloccoNumerazione(Database &db)
{
    try {
        m_blocco.emplace(db, u"prot_rgp"_s);
    } catch (const TabellaInUso &) {
        throw Rifiuto(u"Un altro utente ha bloccato il registro giornaliero del protocollo oppure sta inserendo un "
                      "nuovo protocollo!"_s);
    }
}

bool numerazioneUnica(const Sessione &sessione, int anno)
{
    return anno >= sessione.impostazioni(Impostazioni::AnnoProtocolloNumerazioneUnica);
}

int NewIdProt(const Sessione &sessione, int anno, int mese, const QString &tipo)
{
    const Chiave chiave{anno, mese, 0, tipo};
    Condizione dove{u"anno = ? AND mese = ?"_s, {anno, mese}};
    if (!chiave.interno() && !numerazioneUnica(sessione, anno))
        dove += {u" AND tipo = ?"_s, {tipo}};
    return sessione.db.valore(u"SELECT MAX(id_prot) FROM %1 WHERE %2"_s.arg(chiave.tabella(), dove.testo), dove.valori)
               .toInt()
           + 1;
}

// After the first year of the single numbering a number is taken whatever the month and kind of its entry.
bool NumeroDuplicato(const Sessione &sessione, const Chiave &chiave)
{
    const int primoAnno = sessione.impostazioni(Impostazioni::AnnoProtocolloNumerazioneUnica);
    Condizione dove = chiave.anno >= primoAnno ? chiave.doveSenzaTipo() : chiave.dove();
    if (!chiave.interno() && chiave.anno > primoAnno) // naming the months lets the table's key find it
        dove = {u"anno = ? AND mese IN (0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12) AND id_prot = ?"_s,
                {chiave.anno, chiave.numero}};
    return sessione.db.esiste(u"SELECT 1 FROM %1 WHERE %2"_s.arg(chiave.tabella(), dove.testo), dove.valori);
}

int prossimoNumero(const Sessione &sessione, Chiave chiave)
{
    chiave.numero = NewIdProt(sessione, chiave.anno, chiave.mese, chiave.tipo);
    esigi(chiave.numero > 0, u"Errore durante l'assegnazione del numero di protocollo!"_s);
    while (NumeroDuplicato(sessione, chiave))
        ++chiave.numero;
    return chiave.numero;
}

UltimoProtocollo DataUltimoProtocollo(Database &db, bool flInterno)
{
    const Record riga =
        *db.primaRiga(u"SELECT (SELECT MAX(dt_protocollo) FROM %1), (SELECT MAX(id_prot) FROM %1)"_s.arg(
            flInterno ? u"prot_interno" : u"prot_registrazione"));
    return {riga.data(0), riga.intero(1)};
}

bool CheckDtRicevSped(Dialogo &dialogo, const QString &tipo, QDate DtProtocollo, QDate DtRicevSped,
                      const QString &IdProt)
{
    const QString quale = IdProt.isEmpty() ? QString() : u" ("_s + IdProt.trimmed() + u')';
    if (!DtRicevSped.isValid())
        throw Rifiuto(u"Attenzione, la data del ricevimento è errata o mancante!"_s + quale);
    if (tipo == u"IN" && DtRicevSped > DtProtocollo)
        throw Rifiuto(u"Attenzione, la data del ricevimento non può essere successiva alla data del protocollo!"_s
                      + quale);
    if (tipo != u"OUT" || DtRicevSped >= DtProtocollo)
        return true;
    return dialogo.conferma(u"Attenzione, la data della spedizione è antecedente alla data del protocollo!"_s + quale
                                + u"\nConfermi?"_s,
                            {}, Icona::Avviso);
}

} // namespace Protocollo
