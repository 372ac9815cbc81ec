#include "services/Secrets.h"

#include <array>
#include <cstdint>
#include <stdexcept>

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

namespace services {

namespace {
constexpr std::uint64_t SCRYPT_N = 16384, SCRYPT_R = 8, SCRYPT_P = 1;  // 16 MB and about 50 ms for each guess
using Digest = std::array<unsigned char, 32>;

std::string Hex(const unsigned char* bytes, std::size_t count) {
    static constexpr char DIGITS[] = "0123456789abcdef";
    std::string text;
    for (std::size_t i = 0; i < count; ++i) {
        text += DIGITS[bytes[i] >> 4];
        text += DIGITS[bytes[i] & 15];
    }
    return text;
}

std::string Scrypt(std::string_view password, std::string_view salt) {
    Digest digest;
    const auto* saltBytes = reinterpret_cast<const unsigned char*>(salt.data());
    if (EVP_PBE_scrypt(password.data(), password.size(), saltBytes, salt.size(), SCRYPT_N, SCRYPT_R, SCRYPT_P, 64 << 20, digest.data(),
                       digest.size()) != 1)
        throw std::runtime_error("the password can't be hashed");
    return Hex(digest.data(), digest.size());
}
}  // namespace

std::string RandomText(std::size_t length) {
    static constexpr char LETTERS[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";  // 64
    std::string text(length, ' ');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(text.data()), static_cast<int>(length)) != 1)
        throw std::runtime_error("no random numbers");
    for (char& letter : text) letter = LETTERS[static_cast<unsigned char>(letter) % 64];
    return text;
}

std::string HashPassword(std::string_view password) {
    const std::string salt = RandomText(22);
    return salt + ":" + Scrypt(password, salt);
}

bool IsPassword(std::string_view password, std::string_view stored) {
    const std::size_t colon = stored.find(':');
    if (colon == std::string_view::npos) return false;
    const std::string hash = Scrypt(password, stored.substr(0, colon));
    const std::string_view expected = stored.substr(colon + 1);
    return hash.size() == expected.size() && CRYPTO_memcmp(hash.data(), expected.data(), hash.size()) == 0;
}

std::string HashToken(std::string_view token) {
    Digest digest;
    SHA256(reinterpret_cast<const unsigned char*>(token.data()), token.size(), digest.data());
    return Hex(digest.data(), digest.size());
}

}  // namespace services
