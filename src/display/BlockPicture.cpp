#include "display/BlockPicture.h"

#include "platform/Error.h"

#include <algorithm>
#include <optional>

namespace display {

namespace {

using platform::Error;

constexpr std::string_view ATF_SIGNATURE = "ATF";
constexpr size_t LARGEST_SIDE = 12; // As a power of two.

/// Numbers of this container have their highest byte first.
class Bytes {
public:
    explicit Bytes(std::string_view bytes) : _rest(bytes) {}

    size_t rest() const { return _rest.size(); }
    std::string_view take(size_t size) {
        if (size > _rest.size())
            throw Error("The compressed picture is cut short");
        const auto taken = _rest.substr(0, size);
        _rest.remove_prefix(size);
        return taken;
    }
    size_t number(size_t size) {
        size_t value = 0;
        for (const char byte : take(size))
            value = value << 8 | uint8_t(byte);
        return value;
    }

private:
    std::string_view _rest;
};

struct Header {
    size_t version = 0;
    size_t levelCount = 0;
    int width = 0;
    int height = 0;
    bool hasAlpha = false;
};

Header readHeader(std::string_view bytes, Bytes& file) {
    constexpr size_t MARK = 6; // An old file has its kind here, and that is never so high.
    constexpr size_t RAW = 3, RAW_WITH_ALPHA = 5;
    const bool isOld = bytes.size() > MARK && uint8_t(bytes[MARK]) != 0xFF;
    Header header;
    size_t chosenLevels = 0;
    file.take(ATF_SIGNATURE.size());
    if (!isOld) {
        file.take(2);
        chosenLevels = file.number(1) >> 1;
        file.take(1);
        header.version = file.number(1);
    }
    if (file.number(isOld ? 3 : 4) != file.rest())
        throw Error("The compressed picture has another length than it tells");
    const size_t kind = file.number(1);
    if (kind != RAW && kind != RAW_WITH_ALPHA)
        throw Error("The compressed picture is of a kind that is not read: " + std::to_string(kind));
    const size_t width = file.number(1), height = file.number(1), count = file.number(1);
    header.levelCount = chosenLevels ? chosenLevels : count;
    if (std::max(width, height) > LARGEST_SIDE || header.levelCount == 0 ||
        header.levelCount > std::max(width, height) + 1)
        throw Error("The compressed picture has impossible sides");
    header.width = 1 << width;
    header.height = 1 << height;
    header.hasAlpha = kind == RAW_WITH_ALPHA;
    return header;
}

/// One format of a level. All that a file may hold have their place in it, and are empty when it does not.
struct Part {
    std::optional<BlockFormat> format; ///< Nothing: it is not read.
    size_t bytes;
    std::string_view content{};
};

std::vector<Part> partsOf(const Header& header, int width, int height) {
    const auto size = [&](BlockFormat format) { return BlockPicture::sizeOf(format, width, height); };
    const auto dxt = header.hasAlpha ? BlockFormat::DXT5 : BlockFormat::DXT1;
    const auto etc2 = header.hasAlpha ? BlockFormat::ETC2_ALPHA : BlockFormat::ETC2;
    const size_t ofOtherGpus = size_t(std::max(width, 8)) * size_t(std::max(height, 8)) / 2;
    std::vector<Part> parts{{dxt, size(dxt)}, {std::nullopt, ofOtherGpus},
        {BlockFormat::ETC1, size(BlockFormat::ETC1) * (header.hasAlpha ? 2 : 1)}};
    if (header.version >= 3)
        parts.push_back({etc2, size(etc2)});
    return parts;
}

} // namespace

size_t BlockPicture::sizeOf(BlockFormat format, int width, int height) {
    const bool isLarge = format == BlockFormat::DXT5 || format == BlockFormat::ETC2_ALPHA;
    return size_t((width + 3) / 4) * size_t((height + 3) / 4) * (isLarge ? 16 : 8);
}

BlockPicture BlockPicture::readAtf(std::string_view bytes, BlockFormats taken) {
    Bytes file(bytes);
    const Header header = readHeader(bytes, file);
    BlockPicture picture;
    bool isComplete = false; // Makers may leave out the smaller levels.
    for (size_t i = 0; i < header.levelCount; ++i) {
        const int width = std::max(1, header.width >> i), height = std::max(1, header.height >> i);
        const Part* best = nullptr;
        auto parts = partsOf(header, width, height);
        for (Part& part : parts) {
            part.content = file.take(file.number(header.version == 0 ? 3 : 4));
            if (!part.content.empty() && part.content.size() != part.bytes)
                throw Error("The compressed picture has a part of the wrong size");
            if (part.content.empty() || !part.format)
                continue;
            const bool isWanted = i == 0 ? taken.contains(*part.format) : *part.format == picture.format;
            if (isWanted && (!best || *part.format < *best->format))
                best = &part;
        }
        if (!best && i == 0)
            throw Error("The compressed picture has no format that this GPU takes");
        isComplete |= !best;
        if (isComplete)
            continue;
        picture.format = *best->format;
        const size_t size = sizeOf(picture.format, width, height);
        picture.levels.push_back(
            {width, height, std::string(best->content.substr(0, size)), std::string(best->content.substr(size))});
    }
    if (file.rest() != 0)
        throw Error("The compressed picture goes on behind its end");
    return picture;
}

platform::PictureSize sizeOf(const PictureContent& picture) {
    if (const auto* blocks = std::get_if<BlockPicture>(&picture))
        return {blocks->levels[0].width, blocks->levels[0].height};
    const auto& pixels = std::get<platform::Bitmap>(picture);
    return {pixels.width, pixels.height};
}

PictureContent readPicture(std::string_view bytes, BlockFormats taken) {
    if (bytes.starts_with(ATF_SIGNATURE))
        return BlockPicture::readAtf(bytes, taken);
    auto pixels = platform::decodePicture(bytes);
    if (!pixels)
        throw Error("The picture is damaged");
    return std::move(*pixels);
}

} // namespace display
