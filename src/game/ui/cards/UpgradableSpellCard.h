#pragma once

#include "game/data/ItemData.h"
#include "game/ui/GameImage.h"
#include "game/ui/cards/CardProgressBar.h"
#include "game/ui/cards/SpellCard.h"

namespace game::ui {

/// A spell card that the player collects: with its level, and how far it is to the next one. Without colours while the
/// player has none.
class UpgradableSpellCard : public SpellCard {
public:
    const std::shared_ptr<data::ItemData>& itemData() const { return _itemData; }
    /// Its count is read here: what happens to the item afterwards is not seen.
    void setItemData(std::shared_ptr<data::ItemData> itemData);

    void setAnimateUpgradeText(bool isAnimated) { _progressBar->setAnimateUpgradeText(isAnimated); }
    /// A mark in the corner when there are enough copies for the next level.
    void setShowIndicator(bool isShown);

    /// Copies that are about to come, and how they do.
    void setDelta(int count) { _delta = count; }
    void showDelta(platform::Callback<void()> completeCallback = {});

protected:
    UpgradableSpellCard() = default;
    void createChildren() override;

private:
    bool isAtMaxLevel() const { return _requiredCount < 0; }
    int levelOfCard() const;
    void showProgress();
    void updateIndicator();
    void updateColors(int count);

    std::shared_ptr<data::ItemData> _itemData;
    int _count = 0;
    int _delta = 0;
    int _requiredCount = -1; ///< -1: there is no next level.
    bool _isIndicatorAllowed = false;
    std::shared_ptr<GameTextField> _level;
    std::shared_ptr<CardProgressBar> _progressBar;
    std::shared_ptr<GameImage> _indicator;
};

} // namespace game::ui
