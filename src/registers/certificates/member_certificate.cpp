/*
 * Builds a member's certificate as a letter whose named fields are filled from his row, his
 * history and his studies. certificatoIscritto reads the row, opens the letter on the requested
 * template and runs the steps of Certificato, which write into that one letter. The print data,
 * the person and the registration go into it whatever the template; the template's name then
 * decides which further words are needed, and whether the transfer clearance replaces the paper
 * and the study title. The signature is written last.
 */
#include "letters/engine/college_fields.h"
#include "letters/engine/standing.h"
#include "platform/values/format.h"
#include "prints/data/member_row.h"
#include "prints/data/study_queries.h"
#include "registers/certificates/certificates.h"
#include "registers/certificates/wording.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/places/places.h"
#include "registers/common/status/history.h"
#include "registers/common/status/professional_title.h"

using namespace Certificati;

namespace {

// Keeps its own copy of the member's row, because the constructor changes it. The session and the
// letter are held by reference and must outlive the object. m_storia must stay declared before
// m_iscrizione, which is taken from it.
class Certificato
{
public:
    // Speaks of his latest registration on that register: he may have another one by now.
    Certificato(const Sessione &sessione, const Record &iscritto, bool elenco, Lettera &lettera)
        : m_sessione(sessione),
          m_iscritto(iscritto),
          m_elenco(elenco),
          m_storia(Storia::di(sessione, iscritto.intero(u"cd_matr"))),
          m_iscrizione(m_storia.iscrizione(elenco)),
          m_lettera(lettera),
          m_parole{lettera, iscritto.testo(u"cd_sesso") == u"M"}
    {
        // Puts the chosen registration into the copied row. The later steps read the number and
        // the sections from m_iscritto, not from the row passed in, so this has to happen before
        // any of them.
        m_iscrizione.scriviIn(m_iscritto, elenco);
    }

    // A stamp-duty template is none of these: it takes the general wording.
    bool e(const QString &nome) const { return m_lettera.modello() == nome || m_lettera.modello() == u'i' + nome; }

    void datiDiStampa();
    void persona();
    void iscrizione();
    void revisore();
    void titoloDiStudio();
    void nullaOsta();
    void parolePerModello();

private:
    int chiave() const { return m_iscritto.intero(u"cd_matr"); }
    QString numeroEsteso() const;
    QString gazzetta() const;
    // Callers take an empty text to mean that the date is missing.
    QString giorno(QStringView colonna) const { return testoData(m_iscritto.data(colonna)); }

    const Sessione &m_sessione;
    Record m_iscritto;
    const bool m_elenco;
    const Storia m_storia;
    const Storia::Iscrizione m_iscrizione;
    Lettera &m_lettera;
    // Masculine only for M in cd_sesso; any other value, an empty one too, takes the feminine
    // words.
    const Concordanza m_parole;
};

// Where he has two the first one's date stands between them: "A 12 dal 01/02/2000, B 5"; the template adds the
// second's.
QString Certificato::numeroEsteso() const
{
    const QString numero =
        NumeroIscrizione::testo(m_sessione.db, NumeroIscrizione::espressioneTesto(m_sessione, u"C"), m_iscritto);
    const bool due = !m_iscrizione.seconda.lettera.isEmpty();
    // "A 12, B 5" has its comma replaced by " dal 01/02/2000, ". Every ", " in the text would be
    // replaced, so this relies on the number having that separator only between the two sections.
    return due ? QString(numero).replace(u", "_s, u" dal %1, "_s.arg(testoData(m_iscrizione.sezione.dal))) : numero;
}

void Certificato::datiDiStampa()
{
    const Condizione titolo = Stampe::SQLTitoloStudioProf().di(chiave());
    m_lettera.InserisciFormFieldDaSQL(titolo.testo, 1, titolo.valori);
    const Condizione dati = Stampe::SQLProfessionista(m_sessione).di(chiave());
    m_lettera.InserisciFormFieldDaSQL(dati.testo, 2, dati.valori);
    // The stamp-duty certificate of an auditor reads these, which only some editions' print row has.
    m_lettera.impostaDaSQL(u"SELECT dt_decreto_rev AS DataDecretoRev, dt_gazzetta_rev AS DataGazzettaRev, "
                           "nr_gazzetta_rev AS NrGazzettaRev FROM ragioniere "
                           "WHERE cd_matr = ? AND dt_decreto_rev IS NOT NULL"_s,
                           chiave());
    // The same condition that the query above sets on the row: without a decree date the clause
    // about the gazette isn't set, even if a gazette number is recorded.
    if (m_iscritto.data(u"dt_decreto_rev").isValid())
        m_lettera.imposta(u"congazzetta"_s, gazzetta());
}

// What the record lacks of it isn't named.
QString Certificato::gazzetta() const
{
    const QString numero = m_iscritto.testo(u"nr_gazzetta_rev");
    const QString del = giorno(u"dt_gazzetta_rev");
    if (numero.isEmpty() && del.isEmpty())
        return {};
    // Number 45 and date 01/02/2000 give ", pubblicato nella Gazzetta Ufficiale n. 45 del
    // 01/02/2000"; with the date alone the " n. 45" drops out. The leading comma belongs to the
    // clause, so that an empty result leaves no stray punctuation in the sentence.
    return u", pubblicato nella Gazzetta Ufficiale"_s + (numero.isEmpty() ? numero : u" n. "_s + numero)
           + (del.isEmpty() ? del : u" del "_s + del);
}

void Certificato::persona()
{
    m_parole.desinenze({1, 2, 4, 5, 6, 12, 13});
    m_parole.parola(u"testo7"_s, u"il"_s, u"la"_s);
    m_parole.parola(u"Testo7a"_s, u"Sig"_s, u"Sig.ra"_s);
    // The aliases are the names of the letter's fields, so renaming one leaves the template's
    // field without its value. The honorary title is an SQL expression written for the table alias
    // r, which the FROM clause must keep.
    m_lettera.impostaDaSQL(
        u"SELECT %1 AS titolorag, "
        "ds_nome AS nome, ds_cognome AS cogno, ds_luogo_nascita AS cittanas, cd_sg_prov_nascita AS provnas, "
        "cd_fiscale AS codfiscale, dt_nascita AS datanas, ds_comune_res AS cittares, cd_sg_prov_res AS provres, "
        "cd_cap_res AS capres, ds_ind_res AS viares, ds_comune_studio AS cittastudio, cd_sg_prov_studio AS provstudio, "
        "cd_cap_studio AS capstudio, ds_ind_studio AS viastudio FROM ragioniere r WHERE cd_matr = ?"_s.arg(
            sqlTitoloOnorifico(u"r")),
        chiave());
}

void Certificato::iscrizione()
{
    m_lettera.imposta(u"nalbo"_s, m_iscritto.testo(u"nr_collegio"));
    m_lettera.imposta(u"numeroesteso"_s, numeroEsteso());
    const Storia::Sezione &seconda = m_iscrizione.seconda;
    // With two sections this is the date of the second, since numeroEsteso has already put the
    // first one's inside the number. The professional title is also looked up as of this date, for
    // both sections together.
    const QDate dal = seconda.lettera.isEmpty() ? m_iscrizione.sezione.dal : seconda.dal;
    const QString titolo =
        titoloProfessionale(m_sessione, chiave(), m_iscritto.testo(u"Set") + m_iscritto.testo(u"SetBis"), dal);
    // Without a title the field is set to an empty text and the sentence closes up; otherwise the
    // clause brings its own commas.
    m_lettera.imposta(u"contitolo"_s,
                      titolo.isEmpty() ? titolo : u", con il titolo professionale di %1,"_s.arg(titolo));
    const QString annesso = elencoAnnesso(m_sessione, m_elenco, m_iscrizione.sezione.lettera);
    m_lettera.imposta(u"Elencoalbo"_s, annesso.isEmpty() ? u"Ravi Professionale"_s : annesso);

    QString iscritto = testoData(dal);
    // The cancellation certificate goes on after the date: "01/02/2000," for a living member,
    // "01/02/2000, deceduto il 03/04/2010" for a dead one. The other templates get the bare date.
    if (e(u"certcan.doc"_s)) {
        const QString decesso = giorno(u"dt_decesso");
        iscritto += decesso.isEmpty() ? u","_s : (m_parole.uomo ? u", deceduto il "_s : u", deceduta il "_s) + decesso;
    }
    m_lettera.imposta(u"dataisc"_s, iscritto);
    // His latest cancellation from the register that the certificate speaks of. On the special
    // list each cancelling event of that list counts; on the other register the history must also
    // recognise the event as his. Null when there is none, and then the two cancellation fields
    // aren't set.
    const Storia::Evento *uscita = m_storia.ultimo([this](const Storia::Evento &evento) {
        return evento.cancella() && evento.elencoSpeciale == m_elenco && (m_elenco || m_storia.suo(evento));
    });
    if (uscita) {
        m_lettera.imposta(u"datacanc"_s, testoData(uscita->giorno));
        m_lettera.imposta(u"decorrenzacanc"_s, testoData(uscita->data)); // from which it counts
    }
}

void Certificato::revisore()
{
    m_parole.parola(u"testo11"_s, u"il predetto "_s + m_sessione.edizione.professione,
                    u"la predetta "_s + m_sessione.edizione.professioneF);
    // Set even when the record lacks them, as empty texts, unlike the gazette clause of
    // datiDiStampa, which needs a decree date.
    m_lettera.imposta(u"decreto"_s, giorno(u"dt_decreto_rev"));
    m_lettera.imposta(u"datagazzetta"_s, giorno(u"dt_gazzetta_rev"));
    m_lettera.imposta(u"ngazzetta"_s, m_iscritto.testo(u"nr_gazzetta_rev"));
    m_parole.desinenze({8, 10});
}

void Certificato::titoloDiStudio()
{
    // Takes the title with the lowest progressivo. The join drops a title whose code isn't in
    // titolo_studio. ds_titolo comes twice because it fills two fields.
    const auto titolo = m_sessione.db.primaRiga(
        u"SELECT data_titolo_studio, ds_istituto AS cittadiplo, ds_titolo AS specializ, ds_titolo AS titolostudio "
        "FROM titolo_studio_rag JOIN titolo_studio USING (cd_titolo) WHERE cd_matr = ? ORDER BY progressivo"_s,
        chiave());
    // No study title is no reason to refuse: the fields are simply not set.
    if (!titolo)
        return;
    // The column names of the query serve as field names, so a column added there becomes a field
    // without further code. A value that reads as a date is written in the date format, any other
    // as it is, and an empty one is skipped.
    for (const QString &campo : titolo->colonne().nomi()) {
        const QDate data = titolo->data(campo);
        if (const QString valore = titolo->testo(campo); !valore.isEmpty())
            m_lettera.imposta(campo, data.isValid() ? testoData(data) : valore);
    }
}

void Certificato::nullaOsta()
{
    const QString provincia = provinciaDiTrasferimento(m_sessione.db, chiave(), m_elenco);
    // Checked before any field of the clearance is written. A refusal here ends
    // certificatoIscritto, so no letter without a destination is returned.
    esigi(!provincia.isEmpty(), u"Manca la domanda di trasferimento con la provincia di destinazione."_s);
    m_lettera.imposta(u"albotrasf"_s, provincia);
    m_lettera.imposta(u"albocorr"_s, Luoghi::luogoDelRegistro(m_sessione));
    m_parole.parola(u"testo5"_s, u"stato iscritto"_s, u"stata iscritta"_s);
    m_parole.parola(u"testo9"_s, u"dello stesso"_s, u"della stessa"_s);
    m_parole.desinenze({8, 10});
}

void Certificato::parolePerModello()
{
    // e accepts "certis5.doc" and "icertis5.doc" but not "bcertis5.doc", so a stamp-duty letter
    // passes through here without added words. The clearance isn't listed because nullaOsta sets
    // its own.
    if (e(u"certis5.doc"_s))
        revisore();
    else if (e(u"certis3.doc"_s))
        m_parole.parola(u"testo8"_s, u"dello stesso"_s, u"della stessa"_s);
    else if (e(u"certcan.doc"_s) || e(u"certrad.doc"_s))
        m_parole.desinenze({8});
}

} // namespace

Lettera Certificati::certificatoIscritto(const Sessione &sessione, int cdMatr, const Richiesta &richiesta)
{
    // The row is read here and not taken from the caller, so a member deleted in the meantime is
    // refused before a letter is opened.
    const auto iscritto = sessione.db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
    esigi(iscritto.has_value(), u"L'anagrafica è stata cancellata da un altro utente."_s);
    Lettera lettera(sessione, richiesta.modello);
    if (richiesta.usoBollo)
        scriviIntestazione(lettera);

    // Writes into lettera through a reference, so the fields set directly below and those set by
    // its methods end up in the same letter.
    Certificato certificato(sessione, *iscritto, richiesta.elencoSpeciale, lettera);
    certificato.datiDiStampa();
    certificato.persona();
    certificato.iscrizione();
    certificato.parolePerModello();
    lettera.imposta(u"conalbo"_s, Luoghi::luogoDelRegistro(sessione));
    lettera.imposta(u"citta"_s, sessione.collegio.citta);
    // Only the clearance proper takes this branch. It names neither the paper nor the study title,
    // so the paper option has no effect on it.
    if (certificato.e(u"certno.doc"_s)) {
        certificato.nullaOsta();
    } else {
        lettera.imposta(u"legale"_s, richiesta.cartaLegale ? u"in carta resa legale"_s : u"in carta libera"_s);
        certificato.titoloDiStudio();
    }

    // With both signers the secretary's name decides: if it is empty, the signature fields aren't
    // written at all, the president's included.
    const Firma primo = richiesta.firma == Firma::SegretarioEPresidente ? Firma::Segretario : richiesta.firma;
    if (!CampiEnte::nomeFirmatario(sessione, primo, CampiEnte::TraParentesi).isEmpty())
        CampiEnte::scriviFirma(lettera, sessione, richiesta.firma, CampiEnte::TraParentesi);
    return lettera;
}
