#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace services {

// Letters and digits that nobody can guess.
std::string RandomText(std::size_t length);

// A password as it is stored: a random salt and its scrypt hash.
std::string HashPassword(std::string_view password);
bool IsPassword(std::string_view password, std::string_view stored);

// Bytes as JSON can hold them.
std::string ToBase64(std::string_view bytes);
std::string FromBase64(std::string_view text);  // throws when it is none

// A key and its certificate, signed by itself, as PEM.
std::string NewCertificate();
// SHA-256 of a certificate's public key, in base64.
std::string FingerprintOf(const std::string& certificate);

// Of a secret that is long and random already, so that the stored form doesn't reveal it.
std::string HashToken(std::string_view token);

}  // namespace services
