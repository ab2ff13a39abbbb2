/*
 * Gives the sample register its document records and the small text files behind them.
 * aggiungiDocumenti only inserts rows, while scriviDocumenti reads rows back and writes files
 * beside the database, so it finds nothing to write until the rows are there.
 */
#include "core/session.h"
#include "platform/values/files.h"
#include "sample/site.h"

void aggiungiDocumenti(Cantiere &cantiere)
{
    int id = 0;
    for (int iscritto = 1; iscritto <= std::min(5, cantiere.misura.iscritti); ++iscritto) {
        for (const QString &descrizione : {u"Domanda di iscrizione"_s, u"Curriculum Vitae"_s}) {
            ++id;
            // Ten rows at most: member 1 has ids 1 and 2, member 5 has 9 and 10. Id 1 is dated 393
            // days before today and its file is 0000000001.txt.
            cantiere.db.inserisci(u"documenti"_s, {{u"id_documento"_s, id},
                                                   {u"cd_matr"_s, iscritto},
                                                   {u"cd_classe"_s, u"C"_s},
                                                   {u"cd_proc"_s, u"SC"_s},
                                                   {u"ds_documento"_s, descrizione},
                                                   {u"dt_documento"_s, cantiere.misura.oggi.addDays(id * 7 - 400)},
                                                   {u"ds_nomefile"_s, u"%1.txt"_s.arg(id, 10, 10, QChar(u'0'))}});
        }
    }
}

void scriviDocumenti(Database &db)
{
    const QString radice = Cartelle::di(db.percorso()).padre();
    const auto scrivi = [&](const QString &nome, const QString &testo) {
        creaCartella(QFileInfo(radice + nome).path());
        if (!QFileInfo::exists(radice + nome)) // it may be a real register's
            scriviFile(radice + nome, testo.toUtf8() + '\n');
    };
    for (const Riga &documento : db.righe(u"SELECT ds_nomefile, ds_documento FROM documenti"_s))
        scrivi(u"Documenti/"_s + documento.testo(0), documento.testo(1));
    // The three newest registrations with month 0; number 12 of 2024 goes to
    // Scan/IN-OUT/2024/2024-12/lettera.txt. The rows are all fetched before the loop updates the
    // same table.
    for (const Record &voce : db.tutte(u"SELECT anno, id_prot, note FROM prot_registrazione WHERE mese = 0 "
                                       "ORDER BY anno DESC, id_prot DESC LIMIT 3"_s)) {
        scrivi(u"Scan/IN-OUT/%1/%1-%2/lettera.txt"_s.arg(voce.testo(0), voce.testo(1)), voce.testo(2));
        db.esegui(u"UPDATE prot_registrazione SET allegati = 1 WHERE anno = ? AND mese = 0 AND id_prot = ?"_s,
                  voce.intero(0), voce.intero(1));
    }
}
