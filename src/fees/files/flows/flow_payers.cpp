/*
 * Finds out who can have made a payment. One query per payer class yields the same five columns,
 * and a single helper turns them into a Pagante, so the lookup of one debtor and the index of
 * payers by tax code read the register in the same way. The index by position number stands apart:
 * it reads the members' table alone and gives bare tax codes.
 */
#include "fees/files/flows/flow_payers.h"

#include "registers/common/people/member.h"

namespace Quote {

namespace {

// The column order is a contract with paganteDi: key, surname or company name, first name, tax
// code, state. A company has an empty first name, and paganteDi trims the space that joining
// leaves behind it.
QString sqlPaganti(const QString &classe)
{
    if (classe == u"A")
        return u"SELECT cd_gruppo AS chiave, ds_descrizione, '', cd_fiscale, cd_stato_attuale FROM associati"_s;
    if (classe == u"P")
        return u"SELECT cd_matr AS chiave, ds_cognome, ds_nome, cd_fiscale, cd_stato_corr FROM praticante"_s;
    return u"SELECT cd_matr AS chiave, ds_cognome, ds_nome, cd_fiscale, %1 FROM ragioniere"_s.arg(sqlStatoIscritto());
}

Pagante paganteDi(const QString &classe, const Riga &riga)
{
    return {{classe, riga.intero(0)}, (riga.testo(1) + u' ' + riga.testo(2)).trimmed(), riga.testo(3), riga.testo(4)};
}

} // namespace

QStringList classiDelFlusso(const Edizione &edizione)
{
    QStringList classi{u"C"_s, u"A"_s};
    if (edizione.e({u"DORVALIS", u"MERIDANT", u"LUMERADO", u"TESSAVORNE"}))
        classi << u"P"_s;
    return classi;
}

QString DescrizioneClasse(const Edizione &edizione, const QString &classe)
{
    if (classe == u"C")
        return edizione.professione;
    return classe == u"A" ? u"Società tra professionisti"_s : classe == u"P" ? u"Praticante"_s : QString();
}

std::optional<Pagante> CaricaAnagraficaScelta(Database &db, const Debitore &debitore)
{
    Righe trovati = db.righe(sqlPaganti(debitore.classe) + u" WHERE chiave = ?"_s, debitore.cdMatr);
    return trovati.avanti() ? std::optional(paganteDi(debitore.classe, trovati.riga())) : std::nullopt;
}

QHash<QString, QList<Pagante>> pagantiPerCodice(const Sessione &sessione)
{
    QHash<QString, QList<Pagante>> paganti;
    for (const QString &classe : classiDelFlusso(sessione.edizione)) {
        const QString quali =
            classe == u"A" ? u"LENGTH(cd_fiscale) = 11 AND cd_stato_attuale <> ''"_s : u"LENGTH(cd_fiscale) = 16"_s;
        // The order within a list comes from appending: first the classes as classiDelFlusso gives
        // them, then the rows as they are sorted here.
        for (const Riga &riga : sessione.db.righe(
                 sqlPaganti(classe) + u" WHERE %1 ORDER BY dt_iscrizione DESC, chiave DESC"_s.arg(quali))) {
            const Pagante pagante = paganteDi(classe, riga);
            paganti[pagante.codiceFiscale.toUpper()] << pagante;
        }
    }
    return paganti;
}

QMultiHash<qint64, QString> codiciPerPosizione(Database &db)
{
    QMultiHash<qint64, QString> codici;
    for (const Riga &riga : db.righe(
             u"SELECT nr_sezione, Nr_SezioneB, cd_fiscale FROM ragioniere WHERE cd_stato_attuale IN ('IS', 'SO')"_s)) {
        // The set merges equal numbers: 120 and 120 give one entry, 120 and 45 give two, and a 0
        // gives none.
        for (const qint64 numero : std::set{riga.lungo(0), riga.lungo(1)}) {
            if (numero != 0)
                codici.insert(numero, riga.testo(2));
        }
    }
    return codici;
}

} // namespace Quote
