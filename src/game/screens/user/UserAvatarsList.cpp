#include "game/screens/user/UserAvatarsList.h"

#include "game/managers/AvatarsManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/ui/background/Plate.h"
#include "toolkit/component/groups/scrollable/HorizontalScrollableGroup.h"

namespace game::screens {

using managers::AvatarsManager;

namespace {

constexpr double GAP = 14;
constexpr double MARGIN = 22;
constexpr double HEIGHT = SmallAvatarButton::SIZE + 2 * MARGIN;

} // namespace

void UserAvatarsList::createChildren() {
    SimpleGroup::createChildren();
    ui::addBar(*this);
    const auto strip = add<toolkit::HorizontalScrollableGroup>();
    strip->fill();
    strip->margin().setTo(MARGIN);
    strip->setHAlign(toolkit::HorizontalAlign::CENTER);

    const auto row = platform::create<toolkit::HorizontalGroup>(GAP);
    row->setRenderByLayersEnabled(true);
    row->setIgnoreInvisible(false);
    const auto& cultIds = AvatarsManager::getInstance().cultIdsWithAvatars();
    const int current = managers::UserManager::getInstance().cultId();
    for (size_t i = 0; i < cultIds.size(); ++i) {
        const auto button = row->add<SmallAvatarButton>(cultIds[i]);
        if (cultIds[i] != current)
            continue;
        _selected = button;
        _selected->setSelected(true);
        if (i > 0)
            strip->scrollTo(double(i) / double(cultIds.size() - 1));
    }
    row->addEventListener(SmallAvatarButton::TRIGGERED, {this, &UserAvatarsList::handleTriggered});
    strip->addContentObject(row);
}

void UserAvatarsList::initInstance() {
    SimpleGroup::initInstance();
    setHeight(HEIGHT);
}

void UserAvatarsList::handleTriggered(platform::Event& event) {
    event.stopPropagation();
    const auto* tapped = dynamic_cast<SmallAvatarButton*>(event.target());
    if (!tapped)
        return;
    const int cultId = tapped->cultId();
    if (!AvatarsManager::getInstance().canBeEquipped(cultId)) {
        navigation::ScreenManager::getInstance().openScreenByName(
            ScreenNames::AVATAR_INFO, std::make_shared<navigation::AvatarInfoScreenParams>(cultId));
        return;
    }
    if (_selected)
        _selected->setSelected(false);
    _selected = std::static_pointer_cast<SmallAvatarButton>(event.target()->shared_from_this());
    _selected->setSelected(true);
    dispatchEventWith(AVATAR_SELECTED_EVENT, false, cultId);
}

} // namespace game::screens
