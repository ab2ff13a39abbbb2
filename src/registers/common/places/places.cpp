/*
 * Looks up municipalities, provinces and courts in the database and builds the names of the
 * professional body from them. The searches for a municipality go from certain to uncertain: first
 * the table, then rules that settle the case without asking, and the user last. An empty optional
 * means that no municipality was settled on, and the caller's text can stay. The rest are single
 * queries with a fallback value, and a parser that splits street and number.
 */
#include "registers/common/places/places.h"

#include "core/article.h"
#include "core/catalogue.h"
#include "platform/values/plain_letters.h"
#include "platform/values/texts.h"

namespace {

std::optional<Luoghi::Comune> scegliPerNumero(Dialogo &dialogo, const std::vector<Luoghi::Comune> &comuni)
{
    QStringList righe;
    for (const Luoghi::Comune &comune : comuni)
        righe << u"%1. %2 (%3)"_s.arg(righe.size() + 1).arg(comune.nome, comune.provincia);
    const auto scelta = dialogo.chiediTesto(righe.join(u'\n'), u"Scelta comune"_s);
    // A cancelled question and a text that isn't a number both give 0, which lies outside the
    // range and so means no choice. The list counts from 1, the vector from 0.
    const int numero = scelta ? scelta->trimmed().toInt() : 0;
    return numero >= 1 && numero <= int(comuni.size()) ? std::optional(comuni[size_t(numero - 1)]) : std::nullopt;
}

// Nothing when the unknown name stays.
std::optional<Passaggio> scegliDallElenco(const Sessione &sessione, QWidget *padre, const QString &nome,
                                          const QString &modo)
{
    // Yes keeps the typed name, so only a refusal opens the list.
    if (sessione.dialogo.conferma(u"Comune non trovato!\nPremere Sì per lasciare quello immesso"_s, u"Attenzione!"_s))
        return std::nullopt;
    const Passaggio scelto = Catalogo::apri(sessione, u"italia"_s, {.operazione = modo, .testo = nome}, padre);
    return scelto.confermato ? std::optional(scelto) : std::nullopt;
}

// Who was born there may be listed with the town or with the state.
bool allEstero(Database &db, const QString &nome, const QString &provincia)
{
    // The province EE settles it only together with a name; otherwise the name itself must be that
    // of a foreign state.
    return (provincia.compare(u"EE", Qt::CaseInsensitive) == 0 && !nome.trimmed().isEmpty())
           || db.esiste(u"SELECT 1 FROM tb_cittadinanze WHERE stesso_luogo(ds_stato_estero, ?)"_s, nome.trimmed());
}

} // namespace

Luoghi::Comune::Comune(const Record &riga)
    : codice(riga.testo(u"ISTAT")),
      nome(riga.testo(u"Comune")),
      nome2(riga.testo(u"Comune2")),
      provincia(riga.testo(u"Provincia")),
      cap(riga.testo(u"Cap")),
      fine(riga.data(u"DataFine"))
{
}

bool Luoghi::Comune::chiamato(const QString &testo) const
{
    // An empty text matches nothing; otherwise it would equal the empty nome2 of a municipality
    // without a second name.
    const QString cercato = nomeDiLuogo(testo);
    return !cercato.isEmpty() && (nomeDiLuogo(nome) == cercato || nomeDiLuogo(nome2) == cercato);
}

std::vector<Luoghi::Comune> Luoghi::comuniDiNome(Database &db, const QString &nome)
{
    // The order matters to cercaComune, which takes the first row. Current municipalities precede
    // ceased ones, and within each group a main name equal to the typed one in capitals precedes
    // matches that are looser or come from the second name.
    const std::vector<Record> righe =
        db.tutte(u"SELECT * FROM italia_comuni WHERE stesso_luogo(Comune, ?1) OR stesso_luogo(Comune2, ?1) "
                 "ORDER BY DataFine IS NOT NULL, Comune <> upper(?1)"_s,
                 nome.trimmed());
    // The range constructor builds each Comune directly from its Record, which is why the explicit
    // constructor is enough.
    return {righe.begin(), righe.end()};
}

std::vector<Luoghi::Comune> Luoghi::comuniDelCap(Database &db, const QString &cap)
{
    const QString sql = u"SELECT * FROM italia_comuni WHERE Cap = ? ORDER BY Comune"_s;
    std::vector<Record> righe = db.tutte(sql, cap);
    // If 40121 has no row of its own, 40100 is searched instead. The rows then carry 40100 in cap,
    // not the postcode that was asked for.
    if (righe.empty()) // a street's own postcode in a big city
        righe = db.tutte(sql, QString(cap.left(3) + u"00"_s));
    return {righe.begin(), righe.end()};
}

std::optional<Luoghi::Comune> Luoghi::comuneDaCap(const Sessione &sessione, const QString &cap,
                                                  const QString &preferito)
{
    if (cap.size() != 5)
        return std::nullopt;
    // A postcode with a single row gives that municipality even if it has ceased. Only among
    // several are the ceased ones dropped, which may again leave just one.
    std::vector<Comune> comuni = comuniDelCap(sessione.db, cap);
    if (comuni.size() == 1)
        return comuni.front();
    std::erase_if(comuni, [](const Comune &comune) { return comune.fine.isValid(); });
    if (comuni.size() == 1)
        return comuni.front();
    // An empty preference matches no municipality, so the choice passes to the user.
    const auto voluto = std::ranges::find_if(comuni, [&](const Comune &comune) { return comune.chiamato(preferito); });
    if (voluto != comuni.end())
        return *voluto;
    return comuni.empty() ? std::nullopt : scegliPerNumero(sessione.dialogo, comuni);
}

std::optional<Luoghi::Comune> Luoghi::cercaComune(const Sessione &sessione, QWidget *padre, const QString &nome,
                                                  const QString &provincia)
{
    if (const auto trovati = comuniDiNome(sessione.db, nome); !trovati.empty())
        return trovati.front();
    // Tested before the list is offered, so a birth abroad raises no question.
    if (allEstero(sessione.db, nome, provincia))
        return std::nullopt;
    const auto scelto = scegliDallElenco(sessione, padre, nome, u"AR"_s);
    if (!scelto)
        return std::nullopt;
    // The window hands back the rowid of the chosen line; the full record is read again from it,
    // and is empty if that row no longer exists.
    const auto riga = sessione.db.primaRiga(u"SELECT * FROM italia_comuni WHERE rowid = ?"_s, scelto->riga);
    return riga ? std::optional(Comune(*riga)) : std::nullopt;
}

std::optional<QString> Luoghi::cercaComuneRiscossione(const Sessione &sessione, QWidget *padre, const QString &nome)
{
    // What comes back is the spelling of the table, not the typed one, with an exact match in
    // capitals preferred.
    const QVariant trovato = sessione.db.valore(u"SELECT ds_comune FROM tb_comune WHERE stesso_luogo(ds_comune, ?1) "
                                                "ORDER BY ds_comune <> upper(?1)"_s,
                                                nome.trimmed());
    if (!trovato.isNull())
        return trovato.toString();
    if (!sessione.db.esiste(u"SELECT 1 FROM tb_comune"_s)) // an office without such a service has no list
        return std::nullopt;
    const auto scelto = scegliDallElenco(sessione, padre, nome, u"RR"_s);
    return scelto ? std::optional(scelto->testo) : std::nullopt;
}

QString Luoghi::nomeProvincia(Database &db, const QString &sigla)
{
    const QVariant nome = db.valore(u"SELECT ds_provincia FROM tb_italia_prov WHERE cd_sg_prov = ?"_s, sigla);
    return nome.isNull() ? sigla : Testi::inizialiMaiuscole(nome.toString());
}

QString Luoghi::enteDellaProvincia(const Sessione &sessione, const QString &provincia)
{
    // For a regional body the province passed in is ignored.
    return Collegio::regionale(sessione.db) ? sessione.collegio.nome : sessione.edizione.nomeEnteDi() + provincia;
}

QString Luoghi::registroDellEnte(const Sessione &sessione)
{
    const QString ente = enteDellaProvincia(sessione, Testi::inizialiMaiuscole(sessione.collegio.citta));
    return u"Ravi Professionale "_s + articolata(u"de"_s, ente) + ente;
}

QString Luoghi::luogoDelRegistro(const Sessione &sessione)
{
    // Three sources in turn: the name chosen in tb_ordini, then the city of a provincial body,
    // then the region of a regional one. A missing row gives an empty text and so leads on to the
    // next.
    const QString scelto =
        sessione.db.valore(u"SELECT ds_ordine FROM tb_ordini JOIN collegio_provinciale USING (cd_ordine)"_s).toString();
    if (!scelto.isEmpty())
        return scelto;
    if (!Collegio::regionale(sessione.db))
        return sessione.collegio.citta;
    return sessione.db.valore(u"SELECT ds_regione FROM tb_italia_prov JOIN collegio_provinciale USING (cd_sg_prov)"_s)
        .toString();
}

QString Luoghi::nomeTribunale(Database &db, int codice)
{
    return db.valore(u"SELECT ds_tribunale FROM tribunale WHERE codice_trib = ?"_s, codice).toString();
}

std::pair<QString, QString> Luoghi::separaIndirizzoCivico(const QString &indirizzo)
{
    // The number must start with a digit other than 0, after any leading zeros, and up to four
    // more words may follow it. "VIA ROMA, 12 B" gives "VIA ROMA" and "12 B". In "VIA 20 SETTEMBRE
    // 5" the lookahead refuses "20 SETTEMBRE" as a number, so 5 is the number; without the 5 the
    // whole text stays the street.
    static const QRegularExpression forma(
        u"^(.*[^ ,])[ ,]+(?!\\d+°? (?:gennaio|febbraio|marzo|aprile|maggio|giugno|luglio|agosto|settembre|ottobre|"
        "novembre|dicembre))(0*[1-9]\\S*(?: +\\S+){0,4})$"_s,
        QRegularExpression::CaseInsensitiveOption);
    const QString tutto = indirizzo.trimmed();
    const QRegularExpressionMatch parti = forma.match(tutto);
    // Without a match the trimmed address comes back whole, with an empty number.
    return parti.hasMatch() ? std::pair(parti.captured(1), parti.captured(2)) : std::pair(tutto, QString());
}
