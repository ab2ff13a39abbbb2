#pragma once

// The package in which a daily register is handed to a preservation service.
namespace Conservazione {

enum class Versione { Precedente, V106 };

struct Manifesto
{
    QString programma;
    QString versione;
    QString indirizzoIp;

    QString ente;
    QString codiceFiscale;
    QString partitaIva;
    QString codiceIpa;
    QString CodClienteSdC;
    QString CodEnteSdC;
    QString CodRgpSdC;

    QDate giorno;
    int prot_ini = 0;
    int prot_fin = 0;
    QString nomeFile;
    QString impronta; // SHA-256

    QString identificativo() const; // ENTE1_RGP_20260313
    QByteArray xml(Versione tracciato) const;
};

QString nomeSchema(Versione tracciato);

// Fills the folder with the manifest and, under Files, the document, and zips it. Returns the zip, which lies beside
// it.
QString creaPacchetto(const QString &cartella, const QString &manifesto, const QString &documento);

// The workstation's IPv4 addresses, in ascending order.
QStringList GetIpAddrTable();
// The last of them that others can reach, where there is one.
QString LeggiIndirizzoIP();

} // namespace Conservazione
