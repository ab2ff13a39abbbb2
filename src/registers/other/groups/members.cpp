/*
 * Reads and writes the rows of componenti, and puts together the card of a person from his own
 * register. The three writers pass their change to scrivi, which wraps it in the group's lock and
 * a transaction. scheda serves both the member window and aggiungi, which uses it to find out
 * whether the person exists.
 */
#include "registers/other/groups/members.h"

#include "platform/database/locks.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/people/person_class.h"
#include "registers/common/people/web_flag.h"
#include "registers/other/records.h"

using namespace Componenti;

namespace {

// The change and the mark for publication are confirmed together: if cambio raises, as a failed
// esigi does, neither the mark nor conferma is reached. Locals are destroyed in reverse order, so
// the transaction ends before the lock is let go.
void scrivi(const Sessione &sessione, int gruppo, const std::function<void()> &cambio)
{
    const BloccoRecord blocco(sessione.db, u"gruppi"_s, gruppo);
    Transazione transazione(sessione.db);
    cambio();
    FlagWeb::impostaClasse(sessione, u"G", gruppo);
    transazione.conferma();
}

struct Fonte
{
    QString tipo; // empty: the profession
    std::array<std::pair<QString, IndirizzoPostale::Tipo>, 2> indirizzi; // with their captions
};

using enum IndirizzoPostale::Tipo;
// The first address of each pair goes to the first box of the window; for S that is the home, for
// C and P the office. E is absent, so a body gets an empty card.
const QHash<QString, Fonte> fonti{
    {u"C"_s, {{}, {{{u"Studio"_s, Studio}, {u"Abitazione"_s, Residenza}}}}},
    {u"P"_s, {u"Praticante"_s, {{{u"Studio"_s, Studio}, {u"Residenza"_s, Residenza}}}}},
    {u"S"_s, {u"Esterno"_s, {{{u"Abitazione"_s, Residenza}, {u"Studio"_s, Studio}}}}},
};

} // namespace

std::optional<QString> Componenti::carica(Database &db, const Componente &chi)
{
    const auto riga = db.primaRiga(u"SELECT ds_carica FROM componenti WHERE "_s + chi.dove().testo, chi.dove().valori);
    // A member without a role gives an empty text, a stranger gives nothing. aggiungi and frmComp
    // rely on the difference.
    return riga ? std::optional(riga->testo(0)) : std::nullopt;
}

void Componenti::aggiungi(const Sessione &sessione, const Componente &chi, const QString &carica)
{
    scrivi(sessione, chi.gruppo, [&] {
        // In effect asks whether the record was found: scheda puts a blank between surname and
        // name, so a card that was read is not empty even if both are. Both checks run under the
        // lock, so nobody else who takes it can add the same member before the INSERT.
        esigi(!scheda(sessione, chi.classe, chi.chiave).nominativo.isEmpty(), u" Il componente e' obbligatorio"_s);
        esigi(!Componenti::carica(sessione.db, chi), u"Questo componente esiste già in questo gruppo!"_s);
        // dove() gives group, class and key in the order of the first three columns.
        sessione.db.esegui(u"INSERT INTO componenti (cd_gruppo, cd_classe, cd_matr, ds_carica) VALUES (?, ?, ?, ?)"_s,
                           chi.dove().valori, testoONull(carica));
    });
}

void Componenti::cambiaCarica(const Sessione &sessione, const Componente &chi, const QString &carica)
{
    scrivi(sessione, chi.gruppo, [&] {
        sessione.db.aggiorna(u"componenti"_s, {{u"ds_carica"_s, testoONull(carica)}}, chi.dove());
    });
}

void Componenti::togli(const Sessione &sessione, const Componente &chi)
{
    scrivi(sessione, chi.gruppo,
           [&] { sessione.db.esegui(u"DELETE FROM componenti WHERE "_s + chi.dove().testo, chi.dove().valori); });
}

Scheda Componenti::scheda(const Sessione &sessione, const QString &classe, int chiave)
{
    using enum IndirizzoPostale::Parte;
    // A class without a Fonte stops here, before its register is read.
    const auto persona = fonti.contains(classe) ? AltriRegistri::leggi(sessione.db, classe, chiave) : std::nullopt;
    if (!persona)
        return {};
    const Fonte fonte = fonti[classe];
    const TabellaPersona tabella = tabellaPersona(classe);
    const SqlPosta posta(classe, {SqlPosta::Regola::Mai, Nessuno});
    Scheda sua{.tipo = fonte.tipo.isEmpty() ? sessione.edizione.professione : fonte.tipo,
               .nominativo = persona->testo(u"ds_cognome").trimmed() + u' ' + persona->testo(u"ds_nome"),
               .email = persona->testo(u"ds_internet"),
               .pec = persona->testo(u"ds_legalmail")};
    for (size_t i = 0; i < sua.indirizzi.size(); ++i) {
        const auto &[titolo, tipo] = fonte.indirizzi[i];
        // Column 0 says whether this type is the one chosen for the post. The six parts after it
        // must keep the order of Scheda::Indirizzo::dati, since the window fills its boxes by
        // index.
        QStringList colonne{posta.secondo({{tipo, u"1"_s}})};
        for (const auto parte : {Via, Cap, Comune, Provincia, Tel, Fax})
            colonne << posta.di(tipo, parte);
        // The arrow without a test relies on leggi having found this same key above.
        const QStringList dati = QVariant(sessione.db
                                              .primaRiga(u"SELECT %1 FROM %2 WHERE %3 = ?"_s.arg(
                                                             colonne.join(u", "), tabella.nome, tabella.chiave),
                                                         chiave)
                                              ->valori())
                                     .toStringList();
        // Columns 1 to 6 become dati 0 to 5, and a "1" in column 0 sets the flag.
        sua.indirizzi[i] = {titolo, dati.mid(1), dati[0] == u"1"};
    }
    return sua;
}
