#include "platform/LocalStore.h"

#include "platform/Files.h"

#include <nlohmann/json.hpp>
#include <unistd.h>

#include <cstdint>
#include <cstdlib>
#include <filesystem>

/// However damaged its file is, a scope can be used, and keeps what is written next.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const bool hasRoots = [] {
        const auto folder = std::filesystem::temp_directory_path() / ("fuzz_store" + std::to_string(getpid()));
        platform::Files::setRoots(folder.string(), folder.string());
        return true;
    }();
    auto& store = platform::LocalStore::getInstance();
    store.reload();
    if (!hasRoots || !platform::Files::writeSecret("store/scope.json", {reinterpret_cast<const char*>(data), size}))
        std::abort();
    if (const auto* known = store.find("scope", "key"))
        store.set("scope", "copy", *known);
    store.set("scope", "key", std::string(reinterpret_cast<const char*>(data), size));
    store.set("scope", "number", 7);
    if (!store.flush("scope"))
        std::abort();
    store.reload();
    const auto* number = store.find("scope", "number");
    if (!number || *number != 7)
        std::abort();
    return 0;
}
