/*
 * Keeps the record of stamps and signature devices given to one member or handed back by him.
 * regole describes the table, the grid and the commands to a MascheraElenco, which does the
 * editing; the constructor binds the input fields to the table's columns and then starts it. The
 * grid's rows come from Timbri::elenco, limited to the member's key.
 */
#include "core/list_editor.h"
#include "registers/certificates/certificates.h"
#include "registers/certificates/stamps.h"
#include "ui/yes_no_column.h"

// What one member has been given and has handed back. Rows are added and deleted, never changed. Opened with his key.
class frmsigillo : public Finestra
{
public:
    frmsigillo(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regole();
    Elemento specie();

    MascheraElenco m_righe;
    // Filled by specie while the window is laid out; the click handlers go through it to keep the
    // boxes exclusive.
    QList<CampoSpunta *> m_specie;
};

static const Catalogo::Voce<frmsigillo> voce(u"frmsigillo", Area::Albo);

// regole runs while m_righe is being built and m_specie doesn't exist yet, so it may use the base
// class, such as apertura(), but neither of these two members.
frmsigillo::frmsigillo(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_righe(this, regole())
{
    setWindowTitle(u"Timbri consegnati %1: %2"_s.arg(
        sessione.edizione.al() + sessione.edizione.professione.toLower(),
        Certificati::leggi(sessione, false, apertura.cdMatr, apertura.elencoSpeciale).nominativo));
    CampiTabella &campi = m_righe.campi();
    auto *data = campi.crea<CampoData>(u"dt_sigillo"_s, u"data_sigillo"_s);
    data->seErrato(u"Data non corretta!"_s);
    // The values are those of fl_consegnato, which the queries on the stamps test: 1 for given, 0
    // for handed back. A new row starts as given.
    auto *verso = new CampoOpzioni({{u"Consegnato"_s, u"1"_s}, {u"Restituito"_s, u"0"_s}}, u"1"_s, Qt::Horizontal);
    const Colonna contenuto{
        m_righe.elenco(),
        Gruppo{u"Gestione Timbri",
               Modulo{{u"in &data", Fila{data, campi.usa(u"fl_consegnato"_s, verso, u"opzione"_s), Spazio{}}},
                      {u"", specie()},
                      {u"No&te", campi.usa(u"note"_s, new CampoTesto, u"txtNote"_s)}}},
        m_righe.pulsanti(),
    };
    disponi(this, contenuto);
    // Started last, when the fields have been bound to their columns and the window is laid out.
    m_righe.avvia();
}

MascheraElenco::Regole frmsigillo::regole()
{
    // The owner's key ties the rows to this member. The command for changing is left empty, so a
    // wrong row is deleted and entered again. descrizione is no input field: the query of
    // Timbri::elenco composes it for the grid.
    return {
        .area = Area::Albo,
        .tabella = {.nome = u"tb_sigilli"_s,
                    .proprietario = {{u"cd_matr"_s, apertura().cdMatr}},
                    .numero = u"Progressivo"_s,
                    .senzaBuchi = true},
        .obbligatori = {{u"dt_sigillo"_s, u"Data non corretta!"_s}},
        .griglia = u"Grid1"_s,
        .colonne = {{u"Progressivo"_s, u"Pr."_s, 5, Formato::Numero},
                    {u"dt_sigillo"_s, u"Data"_s, 12, Formato::Data},
                    colonnaSiNo(u"legge818"_s, u"Legge 818"_s),
                    colonnaSiNo(u"firma_digitale"_s, u"Firma DGT"_s),
                    colonnaSiNo(u"firma_digitale_CNS"_s, u"Firma CSN"_s),
                    {u"descrizione"_s, u"Descrizione"_s, 32},
                    {u"note"_s, u"Note"_s, 32}},
        .elenco = [this] { return Timbri::elenco(sessione(), apertura().cdMatr); },
        .comandi = {.inserisci = {u"cmimposta"_s, u"&Imposta"_s},
                    .modifica = {},
                    .elimina = {u"cmdcancella"_s, u"Ca&ncella"_s},
                    .conferma = {u"cmdconferma"_s, u"&Conferma"_s},
                    .uscita = {u"cmdesci"_s, u"&Uscita"_s}},
        .eseguita = u"Operazione correttamente eseguita!"_s,
        .eliminata = u"Operazione correttamente eseguita!"_s,
        .titoloElimina = u"Attenzione!"_s,
    };
}

// At most one of them; none is the ordinary stamp.
Elemento frmsigillo::specie()
{
    const auto casella = [this](const QString &colonna, const QString &nome, const QString &testo) {
        CampoSpunta *nuova = m_righe.campi().usa(colonna, new CampoSpunta(testo), nome);
        // clicked comes only from the user, while setChecked emits toggled; with toggled, clearing
        // the other boxes would call this handler again.
        quando(nuova, &QCheckBox::clicked, [this, nuova] {
            // Ticking one box clears the other two; clearing a ticked one leaves none, which
            // stands for the ordinary stamp. The list is read at the click, so even the first box,
            // connected while the list was empty, finds all three.
            for (CampoSpunta *altra : m_specie)
                altra->setChecked(altra == nuova && nuova->isChecked());
        });
        m_specie << nuova;
        return nuova;
    };
    return Fila{casella(u"legge818"_s, u"chkLegge818"_s, u"Timbro Legge 818"_s),
                casella(u"firma_digitale"_s, u"chkFirmaDigitale"_s, u"Firma Digitale"_s),
                casella(u"firma_digitale_CNS"_s, u"chkFirmaDigitaleCNS"_s, u"Firma Digitale CNS"_s), Spazio{}};
}
