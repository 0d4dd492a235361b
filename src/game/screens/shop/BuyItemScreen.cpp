#include "game/screens/shop/BuyItemScreen.h"

#include "game/managers/ShopManager.h"
#include "game/managers/TournamentShopManager.h"
#include "game/screens/chests/ChestFrame.h"
#include "game/screens/chests/ChestStage.h"
#include "game/ui/cards/CardsFactory.h"
#include "game/ui/rewards/ChestInfo.h"
#include "game/ui/text/BottomTextPanel.h"
#include "proto/dictionary/items.pb.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

using ui::HeaderCounterTypes;

namespace {

constexpr double CARD_SCALE = 1.5;

} // namespace

BuyItemScreen::BuyItemScreen() {
    setBackground("world.bg.blur");
    setShaded();
}

void BuyItemScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    removeAllChildren(true);
    _params = std::dynamic_pointer_cast<const Params>(params);
    if (!_params)
        return;
    const auto& item = _params->itemData;
    const bool isChest = item->artikulDic()->has_container();
    header.titleKey = isChest ? "screen.chest_buy.title" : "screen.item_buy.title";
    header.counterTypes = {HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
    if (_params->isTournamentShop)
        header.counterTypes.insert(header.counterTypes.begin(), HeaderCounterTypes::SHATTERS);

    const auto frame = add<ChestFrame>();
    addThing(*frame->body());
    frame->side()->add<ui::ChestInfo>(item);
    const auto foot = frame->addFoot<toolkit::HorizontalGroup>(ChestFrame::GAP, toolkit::VerticalAlign::CENTER);
    foot->add<ui::BottomTextPanel>(isChest ? "screen.chest_buy.description" : "screen.item_buy.description");
    _buyButton = foot->add<ui::GreenPriceButton>();
    _buyButton->setTextKey("chest_buy.button");
    _buyButton->showResourcePrice(item->price());
    _buyButton->addEventListener(ui::GreenPriceButton::TRIGGERED, whileAlive([this](platform::Event& event) {
        event.stopPropagation();
        buy();
    }));
}

void BuyItemScreen::addThing(toolkit::Group& place) {
    const auto& item = _params->itemData;
    if (item->artikulDic()->has_container()) {
        place.add<ChestStage>(item)->center();
        return;
    }
    const auto holder = place.add<toolkit::SimpleGroup>();
    holder->setScale(CARD_SCALE);
    holder->addChild(ui::CardsFactory::createCardForItem(item, item->currentDurab()));
    holder->center();
}

/// The managers tell of what comes of it: the player may go on looking round.
void BuyItemScreen::buy() {
    _buyButton->setEnabled(false); // The screen takes a moment to go.
    if (_params->isTournamentShop)
        managers::TournamentShopManager::getInstance().buyItem(_params->itemData);
    else
        managers::ShopManager::getInstance().buyItem(_params->itemData, true);
    close();
}

} // namespace game::screens
