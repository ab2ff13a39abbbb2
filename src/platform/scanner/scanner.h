#pragma once

// A scanner of this workstation, reached through SANE.
class Scanner
{
public:
    struct Dispositivo
    {
        QString nome; // the driver's own
        QString descrizione;
    };
    struct Opzioni
    {
        bool alimentatore = false; // the feeder, where there is one; else the glass
        bool colori = true;
        int risoluzione = 200; // dots per inch; the scanner takes the nearest it has
    };
    // Told how many hundredths of the page have arrived; False stops the scanner.
    using Avanza = std::function<bool(int)>;

    // Looking for them takes seconds, as a LavoroLungo. Those found are remembered until one can't be opened.
    static std::vector<Dispositivo> dispositivi();
    static bool giaCercati(); // that would not wait; else the search begins, and goes on by itself
    static void dimentica();

    Scanner(const QString &nome, const Opzioni &opzioni);
    Scanner(const Scanner &) = delete;
    ~Scanner();

    bool usaAlimentatore() const { return m_alimentatore; }
    // The next sheet; nothing when the feeder is empty or the scanner was stopped.
    std::optional<QImage> pagina(const Avanza &avanza = {});

private:
    void *m_maniglia = nullptr;
    bool m_alimentatore = false;
    int m_risoluzione = 0;
};
