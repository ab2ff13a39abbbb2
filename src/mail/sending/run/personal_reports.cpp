#include "mail/sending/run/personal_reports.h"

#include "prints/data/person_report.h"

namespace Spedizione {
namespace {

bool compatibile(Dialogo &dialogo, const Destinatario &destinatario)
{
    if (destinatario.classe == u"C" || destinatario.classe == u"P")
        return true;
    dialogo.mostra(u"Attenzione, l'anagrafica %1 non è compatibile con la generazione allegati selezionata!"_s.arg(
                       destinatario.nome),
                   Icona::Avviso);
    return false;
}

bool genera(const Sessione &sessione, const Destinatario &destinatario, const QString &report, const QString &pdf,
            bool stampaSubito)
{
    if (Stampe::GeneraPdfReport(sessione, destinatario.classe, destinatario.id, report, pdf, stampaSubito,
                                destinatario.parametri))
        return true;
    proseguiSe(sessione.dialogo.conferma(
        u"Attenzione, si è verificato un errore durante la generazione dell'allegato per [%1]. Continuo?"_s.arg(
            destinatario.nome),
        {}, Icona::Avviso));
    return false;
}

} // namespace

QString tipoDeiReport(const Coda &coda)
{
    const QStringList classi = coda.totali().perClasse.keys();
    esigi(classi.isEmpty() || classi == QStringList{u"C"_s} || classi == QStringList{u"P"_s},
          u"La selezione effettuata comprende categorie anagrafiche differenti che non risultano compatibili con la "
          "funzionalità richiesta!"_s);
    return classi.contains(u"C") ? u"DUV_C"_s : u"DUV_P"_s;
}

std::optional<QStringList> allegatiPer(const Sessione &sessione, const Destinatario &destinatario,
                                       const QList<FileAllegato> &allegati, const QString &cartella)
{
    for (const QString &documento : destinatario.documenti) {
        if (!QFileInfo(documento).isFile()) {
            sessione.dialogo.mostra(
                u"Il documento %1 non esiste più: %2 resta nell'elenco."_s.arg(documento, destinatario.nome),
                Icona::Avviso);
            return std::nullopt;
        }
    }
    QStringList file;
    for (qsizetype i = 0; i < allegati.size(); ++i) {
        if (!allegati[i].generato) {
            file << allegati[i].percorso;
        } else if (compatibile(sessione.dialogo, destinatario)) {
            file << QDir(cartella).filePath(
                u"Doc_%1_DUV_%2.pdf"_s.arg(sessione.dialogo.adesso().toString(u"yyyyMMdd_HHmmss"_s)).arg(i));
            if (!genera(sessione, destinatario, allegati[i].percorso, file.last(), false))
                return std::nullopt;
        }
    }
    return file + destinatario.documenti;
}

void stampaAllegatiDelleEtichette(const Coda &coda, const QList<FileAllegato> &allegati)
{
    const Sessione &sessione = coda.sessione();
    std::optional<bool> subito;
    for (const Record &riga : coda.righe(u"tClasse, id_dest, ds_dest, Parametri"_s, diCanale(u"P"_s))) {
        const Destinatario destinatario{
            .classe = riga.testo(0), .id = riga.intero(1), .nome = riga.testo(2), .parametri = riga.testo(3)};
        for (const FileAllegato &allegato : allegati) {
            if (!allegato.generato || !compatibile(sessione.dialogo, destinatario))
                continue;
            if (!subito)
                subito = sessione.dialogo.conferma(u"Procedo con la stampa immediata di tutti gli allegati?"_s);
            genera(sessione, destinatario, allegato.percorso, {}, *subito);
        }
    }
}

} // namespace Spedizione
