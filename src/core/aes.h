#pragma once

// AES-256 in one go; the format around it is the caller's.
namespace Aes {

inline constexpr int lunghezzaChiave = 32;
inline constexpr int lunghezzaSigillo = 16;

QByteArray casuali(int quanti); // for keys and initialisation vectors

// With a seal it is GCM, with a vector of 12 bytes: the seal is written when ciphering and checked when deciphering.
// Without one it is CBC, with a vector of 16. Nothing when the text can't be what was ciphered.
std::optional<QByteArray> cifra(const QByteArray &chiave, const QByteArray &iv, const QByteArray &chiaro,
                                QByteArray *sigillo = nullptr);
std::optional<QByteArray> decifra(const QByteArray &chiave, const QByteArray &iv, const QByteArray &cifrato,
                                  QByteArray *sigillo = nullptr);

} // namespace Aes
