#include "prints/lists/changes_document.h"

#include "letters/engine/letter.h"
#include "letters/engine/letter_templates.h"
#include "platform/documents/mail_merge.h"
#include "platform/values/ansi.h"
#include "platform/values/files.h"
#include "prints/lists/change_card.h"

using namespace Variazioni;

namespace {

// A field or a bookmark that an office has taken out of its template is left out.
DocumentoWord elenco(const Sessione &sessione, const Richiesta &richiesta, const Raccolta &raccolta)
{
    Lettera lettera(sessione, u"varia.doc"_s);
    lettera.impostaDaSQL(u"SELECT ds_citta AS albo, ds_ind AS viaalbo, cd_cap AS capalbo, nr_tl_collegio AS telalbo, "
                         "nr_fax AS faxalbo, cd_piva AS codalbo, ? AS dal, ? AS al, "
                         "printf('%s %s', ds_cognome_pres, ds_nome_pres) AS presidente FROM collegio_provinciale"_s,
                         richiesta.dal, richiesta.al);
    DocumentoWord &documento = lettera.documento();
    for (const auto &[segnalibro, righe] : raccolta.sezioni) {
        if (!righe.isEmpty() && documento.contieneSegnalibro(segnalibro))
            documento.scriviAlSegnalibro(segnalibro, righe.join(u'\n'));
    }
    documento.sproteggi(); // the office completes the list
    return documento;
}

// For an office that merges its cards by itself: as text, and as a table.
void scriviDati(const std::vector<QStringList> &schede, const QString &percorso)
{
    QString testo = campiScheda().join(u'\t') + u"\r\n"_s;
    Word::Tabella tabella{std::vector<double>(size_t(campiScheda().size()), 15)};
    tabella.aggiungi(campiScheda());
    for (const QStringList &scheda : schede) {
        testo += scheda.join(u'\t') + u"\r\n"_s;
        tabella.aggiungi(scheda);
    }
    DocumentoWord(Word::Documento{.testo = {tabella}, .pagina = {550, 297}, .corpo = 7}).salva(percorso + u".docx"_s);
    scriviFile(percorso + u".txt"_s, inAnsi(testo));
}

} // namespace

QStringList Variazioni::scriviDocumenti(const Sessione &sessione, const Richiesta &richiesta, const QString &cartella)
{
    const StampaUnione unione(ModelliLettera::apri(sessione, u"varia2.doc"_s), campiScheda());
    const Raccolta raccolta = raccogli(sessione, richiesta);
    // What can be stopped comes before the first file is written.
    const std::optional<DocumentoWord> schede =
        raccolta.schede.empty() ? std::nullopt : std::optional(unione.unisci(raccolta.schede));
    scriviDati(raccolta.schede, cartella + u"DatiVariazioni"_s);
    // They open without a name of their own: who wants to keep one is asked for it.
    QStringList documenti{cartella + u"Variazioni.dotx"_s};
    elenco(sessione, richiesta, raccolta).salva(documenti.last());
    if (schede) {
        documenti << cartella + u"SchedeVariazioni.dotx"_s;
        schede->salva(documenti.last());
    }
    return documenti;
}
