#include "game/screens/main/PersonalOptionsContainer.h"

#include "game/managers/BillingManager.h"
#include "game/screens/main/PersonalOptionButton.h"
#include "proto/dictionary/offers.pb.h"

#include <algorithm>

namespace game::screens {

using managers::BillingManager;

namespace {

constexpr size_t MAX_BUTTONS = 3;
constexpr double GAP = 10;

} // namespace

void PersonalOptionsContainer::createChildren() {
    SimpleGroup::createChildren();
    _column = add<toolkit::VerticalGroup>(GAP, toolkit::HorizontalAlign::CENTER);
    _column->center();
}

void PersonalOptionsContainer::initInstance() {
    SimpleGroup::initInstance();
    setSize(1, 1); // It takes no room among its neighbours.
    setRenderByLayersEnabled(true);
    BillingManager::getInstance().addEventListener(
        BillingManager::PERSONAL_OPTIONS_CHANGED, {this, &PersonalOptionsContainer::updateButtons});
}

void PersonalOptionsContainer::updateButtons() {
    const auto& billing = BillingManager::getInstance();
    std::vector<std::shared_ptr<PersonalOptionButton>> buttons;
    const auto show = [&](const managers::PersonalOptionData& option) {
        if (buttons.size() < MAX_BUTTONS)
            buttons.push_back(platform::create<PersonalOptionButton>(option));
    };
    for (const auto& group : billing.personalOptionGroupsData())
        show(group.options().front());
    for (const auto& option : billing.personalOptions())
        if (const auto record = option.getPaymentOption(); record && !record->has_group_id())
            show(option);
    std::ranges::stable_sort(buttons, {}, &PersonalOptionButton::sortOrder);

    _column->removeAllChildren(true);
    for (const auto& button : buttons)
        _column->addChild(button);
}

} // namespace game::screens
