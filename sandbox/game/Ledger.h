#pragma once

#include "sandbox/game/Player.h"

#include <google/protobuf/repeated_field.h>

#include <set>

namespace proto::common {
class Restriction;
class Reward;
} // namespace proto::common
namespace proto::main::dictionaryData {
class ItemArtikul;
}

namespace sandbox::game {

class GameServer;

/// Changes what a player has. When it ends, the player is told all that has become different: goods come by events,
/// never by an answer.
class Ledger {
public:
    using Rewards = google::protobuf::RepeatedPtrField<proto::common::Reward>;

    Ledger(GameServer& server, Player& player) : _server(server), _player(player) {}
    ~Ledger();
    Ledger(const Ledger&) = delete;

    void give(const Rewards& rewards);
    void give(const Gift& gift);
    using Amounts = google::protobuf::RepeatedField<int32_t>;
    /// Answers 0, or the code that says what is lacking: then nothing is taken.
    int charge(const Amounts& price);
    void giveItem(int artikulId, int count = 1);
    void giveFreeSpins(int count);
    /// Seconds more of something that lasts for a time.
    void subscribe(int itemId, int seconds);
    void takeItem(int itemId);
    void learnSpell(int spellId, int level);
    void raiseSkills(const Amounts& skills);
    /// A look of an avatar. False when he has it, or there is none.
    bool openSkin(int cultId, int gender);
    void takeTimerChest(int chestId);
    /// False when there is none to take.
    bool takeMedalReward(int medalId);
    int trigger(int id) const;
    void setTrigger(int id, int value);
    void addToTrigger(int id, int amount) { setTrigger(id, trigger(id) + amount); }
    using Restrictions = google::protobuf::RepeatedPtrField<proto::common::Restriction>;
    bool areMet(const Restrictions& restrictions) const;

private:
    using Artikul = proto::main::dictionaryData::ItemArtikul;

    void changeRating(int points);
    void giveResource(int id, int amount);
    void giveTimerChest(int artikulId);
    void advanceTimerChest(int minutes);
    int newItemId() const;
    int copiesOfWhole(int artikulId) const;
    void givePet(const Artikul& artikul, int count);
    void learnCard(const Artikul& artikul);
    void reachLevels();
    void openContent();
    void earnMedals();
    void earnSkins();
    void completeQuests();
    void tellItems();

    GameServer& _server;
    Player& _player;
    bool _isBalanceChanged = false;
    bool _isRatingChanged = false;
    bool _areSkillsChanged = false;
    bool _areFreeSpinsChanged = false;
    std::map<int, int> _newSubscriptions; ///< Seconds more, by item.
    std::set<int> _changedTriggers;
    std::set<int> _learnedSpells;
    std::set<int> _newSkins; ///< By the avatar's number.
    std::set<int> _openedContent;
    std::set<int> _changedMedals;
    std::set<int> _completedQuests;
    std::set<int> _changedItems;
    std::set<int> _takenItems;
    std::set<int> _newTimerChests;
    std::set<int> _advancedTimerChests;
    std::set<int> _takenTimerChests;
};

} // namespace sandbox::game
