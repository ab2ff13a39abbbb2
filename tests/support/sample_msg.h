/*
 * Builds Outlook messages in memory. A test describes the tree with Nodo, testo and numero, and
 * msgDi has libgsf write it as a compound file and returns the bytes.
 */
#pragma once

#include <QStringEncoder>
#include <QtEndian>

#pragma push_macro("signals")
#undef signals
#include <gsf/gsf.h>
#pragma pop_macro("signals")

// Messages as Outlook saves them: a tree of named streams.
namespace MsgProva {

struct Nodo
{
    QByteArray nome;
    QByteArray dati;
    // A node with children becomes a folder, and its dati are not written.
    std::vector<Nodo> figli = {};
};

inline Nodo testo(const char *proprieta, const QString &valore)
{
    return {"__substg1.0_" + QByteArray(proprieta) + "001F", QStringEncoder(QStringEncoder::Utf16LE)(valore)};
}

inline Nodo numero(int testata, quint32 proprieta, qint64 valore)
{
    // One record of 16 bytes follows the header: with testata 32, the property goes to byte 32 and
    // the value to byte 40.
    QByteArray dati(testata + 16, '\0');
    qToLittleEndian(proprieta, dati.data() + testata);
    qToLittleEndian(valore, dati.data() + testata + 8);
    return {"__properties_version1.0", dati};
}

inline void scrivi(GsfOutput *archivio, const std::vector<Nodo> &nodi)
{
    for (const auto &[nome, dati, figli] : nodi) {
        GsfOutput *figlio = gsf_outfile_new_child(GSF_OUTFILE(archivio), nome.constData(), !figli.empty());
        if (figli.empty())
            gsf_output_write(figlio, size_t(dati.size()), reinterpret_cast<const guint8 *>(dati.constData()));
        scrivi(figlio, figli);
    }
    // scrivi takes over the reference to archivio. For a stream the recursive call has no nodes
    // and comes straight here.
    gsf_output_close(archivio);
    g_object_unref(archivio);
}

// Its first ten bytes refer to the format's dictionary, the others stand for themselves.
inline QByteArray rtfCompresso(const QByteArray &seguito)
{
    // The flag byte 1 marks the first of eight items as a reference, which leaves room for seven
    // plain bytes. Later groups have flag 0 and eight: 20 bytes go as 7, 8 and 5.
    QByteArray dati = QByteArray(8, '\0') + "LZFu" + QByteArray(4, '\0') + QByteArray("\1\0\x08", 3) + seguito.left(7);
    for (qsizetype i = 7; i < seguito.size(); i += 8)
        dati += '\0' + seguito.mid(i, 8);
    return dati;
}

inline QByteArray msgDi(const std::vector<Nodo> &nodi)
{
    gsf_init();
    GsfOutput *memoria = gsf_output_memory_new();
    const auto rilascia = qScopeGuard([memoria] { g_object_unref(memoria); });
    scrivi(GSF_OUTPUT(gsf_outfile_msole_new(memoria)), nodi);
    return {reinterpret_cast<const char *>(gsf_output_memory_get_bytes(GSF_OUTPUT_MEMORY(memoria))),
            gsf_output_size(memoria)};
}

} // namespace MsgProva
