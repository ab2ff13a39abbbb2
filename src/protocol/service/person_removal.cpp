/*
 * Deletes a person's record after checking that no protocol entry, due or payment refers to it.
 * Each check asks for a text listing the uses, and an empty text means there are none. The
 * deletion repeats the checks itself, so a caller need not run them first.
 */
#include "protocol/service/person_removal.h"

#include "protocol/service/archive.h"
#include "protocol/service/parties.h"
#include "registers/common/people/person_key.h"
#include "registers/common/people/photos.h"
#include "registers/common/people/web_flag.h"

namespace {

void esigiSenza(const QString &cosa, const QString &dove)
{
    esigi(dove.isEmpty(), u"Ci sono %1 per questa anagrafica. Cancellazione annullata!\n\n"_s.arg(cosa) + dove, {},
          Icona::Avviso);
}

} // namespace

void Anagrafiche::esigiEliminabile(Database &db, QStringView classe, int chiave)
{
    const auto elenco = [&](const QString &sql, const QString &lettera) {
        // Without rows group_concat gives NULL, and so does 'Anni: ' put before it; both become
        // the empty text that esigiSenza accepts.
        return db.valore(sql, lettera, chiave).toString();
    };
    // The protocol has its own letters: class C is looked up there as A. A class that is not in
    // this map skips the protocol checks, while dues and payments are searched by the class
    // itself.
    static const std::map<QStringView, QString> parti{{u"C", u"A"_s}, {u"P", u"P"_s}, {u"S", u"S"_s}};
    if (const auto parte = parti.find(classe); parte != parti.end()) {
        esigiSenza(u"dei Protocolli inseriti"_s, Protocollo::ProtocolliDelCorrispondente(db, {parte->second, chiave}));
        esigiSenza(u"dei Protocolli (Interno) inseriti"_s,
                   elenco(u"SELECT group_concat(id_prot || '/' || anno, ', ') FROM prot_interno "
                          "WHERE tipo_corrispondente = ? AND id_corrispondente = ?"_s,
                          parte->second));
    }
    const QString anni =
        u"SELECT 'Anni: ' || group_concat(DISTINCT cd_ann_comp) FROM %1 WHERE cd_tip_collegio = ? AND cd_matr = ?"_s;
    esigiSenza(u"delle quote dovute"_s, elenco(anni.arg(u"quote_dovute"_s), classe.toString()));
    esigiSenza(u"dei versamenti"_s, elenco(anni.arg(u"quote_pagate"_s), classe.toString()));
}

void Anagrafiche::elimina(const Sessione &sessione, Transazione &transazione, QStringView classe, int chiave)
{
    esigiEliminabile(sessione.db, classe, chiave);
    Protocollo::Deposito documenti = Archivio::fileDi(sessione, classe, chiave);
    FlagWeb::impostaChiLoNomina(sessione.db, classe, chiave);
    ChiavePersona::elimina(sessione.db, classe, chiave);
    documenti.metti();
    Protocollo::Deposito::conferma(transazione, {&documenti});
    // The photo goes last, after the commit: an exception in an earlier step skips this, so a
    // record that stays keeps its photo.
    Foto::elimina(sessione, classe, chiave);
}
