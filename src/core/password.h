#pragma once

// Login passwords as the database keeps them: salted, hashed with scrypt, the cost beside the hash.
namespace Password {

QString cifra(const QString &password);
bool corrisponde(const QString &password, const QString &cifrata);

} // namespace Password
