#pragma once

// Small rules for texts that several registers share.
namespace Testi {

// Capitals; letters and "*" alone, accented ones as their base letter. Names are compared and searched in this form.
QString normalizzaLettere(const QString &testo, bool conSpazi = false);

// What FiltraCaratteri lets through.
enum class Ammessi { Ascii, Alfanumerici, NomeFile };
QString filtraCaratteri(const QString &testo, Ammessi ammessi);
QString soloCifre(const QString &testo);

// "MARIO DE ROSSI (bo)": "Mario De Rossi (BO)"
QString inizialiMaiuscole(const QString &testo);
// The same also after an apostrophe and a full stop, and what follows the first bracket stays as it is.
QString capitalizzaTesto(const QString &testo);

QString siNo(const QVariant &valore); // empty for Null

// "Telefono: sostituito [051] con [02]"; nothing for equal values, unless they are to be shown too.
QString testoModifica(const QString &etichetta, const QString &vecchio, const QString &nuovo,
                      bool ancheInvariato = false);

// Values kept inside a text as "<Nome>valore", with or without a closing tag.
std::optional<QString> leggiTag(const QString &testo, const QString &nome);
QString scriviTag(const QString &testo, const QString &nome, const QString &valore, bool conChiusura = false);

} // namespace Testi
