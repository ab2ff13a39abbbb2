/*
 * Lays out the columns of the member export for two editions, tessavorne and lumerado. The helpers
 * build lists that mostly pair a heading with the SQL expression that fills it, and the two public
 * functions hang these lists on boxes in output order, then put the person and contact columns in
 * front. The member rows are not read here; work on a value already read sits in functions handed
 * on with the column. What varies comes from the session: the edition, the client code and one
 * setting.
 */
#include "core/setting_names.h"
#include "exchange/unload/members/editions.h"
#include "registers/common/places/places.h"

namespace Scarico {
namespace {

// "ACG": the sections of plant engineering that he is qualified for.
Dato sezioniImpianti(QStringView nome, QStringView suffisso)
{
    // A section he lacks gives '' and not NULL, because one NULL operand would blank the whole ||
    // chain. With the suffix "_2" the letter C tests [legge46/90C_2]; if only A, C and G are set,
    // the terms join to "ACG".
    QStringList lettere;
    for (const QChar lettera : QStringView(u"ABCDEFG"))
        lettere << u"iif([legge46/90%1%2], '%1', '')"_s.arg(lettera, suffisso);
    return testo(nome, lettere.join(u" || "_s));
}

Dati abilitazioniTessavorne()
{
    // The brackets are needed around names such as legge46/90, which SQL would otherwise read as a
    // division.
    const Dati altre{
        siNo(u"Dlgs 81/08 Coordinatore Sicurezza", u"[fl_legge81/08_CS]"),
        siNo(u"Dlgs 81/08 RSPP-ASPP", u"[fl_legge81/08_RSPP]"),
        siNo(u"Dlgs 626/94", u"[legge626/94]"),
        siNo(u"Dlgs 40/00", u"[legge40/2000]"),
        siNo(u"DM 37/08 (ex Dlgs 46/90)", u"[legge46/90]"),
        sezioniImpianti(u"DM 37/08 Sezioni", u""),
        testo(u"DM 37/08 NumCCIAA", u"[legge46/90Numero]"),
        siNo(u"DM 37/08 IEAI", u"[legge46/90_2]"),
        sezioniImpianti(u"DM 37/08 IEAI Sezioni", u"_2"),
        testo(u"DM 37/08 IEAI NumCCIAA", u"[legge46/90Numero_2]"),
        siNo(u"EurEta", u"eureta"),
        siNo(u"Tecnico Acustica", u"fl_acustica"),
        siNo(u"Ruolo Nazionale", u"fl_RuoloNazAss"),
        siNo(u"Ispettore Criter", u"fl_criter"),
    };
    // The order of this chain is the order of the columns. Only the last column of legge494() is
    // taken, as Dlgs 494/96 gets its own heading here, so that list must not be empty.
    return legge818() << certificatoreEnergetico() << siNo(u"Dlgs 494/96", u"[legge494/96]") << legge494().last()
                      << legge81(u"Dlgs") << altre;
}

Dati competenzeLumerado(bool ridotte)
{
    // The reduced set is not just a shorter one: it opens with three columns of its own where the
    // full one has four others. Up to ambiente the full set counts 21 columns and the reduced one
    // 15.
    Dati dati = ridotte ? Dati{siNo(u"Pilota APR", u"fl_pilota_APR"), siNo(u"Responsabile Rischio Amianto", u"fl_RRA"),
                               siNo(u"Esperto Articolo 7 LR 6/6/2014", u"fl_art7_LR6614")}
                        : Dati{siNo(u"Tecnico Edilizia", u"fl_tecnico_edilizia"),
                               siNo(u"Tecnico Contabilità", u"fl_tecnico_contabilita"),
                               siNo(u"Tecnico Catastale", u"fl_tecnico_catastale"),
                               siNo(u"Tecnico Topografo", u"fl_tecnico_topografo")};
    dati << siNo(u"Tecnico Valutatore", u"fl_tecnico_valutatore")
         << testo(u"Tecnico Valutatore Tipo", u"tipo_tecnico_valutatore")
         << testo(u"Tecnico Valutatore Certificato N°", u"num_tecnico_valutatore")
         << data(u"Tecnico Valutatore Data", u"dt_tecnico_valutatore");
    if (!ridotte)
        dati << siNo(u"Tecnico Agricoltura", u"fl_tecnico_agricoltura")
             << siNo(u"Perito Assicurativo", u"fl_perito_assicurativo");
    // A CTU number that is 0 or missing comes out as NULL, so nobody is shown with number 0.
    dati << siNo(u"Amministratore Condominiale", u"fl_amministratore_condominiale")
         << data(u"Amministratore Condominiale Data", u"dt_amministratore_condominiale")
         << siNo(u"Consulente del Tribunale (CTU)", u"fl_ctg") << intero(u"N° CTU", u"iif(n_ct > 0, n_ct, NULL)")
         << data(u"Data CTU", u"dt_ct");
    if (!ridotte) {
        dati << siNo(u"Perito del Tribunale (CTP)", u"fl_perito_tribunale")
             << intero(u"N° CTP", u"iif(n_perito_tribunale > 0, n_perito_tribunale, NULL)")
             << data(u"Data CTP", u"dt_perito_tribunale");
    }
    dati << siNo(u"Tecnico Mediazione", u"fl_tecnico_mediazione")
         << data(u"Tecnico Mediazione Data", u"dt_tecnico_mediazione")
         << testo(u"Tecnico Mediazione Ente", u"ente_tecnico_mediazione");
    const Dati ambiente{
        siNo(u"Tecnico Sismica", u"fl_sismica"),
        data(u"Tecnico Sismica Data", u"dt_sismica"),
        siNo(u"Tecnico Ambientale", u"fl_tecnico_ambientale"),
        siNo(u"CC Ambiente", u"fl_cc_ambiente"),
        siNo(u"CC Paesaggio", u"fl_cc_paesaggio"),
        siNo(u"CC Energia", u"fl_cc_energia"),
        siNo(u"CC Acustica", u"fl_cc_acustica"),
        siNo(u"CC Rifiuti", u"fl_cc_rifiuti"),
        siNo(u"CC Fonti Alternative", u"fl_cc_fonti_alternative"),
        siNo(u"CC Forestali", u"fl_cc_forestali"),
        siNo(u"CC Turistico-Ambientali", u"fl_cc_turistico_ambientali"),
    };
    return dati + solo(!ridotte, ambiente);
}

Dati abilitazioniLumerado()
{
    const Dati acustica{
        siNo(u"Certificatore Acustico", u"fl_acustica"),
        intero(u"N° Iscrizione Certificatore Acustico", u"nr_certificatore_acustico"),
        data(u"Data Certificatore Acustico", u"dt_certificatore_acustico"),
        testo(u"Regione Certificatore Acustico", u"ds_reg_cert_acustico"),
    };
    return legge818() << sospensione818() << legge494(true) << legge81()
                      << siNo(u"Legge 81/08 Coordinatore Sicurezza", u"[fl_legge81/08_CS]")
                      << siNo(u"Legge 81/08 RSPP", u"[fl_legge81/08_RSPP]") << certificatoreEnergetico()
                      << certificatoreEnergetico(u"2") << acustica;
}

Dati indirizzoSeparato()
{
    // Both columns read the same text and split it with the same function after the read, one
    // keeping the first half and one the second, so the halves belong together. COALESCE hands the
    // splitter an empty string where there is no address.
    const QStringView indirizzo = u"trim(COALESCE(ds_ind_res, ''))";
    return {testo(u"IndirizzoResidenza", indirizzo).poi([](int, const QVariant &letto) {
                return Luoghi::separaIndirizzoCivico(letto.toString()).first;
            }),
            testo(u"CivicoResidenza", indirizzo).poi([](int, const QVariant &letto) {
                return Luoghi::separaIndirizzoCivico(letto.toString()).second;
            })};
}

Dati datiAlbo(const Edizione &edizione)
{
    // codiceStato() takes the place of the default NULL. Its string is a temporary that dies with
    // this statement, so stato() must not keep the view.
    return Dati{elencoSpeciale(), numeroIscrizione()} + stato(edizione, codiceStato());
}

Dato iscrizioneCassa()
{
    return data(u"Data Iscrizione Cassa Prev", u"dt_iscr_eppi");
}

Dato comprensorio()
{
    return testo(u"Comprensorio", u"comprensorio");
}

} // namespace

GruppiDati tessavorne(const Contesto &in)
{
    const Edizione &edizione = in.sessione.edizione;
    // Cassa appears twice, which puts the columns of one box at two places in the order. The
    // groups are listed whether or not their box was chosen: in.caselle is not consulted here. The
    // date of Atto Notorio shows only when its flag is set.
    const GruppiDati gruppi{
        {Attestati, attestati(edizione)},
        {Titoli, titoli()},
        {Cassa, {testo(u"Stato Cassa Prev", u"iscr_eppi"), iscrizioneCassa()}},
        {DatiAlbo, datiAlbo(edizione)},
        {Iscrizione, {dataIscrizione()}},
        {Sospensione, {dataSospensione()}},
        {Cancellazione, {dataCancellazione()}},
        {PrimaIscrizione, primaIscrizione()},
        {Lingue, {lingue()}},
        {AltreAbilitazioni, abilitazioniTessavorne()},
        {Professionali, {datiProfessionali()}},
        {AltriAlbi, altroAlbo()},
        {AltriDati,
         {siNo(u"Consulente Tecnico", u"fl_ct"), siNo(u"Consulente Tecnico del Giudice", u"fl_ctg"), tribunale(),
          note(), data(u"Atto Notorio", u"iif(atto_notorio, dt_atto_notorio, NULL)"),
          siNo(u"Iscrizione Camera Arbitrale", u"iscr_camera_arbitrale"), noteMemo()}},
        {Specifiche, {attivitaSpecifiche()}},
        {Cassa, {variazioniCassa(edizione)}},
        {Status, {status()}},
        {Tesserino, tesserino()},
        {Comprensorio, {comprensorio()}},
        {Praticantato, praticantato()},
    };
    return anagraficaERecapiti() + gruppi;
}

GruppiDati lumerado(const Contesto &in)
{
    const Edizione &edizione = in.sessione.edizione;
    Dato strumenti = dichiarati(u"Strumentazione", u"strumentazioni_dichiarate", u"strumentazione");
    // The setting may be absent, hence the test. Either way the separator left by dichiarati() is
    // overwritten; without the setting it becomes a null string.
    const auto separatore = in.sessione.impostazioni.LeggiByNome(Impostazioni::SepStrumentazione.nome.toString());
    strumenti.separatore = separatore ? separatore->Valore : QString();
    // Only the first column of cassa() is used, so that list must not be empty. One client code
    // switches competenzeLumerado() to the reduced set.
    const GruppiDati gruppi{
        {Attestati, attestati(edizione)},
        {Titoli, titoli()},
        {Abilitazione, {abilitazione(u"dt_esame", true)}},
        {Cassa, {cassa(edizione).first(), iscrizioneCassa(), testo(u"Matricola Cassa Prev", u"matr_iscr_eppi")}},
        {DatiAlbo, datiAlbo(edizione)},
        {Iscrizione, {dataIscrizione()}},
        {Sospensione, {dataSospensione()}},
        {Cancellazione, {dataCancellazione()}},
        {PrimaIscrizione, primaIscrizione(u"cd_ordine")},
        {Lingue, {lingue()}},
        {AltreAbilitazioni, abilitazioniLumerado() + competenzeLumerado(in.cliente(u"QZA-19"))},
        {AltriAlbi, altroAlbo()},
        {AltriDati, {tribunale(), note(), noteMemo(), testo(u"SitoInternet", u"ds_sitoweb"), assicurazione()}},
        {Specifiche, {attivitaSpecifiche(true)}},
        {Professionali, {datiProfessionali()}},
        {Tesserino, tesserino(true, true)},
        {Cassa, {variazioniCassa(edizione)}},
        {Status, {status()}},
        {Comprensorio, {comprensorio()}},
        {Strumenti, {strumenti}},
        {Praticantato, praticantato()},
        {Provvedimenti, {provvedimenti(in.sessione)}},
    };
    // Fields not named here keep their defaults, and those named must stay in the order in which
    // the struct declares them.
    return anagraficaERecapiti({.dopoResidenza = indirizzoSeparato(), .posta = email(true, true)}) + gruppi;
}

} // namespace Scarico
