#include "platform/formats/Archive.h"

#include <cstdint>
#include <cstdlib>

/// Neither kind swells beyond what is allowed, and what was read can be found by its name.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    constexpr size_t MOST = 1 << 20;
    const std::string_view bytes(reinterpret_cast<const char*>(data), size);
    if (const auto inflated = platform::inflateZlib(bytes, MOST); inflated && inflated->size() > MOST)
        std::abort();
    const auto archive = platform::ZipArchive::read(bytes, MOST);
    if (!archive)
        return 0;
    size_t total = 0;
    for (const auto& entry : archive->entries()) {
        total += entry.bytes.size();
        if (!archive->find(entry.name))
            std::abort();
    }
    if (total > MOST)
        std::abort();
    return 0;
}
