#include "registers/procedures/offices.h"

#include "registers/common/people/web_flag.h"
#include "registers/procedures/events.h"

namespace {

// Who signs letters and prints, by the name of the office: its code is the installation's own.
struct Firmatario
{
    QString carica;
    QString chiave;
    QString nome;
    QString cognome;
};
const std::vector<Firmatario> firmatari{
    {u"presidente"_s, u"cd_matr_pres"_s, u"ds_nome_pres"_s, u"ds_cognome_pres"_s},
    {u"vicepresidente"_s, u"cd_matr_vpres"_s, u"ds_nome_vpres"_s, u"ds_cognome_vpres"_s},
    {u"segretario"_s, u"cd_matr_seg"_s, u"seg_nome"_s, u"seg_cognome"_s},
};

void aggiorna(const Sessione &sessione, int cdMatr, const QString &carica)
{
    Database &db = sessione.db;
    FlagWeb::imposta(sessione, cdMatr);
    const QDate oggi = sessione.dialogo.oggi();
    const QString inCarica = u"FROM status_ragioniere WHERE cd_matr = ? AND cd_evento = 'CS' AND dt_evento <= ? "
                             "AND COALESCE(dt_dec_canc >= ?, 1)"_s;
    db.esegui(u"UPDATE ragioniere SET Carica = (SELECT cd_tip_evento "_s + inCarica
                  + u" ORDER BY dt_evento DESC, rowid DESC LIMIT 1) WHERE cd_matr = ?"_s,
              cdMatr, oggi, oggi, cdMatr);

    const QString testo =
        db.valore(u"SELECT ds_tip_evento FROM tb_cariche WHERE cd_tip_evento = ?"_s, carica).toString();
    const auto firmatario = std::ranges::find(firmatari, testo.toLower().remove(u' '), &Firmatario::carica);
    if (firmatario == firmatari.end())
        return;
    const QString campi = u"UPDATE collegio_provinciale SET (%1, %2, %3) = "_s.arg(firmatario->chiave, firmatario->nome,
                                                                                   firmatario->cognome);
    if (db.esiste(u"SELECT 1 "_s + inCarica + u" AND cd_tip_evento = ?"_s, cdMatr, oggi, oggi, carica))
        db.esegui(campi + u"(SELECT cd_matr, ds_nome, ds_cognome FROM ragioniere WHERE cd_matr = ?)"_s, cdMatr);
    else
        db.esegui(campi + u"(NULL, NULL, NULL) WHERE "_s + firmatario->chiave + u" = ?"_s, cdMatr);
}

} // namespace

qint64 Cariche::assegna(const Sessione &sessione, int cdMatr, const QString &carica, QDate dal, QDate al)
{
    Transazione transazione(sessione.db);
    sessione.db.esegui(u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, dt_evento, dt_dec_canc, "
                       "fl_iscritto_elenco, nr_albo, nr_collegio) SELECT cd_matr, 'CS', ?, ?, ?, fl_iscritto_elenco, "
                       "nr_albo, nr_collegio FROM ragioniere WHERE cd_matr = ?"_s,
                       carica, dal, al, cdMatr);
    const qint64 evento = sessione.db.ultimaChiave();
    aggiorna(sessione, cdMatr, carica);
    transazione.conferma();
    return evento;
}

void Cariche::elimina(const Sessione &sessione, const Record &elencata)
{
    Transazione transazione(sessione.db);
    const Record tolta = Eventi::rileggi(sessione.db, elencata);
    sessione.db.esegui(u"DELETE FROM status_ragioniere WHERE rowid = ?"_s, elencata.valore(u"riga"));
    aggiorna(sessione, tolta.intero(u"cd_matr"), tolta.testo(u"cd_tip_evento"));
    transazione.conferma();
}
