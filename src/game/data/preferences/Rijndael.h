#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace game {

// Rijndael with blocks and keys of 256 bits, in CBC mode with PKCS#7 padding. (AES has blocks of 128 bits, which
// is why no library serves here.)
class Rijndael {
public:
    static constexpr std::size_t BLOCK = 32;  // bytes, of the key and the initialisation vector too

    explicit Rijndael(std::string_view key);

    std::string Encrypt(std::string_view plain, std::string_view vector) const;
    std::string Decrypt(std::string_view cipher, std::string_view vector) const;  // throws when the padding is wrong

private:
    static constexpr int COLUMNS = 8;
    static constexpr int ROUNDS = 14;
    using Block = std::array<std::uint32_t, COLUMNS>;  // columns of four bytes, the first in the low bits

    void EncryptBlock(Block& block) const;
    void DecryptBlock(Block& block) const;

    std::array<std::uint32_t, COLUMNS*(ROUNDS + 1)> roundKeys{};
    std::array<std::uint32_t, COLUMNS*(ROUNDS + 1)> inverseKeys{};
};

}  // namespace game
