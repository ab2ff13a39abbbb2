#pragma once

#include "platform/documents/office_xml.h"
#include "platform/documents/word_document.h"

// Blocks of one document on their way into another, with what they need there: pictures, links, headings, styles and
// lists that start anew.
class Innesto
{
public:
    Innesto(DocumentoWord &in, const DocumentoWord &da);

    // Copies a block in front of a node of the target.
    pugi::xml_node copia(pugi::xml_node blocco, pugi::xml_node prima);

private:
    void adatta(pugi::xml_node nodo);
    void adattaRiferimenti(pugi::xml_node nodo);
    QByteArray relazione(const QByteArray &id);
    QString portaParte(const QString &parte);
    QByteArray stile(const QByteArray &id);
    QByteArray portaStile(pugi::xml_node suo, const QByteArray &base);
    void rendiEsplicito(pugi::xml_node stile) const;
    QByteArray elenco(const QByteArray &id);

    DocumentoWord &m_in;
    const DocumentoWord &m_da;
    const bool m_stessoModello; // its parts stand in the target already: the rest is not needed
    Pacchetto m_pacchetto;
    pugi::xml_document m_relazioni, m_stili, m_elenchi; // of the source
    std::map<QByteArray, QByteArray> m_relazioniNuove, m_stiliNuovi, m_elenchiNuovi; // by their old key
    bool m_stessiPredefiniti = true;
};
