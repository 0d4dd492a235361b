#include "game/screens/news/NewsPicture.h"

#include "game/assets/GameTexturesManager.h"

namespace game::screens {

void NewsPicture::show(const std::string& picture) {
    setVisible(!picture.empty());
    if (picture.empty()) {
        setTexture(nullptr);
        return;
    }
    auto& textures = assets::GameTexturesManager::getInstance();
    setTexture(
        textures.isDicLink(picture) ? textures.getTextureByDicLink(picture) : textures.getTextureByPath(picture));
}

} // namespace game::screens
