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

// Of a secret that is long and random already, so that the stored form doesn't reveal it.
std::string HashToken(std::string_view token);

}  // namespace services
