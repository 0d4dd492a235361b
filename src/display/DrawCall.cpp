#include "display/DrawCall.h"

#include <cmath>

namespace display {

namespace {

// All textures of a call are read for each of its pixels, whichever is shown there. Up to so many pixels that is
// cheaper than another call.
constexpr double MOST_SHARED_PIXELS = 16'000;

// A pixel between four others still shows all of a picture of half the size, and sharper than a mip map would.
constexpr double MOST_SHRUNK = 2.01;

struct Side {
    double x, y;               // On the screen, in pixels,
    double textureX, textureY; // and in the texture.

    bool isShrunk() const {
        const double length = x * x + y * y, inTexture = textureX * textureX + textureY * textureY;
        return inTexture > length * MOST_SHRUNK * MOST_SHRUNK;
    }
};

/// Two sides of a quad.
struct Size {
    Size(const Pass::Corner* corners, const TextureStorage& texture, double scale) {
        const auto sideTo = [&](const Pass::Corner& other) {
            return Side{(other.x - corners->x) * scale, (other.y - corners->y) * scale,
                (other.u - corners->u) * texture.width(), (other.v - corners->v) * texture.height()};
        };
        across = sideTo(corners[1]);
        down = sideTo(corners[2]);
    }
    double pixels() const { return std::abs(across.x * down.y - across.y * down.x); }
    bool isShrunk() const { return across.isShrunk() || down.isShrunk(); }

    Side across, down;
};

} // namespace

bool DrawCall::takes(const DrawCall& next) const {
    if ((isAlone || next.isAlone) && slots != next.slots)
        return false;
    return pixels + next.pixels <= MOST_SHARED_PIXELS && isShrunk == next.isShrunk;
}

void DrawCall::cut(const Pass& pass, size_t index, std::vector<DrawCall>& calls) {
    const auto& command = pass.commands[index];
    const size_t end = pass.endOf(index);
    calls.clear();
    if (command.textureCount == 1 && !command.textures[0]->hasMipMaps()) {
        calls.push_back({command.firstCorner, end});
        return;
    }
    for (size_t first = command.firstCorner; first < end;) {
        const DrawCall next = ofOneTexture(pass, command, first, end);
        first = next.endCorner;
        if (calls.empty() || !calls.back().takes(next)) {
            calls.push_back(next);
            continue;
        }
        auto& last = calls.back();
        last.endCorner = next.endCorner;
        last.slots |= next.slots;
        last.pixels += next.pixels;
    }
}

/// As many quads as show the same texture as the first, in the same way.
DrawCall DrawCall::ofOneTexture(const Pass& pass, const Pass::Command& command, size_t first, size_t end) {
    const uint32_t slot = pass.corners[first].extra >> 24;
    const auto& texture = *command.textures[slot];
    const double scale = pass.target.viewPort.width / pass.target.area.width;
    DrawCall call{.firstCorner = first, .endCorner = first, .slots = 1u << slot, .isAlone = texture.hasSeparateAlpha()};
    for (; call.endCorner < end && pass.corners[call.endCorner].extra >> 24 == slot; call.endCorner += 4) {
        const Size size(&pass.corners[call.endCorner], texture, scale);
        // In space nobody knows how large a thing is seen.
        const bool isShrunk = texture.hasMipMaps() && (command.projection > 0 || size.isShrunk());
        if (call.endCorner == first)
            call.isShrunk = isShrunk;
        else if (isShrunk != call.isShrunk)
            break;
        call.pixels += size.pixels();
    }
    return call;
}

} // namespace display
