#include "sandbox/content/moving/Formats.h"

#include <zip.h>

#include <stdexcept>

namespace sandbox::content {

void writeArchive(const std::string& path, const Files& files) {
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    if (!archive)
        throw std::runtime_error("Can't write " + path);
    for (const auto& [name, content] : files) {
        const auto index =
            zip_file_add(archive, name.c_str(), zip_source_buffer(archive, content.data(), content.size(), 0), 0);
        // Always the same time: then the same art has the same version.
        zip_file_set_mtime(archive, zip_uint64_t(index), 1'000'000'000, 0);
        if (name.ends_with(".png") || name.ends_with(".zip"))
            zip_set_file_compression(archive, zip_uint64_t(index), ZIP_CM_STORE, 0);
    }
    if (zip_close(archive) != 0) {
        zip_discard(archive);
        throw std::runtime_error("Can't write " + path);
    }
}

} // namespace sandbox::content
