#include "game/screens/main/IndexChestButton.h"

#include "display/Tween.h"
#include "game/managers/NewItemsPresenter.h"
#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"
#include "proto/dictionary/items.pb.h"

namespace game::screens {

using display::FrameClock;
using display::TransitionFunctions;
using toolkit::Anchor;
using toolkit::SimpleGroup;

namespace {

constexpr double SIZE = 180;
constexpr double LABEL_SCALE = 1.5;
constexpr double WORDS_SCALE = 1.25; // To be read on a phone.
constexpr double LABEL_BOB = 4;
constexpr double BOB_DURATION = 0.5;
constexpr double SHOW_DURATION = 0.25;
constexpr double HIDE_DURATION = 0.25;
constexpr double SLIDE = 50;
constexpr double FIRST_SCALE = 0.75;

} // namespace

void IndexChestButton::createChildren() {
    PlainButton::createChildren();
    const auto box = add<SimpleGroup>();
    box->setSize(SIZE, SIZE);
    _pictureBox = box->add<SimpleGroup>();
    _pictureBox->setPixelPerfect(false);
    _pictureBox->center();
    _picture = _pictureBox->add<ui::RecordImage>("", SIZE);

    const auto label = box->add<SimpleGroup>();
    label->place(Anchor::TOP);
    const auto ribbon = label->add<ui::GameImage>("index.chest_label.bg");
    ribbon->setScale(LABEL_SCALE);
    ribbon->center();
    const auto words = label->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_21_GRADIENT, "index.open_chest");
    words->setScale(WORDS_SCALE);
    words->center();
    label->setPivotY(LABEL_BOB);
    FrameClock::game()
        .tween(label, BOB_DURATION, TransitionFunctions::easeIn)
        .animate(&SimpleGroup::pivotY, &SimpleGroup::setPivotY, -LABEL_BOB)
        .repeat(0)
        .reverse();
}

void IndexChestButton::setChest(const ChestPtr& chest) {
    if (chest == (_nextChest ? _nextChest : _chest))
        return;
    _nextChest = chest;
    FrameClock::game().removeTweens(_pictureBox.get());
    _pictureBox->setAlpha(1);
    _pictureBox->setScale(1);
    FrameClock::game()
        .tween(_pictureBox, HIDE_DURATION, TransitionFunctions::easeIn)
        .fadeTo(0)
        .animate(&SimpleGroup::pivotX, &SimpleGroup::setPivotX, SLIDE)
        .onComplete({this, &IndexChestButton::showNextChest});
}

void IndexChestButton::showNextChest() {
    _chest = std::exchange(_nextChest, nullptr);
    const auto& artikul = *_chest->artikulDic();
    _picture->setLink(artikul.has_container() ? artikul.container().picture() : artikul.picture());
    _pictureBox->setPivotX(0);
    _pictureBox->setScale(FIRST_SCALE);
    FrameClock::game().tween(_pictureBox, SHOW_DURATION, TransitionFunctions::backOut).fadeTo(1).scaleTo(1);
}

void IndexChestButton::handleTriggered() {
    if (_chest)
        managers::NewItemsPresenter::getInstance().openContainerWindow(_chest);
    PlainButton::handleTriggered();
}

} // namespace game::screens
