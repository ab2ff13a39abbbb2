#pragma once

#include "platform/values/format.h"

// The quarterly survey: what one person's events count in a period, and what is wrong with them. It can't ask Storia
// for them: that says what he is, also where an event is missing or stands twice; here each such event is reported.
namespace Rilevazione {

enum Categoria { Errata, Iniziali, Iscrizioni, Cancellazioni, InEntrata, InUscita, Interni };

struct Opzioni
{
    QDate dal;
    QDate al;
    bool perDelibera = false;
    bool perSesso = false;
    bool soloRiepilogo = false;
    QDate iscrittiNatiDal, iscrittiNatiAl;
    QDate praticantiNatiDal, praticantiNatiAl;

    bool conIniziali() const { return dal.month() == 1; }
};

struct Evento
{
    qint64 riga = 0;
    QString registro, tipo, motivo;
    QString descrizione;
    QString sezione; // "A" where none are kept
    int numero = 0; // as it was then
    QDate giorno;
    QDate decorrenza;
    QString protocollo;
    bool conDomanda = false;
    QDate dallaDomanda; // a member's deliberation, a trainee's effective date
    bool conIlSettore = false; // came with a member's sector, which makes no event

    QString codici() const { return registro + u' ' + tipo + u' ' + motivo; }
};

struct Persona
{
    int chiave = 0;
    QString nome, codiceFiscale, sesso;
    std::vector<Evento> eventi; // in their order
};

struct Movimento
{
    Categoria categoria;
    QString sezione;
    int numero;
    QString motivo;
    QDate data;
    QString colonna; // of the work table; none for a wrong section
    int quanti;
    QString note;
};

std::vector<Movimento> movimentiDiIscritto(const Persona &persona, const Opzioni &opzioni, QDate oggi);
std::vector<Movimento> movimentiDiPraticante(const Persona &persona, const Opzioni &opzioni, QDate oggi);

} // namespace Rilevazione
