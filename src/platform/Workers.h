#pragma once

#include "platform/Loop.h"

#include <functional>

namespace platform {

/// Threads for what would hold up the loop: reading files, decoding, inflating. The work must not touch anything that
/// the loop's thread uses; its result comes back as an event of the loop, on a later turn.
class Workers {
public:
    /// `work` runs on a worker, then `done` on the loop, unless the returned handle was given up meanwhile.
    template <class Result>
    [[nodiscard]] static Loop::Registration run(std::function<Result()> work, std::function<void(Result)> done) {
        auto isWanted = std::make_shared<bool>(true);
        start([work = std::move(work), done = std::move(done), isWanted]() -> std::function<void()> {
            auto result = std::make_shared<Result>(work());
            return [done, result, isWanted] {
                if (*isWanted)
                    done(std::move(*result));
            };
        });
        return Loop::Registration([isWanted] { *isWanted = false; });
    }

private:
    // What the work returns runs on the loop that was current at the start. An error in the work is reported there.
    static void start(std::function<std::function<void()>()> work);
};

} // namespace platform
