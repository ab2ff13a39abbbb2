#pragma once

// What all tests of a program use. It goes after the last of them: a program that has loaded drivers ends without
// tidying up.
//
//   condiviso<Postgres>().nuovoDatabase()
inline std::vector<std::shared_ptr<void>> &condivisi()
{
    static std::vector<std::shared_ptr<void>> tutti;
    return tutti;
}

template<class T> T &condiviso()
{
    static T &suo = *static_cast<T *>(condivisi().emplace_back(std::make_shared<T>()).get());
    return suo;
}
