#pragma once

namespace Posta {

struct Indirizzo
{
    QString nome;
    QString indirizzo;

    QString testo() const { return nome.isEmpty() ? indirizzo : nome + u" <"_s + indirizzo + u'>'; }
    bool operator==(const Indirizzo &) const = default;
};

struct Allegato
{
    QString nome; // as the sender gave it: never a part of a path
    QString tipo; // "application/pdf"; "message/rfc822" is a message that Messaggio::leggi reads
    QByteArray dati;
    QString cid = {}; // what the HTML text calls a picture

    static Allegato daFile(const QString &percorso);
    // The name without folders and unusable characters.
    QString nomeFile() const;
    // Under that name, numbered when it is taken. Returns the path.
    QString salvaIn(const QString &cartella) const;
};

// An e-mail as a value, to be written or as it was read. Reading and writing files throws with their name.
struct Messaggio
{
    Indirizzo mittente;
    QList<Indirizzo> a;
    QList<Indirizzo> cc;
    QList<Indirizzo> ccn; // named in no header of a message that is sent
    QString oggetto;
    QDateTime data;
    QString testo;
    QString html;
    QList<Allegato> immagini; // those that the HTML text shows
    QList<Allegato> allegati;
    bool confermaLettura = false;
    QList<std::pair<QString, QString>> intestazioni; // all headers of a message that was read

    // EML or MHT, signed or not; the headers alone will do.
    static Messaggio leggi(const QByteArray &eml);
    static Messaggio leggiFile(const QString &percorso);

    // A draft names its blind copies, and a mail program opens it for sending. A copy keeps the Message-ID it had.
    enum Forma { Spedibile, Bozza, Copia };
    QByteArray eml(Forma forma = Spedibile) const;

    QString corpo() const { return html.isEmpty() ? testo : html; }
    QString testoSemplice() const; // also of a message that has only HTML
    QString intestazione(QStringView nome) const; // empty without one
    bool eRicevuta() const; // of certified mail: its provider tells what has become of a message
    // What a certified-mail envelope carries as postacert.eml. A receipt carries the message that it is about: that
    // isn't what came.
    std::optional<Messaggio> messaggioCertificato() const;
};

} // namespace Posta
