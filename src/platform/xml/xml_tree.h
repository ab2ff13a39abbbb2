#pragma once

// An element of a document that is put together as a value and then written.
struct NodoXml
{
    QByteArray nome;
    QString testo = {};
    std::vector<NodoXml> figli = {};
    QMap<QString, QString> attributi = {};

    static NodoXml con(const QByteArray &nome, std::vector<NodoXml> figli, const std::vector<NodoXml> &altri = {});
    // With this as the root, in UTF-8. Characters that no XML file may hold are left out.
    QByteArray documento(bool conRientri = false) const;
};
