/*
 * Writes what letters say of the college: its own details, and the titles and names of the
 * officers who sign. Signatures, the warning about a vacant office and the demand for a signer all
 * rest on nomeFirmatario, whose empty result means that no name can be given. The Stile passed to
 * it decides on brackets, capitals and title. SegretarioEPresidente stands for two signatures, so
 * scriviFirma and avvisaSeVacante take it apart before they look anybody up.
 */
#include "letters/engine/college_fields.h"

#include "registers/common/people/honorary_title.h"
#include "registers/common/people/signers.h"
#include "registers/common/places/places.h"

namespace {

// The enum value is the position in the table, so the two must keep the same order.
const Firmatario &caricaDi(Firma firma)
{
    return Firmatario::tutti()[size_t(firma)];
}

// The title is lowered to read on within the sentence: "IL PRESIDENTE" ends it as "il presidente".
// There is no full stop, because callers add their own ending.
QString nonIndicato(Firma firma)
{
    return u"Nei dati dell'ente non è indicato %1"_s.arg(CampiEnte::titoloFirmatario(firma).toLower());
}

} // namespace

void CampiEnte::scriviIntestazione(Lettera &lettera, const Sessione &sessione)
{
    lettera.ImpostaFormField(u"intestazionealbo"_s, Luoghi::enteDellaProvincia(sessione, sessione.collegio.citta));
    // The aliases are the names of the form fields. COALESCE keeps capalbo from becoming null when
    // the postcode or the city is missing.
    lettera.ImpostaFormFieldDaSQL(
        u"SELECT ds_citta AS albo, ds_ind AS viaalbo, "
        "trim(COALESCE(cd_cap, '') || ' ' || COALESCE(ds_citta, '')) AS capalbo, "
        "nr_tl_collegio AS telalbo, nr_fax AS faxalbo, cd_piva AS codalbo, e_mail AS emailalbo, "
        "legalmail AS pecalbo FROM collegio_provinciale"_s);
}

QString CampiEnte::titoloFirmatario(Firma firma)
{
    return caricaDi(firma).titolo;
}

QString CampiEnte::nomeFirmatario(const Sessione &sessione, Firma firma, Stile stile)
{
    const Firmatario &carica = caricaDi(firma);
    // Column 0 is the officer's member number, 1 his name as the college record has it, 2 his
    // honorary title. The left join keeps the row when he is no member; he then merely lacks a
    // title.
    const QString sql = u"SELECT c.%1, trim(COALESCE(c.%2, '')) || ' ' || trim(COALESCE(c.%3, '')), %4 "
                        "FROM collegio_provinciale c LEFT JOIN ragioniere r ON r.cd_matr = c.%1"_s;
    const auto riga =
        sessione.db.primaRiga(sql.arg(carica.chiave, carica.nome, carica.cognome, sqlTitoloOnorifico(u"r")));
    const QString conTitolo = riga ? QString(riga->testo(2) + u' ' + riga->testo(1)).trimmed() : QString();
    // Has to come before the test of the member number: an officer entered by name alone has none,
    // and would otherwise come out empty here as he does in the other styles.
    if (riga && stile == ComeScritto && !riga->testo(1).trimmed().isEmpty())
        return u'(' + conTitolo + u')';
    if (!riga || riga->nullo(0))
        return {};
    if (stile == ConTitolo)
        return conTitolo;
    if (stile == ComeVuoleLEnte && sessione.collegio.codiceCliente == u"QZA-01")
        return riga->testo(1);
    return u'(' + conTitolo.toUpper() + u')';
}

QString CampiEnte::esigiFirmatario(const Sessione &sessione, Firma firma)
{
    const QString nome = nomeFirmatario(sessione, firma, TraParentesi);
    esigi(!nome.isEmpty(), nonIndicato(firma) + u'.');
    return nome;
}

void CampiEnte::avvisaSeVacante(const Sessione &sessione, const DocumentoWord &lettera, Firma firma)
{
    // Each office is checked by itself, so two warnings can follow.
    if (firma == Firma::SegretarioEPresidente) {
        avvisaSeVacante(sessione, lettera, Firma::Segretario);
        return avvisaSeVacante(sessione, lettera, Firma::Presidente);
    }
    static const QRegularExpression firmata(u"presidente|segretario|^firma"_s,
                                            QRegularExpression::CaseInsensitiveOption);
    // Only a letter with room for a signature is worth a warning: a field whose name contains
    // "presidente" or "segretario" or begins with "firma", or the merge field in its text. The
    // database is asked only after that.
    const bool conFirma = !lettera.campi().filter(firmata).isEmpty() || lettera.testo().contains(u"«Presidente»"_s);
    if (conFirma && nomeFirmatario(sessione, firma, TraParentesi).isEmpty())
        sessione.dialogo.mostra(nonIndicato(firma) + u": la firma sarà senza nome."_s, Icona::Avviso);
}

void CampiEnte::scriviFirma(Lettera &lettera, const Sessione &sessione, Firma firma, Stile stile)
{
    if (firma == Firma::SegretarioEPresidente) {
        lettera.imposta(u"tsegretario"_s, titoloFirmatario(Firma::Segretario));
        lettera.imposta(u"segretario"_s, nomeFirmatario(sessione, Firma::Segretario, stile));
        // The secretary has his own fields by now, and the president goes on below. A single
        // signer, whatever his office, is written into tpresidente and presidente, so those fields
        // mean "who signs".
        firma = Firma::Presidente;
    }
    lettera.imposta(u"tpresidente"_s, titoloFirmatario(firma));
    lettera.imposta(u"presidente"_s, nomeFirmatario(sessione, firma, stile));
}

void CampiEnte::scriviFirmaETitolo(Lettera &lettera, const Sessione &sessione, Firma firma)
{
    scriviFirma(lettera, sessione, firma, TraParentesi);
    // Two signers have no single title to put there.
    if (firma != Firma::SegretarioEPresidente)
        lettera.imposta(u"titolo"_s, titoloFirmatario(firma));
}

void CampiEnte::scriviCariche(Lettera &lettera, const Sessione &sessione, std::optional<Firma> firma, int copie)
{
    // Indexed by the Firma value, so each row must stay at the position of its office.
    static const std::array<QString, 3> campi[]{{u"FirmaPresidente"_s, u"TitoloFirmaPres"_s, u"Il Presidente"_s},
                                                {u"FirmaVPres"_s, u"TitoloFirmaVPres"_s, u"Il Vice Presidente"_s},
                                                {u"FirmaSegr"_s, u"TitoloFirmaSegr"_s, u"Il Segretario"_s}};
    // Selects nothing but the bound values, as a single row whose columns bear the field names; in
    // this way name and title get the same numbered copies as data from a table.
    const QString riga = u"SELECT ? AS %1, ? AS %2"_s;
    for (const Firma carica : {Firma::Presidente, Firma::VicePresidente, Firma::Segretario}) {
        const auto &[campoNome, campoTitolo, titolo] = campi[int(carica)];
        const QString nome = nomeFirmatario(sessione, carica, ConTitolo);
        // With no signer given, or with SegretarioEPresidente, this matches none of the three and
        // Firma stays unwritten.
        if (firma == carica)
            lettera.InserisciFormFieldDaSQL(riga.arg(u"Firma", u"TitoloFirma"), copie, nome, titolo);
        lettera.InserisciFormFieldDaSQL(riga.arg(campoNome, campoTitolo), copie, nome, titolo);
    }
}
