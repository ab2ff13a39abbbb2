/*
 * Turns the record of one event into a card, a list of texts in the order of campiScheda. Schede
 * reads its code tables once when it is built; after that scheda_rag needs only the record and
 * joins the member's own values, his two addresses, the names looked up by code and a note on the
 * event. Values are matched to names by position alone, so a field added or moved in one list must
 * be added or moved in the other.
 */
#include "prints/lists/change_card.h"

#include "platform/values/format.h"

using namespace Variazioni;

namespace {

// Takes blanks off the end only; those at the start or within the text stay.
QString senzaCoda(QString testo)
{
    while (testo.endsWith(u' '))
        testo.chop(1);
    return testo;
}

QStringList testi(const Record &riga, const QStringList &colonne)
{
    QStringList valori;
    for (const QString &colonna : colonne)
        valori << senzaCoda(riga.testo(QStringView(colonna)));
    return valori;
}

// The last field of the card. It is empty for registrations, changes of address and cancellations
// with a motive other than RA.
QString nota(TipoScheda tipo, const Record &evento)
{
    const QString giorno = testoData(evento.data(u"giorno"));
    if (tipo == TipoScheda::Cancellazione && evento.testo(u"motivo") == u"RA")
        return u"Radiazione in data "_s + giorno;
    if (tipo != TipoScheda::Sospensione)
        return {};
    if (evento.testo(u"motivo") == u"RS")
        return u"Sospensione revocata in data "_s + giorno;
    // A suspension without a valid end date is told by its start alone.
    const QDate fine = evento.data(u"fine");
    return u"Sospeso dall'Ravi professionale per il periodo dal "_s + testoData(evento.data(u"inizio"))
           + (fine.isValid() ? u" a "_s + testoData(fine) : QString());
}

} // namespace

const QStringList &Variazioni::campiScheda()
{
    static const QStringList nomi =
        u"Tipo Ravi/Elenco Numero Data DtIscrizione Cognome Nome Sex Comune Dtnas Codfiscale Partita NContrib "
        "CodEsattoria IndStudio Citta Prov CAP Regione Tel Fax IndAbita Cittabi Provabi CAPabi Regioneabi Telabi "
        "Faxabi "
        "Titolo AltriAlbi Carica RevConta RevEnte Radia/Sosp"_s.split(u' ');
    return nomi;
}

// Both tables go through leggi, which lowers the case of the codes as cerca does, so case never
// decides a match.
Schede::Schede(Database &db)
    : m_regioni(leggi(db, u"SELECT cd_sg_prov, ds_regione FROM tb_italia_prov"_s)),
      m_cariche(leggi(db, u"SELECT cd_tip_evento, ds_tip_evento FROM tb_cariche"_s))
{
    // Number 0 is left out, so a member's column that holds 0 names no register in altriAlbi.
    for (const Riga &albo : db.righe(u"SELECT albo, ds_albo FROM altri_albi WHERE albo > 0"_s))
        m_albi[albo.intero(0)] = senzaCoda(albo.testo(1));
}

Schede::Codici Schede::leggi(Database &db, const QString &sql)
{
    Codici codici;
    for (const Riga &riga : db.righe(sql))
        codici.insert(riga.testo(0).toLower(), senzaCoda(riga.testo(1)));
    return codici;
}

// A code that its table lacks is one blank.
QString Schede::cerca(const Codici &codici, const QString &codice)
{
    return codici.value(codice.toLower(), u" "_s);
}

// Seven values: street, town, province, postcode, region, telephone, fax. The column names are
// made by adding quale to a fixed stem.
QStringList Schede::recapito(const Record &riga, const QString &quale) const
{
    QStringList valori = testi(riga, {u"ds_ind_"_s + quale, u"ds_comune_"_s + quale, u"cd_sg_prov_"_s + quale,
                                      u"cd_cap_"_s + quale, u"nr_tl_"_s + quale, u"nr_fax_"_s + quale});
    // The region is no column of the row: it is found by the province, valori[2], and put at 4,
    // between postcode and telephone, where campiScheda has it.
    valori.insert(4, cerca(m_regioni, valori[2]));
    return valori;
}

// Names follow the order of the register numbers, not that of the three columns, and a number held
// twice is named once. Each name is followed by a dash, the last one too; without any the result
// is one blank.
QString Schede::altriAlbi(const Record &riga) const
{
    const std::set<int> suoi{riga.intero(u"cd_ordine1"), riga.intero(u"cd_ordine2"), riga.intero(u"cd_ordine3")};
    QString testo;
    for (const auto &[albo, nome] : m_albi) {
        if (suoi.contains(albo))
            testo += nome + u" - "_s;
    }
    return testo + u' ';
}

QStringList Schede::scheda_rag(TipoScheda tipo, const Record &evento) const
{
    // Chooses both the number and the registration date, so that the two belong to the same
    // register.
    const bool elenco = evento.vero(u"elenco");
    const QString titolo = evento.testo(u"TitoloOnorifico");
    QStringList campi{tipo == TipoScheda::Iscrizione      ? u"Iscrizione"_s
                      : tipo == TipoScheda::Cancellazione ? u"Cancellazione"_s
                                                          : u"Variazione"_s,
                      elenco ? u"E"_s : u"A"_s, evento.testo(elenco ? u"nr_elenco" : u"nr_collegio"),
                      testoData(evento.data(u"giorno")),
                      testoData(evento.data(elenco ? u"dt_iscrizione_elenco" : u"dt_iscrizione"))};
    // The empty strings hold the places of NContrib, CodEsattoria, RevConta and RevEnte. Without
    // them each later value would slip under the wrong name.
    campi << testi(evento, {u"ds_cognome"_s, u"ds_nome"_s, u"cd_sesso"_s, u"ds_luogo_nascita"_s})
          << testoData(evento.data(u"dt_nascita")) << testi(evento, {u"cd_fiscale"_s, u"cd_partita_iva"_s}) << QString()
          << QString() << recapito(evento, u"studio"_s) << recapito(evento, u"res"_s)
          << (titolo.isEmpty() ? u" "_s : titolo) << altriAlbi(evento) << cerca(m_cariche, evento.testo(u"Carica"))
          << QString() << QString() << nota(tipo, evento);
    // The pair CR LF stands before the single characters, so that it becomes one blank and not
    // two.
    static const QRegularExpression separatore(u"\\t|\\r\\n|[\\r\\n]"_s);
    for (QString &campo : campi)
        campo.replace(separatore, u" "_s);
    return campi;
}
