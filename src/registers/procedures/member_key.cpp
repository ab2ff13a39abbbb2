/*
 * Finds free keys for applicants and members, and moves a person from one key to another. Both
 * rest on one list, colonne: nominata searches the listed columns for a key still in use and
 * cambia rewrites them. A column that isn't listed is neither searched nor rewritten here.
 */
#include "registers/procedures/member_key.h"

// Each entry gives a table, a column and a condition. The condition matters in tables shared with
// other kinds of people: without it, cambia would also rewrite rows of somebody else who has the
// same number. A table that names members in several columns has one entry for each.
const std::vector<ChiaveMembro::Colonna> ChiaveMembro::colonne{
    {u"allegati_albo"_s},
    {u"altreattivita"_s},
    {u"altri_dati"_s},
    {u"altri_dati2"_s},
    {u"altri_recapiti"_s, u"cd_matr"_s, u"cd_classe = 'C'"_s},
    {u"attestati_frequenza_arch"_s},
    {u"attestati_frequenza_dich"_s},
    {u"attivita_specifiche_dichiarate"_s},
    {u"collegio_provinciale"_s, u"cd_matr_pres"_s},
    {u"collegio_provinciale"_s, u"cd_matr_seg"_s},
    {u"collegio_provinciale"_s, u"cd_matr_vpres"_s},
    {u"commissioni_edilizie"_s, u"cd_matr_nominato"_s},
    {u"commissioni_edilizie"_s, u"cd_matr_nominato2"_s},
    {u"commissioni_edilizie"_s, u"cd_matr_nominato3"_s},
    {u"commissioni_edilizie"_s, u"cd_matr_prop1"_s},
    {u"commissioni_edilizie"_s, u"cd_matr_prop2"_s},
    {u"commissioni_edilizie"_s, u"cd_matr_prop3"_s},
    {u"componenti"_s, u"cd_matr"_s, u"cd_classe = 'C'"_s},
    {u"componenti_associati"_s, u"cd_matr"_s, u"cd_classe = 'C'"_s},
    {u"componenti_sorteggio"_s},
    {u"ComunicazioniAnagrafiche"_s, u"CdMatr"_s},
    {u"consulenze_giudice_dichiarate"_s},
    {u"dati_professionali_dich"_s},
    {u"disciplinare"_s},
    {u"disciplinare"_s, u"cd_matr_comm"_s, u"cd_classe_comm = 'C'"_s},
    {u"disponibilita_dichiarate"_s},
    {u"documenti"_s, u"cd_matr"_s, u"cd_classe = 'C'"_s},
    {u"etichette_prenotate"_s, u"cd_matr"_s, u"classe = 'C'"_s},
    {u"gruppi"_s, u"cd_matr_resp"_s, u"cd_classe_resp = 'C'"_s},
    {u"gruppi_responsabili"_s, u"cd_matr"_s, u"cd_classe = 'C'"_s},
    {u"lingue_rag"_s},
    {u"occupazioni_dichiarate"_s},
    {u"parcelle"_s},
    {u"privacy"_s, u"cd_matr"_s, u"classe = 'C'"_s},
    // The protocol knows a member by the letter A.
    {u"prot_interno"_s, u"id_corrispondente"_s, u"tipo_corrispondente = 'A'"_s},
    {u"prot_lista_componenti"_s, u"id_componente"_s, u"tipo_componente = 'A'"_s},
    {u"prot_registrazione"_s, u"id_corrispondente"_s, u"tipo_corrispondente = 'A'"_s},
    {u"prot_sviluppo_liste"_s, u"id_componente"_s, u"tipo_componente = 'A'"_s},
    {u"quote_dovute"_s, u"cd_matr"_s, u"cd_tip_collegio = 'C'"_s},
    {u"quote_pagate"_s, u"cd_matr"_s, u"cd_tip_collegio = 'C'"_s},
    {u"Settori_Rag"_s},
    {u"stato_attuale"_s},
    {u"status_anzianita"_s},
    {u"status_ragioniere"_s},
    {u"strumentazioni_dichiarate"_s},
    {u"tb_indirizzo"_s},
    {u"tb_sigilli"_s},
    {u"tb_tesserini"_s, u"cd_matr"_s, u"cd_classe = 'C'"_s},
    {u"titolo_studio_rag"_s},
    {u"variazioni_eppi"_s},
    {u"zone_comuni_preferenze"_s},
};

namespace {

// For quote_dovute this gives: WHERE cd_matr = ? AND cd_tip_collegio = 'C'. The key is the only
// placeholder, so it comes last among the values that cambia passes.
QString dove(const ChiaveMembro::Colonna &c)
{
    return u" WHERE "_s + c.colonna + u" = ?"_s + (c.condizione.isEmpty() ? QString() : u" AND "_s + c.condizione);
}

bool nominata(Database &db, int chiave)
{
    return std::ranges::any_of(ChiaveMembro::colonne, [&](const ChiaveMembro::Colonna &c) {
        return db.esiste(u"SELECT 1 FROM "_s + c.tabella + dove(c), chiave);
    });
}

} // namespace

int ChiaveMembro::perRichiedente(Database &db)
{
    // Applicants count down from -1. If the lowest key is 5, or the table is empty, the result is
    // -1; if it is -3, the result is -4.
    int chiave = db.valore(u"SELECT MIN(COALESCE(MIN(cd_matr), 0), 0) - 1 FROM ragioniere"_s).toInt();
    // A key may still be named elsewhere after its row in ragioniere is gone. Reusing it would
    // give the newcomer those records.
    while (nominata(db, chiave))
        --chiave;
    return chiave;
}

int ChiaveMembro::perIscritto(Database &db)
{
    // Members count up from 1: a highest key of 411 gives 412, and with only negative keys the
    // result is 1.
    int chiave = db.valore(u"SELECT MAX(COALESCE(MAX(cd_matr), 0), 0) + 1 FROM ragioniere"_s).toInt();
    while (nominata(db, chiave))
        ++chiave;
    return chiave;
}

// nuova must be free, or the records of two people would end up under one key.
void ChiaveMembro::cambia(Database &db, int vecchia, int nuova)
{
    Transazione transazione(db);
    db.esegui(u"UPDATE ragioniere SET cd_matr = ? WHERE cd_matr = ?"_s, nuova, vecchia);
    for (const Colonna &c : colonne)
        db.esegui(u"UPDATE "_s + c.tabella + u" SET "_s + c.colonna + u" = ?"_s + dove(c), nuova, vecchia);
    transazione.conferma();
}
