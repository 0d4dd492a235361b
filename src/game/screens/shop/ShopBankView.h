#pragma once

#include "game/core/Waiting.h"
#include "game/screens/ScreenTabButton.h"
#include "game/ui/offers/BankOption.h"
#include "game/ui/offers/TilesStrip.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// What the server offers the player for diamonds and money, on three shelves. What he has looked at is no news any
/// more.
class ShopBankView : public toolkit::SimpleGroup {
public:
    /// One of `ShopBankTabs`; any other name stands for the first. Its offers are asked for anew. Those that bring the
    /// wanted resource come first.
    void setTabByName(const std::string& tabName, int wantedResourceId = 0);

protected:
    ShopBankView() = default;
    void createChildren() override;
    void initInstance() override;
    void destroy() override;
    void handleReadyToShow() override;

private:
    struct Tab {
        std::string name;
        int optionType;
        std::shared_ptr<ScreenTabButton> button;
    };

    void addTab(const char* name, const char* textKey, int optionType, ManagerChangesIndicator& news);
    void selectTab(const Tab& tab);
    void showOptions(const std::vector<int>& optionIds);
    void revealOptions();
    void markSeenOptions();
    void handleOptionTriggered(platform::Event& event);

    std::shared_ptr<toolkit::VerticalGroup> _tabsColumn;
    std::vector<Tab> _tabs;
    std::shared_ptr<ui::TilesStrip> _strip;
    int _wantedResourceId = 0;
    int _awaitedType = 0;   ///< Whose offers are on their way; 0: none.
    core::Waiting _waiting; ///< For them, and then for their pictures.
};

} // namespace game::screens
