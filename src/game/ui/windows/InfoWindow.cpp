#include "game/ui/windows/InfoWindow.h"

#include "game/assets/GameTexturesManager.h"
#include "toolkit/stage/StageSizeProcessor.h"

namespace game::ui {

using toolkit::Anchor;
using toolkit::HorizontalGroup;
using toolkit::TiledImage;

namespace {

constexpr double MAX_TEXT_WIDTH = 420;
constexpr double MIN_WINDOW_WIDTH = 320;

toolkit::Scale9Textures frameOf(const std::string& key, const display::Rectangle& center) {
    return {assets::GameTexturesManager::getInstance().getTextureByDicKey(key, {.isSaved = true}), center};
}

} // namespace

std::shared_ptr<TiledImage> createTiledScrollBg() {
    return platform::create<TiledImage>(frameOf("tooltip_bg", {129, 46, 65, 53}));
}

std::shared_ptr<TiledImage> createTiledPopupTitle() {
    return platform::create<TiledImage>(frameOf("tooltip_description_bg", {50, 10, 28, 6}), false, false);
}

std::shared_ptr<toolkit::HScale3Bar> createHorizontalSpacer(double width) {
    const auto texture =
        toolkit::TexturesManager::getInstance().getTextureFromEmbeds("backgrounds/spacers/spacer_horizontal_short.png");
    const auto spacer = platform::create<toolkit::HScale3Bar>(texture, std::trunc(texture->width() / 2) - 1);
    spacer->setWidth(width);
    return spacer;
}

void InfoWindow::createChildren() {
    LayoutPopupContainer::createChildren();
    _window = mainGroup->add<toolkit::SimpleGroup>();
    const auto frame = createTiledScrollBg();
    frame->fill();
    _window->addChild(frame);
    _contentGroup = _window->add<toolkit::VerticalGroup>(12, toolkit::HorizontalAlign::CENTER);
    _contentGroup->place(Anchor::TOP, {.left = 60, .right = 60, .top = 60, .bottom = 80});
    // Keeps a window with little in it from looking lost.
    _window->add<toolkit::SimpleGroup>()->setWidth(MIN_WINDOW_WIDTH);
}

void InfoWindow::updateContentRect() {
    const double scale = mainGroup->scale();
    _contentRect = display::Rectangle{
        _window->x() * scale, _window->y() * scale, _window->width() * scale, _window->height() * scale};
}

void InfoWindow::setWindowPos(display::Point position) {
    autoCentering = false;
    setPosition(position.x, position.y);
}

void InfoWindow::setTitle(const std::string& text) {
    if (!_titleTF) {
        _titleTF = platform::create<GameTextField>(BitmapTextFormats::WINDOW_TITLE);
        _titleTF->margin().setLeft(40);
        _titleTF->margin().setRight(40); // The close button lies beside it.
        _contentGroup->addChildAt(_titleTF, 0);
    }
    _titleTF->setText(text);
}

void InfoWindow::setHeaderIcon(const toolkit::TexturePtr& texture) {
    _contentGroup->addChildAt(platform::create<toolkit::SmartImage>(texture), _titleTF ? 1 : 0);
}

void InfoWindow::addContentText(const std::string& text) {
    const auto field = platform::create<GameTextField>(BitmapTextFormats::WINDOW_TEXT);
    field->setText(text);
    if (field->width() > MAX_TEXT_WIDTH)
        field->setWidth(MAX_TEXT_WIDTH);
    addContentObject(field);
}

void InfoWindow::addContentObject(std::shared_ptr<display::DisplayObject> object) {
    _contentGroup->addChildAt(std::move(object), _contentGroup->childCount() - (_buttonsGroup ? 1 : 0));
}

void InfoWindow::addComposedViews(const std::vector<std::shared_ptr<display::DisplayObject>>& views) {
    const auto row = platform::create<HorizontalGroup>(20, toolkit::VerticalAlign::CENTER);
    for (const auto& view : views)
        row->addChild(view);
    addContentObject(row);
}

std::shared_ptr<GameButton> InfoWindow::addButton(const std::string& label, platform::Callback<void()> handler) {
    if (!_buttonsGroup) {
        _buttonsGroup = _contentGroup->add<HorizontalGroup>(40, toolkit::VerticalAlign::CENTER);
        _buttonsGroup->margin().setTop(12);
    }
    const auto button = _buttonsGroup->add<GameButton>("", true);
    button->setText(label);
    button->addEventListener(GameButton::TRIGGERED, {this, [this, handler] { closeByButton(handler); }});
    return button;
}

void InfoWindow::closeByButton(const platform::Callback<void()>& handler) {
    handler();
    close();
}

void InfoWindow::addBackButton() {
    if (_backButton)
        return;
    _backButton = _window->add<CloseButton>();
    _backButton->place(Anchor::TOP_RIGHT, {.right = 8, .top = 18});
    _backButton->addEventListener(CloseButton::TRIGGERED, {this, &InfoWindow::close});
}

} // namespace game::ui
