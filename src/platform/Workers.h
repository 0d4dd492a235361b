#pragma once

#include "platform/Loop.h"

#include <functional>

namespace platform {

/// Threads for what would hold up the loop: reading files, decoding, inflating. The work must not touch anything that
/// the loop's thread uses; its result comes back as an event of the loop, on a later turn.
class Workers {
public:
    enum class Kind {
        USUAL,     ///< Not begun any more when the handle was given up.
        LASTING,   ///< Has an effect of its own, like a file, and is carried out in any case.
        MAY_STALL, ///< Waits for others, perhaps for long, and must keep no work from its turn.
    };

    /// `work` runs on a worker, then `done` on the loop, unless the returned handle was given up meanwhile. An error in
    /// the work is reported and gives an empty result, so that whoever waits hears of the failure.
    template <class Result>
    [[nodiscard]] static Loop::Registration run(
        std::function<Result()> work, std::function<void(Result)> done, Kind kind = Kind::USUAL) {
        auto result = std::make_shared<Result>();
        return start([work = std::move(work), result] { *result = work(); },
            [done = std::move(done), result] { done(std::move(*result)); }, kind);
    }

private:
    // `done` never leaves the loop's thread, not even to be destroyed: it holds what belongs there.
    static Loop::Registration start(std::function<void()> work, std::function<void()> done, Kind kind);
};

} // namespace platform
