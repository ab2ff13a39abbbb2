/*
 * Copies to the service the code tables that members' data refer to: titles of study, occupations
 * and specific activities. SincronizzaTabelle picks the tables by the options. Titles are compared
 * whole and updated or inserted, while for the other two completa adds the missing keys below a
 * parent row that rigaPadre must find first.
 */
#include "exchange/online/link/declared_keys.h"
#include "exchange/online/publish/declared.h"
#include "exchange/online/publish/pass.h"

namespace Sorvane {

namespace {

// completa cuts longer texts to their first 255 characters.
constexpr int lunghezzaTesto = 255; // of RigaComboDisplayText

// The values as text in column order, so that rows from two databases can be compared; NULL and
// empty text come out equal.
QStringList testi(const Record &riga)
{
    QStringList testi;
    for (const QVariant &valore : riga.valori())
        testi << valore.toString();
    return testi;
}

void pubblicaTitoli(Giro &giro)
{
    // By code. The queries here and below must list the same columns in the same order, since
    // testi compares by position.
    QHash<QString, QStringList> presenti;
    for (const Record &titolo :
         giro.cnn.tutte(u"SELECT cd_titolo, ds_titolo, tipo_studio, LivelloIstat, "
                        "codice_classe, ds_specializzazione FROM LC_TitoloStudio WHERE CodCliente = ?"_s,
                        giro.CodCliente))
        presenti.insert(titolo.testo(0), testi(titolo));
    // Limited to titles that occur in titolo_studio_rag.
    for (const Record &titolo :
         giro.db.tutte(u"SELECT cd_titolo, ds_titolo, tipo_studio, LivelloIstat, codice_classe, ds_specializzazione "
                       "FROM titolo_studio WHERE cd_titolo IN (SELECT cd_titolo FROM titolo_studio_rag)"_s)) {
        // A code that the service lacks yields an empty list, which differs from the six texts of
        // a local row, so it goes on to be written.
        if (presenti.value(titolo.testo(0)) == testi(titolo))
            continue;
        giro.tenta(titolo.testo(1), [&] {
            Valori valori = valoriDi(titolo);
            const Condizione suo{u"CodCliente = ? AND cd_titolo = ?"_s, {giro.CodCliente, titolo.valore(u"cd_titolo")}};
            // Tries the update first; no row touched means that the title is new and has to be
            // inserted.
            if (giro.cnn.aggiorna(u"LC_TitoloStudio"_s, con(valori, firmaModifica(giro.sessione)), suo) > 0)
                return;
            valori.insert(u"CodCliente"_s, giro.CodCliente);
            giro.cnn.inserisci(u"LC_TitoloStudio"_s, con(valori, firmaInserimento(giro.sessione)));
        });
    }
}

// The row that defines a list is the service's to make.
int rigaPadre(Giro &giro, const QString &TipoCombo, const QString &nome)
{
    // The parent is the row of this TipoCombo with flgDefinizioneCombo set; the entries that
    // completa adds carry its id.
    const QVariant padre = giro.cnn.valore(
        u"SELECT IDRigaCombo FROM LC_AltriDati WHERE CodCliente = ? AND TipoCombo = ? AND flgDefinizioneCombo <> 0"_s,
        giro.CodCliente, TipoCombo);
    esigi(!padre.isNull(),
          u"Attenzione, definizione della riga padre per la tabella LC_AltriDati sulla combo %1 non inserita!"_s.arg(
              nome));
    return padre.toInt();
}

// Rows are only ever added: members' choices point at them.
void completa(Giro &giro, const QString &TipoCombo, int padre, const std::vector<VoceDichiarata> &voci)
{
    // Keys are kept in the form of comeSulServer, so that a difference in case or final blanks
    // does not add a second row.
    QSet<QString> presenti;
    for (const Riga &riga : giro.cnn.righe(
             u"SELECT KeyKestrova FROM LC_AltriDati WHERE CodCliente = ? AND TipoCombo = ? AND IdRigaComboPadre = ?"_s,
             giro.CodCliente, TipoCombo, padre))
        presenti << comeSulServer(riga.testo(0));
    std::vector<Valori> nuove;
    for (const VoceDichiarata &voce : voci) {
        // The key alone decides: an entry that is already there keeps its text, even where the
        // local one differs.
        if (voce.chiave.isEmpty() || presenti.contains(comeSulServer(voce.chiave)))
            continue;
        // Noted at once, so that local twins count too: of "Perito" and then "perito " the first
        // is added and the second skipped.
        presenti << comeSulServer(voce.chiave);
        nuove.push_back({{u"KeyKestrova"_s, voce.chiave},
                         {u"RigaComboValue"_s, voce.chiave},
                         {u"RigaComboDisplayText"_s, voce.testo.toString().left(lunghezzaTesto)}});
    }
    const Valori comuni{{u"CodCliente"_s, giro.CodCliente},
                        {u"TipoCombo"_s, TipoCombo},
                        {u"flgDefinizioneCombo"_s, false},
                        {u"IdRigaComboPadre"_s, padre}};
    for (const Valori &nuova : nuove) {
        // One tenta for each row, with the shown text as its label.
        giro.tenta(nuova[u"RigaComboDisplayText"_s].toString(), [&] {
            giro.cnn.inserisci(u"LC_AltriDati"_s, con(con(nuova, comuni), firmaInserimento(giro.sessione)));
        });
    }
}

} // namespace

void SincronizzaTabelle(Giro &giro)
{
    const Opzioni &opzioni = giro.opzioni;
    giro.spettatore.esportazione(u"Sincronizzazione tabelle ..."_s);
    if (opzioni.FlTitoloDiStudio)
        pubblicaTitoli(giro);
    if (opzioni.FlOccupazione || opzioni.FlOccupazioneAgg) {
        // Looked up before the edition is checked, so a missing definition is what gets reported
        // first.
        const int padre = rigaPadre(giro, comboOccupazioni, u"occupazioni"_s);
        esigi(!giro.sessione.edizione.e({u"LUMERADO", u"DORVALIS"}),
              u"Attenzione: tabella occupazioni non previste per la categoria professionale!"_s);
        completa(giro, comboOccupazioni, padre, occupazioni(giro.sessione));
    }
    if (opzioni.FlAttivitaSpecifiche || opzioni.FlAttivitaSpecificheAgg) {
        const int padre = rigaPadre(giro, comboAttivita, u"'attività specifiche'"_s);
        // The type found by VerificaTipoAttivita matters to attivita in one edition; the others
        // ignore it.
        completa(giro, comboAttivita, padre, attivita(giro.sessione, VerificaTipoAttivita(giro.sessione, opzioni)));
    }
}

} // namespace Sorvane
