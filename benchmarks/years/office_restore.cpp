/*
 * Takes a copy of the register, later puts it back over the live database, and checks that what
 * the lost days left outside still belongs to the right people. copia stores the database, the
 * folders beside it and the notebook together; rimetti leaves marked traces, swaps the database,
 * sets the notebook back and replays the facts gathered in the copy's poi list. Protocol letters
 * may instead go through proseguiProtocollo, which keeps their old numbers. confronta then
 * compares traces with the replayed register, while m_inLinea and m_daRiscaricare wait for
 * confrontaInLinea.
 */
#include "core/register_put_back.h"
#include "fees/files/results/mav_results.h"
#include "office.h"
#include "platform/database/database_file.h"
#include "platform/values/files.h"
#include "protocol/service/archive.h"
#include "registers/common/people/photos.h"

#include <sqlite3.h>

namespace Anni {

namespace {

// What lies beside the register, and may come back with it.
const QStringList accanto{u"Scan"_s, u"Documenti"_s, u"Tesserini"_s};

// Goes down into subfolders by calling itself, hidden entries included. QFile::copy does not
// overwrite, so a file already at the destination stays as it was; rimetti therefore removes the
// old folder before copying back.
void copiaCartella(const QString &da, const QString &a)
{
    creaCartella(a);
    for (const QFileInfo &file :
         QDir(da).entryInfoList(QDir::Files | QDir::Dirs | QDir::Hidden | QDir::NoDotAndDotDot)) {
        if (file.isDir())
            copiaCartella(file.filePath(), a + u'/' + file.fileName());
        else
            QFile::copy(file.filePath(), a + u'/' + file.fileName());
    }
}

// As if the file had been exchanged while nobody had it open.
void prendiIlPosto(Database &db, const QString &copia)
{
    Database nuovo(copia);
    // SQLite wants the destination first and the source second: swapping the two pairs would
    // overwrite the copy with the live register. The step of -1 asks for all the pages at once.
    sqlite3_backup *scambio = sqlite3_backup_init(db.maniglia(), "main", nuovo.maniglia(), "main");
    sqlite3_backup_step(scambio, -1);
    if (sqlite3_backup_finish(scambio) != SQLITE_OK)
        throw Errore(u"La copia non prende il posto del registro."_s);
}

// With numbers=after, rimetti leaves these facts out of the replay, because proseguiProtocollo
// enters the lost letters in its own way. The test on the ending takes "letter" itself and any
// longer name that ends so.
bool alProtocollo(const Fatto &fatto)
{
    return fatto.cosa.endsWith(u"letter") || fatto.cosa == u"daily-registers" || fatto.cosa == u"emergency";
}

// The key alone would not do: presentaPraticante already stores one in the same field while the
// application is still undecided.
bool haLaSuaChiave(const Persona &una)
{
    return (una.iscritto() || una.praticante()) && una.chiave > 0;
}

} // namespace

std::optional<QString> Segretaria::chiediTesto(const QString &testo, const QString &titolo, const QString &proposta)
{
    if (titolo != u"Registro ripristinato")
        return DialogoProva::chiediTesto(testo, titolo, proposta);
    // The question is kept in detto so that rimetti can count how often it was asked.
    detto << u"? "_s + testo.simplified();
    // proseguiProtocollo sets prossimoScritto to go past the lost letters; the larger number wins,
    // so the answer is not below what the window proposes.
    if (prossimoScritto > 0)
        return QString::number(std::max(prossimoScritto, proposta.toInt()));
    static const QRegularExpression primoPerso(u"protocolli dal 0*(\\d+)/"_s), ultimoNoto(u"copia è il 0*(\\d+)/"_s);
    // Without a number set, the answer is read from the question's own text. "protocolli dal
    // 0012/" gives 12, the first lost number; failing that, "copia è il 0011/" gives 11 + 1 = 12.
    // The 0* eats the leading zeros.
    const auto persi = primoPerso.match(testo);
    return persi.hasMatch() ? persi.captured(1) : QString::number(ultimoNoto.match(testo).captured(1).toInt() + 1);
}

void Ufficio::copia(const Fatto &)
{
    m_copia = std::make_unique<Copia>();
    // The notebook is copied with the database because the two must go back together: one without
    // the other would describe different people and letters.
    m_copia->taccuino = taccuino;
    m_copia->inLinea = inLinea.has_value();
    FileDatabase::copia(db.percorso(), m_copia->cartella.filePath(u"copia.mdb"_s));
    for (const QString &nome : accanto)
        copiaCartella(sessione.cartelle.padre() + nome, m_copia->cartella.filePath(nome));
}

// The register goes back to the copy. Somebody new comes first, then what was lost is entered again, each on its day.
void Ufficio::rimetti(const Fatto &fatto)
{
    constexpr size_t troppi = 60; // it is to be quick
    // Nothing is touched before this test. An empty poi must stop here, since front() is read from
    // it below; 60 facts pass and 61 do not. The online side must also be present or absent just
    // as it was when the copy was made.
    if (!m_copia || m_copia->poi.empty() || m_copia->poi.size() > troppi || m_copia->inLinea != inLinea.has_value())
        throw Saltato();
    m_altraScrivania.reset();
    const QDate adesso = oggi;
    // The traces have to be left now, while database and notebook still hold the lost days.
    const Tracce tracce = lasciaTracce();
    // Taking the copy out of m_copia means it serves once: another rimetti is skipped until copia
    // has run again. The local pointer keeps it alive to the end of the method.
    const std::unique_ptr<Copia> copia = std::exchange(m_copia, {});
    const QString file = copia->cartella.filePath(u"copia.mdb"_s);
    // The note is written into the copy before the swap, so it arrives in the register with it.
    // The inner block closes this connection before prendiIlPosto opens the same file.
    if (fatto.testo(u"how"_s) == u"utility") {
        Database nuovo(file);
        RegistroRimesso::annota(nuovo, db.percorso(), segretaria.adesso());
    }
    // Only with "folder" do the folders go back too. Otherwise they keep the files of the lost
    // days beside an older database, and confronta has to find no mix-up even so.
    if (fatto.testo(u"how"_s) == u"folder") {
        for (const QString &nome : accanto) {
            QDir(sessione.cartelle.padre() + nome).removeRecursively();
            copiaCartella(copia->cartella.filePath(nome), sessione.cartelle.padre() + nome);
        }
    }
    prendiIlPosto(db, file);
    // From here the notebook agrees with the restored database; perduto keeps the later one, from
    // which proseguiProtocollo learns the lost letters.
    const Taccuino perduto = std::exchange(taccuino, copia->taccuino);
    segretaria.detto.clear();
    // Called twice on purpose: the message must come once in all, so both silence and a repetition
    // are reported.
    RegistroRimesso::controlla(sessione);
    RegistroRimesso::controlla(sessione);
    if (segretaria.detto.filter(u"copia precedente"_s).size() != 1)
        strano(fatto, u"il registro torna indietro, e lo si dice %1 volte"_s.arg(segretaria.detto.size()));
    // Changes flagged online but not waiting in the restored register have to come in again. Their
    // tax codes are kept for confrontaInLinea.
    if (inLinea) {
        for (const Riga &riga :
             inLinea->db->righe(u"SELECT CodiceFiscale FROM Anagrafica WHERE flgModifichePendenti <> 0"_s))
            if (!inAttesa(riga.testo(0)))
                m_daRiscaricare << riga.testo(0);
    }

    // The fact is taken by value, so "fails" is struck from this copy only. A skipped fact is
    // passed over, since it may no longer fit the restored state, while a refusal is reported.
    const auto rivivi = [&](Fatto perso) {
        perso.con.remove(u"fails"_s);
        try {
            const QString rifiuto = compi(perso);
            if (!rifiuto.isEmpty() && perso.cosa != u"renumber") // who is new may have that number
                strano(fatto, u"non si può più fare %1: %2"_s.arg(perso.riga(), rifiuto));
        } catch (const Saltato &) {
        }
    };
    const bool prosegue = fatto.testo(u"numbers"_s) == u"after";
    // The counter gives each restore its own newcomer: the first is M9001 with n 90001. He enters
    // on the day of the first lost fact and before it, so he can take a number that a lost person
    // had.
    const QString nuovo = u"M%1"_s.arg(9000 + ++m_rimessi);
    const QDate primo = copia->poi.front().giorno;
    rivivi({primo, u"apply"_s, nuovo, {{u"n"_s, QString::number(90000 + m_rimessi)}}});
    rivivi({primo, u"decide"_s, nuovo, {{u"vote"_s, u"yes"_s}}});
    for (const Fatto &perso : copia->poi)
        if (!prosegue || !alProtocollo(perso))
            rivivi(perso);
    mattina(adesso);
    if (prosegue)
        proseguiProtocollo(perduto, rivivi);
    confronta(fatto, tracce);
}

// A new letter takes the number after the lost ones; those are then entered with today's date and their old numbers.
void Ufficio::proseguiProtocollo(const Taccuino &perduto, const std::function<void(const Fatto &)> &compiuto)
{
    std::vector<Scritto> persi;
    for (const Scritto &scritto : perduto.scritti) {
        // Only this year's letters that the restored notebook lacks count as lost; one with the
        // same sigla is already there.
        if (scritto.anno != oggi.year() || std::ranges::count(taccuino.scritti, scritto.sigla, &Scritto::sigla) > 0)
            continue;
        persi.push_back(scritto);
        // INT letters do not push the next number on. If the others lost are 12 and 13,
        // prossimoScritto becomes 14.
        if (scritto.tipo != u"INT")
            segretaria.prossimoScritto = std::max(segretaria.prossimoScritto, scritto.numero + 1);
    }
    std::ranges::sort(persi, {}, &Scritto::numero);
    taccuino.iniziati = perduto.iniziati;
    const auto alcune = taccuino.tutte(haLaSuaChiave);
    if (alcune.empty())
        return;
    compiuto({oggi, u"daily-registers"_s, u"RGP"_s});
    // The new letter is entered while prossimoScritto still points past the lost ones; the reset
    // to 0 comes after it.
    compiuto({oggi, u"letter"_s, alcune.front()->sigla, {{u"id"_s, u"R%1"_s.arg(m_rimessi)}}});
    segretaria.prossimoScritto = 0;
    for (const Scritto &scritto : persi) {
        // m_daDigitare holds the old number for this one letter and goes back to 0 so that the
        // next does not inherit it. The old sigla is kept as well, so confronta sees the same
        // letter and not a second owner of the number.
        m_daDigitare = scritto.numero;
        compiuto({oggi, u"letter"_s, scritto.chi, {{u"id"_s, scritto.sigla}, {u"kind"_s, scritto.tipo}}});
        m_daDigitare = 0;
    }
}

// His change waits for the review.
bool Ufficio::inAttesa(const QString &codiceFiscale)
{
    // The tax code is reached through ragioniere, so a code with no row there counts as not
    // waiting.
    return db.esiste(u"SELECT 1 FROM SorvaneAnagrafica JOIN ragioniere ON cd_matr = CDMATR "
                     "WHERE Stato = 'N' AND cd_fiscale = ?"_s,
                     codiceFiscale);
}

// What the lost days have left outside: each thing says whose it is.
Ufficio::Tracce Ufficio::lasciaTracce()
{
    Tracce tracce{.scritti = taccuino.scritti};
    archivia();
    for (const Persona *persona : taccuino.tutte(haLaSuaChiave)) {
        // The file name is made of class and key, but the content is the tax code. If the key
        // passes to somebody else after the restore, the content shows it.
        const QString foto =
            sessione.cartelle.tesserini() + persona->classe() + QString::number(persona->chiave) + u".jpg"_s;
        scriviFile(foto, persona->codiceFiscale.toLatin1());
    }
    // Builds one fixed-width line of 120 characters plus CR LF. Positions count from 1: {2, "14"}
    // fills the second and third characters. Later fields write over earlier ones where they meet.
    const auto tracciato = [](std::initializer_list<std::pair<int, QByteArray>> campi) {
        QByteArray testo(120, ' ');
        for (const auto &[posizione, valore] : campi)
            testo.replace(posizione - 1, valore.size(), valore);
        return testo + "\r\n";
    };
    const QByteArray pagato = oggi.toString(u"ddMMyy"_s).toLatin1();
    tracce.esiti = tracciato({{2, "IM"}, {14, pagato}, {20, "ORDINI" + pagato}});
    for (const Riga &dovuta :
         db.righe(u"SELECT progressivo, cd_matr, dt_scadenza, cd_fiscale, ds_cognome || ' ' || ds_nome "
                  "FROM quote_dovute JOIN ragioniere USING (cd_matr) WHERE cd_tip_collegio = 'C'"_s)) {
        // Four lines for each due. The progressivo and the tax code written here are the pair
        // confronta checks, because after the replay the same progressivo may stand for another
        // person's due.
        tracce.esiti += tracciato({{2, "14"},
                                   {11, pagato},
                                   {23, dovuta.data(2).toString(u"ddMMyy"_s).toLatin1()},
                                   {29, "07000"},
                                   {34, "0000000000100"},
                                   {97, "4" + dovuta.testo(1).toLatin1()}})
                        + tracciato({{2, "30"}, {11, dovuta.testo(4).toLatin1()}, {71, dovuta.testo(3).toLatin1()}})
                        + tracciato({{2, "51"}, {11, dovuta.testo(0).toLatin1()}}) + tracciato({{2, "70"}});
    }
    if (inLinea) {
        for (const Riga &riga : inLinea->db->righe(u"SELECT CodiceFiscale, IDAnagrafica FROM Anagrafica"_s))
            m_inLinea[riga.testo(0)] = riga.intero(1);
    }
    return tracce;
}

// A sheet for everybody, with his tax code on it.
void Ufficio::archivia()
{
    const QString foglio = m_cartella.filePath(u"foglio.txt"_s);
    for (const Persona *persona : taccuino.tutte(haLaSuaChiave)) {
        // One sheet is rewritten for each person, so NuovoDocumento has to take it in before the
        // next turn.
        scriviFile(foglio, persona->codiceFiscale.toLatin1());
        Archivio::NuovoDocumento(sessione,
                                 {{u"cd_matr"_s, persona->chiave},
                                  {u"cd_classe"_s, persona->classe()},
                                  {u"cd_proc"_s, u"SC"_s},
                                  {u"ds_documento"_s, u"Foglio"_s},
                                  {u"dt_documento"_s, oggi}},
                                 foglio, true);
    }
}

// Nothing of what lies outside belongs to two.
void Ufficio::confronta(const Fatto &fatto, const Tracce &tracce)
{
    for (const Scritto &prima : tracce.scritti) {
        for (const Scritto &dopo : taccuino.scritti) {
            // INT letters and the others are numbered apart: an INT 12 and another letter 12 may
            // share a year, but two INT 12 may not.
            if (dopo.sigla != prima.sigla && dopo.numero == prima.numero && dopo.anno == prima.anno
                && (dopo.tipo == u"INT") == (prima.tipo == u"INT"))
                strano(fatto, u"il protocollo %1 è di %2 e di %3"_s.arg(prima.numero).arg(prima.sigla, dopo.sigla));
        }
    }
    for (const Persona *persona : taccuino.tutte(haLaSuaChiave)) {
        const QString foto = Foto::percorso(sessione, persona->classe(), persona->chiave);
        if (!foto.isEmpty() && leggiFile(foto) != persona->codiceFiscale.toLatin1())
            strano(fatto, persona->sigla + u" ha la foto di un altro"_s);
    }
    // Archived again after the replay, so that a new document landing on a file left by the lost
    // days would show in the content read below.
    archivia();
    for (const Record &documento : db.tutte(u"SELECT * FROM documenti"_s)) {
        const Persona *suo = taccuino.trova(sigla(documento.intero(u"cd_matr"), documento.testo(u"cd_classe")));
        const QString file = Archivio::percorso(sessione, documento);
        if (suo && (!QFileInfo::exists(file) || leggiFile(file) != suo->codiceFiscale.toLatin1()))
            strano(fatto, u"un documento di %1 manca, o è di un altro"_s.arg(suo->sigla));
    }
    const QString esiti = m_cartella.filePath(u"ordini.txt"_s);
    scriviFile(esiti, tracce.esiti);
    const QString tabella = Quote::nuovaTabellaMav(segretaria.adesso());
    // The payments were prepared before the restore and are read only now, against the dues as the
    // replay has made them.
    Quote::LeggiFileMav(sessione, esiti, tabella);
    for (const Riga &altrui : db.righe(u"SELECT m.CodiceFiscaleDebitore, r.cd_fiscale FROM %1 m "
                                       "JOIN quote_dovute d ON d.progressivo = m.NumeroDisposizione "
                                       "JOIN ragioniere r ON r.cd_matr = d.cd_matr WHERE m.Stato IN (0, 9) "
                                       "AND m.CodiceFiscaleDebitore <> r.cd_fiscale"_s.arg(tabella)))
        strano(fatto, u"ciò che paga %1 va a %2"_s.arg(altrui.testo(0), altrui.testo(1)));
}

// By the first publication after it: everybody has his own row, and with it his password, and what he had changed there
// waits here.
void Ufficio::confrontaInLinea(const Fatto &fatto)
{
    // Emptied as it is read, so the comparison is made once for each restore and later
    // publications find nothing to compare. inLinea must be present here.
    const std::map<QString, int> prima = std::exchange(m_inLinea, {});
    for (const Riga &riga : inLinea->db->righe(u"SELECT CodiceFiscale, IDAnagrafica FROM Anagrafica"_s)) {
        for (const auto &[codice, IDAnagrafica] : prima) {
            // Code and row must match together or differ together. If A had row 5 and B row 6,
            // finding A on row 6 is reported; a new code on a new row is not.
            if ((codice == riga.testo(0)) != (IDAnagrafica == riga.intero(1)))
                strano(fatto, u"%1 ha in linea la riga di %2"_s.arg(riga.testo(0), codice));
        }
    }
    for (const QString &codice : std::exchange(m_daRiscaricare, {}))
        if (db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_fiscale = ? AND cd_matr > 0"_s, codice) && !inAttesa(codice))
            strano(fatto, codice + u" ha cambiato i suoi dati in linea, e qui non arrivano più"_s);
}

} // namespace Anni
