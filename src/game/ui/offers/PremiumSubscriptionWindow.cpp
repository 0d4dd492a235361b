#include "game/ui/offers/PremiumSubscriptionWindow.h"

#include "game/data/TimeUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/BillingManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "game/ui/buttons/BlueGemButton.h"
#include "game/ui/buttons/CloseButton.h"
#include "game/ui/buttons/PlainButton.h"
#include "game/ui/offers/OfferPrice.h"
#include "proto/dictionary/offers.pb.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/utils/TimeController.h"

#include <algorithm>

namespace game::ui {

using managers::BillingManager;
using toolkit::Anchor;
using toolkit::HorizontalAlign;
using toolkit::HorizontalGroup;
using toolkit::SimpleGroup;
using toolkit::TimeController;
using toolkit::VerticalAlign;
using toolkit::VerticalGroup;

namespace {

constexpr double WIDTH = 1600, HEIGHT = 1080;
constexpr double LIST_HEIGHT = 620;
constexpr double BONUS_TEXT_WIDTH = 584;
constexpr double GAP = 20;
constexpr double CROWN_LIGHT = 90;

constexpr TextFormat HEADING{BitmapTextFormats::GOTHAM_MEDIUM_GOLD, 50, 0xFFFFFF, "center"};

/// An icon, and beside it what premium brings.
class PremiumBonusView : public SimpleGroup {
protected:
    PremiumBonusView(std::string iconKey, std::string title, std::string description)
        : _iconKey(std::move(iconKey)), _title(std::move(title)), _description(std::move(description)) {}

    void createChildren() override {
        SimpleGroup::createChildren();
        add<toolkit::ScaleImage>(textureOf("premium.list_bg"))->fill();
        const auto row = add<HorizontalGroup>(GAP, VerticalAlign::CENTER);
        row->place(Anchor::LEFT, {GAP, GAP, GAP, GAP});
        row->add<GameImage>(_iconKey);
        const auto words = row->add<VerticalGroup>(6);
        for (const auto& [format, text] : {std::pair(BitmapTextFormats::MEDIUM_32_WHITE, _title),
                 std::pair(BitmapTextFormats::MEDIUM_24_YELLOW, _description)}) {
            const auto field = words->add<GameTextField>(format);
            field->setWidth(BONUS_TEXT_WIDTH);
            field->setText(text);
        }
    }

private:
    std::string _iconKey;
    std::string _title;
    std::string _description;
};

/// Premium for so many days; all of it is the button.
class PremiumOptionView : public PlainButton {
public:
    using OptionPtr = std::shared_ptr<const proto::main::dictionaryData::IntervalRewardOption>;

    const OptionPtr& option() const { return _option; }

protected:
    explicit PremiumOptionView(OptionPtr option) : _option(std::move(option)) {}

    void createChildren() override {
        PlainButton::createChildren();
        const auto box = add<SimpleGroup>();
        box->add<RecordImage>(_option->billing_option().picture())->center(); // The plate may be wider.
        _price = box->add<BlueGemButton>();
        _price->place(Anchor::BOTTOM, {.bottom = GAP});
        showPrice();
        BillingManager::getInstance().addEventListener(
            BillingManager::STORE_PRICES_CHANGED, {this, &PremiumOptionView::showPrice});
    }

private:
    void showPrice() { _price->setText(storePriceOf(_option->billing_option().option_id()).storePrice); }

    OptionPtr _option;
    std::shared_ptr<BlueGemButton> _price;
};

std::shared_ptr<toolkit::ButtonComponent> addArrow(toolkit::Group& column, bool isUp) {
    const auto arrow = column.add<PlainButton>();
    const auto picture = arrow->add<GameImage>("premium.list_arrow_down");
    picture->setFlipVertically(isUp);
    return arrow;
}

} // namespace

PremiumSubscriptionWindow::PremiumSubscriptionWindow(std::shared_ptr<managers::SubscriptionData> subscription)
    : _subscription(std::move(subscription)) {
    showBg = true;
    bgAlpha = 0.9;
}

void PremiumSubscriptionWindow::createChildren() {
    LayoutPopupContainer::createChildren();
    mainGroup->setSize(WIDTH, HEIGHT);
    mainGroup->add<toolkit::ScaleImage>(textureOf("container.bg"))->fill();
    const auto row = mainGroup->add<HorizontalGroup>(2 * GAP, VerticalAlign::CENTER);
    row->center();
    addBonuses(*row);
    addOptions(*row);

    const auto closeButton = mainGroup->add<GemCloseButton>();
    closeButton->place(Anchor::TOP_RIGHT, {.right = GAP, .top = GAP});
    closeButton->addEventListener(CloseButton::TRIGGERED, whileAlive([this](platform::Event& event) {
        event.stopPropagation();
        close();
    }));
}

void PremiumSubscriptionWindow::initInstance() {
    LayoutPopupContainer::initInstance();
    if (_subscription->activeCountdown())
        TimeController::addSecondsHandler({this, &PremiumSubscriptionWindow::updateStatus});
    updateStatus();
}

/// Arrows that lead nowhere are none, and a short list stands in the middle.
void PremiumSubscriptionWindow::handleReadyForOpen() {
    updateSize();
    for (const auto& arrow : {_up, _down})
        arrow->setVisible(_list->needScrolling());
    _list->setHeight(std::min(LIST_HEIGHT, _bonuses->height()));
    LayoutPopupContainer::handleReadyForOpen();
}

/// As many as have both of their texts.
void PremiumSubscriptionWindow::addBonuses(toolkit::Group& row) {
    const auto column = row.add<VerticalGroup>(GAP, HorizontalAlign::CENTER);
    column->add<GameTextField>(HEADING, "premium.bonuses");
    _up = addArrow(*column, true);
    _list = column->add<toolkit::VerticalScrollableGroup>();
    _list->setHeight(LIST_HEIGHT);
    _down = addArrow(*column, false);
    _list->setArrows(_up, _down);
    _bonuses = platform::create<VerticalGroup>(GAP);
    _list->addContentObject(_bonuses);

    for (int number = 1;; ++number) {
        const std::string key = "premium.bonus." + std::to_string(number);
        const std::string title = getText(key + ".title", ""), description = getText(key + ".description", "");
        if (title.empty() || description.empty())
            return;
        const std::string icon = dic().getArt(key + ".icon").empty() ? "premium.bonus.icon" : key + ".icon";
        _bonuses->add<PremiumBonusView>(icon, title, description);
    }
}

void PremiumSubscriptionWindow::addOptions(toolkit::Group& row) {
    const auto column = row.add<VerticalGroup>(GAP, HorizontalAlign::CENTER);
    const auto crown = column->add<SimpleGroup>();
    crown->add<GameImage>("rewards.halo")->fill().center().margin().setTo(-CROWN_LIGHT);
    crown->add<GameImage>("premium.picture")->center();
    _statusText = column->add<GameTextField>(HEADING);
    const auto options = column->add<HorizontalGroup>(GAP);
    for (const auto& option : _subscription->intervalRewardOptions())
        options->add<PremiumOptionView>(option);
    options->addEventListener(PremiumOptionView::TRIGGERED, whileAlive([this](platform::Event& event) {
        event.stopPropagation();
        const auto& tile = dynamic_cast<PremiumOptionView&>(*event.target());
        BillingManager::getInstance().buyIntervalRewardOption(tile.option(), false);
        close();
    }));
}

void PremiumSubscriptionWindow::updateStatus() {
    const auto* countdown = _subscription->activeCountdown();
    const int seconds = countdown ? countdown->countdown() : 0;
    if (seconds > 0) {
        _statusText->setText(
            getText("premium.time_left") + " " + data::TimeUtils::secondsToTimeString(seconds, true, true));
        return;
    }
    TimeController::removeSecondsHandler({this, &PremiumSubscriptionWindow::updateStatus});
    _statusText->setTextKey("premium.buy");
}

} // namespace game::ui
