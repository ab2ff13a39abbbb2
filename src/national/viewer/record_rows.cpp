/*
 * Turns a Scheda into pairs of label and value, in the order in which they are to be listed.
 * righeScheda makes a temporary Compositore, whose constructor runs four groups one after the
 * other, each adding to righe. flSTP decides whether the rows are those of a company or of a
 * person. The database is asked only for the names of orders and other registers, as the record
 * holds just their codes.
 */
#include "national/viewer/record_rows.h"

#include "platform/values/format.h"
#include "platform/values/texts.h"

using namespace AlboUnico;

namespace {

QString DescrizioneTipoIndirizzo(const QString &tipo)
{
    // Made once, at the first call. A letter not listed gives an empty text.
    static const QHash<QString, QString> nomi{
        {u"R"_s, u"Residenza"_s}, {u"S"_s, u"Studio"_s}, {u"C"_s, u"Corrispondenza"_s}, {u"L"_s, u"Sede Legale"_s}};
    return nomi.value(tipo);
}

QString DescrizioneStato(const QString &stato)
{
    static const QHash<QString, QString> nomi{{u"I"_s, u"Iscritto"_s},
                                              {u"S"_s, u"Sospeso"_s},
                                              {u"C"_s, u"Cancellato"_s},
                                              {u"T"_s, u"Trasferito"_s},
                                              {u"R"_s, u"Radiato"_s}};
    return nomi.value(stato);
}

// Makes a failed lookup visible in the list, where an empty value would look like missing data.
QString nomeTrovato(const std::optional<Record> &riga)
{
    return riga ? riga->testo(0) : u"*** non trovato ***"_s;
}

class Compositore
{
public:
    // The order of these calls is the order of the rows. The references are not used once the
    // constructor is done.
    Compositore(Database &db, const Scheda &scheda) : m_db(db), m_scheda(scheda), m_dati(scheda.anagrafica)
    {
        persona();
        indirizzi();
        posizione();
        qualifiche();
    }

    QList<std::pair<QString, QString>> righe;

private:
    void AggiungiRiga(const QString &etichetta, const QString &valore) { righe.emplaceBack(etichetta, valore); }
    // AggiungiRiga keeps a label whose value is empty; this one leaves the row out.
    void sePresente(const QString &etichetta, const QString &valore)
    {
        if (!valore.isEmpty())
            AggiungiRiga(etichetta, valore);
    }
    QString testo(QStringView colonna) const { return m_dati.testo(colonna).trimmed(); }
    // Under sePresente a date row disappears when testoData gives an empty text.
    QString data(QStringView colonna) const { return testoData(m_dati.data(colonna)); }
    QString siNo(QStringView colonna) const { return Testi::siNo(m_dati.vero(colonna)); }
    bool societa() const { return m_dati.vero(u"flSTP"); }

    void persona();
    void indirizzo(const QString &nome, const Indirizzo &dati, bool ancheSenzaVia = true);
    void indirizzi();
    void ordine(const QString &etichetta, QStringView colonna);
    void posizione();
    void qualifiche();

    Database &m_db;
    const Scheda &m_scheda;
    const Record &m_dati;
};

void Compositore::persona()
{
    if (societa()) {
        AggiungiRiga(u"Denominazione"_s, testo(u"Denominazione"));
    } else {
        AggiungiRiga(u"Cognome"_s, testo(u"Cognome"));
        AggiungiRiga(u"Nome"_s, testo(u"Nome"));
        AggiungiRiga(u"Data di nascita"_s, data(u"datanascita"));
        AggiungiRiga(u"Luogo di nascita"_s, testo(u"LuogoNascita"));
        AggiungiRiga(u"Provincia di nascita"_s, testo(u"ProvinciaNascita"));
        AggiungiRiga(u"Sesso"_s, testo(u"sesso"));
    }
    AggiungiRiga(u"Codice fiscale"_s, testo(u"CodiceFiscale"));
    AggiungiRiga(u"Partita IVA"_s, testo(u"PartitaIVA"));
    AggiungiRiga(u"Email"_s, testo(u"email"));
    AggiungiRiga(u"PEC"_s, testo(u"legalmail"));
    AggiungiRiga(u"Titolo onorifico"_s, testo(u"TitoloOnorifico"));
}

// With ancheSenzaVia false a missing street leaves out the whole postal part, presso included, but
// the telephone numbers are still listed. With the default the postal rows stay even when they are
// empty.
void Compositore::indirizzo(const QString &nome, const Indirizzo &dati, bool ancheSenzaVia)
{
    if (ancheSenzaVia || !dati.Via.isEmpty()) {
        sePresente(nome + u" presso"_s, dati.Presso);
        AggiungiRiga(nome + u" indirizzo"_s, dati.Via);
        AggiungiRiga(nome + u" frazione"_s, dati.Frazione);
        AggiungiRiga(nome + u" località"_s, dati.Comune);
        AggiungiRiga(nome + u" CAP"_s, dati.Cap);
        AggiungiRiga(nome + u" provincia"_s, dati.Provincia);
    }
    sePresente(nome + u" cellulare"_s, dati.Cell);
    sePresente(nome + u" telefono 1"_s, dati.Tel1);
    sePresente(nome + u" telefono 2"_s, dati.Tel2);
    sePresente(nome + u" fax"_s, dati.Fax);
}

void Compositore::indirizzi()
{
    const QString predefinito = testo(u"CodTipoIndirizzoPredefinito");
    AggiungiRiga(u"Indirizzo predefinito"_s, DescrizioneTipoIndirizzo(predefinito));
    // The studio address doubles as the seat of a company, which gets no rows for a residence.
    indirizzo(societa() ? u"Sede"_s : u"Studio"_s, m_scheda.studio);
    if (!societa())
        indirizzo(u"Residenza"_s, m_scheda.residenza);
    // Listed when the default is none of S, R and L, for instance C. contains is true for an empty
    // text, so without a default these rows are left out as well.
    if (!u"SRL"_s.contains(predefinito))
        indirizzo(u"Corrisp."_s, m_scheda.corrispondenza, false);
}

// An empty code gives no row, an unknown one the text from nomeTrovato. Only the last two
// characters are looked up as Sigla, so a code ending in MI asks for MI.
void Compositore::ordine(const QString &etichetta, QStringView colonna)
{
    if (testo(colonna).isEmpty())
        return;
    AggiungiRiga(etichetta, nomeTrovato(m_db.primaRiga(
                                u"SELECT Ordine FROM ElencoOrdini WHERE CodTipoOrdine = 'KZD' AND Sigla = ?"_s,
                                testo(colonna).right(2))));
}

void Compositore::posizione()
{
    AggiungiRiga(u"Stato attuale"_s, DescrizioneStato(testo(u"CodStato")));
    AggiungiRiga(u"Num. iscrizione"_s, testo(u"NumIscrizione"));
    AggiungiRiga(u"Data iscrizione"_s, data(u"DataIscrizione"));
    AggiungiRiga(u"Data anzianità"_s, data(u"DataAnzianita"));
    sePresente(u"Data sospensione"_s, data(u"DataSospensione"));
    sePresente(u"Data revoca"_s, data(u"DataRevoca"));
    sePresente(u"Data censura"_s, data(u"DataCensura"));
    // A valid date decides over the reason, the death and the destination too, since these
    // describe the cancellation.
    if (m_dati.data(u"DataCancellazione").isValid()) {
        AggiungiRiga(u"Data cancellazione"_s, data(u"DataCancellazione"));
        AggiungiRiga(u"Motivo cancellazione"_s, testo(u"MotivoCancellazione"));
        AggiungiRiga(u"Deceduto"_s, siNo(u"flDeceduto"));
        ordine(u"Ordine di destinazione"_s, u"CodOrdineDestinazione");
    }
    ordine(u"Ordine di provenienza"_s, u"CodOrdineProvenienza");
}

void Compositore::qualifiche()
{
    if (!societa()) {
        AggiungiRiga(u"Titolo di studio"_s, testo(u"titolostudio"));
        AggiungiRiga(u"Tipo titolo di studio"_s, clsAlboUnico::GetTipoTitoloStudio(testo(u"TipoTitoloStudio")));
        AggiungiRiga(u"Data abilitazione"_s, data(u"DataAbilitazione"));
        AggiungiRiga(u"Ambito abilitazione"_s, testo(u"AmbitoAbilitazione"));
    }
    AggiungiRiga(u"Revisore legale"_s, siNo(u"flRevisoreContabile"));
    // Zero or less counts as no number, and the row is left out.
    if (m_dati.intero(u"NrRevisoreContabile") > 0)
        AggiungiRiga(u"Nr. revisore c."_s, testo(u"NrRevisoreContabile"));
    AggiungiRiga(u"Revisore enti pubblici"_s, siNo(u"flRevisoreEntiPubblici"));
    // Up to three registers are listed under the same label. The value 0 marks an unused place and
    // needs no query.
    for (const QStringView colonna : {u"IDAltroAlbo1", u"IDAltroAlbo2", u"IDAltroAlbo3"}) {
        if (const int albo = m_dati.intero(colonna))
            AggiungiRiga(u"Altro Ravi"_s,
                         nomeTrovato(m_db.primaRiga(u"SELECT ds_albo FROM altri_albi WHERE albo = ?"_s, albo)));
    }
}

} // namespace

QList<std::pair<QString, QString>> AlboUnico::righeScheda(Database &db, const Scheda &scheda)
{
    // righe belongs to a temporary, so the list is moved out and not copied.
    return Compositore(db, scheda).righe;
}
