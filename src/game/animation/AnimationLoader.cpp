/*
 * Fetches an archive, reads it on a worker and makes animations from it. The path is fetch(),
 * request(), read(), finish() and then answerLater(), which answers on a later frame; until the
 * archive is read, callbacks queue in _waiting. A form of the file that fails leads back to
 * request() with the next form, and lost textures lead back to fetch(). _loading is a weak mark of
 * work under way, which holds as long as a callback carries its token.
 */
#include "game/animation/AnimationLoader.h"

#include "corelib/Logger.h"
#include "corelib/StringUtil.h"
#include "display/FrameClock.h"
#include "display/Gpu.h"
#include "game/animation/AnimationProviderFactory.h"
#include "platform/Error.h"
#include "platform/Guard.h"
#include "platform/Workers.h"
#include "services/files/FilesManager.h"

namespace game::animation {

using corelib::Logger;
using platform::Guard;
using services::FileBytes;
using services::Urgency;

void AnimationLoader::load(Urgency urgency) {
    if (!_provider)
        fetch(urgency);
}

void AnimationLoader::createNext(const AnimationCallback& callback) {
    if (_provider) {
        answerLater({callback});
        return;
    }
    _waiting.push_back(callback);
    // The file is under way, but perhaps with low urgency, so it is asked for again with the
    // default one. This answer is ignored: the first request still brings the bytes.
    if (!_loading.expired() && !_reading) // For somebody who had time, perhaps.
        services::FilesManager::getInstance().loadStaticFile(_file.url(), {[] {}});
    load(Urgency::NORMAL);
}

// --- The archive ---

void AnimationLoader::fetch(Urgency urgency) {
    if (!_loading.expired())
        return;
    _file.choose();
    request(urgency);
}

void AnimationLoader::request(Urgency urgency) {
    // The callbacks own the token. If they are dropped unanswered, _loading expires and a later
    // fetch() can start again.
    const auto loading = std::make_shared<int>();
    _loading = loading;
    services::FilesManager::getInstance().loadStaticFile(_file.url(),
        {[self = self(), loading](const std::string&, const FileBytes& bytes) { self->read(bytes); }},
        {[self = self(), loading] {
            self->finish({nullptr, "the archive did not come", false});
        }},
        urgency);
}

void AnimationLoader::read(const FileBytes& bytes) {
    // The worker gets copies and doesn't touch the loader; the formats are asked for here, before
    // it starts. The answer carries the token, so fetch() does nothing while the reading goes on.
    _reading = platform::Workers::run<Reading>(
        [id = _animationId, bytes, formats = display::Gpu::blockFormats(), isPlain = _file.isPlain()]() -> Reading {
            try {
                const auto provider = AnimationProviderFactory::create(id, *bytes, formats);
                if (!provider->isWhole() && !isPlain) // The other form may be.
                    throw platform::Error("parts of it are of no use here");
                return {provider, ""};
            } catch (const std::exception& error) {
                return {nullptr, error.what()};
            }
        },
        [self = self(), loading = _loading.lock()](const Reading& reading) { self->finish(reading); });
}

void AnimationLoader::finish(const Reading& reading) {
    _reading.reset();
    const auto& [provider, error, hasCome] = reading;
    if (!provider && !services::FilesManager::isInstalled())
        return; // The program ends. The next one asks anew.
    if (!provider) {
        Logger::logError(this, _animationId + " - " + error);
        if (_file.chooseNext(hasCome)) {
            request(Urgency::FIRST);
            return;
        }
    } else if (_provider) {
        // The archive came again for its textures: the old provider stays, since animations may
        // have been made from it.
        _provider->restoreTextures(*provider);
    } else {
        for (const auto& complaint : provider->complaints())
            Logger::logWarning(this, complaint);
        // Calls fetch() and not load(), which does nothing once there is a provider.
        provider->makeTextures({this, [this] { fetch(Urgency::FIRST); }});
        _provider = provider;
    }
    // Cleared by hand, as the callback that led here may still hold the token.
    _loading.reset();
    answerLater(std::exchange(_waiting, {}));
}

// --- Its animations ---

/// The application's clock: answers are not lost when a game session ends.
void AnimationLoader::answerLater(std::vector<AnimationCallback> callbacks) {
    display::FrameClock::application().delayCall([self = self(), callbacks = std::move(callbacks)] {
        for (const auto& callback : callbacks)
            if (callback.isAlive())
                Guard::run([&] { callback(self->create()); });
    });
}

AnimationPtr AnimationLoader::create() {
    std::shared_ptr<IAnimation> animation;
    if (_provider)
        Guard::run([&] { animation = _provider->create(); });
    if (!animation)
        return nullptr;
    ++_createdCount;
    // The deleter holds both the real animation and the loader, so neither goes before the last
    // user lets go. The view leaves its parent before the animation is destroyed.
    return {animation.get(), [self = self(), animation](IAnimation*) {
                --self->_createdCount;
                Guard::run([&] { animation->getView()->removeFromParent(true); });
                Guard::run([&] { animation->destroyAnimation(); });
            }};
}

std::string AnimationLoader::toString(bool isPreloaded) const {
    const auto yesOrNo = [](bool value) { return value ? "true" : "false"; };
    return "[id: '" + _animationId + "' ready: " + yesOrNo(_provider != nullptr) +
           ", preloaded: " + yesOrNo(isPreloaded) + ", created: " + std::to_string(_createdCount) +
           ", callback.length: " + std::to_string(_waiting.size()) +
           ", age: " + corelib::StringUtil::msToTimeString(platform::Loop::current().now() - _madeAt) + "]";
}

} // namespace game::animation
