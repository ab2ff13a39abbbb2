#include "mail/sending/recipients/resolution.h"

#include "registers/common/people/mailing_address.h"
#include "registers/common/people/member.h"
#include "registers/common/people/person_class.h"

namespace Spedizione {
namespace {

// Where a class keeps what the rules ask for.
struct Fonte
{
    QString nome = u"ds_cognome"_s;
    QString email = u"ds_internet"_s;
    QString email2 = u"NULL"_s;
    QString pec = u"ds_legalmail"_s;
    QString preferenza = u"fl_spedizione"_s; // 0 e-mail, 1 fax, 2 post
};

const std::map<QString, Fonte> &fonti()
{
    static const std::map<QString, Fonte> fonti{
        {u"C"_s, {.email2 = u"ds_internet2"_s}},
        {u"P"_s, {.preferenza = u"NULL"_s}},
        {u"S"_s, {}},
        {u"A"_s, {.nome = u"ds_descrizione"_s}},
        {u"E"_s, {.nome = u"ds_ente"_s, .email = u"ind_internet"_s}},
        // Its only address stands for a certified one when the user asks for that.
        {u"G"_s, {.nome = u"ds_descrizione"_s, .pec = u"ds_internet"_s}},
        {u"D"_s,
         {.nome = u"denominazione"_s, .email = identificatore(u"e-mail"_s), .pec = u"pec"_s, .preferenza = u"NULL"_s}},
    };
    return fonti;
}

// The first rule that fits gives the ways to try, in their order: E e-mail, C certified mail, U the office's fax, H
// that of the home, P a label. Without a rule, or when no way leads anywhere, the row stays as it is.
struct Regola
{
    QStringView classi;
    QStringView canali;
    QStringView preferenze; // empty: any; a record without one has "0"
    QStringView recapiti; // what he has chosen: U, H, or 0 for nothing
    QStringView vie;
};

// clang-format off
constexpr Regola regole[] = {
    {u"CPSA", u"E",   u"",  u"",   u"EP"},
    {u"CPSA", u"T",   u"",  u"",   u"ECP"},
    {u"CPSA", u"C",   u"",  u"",   u"CEP"},
    {u"ED",   u"CT",  u"",  u"",   u"CEP"},
    {u"ED",   u"E",   u"",  u"",   u"EP"},
    {u"G",    u"ECT", u"",  u"",   u"EP"},

    {u"CS",   u"F",   u"",  u"0",  u"P"},
    {u"CS",   u"F",   u"",  u"U",  u"UP"},
    {u"CS",   u"F",   u"",  u"H",  u"HP"},
    {u"AEG",  u"F",   u"",  u"",   u"UP"},
    {u"PD",   u"F",   u"",  u"",   u"P"},

    {u"CS",   u"A",   u"0", u"0U", u"EUHP"},
    {u"CS",   u"A",   u"0", u"H",  u"EHUP"},
    {u"S",    u"A",   u"1", u"0",  u"EP"},
    {u"CS",   u"A",   u"1", u"0U", u"UHP"},
    {u"CS",   u"A",   u"1", u"H",  u"HUP"},
    {u"CS",   u"A",   u"0", u"",   u"E"},
    {u"AEG",  u"A",   u"0", u"",   u"EUP"},
    {u"A",    u"A",   u"1", u"",   u"UP"},
    {u"EG",   u"A",   u"1", u"",   u"UEP"},
    {u"CSAEG",u"A",   u"2", u"",   u"P"},
    {u"P",    u"A",   u"",  u"",   u"EP"},
    {u"D",    u"A",   u"",  u"",   u"CEP"},
};

// When the user chooses the channel of a row himself.
constexpr Regola regoleDellaRiga[] = {
    {u"CPSAEG", u"E", u"", u"",   u"E"},
    {u"CPSAEG", u"C", u"", u"",   u"C"},
    {u"CS",     u"F", u"", u"0U", u"UH"},
    {u"CS",     u"F", u"", u"H",  u"HU"},
    {u"AEGP",   u"F", u"", u"",   u"U"},
};
// clang-format on

struct Recapito
{
    QChar canale;
    QString indirizzo;
};

const Recapito etichetta{Canale::Etichetta, u"PRENOTAZIONE ETICHETTA"_s};

// The first of the columns that is not blank.
QString primoPieno(const QStringList &colonne)
{
    QString sql = u"coalesce("_s;
    for (const QString &colonna : colonne)
        sql += u"nullif(trim(%1), ''), "_s.arg(colonna);
    return sql + u"NULL, NULL)"_s;
}

// The first of the numbers that the class has there.
QString fax(const QString &classe, std::initializer_list<IndirizzoPostale::Tipo> dove)
{
    using enum IndirizzoPostale::Parte;
    QStringList numeri;
    for (const auto tipo : dove) {
        for (const auto parte : {Fax, Fax2, Fax3})
            numeri << SqlPosta(classe).di(tipo, parte);
    }
    return primoPieno(numeri);
}

// The rows of the class, each with what its record says.
std::vector<Record> conRecord(const Coda &coda, const QString &classe, const Condizione &quali = {})
{
    using enum IndirizzoPostale::Tipo;
    const Fonte &fonte = fonti().at(classe);
    const auto [tabella, chiave] =
        classe == u"D" ? TabellaPersona{u"prot_corrispondenti"_s, u"Id"_s} : tabellaPersona(classe);
    const Condizione righe = coda.selezione(u"ID AS riga, id_dest, ds_dest AS nome, internetfax"_s,
                                            Condizione{u"tClasse = ?"_s, {classe}} + eAnche(quali));
    const QString recapiti =
        classe == u"D" ? u"NULL AS U, NULL AS H, '0' AS recapito"_s
                       : u"%1 AS U, %2 AS H, coalesce(%3, '0') AS recapito"_s.arg(
                           fax(classe, {Studio, Sede}), fax(classe, {Residenza}),
                           primoPieno({SqlPosta(classe).scelto({{Studio, u"'U'"_s}, {Residenza, u"'H'"_s}})}));
    const QString colonne =
        u"riga, coda.nome, coda.internetfax, r.%1 IS NOT NULL AS trovato, %2 AS E, %3 AS E2, %4 AS C, coalesce(%5, '0') AS preferenza, %6, %7 AS chi, %8 AS deceduto"_s
            .arg(chiave, primoPieno({fonte.email}), primoPieno({fonte.email2}), primoPieno({fonte.pec}),
                 primoPieno({fonte.preferenza}), recapiti, fonte.nome, classe == u"C" ? sqlDeceduto() : u"0"_s);
    return coda.sessione().db.tutte(u"SELECT %1 FROM (%2) AS coda LEFT JOIN %3 AS r ON r.%4 = coda.id_dest"_s.arg(
                                        colonne, righe.testo, tabella, chiave),
                                    righe.valori);
}

const Regola *regolaPer(std::span<const Regola> tabella, const QString &classe, QChar canale, const Record &record)
{
    const auto ammette = [&](QStringView valori, QStringView colonna) {
        const QString valore = record.testo(colonna);
        return valori.isEmpty() || (valore.size() == 1 && valori.contains(valore));
    };
    const auto trovata = std::ranges::find_if(tabella, [&](const Regola &regola) {
        return regola.classi.contains(classe) && regola.canali.contains(canale)
               && ammette(regola.preferenze, u"preferenza") && ammette(regola.recapiti, u"recapito");
    });
    return trovata == tabella.end() ? nullptr : &*trovata;
}

std::optional<Recapito> primoRecapito(QStringView vie, const Record &record)
{
    for (const QChar &via : vie) {
        if (via == Canale::Etichetta)
            return etichetta;
        if (const QString indirizzo = record.testo(QStringView(&via, 1)); !indirizzo.isEmpty())
            return Recapito{via == u'U' || via == u'H' ? QChar(Canale::Fax) : via, indirizzo};
    }
    return std::nullopt;
}

QVariantMap colonneDi(const Recapito &recapito, const QString &nome)
{
    QVariantMap valori = colonneDelCanale(recapito.canale);
    valori[u"internetfax"_s] = recapito.indirizzo;
    valori[u"destinatario"_s] = recapito.canale == Canale::Fax ? nome : u" "_s;
    return valori;
}

// Nothing when the row stays as it was handed over.
std::optional<QVariantMap> RisolviRecapito(const Coda &coda, const QString &classe, QChar canale, const Record &record)
{
    if (!record.vero(u"trovato"))
        return colonneDelCanale(Canale::NonTrovato);
    if (coda.tabella() == Coda::tmppf && classe == u"P" && (canale == Canale::Fax || canale == Canale::Automatico))
        return std::nullopt;
    const Regola *regola = regolaPer(regole, classe, canale, record);
    std::optional<Recapito> recapito;
    if (regola && !record.vero(u"deceduto"))
        recapito = primoRecapito(regola->vie, record);
    else if (regola && regola->vie.contains(QChar(Canale::Etichetta)))
        recapito = etichetta; // his heirs read his post
    if (!recapito)
        return std::nullopt;
    if (recapito->canale == Canale::Email && !record.nullo(u"E2"))
        recapito->indirizzo += u'?' + record.testo(u"E2");
    return colonneDi(*recapito, record.testo(u"nome"));
}

// Nothing when the record still has every address of the row; else its others come in place of those that it lost.
std::optional<Recapito> riletto(const Record &record, QChar canale)
{
    QStringList suoi{record.testo(QStringView(&canale, 1))};
    if (canale == Canale::Email)
        suoi << record.testo(u"E2");
    suoi.removeAll(QString());
    const QStringList scritti = record.testo(u"internetfax").split(u'?');
    QStringList altri = suoi;
    altri.removeIf([&](const QString &indirizzo) { return scritti.contains(indirizzo); });
    QStringList nuovi;
    for (const QString &indirizzo : scritti) {
        if (suoi.contains(indirizzo))
            nuovi << indirizzo;
        else if (!altri.isEmpty())
            nuovi << altri.takeFirst();
    }
    if (nuovi == scritti)
        return std::nullopt;
    return nuovi.isEmpty() ? etichetta : Recapito{canale, nuovi.join(u'?')};
}

void aggiornaRighe(const Coda &coda, const std::vector<std::pair<qint64, QVariantMap>> &cambiate)
{
    if (cambiate.empty())
        return;
    Transazione transazione(coda.sessione().db);
    for (const auto &[riga, valori] : cambiate)
        coda.aggiorna(valori, laRiga(riga));
    transazione.conferma();
}

} // namespace

int RisolviRecapiti(const Coda &coda, QChar canale)
{
    const bool vecchia = coda.tabella() == Coda::tmppf;
    int sconosciute = 0;
    coda.elimina(diCanale(u"N"_s));

    std::vector<std::pair<qint64, QVariantMap>> cambiate;
    for (const auto &[classe, quante] : coda.totali().perClasse.toStdMap()) {
        if (!fonti().contains(classe) || (vecchia && classe == u"D")) {
            sconosciute += vecchia || classe == u"X" ? 0 : quante;
            continue;
        }
        for (const Record &record : conRecord(coda, classe)) {
            if (auto valori = RisolviRecapito(coda, classe, canale, record))
                cambiate.emplace_back(record.lungo(u"riga"), std::move(*valori));
        }
    }
    aggiornaRighe(coda, cambiate);
    return sconosciute;
}

void rileggiIndirizzi(const Coda &coda)
{
    std::vector<std::pair<qint64, QVariantMap>> cambiate;
    for (const QString &classe : coda.totali().perClasse.keys()) {
        for (const QChar canale : fonti().contains(classe) ? u"EC"_s : QString()) {
            for (const Record &record : conRecord(coda, classe, diCanale(canale))) {
                const auto recapito = riletto(record, canale);
                if (recapito && eAncoraLui(record.testo(u"nome"), record.testo(u"chi")))
                    cambiate.emplace_back(record.lungo(u"riga"), colonneDi(*recapito, record.testo(u"nome")));
            }
        }
    }
    aggiornaRighe(coda, cambiate);
}

bool impostaCanale(const Coda &coda, qint64 riga, QChar canale)
{
    if (canale == Canale::Etichetta) {
        coda.aggiorna(colonneDi(etichetta, {}), laRiga(riga) + eAnche({u"TIPO NOT IN ('', 'N')"_s}));
        return true;
    }
    const QString classe = coda.righe(u"tClasse"_s, laRiga(riga)).at(0).testo(0);
    if (!fonti().contains(classe))
        return canale == Canale::Fax && !classe.isEmpty();
    const Record record = conRecord(coda, classe, laRiga(riga)).at(0);
    if (!eAncoraLui(record.testo(u"nome"), record.testo(u"chi")))
        return false;
    const Regola *regola = regolaPer(regoleDellaRiga, classe, canale, record);
    if (!regola)
        return canale == Canale::Fax;
    const auto recapito = primoRecapito(regola->vie, record);
    if (recapito)
        coda.aggiorna(colonneDi(*recapito, record.testo(u"nome")), laRiga(riga));
    return recapito.has_value();
}

void InvertiEliminare(const Coda &coda, qint64 riga)
{
    coda.aggiorna({{u"eliminare"_s, !coda.righe(u"eliminare"_s, laRiga(riga)).at(0).vero(0)}}, laRiga(riga));
}

} // namespace Spedizione
