/*
 * Finds the next free registration number and tells whether somebody else has a given one. Each of
 * the three static functions pairs two queries, over present members and past registrations alike:
 * one for the series that is continued, one for the numbers that block a candidate. prossimo()
 * starts from the first and steps past what the second returns.
 */
#include "registers/common/status/registration_numbers.h"
#include "core/setting_names.h"

namespace {

// A column of the members and of their past registrations. Of each table an index gives the numbers in their order: a
// plus keeps the register's own out of the way of the others.
Condizione numeri(const Sessione &sessione, int nrAlbo, const QString &colonna, const Condizione &dove = {})
{
    const QString scelta = u"SELECT "_s + colonna + u" AS numero, cd_matr FROM "_s;
    const QString albo = colonna == u"nr_collegio" ? u"nr_albo = ?"_s : u"+nr_albo = ?"_s;
    // With a single numbering the condition on the register falls away, and the numbers of all
    // registers count together.
    const Condizione registro = sessione.impostazioni(Impostazioni::NumerazioneUnicaNrAlbo)
                                    ? eAnche(dove)
                                    : eAnche({albo, {nrAlbo}}) + eAnche(dove);
    // The same conditions stand in both halves of the union, so their values are bound twice.
    return {scelta + u"ragioniere WHERE 1"_s + registro.testo + u" UNION ALL "_s + scelta
                + u"status_ragioniere WHERE cd_evento IN ('AL', 'EL')"_s + registro.testo,
            registro.valori + registro.valori};
}

} // namespace

NumeriIscrizione NumeriIscrizione::delRegistro(const Sessione &sessione, int nrAlbo, const QString &sezione)
{
    const Condizione tutti = numeri(sessione, nrAlbo, u"nr_collegio"_s);
    const NumeriIscrizione registro{sessione.db, tutti, tutti};
    const Condizione dellaB = numeri(sessione, nrAlbo, u"nr_collegio"_s, {u"nr_collegio > 10000"_s, {}});
    // Section B has a series of its own only while 10000 is free and somebody is above it. With
    // 812 and 10040 as the highest of the two ranges, B goes on at 10041 and any other section at
    // 813.
    if (!sessione.edizione.e({u"SOLVARIS"}) || registro.usato(10000, 0)
        || !sessione.db.esiste(dellaB.testo, dellaB.valori))
        return registro;
    return {sessione.db,
            sezione == u"B" ? dellaB : numeri(sessione, nrAlbo, u"nr_collegio"_s, {u"nr_collegio < 10000"_s, {}}),
            tutti};
}

NumeriIscrizione NumeriIscrizione::dellElencoSpeciale(const Sessione &sessione, int nrAlbo)
{
    // The series follows nr_elenco, but numbers in nr_collegio block it: after 40 comes 42 if 41
    // stands there.
    return {sessione.db, numeri(sessione, nrAlbo, u"nr_elenco"_s), numeri(sessione, nrAlbo, u"nr_collegio"_s)};
}

NumeriIscrizione NumeriIscrizione::dellaSezione(const Sessione &sessione, int nrAlbo, const QString &sezione)
{
    Condizione tutti = numeri(sessione, nrAlbo, u"nr_sezione"_s, {u"\"Set\" = ?"_s, {sezione}});
    // A number held in somebody's second section is just as taken as one in his first.
    if (sessione.edizione.numerazione == Numerazione::SezioneDoppia)
        tutti += {u" UNION ALL SELECT nr_sezioneBis, cd_matr FROM ragioniere WHERE SetBis = ?"_s, {sezione}};
    return {sessione.db, tutti, tutti};
}

int NumeriIscrizione::prossimo() const
{
    // Without any number the query gives 0, and the search begins at 1.
    const int ultimo = m_db.valore(m_propri.testo + u" ORDER BY numero DESC LIMIT 1"_s, m_propri.valori).toInt();
    int libero = std::max(ultimo, 0) + 1;
    for (const Riga &riga :
         m_db.righe(u"SELECT numero FROM ("_s + m_dati.testo + u") WHERE numero >= ? ORDER BY numero"_s, m_dati.valori,
                    libero)) {
        // Rows come in ascending order and may repeat a number, as a member and his past
        // registration both bring it. From 41, the rows 41, 41, 42, 44 move libero to 42, 42 and
        // 43; 44 lies beyond it, so 43 is free.
        if (riga.intero(0) > libero)
            break;
        libero = riga.intero(0) + 1;
    }
    return libero;
}

bool NumeriIscrizione::usato(int numero, int cdMatr) const
{
    // His own rows don't count, so a member may keep or take back a number of his; with key 0
    // everybody's do.
    return m_db.esiste(u"SELECT 1 FROM ("_s + m_dati.testo + u") WHERE numero = ? AND cd_matr <> ?"_s, m_dati.valori,
                       numero, cdMatr);
}
