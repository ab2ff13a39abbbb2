#pragma once

#include "national/communications/reginde_subject.h"

#include <QXmlStreamWriter>

namespace RegIndE {

// The XML of a communication, as it grows.
class Documento
{
public:
    Documento(const QString &ente, bool interoAlbo);

    void aggiungi(const Soggetto &soggetto, const QString &operazione, const QString &codiceFiscale);
    QByteArray concludi();

private:
    void apriBase(const QString &nome);
    void base(const QString &nome, const QString &testo);
    void recapito(const QString &nome, const Recapito &dati, const std::optional<QString> &email);

    QByteArray m_testo;
    QXmlStreamWriter m_xml{&m_testo};
};

// The office's own schema beside its database, else the one that we supply.
QString schema(const Cartelle &cartelle);

} // namespace RegIndE
