/*
 * Provides three windows for keeping address tables, all made from the one template Destinatari.
 * What differs between them is described by a Rubrica, which istituti, casellari or comuni returns
 * and which is the template's argument. The window turns that description into the rules of a
 * MascheraElenco, which runs the list and calls back adatta and controlla for the points that the
 * rules cannot express. The objects at the end enter each window in the catalogue under its own
 * name.
 */
#include "core/list_editor.h"

// The addresses of the bodies that get the notices: institutes, criminal-record offices, municipalities.
namespace {

// What sets one address table apart from the others. The column of chiave does triple duty: it is
// the first entry of the form, the order of the list and the value that must be unique.
struct Rubrica
{
    QString titolo;
    QString tabella;
    QString griglia;
    VoceTabella chiave;
    std::vector<Obbligatorio> obbligatori;
    std::vector<ColonnaGriglia> colonne;
    QString duplicato;
    QString domandaElimina;
};

const Obbligatorio indirizzo{u"indirizzo"_s, u"Inserire l'indirizzo."_s, Icona::Nessuna};
const Obbligatorio cap{u"cap"_s, u"Inserire il Cap."_s, Icona::Nessuna};

// Adds the five contact columns behind the table's own ones, so that these come first in the grid.
// The list is taken by value, and the caller's is not changed. The two captions are parameters
// because the institutes write them in capitals.
std::vector<ColonnaGriglia> conRecapito(std::vector<ColonnaGriglia> colonne, const QString &fax = u"Fax"_s,
                                        const QString &email = u"Email"_s)
{
    colonne.insert(colonne.end(), {{u"indirizzo"_s, u"Indirizzo"_s, 26},
                                   {u"cap"_s, u"CAP"_s, 7},
                                   {u"fax"_s, fax, 12},
                                   {u"email"_s, email, 20},
                                   {u"pec"_s, u"PEC"_s, 26}});
    return colonne;
}

// The only one of the three tables with a city of its own, which is required here and gets an
// extra entry in voci.
Rubrica istituti()
{
    return {u"Istituti"_s,
            u"istituti"_s,
            u"grdIstituti"_s,
            {.colonna = u"istituto"_s, .etichetta = u"Istituto"_s, .nome = u"s_mskIstituto"_s, .maiuscole = true},
            {{u"istituto"_s, u"Inserire l'istituto."_s, Icona::Nessuna},
             indirizzo,
             cap,
             {u"citta"_s, u"Inserire la Città."_s, Icona::Nessuna}},
            conRecapito({{u"istituto"_s, u"Istituto"_s, 28}, {u"ca"_s, u"c.a."_s, 14}, {u"citta"_s, u"Città"_s, 14}},
                        u"FAX"_s, u"EMAIL"_s),
            u"L'istituto è già presente in archivio!"_s,
            u"Cancellare l'istituto selezionato ?"_s};
}

// The court is picked from a list. The UNION adds the courts already recorded in
// casellari_giudiziali, so that one which the first query leaves out can still be shown, and it
// drops the names found in both.
Rubrica casellari()
{
    return {u"Casellari Giudiziali"_s,
            u"casellari_giudiziali"_s,
            u"grdCasellari"_s,
            {.colonna = u"tribunale"_s,
             .etichetta = u"Tribunale"_s,
             .nome = u"f_cmbTribunale"_s,
             .chiave = true,
             .lista = u"SELECT ds_tribunale FROM tribunale WHERE codice_trib > 0 AND NOT fl_sez_distaccata "
                      "UNION SELECT tribunale FROM casellari_giudiziali ORDER BY 1"_s},
            {{u"tribunale"_s, u"Inserire il tribunale."_s, Icona::Nessuna}, indirizzo, cap},
            conRecapito({{u"tribunale"_s, u"Tribunale"_s, 20}, {u"ca"_s, u"c.a."_s, 22}}),
            u"Il tribunale è già presente in archivio !"_s,
            u"Cancellare il tribunale selezionato ?"_s};
}

// Here the contact "ca" is required, unlike in the other two tables, though the grid has no column
// for it.
Rubrica comuni()
{
    return {u"Comuni"_s,
            u"comuni"_s,
            u"grdComuni"_s,
            {.colonna = u"comune"_s, .etichetta = u"Comune"_s, .nome = u"s_mskComune"_s, .maiuscole = true},
            {indirizzo,
             cap,
             {u"comune"_s, u"Inserire la Città."_s, Icona::Nessuna},
             {u"ca"_s, u"Inserire l'ufficio o la persona di riferimento"_s, Icona::Nessuna}},
            conRecapito({{u"comune"_s, u"Comune"_s, 26}}),
            u"Il comune è già presente in archivio !"_s,
            u"Cancellare il comune selezionato ?"_s};
}

// The argument is a function, so each description yields a class of its own and the catalogue can
// hold the three separately.
template<Rubrica (*quale)()> class Destinatari : public Finestra
{
public:
    Destinatari(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : Finestra(sessione, apertura, padre), m_righe(this, regole())
    {
        setWindowTitle(m_rubrica.titolo + u" per le notifiche dell'autocertificazione"_s);
        disponi(this, m_righe.tutto());
        m_righe.avvia();
    }

private:
    bool eIstituti() const { return m_rubrica.tabella == u"istituti"; }

    std::vector<VoceTabella> voci() const
    {
        const auto maiuscola = [](const QString &colonna, const QString &etichetta, const QString &nome) {
            return VoceTabella{.colonna = colonna, .etichetta = etichetta, .nome = nome, .maiuscole = true};
        };
        std::vector<VoceTabella> tutte{
            m_rubrica.chiave,
            maiuscola(u"indirizzo"_s, u"Indirizzo"_s, u"s_mskIndirizzo"_s),
            {.colonna = u"cap"_s, .etichetta = u"Cap"_s, .nome = u"s_mskCap"_s, .forma = u"\\d*"_s},
            maiuscola(u"ca"_s, u"c.a."_s, u"s_mskCA"_s),
            {u"email"_s, u"Email"_s, u"a_mskEmail"_s},
            maiuscola(u"fax"_s, u"Fax"_s, u"a_mskFax"_s),
            {u"pec"_s, u"Pec"_s, u"a_mskPec"_s}};
        // The city goes to position 3, behind the key (0), indirizzo (1) and cap (2) and before
        // ca. An entry added ahead of it in the list above would call for another offset.
        if (eIstituti())
            tutte.insert(tutte.begin() + 3, maiuscola(u"citta"_s, u"Città"_s, u"s_mskCitta"_s));
        return tutte;
    }

    MascheraElenco::Regole regole()
    {
        Comandi comandi;
        // For this one client code the institutes get empty commands for changing and deleting;
        // the other two tables keep theirs.
        if (eIstituti() && sessione().collegio.codiceCliente == u"QZA-01")
            comandi.modifica = comandi.elimina = {};
        // The tables need not all have an id column, so the schema is asked first and the name
        // stays empty where there is none.
        return {.area = Area::Libera,
                .tabella = {.nome = m_rubrica.tabella,
                            .ordine = m_rubrica.chiave.colonna,
                            .numero = db().esisteColonna(m_rubrica.tabella, u"id"_s) ? u"id"_s : QString(),
                            .unici = {m_rubrica.chiave.colonna},
                            .duplicato = m_rubrica.duplicato,
                            .inUso = u"L'istituto è utilizzato nella gestione\nallegati dell'autocertificazione !"_s},
                .voci = voci(),
                .obbligatori = m_rubrica.obbligatori,
                .senzaVirgolette = true,
                .griglia = m_rubrica.griglia,
                .colonne = m_rubrica.colonne,
                .comandi = comandi,
                .domandaElimina = m_rubrica.domandaElimina,
                .adatta = [this] { adatta(); },
                .controlla = [this] { controlla(); }};
    }

    // Only a new institute gets these at once.
    void adatta()
    {
        // While a new municipality or court office is being entered the three fields are disabled;
        // once the row exists they can be filled in.
        for (const QString &colonna : {u"email"_s, u"fax"_s, u"pec"_s})
            m_righe.campi().campo(colonna)->widget()->setEnabled(eIstituti() || !m_righe.inserisce());
    }

    void controlla()
    {
        esigi(!m_righe.campi().valore(u"ca"_s).toString().contains(u'"'),
              u"Il campo non può contenere il carattere \"."_s, u"ca"_s);
        // A name missing from italia_comuni is a question and not a refusal: the user may keep
        // what he typed. The other two tables skip this test.
        if (m_rubrica.tabella == u"comuni"
            && !db().esiste(u"SELECT 1 FROM italia_comuni WHERE comune = ?"_s, m_righe.campi().valore(u"comune"_s)))
            proseguiSe(dialogo().conferma(u"Comune non trovato in elenco !\nPremere Sì per lasciare quello immesso."_s),
                       u"comune"_s);
    }

    // Must stay declared above m_righe. Members are built in the order of declaration, and regole,
    // which supplies the rules for m_righe, already reads this one.
    const Rubrica m_rubrica = quale();
    MascheraElenco m_righe;
};

const Catalogo::Voce<Destinatari<istituti>> voceIstituti(u"frmIstitutiAutocert", Area::Libera);
const Catalogo::Voce<Destinatari<casellari>> voceCasellari(u"frmCasellGiudizAutocert", Area::Libera);
const Catalogo::Voce<Destinatari<comuni>> voceComuni(u"frmComuniAutocert", Area::Libera);

} // namespace
