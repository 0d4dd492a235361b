#pragma once

#include "toolkit/component/groups/VerticalGroup.h"

namespace proto::main::dictionaryData {
class RatingRank;
}

namespace game::screens {

/// Stands left of the ladder: the league's emblem and name, and the avatars that come with it.
class LeagueInfo : public toolkit::VerticalGroup {
public:
    static constexpr double MARGIN = 60; ///< From the screen's edge.

protected:
    explicit LeagueInfo(std::shared_ptr<const proto::main::dictionaryData::RatingRank> rank);
    void createChildren() override;

private:
    std::shared_ptr<const proto::main::dictionaryData::RatingRank> _rank;
};

} // namespace game::screens
