#include "sandbox/content/moving/Formats.h"

#include <zip.h>

#include <stdexcept>

namespace sandbox::content {

std::string archive(const Files& files) {
    zip_source_t* memory = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    zip_source_keep(memory); // The archive frees its own share of it.
    zip_t* zip = zip_open_from_source(memory, ZIP_TRUNCATE, nullptr);
    for (const auto& [name, content] : files) {
        const auto index =
            zip_uint64_t(zip_file_add(zip, name.c_str(), zip_source_buffer(zip, content.data(), content.size(), 0), 0));
        // Always the same time: then the same art has the same version.
        zip_file_set_mtime(zip, index, 1'000'000'000, 0);
        if (name.ends_with(".png") || name.ends_with(".zip"))
            zip_set_file_compression(zip, index, ZIP_CM_STORE, 0);
    }
    if (zip_close(zip) != 0)
        throw std::runtime_error("An archive could not be written");

    zip_stat_t size;
    zip_source_stat(memory, &size);
    std::string bytes(size.size, 0);
    zip_source_open(memory);
    zip_source_read(memory, bytes.data(), bytes.size());
    zip_source_close(memory);
    zip_source_free(memory);
    return bytes;
}

} // namespace sandbox::content
