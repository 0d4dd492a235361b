#include "tests/game/combat/model/DuelSession.h"

#include "display/FrameClock.h"
#include "game/managers/UserManager.h"

namespace tests {

using game::core::Core;
using game::navigation::ScreenManager;
using google::protobuf::Message;
using proto::combat::EventIds;

namespace {

constexpr int MODULE = proto::combat::ModId::MODULE_ID;

std::string who(int userId) {
    return userId == game::managers::UserManager::getInstance().userId() ? "me" : "him";
}

void set(proto::combat::Position& message, Position place) {
    message.set_x(place.x);
    message.set_y(place.y);
}

} // namespace

// --- The picture ---

void PictureLog::write(const std::string& line) {
    log.push_back(line);
    if (const auto now = std::exchange(mishap, nullptr))
        now();
}

void PictureLog::write(const std::string& line, PlaybackStep step) {
    steps.push_back(std::move(step));
    write(line);
}

void PictureLog::completeStep() {
    ASSERT_FALSE(steps.empty());
    const auto step = steps.front();
    steps.erase(steps.begin());
    step.complete();
}

void PictureLog::completeAll() {
    for (const auto& pop : std::exchange(popSteps, {}))
        pop.complete();
    while (!steps.empty())
        completeStep();
}

void PictureLog::reactToPhase(bool isLeftPlayerTurn, int phaseId) {
    if (!isLeftPlayerTurn || phaseId != proto::combat::CombatPhase::CPH_USER_ACTION)
        areActionsAllowed = false;
}

void PictureLog::applyPhase(const PhaseData& phase) {
    secondsLeft = phase.timeData.countdown();
    static constexpr const char* NAMES[] = {"none", "start", "action", "end"};
    const bool isKnown = size_t(phase.phaseId) < std::size(NAMES);
    write(std::string("phase ") + (isKnown ? NAMES[phase.phaseId] : "unknown") +
          (phase.isLeftPlayerTurn ? " me" : " him"));
}

void PictureLog::setActionsAllowed(bool areAllowed) {
    areActionsAllowed = areAllowed;
}

void PictureLog::showCombatStart(int turnOwnerUserId, PlaybackStep step) {
    write("coin " + who(turnOwnerUserId), std::move(step));
}

void PictureLog::showOpponentSwap(Position moved, Position other) {
    write("swap " + moved.toString() + other.toString());
}

void PictureLog::showFieldChanges(int actorUserId, std::shared_ptr<const proto::combat::FieldChanges> changes,
    std::vector<PlaybackStep> pops, PlaybackStep step) {
    std::ranges::move(pops, std::back_inserter(popSteps));
    write("field " + who(actorUserId) + " " + std::to_string(changes->actions_size()), std::move(step));
}

void PictureLog::showSpell(int actorUserId, const proto::combat::SpellKey& spellKey, PlaybackStep step) {
    write("spell " + who(actorUserId) + " " + std::to_string(spellKey.spell_id()), std::move(step));
}

void PictureLog::showEffectApplied(int actorUserId, std::shared_ptr<const proto::combat::EffectApplied> effect,
    bool bySpellCast, std::optional<Position> position, PlaybackStep step) {
    write("effect " + who(actorUserId) + " " + std::to_string(effect->effect_id()) + (bySpellCast ? " cast" : "") +
              (position ? " " + position->toString() : ""),
        std::move(step));
}

void PictureLog::showTriggeredEffect(std::shared_ptr<const proto::combat::TriggeredEffect> effect) {
    write("triggered " + who(int(effect->user_id())) + " " + std::to_string(effect->effect_id()));
}

void PictureLog::showDelayedSpell(int actorUserId, int spellId, int delayedSpellId) {
    write("delayed " + who(actorUserId) + " " + std::to_string(spellId) + " as " + std::to_string(delayedSpellId));
}

void PictureLog::hideDelayedSpell(int actorUserId, int delayedSpellId) {
    write("struck " + who(actorUserId) + " " + std::to_string(delayedSpellId));
}

void PictureLog::showCombatMessage(std::shared_ptr<const CombatMessageData> message) {
    write(std::string("says ") + (message->actorIsLeftPlayer ? "me " : "him ") + message->target);
}

void PictureLog::endGame(bool isOpponentDead, PlaybackStep step) {
    write(isOpponentDead ? "he falls" : "I fall", std::move(step));
}

void PictureLog::skipPlayback() {
    // Who waits for them goes on, perhaps with more to show.
    std::exchange(popSteps, {});
    std::exchange(steps, {});
}

// --- Screens ---

class DuelSession::Screens::Screen : public game::navigation::IScreen {
public:
    explicit Screen(std::string name) : _name(std::move(name)) {}
    const std::string& screenName() const override { return _name; }
    void applyParams(std::shared_ptr<game::navigation::BaseScreenParams> params) override {
        _params = std::move(params);
    }
    platform::Callback<void()> takeCloseCallback() override { return {}; }
    void disposeScreen() override {}
    void callOpenCallback() {
        if (const auto params = _params)
            params->openCallback();
    }

private:
    std::string _name;
    std::shared_ptr<game::navigation::BaseScreenParams> _params;
};

void DuelSession::Screens::showScreen(std::shared_ptr<game::navigation::IScreen> screen) {
    _shown = screen;
    if (screen) // Later, as if it had to come into sight.
        platform::Loop::current().post([screen] { std::static_pointer_cast<Screen>(screen)->callOpenCallback(); });
}

void DuelSession::Screens::hideScreen(platform::Callback<void()> completeHandler) {
    _shown = nullptr;
    completeHandler();
}

bool DuelSession::Screens::canCreate(const std::string&, const game::navigation::BaseScreenParams*) const {
    return true;
}

std::shared_ptr<game::navigation::IScreen> DuelSession::Screens::create(const std::string& name) {
    return std::make_shared<Screen>(name);
}

// --- The session ---

DuelSession::DuelSession() : GameSession(true) {
    ScreenManager::getInstance().setScreensContainer(&screens);
    ScreenManager::getInstance().setScreenFactory(&screens);
}

DuelSession::~DuelSession() {
    CombatManager::getInstance().deinit();
    Combat::destroyCurrent();
    Core::deinit("end of the test");
    ScreenManager::getInstance().setScreensContainer(nullptr);
}

void DuelSession::SetUp() {
    ASSERT_TRUE(start());
    me = _turnOwnerId = game::managers::UserManager::getInstance().userId();
    CombatManager::getInstance().init();
    Core::connection().addModuleAllEventsHandler(MODULE, {listener.get(), [this] { ++_eventsHeard; }});
    ScreenManager::getInstance().openScreenByName("main");
}

proto::combat::GameInfo DuelSession::gameInfo(bool isUnderWay) const {
    proto::combat::GameInfo info;
    for (const int userId : {HIM, me}) {
        auto& player = *info.add_players();
        player.set_user_id(userId);
        player.set_state(isUnderWay);
        player.mutable_user_skills()->Resize(21, 10);
    }
    for (int y = 0; y < FieldModel::NUM_LINES; ++y) {
        auto& row = *info.mutable_field()->add_rows();
        for (int x = 0; x < FieldModel::NUM_COLUMNS; ++x)
            row.add_cells()->set_cell_id(1 + (x + 2 * y) % 5);
    }
    info.set_current_user_id(me);
    info.set_current_phase(isUnderWay ? proto::combat::CombatPhase::CPH_USER_ACTION : 0);
    info.set_turn_backtimer(30'000);
    info.set_turn_number(1);
    return info;
}

void DuelSession::enterGame(const proto::combat::GameInfo& info) {
    const auto combat = Combat::getCurrent();
    combat->setView(picture);
    ASSERT_TRUE(combat->moveToGameState(info));
}

void DuelSession::goAway() {
    host->cutLines();
    _isAway = true;
}

void DuelSession::comeBack(int seconds) {
    clock->advance(seconds * 1000);
    _isAway = false;
    ASSERT_TRUE(until([this] { return _eventsHeard == _eventsTold; }));
}

void DuelSession::tell(int eventId, const Message* event) {
    server.tell(me, MODULE, eventId, event);
    ++_eventsTold;
    ASSERT_TRUE(_isAway || until([this] { return _eventsHeard == _eventsTold; }));
}

void DuelSession::tellReady() {
    proto::combat::PlayersAreReadyEvent event;
    event.set_turn_owner_user_id(me);
    tell(EventIds::PLAYERS_ARE_READY, &event);
}

void DuelSession::tellPhase(
    int phaseId, int ownerId, const std::function<void(proto::combat::CombatPhaseEvent&)>& more) {
    proto::combat::CombatPhaseEvent event;
    event.set_combat_phase_id(unsigned(phaseId));
    event.set_turn_owner_user_id(ownerId);
    event.set_next_turn_backtimer(30'000);
    if (std::exchange(_turnOwnerId, ownerId) != ownerId)
        ++_turnNumber;
    event.set_turn_number(_turnNumber);
    if (more)
        more(event);
    tell(EventIds::COMBAT_PHASE, &event);
}

void DuelSession::tellTurn(int actorId, Position moved, Position other) {
    proto::combat::TurnDoneEvent event;
    event.set_actor_user_id(actorId);
    set(*event.mutable_pos1(), moved);
    set(*event.mutable_pos2(), other);
    auto& popped = *event.mutable_field_changes()->add_actions()->mutable_cells_popped();
    auto& added = *event.mutable_field_changes()->add_actions()->mutable_cells_added();
    for (int x = 0; x < 3; ++x) {
        set(*popped.add_positions(), {x, 0});
        auto& cell = *added.add_cells();
        set(*cell.mutable_pos(), {x, 5});
        cell.mutable_cell()->set_cell_id(1);
    }
    *popped.add_player_changes() = change(actorId, CombatSkills::HEALTH, 3);
    tell(EventIds::TURN_DONE, &event);
}

void DuelSession::tellGameOver(bool isWon, int combatType) {
    proto::combat::GameOverEvent event;
    event.set_won(isWon);
    event.set_combat_type(combatType);
    tell(EventIds::GAME_OVER, &event);
}

proto::combat::PlayerChanges DuelSession::change(int userId, int skillId, int delta) {
    proto::combat::PlayerChanges changes;
    changes.set_user_id(userId);
    changes.mutable_delta_skills()->Resize(skillId, 0);
    changes.mutable_delta_skills()->Set(skillId - 1, delta);
    return changes;
}

int DuelSession::shownSkill(int userId, int skillId) const {
    return Combat::getCurrent()->model()->lazyPlayers().getPlayerByUserId(userId)->getUserSkillValue(skillId);
}

int DuelSession::knownSkill(int userId, int skillId) const {
    return Combat::getCurrent()->model()->instantPlayers().getPlayerByUserId(userId)->getUserSkillValue(skillId);
}

void DuelSession::passTime(double seconds) {
    for (double passed = 0; passed < seconds; passed += 0.05)
        display::FrameClock::game().advance(0.05);
}

} // namespace tests
