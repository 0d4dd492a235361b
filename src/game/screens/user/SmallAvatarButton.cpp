#include "game/screens/user/SmallAvatarButton.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/AvatarsManager.h"
#include "proto/dictionary/avatars.pb.h"

namespace game::screens {

using managers::AvatarsManager;
using toolkit::Anchor;
using ui::GameImage;

namespace {

constexpr double PICTURE_SIZE = 128;

} // namespace

void SmallAvatarButton::createChildren() {
    PlainButton::createChildren();
    const auto box = add<toolkit::SimpleGroup>();
    box->setSize(SIZE, SIZE);
    _background = box->add<GameImage>("avatar.bg");
    _background->center().onLayer(1);
    _picture = box->add<ui::RecordImage>("", PICTURE_SIZE);
    _picture->center().onLayer(2);
    _upgradeIndicator = box->add<GameImage>("indicator");
    _upgradeIndicator->place(Anchor::TOP_RIGHT).onLayer(3);

    _progress = box->add<toolkit::SimpleGroup>();
    _progress->place(Anchor::BOTTOM_LEFT);
    _progress->add<GameImage>("avatar.progress_bg")->center().onLayer(4);
    _progressText = _progress->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_30_GRADIENT);
    _progressText->center().onLayer(5);
}

void SmallAvatarButton::initInstance() {
    PlainButton::initInstance();
    AvatarsManager::getInstance().addEventListener(
        AvatarsManager::AVATARS_DATA_CHANGED, {this, &SmallAvatarButton::update});
    update();
}

void SmallAvatarButton::setSelected(bool isSelected) {
    if (std::exchange(_isSelected, isSelected) != isSelected)
        update();
}

void SmallAvatarButton::update() {
    const auto& avatars = AvatarsManager::getInstance();
    const bool isPlayable = avatars.canBeEquipped(_cultId);
    _background->setTextureKey(_isSelected ? "avatar.bg_active" : isPlayable ? "avatar.bg" : "avatar.bg_locked");
    if (const auto cult = dic().getCult(_cultId))
        _picture->setLink(isPlayable ? cult->small_icon() : cult->avatar_icon_na());
    _upgradeIndicator->setVisible(avatars.canBeUpgraded(_cultId));
    _progress->setVisible(!isPlayable);
    _progressText->setText(std::to_string(avatars.getCultCollectedItems(_cultId)) + "/" +
                           std::to_string(avatars.getTotalCultItems(_cultId)));
}

} // namespace game::screens
