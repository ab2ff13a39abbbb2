#pragma once

// GLib uses this word of Qt's as a name.
#pragma push_macro("signals")
#undef signals
#include <gmime/gmime.h>
#pragma pop_macro("signals")

// What reading and writing a message share of GMime.
namespace Posta::Mime {

struct Rilascia
{
    void operator()(gpointer oggetto) const { g_object_unref(oggetto); }
};
template<class T> using Oggetto = std::unique_ptr<T, Rilascia>;

void avvia();
Oggetto<GMimeStream> flussoDi(const QByteArray &dati);
QByteArray contenutoDi(GMimeStream *memoria);
// With the line ends of the network.
QByteArray scritto(GMimeObject *oggetto);

Oggetto<GMimeMessage> messaggioDa(const QByteArray &eml); // none when it is no message
QByteArray datiDi(GMimeObject *parte);
QString testoDi(GMimeObject *parte);

using Parte = Oggetto<GMimeObject>;
QByteArray suUnaRiga(QString testo);
Parte parteCon(const QString &tipo, const QByteArray &dati, GMimeContentEncoding codifica);
Parte parteDiTesto(const QString &tipo, QString testo);
Parte insieme(const char *sottotipo, const std::vector<GMimeObject *> &contenute);

} // namespace Posta::Mime
