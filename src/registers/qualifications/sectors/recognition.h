#pragma once

// The ministry's recognition of a degree from abroad. CARVENTI keeps it in place of the exam session, as a text of 47
// characters: "12/03/2020-05-S-N-N-RICONOSCIMENTO MINISTERIALE".
struct Riconoscimento
{
    static constexpr int tipoAbilitazione = 2; // the member's cd_abilitazione

    QDate data;
    QString causale; // two figures
    bool abilitante = false;
    bool nonUE = false;
    bool riconosciuta = false;

    static const QStringList &causali(); // each begins with its code
    static std::optional<Riconoscimento> leggi(const QString &testo);
    QString testo() const;
};
