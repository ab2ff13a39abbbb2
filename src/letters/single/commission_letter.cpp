/*
 * Fills a letter that puts forward up to three members for a municipality's commission. Each place
 * is written by scriviMembro under numbered field names, then come the signature fields, which are
 * always the president's.
 */
#include "letters/engine/college_fields.h"
#include "platform/values/format.h"
#include "platform/values/texts.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/people/registration_number.h"

namespace {

// The first member's personal data go without a number.
QString numerato(const QString &campo, size_t numero)
{
    // Field 1 is "NomeProf", field 2 "NomeProf2".
    return numero == 1 ? campo : campo + QString::number(numero);
}

// Writes one place, numbered from 1. Without a matching member the personal fields are not set at
// all, while the "commedil" ones are set to empty text.
void scriviMembro(Lettera &lettera, const Sessione &sessione, size_t numero, int cdMatr)
{
    const QString n = QString::number(numero);
    const auto iscritto = sessione.db.primaRiga(
        u"SELECT *, %1 AS titolo FROM ragioniere WHERE cd_matr = ?"_s.arg(sqlTitoloOnorifico(u"ragioniere")), cdMatr);
    const auto valore = [&](QStringView colonna) { return iscritto ? iscritto->testo(colonna) : QString(); };
    if (iscritto) {
        const auto giorno = [&](QStringView colonna) { return testoData(iscritto->data(colonna)); };
        lettera.imposta(u"TitoloProf"_s + n, valore(u"titolo"));
        lettera.imposta(numerato(u"NomeProf"_s, numero), valore(u"ds_nome"));
        lettera.imposta(numerato(u"CognomeProf"_s, numero), valore(u"ds_cognome"));
        lettera.imposta(numerato(u"LuogoNascitaProf"_s, numero), valore(u"ds_luogo_nascita"));
        lettera.imposta(numerato(u"DataNascitaProf"_s, numero), giorno(u"dt_nascita"));
        lettera.imposta(u"DataIscr%1commedil"_s.arg(n), giorno(u"dt_iscrizione"));
        lettera.imposta(u"NumIscr%1commedil"_s.arg(n), NumeroIscrizione::testo(sessione, u"C", cdMatr));
        lettera.imposta(u"TelefonoRes"_s + n, valore(u"nr_tl_res"));
    }
    QString telefono;
    // The first office number that is not blank wins; the home number has its own field.
    for (const QStringView colonna : {u"nr_tl_studio", u"nr_tl_studio2", u"nr_tl_studio3"}) {
        if (telefono.isEmpty())
            telefono = valore(colonna);
    }
    // The check on iscritto keeps an empty place really empty: without it the separator alone,
    // such as ", ", would be printed.
    const auto insieme = [&](QStringView prima, const QString &segno, QStringView poi) {
        return iscritto ? valore(prima) + segno + valore(poi) : QString();
    };
    lettera.imposta(u"nominativo%1commedil"_s.arg(n), insieme(u"ds_cognome", u" "_s, u"ds_nome").toUpper());
    lettera.imposta(u"res%1commedil"_s.arg(n), insieme(u"ds_comune_res", u", "_s, u"ds_ind_res"));
    lettera.imposta(u"recapito%1commedil"_s.arg(n), insieme(u"ds_ind_studio", u" "_s, u"ds_comune_studio"));
    lettera.imposta(u"telefono%1commedil"_s.arg(n), telefono);
}

} // namespace

// Names members for the building commission of a municipality.
Lettera letteraCommissione(const Sessione &sessione, const DatiLettera &dati)
{
    Lettera lettera(sessione, dati.modello);
    const Commissione &commissione = dati.commissione;
    const QString consiglio = testoData(commissione.consiglio);
    lettera.imposta(u"TipoCommissione"_s, commissione.tipo);
    lettera.imposta(u"Comune"_s, commissione.comune);
    lettera.imposta(u"DataConsiglio"_s, consiglio);
    lettera.imposta(u"dataconsigliocommi"_s, consiglio);
    // Always three rounds, so that places beyond the chosen members are emptied too: with two
    // members the third gets key 0. A fourth member would be ignored.
    for (size_t i = 0; i < 3; ++i)
        scriviMembro(lettera, sessione, i + 1, i < commissione.membri.size() ? commissione.membri[i] : 0);
    lettera.imposta(u"presidente"_s, CampiEnte::nomeFirmatario(sessione, Firma::Presidente, CampiEnte::TraParentesi));
    lettera.imposta(u"citta"_s, Testi::inizialiMaiuscole(sessione.collegio.citta));
    lettera.imposta(u"tpresidentea"_s, u"IL CONSIGLIO DELL'ORDINE"_s);
    lettera.imposta(u"tpresidenteb"_s, u"IL PRESIDENTE"_s);
    lettera.imposta(u"tpresidente"_s, u"IL PRESIDENTE"_s);
    return lettera;
}
