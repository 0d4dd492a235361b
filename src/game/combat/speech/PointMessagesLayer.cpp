#include "game/combat/speech/PointMessagesLayer.h"

#include "game/combat/animation/CombatActionManager.h"
#include "game/combat/animation/CombatPoints.h"
#include "platform/Numbers.h"
#include "toolkit/stage/StageSizeProcessor.h"

#include <algorithm>

namespace game::combat {

using platform::toInt;
using toolkit::StageSizeProcessor;

namespace {

constexpr double RISE = 10; ///< Of what does not stand still.

} // namespace

void PointMessagesLayer::shareRoom(
    const std::shared_ptr<PointMessagesLayer>& one, const std::shared_ptr<PointMessagesLayer>& other) {
    one->_neighbour = other;
    other->_neighbour = one;
}

std::optional<double> PointMessagesLayer::topAt(const std::string& pointName) const {
    const auto messages = _messagesByPoint.find(pointName);
    if (messages == _messagesByPoint.end() || !messages->second.shown)
        return {};
    return messages->second.shown->y();
}

void PointMessagesLayer::addMessage(const std::string& pointName, Factory factory) {
    auto& messages = _messagesByPoint[pointName];
    if (!messages.shown) {
        show(pointName, factory);
        return;
    }
    messages.waiting.push_back(std::move(factory));
    if (messages.shown->isTimeless())
        messages.shown->close();
}

void PointMessagesLayer::clearMessages(const std::string& pointName) {
    auto& messages = _messagesByPoint[pointName];
    messages.waiting.clear();
    if (messages.shown)
        messages.shown->close();
}

void PointMessagesLayer::show(const std::string& pointName, const Factory& factory) {
    const auto view = factory();
    view->updateSize();
    const auto point = CombatPoints::getPointByName(pointName);
    const double y = topFor(pointName, toInt(view->height()));

    // Nothing may lie beyond the sides of the screen.
    const double left = globalToLocal({0, 0}).x;
    const double right = globalToLocal({double(StageSizeProcessor::width()), 0}).x - view->width();
    const double x = std::max(left, std::min(right, point.x - toInt(view->width() / 2)));
    view->setPosition(x, y);
    addChild(view);
    _messagesByPoint[pointName].shown = view;
    view->addEventListener(PointMessageView::CLOSE, {this, [this, pointName] { handleClosed(pointName); }});
    view->open();
}

/// Not over what is to be read there already: a sign, or what the neighbour shows.
double PointMessagesLayer::topFor(const std::string& pointName, int height) const {
    const auto point = CombatPoints::getPointByName(pointName);
    const auto sign = CombatActionManager::areaAt(point);
    switch (place(pointName)) {
    case Stands::BELOW:
        return point.y;
    case Stands::ON:
        return sign ? sign->bottom() + RISE : point.y - height / 2;
    case Stands::ABOVE:
        break;
    }
    const auto neighbour = _neighbour.lock();
    const auto taken = neighbour ? neighbour->topAt(pointName) : std::nullopt;
    return (taken ? *taken : sign ? sign->y : point.y) - height;
}

void PointMessagesLayer::handleClosed(const std::string& pointName) {
    auto& messages = _messagesByPoint[pointName];
    std::exchange(messages.shown, nullptr)->removeFromParent(true);
    if (messages.waiting.empty())
        return;
    const Factory next = std::move(messages.waiting.front());
    messages.waiting.pop_front();
    show(pointName, next);
}

} // namespace game::combat
