#pragma once

#include "platform/values/files.h"
#include "platform/values/refusal.h"

class QPrinter;

enum class Risposta { Ok, Si, No, Annulla, Interrompi, Riprova, Ignora };

// Everything the program says to its user or asks of him, and the clock. At the desk these are boxes, in the unattended
// mode lines of a log, in a test a script.
class Dialogo
{
public:
    virtual ~Dialogo() = default;

    virtual void mostra(const QString &testo, Icona icona = Icona::Informazione, const QString &titolo = {}) = 0;
    // Enter gives the default answer; without one, the first.
    virtual Risposta domanda(const QString &testo, const QString &titolo, std::initializer_list<Risposta> risposte,
                             Icona icona = Icona::Domanda, std::optional<Risposta> predefinita = {}) = 0;
    // Yes or No.
    bool conferma(const QString &testo, const QString &titolo = {}, Icona icona = Icona::Domanda)
    {
        return domanda(testo, titolo, {Risposta::Si, Risposta::No}, icona) == Risposta::Si;
    }
    // The same with No as the default: for deleting and discarding.
    bool confermaConNo(const QString &testo, const QString &titolo = {}, Icona icona = Icona::Domanda)
    {
        return domanda(testo, titolo, {Risposta::Si, Risposta::No}, icona, Risposta::No) == Risposta::Si;
    }
    // A line of text; nothing when the user gave up.
    virtual std::optional<QString> chiediTesto(const QString &testo, const QString &titolo = {},
                                               const QString &proposta = {}) = 0;
    // A day, today proposed; asked again until it is one. Nothing when the user gave up or left it empty.
    std::optional<QDate> chiediData(const QString &testo, const QString &titolo = {},
                                    const QString &errata = u"Data non corretta!"_s);
    // The same, but nobody looking on can read it.
    virtual std::optional<QString> chiediPassword(const QString &testo, const QString &titolo) = 0;

    // File choices return an empty path when the user gave up. Filters: "File CSV (*.csv);;Tutti i file (*)".
    virtual QString apriFile(const QString &titolo, const QString &partenza, const QString &filtri) = 0;
    virtual QString scegliCartella(const QString &titolo, const QString &partenza) = 0;
    // Never a file that the office keeps, nor any database: he is told so and asked again. Whoever offers "*.mdb" looks
    // himself whether the older database is one of those that he writes.
    QString salvaFile(const QString &titolo, const QString &partenza, const QString &filtri);
    // For a path that was typed into a window (percorsoDigitato): throws in the same cases.
    void rifiutaFileUfficio(const QString &percorso, const QString &filtri = {}) const;
    // Knows the office's files, once its register is open.
    using Custode = std::function<bool(const QString &percorso)>;
    void affida(Custode custode) { m_custode = std::move(custode); }

    // Opens a finished document in the program that the desk has for it. Without a user nobody looks at it. A file that
    // the desk would run is only offered for saving.
    virtual void mostraDocumento(const QString & /*percorso*/) { }
    // Opens a web or mail address in the program that the desk has for it.
    virtual void apriIndirizzo(const QUrl & /*indirizzo*/) { }
    // Printer, copies and pages; False when the user gave up. Without a user the printer stays as it is.
    virtual bool scegliStampante(QPrinter &, int /*pagine*/) { return true; }

    // The installed printers by name.
    virtual QStringList stampanti() const;
    virtual QString stampantePredefinita() const; // empty without one
    // Ready to paint on; the default one without a name. Throws when it is not installed.
    std::unique_ptr<QPrinter> apriStampante(const QString &nome = {});

    // Nothing when the user gave up, or there is none.
    virtual std::optional<QFont> scegliCarattere(const QFont & /*proposta*/) { return {}; }
    virtual std::optional<QColor> scegliColore(const QColor & /*proposta*/) { return {}; }

    // The clipboard.
    void copia(const QString &testo);
    void copia(const QImage &immagine);
    virtual QStringList fileCopiati() const;

    // A line for "Avvisi Importanti": the user gets to see it, but the work does not wait for him.
    void avvisa(const QString &testo);
    const QStringList &avvisi() const { return m_avvisi; } // since the program began

    virtual QDateTime adesso() const { return QDateTime::currentDateTime(); }
    QDate oggi() const { return adesso().date(); }
    // A pause in which the windows keep painting, and a progress window can be stopped.
    virtual void attendi(std::chrono::milliseconds durata);

private:
    virtual QString chiediDoveSalvare(const QString &titolo, const QString &partenza, const QString &filtri) = 0;
    virtual std::unique_ptr<QPrinter> collegaStampante(const QString &nome);
    virtual void mostraAvviso(const QString &testo) { mostra(testo); }

    QStringList m_avvisi;
    Custode m_custode;
};

// Boxes over the active window.
class DialogoUtente : public Dialogo
{
public:
    void mostra(const QString &testo, Icona icona, const QString &titolo) override;
    Risposta domanda(const QString &testo, const QString &titolo, std::initializer_list<Risposta> risposte, Icona icona,
                     std::optional<Risposta> predefinita) override;
    std::optional<QString> chiediTesto(const QString &testo, const QString &titolo, const QString &proposta) override;
    std::optional<QString> chiediPassword(const QString &testo, const QString &titolo) override;
    QString apriFile(const QString &titolo, const QString &partenza, const QString &filtri) override;
    QString scegliCartella(const QString &titolo, const QString &partenza) override;
    void mostraDocumento(const QString &percorso) override;
    void apriIndirizzo(const QUrl &indirizzo) override;
    bool scegliStampante(QPrinter &stampante, int pagine) override;
    std::optional<QFont> scegliCarattere(const QFont &proposta) override;
    std::optional<QColor> scegliColore(const QColor &proposta) override;

private:
    QString chiediDoveSalvare(const QString &titolo, const QString &partenza, const QString &filtri) override;
    void mostraAvviso(const QString &testo) override;

    QString m_cartella = cartellaDocumenti(); // where the last file went
    QPointer<QPlainTextEdit> m_bacheca;
};
