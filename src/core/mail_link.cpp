/*
 * Builds a mailto link from parts that are percent-encoded one by one and then joined.
 */
#include "core/mail_link.h"

QUrl collegamentoMail(const QString &indirizzo, const QString &oggetto, const QString &testo, const QString &allegato)
{
    QByteArrayList parti;
    for (const auto &[nome, valore] : {std::pair{"subject=", oggetto}, {"body=", testo}, {"attachment=", allegato}}) {
        if (!valore.isEmpty())
            parti << nome + QUrl::toPercentEncoding(valore);
    }
    const QByteArray domanda = parti.isEmpty() ? QByteArray() : '?' + parti.join('&');
    // The @ and the comma stay bare, so several addresses can be given.
    return QUrl::fromEncoded("mailto:" + QUrl::toPercentEncoding(indirizzo, "@,") + domanda);
}
