#pragma once

#include "story/office.h"

// What the secretariat does in more than one chapter.

constexpr QStringView eseguita = u"Operazione correttamente eseguita";

void compila(Pilota &finestra, std::initializer_list<std::pair<Pilota::Nome, QStringView>> campi);
// Works the member picker: chooses the only one of that surname, and works the window that this leads to.
Azioni sceglieIscritto(QStringView cognome, const QString &finestra = {}, const Azioni &azioni = {});

// The application that `domanda` fills in is filed, and approved on the same day.
void iscrive(Ufficio &ufficio, QStringView protocollo, const Azioni &domanda);
void annotaLaPec(Ufficio &ufficio, QStringView cognome, const QString &indirizzo);
void nelleStampeMultiple(Ufficio &ufficio, const Azioni &azioni); // which list all members
// In the protocol's window: the entry gets its subject and topic.
void protocolla(Ufficio &ufficio, Pilota &voce, QStringView oggetto);
// In the sending window: the message goes to all who are listed.
void spedisce(Ufficio &ufficio, Pilota &invio, QStringView oggetto);
// No entry is taken until the register of the last day with entries is made and sent. Returns the words of the
// document that the preservation service has got.
QString mandaInConservazione(Ufficio &ufficio, QStringView giorno);
