/*
 * Describes a list window over lingue_rag and enters it in the catalogue. The member's key from
 * the opening goes into regole(), which returns the table with its owner column, the two mandatory
 * input lists, the grid's columns and the query that fills it. The class adds no behaviour of its
 * own: what sets this window apart reaches FinestraTabella through the constructor.
 */
#include "core/list_editor.h"

namespace {

// The inner joins leave out a row whose language or grade has no entry in the code tables. The
// rowid comes along as riga, because progressivo changes when rows are renumbered.
const QString elenco = u"SELECT lingue_rag.rowid AS riga, progressivo, lingua, grado_conoscenza FROM lingue_rag "
                       "JOIN tb_lingue USING (cd_lingua) JOIN tb_conoscenza_lingue USING (codice_grado) "
                       "WHERE cd_matr = ? ORDER BY progressivo"_s;

MascheraElenco::Regole regole(int cdMatr)
{
    // modifica stays empty: a row can be inserted or deleted here, and a different grade means
    // doing both.
    return {
        .area = Area::Albo,
        .tabella = {.nome = u"lingue_rag"_s,
                    .proprietario = {{u"cd_matr"_s, cdMatr}},
                    .numero = u"progressivo"_s,
                    .senzaBuchi = true},
        .voci = {{.colonna = u"cd_lingua"_s,
                  .etichetta = u"&Lingua Straniera"_s,
                  .nome = u"linguest"_s,
                  .obbligatoria = u"Non è stata inserita la lingua!"_s,
                  .lista = u"SELECT lingua, cd_lingua FROM tb_lingue WHERE cd_lingua <> 0"_s},
                 {.colonna = u"codice_grado"_s,
                  .etichetta = u"&Grado di Conoscenza"_s,
                  .nome = u"grado"_s,
                  .obbligatoria = u"Il grado di conoscenza è obbligatorio!"_s,
                  .lista =
                      u"SELECT grado_conoscenza, codice_grado FROM tb_conoscenza_lingue WHERE codice_grado <> 0"_s}},
        .griglia = u"Grid1"_s,
        .colonne = {{u"progressivo"_s, u"Pr."_s, 5, Formato::Numero},
                    {u"lingua"_s, u"Lingue conosciute"_s, 32},
                    {u"grado_conoscenza"_s, u"Grado di conoscenza"_s, 24}},
        .elenco =
            [cdMatr] {
                // cdMatr is captured by value, since the function outlives the call of regole().
                return Condizione{elenco, {cdMatr}};
            },
        .comandi = {.inserisci = {u"cmdinserisci"_s, u"&Inserisci"_s},
                    .modifica = {},
                    .elimina = {u"cmdcancella"_s, u"Ca&ncella"_s},
                    .conferma = {u"cmdconferma"_s, u"&Conferma"_s},
                    .uscita = {u"cmdesci"_s, u"&Uscita"_s}},
        .eseguita = u"Operazione correttamente eseguita!"_s,
        .eliminata = u"Operazione correttamente eseguita!"_s,
    };
}

} // namespace

// The foreign languages of the member that the record window shows. Opened with his key and a caption.
class lingue : public FinestraTabella
{
public:
    lingue(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : FinestraTabella(sessione, apertura, padre, u"Lingue Conosciute"_s, regole(apertura.cdMatr))
    {
    }
};

static const Catalogo::Voce<lingue> voce(u"lingue", Area::Albo);
