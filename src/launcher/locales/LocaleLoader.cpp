#include "launcher/locales/LocaleLoader.h"

#include "corelib/Logger.h"
#include "corelib/StringUtil.h"
#include "services/files/MobileFilesManager.h"

#include <ranges>

namespace launcher {

using corelib::StringUtil;
using services::FileBytes;

void LocaleLoader::loadLocale(const std::vector<std::string>& fileNames, CompleteCallback complete) {
    if (_completeCallback)
        return;
    _fileNames.assign(fileNames.begin(), fileNames.end());
    _completeCallback = std::move(complete);
    loadNext();
}

void LocaleLoader::loadNext() {
    if (_fileNames.empty()) {
        std::exchange(_completeCallback, {})(_texts);
        return;
    }
    const std::string path = _fileNames.front();
    _fileNames.pop_front();
    services::MobileFilesManager::getInstance().loadClientFile(path,
        whileAlive([this](const std::string&, const FileBytes& bytes) {
            parse(*bytes, _texts);
            loadNext();
        }),
        whileAlive([this, path] {
            corelib::Logger::logError(this, "load from " + path + " failed");
            loadNext();
        }));
}

void LocaleLoader::parse(std::string_view file, LocaleTexts& texts) {
    const auto lines = StringUtil::split(file, '\n');
    for (const std::string& line : lines | std::views::reverse) { // So the upper of two equal keys stays.
        const size_t equals = line.find('=');
        if (equals != std::string::npos && equals > 0)
            texts[line.substr(0, equals)] = StringUtil::removeNotValidEOL(line.substr(equals + 1));
    }
}

} // namespace launcher
