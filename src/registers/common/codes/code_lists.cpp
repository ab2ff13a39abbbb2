/*
 * Supplies the entries of choice lists, some fixed in the code, some read from tables and some
 * that depend on the edition or the client. The fixed lists are built on the first call and
 * returned by reference, so callers share them; those that need the database or the session's
 * client are made anew and returned by value. In the lists made by numerati the position is the
 * code, which makes the order of the texts part of the data. daTabella makes sure that a list read
 * from a table has at least one entry.
 */
#include "registers/common/codes/code_lists.h"

#include "ui/list_entries.h"

namespace {

// Gives each text its position as code, from 0, because the size is read before the entry is
// added: of "Nessuna" and "Art. 3 L.56/89" the first gets 0 and the second 1. A text put in the
// middle renumbers all that follow, and codes saved earlier would then mean something else. New
// texts belong at the end.
std::vector<VoceLista> numerati(const QStringList &testi)
{
    std::vector<VoceLista> voci;
    for (const QString &testo : testi)
        voci.push_back({testo, int(voci.size())});
    return voci;
}

// Reads the entries from a table. If it has no rows, the list holds one entry with the hint
// seVuota and an empty code, so a caller cannot take a list with entries as proof that something
// is defined.
std::vector<VoceLista> daTabella(Database &db, const QString &sql, const QString &seVuota)
{
    std::vector<VoceLista> voci = vociDa(db.righe(sql));
    if (voci.empty())
        voci.push_back({seVuota, u""_s});
    return voci;
}

} // namespace

// Plain texts without codes, so the spelling itself is all that a caller has to store or compare.
const QStringList &Elenchi::regioni()
{
    static const QStringList elenco{u"ABRUZZO"_s,
                                    u"BASILICATA"_s,
                                    u"CALABRIA"_s,
                                    u"CAMPANIA"_s,
                                    u"EMILIA-ROMAGNA"_s,
                                    u"FRIULI-VENEZIA GIULIA"_s,
                                    u"LAZIO"_s,
                                    u"LIGURIA"_s,
                                    u"LOMBARDIA"_s,
                                    u"MARCHE"_s,
                                    u"MOLISE"_s,
                                    u"PIEMONTE"_s,
                                    u"PUGLIA"_s,
                                    u"SARDEGNA"_s,
                                    u"SICILIA"_s,
                                    u"TOSCANA"_s,
                                    u"TRENTINO-ALTO ADIGE"_s,
                                    u"UMBRIA"_s,
                                    u"VALLE D'AOSTA"_s,
                                    u"VENETO"_s};
    return elenco;
}

// Texts without codes here too. The year in front is part of the text and keeps apart entries on
// the same article, such as "ART. 4 - a" and "2011 - ART. 4".
const QStringList &Elenchi::requisiti818()
{
    static const QStringList elenco{u"ART. 3 - a,b"_s,
                                    u"ART. 4 - a"_s,
                                    u"ART. 4 - b"_s,
                                    u"ART. 4 - c"_s,
                                    u"ART. 4 - d"_s,
                                    u"ART. 4 - e"_s,
                                    u"ART. 4 - f"_s,
                                    u"ART. 4 - e C"_s,
                                    u"ART. 3 - a,b e ART. 4 - e"_s,
                                    u"2011 - ART. 3 C. 2 a,b"_s,
                                    u"2011 - ART. 3 C. 3 a"_s,
                                    u"2011 - ART. 3 C. 3 b"_s,
                                    u"2011 - ART. 4"_s,
                                    u"2011 - ART. 8 C. 2"_s};
    return elenco;
}

// The codes are letters written beside the texts, so the order can change without changing their
// meaning. The empty first entry stands for no type chosen.
const std::vector<VoceLista> &Elenchi::tipiLaurea()
{
    static const std::vector<VoceLista> elenco{{u""_s, u""_s},
                                               {u"Vecchio ordinamento"_s, u"V"_s},
                                               {u"Laurea breve"_s, u"B"_s},
                                               {u"Laurea magistrale"_s, u"M"_s}};
    return elenco;
}

// Codes run from 0 to 3 by position. Article 3 appears in two entries, so a test for it has to
// accept both 1 and 3; for article 35 it is 2 and 3.
const std::vector<VoceLista> &Elenchi::psicoterapia()
{
    static const std::vector<VoceLista> elenco =
        numerati({u"Nessuna"_s, u"Art. 3 L.56/89"_s, u"Art. 35 L.56/89"_s, u"Artt. 3 e 35 L.56/89"_s});
    return elenco;
}

// Codes run from 0 to 4 by position and do not rise with progress alone: 1 and 3 are updates
// already sent, while 2 between them is one still to send. A test for greater than 0 would
// therefore include people who are waiting.
const std::vector<VoceLista> &Elenchi::statiInvioPec()
{
    static const std::vector<VoceLista> elenco =
        numerati({u"PEC non inviata"_s, u"Primo aggiornamento inviato"_s, u"Aggiornamento da inviare"_s,
                  u"Aggiornamento inviato"_s, u"Cancellazione inviata"_s});
    return elenco;
}

// The same code means different things from one edition to another: "Sconosciuto" is 3 in the
// first two lists and 2 in the long one. A stored code can only be read together with its edition.
const std::vector<VoceLista> &Elenchi::statiCassa(const Edizione &edizione)
{
    // Editions without a list of their own get this empty one. It is static because the function
    // returns a reference, which must stay valid after the call.
    static const std::vector<VoceLista> nessuno;
    static const std::vector<VoceLista> tessavorne =
        numerati({u"Iscritto"_s, u"Iscritto - Non Libero Prof"_s, u"Non iscritto"_s, u"Sconosciuto"_s});
    static const std::vector<VoceLista> nebrova =
        numerati({u"Iscritto"_s, u"Non iscritto"_s, u"Pensionato"_s, u"Sconosciuto"_s});
    // The code is the position, not the mark in brackets: "Iscritto facoltativo (IO/2)" is 3 and
    // "Iscritto obbligatorio (IO/1)" is 4. The marks are only part of the text and do not run in
    // order, so sorting the list by them would change every code that moves.
    static const std::vector<VoceLista> lumerado =
        numerati({u"Iscritto"_s,
                  u"Non Iscritto"_s,
                  u"Sconosciuto"_s,
                  u"Iscritto facoltativo (IO/2)"_s,
                  u"Iscritto obbligatorio (IO/1)"_s,
                  u"Iscritto di solidarietà (IS/1)"_s,
                  u"Iscritto obbligatorio neo diplomato (NO/1)"_s,
                  u"Optante altra cassa (IO/4)"_s,
                  u"Pensione di vecchiaia (PA/1)"_s,
                  u"Pensione di anzianità (PZ/1)"_s,
                  u"Pensione di invalidità (PL/1)"_s,
                  u"Pensione reversibilità (RS/1)"_s,
                  u"Pensione indiretta (RV/1)"_s,
                  u"Iscritto solo albo (IA/1)"_s,
                  u"Pensionato attivo cancellato cassa"_s,
                  u"Pensionato iscritto solo albo (AP/1)"_s,
                  u"Pensionato anzianità sospeso (AS/1)"_s,
                  u"Cancellato albo (CA/1)"_s,
                  u"Pensionato in regime contributivo (PB)"_s,
                  u"Pensionato di vecchiaia cancellato albo (PC/1)"_s,
                  u"Pensionato di inabilità (PI/1)"_s,
                  u"Pensionato invalidità cancellato albo (PN/1)"_s,
                  u"Iscritto illegittimamente all'albo (IN/1)"_s,
                  u"Neodiplomato facoltativo (NF)"_s,
                  u"Pensionato anzianità iscr. albo e cassa (AI/1)"_s,
                  u"Pensionato anzianità iscr. solo albo (AZ/1)"_s,
                  u"Pensione contributiva iscr. obbligatorio (PB/1)"_s,
                  u"Pensione contributiva iscr. solo albo (PB/3)"_s,
                  u"Optante cassa (IO/3)"_s,
                  u"Iscritto Obbligatorio ex IS (IO/6)"_s,
                  u"Neo diplomato ex IF (NO/2)"_s,
                  u"Pensionato invalidità iscritto solo albo (AP/2)"_s,
                  u"Neo Iscritto Primo Anno > 30 anni (NO/9)"_s,
                  u"Neo Iscritto Secondo Anno > 30 anni (NO/10)"_s,
                  u"Iscritto Deceduto (ID/1)"_s,
                  u"Cancellato Ravi Recidiva (CA/5)"_s,
                  u"Cancellato Ravi per provv. disciplinare (CA/2)"_s,
                  u"Cancellato Ravi liquidato (CA/4)"_s,
                  u"Cancellato presunto liquidato (CA/6)"_s,
                  u"Iscritto solo Ravi ante 2003 (CC/1)"_s,
                  u"Iscritto Cassa con carica elettiva (IO/5)"_s,
                  u"Iscritto Cassa ad altra forma di previdenza (IO/7)"_s,
                  u"Iscritto Cassa contrib. ridotta per calamità naturali (IO/10)"_s,
                  u"Pensionato di vecchiaia antic. Iscritto Cassa (PVA/1)"_s,
                  u"Pensionato di vecchiaia antic. Iscritto solo Ravi (PVA/2)"_s,
                  u"Pensionato di vecchiaia antic. cancellato Ravi (PVA/3)"_s,
                  u"Pensionato di vecchiaia contrib. cancellato Ravi (PC/2)"_s,
                  u"Pensionato deceduto (PD/1)"_s,
                  u"Pensionato di inabilità iscritto Cassa (PI/2)"_s,
                  u"Pensionato di inabilità iscritto Ravi (PI/4)"_s});
    if (edizione.e({u"TESSAVORNE"}))
        return tessavorne;
    if (edizione.e({u"NEBROVA"}))
        return nebrova;
    return edizione.e({u"LUMERADO"}) ? lumerado : nessuno;
}

// Only one edition has these categories; the others get an empty list. Each entry has a code, the
// name to show and a second name, which differs from the first only in the entries added for one
// client.
std::vector<Elenchi::Categoria> Elenchi::categorieAnagrafiche(const Sessione &sessione)
{
    if (!sessione.edizione.e({u"NEBROVA"}))
        return {};
    std::vector<Categoria> elenco;
    // The codes are written out here because they do not follow the order of display: 11 comes
    // before 10, and 7 to 9 are not used. Moving a line changes only where it is shown.
    for (const auto &[codice, nome] :
         std::initializer_list<std::pair<int, QString>>{{1, u"Professionisti"_s},
                                                        {2, u"Pubblicisti"_s},
                                                        {3, u"Elenco Speciale"_s},
                                                        {4, u"Elenco Stranieri"_s},
                                                        {5, u"Praticanti"_s},
                                                        {6, u"Prof. e Pubb. Art. Provv."_s},
                                                        {11, u"Professionisti Pensionati"_s},
                                                        {10, u"Pubblicisti Pensionati"_s}})
        elenco.push_back({codice, nome, nome});
    // One client has three more categories. Their second name is that of a wider category already
    // in the list, so "Professionisti over 65" has the code 12 but carries "Professionisti" as its
    // second name.
    if (sessione.collegio.codiceCliente == u"QZA-08") {
        elenco.push_back({12, u"Professionisti over 65"_s, u"Professionisti"_s});
        elenco.push_back({13, u"Pubblicisti over 65"_s, u"Pubblicisti"_s});
        elenco.push_back({15, u"Stranieri Pensionati"_s, u"Elenco Stranieri"_s});
    }
    return elenco;
}

// Makes list entries from the same categories, with the name to show and the code. The second name
// is lost here, so code that needs it has to call categorieAnagrafiche. An edition without
// categories gives an empty list, with no hint in it.
std::vector<VoceLista> Elenchi::vociCategorie(const Sessione &sessione)
{
    std::vector<VoceLista> voci;
    for (const Categoria &categoria : categorieAnagrafiche(sessione))
        voci.push_back({categoria.nome, categoria.codice});
    return voci;
}

// The table is read at each call, so a newly defined type appears the next time a list is filled.
// The query asks for no order, so the rows come as the database returns them.
std::vector<VoceLista> Elenchi::tipiPagamento(Database &db)
{
    return daTabella(db, u"SELECT ds_tip_pagamento, cd_tip_pagamento FROM tb_tip_pagamento"_s,
                     u"...pagamenti da definire!"_s);
}

// Works as tipiPagamento does, with its own table and hint. The description comes first and the
// code second in both queries, and that order has to be kept because vociDa gets no other word on
// which column is which.
std::vector<VoceLista> Elenchi::tipiVersamento(Database &db)
{
    return daTabella(db, u"SELECT ds_tip_versamento, cd_tip_versamento FROM tb_tip_versamento"_s,
                     u"...versamenti da definire!"_s);
}
