/*
 * Compares an entry before and after a change, and writes what differs as text. Each helper
 * returns whole lines with their line ends, or nothing, so PreparaModifiche() can simply join the
 * pieces and stays empty when none has anything to say. Single values are compared as the texts a
 * reader would see, with codes turned into names by the database; files, topics and parties are
 * compared as sets, once for what was added and once for what was removed.
 */
#include "core/setting_names.h"
#include "platform/values/texts.h"
#include "protocol/service/entry.h"
#include "protocol/service/file_assignment.h"
#include "protocol/service/rights.h"

// What the change log says of a modified entry.
namespace Protocollo {

namespace {

const QString aCapo = u"\r\n"_s;

QString variazione(const QString &etichetta, const QString &prima, const QString &dopo)
{
    // An empty result must stay empty: a line end added to it would make an unchanged entry look
    // modified.
    const QString riga = Testi::testoModifica(etichetta, prima, dopo);
    return riga.isEmpty() ? riga : riga + aCapo;
}

// A line for each that the others lack.
template<class T, class Nome>
QString soloIn(const QList<T> &questi, const QList<T> &altri, const QString &parola, const Nome &nome)
{
    // T needs qHash and == for the set. The lines follow the order of the first list, and a change
    // of order alone gives none. From 1, 2 to 2, 3 the two calls report 3 as added and 1 as
    // removed.
    const QSet<T> presenti(altri.begin(), altri.end());
    QString righe;
    for (const T &uno : questi) {
        if (!presenti.contains(uno))
            righe += parola + u" ["_s + nome(uno) + u']' + aCapo;
    }
    return righe;
}

QString deiFascicoli(const Sessione &sessione, const Voce &prima, const Voce &dopo)
{
    const auto nome = [&](int id) { return clsFascicolo::Leggi(sessione.db, id); };
    // Without multiple files only the first one counts, and value(0) gives 0 for an empty list.
    if (!sessione.impostazioni(Impostazioni::ProtocolloFascicoliMultipli))
        return variazione(u"Fascicolo"_s, nome(prima.fascicoli.value(0)), nome(dopo.fascicoli.value(0)));
    return soloIn(dopo.fascicoli, prima.fascicoli, u"Aggiunto Fascicolo"_s, nome)
           + soloIn(prima.fascicoli, dopo.fascicoli, u"Eliminato Fascicolo"_s, nome);
}

QString degliArgomenti(Database &db, const Voce &prima, const Voce &dopo)
{
    const auto nome = [&](int id) {
        // One query for each topic that differs; those on both sides cost none.
        return db.valore(u"SELECT descr FROM prot_contenuti WHERE id = ?"_s, id).toString();
    };
    return soloIn(dopo.argomenti, prima.argomenti, u"Aggiunto argomento:"_s, nome)
           + soloIn(prima.argomenti, dopo.argomenti, u"Eliminato argomento:"_s, nome);
}

QString delleParti(const Sessione &sessione, const Voce &prima, const Voce &dopo)
{
    const QString ruolo = dopo.chiave.tipo == u"OUT" ? u"DESTINATARIO"_s : u"MITTENTE"_s;
    // Free text has no parties to compare, so the two texts are compared instead. The entry as it
    // was decides this, not the new one.
    if (prima.corrispondente.tipo.isEmpty())
        return variazione(ruolo, prima.mittdest_ext, dopo.mittdest_ext);
    const auto nome = [&](const Corrispondente &parte) { return LeggiMittDest(sessione, parte).denominazione; };
    // parti() levels one party and a list: going from A alone to the list A, B reports B as added
    // and says nothing of the list.
    const QString righe = soloIn(dopo.parti(), prima.parti(), u"Aggiunto"_s, nome)
                          + soloIn(prima.parti(), dopo.parti(), u"Eliminato"_s, nome);
    return righe.isEmpty() ? righe : ruolo + u':' + aCapo + righe;
}

} // namespace

QString PreparaModifiche(const Sessione &sessione, const Voce &prima, const Voce &dopo, const QString &allegati)
{
    Database &db = sessione.db;
    const auto mezzo = [&](const Voce &voce) {
        // A null code matches no row, since in SQL a comparison with NULL is never true.
        return db.valore(u"SELECT descr FROM mezzi_spedizione WHERE id = ?"_s, voce.mezzo_sped).toString();
    };
    const auto immagine = [](const Voce &voce) { return voce.Image ? u"presente"_s : u"assente"_s; };

    QString testo = variazione(u"Data Protocollo"_s, testoData(prima.dt_protocollo), testoData(dopo.dt_protocollo));
    testo += variazione(u"Data Ricev./Sped."_s, testoData(prima.dt_ricev_sped), testoData(dopo.dt_ricev_sped));
    testo += variazione(u"Data Riferimento"_s, testoData(prima.dt_riferimento), testoData(dopo.dt_riferimento));
    testo += deiFascicoli(sessione, prima, dopo);
    testo += variazione(u"Unità Organizzativa"_s, LeggiIdUO(db, prima.id_uo), LeggiIdUO(db, dopo.id_uo));
    testo += variazione(u"Num. Riferimento"_s, prima.Riferimento, dopo.Riferimento);
    testo += variazione(u"Oggetto"_s, prima.note, dopo.note);
    testo += variazione(u"Posizione Archivio"_s, prima.archivio, dopo.archivio);
    testo += variazione(u"Mezzo Spedizione"_s, mezzo(prima), mezzo(dopo));
    testo += variazione(u"Immagine"_s, immagine(prima), immagine(dopo));
    // Annotations are logged only where the setting names them.
    if (sessione.impostazioni(Impostazioni::ProtocolloRegVarAgg).contains(u"Annotazioni"))
        testo += variazione(u"Annotazioni"_s, prima.note_ext, dopo.note_ext);
    testo += degliArgomenti(db, prima, dopo);
    // This text must bring its own line ends, the last included, or the heading of the parties
    // would run on in the same line.
    if (!allegati.isEmpty())
        testo += u"ALLEGATI:"_s + aCapo + allegati;
    return testo + delleParti(sessione, prima, dopo);
}

} // namespace Protocollo
