#include "display/Image.h"
#include "toolkit/component/HGroup.h"
#include "toolkit/component/VGroup.h"
#include "toolkit/component/groups/Group.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <sstream>

// Sizes and places as little trees. A line is a view: its kind, what is set, and behind the bar where it comes to lie
// in its parent. Sizes are "width x height"; "fill" and "wrap" are as they say, and "wrap" is what is not set.

using namespace toolkit;
using display::DisplayObject;

namespace {

using Words = std::vector<std::string>;

Words split(const std::string& text, char separator) {
    Words words;
    std::istringstream stream(text);
    for (std::string word; std::getline(stream, word, separator);)
        if (!word.empty())
            words.push_back(word);
    return words;
}

std::shared_ptr<DisplayObject> make(const std::string& kind) {
    using platform::create;
    static const std::map<std::string, std::function<std::shared_ptr<DisplayObject>()>> KINDS{
        {"row", [] { return create<HorizontalGroup>(); }},
        {"column", [] { return create<VerticalGroup>(); }},
        {"pile", [] { return create<SimpleGroup>(); }}, // Gravity or the group's alignment places the children,
        {"board", [] { return create<Group>(); }},      // gravity alone,
        {"holder", [] { return create<SmartDisplayObjectContainer>(); }}, // nothing.
        {"view", [] { return create<SmartDisplayObjectContainer>(); }},
        {"plain", [] { return create<display::Quad>(10, 10); }}, // No view of the toolkit.
        {"oldRow", [] { return create<HGroup>(); }},
        {"oldColumn", [] { return create<VGroup>(); }},
    };
    return KINDS.at(kind)();
}

template <class Align>
Align alignOf(const std::string& word) {
    const bool isFirst = word == "left" || word == "top";
    return word.empty() ? Align() : Align(isFirst ? 1 : word == "center" ? 2 : 3);
}

void set(DisplayObject& view, const std::string& property, const std::string& value) {
    auto* part = IDisplayObject::of(&view);
    auto* group = dynamic_cast<Group*>(&view);
    const Words words = split(value, ',');
    const auto number = [&](size_t i) { return std::stod(words.at(words.size() == 1 ? 0 : i)); };
    if (property == "margin")
        part->margin().setTo(number(0), number(1), number(2), number(3));
    else if (property == "padding")
        group->padding().setTo(number(0), number(1), number(2), number(3));
    else if (property == "gravity")
        part->setHorizontalGravity(alignOf<HorizontalAlign>(words.at(0))),
            part->setVerticalGravity(alignOf<VerticalAlign>(words.at(1)));
    else if (property == "align" && dynamic_cast<HGroup*>(&view))
        dynamic_cast<HGroup&>(view).setVerticalAlign(alignOf<VerticalAlign>(value));
    else if (property == "align" && dynamic_cast<VGroup*>(&view))
        dynamic_cast<VGroup&>(view).setHorizontalAlign(alignOf<HorizontalAlign>(value));
    else if (property == "middle")
        dynamic_cast<OldGroup&>(view).setHorizontalCenter(int(number(0)));
    else if (property == "align")
        group->setHAlign(alignOf<HorizontalAlign>(words.at(0))), group->setVAlign(alignOf<VerticalAlign>(words.at(1)));
    else if (property == "gap" && dynamic_cast<HorizontalGroup*>(group))
        dynamic_cast<HorizontalGroup&>(*group).setGap(number(0));
    else if (property == "gap")
        dynamic_cast<VerticalGroup&>(*group).setGap(number(0));
    else if (property == "at")
        view.setPosition(number(0), number(1));
    else if (property == "hidden")
        view.setVisible(false);
    else if (property == "keepsHidden")
        group->setIgnoreInvisible(false);
    else if (property == "halfPixels")
        group->setPixelPerfect(false);
    else
        throw std::invalid_argument(property);
}

void setSize(DisplayObject& view, const std::string& text) {
    const auto set = [&](const std::string& size, auto setPixels, auto setType) {
        if (size == "fill")
            (IDisplayObject::of(&view)->*setType)(SizeType::FILL);
        else if (size != "wrap")
            (view.*setPixels)(std::stod(size));
    };
    set(text.substr(0, text.find('x')), &DisplayObject::setWidth, &IDisplayObject::setWidthType);
    set(text.substr(text.find('x') + 1), &DisplayObject::setHeight, &IDisplayObject::setHeightType);
}

/// The same text with the places that come out.
std::string settled(const std::string& tree) {
    std::vector<std::pair<std::string, std::shared_ptr<DisplayObject>>> lines;
    std::vector<std::shared_ptr<DisplayObject>> parents;
    for (const auto& line : split(tree, '\n')) {
        const std::string description = line.substr(0, line.find('|'));
        const Words words = split(description, ' ');
        auto view = make(words.at(0));
        double scale = 1;
        for (size_t i = 1; i < words.size(); ++i)
            if (words[i].starts_with("scale="))
                view->setScale(scale = std::stod(words[i].substr(6)));
        for (size_t i = 1; i < words.size(); ++i) {
            const auto equals = words[i].find('=');
            if (std::isdigit(words[i][0]) || words[i].starts_with("fill") || words[i].starts_with("wrap"))
                setSize(*view, words[i]);
            else if (!words[i].starts_with("scale="))
                set(*view, words[i].substr(0, equals), equals == std::string::npos ? "" : words[i].substr(equals + 1));
        }
        parents.resize(description.find_first_not_of(' ') / 2);
        if (!parents.empty())
            static_cast<display::Container&>(*parents.back()).addChild(view);
        parents.push_back(view);
        lines.emplace_back(description, view);
    }
    // Nothing may drift: a second time changes nothing.
    for (int i = 0; i < 2; ++i)
        dynamic_cast<SmartDisplayObjectContainer&>(*lines.front().second).updateSize();
    std::string text = "\n";
    for (const auto& [description, view] : lines) {
        char place[100];
        std::snprintf(place, sizeof place, "| %g,%g %gx%g\n", view->x(), view->y(), view->width(), view->height());
        text += description + place;
    }
    return text;
}

} // namespace

class Sizes : public testing::TestWithParam<const char*> {};

TEST_P(Sizes, comeOutAsDrawn) {
    EXPECT_EQ(settled(GetParam()), GetParam());
}

INSTANTIATE_TEST_SUITE_P(Rows, Sizes,
    testing::Values(R"(
row 400x50 gap=10          | 0,0 400x50
  view 100x20              | 0,0 100x20
  view fillx20             | 110,0 230x20
  view 50xfill             | 350,0 50x50
)",
        /* Shares are not rounded, places are; what was cut off does not add up. */ R"(
row 301x10                 | 0,0 301x10
  view fillx10             | 0,0 150.5x10
  view fillx10             | 150,0 150.5x10
)",
        /* Margins come out of the share. */ R"(
row 200x20                 | 0,0 200x20
  view 100x10              | 0,0 100x10
  view fillxfill margin=5  | 105,5 90x10
)",
        /* As large as its content, with paddings, margins and gaps; a hidden child takes no room, */ R"(
row padding=10,20,3,4 gap=2           | 0,0 104x42
  view 50x20 margin=5,6,7,8           | 15,10 50x20
  view 9x9 hidden                     | 0,0 9x9
  view 11x5 gravity=right,bottom      | 73,33 11x5
)",
        /* unless it keeps it. */ R"(
row gap=2 keepsHidden                 | 0,0 22x9
  view 9x9 hidden                     | 0,0 9x9
  view 11x5                           | 11,0 11x5
)",
        /* Too much content sticks out on both sides, cut toward zero even with half pixels. */ R"(
row 100x10 align=center,top halfPixels | 0,0 100x10
  view 105x10                          | -2,0 105x10
)",
        /* What fills counts as nothing in a row that wraps, but for its gap. */ R"(
row gap=5                  | 0,0 35x10
  view 30x10               | 0,0 30x10
  view fillx10             | 35,0 0x10
)",
        /* Nothing of it left: not less than nothing. */ R"(
row 50x10 gap=5            | 0,0 50x10
  view 60x10               | 0,0 60x10
  view fillx10             | 65,0 0x10
)",
        R"(
row padding=10,20,1,2      | 0,0 30x3
)"));

INSTANTIATE_TEST_SUITE_P(Columns, Sizes,
    testing::Values(R"(
column 90x200 gap=10 align=center,bottom  | 0,0 90x200
  view 50x20                              | 20,100 50x20
  view 21x30 gravity=right,top            | 69,130 21x30
  view fillx30 margin=4,5,0,0             | 4,170 81x30
)",
        R"(
column 100x100 padding=10                 | 0,0 100x100
  view 20x10                              | 10,10 20x10
  view fillxfill                          | 10,20 80x35
  view 20xfill gravity=center,top         | 40,55 20x35
)"));

INSTANTIATE_TEST_SUITE_P(Piles, Sizes,
    testing::Values(R"(
pile 101x100                                     | 0,0 101x100
  view 50x10 gravity=center,center               | 25,45 50x10
  view 20x10 gravity=right,bottom margin=0,5,0,5 | 76,85 20x10
  view 10x10 margin=3.7,0,0,0                    | 3,0 10x10
  view fillxfill margin=3.7,1,2,2                | 3,2 96.3x96
  view fillxfill margin=-9                       | -9,-9 119x118
)",
        R"(
pile 101x100 halfPixels align=center,center      | 0,0 101x100
  view 50x10                                     | 25.5,45 50x10
)",
        /* The largest child decides; plain objects of the display are neither measured nor moved. */ R"(
pile padding=1,2,3,4                  | 0,0 33x27
  view 30x10                          | 1,3 30x10
  view 10x20                          | 1,3 10x20
  plain at=70.5,70                    | 70.5,70 10x10
)",
        /* Without gravity a child stays where it was put, whatever the padding. */ R"(
board 100x100 padding=10              | 0,0 100x100
  view 20x20 at=7.9,-7.9              | 7,-7 20x20
  view 20x20 gravity=right,bottom     | 70,70 20x20
)"));

// The size that is set is seen from outside, the children live in the scaled space.
INSTANTIATE_TEST_SUITE_P(Scaled, Sizes,
    testing::Values(R"(
pile 200x100 scale=2                          | 0,0 200x100
  view fillxfill margin=10                    | 10,10 80x30
  view 20x20 gravity=right,bottom             | 80,30 20x20
)",
        /* What one sees of it takes its room. */ R"(
row gap=5                                     | 0,0 75x40
  pile scale=0.5                              | 0,0 30x20
    view 60x40                                | 0,0 60x40
  view 40x40 scale=2                          | 35,0 40x40
)",
        /* A scaled column centres across by its outer width. Windows are built on that. */ R"(
column 200x300 scale=2 align=center,center    | 0,0 200x300
  view 50x50                                  | 75,50 50x50
)"));

INSTANTIATE_TEST_SUITE_P(Holders, Sizes,
    testing::Values(R"(
holder 300x100                                | 0,0 300x100
  view fillx10 margin=10,20,0,0 at=4.5,0      | 4.5,0 270x10
  column fillxfill                            | 0,0 300x100
    view 10xfill                              | 0,0 10x100
)",
        /* Measured by what it holds, from its first layout on. */ R"(
row                                           | 0,0 60x30
  holder                                      | 0,0 50x30
    view 20x30                                | 0,0 20x30
    view 10x10 at=40,5                        | 40,5 10x10
  view 10x10                                  | 50,0 10x10
)",
        /* It has its width from its share, and its height from what it holds now. */ R"(
holder 300x100                                | 0,0 300x100
  holder fillxwrap                            | 0,0 300x40
    view 20x40                                | 0,0 20x40
)"));

// In whole pixels, with a gap of 8, and whatever it is takes its place.
INSTANTIATE_TEST_SUITE_P(Old, Sizes,
    testing::Values(R"(
oldRow align=center              | 0,0 76x25
  plain 10.6x10                  | 0,7 10.6x10
  view 20.2x25.9 hidden          | 18,0 20.2x25.9
  view 30x5 margin=50            | 46,10 30x5
)",
        R"(
oldRow wrapx100 align=bottom     | 0,0 20x100
  view 20x30                     | 0,70 20x30
)",
        R"(
oldColumn 200xwrap align=right   | 0,0 200x38
  view 20.5x10                   | 180,0 20.5x10
  view 30x20                     | 170,18 30x20
)",
        R"(
holder 300x100                   | 0,0 300x100
  oldRow middle=-10              | 89,0 101x10
    view 101x10                  | 0,0 101x10
)"));
