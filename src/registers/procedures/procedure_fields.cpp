/*
 * Supplies what several procedure windows show alike: the heading with a member's name and number,
 * the list of sections and the register's title, according to the session's edition.
 */
#include "registers/procedures/procedure_fields.h"

#include "registers/common/people/registration_number.h"
#include "registers/common/status/sections.h"

Elemento intestazioneMembro(const Sessione &sessione, int cdMatr)
{
    const auto membro =
        sessione.db.primaRiga(u"SELECT ds_cognome, ds_nome FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
    // Thrown while a window is being constructed, as in frmcaric, this keeps it from opening for a
    // person who is not on record.
    if (!membro)
        throw Errore(sessione.edizione.il() + sessione.edizione.professione.toLower() + u" non è in anagrafica!"_s);
    const auto valore = [](const char16_t *nome, const QString &testo) {
        return conNome(QStringView(nome).toString(), new Scritta(testo));
    };
    return Intestazione{{u"Cognome", valore(u"icognome", membro->testo(0))},
                        {u"Nome", valore(u"inome", membro->testo(1))},
                        {u"Num. iscriz.", valore(u"numero", NumeroIscrizione::testo(sessione, u"C", cdMatr))}};
}

CampoLista *listaSezioni(const Sessione &sessione)
{
    auto *lista = conNome(u"sezione"_s, new CampoLista);
    // An edition without section letters gets the field with no entries, not a null pointer.
    if (!sessione.edizione.conLettera())
        return lista;
    for (const QString &sezione : Sezioni::tutte(sessione)) {
        // The blanks stand inside MIN, so a missing description adds nothing: section A shows as
        // "A  Text" or plain "A". MIN also makes one value of several rows. The entry's value
        // remains the bare letter.
        const QString nome = sessione.edizione.numerazione == Numerazione::SezioneDoppia
                                 ? sessione.db
                                       .valore(u"SELECT MIN('  ' || Descrizione) FROM tb_settori WHERE AppName = ? "
                                               "AND Sezione = ?"_s,
                                               sessione.edizione.codice, sezione)
                                       .toString()
                                 : QString();
        lista->aggiungi(sezione + nome, sezione);
    }
    lista->setCurrentIndex(0);
    return lista;
}

QString nomeRegistro(const Sessione &sessione, bool elencoSpeciale)
{
    return elencoSpeciale ? u"Elenco Speciale"_s : sessione.edizione.nomeRegistro();
}
