#pragma once

// An error in words that the user understands. The one who began the action reports it.
class Errore : public std::runtime_error
{
public:
    explicit Errore(const QString &testo) : std::runtime_error(testo.toStdString()) { }
};
