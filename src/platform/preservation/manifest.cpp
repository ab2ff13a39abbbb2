/*
 * Turns the data of one day's register into an XML manifest and packs that manifest with the
 * document. A Manifesto hands itself to Stesura, which builds the three branches under the root,
 * and the layout chosen there decides which elements appear and where. The file name and the hash
 * have to be filled in before the XML is made, because they are copied as they stand.
 * creaPacchetto works from files, so the manifest must already be on disk when it is called. The
 * address functions at the end stand apart and feed nothing here by themselves.
 */
#include "platform/preservation/manifest.h"

#include "platform/documents/package.h"
#include "platform/values/error.h"
#include "platform/values/files.h"
#include "platform/values/format.h"
#include "platform/xml/xml_tree.h"

#include <QNetworkInterface>

namespace Conservazione {

namespace {

using Nodo = NodoXml;

// What the service files a register under.
struct Indice
{
    QString nome;
    bool richiesto;
    QString tipo;
    QString valore;
};

// The two layouts differ in what some elements hold.
class Stesura
{
public:
    Stesura(const Manifesto &dati, Versione tracciato) : m_dati(dati), m_nuovo(tracciato == Versione::V106) { }

    // The earlier layout puts the fiscal codes inside CreatingApplication. V106 moves them into
    // SoggettoProduttore and Produttore, two elements with the same content.
    Nodo descrizione() const
    {
        // Without a VAT number the fiscal code takes its place behind the prefix: an empty
        // partitaIva and a codiceFiscale of 123 give IT:123.
        const std::vector<Nodo> fiscali{
            {"CodFiscale", m_dati.codiceFiscale},
            {"PartitaIVA", u"IT:"_s + (m_dati.partitaIva.isEmpty() ? m_dati.codiceFiscale : m_dati.partitaIva)}};
        const std::vector<Nodo> ente{{"Denominazione", m_dati.ente},
                                     fiscali[0],
                                     fiscali[1],
                                     {"CodiceIPA", m_dati.codiceIpa},
                                     {"PersonaFisica", u"false"_s}};
        const Nodo programma = Nodo::con("CreatingApplication",
                                         {{"Name", m_dati.programma},
                                          {"Version", m_dati.versione},
                                          {"Producer", m_dati.ente},
                                          {"IpProducer", m_dati.indirizzoIp}},
                                         se(!m_nuovo, fiscali));
        Nodo tutto = Nodo::con("SelfDescription", {{"ID", m_dati.identificativo()}, programma},
                               se(m_nuovo, {Nodo::con("SoggettoProduttore", ente), Nodo::con("Produttore", ente)}));
        // Added last so that it follows the producer elements, which are there in V106 only.
        tutto.figli.push_back(Nodo::con("MoreInfo", cliente(), messaggi()));
        return tutto;
    }

    Nodo classe() const
    {
        std::vector<Nodo> definizioni;
        // The size is read before the new node goes in, so the numbers run from 1 to 5 in the
        // order of indici().
        for (const Indice &indice : indici())
            definizioni.push_back(Nodo::con("Index", {{"Number", QString::number(definizioni.size() + 1)},
                                                      {"Name", indice.nome},
                                                      {"Required", indice.richiesto ? u"true"_s : u"false"_s},
                                                      {"RegEx"},
                                                      {"IndexType", indice.tipo}}));
        // The year belongs to the class only in the earlier layout, which also repeats the
        // customer codes beside SourceVdA. V106 has the message group inside SourceVdA instead.
        const Nodo origine = Nodo::con("SourceVdA",
                                       {{"ID", m_dati.CodRgpSdC},
                                        {"Label", u"RGP"_s},
                                        {"Description", u"Registro giornaliero di protocollo"_s},
                                        Nodo::con("MetaData", definizioni, se(!m_nuovo, {anno()}))},
                                       se(m_nuovo, {Nodo::con("MoreInfo", messaggi())}));
        return Nodo::con("VdA", {origine}, se(!m_nuovo, {Nodo::con("MoreInfo", cliente())}));
    }

    Nodo documento() const
    {
        std::vector<Nodo> valori;
        // Values are tied to the definitions in classe() by name, without a number, so both
        // methods must go on reading the same list.
        for (const Indice &indice : indici())
            valori.push_back(Nodo::con("Index", {{"Name", indice.nome}, {"Value", indice.valore}}));
        return Nodo::con(
            "FileGroup",
            {Nodo::con("File", {{"IdDoc", m_dati.identificativo()},
                                {"IdDocType", m_dati.CodRgpSdC},
                                {"PathFile", m_dati.nomeFile},
                                {"MimeType", u"application/pdf"_s},
                                Nodo::con("Hash", {{"Type", u"SHA-256"_s}, {"Value", m_dati.impronta}}),
                                Nodo::con("MoreInfo", {Nodo::con("MetaData", valori, {anno()})}, messaggi())})});
    }

private:
    // Lets a list of children drop out of one layout. The nodes are built in either case and only
    // then discarded.
    static std::vector<Nodo> se(bool vale, const std::vector<Nodo> &nodi) { return vale ? nodi : std::vector<Nodo>(); }
    std::vector<Nodo> messaggi() const { return se(m_nuovo, {Nodo{"RdCMessageGroup"}}); }
    std::vector<Nodo> cliente() const { return {{"IdSetup", m_dati.CodClienteSdC}, {"IdCompany", m_dati.CodEnteSdC}}; }
    Nodo anno() const { return {"ReferenceDocYear", QString::number(m_dati.giorno.year())}; }
    // The one source for definitions and values. Order matters: it sets the Number that classe()
    // writes.
    std::vector<Indice> indici() const
    {
        return {{u"Codice Identificativo amministrazione"_s, true, u"String"_s, m_dati.codiceIpa},
                {u"Codice Identificativo registro"_s, true, u"String"_s, u"RGP"_s},
                {u"Data Registro"_s, true, u"Date"_s, testoData(m_dati.giorno)},
                {u"Registrazione iniziale"_s, false, u"String"_s, QString::number(m_dati.prot_ini)},
                {u"Registrazione finale"_s, false, u"String"_s, QString::number(m_dati.prot_fin)}};
    }

    // Held by reference, so a Stesura must not outlive its Manifesto; xml() keeps it as a local
    // for that reason.
    const Manifesto &m_dati;
    const bool m_nuovo;
};

} // namespace

// Serves both as the ID of the package and as the IdDoc of the file in it, so the two agree. An
// invalid date would leave nothing after the last underscore.
QString Manifesto::identificativo() const
{
    return CodEnteSdC.trimmed() + u"_RGP_"_s + giorno.toString(u"yyyyMMdd"_s);
}

QByteArray Manifesto::xml(Versione tracciato) const
{
    const Stesura stesura(*this, tracciato);
    Nodo radice = Nodo::con("PdV", {stesura.descrizione(), stesura.classe(), stesura.documento()});
    if (tracciato == Versione::V106)
        radice.attributi[u"version"_s] = u"1.0.6"_s;
    return radice.documento(true);
}

QString nomeSchema(Versione tracciato)
{
    return tracciato == Versione::V106 ? u"IPdV_106.xsd"_s : u"IPdV.xsd"_s;
}

// The folder must be given without a closing slash, because the zip's name is the folder's with
// .zip added: out/day becomes out/day.zip.
QString creaPacchetto(const QString &cartella, const QString &manifesto, const QString &documento)
{
    creaCartella(cartella + u"/Files"_s);
    Pacchetto zip;
    // The name is at once the path within the folder and the entry in the zip. A file is read
    // whole before it is written, so the source may already lie at its destination, and both
    // copies get the same bytes.
    const auto aggiungi = [&](const QString &dove, const QString &file) {
        const QString nome = dove + QFileInfo(file).fileName();
        const QByteArray contenuto = leggiFile(file);
        scriviFile(cartella + u'/' + nome, contenuto);
        zip.scrivi(nome, contenuto);
    };
    aggiungi({}, manifesto);
    aggiungi(u"Files/"_s, documento);
    const QString percorso = cartella + u".zip"_s;
    // Only a failure to save the zip is reworded; errors in reading or copying the files pass
    // through as they are.
    try {
        zip.salva(percorso);
    } catch (const Errore &errore) {
        throw Errore(u"Errore durante la creazione del file zippato:\n"_s + QString::fromUtf8(errore.what()));
    }
    return percorso;
}

QStringList GetIpAddrTable()
{
    std::map<quint32, QString> ordinati;
    for (const QHostAddress &indirizzo : QNetworkInterface::allAddresses()) {
        if (indirizzo.protocol() == QAbstractSocket::IPv4Protocol)
            ordinati[indirizzo.toIPv4Address()] = indirizzo.toString();
    }
    QStringList indirizzi;
    for (const auto &[numero, testo] : ordinati)
        indirizzi << testo;
    return indirizzi;
}

QString LeggiIndirizzoIP()
{
    QStringList indirizzi = GetIpAddrTable();
    if (indirizzi.isEmpty())
        throw Errore(u"La postazione non ha un indirizzo di rete."_s);
    std::ranges::stable_partition(indirizzi, [](const QString &testo) { return !QHostAddress(testo).isGlobal(); });
    return indirizzi.last();
}

} // namespace Conservazione
