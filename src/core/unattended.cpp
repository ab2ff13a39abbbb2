/*
 * Runs registered tasks with nobody at the screen and keeps a log of what would have been shown.
 * CompitoAutomatico objects enter the tasks and the mail function into two static stores.
 * eseguiAggiornamentiAutomatici runs the tasks of the new day, then perhaps those of the
 * synchronisation, and mails the log. DialogoAutomatico answers for the user, declining where it
 * can.
 */
#include "core/unattended.h"

#include "core/register_put_back.h"
#include "core/report_error.h"
#include "core/setting_names.h"

namespace {

struct Compito
{
    Turno turno;
    CompitoAutomatico::Lavoro lavoro;
};

std::vector<Compito> &compiti()
{
    // A static inside the function is built on first use, so tasks can register from static
    // objects of other source files, whose order of construction is not fixed.
    static std::vector<Compito> compiti;
    return compiti;
}

CompitoAutomatico::Invio &invioRapporto()
{
    // There is room for one sender; a later registration replaces it.
    static CompitoAutomatico::Invio invio;
    return invio;
}

// The word that switches the other tasks on in the note of the setting.
const QString sincronizza = u"SincronizzaSorvane"_s;

bool esegui(const Sessione &sessione, Turno turno)
{
    bool riuscito = true;
    for (const Compito &compito : compiti()) {
        if (compito.turno != turno)
            continue;
        // The try stands inside the loop, so a failed task doesn't keep the others of its turn
        // from running; it only makes the result false.
        try {
            compito.lavoro(sessione);
        } catch (const std::exception &errore) {
            segnalaErrore(sessione.dialogo, errore, turno == Turno::Sincronizzazione ? sincronizza : QString());
            riuscito = false;
        }
    }
    return riuscito;
}

// "IdAccount=3" and the like, up to the next blank or separator.
QString opzione(const QString &note, const QString &nome)
{
    // nome goes into the pattern unescaped, so it must be a plain word. In "IdAccount=3; x" the
    // value ends at the semicolon and is "3"; without a match it is empty.
    const QRegularExpression forma(u"\\b"_s + nome + u"=([^\\s;,]+)"_s, QRegularExpression::CaseInsensitiveOption);
    return forma.match(note).captured(1);
}

void spedisciRapporto(const Sessione &sessione, const QString &note, const QString &testo)
{
    const QString indirizzo = opzione(note, u"Email"_s);
    if (indirizzo.isEmpty() || !invioRapporto())
        return;
    try {
        // Without an IdAccount in the note the empty text converts to 0.
        invioRapporto()(sessione, {opzione(note, u"IdAccount"_s).toInt(), indirizzo,
                                   u"Aggiornamenti automatici "_s + sessione.edizione.nomeRegistro() + u" - "_s
                                       + sessione.collegio.nome,
                                   testo});
    } catch (const std::exception &errore) {
        segnalaErrore(sessione.dialogo, errore, u"Invio del rapporto"_s);
    }
}

} // namespace

void DialogoAutomatico::mostra(const QString &testo, Icona, const QString &)
{
    const QString riga = adesso().toString(u"dd/MM/yy HH:mm"_s) + u" - "_s + testo + u'\n';
    // The text in memory comes first, so the report has the line even if the file can't be
    // written.
    m_registro += riga;
    QFile file(m_file);
    if (!file.open(QIODevice::Append) || file.write(riga.toUtf8()) < 0)
        qWarning().noquote() << riga;
}

Risposta DialogoAutomatico::domanda(const QString &testo, const QString &, std::initializer_list<Risposta> risposte,
                                    Icona, std::optional<Risposta>)
{
    mostra(testo);
    // No is preferred to Annulla. If neither is offered the first answer is given, so risposte
    // must not be empty; the default proposed by the caller is ignored.
    for (const Risposta rifiuto : {Risposta::No, Risposta::Annulla}) {
        if (std::ranges::find(risposte, rifiuto) != risposte.end())
            return rifiuto;
    }
    return *risposte.begin();
}

std::optional<QString> DialogoAutomatico::chiediTesto(const QString &testo, const QString &, const QString &)
{
    mostra(testo);
    // No value, rather than an empty text, tells the caller that nobody answered.
    return std::nullopt;
}

std::optional<QString> DialogoAutomatico::chiediPassword(const QString &testo, const QString &)
{
    mostra(testo);
    return std::nullopt;
}

QString DialogoAutomatico::apriFile(const QString &titolo, const QString &, const QString &)
{
    mostra(titolo);
    return {};
}

QString DialogoAutomatico::chiediDoveSalvare(const QString &titolo, const QString &, const QString &)
{
    mostra(titolo);
    return {};
}

QString DialogoAutomatico::scegliCartella(const QString &titolo, const QString &)
{
    mostra(titolo);
    return {};
}

CompitoAutomatico::CompitoAutomatico(Turno turno, Lavoro lavoro)
{
    compiti().push_back({turno, std::move(lavoro)});
}

CompitoAutomatico::CompitoAutomatico(Invio invio)
{
    invioRapporto() = std::move(invio);
}

void svolgiNuovoGiorno(const Sessione &sessione)
{
    // Unlike esegui(), this catches nothing: the first exception skips the remaining tasks and
    // reaches the caller.
    for (const Compito &compito : compiti()) {
        if (compito.turno == Turno::NuovoGiorno)
            compito.lavoro(sessione);
    }
}

void eseguiAggiornamentiAutomatici(const Sessione &sessione, const DialogoAutomatico &dialogo)
{
    if (sessione.impostazioni(Impostazioni::AggiornamentiAutomatici) == 0)
        return;
    // The note of the same row carries both the word for the synchronisation and the options for
    // the mail.
    const QString note = sessione.impostazioni(Nota{Impostazioni::AggiornamentiAutomatici.nome});
    sessione.dialogo.mostra(u"Inizio degli aggiornamenti automatici"_s);
    RegistroRimesso::segna(sessione);
    // The tasks of the new day run whatever the note says; the synchronisation also needs all of
    // them to have succeeded.
    if (esegui(sessione, Turno::NuovoGiorno) && note.contains(sincronizza, Qt::CaseInsensitive))
        esegui(sessione, Turno::Sincronizzazione);
    sessione.dialogo.mostra(u"Fine degli aggiornamenti automatici"_s);
    // The messages go to sessione.dialogo but the report is taken from dialogo, so both must be
    // the same object. Coming last, it includes the closing line.
    spedisciRapporto(sessione, note, dialogo.registro());
}
