/*
 * Moves protocol entries from a correspondent to the professional or trainee with the same tax
 * code, both where he is the entry's own party and where he is a member of its list.
 * AggiornaProtAlboDaCorrispondenti does one person in one transaction;
 * AggiornaProtAlboDaCorrispondentiTutti runs passata over the matches, first for type A and then
 * for type P, and writes a log. What was moved no longer has type C, so a second run doesn't find
 * it again.
 */
#include "protocol/service/repointing.h"

#include "platform/values/long_work.h"

namespace Protocollo {

namespace {

const QString domanda = u"Vuoi aggiornare i protocolli inseriti come corrispondente per questa anagrafica?"_s;

// The column's name ends so: "corrispondente" of an entry, "componente" of its list.
Condizione daSpostare(const QString &colonna, const QString &codfisc, int anno, int numero)
{
    Condizione dove{
        u"tipo_%1 = 'C' AND id_%1 IN (SELECT id FROM prot_corrispondenti WHERE cd_fiscale = ?)"_s.arg(colonna),
        {codfisc}};
    if (anno > 0)
        dove += {u" AND anno = ?"_s, {anno}};
    if (numero > 0)
        dove += {u" AND id_prot = ?"_s, {numero}};
    return dove;
}

// Persons and correspondents with the same tax code. Who is on the register comes first, and so gets the entries.
std::vector<Record> coppie(Database &db, bool iscritti)
{
    // The table joined and the one looked up swap with iscritti, so that anche tells whether the
    // person stands in the other one as well. Blank tax codes are left out, since they would pair
    // strangers.
    return db.tutte(u"SELECT p.cd_matr, c.cd_fiscale, upper(trim(c.denominazione)) AS corrispondente, "
                    "upper(trim(COALESCE(p.ds_cognome, '') || ' ' || COALESCE(p.ds_nome, ''))) AS persona, "
                    "(SELECT COALESCE(ds_cognome, '') || ' ' || COALESCE(ds_nome, '') FROM %2 "
                    "WHERE cd_fiscale = c.cd_fiscale) AS anche "
                    "FROM prot_corrispondenti c JOIN %1 p USING (cd_fiscale) WHERE trim(c.cd_fiscale) <> '' "
                    "ORDER BY c.cd_fiscale, p.%3 IN ('IS', 'SO') DESC"_s.arg(
                        iscritti ? u"ragioniere" : u"praticante", iscritti ? u"praticante" : u"ragioniere",
                        iscritti ? u"cd_stato_attuale" : u"cd_stato_corr"));
}

int passata(const Sessione &sessione, const QString &tipo, QTextStream &diario)
{
    int totale = 0;
    // Read to the end beforehand, because the loop asks the user and writes.
    const std::vector<Record> tutte = coppie(sessione.db, tipo == u"A");
    LavoroLungo lavoro(u"Aggiornamento dei protocolli"_s, int(tutte.size()));
    for (int fatte = 0; const Record &coppia : tutte) {
        lavoro.vaiA(fatte++); // each person is done by himself, and stands in the log
        const QString corrispondente = coppia.testo(u"corrispondente");
        const QString persona = coppia.testo(u"persona");
        const QString codfisc = coppia.testo(u"cd_fiscale");
        // Equal names go through unasked; a no skips this person alone.
        if (corrispondente != persona
            && !sessione.dialogo.conferma(u"Attenzione, l'anagrafica del corrispondente "_s + corrispondente
                                          + u" diversa da quella del Professionista/Praticante "_s + persona + u"!\n"_s
                                          + domanda))
            continue;
        const int spostati =
            AggiornaProtAlboDaCorrispondenti(sessione, {tipo, coppia.intero(u"cd_matr")}, codfisc, 0, 0, &diario);
        if (spostati == 0)
            continue;
        totale += spostati;
        diario << tipo << "  " << codfisc << "  " << corrispondente << " -> " << persona;
        if (!coppia.nullo(u"anche"))
            diario << " [Anche: " << coppia.testo(u"anche") << ']';
        diario << '\n' << QString(86, u'-') << Qt::endl;
    }
    return totale;
}

} // namespace

int AggiornaProtAlboDaCorrispondenti(const Sessione &sessione, const Corrispondente &persona, const QString &codfisc,
                                     int AnnoProt, int IdProt, QTextStream *diario)
{
    if (persona.tipo != u"A" && persona.tipo != u"P")
        throw Rifiuto(u"AggiornaProtAlboDaCorrispondenti: attenzione, la classe è errata!"_s);
    // A blank code would take in the correspondents whose own code is blank, whoever they are.
    if (codfisc.trimmed().isEmpty())
        return 0;
    const Condizione suoi = daSpostare(u"corrispondente"_s, codfisc, AnnoProt, IdProt);
    const Condizione inLista = daSpostare(u"componente"_s, codfisc, AnnoProt, IdProt);
    // AND binds tighter than OR, so this reads as his own entries, or the lists with him in them.
    // It needs parentheses before another condition is added.
    const Condizione dove = suoi
                            + Condizione{u" OR tipo_corrispondente = 'L' AND (anno, mese, id_prot) IN "
                                         "(SELECT anno, mese, id_prot FROM prot_sviluppo_liste WHERE "_s}
                            + inLista + Condizione{u")"_s};
    // Must be read before the updates: afterwards the condition no longer finds these entries, and
    // neither count nor log could be made.
    const std::vector<Record> protocolli = sessione.db.tutte(
        u"SELECT anno, strftime('%d/%m/%Y', dt_protocollo), tipo, id_prot, note FROM prot_registrazione WHERE "_s
            + dove.testo + u" ORDER BY anno, mese, id_prot"_s,
        dove.valori);
    // The question comes before the transaction opens, so no lock is held while the user thinks.
    if (protocolli.empty() || (!diario && !sessione.dialogo.conferma(domanda)))
        return 0;

    Transazione transazione(sessione.db);
    // Only suoi, not dove: an entry addressed to a list keeps its type L, and just the member's
    // row changes below.
    sessione.db.aggiorna(u"prot_registrazione"_s,
                         {{u"tipo_corrispondente"_s, persona.tipo}, {u"id_corrispondente"_s, persona.id}}, suoi);
    // A list may have held him twice.
    sessione.db.esegui(u"UPDATE OR REPLACE prot_sviluppo_liste SET tipo_componente = ?, id_componente = ? WHERE "_s
                           + inLista.testo,
                       QVariantList{persona.tipo, persona.id} + inLista.valori);
    transazione.conferma();
    const int spostati = int(protocolli.size());
    const QString esito = u"Aggiornati nr. %1 protocolli."_s.arg(spostati);
    if (!diario) {
        sessione.dialogo.mostra(esito);
        return spostati;
    }
    for (const Record &riga : protocolli)
        *diario << QStringList{riga.testo(0), riga.testo(1), riga.testo(2), riga.testo(3), riga.testo(4)}.join(u"  ")
                << '\n';
    *diario << esito << '\n';
    return spostati;
}

QString AggiornaProtAlboDaCorrispondentiTutti(const Sessione &sessione)
{
    QFile file(Cartelle::temporanea() + u"FusioneProtocollo.txt"_s);
    if (!file.open(QIODevice::WriteOnly | QIODevice::Text))
        throw Errore(u"Impossibile scrivere il file %1: %2"_s.arg(file.fileName(), file.errorString()));
    QTextStream diario(&file);
    diario << "Fusione Protocollo Light: aggiorna Corrispondenti con rispettivo Professionista/Praticante\n\n\n";
    // Qt::endl flushes, so the result reaches the file before the message waits for the user.
    const auto concludi = [&](int spostati, const QString &aVideo, const QString &nelDiario) {
        const QString esito = u"Aggiornati nr. %1 protocolli per i "_s.arg(spostati);
        diario << esito << nelDiario << '\n' << QString(92, u'=') << Qt::endl;
        sessione.dialogo.mostra(esito + aVideo);
    };
    // Professionals go first: whoever is in both tables is offered his entries as type A before
    // the trainees' pass can take them.
    concludi(passata(sessione, u"A"_s, diario), u"Professionisti."_s, u"Professionisti."_s);
    if (sessione.utente.puo(Area::Praticanti, Aprire))
        concludi(passata(sessione, u"P"_s, diario), u"Praticante."_s, u"Praticanti."_s);
    return file.fileName();
}

} // namespace Protocollo
