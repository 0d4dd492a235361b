#include "corelib/GameCookie.h"
#include "corelib/LogKeeper.h"
#include "display/FrameClock.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/AuthorizationManager.h"
#include "game/managers/ContentLockManager.h"
#include "game/managers/MedalsManager.h"
#include "game/managers/TriggersManager.h"
#include "game/managers/UserManager.h"
#include "platform/Guard.h"
#include "platform/LocalStore.h"
#include "platform/Timer.h"
#include "platform/device/Device.h"
#include "platform/device/LocalServices.h"
#include "platform/device/Services.h"
#include "proto/Names.h"
#include "proto/auth.pb.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/items.pb.h"
#include "proto/main.pb.h"
#include "proto/services.pb.h"
#include "proto/system.pb.h"
#include "services/device/AccountManager.h"
#include "services/notifications/NotificationManager.h"
#include "tests/game/managers/GameSession.h"

#include <filesystem>

using namespace game::managers;
using corelib::GameCookie;
using game::core::Core;
using testing::ElementsAre;
namespace main = proto::main;

namespace {

constexpr int MAIN = main::ModId::MODULE_ID;

class SessionTest : public tests::GameSession {
protected:
    UserManager& user = UserManager::getInstance();
    game::dictionary::DictionariesManager& dic = game::dic();
    /// What it hears ends with the test.
    std::shared_ptr<platform::EventDispatcher> listener = platform::create<platform::EventDispatcher>();

    /// The next session of the same device.
    bool startAgain() {
        Core::destroy();
        return start();
    }
};

TEST_F(SessionTest, ANewDeviceIsRegisteredAndComesBackAsTheSamePlayer) {
    ASSERT_TRUE(start());
    const int id = user.userId();
    EXPECT_TRUE(UserManager::isUserHuman(id));
    EXPECT_EQ(user.nick(), server.findPlayer(id)->nick);
    EXPECT_EQ(user.resources().resourcesRaw(), server.findPlayer(id)->balance);
    EXPECT_EQ(dic.getText("button.back"), "Back");
    EXPECT_EQ(GameCookie::getString("deviceKey", GameCookie::SCOPE_AUTH), server.findPlayer(id)->deviceKey);
    EXPECT_TRUE(game.locks.state().isTouchable);
    EXPECT_THAT(screen.log, ElementsAre());

    ASSERT_TRUE(startAgain());
    EXPECT_EQ(user.userId(), id);

    GameCookie::setValue("deviceKey", "", GameCookie::SCOPE_AUTH); // Another player's device.
    TriggersManager::getInstance().setTriggerValue(7, 100);
    ASSERT_TRUE(startAgain());
    EXPECT_NE(user.userId(), id);
    EXPECT_EQ(TriggersManager::getInstance().getTriggerValue(7), 0) << "nothing of the last player is left";
}

TEST_F(SessionTest, ANewAccountOutlivesADiskThatWasFull) {
    const std::string file = folder + "/storage/.private/store/auth.json";
    std::filesystem::create_directories(file + "/in its place");
    ASSERT_TRUE(start());
    const int id = user.userId();
    loop.advance(60'000);
    std::filesystem::remove_all(file);
    loop.advance(10'000);
    platform::LocalStore::getInstance().reload(); // The program was killed.
    ASSERT_TRUE(startAgain());
    EXPECT_EQ(user.userId(), id);
}

TEST_F(SessionTest, TheLanguageIsChosenByWhoeverSaysMost) {
    platform::Device::setLanguage("de");
    ASSERT_TRUE(start());
    EXPECT_EQ(dic.getCurrentLangCode(), "en") << "who speaks neither language reads English";

    int processed = 0;
    dic.addEventListener(game::dictionary::DictionariesManager::PROCESSED, {listener.get(), [&] { ++processed; }});
    dic.chooseLocale("de"); // There is none.
    dic.chooseLocale("en");
    EXPECT_TRUE(game.locks.state().isTouchable);
    dic.chooseLocale("ru");
    EXPECT_TRUE(game.locks.state().isWaitingShown);
    EXPECT_EQ(dic.getText("button.back"), "Back") << "the old texts serve until the new ones are whole";
    ASSERT_TRUE(until([&] { return processed == 1; }));
    EXPECT_EQ(dic.getText("button.back"), "Назад");
    EXPECT_TRUE(game.locks.state().isTouchable);

    ASSERT_TRUE(startAgain());
    EXPECT_EQ(dic.getCurrentLangCode(), "ru") << "a choice holds for the life of the process";
    server.on<main::getDictionaries>([](auto&, const auto&, auto& answer) {
        answer.add_dicts()->set_lang_code("en");
        answer.mutable_dicts(0)->set_file_name("dictionary_en.bin");
    });
    ASSERT_TRUE(startAgain());
    EXPECT_EQ(dic.getCurrentLangCode(), "en") << "unless the server takes the language back";
    server.on<main::getDictionaries>([](auto&, const auto&, auto&) {});
    ASSERT_TRUE(startAgain());
    EXPECT_EQ(dic.getText("button.back"), "Back") << "who offers nothing takes nothing back";
    EXPECT_THAT(screen.log, ElementsAre());
}

TEST_F(SessionTest, ADictionaryThatDoesNotComeIsAskedForUntilItDoes) {
    using sandbox::web::WebHost;
    for (const sandbox::web::Trouble& trouble :
        {sandbox::web::Trouble{.times = 1, .cutAfter = 5000}, {.times = 1, .isDamaged = true}}) {
        web.misbehave(WebHost::DICTIONARIES, trouble);
        ASSERT_TRUE(startAgain());
        EXPECT_THAT(screen.log, ElementsAre()) << "nobody has to know";

        web.misbehave(WebHost::DICTIONARIES, trouble);
        dic.chooseLocale("ru");
        ASSERT_TRUE(until([&] { return dic.getText("button.back") == "Назад"; }));
        EXPECT_TRUE(game.locks.state().isTouchable);
        dic.chooseLocale("en");
        ASSERT_TRUE(until([&] { return dic.getText("button.back") == "Back"; }));
    }

    web.misbehave(WebHost::DICTIONARIES, {.isDamaged = true});
    dic.chooseLocale("ru");
    loop.advance(15'000);
    EXPECT_TRUE(game.locks.state().isWaitingShown);
    display::FrameClock::game().advance(game::core::Waiting::USUAL);
    EXPECT_TRUE(game.locks.state().isTouchable) << "he plays on";
    EXPECT_EQ(dic.getCurrentLangCode(), "en") << "which is what he reads";
    web.behave();
    loop.advance(60'000);
    EXPECT_EQ(dic.getText("button.back"), "Назад");

    web.misbehave(WebHost::DICTIONARIES, {.isDamaged = true});
    Core::destroy();
    begin();
    loop.advance(120'000);
    EXPECT_THAT(screen.log, ElementsAre("fatal app_server_not_available, when will it be back?"));
    web.behave();
    loop.advance(60'000);
    EXPECT_TRUE(isRunning());
    dic.chooseLocale("en");
    loop.advance(1'000);
}

TEST_F(SessionTest, WithoutAFilesHostTheNextSessionBeginsWithTheWordsOfTheLast) {
    ASSERT_TRUE(start());
    const struct {
        sandbox::web::Trouble trouble;
        const char* file;
        std::string now, later;
    } cases[] = {
        {{.status = 503}, "dictionary_ru.bin", "Back", "Назад"},
        {{.isSilent = true}, "dictionary_en.bin", "Назад", "Back"},
    };
    for (const auto& [trouble, file, now, later] : cases) {
        server.on<main::getDictionaries>([file](auto&, const auto&, auto& answer) {
            answer.add_dicts()->set_lang_code("en");
            answer.mutable_dicts(0)->set_file_name(file);
        });
        web.misbehave(sandbox::web::WebHost::DICTIONARIES, trouble);
        game.isStarted = false;
        Core::reinit();
        loop.advance(10'000);
        EXPECT_TRUE(isRunning());
        EXPECT_EQ(dic.getText("button.back"), now);
        web.behave();
        loop.advance(60'000);
        EXPECT_EQ(dic.getText("button.back"), later) << "the new one follows";
    }
}

TEST_F(SessionTest, RefusedLoginsEndWithAWord) {
    const struct {
        int code;
        std::string seen;
    } cases[] = {
        {-2, "fatal app_server_not_available"},
        {-3, "fatal app_server_not_available, when will it be back?"},
        {-200, "fatal app_server_not_available"},
        {-401, "fatal app_server_not_available, when will it be back?"},
    };
    for (const auto& [code, seen] : cases) {
        screen.log.clear();
        server.misbehave<proto::auth::loginByDevice>({.errorCode = code});
        Core::destroy();
        begin();
        ASSERT_TRUE(until([&] { return !screen.log.empty(); })) << code;
        EXPECT_THAT(screen.log, ElementsAre(seen)) << code;
        EXPECT_FALSE(isRunning());
    }
}

TEST_F(SessionTest, TheServerEndsOrRenewsSessions) {
    ASSERT_TRUE(start());
    server.tell(user.userId(), proto::system::ServerIsReadyToStopEvent());
    ASSERT_TRUE(until([&] { return screen.log.size() == 1; }));
    EXPECT_THAT(screen.log, ElementsAre("server will stop"));
    EXPECT_TRUE(isRunning());

    game.isStarted = false;
    host->cutLines(); // The client comes back by itself, under the old session.
    int answers = 0;
    user.requestGetUserInfo({listener.get(), [&] { ++answers; }});
    ASSERT_TRUE(until([&] { return answers == 1; }));
    EXPECT_FALSE(game.isStarted) << "the game went on as it was";

    screen.log.clear();
    server.tell(user.userId(), proto::auth::CloseSessionEvent());
    ASSERT_TRUE(until([&] { return !screen.log.empty(); }));
    EXPECT_THAT(
        screen.log, ElementsAre("fatal You are playing on another device now.\nTo play here, start the game again"));
    EXPECT_FALSE(isRunning());
}

TEST_F(SessionTest, WhyTheServerClosesALineDecidesWhatFollows) {
    ASSERT_TRUE(start());
    const auto close = [&](int code) {
        proto::system::ConnectionClosedEvent event;
        event.set_disconnect_code(code);
        game.isStarted = false;
        screen.log.clear();
        server.tell(user.userId(), event);
    };
    close(proto::system::DisconnectCode::REPLACE_SOCKET);
    int answers = 0;
    user.requestGetUserInfo({listener.get(), [&] { ++answers; }});
    ASSERT_TRUE(until([&] { return answers == 1; }));
    EXPECT_FALSE(game.isStarted);
    EXPECT_THAT(screen.log, ElementsAre());

    close(proto::system::DisconnectCode::INVALID_SESSION_ID);
    ASSERT_TRUE(until([&] { return isRunning(); })) << "a new session begins by itself";

    close(proto::system::DisconnectCode::REQUEST_RATE_TOO_HIGH);
    ASSERT_TRUE(until([&] { return isRunning(); })) << "and asks less at once";
    close(proto::system::DisconnectCode::REQUEST_RATE_TOO_HIGH);
    ASSERT_TRUE(until([&] { return !screen.log.empty(); }));
    EXPECT_THAT(screen.log, ElementsAre("fatal disconnect"));
    EXPECT_FALSE(isRunning());
    EXPECT_TRUE(std::ranges::any_of(corelib::Logger::messages(),
        [](const auto& message) { return message->body == "Disconnect: RequestRateTooHigh"; }));
}

TEST_F(SessionTest, APlayerOfTheStoresGamesIsKnownByThatAccount) {
    platform::installLocalServices();
    dynamic_cast<platform::LocalGameSignInService&>(*platform::GameSignInService::current()).signedIn = {"g1", "Ann"};
    for (const int loginsBefore : {0, 1}) { // Registered at first, known afterwards.
        services::AccountManager::getInstance().initialize();
        Core::destroy();
        ASSERT_TRUE(start()) << loginsBefore;
        ASSERT_NE(server.findBySocialId("g1"), nullptr);
        EXPECT_EQ(user.userId(), server.findBySocialId("g1")->id);
        EXPECT_EQ(user.nick(), "Ann");
        EXPECT_EQ(GameCookie::getString("deviceKey", GameCookie::SCOPE_AUTH), "") << "the account is the proof";
        services::AccountManager::destroyInstance();
    }
}

TEST_F(SessionTest, AnAccountThatTheServerForgotForGoodBeginsAnew) {
    ASSERT_TRUE(start());
    const int id = user.userId();
    server.misbehave<proto::auth::loginByDevice>({.times = 2, .errorCode = -1});
    host->cutLines();
    loop.advance(20'000);
    EXPECT_EQ(user.userId(), id) << "it was only looking for it";
    const std::string key = AuthorizationManager::deviceKey();
    EXPECT_EQ(key, server.findPlayer(id)->deviceKey);
    EXPECT_THAT(screen.log, testing::Contains("fatal app_server_reconnect")) << "the player knows what it waits for";

    game.isStarted = false;
    server.misbehave<proto::auth::loginByDevice>({.times = 5, .errorCode = -1});
    host->cutLines();
    ASSERT_TRUE(until([&] { return isRunning(); })) << "the game must not go on with what belonged to the old one";
    EXPECT_NE(user.userId(), id);
    EXPECT_TRUE(GameCookie::getSet("formerDeviceKeys", GameCookie::SCOPE_AUTH).has(key)) << "nobody else knows it";
}

/// The line breaks while he still chooses his account, and he has chosen when the next session has only begun.
TEST_F(SessionTest, WhoSignsInBetweenTwoSessionsIsOnePlayer) {
    platform::installLocalServices();
    auto& signIn = dynamic_cast<platform::LocalGameSignInService&>(*platform::GameSignInService::current());
    signIn.mood = platform::StandIn::Mood::SILENT;
    services::AccountManager::getInstance().initialize();
    begin();
    loop.advance(1'000);
    server.misbehave<main::getDictionaries>({.delayMilliseconds = 500});
    server.misbehave<proto::auth::checkNick>({.delayMilliseconds = 1'000});
    host->cutLines();
    loop.settle();
    platform::ServiceEvent nobody(platform::GameSignInService::FAILED);
    signIn.dispatchEvent(nobody);
    ASSERT_TRUE(until([this] { return isRunning(); }));
    loop.advance(10'000);
    EXPECT_EQ(server.players().size(), 1u);
    services::AccountManager::destroyInstance();
}

TEST_F(SessionTest, OneWrongWordMakesNobodyOfTheStoresGamesANewPlayer) {
    platform::installLocalServices();
    auto& signIn = dynamic_cast<platform::LocalGameSignInService&>(*platform::GameSignInService::current());
    for (const char* account : {"g1", "g2", "g1", "g2"}) { // A family's tablet.
        server.misbehave<proto::auth::loginSocial>({.times = 2, .errorCode = -1});
        signIn.signedIn = {account, ""};
        services::AccountManager::getInstance().initialize();
        Core::destroy();
        ASSERT_TRUE(start());
        services::AccountManager::destroyInstance();
    }
    EXPECT_EQ(server.players().size(), 2u);
}

TEST_F(SessionTest, ANewAccountThatIsNotKnownAtOnceIsNotMadeAgain) {
    for (const int timesUnknown : {1, 4}) {
        Core::destroy();
        ASSERT_TRUE(start());
        const size_t players = server.players().size();
        Core::destroy();
        server.misbehave<proto::auth::loginByDevice>({.times = 5 + timesUnknown, .errorCode = -1});
        begin();
        loop.advance(60'000);
        EXPECT_TRUE(isRunning());
        EXPECT_EQ(server.players().size(), players + 1);
    }
}

/// Who is not logged in has four seconds there.
TEST_F(SessionTest, AForgottenPlayerBeginsAnewAlsoWhereLinesAreCutWhileHeWaits) {
    ASSERT_TRUE(start());
    const int id = user.userId();
    Core::destroy();
    server.misbehave<proto::auth::loginByDevice>({.times = 5, .errorCode = -1});
    begin();
    for (int i = 0; i < 10 && !isRunning(); ++i) {
        loop.advance(4'000);
        if (!isRunning())
            host->cutLines();
    }
    ASSERT_TRUE(until([this] { return isRunning(); }));
    EXPECT_NE(user.userId(), id);
}

TEST_F(SessionTest, NoCredentialIsInTheLogThatLeavesWithReports) {
    platform::installLocalServices();
    auto& log = corelib::LogKeeper::getInstance();
    log.init();
    services::NotificationManager::getInstance().initialize("sender");
    ASSERT_TRUE(start());
    std::string mergeKey;
    auto& authorization = AuthorizationManager::getInstance();
    authorization.requestGenerateMergeKey({listener.get(), [&](const std::string& key) { mergeKey = key; }});
    ASSERT_TRUE(until([&] { return !mergeKey.empty(); }));
    int answers = 0;
    const AuthorizationManager::CodeHandler count{listener.get(), [&](int) { ++answers; }};
    authorization.requestGetUserIdByMergeKey(mergeKey, count, count);
    host->cutLines(); // The login after it goes by the old session.
    ASSERT_TRUE(until([&] { return answers == 1; }));
    corelib::Logger::unregisterOutput(&log);

    const std::string all = log.currentSessionLog();
    EXPECT_THAT(all, testing::HasSubstr("SendPushToken"));
    EXPECT_THAT(all, testing::HasSubstr("LoginByDevice"));
    const std::string session = "session-" + std::to_string(user.userId());
    for (const std::string& secret : {server.findPlayer(user.userId())->deviceKey, mergeKey, session,
             services::NotificationManager::getInstance().pushToken()}) {
        ASSERT_FALSE(secret.empty());
        EXPECT_EQ(all.find(secret), std::string::npos) << secret;
    }
}

TEST_F(SessionTest, WhatTheServerTellsDuringTheStartIsNotLost) {
    server.on<main::getUserState>([](auto& call, const auto&, auto& answer) {
        answer.mutable_activity()->set_activity(proto::common::Activities::IDLING);
        main::BalanceChangedEvent balance;
        balance.add_new_balance(7);
        call.server.tell(call.player.id, balance);
        main::ContentUnlockedEvent unlocked;
        unlocked.add_content_ids(ContentLockConsts::NEWS);
        call.server.tell(call.player.id, unlocked);
    });
    ASSERT_TRUE(start());
    ASSERT_TRUE(until([&] { return user.resources().coins() == 7; }));
    EXPECT_EQ(user.resources().diamonds(), 0);
}

TEST_F(SessionTest, AQuestionThatIsNeverAnsweredBeginsTheStartAnew) {
    for (const auto& [moduleId, commandId] :
        {std::pair(MAIN, int(main::CommandIds::GET_START_USER_INFO)), {MAIN, main::CommandIds::GET_USER_STATE},
            {proto::items::ModId::MODULE_ID, proto::items::CommandIds::GET_USER_ITEMS_INFO}}) {
        SCOPED_TRACE(proto::Names::command(moduleId, commandId));
        server.misbehave(moduleId, commandId, {.times = 1, .isIgnored = true});
        begin();
        loop.advance(60'000);
        EXPECT_TRUE(isRunning());
        Core::destroy();
    }
}

TEST_F(SessionTest, ThePlayerIsKeptUpToDate) {
    platform::installLocalServices();
    ASSERT_TRUE(start());
    std::vector<std::string> log;
    auto& medals = MedalsManager::getInstance();
    for (const std::string_view type :
        {UserManager::RESOURCES_ADDED_BY_EVENT, UserManager::SKILLS_CHANGED, UserManager::USER_INFO_CHANGED})
        user.addEventListener(type, {listener.get(), [&log, type] { log.emplace_back(type); }});
    medals.addEventListener(MedalsManager::MEDAL_CHANGED, {listener.get(), [&log] { log.emplace_back("medal"); }});
    const auto tell = [&](const google::protobuf::Message& event) {
        server.tell(user.userId(), event);
        ASSERT_TRUE(until([&, count = log.size()] { return log.size() > count; })) << event.GetTypeName();
    };
    main::BalanceChangedEvent balance;
    balance.mutable_new_balance()->Add(1'000'000);
    tell(balance);
    main::SkillCacheChangedEvent skills;
    skills.mutable_skill_cache_info()->mutable_modifiers()->add_mods(5);
    skills.mutable_skill_cache_info()->set_strength(4);
    skills.mutable_skill_cache_info()->mutable_boost_modifiers();
    tell(skills);
    main::AppearanceChangedEvent appearance;
    appearance.set_avatar_id(2);
    tell(appearance);
    const int cult = user.cultId();
    appearance.set_avatar_id(999);
    tell(appearance);
    main::MedalStateChangedEvent medal;
    medal.set_medal_id(1);
    medal.set_achived(true);
    medal.set_rank_id(1);
    medal.set_reward_taken(false);
    tell(medal);

    EXPECT_EQ(user.resources().amount(1), 1'000'000);
    EXPECT_EQ(user.userLevel(), 4);
    EXPECT_EQ(user.getUserSkillValue(1), 5);
    EXPECT_EQ(user.getUserSkillValue(2), 0) << "the list is shorter";
    EXPECT_EQ(cult, dic.getAvatar(2)->cult_id());
    EXPECT_EQ(user.cultId(), cult) << "of an avatar that nobody knows";
    EXPECT_TRUE(medals.hasMedalRewardsIndicator().haveChanges());

    // Level 4 is a milestone, told once on a device.
    const auto& told = dynamic_cast<platform::StandIn&>(*platform::AttributionService::current()).calls;
    EXPECT_EQ(std::ranges::count(told, "level_3 {}"), 1);
    TriggersManager::getInstance().setTriggerValue(TriggerConsts::COMBAT_TOTAL_COUNT, 7);
    EXPECT_EQ(std::ranges::count(told, "level_3 {}"), 1);
    EXPECT_EQ(told.back(), "tutorial_completed {}");
}

TEST_F(SessionTest, AnalyticsKnowsOfEachManagerWhatItHasToSay) {
    ASSERT_TRUE(start());
    const auto properties = user.getFullUserPropertiesForLogging();
    for (const char* name :
        {"user_id", "experience", "days_in_game", "rating", "current_quests", "tuid", "rate_status"})
        EXPECT_TRUE(properties.find(name)) << name;
}

TEST_F(SessionTest, TheServerMayNotKnowForLongWhatThePlayerWasDoing) {
    int asked = 0;
    int lastUnsure = 10;
    server.on<main::getUserState>([&](auto&, const auto&, auto& answer) {
        using proto::common::Activities;
        answer.mutable_activity()->set_activity(++asked > lastUnsure ? Activities::IDLING : Activities::AMBIGUOUS);
    });
    platform::Timer frames;
    frames.startRepeating(10, {listener.get(), [] { display::FrameClock::game().advance(0.1); }});
    ASSERT_TRUE(start());
    EXPECT_EQ(asked, 11);

    asked = 0;
    lastUnsure = 11;
    std::vector<std::string> errors;
    platform::Guard::setReporter([&](const platform::EscapedError& error) { errors.push_back(error.message); });
    Core::destroy();
    begin();
    ASSERT_TRUE(until([&] { return !errors.empty(); }));
    EXPECT_THAT(errors, ElementsAre("USER_STUCK_IN_AMBIGOUS_STATE"));
    platform::Guard::setReporter(nullptr);
    EXPECT_TRUE(until([this] { return isRunning(); })) << "the start begins anew, and by now the server knows";
}

TEST_F(SessionTest, TwoAccountsBecomeOne) {
    ASSERT_TRUE(start());
    const int first = user.userId();
    std::string key;
    auto& authorization = AuthorizationManager::getInstance();
    authorization.requestGenerateMergeKey({listener.get(), [&](const std::string& made) { key = made; }});
    ASSERT_TRUE(until([&] { return !key.empty(); }));

    GameCookie::setValue("deviceKey", "", GameCookie::SCOPE_AUTH); // The other device.
    ASSERT_TRUE(startAgain());
    const int second = user.userId();
    int found = 0;
    int failed = 0;
    const AuthorizationManager::CodeHandler succeed{listener.get(), [&](int code) { found = code; }};
    const AuthorizationManager::CodeHandler fail{listener.get(), [&](int code) { failed = code; }};
    authorization.requestGetUserIdByMergeKey("wrong", succeed, fail);
    ASSERT_TRUE(until([&] { return failed == -1; }));
    EXPECT_THAT(screen.log, ElementsAre()) << "the page that asked tells the player";
    authorization.requestGetUserIdByMergeKey(key, succeed, fail);
    ASSERT_TRUE(until([&] { return found == first; }));
    authorization.requestMergeTwoAccounts(second, key, succeed, fail);
    ASSERT_TRUE(until([&] { return found == second; }));
    EXPECT_EQ(server.findPlayer(second)->announcements.back().typeId, 59);
}

TEST_F(SessionTest, WhateverThePlayerBecomesOnTheServerIsHeard) {
    ASSERT_TRUE(start());
    server.orders().at("player").second(R"({"balance": [7, 0], "contentLock": [8, 32]})");
    EXPECT_TRUE(until([&] { return isRunning() && user.resources().coins() == 7; }));
    EXPECT_TRUE(ContentLockManager::getInstance().isLocked(32));
    EXPECT_FALSE(ContentLockManager::getInstance().isLocked(25));
}

TEST_F(SessionTest, ANameIsChangedOnceForFree) {
    ASSERT_TRUE(start());
    EXPECT_FALSE(user.requestChangeUserInfo({.nick = user.nick()})) << "there is nothing to change";
    EXPECT_TRUE(user.canChangeNickForFree());
    int answers = 0;
    const UserManager::Handler count{listener.get(), [&] { ++answers; }};
    EXPECT_TRUE(user.requestChangeUserInfo({.nick = "Marigold"}, count));
    ASSERT_TRUE(until([&] { return answers == 1; }));
    EXPECT_EQ(user.nick(), "Marigold");
    EXPECT_FALSE(user.canChangeNickForFree());
}

TEST_F(SessionTest, NamesAreCheckedAlsoWhenTheLineBreaks) {
    ASSERT_TRUE(start());
    std::vector<std::string> answers;
    const auto check = [&](const std::string& nick) {
        AuthorizationManager::getInstance().requestCheckNick(nick,
            {listener.get(), [&](const std::string& free) { answers.push_back(free + " is free"); }},
            listener->whileAlive([&](const std::string& refused, int code, const std::vector<std::string>& suggested) {
                answers.push_back(refused + " " + std::to_string(code) + (suggested.empty() ? "" : ", but"));
            }));
    };
    check("Marigold");
    host->cutLines();
    ASSERT_TRUE(until([&] { return answers.size() == 1; }));
    check(user.nick());
    check("x");
    ASSERT_TRUE(until([&] { return answers.size() == 3; }));
    EXPECT_THAT(answers, ElementsAre("Marigold is free", user.nick() + " -1, but", "x -2, but"));
}

TEST_F(SessionTest, EachRefusalIsToldInItsOwnWay) {
    ASSERT_TRUE(start());
    const std::pair<int, std::string> cases[] = {
        {-401, "server stops"},
        {-202, "not enough 2"},
        {-2, "error RequestError: NicknameAlreadyExists at ChangeUserInfo"},
        {-300, "error RequestError: unknown at ChangeUserInfo"},
    };
    for (const auto& [code, seen] : cases) {
        server.misbehave<proto::services::changeUserInfo>({.errorCode = code});
        screen.log.clear();
        int failures = 0;
        user.requestChangeUserInfo({.nick = "Marigold"}, {}, {listener.get(), [&] { ++failures; }});
        ASSERT_TRUE(until([&] { return failures == 1; })) << code;
        EXPECT_THAT(screen.log, ElementsAre(seen));
        EXPECT_NE(user.nick(), "Marigold");
    }
}

TEST_F(SessionTest, WhoCannotPayIsToldWhatIsMissing) {
    ASSERT_TRUE(start());
    EXPECT_TRUE(user.checkResourcesAndShowWindow(user.resources()));
    auto price = user.resources();
    price.setAmount(2, price.diamonds() + 1);
    EXPECT_FALSE(user.checkResourcesAndShowWindow(price));
    EXPECT_THAT(screen.log, ElementsAre("not enough 2"));
}

TEST_F(SessionTest, newTextsForOthersLeaveHimHisLanguage) {
    ASSERT_TRUE(start());
    dic.chooseLocale("ru");
    ASSERT_TRUE(until([&] { return dic.getText("button.back") == "Назад"; }));
    main::ReloadEvent event; // The English texts have changed.
    auto& file = *event.add_dicts();
    file.set_title("English");
    file.set_lang_code("en");
    file.set_file_name("dictionary_en.bin");
    file.set_icon("flag_en");
    server.tellAll(event);
    loop.advance(10'000);
    EXPECT_EQ(dic.getCurrentLangCode(), "ru");
    EXPECT_EQ(dic.getText("button.back"), "Назад");
    dic.chooseLocale("en");
    dic.chooseLocale("ru");
    EXPECT_TRUE(until([&] { return dic.getText("button.back") == "Назад"; })) << "he can go back to it";
}

} // namespace
