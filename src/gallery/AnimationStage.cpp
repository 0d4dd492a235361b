/*
 * Shows one animation archive in the middle of the stage, with a text in the overlay that tells
 * its state, its size and its CPU time per frame. The provider made in the constructor yields the
 * animation in `initInstance`, which also fits skeletons to the stage, since their extent can be
 * measured beforehand. From then on two listeners of the FRAME event bracket the work of each
 * frame and add up the time between them. `play` and every thirtieth frame rewrite the text from
 * these sums, so the text, the animation and the state index have to exist before the first
 * `play`.
 */
#include "AnimationStage.h"

#include "Materials.h"
#include "SkeletonFile.h"
#include "display/Gpu.h"
#include "game/animation/AnimationProviderFactory.h"
#include "game/animation/SkeletalAnimation.h"
#include "platform/formats/NumberText.h"

#include <ctime>

namespace gallery {

using display::DisplayObject;
using display::Rectangle;
using game::animation::SkeletalAnimation;
using particles::QuarnParticleSystem;

namespace {

constexpr double PARTICLE_SECONDS = 3;
// Leaves a twentieth of the stage free on either side of whatever limits the scale.
constexpr double SHARE_OF_STAGE = 0.9;

// Counts only the time in which the calling thread computes, so waiting for the screen or for
// other threads doesn't enter the result. Only differences of two readings from the same thread
// mean anything.
double cpuSeconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

/// Round everything that it shows in any state.
Rectangle extent(const std::shared_ptr<const skeleton::SkeletonData>& data) {
    // Bounds are taken at eight evenly spaced moments of each state and united. A state of 2
    // seconds is looked at from 0 to 1.75 in steps of 0.25, so a short swing between two moments
    // can reach beyond the result.
    constexpr int MOMENTS = 8;
    const auto sample = platform::create<skeleton::Skeleton>(data, nullptr);
    Rectangle all = sample->bounds(nullptr);
    for (const auto& state : data->states()) {
        sample->playState(state.name);
        for (int i = 0; i < MOMENTS; ++i) {
            const Rectangle now = sample->bounds(nullptr);
            // An empty rectangle is passed over, since uniting with it could pull its meaningless
            // position into the extent.
            all = all.isEmpty() ? now : now.isEmpty() ? all : all.united(now);
            sample->advanceTime(state.duration / MOMENTS);
        }
    }
    return all;
}

// Walks the tree below `view` depth first. A particle system answers for itself and ends its
// branch; other objects that aren't containers count 0.
int countParticles(const DisplayObject& view) {
    if (const auto* system = dynamic_cast<const QuarnParticleSystem*>(&view))
        return system->numParticles();
    int count = 0;
    if (const auto* container = dynamic_cast<const display::Container*>(&view))
        for (const auto& child : container->children())
            count += countParticles(*child);
    return count;
}

} // namespace

// The provider is built from the members because the parameters have been moved from by then. This
// needs `_name` and `_archive` to be declared before `_provider` in the class.
AnimationStage::AnimationStage(std::shared_ptr<display::Display> display, std::string name, std::string archive)
    : _display(std::move(display)), _name(std::move(name)), _archive(std::move(archive)),
      _provider(game::animation::AnimationProviderFactory::create(_name, _archive, display::Gpu::blockFormats())) {}

void AnimationStage::initInstance() {
    // Restoring reads the archive again through a second, short-lived provider with the same name
    // and formats. That is why name and archive are kept as members.
    _provider->makeTextures(whileAlive([this] {
        _provider->restoreTextures(
            *game::animation::AnimationProviderFactory::create(_name, _archive, display::Gpu::blockFormats()));
    }));
    _animation = _provider->create();
    for (const auto& complaint : _provider->complaints())
        std::fprintf(stderr, "%s\n", complaint.c_str());

    const auto& stage = _display->stage();
    const auto root = _display->createRoot<display::Container>();
    // The middle of the stage is where particles stay; only skeletons are scaled and shifted
    // below.
    root->setPosition(stage.width() / 2, stage.height() / 2);
    if (dynamic_cast<SkeletalAnimation*>(_animation.get())) {
        _data = readSkeleton(_archive);
        if (const Rectangle all = extent(_data); !all.isEmpty()) {
            // The 1.0 keeps small skeletons from being enlarged. An extent 2000 wide on a stage of
            // 1000 gets at most 0.45 and so covers 900.
            const double scale = std::min(
                {1.0, stage.width() / all.width * SHARE_OF_STAGE, stage.height() / all.height * SHARE_OF_STAGE});
            root->setScale(scale);
            // Brings the centre of the extent, not the skeleton's origin, to the middle. With x =
            // -100, width 400 and scale 0.5 the centre lies at 100, so the root moves 50 to the
            // left.
            root->setPosition(stage.width() / 2 - (all.x + all.width / 2) * scale,
                stage.height() / 2 - (all.y + all.height / 2) * scale);
        }
    }
    root->addChild(_animation->getView());
    _text = addText(_display->overlay(), "", 12, 10, 16);
    // `endFrame` subtracts what `beginFrame` has stored, so within a frame `beginFrame` must come
    // first. The priorities 1 and -1 set that order, with the work of listeners between them being
    // what is measured.
    _display->window().addEventListener(platform::Window::FRAME, {this, &AnimationStage::beginFrame}, 1);
    _display->window().addEventListener(platform::Window::FRAME, {this, &AnimationStage::endFrame}, -1);
    play(0);
}

void AnimationStage::destroy() {
    _animation->getView()->removeFromParent(true);
    _animation->destroyAnimation();
}

// `state` must be below the number of states, or 0 when there are none. The index is stored first
// because `describe` reads it at the end.
void AnimationStage::play(size_t state) {
    _state = state;
    _animation->start();
    if (!states().empty())
        _animation->playState(states()[state]);
    describe();
}

// `_state` indexes the skeleton's own list here but the animation's list in `play`, so both have
// to be in the same order.
double AnimationStage::seconds() const {
    return _data && !_data->states().empty() ? _data->states()[_state].duration : PARTICLE_SECONDS;
}

void AnimationStage::beginFrame() {
    _frameStart = cpuSeconds();
}

void AnimationStage::endFrame() {
    constexpr int FRAMES_BETWEEN_TEXTS = 30;
    _spent += cpuSeconds() - _frameStart;
    // The text is written before the sums are cleared, since `describe` divides one by the other.
    // Thirty frames with 0.06 seconds in all show as 2.00 ms.
    if (++_frames == FRAMES_BETWEEN_TEXTS) {
        describe();
        _frames = 0;
        _spent = 0;
    }
}

void AnimationStage::describe() {
    // Keeps what follows the last slash: "effects/fire" becomes "fire". Without a slash `rfind`
    // gives npos, and adding 1 wraps it to 0, which keeps the whole name.
    std::string text = _name.substr(_name.rfind('/') + 1) + "\n";
    if (const auto* skeletal = dynamic_cast<SkeletalAnimation*>(_animation.get())) {
        if (!states().empty())
            text += states()[_state] + ", " + platform::fixedText(seconds(), 2) + " s (" + std::to_string(_state + 1) +
                    " of " + std::to_string(states().size()) + ")\n";
        text += std::to_string(_data->bones().size()) + " bones\n" +
                std::to_string(skeletal->skeleton().triangleCount()) + " triangles\n";
    }
    text += std::to_string(countParticles(*_animation->getView())) + " particles\n";
    // No frame has been counted at the first `play` or just after the sums were cleared, and then
    // the line is left out instead of dividing by zero.
    if (_frames > 0)
        text += platform::fixedText(_spent / _frames * 1000, 2) + " ms a frame";
    _text->setText(text);
}

} // namespace gallery
