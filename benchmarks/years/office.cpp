/*
 * Performs the deeds of a story on a copy of an empty register and keeps the notebook beside it.
 * compi takes a deed, brings the date forward through mattina, finds the method in azioni and runs
 * it, returning an empty text or the refusal. A deed can be held back for a second desk, an office
 * of its own on the same file and notebook, and happens in the middle of the next one; another can
 * be made to fail halfway and is then repeated. The last functions find out who looks different
 * online without being marked for publication.
 */
#include "office.h"

#include "core/empty_register.h"
#include "core/register_put_back.h"
#include "core/setting_names.h"
#include "core/users.h"
#include "platform/values/files.h"
#include "registers/common/people/tax_code.h"
#include "registers/procedures/status_upkeep.h"

namespace Anni {

namespace {

// Made once for each edition, then copied.
QString registroVuoto(const QString &edizione)
{
    // Static, so the empty registers last as long as the process and later offices of the same
    // edition only copy them.
    static const QTemporaryDir cartella;
    const QString percorso = cartella.filePath(edizione + u"/Kestrova.mdb"_s);
    if (!QFileInfo::exists(percorso)) {
        creaCartella(QFileInfo(percorso).path());
        creaRegistroVuoto(percorso, Edizione::trova(edizione));
        // What the first start asks the administrator.
        Database(percorso).esegui(
            u"UPDATE collegio_provinciale SET ds_ind = 'VIA RIZZOLI 4', cd_cap = '40125', "
            "ds_citta = 'BOLOGNA', cd_sg_prov = 'BO', cd_piva = '07643520567', cod_ipa = 'cpi_bo'"_s);
    }
    return percorso;
}

QString copiaIn(const QTemporaryDir &cartella, const QString &edizione)
{
    creaCartella(cartella.filePath(u"Db"_s));
    // Takes all the files of the folder, not the .mdb alone, so whatever was created beside the
    // register comes along.
    for (const QFileInfo &file : QFileInfo(registroVuoto(edizione)).dir().entryInfoList(QDir::Files))
        QFile::copy(file.filePath(), cartella.filePath(u"Db/"_s + file.fileName()));
    return cartella.filePath(u"Db/Kestrova.mdb"_s);
}

} // namespace

// The second desk: it shares the notebook, so what either desk notes is known to both, but opens
// the same register file a second time, with a session and connection of its own.
Ufficio::Ufficio(const Ufficio &primo)
    : m_taccuino(primo.m_taccuino),
      taccuino(*m_taccuino),
      m_usi(primo.m_usi),
      m_aperto(RegistroAperto::apri(primo.db.percorso(), primo.sessione.edizione.codice, segretaria)),
      sessione(m_aperto->sessione()),
      db(sessione.db)
{
    siede(u"ALTRO"_s);
    // Set by hand in the first session, so it is carried over by hand too.
    sessione.collegio.numeroAlbi = primo.sessione.collegio.numeroAlbi;
}

Ufficio::Ufficio(const QString &edizione, const QStringList &usi)
    : m_taccuino(std::make_shared<Taccuino>()),
      taccuino(*m_taccuino),
      m_usi(usi),
      m_aperto(RegistroAperto::apri(copiaIn(m_cartella, edizione), edizione, segretaria)),
      sessione(m_aperto->sessione()),
      db(sessione.db)
{
    siede(u"PROVA"_s);
    if (usa(u"second")) {
        db.eseguiTutti(u"INSERT OR REPLACE INTO tb_collegio_setup (nr_albo, ds_collegio, fl_default) VALUES "
                       "(1, 'Primo', 1), (2, 'Secondo', 0)"_s);
        sessione.collegio.numeroAlbi = 2;
    }
    if (usa(u"protocol")) {
        // 2 if entries can only have today's date, otherwise 1.
        sessione.impostazioni.imposta(Impostazioni::ProtocolloInformatico, usa(u"today") ? 2 : 1);
        sessione.impostazioni.imposta(Impostazioni::ProtocolloRegVarAgg, u"Annotazioni"_s);
        sessione.impostazioni.imposta(Impostazioni::DataProtocolloInformatico, primoGiorno);
    }
    db.esegui(u"INSERT OR IGNORE INTO tb_tip_pagamento (cd_tip_pagamento, ds_tip_pagamento, fl_ruolo) "
              "VALUES ('3', 'Ruolo', 1)"_s);
    sessione.impostazioni.imposta(Impostazioni::NumeratoreRicevute, usa(u"receipts"));
    sessione.impostazioni.imposta(Impostazioni::SospensioniPerDataDecorrenza, usa(u"ahead"));
    if (usa(u"online"))
        sessione.impostazioni.imposta(Impostazioni::PubblicazioneDisciplina, 4); // until the end of publication
}

void Ufficio::siede(const QString &utente)
{
    sessione.utente = {.codice = utente, .livello = u"1"_s, .diritti = Utenti::dirittiDelRuolo(u"1"_s)};
    db.impostaPostazione({sessione.utente.codice, sessione.postazione});
    db.esegui(u"PRAGMA synchronous = OFF"_s); // nobody pulls the plug here
    // Climbs from the program's folder until an app/ beside or above it holds the printer: from
    // /a/b/c/ it tries /a/b/app/, then /a/app/, then /app/. At the root cdUp fails and the last
    // folder tried remains.
    for (QDir su(sessione.cartelle.programma);
         !QFileInfo::exists(sessione.cartelle.programma + u"Lindovar"_s) && su.cdUp();)
        sessione.cartelle.programma = su.filePath(u"app/"_s); // the report printer
}

// The key alone is not enough, since a member and a trainee may have the same number; the class
// decides. Somebody the notebook does not know comes out as "?C12", which still tells class and
// key.
QString Ufficio::sigla(int chiave, const QString &classe) const
{
    for (const auto &[sigla, persona] : taccuino.persone)
        if (persona.chiave == chiave && persona.classe() == classe)
            return sigla;
    return u"?%1%2"_s.arg(classe).arg(chiave);
}

// The words that stories use, each with its method. A word that is not here gives a null pointer,
// which compi turns into a refusal.
const QMap<QString, Ufficio::Azione> &Ufficio::azioni()
{
    static const QMap<QString, Azione> tutte{
        {u"apply"_s, &Ufficio::presentaDomanda},
        {u"decide"_s, &Ufficio::decidi},
        {u"leave"_s, &Ufficio::cancella},
        {u"return"_s, &Ufficio::reiscrivi},
        {u"pass"_s, &Ufficio::passa},
        {u"withdraw"_s, &Ufficio::ritira},
        {u"suspend"_s, &Ufficio::sospendi},
        {u"resume"_s, &Ufficio::riprendi},
        {u"undo"_s, &Ufficio::annulla},
        {u"undo-suspension"_s, &Ufficio::annullaSospensione},
        {u"rename"_s, &Ufficio::rinomina},
        {u"move"_s, &Ufficio::trasloca},
        {u"elect"_s, &Ufficio::eleggi},
        {u"pec"_s, &Ufficio::pec},
        {u"tell-index"_s, &Ufficio::informaIndice},
        {u"tell-ministry"_s, &Ufficio::informaMinistero},
        {u"publish"_s, &Ufficio::pubblica},
        {u"move-online"_s, &Ufficio::cambiaInLinea},
        {u"review"_s, &Ufficio::rivediInLinea},
        {u"trainee-applies"_s, &Ufficio::presentaPraticante},
        {u"trainee-decided"_s, &Ufficio::decidiPraticante},
        {u"trainee-begins"_s, &Ufficio::iniziaPratica},
        {u"trainee-supervisor"_s, &Ufficio::cambiaProfessionista},
        {u"trainee-interrupts"_s, &Ufficio::interrompiPratica},
        {u"trainee-goes-on"_s, &Ufficio::riprendiPratica},
        {u"trainee-reports"_s, &Ufficio::attesta},
        {u"trainee-finishes"_s, &Ufficio::finisciPratica},
        {u"trainee-exam"_s, &Ufficio::esamina},
        {u"trainee-leaves"_s, &Ufficio::cancellaPraticante},
        {u"yearly-run"_s, &Ufficio::emettiAnnuali},
        {u"new-members-dues"_s, &Ufficio::quoteDeiNuovi},
        {u"pay"_s, &Ufficio::versa},
        {u"change-payment"_s, &Ufficio::cambiaPagamento},
        {u"take-back-payment"_s, &Ufficio::togliPagamento},
        {u"give-back"_s, &Ufficio::rendi},
        {u"forgive"_s, &Ufficio::abbuona},
        {u"collect"_s, &Ufficio::riscuotiElenco},
        {u"late-fees"_s, &Ufficio::emettiMore},
        {u"remind"_s, &Ufficio::sollecita},
        {u"bank"_s, &Ufficio::leggiBanca},
        {u"flow"_s, &Ufficio::leggiFlusso},
        {u"charge"_s, &Ufficio::addebita},
        {u"uncharge"_s, &Ufficio::togliAddebito},
        {u"undo-run"_s, &Ufficio::ritiraEmissione},
        {u"found"_s, &Ufficio::fonda},
        {u"join"_s, &Ufficio::associa},
        {u"quit"_s, &Ufficio::dissocia},
        {u"company"_s, &Ufficio::eventoStp},
        {u"trial"_s, &Ufficio::apriProcedimento},
        {u"verdict"_s, &Ufficio::chiudiProcedimento},
        {u"redate"_s, &Ufficio::correggiData},
        {u"renumber"_s, &Ufficio::correggiNumero},
        {u"undo-trainee"_s, &Ufficio::annullaPraticante},
        {u"letter"_s, &Ufficio::protocolla},
        {u"correct-letter"_s, &Ufficio::correggiScritto},
        {u"annul-letter"_s, &Ufficio::annullaScritto},
        {u"daily-registers"_s, &Ufficio::registriGiornalieri},
        {u"begin-letter"_s, &Ufficio::iniziaScritto},
        {u"finish-letter"_s, &Ufficio::finisciScritto},
        {u"annotate-letter"_s, &Ufficio::annotaScritto},
        {u"delete-last-letter"_s, &Ufficio::eliminaScritto},
        {u"emergency"_s, &Ufficio::recuperaScritti},
        {u"copy"_s, &Ufficio::copia},
        {u"restore"_s, &Ufficio::rimetti},
    };
    return tutte;
}

void Ufficio::mattina(QDate giorno)
{
    if (giorno == oggi)
        return;
    // A deed still held back belongs to the day that ends, so it happens before the date changes.
    allAltraScrivania();
    oggi = giorno;
    // The tasks of a new day run at seven, before the deeds, which begin after nine.
    segretaria.impostaAdesso(QDateTime(giorno, QTime(7, 0)));
    if (usa(u"restore"))
        RegistroRimesso::controlla(sessione);
    Scadenze::nuovoGiorno(sessione);
    segretaria.impostaAdesso(QDateTime(giorno, QTime(9, 0)));
}

// An empty answer means that the deed was done, or put aside for the other desk; anything else is
// the text of the refusal.
QString Ufficio::compi(const Fatto &fatto)
{
    mattina(fatto.giorno);
    segretaria.attendi(std::chrono::minutes(1));
    segretaria.detto.clear();
    const Azione azione = azioni().value(fatto.cosa);
    if (!azione)
        return u"fatto sconosciuto"_s;
    // Not performed now: it waits for the next deed, and its number says before which statement of
    // that deed it happens. Only one can wait, so an earlier one is done first.
    if (fatto.con.contains(u"meanwhile"_s)) {
        allAltraScrivania();
        m_frattanto = fatto;
        return {};
    }
    // The notebook knows whom to expect where it is about everybody, and is taken back for all desks after a failure.
    const bool dopoLaLettura = fatto.cosa == u"bank" || fatto.cosa == u"flow"; // of a file, before it is recorded
    if ((fatto.chi == u"-" && !dopoLaLettura) || fatto.con.contains(u"fails"_s))
        allAltraScrivania();
    // Declared outside the try, so it lives until compi returns, even after a refusal. If the deed
    // had fewer statements than the number asks, the one held back happens then.
    std::optional<Intermezzo> intermezzo;
    if (m_frattanto && !dopoLaLettura)
        intermezzo.emplace(db, m_frattanto->numero(u"meanwhile"_s), [this] { allAltraScrivania(); });
    try {
        // After a failure brought about on purpose cede answers true and the deed is done again,
        // this time in earnest. False means that it already went through, and a second time would
        // do it twice.
        if (!fatto.con.contains(u"fails"_s) || cede(fatto, azione))
            esegui(fatto, azione);
        // Appends the trainee's course only when it differs from the last one noted: IS, IS, IN,
        // IS becomes IS, IN, IS.
        if (Persona *persona = taccuino.trova(fatto.chi);
            persona && persona->praticante() && !persona->corso.isEmpty() && fatto.cosa != u"undo-trainee"
            && (persona->corsi.isEmpty() || persona->corsi.last() != persona->corso))
            persona->corsi << persona->corso;
        // As long as there is a copy, the deeds done after it are noted in their order. Refused
        // ones do not get here.
        if (m_copia && fatto.cosa != u"copy")
            m_copia->poi.push_back(fatto);
        return {};
    } catch (const Errore &errore) {
        QString testo = QString::fromUtf8(errore.what()).simplified();
        if (fatto.cosa == u"publish")
            testo += u"  [ha detto: "_s + segretaria.detto.join(u" // "_s) + u']';
        // A refusal without words still needs a text, because an empty one would mean success.
        return testo.isEmpty() ? u"(rifiuto muto) "_s + segretaria.detto.join(u" // "_s) : testo;
    }
}

void Ufficio::allAltraScrivania()
{
    if (!m_frattanto)
        return;
    // Taken out before it is performed, so that a further call in the meantime finds nothing and
    // the deed happens once.
    Fatto fatto = *std::exchange(m_frattanto, {});
    // With this word still there the other desk would put the deed aside in its turn instead of
    // doing it.
    fatto.con.remove(u"meanwhile"_s);
    if (!m_altraScrivania)
        m_altraScrivania.reset(new Ufficio(*this));
    Ufficio &altra = *m_altraScrivania;
    // Set directly and not through mattina: the other desk then finds its date already right and
    // does not repeat the tasks of a new day.
    altra.oggi = oggi;
    altra.segretaria.impostaAdesso(segretaria.adesso());
    try {
        // Noted in the copy of this office, since the constructor of the second desk takes over
        // none.
        if (altra.compi(fatto).isEmpty() && m_copia)
            m_copia->poi.push_back(fatto);
    } catch (const Saltato &) {
    }
    // Whoever reads the faults looks at the first office, so those of the other desk move there,
    // also when its deed was skipped.
    std::ranges::move(std::exchange(altra.guasti, {}), std::back_inserter(guasti));
}

// Notes how many writes this kind of deed took, as the difference of a running counter. If the
// method throws, the earlier number stays; before the first deed with "fails" there is no counter
// and nothing is noted.
void Ufficio::esegui(const Fatto &fatto, Azione azione)
{
    const int prima = m_cedimento ? m_cedimento->scritture() : 0;
    (this->*azione)(fatto);
    if (m_cedimento)
        m_scritture[fatto.cosa] = m_cedimento->scritture() - prima;
}

// Performs the deed with a failure of the engine at the write that "fails" gives. True: it broke
// off, and both register and notebook stand as before, apart from what is reported as left behind.
// False: it came to its end.
bool Ufficio::cede(const Fatto &fatto, Azione azione)
{
    if (!m_cedimento)
        m_cedimento.emplace(db);
    // Fixes the point that register and notebook are compared with and go back to, so it comes
    // before the failure is set.
    poi();
    m_cedimento->alla(fatto.numero(u"fails"_s));
    // Switches the failure off on each way out, or the repetition in compi would meet it again.
    const auto finito = qScopeGuard([&] { m_cedimento->alla(0); });
    try {
        esegui(fatto, azione);
        // The engine failed and yet the deed ended as if done. That is a fault unless the
        // secretary was told of the failure.
        if (m_cedimento->avvenuto() && segretaria.detto.filter(u"il motore cede"_s).isEmpty()) // else she knows
            strano(fatto, u"il motore cede, e risulta compiuto"_s);
        return false;
    } catch (const Errore &) {
        // The error came before the failure did: an ordinary refusal, which compi reports as such.
        if (!m_cedimento->avvenuto())
            throw;
    }
    if (const QString restano = m_cedimento->restano(); !restano.isEmpty())
        strano(fatto, u"il motore cede, e resta scritto in "_s + restano);
    // The method may have written in the notebook before it broke off. The assignment goes through
    // the shared object, so the other desk sees the earlier state too.
    taccuino = m_finQui;
    return true;
}

void Ufficio::poi()
{
    if (!m_cedimento)
        return;
    m_cedimento->resti();
    m_finQui = taccuino;
}

// A label that no earlier deed has brought into the notebook ends the deed with Saltato, so
// callers can use the reference without a test.
Persona &Ufficio::conosciuta(const Fatto &fatto)
{
    Persona *persona = taccuino.trova(fatto.chi);
    if (!persona)
        throw Saltato();
    return *persona;
}

// The number in the label makes the person: the same in every replay.
Persona &Ufficio::nuovaPersona(const QString &sigla)
{
    static const QStringList cognomi{u"ROSSI"_s,    u"BIANCHI"_s, u"D'AMICO"_s, u"NERI"_s,    u"VERDI"_s,
                                     u"GALLO"_s,    u"CONTI"_s,   u"DE LUCA"_s, u"FONTANA"_s, u"NICOLÒ"_s,
                                     u"MARINO"_s,   u"COSTA"_s,   u"BRUNO"_s,   u"GRECO"_s,   u"RIZZO"_s,
                                     u"LOMBARDI"_s, u"SERRA"_s,   u"VILLA"_s,   u"FERRARA"_s};
    static const QStringList donne{u"ANNA"_s, u"LUISA"_s, u"CARLA"_s, u"PAOLA"_s, u"MARIA TERESA"_s};
    static const QStringList uomini{u"UGO"_s, u"MARIO"_s, u"PIETRO"_s, u"LUCA"_s, u"GIAN MARCO"_s};
    // Trainees start at 500, so that M12 and T12 are not the same person. M12 gives 12: surname 84
    // % 19 = 8, an even number and so a man, name 6 % 5 = 1, born 1572 days after the first of
    // January 1950.
    const int n = sigla.mid(1).toInt() + (sigla.startsWith(u'T') ? 500 : 0);
    Persona persona{.sigla = sigla,
                    .cognome = cognomi[n * 7 % cognomi.size()],
                    .nome = (n % 2 ? donne : uomini)[n / 2 % 5],
                    .nascita = QDate(1950, 1, 1).addDays(n * 131 % 17000),
                    .donna = n % 2 == 1};
    calcolaCodice(persona);
    // A label used twice replaces the earlier person. The reference stays valid when others are
    // added, as a std::map does not move its entries.
    return taccuino.persone[sigla] = persona;
}

// The code depends on surname, name, sex and date of birth, so it must be computed again when one
// of them changes. The birthplace is the same for everybody.
void Ufficio::calcolaCodice(Persona &persona) const
{
    const CodiceFiscale::Persona data{persona.cognome, persona.nome, persona.donna ? u"F"_s : u"M"_s,
                                      persona.nascita, u"BOLOGNA"_s, u"BO"_s,
                                      u"ITA"_s};
    persona.codiceFiscale = CodiceFiscale::calcola(data, CodiceFiscale::codiceLuogo(db, data));
}

// The fields that an application has in common with others. Only the reason TR names a province of
// origin; with another reason that field is null.
QVariantMap Ufficio::presentata(const Fatto &fatto, const QString &motivo) const
{
    return {{u"cd_data_pres"_s, fatto.giorno},
            {u"dt_protocollo"_s, fatto.giorno},
            {u"nr_protocollo"_s, fatto.testo(u"n"_s)},
            {u"cd_mot_evento"_s, motivo},
            {u"cd_sg_prov_collegio"_s, motivo == u"TR" ? QVariant(u"MO"_s) : QVariant()}};
}

QString Ufficio::sezione(const Persona &persona) const
{
    if (!sessione.edizione.conLettera())
        return {};
    // One number in seven goes to section B: 3, 10, 17 and so on. It depends on the label alone,
    // so a replay gives the same section.
    return persona.sigla.mid(1).toInt() % 7 == 3 ? u"B"_s : u"A"_s;
}

qint64 Ufficio::rigaDomanda(const Persona &persona) const
{
    // The highest rowid is the application entered last among those in state DP. Without one, MAX
    // gives NULL, which becomes 0.
    return db
        .valore(u"SELECT MAX(rowid) FROM tb_domande_rag WHERE cd_matr = ? AND st_istruttoria = 'DP'"_s, persona.chiave)
        .toLongLong();
}

// quale is a condition in SQL that goes into the statement as it stands, not a bound value. The
// newest event is the one entered last, whatever its date; if there is none the deed is skipped.
Record Ufficio::ultimoEvento(const Persona &persona, const QString &quale) const
{
    const auto evento = db.primaRiga(u"SELECT rowid AS riga, * FROM status_ragioniere WHERE cd_matr = ? AND "_s + quale
                                         + u" ORDER BY rowid DESC"_s,
                                     persona.chiave);
    if (!evento)
        throw Saltato();
    return *evento;
}

// One number for each person or group, computed from the fields listed here. Two calls, before and
// after a deed, show who has changed without keeping the rows. A field that is not selected here
// is a change that nonSegnati cannot notice.
std::map<Ufficio::Chi, size_t> Ufficio::pubblicato() const
{
    std::map<Chi, size_t> tutti;
    const auto aggiungi = [&](const QString &classe, const QString &sql) {
        for (const Riga &riga : db.righe(sql)) {
            // Column 0 is the key and only chooses the entry. Each further value is mixed with the
            // result so far, so several rows and several queries for the same person add up in one
            // number, and their order counts.
            size_t &hash = tutti[{classe, riga.intero(0)}];
            for (int i = 1; i < riga.colonne().nomi().size(); ++i)
                hash = qHash(riga.testo(i), hash + 1);
        }
    };
    aggiungi(u"C"_s,
             u"SELECT cd_matr, ds_cognome, ds_nome, ds_ind_res, ds_comune_res, cd_stato_attuale, cd_stato_elenco, "
             "nr_collegio, nr_elenco, nr_sezione, \"Set\", dt_iscrizione, dt_iscrizione_elenco, dt_anzianita, Carica, "
             "fl_decesso FROM ragioniere WHERE cd_matr > 0"_s);
    aggiungi(u"C"_s,
             u"SELECT cd_matr, tipo_provvedimento, dt_chiusura FROM disciplinare WHERE tipo_provvedimento > 1"_s);
    aggiungi(
        u"C"_s,
        u"SELECT cd_matr, cd_tip_evento_al, cd_mot_evento_al, dt_evento_al FROM stato_attuale ORDER BY 1, fl_iscritto_elenco"_s);
    aggiungi(u"P"_s, u"SELECT cd_matr, ds_cognome, ds_nome, ds_ind_res, cd_stato_corr, dt_iscrizione, ds_cognome_prof "
                     "FROM praticante WHERE cd_matr > 0"_s);
    aggiungi(u"A"_s, u"SELECT cd_gruppo, ds_descrizione, cd_stato_attuale, nr_sezione FROM associati"_s);
    // The three classes have their own numbering, so dues are read class by class and join the
    // entry with the same class and key.
    for (const QString &classe : {u"C"_s, u"P"_s, u"A"_s})
        aggiungi(classe,
                 u"SELECT cd_matr, progressivo, ip_quotaEuro, ip_abbuonoEuro, quota_pagataEuro, dt_scadenza FROM "
                 "quote_dovute WHERE cd_tip_collegio = '%1' ORDER BY progressivo"_s.arg(classe));
    return tutti;
}

// Has to come before the deed that nonSegnati judges: a mark left from earlier would hide that
// this deed forgot to set one.
void Ufficio::togliSegni()
{
    db.eseguiTutti(u"UPDATE ragioniere SET fl_web = 0 WHERE fl_web; UPDATE praticante SET fl_web = 0 WHERE fl_web; "
                   "UPDATE associati SET fl_web = 0 WHERE fl_web; UPDATE gruppi SET fl_web = 0 WHERE fl_web"_s);
}

// Goes through those who are there now: somebody new counts as changed, while somebody who has
// disappeared since the first reading is not looked for.
std::vector<Ufficio::Chi> Ufficio::nonSegnati(const std::map<Chi, size_t> &prima) const
{
    std::vector<Chi> dimenticati;
    for (const auto &[chi, hash] : pubblicato()) {
        const auto vecchio = prima.find(chi);
        if (vecchio != prima.end() && vecchio->second == hash)
            continue;
        const QString tabella = chi.first == u"C"   ? u"ragioniere"_s
                                : chi.first == u"P" ? u"praticante"_s
                                                    : u"associati"_s;
        const QString chiave = chi.first == u"A" ? u"cd_gruppo"_s : u"cd_matr"_s;
        // If the key has no row in its table, the empty value reads as false and the person is
        // listed too.
        if (!db.valore(u"SELECT fl_web FROM %1 WHERE %2 = ?"_s.arg(tabella, chiave), chi.second).toBool())
            dimenticati.push_back(chi);
    }
    return dimenticati;
}

} // namespace Anni
