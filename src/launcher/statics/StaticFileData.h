#pragma once

#include "services/files/FileRequestData.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace launcher {

/// One file of the static server: a line "path|version|size" of the manifest.
struct StaticFileData {
    static constexpr char FILE_INFO_DELIMITER = '|';
    /// Beside each file lies one named so, with its version.
    static constexpr std::string_view FILE_INFO_EXT = services::FileRequestData::VERSION_EXTENSION;

    std::string path;
    std::string version;
    int64_t size = 0;

    /// Nothing when the line names no file that may be stored.
    static std::optional<StaticFileData> fromLine(std::string_view line);

    std::string infoPath() const { return path + std::string(FILE_INFO_EXT); }
    bool matchWithInfoString(std::string_view infoLine) const;
};

/// The list of all files that belong on the device.
struct StaticManifest {
    std::string text;
    std::map<std::string, StaticFileData, std::less<>> files; ///< By path; of two lines for one path the upper counts.
    std::vector<std::string> brokenLines;

    static StaticManifest parse(std::string text);
    /// As it is published: the first entry of a zip archive. Nothing when it is damaged or empty.
    static std::optional<StaticManifest> unpack(std::string_view archive);
};

} // namespace launcher
