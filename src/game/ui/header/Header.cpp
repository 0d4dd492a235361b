#include "game/ui/header/Header.h"

#include "corelib/Logger.h"
#include "display/Display.h"
#include "game/core/Core.h"
#include "game/navigation/ScreenManager.h"
#include "game/ui/header/HeaderCountersFactory.h"

namespace game::ui {

using navigation::ScreenManager;

namespace {

std::weak_ptr<platform::Object> shownHeader; ///< There is one at a time.

struct AmountsHold {
    explicit AmountsHold(int id) : resourceId(id) { follow(false); }
    ~AmountsHold() { follow(true); }
    void follow(bool isFollowing) const {
        const auto header = std::static_pointer_cast<Header>(shownHeader.lock());
        if (header && !header->isDisposed())
            header->setAutoUpdate(isFollowing, resourceId);
    }

    const int resourceId;
};

} // namespace

void Header::initInstance() {
    HeaderLayout::initInstance();
    shownHeader = weak_from_this();
    setHeight(HEIGHT);
    setVisible(false);
    backButton->addEventListener(
        GreenButton::TRIGGERED, {this, [] { ScreenManager::getInstance().handleBackButton(); }});
    settingsButton->addEventListener(
        GreenButton::TRIGGERED, {this, [] { ScreenManager::getInstance().openScreenByName("settings"); }});
    display::Display::current()->stage().addEventListener(platform::KeyEvent::DOWN, {this, &Header::handleKey});
}

/// Open windows have stopped the key before it comes here.
void Header::handleKey(platform::KeyEvent& event) {
    const bool isBack = event.code == platform::Key::ESCAPE || event.code == platform::Key::BACK;
    if (isBack && visible() && backButton->visible() && core::Core::game().inputLocks().state().isTouchable)
        ScreenManager::getInstance().handleBackButton();
}

void Header::setHeaderData(const HeaderData& data) {
    setVisible(data.needShowHeader);
    if (!data.needShowHeader)
        return;
    bgImage->setVisible(data.needHeaderBg);
    setBackButtonVisible(data.needBackButton);
    if (data.title.empty() && !data.titleKey.empty()) {
        titleTextField->setVisible(true);
        titleTextField->setTextKey(data.titleKey);
    } else {
        setTitleText(data.title);
    }
    showCounters(data.counterTypes);
}

void Header::setTitleText(const std::string& text) {
    titleTextField->setVisible(!text.empty());
    if (!text.empty())
        titleTextField->setText(text);
}

void Header::showCounters(const std::vector<std::string>& types) {
    buttonsGroup->removeAllChildren();
    auto former = std::exchange(_counters, {});
    for (const auto& type : types) {
        auto& counter = _counters[type];
        counter = former.contains(type) ? former.extract(type).mapped() : createHeaderCounter(type);
        counter->setAutoUpdate(true); // Amounts are held for the former screen alone: here he may buy.
        buttonsGroup->addChild(counter);
    }
    for (const auto& [type, counter] : former)
        counter->dispose();
    updateSize();
}

void Header::setAutoUpdate(bool isFollowing, int resourceId) {
    corelib::Logger::logInfo(this, std::string("setAutoUpdate: ") + (isFollowing ? "true" : "false"));
    for (const auto& [type, counter] : _counters)
        if (resourceId == ALL_AMOUNTS || resourceId == counter->resourceId())
            counter->setAutoUpdate(isFollowing);
}

std::shared_ptr<void> Header::holdAmounts(int resourceId) {
    static std::map<int, std::weak_ptr<void>> held;
    auto hold = held[resourceId].lock();
    if (!hold)
        held[resourceId] = hold = std::make_shared<AmountsHold>(resourceId);
    return hold;
}

std::shared_ptr<HeaderCounter> Header::getCounterByType(const std::string& type) const {
    const auto counter = _counters.find(type);
    return counter == _counters.end() ? nullptr : counter->second;
}

} // namespace game::ui
