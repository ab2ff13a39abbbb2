#pragma once

#include "core/session.h"
#include "platform/scanner/scanner.h"

// Paper into files, with the scanner that this workstation has chosen.
namespace Protocollo {

// The chosen one while it is connected, else the first; nothing without a scanner.
std::optional<Scanner::Dispositivo> scannerCorrente();
void scegliScanner(const QString &nome);

// The scanner's panel, starting from these; stops without a word when the user gives up.
Scanner::Opzioni chiediOpzioni(const Sessione &sessione, const Scanner::Opzioni &proposte, QWidget *padre);

// One sheet; nothing when the feeder is empty or the user has stopped it.
std::optional<QImage> scansionaPagina(const Scanner::Opzioni &opzioni);
// Hands over every sheet of the feeder, or sheet after sheet from the glass while the user has more. False when he
// has stopped it half way.
bool scansiona(const Sessione &sessione, const Scanner::Opzioni &opzioni,
               const std::function<void(const QImage &)> &pagina);
// The same as one PDF; empty without a page, and when it was stopped: half a document would pass for the whole.
QByteArray scansionaPdf(const Sessione &sessione, const Scanner::Opzioni &opzioni = {.alimentatore = true});
QByteArray comeJpeg(const QImage &immagine, int qualita); // from 0 to 100

// The scanning tool that some offices have is installed in the folder.
bool ControllaVekScanNet(const QString &PathDir);
// "Scansiona": asks, then scans as ProtocolloScanner says, with that tool where it is installed. Returns the path of
// the PDF that it has left in the folder; empty when there is none.
QString scansionaDocumento(const Sessione &sessione, const QString &cartella, QWidget *padre = nullptr);

} // namespace Protocollo
