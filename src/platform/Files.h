#pragma once

#include "platform/Callback.h"
#include "platform/Loop.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

enum class FileRoot {
    APPLICATION, ///< What came with the program; only read.
    STORAGE,     ///< What it loads and keeps. Paths from the network lead here.
    SECRETS,     ///< What it keeps to itself, readable by its owner alone. No path into the storage leads here.
};

/// Files below these roots. Paths are relative and stay below their root: others are refused as if the file was
/// missing, since they come from the network.
class Files {
public:
    /// Both are set once at the start, before anything is read. A storage that is missing is made, for us alone.
    static void setRoots(std::string applicationFolder, std::string storageFolder);
    /// Relative, without "..", back-slashes and schemes.
    static bool isSafePath(std::string_view path);
    /// For players and libraries that open files themselves; empty when the path is refused.
    static std::string nativePath(FileRoot root, std::string_view path);

    static bool exists(FileRoot root, std::string_view path);
    static int64_t size(FileRoot root, std::string_view path);
    static bool remove(std::string_view storedPath);

    /// At once: for small packed files only.
    static std::optional<std::string> read(FileRoot root, std::string_view path, size_t most = SIZE_MAX);
    /// On a worker; nothing comes when the handle is given up first.
    [[nodiscard]] static Loop::Registration readLater(
        FileRoot root, std::string_view path, Callback<void(std::optional<std::string>& bytes)> handler);

    /// Replaces the whole file in one step, so that nobody ever finds half of it. False when the disk refuses.
    static bool write(std::string_view storedPath, std::string_view bytes);
    static bool writeSecret(std::string_view path, std::string_view bytes);
    /// The same on a worker; it is written even when the handle is given up.
    [[nodiscard]] static Loop::Registration writeLater(
        std::string_view storedPath, std::string bytes, Callback<void(bool isWritten)> handler);
    /// Until all that was written to the storage is on the disk and outlives a battery that gives out.
    [[nodiscard]] static Loop::Registration syncLater(Callback<void()> handler);
};

} // namespace platform
