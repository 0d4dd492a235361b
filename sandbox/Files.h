#pragma once

#include <cerrno>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

namespace sandbox {

inline std::string readFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

/// Replaces the whole file in one step, so that a full disk or a killed program never leaves half of it. Throws then.
inline void writeFile(const std::filesystem::path& path, const std::string& bytes) {
    if (path.has_parent_path())
        std::filesystem::create_directories(path.parent_path());
    const std::filesystem::path unfinished = path.string() + ".part";
    errno = 0;
    std::ofstream file(unfinished, std::ios::binary);
    file << bytes;
    file.close();
    if (!file) {
        const std::error_code reason(errno, std::generic_category());
        std::error_code ignored;
        std::filesystem::remove(unfinished, ignored);
        throw std::filesystem::filesystem_error("Can't write", path, reason);
    }
    std::filesystem::rename(unfinished, path);
}

} // namespace sandbox
