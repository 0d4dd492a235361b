/*
 * Plays the states of a skeleton, tells handlers which events and ends have passed, and draws the
 * pose. advanceTime() moves _player on and then reports what lay between the old time and the new.
 * render() and the questions about points walk the slots in draw order and go into nested players
 * with the matrices multiplied. A handler may play another state or let go of the skeleton in the
 * middle of a report, so the reports hold on to it and compare _statesPlayed before they go on.
 */
#include "skeleton/Skeleton.h"

#include "display/Gpu.h"
#include "display/Painter.h"
#include "skeleton/ClipShape.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace skeleton {

using display::BlendFactor;
using display::BlendMode;
using display::Matrix;
using display::Painter;
using display::Point;
using display::Vertex;

namespace {

// Black becomes the dark colour, white the tint.
constexpr std::string_view TWO_COLORS = R"(
    void main() {
        vec4 c = at(uv);
        gl_FragColor = vec4(c.rgb * tint.rgb + (c.a - c.rgb) * data[0].rgb * tint.a, c.a * tint.a);
    })";

BlendMode modeOf(Blending blending, BlendMode inherited) {
    switch (blending) {
    case Blending::ADD:
        return BlendMode::ADD;
    case Blending::MULTIPLY:
        // Where the picture is fully transparent, what lies below stays as it is.
        return {BlendFactor::DESTINATION_COLOR, BlendFactor::ONE_MINUS_SOURCE_ALPHA};
    case Blending::SCREEN:
        return BlendMode::SCREEN;
    case Blending::NORMAL:
        break;
    }
    return inherited;
}

uint32_t tintOf(const double* slot, const Attachment& picture) {
    uint32_t rgba = 0;
    for (size_t channel = 0; channel < 4; ++channel) {
        // Clamped, because a channel above 1 would spill into the byte of the next one. The four
        // numbers must follow each other from RED on.
        const double share = std::clamp(slot[SlotNumber::RED + channel] * picture.color[channel], 0.0, 1.0);
        // Red ends up in the lowest byte and alpha in the highest; a share of 0.5 becomes 128.
        rgba |= uint32_t(share * 255 + 0.5) << (8 * channel);
    }
    return rgba;
}

} // namespace

// --- Time ---

bool Skeleton::playState(std::string_view name, platform::Callback<void()> completeHandler) {
    const auto& states = _data->states();
    const auto state = std::find_if(states.begin(), states.end(), [&](const auto& s) { return s.name == name; });
    // The earlier handler is dropped without a call. The new one is kept even if there is no such
    // state: the next advanceTime() then calls it, so whoever waits for the end still hears of it.
    _completeHandler = std::move(completeHandler);
    _isPlaying = state != states.end();
    // Tells a report that is still running that its state is no longer the one played.
    ++_statesPlayed;
    if (!_isPlaying)
        return false;
    _player.play(*state);
    _isBeginTold = false;
    changed();
    return true;
}

void Skeleton::advanceTime(double seconds) {
    if (seconds <= 0)
        return;
    if (!_isPlaying) {
        complete();
        return;
    }
    // Both must be read before the player moves on, as they mark where the report begins.
    const int64_t passes = _player.passes();
    const double time = _player.time();
    if (_player.advance(seconds))
        changed();
    // The first report starts at -1, so that events at time 0 are told; later ones start after the
    // time already reported.
    reportPassed(passes, std::exchange(_isBeginTold, true) ? time : -1);
}

/// Each event and each end in its turn; what a handler plays instead drops the rest.
void Skeleton::reportPassed(int64_t pass, double time) {
    constexpr int64_t MOST_PASSES = 100;  // After a long sleep.
    const auto self = shared_from_this(); // A handler may let go of us.
    const State& state = *_player.state();
    const int statesPlayed = _statesPlayed;
    // A state with 0 passes goes on without end, yet it completes once, after its first pass.
    const int64_t lastPass = std::max(1, state.passes);
    for (const int64_t end = std::min(_player.passes(), pass + MOST_PASSES); pass < end; ++pass) {
        if (!reportEvents(time, state.duration))
            return;
        if (pass + 1 == lastPass)
            complete();
        // The state and the times here belong to what was played before, so nothing more may be
        // read from them.
        if (statesPlayed != _statesPlayed)
            return;
        // Further passes start before 0 again. At a duration of 2, going from 1.5 to 0.5 in the
        // next pass reports what lies after 1.5 up to 2, then all up to 0.5.
        time = -1;
    }
    // The begun part of the current pass. After the last pass there is none, and its events have
    // been told above.
    if (state.passes == 0 || _player.passes() < state.passes)
        reportEvents(time, _player.time());
}

/// False when a handler has played another state.
bool Skeleton::reportEvents(double after, double until) {
    const auto self = shared_from_this();
    const int statesPlayed = _statesPlayed;
    // The start is left out and the end counts, so an event on the border of two steps is told
    // once.
    if (const auto* state = _player.state(); _eventHandler)
        for (const auto& event : state->events)
            if (event.time > after && event.time <= until) {
                _eventHandler(event.name);
                if (statesPlayed != _statesPlayed)
                    return false;
            }
    return true;
}

void Skeleton::complete() {
    // Emptied before the call, so a handler runs once at most, and one that plays another state
    // does not lose the handler it sets there.
    std::exchange(_completeHandler, {})();
}

// --- What others ask for ---

Skeleton::BonePlace Skeleton::bonePlace(size_t bone) const {
    const auto& place = _player.pose().place(bone);
    const double up = _player.armature().isUpward ? -1 : 1;
    // The angle is in radians and, like y, is turned over for an armature whose Y points up.
    return {place.tx, up * place.ty, std::atan2(up * place.b, place.a)};
}

Skeleton::SlotColor Skeleton::slotColor(size_t slot) const {
    // The slot's own numbers, neither clamped nor mixed with the colour of the attachment.
    const double* numbers = _player.pose().slot(slot) + SlotNumber::RED;
    return {float(numbers[0]), float(numbers[1]), float(numbers[2]), float(numbers[3])};
}

template <class Show>
void Skeleton::forEachShown(const Player& player, const Matrix& place, const Show& show) const {
    const auto& pose = player.pose();
    // One buffer for all slots of this player: whoever wants to keep the points must copy them.
    std::vector<float> points;
    for (const size_t slot : pose.drawOrder()) {
        const auto* shown = pose.attachment(slot);
        if (!shown || shown->kind == Attachment::Kind::CLIP)
            continue;
        if (const auto* nested = player.nested(slot)) {
            // From right to left: the attachment's place, the bone that carries it, then all that
            // lies outside.
            forEachShown(*nested, place * pose.place(player.armature().slots[slot].bone) * shown->place, show);
            continue;
        }
        pose.placeVertices(slot, points);
        for (size_t i = 0; i < points.size(); i += 2) {
            const Point point = place.apply({points[i], points[i + 1]});
            points[i] = float(point.x);
            points[i + 1] = float(point.y);
        }
        show(player.armature().slots[slot], *shown, points);
    }
}

int Skeleton::triangleCount() const {
    int count = 0;
    forEachShown(_player, {}, [&](const Slot&, const Attachment& shown, const auto&) { count += shown.triangleCount; });
    return count;
}

std::vector<Skeleton::ShownSlot> Skeleton::shownSlots() const {
    std::vector<ShownSlot> all;
    forEachShown(_player, {}, [&](const Slot& slot, const Attachment& shown, const std::vector<float>& points) {
        ShownSlot entry{slot.name, shown.name, {}};
        for (size_t i = 0; i < points.size(); i += 2)
            entry.points.push_back({points[i], points[i + 1]});
        all.push_back(std::move(entry));
    });
    return all;
}

display::Rectangle Skeleton::bounds(const display::DisplayObject* target) const {
    // Without a target the bounds are in the skeleton's own coordinates.
    const Matrix matrix = matrixTo(target ? target : this);
    constexpr double FAR = std::numeric_limits<double>::max();
    // Turned inside out, so that the first point sets all four sides. If left is still beyond
    // right, nothing was shown, and the result is an empty rectangle at the skeleton's origin.
    double left = FAR, top = FAR, right = -FAR, bottom = -FAR;
    forEachShown(_player, matrix, [&](const Slot&, const Attachment&, const std::vector<float>& points) {
        for (size_t i = 0; i < points.size(); i += 2) {
            left = std::min(left, double(points[i]));
            right = std::max(right, double(points[i]));
            top = std::min(top, double(points[i + 1]));
            bottom = std::max(bottom, double(points[i + 1]));
        }
    });
    return left > right ? display::Rectangle{matrix.tx, matrix.ty, 0, 0}
                        : display::Rectangle{left, top, right - left, bottom - top};
}

// --- The picture ---

void Skeleton::render(Painter& painter) {
    if (!_texture)
        return;
    draw(painter, _player);
    // Back to black, so that the effect does not stay on for what is painted next and _darkColor
    // is true again at the next render().
    useDarkColor(painter, {});
}

void Skeleton::draw(Painter& painter, const Player& player) {
    const auto& pose = player.pose();
    const auto& slots = player.armature().slots;
    // The mode for slots with NORMAL. In a nested player it is the mode of the slot that holds it.
    const BlendMode outerMode = painter.blendMode();
    const Attachment* clip = nullptr;
    for (const size_t slot : pose.drawOrder()) {
        const auto* shown = pose.attachment(slot);
        if (shown && shown->kind == Attachment::Kind::PICTURE) {
            painter.setBlendMode(modeOf(slots[slot].blending, outerMode));
            // Only one mask at a time: a clip met while another is at work does not start a
            // second.
            drawPicture(painter, pose, slot, *shown);
        } else if (shown && shown->kind == Attachment::Kind::CLIP && !clip) {
            clip = shown;
            beginClip(painter, pose, slot);
        } else if (const auto* nested = shown ? player.nested(slot) : nullptr) {
            // Matrix and alpha are put back by hand after the nested drawing; the blend mode is
            // set again by each slot that draws.
            const Matrix matrix = painter.matrix();
            const double alpha = painter.alpha();
            painter.setMatrix(matrix * pose.place(slots[slot].bone) * shown->place);
            painter.setAlpha(alpha * pose.slot(slot)[SlotNumber::ALPHA]);
            painter.setBlendMode(modeOf(slots[slot].blending, outerMode));
            draw(painter, *nested);
            painter.setMatrix(matrix);
            painter.setAlpha(alpha);
        }
        // Asked after drawing, since the last slot is still clipped, and for empty slots too,
        // since the clip must end there all the same.
        if (clip && clip->lastClippedSlot == slot) {
            painter.popMask();
            clip = nullptr;
        }
    }
    // The last clipped slot may not have come after the clip in this order; the mask must still be
    // taken off.
    if (clip)
        painter.popMask();
    painter.setBlendMode(outerMode);
}

void Skeleton::drawPicture(Painter& painter, const Pose& pose, size_t slot, const Attachment& picture) {
    const double* numbers = pose.slot(slot);
    const uint32_t rgba = tintOf(numbers, picture);
    // Fully transparent: leaving before the dark colour is set also spares a change of effect.
    if (rgba >> 24 == 0)
        return;
    useDarkColor(painter, {float(numbers[SlotNumber::DARK_RED]), float(numbers[SlotNumber::DARK_GREEN]),
                              float(numbers[SlotNumber::DARK_BLUE])});

    // Shared by all skeletons to save memory requests, so drawing has to stay on one thread.
    static std::vector<float> points;
    static std::vector<Vertex> corners;
    pose.placeVertices(slot, points);
    corners.resize(picture.corners.size());
    Vertex* corner = corners.data();
    const auto* uvs = picture.uvs.data();
    // Vertices are named by index and may be used by several corners; four corners in a row make
    // one quad.
    for (const size_t vertex : picture.corners)
        *corner++ = {points[vertex * 2], points[vertex * 2 + 1], uvs[vertex * 2], uvs[vertex * 2 + 1], rgba};
    painter.addQuads(_texture->storage().get(), corners.data(), corners.size() / 4);
}

/// Neighbours with the same one stay in one call.
void Skeleton::useDarkColor(Painter& painter, const std::array<float, 3>& color) {
    if (color == _darkColor)
        return;
    _darkColor = color;
    // With black the second term of TWO_COLORS comes to nothing, so the effect is not needed.
    if (color == std::array<float, 3>()) {
        painter.setEffect(nullptr);
        return;
    }
    display::Effect effect{&display::Program::get("two colours", TWO_COLORS)};
    std::copy(color.begin(), color.end(), effect.data.begin());
    painter.setEffect(&effect);
}

void Skeleton::beginClip(Painter& painter, const Pose& pose, size_t slot) {
    // Made at the first clip and used again for later ones.
    if (!_clip)
        _clip = platform::create<ClipShape>();
    pose.placeVertices(slot, _clip->points());
    // The triangles come from the points, so they must be cut anew after each change and before
    // the mask is pushed.
    _clip->cutIntoTriangles();
    painter.pushMask(*_clip, painter.matrix());
}

} // namespace skeleton
