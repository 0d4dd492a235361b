#include "display/TextureAtlas.h"

#include "display/BitmapData.h"
#include "display/BitmapScale.h"
#include "platform/Error.h"

#include <gtest/gtest.h>

using namespace display;

TEST(TextureAtlas, readsBothForms) {
    const auto page =
        std::make_shared<Texture>(std::make_shared<TextureStorage>(200, 100, TextureStorage::Options()), 2);
    const TextureAtlas xml(page, R"(<TextureAtlas width="200" height="100">
        <SubTexture name="coin/1" x="100" y="20" width="40" height="30" frameX="-4" frameY="-6" frameWidth="50" frameHeight="60"/>
        <SubTexture name="coin/2" x="0" y="0" width="40" height="30" rotated="true" frameWidth="0" frameHeight="9"/>
        <SubTexture name="arm.png" x="1" y="1" width="9" height="9"/></TextureAtlas>)");
    const TextureAtlas json(page, R"( {"SubTexture": [{"name": "coin/1", "x": 1, "y": 1, "width": 1, "height": 1},
        {"name": "coin/1", "x": "100", "y": 20, "width": "40", "height": 30, "frameX": -4, "frameY": "-6", "frameWidth": 50, "frameHeight": 60},
        {"name": "coin/2", "x": 0, "y": 0, "width": 40, "height": 30, "rotated": "true", "frameWidth": 0, "frameHeight": 9},
        {"name": "arm", "x": 1, "y": 1, "width": 9, "height": 9}]})");
    for (const auto* atlas : {&xml, &json}) {
        EXPECT_EQ(atlas->names("coin"), (std::vector<std::string>{"coin/1", "coin/2"}));
        const auto trimmed = atlas->region("coin/1");
        EXPECT_EQ(trimmed->frame(), (Rectangle{-2, -3, 25, 30})) << "two pixels to a logical one";
        EXPECT_EQ(trimmed->content(), (Rectangle{2, 3, 20, 15}));
        EXPECT_EQ(trimmed->toStorage(0, 0), (Point{0.5, 0.2}));
        const auto lying = atlas->region("coin/2");
        EXPECT_EQ(lying->width(), 15);
        EXPECT_EQ(lying->height(), 20);
        EXPECT_EQ(atlas->region("coin"), nullptr);
        EXPECT_NE(atlas->region("arm"), nullptr);
    }
    const TextureAtlas endless(page, R"({"SubTexture": [{"name": "a", "x": "nan", "width": "inf", "height": 9}]})");
    EXPECT_EQ(endless.region("a")->region(), (Rectangle{0, 0, 0, 9}));
    EXPECT_TRUE(TextureAtlas(page).names().empty());
    for (const char* broken : {"<TextureAtlas><SubTexture", "{\"SubTexture\": 3}", "[]", "no"})
        EXPECT_THROW(TextureAtlas(page, broken), platform::Error) << broken;
}

TEST(BitmapData, takesPicturesInPlaceAndCutsThemAtItsEdges) {
    platform::Bitmap dot(3, 3);
    dot.pixels.assign(dot.pixels.size(), 200);
    BitmapData data(4, 4);
    for (const auto& [x, y] : {std::pair(-2, -2), std::pair(3, 3), std::pair(9, 0), std::pair(-3, 1)})
        data.copy(dot, x, y);
    std::string filled;
    for (int y = 0; y < 4; ++y)
        for (int x = 0; x < 4; ++x)
            filled += data.bitmap().at(x, y)[3] == 200 ? '#' : '.';
    EXPECT_EQ(filled, "#.............."
                      "#");
}

TEST(BitmapScale, neverShrinksItsBorders) {
    const auto texture = Texture::empty(32, 32);
    const auto frame = platform::create<BitmapScale>(texture, Rectangle{10, 10, 12, 12});
    frame->setSize(5, 40);
    EXPECT_EQ(frame->width(), 20);
    EXPECT_EQ(frame->height(), 40);
    EXPECT_THROW(frame->setScale9Grid(Rectangle{10, 10, 23, 12}), platform::Error);
    EXPECT_EQ(frame->width(), 20);
    frame->setTexture(Texture::empty(16, 16));
    EXPECT_FALSE(frame->scale9Grid());
}
