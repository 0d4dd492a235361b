#include "game/combat/model/Combat.h"

#include "game/audio/MusicManager.h"
#include "game/combat/model/CombatServerEventProcessor.h"
#include "game/combat/model/CombatUserData.h"
#include "game/dictionary/Texts.h"
#include "game/managers/TriggersManager.h"
#include "game/managers/UserManager.h"
#include "platform/Random.h"
#include "toolkit/popup/PopupOrganizer.h"
#include "toolkit/utils/TimeController.h"

namespace game::combat {

using corelib::CountdownData;
using managers::TriggerConsts;
using managers::TriggersManager;
using managers::UserManager;

namespace {

std::shared_ptr<Combat>& current() {
    static std::shared_ptr<Combat> instance;
    return instance;
}

/// Late news of a search change nothing once its duel has begun.
bool canSearchMoveTo(CombatState::Id next) {
    const auto now = Combat::getState().currentStateId();
    return now != next && now < CombatState::GAME;
}

void playMusic(const char* playlist) {
    audio::MusicManager::getInstance().stopMusic();
    audio::MusicManager::getInstance().playPlaylist(playlist);
}

} // namespace

// --- The one combat ---

CombatState& Combat::getState() {
    static const auto instance = platform::create<CombatState>();
    return *instance;
}

std::shared_ptr<Combat> Combat::getCurrent() {
    if (!current()) {
        current() = platform::create<Combat>();
        getState().setCurrentState(CombatState::OUT);
    }
    return current();
}

bool Combat::hasCurrent() {
    return current() != nullptr;
}

void Combat::destroyCurrent() {
    if (const auto combat = std::exchange(current(), nullptr))
        combat->dispose();
    getState().setCurrentState(CombatState::OUT);
}

std::shared_ptr<Combat> Combat::beginRequest() {
    if (const auto former = std::exchange(current(), platform::create<Combat>()))
        former->dispose();
    current()->moveToRequestState();
    return current();
}

void Combat::initInstance() {
    _controller = platform::create<CombatController>();
}

void Combat::destroy() {
    _controller->dispose();
    if (_server)
        _server->dispose();
    if (_model)
        _model->dispose();
}

// --- Moves ---

void Combat::moveToIdleState() {
    if (getState().currentStateId() != CombatState::OUT && canSearchMoveTo(CombatState::IDLE))
        getState().setCurrentState(CombatState::IDLE);
}

void Combat::moveToRequestState() {
    if (getState().currentStateId() != CombatState::REQUEST)
        getState().setCurrentState(CombatState::REQUEST);
}

void Combat::moveToMatchingState(CountdownData countdown) {
    if (!canSearchMoveTo(CombatState::MATCHING))
        return;
    getState().setCurrentState(CombatState::MATCHING, CombatState::Waiting{countdown});
    playMusic("matcher_wait");
}

void Combat::moveToPreparingState(CountdownData countdown, const CombatUserData& opponent) {
    if (!canSearchMoveTo(CombatState::PREPARING))
        return;
    getState().setCurrentState(
        CombatState::PREPARING, CombatState::Waiting{countdown, std::make_shared<const CombatUserData>(opponent)});
    playMusic("matcher_enemyfound");
}

bool Combat::moveToGameState(const proto::combat::GameInfo& gameInfo) {
    if (isInGame()) {
        _controller->takeOver(gameInfo);
        return true;
    }
    const auto model = CombatGameModel::createIfSound(gameInfo);
    if (!model)
        return false;
    _model = model; // Those who hear of the state find it.
    getState().setCurrentState(CombatState::GAME);
    toolkit::PopupOrganizer::closeAll();
    audio::MusicManager::getInstance().playPlaylist("combat");
    markPayingUsers();
    _server = platform::create<CombatServerEventProcessor>(_controller, _model);
    _controller->startGame(_model, gameInfo);
    return true;
}

void Combat::moveToResultState() {
    if (getState().currentStateId() == CombatState::RESULT)
        return;
    getState().setCurrentState(CombatState::RESULT);
    toolkit::TimeController::checkCompletedCountdown();
}

void Combat::markPayingUsers() {
    auto& players = _model->lazyPlayers();
    auto& triggers = TriggersManager::getInstance();
    players.leftPlayer().setPayingUser(triggers.getTriggerValue(TriggerConsts::MONEY_SPENT) > 0);

    LazyPlayerModel& opponent = players.rightPlayer();
    if (!UserManager::isUserHuman(opponent.userId())) {
        opponent.setPayingUser(platform::Random::real() < getParameterNumber("misc.bot.use_vip_ui.chance"));
        return;
    }
    triggers.requestGetTriggerValuesForUser(
        opponent.userId(), opponent.whileAlive([&opponent](const TriggersManager::Values& values) {
            const auto spent = values.find(TriggerConsts::MONEY_SPENT);
            opponent.setPayingUser(spent != values.end() && spent->second > 0);
        }));
}

} // namespace game::combat
