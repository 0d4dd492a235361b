#include "display/DisplayObject.h"

#include "display/Container.h"
#include "display/Filter.h"
#include "display/Stage.h"
#include "platform/Error.h"

#include <bit>
#include <numbers>
#include <tuple>

namespace display {

namespace {

/// Sine and cosine, to 12 digits and several times as fast as the library's; whole quarters of a turn come out exact,
/// so that what lies upright is known to.
std::pair<double, double> sinCos(double radians) {
    constexpr double QUARTER = std::numbers::pi / 2;
    constexpr double ROUNDING = 0x1.8p52; // Among numbers of this size there are no fractions.
    if (!(std::abs(radians) < 1e6))
        return {std::sin(radians), std::cos(radians)};
    const double rounded = radians * (1 / QUARTER) + ROUNDING;
    const double r = radians - (rounded - ROUNDING) * QUARTER;
    // Both series at once, in parts that do not wait for each other.
    using Pair = double __attribute__((vector_size(16)));
    const Pair q{r * r, r * r}, q2 = q * q, q4 = q2 * q2;
    const Pair sum = (Pair{1, 1} - q * Pair{1 / 6.0, 1 / 2.0}) +
                     q2 * (Pair{1 / 120.0, 1 / 24.0} - q * Pair{1 / 5040.0, 1 / 720.0}) +
                     q4 * ((Pair{1 / 362880.0, 1 / 40320.0} - q * Pair{1 / 39916800.0, 1 / 3628800.0}) +
                              q2 * Pair{1 / 6227020800.0, 1 / 479001600.0});
    const double sin = r * sum[0], cos = sum[1];
    // Each quarter of a turn swaps them and turns a sign. Without a branch: no processor guesses angles.
    static constexpr double SINES[] = {0, 1, 0, -1}, COSINES[] = {1, 0, -1, 0};
    const auto quarter = std::bit_cast<uint64_t>(rounded) % 4;
    return {sin * COSINES[quarter] + cos * SINES[quarter], cos * COSINES[quarter] - sin * SINES[quarter]};
}

} // namespace

DisplayObject::~DisplayObject() {
    if (_extras && _extras->mask && _extras->mask->_extras->masked == this)
        _extras->mask->_extras->masked = nullptr;
}

void DisplayObject::destroy() {
    removeFromParent();
    if (_extras && _extras->mask)
        setMask(nullptr);
    EventDispatcher::destroy();
}

platform::EventDispatcher* DisplayObject::eventParent() const {
    return _parent;
}

void DisplayObject::listenerAdded(std::string_view type) {
    if (type == ENTER_FRAME)
        Stage::addFrameListener(*this);
}

DisplayObject::Extras& DisplayObject::extras() {
    if (!_extras)
        _extras = std::make_unique<Extras>();
    return *_extras;
}

void DisplayObject::setRotation(double radians) {
    if (_rotation == radians)
        return;
    std::tie(_sin, _cos) = sinCos(radians);
    setInParent(_rotation, radians);
}

const std::string& DisplayObject::name() const {
    static const std::string none;
    return _extras ? _extras->name : none;
}

void DisplayObject::setName(std::string name) {
    extras().name = std::move(name);
}

const std::shared_ptr<DisplayObject>& DisplayObject::mask() const {
    static const std::shared_ptr<DisplayObject> none;
    return _extras ? _extras->mask : none;
}

void DisplayObject::setMask(std::shared_ptr<DisplayObject> mask) {
    auto& current = extras().mask;
    if (current == mask)
        return;
    if (current) {
        current->_isMask = false;
        current->_isSpecial = current->mask() || current->filter();
        current->extras().masked = nullptr;
    }
    if (mask) {
        mask->_isMask = mask->_isSpecial = true;
        mask->extras().masked = this;
    }
    current = std::move(mask);
    _isSpecial = _isMask || current || _extras->filter;
    changed();
}

const std::shared_ptr<Filter>& DisplayObject::filter() const {
    static const std::shared_ptr<Filter> none;
    return _extras ? _extras->filter : none;
}

void DisplayObject::setFilter(std::shared_ptr<Filter> filter) {
    if (this->filter() == filter)
        return;
    extras().filter = std::move(filter);
    extras().filtered = {};
    _isSpecial = _isMask || _extras->mask || _extras->filter;
    tellAbove();
}

Container* DisplayObject::parent() const {
    return static_cast<Container*>(_parent);
}

void DisplayObject::tellOthers() {
    if (_isMask && _extras->masked)
        _extras->masked->changed();
    if (!_parent)
        _lastChange = ++_changeCount; // How a root lies is told by itself.
}

double DisplayObject::width() const {
    return bounds(_parent).width;
}

double DisplayObject::height() const {
    return bounds(_parent).height;
}

void DisplayObject::setWidth(double width) {
    setScaleX(1);
    const double natural = this->width();
    if (natural > 0)
        setScaleX(width / natural);
}

void DisplayObject::setHeight(double height) {
    setScaleY(1);
    const double natural = this->height();
    if (natural > 0)
        setScaleY(height / natural);
}

const DisplayObject& DisplayObject::root() const {
    const DisplayObject* object = this;
    while (object->_parent)
        object = object->_parent;
    return *object;
}

Stage* DisplayObject::stage() const {
    return const_cast<Stage*>(dynamic_cast<const Stage*>(&root()));
}

bool DisplayObject::isInside(const DisplayObject& ancestor) const {
    for (const DisplayObject* object = this; object; object = object->_parent)
        if (object == &ancestor)
            return true;
    return false;
}

void DisplayObject::removeFromParent(bool isDisposed) {
    if (_parent)
        parent()->removeChild(*this, isDisposed);
    else if (isDisposed)
        dispose();
}

void DisplayObject::setMatrix(const Matrix& m) {
    const double scaleX = std::hypot(m.a, m.b);
    const double determinant = m.a * m.d - m.b * m.c;
    setScaleX(scaleX);
    setScaleY(scaleX > 0 ? determinant / scaleX : std::hypot(m.c, m.d));
    setRotation(std::atan2(m.b, m.a));
    const Point pivot = Matrix{m.a, m.b, m.c, m.d, 0, 0}.apply({_pivotX, _pivotY});
    setPosition(m.tx + pivot.x, m.ty + pivot.y);
}

Matrix DisplayObject::matrixTo(const DisplayObject* target) const {
    Matrix up;
    for (const DisplayObject* object = this; object != target && object->_parent; object = object->_parent)
        up = object->matrix() * up;
    if (!target || isInside(*target))
        return up;
    // Beside us in the tree: over the root and down again.
    return target->matrixTo(nullptr).inverted() * up;
}

Point DisplayObject::localToGlobal(Point point) const {
    return matrixTo(nullptr).apply(point);
}

Point DisplayObject::globalToLocal(Point point) const {
    return matrixTo(nullptr).inverted().apply(point);
}

bool DisplayObject::isShownAt(Point local) const {
    const auto& mask = this->mask();
    if (!mask)
        return true;
    const Matrix place = mask->parent() ? mask->matrixTo(this) : mask->matrix();
    return mask->bounds(mask.get()).contains(place.inverted().apply(local));
}

DisplayObject* DisplayObject::hitTest(Point local, bool isForTouch) {
    if (isForTouch && (!_isVisible || !_isTouchable))
        return nullptr;
    if (!isShownAt(local))
        return nullptr;
    return bounds(this).contains(local) ? this : nullptr;
}

} // namespace display
