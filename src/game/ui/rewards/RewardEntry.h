#pragma once

#include "game/data/RewardList.h"
#include "game/ui/cards/Card3D.h"

#include <map>
#include <string>

namespace game::ui {

/// One thing out of a list of rewards, and all that the game ever shows of it. A new kind of reward is one more class
/// in the .cpp, and its line in `readAll()`.
class RewardEntry {
public:
    using ViewPtr = std::shared_ptr<toolkit::SmartDisplayObjectContainer>;
    using List = std::vector<std::shared_ptr<const RewardEntry>>;

    virtual ~RewardEntry() = default;

    /// Kind by kind, the best first. What the dictionary does not know is left out.
    static List read(const data::RewardList& rewards);
    /// What comes out as cards, each artikul as one with its number. With the player's quantities by artikul, cards
    /// begin at what he had before; the reward is then added there, since the next one begins where this one ended.
    static List readCards(const data::RewardList& rewards, std::map<int, int>* quantities);

    /// Its kind, for a caption.
    virtual std::string name() const = 0;
    virtual std::string takenText() const = 0;
    /// Small, for rows and grids.
    virtual ViewPtr createItemView() const = 0;

    virtual bool hasCard() const { return true; }
    virtual ViewPtr createCard() const { return nullptr; }
    virtual std::shared_ptr<Card3D> createCard3D() const { return nullptr; }
    /// Takes the place of the card when the player has no use for it and got something else instead.
    virtual ViewPtr createRefundCard() const { return nullptr; }

    // What is said beside the card.
    virtual std::string title() const { return name(); }
    /// 0: nothing is said of how many.
    virtual int amount() const { return 1; }
    virtual std::string description() const { return {}; }
    /// 0: it has none.
    virtual int qualityId() const { return 0; }
    /// What the player's balance gets by it; 0: nothing.
    virtual int resourceId() const { return 0; }
    /// The player never had such a one.
    virtual bool isNewCard() const { return false; }
};

} // namespace game::ui
