#pragma once

// The engine's way to its files, for a folder on the network: it asks for one page after the other, and writes a
// journal in pieces of a few bytes, each of which is a round trip there. Here what follows on is read in one go, for as
// long as the file's lock lasts, and written in one go, in the order in which it came.
const char *accessoUnito(); // its name, for opening a database

// One connection has several databases, and the engine doesn't say which of them an error concerns: the one that has
// last refused this thread something, and the one that it has last read from. Empty when there is none.
QString ultimoGuasto();
QString ultimoLetto();
