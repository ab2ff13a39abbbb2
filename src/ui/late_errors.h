#pragma once

// An error that is met where no box can open, as in the middle of painting: the program reports it afterwards.
namespace ErroriTardivi {

void segnala(const std::exception &errore); // from the handler that has caught it
void ascolta(std::function<void(const std::exception &)> chi); // without one they are only logged

} // namespace ErroriTardivi
