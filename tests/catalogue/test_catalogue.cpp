#include "core/window.h"
#include "protocol/service/attachments.h"
#include "protocol/service/page_images.h"
#include "registers/common/people/photos.h"
#include "registers/common/people/tax_code_check.h"
#include "registers/lists/choosers.h"
#include "registers/lists/filter.h"
#include "support/imap_server.h"
#include "support/test_main.h"
#include "support/test_register.h"

// Every window of the program opens, in every edition.
class TestCatalogo : public QObject
{
    Q_OBJECT

private slots:
    void ogniFinestraSiApre_data();
    void ogniFinestraSiApre();
};

void TestCatalogo::ogniFinestraSiApre_data()
{
    QTest::addColumn<QString>("edizione");
    for (const Edizione &edizione : Edizione::tutte())
        QTest::newRow(qPrintable(edizione.codice)) << edizione.codice;
}

void TestCatalogo::ogniFinestraSiApre()
{
    QFETCH(QString, edizione);
    RegistroProva prova(edizione);
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.db.inserisci(u"praticante"_s, {{u"cd_matr"_s, membro}}); // the same key, for the windows of a trainee
    // What the windows that decide an application open with.
    prova.db.inserisci(u"tb_domande_rag"_s, {{u"nr_protocollo"_s, 1},
                                             {u"cd_tipo_domanda"_s, u"IS"_s},
                                             {u"cd_mot_domanda"_s, u"AL"_s},
                                             {u"cd_mot_evento"_s, u"RE"_s},
                                             {u"st_istruttoria"_s, u"DP"_s},
                                             {u"nr_albo"_s, 1},
                                             {u"nr_collegio"_s, membro + 100}});
    static const ServerImap posta;
    Protocollo::SalvaCfgImap(prova.sessione, 1, posta.account());
    Protocollo::cDocumento documento(prova.sessione, {2026, 0, 1, u"IN"_s});
    Protocollo::cVekscan pagine(prova.sessione);
    const std::map<QString, DatiPassati> dati{{u"frmAllegati"_s, Protocollo::AllegatiDaGestire{&documento}},
                                              {u"frmEmail"_s, Protocollo::AllegatiDaGestire{&documento}},
                                              {u"frmPagine"_s, Protocollo::PagineDaMostrare{&pagine}},
                                              {u"frmScan"_s, ImmagineDaGestire{u"C1"_s}},
                                              {u"frmFisc2"_s, CodiceFiscale::Confronto{}},
                                              {u"frmIstatByElenco"_s, ComuneCercato{}},
                                              {u"frmclasse"_s, ClassiOfferte{}},
                                              {u"frmSelezioneAvanzata"_s, PersoneDaScegliere{}},
                                              {u"frmFiltro"_s, CampiGriglia{}}};
    for (const auto &[nome, voce] : Catalogo::tutte()) {
        try {
            const auto finestra = Catalogo::crea(prova.sessione, nome,
                                                 {.classe = u"C"_s,
                                                  .cdMatr = membro,
                                                  .numero = membro + 100,
                                                  .nrAlbo = 1,
                                                  .dati = dati.contains(nome) ? dati.at(nome) : DatiPassati()},
                                                 nullptr);
            QVERIFY2(finestra, qPrintable(nome));
            finestra->show();
            QCoreApplication::processEvents();
            QVERIFY2(!finestra->windowTitle().isEmpty(), qPrintable(nome + u" non ha un titolo"_s));
            finestra->close();
        } catch (const std::exception &errore) {
            QFAIL(qPrintable(nome + u": "_s + QString::fromUtf8(errore.what())));
        }
    }
}

PROVA(TestCatalogo)
#include "test_catalogue.moc"
