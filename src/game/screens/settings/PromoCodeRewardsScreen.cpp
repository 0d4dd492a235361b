#include "game/screens/settings/PromoCodeRewardsScreen.h"

#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/ui/GameImage.h"
#include "game/ui/background/Plate.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "game/ui/cards/CardsFactory.h"
#include "game/ui/text/BottomTextPanel.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

using toolkit::HorizontalGroup;
using toolkit::SimpleGroup;
using toolkit::VerticalAlign;
using ui::CardsFactory;

namespace {

constexpr double MARGIN = 20;
constexpr double BUTTON_WIDTH = 484;

} // namespace

PromoCodeRewardsScreen::PromoCodeRewardsScreen() {
    header.needBackButton = false;
    header.needHeaderBg = false;
    setBackground("world.bg.blur");
    setShaded();
}

void PromoCodeRewardsScreen::createChildren() {
    BaseScreen::createChildren();
    const auto column = add<toolkit::VerticalGroup>();
    column->fill();

    const auto upper = column->add<HorizontalGroup>(0, VerticalAlign::CENTER);
    upper->fill();
    const auto left = upper->add<SimpleGroup>();
    left->fill();
    ui::addLight(*left);
    left->add<ui::GameImage>("promocode.window_picture")->center();
    const auto right = upper->add<SimpleGroup>();
    right->fill();
    _rewards = right->add<RewardsPlate>();
    _rewards->title().setTextKey("promo_code.rewards.title");
    _rewards->center();

    const auto lower = column->add<HorizontalGroup>(MARGIN, VerticalAlign::CENTER);
    lower->fillWidth();
    lower->margin().setTo(MARGIN, MARGIN, 0, MARGIN);
    lower->add<ui::BottomTextPanel>("promo_code.rewards.description");
    const auto button = lower->add<ui::GreenPriceButton>();
    button->setWidth(BUTTON_WIDTH);
    button->setTextKey("promo_code.rewards.button");
    button->addEventListener(ui::GreenPriceButton::TRIGGERED, whileAlive([](platform::Event& event) {
        event.stopPropagation();
        navigation::ScreenManager::getInstance().closeScreenByName(ScreenNames::PROMO_CODE_REWARDS);
    }));
}

void PromoCodeRewardsScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    if (_gains)
        return;
    _gains = static_cast<const Params&>(*params).gains;
    _gains->tell({this, &PromoCodeRewardsScreen::addCard});
}

void PromoCodeRewardsScreen::addCard(const ReceivedGains::Gain& gain) {
    _rewards->addReward(gain.item ? CardsFactory::createCardForItem(gain.item, gain.amount)
                                  : CardsFactory::createCardForResource(gain.resourceId, gain.amount));
}

} // namespace game::screens
