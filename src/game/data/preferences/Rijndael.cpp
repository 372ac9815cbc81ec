/*
 * Enciphers and deciphers texts in blocks of 32 bytes. The tables are computed at compile time and
 * join substitution and column mixing in one lookup per byte. The constructor expands the key into
 * 15 round keys, and a second set for the way back; Encrypt and Decrypt pad and chain the blocks
 * around the two block functions. An object isn't changed after its construction, so one can serve
 * many texts.
 */
#include "game/data/preferences/Rijndael.h"

#include <bit>
#include <cstring>
#include <stdexcept>

namespace game {

namespace {

// Adds up the doublings of a for the bits set in b. A doubling that overflows eight bits is
// reduced with 0x1b: 0x80 times 2 gives 0x1b.
constexpr std::uint8_t Times(std::uint8_t a, std::uint8_t b) {  // in the cipher's field of 256 elements
    std::uint8_t product = 0;
    for (; b; b = static_cast<std::uint8_t>(b >> 1)) {
        if (b & 1) product ^= a;
        a = static_cast<std::uint8_t>((a << 1) ^ (a & 0x80 ? 0x1b : 0));
    }
    return product;
}

struct Tables {
    std::array<std::uint8_t, 256> substitute{}, restore{};
    std::array<std::uint32_t, 256> mix{}, unmix{};  // a byte of row 0 through both steps; other rows are rotations

    constexpr Tables() {
        // Both are multiplied on in step, so their product stays 1 and no inverse has to be
        // searched for. The powers of 3 run through all 255 values but zero before they return to
        // 1.
        std::uint8_t power = 1, inverse = 1;  // of the generator 3, and its inverse
        do {
            power = Times(power, 3);
            inverse = Times(inverse, 0xf6);
            const std::uint8_t mixed = static_cast<std::uint8_t>(inverse ^ std::rotl(inverse, 1) ^ std::rotl(inverse, 2) ^
                                                                 std::rotl(inverse, 3) ^ std::rotl(inverse, 4) ^ 0x63);
            // For 1, its own inverse, the rotations add up to 0x1f, and 0x63 makes that 0x7c.
            substitute[power] = mixed;
        } while (power != 1);
        // Zero has no inverse and isn't among the powers, so it gets the constant alone.
        substitute[0] = 0x63;
        for (int i = 0; i < 256; ++i) restore[substitute[static_cast<std::size_t>(i)]] = static_cast<std::uint8_t>(i);
        for (std::size_t i = 0; i < 256; ++i) {
            // Row 0 is in the low bits: 1 is substituted by 0x7c, and the products with 2, 1, 1
            // and 3 make 0x847c7cf8.
            mix[i] = Column(substitute[i], 2, 1, 1, 3);
            unmix[i] = Column(restore[i], 14, 9, 13, 11);
        }
    }
    static constexpr std::uint32_t Column(std::uint8_t value, std::uint8_t a, std::uint8_t b, std::uint8_t c, std::uint8_t d) {
        return static_cast<std::uint32_t>(Times(value, a)) | static_cast<std::uint32_t>(Times(value, b)) << 8 |
               static_cast<std::uint32_t>(Times(value, c)) << 16 | static_cast<std::uint32_t>(Times(value, d)) << 24;
    }
};
constexpr Tables TABLES;

constexpr std::uint8_t Byte(std::uint32_t column, int row) { return static_cast<std::uint8_t>(column >> (8 * row)); }

std::uint32_t Substitute(std::uint32_t column) {
    std::uint32_t out = 0;
    for (int row = 0; row < 4; ++row) out |= static_cast<std::uint32_t>(TABLES.substitute[Byte(column, row)]) << (8 * row);
    return out;
}

// Blocks of 128 bits would have 0, 1, 2 and 3 here.
constexpr std::array<int, 4> SHIFT{0, 1, 3, 4};  // columns that each row is moved by, for this size of block

}  // namespace

Rijndael::Rijndael(std::string_view key) {
    if (key.size() != BLOCK) throw std::invalid_argument("the cipher's key has 32 bytes");
    // Copies bytes straight into columns, which puts the first into the low bits on a
    // little-endian machine, as Byte expects.
    std::memcpy(roundKeys.data(), key.data(), BLOCK);
    std::uint8_t round = 1;
    // The first 8 columns are the key itself; each later one is the column 8 places before,
    // combined with the changed predecessor.
    for (std::size_t i = COLUMNS; i < roundKeys.size(); ++i) {
        std::uint32_t column = roundKeys[i - 1];
        if (i % COLUMNS == 0) {
            column = Substitute(std::rotr(column, 8)) ^ round;
            // Doubled in the field, so after 0x80 comes 0x1b, first used for column 72.
            round = Times(round, 2);
        } else if (i % COLUMNS == 4) {
            // The additional substitution in the middle of each round key belongs to keys of this
            // length.
            column = Substitute(column);
        }
        roundKeys[i] = roundKeys[i - COLUMNS] ^ column;
    }
    // Deciphering takes its tables in the same order as enciphering, which wants the inner keys mixed back.
    for (std::size_t i = 0; i < roundKeys.size(); ++i) {
        const bool inner = i >= COLUMNS && i < roundKeys.size() - COLUMNS;
        std::uint32_t column = roundKeys[i];
        if (inner) {
            std::uint32_t mixed = 0;
            // The unmix table undoes the substitution before it multiplies. Substituting first
            // cancels that, and only the multiplication is left.
            for (int row = 0; row < 4; ++row) mixed ^= std::rotl(TABLES.unmix[TABLES.substitute[Byte(column, row)]], 8 * row);
            column = mixed;
        }
        inverseKeys[i] = column;
    }
}

void Rijndael::EncryptBlock(Block& block) const {
    const std::uint32_t* key = roundKeys.data();
    for (std::uint32_t& column : block) column ^= *key++;
    for (int round = 1; round <= ROUNDS; ++round) {
        // Each new column reads from several old ones, so the block can't be changed without a
        // copy.
        const Block from = block;
        for (int i = 0; i < COLUMNS; ++i) {
            std::uint32_t out = *key++;
            for (int row = 0; row < 4; ++row) {
                // Column 6 takes its row 3 from column (6 + 4) % 8 = 2.
                const std::uint8_t value = Byte(from[static_cast<std::size_t>((i + SHIFT[static_cast<std::size_t>(row)]) % COLUMNS)], row);
                // The last round leaves out the mixing and so takes the plain substitution.
                if (round < ROUNDS) out ^= std::rotl(TABLES.mix[value], 8 * row);
                else out ^= static_cast<std::uint32_t>(TABLES.substitute[value]) << (8 * row);
            }
            block[static_cast<std::size_t>(i)] = out;
        }
    }
}

void Rijndael::DecryptBlock(Block& block) const {
    // Starts at the last of the 15 round keys and steps back by one a round.
    const std::uint32_t* key = inverseKeys.data() + COLUMNS * ROUNDS;
    for (int i = 0; i < COLUMNS; ++i) block[static_cast<std::size_t>(i)] ^= key[i];
    for (int round = ROUNDS - 1; round >= 0; --round) {
        const Block from = block;
        key -= COLUMNS;
        for (int i = 0; i < COLUMNS; ++i) {
            std::uint32_t out = key[i];
            for (int row = 0; row < 4; ++row) {
                // The shift of enciphering turned round. COLUMNS is added so that the index can't
                // be negative: column 1 takes row 3 from column 5.
                const std::uint8_t value =
                    Byte(from[static_cast<std::size_t>((i + COLUMNS - SHIFT[static_cast<std::size_t>(row)]) % COLUMNS)], row);
                if (round > 0) out ^= std::rotl(TABLES.unmix[value], 8 * row);
                else out ^= static_cast<std::uint32_t>(TABLES.restore[value]) << (8 * row);
            }
            block[static_cast<std::size_t>(i)] = out;
        }
    }
}

std::string Rijndael::Encrypt(std::string_view plain, std::string_view vector) const {
    // From 1 to 32, never 0, so that the end can always be told: 40 bytes get 24 more, and 32
    // bytes a whole further block.
    const std::size_t padding = BLOCK - plain.size() % BLOCK;
    std::string cipher(plain);
    cipher.append(padding, static_cast<char>(padding));

    Block chain{}, block{};
    // The vector must have at least 32 bytes; its length isn't checked here.
    std::memcpy(chain.data(), vector.data(), BLOCK);
    for (std::size_t at = 0; at < cipher.size(); at += BLOCK) {
        std::memcpy(block.data(), cipher.data() + at, BLOCK);
        for (std::size_t i = 0; i < COLUMNS; ++i) block[i] ^= chain[i];
        EncryptBlock(block);
        std::memcpy(cipher.data() + at, block.data(), BLOCK);
        chain = block;
    }
    return cipher;
}

std::string Rijndael::Decrypt(std::string_view cipher, std::string_view vector) const {
    if (cipher.empty() || cipher.size() % BLOCK != 0) throw std::runtime_error("the cipher text is cut off");
    std::string plain(cipher.size(), '\0');
    Block chain{}, block{};
    std::memcpy(chain.data(), vector.data(), BLOCK);
    for (std::size_t at = 0; at < cipher.size(); at += BLOCK) {
        std::memcpy(block.data(), cipher.data() + at, BLOCK);
        // DecryptBlock works in place, but the next block needs this one's cipher text for its
        // chain.
        const Block next = block;
        DecryptBlock(block);
        for (std::size_t i = 0; i < COLUMNS; ++i) block[i] ^= chain[i];
        std::memcpy(plain.data() + at, block.data(), BLOCK);
        chain = next;
    }
    // The last byte gives the length of the padding. There is one, since an empty cipher text was
    // refused above.
    const std::size_t padding = static_cast<std::uint8_t>(plain.back());
    if (padding == 0 || padding > BLOCK) throw std::runtime_error("Padding is invalid and cannot be removed.");
    for (std::size_t i = plain.size() - padding; i < plain.size(); ++i)
        if (static_cast<std::uint8_t>(plain[i]) != padding) throw std::runtime_error("Padding is invalid and cannot be removed.");
    plain.erase(plain.size() - padding);
    return plain;
}

}  // namespace game
