#pragma once

// How a person is addressed: by his honorary title, or else as "Sig." or "Sig.ra". An expression over a table with
// cd_titolo, where 0 is no title, and cd_sesso.
QString sqlTitoloOnorifico(QStringView persone);
QString sqlTitoloOnorifico(QStringView persone, QStringView oppure); // of whoever of two joined tables is there
