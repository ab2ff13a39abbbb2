/*
 * Writes the XML of a communication piece by piece into a byte array. The constructor opens the
 * root element and leaves it open, aggiungi() appends one subject per call, and concludi() closes
 * the root and returns the text, so it has to come last. Plain elements are written directly,
 * while those of the base types go through base() or apriBase(), which declare their namespace.
 */
#include "national/communications/reginde_document.h"

using namespace RegIndE;

Documento::Documento(const QString &ente, bool interoAlbo)
{
    m_xml.writeStartDocument();
    m_xml.writeStartElement(u"ComunicazioniSoggetti"_s);
    m_xml.writeTextElement(u"EnteMittente"_s, ente);
    m_xml.writeTextElement(u"ComunicazioneInteroAlbo"_s, interoAlbo ? u"true"_s : u"false"_s);
}

void Documento::aggiungi(const Soggetto &soggetto, const QString &operazione, const QString &codiceFiscale)
{
    m_xml.writeCharacters(u"\n"_s);
    m_xml.writeStartElement(u"ComunicazioneSoggetto"_s);
    m_xml.writeTextElement(u"OperazioneRichiesta"_s, operazione);
    m_xml.writeStartElement(u"Soggetto"_s);
    m_xml.writeAttribute(u"codiceFiscale"_s, codiceFiscale);
    m_xml.writeTextElement(u"Nome"_s, soggetto.nome);
    m_xml.writeTextElement(u"Cognome"_s, soggetto.cognome);

    m_xml.writeStartElement(u"DatiNascita"_s);
    base(u"DataNascita"_s, soggetto.nascita.toString(Qt::ISODate));
    base(u"Comune"_s, soggetto.luogoNascita);
    base(u"Provincia"_s, soggetto.provinciaNascita);
    m_xml.writeEndElement();

    m_xml.writeStartElement(u"Ruolo"_s);
    // Attributes must be written straight after the start of their element, before any text.
    m_xml.writeAttribute(u"status"_s, soggetto.status());
    m_xml.writeCharacters(u"AltroProfessionista"_s);
    m_xml.writeEndElement();

    // Both an absent and an empty address leave the element out.
    if (soggetto.pec && !soggetto.pec->isEmpty())
        m_xml.writeTextElement(u"PostaElettronicaCertificata"_s, *soggetto.pec);
    // DomicilioLegale is the office when there is one, else the residence. With both, the
    // residence is written first under its own name; with neither, no address appears.
    if (soggetto.residenza)
        recapito(soggetto.studio ? u"Residenza"_s : u"DomicilioLegale"_s, *soggetto.residenza, soggetto.email);
    if (soggetto.studio)
        recapito(u"DomicilioLegale"_s, *soggetto.studio, soggetto.email);
    m_xml.writeEndElement();
    m_xml.writeEndElement();
}

QByteArray Documento::concludi()
{
    // writeEndDocument() closes whatever is still open, here the root element from the
    // constructor.
    m_xml.writeEndDocument();
    return m_testo;
}

// Only some elements lie in the namespace of the base types; those within them inherit it.
void Documento::apriBase(const QString &nome)
{
    m_xml.writeStartElement(nome);
    // Written as an ordinary attribute, which makes it the default namespace for this element and
    // its children without a prefix. It must follow the start of the element directly.
    m_xml.writeAttribute(u"xmlns"_s, u"TipiBaseReginde"_s);
}

void Documento::base(const QString &nome, const QString &testo)
{
    apriBase(nome);
    m_xml.writeCharacters(testo);
    m_xml.writeEndElement();
}

void Documento::recapito(const QString &nome, const Recapito &dati, const std::optional<QString> &email)
{
    m_xml.writeStartElement(nome);
    base(u"Indirizzo"_s, dati.Indirizzo);
    base(u"CAP"_s, dati.Cap);
    base(u"Comune"_s, dati.Comune);
    base(u"Provincia"_s, dati.Provincia);
    // Opened even when nothing follows inside. Its children are plain text elements because they
    // inherit the namespace declared here.
    apriBase(u"Riferimenti"_s);
    if (!dati.Tel.isEmpty())
        m_xml.writeTextElement(u"telefono"_s, dati.Tel);
    if (!dati.Fax.isEmpty())
        m_xml.writeTextElement(u"fax"_s, dati.Fax);
    // Tests only that a value is present, so an empty address still gives an empty element, unlike
    // telephone and fax.
    if (email)
        m_xml.writeTextElement(u"e-mail"_s, *email);
    m_xml.writeEndElement();
    m_xml.writeEndElement();
}

QString RegIndE::schema(const Cartelle &cartelle)
{
    const QString nome = u"ComunicazioniSoggetti.XSD"_s;
    const QString proprio = Cartelle::cerca(cartelle.database, nome);
    // The folder and "schema/" are simply joined, so cartelle.dati has to end with a separator.
    return proprio.isEmpty() ? cartelle.dati + u"schema/"_s + nome : proprio;
}
