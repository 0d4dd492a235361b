#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <string>

namespace sandbox::web {

/// The files of the static server: a folder on the disk, and over it files that live in memory. It knows each file's
/// version, a number made from its content.
class StaticFiles {
public:
    explicit StaticFiles(std::string folder) : _folder(std::move(folder)) {}

    std::optional<std::string> read(const std::string& path) const;
    void put(const std::string& path, std::string bytes) { _inMemory[path] = std::move(bytes); }
    void remove(const std::string& path) { _inMemory[path] = std::nullopt; }

    /// Lines of path|version|size, ordered by path.
    std::string manifest();

    static std::string versionOf(const std::string& bytes);

private:
    struct Known {
        std::filesystem::file_time_type changed;
        uintmax_t size = 0;
        std::string version;
    };

    std::string _folder;
    std::map<std::string, std::optional<std::string>> _inMemory; ///< Nothing: hidden.
    std::map<std::string, Known> _known; ///< Reading 30 MB for each client that asks would be felt.
};

} // namespace sandbox::web
