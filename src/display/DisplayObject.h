#pragma once

#include "display/BlendMode.h"
#include "display/Geometry.h"
#include "platform/Events.h"

#include <memory>
#include <string>
#include <vector>

namespace display {

class Container;
class Filter;
class Painter;
class Stage;
class Texture;
class TextureStorage;

/// What a layout above this library keeps of an object. The library itself never looks at it.
class LayoutPart {
protected:
    ~LayoutPart() = default;
};

/// Everything that can stand in the tree. Its state lives here; the GPU hears of it only when it is drawn.
class DisplayObject : public platform::EventDispatcher {
public:
    static constexpr std::string_view ADDED = "added";
    static constexpr std::string_view ADDED_TO_STAGE = "addedToStage";
    static constexpr std::string_view REMOVED_FROM_STAGE = "removedFromStage";
    /// A step of time, with its seconds as data (double). Heard by all who listen, but only while they are on the
    /// stage.
    static constexpr std::string_view ENTER_FRAME = "enterFrame";

    ~DisplayObject() override;

    double x() const { return _x; }
    void setX(double x) { setInParent(_x, x); }
    double y() const { return _y; }
    void setY(double y) { setInParent(_y, y); }
    void setPosition(double x, double y) { setInParent(_x, x), setInParent(_y, y); }

    /// The point of the object that stands at x, y and about which it turns and grows.
    double pivotX() const { return _pivotX; }
    void setPivotX(double x) { setInParent(_pivotX, x); }
    double pivotY() const { return _pivotY; }
    void setPivotY(double y) { setInParent(_pivotY, y); }

    /// Negative scales mirror.
    double scaleX() const { return _scaleX; }
    void setScaleX(double scale) { setInParent(_scaleX, scale); }
    double scaleY() const { return _scaleY; }
    void setScaleY(double scale) { setInParent(_scaleY, scale); }
    double scale() const { return _scaleX; }
    void setScale(double scale) { setInParent(_scaleX, scale), setInParent(_scaleY, scale); }

    /// Radians, clockwise.
    double rotation() const { return _rotation; }
    void setRotation(double radians);

    double alpha() const { return _alpha; }
    void setAlpha(double alpha) { setInParent(_alpha, alpha); }
    bool visible() const { return _isVisible; }
    virtual void setVisible(bool isVisible) { setInParent(_isVisible, isVisible); }
    /// Whether touches stop here or go to what lies below.
    bool touchable() const { return _isTouchable; }
    void setTouchable(bool isTouchable) { _isTouchable = isTouchable; }
    BlendMode blendMode() const { return _blendMode; }
    void setBlendMode(BlendMode mode) { setInParent(_blendMode, mode); }

    const std::string& name() const;
    void setName(std::string name);

    /// Shows only what this object covers. One without a parent lies in our own coordinates; one in the tree keeps its
    /// place there and is not drawn itself.
    const std::shared_ptr<DisplayObject>& mask() const;
    void setMask(std::shared_ptr<DisplayObject> mask);
    const std::shared_ptr<Filter>& filter() const;
    void setFilter(std::shared_ptr<Filter> filter);

    /// In the parent's coordinates.
    virtual double width() const;
    virtual void setWidth(double width);
    virtual double height() const;
    virtual void setHeight(double height);

    Container* parent() const;
    Stage* stage() const;
    /// The uppermost object above this one, or itself.
    const DisplayObject& root() const;
    bool isInside(const DisplayObject& ancestor) const;
    void removeFromParent(bool isDisposed = false);

    /// Visible, not wholly transparent, not scaled to nothing; anything else is skipped with all that it holds.
    bool hasVisibleArea() const { return _isVisible && _alpha != 0 && _scaleX != 0 && _scaleY != 0; }

    Matrix matrix() const {
        const double a = _cos * _scaleX, b = _sin * _scaleX, c = -_sin * _scaleY, d = _cos * _scaleY;
        return {a, b, c, d, _x - _pivotX * a - _pivotY * c, _y - _pivotX * b - _pivotY * d};
    }
    /// Sets place, scale and rotation so that they amount to the matrix, as far as they can.
    void setMatrix(const Matrix& matrix);
    /// From our own coordinates to those of another object in the same tree; null is the root's.
    Matrix matrixTo(const DisplayObject* target) const;
    Point localToGlobal(Point point) const;
    Point globalToLocal(Point point) const;

    /// The rectangle round this object in another's coordinates; null means our own.
    virtual Rectangle bounds(const DisplayObject* target) const = 0;
    /// The object at this point of our own coordinates, or null. For touches, what is invisible or not touchable
    /// answers null.
    virtual DisplayObject* hitTest(Point local, bool isForTouch = false);
    /// Null: no layout measures or moves this object.
    virtual LayoutPart* layoutPart() { return nullptr; }
    virtual void render(Painter& painter) = 0;

    /// A rectangle without holes: as a mask it is a mere clip.
    virtual bool isPlainRectangle() const { return false; }

    /// What we show in our own coordinates is different now. Setters call it: a picture that is kept of us, and the
    /// screen itself, are drawn again only when somebody did.
    void changed() {
        if (_lastChange > _lookedAt)
            return; // Noted since somebody looked, and so it is by all above.
        _lastChange = ++_changeCount;
        tellAbove();
    }
    /// Of what this object shows, since somebody looked; later ones need not be counted.
    uint64_t lastChange() const { return _lastChange; }
    static uint64_t changeCount() { return _changeCount; }
    /// What changes from now on has a higher count than this.
    static uint64_t lookAtChanges() { return _lookedAt = _changeCount; }
    /// What a texture or a filter shows is different, though no object is.
    static void picturesChanged() { ++_changeCount; }
    /// Something that objects follow without being told: nothing that is kept of them is good any more.
    static void allChanged() { _allChangedAt = ++_changeCount; }

protected:
    DisplayObject() = default;
    void destroy() override;
    /// Without a mask all that we are is shown.
    bool isShownAt(Point local) const;
    EventDispatcher* eventParent() const override;
    void listenerAdded(std::string_view type) override;

    /// Stores what this object is like in its own coordinates.
    template <class T>
    void set(T& field, T value) {
        if (field == value)
            return;
        field = value;
        changed();
    }

private:
    friend class Container;
    friend class Painter;

    struct Extras {
        std::string name;
        std::shared_ptr<DisplayObject> mask;
        DisplayObject* masked = nullptr; ///< Whose mask we are.
        std::shared_ptr<Filter> filter;
        /// What the filter worked on, good until something in it changes.
        struct {
            std::shared_ptr<const Texture> picture;
            Rectangle area;
            double sharpness = 0; ///< Pixels for each unit of ours.
            double margin = 0;
            uint64_t lookedAt = 0;
            int context = 0;
            std::vector<const TextureStorage*> sources; ///< All textures that it shows,
            uint64_t sourcesLookedAt = 0;               ///< as they were then.
        } filtered;
    };
    Extras& extras();

    /// Stores how this object lies in what is above it: a picture kept of us alone stays good.
    template <class T>
    void setInParent(T& field, T value) {
        if (field == value)
            return;
        field = value;
        tellAbove();
    }
    void tellAbove() {
        if (_parent)
            _parent->changed();
        if (!_parent || _isMask) [[unlikely]]
            tellOthers();
    }
    void tellOthers();

    static inline uint64_t _changeCount = 1;
    static inline uint64_t _lookedAt = 0;
    static inline uint64_t _allChangedAt = 0;

    uint64_t _lastChange = 0;
    DisplayObject* _parent = nullptr;
    double _x = 0;
    double _y = 0;
    double _scaleX = 1;
    double _scaleY = 1;
    double _cos = 1;
    double _sin = 0;
    double _pivotX = 0;
    double _pivotY = 0;
    double _alpha = 1;
    double _rotation = 0;
    bool _isVisible = true;
    bool _isTouchable = true;
    bool _isSpecial = false; ///< Has a mask or a filter, or is a mask: drawn the long way.
    bool _isMask = false;
    bool _isContainer = false;
    BlendMode _blendMode = BlendMode::AUTO;
    std::unique_ptr<Extras> _extras;
};

} // namespace display
