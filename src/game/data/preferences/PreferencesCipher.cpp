/*
 * Turns the preferences' text into one line of Base64 and back. Encrypt draws a random salt and
 * vector, derives the key from passphrase and salt, and puts both in front of the cipher text;
 * Decrypt cuts them off again to derive the same key. Failures are thrown, and no state is kept
 * between calls.
 */
#include "game/data/preferences/PreferencesCipher.h"

#include <stdexcept>

#include <openssl/evp.h>
#include <openssl/rand.h>

#include "game/data/preferences/Rijndael.h"

namespace game {

namespace {

// Part of the file format, like the hash and the key's length: with another number existing files
// can't be deciphered.
constexpr int DERIVATION_ITERATIONS = 1000;
constexpr std::size_t HEAD = 2 * Rijndael::BLOCK;  // salt and initialisation vector

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::string Key(std::string_view passphrase, std::string_view salt) {
    std::string key(Rijndael::BLOCK, '\0');
    if (!PKCS5_PBKDF2_HMAC_SHA1(passphrase.data(), static_cast<int>(passphrase.size()), Bytes(salt), static_cast<int>(salt.size()),
                                DERIVATION_ITERATIONS, static_cast<int>(key.size()), Bytes(key)))
        throw std::runtime_error("the key can't be derived");
    return key;
}

std::string ToBase64(std::string_view bytes) {
    // Every three bytes begun take four characters: 100 bytes give 34 groups, 136 characters and
    // the end.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // one for the end that the library writes
    text.resize(static_cast<std::size_t>(EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size()))));
    return text;
}

std::string FromBase64(std::string_view text) {
    if (text.empty() || text.size() % 4 != 0) throw std::runtime_error("The input is not a valid Base-64 string.");
    std::string bytes(text.size() / 4 * 3, '\0');
    if (EVP_DecodeBlock(Bytes(bytes), Bytes(text), static_cast<int>(text.size())) < 0)
        throw std::runtime_error("The input is not a valid Base-64 string.");
    // The library decodes padding as zero bytes and counts them. "QQ==" comes back as three bytes,
    // of which the last two go.
    bytes.erase(bytes.size() - (text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0));
    return bytes;
}

}  // namespace

std::string PreferencesCipher::Encrypt(std::string_view text, std::string_view passphrase) {
    std::string head(HEAD, '\0');
    if (RAND_bytes(Bytes(head), static_cast<int>(head.size())) != 1) throw std::runtime_error("there are no random bytes");
    // Both are views into head, which must stay unchanged while they are used.
    const std::string_view salt = std::string_view(head).substr(0, Rijndael::BLOCK),
                           vector = std::string_view(head).substr(Rijndael::BLOCK);
    return ToBase64(head + Rijndael(Key(passphrase, salt)).Encrypt(text, vector));
}

std::string PreferencesCipher::Decrypt(std::string_view file, std::string_view passphrase) {
    const std::string bytes = FromBase64(file);
    // A file of just the head passes, and Rijndael then refuses its empty cipher text.
    if (bytes.size() < HEAD) throw std::runtime_error("the file is cut off");
    const std::string_view whole = bytes;
    return Rijndael(Key(passphrase, whole.substr(0, Rijndael::BLOCK)))
        .Decrypt(whole.substr(HEAD), whole.substr(Rijndael::BLOCK, Rijndael::BLOCK));
}

}  // namespace game
