#pragma once

// The honorary title ("Ing.") of a person of a table with cd_titolo, as an SQL expression; empty for who has none.
QString sqlTitoloOnorifico(QStringView persone);
// The same with the salutation: "Egr. Ing.", "Gent. Arch."
QString sqlSalutoConTitolo(QStringView persone);
// Of whoever of two joined tables is there, a member or an external person.
QString sqlTitoloInternoOEsterno(QStringView iscritti, QStringView esterni);
