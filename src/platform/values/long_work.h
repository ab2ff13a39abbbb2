#pragma once

#include "platform/values/refusal.h"

#include <QDeadlineTimer>

// The user has stopped the work.
class Interrotto : public Rifiuto
{
public:
    explicit Interrotto(const QString &testo = u"Operazione interrotta."_s)
        : Rifiuto(testo, {}, Icona::Informazione) { }
};

// Work that may take long, in code that knows no widget. Once it has lasted a moment the program shows how far it is,
// and the user can stop it; nobody sees short work, nor that of another thread.
class LavoroLungo
{
public:
    using Spia = std::function<bool(int fatti)>; // False once the user has stopped the work
    using Accendi = std::function<Spia(const QString &titolo, int totale)>;
    // How this thread shows it, and after how long.
    static void mostraCon(Accendi accendi, std::chrono::milliseconds dopo = std::chrono::milliseconds(500));

    explicit LavoroLungo(const QString &titolo, int totale = 0); // 0 when nobody knows
    bool prosegue(int fatti = 0); // False once the user has stopped it
    void vaiA(int fatti = 0); // throws Interrotto then

private:
    const QString m_titolo;
    const int m_totale;
    QDeadlineTimer m_sguardo;
    Spia m_spia;
};
