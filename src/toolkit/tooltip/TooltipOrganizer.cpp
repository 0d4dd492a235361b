#include "toolkit/tooltip/TooltipOrganizer.h"

#include "display/Display.h"
#include "display/FrameClock.h"
#include "toolkit/utils/FocusOrganizer.h"

#include <cmath>

namespace toolkit {

using display::DisplayObject;
using display::Rectangle;
using display::TouchPhase;
using Carrier = SmartDisplayObjectContainer;

namespace {

constexpr double SHOW_BY_HOVER_DELAY = 0.25;

class Layer : public platform::Object {
public:
    std::shared_ptr<Carrier> view;
    bool isEnabled = true;
    std::weak_ptr<Carrier> carrier; ///< Of the shown one; none for a foreign one.
    std::shared_ptr<DisplayObject> tooltip;
    bool isForeign = false;

    void show(const TooltipSource& source, const Rectangle& bounds) {
        hide();
        FocusOrganizer::clearFocus();
        const auto made = source.factory();
        made->setData(source.data);
        tooltip = std::dynamic_pointer_cast<DisplayObject>(made);
        if (auto* smart = dynamic_cast<Carrier*>(tooltip.get()))
            smart->updateSize(); // It places itself by its size.
        made->setTargetPosition(bounds);
        view->addChild(tooltip);
    }

    void show(Carrier& object) {
        if (!isEnabled || !object.tooltip() || carrier.lock().get() == &object)
            return;
        const auto source = *object.tooltip();
        show(source, object.matrixTo(view.get()).bounds(object.touchArea()));
        carrier = std::static_pointer_cast<Carrier>(object.shared_from_this());
        object.addEventListener(DisplayObject::REMOVED_FROM_STAGE, {this, &Layer::hide});
    }

    void hide() {
        if (const auto shown = std::exchange(tooltip, nullptr))
            shown->removeFromParent(true);
        if (const auto former = carrier.lock())
            former->removeEventListener(DisplayObject::REMOVED_FROM_STAGE, {this, &Layer::hide});
        carrier.reset();
        isForeign = false;
        forgetTouch();
    }

    void handleTouch(display::TouchEvent& event) {
        if (!isEnabled || isForeign)
            return;
        auto& touch = event.touch();
        const auto object = carrierUnder(touch);
        if (!object) {
            if (_touched.lock() || tooltip)
                hide();
            _touched.reset();
            return;
        }
        if (object != _touched.lock()) {
            hide();
            _touched.reset();
            if (touch.isCancelled)
                return;
            _touched = object;
        }
        follow(touch, *object);
    }

private:
    static std::shared_ptr<Carrier> carrierUnder(const display::Touch& touch) {
        // Touches inside a carrier are its own, whatever stands there.
        auto object = std::dynamic_pointer_cast<Carrier>(touch.target());
        return object && object->tooltip() ? object : nullptr;
    }

    void follow(const display::Touch& touch, Carrier& object) {
        const auto hasStrayed = [&] {
            return std::max(std::abs(touch.position.x - _start.x), std::abs(touch.position.y - _start.y)) >=
                   TooltipOrganizer::tooltipDragLimit;
        };
        if (touch.phase == TouchPhase::BEGAN) {
            _isDown = !touch.isCancelled;
            _start = touch.position;
        } else if (touch.phase == TouchPhase::HOVER) {
            if (!_hovering.isRunning() && !_isDown)
                _hovering = display::FrameClock::game().delayCall({this, &Layer::showTouched}, SHOW_BY_HOVER_DELAY);
        } else if (touch.phase == TouchPhase::MOVED || touch.phase == TouchPhase::INTERRUPTED) {
            if (hasStrayed() || touch.phase == TouchPhase::INTERRUPTED)
                forgetTouch();
        } else if (std::exchange(_isDown, false)) {
            const bool isTap = !hasStrayed(); // Also when a button has used it: phones have no other way to a tooltip.
            forgetTouch();
            if (isTap)
                show(object);
        }
    }

    void showTouched() {
        if (const auto rested = _touched.lock())
            show(*rested);
    }

    void forgetTouch() {
        _hovering.stop();
        _isDown = false;
    }

    std::weak_ptr<Carrier> _touched; ///< What the present touches are about.
    bool _isDown = false;
    display::Point _start;
    display::Scheduled _hovering;
};

std::shared_ptr<Layer>& layer() {
    static std::shared_ptr<Layer> instance;
    return instance;
}

} // namespace

double TooltipOrganizer::tooltipDragLimit = 30;

void TooltipOrganizer::init(std::shared_ptr<Carrier> tooltipLayer) {
    layer() = platform::create<Layer>();
    layer()->view = std::move(tooltipLayer);
    layer()->view->stage()->addEventListener(display::TouchEvent::TOUCH, {layer().get(), &Layer::handleTouch});
}

void TooltipOrganizer::showNewTooltip(Carrier& carrier) {
    if (layer())
        layer()->show(carrier);
}

void TooltipOrganizer::showForeignTooltip(const TooltipSource& tooltip, const Rectangle& bounds) {
    if (!layer())
        return;
    layer()->show(tooltip, bounds);
    layer()->isForeign = true;
}

void TooltipOrganizer::hideCurrentTooltip() {
    if (layer())
        layer()->hide();
}

void TooltipOrganizer::setEnabled(bool isEnabled) {
    if (!layer())
        return;
    layer()->isEnabled = isEnabled;
    if (!isEnabled)
        layer()->hide();
}

void TooltipOrganizer::handleTooltipChanged(Carrier& carrier) {
    if (!layer() || layer()->carrier.lock().get() != &carrier)
        return;
    layer()->hide();
    if (carrier.tooltip())
        layer()->show(carrier);
}

} // namespace toolkit
