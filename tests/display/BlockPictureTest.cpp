#include "display/BlockPicture.h"

#include "platform/Error.h"
#include "tests/display/AtfFile.h"

#include <gtest/gtest.h>

using namespace display;
using tests::AtfFile;

namespace {

constexpr BlockFormats ALL{
    BlockFormat::DXT1, BlockFormat::DXT5, BlockFormat::ETC2, BlockFormat::ETC2_ALPHA, BlockFormat::ETC1};

const std::string DXT1 = AtfFile::dxt(0xF800), ETC = AtfFile::etc(255, 0, 0);
const std::string DXT5 = AtfFile::dxtAlpha(128) + DXT1, ETC_ALPHA = AtfFile::etcAlpha(128) + ETC;

std::string errorOf(const std::string& bytes, BlockFormats taken = ALL) {
    try {
        BlockPicture::readAtf(bytes, taken);
    } catch (const platform::Error& error) {
        return error.what();
    }
    return "none";
}

} // namespace

TEST(BlockPicture, takesOutTheBestThatTheGpuKnows) {
    using F = BlockFormat;
    struct Case {
        AtfFile file;
        BlockFormats taken;
        F format;
    };
    const std::array<std::string, 4> plain{DXT1, "x", ETC, ETC}, alpha{DXT5, "x", ETC + ETC, ETC_ALPHA};
    const Case cases[] = {
        {{.blocks = plain}, ALL, F::DXT1},
        {{.blocks = plain}, {F::ETC2, F::ETC1}, F::ETC2},
        {{.version = 2, .blocks = plain}, {F::ETC2, F::ETC1}, F::ETC1},
        {{.version = 0, .blocks = plain}, {F::ETC1}, F::ETC1},
        {{.blocks = {"", "", ETC, ""}}, ALL, F::ETC1},
        {{.hasAlpha = true, .blocks = alpha}, ALL, F::DXT5},
        {{.hasAlpha = true, .blocks = alpha}, {F::ETC2_ALPHA}, F::ETC2_ALPHA},
        {{.hasAlpha = true, .widthPower = 5, .heightPower = 0, .levels = 6, .blocks = alpha}, {F::ETC1}, F::ETC1},
    };
    for (const auto& [file, taken, format] : cases) {
        const auto picture = BlockPicture::readAtf(file.bytes(), taken);
        EXPECT_EQ(picture.format, format);
        EXPECT_EQ(picture.hasAlpha(), file.hasAlpha);
        EXPECT_EQ(picture.hasSeparateAlpha(), file.hasAlpha && format == F::ETC1);
        ASSERT_TRUE(picture.hasAllLevels());
        for (const auto& [width, height, blocks, alphaBlocks] : picture.levels) {
            EXPECT_EQ(blocks.size(), BlockPicture::sizeOf(format, width, height));
            EXPECT_EQ(alphaBlocks.size(), picture.hasSeparateAlpha() ? blocks.size() : 0);
        }
    }
}

TEST(BlockPicture, refusesWhatIsDamagedOrLies) {
    const std::string sound = AtfFile{.blocks = {DXT1, "", "", ""}}.bytes();
    ASSERT_EQ(errorOf(sound), "none");
    const auto changed = [&](size_t at, uint8_t value) {
        std::string bytes = sound;
        bytes[at] = char(value);
        return bytes;
    };
    for (size_t length = 3; length < sound.size(); ++length)
        EXPECT_NE(errorOf(sound.substr(0, length)), "none") << length;
    constexpr int LENGTH = 11, KIND = 12, WIDTH = 13, LEVELS = 15, FIRST_PART = 19;
    const std::pair<const char*, std::string> cases[] = {
        {"goes on", sound + "more"},
        {"tells a wrong length", changed(LENGTH, 5)},
        {"is packed", changed(KIND, 4)},
        {"has six sides", changed(KIND, 0x83)},
        {"is huge", changed(WIDTH, 13)},
        {"is larger than its parts", changed(WIDTH, 12)},
        {"has more levels than there can be", changed(LEVELS, 5)},
        {"has no levels", changed(LEVELS, 0)},
        {"has a part that is too long", changed(FIRST_PART, 64)},
        {"has a part without end", changed(FIRST_PART - 3, 0xFF)},
        {"has nothing for us", AtfFile{.blocks = {"", "x", "", ""}}.bytes()},
    };
    for (const auto& [name, bytes] : cases)
        EXPECT_NE(errorOf(bytes), "none") << name;
    EXPECT_NE(errorOf(sound, {BlockFormat::ETC2}), "none") << "the GPU does not know it";
}
