#pragma once

#include "toolkit/component/groups/VerticalGroup.h"

namespace proto::main::dictionaryData {
class RatingRank;
}

namespace game::screens {

/// The avatars that come with a league. Without any it leaves no gap.
class AvailableAvatarsView : public toolkit::VerticalGroup {
protected:
    explicit AvailableAvatarsView(std::shared_ptr<const proto::main::dictionaryData::RatingRank> rank);
    void createChildren() override;

private:
    std::shared_ptr<const proto::main::dictionaryData::RatingRank> _rank;
};

} // namespace game::screens
