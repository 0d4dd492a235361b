#include "platform/Files.h"

#include "platform/Workers.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <filesystem>
#include <mutex>

namespace platform {

namespace {

namespace fs = std::filesystem;

// Lies in the storage, where it can be renamed to any place of it. Paths may not name it.
constexpr std::string_view HIDDEN_FOLDER = ".private";

struct Roots {
    std::string application = ".";
    std::string storage = ".";
};

Roots& roots() {
    static Roots instance;
    return instance;
}

std::optional<std::string> readWhole(const std::string& path, size_t most) {
    const int file = path.empty() ? -1 : open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return std::nullopt;
    struct stat facts {};
    std::optional<std::string> bytes;
    if (fstat(file, &facts) == 0 && S_ISREG(facts.st_mode)) {
        bytes.emplace(std::min(most, size_t(facts.st_size)), '\0');
        size_t done = 0;
        while (done < bytes->size()) {
            const ssize_t count = ::read(file, bytes->data() + done, bytes->size() - done);
            if (count < 0 && errno == EINTR)
                continue;
            if (count <= 0) { // Cut off or unreadable: half a file is none.
                bytes.reset();
                break;
            }
            done += size_t(count);
        }
    }
    close(file);
    return bytes;
}

bool writeAll(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t count = ::write(file, bytes.data(), bytes.size());
        if (count < 0 && errno == EINTR)
            continue;
        if (count <= 0)
            return false;
        bytes.remove_prefix(size_t(count));
    }
    return true;
}

/// Downloads leave the last of the disk to what can't be had again, like the device's key.
bool writeDownload(int file, std::string_view bytes) {
    constexpr uint64_t KEPT = 1 << 20; // More than all secrets together.
    static std::mutex mutex;           // Two at a time would both take what is left for one.
    const std::scoped_lock lock(mutex);
    struct statvfs disk {};
    if (fstatvfs(file, &disk) != 0)
        return false;
    const bool isKnown = disk.f_blocks > 0; // What lies in memory, say, may have no size.
    return (!isKnown || uint64_t(disk.f_bavail) * disk.f_frsize >= bytes.size() + KEPT) && writeAll(file, bytes);
}

/// Files under way. What a process that was ended left there goes at the next start.
std::string folderUnderWay() {
    return roots().storage + "/" + std::string(HIDDEN_FOLDER) + "/underway";
}

void syncFolder(const std::string& path) {
    const int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0)
        return;
    fsync(folder);
    close(folder);
}

constexpr mode_t FOR_READERS = 0644;
constexpr mode_t FOR_ITS_OWNER = 0600;

bool writeWhole(const std::string& path, std::string_view bytes, const std::string& folderUnderWay, mode_t rights) {
    if (path.empty())
        return false;
    std::error_code error;
    fs::create_directories(fs::path(path).parent_path(), error);
    static std::atomic<unsigned> number = 0;
    const std::string underWay = folderUnderWay + "/" + std::to_string(++number);
    const auto openNew = [&] { return open(underWay.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, rights); };
    int file = openNew();
    if (file < 0) { // The first file ever; perhaps another worker makes the folder at this moment.
        fs::create_directories(folderUnderWay, error);
        file = openNew();
    }
    if (file < 0)
        return false;
    // Who loses the device's key loses the account: it must outlive a battery that gives out in the next second.
    const bool mustLast = rights == FOR_ITS_OWNER;
    const bool isWritten = mustLast ? writeAll(file, bytes) && fdatasync(file) == 0 : writeDownload(file, bytes);
    const bool isClosed = close(file) == 0;
    if (isWritten && isClosed && rename(underWay.c_str(), path.c_str()) == 0) {
        if (mustLast)
            syncFolder(fs::path(path).parent_path()); // The new name, too.
        return true;
    }
    unlink(underWay.c_str());
    return false;
}

} // namespace

void Files::setRoots(std::string applicationFolder, std::string storageFolder) {
    std::error_code error;
    if (fs::create_directories(storageFolder, error))
        fs::permissions(storageFolder, fs::perms::owner_all, error);
    roots() = {std::move(applicationFolder), std::move(storageFolder)};
    fs::remove_all(folderUnderWay(), error);
}

bool Files::isSafePath(std::string_view path) {
    if (path.empty() || path.front() == '/' ||
        path.find_first_of(std::string_view("\\:\0", 3)) != std::string_view::npos)
        return false;
    while (!path.empty()) {
        const size_t end = std::min(path.find('/'), path.size());
        if (path.substr(0, end) == ".." || path.substr(0, end) == HIDDEN_FOLDER)
            return false;
        path.remove_prefix(std::min(end + 1, path.size()));
    }
    return true;
}

std::string Files::nativePath(FileRoot root, std::string_view path) {
    if (!isSafePath(path))
        return {};
    std::string folder = root == FileRoot::APPLICATION ? roots().application : roots().storage;
    if (root == FileRoot::SECRETS)
        folder.append("/").append(HIDDEN_FOLDER);
    return folder.append("/").append(path);
}

bool Files::exists(FileRoot root, std::string_view path) {
    return size(root, path) >= 0;
}

int64_t Files::size(FileRoot root, std::string_view path) {
    struct stat facts {};
    const std::string native = nativePath(root, path);
    return !native.empty() && stat(native.c_str(), &facts) == 0 && S_ISREG(facts.st_mode) ? facts.st_size : -1;
}

bool Files::remove(std::string_view storedPath) {
    const std::string native = nativePath(FileRoot::STORAGE, storedPath);
    return !native.empty() && unlink(native.c_str()) == 0;
}

std::optional<std::string> Files::read(FileRoot root, std::string_view path, size_t most) {
    return readWhole(nativePath(root, path), most);
}

Loop::Registration Files::readLater(
    FileRoot root, std::string_view path, Callback<void(std::optional<std::string>&)> handler) {
    return Workers::run<std::optional<std::string>>(
        [native = nativePath(root, path)] { return readWhole(native, SIZE_MAX); },
        [handler](std::optional<std::string> bytes) { handler(bytes); });
}

bool Files::write(std::string_view storedPath, std::string_view bytes) {
    return writeWhole(nativePath(FileRoot::STORAGE, storedPath), bytes, folderUnderWay(), FOR_READERS);
}

bool Files::writeSecret(std::string_view path, std::string_view bytes) {
    return writeWhole(nativePath(FileRoot::SECRETS, path), bytes, folderUnderWay(), FOR_ITS_OWNER);
}

Loop::Registration Files::writeLater(std::string_view storedPath, std::string bytes, Callback<void(bool)> handler) {
    return Workers::run<bool>([native = nativePath(FileRoot::STORAGE, storedPath), folder = folderUnderWay(),
                                  bytes = std::move(bytes)] { return writeWhole(native, bytes, folder, FOR_READERS); },
        [handler](bool isWritten) { handler(isWritten); }, Workers::Kind::LASTING);
}

Loop::Registration Files::syncLater(Callback<void()> handler) {
    return Workers::run<bool>(
        [path = roots().storage] {
            const int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
            const bool isSynced = folder >= 0 && syncfs(folder) == 0;
            if (folder >= 0)
                close(folder);
            return isSynced;
        },
        [handler](bool) { handler(); }, Workers::Kind::LASTING);
}

} // namespace platform
