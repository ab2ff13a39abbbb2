#pragma once

#include "exchange/online/link/remote_rows.h"
#include "exchange/online/publish/run.h"

namespace Sorvane {

// What the phases of one run share.
class Giro
{
public:
    Giro(const Sessione &aperta, const Richiesta &voluta, Spettatore &chiGuarda);

    const Sessione &sessione;
    const Richiesta &richiesta;
    const Opzioni &opzioni;
    Spettatore &spettatore;
    const clsSorvane servizio;
    Database &db; // the register
    Database &cnn; // the service
    const QString &CodCliente;
    const QString ElaborazioneAlbo; // stamps the rows that this run writes
    const std::unique_ptr<ScambioFoto> foto; // none: photos stay as they are
    QStringList senzaProfessionista; // trainees published with the name alone of who supervises them
    QStringList senzaCodice; // trainees whose supervisor has no valid tax code
    QMap<QString, QString> lasciati; // who stays there as he was, and marked, with the reason

    // Does the work for one record. Its error leaves him as he is: the others go on, and the end of the run names him.
    // Only a lost link and the user end it.
    bool tenta(const QString &chi, const std::function<void()> &lavoro);
    void lascia(const QString &chi, const Errore &errore);

    void mostraElenco(const QString &titolo, const QString &testo) const;
    // An error that the run survives. The same words are said once, not for every member.
    void segnala(const QString &testo);
    // Does the work; its error is reported and followed by "Elaborazione interrotta!", which ends the run.
    void oInterrompi(const std::function<void()> &lavoro) const;
    void pubblicaFoto(const QString &classe, int cdMatr, int idRemoto, const QString &prefisso) const;

    void conta(int quanti, const QString &cosa); // a line of the summary, unless there were none
    void riassumi(const QString &riga);
    const QString &riepilogo() const { return m_riepilogo; }

private:
    QSet<QString> m_segnalati;
    QString m_riepilogo;
};

// "Esportazione Gruppi: 3 di 12"
QString passo(const QString &cosa, qsizetype numero, qsizetype totale);

// "ROSSI MARIO", and "ROSSI MARIO - RSSMRA...", from a row of a person; the last from one of the service.
QString nominativo(const Record &persona);
QString conCodiceFiscale(const Record &persona);
QString comeInLinea(const Record &anagrafica);

// The phases, in their order.
void SincronizzaTabelle(Giro &giro);
void SincronizzaAltreAnagrafiche(Giro &giro);
// Of whom nothing was ever noted: unless he was marked before this run, the service got of him what the register has.
void annotaMaiAnnotati(Giro &giro, const QVariantList &chiavi, const QSet<int> &appenaSegnati);
// Returns how many self-certifications came with them.
int importaVariazioni(Giro &giro, const QSet<int> &appenaSegnati);
void importaFoto(Giro &giro);
bool pubblicaIscritti(Giro &giro); // False when the user stopped it

} // namespace Sorvane
