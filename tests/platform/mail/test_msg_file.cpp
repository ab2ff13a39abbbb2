#include "platform/mail/message.h"
#include "platform/mail/msg_file.h"
#include "platform/values/error.h"
#include "support/test_main.h"

#include <QStringEncoder>
#include <QtEndian>

#pragma push_macro("signals")
#undef signals
#include <gsf/gsf.h>
#pragma pop_macro("signals")

namespace {

struct Nodo
{
    QByteArray nome;
    QByteArray dati;
    std::vector<Nodo> figli = {};
};

Nodo testo(const char *proprieta, const QString &valore)
{
    return {"__substg1.0_" + QByteArray(proprieta) + "001F", QStringEncoder(QStringEncoder::Utf16LE)(valore)};
}

Nodo numero(int testata, quint32 proprieta, qint64 valore)
{
    QByteArray dati(testata + 16, '\0');
    qToLittleEndian(proprieta, dati.data() + testata);
    qToLittleEndian(valore, dati.data() + testata + 8);
    return {"__properties_version1.0", dati};
}

void scrivi(GsfOutput *archivio, const std::vector<Nodo> &nodi)
{
    for (const auto &[nome, dati, figli] : nodi) {
        GsfOutput *figlio = gsf_outfile_new_child(GSF_OUTFILE(archivio), nome.constData(), !figli.empty());
        if (figli.empty())
            gsf_output_write(figlio, size_t(dati.size()), reinterpret_cast<const guint8 *>(dati.constData()));
        scrivi(figlio, figli);
    }
    gsf_output_close(archivio);
    g_object_unref(archivio);
}

// Its first ten bytes refer to the format's dictionary, the others stand for themselves.
QByteArray rtfCompresso(const QByteArray &seguito)
{
    QByteArray dati = QByteArray(8, '\0') + "LZFu" + QByteArray(4, '\0') + QByteArray("\1\0\x08", 3) + seguito.left(7);
    for (qsizetype i = 7; i < seguito.size(); i += 8)
        dati += '\0' + seguito.mid(i, 8);
    return dati;
}

QByteArray msgDi(const std::vector<Nodo> &nodi)
{
    gsf_init();
    GsfOutput *memoria = gsf_output_memory_new();
    const auto rilascia = qScopeGuard([memoria] { g_object_unref(memoria); });
    scrivi(GSF_OUTPUT(gsf_outfile_msole_new(memoria)), nodi);
    return {reinterpret_cast<const char *>(gsf_output_memory_get_bytes(GSF_OUTPUT_MEMORY(memoria))),
            gsf_output_size(memoria)};
}

} // namespace

class TestMsgFile : public QObject
{
    Q_OBJECT

private slots:
    void anOutlookMessageBecomesAnEml()
    {
        const QDateTime spedito(QDate(2026, 3, 13), QTime(9, 5));
        const QByteArray msg = msgDi({
            testo("001A", u"IPM.Note"_s),
            testo("0037", u"Novità"_s),
            testo("0C1A", u"Anna Rossi"_s),
            testo("0C1F", u"/O=STUDIO/CN=ANNA"_s),
            testo("007D", u"Microsoft Mail Internet Headers Version 2.0\r\nFrom: anna@esempio.it\r\n"_s),
            testo("1035", u"<uno@esempio.it>"_s),
            {"__substg1.0_10090102",
             rtfCompresso(
                 R"(\fromhtml1{\fonttbl{\f0 Arial;}}{\*\htmltag84 <b>}\htmlrtf {\b x\htmlrtf0 Cos\'ec \u8364?\htmlrtf }\htmlrtf0{\*\htmltag92 </b>}})")},
            {"__substg1.0_1000001E", "Cos\xEC"},
            numero(32, 0x00390040, (spedito.toSecsSinceEpoch() + 11'644'473'600) * 10'000'000),
            {"__recip_version1.0_#00000000", {}, {testo("3003", u"ordine@esempio.it"_s), numero(8, 0x0C150003, 1)}},
            {"__recip_version1.0_#00000001", {}, {testo("39FE", u"ugo@esempio.it"_s), numero(8, 0x0C150003, 2)}},
            {"__attach_version1.0_#00000000", {}, {testo("3707", u"domanda.pdf"_s), {"__substg1.0_37010102", "%PDF"}}},
            {"__attach_version1.0_#00000001",
             {},
             {testo("3001", u"postacert"_s), {"__substg1.0_3701000D", {}, {testo("0037", u"Dentro"_s)}}}},
        });
        const auto letto = Posta::Messaggio::leggi(Posta::emlDaMsg(msg));
        QCOMPARE(letto.oggetto, u"Novità");
        QCOMPARE(letto.mittente.indirizzo, u"anna@esempio.it");
        QCOMPARE(letto.data, spedito);
        QCOMPARE(letto.intestazione(u"Message-ID"), u"<uno@esempio.it>");
        QCOMPARE(letto.testo.trimmed(), u"Così");
        QCOMPARE(letto.html.trimmed(), u"<b>Così €</b>");
        QCOMPARE(letto.a.value(0).indirizzo, u"ordine@esempio.it");
        QCOMPARE(letto.cc.value(0).indirizzo, u"ugo@esempio.it");
        QCOMPARE(letto.allegati.value(0).dati, "%PDF");
        QCOMPARE(letto.messaggioCertificato().value().oggetto, u"Dentro");

        for (const QByteArray &rotto :
             {QByteArray(), QByteArray("testo"), msg.left(700), msgDi({{"WordDocument", "x"}})})
            QVERIFY_THROWS_EXCEPTION(Errore, Posta::emlDaMsg(rotto));
    }
};

PROVA(TestMsgFile)
#include "test_msg_file.moc"
