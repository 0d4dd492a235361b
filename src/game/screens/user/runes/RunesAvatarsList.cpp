#include "game/screens/user/runes/RunesAvatarsList.h"

#include "game/managers/ItemsManager.h"
#include "game/screens/user/runes/AvatarWithRunesView.h"

namespace game::screens {

using managers::ItemsManager;

namespace {

constexpr double TITLE_MARGIN = 20;

} // namespace

void RunesAvatarsList::createChildren() {
    AvatarsList::createChildren();
    _title = platform::create<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_66_WHITE);
    _title->setHorizontalGravity(toolkit::HorizontalAlign::LEFT);
    _title->margin().setTo(TITLE_MARGIN, 0, TITLE_MARGIN / 2, 0);
    column->addChildAt(_title, 0);
}

void RunesAvatarsList::initInstance() {
    AvatarsList::initInstance();
    setSelectingAvatar(false);
    ItemsManager::getInstance().addEventListener(
        ItemsManager::EQUIPPED_RUNES_AND_PETS_CHANGED, {this, &RunesAvatarsList::handleRunesChanged});
}

std::shared_ptr<AvatarRow> RunesAvatarsList::createRow(int cultId) const {
    return platform::create<AvatarWithRunesView>(cultId);
}

void RunesAvatarsList::setSelectingAvatar(bool isSelecting) {
    _isSelectingAvatar = isSelecting;
    _title->setTextKey(isSelecting ? "runes.select_avatar.title" : "runes.avatars.title");
    for (const auto& row : rows())
        dynamic_cast<AvatarWithRunesView&>(*row).setButton(isSelecting);
    if (!isSelecting)
        updateRows(); // What was put on meanwhile.
}

void RunesAvatarsList::handleRunesChanged() {
    if (!_isSelectingAvatar)
        updateRows();
}

} // namespace game::screens
