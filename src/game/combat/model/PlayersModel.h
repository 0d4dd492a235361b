#pragma once

#include "game/combat/model/PlayerModel.h"

#include <string>

namespace game::combat {

using PlayersChanges = google::protobuf::RepeatedPtrField<proto::combat::PlayerChanges>;

/// Both duelists: the user stands on the left.
template <class Player>
class BasePlayersModel : public platform::EventDispatcher {
public:
    static constexpr std::string_view PLAYERS_CHANGED = "playersChanged";

    Player& leftPlayer() const { return *_leftPlayer; }
    Player& rightPlayer() const { return *_rightPlayer; }
    Player& player(bool isLeft) const { return isLeft ? *_leftPlayer : *_rightPlayer; }
    /// Null for a stranger.
    Player* getPlayerByUserId(int userId) const {
        return userId == _leftPlayer->userId()    ? _leftPlayer.get()
               : userId == _rightPlayer->userId() ? _rightPlayer.get()
                                                  : nullptr;
    }
    /// The source says in the log where the changes come from.
    void applyPlayersChanges(const std::string& source, const PlayersChanges& playersChanges);

protected:
    BasePlayersModel(const proto::combat::PlayerInfo& left, const proto::combat::PlayerInfo& right)
        : _leftPlayer(platform::create<Player>(left, true)), _rightPlayer(platform::create<Player>(right, false)) {}
    void destroy() override {
        platform::EventDispatcher::destroy();
        _leftPlayer->dispose();
        _rightPlayer->dispose();
    }
    virtual void handleChanged() = 0;

private:
    std::shared_ptr<Player> _leftPlayer;
    std::shared_ptr<Player> _rightPlayer;
};

class InstantPlayersModel : public BasePlayersModel<InstantPlayerModel> {
public:
    /// A server event has been applied as a whole: one event for all that it has changed. False when the sums were not
    /// what the server says: that holds.
    bool deliverChanges();
    void takeOver(const InstantPlayersModel& truth);

protected:
    using BasePlayersModel::BasePlayersModel;
    void initInstance() override;
    void handleChanged() override;

private:
    bool correctDesync(InstantPlayerModel& player);

    bool _hasUndeliveredChanges = false;
    bool _isDesyncKnown = false;
};

class LazyPlayersModel : public BasePlayersModel<LazyPlayerModel> {
protected:
    using BasePlayersModel::BasePlayersModel;
    void handleChanged() override { dispatchEventWith(PLAYERS_CHANGED); }
};

} // namespace game::combat
