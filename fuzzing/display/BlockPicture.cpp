#include "display/BlockPicture.h"

#include "platform/Error.h"

#include <cstdint>
#include <cstdlib>

/// A broken file ends in our error; an accepted one has all the bytes that the GPU will read.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using display::BlockFormat;
    using display::BlockPicture;
    if (size == 0)
        return 0;
    constexpr BlockFormat FORMATS[] = {
        BlockFormat::DXT1, BlockFormat::DXT5, BlockFormat::ETC2, BlockFormat::ETC2_ALPHA, BlockFormat::ETC1};
    display::BlockFormats taken;
    for (size_t i = 0; i < std::size(FORMATS); ++i)
        if (data[0] >> i & 1)
            taken.add(FORMATS[i]);
    try {
        const auto picture = BlockPicture::readAtf({reinterpret_cast<const char*>(data) + 1, size - 1}, taken);
        size_t total = 0;
        for (const auto& [width, height, blocks, alphaBlocks] : picture.levels) {
            const size_t wanted = BlockPicture::sizeOf(picture.format, width, height);
            if (blocks.size() != wanted || (picture.hasSeparateAlpha() && alphaBlocks.size() != wanted))
                std::abort();
            total += blocks.size() + alphaBlocks.size();
        }
        if (!taken.contains(picture.format) || picture.levels.empty() || total > size)
            std::abort();
    } catch (const platform::Error&) {
    }
    return 0;
}
