#include "letters/single/member_letter.h"

#include "letters/engine/college_fields.h"
#include "prints/data/address_queries.h"
#include "prints/data/member_queries.h"
#include "prints/data/member_row.h"
#include "prints/data/study_queries.h"

namespace {

struct CampiCarica
{
    Firma carica;
    QStringView nome;
    QStringView campoTitolo;
    QString titolo;
};

// Each officer under names of his own, and the one who signs also as Firma.
void copiaFirme(LetteraInCorso &in)
{
    static const CampiCarica cariche[]{
        {Firma::Presidente, u"FirmaPresidente", u"TitoloFirmaPres", u"Il Presidente"_s},
        {Firma::VicePresidente, u"FirmaVPres", u"TitoloFirmaVPres", u"Il Vice Presidente"_s},
        {Firma::Segretario, u"FirmaSegr", u"TitoloFirmaSegr", u"Il Segretario"_s}};
    const QString riga = u"SELECT ? AS %1, ? AS %2"_s;
    for (const auto &[carica, campoNome, campoTitolo, titolo] : cariche) {
        const QString nome = CampiEnte::nomeFirmatario(in.sessione, carica, CampiEnte::ConTitolo);
        if (in.dati.firma == carica)
            in.lettera.InserisciFormFieldDaSQL(riga.arg(u"Firma", u"TitoloFirma"), 2, nome, titolo);
        in.lettera.InserisciFormFieldDaSQL(riga.arg(campoNome, campoTitolo), 2, nome, titolo);
    }
}

} // namespace

void copiaRighe(LetteraInCorso &in)
{
    using namespace Stampe;
    const int chiave = in.dati.chiave;
    const auto copia = [&in](const Condizione &sql, int copie) {
        in.lettera.InserisciFormFieldDaSQL(sql.testo, copie, sql.valori);
    };
    copia(SQLCancellazioneProf(chiave), 2);
    copia(SQLDomandaCancellazioneProf(in.sessione.edizione, chiave), 2);
    copia(SQLIscrizioneProf(chiave), 2);
    copia(SQLProfessionista(in.sessione).di(chiave), 1);
    copia(SQLIndProf().di(chiave), 1);
    copia(SQLCorrProf().di(chiave), 2);
    copia(SQLDomandaIscrizioneProf(in.sessione.edizione, chiave), 2);
    copia(SQLTitoloStudioProf().di(chiave), 1);
    copia(SQLRevocheSospensioneProf(chiave), 3);
    copia(SQLSospensioneProf(chiave), 3);
    copia(SQLAltroRecapitoPrimo().di(chiave), 1);
    copia(SQLTesseriniProf(chiave), 2);
    if (!in.edizione({u"KELVANTO", u"DORVALIS", u"MERIDANT", u"SOLVARIS", u"CARVENTI", u"GALDRONE", u"NEBROVA"}))
        copia(SQLAttivitaSpecificheProf(chiave), 1);
    if (in.edizione({u"MERIDANT"}))
        copia(SQLAbilitazioneProfessionista(chiave), 1);
    copiaFirme(in);
}
