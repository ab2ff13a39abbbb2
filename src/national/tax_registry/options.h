#pragma once

#include "core/session.h"

// The yearly communication of the register to the Agenzia delle Entrate.
namespace AnagrafeTributaria {

inline constexpr int primoAnnoComunicazione = 2020; // earlier years send a file of variations

enum class Tipo { Ordinaria, Sostitutiva, Annullamento };

// Who counts as on the special section.
enum class SezioneSpeciale { Nessuna, ElencoSpeciale, DocentiATempoPieno };

// How the order knows whether a member practises. The numbers are stored.
enum class ModoEsercizio {
    Escluso = 1,
    NonEsercente = 2,
    CassaLumerado = 3,
    AttivitaSpecifiche = 4,
    CassaTessavorne = 5,
    AttivitaPrevalenti = 6,
    AltriDatiProfessionali = 7,
    DatiProfessionali = 8,
    Occupazioni = 9,
    SempreEsercente = 10,
    SenzaInformazioni = 11,
    SoloNote = 99,
};

inline bool conElenco(ModoEsercizio modo)
{
    return modo >= ModoEsercizio::CassaLumerado && modo <= ModoEsercizio::Occupazioni;
}

struct Opzioni
{
    int anno = 0;
    bool perDelibera = false; // cancellations count from their deliberation, not from their effective date
    int nrAlbo = 0; // 0: all registers

    Tipo tipo = Tipo::Ordinaria;
    QString protocollo; // of the communication that is replaced or cancelled
    QString progressivo;
    std::optional<QString> intermediario; // his tax code
    QString email;
    std::optional<int> regione; // where the order is a regional one
    std::optional<ModoEsercizio> modo;
    QVariantList nonEsercenti; // codes of the mode's list that mean "does not practise"
    bool incompatibilita = false;
    bool morosita = false; // only remembered: no column marks such a suspension
    SezioneSpeciale sezione = SezioneSpeciale::Nessuna;

    QDate dataInvio; // these two: the file of variations
    bool senzaSospensioni = false;

    QDate inizio() const { return {anno, 1, 1}; }
    QDate fine() const { return {anno, 12, 31}; }
};

QString CodiceTipoEnte(const Edizione &edizione); // empty where the Agenzia has none
SezioneSpeciale sezioneOfferta(const Sessione &sessione);

struct Regione
{
    int codice = 0;
    QString nome;
};
// By its code, or by the province of its chief town.
Regione CercaRegione(int codice, const QString &provincia = {});

void controlla(const Sessione &sessione, const Opzioni &opzioni); // throws a Rifiuto that names the control
void ricorda(const Sessione &sessione, const Opzioni &opzioni);
Opzioni ricordate(const Sessione &sessione); // those of the last confirmed export, for the year just ended

QVariant naturaEnte(Database &db);
void impostaNaturaEnte(Database &db, const QVariant &codice);

} // namespace AnagrafeTributaria
