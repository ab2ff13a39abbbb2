#pragma once

#include "core/setting_names.h"
#include "letters/multiple/merge.h"
#include "platform/process/program.h"
#include "registers/lists/requests.h"
#include "registers/lists/selection.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_entries.h"
#include "support/test_main.h"

#include <QDirIterator>

// An office that registers and sends its letters, with a temporary folder of its own.
struct UfficioLettere : RegistroProva
{
    explicit UfficioLettere(const QString &edizione = u"TESSAVORNE"_s) : RegistroProva(edizione)
    {
        qputenv("XDG_CACHE_HOME", QFile::encodeName(cartella.path()));
        impostazioni.imposta(Impostazioni::AutomazioneProtEmail, 1);
        impostazioni.imposta(Impostazioni::AnnoProtocolloNumerazioneUnica, 2020);
        impostazioni.imposta(Impostazioni::VekMailFaxDB, cartella.filePath(u"posta.mdb"_s));
        impostazioni.imposta(Impostazioni::VekMailFax, true);
    }
    ~UfficioLettere()
    {
        m_temporanea.isEmpty() ? qunsetenv("XDG_CACHE_HOME") : qputenv("XDG_CACHE_HOME", m_temporanea);
    }

    // "ROSSI MARIO": members, handed over as a search list does.
    Passaggio elenco(const QStringList &nomi)
    {
        QVariantList chiavi;
        for (const QString &nome : nomi)
            chiavi << iscritto(nome.section(u' ', 0, 0), nome.section(u' ', 1));
        Selezione::scrivi(sessione, chiavi);
        return {.classe = u"C"_s, .dati = ElencoScelto{}};
    }

    // An application of a member, deliberated on 10/03/2026 unless the map says otherwise.
    void domanda(int cdMatr, const QString &tipo, const QString &motivo, const QVariantMap &altro = {})
    {
        QVariantMap valori{{u"cd_matr"_s, cdMatr},           {u"nr_albo"_s, 1},
                           {u"nr_collegio"_s, cdMatr + 100}, {u"cd_mot_domanda"_s, u"AL"_s},
                           {u"cd_tipo_domanda"_s, tipo},     {u"cd_mot_evento"_s, motivo},
                           {u"st_istruttoria"_s, tipo},      {u"dt_istruttoria"_s, QDate(2026, 3, 10)}};
        valori.insert(altro);
        db.inserisci(u"tb_domande_rag"_s, valori);
    }

    StampeMultiple::Lotto lotto(StampeMultiple::Ricerca ricerca = {})
    {
        const Condizione sql = sqlElenco(sessione, ricerca);
        return {ricerca.classe, db.tutte(sql.testo, sql.valori)};
    }

    // A template of the office that is one paragraph: "{campo}", "#segnalibro", else merge fields.
    void modello(const QString &nome, const QString &contenuto)
    {
        Word::Paragrafo riga;
        for (const QString &parola : contenuto.split(u' ')) {
            if (parola.startsWith(u'{'))
                riga.brani.push_back({.testo = parola.mid(1).chopped(1), .tipo = Word::Brano::Campo, .voci = {u"?"_s}});
            else if (parola.startsWith(u'#'))
                riga.brani.push_back({.testo = parola.mid(1), .tipo = Word::Brano::Segnalibro});
            else
                riga.brani.push_back(
                    {.testo = u"MERGEFIELD "_s + parola, .tipo = Word::Brano::Istruzione, .voci = {parola}});
            riga.brani.push_back({u";"_s});
        }
        DocumentoWord(Word::Documento{.testo = {riga}}).salva(sessione.cartelle.stampe() + nome + u".docx"_s);
    }

    QStringList coda(const QString &colonne)
    {
        return colonnaDi(db, u"SELECT %1 FROM tmpMailFax ORDER BY ID"_s.arg(colonne));
    }

    const QByteArray m_temporanea = qgetenv("XDG_CACHE_HOME");
    QTemporaryDir cartella;
    Controfigura invio{u"frmVekMailFax"};
};

// Letters that a run has left in the temporary folder.
inline QStringList pdfRimasti()
{
    QStringList rimasti;
    QDirIterator elenco(Cartelle::temporanea(), {u"*.pdf"_s}, QDir::Files, QDirIterator::Subdirectories);
    while (elenco.hasNext())
        rimasti << elenco.next();
    return rimasti;
}

inline QString testoDelPdf(const QString &percorso)
{
    return QString::fromUtf8(Programma{u"pdftotext"_s, {percorso, u"-"_s}}.leggi());
}

// The user gives the first entry its subject and confirms it.
inline void completaLaVoce(UfficioLettere &ufficio, Pilota &voce)
{
    voce.scrivi(u"sf_txtNote", u"Verifica dei dati");
    ufficio.dialogo.rispondi(Risposta::Si);
    voce.premi(u"cmdConferma");
}
