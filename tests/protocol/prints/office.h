/*
 * Builds a register in a known state for the tests of the prints, and gives them short ways to
 * work it. The constructor fills the tables and one attachments folder; a test may add entries
 * with voce, then opens the print window with apri and works it with premi. Answers, messages and
 * printed pages all pass through the one scripted dialog, so their order matters.
 */
#pragma once

#include "core/setting_names.h"
#include "platform/values/files.h"
#include "protocol/service/folders.h"
#include "support/driver.h"
#include "support/sample_pdf.h"
#include "support/test_entries.h"

// Monday 16/03/2026. The last daily register, sent, ended at 14; Friday has the entries 15 to 17 and one change.
struct Segreteria : RegistroProva
{
    // Static because it is the default argument of voce, and a default argument can't use an
    // ordinary member.
    static inline const QDate venerdi{2026, 3, 13};

    Segreteria()
    {
        impostazioni.imposta(Impostazioni::ProtocolloInformatico, 1);
        // The register row is inserted without an id, and the row that links entry 14 to it counts
        // on its being 1. Both changes are dated Friday, but one belongs to an internal entry and
        // isn't in the count above.
        db.eseguiTutti(u"UPDATE collegio_provinciale SET cod_ipa = 'ord_bo', cd_piva = '12345678903';"
                       "INSERT INTO prot_contenuti (id, descr) VALUES (1, 'Iscritti'), (2, 'Contabilità');"
                       "INSERT INTO prot_corrispondenti (id, denominazione, pec) VALUES (1, 'COMUNE', 'comune@pec.it');"
                       "INSERT INTO prot_rgp (dt_protocollo, NomeFile, prot_ini, prot_fin, nr_var, fl_pdf, fl_invio) "
                       "VALUES ('2026-03-12', 'RGP_20260312.pdf', 14, 14, 0, 1, 1);"
                       "INSERT INTO prot_rgp_reg (id_rgp, anno, mese, id_prot, tipo) VALUES (1, 2026, 0, 14, 'IN');"
                       "INSERT INTO prot_reg_mod (anno, mese, id_prot, tipo, dataora, modifica) VALUES "
                       "(2026, 0, 14, 'IN', '2026-03-13 23:30:00', 'Oggetto corretto'), "
                       "(2026, 0, 3, 'INT', '2026-03-13 09:00:00', 'Interna')"_s);
        voce(14, u"IN"_s, u"Lettera del giovedì"_s, venerdi.addDays(-1));
        voce(15, u"IN"_s, u"Domanda d'iscrizione"_s);
        voce(16, u"OUT"_s, u"Risposta al Comune"_s);
        voce(17, u"IN"_s, u"Circolare"_s);
        const QString cartella = Protocollo::cartellaAllegati(sessione, {2026, 0, 15, u"IN"_s});
        creaCartella(cartella);
        scriviFile(cartella + u"/domanda.txt"_s, "abc");
        // Not the SHA-256 of abc, so a test can tell a fingerprint worked out from the file from
        // one taken from here.
        scriviFile(cartella + u"/domanda.txt.sha256"_s, "VECCHIA");
    }

    void voce(int numero, const QString &tipo, const QString &oggetto, QDate giorno = venerdi, QVariantMap altro = {})
    {
        QVariantMap riga{{u"dt_protocollo"_s, giorno},
                         {u"note"_s, oggetto},
                         {u"tipo_corrispondente"_s, u"C"_s},
                         {u"id_corrispondente"_s, 1}};
        // Inserted last, so a column given in altro wins over the default of the same name.
        riga.insert(altro);
        registra(*this, {giorno.year(), 0, numero, tipo}, riga);
    }
    std::unique_ptr<Pilota> apri(int compito) const
    {
        return std::make_unique<Pilota>(sessione, u"frmProtStampa", Passaggio{.operazione = QString::number(compito)});
    }
    // Presses with these answers ready, and returns the last thing that the user was told.
    QString premi(Pilota &finestra, const QString &pulsante, std::initializer_list<Risposta> risposte = {})
    {
        // The answers must be queued before the press, which runs into the questions.
        for (const Risposta risposta : risposte)
            dialogo.rispondi(risposta);
        finestra.premi(pulsante);
        const QStringList detti = dialogo.detti();
        // If nothing was said the index is -1, and value() gives an empty string.
        return detti.value(detti.size() - 1);
    }
    QStringList leggi(const QString &sql) { return colonnaDi(db, sql); }
    QString pdf(const QString &giorno = u"20260313"_s) const
    {
        return sessione.cartelle.scan() + u"IN-OUT/2026/RGP_%1.pdf"_s.arg(giorno);
    }
    QString stampato() { return testoDelPdf(leggiFile(dialogo.stampati().at(0).pdf)); }

    // Member initialisers run before the constructor's body, so the member is there when the
    // entries are added.
    const int rossi = iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_fiscale"_s, u"RSSNNA80A41A944X"_s}});
};
