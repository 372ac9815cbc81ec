#include <gtest/gtest.h>

#include "services/Secrets.h"

using namespace services;

namespace {

TEST(Secrets, KnowTheirPasswordOnly) {
    const std::string stored = HashPassword("open sesame");
    EXPECT_TRUE(IsPassword("open sesame", stored));
    EXPECT_FALSE(IsPassword("open Sesame", stored));
    EXPECT_FALSE(IsPassword("", stored));
    EXPECT_FALSE(IsPassword("open sesame", ""));
    EXPECT_NE(stored, HashPassword("open sesame"));
    EXPECT_EQ(stored.find("sesame"), std::string::npos);
}

}  // namespace
