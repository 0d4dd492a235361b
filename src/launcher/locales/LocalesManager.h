#pragma once

#include "launcher/locales/LocaleLoader.h"

namespace launcher {

/// The few texts that the player may need before the game's own are there. Lives as long as the process.
class LocalesManager : public platform::Object {
public:
    static LocalesManager& getInstance();

    /// Takes the device's language, "ru" or "en", which the game follows too.
    void init(platform::Callback<void()> complete);

    /// The key when there is no such text.
    std::string getValue(std::string_view key) const;
    const LocaleTexts& rawTexts() const { return _texts; }

protected:
    LocalesManager() = default;

private:
    std::shared_ptr<LocaleLoader> _loader;
    LocaleTexts _texts;
};

} // namespace launcher
