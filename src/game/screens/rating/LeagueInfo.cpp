#include "game/screens/rating/LeagueInfo.h"

#include "game/screens/rating/AvailableAvatarsView.h"
#include "game/ui/RecordImage.h"
#include "game/ui/text/GameTextField.h"
#include "proto/dictionary/progress.pb.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

namespace {

constexpr double GAP = 20;
constexpr double ICON_SIZE = 200;
constexpr double TITLE_WIDTH = 360;

} // namespace

LeagueInfo::LeagueInfo(std::shared_ptr<const proto::main::dictionaryData::RatingRank> rank)
    : VerticalGroup(GAP), _rank(std::move(rank)) {}

void LeagueInfo::createChildren() {
    VerticalGroup::createChildren();
    margin().setTo(0, 0, GAP, GAP);
    const auto heading = add<toolkit::HorizontalGroup>(GAP, toolkit::VerticalAlign::CENTER);
    heading->add<ui::RecordImage>(_rank->icon(), ICON_SIZE);
    heading->add<ui::AutoFitTextField>(TITLE_WIDTH, ui::BitmapTextFormats::MEDIUM_50_WHITE)->setText(_rank->title());
    add<AvailableAvatarsView>(_rank);
}

} // namespace game::screens
