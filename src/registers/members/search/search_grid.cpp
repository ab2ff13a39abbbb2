/*
 * Turns a register search into a grid: which columns it has, how they look, how rows are coloured
 * and which fields a filter can use. The table of descriptions fixes order and defaults, and
 * colonne keeps the entries that the query returns or the options ask for, then appends the
 * columns of ColonneAggiunte. Once the rows are loaded, mostraColonneUsate reveals hidden columns
 * that turn out to hold something. The later steps need the same search and options as colonne, or
 * keys, colours and legend stop matching.
 */
#include "registers/members/search/search_grid.h"

#include "core/setting_names.h"
#include "registers/common/codes/code_lists.h"
#include "registers/common/people/photos.h"
#include "registers/common/status/status_seniority.h"
#include "registers/members/search/search_extras.h"

namespace {

constexpr int larghezzaFoto = 75;

// Each value is a bit of its own, so a column can combine them: Nascosta | Centrata is 3, and a
// test with & finds either one.
enum Aspetto {
    Normale = 0,
    Nascosta = 1,
    Centrata = 2,
    Collegamento = 4, // opens with a click
    SenzaFiltro = 8, // the field chooser doesn't offer it
    Studio = 16, // one edition does without the professional address
};

struct Descrizione
{
    // The name under which the query returns the column. Keys with "AR_" are the exception, as
    // ColonneAggiunte::altroRecapito fills those.
    QString chiave;
    QString titolo;
    // Before the widening in colonne, where 20 becomes 25.
    int larghezza;
    Formato formato = Formato::Testo;
    int aspetto = Normale;
};

// In the order of the screen; a result has only some of them.
const std::vector<Descrizione> tabella{
    {u"flSelezione"_s, u"Sel."_s, 6, Formato::Testo, Nascosta | Centrata | SenzaFiltro},
    {u"NrIscrizione"_s, u"Num. Iscr."_s, 13, Formato::Numero, Centrata},
    {u"NrIscrizioneStorico"_s, u"Num. Iscr. Storico"_s, 10, Formato::Numero, Centrata | SenzaFiltro},
    {u"cognome_nome"_s, u"Cognome e Nome"_s, 30},
    {u"ds_cognome"_s, u"Cognome"_s, 20, Formato::Testo, Nascosta},
    {u"ds_nome"_s, u"Nome"_s, 20, Formato::Testo, Nascosta},
    {u"cd_fiscale"_s, u"Codice Fiscale"_s, 18},
    {u"cd_partita_iva"_s, u"Partita IVA"_s, 12},
    {u"dt_iscrizione"_s, u"Data Iscrizione all'Ordine"_s, 12, Formato::Data},
    {u"dt_iscrizione_elenco"_s, u"Data Iscrizione all'Ordine"_s, 12, Formato::Data},
    {u"dt_anzianita"_s, u"Data Anzianità"_s, 12, Formato::Data, Nascosta},
    {u"dt_nascita"_s, u"Data Nascita"_s, 12, Formato::Data, Nascosta},
    {u"ds_luogo_nascita"_s, u"Luogo Nascita"_s, 20, Formato::Testo, Nascosta},
    {u"cd_sesso"_s, u"Sesso"_s, 6, Formato::Testo, Centrata},
    {u"dt_prima_iscrizione"_s, u"Data Prima Iscrizione"_s, 12, Formato::Data, Nascosta},
    {u"ds_presso_studio"_s, u"Presso (Studio)"_s, 20, Formato::Testo, Nascosta},
    {u"ds_ind_studio"_s, u"Indirizzo Studio"_s, 20, Formato::Testo, Studio},
    {u"ds_comune_studio"_s, u"Città Studio"_s, 20, Formato::Testo, Studio},
    {u"cd_cap_studio"_s, u"C.A.P."_s, 6, Formato::Testo, Studio},
    {u"cd_sg_prov_studio"_s, u"Prov."_s, 5, Formato::Testo, Studio},
    {u"nr_tl_studio"_s, u"Telefono"_s, 12, Formato::Testo, Studio},
    {u"nr_tl_studio2"_s, u"Telefono"_s, 12, Formato::Testo, Nascosta},
    {u"nr_tl_studio3"_s, u"Telefono"_s, 12, Formato::Testo, Nascosta},
    {u"ds_ind_res"_s, u"Indirizzo Residenza"_s, 20},
    {u"ds_comune_res"_s, u"Città Residenza"_s, 20},
    {u"cd_cap_res"_s, u"C.A.P."_s, 6},
    {u"cd_sg_prov_res"_s, u"Prov."_s, 5},
    {u"nr_tl_res"_s, u"Telefono"_s, 12},
    {u"nr_tl_res2"_s, u"Telefono"_s, 12, Formato::Testo, Nascosta},
    {u"AR_ds_presso"_s, u"Presso (AR)"_s, 20, Formato::Testo, SenzaFiltro},
    {u"AR_ds_localita"_s, u"Località (AR)"_s, 20, Formato::Testo, SenzaFiltro},
    {u"AR_cd_cap"_s, u"C.A.P."_s, 6, Formato::Testo, SenzaFiltro},
    {u"AR_cd_provincia"_s, u"Prov."_s, 5, Formato::Testo, SenzaFiltro},
    {u"AR_nr_telefono"_s, u"Telefono"_s, 12, Formato::Testo, SenzaFiltro},
    {u"AR_flg_invio_corr"_s, u"Predef.(AR)"_s, 12, Formato::Testo, Centrata | SenzaFiltro},
    {u"ds_internet"_s, u"Email"_s, 20, Formato::Testo, Collegamento},
    {u"ds_internet2"_s, u"Email Secondaria"_s, 20, Formato::Testo, Collegamento | Nascosta},
    {u"ds_legalmail"_s, u"PEC"_s, 20, Formato::Testo, Collegamento},
    {u"ds_legalmail2"_s, u"PEC RegIndE"_s, 20, Formato::Testo, Collegamento | Nascosta},
    {u"fl_spedizione"_s, u"Tipo Sped."_s, 10, Formato::Testo, Nascosta},
    {u"ds_linkedin"_s, u"LinkedIn"_s, 20, Formato::Testo, Collegamento | Nascosta},
    {u"Status"_s, u"Status"_s, 12, Formato::Testo, Centrata},
    {u"ds_assicurazione"_s, u"Assicurazione Prof."_s, 20, Formato::Testo, Nascosta},
    {u"nr_assicurazione_massimale"_s, u"Massimale Ass."_s, 15, Formato::Euro, Nascosta},
    {u"fl_revisore_conta"_s, u"Revisore Legale"_s, 10, Formato::Spunta},
    {u"fl_ctg"_s, u"CTU"_s, 10, Formato::Spunta},
    {u"fl_perito_tribunale"_s, u"Perito Tribunale"_s, 10, Formato::Spunta},
    {u"perito_penale"_s, u"Perito Penale"_s, 10, Formato::Spunta},
    {u"fl_gestore_crisi"_s, u"Gestore Crisi OCC"_s, 10, Formato::Spunta},
    {u"fl_non_esercente"_s, u"Non Esercente"_s, 10, Formato::Spunta},
    {u"dt_fine_attivita"_s, u"Data Fine Attività"_s, 15, Formato::Data, Centrata | Nascosta},
    {u"dt_ripresa_attivita"_s, u"Data Ripresa Attività"_s, 15, Formato::Data, Centrata | Nascosta},
    {u"legge818"_s, u"Antincendio"_s, 15},
    {u"fl_legge81/08"_s, u"Sicurezza"_s, 12, Formato::Spunta},
    {u"legge46/90"_s, u"Verifica Impianti"_s, 12, Formato::Spunta},
    {u"collaud_opere"_s, u"Collaudo CA"_s, 12, Formato::Spunta},
    {u"fl_certificatore_energetico"_s, u"Certificatore Energetico"_s, 12, Formato::Spunta},
    {u"fl_acustica"_s, u"Certificatore Acustico"_s, 12, Formato::Spunta},
    {u"fl_prof_tempo_pieno"_s, u"Professore Ricercatore"_s, 12, Formato::Spunta},
    {u"fl_psicoterapia"_s, u"Attività Psicoterapeutica"_s, 15},
    {u"cd_categoria"_s, u"Categoria"_s, 15},
    {u"fl_giudice_onorario"_s, u"Giudice Onorario"_s, 12, Formato::Spunta},
    {u"Settori"_s, u"Sezioni"_s, 10, Formato::Testo, Nascosta},
    {u"ds_ordine"_s, u"Ordine Provenienza"_s, 15, Formato::Testo, Centrata | Nascosta},
    {u"cd_ordine"_s, u"Prov. Ordine Provenienza"_s, 15, Formato::Testo, Centrata | Nascosta},
    {u"dt_ordine"_s, u"Data Ordine Provenienza"_s, 15, Formato::Data, Centrata | Nascosta},
    {u"DtCancellazione"_s, u"Data Cancellazione"_s, 12, Formato::Data, Nascosta},
    {u"Deceduto"_s, u"Deceduto"_s, 12, Formato::Spunta, Centrata | Nascosta},
    {u"dt_decesso"_s, u"Data Decesso"_s, 12, Formato::Data, Nascosta},
    {u"matr_iscr_eppi"_s, u"Matricola Cassa"_s, 13, Formato::Testo, Centrata},
};

// Columns that stay hidden until some member of the result has something in them.
const QStringList soloSeUsate{u"ds_presso_studio"_s, u"nr_tl_studio2"_s, u"nr_tl_studio3"_s,
                              u"nr_tl_res2"_s,       u"ds_internet2"_s,  u"ds_legalmail2"_s};

// The texts to show in place of stored codes. Columns other than the three named here get an empty
// map.
QMap<QString, QString> valori(const Sessione &sessione, const QString &chiave)
{
    if (chiave == u"fl_spedizione")
        return {{u"0"_s, u"Email"_s}, {u"1"_s, u"Fax"_s}, {u"2"_s, u"Posta"_s}};
    std::vector<VoceLista> voci;
    if (chiave == u"fl_psicoterapia")
        voci = Elenchi::psicoterapia();
    if (chiave == u"cd_categoria") {
        voci = Elenchi::vociCategorie(sessione);
        // Gives code 0 a blank text, so that a member without a category has an entry too.
        voci.push_back({u" "_s, 0});
    }
    QMap<QString, QString> testi;
    // The code becomes the key as text. If a list holds a code twice, the later text wins.
    for (const VoceLista &voce : voci)
        testi.insert(voce.codice.toString(), voce.testo);
    return testi;
}

bool nascosta(const Sessione &sessione, const RicercaAlbo &ricerca, const Descrizione &colonna)
{
    // For this column the kind of search decides alone, before any flag is looked at.
    if (colonna.chiave == u"NrIscrizione")
        return ricerca.domande();
    // Has to come before the flags: these three dates are marked Nascosta, but a list ordered by
    // seniority has to show what it is ordered by.
    if (ricerca.ordine == RicercaAlbo::Anzianita
        && QStringList{u"dt_anzianita"_s, u"dt_nascita"_s, u"dt_prima_iscrizione"_s}.contains(colonna.chiave))
        return false;
    return colonna.aspetto & Nascosta || (colonna.aspetto & Studio && sessione.edizione.e({u"NEBROVA"}));
}

// The row colours and the legend both take these constants, so a change here reaches both.
constexpr QColor domanda(192, 192, 255);
constexpr QColor cancellato(224, 224, 224);
constexpr QColor sospeso(255, 192, 192);
constexpr QColor incoerente(255, 255, 0);

// The colour of a row by status, or an invalid colour for a member with nothing to mark. colori
// relies on that to know whether it may still use its own colour.
QColor coloreStato(const Record &riga, bool domande)
{
    if (domande)
        return domanda;
    const QString stato = riga.testo(u"cd_stato_attuale");
    const QString elenco = riga.testo(u"cd_stato_elenco");
    const bool inElenco = riga.vero(u"fl_iscritto_elenco");
    // For a member in the elenco only the status there decides: with "CA" in cd_stato_attuale and
    // something else in cd_stato_elenco he isn't shown as cancelled. For the others
    // cd_stato_attuale decides, and an elenco status of "CA" counts only while the first is empty.
    if (inElenco ? elenco == u"CA" : stato == u"CA" || (elenco == u"CA" && stato.isEmpty()))
        return cancellato;
    // Reached only when the row isn't cancelled, so grey wins over a suspension. Here "SO" in
    // either status is enough.
    return stato == u"SO" || elenco == u"SO" ? sospeso : QColor();
}

// Whether a member's stored seniority date is the one that follows from his events; computed once for each.
std::function<bool(const Record &)> controlloAnzianita(const Sessione &sessione, bool elencoSpeciale)
{
    // The hash sits behind a shared pointer because a std::function gets copied, and the copies
    // should share what they know. Answers are kept for as long as the function, so a corrected
    // date shows only with a new one. The session is held by reference and has to outlive it.
    return [&sessione, elencoSpeciale, noti = std::make_shared<QHash<int, bool>>()](const Record &riga) {
        const int membro = riga.intero(u"cd_matr");
        if (!noti->contains(membro))
            noti->insert(membro, Anzianita::concorda(sessione, membro, elencoSpeciale));
        return noti->value(membro);
    };
}

// Away from their address, telephones, postcodes and provinces have to say whose they are.
QString nomeCampo(const ColonnaGriglia &colonna)
{
    if (!QStringList{u"Telefono"_s, u"C.A.P."_s, u"Prov."_s}.contains(colonna.titolo))
        return colonna.titolo;
    // "cd_cap_res" becomes "C.A.P. Residenza". A closing digit in the key is added as well, so
    // "nr_tl_studio2" gives "Telefono Studio 2" and stays apart from the first telephone.
    const QString nome = colonna.titolo + (colonna.chiave.contains(u"_studio") ? u" Studio"_s : u" Residenza"_s);
    return colonna.chiave.back().isDigit() ? nome + u' ' + colonna.chiave.back() : nome;
}

TipoCampo tipo(Formato formato)
{
    // Dates with and without a time are filtered alike. Text leaves the switch and gets the type
    // returned below it.
    switch (formato) {
    case Formato::Numero: return TipoCampo::Numero;
    case Formato::Euro: return TipoCampo::Euro;
    case Formato::Data:
    case Formato::DataOra: return TipoCampo::Data;
    case Formato::Spunta: return TipoCampo::Logico;
    case Formato::Testo: break;
    }
    return TipoCampo::Testo;
}

} // namespace

std::vector<ColonnaGriglia> GrigliaAlbo::colonne(const Sessione &sessione, const RicercaAlbo &ricerca,
                                                 const Opzioni &opzioni)
{
    // The tick column is put in by hand, so it is there whatever columns the search returns.
    QSet<QString> presenti{u"flSelezione"_s};
    for (const RicercaAlbo::Colonna &colonna : ricerca.colonne(sessione))
        presenti << colonna.nome;
    // The setting holds the key of the field used for mobile numbers, and the matching column gets
    // that title in place of its own.
    const QString cellulare = sessione.impostazioni(Impostazioni::Cellulare);

    std::vector<ColonnaGriglia> colonne;
    for (const Descrizione &descrizione : tabella) {
        const bool altroRecapito = descrizione.chiave.startsWith(u"AR_");
        // The address columns follow the option alone, as the search's own column list is not
        // asked about them. All others must be in the result.
        if (altroRecapito ? !opzioni.altroRecapito : !presenti.contains(descrizione.chiave))
            continue;
        // The width is worked out in whole numbers and rounded down: 13 * 5 / 4 gives 16.
        ColonnaGriglia colonna{descrizione.chiave,
                               descrizione.chiave == cellulare ? u"Cellulare"_s : descrizione.titolo,
                               descrizione.larghezza * 5 / 4, // most of the register is in capitals
                               descrizione.formato,
                               nascosta(sessione, ricerca, descrizione),
                               bool(descrizione.aspetto & Centrata),
                               valori(sessione, descrizione.chiave)};
        if (colonna.chiave == u"flSelezione") // holds only the ticks
            colonna.aspetto = [](const Record &, Cella &) {};
        if (descrizione.aspetto & Collegamento)
            colonna.aspetto = [](const Record &, Cella &cella) { cella.colore = QColor(0x1F, 0x6F, 0xB2); };
        // A column has a single aspetto, so this would replace one set above. The name column has
        // none, as it is neither the tick column nor a link.
        if (opzioni.foto && colonna.chiave == u"cognome_nome")
            colonna.aspetto = [&sessione](const Record &riga, Cella &cella) {
                // A member without a picture keeps the plain name.
                if (const QString foto = Foto::percorso(sessione, u"C", riga.intero(u"cd_matr")); !foto.isEmpty())
                    cella.immagine = Foto::ridotta(foto, {larghezzaFoto, GrigliaAlbo::altezzaFoto});
            };
        if (opzioni.anzianita && colonna.chiave == u"dt_anzianita")
            colonna.aspetto = [coerente = controlloAnzianita(sessione, ricerca.elencoSpeciale)](const Record &riga,
                                                                                                Cella &cella) {
                // The icon marks the date itself, even on a row whose colour already tells of a
                // suspension or cancellation.
                if (!coerente(riga))
                    cella.immagine = QApplication::style()->standardIcon(QStyle::SP_MessageBoxCritical).pixmap(16);
            };
        colonne.push_back(std::move(colonna));
    }
    // Has to wait for the loop, since it sets the cell functions of columns already in the vector.
    // The two groups below bring columns of their own and go at the end, self-certification before
    // elections.
    if (opzioni.altroRecapito)
        ColonneAggiunte::altroRecapito(sessione.db, colonne);
    if (opzioni.autocertificazione > 0)
        std::ranges::move(ColonneAggiunte::autocertificazione(sessione.db, opzioni.autocertificazione),
                          std::back_inserter(colonne));
    if (opzioni.elezioni)
        std::ranges::move(ColonneAggiunte::elezioni(sessione.db), std::back_inserter(colonne));
    return colonne;
}

// Call it after the rows are loaded, as it looks at the values in the model. It only shows columns
// and hides none, so one revealed for an earlier result isn't hidden again here.
void GrigliaAlbo::mostraColonneUsate(const Sessione &sessione, Griglia &griglia, const Opzioni &opzioni)
{
    for (const QString &chiave : soloSeUsate) {
        if (griglia.modello()->haValori(chiave))
            griglia.mostraColonna(chiave, true);
    }
    if (opzioni.autocertificazione > 0) {
        // Takes the year from the options. It has to be the year given to colonne, since the keys
        // contain it.
        for (const QString &chiave : ColonneAggiunte::noteUsate(sessione.db, opzioni.autocertificazione,
                                                                griglia.modello()->valori(u"cd_matr"_s)))
            griglia.mostraColonna(chiave, true);
    }
}

ModelloGriglia::Colore GrigliaAlbo::colori(const Sessione &sessione, const RicercaAlbo &ricerca, const Opzioni &opzioni)
{
    // Has its own memory of checked members, apart from that of the date column, so with the
    // option on a member can be checked once for each.
    const auto coerente = controlloAnzianita(sessione, ricerca.elencoSpeciale);
    return [domande = ricerca.domande(), controlla = opzioni.anzianita, coerente](const Record &riga) {
        const QColor stato = coloreStato(riga, domande);
        // The status colour goes first and spares the check. A suspended member with a wrong date
        // keeps the suspended colour, and yellow is left for rows without a status colour. With
        // the option off, coerente is never called.
        return stato.isValid() || !controlla || coerente(riga) ? stato : incoerente;
    };
}

QString GrigliaAlbo::legenda(const RicercaAlbo &ricerca, const Opzioni &opzioni)
{
    // The background comes as hexadecimal text, for instance #ffc0c0 for sospeso.
    const auto voce = [](const QColor &colore, const QString &testo) {
        return u"<span style=\"background-color: %1\">&nbsp;%2&nbsp;</span>"_s.arg(colore.name(), testo);
    };
    // Mirrors coloreStato, which gives every row of such a search the same colour, so the other
    // entries would explain nothing.
    if (ricerca.domande())
        return voce(domanda, u"Domanda presentata"_s);
    const QString stati = voce(sospeso, u"Sospeso"_s) + u"&nbsp; "_s + voce(cancellato, u"Cancellato"_s);
    // The yellow entry depends on the same option as the yellow rows.
    return opzioni.anzianita ? stati + u"&nbsp; "_s + voce(incoerente, u"Anzianità non congruente"_s) : stati;
}

claCampi GrigliaAlbo::campi(const Sessione &sessione, const RicercaAlbo &ricerca, const Griglia &griglia)
{
    // The expression behind each column name, which a filter needs in place of the name.
    QHash<QString, QString> espressioni;
    for (const RicercaAlbo::Colonna &colonna : ricerca.colonne(sessione))
        espressioni.insert(colonna.nome, colonna.espressione);
    QSet<QString> esclusi;
    for (const Descrizione &descrizione : tabella) {
        if (descrizione.aspetto & SenzaFiltro)
            esclusi << descrizione.chiave;
    }

    claCampi campi;
    // Goes through the columns of the grid and not the table, so the fields come in the model's
    // order and only for columns that the grid really has.
    const auto &colonne = griglia.modello()->colonne();
    for (int i = 0; i < int(colonne.size()); ++i) {
        const ColonnaGriglia &colonna = colonne[size_t(i)];
        // A column without an expression in the search can't be filtered.
        if (esclusi.contains(colonna.chiave) || !espressioni.contains(colonna.chiave))
            continue;
        // Visibility is taken from the grid as it is now, so columns shown by mostraColonneUsate
        // count as visible if it ran before.
        claCampo campo{colonna.chiave, espressioni[colonna.chiave], nomeCampo(colonna), tipo(colonna.formato),
                       !griglia.isColumnHidden(i)};
        // With the section's letter the number is a text.
        if (colonna.chiave == u"NrIscrizione" && !campo.Nome.contains(u"CAST("))
            campo.tipo = TipoCampo::Testo;
        // The index in the model doesn't change when the user drags a column, but the visual index
        // does. If the third column is dragged to the front, i is still 2 and the position is 0.
        campo.VisiblePosition = griglia.horizontalHeader()->visualIndex(i);
        campo.ValueList = colonna.valori;
        campi.push_back(std::move(campo));
    }
    return campi;
}

// Brings the positions up to date after columns were moved, without building the fields again.
// Visibility and the rest of each field stay as they were.
void GrigliaAlbo::aggiornaPosizioni(claCampi &campi, const Griglia &griglia)
{
    for (claCampo &campo : campi) {
        // A field whose column is not in this grid gives a negative index and keeps its old
        // position.
        if (const int colonna = griglia.modello()->colonna(campo.Key); colonna >= 0)
            campo.VisiblePosition = griglia.horizontalHeader()->visualIndex(colonna);
    }
}
