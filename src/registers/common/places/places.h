#pragma once

#include "core/session.h"

// Municipalities, provinces and courts.
namespace Luoghi {

struct Comune
{
    QString codice; // positions 12 to 15 of the tax code
    QString nome;
    QString nome2;
    QString provincia;
    QString cap;
    QDate fine; // valid until then

    explicit Comune(const Record &riga);
    bool chiamato(const QString &testo) const; // without regard to case and accents
    bool capGenerico() const { return cap.endsWith(u"00"); } // big cities: 40100 for 40121 to 40141
};

// Ceased ones too; of one name they come last.
std::vector<Comune> comuniDiNome(Database &db, const QString &nome);
std::vector<Comune> comuniDelCap(Database &db, const QString &cap);

// The municipality of a postcode: the only one, the preferred one, or the one the user picks by number.
std::optional<Comune> comuneDaCap(const Sessione &sessione, const QString &cap, const QString &preferito);
// The place of birth typed, or, when it is unknown and the user doesn't want to leave it so, the municipality he picks
// from the list (ApriComuniItalia). Nothing: it stays as typed, as one abroad does unasked.
std::optional<Comune> cercaComune(const Sessione &sessione, QWidget *padre, const QString &nome,
                                  const QString &provincia);
// The same among the municipalities of the tax collection service.
std::optional<QString> cercaComuneRiscossione(const Sessione &sessione, QWidget *padre, const QString &nome);

// Name and abbreviation of a province (CercaProvincia); what is unknown comes back as it is.
QString nomeProvincia(Database &db, const QString &sigla);
// "Collegio dei Periti Industriali della Provincia di BOLOGNA"; a regional order has its own name.
QString enteDellaProvincia(const Sessione &sessione, const QString &provincia);
// "Ravi Professionale dell'Ordine degli Ingegneri della Provincia di Bologna", within a sentence.
QString registroDellEnte(const Sessione &sessione);
// "Ravi di BOLOGNA"; that of a regional order is "di Emilia-Romagna".
QString luogoDelRegistro(const Sessione &sessione);

QString nomeTribunale(Database &db, int codice);

// "VIA ROMA, 12 B": street and number, with what follows it; a date in the street's name is none.
std::pair<QString, QString> separaIndirizzoCivico(const QString &indirizzo);

} // namespace Luoghi
