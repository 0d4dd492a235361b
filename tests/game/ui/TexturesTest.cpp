#include "tests/game/ui/ContentFixture.h"

using TexturesTest = tests::ContentFixture;

/// Each session reads the dictionary anew, while some textures stay for the life of the program.
TEST_F(TexturesTest, artThatDidNotChangeIsThereOnlyOnce) {
    auto& textures = game::assets::GameTexturesManager::getInstance();
    const auto held = textures.getTextureByDicKey("container.bg");
    setLanguage("ru");
    EXPECT_EQ(textures.getTextureByDicKey("tooltip.bg")->storage(), held->storage());
}

TEST_F(TexturesTest, anAtlasIsGoneWithTheLastOfItsPictures) {
    auto& textures = game::assets::GameTexturesManager::getInstance();
    auto chest = textures.getTextureByDicKey("chest.wood.open");
    const std::weak_ptr<display::TextureStorage> atlas = chest->storage();
    ASSERT_TRUE(loop.turnUntil([&] { return frames(1), chest->isReady(); }));
    chest.reset();
    EXPECT_TRUE(atlas.expired());
}
