#pragma once

#include "display/Container.h"
#include "display/VectorTextField.h"
#include "launcher/preloader/PreloaderBitmapsManager.h"
#include "launcher/preloader/ServerStartupInfo.h"
#include "platform/Timer.h"

namespace display {
class Image;
class TouchEvent;
} // namespace display

namespace launcher {

/// The loading screen: a picture, a text, sometimes a button. Its origin is the middle of the screen.
class PreloaderView : public display::Container {
public:
    static constexpr int CONTENT_WIDTH = 1720;
    static constexpr int CONTENT_HEIGHT = 1080;
    /// Under this name the application's own font is there for all texts above the game.
    static constexpr const char* FONT = "GothamMedium_EMB";
    static constexpr const char* FONT_FILE = "assets/fonts/gotham_medium.ttf";

    void showText(const std::string& text);
    void hideText();
    /// With `isItServerMaintenance` it also tells, once known, in how many hours the servers start.
    void showError(const std::string& text, bool isItServerMaintenance = false);

    /// The game is being prepared; dots show that it goes on.
    void showProgressIndicator();
    void stopProgressTimer() { _progressTimer.stop(); }

    /// Goes with the first tap.
    void showButton(const std::string& label, platform::Callback<void()> click);

    void prerender() override;

protected:
    explicit PreloaderView(platform::Callback<void()> shownComplete)
        : _shownCompleteCallback(std::move(shownComplete)) {}
    void initInstance() override;
    void destroy() override;

private:
    void loadFont();
    void showLoaded();
    std::shared_ptr<display::VectorTextField> addTextField(double y, const display::VectorTextFormat& format);
    void showDots();
    void handleButtonTouch(display::TouchEvent& event);
    void showHoursToStartup(int hours);
    void hideMaintenance();

    platform::Callback<void()> _shownCompleteCallback;
    std::shared_ptr<PreloaderBitmapsManager> _bitmapsManager;
    platform::Loop::Registration _fontLoading;

    std::shared_ptr<display::Image> _background;
    std::shared_ptr<display::VectorTextField> _text;
    std::shared_ptr<display::VectorTextField> _maintenanceText;
    std::shared_ptr<ServerStartupInfo> _serverStartupInfo;
    std::shared_ptr<display::Container> _button;
    platform::Callback<void()> _clickCallback;

    platform::Timer _progressTimer;
    int _progressTicks = 0;
};

} // namespace launcher
