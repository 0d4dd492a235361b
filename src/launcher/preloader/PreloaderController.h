#pragma once

#include "launcher/IMain.h"
#include "launcher/preloader/PreloaderView.h"
#include "launcher/statics/StaticUpdater.h"

namespace launcher {

/// Leads through the loading screen: brings the content up to date, asking before a large download, then makes the
/// game. Lives until the game can be seen.
class PreloaderController : public platform::Object {
public:
    /// Without Wi-Fi, more megabytes than this need the player's word.
    static constexpr int NO_WI_FI_LOADING_THRESHOLD = 5;

    /// Null when the game could not be made.
    using LoadCompleteListener = platform::Callback<void(const std::shared_ptr<IMain>& main)>;

    /// The callback comes once the screen can be seen.
    void showView(platform::Callback<void()> shownComplete);
    void loadGame(bool skipDownloadFromStatic, LoadCompleteListener loadComplete);
    const std::shared_ptr<PreloaderView>& view() const { return _view; }

protected:
    explicit PreloaderController(MainFactory makeMain) : _makeMain(std::move(makeMain)) {}
    void destroy() override;

private:
    void showVerificationProgress(int countDone, int countTotal);
    void askBeforeDownload(int64_t totalBytes);
    void showDownloadProgress(int64_t doneBytes, int64_t totalBytes);
    void loadMain();
    void makeMain();

    MainFactory _makeMain;
    std::shared_ptr<PreloaderView> _view;
    std::shared_ptr<StaticUpdater> _updater;
    LoadCompleteListener _loadCompleteListener;
    platform::Timer _nextTurn;
};

} // namespace launcher
