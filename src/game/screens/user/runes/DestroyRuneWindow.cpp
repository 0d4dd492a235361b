/*
 * Shows what breaking a rune yields and sends the request once the player confirms. The cards are
 * built from the reward when the window is made. After the tap the button is off and _waiting
 * runs, and ITEM_REMOVED from the manager closes the window. destroy() ends the waiting, so it
 * does not outlast the window.
 */
#include "game/screens/user/runes/DestroyRuneWindow.h"

#include "game/managers/ItemsManager.h"
#include "game/screens/user/runes/RuneActions.h"
#include "game/ui/cards/CardsFactory.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

using managers::ItemsManager;
using ui::BitmapTextFormats;
using ui::GameTextField;

namespace {

constexpr double TEXT_WIDTH = 700;
constexpr double CARDS_GAP = 15;

} // namespace

void DestroyRuneWindow::createChildren() {
    FramedWindow::createChildren();
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_50_WHITE, "runes.destroy.title");
    const auto description =
        column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_CENTER, "runes.destroy.description_diamonds");
    description->setWidth(TEXT_WIDTH);
    const auto cards = column->add<toolkit::HorizontalGroup>(CARDS_GAP);
    const auto rest = RuneActions::getBreakingReward(*_rune.itemData);
    // Resource ids start at 1, so a raw list of three entries is asked for ids 1, 2 and 3. Those
    // with nothing to give get no card.
    for (int id = 1; id <= int(rest.resourcesRaw().size()); ++id)
        if (rest.amount(id) > 0)
            cards->addChild(ui::CardsFactory::createCardForResource(id, rest.amount(id)));
    _button = column->add<ui::SmallGreenTextButton>();
    _button->setTextKey("runes.destroy.confirm");
    _button->addEventListener(ui::SmallGreenTextButton::TRIGGERED, {this, &DestroyRuneWindow::destroyRune});
}

void DestroyRuneWindow::initInstance() {
    FramedWindow::initInstance();
    ItemsManager::getInstance().addEventListener(ItemsManager::ITEM_REMOVED, {this, &DestroyRuneWindow::close});
}

void DestroyRuneWindow::destroy() {
    _waiting.end();
    FramedWindow::destroy();
}

void DestroyRuneWindow::destroyRune() {
    // Keeps a second tap from sending the same request again.
    _button->setEnabled(false);
    _waiting.begin({this, &DestroyRuneWindow::close});
    // Whether the rune is worn goes along with it, as _rune knew it when the window was opened.
    ItemsManager::getInstance().destroyRune(_rune.itemData, _rune.isEquipped(), {}, {this, &DestroyRuneWindow::close});
}

} // namespace game::screens
