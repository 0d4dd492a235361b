#pragma once

#include "game/screens/BaseScreen.h"

#include <functional>
#include <map>

namespace game::screens {

/// Makes screens by their names.
class ScreensFactory : public navigation::IScreenFactory {
public:
    ScreensFactory();

    bool canCreate(const std::string& name, const navigation::BaseScreenParams* params) const override;
    std::shared_ptr<navigation::IScreen> create(const std::string& name) override;

private:
    struct Entry {
        std::function<std::shared_ptr<BaseScreen>()> make;
        /// Whether it can do with these parameters.
        std::function<bool(const navigation::BaseScreenParams*)> accepts;
    };
    template <class Screen>
    void add(const char* name) {
        _entries[name] = {
            [] { return platform::create<Screen>(); }, [](const navigation::BaseScreenParams*) { return true; }};
    }

    /// A screen that is nothing without its parameters.
    template <class Screen>
    void addWithParams(const char* name) {
        _entries[name] = {[] { return platform::create<Screen>(); },
            [](const navigation::BaseScreenParams* params) {
                return dynamic_cast<const typename Screen::Params*>(params) != nullptr;
            }};
    }

    std::map<std::string, Entry> _entries;
};

} // namespace game::screens
