#pragma once

#include "sandbox/game/DirectClient.h"

#include <array>
#include <set>

namespace proto::main::dictionaryData {
class ItemArtikul;
}

namespace sandbox::game {

/// One in the arena, and the numbers that both have shown there.
struct DuelOfRegular {
    bool isWon = false;
    bool isAgainstGuardian = false;
    std::array<int, 2> skills{}; ///< Attack, healing and will on average: his, the opponent's.
    std::array<int, 2> health{};
};

/// What somebody has at the end of an evening.
struct Evening {
    std::vector<DuelOfRegular> duels{};
    int level = 0;
    int rating = 0;
    int places = 0; ///< Won in the campaign.
    std::string league{};
    std::vector<int> cards = std::vector<int>(4); ///< By level.
    int avatars = 0;
    int runes = 0;
    int pets = 0;
    std::vector<int> balance{};
    int chests = 0;                ///< Opened this evening.
    int idleChests = 0;            ///< Of them, without a card, a rune or a pet that he can use.
    std::vector<int> jackpots{};   ///< How much each of them was.
    std::set<std::string> news{};  ///< What he has for the first time.
    std::set<std::string> wants{}; ///< What he would have bought.
};

/// A new player who comes back each evening, fights so many duels, takes whatever he has earned, and spends sensibly:
/// first on the avatar that he plays, then on what may bring another one.
class Regular {
public:
    /// Who pays takes premium each week, and diamonds at the beginning. Who gambles turns all his diamonds into spins.
    enum class Habit { SAVING, PAYING, GAMBLING };

    Regular(GameServer& server, platform::Loop& loop, int duels, Habit habit);

    Evening spendEvening();

private:
    using Artikul = proto::main::dictionaryData::ItemArtikul;

    Player& player() { return *_server.findPlayer(_id); }
    int amount(int resourceId);
    std::shared_ptr<const Artikul> artikulOf(const Item& item) const;
    bool canPay(const google::protobuf::RepeatedField<int32_t>& price);

    void pay();
    void learn();
    void travel();
    template <class Search>
    bool fight(int id = 0);
    DuelOfRegular look() const;
    void collect();
    void openChests(bool isLeaving);
    /// False when there is no such chest.
    template <class Command>
    bool open(int chestId);
    bool spin();
    void spend();
    void upgradeCards();
    void improveRunes();
    void keepPet();
    void fillBelt();
    void shop();
    void chooseAvatar();
    /// Of all cards of the avatar; 0 when one is lacking.
    int strengthOf(int cultId);
    void noteNews();

    GameServer& _server;
    platform::Loop& _loop;
    int _duels;
    Habit _habit;
    int _id;
    std::unique_ptr<DirectClient> _client;
    int _days = 0;
    int _payments = 0;
    int _spins = 0;               ///< Paid ones, this evening.
    int _saving = 0;              ///< Coins for the next upgrade.
    std::set<std::string> _known; ///< What he has had before.
    Evening _evening;
};

} // namespace sandbox::game
