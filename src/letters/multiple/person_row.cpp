/*
 * Builds the merge fields of one person as texts under the names that templates use. DatiComuni
 * works out once what the whole batch shares; the constructor of RigaPersona starts from a copy of
 * that and adds the data from the search, the contacts, the addresses read anew from the database
 * and, for members, titles and sectors. Values pass through scrivi(), which puts them in the form
 * for a letter, and valori() hands them out in the order of the columns asked for.
 * scriviAltroOrdine() and scriviIscrizione() add fields that the constructor leaves out.
 */
#include "letters/multiple/person_row.h"

#include "letters/engine/college_fields.h"
#include "platform/values/texts.h"
#include "registers/common/people/mailing_address.h"
#include "registers/common/people/person_class.h"
#include "registers/common/places/places.h"
#include "registers/common/status/professional_title.h"
#include "registers/common/status/sections.h"

namespace StampeMultiple {

namespace {

using enum IndirizzoPostale::Tipo;
using enum IndirizzoPostale::Parte;

// What templates call each of his addresses: care-of, street, postcode, municipality, province, telephone, and the
// column that marks the one that he is written to.
const QMap<IndirizzoPostale::Tipo, QStringList> nomi{
    {Altro, u"PressoAltri IndirizzoAltri CapAltri LocalitaAltri ProvAltri TelAltri"_s.split(u' ')},
    {Studio, u"PressoStudioProf IndStudioProf CapStudioProf ComuneStudioProf ProvStudioProf TelStudioProf "
             "CorrispondenzaStudio"_s.split(u' ')},
    {Residenza,
     u"- IndResidProf CapResidProf ComuneResidProf ProvResidProf TelResidProf CorrispondenzaResidenza"_s.split(u' ')},
    {Domicilio,
     u"- IndDomicilio CapDomicilio ComuneDomicilio ProvDomicilio TelDomicilio CorrispondenzaDomicilio"_s.split(u' ')}};

// Written into the query by telefonoEFax() and looked for by consentito() to cut the fax off
// again, so both must use the same text.
const QString inizioFax = u" Fax: "_s;

QString telefonoEFax(QStringView telefono, QStringView fax)
{
    // In SQL a missing number makes its whole half NULL, label included. 123 and 456 give "Tel:
    // 123 Fax: 456"; without a fax a blank follows the telephone, and with neither just the blank
    // is left.
    return u"COALESCE('Tel: ' || NULLIF(trim(%1), ''), '') || COALESCE('%3' || NULLIF(trim(%2), ''), ' ')"_s.arg(
        telefono, fax, inizioFax);
}

QString sqlRecapiti(const QString &classe)
{
    const bool praticante = classe == u"P";
    const SqlPosta posta(classe);
    QStringList colonne{posta.di(Altro, Via) + u" IS NOT NULL AS flg_invio_corr"_s};
    QMap<IndirizzoPostale::Tipo, QString> tipi;
    // The column tipo is to hold the number of the kind, so each kind is mapped to its number as
    // text for secondo().
    for (const auto &[tipo, suoi] : nomi.asKeyValueRange()) {
        tipi[tipo] = QString::number(tipo);
        const auto aggiungi = [&](int posto, const QString &valore) { colonne << valore + u" AS "_s + suoi[posto]; };
        // A "-" in the table marks a kind without care-of. For trainees just the other address has
        // one.
        if (suoi[0] != u"-" && (tipo == Altro || !praticante))
            aggiungi(0, posta.di(tipo, Presso));
        // Places 1 to 4 of the names in the table, in the order of these parts.
        for (int posto = 1; const IndirizzoPostale::Parte parte : {Via, Cap, Comune, Provincia})
            aggiungi(posto++, posta.di(tipo, parte));
        // A trainee's own addresses give the bare telephone, without label or fax.
        aggiungi(5, tipo == Altro || !praticante ? telefonoEFax(posta.di(tipo, Tel), posta.di(tipo, Fax))
                                                 : posta.di(tipo, Tel));
    }
    // IS also matches a name that is NULL, where = would find no row.
    return u"SELECT %1, %2 AS tipo FROM %3 WHERE cd_matr = ? AND ds_cognome IS ? AND ds_nome IS ?"_s.arg(
        colonne.join(u", "), posta.secondo(tipi), tabellaPersona(classe).nome);
}
// Built at program start from nomi and inizioFax, which must therefore stay above these two lines.
const QString recapitiIscritto = sqlRecapiti(u"C"_s);
const QString recapitiPraticante = sqlRecapiti(u"P"_s);

bool eUnGiorno(const QString &testo)
{
    static const QRegularExpression giorno(uR"(^\d{4}-\d\d-\d\d( \d\d:\d\d:\d\d)?$)"_s);
    // The two quick tests spare the regular expression for the many texts that are no dates.
    return testo.size() >= 10 && testo[4] == u'-' && giorno.match(testo).hasMatch();
}

} // namespace

QString NomeFirmatario(const Sessione &sessione, Firma carica)
{
    if (sessione.collegio.codiceCliente == u"QZA-01")
        return Testi::inizialiMaiuscole(CampiEnte::nomeFirmatario(sessione, carica, CampiEnte::ComeVuoleLEnte));
    return CampiEnte::nomeFirmatario(sessione, carica, CampiEnte::ConTitolo);
}

bool iniziaConVocale(const QString &testo)
{
    // Just the five plain vowels count, small or capital; an accented first letter or an empty
    // text gives false.
    return !testo.isEmpty() && u"AEIOU"_s.contains(testo.front().toUpper());
}

// Without a protocol number ProtocolloEsteso stays empty too, rather than showing its label alone.
DatiComuni::DatiComuni(const Sessione &sessione, const Lotto &lotto, PerChi chi)
    : sessione(sessione),
      lotto(lotto),
      chi(chi),
      conSezioni(Sezioni::esistono(sessione)),
      valori{{u"DataDocumento"_s, testoData(lotto.dataDocumento)},
             {u"NrDocumento"_s, lotto.protocollo},
             {u"ProtocolloEsteso"_s, lotto.protocollo.isEmpty() ? QString() : u"Prot. n. "_s + lotto.protocollo},
             {u"Presidente"_s, NomeFirmatario(sessione, Firma::Presidente)},
             {u"Segretario"_s, NomeFirmatario(sessione, Firma::Segretario)}}
{
}

// The position must lie within the people of the batch, as the access isn't checked.
RigaPersona::RigaPersona(const DatiComuni &comuni, size_t posizione)
    : sessione(comuni.sessione),
      elenco(comuni.lotto.persone[posizione]),
      cdMatr(elenco.intero(u"cd_matr")),
      praticante(comuni.lotto.praticanti()),
      consensi(Consensi::leggi(sessione, comuni.lotto.profilo, comuni.lotto.classe, cdMatr).value_or(Consensi{})),
      m_tutto(comuni.chi == PerChi::Lui),
      m_valori(comuni.valori)
{
    m_valori.reserve(160);
    // Each pair is the template's name and the field of the record; a word without "=" serves as
    // both. The pieces of text are joined and then split at blanks, so each one but the last must
    // end in a blank.
    copia(u"Cognome=ds_cognome Nome=ds_nome Titolo=titolo Sesso=cd_sesso "
          "DataNascita=dt_nascita ComuneNascita=ds_luogo_nascita ProvNascita=cd_sg_prov_nascita "
          "IndirizzoRes=ds_ind_res CapRes=cd_cap_res ComuneRes=ds_comune_res ProvRes=cd_sg_prov_res "
          "IndirizzoStudio=ds_ind_studio CapStudio=cd_cap_studio ComuneStudio=ds_comune_studio "
          "ProvStudio=cd_sg_prov_studio DataLaurea=data_titolo_studio CittaLaurea=ds_citta IndirizzoLaurea=ds_titolo "
          "IstitutoLaurea=ds_istituto AnnoAbilitazione=SessioneAbilitazione ProvinciaAbilitazione "
          "DataNullaOsta=dt_nulla_osta DataDelibera=dt_istruttoria NrDelibera=nr_delibera DataDomanda=cd_data_pres "
          "NrProtDomanda=nr_protocollo DataProtDomanda=dt_protocollo DataDecesso=dt_decesso "
          "DataIscrizione=dt_iscrizione NrIscrizione=NumeroIscrizione Note=Annotazioni");
    // Follows the place in the batch: starting from 100, the third person has position 2 and gets
    // 102. The sum is made in 64 bits so that a high start can't overflow.
    if (comuni.lotto.progressivo) {
        const QString numero = QString::number(*comuni.lotto.progressivo + qint64(posizione));
        scrivi(u"Progressivo"_s, numero);
        scrivi(u"NumeroEsteso"_s, u"Lettera n. "_s + numero);
    }
    if (mostra(&Consensi::codiceFiscale))
        copia(u"CodiceFiscale=cd_fiscale");
    // What isn't allowed is not written at all, and valori() then gives an empty text for it.
    if (consensi.email)
        copia(u"eMail=ds_internet");
    if (consensi.pec)
        copia(u"Pec=ds_legalmail");
    if (!praticante) {
        scrivi(u"Ravi/Elenco"_s, elenco.vero(u"fl_iscritto_elenco") ? u"Elenco Speciale"_s : u"Ravi professionale"_s);
        scrivi(u"TitoloProfessionale"_s, titoloProfessionale(sessione, cdMatr, elenco.testo(u"Sezione").remove(u'-')));
    }
    scriviRecapiti();
    if (comuni.conSezioni)
        copia(u"Sezione");
    if (comuni.conSezioni && !praticante) // under a trainee's key stand the sectors of a member
        scriviSettori();
    // Must follow scriviSettori(), which writes the title that it looks at. It becomes 1 or 0, and
    // 0 when there is no title.
    scrivi(u"IsVocale"_s, int(iniziaConVocale((*this)[u"TitoloDpr328"_s])));
}

void RigaPersona::scrivi(const QString &colonna, const QVariant &valore)
{
    QString testo = valore.toString();
    // The day is taken from position 8, the month from 5 and the year from the start, so
    // yyyy-MM-dd becomes dd/MM/yyyy and a time after it is dropped.
    if (eUnGiorno(testo))
        testo = testo.mid(8, 2) + u'/' + testo.mid(5, 2) + u'/' + testo.left(4);
    // The pair goes first, so that one line break becomes one blank and not two. An earlier value
    // under the same name is replaced.
    m_valori[colonna] = testo.replace(u"\r\n"_s, u" "_s).replace(u'\r', u' ').replace(u'\n', u' ').replace(u'\t', u' ');
}

void RigaPersona::copia(QStringView coppie, const Record &da)
{
    for (const QStringView coppia : coppie.tokenize(u' ')) {
        const qsizetype uguale = coppia.indexOf(u'=');
        // Without "=" the index is -1, so sliced(0) takes the whole word as the field.
        scrivi((uguale < 0 ? coppia : coppia.first(uguale)).toString(), da.valore(coppia.sliced(uguale + 1)));
    }
}

QStringList RigaPersona::valori(const QStringList &colonne) const
{
    QStringList riga;
    riga.reserve(colonne.size());
    // A name that was never written gives an empty text, so the row is as long as the list of
    // columns.
    for (const QString &colonna : colonne)
        riga << m_valori.value(colonna);
    return riga;
}

void RigaPersona::scriviRecapiti()
{
    // He may have got another key since the search: an applicant gives his up when he is registered.
    const auto recapiti = sessione.db.primaRiga(praticante ? recapitiPraticante : recapitiIscritto, cdMatr,
                                                elenco.valore(u"ds_cognome"), elenco.valore(u"ds_nome"));
    esigi(recapiti.has_value(),
          u"Attenzione, professionista non trovato durante l'elaborazione delle informazioni di stampa!\n%1 %2"_s.arg(
              elenco.testo(u"ds_cognome"), elenco.testo(u"ds_nome")));
    // The query already names its columns as the templates do, so they are written as they come.
    for (int i = 0; const QString &colonna : recapiti->colonne().nomi())
        scrivi(colonna, recapiti->valore(i++));
    // Rewrites the telephones just stored, leaving what the consents allow. It must come before
    // TelFaxCorr is copied from them below.
    for (const auto &[tipo, suoi] : nomi.asKeyValueRange())
        scrivi(suoi[5], consentito(m_valori[suoi[5]], tipo));

    const auto tipo = IndirizzoPostale::Tipo(recapiti->intero(u"tipo"));
    // Counted from Altro, which gives 0.
    scrivi(u"FlagRecapitoProf"_s, int(tipo) - int(Altro)); // in the order of the kinds
    const QStringList suoi = nomi.value(tipo);
    // For a kind without care-of the name is "-", under which nothing is stored, so PressoCorr
    // isn't written.
    if (const QString presso = m_valori.value(suoi.value(0)); !presso.isEmpty())
        scrivi(u"PressoCorr"_s, QString(u"c/o "_s + presso));
    int posto = 0;
    // Places 1 to 5 of the chosen address are copied to the fields for the correspondence.
    for (const QString &colonna : {u"IndirizzoCorr"_s, u"CapCorr"_s, u"ComuneCorr"_s, u"ProvCorr"_s, u"TelFaxCorr"_s})
        scrivi(colonna, m_valori.value(suoi.value(++posto)));
    // The count is now 6. Altro has six names, 0 to 5, and so no column to mark; the other kinds
    // have a seventh, which gets the mark.
    if (++posto < suoi.size())
        scrivi(suoi[posto], u"C"_s);
}

// Telephone and fax of an address. The other address has no consent of its own: it needs both.
QString RigaPersona::consentito(const QString &telefonoEFax, IndirizzoPostale::Tipo tipo) const
{
    // The office goes by its own consent, residence and domicile by that of the residence, and
    // Altro by both.
    const bool conStudio = tipo == Studio || tipo == Altro;
    const bool conResidenza = tipo != Studio;
    // For "Tel: 123 Fax: 456" this is 8, which leaves "Tel: 123" and " Fax: 456". Without a fax it
    // is -1, and left() then gives the whole text.
    const qsizetype fax = telefonoEFax.indexOf(inizioFax);
    QString testo;
    if ((!conStudio || mostra(&Consensi::TelStudio1)) && (!conResidenza || mostra(&Consensi::TelRes1)))
        testo = telefonoEFax.left(fax);
    if (fax >= 0 && (!conStudio || mostra(&Consensi::FaxStudio1)) && (!conResidenza || mostra(&Consensi::FaxRes1)))
        testo += telefonoEFax.sliced(fax);
    return testo;
}

void RigaPersona::scriviSettori()
{
    // The order decides which title comes first in TitoloDpr328, and so also the value of
    // IsVocale.
    settori = sessione.db.tutte(
        u"SELECT s.NomeSezione, s.NomeSettore, s.Titolo, s.Descrizione, r.SessioneAbil, r.LuogoAbil, r.IstitutoAbil, "
        "r.DataAbil FROM Settori_Rag r JOIN tb_settori s USING (Sezione, Settore) "
        "WHERE r.cd_matr = ? AND s.AppName = ? ORDER BY r.DataAbil"_s,
        cdMatr, sessione.edizione.codice);
    // Hides the table of address names within this method.
    QStringList nomi, titoli;
    for (const Record &settore : settori) {
        nomi << (sessione.edizione.e({u"FALCORIN"})
                     ? settore.testo(u"Descrizione")
                     : QString(settore.testo(u"NomeSezione") + u" - "_s + settore.testo(u"NomeSettore")));
        const QString titolo = settore.testo(u"Titolo");
        // Raises the first letter alone; an empty title stays empty.
        titoli << titolo.left(1).toUpper() + titolo.mid(1);
    }
    scrivi(u"SezioneSettore"_s, nomi.join(u", "_s));
    scrivi(u"TitoloDpr328"_s, titoli.join(u", "_s));
}

void RigaPersona::scriviAltroOrdine(const QString &codice, bool perNome)
{
    if (codice.isEmpty())
        return;
    // The code is compared with the name or with the abbreviation, as perNome says. If nothing
    // matches, no field is written and the templates get empty texts.
    const QString sql = u"SELECT * FROM ElencoOrdini WHERE CodTipoOrdine = ? AND %1 = ?"_s;
    if (const auto ordine =
            sessione.db.primaRiga(sql.arg(perNome ? u"Ordine" : u"Sigla"), sessione.edizione.siglaTipoOrdine, codice))
        copia(u"IndirizzoOrdineTrasf=indirizzo ComuneOrdineTrasf=Comune ProvinciaOrdineTrasf=provincia "
              "CapOrdineTrasf=cap OrdineTrasf=Ordine",
              *ordine);
}

void RigaPersona::scriviIscrizione()
{
    // Splits the address that the constructor has stored under IndirizzoRes into street and house
    // number.
    const auto [via, civico] = Luoghi::separaIndirizzoCivico((*this)[u"IndirizzoRes"_s]);
    scrivi(u"InarViaRes"_s, via);
    scrivi(u"InarCivicoRes"_s, civico);
    // Without a date of first registration dt_istruttoria takes its place, the same field that
    // fills DataDelibera.
    copia(elenco.nullo(u"dt_prima_iscrizione") ? u"DataPrimaIscrizione=dt_istruttoria"
                                               : u"DataPrimaIscrizione=dt_prima_iscrizione");
}

} // namespace StampeMultiple
