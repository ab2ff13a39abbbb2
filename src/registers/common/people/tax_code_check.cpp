/*
 * Checks a typed tax code against the person's data, and separately looks for other records that
 * already hold it. The comparison works on the trimmed upper-case text: a match returns that text
 * at once, while any other outcome goes to the window frmFisc2, whose confirmed text becomes the
 * result. The duplicate search only reads the database and asks the user.
 */
#include "registers/common/people/tax_code_check.h"

#include "core/catalogue.h"
#include "core/operations.h"
#include "registers/common/people/person_class.h"

namespace {

// Empty, with a warning, when the data don't give a code.
QString calcolato(const Sessione &sessione, const CodiceFiscale::Persona &persona, const QString &luogo)
{
    try {
        return CodiceFiscale::calcola(persona, luogo);
    } catch (const Errore &errore) {
        sessione.dialogo.mostra(QString::fromUtf8(errore.what()), Icona::Avviso, sessione.edizione.titoloEnte);
        return {};
    }
}

} // namespace

std::optional<QString> CodiceFiscale::verifica(const Sessione &sessione, QWidget *padre, const QString &codice,
                                               const Persona &persona, bool puoCambiare)
{
    const QString digitato = codice.trimmed().toUpper();
    const QString luogo = codiceLuogo(sessione.db, persona);
    // When the place of birth isn't known, positions 12 to 15 of the typed code are used for it,
    // so the comparison still covers the other characters.
    const QString giusto = calcolato(sessione, persona, luogo.isEmpty() ? codiceLuogo(digitato) : luogo);
    // A code with letters in place of digits is right too, if its own control letter is.
    if (!giusto.isEmpty() && senzaOmocodia(digitato) == giusto && valido(digitato)) {
        if (!puoCambiare) // the user asked for this check, and waits for an answer
            sessione.dialogo.mostra(u"Il codice fiscale corrisponde ai dati anagrafici."_s, Icona::Informazione,
                                    sessione.edizione.titoloEnte);
        return digitato;
    }
    // Also reached with an empty calculated code, after calcolato has shown its warning.
    const Passaggio scelta = Catalogo::apri(sessione, u"frmFisc2"_s,
                                            {.operazione = puoCambiare ? QString() : Operazioni::SolaLettura,
                                             .dati = Confronto{digitato, giusto, persona.cognome, persona.nome}},
                                            padre);
    return scelta.confermato ? std::optional(scelta.testo) : std::nullopt;
}

bool CodiceFiscale::confermaSeDiAltri(const Sessione &sessione, QStringView classe, const QVariantMap &cambiati,
                                      int chiave)
{
    const TabellaPersona tabella = tabellaPersona(classe);
    // The record's own key is left out, so it doesn't count as its own duplicate. Without another
    // holder the question isn't asked and the result is true.
    return !sessione.db.esiste(u"SELECT 1 FROM %1 WHERE cd_fiscale = ? AND %2 <> ?"_s.arg(tabella.nome, tabella.chiave),
                               cambiati.value(u"cd_fiscale"_s), chiave)
           || sessione.dialogo.domanda(u"Codice fiscale già presente in archivio ! Continuare ?"_s,
                                       sessione.edizione.titoloEnte, {Risposta::Ok, Risposta::Annulla}, Icona::Errore,
                                       Risposta::Annulla)
                  == Risposta::Ok;
}
