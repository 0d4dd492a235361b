#pragma once

#include <functional>
#include <memory>
#include <string>

namespace game::combat {

/// Something that the picture plays and the duel waits for. Whoever shows it completes it once it has been seen.
///
/// It can't be forgotten: when the last copy goes uncompleted, because a view has died or an animation never came, it
/// counts as completed too. And it can't be completed twice.
class PlaybackStep {
public:
    PlaybackStep() = default;
    PlaybackStep(std::string source, std::function<void()> completed);

    void complete() const;
    /// Where it comes from, for the log.
    const std::string& source() const;

private:
    struct Shared;
    std::shared_ptr<Shared> _shared;
};

} // namespace game::combat
