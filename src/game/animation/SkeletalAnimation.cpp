#include "game/animation/SkeletalAnimation.h"

#include "corelib/Logger.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::animation {

/// Particles below the skeleton, the skeleton, particles above it. For layouts it has no size: that would change with
/// each pose.
class SkeletalAnimation::View : public toolkit::SmartDisplayObjectContainer {
public:
    /// Wherever we move, what is born already stays where it is.
    void leaveBehind(std::shared_ptr<DisplayObject> particles) { _leftBehind.push_back(std::move(particles)); }

    void prerender() override {
        for (const auto& particles : _leftBehind)
            particles->setPosition(-x(), -y());
    }

protected:
    View() = default;
    void initInstance() override {
        SmartDisplayObjectContainer::initInstance();
        setSize(0, 0);
    }

private:
    std::vector<std::shared_ptr<DisplayObject>> _leftBehind;
};

void SkeletalAnimation::initInstance() {
    _view = platform::create<View>();
    const auto addParticles = [this](bool areBelow) {
        for (const auto& [bone, configured, system] : _particles) {
            if (bone.isBelow() != areBelow)
                continue;
            _view->addChild(system);
            if (bone.isWorldSpace())
                _view->leaveBehind(system);
        }
    };
    addParticles(true);
    _view->addChild(_skeleton);
    addParticles(false);
    updateParticles();
}

std::shared_ptr<display::DisplayObject> SkeletalAnimation::getView() {
    return _view;
}

void SkeletalAnimation::destroy() {
    BaseAnimation::destroy();
    _view->dispose();
}

// --- Playing ---

void SkeletalAnimation::start(Runs when) {
    if (isDisposed())
        return;
    _isRunning = true;
    startTime(when);
    playState(firstState());
    updateParticles();
    for (const auto& particles : _particles)
        particles.system->start();
}

void SkeletalAnimation::stop() {
    _isRunning = false;
    for (const auto& particles : _particles)
        particles.system->stop();
    if (_particles.empty())
        stopTime();
}

void SkeletalAnimation::playState(const std::string& state, platform::Callback<void()> completeCallback) {
    if (!_skeleton->playState(state, std::move(completeCallback)))
        corelib::Logger::logError(this, id() + " has no state \"" + state + "\"");
}

void SkeletalAnimation::setEventCallback(platform::Callback<void(const std::string&)> callback) {
    _skeleton->setEventHandler(std::move(callback));
}

void SkeletalAnimation::advanceTime(double seconds) {
    if (_isRunning) {
        _skeleton->advanceTime(seconds);
        if (isDisposed())
            return; // Whoever heard of an end has let go of us.
        updateParticles();
    }
    bool isAnythingAlive = _isRunning;
    for (const auto& particles : _particles) {
        particles.system->advanceTime(seconds);
        isAnythingAlive |= particles.system->isPlaying();
    }
    if (!isAnythingAlive)
        stopTime();
}

// --- Particles ---

void SkeletalAnimation::updateParticles() {
    for (const auto& [bone, configured, system] : _particles)
        bone.update(*_skeleton, {_view->x(), _view->y()}, configured, *system);
}

void SkeletalAnimation::setParticlesColor(std::string_view boneName, uint32_t color) {
    for (const auto& [bone, configured, system] : _particles)
        if (bone.name() == boneName)
            system->setColor(particles::ColorArgb::fromArgb(color));
}

} // namespace game::animation
