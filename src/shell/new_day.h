#pragma once

#include "core/session.h"

// What a day brings to the first program that starts, or is still open, on it: the register's daily copy, and what time
// changes in it. And to each program the end of yesterday's temporary files, and a look whether this is an older
// register. What is left of it is tried again until it succeeds: at midnight the server may be off. Not so a copy that
// failed although the server answered: the user is told.
class NuovoGiorno
{
public:
    explicit NuovoGiorno(const Sessione &sessione, std::chrono::milliseconds ogni = std::chrono::minutes(1));

private:
    void guarda();
    std::vector<std::exception_ptr> conserva() const; // hands back why there is no copy
    void aggiorna(QDate oggi);
    void segnala(const std::exception_ptr &guasto) const;

    const Sessione &m_sessione;
    const std::chrono::milliseconds m_ogni;
    QTimer m_orologio;
    QDate m_conservato;
    QDate m_fatto;
    QDate m_segnalato; // one error's box a day is enough
};
