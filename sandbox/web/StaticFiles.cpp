#include "sandbox/web/StaticFiles.h"

#include <zlib.h>

#include <algorithm>
#include <fstream>
#include <functional>
#include <sstream>
#include <vector>

namespace sandbox::web {

namespace fs = std::filesystem;

namespace {

bool staysInside(const std::string& path) {
    const fs::path parts(path);
    return !path.empty() && parts.is_relative() && std::ranges::find(parts, "..") == parts.end();
}

std::optional<std::string> readFile(const fs::path& file) {
    if (!fs::is_regular_file(file))
        return std::nullopt;
    std::string bytes(fs::file_size(file), '\0');
    std::ifstream(file, std::ios::binary).read(bytes.data(), std::streamsize(bytes.size()));
    return bytes;
}

/// What clients fetch before they begin, by the beginnings of its paths: beside the folder. Without such a list it is
/// everything.
std::function<bool(const std::string&)> readSelection(const std::string& folder) {
    std::ifstream file(fs::path(folder).parent_path() / "manifest.list");
    std::vector<std::string> beginnings;
    for (std::string line; std::getline(file, line);)
        if (!line.empty() && line.front() != '#')
            beginnings.push_back(line);
    return [beginnings](const std::string& path) {
        return beginnings.empty() ||
               std::ranges::any_of(beginnings, [&](const auto& each) { return path.starts_with(each); });
    };
}

} // namespace

std::string StaticFiles::versionOf(const std::string& bytes) {
    return std::to_string(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

std::optional<std::string> StaticFiles::read(const std::string& path) const {
    const auto known = _inMemory.find(path);
    if (known != _inMemory.end())
        return known->second;
    return _folder.empty() || !staysInside(path) ? std::nullopt : readFile(fs::path(_folder) / path);
}

std::string StaticFiles::manifest() {
    std::map<std::string, std::string> lines;
    const auto add = [&lines](const std::string& path, const std::string& version, uintmax_t size) {
        lines[path] = path + '|' + version + '|' + std::to_string(size) + '\n';
    };
    if (!_folder.empty() && fs::is_directory(_folder)) {
        const auto isSelected = readSelection(_folder);
        for (const auto& entry : fs::recursive_directory_iterator(_folder)) {
            if (!entry.is_regular_file())
                continue;
            const std::string path = fs::relative(entry.path(), _folder).generic_string();
            if (!isSelected(path))
                continue;
            Known& known = _known[path];
            if (known.version.empty() || known.changed != entry.last_write_time() || known.size != entry.file_size())
                known = {entry.last_write_time(), entry.file_size(), versionOf(readFile(entry.path()).value_or(""))};
            add(path, known.version, known.size);
        }
    }
    for (const auto& [path, bytes] : _inMemory) {
        if (bytes)
            add(path, versionOf(*bytes), bytes->size());
        else
            lines.erase(path);
    }

    std::string text;
    for (const auto& [path, line] : lines)
        text += line;
    return text;
}

} // namespace sandbox::web
