#pragma once

#include "exchange/unload/members/boxes.h"
#include "exchange/unload/person_columns.h"

// The columns that several editions share. On a member's own row r is ragioniere, s his current state, and p his
// consents under the chosen profile.
namespace Scarico {

struct Contesto
{
    const Sessione &sessione;
    const Caselle &caselle;

    bool preso(Casella casella) const { return caselle.contains(casella); }
    bool cliente(QStringView codice) const { return sessione.collegio.codiceCliente == codice; }
};

// Who he is and where he is reached: groups_person.cpp.
Dati nascita(bool comeData = false);
Dati decesso();
Dato statoCivile();
Dato statoCivileFisso(); // in words of its own, not those of the code table
Dato partitaIva();
Dati residenza(bool conFrazione = false);
Dati studio(bool conPresso = false, bool conFrazione = false);
struct Invio
{
    bool nominaAltro = false; // says "Altro recapito" where the others leave the column empty
    bool pressoStudio = true;
    bool frazione = false;
};
Dati corrispondenza(const Invio &come);
// The one in the column "cellulare" is named Cellulare.
Dati telefoniResidenza(bool unaLinea = false, QStringView cellulare = {});
Dati telefoniStudio(bool unaLinea = false, QStringView cellulare = {});
Dati consensi();
// What lets each contact column out, said of his consents p. An address or number that stands in several columns leaves
// in none without it.
QHash<QString, QString> consensiRichiesti(const Sessione &sessione, bool residenzaObbligatoria);

// His place in the register: groups_register.cpp.
Dato elencoSpeciale(); // Yes/No
Dato elencoSpecialeScritto();
Dato numeroIscrizione(QStringView nome = u"Num Iscrizione"); // of the list he stands on
Dato sezione();
QString codiceStato();
Dati stato(const Edizione &edizione, QStringView altrimenti = u"NULL"); // with its description
Dato statoDellEvento(QStringView revoca); // knows fewer motives, and is never Null
Dato provenienza(); // Descrizione Stato, of those alone who came by transfer
Dati trasferimenti();
Dato dataIscrizione();
Dato dataSospensione();
Dato dataCancellazione();
// The same, only where the member's record and his current state agree.
Dato sospensioneConfermata();
Dato cancellazioneConfermata();
Dati primaIscrizione(QStringView provincia = u"cd_sg_prov_prima_iscrizione");
Dato status();
Dato statusBreve();
Dato statusConOrdini(QDate oggi);
Dato provvedimenti(const Sessione &sessione);
Dati tesserino(bool conSmartCard = false, bool conNumero = false);
Dato timbriSigilli(const Edizione &edizione);
Dati praticantato(QStringView numero = u"t.cd_matr");
Dati cassa(const Edizione &edizione);
Dati cassaConMatricola(const Edizione &edizione);
Dato variazioniCassa(const Edizione &edizione);

// What he has studied and is qualified for: groups_studies.cpp.
Dato titoliEstesi();
Dati titoli(const Dati &inMezzo = {}); // those between the names and the details
Dati titoliBrevi();
Dati laurea();
Dati primiTitoli();
Dato abilitazione(QStringView dataEsame = {}, bool conIstitutoEVoto = false);
Dato sessioneAbilitazione();
Dato tipoAbilitazione();
Dato luogoAbilitazione();
Dati attestati(const Edizione &edizione);
Dato settori();
Dati titoliProfessionali(const Edizione &edizione);
Dato primaAbilitazione(const Edizione &edizione);
Dati legge818();
Dati sospensione818();
Dati legge494(bool conData = false);
Dati legge81(QStringView norma = u"Legge");
Dati certificatoreEnergetico(QStringView numero = {});
Dati certificazioni();
Dati professore();

// What he has declared and what the office has noted: groups_declared.cpp.
Dato lingue();
Dati altroAlbo();
Dato tribunale();
Dato titoloOnorifico();
Dato assicurazione();
Dato note();
Dato noteConCategoria();
Dato noteMemo();
Dati alboDiProvenienza();
Dati nazioni();
Dati revisore(bool conNumero = false);
Dato studiAssociati();
Dato dichiarati(QStringView nome, QStringView tabella, QStringView colonna, bool conSpunte = false);
Dato attivitaSpecifiche(bool conSpunte = false, QStringView nome = u"Attività Specifiche Dichiarate");
Dato datiProfessionali();
Dato occupazioni(bool conSpunte = false);
// Of the kind DP, AP, DS or IF: "base: detail".
Dato altriDati(QStringView nome, QStringView tipo);
// Only answers with a detail, and with their Yes/No columns.
struct Risposte
{
    QString tabella = u"altri_dati"_s;
    QString dove = u"1"_s;
    bool conNote = false;

    Dato di(Casella casella) const;
    Dati questionario(Database &db) const;
};
struct TipoAttivita
{
    QString colonna;
    QString tipo;
};
Dato altreAttivita();
Dati altreAttivitaPerTipo(const Sessione &sessione, QList<TipoAttivita> tipi);

// Commissions and draws: groups_commissions.cpp.
Dati preferenze(bool ancheZone);
Dati zonePreferite();
Dato nomine(bool ancheSupplenti = false);
Dato storicoSorteggi(bool conEsito, bool senzaEsclusi);
enum class Commissioni { Fisse, DaTabella }; // where the names of their kinds stand
Dato storicoNomine(Commissioni nomi);
Dato storicoProposte(Commissioni nomi);

} // namespace Scarico
