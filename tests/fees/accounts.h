#pragma once

#include "fees/common/dues.h"
#include "platform/reports/document.h"
#include "platform/reports/report.h"
#include "platform/values/files.h"
#include "support/driver.h"
#include "support/sample_pdf.h"
#include "support/test_main.h"
#include "support/test_register.h"

// A register whose first member shares his key with a trainee and a company.
struct RegistroConti : RegistroProva
{
    explicit RegistroConti(const QString &edizione = u"TESSAVORNE"_s, const QString &cliente = {})
        : RegistroProva(edizione, cliente)
    {
        iscritto(u"D'AMICO"_s, u"ANNA"_s, {{u"cd_sesso"_s, u"F"_s}, {u"cd_fiscale"_s, u"DMCNNA80A41A944X"_s}});
        db.eseguiTutti(u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome) VALUES (1, 'TIROCINANTE', 'C');"
                       "INSERT INTO associati (cd_gruppo, ds_descrizione) VALUES (1, 'DITTA')"_s);
    }

    qint64 deve(int cdMatr, int anno, int euro, const QString &classe = u"C"_s)
    {
        return Quote::inserisci(db, Quote::Dovuta{.classe = classe,
                                                  .cdMatr = cdMatr,
                                                  .anno = anno,
                                                  .importo = Euro::daCentesimi(euro * 100),
                                                  .scadenza = {anno, 1, 31},
                                                  .tipoPagamento = u"4"_s,
                                                  .tipoVersamento = u"C1"_s});
    }
    qint64 paga(qint64 dovuta, int euro)
    {
        const Record riga = *db.primaRiga(u"SELECT * FROM quote_dovute WHERE progressivo = ?"_s, dovuta);
        const int anno = riga.intero(u"cd_ann_comp");
        const qint64 chiave = Quote::inserisci(db, Quote::Versamento{.classe = riga.testo(u"cd_tip_collegio"),
                                                                     .cdMatr = riga.intero(u"cd_matr"),
                                                                     .anno = anno,
                                                                     .dovuta = dovuta,
                                                                     .data = {anno, 2, 1},
                                                                     .tipoPagamento = u"4"_s,
                                                                     .incassato = Euro::daCentesimi(euro * 100)});
        Quote::RicalcolaDovuto(db, dovuta);
        return chiave;
    }

    // The rows of a query on one line: "1|a 2|b".
    QString righe(const QString &sql)
    {
        QStringList tutte;
        for (const Record &riga : db.tutte(sql))
            tutte << QVariant(riga.valori()).toStringList().join(u'|');
        return tutte.join(u' ');
    }
    QString testo(const Report &report)
    {
        const QString pdf = sessione.cartelle.padre() + u"prova.pdf"_s;
        report.componi(db).salvaPdf(pdf);
        return testoDelPdf(leggiFile(pdf), u"-layout"_s).simplified();
    }
    QString stampato() { return testoDelPdf(leggiFile(dialogo.stampati().at(0).pdf), u"-layout"_s).simplified(); }
};

#define CONTIENE(testo, parte)                              \
    do {                                                    \
        const QString tutto = testo;                        \
        QVERIFY2(tutto.contains(parte), qPrintable(tutto)); \
    } while (false)
