#pragma once

#include "services/files/IFilesManager.h"

#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace launcher {

using LocaleTexts = std::map<std::string, std::string, std::less<>>;

/// Reads files of "key=value" lines that came with the application, one after another. A later file goes before the
/// ones ahead of it; inside a file the upper line does.
class LocaleLoader : public platform::Object {
public:
    using CompleteCallback = platform::Callback<void(LocaleTexts&)>;

    /// Ignored while an earlier call is running. What can't be read is left out.
    void loadLocale(const std::vector<std::string>& fileNames, CompleteCallback complete);

    static void parse(std::string_view file, LocaleTexts& texts);

protected:
    LocaleLoader() = default;

private:
    void loadNext();

    std::deque<std::string> _fileNames;
    CompleteCallback _completeCallback;
    LocaleTexts _texts;
};

} // namespace launcher
