/*
 * Builds the letter that calls a group to a meeting. It reads the group's row, refuses if that is
 * gone, fills the template's fields, venue list and agenda bookmark, and returns the letter to the
 * caller.
 */
#include "registers/other/groups/convocation.h"

#include "registers/other/groups/heads.h"
#include "registers/other/records.h"

Lettera Gruppi::convocazione(const Sessione &sessione, int gruppo, const QDateTime &quando,
                             const QString &ordineDelGiorno)
{
    Database &db = sessione.db;
    const auto suo = AltriRegistri::leggi(db, u"G", gruppo);
    esigi(suo.has_value(), u"Il gruppo è stato cancellato da un altro utente."_s);
    Lettera lettera(sessione, u"Lettera Convocazione Commissione.doc"_s);
    lettera.imposta(u"albocitta"_s, sessione.collegio.citta);
    lettera.imposta(u"Data"_s, testoData(quando.date()));
    lettera.imposta(u"Ora"_s, quando.toString(formaOra));
    lettera.imposta(u"Commissione"_s, suo->testo(u"ds_descrizione"));
    // Without a head of a known class firmatario() gives an empty string, and the field is then
    // left as it is.
    if (const QString responsabile = Responsabili::firmatario(sessione.db, gruppo); !responsabile.isEmpty())
        lettera.imposta(u"NomeResponsabile"_s, responsabile);

    DocumentoWord &documento = lettera.documento();
    const int sedi = documento.campo(u"IndirizzoSede");
    for (const QVariant &sede :
         {db.valore(u"SELECT ds_ind FROM collegio_provinciale"_s), suo->valore(u"ds_indirizzo")}) {
        // A negative index means that the template has no such field; an empty address adds no
        // entry.
        if (sedi >= 0 && !sede.toString().isEmpty())
            documento.aggiungiVoce(sedi, sede.toString());
    }
    if (documento.contieneSegnalibro(u"OrdineDelGiorno"_s))
        documento.scriviAlSegnalibro(u"OrdineDelGiorno"_s, ordineDelGiorno);
    return lettera;
}
