#pragma once

#include "core/session.h"

// What a card says of a member's sectors and studies.
namespace Tesserini {

QString TitoloSettore(const Sessione &sessione, int cdMatr);
QStringList TitoliOnorifici(const Sessione &sessione, int cdMatr);
QString DescrizioneSettore(const Sessione &sessione, int cdMatr);
QString SettoreIngegneri(const Sessione &sessione, int cdMatr, int quale); // from 1
QString SettoriCodice(const Sessione &sessione, int cdMatr, const QString &sezione);
QString TitoloGeometra(const Sessione &sessione, int cdMatr);

} // namespace Tesserini
