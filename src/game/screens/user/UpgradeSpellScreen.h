#pragma once

#include "game/core/Waiting.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/BaseScreen.h"
#include "game/screens/user/AvatarStatsList.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "game/ui/cards/Card3D.h"
#include "game/ui/text/BottomTextPanel.h"

namespace game::screens {

/// One card: what it is, what its next level brings, and the button that brings it. The card turns over when it grows,
/// and the numbers change with it.
class UpgradeSpellScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::UPGRADE_SPELL;
    using Params = navigation::UpgradeSpellScreenParams;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    UpgradeSpellScreen();
    void initInstance() override;
    void completeShow() override;

private:
    void addRegions();
    void addCard(toolkit::Group& row);
    void addWords(toolkit::Group& row);
    void addBottom(toolkit::Group& column);

    void showCard();
    void showButtons();
    void upgrade();
    void handleInventoryChanged();

    std::shared_ptr<data::ItemData> _itemData;
    bool _isUnexpected = false;
    core::Waiting _waiting; ///< For the card that has grown.

    std::shared_ptr<ui::Card3D> _card;
    std::shared_ptr<ui::GameTextField> _level;
    std::shared_ptr<AvatarStatsList> _stats;
    std::shared_ptr<toolkit::HorizontalGroup> _bottomRow;
    std::shared_ptr<ui::BottomTextPanel> _bottomPanel;
    std::shared_ptr<ui::GreenPriceButton> _upgradeButton;
    std::shared_ptr<ui::BigGreenButton> _backButton;
};

} // namespace game::screens
