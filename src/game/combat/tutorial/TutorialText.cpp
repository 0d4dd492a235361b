#include "game/combat/tutorial/TutorialText.h"

#include "toolkit/component/ScaleImage.h"

namespace game::combat {

using toolkit::Anchor;
using ui::BitmapTextFormats;

namespace {

constexpr int BG_MARGIN = 14;
constexpr int TEXT_MARGIN = 15;
constexpr int TEXT_WIDTH = 600;
constexpr uint32_t INK = 0x4A2426; // The colour of titles is too pale on parchment.

} // namespace

void TutorialText::createChildren() {
    SimpleGroup::createChildren();
    const auto bg = add<toolkit::ScaleImage>(ui::textureOf("combat.emotions.bg"));
    bg->fill().margin() = {-BG_MARGIN, -BG_MARGIN, -BG_MARGIN, -BG_MARGIN};

    _arrowHolder = add<toolkit::SimpleGroup>();
    _arrowHolder->setWidth(1);
    _arrow = _arrowHolder->add<ui::GameImage>("combat.emotions.arrow");

    auto format = BitmapTextFormats::MEDIUM_30_TITLE_LEFT;
    format.color = INK;
    _text = add<ui::GameTextField>(format);
    _text->setWidth(TEXT_WIDTH);
    _text->place(
        Anchor::CENTER, {.left = TEXT_MARGIN, .right = TEXT_MARGIN, .top = TEXT_MARGIN, .bottom = TEXT_MARGIN});
    setLeftAlign(true);
}

void TutorialText::setText(const std::string& text) {
    _text->setText(text);
}

void TutorialText::setLeftAlign(bool isLeft) {
    _arrowHolder->place(isLeft ? Anchor::LEFT : Anchor::RIGHT);
    _arrow->setFlipHorizontally(!isLeft);
    // It stands outside the box.
    _arrow->place(isLeft ? Anchor::RIGHT : Anchor::LEFT);
}

} // namespace game::combat
