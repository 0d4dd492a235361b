#include "game/ui/cards/CardInfoWindow.h"

#include "corelib/StringUtil.h"
#include "game/data/TimeUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/UserManager.h"
#include "game/ui/buttons/GameButton.h"
#include "game/ui/cards/CardsFactory.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/offers.pb.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::ui {

using platform::create;
using toolkit::Anchor;

namespace {

constexpr double AREA_WIDTH = 340;
constexpr double AREA_HEIGHT = 570;
constexpr double DESCRIPTION_WIDTH = 500;
constexpr double DESCRIPTION_GAP = 40;

/// `key` is the text for some, `key`_zero that for none.
std::string describeCount(const std::string& key, int count) {
    return corelib::StringUtil::replacer(getText(count == 0 ? key + "_zero" : key), {{"count", std::to_string(count)}});
}

} // namespace

CardInfoWindow::CardInfoWindow(Card3D::CardPtr card, std::string title, std::string description)
    : _card(std::move(card)), _title(std::move(title)), _description(std::move(description)) {
    showBg = true;
    bgAlpha = 0.9;
}

void CardInfoWindow::createChildren() {
    LayoutPopupContainer::createChildren();
    const auto column = mainGroup->add<toolkit::VerticalGroup>(0, toolkit::HorizontalAlign::CENTER);
    const auto area = column->add<toolkit::SimpleGroup>();
    area->setSize(AREA_WIDTH, AREA_HEIGHT);
    area->add<GameTextField>(BitmapTextFormats::MEDIUM_50_WHITE, _title)->place(Anchor::TOP);
    _card->center();
    area->addChild(_card);

    const auto description = area->add<GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE.centred());
    description->setWidth(DESCRIPTION_WIDTH);
    description->setText(_description);
    description->place(Anchor::LEFT, {.left = -DESCRIPTION_WIDTH - DESCRIPTION_GAP});

    const auto closeButton = column->add<GameButton>("items.close", true);
    closeButton->addEventListener(GameButton::TRIGGERED, {this, &CardInfoWindow::close});
}

std::shared_ptr<CardInfoWindow> createItemInfoWindow(const std::shared_ptr<data::ItemData>& itemData) {
    const auto& artikul = itemData->artikulDic();
    const int count = managers::ItemsManager::getInstance().getGrossItemsQuantityByArtikulId(itemData->artikulId());
    return create<CardInfoWindow>(CardsFactory::createCardForItem(itemData, 0), artikul ? artikul->title() : "",
        (artikul ? artikul->description() : "") + "\n\n" + describeCount("items.count", count));
}

std::shared_ptr<CardInfoWindow> createResourceInfoWindow(const data::ResourceRewardData& reward) {
    const auto resource = dic().getResource(reward.resourceId);
    const int count = managers::UserManager::getInstance().resources().amount(reward.resourceId);
    return create<CardInfoWindow>(CardsFactory::createCardForResource(reward.resourceId, reward.quantity),
        resource ? resource->title() : "",
        (resource ? resource->description() : "") + "\n\n" + describeCount("resources.count", count));
}

std::shared_ptr<CardInfoWindow> createIntervalRewardInfoWindow(const data::IntervalRewardData& reward) {
    const auto record = dic().getIntervalReward(reward.itemId);
    return create<CardInfoWindow>(CardsFactory::createCardForIntervalReward(reward.itemId),
        getText("items.interval_reward.type"),
        (record ? record->description() : "") + "\n\n" + getText("items.subscription_duration") + " " +
            data::TimeUtils::intervalToString(unsigned(reward.duration)));
}

} // namespace game::ui
