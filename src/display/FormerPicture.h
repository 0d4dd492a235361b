#pragma once

#include "platform/formats/Picture.h"

#include <memory>
#include <string>

namespace display {

class Painter;
class TextureStorage;

/// What the player saw when he left the program. Systems forget it, and the GPU has lost all that it was made of: when
/// he is back it stands in the window until the game can go on.
class FormerPicture {
public:
    void keep(platform::Bitmap picture);
    /// He stays away: from now on it takes a tenth of the memory.
    void pack();
    /// Fills the whole window.
    void draw(Painter& painter, int width, int height);
    void forget();
    bool isEmpty() const { return _pixels.pixels.empty() && _packed.empty(); }

private:
    platform::Bitmap _pixels;
    std::string _packed;
    std::shared_ptr<TextureStorage> _storage; ///< Since it was drawn.
};

} // namespace display
