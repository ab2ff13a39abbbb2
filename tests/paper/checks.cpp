/*
 * Produces certificates, notices, stamp lists and the disciplinary report from the sample
 * register, pairing a pattern of template names with the function that fills them. A function
 * first gives the sample the rows or values that the text needs, then calls the code that the
 * program itself uses. Those for Word templates return the finished documents; those for reports
 * change or replace the Report that they receive.
 */
#include "paper/paper.h"
#include "registers/certificates/certificates.h"
#include "registers/certificates/stamps.h"
#include "registers/checks/notices.h"
#include "registers/discipline/procedures.h"

namespace {

const ProvaModello notifiche(u"autocert*.doc", [](RegistroProva &prova, const QString &modello) {
    using namespace Autocert;
    // A template with "prat" in its name belongs to the trainees' register, any other to the
    // members'.
    const Registro &registro = modello.contains(u"prat") ? praticanti() : iscritti();
    // The position of the template in the register's list is what the calls below take as the
    // document. A template that is not in the list would give the list's size, one past its last
    // position.
    const int documento =
        int(std::ranges::find(registro.documenti, modello, &Documento::modello) - registro.documenti.begin());
    // Everyone gets the same town of residence before the waiting bodies are read.
    prova.db.eseguiTutti(
        u"UPDATE ragioniere SET ds_comune_res = 'IMOLA'; UPDATE praticante SET ds_com_res = 'IMOLA'"_s);
    // Needs at least one body with a check waiting; the people are then those of that first body.
    const QString ente = entiInAttesa(prova.db, {registro}, documento).at(0).testo(u"nome");
    const std::vector<Record> attesi = inAttesa(prova.db, {registro}, documento, ente);
    // The same template is tried in both forms: one notice for the whole list and one for its
    // first person.
    return std::vector{
        notificaCumulativa(prova.sessione, registro, documento, attesi, u"412"_s, Firma::SegretarioEPresidente)
            .documento(),
        notificaSingola(prova.sessione, registro, documento, attesi.front(), Firma::Presidente).documento()};
});

// One who was an auditor, and has left for another province.
std::vector<DocumentoWord> diIscritto(RegistroProva &prova, const QString &modello)
{
    const int chi = prova.db
                        .valore(u"SELECT cd_matr FROM ragioniere WHERE cd_stato_attuale = 'CA' "
                                "AND NOT fl_iscritto_elenco"_s)
                        .toInt();
    // The decree and gazette details are filled in so that the certificate has them to print.
    prova.db.esegui(u"UPDATE ragioniere SET dt_decreto_rev = '2001-04-12', dt_gazzetta_rev = '2001-04-21', "
                    "nr_gazzetta_rev = '31' WHERE cd_matr = ?"_s,
                    chi);
    // The SELECT copies the number from the member's own row, so nothing is inserted if the query
    // above found nobody and chi is 0.
    prova.db.esegui(u"INSERT INTO tb_domande_rag (cd_tipo_domanda, cd_mot_evento, cd_sg_prov_collegio, cd_matr, "
                    u"fl_iscritto_elenco) "
                    "SELECT 'CA', 'TR', 'MO', cd_matr, 0 FROM ragioniere WHERE cd_matr = ?"_s,
                    chi);
    return {Certificati::certificatoIscritto(prova.sessione, chi, {modello, Firma::SegretarioEPresidente}).documento()};
}

std::vector<DocumentoWord> diPraticante(RegistroProva &prova, const QString &modello)
{
    // Names with "_all" or a 3 are for a traineeship in progress and need somebody in state IS;
    // certprat3.doc is one such name. The others need somebody in state FP.
    const bool inCorso = modello.contains(u"_all") || modello.contains(u'3');
    const int chiave = prova.db
                           .valore(u"SELECT cd_matr FROM praticante WHERE cd_stato_corr = ? AND cd_matr > 0"_s,
                                   inCorso ? u"IS"_s : u"FP"_s)
                           .toInt();
    // OR IGNORE keeps a title that the trainee already has under the same key.
    prova.db.esegui(u"INSERT OR IGNORE INTO titolo_studio_prat (cd_matr, progressivo, cd_titolo) VALUES (?, 1, 1)"_s,
                    chiave);
    const auto chi = Certificati::leggi(prova.sessione, true, chiave, false);
    return {Certificati::certificatoPraticante(prova.sessione, chi, {modello}).documento()};
}

const ProvaModello certificati[]{{u"*certis?.doc", diIscritto},    {u"*certcan.doc", diIscritto},
                                 {u"*certrad.doc", diIscritto},    {u"*certno.doc", diIscritto},
                                 {u"certprat*.doc", diPraticante}, {u"bcertprat*.doc", diPraticante}};

const ProvaReport timbri(u"sttimbri*.rpt", [](RegistroProva &prova, Report &report) {
    // The layout decides the order: one that has the gruppopas formula is sorted by name, one
    // without it by date.
    const bool perNome = report.haFormula(u"gruppopas"_s);
    Timbri::prepara(prova.sessione, report, perNome ? Timbri::Ordine::Nome : Timbri::Ordine::Data);
});

const ProvaReport procedimenti(u"StmPPDisciplinare.rpt", [](RegistroProva &prova, Report &report) {
    prova.db.esegui(
        u"INSERT INTO disciplinare (cd_matr, id_tipo_disciplinare, descrizione, dt_istruttoria, dt_chiusura, "
        "tipo_provvedimento, Provvedimento) VALUES (1, 2, 'Esposto di un committente', '2019-09-02', "
        "'2020-01-10', 3, 'Censura per violazione dei doveri di lealtà verso il committente')"_s);
    // The report received is replaced, so the row must be inserted before this call reads the
    // table.
    report = Procedimenti::stampa(prova.sessione, {});
});

} // namespace
