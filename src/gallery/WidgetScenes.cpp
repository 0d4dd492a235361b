/*
 * Builds the gallery pages for the toolkit's widgets, from layouts and buttons to lists, inputs
 * and windows. Each build function fills the page it is given at fixed coordinates, using small
 * helpers that add a widget, place it and return it for further settings. States that would need a
 * mouse or a finger are set by direct calls, so a picture can be taken without input. Lists and
 * windows also rely on state shared through static calls: the stage size is set before a list is
 * made, and the organizers get their containers before a window or tooltip is shown.
 */
#include "WidgetScenes.h"

#include "Materials.h"
#include "Scenes.h"
#include "display/Display.h"
#include "toolkit/buttons/SimpleButton.h"
#include "toolkit/component/FreezableContainer.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/NewTiledImage.h"
#include "toolkit/component/RadialFillQuad.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/TiledBgGroup.h"
#include "toolkit/component/TiledImage.h"
#include "toolkit/component/TintImage.h"
#include "toolkit/component/VScale3Bar.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/component/groups/scrollable/HorizontalScrollableGroup.h"
#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"
#include "toolkit/component/progress/HScaleProgressBar.h"
#include "toolkit/component/progress/ImageProgressBar.h"
#include "toolkit/popup/PopupOrganizer.h"
#include "toolkit/stage/StageSizeProcessor.h"
#include "toolkit/text/SmartTextField.h"
#include "toolkit/text/SmartTextInput.h"
#include "toolkit/tooltip/TooltipOrganizer.h"

namespace gallery {

using namespace toolkit;
using display::Container;

namespace {

constexpr uint32_t CAPTION = 0xB9C4D6;
constexpr double RIM = 10; // Of the frame's picture, whose middle is 12 wide and high.
// With a rim on either side the picture measures 10 + 12 + 10 = 32 each way. These numbers must
// follow frame() if it changes.
constexpr double MIDDLE = 12;
constexpr uint32_t RUBY = 0xE0364A;
constexpr uint32_t SAPPHIRE = 0x3C6FE0;
constexpr uint32_t EMERALD = 0x2FA866;

std::shared_ptr<SmartTextField> addLabel(Container& parent, const std::string& text, int size = 18,
    uint32_t color = 0xFFFFFF, std::string_view align = "left") {
    auto label = parent.add<SmartTextField>(TextFormat{.font = "white", .size = size, .color = color, .align = align});
    label->setText(text);
    return label;
}

void addCaption(Container& page, const std::string& text, double x, double y) {
    addLabel(page, text, 18, CAPTION)->setPosition(x, y);
}

// Arguments after the position go to the constructor of T. The result keeps the type T, so a
// caller can go on with setters that a plain display object lacks.
template <class T, class... Args>
std::shared_ptr<T> addAt(Container& page, double x, double y, Args&&... args) {
    auto view = page.add<T>(std::forward<Args>(args)...);
    view->setPosition(x, y);
    return view;
}

/// A group on a frame, to see where it ends.
template <class Layout>
std::shared_ptr<Layout> addFramed(Container& page, const display::Rectangle& area) {
    // The frame is a sibling of the group, not its child: the group would otherwise lay it out
    // among its content. Being added first, it lies below.
    auto back = addAt<ScaleImage>(page, area.x, area.y, frame(), RIM, RIM, MIDDLE, MIDDLE);
    back->setSize(area.width, area.height);
    auto group = addAt<Layout>(page, area.x, area.y);
    group->setSize(area.width, area.height);
    // Keeps content off the rim: a group of 380 by 90 has 360 by 70 left for its children.
    group->padding().setTo(RIM);
    return group;
}

} // namespace

void buildLayouts(Container& page) {
    addCaption(page, "a row: gap 10, the middle one fills", 30, 20);
    const auto row = addFramed<HorizontalGroup>(page, {30, 50, 380, 90});
    row->setGap(10);
    row->setVAlign(VerticalAlign::CENTER);
    row->add<SmartImage>(gem(60, RUBY));
    const auto filling = row->add<ScaleImage>(frame(), RIM, RIM, MIDDLE, MIDDLE);
    // The filling one takes what the others leave: 380 less 20 of padding, 60 and 40 for the gems
    // and two gaps of 10 makes 240.
    filling->setWidthType(SizeType::FILL);
    filling->setHeight(40);
    row->add<SmartImage>(gem(40, SAPPHIRE));

    addCaption(page, "by gravity, with margins", 450, 20);
    const auto corners = addFramed<SimpleGroup>(page, {450, 50, 380, 190});
    // The margin of 4 adds to the padding of 10, so the outer gems stand 14 from the edge of the
    // group.
    for (const Anchor anchor : {Anchor::TOP_LEFT, Anchor::TOP, Anchor::TOP_RIGHT, Anchor::LEFT, Anchor::CENTER,
             Anchor::RIGHT, Anchor::BOTTOM_LEFT, Anchor::BOTTOM, Anchor::BOTTOM_RIGHT})
        corners->add<SmartImage>(gem(anchor == Anchor::CENTER ? 60 : 36, EMERALD))->place(anchor, {4, 4, 4, 4});

    addCaption(page, "columns: left, centre, right", 30, 160);
    double x = 30;
    for (const HorizontalAlign align : {HorizontalAlign::LEFT, HorizontalAlign::CENTER, HorizontalAlign::RIGHT}) {
        const auto column = addFramed<VerticalGroup>(page, {x, 190, 120, 200});
        column->setHAlign(align);
        column->setVAlign(VerticalAlign::CENTER);
        column->setGap(6);
        for (const int size : {60, 30, 45})
            column->add<SmartImage>(gem(size, RUBY));
        // Columns are 120 wide, which leaves 10 between them. The third ends at 290 + 120 = 410,
        // level with the row above.
        x += 130;
    }

    addCaption(page, "texts break at the width they get", 450, 260);
    const auto texts = addFramed<HorizontalGroup>(page, {450, 290, 380, 220});
    texts->setGap(12);
    for (const std::string_view align : {"left", "center", "right"}) {
        const auto text =
            addLabel(*texts, "A spirit wakes in the old tower, and its bell is heard.", 18, 0xFFE9A8, align);
        // The three share 380 - 20 - 2 * 12 = 336 units, and each text breaks at the width the row
        // gives it.
        text->setWidthType(SizeType::FILL);
    }
    // The string holds a backslash and an n, not a line break; the label itself makes two lines of
    // it. The inputs further down get real line breaks.
    addLabel(page, "two lines,\\nthe shorter one centred", 24, 0xFFFFFF, "center")->setPosition(30, 420);
}

void buildLayers(Container& page) {
    // Stones are larger than their rows: it shows who lies above whom.
    const auto addRows = [&](double x, bool isByLayers) {
        const auto rows = addAt<SmartDisplayObjectContainer>(page, x, 60);
        // Set on the container of the rows, not on each row, so that layers are sorted across
        // rows. Within one row the order of adding already gives plate, stone, word.
        rows->setRenderByLayersEnabled(isByLayers);
        for (int i = 0; i < 6; ++i) {
            // Rows are 65 apart, and odd ones are moved 20 to the right.
            const auto row = addAt<SmartDisplayObjectContainer>(*rows, i % 2 * 20, i * 65);
            const auto plate = row->add<ScaleImage>(frame(), RIM, RIM, MIDDLE, MIDDLE);
            plate->setSize(340, 60);
            // The stone reaches from -10 to 90 in its row, and the next row begins at 65. In tree
            // order the next plate covers the stone's lower 25 units; by layers the stone stays on
            // top.
            const auto stone = addAt<SmartImage>(*row, 15, -10, gem(100, i % 2 ? SAPPHIRE : EMERALD));
            stone->onLayer(1);
            const auto name = addLabel(*row, "row " + std::to_string(i + 1), 24);
            name->setPosition(130, 15);
            name->onLayer(2);
        }
    };
    addCaption(page, "in tree order", 30, 20);
    addRows(30, false);
    addCaption(page, "by layers: plates, stones, words", 460, 20);
    addRows(460, true);
}

void buildButtons(Container& page) {
    /// Lets the page choose what a finger does otherwise.
    class Button : public SimpleButton {
    public:
        void hover() { handleOver(); }
        // The mouse comes over the button before it goes down, so both handlers run in that order.
        // The event is an empty one.
        void press() { handleOver(), handleDown({}); }

    protected:
        using SimpleButton::SimpleButton;
    };
    const auto up = gem(90, SAPPHIRE), over = gem(90, 0x6F9CFF), down = gem(90, 0x1F3F90), locked = gem(90, 0x707070);
    // The lambdas capture nothing, which lets them turn into plain function pointers. One that
    // captures would not compile here.
    const struct {
        const char* name;
        void (*set)(Button& button);
    } states[] = {
        {"at rest", [](Button&) {}},
        {"under the mouse", [](Button& button) { button.hover(); }},
        {"pressed", [](Button& button) { button.press(); }},
        {"disabled", [](Button& button) { button.setEnabled(false); }},
    };
    double x = 30;
    for (const auto& [name, set] : states) {
        addCaption(page, name, x, 20);
        const auto button = addAt<Button>(page, x, 50, up, down);
        // The picture for the mouse is given before the state is set, so that hover() finds it in
        // place.
        button->setOverState(over);
        set(*button);
        x += 200;
    }
    addCaption(page, "disabled, with its picture", 30, 170);
    const auto grey = addAt<Button>(page, 30, 200, up, down);
    // The first row's disabled button had no picture of its own for that state; this one has, for
    // comparison.
    grey->setDisabledState(locked);
    grey->setEnabled(false);

    addCaption(page, "larger than its picture, mirrored", 300, 170);
    const auto sun = landscape(90, 90);
    addAt<Button>(page, 300, 200, sun)->setSize(180, 90);
    const auto mirrored = addAt<Button>(page, 500, 200, sun);
    mirrored->setSize(180, 90);
    mirrored->setFlipHorizontally(true);

    addCaption(page, "tinted by 0, a quarter, a half, all", 30, 320);
    x = 30;
    // An amount of 0 leaves the gem as it is, and 1 turns it wholly to the tint, here white.
    for (const double amount : {0.0, 0.25, 0.5, 1.0}) {
        const auto image = addAt<TintImage>(page, x, 350, gem(90, RUBY));
        image->setTintColor(0xFFFFFF);
        image->setTintAmount(amount);
        x += 110;
    }
}

void buildFrames(Container& page) {
    addCaption(page, "stretched; the last two lack room", 30, 20);
    double x = 30;
    // The first size is the picture's own, 32 by 32. A side of 14 is less than the two rims of 10
    // together, so no middle is left and even the rims do not fit.
    for (const display::Point size : {display::Point{32, 32}, {120, 32}, {120, 100}, {14, 100}, {14, 14}}) {
        addAt<ScaleImage>(page, x, 50, frame(), RIM, RIM, MIDDLE, MIDDLE)->setSize(size.x, size.y);
        x += size.x + 20;
    }
    addCaption(page, "repeated", 450, 20);
    addAt<NewTiledImage>(page, 450, 50, frame(), RIM, RIM, MIDDLE, MIDDLE)->setSize(130, 100);
    // Both tiled images cut the same picture in the same places and differ in their flags alone.
    const Scale9Textures textures{frame(), {RIM, RIM, MIDDLE, MIDDLE}};
    addAt<TiledImage>(page, 600, 50, textures, true, true, true)->setSize(100, 100);
    addAt<TiledImage>(page, 720, 50, textures, false, false)->setSize(100, 100);

    addCaption(page, "bars: across, down, tinted", 30, 170);
    // Across, a bar gets just a width and keeps the height of its picture; the one that runs down
    // gets just a height.
    addAt<HScale3Bar>(page, 30, 200, pill())->setWidth(240);
    const auto tinted = addAt<HScale3Bar>(page, 30, 250, pill());
    tinted->setWidth(160);
    tinted->setColor(0x80C0FF);
    addAt<VScale3Bar>(page, 300, 200, frame(), RIM, MIDDLE)->setHeight(120);

    addCaption(page, "a background of whole tiles", 450, 170);
    // No size is set: it follows from the label and the padding of 16.
    const auto group = addAt<TiledBgGroup>(page, 450, 200, frame(), RIM, RIM, MIDDLE, MIDDLE);
    group->padding().setTo(16);
    addLabel(*group, "grows with\\nwhat it holds", 26);

    addCaption(page, "frozen: fades and shrinks as one picture", 30, 350);
    x = 30;
    for (const bool isFrozen : {false, true}) {
        const auto container = addAt<FreezableContainer>(page, x, 380);
        const auto content = platform::create<SimpleGroup>();
        content->add<ScaleImage>(frame(), RIM, RIM, MIDDLE, MIDDLE)->setSize(180, 120);
        content->add<SmartImage>(gem(90, RUBY))->center();
        container->setContentObject(content);
        // Both containers fade alike. Unfrozen, the plate shines through the gem, since each part
        // fades by itself; frozen, they fade as one picture.
        container->setAlpha(0.6);
        if (isFrozen) {
            // The content has to be in place by now, since this is what gets frozen. The scale
            // then shows 180 by 120 as 144 by 96.
            container->freeze();
            container->setFrozenContentScale(0.8);
        }
        x += 220;
    }
}

void buildProgress(Container& page) {
    addCaption(page, "as wide as it is told, coloured: empty, a third, full; from the right", 30, 20);
    double y = 50;
    // The sign carries the direction and the size the progress: -1/3 fills a third from the right.
    for (const double value : {0.0, 1 / 3.0, 1.0, -1 / 3.0}) {
        const auto bar = addAt<HScaleProgressBar>(page, 30, y, pill(), pill(), value >= 0);
        bar->setWidth(360);
        bar->setBgBarColor(0x666666);
        bar->setLineBarColor(0xCCF054);
        bar->moveTo(std::abs(value));
        y += 45;
    }
    addCaption(page, "pictures, with a shadow at their end", 430, 240);
    y = 270;
    for (const bool isFromLeft : {true, false}) {
        const auto bar = addAt<ImageProgressBar>(page, 430, y, landscape(380, 60), nullptr, isFromLeft, true);
        // 0.6 of 380 puts the end, where the shadow lies, 228 units along.
        bar->moveTo(0.6);
        y += 80;
    }
    addCaption(page, "swept by a clock's hand", 30, 240);
    double x = 30;
    for (const double share : {0.1, 0.25, 0.6, 0.9}) {
        const auto image = addAt<SmartImage>(page, x, 270, gem(80, EMERALD));
        // The mask has the size of the gem, so a share of 0.25 uncovers exactly a quarter of it.
        // It is handed to the image and not added to the page.
        const auto mask = platform::create<RadialFillQuad>(80, 80);
        mask->setFillAmount(share);
        image->setMask(mask);
        x += 90;
    }
    addCaption(page, "on its way from 0 to 1", 30, 390);
    const auto moving = addAt<HScaleProgressBar>(page, 30, 420, pill(), pill());
    moving->setWidth(360);
    moving->setBgBarColor(0x404858);
    moving->setLineBarColor(0x7FE9F4);
    // With a second argument the bar travels instead of jumping, so a picture taken after a second
    // catches it on its way.
    moving->moveTo(1, 2);
}

void buildLists(Container& page) {
    StageSizeProcessor::init(WIDTH, HEIGHT); // What is smaller than the stage is cut.
    addCaption(page, "a list, its scroll bar and arrows", 30, 20);
    addAt<ScaleImage>(page, 30, 50, frame(), RIM, RIM, MIDDLE, MIDDLE)->setSize(300, 400);
    const auto list = addAt<VerticalScrollableGroup>(page, 40, 60);
    list->setSize(280, 380);
    const auto column = platform::create<VerticalGroup>();
    // Rows that are not visible keep their place in the column. Otherwise its length, and with it
    // the scroll position, would depend on what is shown.
    column->setIgnoreInvisible(false);
    column->setWidthType(SizeType::FILL);
    column->setGap(6);
    // Thirty gems of 50 with 29 gaps of 6 need at least 1674 units, far more than the 380 that the
    // list shows.
    for (int i = 1; i <= 30; ++i) {
        const auto row = column->add<HorizontalGroup>();
        row->setVAlign(VerticalAlign::CENTER);
        row->setGap(10);
        row->add<SmartImage>(gem(50, i % 3 == 0 ? RUBY : i % 3 == 1 ? EMERALD : SAPPHIRE));
        addLabel(*row, "Row " + std::to_string(i), 24);
    }
    list->addContentObject(column);

    const auto bar = addAt<VScrollbar>(page, 340, 50, frame(), gem(28, 0xFFE060), 30);
    bar->setHeight(400);
    list->setVScrollbar(bar);
    std::shared_ptr<SimpleButton> arrows[2];
    for (const int i : {0, 1}) {
        // The arrows stand at 50 and 400. The lower one ends at 450, level with the frame and the
        // scroll bar.
        arrows[i] = addAt<SimpleButton>(page, 390, 50.0 + i * 350, gem(50, 0xB0B0B0));
        addLabel(*arrows[i], i == 0 ? "+" : "-", 30)->center();
    }
    list->setArrows(arrows[0], arrows[1]);
    // A share of the way, not a distance. It comes after content, bar and arrows are attached, so
    // that they can all follow it.
    list->scrollTo(0.4);

    // The group lies 4 inside its frame on each side, hence 352 by 102. The padding of 6 leaves a
    // height of 90, just that of the gems.
    const auto addStrip = [&page](double y) {
        addAt<ScaleImage>(page, 470, y, frame(), RIM, RIM, MIDDLE, MIDDLE)->setSize(360, 110);
        auto group = addAt<HorizontalScrollableGroup>(page, 474, y + 4);
        group->setSize(352, 102);
        group->contentPadding().setTo(6);
        return group;
    };
    addCaption(page, "a strip, at its end", 470, 20);
    const auto strip = addStrip(50);
    const auto gems = platform::create<HorizontalGroup>();
    gems->setIgnoreInvisible(false);
    // Twelve gems of 90 make 1080 units in a strip of 352, so there is an end to scroll to.
    for (int i = 0; i < 12; ++i)
        gems->add<SmartImage>(gem(90, i % 2 ? RUBY : SAPPHIRE));
    strip->addContentObject(gems);
    strip->scrollTo(1);

    addCaption(page, "one that needs no scrolling: centred", 470, 190);
    const auto small = addStrip(220);
    small->setHAlign(HorizontalAlign::CENTER);
    small->addContentObject(platform::create<SmartImage>(gem(90, EMERALD)));
}

void buildInputs(Container& page) {
    const auto addInput = [&](const char* caption, double y, double height) {
        addCaption(page, caption, 30, y);
        const auto box = addFramed<SimpleGroup>(page, {30, y + 30, 500, height});
        const auto input = box->add<SmartTextInput>(display::VectorTextFormat{.size = 26, .color = 0xFFFFFF});
        // The box pads its content by the rim above and below: a height of 60 leaves 40 for the
        // input.
        input->setHeight(height - 2 * RIM);
        return input;
    };
    addInput("at rest", 20, 60)->setText("Morgana 77");
    addInput("empty", 130, 60);
    const auto lines = addInput("several lines", 240, 120);
    // Set before the text, so that its line break arrives in a field that already takes several
    // lines.
    lines->setMultiline(true);
    lines->setText("The tower keeps its bell,\nthe bell keeps its spirit.");
    const auto edited = addInput("being edited", 410, 60);
    edited->setText("Слово");
    // Called last, so no other input on the page is set up after this one has the focus.
    edited->focus();
}

void buildWindows(Container& page) {
    class Tooltip : public SimpleGroup, public ITooltip {
    public:
        // The data must hold exactly a std::string: any_cast throws for anything else, a string
        // literal included. The label must exist too, so createChildren() has to run first.
        void setData(const std::any& data) override { _text->setText(std::any_cast<std::string>(data)); }
        void setTargetPosition(const display::Rectangle& target) override { setPosition(target.right() + 8, target.y); }

    protected:
        Tooltip() = default;
        void createChildren() override {
            SimpleGroup::createChildren();
            padding().setTo(14);
            const auto back = add<ScaleImage>(frame(), RIM, RIM, MIDDLE, MIDDLE);
            back->fill();
            // The negative margin undoes the padding of 14: the plate reaches the group's edges
            // while the text keeps its distance.
            back->margin().setTo(-14, -14, -14, -14);
            _text = addLabel(*this, "", 20);
        }

    private:
        std::shared_ptr<SmartTextField> _text;
    };
    class Window : public PopupContainer {
    protected:
        Window() = default;
        void createChildren() override {
            PopupContainer::createChildren();
            showBg = true;
            bgAlpha = 0.6;
            const auto back = add<ScaleImage>(frame(), RIM, RIM, MIDDLE, MIDDLE);
            back->setSize(420, 220);
            addLabel(*this, "A window stands in the middle\\nand darkens what lies below", 24, 0xFFE9A8, "center")
                ->center();
        }
    };

    page.add<display::Image>(landscape(WIDTH, HEIGHT));
    const auto windows = page.add<SmartDisplayObjectContainer>();
    // Added after the windows, so tooltips lie above them. Being untouchable, this container takes
    // no touches from what is below.
    const auto tooltips = page.add<SmartDisplayObjectContainer>();
    tooltips->setTouchable(false);
    StageSizeProcessor::init(WIDTH, HEIGHT);
    PopupOrganizer::init(windows);
    TooltipOrganizer::init(tooltips);
    // The organizer must already have its container, which is where the window opens.
    platform::create<Window>()->open();

    // Added to the page after the windows, so the gem lies above their darkened background.
    const auto carrier = addAt<SmartDisplayObjectContainer>(page, 40, 40);
    carrier->add<SmartImage>(gem(80, RUBY));
    carrier->setSize(80, 80);
    // The literal is wrapped because setData() casts back to std::string.
    carrier->setTooltip<Tooltip>(std::string("A tooltip tells more"));
    // Shows the tooltip at once, without a mouse. The carrier needs its size and its tooltip
    // before this call.
    TooltipOrganizer::showNewTooltip(*carrier);
}

} // namespace gallery
