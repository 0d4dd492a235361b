#include "display/BitmapData.h"
#include "display/Gpu.h"
#include "display/Image.h"
#include "tests/display/AtfFile.h"
#include "tests/display/DisplayFixture.h"

using namespace display;

namespace {

class TextureTest : public DisplayFixture {
protected:
    // The left half in one colour, the right one in another.
    static platform::Bitmap halves(int width, int height, uint32_t left, uint32_t right) {
        platform::Bitmap bitmap(width, height);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                const uint32_t rgb = x < width / 2 ? left : right;
                uint8_t* pixel = bitmap.at(x, y);
                pixel[0] = uint8_t(rgb >> 16), pixel[1] = uint8_t(rgb >> 8), pixel[2] = uint8_t(rgb), pixel[3] = 255;
            }
        return bitmap;
    }
    void show(const TexturePtr& texture, double width, double height) {
        const auto image = display->stage().add<Image>(texture);
        image->setScaleX(width / texture->width());
        image->setScaleY(height / texture->height());
    }
};

} // namespace

TEST_F(TextureTest, aLargePictureTravelsInPiecesAndKeepsItsColoursWhenSmall) {
    frames(1);
    const auto texture = Texture::empty(1024, 1024, {.hasMipMaps = true, .keepsPixels = false});
    int arrivals = 0;
    texture->storage()->setUploadedHandler([&] { ++arrivals; });
    show(texture, 100, 100);
    texture->storage()->setPixels(halves(1024, 1024, 0xFF0000, 0x0000FF));
    EXPECT_FALSE(texture->isReady());
    frames(60);
    EXPECT_TRUE(texture->isReady());
    EXPECT_EQ(arrivals, 1);
    EXPECT_EQ(pixel(40, 90), 0xFF0000u);
    EXPECT_EQ(pixel(60, 90), 0x0000FFu);
}

TEST_F(TextureTest, onePictureMayBeShownSharplyAndTinyAtOnce) {
    platform::Bitmap stripes(64, 64);
    for (size_t i = 0; i < stripes.pixels.size(); ++i)
        stripes.pixels[i] = i % 4 == 3 || i % 32 < 16 ? 255 : 0; // Four white columns, four black ones.
    const auto texture = Texture::fromBitmap(std::move(stripes), {.hasMipMaps = true});
    show(texture, 64, 64);
    show(texture, 8, 8);
    display->stage().childAt(1)->setX(100);
    frames(3);
    EXPECT_EQ(pixel(1, 50), 0xFFFFFFu);
    EXPECT_EQ(pixel(6, 50), 0u);
    EXPECT_EQ(pixel(104, 4), 0x808080u) << "one pixel stands for many";
}

TEST_F(TextureTest, onlyAPictureThatIsShownAlreadyTravelsAtOnce) {
    frames(1);
    const auto texture = Texture::fromBitmap(halves(1024, 1024, 0xFF0000, 0xFF0000));
    show(texture, 100, 100);
    Gpu::uploadPending(0); // No time for more than a piece.
    EXPECT_FALSE(texture->isReady());
    frames(60);
    EXPECT_EQ(pixel(50, 50), 0xFF0000u);
    texture->storage()->setPixels(halves(1024, 1024, 0x00FF00, 0x00FF00));
    Gpu::uploadPending(0);
    EXPECT_EQ(pixel(50, 50), 0x00FF00u) << "it would blink";
}

TEST_F(TextureTest, whatIsTooLargeForTheGpuIsShownLessSharply) {
    const auto whole = Texture::fromBitmap(halves(40'000, 1, 0xFF0000, 0x0000FF));
    show(whole, 100, 10);
    const auto right = std::make_shared<Texture>(whole, Texture::Region{{20'000, 0, 20'000, 1}, {}, false});
    const auto image = display->stage().add<Image>(right);
    image->setScaleX(100 / right->width());
    image->setY(50);
    frames(60);
    EXPECT_EQ(pixel(25, 5), 0xFF0000u);
    EXPECT_EQ(pixel(75, 5), 0x0000FFu);
    EXPECT_EQ(pixel(10, 50), 0x0000FFu);
}

TEST_F(TextureTest, aPictureOfUnknownSizeFillsItsPlaceWhenItArrives) {
    const auto texture = Texture::ofUnknownSize();
    const auto image = display->stage().add<Image>(texture);
    frames(2);
    texture->storage()->setPixels(halves(80, 40, 0xFF0000, 0x0000FF));
    frames(2);
    EXPECT_EQ(image->width(), 80);
    EXPECT_EQ(pixel(20, 35), 0xFF0000u);
    EXPECT_EQ(pixel(75, 5), 0x0000FFu);
}

TEST_F(TextureTest, whatLiesBelowShowsThroughAPictureThatBecomesTransparent) {
    display->stage().add<Quad>(200, 100, 0x0000FF);
    BitmapData canvas(190, 100, 0xFFFF0000);
    display->stage().add<Container>()->add<Image>(canvas.texture());
    frames(3);
    EXPECT_EQ(pixel(50, 50), 0xFF0000u);
    canvas.fill({0, 0, 100, 100}, 0);
    frames(3);
    EXPECT_EQ(pixel(50, 50), 0x0000FFu);
    EXPECT_EQ(pixel(150, 50), 0xFF0000u);
}

TEST_F(TextureTest, compressedPicturesLookLikeOthers) {
    using tests::AtfFile;
    constexpr uint8_t HALF = 128;
    const std::string dxt = AtfFile::dxt(0xF800), etc = AtfFile::etc(255, 0, 0), grey = AtfFile::etc(HALF, HALF, HALF);
    struct Case {
        const char* name;
        AtfFile file;
        uint32_t onWhite;
    };
    const Case cases[] = {
        {"DXT1", {.blocks = {dxt, "", "", ""}}, 0xFF0000},
        {"DXT5", {.hasAlpha = true, .blocks = {AtfFile::dxtAlpha(HALF) + dxt, "", "", ""}}, 0xFF8080},
        {"ETC1", {.blocks = {"", "", etc, ""}}, 0xFF0000},
        {"ETC1 with alpha", {.hasAlpha = true, .blocks = {"", "", etc + grey, ""}}, 0xFF8080},
        {"ETC2", {.blocks = {"", "", "", etc}}, 0xFF0000},
        {"ETC2 with alpha", {.hasAlpha = true, .blocks = {"", "", "", AtfFile::etcAlpha(HALF) + etc}}, 0xFF8080},
        {"without mip levels", {.levels = 1, .blocks = {dxt, "", "", ""}}, 0xFF0000},
    };
    frames(1);
    display->stage().add<Quad>(200, 100, 0xFFFFFF);
    const auto plain = Texture::fromColor(8, 8, 0xFF0000FF);
    std::vector<TexturePtr> textures;
    for (const auto& [name, file, color] : cases) {
        const double x = double(textures.size()) * 20;
        const auto texture = Texture::empty(8, 8, {.hasMipMaps = true});
        texture->storage()->setContent(readPicture(file.bytes(), Gpu::blockFormats()));
        textures.push_back(texture);
        // Small neighbours share a call, and what is shown tiny has its smaller levels.
        const std::pair<TexturePtr, double> images[] = {{texture, 0}, {plain, 20}, {texture, 40}};
        for (const auto& [shown, y] : images) {
            const auto image = display->stage().add<Image>(shown);
            image->setPosition(x, y);
            if (y == 40)
                image->setScaleX(0.25);
        }
    }
    for (const char* when : {"at first", "after a lost context"}) {
        frames(10);
        const auto picture = display->takePicture();
        for (size_t i = 0; i < std::size(cases); ++i)
            for (const auto& [y, color] : {std::pair(4, cases[i].onWhite), {24, 0x0000FFu}, {44, cases[i].onWhite}}) {
                const auto* rgba = picture.at(int(i) * 20 + 1, y);
                for (int channel = 0; channel < 3; ++channel)
                    EXPECT_NEAR(rgba[channel], color >> (16 - 8 * channel) & 0xFF, 8)
                        << cases[i].name << " " << when << " at " << y;
            }
        display->loseContext();
    }
}

TEST_F(TextureTest, plainPixelsTakeThePlaceOfACompressedPicture) {
    using tests::AtfFile;
    frames(1);
    const AtfFile file{.hasAlpha = true, .blocks = {"", "", AtfFile::etc(255, 0, 0) + AtfFile::etc(255, 255, 255), ""}};
    const auto texture = Texture::empty(8, 8, {.hasMipMaps = true, .keepsPixels = false});
    texture->storage()->setContent(readPicture(file.bytes(), Gpu::blockFormats()));
    show(texture, 100, 100);
    frames(3);
    EXPECT_GT(pixel(50, 50), 0xF00000u);
    texture->storage()->setPixels(halves(8, 8, 0x00FF00, 0x0000FF));
    frames(3);
    EXPECT_EQ(pixel(20, 50), 0x00FF00u);
    EXPECT_EQ(pixel(80, 50), 0x0000FFu);
}
