/*
 * Reads a card together with its holder's record and composes the three lines for the magnetic
 * stripe. Tesserino::leggi() runs the query that lettura() builds for the class, then evens out
 * the columns in which trainees and members differ. righeDellaBanda() relies on those common names
 * and joins fields of set widths, so their order and lengths are the format itself.
 */
#include "mail/cards/card.h"

#include "core/setting_names.h"
#include "registers/common/people/honorary_title.h"

namespace Tesserini {

namespace {

// The inner arg() fills in the birth province's column and the title, the outer one puts the
// result in the SELECT. "Roma" with "RM" gives "Roma (RM)"; a province that is null or not two
// letters long leaves the place alone. The parameters are bound as class, then number.
QString lettura(const QString &classe)
{
    const QString comuni = u"numero, dt_tesserino, dt_scadenza, fl_annullato, fl_consegnato, fl_smartcard, fl_cns, "
                           "id_smartcard, %2 AS titolo, trim(COALESCE(ds_luogo_nascita, '')) "
                           "|| iif(length(trim(%1)) = 2, ' (' || %1 || ')', '') AS ds_nascita"_s;
    const QString titolo = sqlTitoloOnorifico(u"chi");
    const QString dove = u" chi JOIN tb_tesserini t ON t.cd_matr = chi.cd_matr "
                         "WHERE t.cd_classe = ? AND numero = ?"_s;
    if (classe == u"P") {
        return u"SELECT chi.*, %1, sezione AS \"Set\", sezione AS SetBis, cd_prov_nascita AS cd_sg_prov_nascita, "
               "ds_com_res AS ds_comune_res, cd_prov_res AS cd_sg_prov_res, 0 AS fl_iscritto_elenco, "
               "0 AS fl_old_ordinamento, NULL AS nr_elenco, NULL AS controllo_qza01, NULL AS dt_prima_iscrizione, "
               "NULL AS dt_anzianita, NULL AS cd_partita_iva, NULL AS cd_mot_evento_al FROM praticante"_s.arg(
                   comuni.arg(u"cd_prov_nascita"_s, titolo))
               + dove;
    }
    return u"SELECT chi.*, %1, (SELECT cd_mot_evento_al FROM stato_attuale s WHERE s.cd_matr = chi.cd_matr "
           "AND s.fl_iscritto_elenco = chi.fl_iscritto_elenco AND s.nr_albo IN (0, chi.nr_albo)) "
           "AS cd_mot_evento_al FROM ragioniere"_s.arg(comuni.arg(u"cd_sg_prov_nascita"_s, titolo))
           + dove;
}

// quante is the least width: 42 on six digits gives "000042", while a longer number isn't cut and
// would push the following fields along.
QString cifre(int numero, int quante)
{
    return u"%1"_s.arg(numero, quante, 10, QChar(u'0'));
}

QString cifreDelCodiceFiscale(const Sessione &sessione, const Tesserino &tesserino, const QString &titolare)
{
    QString codice = tesserino.dati.testo(u"cd_fiscale");
    // Pads a short code with blanks, which count as two digits each (32); a longer one isn't cut
    // and is refused below.
    if (sessione.impostazioni(Impostazioni::SanMarino))
        codice = codice.leftJustified(16);
    QString numeri;
    for (const QChar lettera : codice)
        numeri += QString::number(lettera.unicode());
    // Digits and capitals have two-figure codes, "A1" giving "6549", so 16 characters make 32
    // digits. Both tests are needed: 15 characters, two of them small letters with three-figure
    // codes, also make 32.
    esigi(codice.size() == 16 && numeri.size() == 32,
          u"Attenzione, Codice Fiscale errato o mancante! (%1)"_s.arg(titolare));
    return numeri;
}

} // namespace

Tesserino Tesserino::leggi(Database &db, const QString &classe, int numero)
{
    std::optional<Record> dati = db.primaRiga(lettura(classe), classe, numero);
    esigi(dati.has_value(), u"Il tesserino nr. %1 non è più in archivio."_s.arg(numero));
    // Replaces the SetBis that a member's record may bring, so both columns hold the first
    // section.
    dati->imposta(u"SetBis", dati->valore(u"Set"));
    if (classe == u"P") // his own column of that name holds the number of his supervisor
        dati->imposta(u"nr_collegio", dati->valore(u"cd_matr"));
    return {classe, std::move(*dati)};
}

bool numeratiPerSezione(const Edizione &edizione)
{
    return edizione.e({u"DORVALIS", u"CARVENTI", u"NEBROVA", u"GALDRONE"});
}

QStringList righeDellaBanda(const Sessione &sessione, const Tesserino &tesserino, bool conSentinelle)
{
    const Record &dati = tesserino.dati;
    const bool praticante = tesserino.praticante();
    const bool perSezione = numeratiPerSezione(sessione.edizione);
    const bool speciale = dati.vero(u"fl_iscritto_elenco");
    const QString genere = praticante ? u"3"_s : speciale ? u"2"_s : u"1"_s;
    // The blank keeps the other fields in their places where there is no section.
    const QString conLettera =
        praticante || perSezione ? genere + dati.testo(u"Set").leftJustified(1, u' ', true) : u'0' + genere;
    const int iscrizione = dati.intero(perSezione ? u"nr_sezione"_s : speciale ? u"nr_elenco"_s : u"nr_collegio"_s);

    // 6 + 4 + 2 + 3 + 2 = 17 digits: card 123 of March 2024, with type 4, client 15 and register
    // 1, gives "00012303240401501".
    const QString testa = cifre(dati.intero(u"numero"), 6) + dati.data(u"dt_tesserino").toString(u"MMyy"_s)
                          + cifre(sessione.collegio.idTipoOrdine, 2) + cifre(sessione.collegio.idCliente, 3)
                          + cifre(praticante ? 0 : dati.intero(u"nr_albo"), 2);
    const QString coda = cifre(iscrizione, 6) + QString(12, u'0');
    const QString titolare =
        QString(dati.testo(u"ds_cognome").trimmed() + u',' + dati.testo(u"ds_nome").trimmed()).left(39);

    const auto traccia = [conSentinelle](int numero, QChar inizio, const QString &testo) -> QString {
        return u'~' + QString::number(numero) + (conSentinelle ? QString(inizio + testo + u'?') : testo);
    };
    // The first line has at most 17 + 2 + 18 + 39 = 76 characters, the second 37. The second and
    // third tracks take digits alone, hence the 0 in place of the section letter and the tax code
    // turned into numbers.
    return {traccia(1, u'%', testa + conLettera + coda + titolare), traccia(2, u';', testa + u'0' + genere + coda),
            traccia(3, u'+', cifreDelCodiceFiscale(sessione, tesserino, titolare))};
}

} // namespace Tesserini
