#include "game/main/GameWindows.h"

#include "game/managers/BillingManager.h"
#include "game/managers/EventsManager.h"
#include "game/screens/events/NewLevelWindow.h"
#include "game/screens/events/RateGameWindow.h"
#include "game/screens/settings/ShowMergeKeyWindow.h"
#include "game/ui/offers/BuyResourceWindow.h"
#include "game/ui/offers/ShowPersonalOption.h"
#include "game/ui/windows/FatalErrorPopup.h"
#include "game/ui/windows/IntroFirstScreen.h"
#include "game/ui/windows/NoticeWindows.h"
#include "game/ui/windows/RuneTextInfoWindow.h"
#include "proto/dictionary/offers.pb.h"
#include "toolkit/popup/PopupOrganizer.h"

#include <algorithm>
#include <cstdlib>

namespace game::main {

using ui::RuneTextInfoWindow;

namespace {

void open(const std::shared_ptr<ui::InfoWindow>& window) {
    if (window)
        window->open();
}

/// With all that are shown together.
std::vector<managers::PersonalOptionData> groupOf(const managers::PersonalOptionData& option) {
    const auto record = option.getPaymentOption();
    const auto* group = record && record->has_group_id()
                            ? managers::BillingManager::getInstance().getPersonalOptionGroup(record->group_id())
                            : nullptr;
    return group ? group->options() : std::vector{option};
}

bool isEqual(const managers::PersonalOptionData& one, const managers::PersonalOptionData& other) {
    constexpr int ROUNDING = 2; // The server counts in whole seconds, and so do we.
    const auto& left = one.countdown();
    const auto& otherLeft = other.countdown();
    return one.optionId() == other.optionId() && left.has_value() == otherLeft.has_value() &&
           (!left || std::abs(left->countdown() - otherLeft->countdown()) <= ROUNDING);
}

} // namespace

void GameWindows::showFatalError(const std::string& text) {
    ui::FatalErrorPopup::show(text);
}

void GameWindows::hideFatalError() {
    ui::FatalErrorPopup::hide();
}

void GameWindows::showError(const std::string& title) {
    std::erase_if(
        _errors, [](const auto& known) { return known.second.expired() || known.second.lock()->isDisposed(); });
    auto& window = _errors[title];
    if (!window.expired())
        return; // An error that comes back with each frame is told once.
    const auto opened = ui::createErrorWindow(title);
    window = opened;
    open(opened);
}

void GameWindows::showServerSoftStop() {
    open(ui::createServerSoftStopModeWindow());
}

void GameWindows::showSoftStopNotice() {
    open(platform::create<ui::SoftStopNoticeWindow>());
}

void GameWindows::showNotEnoughResource(int resourceId) {
    open(ui::createNotEnoughResourceWindow(resourceId));
}

void GameWindows::showBuyResource(int resourceId) {
    ui::BuyResourceWindow::openFor(resourceId);
}

void GameWindows::showLockedContent(int contentLockId) {
    open(ui::createLockedContentWindow(contentLockId));
}

void GameWindows::showIntroduction(platform::Callback<void()> passed) {
    platform::create<ui::IntroFirstScreen>()->show(std::move(passed));
}

void GameWindows::showNewsExpired() {
    open(ui::createNewsExpiredWindow());
}

void GameWindows::showOfferExpired() {
    open(ui::createOfferExpiredWindow());
}

void GameWindows::showEventExpired(platform::Callback<void()> closed) {
    const auto window = ui::createEventExpiredWindow();
    window->closeHandler = std::move(closed);
    open(window);
}

bool GameWindows::showNewLevel() {
    const auto window = screens::NewLevelWindow::createFor(managers::EventsManager::getInstance().currentEvent());
    if (window)
        window->open();
    return window != nullptr;
}

void GameWindows::showRateGame(platform::Callback<void()> closed) {
    const auto window = platform::create<screens::RateGameWindow>();
    window->closeHandler = std::move(closed);
    window->open();
}

/// Nobody has asked for it: its pictures come while the player goes on, and then it is announced once more.
bool GameWindows::showPersonalOption(
    int optionId, const std::optional<corelib::CountdownData>& timeLeft, platform::Callback<void()> closed) {
    const managers::PersonalOptionData option(optionId, timeLeft);
    const auto known = std::exchange(_offered, groupOf(option));
    if (!_offer || _offer->isDisposed() || !std::ranges::equal(known, _offered, isEqual)) {
        const auto former = std::exchange(_offer, ui::createPersonalOptionWindow(option)); // Their pictures are shared.
        if (former)
            former->dispose();
    }
    if (!_offer)
        return ui::openPersonalOptionScreen(option, std::move(closed));
    if (!_offer->isReadyToShow()) {
        _offer->addEventListener(toolkit::IDisplayObject::EVENT_READY,
            {&managers::BillingManager::getInstance(), &managers::BillingManager::announceNewPersonalOption});
        return false;
    }
    const auto window = std::exchange(_offer, nullptr);
    window->closeHandler = std::move(closed);
    window->open();
    return true;
}

void GameWindows::showStoreUnavailable() {
    open(ui::createStoreUnavailableWindow());
}

void GameWindows::showPetIsHungry() {
    platform::create<RuneTextInfoWindow>(RuneTextInfoWindow::PET_IS_HUNGRY)->open();
}

void GameWindows::showNoFreePetSlots() {
    platform::create<RuneTextInfoWindow>(RuneTextInfoWindow::NO_FREE_PET_SLOTS)->open();
}

void GameWindows::showNoFreeRuneSlots() {
    platform::create<RuneTextInfoWindow>(RuneTextInfoWindow::NO_FREE_RUNE_SLOTS)->open();
}

void GameWindows::closeMergeKey() {
    toolkit::PopupOrganizer::closeAllByClass<screens::ShowMergeKeyWindow>();
}

void GameWindows::closeInfoWindows() {
    toolkit::PopupOrganizer::closeAllByClass<ui::LayoutPopupContainer>();
}

} // namespace game::main
