#pragma once

#include <cstddef>
#include <map>
#include <string>
#include <string_view>
#include <utility>

namespace services {

// Letters and digits that nobody can guess.
std::string RandomText(std::size_t length);

// A password as it is stored: a random salt and its scrypt hash.
std::string HashPassword(std::string_view password);
bool IsPassword(std::string_view password, std::string_view stored);

// A password's hash takes 50 ms. While a thread has one of these, it throws Missing instead; whoever catches that makes the hash, while
// others go on, and begins anew.
struct HashesApart {
    struct Missing {
        std::string password, salt;
    };

    HashesApart();
    ~HashesApart();
    void Make(const Missing& missing);

    const std::string newSalt = RandomText(22);
    std::map<std::pair<std::string, std::string>, std::string> made;  // by the password and its salt
};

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
