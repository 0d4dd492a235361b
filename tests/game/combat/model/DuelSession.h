#pragma once

#include "game/combat/model/Combat.h"
#include "game/combat/model/CombatManager.h"
#include "game/navigation/ScreenManager.h"
#include "tests/game/managers/GameSession.h"

namespace tests {

using namespace game::combat;
using Log = std::vector<std::string>;

/// A picture that only writes down what it is asked to show. Steps wait until the test says that they were seen.
class PictureLog : public platform::Object, public ICombatView {
public:
    Log log;
    std::vector<PlaybackStep> steps;
    std::vector<PlaybackStep> popSteps;
    FieldModel settledField;
    bool areActionsAllowed = false;
    int secondsLeft = 0; ///< When the phase came.
    /// What the test wants to go wrong in whatever is shown next.
    std::function<void()> mishap;

    /// What was written since the last look.
    Log take() { return std::exchange(log, {}); }
    /// The user has seen what is shown now.
    void completeStep();
    /// And all that comes after it.
    void completeAll();

    void reactToPhase(bool isLeftPlayerTurn, int phaseId) override;
    void clearExcitation() override { write("clear marks"); }
    void showEmotion(bool, int emotionId) override { write("emotion " + std::to_string(emotionId)); }
    void applyPhase(const PhaseData& phase) override;
    void setActionsAllowed(bool areAllowed) override;
    void showCombatStart(int turnOwnerUserId, PlaybackStep step) override;
    void showOpponentSwap(Position moved, Position other) override;
    void showFieldChanges(int actorUserId, std::shared_ptr<const proto::combat::FieldChanges> changes,
        std::vector<PlaybackStep> pops, PlaybackStep step) override;
    void showSpell(int actorUserId, const proto::combat::SpellKey& spellKey, PlaybackStep step) override;
    void showEffectApplied(int actorUserId, std::shared_ptr<const proto::combat::EffectApplied> effect,
        bool bySpellCast, std::optional<Position> position, PlaybackStep step) override;
    void showTriggeredEffect(std::shared_ptr<const proto::combat::TriggeredEffect> effect) override;
    void showDelayedSpell(int actorUserId, int spellId, int delayedSpellId) override;
    void hideDelayedSpell(int actorUserId, int delayedSpellId) override;
    void showCombatMessage(std::shared_ptr<const CombatMessageData> message) override;
    void endGame(bool isOpponentDead, PlaybackStep step) override;
    void skipPlayback() override;
    void settleField(const FieldModel& field) override { settledField = field; }

protected:
    PictureLog() = default;
    void destroy() override { skipPlayback(); }

private:
    void write(const std::string& line);
    void write(const std::string& line, PlaybackStep step);
};

/// A session in which the test plays the server of a duel. The user is ME, the opponent HIM.
class DuelSession : public GameSession {
protected:
    static constexpr int HIM = 101;
    int me = 0;
    std::shared_ptr<PictureLog> picture = platform::create<PictureLog>();
    /// What it hears ends with the test.
    std::shared_ptr<platform::EventDispatcher> listener = platform::create<platform::EventDispatcher>();

    DuelSession();
    ~DuelSession() override;
    void SetUp() override;

    /// A duel that has begun already, or one in which both have just come.
    proto::combat::GameInfo gameInfo(bool isUnderWay = true) const;
    void enterGame(const proto::combat::GameInfo& info);

    /// The line breaks; what is told meanwhile comes when it stands again.
    void goAway();
    void comeBack(int seconds);

    void tell(int eventId, const google::protobuf::Message* event = nullptr);
    void tellReady();
    void tellPhase(int phaseId, int ownerId, const std::function<void(proto::combat::CombatPhaseEvent&)>& more = {});
    /// The server's events of one whole turn: a swap of the two, and stones that pop for three points of health.
    void tellTurn(int actorId, Position moved, Position other);
    void tellGameOver(bool isWon, int combatType = proto::combat::gameOverEvent::CombatType::PVP_ARENA_COMBAT);

    static proto::combat::PlayerChanges change(int userId, int skillId, int delta);
    int shownSkill(int userId, int skillId) const;
    int knownSkill(int userId, int skillId) const;
    /// The next frames come and go.
    void passTime(double seconds);

    /// Screens open and close at once and leave their names.
    class Screens : public game::navigation::IScreensContainer, public game::navigation::IScreenFactory {
    public:
        void showScreen(std::shared_ptr<game::navigation::IScreen> screen) override;
        void hideScreen(platform::Callback<void()> completeHandler) override;
        void hideScreenImmediate() override { _shown = nullptr; }
        void setTitleText(const std::string&) override {}
        void setBackButtonVisible(bool) override {}
        bool canCreate(const std::string& name, const game::navigation::BaseScreenParams*) const override;
        std::shared_ptr<game::navigation::IScreen> create(const std::string& name) override;

    private:
        class Screen;
        std::shared_ptr<game::navigation::IScreen> _shown;
    };
    Screens screens;
    static std::string shownScreen() { return game::navigation::ScreenManager::getInstance().currentScreenName(); }

private:
    int _turnNumber = 1;
    int _turnOwnerId = 0;
    int _eventsTold = 0;
    int _eventsHeard = 0;
    bool _isAway = false;
};

} // namespace tests
