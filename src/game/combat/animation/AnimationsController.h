#pragma once

#include "display/FrameClock.h"
#include "game/combat/animation/AnimationData.h"
#include "game/combat/animation/CombatPoints.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

#include <deque>
#include <map>
#include <variant>

namespace game::combat {

class CombatAnimation;
class LoopedEffectAnimation;

/// Plays all short animations of a duel above its field: spells, effects, signs such as "five in a row", and what
/// stands by a player as long as an effect lasts.
///
/// There are three queues, for the field and for each player. Each plays one item after the other and waits for no
/// other queue. Lives as long as the game of one combat view; disposed, it takes all that it shows with it, and nobody
/// is called any more.
class AnimationsController : public platform::EventDispatcher {
public:
    /// A player takes the pose of casting: data is true for the left one.
    static constexpr std::string_view EVENT_SPELL_ANIMATION_BEGIN = "spellBegin";
    // The animation of an effect that goes on has begun, and then has shown its essence. Data: `LongEffectAnimation`.
    static constexpr std::string_view LONG_EFFECT_ANIMATION_BEGIN = "effectBegin";
    static constexpr std::string_view LONG_EFFECT_ANIMATION_END = "effectEnd";
    struct LongEffectAnimation {
        bool forLeftPlayer;
        int longEffectId;
    };
    /// An item is over and none waits.
    static constexpr std::string_view COMPLETE = "complete";

    void init(std::shared_ptr<toolkit::SmartDisplayObjectContainer> animationsContainer);

    void showSpell(std::shared_ptr<AnimationSpellData> spellData);
    void showEffect(std::shared_ptr<AnimationEffectData> effectData);
    /// Actions are those of `CombatActionManager`.
    void showActionOnField(const std::string& action);
    void showActionsOnPlayer(const std::string& action, bool onLeftPlayer);
    // For signs that last: it goes, also when its turn has not come yet.
    void hideActionOnField(const std::string& action);
    void hideActionOnPlayer(const std::string& action, bool onLeftPlayer);

    // What lasts is shown beside the queues, once for each id and player.
    void addLongEffect(int effectId, bool onLeftPlayer);
    void removeLongEffect(int effectId, bool onLeftPlayer);
    /// The side is the caster's.
    void addDelayedSpell(int spellId, int delayedSpellId, bool onLeftPlayer);
    void removeDelayedSpell(int delayedSpellId, bool onLeftPlayer);

    /// Marks all named points, once, if the developer asked for it.
    void debugPoints();

protected:
    AnimationsController() = default;
    void destroy() override;

private:
    /// An action's name, or what else is to be shown.
    using Item = std::variant<std::string, std::shared_ptr<AnimationSpellData>, std::shared_ptr<AnimationEffectData>>;

    struct Queue {
        const char* name;
        const char* actionPoint; ///< Where signs appear, and from where changes come.
        const char* figurePoint; ///< Where spells and effects are played.
        bool isAlignedLeft;
        std::deque<Item> waiting;
        std::optional<Item> current;
        int playedItems = 0; ///< Numbers the current one: what an earlier one still tells counts no more.
        display::Scheduled patience{};
    };

    void add(Queue& queue, Item item);
    Queue& playerQueue(bool isLeft) { return isLeft ? _onLeftPlayer : _onRightPlayer; }
    void hideAction(Queue& queue, const std::string& action);
    void checkQueues();
    void play(Queue& queue);
    void playAction(Queue& queue, const std::string& action);
    void playSpell(Queue& queue, AnimationSpellData& data);
    void playEffect(Queue& queue, AnimationEffectData& data);
    /// Without an animation the item is over at once.
    void showAndWait(Queue& queue, const std::shared_ptr<CombatAnimation>& animation, display::Point point);
    void complete(Queue& queue, int itemNumber);
    void logQueues() const;

    using LoopedAnimations = std::map<int, std::shared_ptr<LoopedEffectAnimation>>;
    void showLooped(
        LoopedAnimations& animations, int id, std::shared_ptr<LoopedEffectAnimation> animation, bool onLeftPlayer);
    static void endLooped(LoopedAnimations& animations, int id);
    bool executeCommand(const std::vector<std::string>& words);

    std::shared_ptr<toolkit::SmartDisplayObjectContainer> _animationsContainer;
    Queue _onField{"onField", CombatPoints::FIELD, CombatPoints::FIELD, true, {}, {}};
    Queue _onLeftPlayer{
        "onLeftPlayer", CombatPoints::LEFT_PLAYER_CENTER, CombatPoints::LEFT_PLAYER_BOTTOM, true, {}, {}};
    Queue _onRightPlayer{
        "onRightPlayer", CombatPoints::RIGHT_PLAYER_CENTER, CombatPoints::RIGHT_PLAYER_BOTTOM, false, {}, {}};
    bool _isChecking = false;
    bool _areDebugPointsShown = false;

    // By the id of the modifying effect, and of the delayed spell.
    LoopedAnimations _longEffectsOnLeft;
    LoopedAnimations _longEffectsOnRight;
    LoopedAnimations _delayedSpellsOnLeft;
    LoopedAnimations _delayedSpellsOnRight;
};

} // namespace game::combat
