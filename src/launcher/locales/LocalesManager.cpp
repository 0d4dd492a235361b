#include "launcher/locales/LocalesManager.h"

#include "corelib/LaunchParams.h"
#include "platform/device/Device.h"

#include <algorithm>
#include <cctype>
#include <set>

namespace launcher {

namespace {

std::string retrieveCurrentLocale() {
    static const std::set<std::string_view> SPEAK_RUSSIAN{"ru", "be", "uk", "kk", "ky"};
    std::string language = platform::Device::facts().language;
    std::ranges::transform(language, language.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return SPEAK_RUSSIAN.contains(language) ? "ru" : "en";
}

} // namespace

LocalesManager& LocalesManager::getInstance() {
    static const auto instance = platform::create<LocalesManager>();
    return *instance;
}

void LocalesManager::init(platform::Callback<void()> complete) {
    const std::string locale = retrieveCurrentLocale();
    corelib::LaunchParams::setAppParamValue(corelib::LaunchParams::LOCALE, locale);

    const std::string folder = "assets/locale/" + locale;
    _loader = platform::create<LocaleLoader>();
    _loader->loadLocale({folder + "/texts", folder + "/mobile"}, whileAlive([this, complete](LocaleTexts& texts) {
        _texts = std::move(texts);
        _loader.reset();
        complete();
    }));
}

std::string LocalesManager::getValue(std::string_view key) const {
    const auto found = _texts.find(key);
    return found == _texts.end() ? std::string(key) : found->second;
}

} // namespace launcher
