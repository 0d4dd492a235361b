#include "platform/formats/Picture.h"

#include <cstdint>
#include <cstdlib>

/// What is accepted has all of its pixels, and as many as its head has told.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string_view bytes(reinterpret_cast<const char*>(data), size);
    const auto told = platform::pngSize(bytes);
    auto bitmap = platform::decodePicture(bytes);
    if (!bitmap)
        return 0;
    if (bitmap->pixels.size() != size_t(bitmap->width) * size_t(bitmap->height) * 4 || bitmap->width < 1 ||
        bitmap->height < 1 || (told && (told->width != bitmap->width || told->height != bitmap->height)))
        std::abort();
    bitmap->premultiply();
    return 0;
}
