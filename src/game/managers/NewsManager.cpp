#include "game/managers/NewsManager.h"

#include "game/core/Core.h"
#include "game/core/GameErrorsProcessor.h"
#include "game/managers/ContentLockManager.h"
#include "game/navigation/IPlayerWindows.h"
#include "game/navigation/PopupWindowManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "platform/Application.h"

#include <algorithm>
#include <iterator>
#include <regex>
#include <tuple>

namespace game::managers {

namespace events = proto::events;
using core::Core;
using core::GameErrorsProcessor;
using core::UserState;
using navigation::BaseScreenParams;
using navigation::IPlayerWindows;
using navigation::PopupWindowManager;
using navigation::PopupWindowTypes;
using navigation::ScreenManager;
using navigation::ScreenWithTabsParams;
using navigation::Turn;

namespace {

constexpr int MODULE = events::ModId::MODULE_ID;

int idOf(const data::UserNewsData& news) {
    return int(news.userNews().news_id());
}

/// It has not run out, and speaks the player's language.
bool canBeRead(const NewsManager::NewsPtr& news) {
    return news->isActual() && !news->contentData().isMissing;
}

bool isBefore(const NewsManager::NewsPtr& one, const NewsManager::NewsPtr& other) {
    const auto rank = [](const proto::events::UserNews& news) {
        return std::tuple(!news.is_show_forcibly(), news.sort_order(), news.news_id());
    };
    return rank(one->userNews()) < rank(other->userNews());
}

/// Refusals that are no word about the news. The player is told here.
bool isServersTrouble(int errorCode) {
    auto& errors = GameErrorsProcessor::getInstance();
    return errors.checkForServerErrors(errorCode) || errors.checkForBillingErrors(errorCode);
}

/// News come from outside: they lead to pages, and to nothing else on the device.
bool isWebAddress(const std::string& address) {
    static const std::regex WEB("https?://.", std::regex::icase);
    // Only its beginning: the library's matcher runs out of stack on very long texts.
    return std::regex_search(address, WEB, std::regex_constants::match_continuous);
}

} // namespace

NewsManager& NewsManager::getInstance() {
    static const auto instance = platform::create<NewsManager>();
    return *instance;
}

void NewsManager::handleInit() {
    listenToServer(MODULE, events::EventIds::NEW_NEWS, {this, &NewsManager::handleNewNews});
    listen(Core::userState(), UserState::CHANGE, {this, &NewsManager::beginOnceIdle});
    refresh();
    completeInit();
}

void NewsManager::handleDeinit() {
    ScreenManager::getInstance().removeEventListener(
        ScreenManager::SCREEN_CHANGED, {this, &NewsManager::handleScreenChanged});
}

// --- What there is to read ---

void NewsManager::beginOnceIdle() {
    if (!Core::userState().isIdle())
        return;
    Core::userState().removeEventListener(UserState::CHANGE, {this, &NewsManager::beginOnceIdle});
    ScreenManager::getInstance().addEventListener(
        ScreenManager::SCREEN_CHANGED, {this, &NewsManager::handleScreenChanged});
    requestNews();
}

void NewsManager::handleScreenChanged() {
    if (ScreenManager::getInstance().currentScreenName() == ScreenNames::MAIN)
        requestNews();
}

void NewsManager::requestNews() {
    if (!ContentLockManager::getInstance().canOpenScreen(ScreenNames::NEWS))
        return;
    const auto handle = [this, flagChanges = _flagChanges](const events::getUserNews::Response& answer) {
        if (flagChanges == _flagChanges)
            handleNews(answer);
        else
            requestNews(); // The server did not know yet what the player has read or taken meanwhile.
    };
    ServerRequester::ask<events::getUserNews>({this, handle}, {}, {.isUrgent = true, .isOptional = true});
}

void NewsManager::handleNews(const events::getUserNews::Response& answer) {
    _news.clear();
    for (const auto& news : answer.news())
        _news.push_back(std::make_shared<data::UserNewsData>(news));
    sortAndAnnounce();
}

void NewsManager::handleNewNews(const events::NewNewsEvent& event) {
    const auto news = std::make_shared<data::UserNewsData>(event.news());
    std::erase_if(_news, [&](const auto& known) { return idOf(*known) == idOf(*news); }); // It may be new again.
    _news.push_back(news);
    sortAndAnnounce();
}

void NewsManager::sortAndAnnounce() {
    std::ranges::sort(_news, isBefore);
    announceImportantNews();
}

NewsManager::News NewsManager::filterAndGetActualNews() {
    std::erase_if(_news, [](const auto& news) { return !news->isActual(); });
    News news;
    std::ranges::copy_if(_news, std::back_inserter(news), canBeRead);
    return news;
}

// --- What is important ---

NewsManager::NewsPtr NewsManager::getFirstImportantUnreadNews() const {
    const auto found = std::ranges::find_if(_news,
        [](const auto& news) { return news->userNews().is_show_forcibly() && !news->isRead() && canBeRead(news); });
    return found == _news.end() ? nullptr : *found;
}

void NewsManager::announceImportantNews() {
    if (getFirstImportantUnreadNews() && ContentLockManager::getInstance().canOpenScreen(ScreenNames::NEWS))
        PopupWindowManager::getInstance().addPopupToQueue(
            PopupWindowTypes::TYPE_IMPORTANT_NEWS, {this, &NewsManager::showFirstImportantNews});
}

void NewsManager::showFirstImportantNews(const Turn& turn) {
    if (!getFirstImportantUnreadNews())
        return;
    const auto params = std::make_shared<BaseScreenParams>();
    params->openCallback = [turn] { turn.complete(); };
    ScreenManager::getInstance().openScreenByName(ScreenNames::NEWS, params);
}

// --- What the player does with it ---

void NewsManager::readNews(const NewsPtr& news) {
    if (news->isRead())
        return;
    setAsRead(news, true);
    events::readNews::Request request;
    request.set_news_id(news->userNews().news_id());
    ServerRequester::ask<events::readNews>(request, {},
        {this,
            [this, news](int errorCode) {
                if (isServersTrouble(errorCode))
                    setAsRead(news, false);
                else
                    deleteNews(idOf(*news));
            }},
        {.isQuiet = true, .isUrgent = true, .isOptional = true});
}

void NewsManager::getNewsRewards(const NewsPtr& news) {
    if (news->areRewardsTaken())
        return;
    setAsRewardsTaken(news, true);
    events::getNewsRewards::Request request;
    request.set_news_id(news->userNews().news_id());
    ServerRequester::ask<events::getNewsRewards>(request, {},
        {this,
            [this, news](int errorCode) {
                if (isServersTrouble(errorCode)) {
                    setAsRewardsTaken(news, false);
                    return;
                }
                IPlayerWindows::getInstance().showNewsExpired();
                deleteNews(idOf(*news));
            }},
        {.isQuiet = true, .isUrgent = true});
}

void NewsManager::setAsRead(const NewsPtr& news, bool isRead) {
    ++_flagChanges;
    news->setAsRead(isRead);
    raise(EVENT_NEWS_FLAGS_CHANGED, idOf(*news));
}

void NewsManager::setAsRewardsTaken(const NewsPtr& news, bool areTaken) {
    ++_flagChanges;
    news->setAsRewardsTaken(areTaken);
    raise(EVENT_NEWS_FLAGS_CHANGED, idOf(*news));
}

void NewsManager::deleteNews(int newsId) {
    const auto found = std::ranges::find(_news, newsId, [](const auto& news) { return idOf(*news); });
    if (found == _news.end())
        return;
    _news.erase(found);
    raise(EVENT_NEWS_DELETED, newsId);
}

void NewsManager::handleNewsAction(const NewsPtr& news) {
    const auto& content = news->contentData();
    if (!content.buttonScreenName.empty())
        ScreenManager::getInstance().openScreenByName(content.buttonScreenName,
            content.buttonScreenTab.empty() ? nullptr
                                            : std::make_shared<ScreenWithTabsParams>(content.buttonScreenTab));
    else if (isWebAddress(content.buttonUrl))
        platform::Application::getInstance().openAddress(content.buttonUrl);
    announceImportantNews();
}

} // namespace game::managers
