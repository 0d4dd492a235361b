#pragma once

#include "game/animation/BaseAnimationProvider.h"
#include "game/assets/FileForm.h"
#include "services/files/IFilesManager.h"

namespace game::animation {

/// Null when it can't be had: the archive is missing or damaged.
using AnimationCallback = platform::Callback<void(const AnimationPtr& animation)>;

/// Fetches one archive when its first animation is asked for, and serves all who ask in their order. Held by its
/// animations and by those who wait: with the last of them it is gone.
class AnimationLoader : public platform::Object {
public:
    const std::string& animationId() const { return _animationId; }
    /// Begins to fetch the archive if nobody has. After a failure it is tried again.
    void load(services::Urgency urgency);
    /// Answers once, on a later frame.
    void createNext(const AnimationCallback& callback);

    /// For the statistics.
    std::string toString(bool isPreloaded) const;

protected:
    AnimationLoader(std::string animationId, const std::string& url)
        : _animationId(std::move(animationId)), _file(url) {}

private:
    struct Reading {
        std::shared_ptr<BaseAnimationProvider> provider; ///< Null: it failed.
        std::string error;
        bool hasCome = true;
    };

    std::shared_ptr<AnimationLoader> self() { return std::static_pointer_cast<AnimationLoader>(shared_from_this()); }
    void fetch(services::Urgency urgency);
    void request(services::Urgency urgency);
    void read(const services::FileBytes& bytes);
    void finish(const Reading& reading);
    void answerLater(std::vector<AnimationCallback> callbacks);
    AnimationPtr create();

    std::string _animationId;
    assets::FileForm _file;
    std::weak_ptr<void> _loading; ///< A program that ends takes along what it was loading.
    platform::Loop::Registration _reading;
    std::shared_ptr<BaseAnimationProvider> _provider; ///< Once it has been read.
    std::vector<AnimationCallback> _waiting;          ///< For the archive.
    int _createdCount = 0;                            ///< And not given back.
    int64_t _madeAt = platform::Loop::current().now();
};

} // namespace game::animation
