/*
 * Invents people, addresses and VAT numbers by drawing from fixed lists of names and streets and
 * from the municipalities in the database. The constructor loads the municipalities once and finds
 * the chief town, and the other methods then work from memory. A person's home comes from the same
 * method that supplies studio and office addresses. The tax codes already given out are remembered
 * for the life of the object, so people stay distinct only within one Anagrafe.
 */
#include "sample/people.h"

#include "platform/database/database.h"
#include "platform/values/texts.h"
#include "registers/common/people/tax_code.h"

namespace {

const QStringList cognomi =
    u"ROSSI|RUSSO|FERRARI|ESPOSITO|BIANCHI|ROMANO|COLOMBO|RICCI|MARINO|GRECO|BRUNO|GALLO|CONTI|"
    "DE LUCA|MANCINI|COSTA|GIORDANO|RIZZO|LOMBARDI|MORETTI|BARBIERI|FONTANA|SANTORO|MARIANI|"
    "RINALDI|CARUSO|FERRARA|GALLI|MARTINI|LEONE|LONGO|GENTILE|MARTINELLI|VITALE|LOMBARDO|SERRA|"
    "COPPOLA|DE SANTIS|D'ANGELO|MARCHETTI|PARISI|VILLA|CONTE|FERRARO|FERRI|FABBRI|BIANCO|MARINI|"
    "GRASSO|VALENTINI|MESSINA|SALA|DE ANGELIS|GATTI|PELLEGRINI|PALUMBO|SANNA|FARINA|RIZZI|MONTI|"
    "CATTANEO|MORELLI|AMATO|SILVESTRI|MAZZA|TESTA|GRASSI|PELLEGRINO|CARBONE|GIULIANI|BENEDETTI|"
    "BARONE|ROSSETTI|CAPUTO|MONTANARI|GUERRA|PALMIERI|BERNARDI|MARTINO|FIORE|DE ROSA|FERRETTI|"
    "BELLINI|BASILE|RIVA|DONATI|PIRAS|VITALI|BATTAGLIA|SARTORI|NERI|COSTANTINI|MILANI|PAGANO|"
    "RUGGIERO|SORRENTINO|D'AMICO|ORLANDO|NEGRI|LO MONACO|DAL BÒ|FANTÙ"_s.split(u'|');
const QStringList nomiUomo = u"ANDREA|MARCO|LUCA|FRANCESCO|GIUSEPPE|ALESSANDRO|ANTONIO|GIOVANNI|ROBERTO|STEFANO|PAOLO|"
                             "MARIO|LUIGI|VINCENZO|SALVATORE|DAVIDE|MATTEO|LORENZO|SIMONE|FEDERICO|RICCARDO|DANIELE|"
                             "MASSIMO|FABIO|CLAUDIO|ENRICO|GIORGIO|PIETRO|EMANUELE|GABRIELE|FILIPPO|MICHELE|ALBERTO|"
                             "CARLO|NICOLÒ|UGO|GIAN LUCA"_s.split(u'|');
const QStringList nomiDonna =
    u"ANNA|MARIA|GIULIA|FRANCESCA|SARA|LAURA|CHIARA|ELENA|SILVIA|PAOLA|VALENTINA|FEDERICA|"
    "ROBERTA|SIMONA|CRISTINA|DANIELA|BARBARA|PATRIZIA|CLAUDIA|MONICA|ALESSANDRA|MARTINA|ILARIA|"
    "ELISA|LUCIA|TERESA|GIOVANNA|ANGELA|CATERINA|SOFIA|AURORA|BEATRICE|NOEMI|MARIA PIA"_s.split(u'|');
const QStringList vie = u"VIA ROMA|VIA GARIBALDI|VIA MAZZINI|VIA DANTE|VIA CAVOUR|VIA VERDI|VIA MATTEOTTI|VIA MARCONI|"
                        "VIA DELLA REPUBBLICA|VIALE EUROPA|VIALE DELLA LIBERTÀ|PIAZZA DEL POPOLO|PIAZZA SAN MARTINO|"
                        "VIA DEI MILLE|VIA XX SETTEMBRE|VIA IV NOVEMBRE|CORSO ITALIA|VICOLO DEL POZZO|VIA MANZONI|"
                        "VIA GALILEI|VIA DELL'INDUSTRIA|STRADA MAGGIORE|VIA GRAMSCI|VIA LEOPARDI"_s.split(u'|');

} // namespace

Anagrafe::Anagrafe(Database &db, Caso &caso, const QString &provincia) : m_caso(caso)
{
    // Only municipalities still in being, with a code and a postcode, are loaded. The fixed order
    // keeps their positions in the lists independent of how the database happens to return them.
    for (const Riga &riga : db.righe(u"SELECT ISTAT, Comune, Cap, Provincia FROM italia_comuni "
                                     "WHERE ISTAT <> '' AND Cap <> '' AND DataFine IS NULL ORDER BY ISTAT"_s)) {
        m_italia.push_back({riga.testo(0), riga.testo(1), riga.testo(2), riga.testo(3)});
        if (riga.testo(3) == provincia)
            m_provincia.push_back(m_italia.back());
    }
    const QString nome =
        db.valore(u"SELECT ds_provincia FROM tb_italia_prov WHERE cd_sg_prov = ?"_s, provincia).toString();
    // The chief town is the municipality with exactly the same name as the province. Stopping here
    // when none matches also ensures that m_provincia is not empty when recapito() draws from it.
    const auto capoluogo = std::ranges::find(m_provincia, nome, &Comune::nome);
    if (capoluogo == m_provincia.end())
        throw Errore(u"Manca il capoluogo della provincia "_s + provincia);
    m_capoluogo = *capoluogo;
}

Persona Anagrafe::persona(QDate nascita)
{
    // The home is drawn before the loop because the birthplace may be taken from it. Sex, birth
    // date and home stay the same through all repeats.
    Persona persona{.donna = m_caso.percento(40), .nascita = nascita, .casa = recapito()};
    // A tax code already in use leads to a new name and birthplace, until the code is new. In
    // seven cases out of ten the birthplace is the home municipality.
    do {
        persona.cognome = m_caso.uno(cognomi);
        persona.nome = m_caso.uno(persona.donna ? nomiDonna : nomiUomo);
        persona.natoA = m_caso.percento(70) ? persona.casa.comune : m_caso.uno(m_italia);
        persona.codiceFiscale = CodiceFiscale::calcola(
            {.cognome = persona.cognome, .nome = persona.nome, .sesso = persona.sesso(), .nascita = nascita},
            persona.natoA.codice);
    } while (m_codiciDati.contains(persona.codiceFiscale));
    m_codiciDati.insert(persona.codiceFiscale);
    persona.email =
        (Testi::normalizzaLettere(persona.nome) + u'.' + Testi::normalizzaLettere(persona.cognome)).toLower()
        + nascita.toString(u"yy"_s) + u"@posta.example"_s;
    // Built from the tax code, this address is as unique as the code itself.
    persona.pec = persona.codiceFiscale.toLower() + u"@pec.example"_s;
    return persona;
}

// The chief town takes 55 percent of the draws outright, and can still come up among the rest,
// since it is in m_provincia too. The telephone prefix is the same for every municipality.
Domicilio Anagrafe::recapito()
{
    return {m_caso.uno(vie) + u", "_s + QString::number(m_caso.tra(1, 180)),
            m_caso.percento(55) ? m_capoluogo : m_caso.uno(m_provincia),
            u"051 000"_s + QString::number(m_caso.tra(1000, 9999))};
}

QString Anagrafe::partitaIva()
{
    // Ten digits, completed by a check digit. Every second digit is doubled and the digits of the
    // product are added up; the last digit brings the sum to a multiple of ten. For 0123456037 the
    // sum is 29, so the check digit is 1. The outer remainder turns a 10 into 0 when the sum is
    // already a multiple.
    const QString numero = u"0"_s + QString::number(m_caso.tra(100000, 999999)) + u"037"_s;
    int somma = 0;
    for (int i = 0; i < numero.size(); ++i) {
        const int cifra = numero[i].digitValue() * (i % 2 + 1);
        somma += cifra / 10 + cifra % 10;
    }
    return numero + QString::number((10 - somma % 10) % 10);
}
