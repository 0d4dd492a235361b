#pragma once

#include "display/DisplayObject.h"

#include <vector>

namespace display {

/// Holds children and owns them; the first lies lowest. Every way in and out leads through `addChildAt` and
/// `removeChildAt`.
class Container : public DisplayObject {
public:
    int childCount() const { return int(_children.size()); }
    const std::shared_ptr<DisplayObject>& childAt(int index) const { return _children.at(size_t(index)); }
    const std::vector<std::shared_ptr<DisplayObject>>& children() const { return _children; }
    /// -1 when it is not ours.
    int childIndex(const DisplayObject& child) const;
    virtual void setChildIndex(const DisplayObject& child, int index);

    /// Makes a child and adds it on top.
    template <class T, class... Args>
    std::shared_ptr<T> add(Args&&... args) {
        auto child = platform::create<T>(std::forward<Args>(args)...);
        addChild(child);
        return child;
    }
    void addChild(std::shared_ptr<DisplayObject> child) { addChildAt(std::move(child), childCount()); }
    /// A child that has a parent moves here, alive.
    virtual void addChildAt(std::shared_ptr<DisplayObject> child, int index);

    void removeChild(const DisplayObject& child, bool isDisposed = false);
    virtual std::shared_ptr<DisplayObject> removeChildAt(int index, bool isDisposed = false);
    virtual void removeAllChildren(bool isDisposed = false);

    Rectangle bounds(const DisplayObject* target) const override;
    DisplayObject* hitTest(Point local, bool isForTouch = false) override;
    /// Runs before drawing on all visible containers, parents first, whenever something has changed: sizes settle here,
    /// since drawing changes nothing. What it changes itself brings it another run with the next frame.
    virtual void prerender() {}
    void prerenderTree();
    void render(Painter& painter) override;

protected:
    Container() { _isContainer = true; }
    void destroy() override;

private:
    friend class Painter;

    /// Where our corners lie in the last picture, and what else they came from: as long as nothing of it changes, they
    /// are taken from there.
    struct Drawn {
        uint64_t picture = 0;
        Matrix matrix;
        Rectangle view;
        double alpha = 1;
        BlendMode blendMode;
        uint32_t added = 0;
        size_t firstCommand = 0;
        size_t firstCorner = 0;
        size_t endCorner = 0;
    };

    std::vector<std::shared_ptr<DisplayObject>> _children;
    Drawn _drawn;
    int _innerContainers = 0; ///< Among the children: a heap of sprites is not walked for nothing.
};

/// A container that shows its children only inside a rectangle of its own coordinates.
class Sprite : public Container {
public:
    const Rectangle& clip() const { return _clip; }
    /// Empty: no clip.
    void setClip(const Rectangle& clip) { set(_clip, clip); }

    DisplayObject* hitTest(Point local, bool isForTouch = false) override;
    void render(Painter& painter) override;

protected:
    Sprite() = default;

private:
    Rectangle _clip;
};

} // namespace display
