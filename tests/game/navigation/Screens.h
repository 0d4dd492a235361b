#pragma once

#include "game/navigation/ScreenManager.h"
#include "platform/Error.h"

#include <map>
#include <set>

namespace tests {

/// Screens that write down what happens to them, in a container whose screens take their time to go.
class Screens : public game::navigation::IScreensContainer, public game::navigation::IScreenFactory {
public:
    using Params = game::navigation::BaseScreenParams;
    class Screen : public game::navigation::IScreen {
    public:
        Screen(std::string name, std::vector<std::string>& log) : _name(std::move(name)), _log(log) {}
        const std::string& screenName() const override { return _name; }
        void applyParams(std::shared_ptr<Params> params) override { _params = std::move(params); }
        bool handleBackButton() override { return agreesToClose; }
        bool admits(game::navigation::PopupWindowTypes) const override { return _name == "main"; }
        platform::Callback<void()> takeCloseCallback() override {
            return _params ? std::exchange(_params->closeCallback, nullptr) : nullptr;
        }
        void disposeScreen() override {
            _log.push_back("dispose " + _name);
            if (_name == "fragile")
                throw platform::Error("breaks as it goes");
        }
        bool agreesToClose = true;
        const std::shared_ptr<Params>& params() const { return _params; }

    private:
        std::string _name;
        std::vector<std::string>& _log;
        std::shared_ptr<Params> _params;
    };

    std::vector<std::string> log;
    std::shared_ptr<game::navigation::IScreen> shown;
    platform::Callback<void()> hidden;
    std::map<std::string, std::shared_ptr<Screen>> made;

    std::set<std::string> unknown{"unknown"};
    bool isQuick = false; ///< Screens go at once.

    void finishHiding() { std::exchange(hidden, nullptr)(); }

    void showScreen(std::shared_ptr<game::navigation::IScreen> screen) override {
        shown = std::move(screen);
        log.push_back("show " + (shown ? shown->screenName() : "nothing"));
        const auto known = shown ? made.find(shown->screenName()) : made.end();
        if (known != made.end() && known->second->params())
            known->second->params()->openCallback();
    }
    void hideScreen(platform::Callback<void()> completeHandler) override {
        hidden = {game::navigation::ScreenManager::getInstance().shared_from_this().get(), [this, completeHandler] {
                      shown = nullptr;
                      completeHandler();
                  }};
        if (isQuick || !shown)
            finishHiding();
    }
    void hideScreenImmediate() override { shown = nullptr; }
    void setTitleText(const std::string&) override {}
    void setBackButtonVisible(bool) override {}
    bool canCreate(const std::string& name, const Params*) const override { return !unknown.contains(name); }
    std::shared_ptr<game::navigation::IScreen> create(const std::string& name) override {
        if (name == "broken")
            throw platform::Error("can't be made");
        return made[name] = std::make_shared<Screen>(name, log);
    }
};

} // namespace tests
