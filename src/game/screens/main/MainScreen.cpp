#include "game/screens/main/MainScreen.h"

#include "game/managers/BillingManager.h"
#include "game/managers/ContentLockManager.h"
#include "game/managers/SlotsManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/screens/main/BankButton.h"
#include "game/screens/main/IndexButtonsRow.h"
#include "game/screens/main/IndexChestsContainer.h"
#include "game/screens/main/IndexQuestsList.h"
#include "game/screens/main/IndexStreakInfo.h"
#include "game/screens/main/IndexUserInfo.h"
#include "game/screens/main/PersonalOptionsContainer.h"
#include "game/screens/main/TimerChestsContainer.h"
#include "game/ui/buttons/PlayButton.h"
#include "game/ui/buttons/PveMapButton.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

using managers::BillingManager;
using managers::SlotsManager;
using navigation::ScreenManager;
using toolkit::Anchor;
using ui::HeaderCounterTypes;

MainScreen::MainScreen() {
    header.needBackButton = false;
    header.needHeaderBg = false;
    header.counterTypes = {HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
    setBackground("world.bg");
    setPlaylist("island_global");
}

void MainScreen::createChildren() {
    BaseScreen::createChildren();
    const auto open = [this](toolkit::ButtonComponent& button, const char* screen) {
        button.addEventListener(toolkit::ButtonComponent::TRIGGERED, whileAlive([screen](platform::Event& event) {
            event.stopPropagation();
            ScreenManager::getInstance().openScreenByName(screen);
        }));
    };

    const auto topRow = add<toolkit::HorizontalGroup>(0, toolkit::VerticalAlign::CENTER);
    topRow->place(Anchor::TOP_LEFT, {.top = 20});
    topRow->add<IndexUserInfo>();
    open(*topRow->add<ui::PveMapButton>(), ScreenNames::PVE_MAP);

    const auto leftRow = add<toolkit::HorizontalGroup>(100, toolkit::VerticalAlign::CENTER);
    leftRow->place(Anchor::LEFT, {.left = 30});
    _timerChests = leftRow->add<TimerChestsContainer>();
    leftRow->add<PersonalOptionsContainer>();
    _quests = add<IndexQuestsList>();
    _quests->place(Anchor::RIGHT, {.right = 26, .bottom = 40});
    add<IndexChestsContainer>()->place(Anchor::TOP_RIGHT, {.right = 50, .top = 110});

    const auto bank = add<BankButton>();
    bank->place(Anchor::BOTTOM_LEFT, {.left = 20, .bottom = 32});
    bank->indicator().setContentLockId(managers::ContentLockConsts::SHOP);
    auto& slots = SlotsManager::getInstance();
    auto& billing = BillingManager::getInstance();
    for (auto* news :
        {&slots.freeAttemptsIndicator(), &slots.gotDailyRewardIndicator(), &billing.newBankChestsOptionIndicator(),
            &billing.newBankRubiesOptionIndicator(), &billing.newBankMiscOptionIndicator()})
        bank->indicator().addChangesIndicator(*news);

    add<IndexButtonsRow>()->place(Anchor::BOTTOM, {.right = 170, .bottom = 25});

    const auto streak = add<IndexStreakInfo>();
    streak->place(Anchor::BOTTOM_RIGHT, {.right = 20, .bottom = 222});
    open(*streak, ScreenNames::STREAK_INFO);
    const auto play = add<ui::PlayButton>();
    play->place(Anchor::BOTTOM_RIGHT, {.right = 20, .bottom = 32});
    open(*play, ScreenNames::USER);
}

void MainScreen::prepareForShow() {
    BillingManager::getInstance().updatePersonalOptions();
    _timerChests->updateChests();
    _quests->prepareToShow();
}

void MainScreen::completeShow() {
    BaseScreen::completeShow();
    _quests->show();
}

void MainScreen::hide(platform::Callback<void()> callback) {
    BaseScreen::hide(std::move(callback));
    _quests->hide();
}

} // namespace game::screens
