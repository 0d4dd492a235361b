#pragma once

#include "game/core/Waiting.h"
#include "game/screens/BaseScreen.h"
#include "game/screens/user/AvatarSpellsList.h"
#include "game/screens/user/AvatarStatsList.h"
#include "game/screens/user/UserAvatarsList.h"
#include "game/screens/user/UserConsumablesList.h"
#include "game/screens/user/UserEquippedConsumablesView.h"
#include "game/screens/user/runes/AvatarEquippedThings.h"
#include "game/ui/AnimatedAvatarView.h"
#include "game/ui/buttons/PlayButton.h"

#include <functional>
#include <map>

namespace game::screens {

/// Which page of the screen is seen first.
struct UserScreenParams : navigation::BaseScreenParams {
    static constexpr std::string_view TAB_SPELLS = "spells";
    static constexpr std::string_view TAB_CONSUMABLES = "consumables";
    explicit UserScreenParams(std::string_view tabName) : tab(tabName) {}

    std::string tab;
};

/// The player's avatars, one at a time: its figure, its numbers, its spells and what it wears. From here one goes into
/// the arena with it.
class UserScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::USER;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;
    void prepareForShow() override;
    bool handleBackButton() override;

protected:
    UserScreen();
    void createChildren() override;
    void initInstance() override;
    void completeHide() override;

private:
    using ItemPtr = std::shared_ptr<data::ItemData>;

    void addAvatar(toolkit::Group& row);
    void addTabs(toolkit::Group& row);
    void addBottom(toolkit::Group& column);

    void setSelectedCultId(int cultId);
    void update() { setSelectedCultId(_selectedCultId); }
    void openTab(std::string_view name);

    void play();
    void train();
    void openMap();
    void withSelectedAvatar(std::function<void()> start);
    void openSkins();

    void updateBelt();
    void handleConsumableClicked(platform::Event& event);
    void moveToBelt(const ItemPtr& item);
    void moveToBag(const ItemPtr& item, int slotId);

    int _selectedCultId;
    std::map<int, ItemPtr> _belt; ///< By slot, as it is shown: ahead of the server.
    std::string _tabName;
    core::Waiting _waiting;

    std::shared_ptr<ui::AnimatedAvatarView> _avatarView;
    std::shared_ptr<AvatarStatsList> _stats;
    std::shared_ptr<AvatarEquippedRunes> _runes;
    std::shared_ptr<AvatarEquippedPets> _pets;
    std::shared_ptr<UserEquippedConsumablesView> _beltView;
    std::shared_ptr<AvatarSpellsList> _spells;
    std::shared_ptr<UserConsumablesList> _consumables;
    std::shared_ptr<UserAvatarsList> _avatars;
    std::shared_ptr<ui::PlayButton> _playButton;
    std::shared_ptr<ui::PlayButton> _tutorialButton;
};

} // namespace game::screens
