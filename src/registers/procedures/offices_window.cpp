/*
 * Describes to MascheraElenco a form with the offices of one member: fields, columns, query and
 * commands. Entering and deleting go to Cariche, because the member's record and the signers must
 * follow the event rows. The command for changing a row is left empty.
 */
#include "core/list_editor.h"
#include "registers/procedures/offices.h"
#include "registers/procedures/procedure_fields.h"

// The council offices of a member.
class frmcaric : public Finestra
{
public:
    frmcaric(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regole();
    qint64 assegna(const QVariantMap &valori);

    MascheraElenco m_cariche;
};

static const Catalogo::Voce<frmcaric> voce(u"frmcaric", Area::AlboPratiche);

static const QString dataErrata = u"La data digitata non e' corretta !"_s;

// regole() runs while m_cariche is still being built, so it may use the session and the opening,
// which the base class already holds, but not m_cariche. The functions it returns may use the
// whole window, since they hold on to it for later calls.
frmcaric::frmcaric(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_cariche(this, regole())
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(u"Gestione Cariche"_s);
    for (Campo *campo : m_cariche.campi().tutti())
        campo->seErrato(dataErrata);
    disponi(this, Colonna{intestazioneMembro(sessione, apertura.cdMatr), m_cariche.tutto()});
    m_cariche.avvia();
}

MascheraElenco::Regole frmcaric::regole()
{
    // The query's function takes this number by value, because it is called after regole() has
    // returned and its local variables are gone.
    const int cdMatr = apertura().cdMatr;
    return {
        .area = Area::AlboPratiche,
        .tabella = {.nome = u"status_ragioniere"_s, .proprietario = {{u"cd_matr"_s, cdMatr}}},
        .voci = {{.colonna = u"cd_tip_evento"_s,
                  .etichetta = u"Ca&rica"_s,
                  .nome = u"carica"_s,
                  .obbligatoria = QString(),
                  .lista = u"SELECT ds_tip_evento, cd_tip_evento FROM tb_cariche ORDER BY ds_tip_evento"_s},
                 {.colonna = u"dt_evento"_s, .etichetta = u"&Dal"_s, .nome = u"dal"_s},
                 {.colonna = u"dt_dec_canc"_s, .etichetta = u"A&l"_s, .nome = u"al"_s}},
        .obbligatori = {{u"dal"_s, dataErrata}},
        .colonne = {{u"ds_tip_evento"_s, u"Carica"_s, 32},
                    {u"dt_evento"_s, u"Dal"_s, 12, Formato::Data},
                    {u"dt_dec_canc"_s, u"Al"_s, 12, Formato::Data}},
        .elenco =
            [cdMatr] {
                return Condizione{Cariche::elenco, {cdMatr}};
            },
        .comandi = {.modifica = {},
                    .elimina = {u"cancella"_s, u"Ca&ncella"_s},
                    .conferma = {u"conferma"_s, u"&Conferma"_s},
                    .uscita = {u"esci"_s, u"&Uscita"_s}},
        .eseguita = u"Operazione correttamente eseguita"_s,
        .eliminata = u"Operazione correttamente eseguita"_s,
        .salva = [this](const QVariantMap &valori) { return assegna(valori); },
        .elimina = [this](const Record &carica) { Cariche::elimina(sessione(), carica); },
    };
}

qint64 frmcaric::assegna(const QVariantMap &valori)
{
    const QDate dal = valori[u"dt_evento"_s].toDate();
    const QDate al = valori[u"dt_dec_canc"_s].toDate();
    // An empty end gives an invalid date and means an office without end. A term of one day, with
    // both dates equal, is allowed. An earlier end has to be refused here, because the code behind
    // Cariche reads such a row as an office that was not held.
    esigi(!al.isValid() || al >= dal, dataErrata, u"al"_s);
    return Cariche::assegna(sessione(), apertura().cdMatr, valori[u"cd_tip_evento"_s].toString(), dal, al);
}
