#pragma once

// "centoventitré"
QString inLettere(qint64 numero);
