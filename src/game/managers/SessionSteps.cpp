#include "game/managers/SessionSteps.h"

#include "corelib/JSUtil.h"
#include "corelib/LaunchParams.h"
#include "corelib/LogKeeper.h"
#include "game/core/ClientPlatform.h"
#include "game/core/Core.h"
#include "game/core/GameManagersController.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ABTestsManager.h"
#include "game/managers/ActivityManager.h"
#include "game/managers/AuthorizationManager.h"
#include "game/managers/AvatarsManager.h"
#include "game/managers/BillingManager.h"
#include "game/managers/ContentLockManager.h"
#include "game/managers/DailyQuestsManager.h"
#include "game/managers/EventsManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/MedalsManager.h"
#include "game/managers/MilestonesManager.h"
#include "game/managers/NewItemsPresenter.h"
#include "game/managers/NewsManager.h"
#include "game/managers/RateGameManager.h"
#include "game/managers/RatingManager.h"
#include "game/managers/ShopManager.h"
#include "game/managers/SkinsManager.h"
#include "game/managers/SlotsManager.h"
#include "game/managers/SpellsManager.h"
#include "game/managers/SubscriptionsManager.h"
#include "game/managers/TimerChestsManager.h"
#include "game/managers/TournamentManager.h"
#include "game/managers/TournamentShopManager.h"
#include "game/managers/TriggersManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/PopupWindowManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "proto/combat.pb.h"
#include "proto/daily.pb.h"
#include "proto/items.pb.h"
#include "proto/main.pb.h"
#include "proto/rating.pb.h"
#include "proto/shop.pb.h"
#include "proto/tournaments.pb.h"

namespace game::managers {

using navigation::PopupWindowManager;
using navigation::ScreenManager;

namespace {

/// What the managers will ask as they begin, and then the home screen, in their order. A manager that waits for
/// anything else waits until the rest of them has been given up: so long that the start's own test fails.
void askFirstQuestions() {
    using namespace proto;
    ServerRequester::askAhead<main::getStartUserInfo>();
    ServerRequester::askAhead<main::getUserState>();
    const int userId = AuthorizationManager::getInstance().userId();
    if (userId == 0)
        return; // The start information tells it, and the next one needs it.

    rating::getUserRating::Request rating;
    rating.set_user_id(userId);
    ServerRequester::askAhead<rating::getUserRating>(rating);
    ServerRequester::askAhead<rating::getMiniRatingInfo>();
    ServerRequester::askAhead<rating::getUnlockedRatingAchievements>();
    ServerRequester::askAhead<daily::checkTime>();
    ServerRequester::askAhead<items::getUserItemsInfo>();
    ServerRequester::askAhead<items::getUnlockableContainersInfo>();
    shop::shopGetInfo::Request offers;
    offers.set_force_regen(false);
    ServerRequester::askAhead<shop::shopGetInfo>(offers);
    ServerRequester::askAhead<daily::checkIntervalRewards>();
    ServerRequester::askAhead<daily::getActiveIntervalRewards>();
    ServerRequester::askAhead<tournaments::tournamentShopGetInfo>();
    ServerRequester::askAhead<combat::getPveCompletedCombats>();
    ServerRequester::askAhead<daily::getDailyQuestsAndTimer>();
}

/// Developers can say "login" when they start the game, and are who they were.
bool isAsked() {
    return AuthorizationManager::isDevPlatform() && !corelib::LaunchParams::getQueryParams().find("login");
}

} // namespace

void SessionSteps::loadDictionary(Done done) {
    dic().init(std::move(done));
}

int SessionSteps::serverTimeZone() {
    return dic().getParameterInt("common.timezone");
}

void SessionSteps::authorize(Done done) {
    auto& authorization = AuthorizationManager::getInstance();
    authorization.init(std::move(done));
    if (!isAsked())
        authorization.login();
}

bool SessionSteps::askWhoPlays() {
    return isAsked() && ScreenManager::getInstance().openScreenByName(ScreenNames::DEV_ENTER);
}

void SessionSteps::login(Done succeeded) {
    AuthorizationManager::getInstance().login([succeeded = std::move(succeeded)] {
        succeeded(); // What was not answered comes first.
        core::GameManagersController::getInstance().refresh();
        core::Core::connection().refresh([] { dic().refresh(); });
    });
}

void SessionSteps::startManagers(Done done) {
    auto& connection = core::Core::connection();
    askFirstQuestions();
    core::GameManagersController::getInstance().init(
        managers(), connection.whileAlive([&connection, done = std::move(done)] {
            done();
            connection.stopAskingAhead();
        }));
}
void SessionSteps::endSession() {
    AuthorizationManager::getInstance().deinit();
    dic().deinit();
    core::GameManagersController::getInstance().deinit();
}

std::vector<GameManager*> SessionSteps::managers() const {
    return {
        &ContentLockManager::getInstance(),
        &TriggersManager::getInstance(),
        &UserManager::getInstance(),
        &MedalsManager::getInstance(),
        &ActivityManager::getInstance(),
        &RatingManager::getInstance(),
        &SlotsManager::getInstance(),
        &ItemsManager::getInstance(),
        &NewItemsPresenter::getInstance(), // Hears of each item from the first.
        &TimerChestsManager::getInstance(),
        &ShopManager::getInstance(),
        &ScreenManager::getInstance(),
        &EventsManager::getInstance(),
        &SpellsManager::getInstance(),
        &AvatarsManager::getInstance(),
        &SkinsManager::getInstance(),
        &BillingManager::getInstance(),
        &DailyQuestsManager::getInstance(),
        &PopupWindowManager::getInstance(),
        &SubscriptionsManager::getInstance(),
        &TournamentManager::getInstance(),
        &TournamentShopManager::getInstance(),
        &RateGameManager::getInstance(),
        &NewsManager::getInstance(),
        &ABTestsManager::getInstance(),
        &MilestonesManager::getInstance(),
    };
}

std::string SessionSteps::describePlayer() {
    const std::string border(72, '=');
    const int64_t now = platform::Loop::current().now();
    const auto& log = corelib::LogKeeper::getInstance();
    return border + "\nGame user id: " + std::to_string(UserManager::getInstance().userId()) +
           "\nPlatform name: " + core::ClientPlatform::NAME +
           "\nPlatform user id: " + AuthorizationManager::platformUserId() +
           "\nDomain: " + corelib::JSUtil::exec("window.location.host") +
           "\nBrowser: " + corelib::JSUtil::exec("navigator.userAgent") + "\nTotal time: " + std::to_string(now) +
           ", game time: " + std::to_string(now - _startedAt) + "\nCurrent session: " + log.currentSessionId() +
           ", previous session: " + log.prevSessionId() + "\n" + border;
}

std::string SessionSteps::playerNick() {
    return UserManager::getInstance().nick();
}

} // namespace game::managers
