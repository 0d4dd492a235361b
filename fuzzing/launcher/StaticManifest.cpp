#include "launcher/statics/StaticFileData.h"
#include "platform/Files.h"

#include <cstdint>
#include <cstdlib>

/// No line of a manifest may lead out of the storage.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string text(reinterpret_cast<const char*>(data), size);
    for (const auto& manifest :
        {launcher::StaticManifest::unpack(text), std::optional(launcher::StaticManifest::parse(text))})
        if (manifest)
            for (const auto& [path, file] : manifest->files)
                if (!platform::Files::isSafePath(path) || !platform::Files::isSafePath(file.infoPath()) ||
                    file.size < 0)
                    std::abort();
    return 0;
}
