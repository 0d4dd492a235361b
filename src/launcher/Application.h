#pragma once

#include "launcher/IMain.h"
#include "launcher/IPlatformLoader.h"
#include "launcher/RemoteConfigLoader.h"
#include "launcher/preloader/PreloaderController.h"
#include "launcher/provider/IPlatformDataProvider.h"
#include "platform/Window.h"

namespace launcher {

/// What runs first: shows the loading screen, brings up the services one after another, refuses an outdated client,
/// updates the content and hands over to the game. Afterwards it stays as the game's way back to the launcher.
///
/// Everything particular about this build (hosts, keys, ids) stands in the application's descriptor.
class Application : public platform::Object, public IPlatformLoader {
public:
    void showError(const std::string& text, bool needStartupInfo) override;
    void clearDisplayList() override;
    std::string localeText(std::string_view key) const override;
    /// Null before the game was made.
    const std::shared_ptr<IPlatformDataProvider>& dataProvider() const { return _dataProvider; }

protected:
    Application(std::shared_ptr<platform::Window> window, MainFactory makeMain)
        : _window(std::move(window)), _makeMain(std::move(makeMain)) {}
    void initInstance() override;
    void destroy() override;

private:
    void startLog();
    void prepareStage();

    // The start, each step from the end of the one before it.
    void loadLocales();
    void askConsent();
    void handleConsent(bool isAgreed);
    void startAnalytics();
    void startPublisherServices();
    void loadRemoteConfig();
    void handleConfig();
    void startServices();
    void handOver(const std::shared_ptr<IMain>& main);

    void handleBrokenBuild();
    void handleActivate();
    void handleDeactivate();

    std::shared_ptr<platform::Window> _window;
    MainFactory _makeMain;
    std::shared_ptr<PreloaderController> _preloaderController;
    std::shared_ptr<RemoteConfigLoader> _remoteConfigLoader;
    bool _isPublisherReady = false; ///< The player has agreed.
    std::shared_ptr<IMain> _main;
    std::shared_ptr<IPlatformDataProvider> _dataProvider;
};

} // namespace launcher
