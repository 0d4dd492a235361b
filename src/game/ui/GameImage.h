#pragma once

#include "toolkit/component/SmartImage.h"

#include <string>

namespace game::ui {

/// A picture of the game. One that was given by its key follows the player's language.
class GameImage : public toolkit::SmartImage {
public:
    const std::string& textureKey() const { return _textureKey; }
    void setTextureKey(const std::string& key);
    void setTexture(toolkit::TexturePtr texture) override;

protected:
    explicit GameImage(const std::string& textureKey = {});
    void initInstance() override;

private:
    void update();

    std::string _textureKey;
};

/// By its key in the dictionary.
toolkit::TexturePtr textureOf(const std::string& key);
/// That a record of the dictionary names.
toolkit::TexturePtr textureOfLink(const std::string& dicLink);

} // namespace game::ui
