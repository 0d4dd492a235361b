#include "tests/game/ui/ContentFixture.h"

using TexturesTest = tests::ContentFixture;

/// Each session reads the dictionary anew, while some textures stay for the life of the program.
TEST_F(TexturesTest, artThatDidNotChangeIsThereOnlyOnce) {
    auto& textures = game::assets::GameTexturesManager::getInstance();
    const auto held = textures.getTextureByDicKey("container.bg");
    setLanguage("ru");
    EXPECT_EQ(textures.getTextureByDicKey("tooltip.bg")->storage(), held->storage());
}
