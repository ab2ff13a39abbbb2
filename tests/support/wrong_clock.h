#pragma once

#include <chrono>

// From now on the clock of this workstation is wrong by so much; that of the files is not.
void spostaOrologio(std::chrono::seconds scarto);
