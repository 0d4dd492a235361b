#include "toolkit/component/SmartImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

#include <gtest/gtest.h>

#include <random>

using namespace toolkit;
using display::DisplayObject;
using platform::create;

namespace {

/// A screen that changes at random, as if somebody played for days.
class RandomScreen {
public:
    explicit RandomScreen(unsigned seed) : _random(seed) { root->setSize(1000, 800); }

    std::shared_ptr<SimpleGroup> root = create<SimpleGroup>();

    void change() {
        const auto group = any<Group>();
        const auto view = _views.empty() ? nullptr : any<DisplayObject>();
        if (!view || below(3) == 0) {
            _views.push_back(make());
            group->addChildAt(_views.back(), below(group->childCount() + 1));
            return;
        }
        auto& part = *IDisplayObject::of(view.get());
        switch (below(11)) {
        case 0:
            return view->setWidth(below(300));
        case 1:
            return view->setHeight(below(300));
        case 2:
            return part.setWidthType(below(2) ? SizeType::WRAP : SizeType::FILL);
        case 3:
            return part.setHeightType(below(2) ? SizeType::WRAP : SizeType::FILL);
        case 4:
            return view->setVisible(below(2));
        case 5:
            return part.margin().setLeft(below(20));
        case 6:
            return part.place(Anchor(below(9))), void();
        case 7:
            return group->padding().setTop(below(20));
        case 8:
            return group->setHAlign(HorizontalAlign(1 + below(3)));
        case 9:
            if (!group->isInside(*view))
                group->addChild(view);
            return;
        default:
            view->dispose();
            std::erase_if(_views, [](const auto& known) { return known->isDisposed(); });
        }
    }

    /// Where everything lies that can be seen.
    std::string picture() const { return describe(*root); }

private:
    int below(int limit) { return int(_random() % unsigned(limit)); }

    template <class T>
    std::shared_ptr<T> any() {
        for (int i = 0; i < 5 && !_views.empty(); ++i)
            if (auto found = std::dynamic_pointer_cast<T>(_views[size_t(below(int(_views.size())))]))
                return found;
        return std::dynamic_pointer_cast<T>(std::static_pointer_cast<DisplayObject>(root));
    }

    std::shared_ptr<DisplayObject> make() {
        switch (below(5)) {
        case 0:
            return create<HorizontalGroup>(below(9));
        case 1:
            return create<VerticalGroup>(below(9), HorizontalAlign::CENTER);
        case 2:
            return create<SimpleGroup>();
        case 3:
            return create<SmartDisplayObjectContainer>();
        default:
            return create<SmartImage>(Texture::fromColor(10 + below(20), 10 + below(20), 0));
        }
    }

    static std::string describe(const display::Container& container) {
        std::string text;
        for (const auto& child : container.children()) {
            if (!child->visible())
                continue;
            char place[100];
            std::snprintf(place, sizeof place, "%g,%g %gx%g ", child->x(), child->y(), child->width(), child->height());
            text += place;
            if (const auto* inner = dynamic_cast<const display::Container*>(child.get()))
                text += "(" + describe(*inner) + ") ";
        }
        return text;
    }

    std::mt19937 _random;
    std::vector<std::shared_ptr<DisplayObject>> _views;
};

} // namespace

TEST(Settling, whatChangedIsFoundWithoutLookingAtEverything) {
    for (unsigned seed = 0; seed < 300; ++seed) {
        RandomScreen screen(seed);
        for (int i = 0; i < 40; ++i) {
            screen.change();
            if (i % 3 != 0)
                continue;
            screen.root->prerenderTree();
            const std::string found = screen.picture();
            screen.root->updateSize();
            ASSERT_EQ(found, screen.picture()) << "screen " << seed << " after change " << i;
        }
    }
}
