/*
 * Fills a database of the schema "online" with the rows that the service expects, then makes the
 * session that of tenant BO1. The base class has already created the tables when the constructor
 * starts; the options come last, through imposta, which tests can call again later.
 */
#include "support/test_online_service.h"

#include "core/setting_names.h"

namespace {

// Split at each space: every line but the last must end with exactly one, or two codes would run
// together or an empty one appear.
const QString catalogo =
    u"FlgCollaudatoreOpereCementoArmato FlgCTU FlgAbilitazioneSicurezzaCantieri "
    "FlgAbilitazioneSicurezzaCantieriAgg FlgAbilitazioneSicurezzaLavoro FlgAbilitazioneSicurezzaLavoroAgg FlgRSPP "
    "FlgRSPPAgg FlgAbilitazioneAntincendio FlgCertificazioneEnergetica FlgCertificazioneEnergeticaAgg "
    "FlgCertificazioneEnergetica2 FlgCertificazioneEnergetica2Agg FlgCertificazioneAcustica "
    "FlgCertificazioneAcusticaAgg FlgTitoloDiStudio FlgTitoloDiStudioAgg FlgSezioneSettore FlgOccupazione "
    "FlgOccupazioneAgg FlgAttivitaSpecifiche FlgAttivitaSpecificheAgg FlgAssicurazioneProfessionale "
    "FlgAssicurazioneProfessionaleAgg FlgNewsletter FlgNewsletterAgg FlgFoto FlgFotoAgg FlgPecRegIndE "
    "FlgPecRegIndEAgg FlgDM3708 FlgAutocertificazione FlgPraticanti FlgFotoPraticanti FlgGruppi FlgStp "
    "FlgStudiAssociati flgQuoteAttivaCaricamento FlgQuoteCaricaSoloScoperte FlgQuoteRagruppaPerAnno "
    "QuoteCaricaDaAnno"_s;

} // namespace

SorvaneProva::SorvaneProva(Sessione &sessione, const QString &opzioni) : PostgresProva(u"online"_s)
{
    // The base class makes tables, keys and indexes from the schema, but no views.
    db->esegui(u"CREATE VIEW vAnagraficaQuotaPagoPaCorrenti AS SELECT * FROM AnagraficaQuota WHERE flgEliminata = 0"_s);
    db->esegui(u"INSERT INTO Cliente (CodCliente, IDCliente) VALUES ('BO1', 7), ('ALTRO', 8)"_s);
    db->esegui(u"INSERT INTO OpzioneGlobale VALUES ('PasswordConHash', 1)"_s);
    db->esegui(u"INSERT INTO LC_AltriDati (CodCliente, TipoCombo, flgDefinizioneCombo) "
               "VALUES ('BO1', 'OCCUPAZIONE', 1), ('BO1', 'ATTIVITA_SPECIFICHE', 1)"_s);
    db->esegui(u"INSERT INTO TipoAutocertificazione (IdTipoAutocertificazione, CodCliente) VALUES (1, 'BO1')"_s);
    // The comparison heeds case and looks at the start, so QuoteCaricaDaAnno gets N, while
    // FlgQuoteRagruppaPerAnno and the others get B.
    for (const QString &codice : catalogo.split(u' '))
        db->esegui(u"INSERT INTO L_Opzione VALUES (?, ?)"_s, codice, codice.startsWith(u"Quote") ? u"N"_s : u"B"_s);
    // With "*" each code of the catalogue is set to 1. An empty text must yield no codes at all,
    // hence SkipEmptyParts.
    for (const QString &codice : (opzioni == u"*" ? catalogo : opzioni).split(u' ', Qt::SkipEmptyParts))
        imposta(codice, u"1"_s);

    // Code and number must agree with the row of Cliente inserted above.
    sessione.collegio.codiceCliente = u"BO1"_s;
    sessione.collegio.idCliente = 7;
    sessione.impostazioni.imposta(Impostazioni::Sorvane, 1);
    sessione.impostazioni.imposta(Impostazioni::SorvaneCnnDirectory, connessione);
}

void SorvaneProva::imposta(const QString &opzione, const QString &valore) const
{
    // Deleting first lets a second call replace the value instead of adding a row.
    db->esegui(u"DELETE FROM ClienteOpzione WHERE CodCliente = 'BO1' AND CodOpzione = ?"_s, opzione);
    db->esegui(u"INSERT INTO ClienteOpzione VALUES ('BO1', ?, ?)"_s, opzione, valore);
}

QStringList SorvaneProva::leggi(const QString &sql) const
{
    return righeInChiaro(*db, sql);
}

QStringList righeInChiaro(Database &db, const QString &sql)
{
    QStringList righe;
    for (const Record &riga : db.tutte(sql)) {
        QStringList valori;
        // A null shows as Null and an empty text as nothing, so a test can tell them apart. Rows
        // come in the order of the query, which needs ORDER BY if that matters.
        for (const QVariant &valore : riga.valori())
            valori << (valore.isNull() ? u"Null"_s : valore.toString());
        righe << valori.join(u';');
    }
    return righe;
}
