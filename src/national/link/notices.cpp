/*
 * Keeps the changes that wait to be told to the national register. A waiting notice lives in three
 * columns of the person's or company's own row: a flag, a code with one character for each part,
 * and a note. A new change is always merged with what waits there. notifica then asks the user,
 * compares with the national record and opens a window to review the parts, while accoda stores
 * the merged notice at once.
 */
#include "national/link/notices.h"

#include "core/catalogue.h"
#include "core/report_error.h"
#include "core/secrets.h"
#include "core/setting_names.h"
#include "national/link/comparison.h"
#include "registers/common/people/person_class.h"
#include "registers/common/people/web_flag.h"

using namespace AlboUnico;

namespace {

// Both reading and writing go through this table, so a new part needs an entry to be stored by
// name. Office and e-mail together are stored as 15. FlStato has no character; scrivi makes up for
// that.
constexpr std::pair<Parte, char16_t> lettere[]{{FlCompleta, u'0'},      {FlStudio, u'1'},         {FlResidenza, u'2'},
                                               {FlAltroRecapito, u'3'}, {FlCorrispondenza, u'4'}, {FlEmailPec, u'5'},
                                               {FlSedeLegale, u'6'},    {FlAltro, u'9'}};

TabellaPersona tabella(bool stp)
{
    return tabellaPersona(stp ? u"A" : u"C");
}

Parti partiDi(const QString &codice)
{
    Parti parti;
    // Characters that aren't in the table are ignored, so the lone dash written by scrivi gives no
    // parts.
    for (const auto &[parte, lettera] : lettere)
        parti.setFlag(parte, codice.contains(lettera));
    return parti;
}

Parti memorizzate(Database &db, const Notifica &notifica)
{
    const auto [nome, colonna] = tabella(notifica.FlSTP);
    return partiDi(
        db.valore(u"SELECT cd_albo_unico FROM %1 WHERE %2 = ?"_s.arg(nome, colonna), notifica.CdMatr).toString());
}

// The waiting notice with the change added to it. None for a practice that is not a registered company, nor for an
// applicant, who is sent whole with his registration.
std::optional<Notifica> LeggiNotificaAlboUnico(Database &db, int chiave, const Variazione &variazione)
{
    if (chiave < 0)
        return {};
    const auto [nome, colonna] = tabella(variazione.stp);
    const auto riga = db.primaRiga(u"SELECT * FROM %1 WHERE %2 = ?"_s.arg(nome, colonna), chiave);
    // A practice without a row or a section number is passed over silently, while for a member a
    // missing row is an error.
    if (variazione.stp && (!riga || riga->intero(u"nr_sezione") <= 0))
        return {};
    esigi(riga.has_value(), u"Errore durante il controllo aggiornamento AlboUnico!"_s);

    Notifica notifica{chiave,           riga->testo(u"cd_fiscale"),      riga->intero(u"nr_sezione"), variazione.stp,
                      variazione.parti, riga->testo(u"note_albo_unico"), riga->vero(u"fl_albo_unico")};
    const QString codice = riga->testo(u"cd_albo_unico").trimmed();
    // An empty code counts as complete, which is the starting point when nothing waits yet.
    const bool completa = codice.isEmpty() || partiDi(codice).testFlag(FlCompleta);
    notifica.parti |= partiDi(codice);
    // A complete notice that waits stays complete, whatever the caller says. Otherwise his value
    // decides, and without one the stored state does: a waiting 15 stays partial, an empty code
    // becomes complete.
    notifica.parti.setFlag(FlCompleta, (notifica.inAttesa && completa) || variazione.completa.value_or(completa));
    // An empty note counts as contained, so it adds nothing, and the same note isn't added twice.
    if (!notifica.Note.contains(variazione.nota))
        notifica.Note += (notifica.Note.isEmpty() ? QString() : u"\r\n"_s) + variazione.nota;
    return notifica;
}

void memorizza(Database &db, const Notifica &notifica, const QString &codice, const QString &note)
{
    const auto [nome, colonna] = tabella(notifica.FlSTP);
    // The flag follows from the code, so an empty code means that nothing waits. Whoever stores a
    // notice must pass some character.
    db.aggiorna(nome,
                {{u"fl_albo_unico"_s, !codice.isEmpty()},
                 {u"cd_albo_unico"_s, testoONull(codice)},
                 {u"note_albo_unico"_s, testoONull(note)}},
                {colonna + u" = ?"_s, {notifica.CdMatr}});
}

// False when there was nothing to tell; a waiting notice is then gone.
bool scrivi(Database &db, const Notifica &notifica)
{
    if (!notifica.parti) {
        memorizza(db, notifica, {}, {});
        return false;
    }
    QString codice;
    for (const auto &[parte, lettera] : lettere) {
        if (notifica.parti.testFlag(parte))
            codice += lettera;
    }
    // The dash stands for a notice whose parts have no character, such as FlStato alone. An empty
    // code would clear the waiting flag and later be read as complete.
    memorizza(db, notifica, codice.isEmpty() ? u"-"_s : codice, notifica.Note);
    return true;
}

// The user has decided about the parts that waited when he began: what another workstation has added since stays.
bool scriviDecisa(Database &db, Notifica notifica, Parti viste)
{
    Transazione transazione(db);
    // Read again inside the transaction, to find what was added meanwhile. If the user saw the
    // office part and drops everything, while e-mail has been added since, the e-mail part stays
    // and the notice goes on waiting.
    notifica.parti |= memorizzate(db, notifica) & ~viste;
    const bool scritta = scrivi(db, notifica);
    transazione.conferma();
    return scritta;
}

void esigiScritta(bool scritta)
{
    esigi(scritta, u"Attenzione, non esistono dati da comunicare al CNO per questa anagrafica!"_s, {},
          Icona::Informazione);
}

void autorizza(const Sessione &sessione)
{
    // Both steps leave by throwing if the user declines or the code is wrong, so the notice is not
    // written.
    proseguiSe(sessione.dialogo.confermaConNo(
        u"Attenzione: la data di iscrizione non corrisponde a quella su AlboUnico!\r\n"
        "Per l'invio di notifiche di questo tipo occorre l'autorizzazione del CNO, Continuo?"_s,
        {}, Icona::Avviso));
    esigi(Segreti::chiediCodice(sessione, Impostazioni::AlboUnicoAutorizzazione), u"Notifica non autorizzata!"_s);
}

void confronta(const Sessione &sessione, Notifica &notifica)
{
    const clsAlboUnico nazionale(sessione);
    // Without a connection, or without exactly one record of this number, confrontata stays unset
    // and the notice goes on with the parts declared by the caller.
    if (!nazionale.IsNumIscrizione(notifica.NumIscrizione, notifica.FlSTP))
        return;
    const auto [nome, colonna] = tabella(notifica.FlSTP);
    const auto nostra = sessione.db.primaRiga(u"SELECT * FROM %1 WHERE %2 = ?"_s.arg(nome, colonna), notifica.CdMatr);
    esigi(nostra.has_value(), u"Attenzione, anagrafica non trovata su Ravi!"_s);
    const Scheda loro = nazionale.LeggiAnagrafica(notifica.CodiceFiscale, notifica.NumIscrizione, notifica.FlSTP);
    const QDate qui = nostra->data(u"dt_iscrizione");
    const QDate la = loro.anagrafica.data(u"DataIscrizione");
    // A date missing on either side is no reason to ask for the authorization.
    if (qui.isValid() && la.isValid() && qui != la)
        autorizza(sessione);
    ConfrontaAnagrafica(sessione.db, *nostra, loro, notifica);
    notifica.confrontata = true;
}

void VerificaEAccodaAlboUnico(const Sessione &sessione, QWidget *padre, Notifica notifica)
{
    Dialogo &dialogo = sessione.dialogo;
    // Taken before the first question, as the dialogs may stay open while others work.
    // scriviDecisa needs it to tell the parts the user decided about from later ones.
    const Parti viste = memorizzate(sessione.db, notifica);
    const auto togli = [&] {
        notifica.parti = {};
        scriviDecisa(sessione.db, notifica, viste);
    };
    if (!notifica.inAttesa
        && !dialogo.conferma(u"Vuoi inserire l'anagrafica fra gli aggiornamenti da inviare all'Ravi Unico del CNO?"_s))
        return;
    confronta(sessione, notifica);
    // Only a comparison that really took place may claim that there are no differences. If the
    // user then has nothing to declare by hand, a waiting notice is removed.
    if (notifica.confrontata && !notifica.parti
        && !dialogo.conferma(u"La procedura non ha rilevato differenze da inviare al CNO. "
                             "Vuoi comunicare manualmente le variazioni da inviare?"_s))
        return togli();

    // The window works on a copy of the notice and hands back the edited one, which is stored only
    // if confirmed.
    const Passaggio rivista = Catalogo::apri(sessione, u"frmParametri12"_s, {.dati = notifica}, padre);
    if (rivista.confermato)
        return esigiScritta(scriviDecisa(sessione.db, rivista.dati.come<Notifica>(), viste));
    // Leaving the window unconfirmed changes nothing in the database, unless a notice was waiting
    // and the user wants it removed.
    if (notifica.inAttesa
        && dialogo.confermaConNo(
            u"Vuoi togliere l'anagrafica dagli aggiornamenti da inviare all'Ravi Unico del CNO?"_s))
        togli();
}

void seAttivo(const Sessione &sessione, const std::function<void()> &lavoro)
try {
    // The handler belongs to the whole function, so an error here is shown to the user and doesn't
    // reach the caller, whose own work goes on.
    if (attivo(sessione))
        lavoro();
} catch (const Errore &errore) {
    segnalaErrore(sessione.dialogo, errore, u"AlboUnico"_s);
}

} // namespace

void AlboUnico::notifica(const Sessione &sessione, QWidget *padre, int chiave, const Variazione &variazione)
{
    seAttivo(sessione, [&] {
        if (const auto letta = LeggiNotificaAlboUnico(sessione.db, chiave, variazione))
            VerificaEAccodaAlboUnico(sessione, padre, *letta);
    });
}

void AlboUnico::accoda(const Sessione &sessione, int chiave, const Variazione &variazione)
{
    seAttivo(sessione, [&] {
        // Covers reading, merging and writing, so that the notice is stored as one step.
        Transazione transazione(sessione.db);
        const auto letta = LeggiNotificaAlboUnico(sessione.db, chiave, variazione);
        if (!letta)
            return;
        const bool scritta = scrivi(sessione.db, *letta);
        transazione.conferma();
        // Comes after the commit because it throws when there was nothing to tell, and the
        // clearing of the old notice must stand by then.
        esigiScritta(scritta);
    });
}

void AlboUnico::SegnaModificaIscritto(const Sessione &sessione, int cdMatr, const QString &nota)
{
    FlagWeb::imposta(sessione, cdMatr);
    // Asks for a partial notice, yet one that already waits as complete stays so. The web flag
    // above is set even where the national register isn't in use.
    accoda(sessione, cdMatr, {.completa = false, .parti = FlStato, .nota = nota});
}

void AlboUnico::SegnaPraticanteAlboUnico(const Sessione &sessione, int cdMatr)
{
    // Only the flag is set, with no code or note. It depends on the edition alone, not on the
    // setting that attivo also checks.
    if (sessione.edizione.e({u"MERIDANT"}))
        sessione.db.esegui(u"UPDATE praticante SET fl_albo_unico = 1 WHERE cd_matr = ?"_s, cdMatr);
}

Parti AlboUnico::partiDiSocieta(const QStringList &colonne)
{
    static const QHash<QString, Parti> significato{
        {u"ds_indirizzo"_s, FlSedeLegale},      {u"cd_cap"_s, FlSedeLegale},      {u"ds_localita"_s, FlSedeLegale},
        {u"cd_provincia"_s, FlSedeLegale},      {u"nr_telefono"_s, FlSedeLegale}, {u"nr_fax"_s, FlSedeLegale},
        {u"fl_spedizione"_s, FlCorrispondenza}, {u"ds_internet"_s, FlEmailPec},   {u"ds_legalmail"_s, FlEmailPec}};
    Parti parti;
    // A column that isn't in the table adds nothing: cd_cap and ds_legalmail give the legal seat
    // and e-mail parts, and an unknown third name changes neither.
    for (const QString &colonna : colonne)
        parti |= significato.value(colonna);
    return parti;
}
