#pragma once

#include "platform/Files.h"

#include <cstdlib>
#include <filesystem>
#include <string>

namespace tests {

/// Both roots of the files in a folder that ends with the test.
class TemporaryRoots {
public:
    TemporaryRoots() {
        std::string name = std::filesystem::temp_directory_path() / "platform-XXXXXX";
        folder = mkdtemp(name.data());
        std::filesystem::create_directory(folder + "/packed");
        platform::Files::setRoots(folder + "/packed", folder + "/storage");
    }
    ~TemporaryRoots() {
        std::error_code ignored;
        std::filesystem::remove_all(folder, ignored);
    }

    std::string folder;
};

} // namespace tests
