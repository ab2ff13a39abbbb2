#include "core/list_editor.h"
#include "ui/yes_no_column.h"

namespace {

MascheraElenco::Regole oggetti()
{
    return {.area = Area::Protocollo,
            .tabella = {.nome = u"prot_note"_s,
                        .filtro = u"id_note >= 0"_s,
                        .ordine = u"ds_note"_s,
                        .numero = u"id_note"_s,
                        .unici = {u"ds_note"_s},
                        .duplicato = u"L'oggetto è già presente in archivio !"_s},
            .voci = {{u"ds_note"_s, u"Oggetto"_s, u"so_txtNote"_s, u"Inserire l'oggetto."_s}},
            .senzaVirgolette = true,
            .colonne = {{u"ds_note"_s, u"Oggetti"_s, 70}},
            .domandaElimina = u"Cancellare l'oggetto selezionato?"_s};
}

MascheraElenco::Regole mezzi()
{
    return {.area = Area::Protocollo,
            .tabella = {.nome = u"mezzi_spedizione"_s,
                        .ordine = u"descr"_s,
                        .numero = u"id"_s,
                        .unici = {u"descr"_s},
                        .duplicato = u"Il mezzo di spedizione è già presente in archivio !"_s,
                        .inUso = u"Il mezzo di spedizione è utilizzato nei protocolli !"_s},
            .voci = {{u"descr"_s, u"Spedizione"_s, u"so_mskSpedizione"_s, u"Inserire il contenuto."_s},
                     {u"fl_chiuso"_s, u"Cessato"_s, u"sf_chkChiuso"_s}},
            .senzaVirgolette = true,
            .colonne = {{u"descr"_s, u"Mezzo di spedizione"_s, 50}, colonnaSiNo(u"fl_chiuso"_s, u"Cessato"_s)},
            .domandaElimina = u"Cancellare il mezzo di spedizione selezionato ?"_s};
}

MascheraElenco::Regole argomentiDelibere()
{
    return {.area = Area::Delibere,
            .tabella = {.nome = u"delib_contenuti"_s,
                        .ordine = u"descr"_s,
                        .numero = u"id"_s,
                        .unici = {u"descr"_s},
                        .duplicato = u"Il contenuto è già presente in archivio !"_s,
                        .inUso = u"L'argomento è utilizzato nelle delibere !"_s},
            .voci = {{u"descr"_s, u"Argomento"_s, u"so_mskContenuto"_s, u"Inserire il contenuto."_s}},
            .senzaVirgolette = true,
            .griglia = u"grdContenuti"_s,
            .domandaElimina = u"Cancellare il contenuto selezionato ?"_s};
}

} // namespace

// Ready-made subjects for entries.
class frmProtNote : public FinestraTabella
{
public:
    frmProtNote(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraTabella(sessione, apertura, padre, u"Annotazioni di protocollo"_s, oggetti())
    {
    }
};

// The ways a document travels.
class frmMezziSpedizione : public FinestraTabella
{
public:
    frmMezziSpedizione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraTabella(sessione, apertura, padre, u"Elenco mezzi di spedizione"_s, mezzi())
    {
    }
};

// The topics of deliberations.
class frmDelibContenuti : public FinestraTabella
{
public:
    frmDelibContenuti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraTabella(sessione, apertura, padre, u"Elenco Argomenti"_s, argomentiDelibere())
    {
    }
};

static const Catalogo::Voce<frmProtNote> voceOggetti(u"frmProtNote", Area::Protocollo);
static const Catalogo::Voce<frmMezziSpedizione> voceMezzi(u"frmMezziSpedizione", Area::Protocollo);
static const Catalogo::Voce<frmDelibContenuti> voceArgomenti(u"frmDelibContenuti", Area::Delibere);
