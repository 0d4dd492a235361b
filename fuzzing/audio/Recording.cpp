#include "platform/audio/Recording.h"

#include "platform/Error.h"

#include <cstdint>
#include <cstdlib>

/// Any bytes end as a recording of bounded length, or in our error.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using platform::Recording;
    try {
        const auto recording = Recording::decode({reinterpret_cast<const char*>(data), size});
        if (recording.frames() == 0 || recording.milliseconds() > Recording::MAX_SECONDS * 1000)
            std::abort();
    } catch (const platform::Error&) {
    }
    return 0;
}
