#include "game/ui/header/Header.h"

#include "corelib/Logger.h"
#include "display/Display.h"
#include "game/core/Core.h"
#include "game/managers/ScreenManager.h"

namespace game::ui {

using managers::ScreenManager;
using toolkit::Anchor;
using toolkit::HorizontalGroup;
using toolkit::VerticalAlign;

void HeaderLayout::createChildren() {
    SimpleGroup::createChildren();
    _bgImage = add<GameImage>("header.bg");
    _bgImage->setWidthType(toolkit::SizeType::FILL);

    const auto row = [this](Anchor anchor, double gap) {
        const auto group = add<HorizontalGroup>();
        group->setGap(gap);
        group->setVAlign(VerticalAlign::CENTER);
        group->place(anchor, {.left = 10, .right = 10});
        return group;
    };
    const auto button = [](HorizontalGroup& group, const char* icon) {
        const auto made = group.add<GreenButton>();
        made->setSmall(true);
        made->setIconTextureKey(icon);
        return made;
    };
    const auto left = row(Anchor::LEFT, 20);
    _backButton = button(*left, "icon.back");
    _titleTextField = left->add<GameTextField>(BitmapTextFormats::MEDIUM_66_WHITE);

    const auto right = row(Anchor::RIGHT, 15);
    _buttonsGroup = right->add<HorizontalGroup>();
    _buttonsGroup->setGap(25);
    _buttonsGroup->setVAlign(VerticalAlign::CENTER);
    _buttonsGroup->setRenderByLayersEnabled(true);
    _settingsButton = button(*right, "settings.button");
}

void Header::initInstance() {
    HeaderLayout::initInstance();
    setHeight(HEIGHT);
    setVisible(false);
    _backButton->addEventListener(GreenButton::TRIGGERED,
                                  {this, [] { ScreenManager::getInstance().handleBackButton(); }});
    _settingsButton->addEventListener(GreenButton::TRIGGERED,
                                      {this, [] { ScreenManager::getInstance().openScreenByName("settings"); }});
    display::Display::current()->stage().addEventListener(platform::KeyEvent::DOWN, {this, &Header::handleKey});
}

/// Open windows have stopped the key before it comes here.
void Header::handleKey(platform::KeyEvent& event) {
    const bool isBack = event.code == platform::Key::ESCAPE || event.code == platform::Key::BACK;
    if (isBack && visible() && _backButton->visible() && core::Core::game().inputLocks().state().isTouchable)
        ScreenManager::getInstance().handleBackButton();
}

void Header::setHeaderData(const HeaderData& data) {
    setVisible(data.needShowHeader);
    if (!data.needShowHeader)
        return;
    _bgImage->setVisible(data.needHeaderBg);
    setBackButtonVisible(data.needBackButton);
    if (data.title.empty() && !data.titleKey.empty()) {
        _titleTextField->setVisible(true);
        _titleTextField->setTextKey(data.titleKey);
    } else {
        setTitleText(data.title);
    }
    showCounters(data.counterTypes);
}

void Header::setTitleText(const std::string& text) {
    _titleTextField->setVisible(!text.empty());
    if (!text.empty())
        _titleTextField->setText(text);
}

void Header::showCounters(const std::vector<std::string>& types) {
    _buttonsGroup->removeAllChildren();
    auto former = std::exchange(_counters, {});
    for (const auto& type : types) {
        auto& counter = _counters[type];
        counter = former.contains(type) ? former.extract(type).mapped() : createHeaderCounter(type);
        _buttonsGroup->addChild(counter);
    }
    for (const auto& [type, counter] : former)
        counter->dispose();
    updateSize();
}

void Header::setAutoUpdate(bool isFollowing) {
    corelib::Logger::logInfo(this, std::string("setAutoUpdate: ") + (isFollowing ? "true" : "false"));
    for (const auto& [type, counter] : _counters)
        counter->setAutoUpdate(isFollowing);
}

std::shared_ptr<HeaderCounter> Header::getCounterByType(const std::string& type) const {
    const auto counter = _counters.find(type);
    return counter == _counters.end() ? nullptr : counter->second;
}

} // namespace game::ui
