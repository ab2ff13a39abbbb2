/*
 * Carries out one print run from a variables file. The old PDF is removed first, then the report's
 * file name decides its kind and which keys it needs. While the report is made, a handler on its
 * rows feeds the register check or sets the photographs. The result goes to a PDF, the printer or
 * the screen, and the register's errors are judged last. The methods share m_variabili, so it must
 * be filled before the rest runs.
 */
#include "programs/lindovar/report_printer.h"

#include "core/session.h"
#include "platform/database/database.h"
#include "platform/database/presence.h"
#include "platform/values/format.h"
#include "platform/values/long_work.h"

#include <QPrinter>

namespace {

// Several pieces may follow the path, separated by commas or tabs; blanks belong to it.
QString primoPezzo(const QString &rigaComando)
{
    static const QRegularExpression separatore(u"[,\\t]"_s);
    // "C:\dati ravi\v.txt,x" gives "C:\dati ravi\v.txt". Empty pieces are skipped, so a leading
    // comma does no harm, and an empty command line gives an empty path.
    return rigaComando.split(separatore, Qt::SkipEmptyParts).value(0).trimmed();
}

QString nomeFile(const QString &percorso)
{
    if (QFileInfo(percorso).isFile())
        return QFileInfo(percorso).fileName();
    // For a path that is no file here, the text after the last separator of either kind is taken:
    // "C:\stampe\prot_rgp.rpt" gives "prot_rgp.rpt". Without a separator the name is empty, and
    // riconosci then refuses the report.
    const qsizetype barra = std::max(percorso.lastIndexOf(u'\\'), percorso.lastIndexOf(u'/'));
    return barra < 0 ? QString() : percorso.mid(barra + 1);
}

// The name comes from a file that anybody may have written: nothing but a PDF is deleted or replaced.
void elimina(const QString &pdf)
{
    QFile file(pdf);
    if (pdf.isEmpty() || !file.exists())
        return;
    // An empty file has no header to test, so its extension decides instead.
    const bool abbozzo = file.size() == 0 && pdf.endsWith(u".pdf"_s, Qt::CaseInsensitive);
    if (!abbozzo && !(file.open(QIODevice::ReadOnly) && file.read(5) == "%PDF-"))
        throw Errore(u"Il file %1 non è un PDF e non viene sostituito."_s.arg(QDir::toNativeSeparators(pdf)));
    // QFile closes the file before removing it, so the handle opened for the header test isn't in
    // the way.
    if (!file.remove())
        throw Errore(u"Impossibile eliminare il file "_s + pdf);
}

// When there are several, the last one counts.
QString sottoreport(const LayoutReport &layout)
{
    QString nome;
    for (const SezioneReport *sezione : layout.sezioni()) {
        for (const OggettoReport &oggetto : sezione->oggetti) {
            if (oggetto.tipo == OggettoReport::Sottoreport)
                nome = oggetto.contenuto;
        }
    }
    return nome;
}

// Section names are only compared while rows are printed, so a misspelt one would match nothing
// and its checks or photographs would be left out silently. An empty name asks for nothing; a null
// layout stands for a report without a sub-report.
void richiedi(const LayoutReport *layout, const QString &sezione)
{
    if (sezione.isEmpty())
        return;
    if (!layout || std::ranges::count(layout->sezioni(), sezione, &SezioneReport::nome) == 0)
        throw Errore(u"Il report non ha la sezione "_s + sezione);
}

} // namespace

void StampaDaVariabili::esegui(const QString &rigaComando)
{
    const QString percorso = primoPezzo(rigaComando);
    if (percorso.isEmpty())
        return m_dialogo.mostra(u"Parametro riga di comando: variabili_path"_s, Icona::Errore);
    const bool letto = leggi(percorso);
    // The result of reading is tested last on purpose. A file with a faulty line may already have
    // set PdfPathName, and the old PDF must go even then, or it would pass for the result of this
    // run.
    if (!tenta([this] { elimina(m_variabili.PdfPathName); }) || !riconosci() || !letto)
        return;
    try {
        tenta([this] { stampa(); });
        // Runs even when stampa has failed, so that errors found in the rows up to then are still
        // shown.
        tenta([this] { giudica(); });
    } catch (const Interrotto &fermata) { // the entries that it did not reach are not missing
        m_dialogo.mostra(fermata.testo);
    }
}

// Turns an exception into a message and false, so the caller can go on with its next step.
// Interrotto is passed on instead, because it has to end the whole run, giudica included.
bool StampaDaVariabili::tenta(const std::function<void()> &azione)
{
    try {
        azione();
        return true;
    } catch (const Interrotto &) {
        throw;
    } catch (const std::exception &errore) {
        m_dialogo.mostra(u"Errore: "_s + QString::fromUtf8(errore.what()), Icona::Errore);
        return false;
    }
}

// After an error, the values read before the faulty line stay in m_variabili.
bool StampaDaVariabili::leggi(const QString &percorso)
{
    try {
        m_variabili.LeggiFileVariabili(percorso);
        return true;
    } catch (const Errore &errore) {
        m_dialogo.mostra(u"Errore sul file "_s + percorso + u"\r\n"_s + QString::fromUtf8(errore.what()),
                         Icona::Nessuna);
        return false;
    }
}

// The kind of report, and whether the file says all that it needs.
bool StampaDaVariabili::riconosci()
{
    const Variabili &v = m_variabili;
    m_nomeReport = nomeFile(v.ReportPathName);
    const QString nome = m_nomeReport.toLower();
    bool completo = true;
    if (nome == u"utf_elenco.rpt") {
        m_tipo = Tipo::ElencoFoto;
        // This goes into the same m_variabili, so a key repeated here replaces the one from the
        // first file. The result can be ignored, since the three fields may have come from that
        // file; the next line checks them.
        leggi(configurazioneFoto());
        completo = !v.FieldCdMatr.isEmpty() && !v.Section.isEmpty() && !v.FieldPicture.isEmpty();
    } else if (nome == u"prot_rgp.rpt") {
        m_tipo = Tipo::RegistroProtocollo;
        // -1 is the value of a number that the file didn't give, so 0 passes as given.
        completo = !v.FieldProt.isEmpty() && !v.SectionSubReport.isEmpty() && !v.Section.isEmpty()
                   && !v.FieldData.isEmpty() && !v.FieldNumRec.isEmpty() && v.ProtIni != -1 && v.ProtFin != -1
                   && v.DataRegIni.isValid() && v.DataRegFin.isValid();
    } else if (nome.startsWith(u"duv_") && nome.endsWith(u".rpt")) {
        // No keys are required here, so completo stays true.
        m_tipo = Tipo::Utente;
    } else {
        m_dialogo.mostra(u"Report [%1] non definito nel file delle variabili!\r\n[ReportPathName=%2]"_s.arg(
                             m_nomeReport, v.ReportPathName),
                         Icona::Errore);
        return false;
    }
    if (!completo)
        m_dialogo.mostra(u"Parametri mancanti o errati!"_s, Icona::Errore);
    return completo;
}

// Which objects take the photographs: beside the program, or where the report itself lies, or as the program brings it.
QString StampaDaVariabili::configurazioneFoto() const
{
    const QString nome = m_nomeReport + u".cfg"_s;
    const QString accantoAlProgramma = QCoreApplication::applicationDirPath() + u'/' + nome;
    // The first file that exists wins, so one beside the program hides the other two.
    for (const QString &file : {accantoAlProgramma, QFileInfo(m_variabili.ReportPathName).dir().absoluteFilePath(nome),
                                QString(Cartelle::di({}).dati + u"stampe/"_s + nome)}) {
        if (QFileInfo::exists(file))
            return file;
    }
    // With none found, this path still goes to leggi, whose message then names the file that was
    // looked for.
    return accantoAlProgramma;
}

void StampaDaVariabili::stampa()
{
    Report report(m_variabili.ReportPathName);
    Database db(m_variabili.DbPathName, Database::SolaLettura);
    // Optional, because it is skipped in a folder that can't be written. Declared after db, it is
    // also destroyed before it.
    std::optional<UsoCondiviso> presenza;
    if (QFileInfo(QFileInfo(db.percorso()).absolutePath()).isWritable()) // an archived copy may lie where nobody writes
        presenza.emplace(db);
    // The row handler and the formulas must be in place before componi makes the document. An
    // unknown section throws here, before that work begins.
    segui(report);
    impostaFormule(report);
    if (m_variabili.Debug)
        scriviOggetti(report.layout());
    DocumentoStampa documento = report.componi(db);
    // The PDF comes first: with both PdfPathName and StampaImmediata set, nothing goes to the
    // printer.
    if (!m_variabili.PdfPathName.isEmpty())
        documento.salvaPdf(m_variabili.PdfPathName);
    else if (m_variabili.StampaImmediata)
        documento.stampa(*m_dialogo.apriStampante());
    else
        m_mostra(std::move(documento));
}

void StampaDaVariabili::impostaFormule(Report &report) const
{
    report.offri(u"Oggi"_s, testoData(m_dialogo.oggi()));
    if (m_tipo == Tipo::ElencoFoto && !m_variabili.Intestazione.isEmpty() && report.haFormula(u"Intestazione"_s))
        report.impostaFormula(u"Intestazione"_s, {m_variabili.Intestazione});
    if (m_tipo == Tipo::RegistroProtocollo) {
        report.imposta(u"DataRegIni"_s, testoData(m_variabili.DataRegIni));
        report.imposta(u"DataRegFin"_s, testoData(m_variabili.DataRegFin));
        report.impostaFormula(u"Intestazione"_s, {m_variabili.Intestazione});
    }
    if (m_tipo != Tipo::Utente)
        return;
    // A user's report takes what it has a formula for.
    const std::pair<QString, Condizione> valori[]{
        {u"CdMatr"_s, {u"?"_s, {m_variabili.CdMatr}}},
        {u"NrIscrizione"_s, {m_variabili.NrIscrizione}},
        {u"Intestazione"_s, {m_variabili.Intestazione}},
        {u"DataRegIni"_s, {u"?"_s, {testoData(m_variabili.DataRegIni)}}},
        {u"DataRegFin"_s, {u"?"_s, {testoData(m_variabili.DataRegFin)}}},
    };
    // CdMatr and the dates are passed as values for a "?" placeholder, while NrIscrizione and
    // Intestazione are themselves the text of the formula.
    for (const auto &[nome, formula] : valori) {
        if (report.haFormula(nome))
            report.impostaFormula(nome, formula);
    }
}

void StampaDaVariabili::segui(Report &report)
{
    const QString nomeSotto = sottoreport(report.layout());
    richiedi(&report.layout(), m_variabili.Section);
    richiedi(nomeSotto.isEmpty() ? nullptr : &report.layout().sottoreport.at(nomeSotto), m_variabili.SectionSubReport);
    // The name is captured by copy, because the handler is called after this method has returned
    // and its local variable is gone.
    report.quandoStampa = [this, nomeSotto](SezioneInStampa &sezione) {
        // An empty sottoreport marks a row of the main report. Without that test, a section of the
        // same name in a sub-report would be taken for it.
        if (sezione.sottoreport.isEmpty() && sezione.nome == m_variabili.Section)
            riga(sezione);
        else if (m_tipo == Tipo::RegistroProtocollo && sezione.sottoreport == nomeSotto
                 && sezione.nome == m_variabili.SectionSubReport)
            m_controllo.modifica(sezione.valore(m_variabili.FieldNumRec).toInt());
    };
}

void StampaDaVariabili::riga(SezioneInStampa &sezione)
{
    if (m_tipo == Tipo::RegistroProtocollo) {
        // Only the day is kept: "2024-03-05T00:00:00" is cut to "2024-03-05", which the ISO format
        // can read.
        const QString data = sezione.valore(m_variabili.FieldData).toString();
        m_controllo.protocollo(sezione.valore(m_variabili.FieldProt).toInt(),
                               QDate::fromString(data.left(10), Qt::ISODate));
    } else if (m_tipo == Tipo::ElencoFoto) {
        const QString cartella = m_variabili.CartellaFoto.isEmpty()
                                     ? QFileInfo(m_variabili.ReportPathName).absolutePath() + u"/../Tesserini/"_s
                                     : m_variabili.CartellaFoto;
        // For CdMatr 123 the file is C123.jpg. The folder is joined as it stands, so a
        // CartellaFoto must end with its own separator.
        const QString foto = cartella + u'C' + sezione.valore(m_variabili.FieldCdMatr).toString() + u".jpg"_s;
        // Without a photograph the picture object is left as the report defines it.
        if (QFileInfo::exists(foto))
            sezione.impostaImmagine(m_variabili.FieldPicture, foto);
    }
}

// For whoever writes a variables file: the names it can use.
void StampaDaVariabili::scriviOggetti(const LayoutReport &layout) const
{
    QFile file(m_variabili.ReportPathName + u".debug"_s);
    if (!file.open(QIODevice::WriteOnly))
        throw Errore(u"Impossibile scrivere "_s + file.fileName());
    // Used once for the report and once for its sub-report, with parte telling the two apart. The
    // text is written in the local encoding, the one in which variables files are read.
    const auto scrivi = [&file](const LayoutReport &quale, const QString &parte) {
        for (const SezioneReport *sezione : quale.sezioni()) {
            file.write((u"Sezione"_s + parte + u": "_s + sezione->nome + u"\r\n"_s).toLocal8Bit());
            for (const OggettoReport &oggetto : sezione->oggetti)
                file.write(u"Campo%1: %2 - Tipo: %3\r\n"_s.arg(parte, oggetto.nome).arg(oggetto.tipo).toLocal8Bit());
        }
    };
    scrivi(layout, {});
    file.write("\r\n");
    if (const QString nome = sottoreport(layout); !nome.isEmpty())
        scrivi(layout.sottoreport.at(nome), u" Subreport"_s);
}

void StampaDaVariabili::giudica()
{
    // The closing totals are compared only for a PDF, but errors found in single rows count for
    // the printer and the screen too.
    if (m_tipo == Tipo::RegistroProtocollo && !m_variabili.PdfPathName.isEmpty())
        m_controllo.conclude();
    if (m_controllo.errori().isEmpty())
        return;
    // Does nothing when no PDF was asked for, as the path is then empty.
    elimina(m_variabili.PdfPathName);
    m_dialogo.mostra(m_controllo.errori() + u"\r\nOperazione interrotta"_s, Icona::Errore);
}
