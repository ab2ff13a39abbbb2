#include "paper/paper.h"
#include "prints/data/report_printing.h"
#include "support/test_main.h"

// Whatever an office of any edition prints of a person bears one number, the office's own name and the words of its
// profession.
class TestEdizioni : public QObject
{
    Q_OBJECT

private slots:
    void carte_data();
    void carte();
};

namespace {

const QString ente = u"ENTE DI FANTASIA"_s;

// Numbers that tell where they come from: 6.... is what the edition's members have, 7.... another column. Every second
// member is in section B. Nobody has an honorary title, and names that are data, not words of the program, are those of
// no profession.
void prepara(Database &db, const Edizione &edizione)
{
    for (const QString &tabella : {u"ragioniere"_s, u"status_ragioniere"_s, u"stato_attuale"_s}) {
        for (const QString &colonna : db.colonne(tabella)) {
            const bool diSezione = colonna.compare(u"nr_sezione"_s, Qt::CaseInsensitive) == 0;
            if (diSezione || colonna == u"nr_collegio" || colonna == u"nr_elenco")
                db.esegui(u"UPDATE %1 SET %2 = cd_matr + ? WHERE cd_matr > 0"_s.arg(tabella, colonna),
                          diSezione == edizione.conSezioni() ? 60000 : 70000);
        }
    }
    db.eseguiTutti(u"UPDATE ragioniere SET \"Set\" = iif(cd_matr % 2, 'A', 'B'), cd_titolo = 0;"
                   "UPDATE titolo_studio SET ds_titolo = 'TITOLO ' || cd_titolo;"
                   "UPDATE tb_settori SET Titolo = 'TITOLO', TitoloOnorifico = NULL;"
                   "UPDATE altri_albi SET ds_albo = 'REGISTRO ' || albo;"
                   "UPDATE simpatizzante SET ds_albo = NULL, cd_titolo = 0"_s);
    db.esegui(u"UPDATE collegio_provinciale SET ds_collegio = ?"_s, ente);
}

// What a paper says that another one doesn't.
QStringList stonature(const Edizione &edizione, const QString &testo)
{
    QStringList trovate;
    const auto cerca = [&](const QString &cosa) {
        const QRegularExpression modello(u".{0,40}(?:%1).{0,20}"_s.arg(cosa),
                                         QRegularExpression::CaseInsensitiveOption);
        if (const auto trovata = modello.match(testo); trovata.hasMatch())
            trovate << trovata.captured();
    };
    cerca(u"\\b7\\d{4}\\b"_s);
    cerca(u"\\( |Titolo:? Sconosciuto|Egr\\. (?!Sig\\.)(?-i:[A-Z][a-z]*\\.)"_s);
    if (edizione.conLettera() && !edizione.e({u"SOLVARIS"})) // there the number alone tells the section
        cerca(u"(?<![AB]  )(?<![AB] )(?<![AB])\\b6\\d{4}\\b(?! ?[AB]\\b)"_s);
    for (const Edizione &altra : Edizione::tutte()) {
        if (!edizione.nomeEnte().contains(altra.nomeEnte()))
            cerca(altra.nomeEnte());
        if (!edizione.professione.contains(altra.professione) && altra.professione != u"Professionista")
            cerca(u"\\b(%1|%2)\\b"_s.arg(altra.professione, altra.professionisti));
    }
    return trovate;
}

QString testoDi(const DocumentoStampa &documento)
{
    QStringList testi;
    for (int pagina = 0; pagina < documento.pagine(); ++pagina) {
        for (const Segno &segno : documento.segni(pagina))
            testi << segno.testo;
    }
    return testi.join(u' ');
}

} // namespace

void TestEdizioni::carte_data()
{
    QTest::addColumn<QString>("edizione");
    const QStringList parte = qEnvironmentVariable("PARTE", u"1/1"_s).split(u'/'); // the second of nine: "2/9"
    const auto &tutte = Edizione::tutte();
    for (size_t indice = parte[0].toUInt() - 1; indice < tutte.size(); indice += parte[1].toUInt())
        QTest::newRow(qPrintable(tutte[indice].codice)) << tutte[indice].codice;
}

void TestEdizioni::carte()
{
    QFETCH(QString, edizione);
    RegistroProva campione(edizione);
    campione.popola();
    prepara(campione.db, campione.sessione.edizione);

    QStringList trovate;
    // Each on a copy of its own, which need not outlive a power cut.
    const auto ogni = [&](const QString &cartella, const QString &nomi,
                          const std::function<QString(RegistroProva &, const QString &)> &stampa) {
        for (const QString &nome : QDir(Cartelle::di({}).dati + cartella).entryList({nomi})) {
            RegistroProva prova(edizione, {}, campione.db.percorso());
            prova.db.eseguiTutti(u"PRAGMA synchronous = OFF"_s);
            try {
                for (const QString &stonatura : stonature(prova.sessione.edizione, stampa(prova, nome)))
                    trovate << nome + u": "_s + stonatura;
            } catch (const std::exception &errore) {
                trovate << nome + u": "_s + QString::fromUtf8(errore.what());
            }
        }
    };
    const auto lettere = [&] {
        ogni(u"modelli"_s, u"*.docx"_s, [](RegistroProva &prova, const QString &nome) {
            const QString modello = nome.chopped(1);
            QString testo;
            for (const DocumentoWord &documento : perFile(ProvaModello::tutte(), modello)(prova, modello))
                testo += documento.testo().simplified() + u' ';
            if (nome == u"varia2.docx") // its receivers know the register's own numbers
                testo.remove(QRegularExpression(u"Numero di iscrizione \\d+"_s));
            if (const QStringList errori = prova.dialogo.detti().filter(u"errore"_s, Qt::CaseInsensitive);
                !errori.isEmpty())
                throw Errore(errori.join(u' ')); // a letter goes on without what it could not fill
            return testo;
        });
    };
    lettere();
    if (campione.sessione.edizione.conLettera()) { // each addressee once more, as one of the other section
        campione.db.esegui(u"UPDATE ragioniere SET \"Set\" = iif(\"Set\" = 'A', 'B', 'A')"_s);
        lettere();
    }
    ogni(u"stampe"_s, u"*.rpt"_s, [](RegistroProva &prova, const QString &nome) {
        if (nome == u"StampaRSO.rpt") // the ministry wants to know what kind of order it is, and of which province
            return QString();
        if (nome == u"stprotlista.rpt") // a list of correspondents has the register's own numbers
            return QString();
        const auto prepara = perFile(ProvaReport::tutte(), nome);
        Report report =
            prepara ? Stampe::apriReport(prova.sessione, nome) : Stampe::apriElenco(prova.sessione, nome, u"C");
        if (prepara)
            prepara(prova, report);
        return testoDi(report.componi(prova.db));
    });
    QVERIFY2(trovate.isEmpty(), qPrintable(trovate.join(u'\n')));
}

PROVA(TestEdizioni)
#include "test_editions.moc"
