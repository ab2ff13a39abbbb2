/*
 * Builds an XML stamp of a registered entry and adds it to the attachments. GeneraSegnatura()
 * locks and reads the entry, segnaturaDi() composes the tree from the sender's data and one node
 * per party, and the new file and its database changes are then confirmed together. Missing codes
 * or addresses stop the work while the tree is being built, before anything is stored.
 * conRecapiti() is a separate test on the kind of party.
 */
#include "protocol/entries/stamp_file.h"

#include "platform/database/locks.h"
#include "platform/values/long_work.h"
#include "platform/xml/xml_tree.h"
#include "protocol/entries/entry_actions.h"
#include "protocol/service/attachments.h"
#include "protocol/service/logs.h"
#include "registers/common/people/email.h"

namespace Protocollo {

namespace {

using Nodo = NodoXml;

Nodo indirizzoTelematico(const QString &casella)
{
    return {"IndirizzoTelematico", casella, {}, {{u"tipo"_s, u"smtp"_s}}};
}

Nodo origine(const Sessione &sessione, const Nodo &codice)
{
    const auto ente = sessione.db.primaRiga(u"SELECT * FROM collegio_provinciale"_s);
    // Without a row for the office every value is empty, so the check on the address below refuses
    // that case too.
    const auto dato = [&](QStringView colonna) { return ente ? ente->testo(colonna) : QString(); };
    // The e_mail address is used only where legalmail is empty.
    const QString casella = dato(u"legalmail").isEmpty() ? dato(u"e_mail") : dato(u"legalmail");
    esigi(!casella.isEmpty(), u"Attenzione, email e PEC non inserite sull'anagrafica dell'Ente!"_s);
    const Nodo nome{"Denominazione", sessione.collegio.nome};
    const Nodo indirizzo = Nodo::con("Indirizzo", {{"Toponimo", dato(u"ds_ind")},
                                                   {"Civico"},
                                                   {"CAP", dato(u"cd_cap")},
                                                   {"Comune", dato(u"ds_citta")},
                                                   {"Provincia", dato(u"cd_sg_prov")}});
    const Nodo unita = Nodo::con("UnitaOrganizzativa", {nome, Nodo::con("IndirizzoPostale", {nome, indirizzo})});
    return Nodo::con("Origine", {indirizzoTelematico(casella),
                                 Nodo::con("Mittente", {Nodo::con("Amministrazione", {nome, codice, unita})})});
}

Nodo destinazione(const MittDest &parte)
{
    // One party without a valid address stops the whole stamp, and the message names that party.
    esigi(indirizzoEmailValido(parte.pec),
          u"Indirizzo PEC del destinatario '%1' non inserito o non valido!"_s.arg(parte.denominazione));
    const Nodo amministrazione = Nodo::con("Amministrazione", {Nodo{"Denominazione", parte.denominazione}});
    return Nodo::con("Destinazione", {indirizzoTelematico(parte.pec), Nodo::con("Destinatario", {amministrazione})});
}

QByteArray segnaturaDi(const Sessione &sessione, const Voce &voce)
{
    // Trimmed first, so a code made of spaces counts as missing.
    const Nodo codice{"CodiceAmministrazione", sessione.collegio.codiceIpa.trimmed()};
    esigi(!codice.testo.isEmpty(), u"Attenzione, codice IPA non inserito sull'anagrafica dell'Ente!"_s);
    std::vector<Nodo> intestazione{
        Nodo::con("Identificatore", {codice,
                                     {"CodiceAOO"},
                                     {"NumeroRegistrazione", numeroTesto(voce.chiave.numero)},
                                     {"DataRegistrazione", voce.dt_protocollo.toString(Qt::ISODate)}}),
        origine(sessione, codice)};
    // An entry with a list gets one destination for each member, any other entry exactly one.
    const QList<Corrispondente> parti = voce.conLista() ? voce.componenti : QList{voce.corrispondente};
    LavoroLungo lavoro(u"Generazione della segnatura"_s, int(parti.size()));
    for (int fatte = 0; const Corrispondente &parte : parti) {
        // The progress shows the parties already done: 0, 1 and 2 for three of them.
        lavoro.vaiA(fatte++);
        intestazione.push_back(destinazione(LeggiMittDest(sessione, parte)));
    }
    // The vector's order is the order in the document, so the subject goes in after the last
    // destination.
    intestazione.push_back({"Oggetto", voce.note});

    return Nodo::con("Segnatura", {Nodo::con("Intestazione", intestazione)}).documento();
}

} // namespace

bool conRecapiti(const Voce &voce)
{
    // The list is tested first, so an entry that has one passes whatever type its single party
    // holds.
    return voce.conLista() || !(voce.corrispondente.tipo.isEmpty() || voce.corrispondente.tipo == u"L");
}

void GeneraSegnatura(const Sessione &sessione, const Chiave &chiave)
{
    // Taken before reading and held to the end of the function, so the entry that is stamped is
    // the one that gets saved, and two runs can't both find the stamp absent.
    const BloccoRecord blocco(sessione.db, chiave.tabella(), chiaveBlocco(chiave));
    const Voce voce = Voce::leggi(sessione, chiave);
    cDocumento documento(sessione, chiave, voce.dt_protocollo);
    esigi(!documento.flSegnatura(), u"Il protocollo ha già una segnatura!"_s);
    documento.NuovoAllegato(
        u"Segnatura_%1_%2.xml"_s.arg(sessione.dialogo.adesso().toString(u"yyyyMMdd_HHmmss")).arg(chiave.numero),
        segnaturaDi(sessione, voce));

    documento.chiediSegnature();
    // The attachments are prepared before the transaction opens, which keeps the time spent inside
    // it short.
    Deposito deposito = documento.SalvaAllegati({voce.argomenti, voce.id_uo});
    Transazione transazione(sessione.db);
    if (Regime::leggi(sessione).informatico() && !chiave.interno())
        controllaGiornoModifica(sessione); // one more attachment is a modification like any other
    impostaSegno(sessione.db, chiave, u"allegati"_s, true);
    // The same entry stands for before and after: its own fields don't change, and only the
    // attachments' changes are logged.
    RegProtModifica(sessione, chiave, PreparaModifiche(sessione, voce, voce, documento.Modifiche()));
    deposito.metti();
    // The transaction and the deposited files are confirmed in one call, and the temporary files
    // go only after that.
    Deposito::conferma(transazione, {&deposito});
    documento.EliminaTemp();
}

} // namespace Protocollo
