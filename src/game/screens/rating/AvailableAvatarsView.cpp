#include "game/screens/rating/AvailableAvatarsView.h"

#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/user/SmallAvatarButton.h"
#include "game/ui/text/GameTextField.h"
#include "proto/dictionary/progress.pb.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

namespace {

constexpr double GAP = 10;
constexpr double BUTTON_SCALE = 0.7;

void openAvatar(platform::Event& event, int cultId) {
    event.stopPropagation();
    navigation::ScreenManager::getInstance().openScreenByName(
        ScreenNames::AVATAR_INFO, std::make_shared<navigation::AvatarInfoScreenParams>(cultId));
}

} // namespace

AvailableAvatarsView::AvailableAvatarsView(std::shared_ptr<const proto::main::dictionaryData::RatingRank> rank)
    : VerticalGroup(GAP), _rank(std::move(rank)) {}

void AvailableAvatarsView::createChildren() {
    VerticalGroup::createChildren();
    if (_rank->cult_ids().empty())
        return;
    add<ui::AutoFitTextField>(560, ui::BitmapTextFormats::MEDIUM_30_LIGHT_GRAY,
        _rank->threshold() > 0 ? "rating.rank_group.first_avatars" : "rating.rank_group.next_avatars");
    const auto row = add<toolkit::HorizontalGroup>(GAP);
    for (const int cultId : _rank->cult_ids()) {
        const auto button = row->add<SmallAvatarButton>(cultId);
        button->setScale(BUTTON_SCALE);
        button->addEventListener(
            SmallAvatarButton::TRIGGERED, {this, [cultId](platform::Event& event) { openAvatar(event, cultId); }});
    }
}

} // namespace game::screens
