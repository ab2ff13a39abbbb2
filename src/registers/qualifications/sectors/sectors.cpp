#include "registers/qualifications/sectors/sectors.h"

#include "registers/common/people/web_flag.h"
#include "registers/common/status/registration_numbers.h"
#include "registers/common/status/sections.h"

namespace {

QString sqlVoce(const Edizione &edizione)
{
    return Settori::conSettore(edizione) ? u"Sezione || ' - ' || Settore || '  ' || COALESCE(Descrizione, '')"_s
                                         : u"Sezione || '  ' || COALESCE(Descrizione, '')"_s;
}

void scriviSecondoRegistro(Database &db, int cdMatr, const QString &sezione, int numero)
{
    db.esegui(u"UPDATE ragioniere SET SetBis = ?, nr_sezioneBis = ? WHERE cd_matr = ?"_s, testoONull(sezione), numero,
              cdMatr);
}

} // namespace

bool Settori::sonoRegistri(const Edizione &edizione)
{
    return edizione.numerazione == Numerazione::SezioneDoppia;
}

bool Settori::conSettore(const Edizione &edizione)
{
    return !sonoRegistri(edizione) && !edizione.e({u"QUINTAVE", u"DORVALIS"});
}

RigheTabella Settori::tabella(const Sessione &sessione, int cdMatr)
{
    return {.nome = u"Settori_Rag"_s, .proprietario = {{u"cd_matr"_s, cdMatr}}, .insieme = [&sessione, cdMatr] {
                FlagWeb::imposta(sessione, cdMatr);
                Sezioni::aggiorna(sessione, cdMatr);
            }};
}

Condizione Settori::offerti(const Edizione &edizione)
{
    return {u"SELECT %1, Sezione || Settore FROM tb_settori WHERE AppName = ? ORDER BY Sezione, Settore"_s.arg(
                sqlVoce(edizione)),
            {edizione.codice}};
}

QVariant Settori::proposto(const Sessione &sessione, int cdMatr)
{
    return sessione.db.valore(u"SELECT MIN(Sezione || Settore) FROM tb_settori WHERE AppName = ? AND Sezione = ?"_s,
                              sessione.edizione.codice, Sezioni::principale(sessione.db, cdMatr));
}

Condizione Settori::elenco(const Edizione &edizione, int cdMatr)
{
    return {
        u"SELECT IDSettoreRag AS riga, %1 AS voce, Titolo FROM Settori_Rag JOIN tb_settori USING (Sezione, Settore) "
        "WHERE AppName = ? AND cd_matr = ? ORDER BY Sezione, Settore"_s.arg(sqlVoce(edizione)),
        {edizione.codice, cdMatr}};
}

bool Settori::delSecondoRegistro(const Sessione &sessione, const Record &settore)
{
    const QString principale = Sezioni::principale(sessione.db, settore.intero(u"cd_matr"));
    return sonoRegistri(sessione.edizione) && !principale.isEmpty() && principale != settore.testo(u"Sezione");
}

bool Settori::controllaNuovo(const Sessione &sessione, int cdMatr, const QString &codice)
{
    Database &db = sessione.db;
    const Edizione &edizione = sessione.edizione;
    const bool primo = !db.esiste(u"SELECT 1 FROM Settori_Rag WHERE cd_matr = ?"_s, cdMatr);
    esigi(primo || edizione.e({u"FALCORIN", u"SOLVARIS", u"DORVALIS", u"CARVENTI"}),
          u"Non è possibile inserire più settori"_s, {}, Icona::Nessuna, edizione.titoloEnte);
    esigi(!db.esiste(u"SELECT 1 FROM Settori_Rag WHERE cd_matr = ? AND Sezione = ? AND Settore = ?"_s, cdMatr,
                     codice.left(1), codice.mid(1)),
          (edizione.e({u"DORVALIS"}) ? u"Sezione"_s : u"Settore"_s) + u" già presente"_s, {}, Icona::Nessuna,
          edizione.titoloEnte);
    const QString principale = Sezioni::principale(db, cdMatr);
    const bool altra = principale != codice.left(1);
    if (!sonoRegistri(edizione)) // from section B he passes there
        return altra && principale == u"B";
    esigi(!altra || !primo, u"Il registro non è congruente con i dati dell'iscrizione!"_s);
    return altra;
}

qint64 Settori::aggiungi(const Sessione &sessione, int cdMatr, const QString &codice, QDate iscrizione)
{
    Database &db = sessione.db;
    const QString sezione = codice.left(1);
    QVariantMap valori{{u"Sezione"_s, sezione}, {u"Settore"_s, codice.mid(1)}};
    Transazione transazione(db);
    if (controllaNuovo(sessione, cdMatr, codice)) {
        esigi(iscrizione.isValid(), u"Occorre inserire la data di iscrizione per la sezione!"_s);
        valori[u"DataIscr"_s] = iscrizione;
        if (sonoRegistri(sessione.edizione)) {
            const int nrAlbo = db.valore(u"SELECT nr_albo FROM ragioniere WHERE cd_matr = ?"_s, cdMatr).toInt();
            const int numero = NumeriIscrizione::dellaSezione(sessione, nrAlbo, sezione).prossimo();
            valori[u"NrSezioneBis"_s] = numero;
            scriviSecondoRegistro(db, cdMatr, sezione, numero);
        }
    }
    const qint64 riga = tabella(sessione, cdMatr).aggiungi(db, valori);
    transazione.conferma();
    return riga;
}

void Settori::salva(const Sessione &sessione, Record &letto, const QVariantMap &cambiati)
{
    Database &db = sessione.db;
    const int cdMatr = letto.intero(u"cd_matr");
    const auto valore = [&](const QString &colonna) { return cambiati.value(colonna, letto.valore(colonna)); };
    Transazione transazione(db);
    if (delSecondoRegistro(sessione, letto)) {
        const QString sezione = letto.testo(u"Sezione");
        const int numero = valore(u"NrSezioneBis"_s).toInt();
        esigi(!valore(u"DataIscr"_s).isNull(), u"Occorre inserire la data di iscrizione per la sezione!"_s,
              u"DataIscr"_s);
        esigi(numero > 0, u"Occorre inserire il numero di iscrizione per la sezione!"_s, u"NrSezioneBis"_s);
        esigi(!db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr <> ?1 AND ((\"Set\" = ?2 AND nr_sezione = ?3) "
                         "OR (SetBis = ?2 AND nr_sezioneBis = ?3))"_s,
                         cdMatr, sezione, numero),
              u"Attenzione, numero di iscrizione già assegnato ad altra persona!"_s, u"NrSezioneBis"_s);
        scriviSecondoRegistro(db, cdMatr, sezione, numero);
    }
    tabella(sessione, cdMatr).modifica(db, letto, cambiati);
    transazione.conferma();
}

void Settori::esigiEliminabile(const Sessione &sessione, const Record &settore)
{
    esigi(!sonoRegistri(sessione.edizione)
              || settore.testo(u"Sezione") != Sezioni::principale(sessione.db, settore.intero(u"cd_matr")),
          u"Operazione non consentita!"_s);
}

void Settori::elimina(const Sessione &sessione, const Record &settore)
{
    Database &db = sessione.db;
    const int cdMatr = settore.intero(u"cd_matr");
    Transazione transazione(db);
    esigiEliminabile(sessione, settore);
    if (sonoRegistri(sessione.edizione))
        scriviSecondoRegistro(db, cdMatr, {}, 0);
    tabella(sessione, cdMatr).elimina(db, settore);
    transazione.conferma();
}
