#include "platform/values/files.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestLegge818 : public QObject
{
    Q_OBJECT

private slots:
    void nuoviInserimenti();
    void variazioni();
    void anniRifiutati();
};

namespace {

struct Prova : RegistroProva
{
    int abilitato(const QString &cognome, QDate delibera, QDate modifica = {})
    {
        return iscritto(cognome, u"NICOLÒ"_s,
                        {{u"legge818"_s, u"BO1"_s},
                         {u"Requisiti818"_s, u"ART. 3"_s},
                         {u"ds_luogo_nascita"_s, u"IMOLA"_s},
                         {u"cd_sg_prov_nascita"_s, u"BO"_s},
                         {u"dt_nascita"_s, QDate(1965, 3, 7)},
                         {u"dt_delibera818"_s, delibera},
                         {u"dt_modifica818"_s, modifica}});
    }
    void cancella(int chi, const QString &motivo, int anno)
    {
        db.esegui(u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento) "
                  "VALUES (?, 'AL', 'CA', ?, ?)"_s,
                  chi, motivo, QDate(anno, 6, 1));
    }
    void esporta(QStringView anno, QStringView elenco = u"Allegato Tecnico nuovi inserimenti")
    {
        Pilota finestra(sessione, u"frmExport818");
        finestra.scrivi(u"mskAnno", anno);
        finestra.scegli(u"optDati", elenco);
        finestra.premi(u"cmdExport");
    }

    QTemporaryDir cartella;
    QString file = cartella.filePath(u"l'elenco 818.txt"_s);
};

} // namespace

void TestLegge818::nuoviInserimenti()
{
    Prova prova;
    prova.sessione.collegio.nome = u"COLLEGIO DI FORLÌ"_s;
    prova.abilitato(u"DELLA ROVERE DI MONTEFELTRO"_s, QDate(2025, 12, 31));
    prova.abilitato(u"PRIMA"_s, QDate(2024, 12, 31));
    prova.iscritto(u"SENZA CODICE"_s, u"UGO"_s, {{u"dt_delibera818"_s, QDate(2025, 1, 1)}});
    prova.dialogo.scrivi(prova.file);
    prova.esporta(u"2025");
    QCOMPARE(prova.dialogo.detti().last(), u"Elaborate n.  1 anagrafiche"_s);
    QCOMPARE(prova.dialogo.documenti(), QStringList{prova.file});
    QCOMPARE(leggiFile(prova.file),
             "COLLEGIO DI FORL\xCC\r\n\r\n"
             "COGNOME             NOME                CODICE              LUOGO DI NASCITA    PROV.DATA      "
             "REQUISITI      \r\n\r\n"
             "DELLA ROVERE DI MONTNICOL\xD2              BO1                 IMOLA               BO   07 03 65  "
             "ART. 3         \r\n");
}

void TestLegge818::variazioni()
{
    Prova prova;
    const QDate prima(2011, 1, 1);
    const int variato = prova.abilitato(u"VARIATO"_s, prima, QDate(2025, 2, 1));
    for (int anno = 2012; anno < 2016; ++anno)
        prova.cancella(variato, u"RI"_s, anno);
    prova.db.esegui(u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento) "
                    "VALUES (?, 'AL', 'IS', 'RE', '2016-01-01')"_s,
                    variato);
    // The question after the decision was answered with yes, and the decision told only in the new year.
    prova.cancella(prova.abilitato(u"USCITO"_s, prima, QDate(2025, 1, 8)), u"RI"_s, 2024);
    prova.cancella(prova.abilitato(u"USCENTE"_s, prima, QDate(2025, 6, 1)), u"RI"_s, 2025);
    prova.abilitato(u"NUOVO"_s, QDate(2025, 1, 1), QDate(2025, 2, 1));
    for (const QString &motivo : {u"TR"_s, u"TE"_s, u"DE"_s, u"ZZ"_s})
        prova.cancella(prova.abilitato(motivo, prima), motivo, 2025);
    prova.cancella(prova.iscritto(u"SENZA CODICE"_s, u"UGO"_s), u"DE"_s, 2025);
    prova.dialogo.scrivi(prova.file);
    prova.esporta(u"2025", u"Tabulato Trasferimenti e Cancellazioni");
    const QStringList righe = QString::fromLatin1(leggiFile(prova.file)).split(u"\r\n"_s);
    QCOMPARE(righe.value(2), u"MODIFICA DEI DATI GIA` IN VOSTRO POSSESSO"_s);
    QStringList motivi;
    for (const QString &riga : righe) {
        if (riga.size() == 135)
            motivi << (riga.left(20) + riga.mid(95)).simplified();
    }
    QCOMPARE(motivi, QStringList({u"COGNOME MOTIVO"_s, u"VARIATO VARIAZIONE ANAGRAFICA"_s, u"DE CANCELLAZIONE"_s,
                                  u"USCENTE CANCELLAZIONE"_s, u"TR TRASFERIMENTO"_s, u"ZZ MOTIVO SCONOSCIUTO"_s}));
}

void TestLegge818::anniRifiutati()
{
    Prova prova;
    for (const QStringView anno : {u"1983", u"202", u""}) {
        prova.esporta(anno);
        QCOMPARE(prova.dialogo.detti(), QStringList{u"L'anno indicato non e` corretto!"_s});
    }
    prova.dialogo.scrivi(prova.file);
    prova.esporta(u"1984");
    QCOMPARE(prova.dialogo.detti().last(), u"Non esistono dati da elaborare per l'anno indicato!"_s);
    QVERIFY(!QFile::exists(prova.file) && prova.dialogo.documenti().isEmpty());
}

PROVA(TestLegge818)
#include "test_law_818.moc"
