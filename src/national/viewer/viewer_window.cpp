/*
 * Shows what the national register holds under one number and tax code, in two tabs: labels with
 * values, and payments. The constructor does all the reading, the record first, because the
 * payments are asked for with that record. Both lists then take the same way: their rows become a
 * JSON array, and griglia() has SQLite unfold it again, so that rows that lie in no table can
 * still fill a grid through a query.
 */
#include "core/window.h"
#include "national/viewer/record_rows.h"
#include "ui/grid.h"

#include <QJsonArray>
#include <QJsonDocument>

// How the national register holds a member (class C) or a company (A). The opener hands over his registration number
// and, as text, his tax code.
class frmAlboUnicoAna : public Finestra
{
public:
    frmAlboUnicoAna(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Griglia *griglia(const QString &nome, const std::vector<ColonnaGriglia> &colonne, const QJsonArray &righe);
    Griglia *dettaglio(const AlboUnico::Scheda &scheda);
    Griglia *contributi(const std::vector<Record> &versamenti);
};

static const Catalogo::Voce<frmAlboUnicoAna> voce(u"frmAlboUnicoAna", Area::Libera);

frmAlboUnicoAna::frmAlboUnicoAna(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Scheda Anagrafica AlboUnico"_s);
    const clsAlboUnico nazionale(sessione);
    // The last argument tells a company from a member: any class other than "A" is looked up as a
    // member.
    const AlboUnico::Scheda scheda =
        nazionale.LeggiAnagrafica(apertura.testo, apertura.numero, apertura.classe == u"A");
    const std::vector<Record> versamenti = nazionale.contributi(scheda);
    const Schede schede{{u"Dettaglio", dettaglio(scheda)}, {u"Contributi", contributi(versamenti)}};
    conNome(u"TabAU"_s, schede.linguette());
    disponi(this, Colonna{schede, Pulsanti{{}, {uscita()}}});
    resize(sizeHint().width(), 660);
}

// Each row is an array with the values of the columns.
Griglia *frmAlboUnicoAna::griglia(const QString &nome, const std::vector<ColonnaGriglia> &colonne,
                                  const QJsonArray &righe)
{
    // Columns are matched to values by position alone: the first two of the payments give "value
    // ->> 0 AS Anno, value ->> 1 AS CodFlusso". The key goes into the SQL without quotes, so it
    // must be a plain name.
    QStringList campi;
    for (const ColonnaGriglia &colonna : colonne)
        campi << u"value ->> %1 AS %2"_s.arg(campi.size()).arg(colonna.chiave);
    auto *nuova = conNome(nome, new Griglia(colonne));
    // The whole table travels as one parameter. Without rows it is "[]", which json_each turns
    // into no rows, and the grid stays empty.
    nuova->mostra(db(), u"SELECT %1 FROM json_each(?)"_s.arg(campi.join(u", "_s)),
                  QString::fromUtf8(QJsonDocument(righe).toJson()));
    return nuova;
}

Griglia *frmAlboUnicoAna::dettaglio(const AlboUnico::Scheda &scheda)
{
    QJsonArray righe;
    for (const auto &[etichetta, valore] : AlboUnico::righeScheda(db(), scheda))
        righe.append(QJsonArray{etichetta, valore});
    const auto grigia = [](const Record &, Cella &cella) { cella.sfondo = QColor(224, 224, 224); };
    return griglia(u"dbgAnagrafica"_s,
                   {{.chiave = u"Intestazione"_s, .titolo = u"Campo"_s, .larghezza = 24, .aspetto = grigia},
                    {u"Valore"_s, u"Valore"_s, 50}},
                   righe);
}

Griglia *frmAlboUnicoAna::contributi(const std::vector<Record> &versamenti)
{
    QJsonArray righe;
    for (const Record &riga : versamenti) {
        // The values must stand in the order of the columns below. A date is cut to its first ten
        // characters, so "2024-03-15 00:00:00" leaves "2024-03-15"; the amount goes in as whole
        // cents, since JSON knows no Euro.
        righe.append(QJsonArray{riga.intero(u"Anno"), riga.testo(u"CodFlusso"), riga.testo(u"DataVersamento").left(10),
                                riga.testo(u"CodiceCausale"), riga.testo(u"InizioPeriodo"), riga.testo(u"FinePeriodo"),
                                riga.euro(u"ImportoDebito").centesimi()});
    }
    return griglia(u"dbgContributi"_s,
                   {{u"Anno"_s, u"Anno"_s, 6},
                    {u"CodFlusso"_s, u"Flusso F24"_s, 20},
                    {u"DataVersamento"_s, u"Data Versamento"_s, 15, Formato::Data},
                    {u"CodiceCausale"_s, u"Causale"_s, 8},
                    {u"InizioPeriodo"_s, u"Iniz. Periodo"_s, 12},
                    {u"FinePeriodo"_s, u"Fine Periodo"_s, 12},
                    {u"ImportoDebito"_s, u"Imp. Riscosso"_s, 15, Formato::Euro}},
                   righe);
}
