#include "game/ui/buttons/PlayButton.h"

#include "game/ui/GameImage.h"

namespace game::ui {

void PlayButton::createChildren() {
    BarButton::createChildren();
    addContentObject(platform::create<GameImage>(_captionKey));
}

} // namespace game::ui
