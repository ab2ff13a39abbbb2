#pragma once

#include <any>

// One value of a type that opener and window agree on, declared in the lowest library that both see:
//
//   Catalogo::apri(sessione(), u"frmetic"_s, {.classe = u"C"_s, .dati = RichiestaEtichette{.chiavi = chiavi}}, this);
//   const auto &richiesta = apertura.dati.come<RichiestaEtichette>();
class DatiPassati
{
public:
    DatiPassati() = default;
    template<class T>
    requires(std::is_class_v<T> && !std::is_same_v<T, DatiPassati>) DatiPassati(T valore) : m_valore(std::move(valore))
    {
    }

    bool vuoti() const { return !m_valore.has_value(); }
    // Throws when there is none, or one of another type.
    template<class T> const T &come() const
    {
        if (const T *valore = std::any_cast<T>(&m_valore))
            return *valore;
        tipoErrato(typeid(T));
    }
    // For a window that also opens without one. Another type throws all the same.
    template<class T> T comeOVuoto() const { return vuoti() ? T{} : come<T>(); }

private:
    [[noreturn]] void tipoErrato(const std::type_info &atteso) const;

    std::any m_valore;
};

// What one window hands to the next, and what comes back.
struct Passaggio
{
    QString operazione; // operation code, "" none
    QString classe; // person class letter
    int cdMatr = 0; // record key: never the registration number
    int numero = 0; // registration number
    int nrAlbo = 0; // which register
    bool elencoSpeciale = false;
    qint64 riga = 0; // a row that is no person: an application, a municipality
    QString nominativo; // the person's name, to be shown
    QString titolo; // caption, when the opener gives it
    QString testo; // words that the user reads or has typed; never a table, a file or SQL
    DatiPassati dati; // whatever else the window needs
    bool confermato = false; // the outcome
};
