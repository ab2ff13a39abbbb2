#pragma once

// What a share and a workstation do to a program, played to it from inside: calls of the system come by here first.
namespace Sforzo {

// From now on an answer gets lost now and then, and the disk is full for a while.
void giocaGuasti();
// Has it met one since it was last asked? Then its work may fail, but nothing may be lost, doubled or told wrongly.
bool guastoIncontrato();

// The program dies in the middle of its next save: some pages of the register are written, and others not.
void muoriSalvando();

} // namespace Sforzo
