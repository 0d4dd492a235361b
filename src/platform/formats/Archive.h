#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// What an archive may swell to: beyond it, it is no archive of ours.
inline constexpr size_t MAX_INFLATED_SIZE = 256u << 20;

/// A zip archive in memory. All entries are taken out at once, in the archive's order.
class ZipArchive {
public:
    struct Entry {
        std::string name;
        std::string bytes;
    };

    /// Nothing when the bytes are damaged or swell beyond the limit.
    static std::optional<ZipArchive> read(std::string_view bytes, size_t mostBytes = MAX_INFLATED_SIZE);

    const std::vector<Entry>& entries() const { return _entries; }
    /// Null when there is none of exactly this name.
    const Entry* find(std::string_view name) const;

private:
    std::vector<Entry> _entries;
};

/// Empty when the archive could not be made.
std::string writeZip(const std::vector<ZipArchive::Entry>& entries);

/// One zlib stream with its checksum; nothing when it is damaged, cut short or swells beyond the limit.
std::optional<std::string> inflateZlib(std::string_view bytes, size_t mostBytes = MAX_INFLATED_SIZE);
std::string deflateZlib(std::string_view bytes);

} // namespace platform
