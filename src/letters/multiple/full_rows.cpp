/*
 * Builds the merge table for templates that take all the data: one row of text for each person of
 * the lot. datiCompleti() settles the columns first, then makes a RigaPersona for each person,
 * which the helpers fill before its values are read out in column order. Members go through
 * scriviIscritto() and trainees through scriviPraticante(). The helpers share that one row and
 * read back what earlier steps have put there, so their order counts.
 */
#include "letters/multiple/person_row.h"

#include "letters/engine/standing.h"
#include "platform/database/long_reading.h"
#include "platform/values/long_work.h"
#include "prints/data/member_queries.h"
#include "prints/data/trainee_queries.h"
#include "registers/trainees/supervisor/supervisor.h"

namespace StampeMultiple {

namespace {

// The table is never made: its description says which columns a template may ask for.
QStringList colonneTabella(const Sessione &sessione, bool praticanti)
{
    // Read once for the whole run, from the data folder of the first session that gets here.
    static const Schema locale = Schema::leggi(sessione.cartelle.dati + u"schema/local.schema"_s);
    QStringList colonne;
    for (const ColonnaSchema &colonna : locale.tabella(u"tmpTabFrmStampeMultiple"_s)->colonne)
        colonne << colonna.nome;
    if (!praticanti) {
        // Members do without the Dominus columns: the stretch from CognomeDominus to ListaStudi4
        // goes, both ends included. With the two at 40 and 51, 51 - 40 + 1 = 12 columns are
        // removed. Both names must be in the schema, in this order and with nothing between them
        // that members need.
        const qsizetype prima = colonne.indexOf(u"CognomeDominus"_s);
        colonne.remove(prima, colonne.indexOf(u"ListaStudi4"_s) - prima + 1);
    }
    return colonne << u"ProtocolloEsteso"_s << u"NumeroEsteso"_s << u"TitoloProfessionale"_s;
}

// Copies fields of the query's first row into the person's row. A pair such as A=B fills column A
// from field B; a bare name stands for both. The record is returned for other fields the caller
// wants; with no row nothing is written and the result is empty.
std::optional<Record> copia(RigaPersona &riga, const Condizione &sql, QStringView coppie)
{
    const auto trovata = riga.sessione.db.primaRiga(sql.testo, sql.valori);
    if (trovata)
        riga.copia(coppie, *trovata);
    return trovata;
}

// Without the zeros in front; one that has a letter too stays as it is.
void scriviNumero(RigaPersona &riga)
{
    // The pattern matches even an empty text. 00123 gives NumAlbo 123 and NrIscrizione 123; 0012A
    // gives NumAlbo 12 and keeps 0012A; an empty text or 000 gives NumAlbo 0 and a null
    // NrIscrizione.
    static const QRegularExpression cifre(uR"(^\d*)"_s);
    const QString scritto = riga[u"NrIscrizione"_s];
    const QString iniziali = cifre.match(scritto).captured();
    const qint64 numero = iniziali.toLongLong();
    riga.scrivi(u"NumAlbo"_s, numero);
    if (iniziali == scritto)
        riga.scrivi(u"NrIscrizione"_s, numero == 0 ? QVariant() : numero);
}

void scriviCancellazione(RigaPersona &riga)
{
    const auto domanda = copia(riga, Stampe::SQLDomandaCancellazioneProf(riga.sessione.edizione, riga.cdMatr),
                               u"DataDecCancProf MotivoCancProfExt=MotivoAltroCancProf");
    if (!domanda)
        return;
    // MotivoAltroCancProf wins; where it is blank, MotivoCancProf takes its place. This is settled
    // before the last line, which falls back on it.
    if (riga[u"MotivoCancProfExt"_s].trimmed().isEmpty())
        riga.copia(u"MotivoCancProfExt=MotivoCancProf", *domanda);
    const QHash<QString, QString> testi{
        {u"DE"_s, u"Cancellazione per decesso avvenuto il "_s + riga[u"DataDecesso"_s]},
        {u"RI"_s, u"Cancellazione su richiesta personale"_s},
        {u"TR"_s, u"Cancellazione per trasferimento all'Ordine degli Architetti P.P. e C. della Provincia di "_s
                      + domanda->testo(u"CittaOrdDest")}};
    // A code other than DE, RI or TR gets the reason settled above.
    riga.scrivi(u"MotivoCancArch"_s, testi.value(domanda->testo(u"CodMotivoCancProf"), riga[u"MotivoCancProfExt"_s]));
}

void scriviTrasferimento(RigaPersona &riga)
{
    const Edizione &edizione = riga.sessione.edizione;
    const bool perNome = edizione.e({u"DORVALIS"});
    const QString tipo = riga.elenco.testo(u"cd_tipo_domanda");
    if (tipo == u"CA")
        riga.copia(u"ProvOrdDest=cd_sg_prov_collegio");
    else if (tipo == u"IS")
        riga.copia(perNome ? u"ProvOrdProv=ds_ordine" : u"ProvOrdProv=cd_sg_prov_collegio");
    // The branches above fill at most one of the two, so joining them yields whichever was
    // written; an empty result means there is no other order to describe.
    const QString codice = riga[u"ProvOrdDest"_s] + riga[u"ProvOrdProv"_s];
    if (codice.isEmpty())
        return;
    riga.scriviAltroOrdine(perNome ? riga.elenco.testo(u"ds_ordine") : codice, perNome);
    riga.copia(u"OrdineTrasfDal=cd_data_dal OrdineTrasfAl=cd_data_al");
    // Reads OrdineTrasf and both dates back from the row, so it has to follow the lines that write
    // them.
    riga.scrivi(u"IscrPrec"_s,
                u"precedentemente iscritto all'Ravi %1 dal %2 al %3"_s.arg(
                    edizione.delEnteDi(riga[u"OrdineTrasf"_s]), riga[u"OrdineTrasfDal"_s], riga[u"OrdineTrasfAl"_s]));
}

void scriviIscritto(RigaPersona &riga)
{
    const Edizione &edizione = riga.sessione.edizione;
    riga.scriviIscrizione();
    if (edizione.e({u"DORVALIS", u"MERIDANT", u"LUMERADO", u"CARVENTI", u"NEBROVA"}))
        riga.copia(u"DataAnzianita=dt_anzianita");
    if (edizione.e({u"FALCORIN", u"SOLVARIS", u"LUMERADO", u"TESSAVORNE"}))
        riga.copia(u"Legge818=legge818 Requisiti818 DataDomanda818=dt_domanda818 DataDelibera818=dt_delibera818");
    scriviCancellazione(riga);
    scriviTrasferimento(riga);
}

void scriviDominus(RigaPersona &riga)
{
    // When the query finds nobody, the columns of the dominus, ListaStudi4 included, are left
    // unwritten.
    if (!copia(riga, Stampe::SQLDominusPrat(riga.sessione, riga.cdMatr),
               u"CognomeDominus NomeDominus TitoloDominus EmailDominus PecDominus SessoDominus NrIscrDominus "
               "DataIscrDominus OrdineIscrDominus DataInizioDominus DataFineDominus"))
        return;
    const bool donna = riga[u"SessoDominus"_s] == u"F";
    riga.scrivi(u"EgrGentDominus"_s, donna ? u"Gent."_s : u"Egr."_s);
    // The vowel is tested first because l' serves both sexes: Architetto gives l', Dottoressa with
    // F gives la, Dottore gives il.
    riga.scrivi(u"IlLaDominus"_s, iniziaConVocale(riga[u"TitoloDominus"_s]) ? u"l'"_s : donna ? u"la"_s : u"il"_s);
    riga.scriviElenco(u"ListaStudi4"_s,
                      Praticanti::StoricoProfessionistiPraticante(riga.sessione, 4, riga.cdMatr).replace(u'\r', u'\n'));
}

void scriviStatoPraticante(RigaPersona &riga)
{
    const auto stato = StatoPraticante::leggi(riga.sessione.db, riga.cdMatr);
    if (!stato.evento)
        return;
    riga.scrivi(u"StatoAttuale"_s, stato.testo);
    riga.scrivi(u"StatoAttualeDecorrenza"_s, testoData(stato.decorrenza));
    riga.scrivi(u"StatoAttualeDelibera"_s, testoData(stato.delibera));
}

void scriviPraticante(RigaPersona &riga)
{
    const Stampe::Praticante chi{riga.cdMatr};
    riga.copia(u"DataInizioPratica=dt_inizio_pratica DataFinePratica=dt_fine_pratica CCTData=dt_certfineprat "
               "CCTDataCons=dt_consfineprat CCTDataDomanda=dt_dom_certfineprat CCTDataProt=dt_prot_certfineprat "
               "CCTNrProt=nr_prot_certfineprat");
    copia(riga, Stampe::SQLFinePraticaPrat(chi), u"DataDeliberaFP");
    copia(riga, Stampe::SQLInterruzionePrat(chi),
          u"DataIntPrat DataFineIntPrat DataDelibIntPrat ProtIntPrat MotivoIntPrat=ds_mot_evento NoteIntPrat");
    copia(riga, Stampe::SQLRipresaPrat(chi),
          u"DataRiprPrat DataDelibRiprPrat DataFinaleRiprPrat ProtRipresaPrat MotivoRipresaPrat NoteRipresaPrat");
    // One date fills two columns; DataDecCancProf is also the one that scriviCancellazione() fills
    // for members.
    copia(riga, Stampe::SQLDomandaCancellazionePrat(chi),
          u"DataDecorrenzaCanc=DataDecCancPrat DataDecCancProf=DataDecCancPrat MotivoCancProfExt=MotivoDomCanc "
          "OrdineTrasf=OrdineDestDomCanc");
    scriviDominus(riga);
    scriviStatoPraticante(riga);
}

} // namespace

TabellaLotto datiCompleti(const Sessione &sessione, const Lotto &lotto, PerChi chi)
{
    const DatiComuni comuni(sessione, lotto, chi);
    TabellaLotto dati{colonneTabella(sessione, lotto.praticanti())};
    LavoroLungo lavoro(u"Dati della stampa unione"_s, int(lotto.persone.size()));
    LetturaLunga lettura(sessione.db);
    for (size_t i = 0; i < lotto.persone.size(); ++i) {
        lavoro.vaiA(int(i));
        lettura.prosegue();
        RigaPersona riga(comuni, i);
        riga.scrivi(u"cd_classe"_s, lotto.classe);
        riga.scrivi(u"EgrGent"_s, riga[u"Sesso"_s] == u"F" ? u"Gent."_s : u"Egr."_s);
        riga.copia(u"cd_matr VotoLaurea=ds_votazione ClasseLaurea=codice_classe IstitutoAbilitazione=ds_istituto");
        if (riga.mostra(&Consensi::TelRes1))
            riga.copia(u"TelRes=nr_tl_res");
        if (riga.mostra(&Consensi::TelStudio1))
            riga.copia(u"TelStudio=nr_tl_studio");
        scriviNumero(riga);
        lotto.praticanti() ? scriviPraticante(riga) : scriviIscritto(riga);
        // Taken last, once the helpers have written, and in the order of dati.colonne.
        dati.righe.push_back(riga.valori(dati.colonne));
    }
    return dati;
}

} // namespace StampeMultiple
