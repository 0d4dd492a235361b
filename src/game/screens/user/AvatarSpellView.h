#pragma once

#include "game/data/ItemData.h"
#include "game/data/SpellsUtils.h"
#include "game/ui/RecordImage.h"
#include "game/ui/buttons/GreenButton.h"
#include "game/ui/progress/GreenProgressBarWithText.h"

namespace game::screens {

/// The player's card of this spell; one of the first level that counts nothing when he has none.
std::shared_ptr<data::ItemData> cardOfSpell(const data::AvatarSpellData& spellData);

/// A spell of an avatar: how far the player has come with its card. It shines when the card can grow now. A tap shows
/// the card.
class AvatarSpellView : public toolkit::SimpleGroup {
public:
    void setSpellData(const data::AvatarSpellData& spellData);

protected:
    AvatarSpellView() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void showProgress(const data::ItemData& card);
    void openCard(platform::Event& event);

    data::AvatarSpellData _spellData{};
    std::shared_ptr<ui::RecordImage> _icon;
    std::shared_ptr<ui::GameTextField> _title;
    std::shared_ptr<ui::GreenProgressBarWithText> _progressBar;
    std::shared_ptr<toolkit::SimpleGroup> _level;
    std::shared_ptr<ui::GameTextField> _levelText;
    std::shared_ptr<ui::GreenButton> _upgradeButton;
};

} // namespace game::screens
