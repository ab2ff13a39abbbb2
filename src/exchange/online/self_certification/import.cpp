/*
 * Turns the self-certifications that a member has sent, and that are not yet marked as fetched,
 * into changes to his record and rows among his activities. ImportaAutocertificazioni feeds the
 * forms in turn to one Importazione, whose leggi gathers items, changed columns and a text of
 * differences in memory, asking the user on the way. It writes nothing itself but returns two
 * functions: segna, which marks the forms on the remote side, and one that runs scrivi. Both refer
 * to the session, and segna to the remote connection too, so these must outlive them.
 */
#include "exchange/online/self_certification/import.h"

#include "exchange/online/link/differences.h"
#include "exchange/online/link/remote_rows.h"
#include "exchange/online/self_certification/items.h"
#include "platform/values/format.h"
#include "platform/values/long_work.h"
#include "platform/values/texts.h"

namespace Sorvane {

namespace {

struct Autocertificazione
{
    int anno;
    QDate compilata;
    std::vector<VoceAutocertificazione> voci;
};

// All that a member's forms do to the register, worked out before anything is written.
class Importazione
{
public:
    Importazione(const Sessione &sessione, const Record &iscritto, int annoRecente)
        : m_sessione(sessione), m_iscritto(iscritto), m_annoRecente(annoRecente)
    {
    }

    void leggi(const Record &modulo, const TipoAutocertificazione &tipo);
    QString scrivi(int IdAggiornamento) const;

private:
    void aggiorna(const Record &modulo, const TipoAutocertificazione &tipo);
    void esercizio(bool esercita, QDate dichiarato);
    void assicurazione(const Record &modulo);
    void revisore(const Record &modulo, bool altriDati);
    void datiRevisore(const Record &modulo);
    bool chiedi(const QString &domanda) const;

    void imposta(const QString &colonna, const QVariant &valore);
    void impostaSegno(const QString &campo, const QString &colonna, bool valore);
    void AggiungiDifferenza(const QString &campo, const QString &ravi, const QString &web);
    void ScriviVoceAutocertificazione(int IdAggiornamento, const Autocertificazione &modulo,
                                      const VoceAutocertificazione &voce) const;

    const Sessione &m_sessione;
    Record m_iscritto; // as the forms read so far leave him
    const int m_annoRecente; // an older form says nothing about him as he is now
    // Keyed by column, so a later form replaces the value of an earlier one and scrivi needs a
    // single UPDATE.
    QVariantMap m_cambiati;
    std::vector<Autocertificazione> m_moduli;
    QString m_differenze;
};

void Importazione::leggi(const Record &modulo, const TipoAutocertificazione &tipo)
{
    // The age test below and the codes of the activities rest on the year, so a form without one
    // stops the import.
    esigi(!modulo.nullo(u"Doc_Anno"), u"Nell'autocertificazione di %1 %2 manca l'anno!"_s.arg(
                                          m_iscritto.testo(u"ds_cognome"), m_iscritto.testo(u"ds_nome")));
    m_moduli.push_back(
        {modulo.intero(u"Doc_Anno"), modulo.data(u"Doc_DataCompilazione"), vociDichiarate(modulo, tipo)});
    // With 2023 in the register and forms for 2022 and 2024, m_annoRecente is 2024: both forms go
    // among the activities, but only the second touches the record. An equal year passes, so a new
    // form for the same year still counts.
    if (modulo.intero(u"Doc_Anno") >= m_annoRecente)
        aggiorna(modulo, tipo);
    // The heading goes before all the text so far: after two forms both headings stand on top, the
    // later first, and the differences follow in the order of reading.
    m_differenze.prepend(u"Aggiornata Autocertificazione inserita il %1\r\n"_s.arg(testoData(modulo.data(u"InsData"))));
}

// A box counts only if the type of form has its section.
void Importazione::aggiorna(const Record &modulo, const TipoAutocertificazione &tipo)
{
    if (tipo.flAutocertificazioneEsercizioAttivitaProf && modulo.vero(u"Campi_EsercizioAttivitaProfSi"))
        esercizio(true, modulo.data(u"Doc_DataCompilazione"));
    if (tipo.flAutocertificazioneEsercizioAttivitaProf && modulo.vero(u"Campi_EsercizioAttivitaProfNo"))
        esercizio(false, modulo.data(u"Doc_DataCompilazione"));
    if (tipo.flAutocertificazioneAssicurazione)
        assicurazione(modulo);
    if (tipo.flAutocertificazioneRevisoreLegale)
        revisore(modulo, tipo.flAutocertificazioneRevisoreLegaleAltriDati);
}

void Importazione::esercizio(bool esercita, QDate dichiarato)
{
    impostaSegno(u"Attività Professionale"_s, u"fl_attivita_ex"_s, esercita);
    impostaSegno(u"Non esercente"_s, u"fl_non_esercente"_s, !esercita);
    // What he had resumed he has given up by now; the year in which he did so keeps its day.
    const QDate ripresa = m_iscritto.data(u"dt_ripresa_attivita");
    // Ended on 30 June 2018 and resumed on 1 March 2020, a no declared on 15 January 2024 moves
    // the end to that day; a further no finds the end after the resumption and leaves it. Without
    // isValid a member with neither date would pass, since a null QDate sorts before valid ones
    // and equals itself.
    if (!esercita && ripresa.isValid() && ripresa < dichiarato && m_iscritto.data(u"dt_fine_attivita") <= ripresa)
        imposta(u"dt_fine_attivita"_s, dichiarato);
}

void Importazione::assicurazione(const Record &modulo)
{
    const auto polizza = [&](bool stipulata) {
        const QString riassunto = stipulata ? riassuntoPolizza(modulo) : u""_s;
        AggiungiDifferenza(u"Assicurazione Professionale"_s, m_iscritto.testo(u"ds_assicurazione").trimmed(),
                           riassunto);
        imposta(u"ds_assicurazione"_s, riassunto);
        // Kept in cents: a ceiling of 1,000,000 euro is stored as 100000000, and no policy as 0.
        imposta(u"nr_assicurazione_massimale"_s,
                stipulata ? modulo.euro(u"Campi_AssicurazioneSi_Massimale").centesimi() : 0);
    };
    if (modulo.vero(u"Campi_AssicurazioneSi"))
        polizza(true);
    if (modulo.vero(u"Campi_AssicurazioneNo_NoIncarichiDirettiClientela")
        || modulo.vero(u"Campi_AssicurazioneNo_AltriMotivi"))
        polizza(false);
    // The flag is written even when false, so a form without this box clears it. The studio's
    // policy comes last and so prevails over a refusal ticked in the same form. With no box ticked
    // at all, the stored policy stays.
    const bool delloStudio = modulo.vero(u"Campi_AssicurazioneSiAssTramiteStudioAssociato");
    impostaSegno(u"Assicurazione dello studio"_s, u"fl_assicurazione_studio"_s, delloStudio);
    if (delloStudio)
        polizza(true);
}

void Importazione::revisore(const Record &modulo, bool altriDati)
{
    const QString campo = u"Revisore Legale"_s;
    const QString segno = u"fl_revisore_conta"_s;
    const QString nota = altriDati ? notaRevisore(modulo) : QString();
    const bool dichiarato = modulo.vero(u"Campi_RevLegSi");
    // A yes sets the sign in m_iscritto, so the next test finds it and goes on to ask about the
    // data, where the type has them. After a no the sign is still off and the second question is
    // not asked.
    if (dichiarato && !m_iscritto.vero(segno)
        && chiedi(u" ha dichiarato di essere un revisore legale:\r\n"_s + nota
                  + u"Vuoi aggiungere l'abilitazione 'Revisore Legale' in Ravi?"_s))
        impostaSegno(campo, segno, true);
    if (dichiarato && altriDati && m_iscritto.vero(segno)
        && chiedi(u" ha aggiornato le informazioni del revisore legale nel modulo di autocertificazione:\r\n"_s + nota
                  + u"Vuoi aggiornare queste informazioni in Ravi?"_s))
        datiRevisore(modulo);
    if (modulo.vero(u"Campi_RevLegNo") && m_iscritto.vero(segno)
        && chiedi(u" ha dichiarato di NON essere un revisore legale:\r\n"
                  "Vuoi eliminare l'abilitazione 'Revisore Legale' in Ravi?"_s)) {
        // With the sign go the decree, gazette and registration data, which would otherwise stay
        // behind for a member no longer marked as an auditor.
        impostaSegno(campo, segno, false);
        for (const QString &colonna : {u"dt_decreto_rev"_s, u"dt_gazzetta_rev"_s, u"nr_iscr_rev"_s})
            imposta(colonna, {});
        imposta(u"nr_gazzetta_rev"_s, u""_s);
    }
}

void Importazione::datiRevisore(const Record &modulo)
{
    const auto giorno = [&](const QString &campo, const QString &colonna, QDate dichiarato) {
        AggiungiDifferenza(campo, testoData(m_iscritto.data(colonna)), testoData(dichiarato));
        imposta(colonna, testoONull(dichiarato.toString(Qt::ISODate)));
    };
    giorno(u"RL: Data Decreto Min."_s, u"dt_decreto_rev"_s, modulo.data(u"Campi_RevLeg_DataDecretoMinisteriale"));
    giorno(u"RL: Data Gazzetta"_s, u"dt_gazzetta_rev"_s, modulo.data(u"Campi_RevLeg_DataGazzetta"));

    // Cut to the column's length before the comparison, so that what is compared is what gets
    // stored and a long number does not look changed at every import.
    const QString gazzetta = m_sessione.schema.taglia(u"ragioniere", u"nr_gazzetta_rev",
                                                      modulo.testo(u"Campi_RevLeg_NumGazzetta").trimmed());
    AggiungiDifferenza(u"RL: Num. Gazzetta"_s, m_iscritto.testo(u"nr_gazzetta_rev").trimmed(), gazzetta);
    imposta(u"nr_gazzetta_rev"_s, maiNullo(gazzetta));
    const QString numero = modulo.testo(u"Campi_RevLeg_NumIscrizione");
    if (!modulo.nullo(u"Campi_RevLeg_NumIscrizione"))
        AggiungiDifferenza(u"RL: Num. Iscrizione"_s, m_iscritto.testo(u"nr_iscr_rev").trimmed(), numero);
    imposta(u"nr_iscr_rev"_s, maiNullo(numero));
}

bool Importazione::chiedi(const QString &domanda) const
{
    const Risposta risposta = m_sessione.dialogo.domanda(
        u"Il professionista %1 %2 (%3)%4"_s.arg(m_iscritto.testo(u"ds_cognome"), m_iscritto.testo(u"ds_nome"),
                                                m_iscritto.testo(u"cd_fiscale"), domanda),
        u"Aggiornamento Autocertificazione"_s, {Risposta::Si, Risposta::No, Risposta::Annulla}, Icona::Avviso,
        Risposta::Annulla);
    // Annulla gives up all the member's forms and not this question alone. It can, as nothing has
    // been written yet.
    if (risposta == Risposta::Annulla)
        throw Interrotto(u"Aggiornamento interrotto dall'utente!"_s);
    return risposta == Risposta::Si;
}

// Keeps two copies in step: m_iscritto, with which later answers are compared, and m_cambiati for
// the UPDATE. The old value is lost here, so AggiungiDifferenza has to come first.
void Importazione::imposta(const QString &colonna, const QVariant &valore)
{
    m_iscritto.imposta(colonna, valore);
    m_cambiati.insert(colonna, valore);
}

void Importazione::impostaSegno(const QString &campo, const QString &colonna, bool valore)
{
    AggiungiDifferenza(campo, Testi::siNo(m_iscritto.valore(colonna)), Testi::siNo(valore));
    imposta(colonna, valore);
}

void Importazione::AggiungiDifferenza(const QString &campo, const QString &ravi, const QString &web)
{
    // Case and blanks at the ends do not count: "Alfa " against "ALFA" adds no line, even if the
    // new spelling is then stored.
    if (ravi.trimmed().toUpper() != web.trimmed().toUpper())
        m_differenze += testoDifferenza(campo, true, ravi, web);
}

// Opens no transaction of its own: the deletes, inserts and update hold together only if the
// caller has one open.
QString Importazione::scrivi(int IdAggiornamento) const
{
    Database &db = m_sessione.db;
    const int cdMatr = m_iscritto.intero(u"cd_matr");
    for (const Autocertificazione &modulo : m_moduli) {
        // A newer form takes the place of the one for the same year.
        db.esegui(u"DELETE FROM altreattivita WHERE cd_matr = ? AND tipo_att = '1' AND Progressivo = ?"_s, cdMatr,
                  modulo.anno);
        for (const VoceAutocertificazione &voce : modulo.voci)
            ScriviVoceAutocertificazione(IdAggiornamento, modulo, voce);
    }
    if (!m_cambiati.isEmpty())
        db.aggiorna(u"ragioniere"_s, m_cambiati, {u"cd_matr = ?"_s, {cdMatr}});
    return m_differenze;
}

void Importazione::ScriviVoceAutocertificazione(int IdAggiornamento, const Autocertificazione &modulo,
                                                const VoceAutocertificazione &voce) const
{
    Database &db = m_sessione.db;
    // Year and item in one number: 2024 and 210 give 20240210. Items must stay below 10000, or
    // they would run into the next year.
    const int codice = modulo.anno * 10000 + voce.numero;
    const QString breve = QString::number(modulo.anno) + u' ' + voce.breve;
    db.esegui(
        u"INSERT INTO SorvaneAltriDati (IdAggiornamento, TipoCombo, chiave, Valore, Data) VALUES (?, ?, ?, ?, ?)"_s,
        IdAggiornamento, u"QPD %1"_s.arg(codice), breve, maiNullo(voce.nota), modulo.compilata);
    // The description is shared among members: the first to give an answer for a year creates the
    // row, and those after him find it and leave its text alone.
    db.esegui(u"INSERT INTO tb_attivita (tipo_att, cd_att, descrizione, descrizione_estesa) VALUES ('1', ?, ?, ?) "
              "ON CONFLICT DO NOTHING"_s,
              codice, breve, voce.dichiarazione);
    db.esegui(u"INSERT INTO altreattivita (cd_matr, tipo_att, cd_att, ds_descrizione, Progressivo, dt_att) "
              "VALUES (?, '1', ?, ?, ?, ?)"_s,
              m_iscritto.intero(u"cd_matr"), codice, maiNullo(voce.nota), modulo.anno, modulo.compilata);
}

TipoAutocertificazione tipoDi(const Record &modulo, const clsSorvane &servizio, Dialogo &dialogo)
{
    try {
        return RicercaTipoAutocertificazione(servizio, modulo.intero(u"IdTipoAutocertificazione"));
    } catch (const Rifiuto &causa) {
        // The cause is shown now, because the refusal thrown next carries a different text.
        dialogo.mostra(causa.testo, causa.icona);
        throw Rifiuto(u"Il tipo di autocertificazione ricevuta non esiste!"_s);
    }
}

} // namespace

AutocertificazioniLette ImportaAutocertificazioni(const Sessione &sessione, const clsSorvane &servizio,
                                                  int IDAnagrafica, int cdMatr)
{
    Database &cnn = servizio.Cnn();
    // In the order of the keys, so that where two forms set the same column the last one read
    // prevails.
    const auto moduli = cnn.tutte(u"SELECT * FROM AutocertificazioneUtente WHERE IDAnagrafica = ? "
                                  "AND flgDatiScaricatiInAlbo = 0 ORDER BY IDAutocertificazioneUtente"_s,
                                  IDAnagrafica);
    QVariantList chiavi;
    for (const Record &modulo : moduli)
        chiavi << modulo.valore(u"IDAutocertificazioneUtente");
    // Marks by key the forms read here, so one that has come in meanwhile stays unfetched. The
    // second statement then sets flgModificato for a member who still has such a form.
    const auto segna = [&cnn, &sessione, chiavi, IDAnagrafica] {
        if (!chiavi.isEmpty())
            cnn.aggiorna(
                u"AutocertificazioneUtente"_s,
                {{u"flgDatiScaricatiInAlbo"_s, true}, {u"DataScaricamentoDatiInAlbo"_s, sessione.dialogo.adesso()}},
                traValori(u"IDAutocertificazioneUtente"_s, chiavi));
        cnn.esegui(u"UPDATE Anagrafica SET flgModificato = 1 WHERE IDAnagrafica = ? AND EXISTS (SELECT 1 "
                   "FROM AutocertificazioneUtente a WHERE a.IDAnagrafica = Anagrafica.IDAnagrafica "
                   "AND a.flgDatiScaricatiInAlbo = 0)"_s,
                   IDAnagrafica);
    };
    // With no forms segna still has work: it skips the marking, but looks for a form that has
    // arrived since.
    if (moduli.empty())
        return {.segna = segna};
    const auto iscritto = sessione.db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
    esigi(iscritto.has_value(), u"Anagrafica non trovata su Ravi con questo cd_matr!"_s);

    int annoRecente =
        sessione.db.valore(u"SELECT MAX(Progressivo) FROM altreattivita WHERE cd_matr = ? AND tipo_att = '1'"_s, cdMatr)
            .toInt();
    // The years of all the forms go in before the first leggi; otherwise an old form read first
    // could pass as the newest. Without stored activities the start is 0, since MAX gives NULL and
    // toInt makes 0 of it.
    for (const Record &modulo : moduli)
        annoRecente = std::max(annoRecente, modulo.intero(u"Doc_Anno"));
    Importazione importazione(sessione, *iscritto, annoRecente);
    for (const Record &modulo : moduli)
        importazione.leggi(modulo, tipoDi(modulo, servizio, sessione.dialogo));
    // The lambda holds its own copy of importazione, as the local one ends with this function.
    return {int(moduli.size()), segna,
            [importazione](int IdAggiornamento) { return importazione.scrivi(IdAggiornamento); }};
}

} // namespace Sorvane
