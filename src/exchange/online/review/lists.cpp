#include "exchange/online/link/declared_keys.h"
#include "exchange/online/publish/declared.h"
#include "exchange/online/review/comparison.h"

// Titles, occupations and activities: the member's list takes the place of the register's, item by item.
namespace Sorvane {

namespace {

const QString nuovo = u"<Nuovo>"_s;

// "Occupazione (2)"; a star marks what is new.
QString etichettaVoce(const Abbinamento::Voce &voce, const QString &nome, const QString &numero)
{
    return u"%1%2 (%3)"_s.arg(voce.albo ? QString() : u"*"_s, nome, numero);
}

// The member's list is shorter: "Attenzione, l'iscritto ... la cancellazione su Ravi ...".
struct Cancellazione
{
    QString nessuna;
    QString alcune;
    QString cosa;
    QString tolte;

    QString avviso(size_t albo, size_t web) const
    {
        if (web >= albo)
            return {};
        return u"Attenzione, l'iscritto %1. L'aggiornamento della scheda comporterà la cancellazione su Ravi %2 %3."_s
            .arg(web == 0 ? u"non ha inserito "_s + nessuna : u"ha cancellato "_s + alcune, cosa,
                 web == 0 ? u"esistenti"_s : tolte);
    }
};

const Cancellazione diTitoli{u"alcun titolo di studio"_s, u"uno o più titoli di studio"_s, u"dei titoli di studio"_s,
                             u"omessi"_s};
const Cancellazione diOccupazioni{u"alcuna occupazione"_s, u"una o più occupazioni dichiarate"_s,
                                  u"delle occupazioni"_s, u"eliminate"_s};
const Cancellazione diPrevalenti{u"alcuna attività prevalente"_s, u"una o più attività prevalente"_s,
                                 u"delle attività"_s, u"omesse"_s};
const Cancellazione diSpecifiche{u"alcuna attività specifica"_s, u"una o più attività specifiche"_s,
                                 u"delle attività"_s, u"omesse"_s};

Abbinamento abbina(Confronto &c, const std::vector<Record> &albo, const std::vector<Record> &web,
                   const Cancellazione &cancellazione)
{
    if (const QString avviso = cancellazione.avviso(albo.size(), web.size()); !avviso.isEmpty())
        c.cancellazioni << avviso;
    return {albo, web};
}

std::vector<Record> inviate(const Confronto &c, const QString &TipoCombo)
{
    return c.sessione.db.tutte(
        u"SELECT chiave, Valore FROM SorvaneAltriDati WHERE IdAggiornamento = ? AND TipoCombo = ? ORDER BY IDAltriDati"_s,
        c.IdAggiornamento, TipoCombo);
}

void saltaChiave(Confronto &c)
{
    c.avvisi.push_back({u"Attenzione, chiave dei dati professionali non trovata!"_s, Icona::Errore});
}

// A list whose items are their own text.
struct ElencoTesti
{
    QString tabella;
    QString colonna;
    QString nome;
    bool conNote = false;
};

void confrontaTesti(Confronto &c, const ElencoTesti &elenco, const QString &TipoCombo, const Cancellazione &avviso)
{
    const QString sql = u"SELECT rowid AS riga, %1 AS chiave, * FROM %2 WHERE cd_matr = ?"_s;
    const Abbinamento testi = abbina(c, c.sessione.db.tutte(sql.arg(elenco.colonna, elenco.tabella), c.cdMatr),
                                     inviate(c, TipoCombo), avviso);
    const QString note = elenco.nome + u" Note"_s;
    for (const Abbinamento::Voce &voce : testi.voci) {
        const int dove = c.aggiungi({elenco.tabella, voce.albo, {{u"cd_matr"_s, c.cdMatr}}});
        c.ConfrontaCampo(dove, etichettaVoce(voce, elenco.nome, voce.numero), elenco.colonna,
                         voce.web.valore(u"chiave"), {.capo = true, .nuovo = nuovo});
        if (elenco.conNote)
            c.ConfrontaCampo(dove, etichettaVoce(voce, note, voce.numero), u"ds_note"_s, voce.web.valore(u"Valore"),
                             {Agg::SenzaScelta});
    }
    for (const Record &omessa : testi.omesse) {
        std::vector campi{std::pair{elenco.nome, omessa.testo(u"chiave")}};
        if (elenco.conNote)
            campi.emplace_back(note, omessa.testo(u"ds_note"));
        c.elimina(elenco.tabella, omessa, campi);
    }
}

// SOLVARIS: entries of tb_altri_dati, DP for occupations and AP for activities.
void confrontaCoppie(Confronto &c, const QString &tipo)
{
    const bool diAttivita = tipo == u"AP";
    const QString tabella = u"altri_dati"_s;
    const QString nome = diAttivita ? u"Attività"_s : u"Occupazione"_s;
    QHash<QString, QString> descrizioni;
    for (const VoceDichiarata &voce : diAttivita ? attivita(c.sessione, {}) : occupazioni(c.sessione))
        descrizioni.insert(voce.chiave, voce.testo.toString());
    const Abbinamento coppie =
        abbina(c,
               c.sessione.db.tutte(u"SELECT rowid AS riga, cd_base || '_' || cd_dettaglio AS chiave, * FROM altri_dati "
                                   "WHERE cd_matr = ? AND tipo = ?"_s,
                                   c.cdMatr, tipo),
               inviate(c, diAttivita ? comboAttivita : comboOccupazioni), diAttivita ? diPrevalenti : diOccupazioni);
    for (const Abbinamento::Voce &voce : coppie.voci) {
        const QString chiave = voce.web.testo(u"chiave");
        const auto codici = GetChiaveDoppia(chiave);
        if (!codici) {
            saltaChiave(c);
            continue;
        }
        QString nota = c.sessione.schema.taglia(tabella, u"ds_note", voce.web.testo(u"Valore"));
        if (!diAttivita && voce.albo && nota.isEmpty()) // it isn't published, so he hasn't emptied it
            nota = voce.albo->testo(u"ds_note");
        const int dove = c.aggiungi({tabella,
                                     voce.albo,
                                     {{u"cd_matr"_s, c.cdMatr},
                                      {u"tipo"_s, tipo},
                                      {u"cd_base"_s, codici->first},
                                      {u"cd_dettaglio"_s, codici->second},
                                      {u"ds_note"_s, testoONull(nota)}}});
        const QString descrizione = descrizioni.value(chiave, chiave);
        c.elenca({etichettaVoce(voce, nome, voce.numero),
                  voce.albo ? descrizione : nuovo,
                  descrizione,
                  dove,
                  {.capo = true}},
                 !voce.albo);
        // Were it the only change and not listed, it would be lost.
        if (voce.albo && voce.albo->testo(u"ds_note") != nota)
            c.ConfrontaCampo(dove, etichettaVoce(voce, nome + u" Note"_s, voce.numero), u"ds_note"_s, nota,
                             {Agg::SenzaScelta});
    }
    for (const Record &omessa : coppie.omesse)
        c.elimina(tabella, omessa, {{nome, descrizioni.value(omessa.testo(u"chiave"), omessa.testo(u"chiave"))}});
}

// DORVALIS: the activities of one type.
void confrontaAltreAttivita(Confronto &c)
{
    Database &db = c.sessione.db;
    const QString tabella = u"altreattivita"_s;
    const QString tipo = VerificaTipoAttivita(c.sessione, c.opzioni);
    const auto DescrizioneAttivita = [&](int codice) {
        const auto riga = db.primaRiga(
            u"SELECT descrizione_estesa FROM tb_attivita WHERE tipo_att = ? AND cd_att = ?"_s, tipo, codice);
        return riga ? riga->testo(0) : u"*** attività inesistente ***"_s;
    };
    const Abbinamento elenco(
        db.tutte(u"SELECT a.rowid AS riga, cd_att AS chiave, ds_descrizione, descrizione_estesa FROM altreattivita a "
                 "LEFT JOIN tb_attivita USING (tipo_att, cd_att) WHERE cd_matr = ? AND tipo_att = ?"_s,
                 c.cdMatr, tipo),
        inviate(c, comboAttivita));
    for (const Abbinamento::Voce &voce : elenco.voci) {
        bool numerica = false;
        const int codice = voce.web.testo(u"chiave").toInt(&numerica);
        if (!numerica) {
            saltaChiave(c);
            continue;
        }
        const int dove = c.aggiungi({tabella,
                                     voce.albo,
                                     {{u"cd_matr"_s, c.cdMatr},
                                      {u"tipo_att"_s, tipo},
                                      {u"cd_att"_s, codice},
                                      {u"dt_att"_s, c.variazione.data(u"DataAggiornamento")},
                                      {u"Progressivo"_s, voce.numero.toInt()}}});
        const QString descrizione = DescrizioneAttivita(codice);
        c.elenca({etichettaVoce(voce, u"Attività"_s, voce.numero),
                  voce.albo ? descrizione : u"<NUOVO>"_s,
                  descrizione,
                  dove,
                  {Agg::SenzaScelta}},
                 !voce.albo);
        c.ConfrontaCampo(dove, etichettaVoce(voce, u"Attività Note"_s, voce.numero), u"ds_descrizione"_s,
                         voce.web.valore(u"Valore"), {.nuovo = u"<NUOVO>"_s});
    }
    for (const Record &omessa : elenco.omesse) {
        if (const QString descrizione = omessa.testo(u"descrizione_estesa"); !descrizione.trimmed().isEmpty())
            c.elimina(tabella, omessa, // the others aren't published
                      {{u"Attività"_s, descrizione}, {u"Attività Note"_s, omessa.testo(u"ds_descrizione")}});
    }
}

QString DescrizioneTitolo(Database &db, int codice)
{
    const auto titolo = db.primaRiga(u"SELECT ds_titolo FROM titolo_studio WHERE cd_titolo = ?"_s, codice);
    return titolo ? titolo->testo(0) : QString(19, u'?');
}

} // namespace

void confrontaTitoli(Confronto &c)
{
    static const std::array<QString, 3> dettagli[] = {
        {u"Tipo "_s, u"tipo_studio"_s, u"TipoStudio"_s},
        {u"Data "_s, u"data_titolo_studio"_s, u"Data"_s},
        {u"Votazione "_s, u"ds_votazione"_s, u"Votazione"_s},
        {u"Istituto "_s, u"ds_istituto"_s, u"Istituto"_s},
        {u"Città "_s, u"ds_citta"_s, u"Citta"_s},
        {u"Matricola "_s, u"ds_matricola"_s, u"Matricola"_s},
    };
    Database &db = c.sessione.db;
    const QString tabella = u"titolo_studio_rag"_s;
    const QString nome = u"Titolo di Studio"_s;
    const Abbinamento titoli = abbina(
        c,
        db.tutte(u"SELECT rowid AS riga, progressivo AS chiave, * FROM titolo_studio_rag WHERE cd_matr = ?"_s,
                 c.cdMatr),
        db.tutte(u"SELECT Progressivo AS chiave, * FROM SorvaneTitoloStudio WHERE IdAggiornamento = ? ORDER BY 1"_s,
                 c.IdAggiornamento),
        diTitoli);
    c.avvisoTitoli = c.cancellazioni.value(0);
    for (const Abbinamento::Voce &voce : titoli.voci) {
        const QString numero = voce.web.testo(u"chiave");
        const int codice = voce.web.intero(u"CdTitolo");
        const int dove = c.aggiungi(
            {tabella,
             voce.albo,
             {{u"cd_matr"_s, c.cdMatr}, {u"progressivo"_s, voce.web.valore(u"chiave")}, {u"cd_titolo"_s, codice}}});
        c.elenca({etichettaVoce(voce, nome, numero),
                  voce.albo ? DescrizioneTitolo(db, voce.albo->intero(u"cd_titolo")) : nuovo,
                  DescrizioneTitolo(db, codice),
                  dove,
                  {.capo = true}},
                 !voce.albo || voce.albo->intero(u"cd_titolo") != codice);
        for (const auto &[dettaglio, colonna, inLinea] : dettagli)
            c.ConfrontaCampo(dove, etichettaVoce(voce, dettaglio + nome, numero), colonna, voce.web.valore(inLinea),
                             {Agg::SenzaScelta});
    }
    for (const Record &omesso : titoli.omesse) {
        const QString suo = u"%1 (%2)"_s.arg(nome, omesso.testo(u"chiave"));
        c.elimina(tabella, omesso,
                  {{suo, DescrizioneTitolo(db, omesso.intero(u"cd_titolo"))},
                   {u"Tipo "_s + suo, testoCodice(u"tipo_studio"_s, omesso.testo(u"tipo_studio"))}});
    }
}

void confrontaOccupazioni(Confronto &c)
{
    if (c.sessione.edizione.e({u"SOLVARIS"}))
        return confrontaCoppie(c, u"DP"_s);
    confrontaTesti(c,
                   c.sessione.edizione.e({u"TESSAVORNE"})
                       ? ElencoTesti{u"dati_professionali_dich"_s, u"DatiProf"_s, u"Occupazione"_s}
                       : ElencoTesti{u"occupazioni_dichiarate"_s, u"occupazione"_s, u"Occupazione"_s},
                   comboOccupazioni, diOccupazioni);
}

void confrontaAttivita(Confronto &c)
{
    if (c.sessione.edizione.e({u"DORVALIS"}))
        return confrontaAltreAttivita(c);
    if (c.sessione.edizione.e({u"SOLVARIS"}))
        return confrontaCoppie(c, u"AP"_s);
    confrontaTesti(c, {u"attivita_specifiche_dichiarate"_s, u"attspec"_s, u"Att.Spec."_s, true}, comboAttivita,
                   diSpecifiche);
}

void elencaAutocertificazioni(Confronto &c)
{
    for (const Riga &voce :
         c.sessione.db.righe(u"SELECT chiave, Valore FROM SorvaneAltriDati WHERE IdAggiornamento = ? "
                             "AND TipoCombo LIKE 'QPD%' ORDER BY IDAltriDati"_s,
                             c.IdAggiornamento))
        c.elenca({u"Autocertificazione"_s, {}, voce.testo(0) + u"\r\n"_s + voce.testo(1)});
}

} // namespace Sorvane
