/*
 * Translates the ticked boxes of a self-certification into numbered items to store, each with a
 * short text, the full declaration and a note. vociDichiarate walks the table sezioni, takes the
 * answers whose section belongs to the type of form and whose column is true, and calls nota for
 * what is the member's own. The last two functions also serve the import directly, with a policy
 * summary for the record and the auditor's data for its questions. Nothing here writes to the
 * database or keeps state between calls.
 */
#include "exchange/online/self_certification/items.h"

#include "platform/values/format.h"

namespace Sorvane {

namespace {

using LeggiNota = std::function<QString(const Record &)>;

struct RispostaPrevista
{
    // Ends up as the last four digits of the code stored with the activity, so renumbering an
    // answer would part it from the rows already stored.
    int numero;
    // The column that is true when the member has given this answer. The views point at literals,
    // which last as long as the program.
    QStringView colonna;
    QStringView breve;
    QStringView dichiarazione; // shared by all who give the answer: what is one member's goes into his note
    // Empty for an answer without a note. vociDichiarate tests for that, as calling an empty
    // std::function throws.
    LeggiNota nota = {};
};

// The closure keeps only the view, so the name passed in must outlast it, as a literal does.
LeggiNota scritta(QStringView colonna)
{
    return [colonna](const Record &modulo) { return modulo.testo(colonna).trimmed(); };
}

QString scadenza(const Record &modulo)
{
    return testoData(modulo.data(u"Campi_AssicurazioneSi_DataScadenza"));
}

QString notaPolizza(const Record &modulo)
{
    const QStringView colonna = u"Campi_AssicurazioneSi_Massimale";
    // A missing ceiling gives an empty field and not a zero. Otherwise points and round cents are
    // dropped: 1.500.000,00 becomes 1500000, while 1.500,50 becomes 1500,50.
    const QString massimale =
        modulo.nullo(colonna) ? QString() : modulo.euro(colonna).testo().remove(u'.').remove(u",00"_s);
    // The tags stay even when their values are empty, unlike those of notaRevisore.
    return u"<Compagnia>%1\r\n<NumeroPolizza>%2\r\n<DataScadenza>%3\r\n<Massimale>%4"_s.arg(
        modulo.testo(u"Campi_AssicurazioneSi_Compagnia").trimmed(), modulo.testo(u"Campi_AssicurazioneSi_NumPolizza"),
        scadenza(modulo), massimale);
}

QString notaStudio(const Record &modulo)
{
    return u"<IntestazioneStudio>"_s + modulo.testo(u"Campi_AssicurazioneSi_Intestazione").trimmed();
}

// Pairs the flag of each section with its possible answers, so an answer can be added as a row,
// without touching the loop. The hundreds of a number tell the section and the tens the answer:
// 210 and 220 both concern insurance. Numbers must be unique, and 1030 is already taken by the
// item that vociDichiarate adds. Answers of one section do not exclude each other: each true
// column gives its own item.
const std::pair<bool TipoAutocertificazione::*, std::vector<RispostaPrevista>> sezioni[] = {
    {&TipoAutocertificazione::flAutocertificazioneEsercizioAttivitaProf,
     {
         {110, u"Campi_EsercizioAttivitaProfSi", u"Esercita attività professionale",
          u"Dichiara di esercitare l'attività professionale"},
         {120, u"Campi_EsercizioAttivitaProfNo", u"Non esercita attività professionale",
          u"Dichiara di non esercitare l'attività professionale (neanche occasionalmente ed in nessuna forma)"},
     }},
    {&TipoAutocertificazione::flAutocertificazioneAssicurazione,
     {
         {210, u"Campi_AssicurazioneSi", u"Polizza assicurativa sottoscritta",
          u"Dichiara di aver stipulato Polizza Assicurativa ai sensi dell'art. 5 DPR 137/2012", notaPolizza},
         {220, u"Campi_AssicurazioneNo_NoIncarichiDirettiClientela", u"Polizza ass. non sottoscritta (non titolare)",
          u"Dichiara di non aver stipulato una Polizza Assicurativa ai sensi dell'art. 5 DPR 137/2012, in quanto non "
          u"titolare di incarichi diretti con la clientela"},
         {230, u"Campi_AssicurazioneNo_AltriMotivi", u"Polizza ass. non sottoscritta (altro)",
          u"Dichiara di non aver stipulato una Polizza Assicurativa ai sensi dell'art. 5 DPR 137/2012 (altre "
          u"motivazioni)",
          scritta(u"Campi_AssicurazioneNo_AltriMotivi_Note")},
         {240, u"Campi_AssicurazioneSiAssTramiteStudioAssociato", u"Polizza assicurativa studio",
          u"Dichiara di aver stipulato Polizza Assicurativa tramite studio professionale", notaStudio},
     }},
    {&TipoAutocertificazione::flAutocertificazioneDipendente,
     {
         {310, u"Campi_DipendenteNo", u"Dichiara di non essere dipendente", u"Dichiara di non essere dipendente"},
         {320, u"Campi_DipendenteSi", u"Dichiara di essere dipendente",
          u"Dichiara di essere dipendente presso il datore di lavoro indicato", scritta(u"Campi_DipendenteSi_Presso")},
     }},
    {&TipoAutocertificazione::flAutocertificazioneCarichiPendenti,
     {
         {410, u"Campi_CarichiPendentiNo", u"Dichiara di non avere carichi pendenti",
          u"Dichiara di non avere carichi pendenti"},
         {420, u"Campi_CarichiPendentiSi", u"Dichiara di avere carichi pendenti",
          u"Dichiara di avere carichi pendenti indicandone gli estremi", scritta(u"Campi_CarichiPendentiSi_Note")},
     }},
    {&TipoAutocertificazione::flAutocertificazioneCondannePenali,
     {
         {510, u"Campi_CondannePenaliNo", u"Dichiara di non avere condanne penali",
          u"Dichiara di non avere riportato condanne penali"},
         {520, u"Campi_CondannePenaliSi", u"Dichiara di avere condanne penali",
          u"Dichiara di avere riportato le condanne penali indicate", scritta(u"Campi_CondannePenaliSi_Note")},
     }},
    {&TipoAutocertificazione::flAutocertificazioneAttivitaIncompatibili,
     {
         {610, u"Campi_AttivitaIncompatibiliNo", u"Dichiara di non svolgere att. incompatibili",
          u"Dichiara di non svolgere attività incompatibili ai sensi dell'art. 4 del D.Lgs. n. 139/05"},
         {620, u"Campi_AttivitaIncompatibiliSi", u"Dichiara di svolgere att. incompatibili",
          u"Dichiara di svolgere la seguente attività incompatibile ai sensi dell'art. 4 del D.Lgs. n. 139/05",
          scritta(u"Campi_AttivitaIncompatibiliSi_Note")},
     }},
    {&TipoAutocertificazione::flAutocertificazioneAdempimentiAntiriciclaggio,
     {
         {710, u"Campi_AdempimentiAntiriciclaggioSi", u"Dichiara di svolgere antiriciclaggio",
          u"Dichiara di svolgere gli adempimenti in materia di antiriciclaggio (D.Lgs. 109/2007, 231/2007 e 90/2017, "
          u"norme di attuazione,integrazioni e modifiche)"},
         {720, u"Campi_AdempimentiAntiriciclaggioNo", u"Dichiara di non svolgere antiriciclaggio",
          u"Dichiara di non svolgere gli adempimenti in materia di antiriciclaggio (D.Lgs. 109/2007, 231/2007 e "
          u"90/2017, norme di attuazione,integrazioni e modifiche)"},
         {730, u"Campi_AdempimentiAntiriciclaggioNo_ConNote", u"Dichiara di non svolgere antiriciclaggio ...",
          u"Dichiara di non svolgere gli adempimenti in materia di antiriciclaggio (D.Lgs. 109/2007, 231/2007 e "
          u"90/2017, norme di attuazione,integrazioni e modifiche) indicando la motivazione",
          scritta(u"Campi_AdempimentiAntiriciclaggioNo_ConNote_Note")},
     }},
    {&TipoAutocertificazione::flAutocertificazioneConcorsualeSovraindeb,
     {
         {810, u"Campi_ProcConcorsualeSovraindebSi", u"Ha in carico proc. concors./sovraindeb.",
          u"Dichiara di avere attualmente in corso, a proprio carico, una o più procedure concorsuali o di "
          u"sovraindebitamento"},
         {820, u"Campi_ProcConcorsualeSovraindebNo", u"Non ha in carico proc. concors./sovraindeb.",
          u"Dichiara di non avere attualmente in corso, a proprio carico, alcuna procedura concorsuale o di "
          u"sovraindebitamento"},
     }},
    {&TipoAutocertificazione::flAutocertificazioneGodimentoDirittiCivili,
     {
         {910, u"Campi_GodimentoDirittiCiviliSi", u"Pieno esercizio diritti civili",
          u"Dichiara di godere del pieno esercizio dei diritti civili"},
         {920, u"Campi_GodimentoDirittiCiviliNo", u"Senza pieno esercizio diritti civili",
          u"Dichiara di NON godere del pieno esercizio dei diritti civili per ",
          scritta(u"Campi_GodimentoDirittiCiviliNo_Motivo")},
     }},
    {&TipoAutocertificazione::flAutocertificazioneRevisoreLegale,
     {
         {1010, u"Campi_RevLegSi", u"Revisore Legale", u"Dichiara di essere iscritto al registro dei Revisori Legali"},
         {1020, u"Campi_RevLegNo", u"Non è Revisore Legale",
          u"Dichiara di NON essere iscritto al registro dei Revisori Legali"},
     }},
};

} // namespace

// Items follow the order of the table, after number 0. A form with the yes to professional
// activity and the policy box ticked gives 0, 110 and 210.
std::vector<VoceAutocertificazione> vociDichiarate(const Record &modulo, const TipoAutocertificazione &tipo)
{
    // Added even when no box is ticked, so each form leaves at least one activity for its year,
    // which a later import finds as the latest Progressivo.
    std::vector<VoceAutocertificazione> voci{
        {0,
         u"Autocertificazione inviata"_s,
         u"DICHIARAZIONE SOSTITUTIVA DI CERTIFICAZIONI ai sensi dell'art. 46 D.P.R. 445 del 28/12/2000"_s,
         {}}};
    for (const auto &[presente, risposte] : sezioni) {
        for (const RispostaPrevista &risposta : risposte) {
            // The type is asked first: a column that is true in a section the type lacks is passed
            // over.
            if (tipo.*presente && modulo.vero(risposta.colonna))
                voci.push_back({risposta.numero, risposta.breve.toString(), risposta.dichiarazione.toString(),
                                risposta.nota ? risposta.nota(modulo) : QString()});
        }
    }
    // Kept out of the table because it hangs on two flags, while a section there has one.
    if (tipo.flAutocertificazioneRevisoreLegale && tipo.flAutocertificazioneRevisoreLegaleAltriDati
        && modulo.vero(u"Campi_RevLegSi")) {
        const QString testo = u"Altri dati del Revisore Legale"_s;
        voci.push_back({1030, testo, testo, notaRevisore(modulo)});
    }
    return voci;
}

// The cuts bound the text: 60 characters of company, 15 of number and 14 fixed ones make 89 before
// the date. The values go into a single arg call, so a %2 in a company's name is not taken for a
// place to fill. Without a date the blank at the end is trimmed, as in "Alfa - N.123 - Scad."
QString riassuntoPolizza(const Record &modulo)
{
    return u"%1 - N.%2 - Scad. %3"_s
        .arg(modulo.testo(u"Campi_AssicurazioneSi_Compagnia").left(60),
             modulo.testo(u"Campi_AssicurazioneSi_NumPolizza").left(15), scadenza(modulo))
        .trimmed();
}

// A blank field gives no line, so a form without these data yields an empty text. Each line ends
// with its own break, the last included, which lets Importazione::revisore put its question
// straight after the note.
QString notaRevisore(const Record &modulo)
{
    const auto riga = [](const QString &nome, const QString &valore) {
        return valore.trimmed().isEmpty() ? QString() : nome + valore + u"\r\n"_s;
    };
    return riga(u"<DataDecretoMinisteriale>"_s, testoData(modulo.data(u"Campi_RevLeg_DataDecretoMinisteriale")))
           + riga(u"<DataGazzetta>"_s, testoData(modulo.data(u"Campi_RevLeg_DataGazzetta")))
           + riga(u"<NumeroGazzetta>"_s, modulo.testo(u"Campi_RevLeg_NumGazzetta"))
           + riga(u"<NumeroIscrizione>"_s, modulo.testo(u"Campi_RevLeg_NumIscrizione"));
}

} // namespace Sorvane
