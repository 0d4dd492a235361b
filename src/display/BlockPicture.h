#pragma once

#include "platform/formats/Picture.h"

#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace display {

/// How the colours of 4 × 4 pixels are packed into one block, the best first. ETC2 is worth less than DXT: who has both
/// likes them alike, but desktop drivers that tell of ETC2 unpack it.
enum class BlockFormat { DXT1, DXT5, ETC2, ETC2_ALPHA, ETC1 };

/// A set of formats: those that a GPU takes.
class BlockFormats {
public:
    constexpr BlockFormats() = default;
    constexpr BlockFormats(std::initializer_list<BlockFormat> formats) {
        for (const auto format : formats)
            add(format);
    }
    constexpr void add(BlockFormat format) { _bits |= 1u << int(format); }
    constexpr bool contains(BlockFormat format) const { return _bits >> int(format) & 1; }

private:
    unsigned _bits = 0;
};

/// A picture in blocks that the GPU takes as they are: a quarter of the memory, and nothing to decode.
struct BlockPicture {
    struct Level {
        int width = 0;
        int height = 0;
        std::string blocks;
        std::string alphaBlocks; ///< ETC1 knows no alpha: it is the green of a second picture.
    };

    BlockFormat format = BlockFormat::DXT1;
    bool isPremultiplied = false; ///< Colours already carry their alpha.
    std::vector<Level> levels;    ///< The picture, and perhaps each half as large as the one before.

    bool hasAlpha() const {
        return format == BlockFormat::DXT5 || format == BlockFormat::ETC2_ALPHA || hasSeparateAlpha();
    }
    bool hasSeparateAlpha() const { return !levels[0].alphaBlocks.empty(); }
    /// Down to a single pixel: nothing less is of use to the GPU.
    bool hasAllLevels() const { return levels.back().width == 1 && levels.back().height == 1; }
    /// Of one level, or of its alpha.
    static size_t sizeOf(BlockFormat format, int width, int height);

    /// An ATF file may hold the picture in several formats: of those that the GPU takes, the best is taken out. Throws
    /// when there is none, and when the file is damaged.
    static BlockPicture readAtf(std::string_view bytes, BlockFormats taken);
};

/// What a picture's file holds.
using PictureContent = std::variant<platform::Bitmap, BlockPicture>;
platform::PictureSize sizeOf(const PictureContent& picture);

/// Told apart by their content, not by their name. Throws when it is no picture; made for workers.
PictureContent readPicture(std::string_view bytes, BlockFormats taken);

} // namespace display
