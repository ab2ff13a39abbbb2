/*
 * Defines the window that maintains the list of disciplinary procedure types. A rule set built
 * from the session names the table, its unique description, the entry field, the grid columns and
 * the messages, and the inherited window is constructed from it. The settings decide whether a
 * second field and column, for the code, join that set.
 */
#include "core/list_editor.h"
#include "core/setting_names.h"

namespace {

// The code serves only where suspensions name the type of their procedure.
bool conCodice(const Sessione &sessione)
{
    // Both tests must hold: the disciplinary setting is on, and the note read under its name
    // contains the given word.
    return sessione.impostazioni(Impostazioni::Disciplinare)
           && sessione.impostazioni(Nota{Impostazioni::Disciplinare.nome}).contains(u"TipoDisciplinareSO");
}

MascheraElenco::Regole regole(const Sessione &sessione)
{
    MascheraElenco::Regole tipi{
        .area = Area::Disciplinare,
        .tabella = {.nome = u"tb_tipi_disciplinare"_s,
                    .unici = {u"ds_disciplinare"_s},
                    .duplicato = u"Il tipo è già presente in archivio!"_s,
                    .inUso = u"Non è possibile cancellare il tipo specificato!\n"
                             "Il tipo è utilizzato in uno o più procedimenti."_s},
        .voci = {{u"ds_disciplinare"_s, u"Tipo di Procedura Disciplinare"_s, u"s_mskTipo"_s,
                  u"Inserire la descrizione del tipo di procedura"_s}},
        .senzaVirgolette = true,
        .griglia = u"grdTipo"_s,
        .colonne = {{u"ds_disciplinare"_s, u"Procedura Disciplinare"_s, 50}},
        .domandaElimina = u"Cancellare il tipo selezionato ?"_s,
    };
    if (conCodice(sessione)) {
        // Field and column are added together, so a code shown in the grid can also be edited.
        tipi.voci.push_back({u"cd_tipo_disciplinare"_s, u"Codice per Sosp."_s, u"f_mskCodice"_s});
        tipi.colonne.push_back({u"cd_tipo_disciplinare"_s, u"Codice"_s, 12});
    }
    return tipi;
}

} // namespace

class frmGestTipiDisciplinare : public FinestraTabella
{
public:
    frmGestTipiDisciplinare(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraTabella(sessione, apertura, padre, u"Tipi di Procedure Disciplinari"_s, regole(sessione))
    {
        // The field exists only when regole added it, so the lookup may find nothing. The name
        // must stay the same in both places.
        if (auto *codice = findChild<QWidget *>(u"f_mskCodice"_s))
            codice->setToolTip(u"Inserire il codice"_s);
    }
};

static const Catalogo::Voce<frmGestTipiDisciplinare> voce(u"frmGestTipiDisciplinare", Area::Disciplinare);
