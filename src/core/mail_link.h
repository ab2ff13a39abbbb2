#pragma once

// A link that opens a new message in the user's mail program. Empty parts are left out; none of them can add another.
QUrl collegamentoMail(const QString &indirizzo, const QString &oggetto = {}, const QString &testo = {},
                      const QString &allegato = {});
