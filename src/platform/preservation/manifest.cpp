#include "platform/preservation/manifest.h"

#include "platform/documents/package.h"
#include "platform/values/error.h"
#include "platform/values/files.h"
#include "platform/values/format.h"

#include <QNetworkInterface>
#include <QXmlStreamWriter>

namespace Conservazione {

namespace {

struct Nodo
{
    const char *nome;
    QString testo = {};
    std::vector<Nodo> figli = {};
};

Nodo ramo(const char *nome, std::vector<Nodo> figli, const std::vector<Nodo> &altri = {})
{
    figli.insert(figli.end(), altri.begin(), altri.end());
    return {nome, {}, std::move(figli)};
}

void scrivi(QXmlStreamWriter &xml, const Nodo &nodo)
{
    xml.writeStartElement(QLatin1String(nodo.nome));
    if (!nodo.testo.isEmpty())
        xml.writeCharacters(nodo.testo);
    for (const Nodo &figlio : nodo.figli)
        scrivi(xml, figlio);
    xml.writeEndElement();
}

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

    Nodo descrizione() const
    {
        const std::vector<Nodo> fiscali{
            {"CodFiscale", m_dati.codiceFiscale},
            {"PartitaIVA", u"IT:"_s + (m_dati.partitaIva.isEmpty() ? m_dati.codiceFiscale : m_dati.partitaIva)}};
        const std::vector<Nodo> ente{{"Denominazione", m_dati.ente},
                                     fiscali[0],
                                     fiscali[1],
                                     {"CodiceIPA", m_dati.codiceIpa},
                                     {"PersonaFisica", u"false"_s}};
        const Nodo programma = ramo("CreatingApplication",
                                    {{"Name", m_dati.programma},
                                     {"Version", m_dati.versione},
                                     {"Producer", m_dati.ente},
                                     {"IpProducer", m_dati.indirizzoIp}},
                                    se(!m_nuovo, fiscali));
        Nodo tutto = ramo("SelfDescription", {{"ID", m_dati.identificativo()}, programma},
                          se(m_nuovo, {ramo("SoggettoProduttore", ente), ramo("Produttore", ente)}));
        tutto.figli.push_back(ramo("MoreInfo", cliente(), messaggi()));
        return tutto;
    }

    Nodo classe() const
    {
        std::vector<Nodo> definizioni;
        for (const Indice &indice : indici())
            definizioni.push_back(ramo("Index", {{"Number", QString::number(definizioni.size() + 1)},
                                                 {"Name", indice.nome},
                                                 {"Required", indice.richiesto ? u"true"_s : u"false"_s},
                                                 {"RegEx"},
                                                 {"IndexType", indice.tipo}}));
        const Nodo origine = ramo("SourceVdA",
                                  {{"ID", m_dati.CodRgpSdC},
                                   {"Label", u"RGP"_s},
                                   {"Description", u"Registro giornaliero di protocollo"_s},
                                   ramo("MetaData", definizioni, se(!m_nuovo, {anno()}))},
                                  se(m_nuovo, {ramo("MoreInfo", messaggi())}));
        return ramo("VdA", {origine}, se(!m_nuovo, {ramo("MoreInfo", cliente())}));
    }

    Nodo documento() const
    {
        std::vector<Nodo> valori;
        for (const Indice &indice : indici())
            valori.push_back(ramo("Index", {{"Name", indice.nome}, {"Value", indice.valore}}));
        return ramo("FileGroup", {ramo("File", {{"IdDoc", m_dati.identificativo()},
                                                {"IdDocType", m_dati.CodRgpSdC},
                                                {"PathFile", m_dati.nomeFile},
                                                {"MimeType", u"application/pdf"_s},
                                                ramo("Hash", {{"Type", u"SHA-256"_s}, {"Value", m_dati.impronta}}),
                                                ramo("MoreInfo", {ramo("MetaData", valori, {anno()})}, messaggi())})});
    }

private:
    static std::vector<Nodo> se(bool vale, const std::vector<Nodo> &nodi) { return vale ? nodi : std::vector<Nodo>(); }
    std::vector<Nodo> messaggi() const { return se(m_nuovo, {Nodo{"RdCMessageGroup"}}); }
    std::vector<Nodo> cliente() const { return {{"IdSetup", m_dati.CodClienteSdC}, {"IdCompany", m_dati.CodEnteSdC}}; }
    Nodo anno() const { return {"ReferenceDocYear", QString::number(m_dati.giorno.year())}; }
    std::vector<Indice> indici() const
    {
        return {{u"Codice Identificativo amministrazione"_s, true, u"String"_s, m_dati.codiceIpa},
                {u"Codice Identificativo registro"_s, true, u"String"_s, u"RGP"_s},
                {u"Data Registro"_s, true, u"Date"_s, testoData(m_dati.giorno)},
                {u"Registrazione iniziale"_s, false, u"String"_s, QString::number(m_dati.prot_ini)},
                {u"Registrazione finale"_s, false, u"String"_s, QString::number(m_dati.prot_fin)}};
    }

    const Manifesto &m_dati;
    const bool m_nuovo;
};

} // namespace

QString Manifesto::identificativo() const
{
    return CodEnteSdC.trimmed() + u"_RGP_"_s + giorno.toString(u"yyyyMMdd"_s);
}

QByteArray Manifesto::xml(Versione tracciato) const
{
    QByteArray testo;
    QXmlStreamWriter xml(&testo);
    xml.setAutoFormatting(true);
    xml.writeStartDocument();
    xml.writeStartElement(u"PdV"_s);
    if (tracciato == Versione::V106)
        xml.writeAttribute(u"version"_s, u"1.0.6"_s);
    const Stesura stesura(*this, tracciato);
    for (const Nodo &parte : {stesura.descrizione(), stesura.classe(), stesura.documento()})
        scrivi(xml, parte);
    xml.writeEndDocument();
    return testo;
}

QString nomeSchema(Versione tracciato)
{
    return tracciato == Versione::V106 ? u"IPdV_106.xsd"_s : u"IPdV.xsd"_s;
}

QString creaPacchetto(const QString &cartella, const QString &manifesto, const QString &documento)
{
    creaCartella(cartella + u"/Files"_s);
    Pacchetto zip;
    const auto aggiungi = [&](const QString &dove, const QString &file) {
        const QString nome = dove + QFileInfo(file).fileName();
        const QByteArray contenuto = leggiFile(file);
        scriviFile(cartella + u'/' + nome, contenuto);
        zip.scrivi(nome, contenuto);
    };
    aggiungi({}, manifesto);
    aggiungi(u"Files/"_s, documento);
    const QString percorso = cartella + u".zip"_s;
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
