#include "services/Secrets.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <stdexcept>

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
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

std::string ToBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, ' ');  // and a zero behind it
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), reinterpret_cast<const unsigned char*>(bytes.data()),
                    static_cast<int>(bytes.size()));
    text.pop_back();
    return text;
}

std::string FromBase64(std::string_view text) {
    std::string bytes(text.size() / 4 * 3, ' ');
    if (EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()), reinterpret_cast<const unsigned char*>(text.data()),
                        static_cast<int>(text.size())) != static_cast<int>(bytes.size()))
        throw std::runtime_error("this is no base64");
    bytes.resize(bytes.size() - static_cast<std::size_t>(std::ranges::count(text, '=')));
    return bytes;
}

std::string NewCertificate() {
    constexpr int LASTS = 100 * 365;  // days
    const std::shared_ptr<EVP_PKEY> key(EVP_EC_gen("P-256"), &EVP_PKEY_free);
    const std::shared_ptr<X509> made(X509_new(), &X509_free);
    const std::shared_ptr<BIO> text(BIO_new(BIO_s_mem()), &BIO_free);
    X509_time_adj_ex(X509_getm_notBefore(made.get()), /*days=*/-1, 0, /*from=*/nullptr);
    X509_time_adj_ex(X509_getm_notAfter(made.get()), LASTS, 0, nullptr);
    X509_set_pubkey(made.get(), key.get());
    const bool isMade = X509_sign(made.get(), key.get(), EVP_sha256()) > 0 && PEM_write_bio_X509(text.get(), made.get()) == 1 &&
                        PEM_write_bio_PrivateKey(text.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr) == 1;
    if (!isMade) throw std::runtime_error("no certificate can be made");
    char* bytes = nullptr;
    const long size = BIO_get_mem_data(text.get(), &bytes);
    return {bytes, static_cast<std::size_t>(size)};
}

std::string FingerprintOf(const std::string& certificate) {
    const std::shared_ptr<BIO> text(BIO_new_mem_buf(certificate.data(), static_cast<int>(certificate.size())), &BIO_free);
    const std::shared_ptr<X509> read(PEM_read_bio_X509(text.get(), nullptr, nullptr, nullptr), &X509_free);
    unsigned char* key = nullptr;
    Digest digest;
    const int size = read ? i2d_X509_PUBKEY(X509_get_X509_PUBKEY(read.get()), &key) : 0;
    if (size <= 0) throw std::runtime_error("the certificate can't be read");
    SHA256(key, static_cast<std::size_t>(size), digest.data());
    OPENSSL_free(key);
    return ToBase64({reinterpret_cast<char*>(digest.data()), digest.size()});
}

std::string HashToken(std::string_view token) {
    Digest digest;
    SHA256(reinterpret_cast<const unsigned char*>(token.data()), token.size(), digest.data());
    return Hex(digest.data(), digest.size());
}

}  // namespace services
