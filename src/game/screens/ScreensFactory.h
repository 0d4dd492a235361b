#pragma once

#include "game/screens/BaseScreen.h"
#include "platform/Error.h"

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

    /// By its `NAME`. One that names its `Params` is nothing without them.
    template <class Screen>
    void add() {
        const auto accepts = [](const navigation::BaseScreenParams* params) {
            if constexpr (requires { Screen::accepts(params); })
                return Screen::accepts(params);
            else if constexpr (requires { typename Screen::Params; })
                return dynamic_cast<const typename Screen::Params*>(params) != nullptr;
            else
                return true;
        };
        if (!_entries.emplace(Screen::NAME, Entry{platform::create<Screen>, accepts}).second)
            throw platform::Error(std::string("Two screens are called ") + Screen::NAME);
    }

    std::map<std::string, Entry> _entries;
};

} // namespace game::screens
