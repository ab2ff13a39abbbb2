/*
 * Works out which boxes of member data are shown and enabled for the session's edition. A table
 * holds one row for each box and, in each row, one sign for each edition; ImpostaCaselle finds the
 * edition's position, turns the sign there into two flags, and then lets a few editions and
 * settings change a title or the visibility. The order of the edition list and the positions of
 * the signs depend on each other, so neither can change alone. escluseDa stands apart and reads no
 * session: it tells which boxes cannot go with a given one.
 */
#include "exchange/unload/members/boxes.h"

#include "core/setting_names.h"

namespace Scarico {
namespace {

// The views point at string literals, so a row owns no text and the whole table can be constexpr.
struct Voce
{
    // Needs 15 signs: 14 for the entries of edizioni and one for the rest. A shorter string would
    // be read past its end.
    QStringView stati; // for each edition: + offered, - disabled, n hidden, x hidden and disabled
    Casella casella;
    QStringView testo;
    QStringView colonna;
};

// The editions in the order of the signs; the last sign is for any other.
constexpr QStringView edizioni[]{u"SOLVARIS",          u"LUMERADO",
                                 u"FALCORIN RUSTAVEN", u"KELVANTO",
                                 u"DORVALIS",          u"MERIDANT",
                                 u"QUINTAVE",          u"TESSAVORNE",
                                 u"COLLEGIO",          u"BELMIRAX",
                                 u"SEVRANTE",          u"PALMERODE",
                                 u"ZORVANTE",          u"CARVENTI GALDRONE NEBROVA"};

// The rows give the order of the offers, which is not that of the enum: Decesso is third here but
// has the number 54.
constexpr Voce voci[]{
    {u"+++++++++++++++", Nominativo, u"Cognome e Nome", u"cognome_nome"},
    {u"+++++++++++++++", Nascita, u"Data e Luogo di nascita", u"nascita"},
    {u"+++++++++++++++", Decesso, u"Decesso", u"Decesso"},
    {u"+++++++++++++++", Sesso, u"Sesso", u"sesso"},
    {u"++++++++-++++++", StatoCivile, u"Stato civile", u"Stato_civile"},
    {u"+++++++++++++++", AltriRecapiti, u"Altri Recapiti", u"altri_recapiti"},
    {u"+++++++++++++++", Corrispondenza, u"Indirizzo Invio Corrisp.", u"ind_invio_corr"},
    {u"++-++++++-+-+++", RecapitoProf, u"Indirizzo Recapito Prof.", u"ind_rec_prof"},
    {u"+++++++++++++++", Residenza, u"Residenza", u"residenza"},
    {u"+++++++++++++++", Email, u"Email e PEC", u"email"},
    {u"+++++++++++++++", CodiceFiscale, u"Codice Fiscale", u"Codice_Fiscale"},
    {u"++++++++-++++++", PartitaIva, u"Partita IVA", u"partita_iva"},
    {u"--+--n--++-++-+", Studio, u"Studio", u"studio"},
    {u"+++++++++++++++", TelResidenza, u"Tel e Fax Residenza", u"tel_fax_residenza"},
    {u"+++++++++++++++", TelStudio, u"Tel e Fax Recapito Prof.", u"tel_fax_recapito_prof"},
    {u"+++-+n++--+-+++", Settori, u"Settori", u"settori"},
    {u"+++++++++++++++", DatiAlbo, u"Dati Ravi", u"dati_albo"},
    {u"+++++++++++++++", Status, u"Status", u"status"},
    {u"n+nn++n+nnnnnn+", Praticantato, u"Dati Praticantato", u"praticantato"},
    {u"+++++++++++++++", Titoli, u"Titoli di Studio", u"titoli_studio"},
    {u"+++++++-+++++++", Abilitazione, u"Abilitazione Profess.", u"abil_prof"},
    {u"+++--n-+-++++++", Attestati, u"Attestati di Frequenza", u"att_freq"},
    {u"++++++++-++++++", Cassa, u"Dati Cassa Previdenza", u"dati_cassa_prev"},
    {u"+--+++---+-++++", Tribunale, u"Tribunale", u"tribunale"},
    {u"+++++++++++++++", Iscrizione, u"Data Iscrizione", u"data_iscrizione"},
    {u"+++++++++++++++", Sospensione, u"Data Sospensione", u"data_sospensione"},
    {u"+++++++++++++++", Cancellazione, u"Data Cancellazione", u"data_cancellazione"},
    {u"+++++++++++++++", PrimaIscrizione, u"Data Prima Iscrizione", u"data_prima_iscrizione"},
    {u"----++-------+-", Anzianita, u"Data Anzianità", u"data_anzianita"},
    {u"----++---+-++++", DatiIscrizione, u"Dati Iscrizione", u"dati_iscrizione"},
    {u"+-+--n+---+-+-+", Preferenze, u"Commissioni Edilizie Preferenze", u"comm_edil_pref"},
    {u"+-+--n+---+-+-+", Nomine, u"Commissioni Edilizie Nomine", u"comm_edil_nomine"},
    {u"n--+++-------++", AltreAttivita, u"Altre Attività", u"altre_attivita"},
    {u"-++--n++-+-++-+", Specifiche, u"Attività Specifiche Dichiarate", u"att_spec_dich"},
    {u"+-+--x------+-+", StoricoProposte, u"Storico Proposte in Commissione", u"storico_proposte_in_comm"},
    {u"+-+--x------+-+", StoricoNomine, u"Storico Nomine in Commissione", u"storico_nomine_in_comm"},
    {u"+++++++++++++++", Provvedimenti, u"Provvedimenti Disciplinari", u"Disciplina"},
    {u"++++++++-++++++", Lingue, u"Lingue Conosciute", u"lingue_conosciute"},
    {u"+++--n-+--+-+-+", AltreAbilitazioni, u"Altre Abilitazioni", u"altre_abil"},
    {u"++++++++-++++++", AltriAlbi, u"Altri Albi", u"altri_albi"},
    {u"+++++++++++++++", AltriDati, u"Altri Dati", u"altri_dati"},
    {u"++---n++--+-+-+", Professionali, u"Dati Professionali", u"dati_prof"},
    {u"+-+--n----+-+-+", Prevalente, u"Attività Prevalente", u"att_prevalente"},
    {u"+-+--n---++++-+", Disponibilita, u"Disponibilità", u"disponibilita"},
    {u"+----n----+-+-+", Facoltative, u"Informazioni Facoltative", u"info_facoltative"},
    {u"--+--x-----++-+", Occupazioni, u"Occupazioni Dichiarate", u"occupazioni_dichiarate"},
    {u"+xnnnnnnnnnxnnn", Questionario, u"Questionario", u"Questionario"},
    {u"n+nnnnn+nnnnnnn", Strumenti, u"Strumentazioni", u"strumentazione"},
    {u"--+--x---x-x+-+", Consulenze, u"Consulenze Tecniche", u"consulenze_tecniche"},
    {u"+-+--x------+-+", Sorteggi, u"Storico Sorteggi e Terne", u"storico_sorteggi_terne"},
    {u"+n+nnnnnnnnnnn+", Professori, u"Professori Tempo Pieno", u"prof_tempo_pieno"},
    {u"++-+++-+-+-+-+-", Tesserino, u"Tesserino", u"Tesserino"},
    {u"++++++++++++++-", Sigillo, u"Sigillo", u""},
    {u"-+---x-+-------", Comprensorio, u"Comprensorio", u""},
    {u"---------------", Privacy, u"Profilo Privacy", u"privacy"},
};

} // namespace

// Returns an offer for each row, hidden and disabled ones included, so a caller has to look at the
// flags.
std::vector<Offerta> ImpostaCaselle(const Sessione &sessione)
{
    const Edizione &edizione = sessione.edizione;
    // An entry can hold several codes parted by spaces, and a whole code must match: RUSTAVEN
    // finds the third entry, position 2. A code that is not listed gives the end, position 14,
    // which is the last sign.
    const auto sua = std::ranges::find_if(
        edizioni, [&](QStringView codici) { return codici.split(u' ').contains(edizione.codice); });
    std::vector<Offerta> offerte;
    for (const Voce &voce : voci) {
        const QChar stato = voce.stati[sua - std::begin(edizioni)];
        // The two flags are independent. In the row of Studio, position 0 is '-', shown but
        // disabled, while position 5 is 'n', hidden but enabled; '+' sets both flags and 'x'
        // neither.
        Offerta offerta{voce.casella, voce.testo.toString(), voce.colonna.toString(), stato == u'+' || stato == u'-',
                        stato == u'+' || stato == u'n'};
        if (voce.casella == Specifiche && edizione.e({u"FALCORIN", u"RUSTAVEN", u"PALMERODE"}))
            offerta.testo = u"Specializzazioni"_s;
        // Here the setting hides the box, while for the questionnaire below the setting shows it.
        // Both replace only the visibility that came from the sign: the box stays enabled even
        // when hidden.
        if (voce.casella == Abilitazione && edizione.e({u"SOLVARIS"}))
            offerta.visibile = !sessione.impostazioni(Impostazioni::SoloAbilitazione328);
        if (voce.casella == Questionario && edizione.e({u"SOLVARIS"}))
            offerta.visibile = sessione.impostazioni(Impostazioni::Questionario2K);
        offerte.push_back(offerta);
    }
    return offerte;
}

// The exclusion works both ways: Questionario gives the four groups, and Prevalente, for one,
// gives Questionario alone. The four do not exclude each other, and a box outside this rule gets
// an empty set.
Caselle escluseDa(Casella casella)
{
    const Caselle altriDati{Professionali, Prevalente, Disponibilita, Facoltative};
    if (casella == Questionario)
        return altriDati;
    return altriDati.contains(casella) ? Caselle{Questionario} : Caselle{};
}

} // namespace Scarico
