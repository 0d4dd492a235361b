#include "game/screens/rating/AvailableAvatarsView.h"

#include "game/core/ScreenNames.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ScreenManager.h"
#include "game/managers/ScreenParams.h"
#include "game/ui/RecordImage.h"
#include "game/ui/text/GameTextField.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

using toolkit::ButtonComponent;

namespace {

constexpr double GAP = 10;
constexpr double AVATAR_SIZE = 110;

void openAvatar(platform::Event& event, int cultId) {
    event.stopPropagation();
    managers::ScreenManager::getInstance().openScreenByName(ScreenNames::AVATAR_INFO,
                                                            std::make_shared<managers::AvatarInfoScreenParams>(cultId));
}

} // namespace

AvailableAvatarsView::AvailableAvatarsView(std::shared_ptr<const proto::main::dictionaryData::RatingRank> rank)
    : VerticalGroup(GAP), _rank(std::move(rank)) {}

void AvailableAvatarsView::createChildren() {
    VerticalGroup::createChildren();
    if (_rank->cult_ids().empty())
        return;
    add<ui::AutoFitTextField>(560, ui::BitmapTextFormats::MEDIUM_30_LIGHT_GRAY,
                              _rank->threshold() > 0 ? "rating.rank_group.first_avatars"
                                                     : "rating.rank_group.next_avatars");
    const auto row = add<toolkit::HorizontalGroup>(GAP);
    for (const int cultId : _rank->cult_ids()) {
        const auto cult = dic().getCult(cultId);
        if (!cult)
            continue;
        const auto button = row->add<ButtonComponent>();
        button->add<ui::RecordImage>(cult->small_icon(), AVATAR_SIZE);
        button->addEventListener(ButtonComponent::TRIGGERED,
                                 {this, [cultId](platform::Event& event) { openAvatar(event, cultId); }});
    }
}

} // namespace game::screens
