#include "fees/reminders/reminder_merge.h"

#include "platform/documents/mail_merge.h"

namespace {

// The word processor may still be reading the files of the run before.
QString nomeLibero(const Sessione &sessione)
{
    for (QDateTime quando = sessione.dialogo.adesso();; quando = quando.addSecs(1)) {
        const QString nome =
            sessione.cartelle.temporanea() + u"tmpDatiSolleciti"_s + quando.toString(u"yyMMddHHmmss"_s);
        if (!QFileInfo::exists(nome + u".docx"_s))
            return nome;
    }
}

} // namespace

QString Quote::unisciSolleciti(const Sessione &sessione, DocumentoWord principale, const DatiSolleciti &dati,
                               bool automatica)
{
    esigi(!dati.righe.empty(), u"Non è stato selezionato alcun moroso!"_s, {}, Icona::Avviso);
    const QString nome = nomeLibero(sessione);
    const QString documento = nome + u".docx"_s;
    if (automatica) {
        StampaUnione(principale, dati.colonne).unisci(dati.righe).salva(documento);
        return documento;
    }
    DatiSolleciti conCondizioni = dati;
    StampaUnione::condizioniInColonne(principale, conCondizioni.colonne, conCondizioni.righe);
    ExportExcel(conCondizioni, nome + u".xls"_s);
    principale.collega(nome + u".xls"_s, u"Elenco"_s);
    principale.salva(documento);
    return documento;
}
