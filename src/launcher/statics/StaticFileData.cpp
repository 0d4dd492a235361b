#include "launcher/statics/StaticFileData.h"

#include "corelib/StringUtil.h"
#include "platform/Files.h"
#include "platform/formats/Archive.h"

#include <charconv>

namespace launcher {

using corelib::StringUtil;

std::optional<StaticFileData> StaticFileData::fromLine(std::string_view line) {
    const auto fields = StringUtil::split(line, FILE_INFO_DELIMITER);
    if (fields.size() < 2)
        return std::nullopt;
    StaticFileData file;
    file.path = StringUtil::trim(fields[0]);
    file.version = StringUtil::trim(fields[1]);
    if (!platform::Files::isSafePath(file.path))
        return std::nullopt;
    if (fields.size() > 2) {
        uint32_t size = 0; // Stays 0 when the field begins with no number.
        const auto digits = StringUtil::trim(fields[2]);
        std::from_chars(digits.data(), digits.data() + digits.size(), size);
        file.size = size;
    }
    return file;
}

bool StaticFileData::matchWithInfoString(std::string_view infoLine) const {
    return StringUtil::trim(infoLine.substr(0, infoLine.find(FILE_INFO_DELIMITER))) == version;
}

StaticManifest StaticManifest::parse(std::string text) {
    StaticManifest manifest;
    for (const std::string& line : StringUtil::split(text, '\n')) {
        if (StringUtil::trim(line).empty())
            continue;
        if (auto file = StaticFileData::fromLine(line))
            manifest.files.try_emplace(file->path, std::move(*file));
        else
            manifest.brokenLines.push_back(line);
    }
    manifest.text = std::move(text);
    return manifest;
}

std::optional<StaticManifest> StaticManifest::unpack(std::string_view archive) {
    auto zip = platform::ZipArchive::read(archive);
    if (!zip || zip->entries().empty())
        return std::nullopt;
    return parse(zip->entries().front().bytes);
}

} // namespace launcher
