/*
 * Reads a trainee's row and supplies the names and list entries that windows show for him.
 * nominativo builds his name from a row already read, sqlNominativo inside a query.
 */
#include "registers/trainees/trainee.h"

#include "ui/list_entries.h"

Record Praticanti::leggi(Database &db, int cdMatr)
{
    const auto praticante = db.primaRiga(u"SELECT * FROM praticante WHERE cd_matr = ?"_s, cdMatr);
    esigi(praticante.has_value(), u"Il praticante non è in archivio!"_s);
    return *praticante;
}

QString Praticanti::nominativo(const Record &praticante)
{
    return praticante.testo(u"ds_cognome").trimmed() + u' ' + praticante.testo(u"ds_nome").trimmed();
}

// In SQL one NULL part would make the whole name NULL, hence the COALESCE. Only trailing spaces go
// here, while nominativo trims both ends.
QString Praticanti::sqlNominativo()
{
    return u"RTRIM(COALESCE(ds_cognome, '')) || ' ' || RTRIM(COALESCE(ds_nome, ''))"_s;
}

const std::vector<VoceLista> &Praticanti::statiCassa()
{
    static const std::vector<VoceLista> stati{
        {u"Non Iscritto"_s, 0}, {u"Iscritto Praticante Volontario (IP)"_s, 1}, {u"Sconosciuto"_s, 2}};
    return stati;
}

std::vector<VoceLista> Praticanti::requisiti(Database &db)
{
    const VoceLista nessuno;
    return vociDa(db.righe(u"SELECT descrizione, cd_requisito FROM tb_requisiti_prat ORDER BY cd_requisito"_s),
                  {nessuno});
}

QString Praticanti::nomeAttestato(int semestre)
{
    return u"Attestato %1° Semestre "_s.arg(semestre);
}
