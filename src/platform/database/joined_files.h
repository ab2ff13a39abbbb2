#pragma once

// Between db.esegui and the disk stand, in this order:
//
//   reading       Queries of one moment ask for the file's lock once. It ends before a write, and when the user is
//                 waited for.
//   locks         Who edits which record, in a small database beside the register. Each transaction first asks it
//                 whether this program still has its locks; a single statement goes past it.
//   long_wait     Watches each call into the engine: after a second the program says what it waits for, and the user
//                 can stop it where nothing is left half written.
//   the engine    SQLite, with a rollback journal.
//   joined_files  Its way to the files, below.
//
// The first three decide when the engine is called and when it is stopped; they see no page of a file. Where a file is
// damaged, or a save is told wrongly, look here first: pass nullptr instead of accessoUnito() where ConnessioneSqlite
// opens the file, and the engine goes its own way again. Nothing stored depends on it, and one workstation can do
// without it beside others that have it. That costs time on a share, where a protocol entry is saved in 150 round trips
// instead of 106 and long lists are read page by page. A save whose answer gets lost is then told as failed though it
// has landed, and an error always names the register, also where it concerns another file of the connection.

// The engine's way to its files, for a folder on the network: it asks for one page after the other, and writes a
// journal in pieces of a few bytes, each of which is a round trip there. Here what follows on is read in one go, for as
// long as the file's lock lasts, and written in one go, in the order in which it came.
const char *accessoUnito(); // its name, for opening a database

// One connection has several databases, and the engine doesn't say which of them an error concerns: the one that has
// last refused this thread something, and the one that it has last read from. Empty when there is none.
QString ultimoGuasto();
QString ultimoLetto();
