#include "toolkit/popup/PopupOrganizer.h"

#include "display/Display.h"
#include "display/Image.h"
#include "display/TouchEvent.h"
#include "display/Tween.h"
#include "toolkit/stage/StageSizeProcessor.h"
#include "toolkit/utils/FocusOrganizer.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

namespace toolkit {

using display::FrameClock;
using display::Point;
using display::Quad;
using display::Rectangle;

namespace {

constexpr double BG_SHOW_TIME = 0.6;
constexpr double BG_HIDE_TIME = 0.3;
constexpr double SHOW_DELAY = 0.1;
constexpr double SHOW_TIME = 0.2;
constexpr double SAME_PLACE = 100; // Two quick taps lie no further apart.

// The window goes before whoever else hears the Back key.
constexpr int KEY_PRIORITY = 100;

struct OpenPopup {
    std::shared_ptr<PopupContainer> object;
    std::shared_ptr<Quad> background;
    Point position; ///< Where it was put; moves with the middle of the stage.
    double openTime;
};

// The end of a session stops the game's clock, and a window that half faded would stay for good.
FrameClock& windowClock() {
    return FrameClock::application();
}

// Follows the stage's size and the player for the organizer.
class Layer : public platform::Object, public IStageResizeListener {
public:
    std::shared_ptr<SmartDisplayObjectContainer> view;
    std::vector<OpenPopup> popups; ///< The top one last.
    std::vector<Rectangle> ignoredRects;
    bool isTopControlled = true;
    bool hasTouchBegunOutside = false;
    std::optional<Point> tapOnWindow; ///< Where the last tap was, if a window took it.
    double closeTime = -1;
    int fadingBackgrounds = 0;
    Point middle;

    void place(std::shared_ptr<SmartDisplayObjectContainer> layerView) {
        view = std::move(layerView);
        middle = {StageSizeProcessor::halfWidth(), StageSizeProcessor::halfHeight()};
        StageSizeProcessor::registerListener(this);
        handleStageResize(StageSizeProcessor::width(), StageSizeProcessor::height());
        auto& display = *display::Display::current();
        display.stage().addEventListener(display::TouchEvent::BEFORE_TOUCH, {this, &Layer::handleTouch});
        display.stage().addEventListener(platform::KeyEvent::DOWN, {this, &Layer::handleKey}, KEY_PRIORITY);
    }
    ~Layer() override { StageSizeProcessor::unregisterListener(this); }

    OpenPopup* find(const PopupContainer& popup) {
        const auto found =
            std::find_if(popups.begin(), popups.end(), [&](const auto& open) { return open.object.get() == &popup; });
        return found == popups.end() ? nullptr : &*found;
    }

    void handleStageResize(int width, int height) override {
        const Point change{width / 2.0 - middle.x, height / 2.0 - middle.y};
        middle = {width / 2.0, height / 2.0};
        for (auto& popup : popups)
            popup.position = {popup.position.x + change.x, popup.position.y + change.y};
        view->setSize(width, height);
        view->updateSize(); // Who is centred finds his own place by it.
        for (auto& popup : popups) {
            popup.object->setPosition(popup.object->widthType() == SizeType::FILL ? 0 : std::trunc(popup.position.x),
                popup.object->heightType() == SizeType::FILL ? 0 : std::trunc(popup.position.y));
            if (popup.background)
                popup.background->resize(width, height);
        }
        FocusOrganizer::clearFocus();
    }

    void centre(PopupContainer& popup) const {
        if (popup.autoCentering)
            popup.setPosition(std::trunc((StageSizeProcessor::width() - popup.width()) / 2),
                std::trunc((StageSizeProcessor::height() - popup.height()) / 2));
    }

    PopupContainer* controlledPopup() const {
        return isTopControlled && !popups.empty() && !popups.back().object->isModal ? popups.back().object.get()
                                                                                    : nullptr;
    }

private:
    void handleKey(platform::KeyEvent& event) {
        if (popups.empty() || (event.code != platform::Key::ESCAPE && event.code != platform::Key::BACK))
            return;
        event.stopImmediatePropagation(); // One press, one effect: nobody goes back below an open window.
        if (auto* popup = controlledPopup())
            popup->close();
    }

    void handleTouch(display::TouchEvent& event) {
        auto& touch = event.touch();
        if (touch.phase == display::TouchPhase::BEGAN && isTooSoon(touch))
            touch.isCancelled = true;
        if (touch.isCancelled)
            return;
        auto* popup = controlledPopup();
        const bool hasEnded = touch.phase == display::TouchPhase::ENDED;
        if (hasEnded)
            tapOnWindow = popup || touch.involves(*view) ? std::optional(touch.position) : std::nullopt;
        if (!popup)
            return;
        if (touch.phase == display::TouchPhase::BEGAN) {
            hasTouchBegunOutside = isOutside(*popup, touch);
        } else if (hasEnded && std::exchange(hasTouchBegunOutside, false) && isOutside(*popup, touch)) {
            touch.isCancelled = true; // What lies under the finger is not meant.
            popup->close();
        }
    }

    /// Whoever taps on means what he saw there, not what a window has only just brought below his finger or laid bare.
    bool isTooSoon(const display::Touch& touch) const {
        const double justNow = windowClock().time() - PopupOrganizer::TIME_TO_SEE;
        const auto isNewBelow = [&](const OpenPopup& popup) {
            return popup.openTime > justNow && (!popup.object->isModal || touch.involves(*popup.object));
        };
        const auto isWhereTheLastWas = [&] {
            return std::hypot(touch.position.x - tapOnWindow->x, touch.position.y - tapOnWindow->y) < SAME_PLACE;
        };
        return std::ranges::any_of(popups, isNewBelow) || (closeTime > justNow && tapOnWindow && isWhereTheLastWas());
    }

    bool isOutside(const PopupContainer& popup, const display::Touch& touch) const {
        const Point place = touch.positionIn(*view);
        const auto contains = [&](const Rectangle& ignored) { return ignored.contains(place); };
        return popup.contentRect() && std::none_of(ignoredRects.begin(), ignoredRects.end(), contains) &&
               !popup.contentRect()->contains({place.x - popup.x(), place.y - popup.y()});
    }
};

std::shared_ptr<Layer>& layer() {
    static std::shared_ptr<Layer> instance;
    return instance;
}

using Popups = std::vector<std::shared_ptr<PopupContainer>>;

// What can't be shown yet, in the order of its opening.
Popups& waiting() {
    static Popups popups;
    return popups;
}

Popups all() {
    Popups popups = waiting();
    if (layer())
        for (const auto& open : layer()->popups)
            popups.push_back(open.object);
    return popups;
}

void fadeIn(OpenPopup& popup, double bgAlpha) {
    auto& clock = windowClock();
    if (popup.background) {
        popup.background->setAlpha(0.01);
        clock.tween(popup.background, BG_SHOW_TIME).fadeTo(bgAlpha);
    }
    auto* object = popup.object.get();
    object->setVisibleWithoutEvent(false);
    const auto show = [object] {
        object->setAlpha(0.4);
        object->setVisibleWithoutEvent(true);
        windowClock().tween(object, SHOW_TIME).fadeTo(1);
    };
    clock.delayCall({object, show}, SHOW_DELAY);
}

void fadeOut(const std::shared_ptr<Quad>& background) {
    auto& clock = windowClock();
    clock.removeTweens(background.get());
    background->setTouchable(false);
    ++layer()->fadingBackgrounds;
    clock.tween(background, BG_HIDE_TIME).fadeTo(0).onComplete([background] {
        --layer()->fadingBackgrounds;
        background->dispose();
    });
}

} // namespace

void PopupOrganizer::init(std::shared_ptr<SmartDisplayObjectContainer> popupLayer) {
    layer() = popupLayer ? platform::create<Layer>() : nullptr;
    if (!popupLayer)
        return;
    layer()->place(std::move(popupLayer));
    for (const auto& popup : std::exchange(waiting(), {}))
        popup->open();
}

bool PopupOrganizer::hasLayer() {
    return layer() != nullptr;
}

void PopupOrganizer::keepWaiting(PopupContainer& popup) {
    stopWaiting(popup);
    waiting().push_back(std::static_pointer_cast<PopupContainer>(popup.shared_from_this()));
}

void PopupOrganizer::stopWaiting(const PopupContainer& popup) {
    std::erase_if(waiting(), [&](const auto& each) { return each.get() == &popup; });
}

display::DisplayObject* PopupOrganizer::addPopup(std::shared_ptr<PopupContainer> popup) {
    if (!layer() || !popup)
        return nullptr;
    if (const auto* open = layer()->find(*popup)) {
        auto* background = open->background.get();
        bringToFront(*popup);
        return background;
    }
    OpenPopup added{popup, nullptr, {}, windowClock().time()};
    auto& view = *layer()->view;
    if (popup->showBg) {
        added.background = view.add<Quad>(StageSizeProcessor::width(), StageSizeProcessor::height(), popup->bgColor);
        added.background->setAlpha(popup->bgAlpha);
    }
    view.addChild(popup);
    view.updateSize();
    layer()->centre(*popup);
    added.position = {popup->x(), popup->y()};
    if (popup->animateShow)
        fadeIn(added, popup->bgAlpha);
    auto* background = added.background.get();
    layer()->popups.push_back(std::move(added));
    display::Display::current()->touches().cancel(); // A finger that is down means what lies below.
    FocusOrganizer::clearFocus();
    return background;
}

void PopupOrganizer::removePopup(PopupContainer& popup) {
    const auto* open = layer() ? layer()->find(popup) : nullptr;
    if (!open)
        return;
    const OpenPopup removed = *open;
    layer()->popups.erase(layer()->popups.begin() + (open - layer()->popups.data()));
    layer()->hasTouchBegunOutside = false;
    layer()->closeTime = windowClock().time();
    popup.removeFromParent();
    if (removed.background)
        fadeOut(removed.background);
    FocusOrganizer::clearFocus();
}

void PopupOrganizer::bringToFront(PopupContainer& popup) {
    auto* open = layer() ? layer()->find(popup) : nullptr;
    if (!open)
        return;
    auto& view = *layer()->view;
    if (open->background)
        view.setChildIndex(*open->background, view.childCount() - 1);
    view.setChildIndex(popup, view.childCount() - 1);
    auto& popups = layer()->popups;
    std::rotate(popups.begin() + (open - popups.data()), popups.begin() + (open - popups.data()) + 1, popups.end());
    layer()->centre(popup);
    FocusOrganizer::clearFocus();
}

void PopupOrganizer::centre(PopupContainer& popup) {
    if (auto* open = layer() ? layer()->find(popup) : nullptr) {
        layer()->centre(popup);
        open->position = {popup.x(), popup.y()};
    }
}

void PopupOrganizer::closeAll(const std::function<bool(const PopupContainer&)>& isKept) {
    for (const auto& popup : all())
        if (!isKept || !isKept(*popup))
            popup->close();
}

void PopupOrganizer::closeAllWhere(const std::function<bool(const PopupContainer&)>& isMeant) {
    for (const auto& popup : all()) {
        if (!isMeant(*popup))
            continue;
        popup->canBeClosed = true;
        popup->close();
    }
}

bool PopupOrganizer::hasWindows() {
    return layer() && !layer()->popups.empty();
}

bool PopupOrganizer::hasOpenObjects() {
    return hasWindows() || (layer() && layer()->fadingBackgrounds > 0);
}

void PopupOrganizer::setTopObjectControlEnabled(bool isEnabled) {
    if (layer())
        layer()->isTopControlled = isEnabled;
}

void PopupOrganizer::ignoreRectAtClosePopup(const Rectangle& rectangle) {
    if (layer())
        layer()->ignoredRects.push_back(rectangle);
}

void PopupOrganizer::clearIgnoredRect(const Rectangle& rectangle) {
    if (layer())
        std::erase(layer()->ignoredRects, rectangle);
}

} // namespace toolkit
