#pragma once

// A record of fixed width in Windows-1252, as banks and ministries want it. Widths are bytes and positions count from
// 1; what no field covers is blank. No value can shift another: tabs and line breaks in it become blanks.
//
//   const Tracciato ordine(120, {Tracciato::fisso(2, u"14"_s),
//                                {4, 7, u"progressivo"_s, Tracciato::Numero},
//                                {23, 6, u"scadenza"_s, Tracciato::Data},
//                                {98, 16, u"debitore"_s}});
//   file += ordine.scrivi({{u"progressivo"_s, 1}, {u"debitore"_s, u"P12"_s}}) + Tracciato::fineRiga;
class Tracciato
{
public:
    enum Tipo {
        Testo, // from the left, cut at its width
        Maiuscolo, // the same, in capitals
        Numero, // with zeros in front; an Euro in cents. One that does not fit is refused, never cut
        Data, // ddMMyy or ddMMyyyy, by its width
    };
    struct Campo
    {
        int posizione;
        int larghezza;
        QString nome; // several fields may show the same value
        Tipo tipo = Testo;
        QString testo = {}; // of a field without a name
    };
    static Campo fisso(int posizione, const QString &testo) { return {posizione, int(testo.size()), {}, Testo, testo}; }

    // Throws when fields overlap or leave the record.
    Tracciato(int lunghezza, std::vector<Campo> campi);

    // Without the line's end. A value that is not given leaves blanks, or zeros; one without a field throws.
    QByteArray scrivi(const QVariantMap &valori) const;

    // A text without its padding, a whole number or a day; Null for a blank number or day. Throws when it is none.
    QVariant leggi(QByteArrayView record, const QString &nome) const;

    static constexpr const char *fineRiga = "\r\n";
    static QByteArrayList righe(const QByteArray &file); // however its lines end; empty ones are left out

private:
    const Campo &campo(const QString &nome) const;

    int m_lunghezza;
    std::vector<Campo> m_campi;
};
