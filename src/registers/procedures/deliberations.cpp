#include "registers/procedures/deliberations.h"

#include "registers/common/status_engine.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/member_key.h"

namespace {

using Delibere::Delibera;
using Delibere::Esito;
using Delibere::Numeri;
using Domande::Presentata;

// A number that somebody has or had: old letters and applications still name him by it.
struct NumeriUsati
{
    Database &db;
    int nrAlbo;
    bool perOgniRegistro; // one numbering for all registers

    explicit NumeriUsati(const Sessione &sessione, int nrAlbo)
        : db(sessione.db),
          nrAlbo(nrAlbo),
          perOgniRegistro(sessione.impostazioni(Impostazioni::NumerazioneUnicaNrAlbo))
    {
    }

    QString registro() const { return perOgniRegistro ? u"? IS NOT NULL"_s : u"nr_albo = ?"_s; }
    int ultimo(const QString &colonna) const
    {
        const QString massimo = u"SELECT MAX("_s + colonna + u") AS n FROM "_s;
        return db
            .valore(u"SELECT MAX(n, 0) FROM (SELECT COALESCE(MAX(n), 0) AS n FROM ("_s + massimo
                        + u"ragioniere WHERE "_s + registro() + u" UNION ALL "_s + massimo
                        + u"status_ragioniere WHERE cd_evento IN ('AL', 'EL') AND "_s + registro() + u"))"_s,
                    nrAlbo, nrAlbo)
            .toInt();
    }
    bool usato(int numero, int cdMatr) const
    {
        return db.esiste(u"SELECT 1 FROM ragioniere WHERE nr_collegio = ? AND cd_matr <> ? AND "_s + registro(), numero,
                         cdMatr, nrAlbo)
            || db.esiste(u"SELECT 1 FROM status_ragioniere WHERE nr_collegio = ? AND cd_matr <> ? "
                         "AND cd_evento IN ('AL', 'EL') AND "_s
                             + registro(),
                         numero, cdMatr, nrAlbo);
    }
    int ultimoNellaSezione(const QString &sezione) const
    {
        return db
            .valore(u"SELECT COALESCE(MAX(n), 0) FROM ("
                    "SELECT nr_sezione AS n FROM ragioniere WHERE \"Set\" = ? AND nr_albo = ? UNION ALL "
                    "SELECT nr_sezioneBis FROM ragioniere WHERE SetBis = ? AND nr_albo = ? UNION ALL "
                    "SELECT nr_sezione FROM status_ragioniere WHERE \"Set\" = ? AND nr_albo = ?)"_s,
                    sezione, nrAlbo, sezione, nrAlbo, sezione, nrAlbo)
            .toInt();
    }
    bool usatoNellaSezione(const QString &sezione, int numero, int cdMatr) const
    {
        return db.esiste(u"SELECT 1 FROM ragioniere WHERE nr_albo = ? AND cd_matr <> ? "
                         "AND ((\"Set\" = ? AND nr_sezione = ?) OR (SetBis = ? AND nr_sezioneBis = ?))"_s,
                         nrAlbo, cdMatr, sezione, numero, sezione, numero);
    }
};
