#include "platform/Completion.h"

#include "platform/Guard.h"

#include <utility>

namespace platform {

struct Completion::Shared {
    std::string source;
    std::function<void()> completed;

    ~Shared() { complete(); }
    void complete() {
        if (const auto handler = std::exchange(completed, nullptr))
            platform::Guard::run(handler);
    }
};

Completion::Completion(std::string source, std::function<void()> completed)
    : _shared(std::make_shared<Shared>(std::move(source), std::move(completed))) {}

void Completion::complete() const {
    if (const auto shared = _shared) // The handler may drop the last copy, this one.
        shared->complete();
}

const std::string& Completion::source() const {
    static const std::string none;
    return _shared ? _shared->source : none;
}

} // namespace platform
