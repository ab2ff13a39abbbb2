/*
 * Carries a protocol entry between its database rows and the value Voce. Reading takes the entry's
 * row first, then its topics, and for entries that aren't internal its files and the members of a
 * list. The plain columns go through three tables that pair a column name with a field: colonne()
 * walks them to give values out, imposta() looks names up in them to take values in, and leggi()
 * uses one after the other. The parties are one or a list, and parti() hides the difference.
 */
#include "protocol/service/entry.h"

#include "core/setting_names.h"
#include "protocol/service/numbering.h"
#include "protocol/service/register_days.h"

namespace Protocollo {

namespace {

// A column listed in one of these three tables is read, handed out and taken back with no further
// code. It must exist in both registers, unless colonne() drops it for one.
const std::map<QString, QDate Voce::*> date{{u"dt_protocollo"_s, &Voce::dt_protocollo},
                                            {u"dt_ricev_sped"_s, &Voce::dt_ricev_sped},
                                            {u"dt_riferimento"_s, &Voce::dt_riferimento}};
const std::map<QString, QString Voce::*> testi{
    {u"Riferimento"_s, &Voce::Riferimento}, {u"note"_s, &Voce::note},   {u"archivio"_s, &Voce::archivio},
    {u"custom"_s, &Voce::custom},           {u"fonte"_s, &Voce::fonte}, {u"note_ext"_s, &Voce::note_ext}};
// These fields are QVariant so that a missing code stays null and isn't taken for 0.
const std::map<QString, QVariant Voce::*> codici{{u"mezzo_sped"_s, &Voce::mezzo_sped}, {u"id_uo"_s, &Voce::id_uo}};

QList<int> chiaviDi(Database &db, const QString &colonna, const QString &tabella, const Condizione &dove)
{
    QList<int> chiavi;
    // Column, table and condition go into the SQL as they are, and only dove.valori are bound, so
    // the texts must come from the program and not from what a user typed.
    for (const Riga &riga : db.righe(u"SELECT %1 FROM %2 WHERE %3"_s.arg(colonna, tabella, dove.testo), dove.valori))
        chiavi << riga.intero(0);
    return chiavi;
}

QList<int> fascicoliDi(const Sessione &sessione, const Chiave &chiave, int unico)
{
    QList<int> fascicoli;
    if (sessione.impostazioni(Impostazioni::ProtocolloFascicoliMultipli))
        fascicoli = chiaviDi(sessione.db, u"id_fascicolo"_s, u"prot_reg_fascicoli"_s, chiave.doveConTipo());
    // The file in the entry's own row may be absent from the table of multiple files, and then it
    // goes first: 4 with 7 and 9 gives 4, 7, 9, while 9 adds nothing. 0 stands for no file.
    if (unico != 0 && !fascicoli.contains(unico))
        fascicoli.prepend(unico);
    return fascicoli;
}

QList<Corrispondente> componentiDi(const Sessione &sessione, const Chiave &chiave)
{
    const Condizione dove = chiave.doveSenzaTipo();
    const QString nome = sqlNomeCorrispondente(sessione, u"lista.tipo_componente"_s, u"lista.id_componente"_s);
    QList<Corrispondente> componenti;
    for (const Riga &riga : sessione.db.righe(
             u"SELECT tipo_componente, id_componente FROM prot_sviluppo_liste AS lista WHERE %1 ORDER BY %2"_s.arg(
                 dove.testo, nome),
             dove.valori))
        componenti << Corrispondente{riga.testo(0).toUpper(), riga.intero(1)};
    return componenti;
}

} // namespace

Voce Voce::diOggi(const Sessione &sessione, const QString &tipo)
{
    const QDate oggi = Protocollo::oggi(sessione);
    // With single numbering the month is 0, so a day in May 2024 gives 2024, 0, and otherwise
    // 2024, 5. The number stays 0 until one is given.
    return {.chiave = {oggi.year(), numerazioneUnica(sessione, oggi.year()) ? 0 : oggi.month(), 0, tipo},
            .dt_protocollo = oggi,
            .dt_ricev_sped = oggi};
}

Voce Voce::leggi(const Sessione &sessione, const Chiave &chiave)
{
    const Condizione dove = chiave.dove();
    const auto riga =
        sessione.db.primaRiga(u"SELECT * FROM %1 WHERE %2"_s.arg(chiave.tabella(), dove.testo), dove.valori);
    esigi(riga.has_value(), u"Il protocollo %1 non esiste più!"_s.arg(numeroConAnno(chiave.numero, chiave.anno)));

    Voce voce{.chiave = chiave,
              .nuova = false,
              .argomenti = chiaviDi(sessione.db, u"id_contenuti"_s, chiave.tabellaArgomenti(), dove),
              .corrispondente = {riga->testo(u"tipo_corrispondente").toUpper(), riga->intero(u"id_corrispondente")},
              .mittdest_ext = riga->testo(u"mittdest_ext"),
              .id_origine = riga->testo(u"id_origine"),
              .annullato = riga->vero(u"annullato"),
              .allegati = riga->vero(u"allegati"),
              .Image = riga->vero(u"Image"),
              .cd_utente = riga->testo(u"cd_utente"),
              .Username = riga->testo(u"Username"),
              .dataora = riga->dataOra(u"dataora")};
    // Called here for the names alone, since its values are overwritten at once. The key must
    // already be set, because it decides which columns the register has.
    QVariantMap colonne = voce.colonne();
    // The pair holds references, so the assignment writes into the map itself.
    for (auto [nome, valore] : colonne.asKeyValueRange())
        valore = riga->valore(QStringView(nome));
    voce.imposta(colonne);
    // Internal entries leave emergenza, fascicoli and componenti empty.
    if (chiave.interno())
        return voce;
    voce.emergenza = riga->testo(u"emergenza").trimmed();
    voce.fascicoli = fascicoliDi(sessione, chiave, riga->intero(u"id_fascicolo"));
    if (voce.conLista())
        voce.componenti = componentiDi(sessione, chiave);
    return voce;
}

QVariantMap Voce::colonne() const
{
    QVariantMap valori;
    for (const auto &[nome, campo] : date)
        valori[nome] = testoONull((this->*campo).toString(Qt::ISODate));
    for (const auto &[nome, campo] : testi)
        valori[nome] = testoONull(this->*campo);
    for (const auto &[nome, campo] : codici)
        valori[nome] = this->*campo;
    // Each register lacks one of the two columns, and asking its row for that one would fail the
    // reading in leggi().
    valori.remove(chiave.interno() ? u"note_ext"_s : u"fonte"_s);
    return valori;
}

void Voce::imposta(const QVariantMap &colonne)
{
    for (const auto [nome, valore] : colonne.asKeyValueRange()) {
        // Only the columns in the map change. The first ten characters are the date, so
        // 2024-05-17T00:00:00 gives 17 May 2024, and a null gives an invalid date. A name in none
        // of the tables makes at() throw.
        if (date.contains(nome))
            this->*date.at(nome) = QDate::fromString(valore.toString().left(10), Qt::ISODate);
        else if (testi.contains(nome))
            this->*testi.at(nome) = valore.toString();
        else
            this->*codici.at(nome) = valore.isNull() ? QVariant() : QVariant(valore.toInt());
    }
}

QList<Corrispondente> Voce::parti() const
{
    if (conLista())
        return componenti;
    return corrispondente.tipo.isEmpty() ? QList<Corrispondente>() : QList{corrispondente};
}

void Voce::aggiungiParte(const Corrispondente &parte)
{
    // Taken before corrispondente changes, because parti() would then answer with the list.
    // Starting from nothing, A becomes the one party, B turns it into the list A, B, and A once
    // more changes nothing.
    const QList<Corrispondente> presenti = parti();
    if (presenti.isEmpty()) {
        corrispondente = parte;
    } else if (!presenti.contains(parte)) {
        corrispondente = listaManuale;
        componenti = presenti + QList{parte};
    }
}

QString chiaveBlocco(const Chiave &chiave)
{
    // All four parts count, as in 2024-5-17-OUT. Whoever locks an entry must build the text here,
    // or two users would hold different locks on the same one.
    return u"%1-%2-%3-%4"_s.arg(chiave.anno).arg(chiave.mese).arg(chiave.numero).arg(chiave.tipo);
}

} // namespace Protocollo
