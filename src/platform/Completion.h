#pragma once

#include <functional>
#include <memory>
#include <string>

namespace platform {

/// Something that somebody waits for. Whoever has a copy completes it once it is done.
///
/// It can't be forgotten: when the last copy goes uncompleted, because a view has died or an answer never came, it
/// counts as completed too. And it can't be completed twice.
class Completion {
public:
    Completion() = default;
    Completion(std::string source, std::function<void()> completed);

    void complete() const;
    /// Where it comes from, for the log.
    const std::string& source() const;

private:
    struct Shared;
    std::shared_ptr<Shared> _shared;
};

} // namespace platform
