#include <gtest/gtest.h>

#include "engine/drawing/Gl.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/pictures/PictureFile.h"

using namespace engine;

TEST(PictureFile, WritesWhatItReadsAndRefusesWhatIsTooLarge) {
    Pixels pixels(5, 3);
    for (std::size_t i = 0; i < pixels.rgba.size(); ++i) pixels.rgba[i] = static_cast<std::uint8_t>(i * 4);
    const std::string png = PictureFile::Png(pixels);
    EXPECT_EQ(PictureFile::Decode(png).rgba, pixels.rgba);
    EXPECT_EQ(PictureFile::Decode(PictureFile::Jpeg(pixels)).width, 5);
    EXPECT_TRUE(PictureFile::Decode(png, 4).Empty());
    EXPECT_TRUE(PictureFile::Decode("no picture").Empty());
    EXPECT_TRUE(PictureFile::Decode(std::string_view(png).substr(0, 40)).Empty());
}

// Other players' pictures may say anything of themselves.
TEST(PictureFile, RefusesAJpegThatWouldHarmItsDecoder) {
    const std::string good = PictureFile::Jpeg(Pixels(64, 64));
    const std::size_t tables = good.find("\xff\xc4"), scan = good.find("\xff\xda");
    const std::string codes = std::string(8, '\0') + std::string(8, '\xff');  // 255 of each length from 9 to 16 bits
    const std::string table = "\x13" + codes + std::string(8 * 255, 'A');
    const std::string small = "\x13" + std::string(15, '\0') + "\x01" + "A";
    std::string first = good, second = good, manyScans = good.substr(0, good.size() - 2);
    first.insert(tables, "\xff\xc4\x08\x0b" + table);
    second.insert(tables, "\xff\xff\xc4\x08\x1d" + small + table);
    for (int i = 0; i < 2000; ++i) manyScans += good.substr(scan, 14);  // decodes for seconds
    EXPECT_FALSE(PictureFile::Decode(good).Empty());
    for (const std::string& each : {first, second, manyScans}) EXPECT_TRUE(PictureFile::Decode(each).Empty());
}

TEST(Screen, PaintersDrawInTheirOrderFromTheLowerLeft) {
    static const auto fill = [](float red, int x, int y) {
        glEnable(GL_SCISSOR_TEST);
        glScissor(x, y, 20, 10);
        glClearColor(red, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        glDisable(GL_SCISSOR_TEST);
    };
    const Screen::Painter upper(2, [] { fill(1, 10, 0); });
    const Screen::Painter lower(1, [] { fill(0.5f, 0, 0); });
    const Pixels pixels = Screen::Capture(40, 30);
    ASSERT_FALSE(pixels.Empty()) << gl::Context::Problem();
    EXPECT_EQ(pixels.At(5, 25)[0], 128);
    EXPECT_EQ(pixels.At(15, 25)[0], 255);
    EXPECT_NE(pixels.At(5, 5)[0], 128);
}
