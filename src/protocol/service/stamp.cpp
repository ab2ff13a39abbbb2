/*
 * Composes the protocol's mark and puts it on PDF files, as a note or a line of text, and on
 * messages. The setting is first parsed into ParametriSegnatura; the constructor of Segnatura then
 * works out the additional text once, and the stamps of ApponiSegnatura reuse it. An unknown code
 * leaves that text without a value, which ApponiSegnatura must check before the private methods
 * dereference it.
 */
#include "protocol/service/stamp.h"

#include "core/setting_names.h"
#include "platform/values/texts.h"
#include "protocol/service/message_stamp.h"

namespace Protocollo {

namespace {

// Accepts a decimal comma and rounds to the nearest whole number, halves to the even one by
// default: "2,5" gives 2 and "3,5" gives 4. Text that is no number, or one of 1000 and more either
// way, gives the fallback.
int interoDa(const QString &campo, int altrimenti)
{
    bool numerico = false;
    const double numero = QString(campo).replace(u',', u'.').toDouble(&numerico);
    return numerico && std::abs(numero) < 1000 ? int(std::nearbyint(numero)) : altrimenti;
}

bool eDiTipo(const QString &nome, QStringView estensione)
{
    return nome.trimmed().endsWith(estensione, Qt::CaseInsensitive);
}

// Something of the topics, each value once and after the separator.
QString degliArgomenti(Database &db, const QString &colonna, const QList<int> &argomenti, const QString &separatore)
{
    // The column name goes into the SQL as text and must therefore come from the code. The keys
    // travel as one list in a single parameter; with no keys the result is empty.
    QString testo;
    for (const Riga &riga :
         db.righe(u"SELECT DISTINCT %1 FROM prot_contenuti LEFT JOIN prot_workflow USING (id_workflow) "
                  "WHERE id IN (SELECT value FROM json_each(?)) AND trim(%1) <> '' ORDER BY 1"_s.arg(colonna),
                  comeElenco(QVariantList(argomenti.begin(), argomenti.end()))))
        testo += separatore + riga.testo(0);
    return testo;
}

// Always as long, so that it covers the one before.
QString lungo(const QString &testo, int caratteri)
{
    return testo.leftJustified(caratteri, u' ', true);
}

} // namespace

ParametriSegnatura ParametriSegnatura::leggi(const QString &valore)
{
    // Fields count from 1 here, while section() counts from 0. "T|6|8|N|0|A" gives mode T,
    // position 6, size 8, eml N, no overwriting and the addition A.
    const auto campo = [&](int numero) { return valore.section(u'|', numero - 1, numero - 1).trimmed(); };
    ParametriSegnatura parametri{.modo = campo(1), .eml = campo(4)};
    if (parametri.modo == u"N") {
        parametri.orizzontale = interoDa(campo(2), parametri.orizzontale);
        parametri.verticale = interoDa(campo(3), parametri.verticale);
    } else if (parametri.modo == u"T") {
        parametri.posizione = interoDa(campo(2), parametri.posizione);
        parametri.corpo = interoDa(campo(3), parametri.corpo);
        parametri.sovrascrivi = campo(5) == u"1";
        // Takes everything from the sixth field to the end, further separators included.
        parametri.aggiunta = valore.section(u'|', 5).trimmed();
    }
    return parametri;
}

bool ParametriSegnatura::validi() const
{
    // Numbers need no check, as leggi has already put the defaults in place of bad ones. The code
    // of the addition is not judged here but in datiAggiuntivi.
    return (modo.isEmpty() || modo == u"N" || modo == u"T" || modo == u"M")
           && (eml.isEmpty() || eml == u"S" || eml == u"N");
}

// The additional text is computed last because datiAggiuntivi reads the other members. Members are
// initialised in the order of their declaration, so m_aggiunta must stay at the end of the class.
// The session is held by reference and must outlive the stamp.
Segnatura::Segnatura(const Sessione &sessione, const ParametriSegnatura &parametri, const Chiave &chiave, QDate data,
                     const Classificazione &classificazione)
    : m_sessione(sessione),
      m_parametri(parametri),
      m_chiave(chiave),
      m_data(data),
      m_perArea(sessione.collegio.codiceCliente == u"QZA-26"),
      m_aggiunta(datiAggiuntivi(classificazione))
{
}

// No value means an unknown code; an empty text means that there is nothing to add. The text of
// the area, where there is one, comes first and the codes A and U append to it.
std::optional<QString> Segnatura::datiAggiuntivi(const Classificazione &classificazione) const
{
    Database &db = m_sessione.db;
    QString testo;
    if (m_perArea && !m_chiave.interno()) {
        const QString sigle = degliArgomenti(db, u"ds_sigla"_s, classificazione.argomenti, u" "_s);
        // 50 characters and the dash make 51, also when no topic has an abbreviation. Within the
        // 100 of the codes A and U, that leaves 49 for what follows.
        testo = lungo(sigle.isEmpty() ? QString() : u" - Area:"_s + sigle, 50) + u'-';
    }
    const QString &codice = m_parametri.aggiunta;
    if (codice.isEmpty() || (codice == u"A" && m_chiave.interno()))
        return testo;
    if (codice == u"A")
        return lungo(testo + degliArgomenti(db, u"descr"_s, classificazione.argomenti, u" - "_s), 100);
    if (codice == u"U") {
        const QString unita =
            db.valore(u"SELECT descrizione FROM prot_uo WHERE id_uo = ?"_s, classificazione.idUo).toString();
        return lungo(unita.isEmpty() ? testo : testo + u" - "_s + unita, 100);
    }
    if (codice != u"D")
        return std::nullopt;
    const auto fisso =
        Testi::leggiTag(m_sessione.impostazioni(Nota{Impostazioni::ProtocolloSegnatura.nome}), u"DatiAgg"_s);
    // The fixed text replaces the area instead of following it; without the tag the area stays.
    return fisso ? u' ' + *fisso : testo;
}

QString Segnatura::protocollo() const
{
    return u"Prot.N. "_s
           + numeroConData(m_chiave.numero, m_data, m_sessione.impostazioni(Impostazioni::ProtocolloSigla));
}

QString Segnatura::riga() const
{
    return u"Cod.IPA: "_s + m_sessione.collegio.codiceIpa + u" - Cod.Registro: "_s + m_chiave.tipo + u" - "_s
           + protocollo() + *m_aggiunta;
}

bool Segnatura::riguarda(const QString &nome) const
{
    if (eDiTipo(nome, u".pdf"))
        return m_parametri.modo == u"N" || m_parametri.modo == u"T";
    return m_parametri.eml == u"S" && eDiTipo(nome, u".eml");
}

QByteArray Segnatura::segnaPdf(const QByteArray &pdf) const
{
    if (m_parametri.modo == u"T") {
        // The blanks reach past the end of the new line, and the full stop keeps the text from
        // ending in them.
        const QString coda = m_parametri.sovrascrivi && !m_perArea ? QString(100, u' ') + u'.' : QString();
        return Pdf::timbra(
            pdf, {riga() + coda, Pdf::Posizione(m_parametri.posizione), m_parametri.corpo, ancheGiaArchiviati()});
    }
    QStringList righe{m_sessione.collegio.nome, u"Cod.Amministrazione: "_s + m_sessione.collegio.codiceIpa,
                      u"Cod.Registro: "_s + m_chiave.tipo, protocollo()};
    if (!m_aggiunta->isEmpty())
        righe << *m_aggiunta;
    return Pdf::annota(
        pdf, {u"Protocollo"_s, righe.join(u"\r\n"), double(m_parametri.orizzontale), double(m_parametri.verticale)});
}

std::optional<QByteArray> Segnatura::ApponiSegnatura(const QString &nome, const QByteArray &contenuto,
                                                     QString &avviso) const
{
    if (!m_aggiunta) {
        avviso = u"Segnatura: parametro dati aggiuntivi non previsto! "_s + m_parametri.aggiunta;
        return std::nullopt;
    }
    // When a message can't be stamped the notice stays untouched, so the caller has to look at the
    // result and not at the notice.
    if (eDiTipo(nome, u".eml"))
        return SegnaturaEml(contenuto, riga());
    try {
        return segnaPdf(contenuto);
    } catch (const Pdf::NonModificabile &motivo) {
        // Only a PDF that can't be modified becomes a notice; other errors go on to the caller.
        avviso = u"L'allegato '%1' viene archiviato senza segnatura: %2."_s.arg(nome, QString::fromUtf8(motivo.what()));
        return std::nullopt;
    }
}

QByteArray Segnatura::timbraScansione(const QByteArray &pdf) const
{
    // Uses neither the mode nor the additional text, so it works with an unknown code too.
    return Pdf::timbra(pdf, {u"Cod.Ente: "_s + m_sessione.collegio.codiceIpa + u" - "_s + m_chiave.tipo
                             + u" - Prot.N. "_s + numeroConData(m_chiave.numero, m_data) + u"  "_s});
}

} // namespace Protocollo
