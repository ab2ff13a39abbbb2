/*
 * Works out which members have news for the national index of certified addresses and turns each
 * into a line of a semicolon-separated file. The constructor of Invio selects the members and
 * passes each to esamina(), which finds the next state, checks the data and collects a line and,
 * where the state is to move, a step for the database. salva() writes the lines and applies the
 * steps together. The remaining functions serve the window with the office's code, the days of
 * earlier files and the instructions.
 */
#include "national/communications/ini_pec.h"

#include "core/setting_names.h"
#include "national/communications/export_files.h"
#include "platform/values/ansi.h"
#include "platform/values/csv_field.h"
#include "registers/common/people/email.h"
#include "registers/common/people/member.h"
#include "registers/common/people/tax_code.h"
#include "registers/common/status/history.h"

using namespace IniPec;

namespace {

// These numbers are stored, 0 to 4 in this order, and the code also compares them by size, so a
// new state can only go at the end and needs a look at those comparisons.
enum Stato { NonInviata, PrimoInvio, DaAggiornare, Aggiornata, Cancellata }; // cd_ini_pec

// None when there is nothing to tell.
std::optional<int> prossimo(int stato, const QString &sulRegistro, bool conPec)
{
    // In states 1 to 3 the index holds an address of the member, so only then is there something
    // to remove.
    const bool nota = stato >= PrimoInvio && stato <= Aggiornata;
    const bool presente = sulRegistro == u"IS" || sulRegistro == u"SO";
    if (nota && (sulRegistro == u"CA" || (presente && !conPec)))
        return Cancellata;
    // Reached by someone struck off only if the index has nothing of his, in which case there is
    // nothing to tell.
    if (!presente || !conPec)
        return {};
    // Someone removed earlier who is back with an address starts again as a first sending, not as
    // an update.
    if (stato == NonInviata || stato == Cancellata)
        return PrimoInvio;
    // First sent (1) and updated (3) are both settled, so they give nothing; only 2 moves on, to
    // 3.
    return stato == DaAggiornare ? std::optional<int>(Aggiornata) : std::nullopt;
}

// With sections the number is the one within the section, for members of the list too: Set "A" and
// number 12 give "A 12", or "A 12 / Elenco". Without a letter the trimming removes the leading
// space and leaves "12".
QString iscrizione(const Edizione &edizione, const Record &membro)
{
    const bool inElenco = membro.vero(u"daElenco");
    const QString numero = membro.testo(inElenco ? u"nr_elenco" : u"nr_collegio");
    const auto conLettera = [&](const QString &cifre) {
        return QString(membro.testo(u"Set") + u' ' + cifre).trimmed();
    };
    if (edizione.conSezioni())
        return conLettera(membro.testo(u"nr_sezione")) + (inElenco ? u" / Elenco"_s : QString());
    return edizione.conLettera() ? conLettera(numero) : numero;
}

// Quotes inside the text are doubled, so that a "b" is written as "a ""b""". simplified() also
// turns line breaks into spaces, which keeps each member on one line of the file.
QString traVirgolette(const QString &testo)
{
    return u'"' + testo.simplified().replace(u'"', u"\"\""_s) + u'"';
}

QString giorno(QDate data)
{
    // A missing day gives a field that is wholly empty, without quotes.
    return data.isValid() ? traVirgolette(data.toString(u"dd-MM-yyyy")) : QString();
}

} // namespace

QString IniPec::codiceIpa(Database &db)
{
    return db.valore(u"SELECT cod_ipa FROM collegio_provinciale"_s).toString();
}

void IniPec::impostaCodiceIpa(Database &db, const QString &codice)
{
    // At least four characters are required, and the table is written only when the code differs
    // from the stored one.
    esigi(codice.size() > 3, u"Attenzione, codice IPA non inserito o non corretto per l'Ente!"_s, u"txtCodIPA"_s);
    if (codice != codiceIpa(db))
        db.esegui(u"UPDATE collegio_provinciale SET cod_ipa = ?"_s, codice);
}

QList<QDate> IniPec::invii(Database &db)
{
    QList<QDate> giorni;
    for (const Riga &riga :
         db.righe(u"SELECT DISTINCT dt_invio_ini_pec FROM ragioniere WHERE dt_invio_ini_pec <> '' ORDER BY 1 DESC"_s))
        giorni << riga.data(0);
    return giorni;
}

QString IniPec::istruzioni(const Sessione &sessione)
{
    QStringList mancanti;
    const auto indirizzo = [&](const Testuale &voce) {
        const QString valore = sessione.impostazioni(voce).trimmed();
        if (valore.isEmpty())
            mancanti << voce.nome.toString();
        return valore.isEmpty() ? u"[indirizzo non configurato]"_s : valore;
    };
    // These three calls fill mancanti, so they have to come before the text below decides whether
    // the warning is needed.
    const QString sito = indirizzo(SitoServizio);
    const QString ipa = indirizzo(SitoIpa);
    const QString pec = indirizzo(IndirizzoAggiornamenti);
    const QString avviso = u"ATTENZIONE: gli indirizzi per l'invio non sono configurati (impostazioni %1). Inviare il "
                           "file solo agli indirizzi pubblicati dal servizio INI-PEC.\n\n"_s;
    return (mancanti.isEmpty() ? QString() : avviso.arg(mancanti.join(u", "_s)))
           + u"Il file esportato deve essere caricato sul sito %1\n"
             "Previa identificazione mediante CNS o dispositivo equivalente sono disponibili i servizi web dedicati "
             "all’aggiornamento delle pec degli iscritti.\n"
             "Il file può anche essere inoltrato tramite la PEC indicata su %2 all'indirizzo: \n%3\n"
             "l’oggetto della PEC deve essere: INI_PEC_ID_ORDINE_OPERAZIONE\n"
             "ID_ORDINE = identificativo Ordine fornito dal servizio di assistenza Inipec\n"
             "OPERAZIONE indica la tipologia di operazione e può assumere i seguenti valori:\n"
             "CARICAMENTO o CONFERMA in quest’ultimo caso non è necessario allegare il file degli aggiornamenti"_s.arg(
                 sito, ipa, pec);
}

// The lock is among the initialized members, so it is held before the first member is read and
// until the object goes. A pro-forma stops at the first member who yields a line; those who are
// passed over do not count.
Invio::Invio(const Sessione &sessione, const Opzioni &opzioni)
    : m_sessione(sessione), m_opzioni(opzioni), m_blocco(sessione.db, u"INI-PEC"_s)
{
    for (const Record &membro : membri()) {
        esamina(membro);
        if (opzioni.proForma && righe() > 0)
            break;
    }
}

// Also whose address is gone: the index still has it.
std::vector<Record> Invio::membri() const
{
    Condizione quali{u"(cd_stato_attuale <> '' OR cd_stato_elenco <> '')"_s, {}};
    // Pro-forma wins over a day to repeat. It takes only registered members in state 1 or 3, whose
    // address has already been sent.
    if (m_opzioni.proForma)
        quali = {u"instr(ds_legalmail, '@') AND cd_stato_attuale = 'IS' AND cd_ini_pec IN (1, 3)"_s, {}};
    else if (m_opzioni.daRielaborare.isValid())
        quali = {u"dt_invio_ini_pec = ?"_s, {m_opzioni.daRielaborare}};
    // Two groups qualify: those with an address, which must also be activated if the setting asks
    // for it, and those whose sent address has to go because they are struck off or no longer have
    // one. The parentheses around the two keep the further condition valid for both. The value of
    // the setting is bound first, since its placeholder comes before those of quali.
    return m_sessione.db.tutte(
        u"SELECT cd_matr, ds_cognome, ds_nome, cd_fiscale, ds_legalmail, cd_ini_pec, \"Set\", nr_sezione, "
        "nr_collegio, nr_elenco, %1 AS daElenco, %2 AS stato, "
        "TRIM(COALESCE(ds_legalmail, '')) AS pec, TRIM(COALESCE(ds_ini_pec, '')) AS inviata, "
        "EXISTS (SELECT 1 FROM stato_attuale s WHERE s.cd_matr = r.cd_matr AND s.nr_albo = COALESCE(r.nr_albo, 0)) "
        "AS presente "
        "FROM ragioniere r WHERE ((TRIM(ds_legalmail) <> '' AND (NOT ? OR fl_legalmail)) "
        "OR (inviata <> '' AND (stato = 'CA' OR pec = ''))) AND "_s.arg(sqlInElenco(), sqlStatoIscritto())
            + quali.testo + u" ORDER BY ds_cognome, ds_nome, dt_nascita"_s,
        m_sessione.impostazioni(Impostazioni::PecQza04), quali.valori);
}

void Invio::esamina(const Record &membro)
{
    const QString nome = membro.testo(u"ds_cognome").trimmed() + u' ' + membro.testo(u"ds_nome").trimmed();
    if (!membro.vero(u"presente")) {
        m_errori << u"Attenzione, stato attuale non trovato per il professionista "_s + nome;
        return;
    }
    // Repeating a day takes the stored state as it is, without prossimo(). A pro-forma pretends
    // that the address has changed: a member in state 1 is treated as 2, becomes 3 and goes out as
    // operation "1".
    const bool diNuovo = m_opzioni.daRielaborare.isValid() && !m_opzioni.proForma;
    const int prima = m_opzioni.proForma ? DaAggiornare : membro.intero(u"cd_ini_pec");
    const QString sua = membro.testo(u"pec");
    const QString inviata = membro.testo(u"inviata");
    const std::optional<int> stato = diNuovo ? prima : prossimo(prima, membro.testo(u"stato"), !sua.isEmpty());
    if (!stato)
        return;
    // Does not return, so a wrong address of the same member is reported in the same run.
    if (const QString codice = membro.testo(u"cd_fiscale").trimmed(); !CodiceFiscale::valido(codice))
        m_errori << u"Attenzione, codice fiscale (%1) errato per il professionista %2"_s.arg(codice, nome);
    // Struck off is what the index has, not what was to follow it.
    const QString pec = sua.isEmpty() || (stato == Cancellata && !inviata.isEmpty()) ? inviata : sua;
    // Checks the address that will really be sent, which for a removal can be the old one. With
    // senzaErrate the member is left out without an error; he gets no step either, so his state
    // stays and he comes up again next time.
    if (pec.contains(u' ') || !indirizzoEmailValido(pec)) {
        if (!m_opzioni.senzaErrate)
            m_errori << u"Attenzione, indirizzo Pec (%1) errato per il professionista %2"_s.arg(pec, nome);
        return;
    }
    m_righe << riga(membro, pec, *stato);
    // Without steps salva() writes the file and changes no member. The address is kept as read,
    // untrimmed and possibly null, because salva() compares it with the column.
    if (!diNuovo)
        m_passi.push_back({membro.intero(u"cd_matr"), membro.valore(u"ds_legalmail"), pec, *stato});
}

QString Invio::riga(const Record &membro, const QString &pec, int stato) const
{
    // Today is the day of removal when only the address is gone, and also when the history of
    // someone struck off has no cancelling event; otherwise the day of the last such event
    // replaces it.
    QDate cancellazione = stato == Cancellata ? m_sessione.dialogo.oggi() : QDate(); // of the address alone
    if (stato == Cancellata && membro.testo(u"stato") == u"CA") {
        const Storia storia = Storia::di(m_sessione, membro.intero(u"cd_matr"));
        if (const Storia::Evento *ultima = storia.ultimo(&Storia::Evento::cancella))
            cancellazione = ultima->data;
    }
    // State 4 gives "3", state 1 gives "2" and state 3 gives "1".
    const QString operazione = stato == Cancellata ? u"3"_s : stato <= PrimoInvio ? u"2"_s : u"1"_s;
    return QStringList{traVirgolette(pec),
                       traVirgolette(senzaFormula(membro.testo(u"ds_nome").trimmed())),
                       traVirgolette(senzaFormula(membro.testo(u"ds_cognome").trimmed())),
                       traVirgolette(iscrizione(m_sessione.edizione, membro)),
                       traVirgolette(membro.testo(u"cd_fiscale")),
                       traVirgolette(operazione),
                       QString(),
                       giorno(cancellazione),
                       giorno(m_sessione.dialogo.oggi())}
               .join(u';')
           + Comunicazioni::aCapo;
}

void Invio::salva(const QString &percorso) const
{
    Database &db = m_sessione.db;
    Comunicazioni::salvaERegistra(db, percorso, inAnsi(m_righe.join(QString())), [&] {
        for (const auto &[cdMatr, sua, pec, stato] : m_passi) { // an address changed meanwhile has still to be sent
            // IS also matches two nulls, where an equals sign would not, so a member whose address
            // is now null gets his new state as well.
            db.esegui(u"UPDATE ragioniere SET cd_ini_pec = ?, dt_invio_ini_pec = ?, ds_ini_pec = ? "
                      "WHERE cd_matr = ? AND ds_legalmail IS ?"_s,
                      stato, m_sessione.dialogo.oggi(), pec, cdMatr, sua);
        }
    });
}
