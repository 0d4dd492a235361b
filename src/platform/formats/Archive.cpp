/*
 * Packs and unpacks zip archives and zlib streams in memory, with libzip and zlib. Both ways of
 * unpacking take a limit in bytes and give nothing at all if the data is broken or exceeds it, so
 * callers never see a part of the content. Unpacked entries are copies and don't depend on the
 * bytes they came from.
 */
#include "platform/formats/Archive.h"

#include <zip.h>
#include <zlib.h>

#include <algorithm>
#include <memory>

namespace platform {

namespace {

// Nothing can be packed more tightly. A small file that announces more lies, and gets no memory for it.
constexpr size_t MOST_BYTES_OF_ONE = 1032;

} // namespace

std::optional<ZipArchive> ZipArchive::read(std::string_view bytes, size_t mostBytes) {
    if (bytes.empty())
        return std::nullopt; // The library would take it for an archive without entries.
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error);
    zip_t* zip = source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr;
    if (!zip) {
        // A failed opening leaves the source with us; a successful one hands it to the archive,
        // which frees it.
        if (source)
            zip_source_free(source);
        zip_error_fini(&error);
        return std::nullopt;
    }
    // Discarding closes the archive without writing. The entry's file below is declared inside the
    // loop and so is closed first.
    const std::unique_ptr<zip_t, void (*)(zip_t*)> closing(zip, zip_discard);

    ZipArchive archive;
    size_t total = 0;
    // 1,000 bytes can get no more than 1,032,000, however high the caller's limit is.
    mostBytes = std::min(mostBytes, bytes.size() * MOST_BYTES_OF_ONE);
    for (zip_int64_t i = 0; i < zip_get_num_entries(zip, 0); ++i) {
        zip_stat_t facts;
        // `total` never exceeds `mostBytes`, so the subtraction can't wrap around. Comparing with
        // what is left also avoids a sum that could overflow, and comes before any memory is taken
        // for the entry.
        if (zip_stat_index(zip, zip_uint64_t(i), 0, &facts) != 0 || facts.size > mostBytes - total)
            return std::nullopt;
        const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(
            zip_fopen_index(zip, zip_uint64_t(i), 0), zip_fclose);
        if (!file)
            return std::nullopt;
        Entry entry{facts.name, std::string(facts.size, '\0')};
        if (zip_fread(file.get(), entry.bytes.data(), facts.size) != zip_int64_t(facts.size))
            return std::nullopt;
        char beyond; // Reading past the end checks the sum, and tells an entry that lied about its size.
        if (zip_fread(file.get(), &beyond, 1) != 0)
            return std::nullopt;
        total += facts.size;
        archive._entries.push_back(std::move(entry));
    }
    return archive;
}

// Names are compared exactly and the first match wins. The pointer leads into the archive's own
// list, so it is good only as long as the archive is.
const ZipArchive::Entry* ZipArchive::find(std::string_view name) const {
    for (const auto& entry : _entries)
        if (entry.name == name)
            return &entry;
    return nullptr;
}

std::string writeZip(const std::vector<ZipArchive::Entry>& entries) {
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, &error);
    zip_t* zip = target ? zip_open_from_source(target, ZIP_TRUNCATE, &error) : nullptr;
    if (!zip)
        return {};
    zip_source_keep(target); // Closing the archive would take the bytes along.
    // libzip reads the entries' bytes only in `zip_close`, so they must stay unchanged until then.
    for (const auto& entry : entries) {
        zip_source_t* source = zip_source_buffer(zip, entry.bytes.data(), entry.bytes.size(), 0);
        // An added source belongs to the archive; one that was turned down is still ours to free.
        // A name that is there already is turned down, so the first entry of that name stays.
        if (!source || zip_file_add(zip, entry.name.c_str(), source, ZIP_FL_ENC_UTF_8) < 0)
            zip_source_free(source);
    }
    std::string bytes;
    // The archive is written into `target` by the closing, and can be read back only after it.
    if (zip_close(zip) == 0 && zip_source_open(target) == 0) {
        zip_stat_t facts;
        if (zip_source_stat(target, &facts) == 0) {
            bytes.resize(facts.size);
            if (zip_source_read(target, bytes.data(), bytes.size()) != zip_int64_t(bytes.size()))
                bytes.clear();
        }
        zip_source_close(target);
    }
    // Gives up the reference taken by `zip_source_keep`.
    zip_source_free(target);
    return bytes;
}

std::optional<std::string> inflateZlib(std::string_view bytes, size_t mostBytes) {
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK)
        return std::nullopt;
    const std::unique_ptr<z_stream, int (*)(z_stream*)> ending(&stream, inflateEnd);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());

    std::string inflated;
    int state = Z_OK;
    // Each round makes room and lets zlib go on where it stopped. `Z_OK` means that there may be
    // more; input that ends too soon brings `Z_BUF_ERROR`, which ends the loop.
    while (state == Z_OK) {
        const size_t done = inflated.size();
        if (done >= mostBytes)
            return std::nullopt;
        // 100 bytes get room for 1,424 first; once those are full, for 2,848, and so on by
        // doubling up to the limit.
        inflated.resize(std::min(mostBytes, std::max<size_t>(done * 2, bytes.size() * 4 + 1024)));
        stream.next_out = reinterpret_cast<Bytef*>(inflated.data() + done);
        stream.avail_out = uInt(inflated.size() - done);
        state = inflate(&stream, Z_NO_FLUSH);
        // Cuts off the unused room, so that the size is again the count of bytes written, from
        // which the next round starts.
        inflated.resize(inflated.size() - stream.avail_out);
    }
    return state == Z_STREAM_END ? std::optional(std::move(inflated)) : std::nullopt;
}

std::string deflateZlib(std::string_view bytes) {
    // The most that zlib can need for this input. `compress2` takes it as the room available and
    // puts the true length in its place, to which the string is then cut.
    uLongf size = compressBound(uLong(bytes.size()));
    std::string deflated(size, '\0');
    compress2(reinterpret_cast<Bytef*>(deflated.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()),
        uLong(bytes.size()), Z_BEST_COMPRESSION);
    deflated.resize(size);
    return deflated;
}

} // namespace platform
