/*
 * Asks for a year and one of two lists, then for a path, and hands all three to the Legge818
 * export. The year is checked before the file dialog opens, so a wrong one is refused before a
 * path is chosen. After the export it shows the returned count and then the document.
 */
#include "core/window.h"
#include "exchange/exports/law_818.h"
#include "ui/fields.h"
#include "ui/progress.h"

class frmExport818 : public Finestra
{
public:
    frmExport818(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void esporta();

    CampoNumero *m_anno = conNome(u"mskAnno"_s, new CampoNumero);
    CampoOpzioni *m_dati =
        conNome(u"optDati"_s, new CampoOpzioni({{u"Allegato Tecnico &nuovi inserimenti"_s, u"0"_s},
                                                {u"&Tabulato Trasferimenti e Cancellazioni"_s, u"1"_s}}));
};

static const Catalogo::Voce<frmExport818> voce(u"frmExport818", Area::Export);

frmExport818::frmExport818(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Esportazione Allegato Tecnico Legge 818"_s);
    m_anno->setMaxLength(4);
    m_dati->imposta(u"0"_s);
    auto *avvio = pulsante(u"cmdExport"_s, u"&Esporta"_s, [this] { esporta(); });
    const Colonna contenuto{
        Modulo{{u"&Anno di Elaborazione", m_anno}, {u"Elenco", m_dati}},
        Spazio{},
        Pulsanti{{}, {avvio, uscita()}},
    };
    disponi(this, contenuto);
}

void frmExport818::esporta()
{
    using enum Legge818::Elenco;
    // Empty or unreadable text gives 0, which esigiAnno refuses because it lies below 1984.
    const int anno = m_anno->text().toInt();
    Legge818::esigiAnno(anno);
    const auto elenco = m_dati->valore().toInt() == 1 ? Variazioni : NuoviInserimenti;
    const QString percorso =
        dialogo().salvaFile(u"Selezione file ..."_s, elenco == Variazioni ? u"Varia818.txt"_s : u"Legge818.txt"_s,
                            u"File di testo (*.txt)"_s);
    if (percorso.isEmpty())
        return;
    // The lambda ends the life of clessidra before the message appears, and also when the export
    // throws.
    const int anagrafiche = [&] {
        const Clessidra clessidra;
        return Legge818::esporta(sessione(), elenco, anno, percorso);
    }();
    dialogo().mostra(u"Elaborate n.  %1 anagrafiche"_s.arg(anagrafiche));
    dialogo().mostraDocumento(percorso);
}
