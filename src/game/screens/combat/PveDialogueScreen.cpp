#include "game/screens/combat/PveDialogueScreen.h"

#include "game/combat/model/Combat.h"
#include "game/combat/model/CombatScreenParams.h"
#include "game/combat/model/PveManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/buttons/SmallGreenButton.h"
#include "proto/dictionary/campaign.pb.h"
#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/component/ScaleImage.h"

namespace game::screens {

using combat::CombatState;
using combat::PveManager;
using toolkit::Anchor;
using toolkit::ButtonComponent;
using toolkit::SimpleGroup;
using ui::BitmapTextFormats;
using ui::GameTextField;

namespace {

enum TextPosition { NO_AVATAR, AVATAR_LEFT, AVATAR_RIGHT };

constexpr double CONTENT_WIDTH = 1650;
constexpr double AVATAR_WIDTH = 600;   // Kept free for who speaks.
constexpr double AVATAR_MARGIN = 1300; // On the text's side: who is broad leaves the picture, and does not cover words.
constexpr double AVATAR_SCALE = 1.5;
constexpr double AVATAR_RISE = 100;       // Above the middle of the band.
constexpr double BACK_BUTTON_WIDTH = 130; // Of the header; it may appear later.
constexpr double BAND_HEIGHT = 400;

} // namespace

PveDialogueScreen::PveDialogueScreen() {
    header.needHeaderBg = false;
    setBackground("world.bg.blur");
    setPlaylist("pve");
}

toolkit::TexturePtr PveDialogueScreen::bgTexture() const {
    const auto combat = dic().getPveCombat(_combatId);
    return combat && combat->has_dialogue_bg() ? ui::textureOfLink(combat->dialogue_bg()) : BaseScreen::bgTexture();
}

void PveDialogueScreen::createChildren() {
    BaseScreen::createChildren();
    addTalk();
    add<GameTextField>(BitmapTextFormats::MEDIUM_36_GRADIENT, "combat_results.touch_to_continue")
        ->place(Anchor::BOTTOM, {.bottom = 60});
    addButtons();
    combat::Combat::getState().addEventListener(CombatState::CHANGE, {this, &PveDialogueScreen::handleCombatState});
}

void PveDialogueScreen::addTalk() {
    const auto band = add<SimpleGroup>();
    band->setHeight(BAND_HEIGHT);
    band->fillWidth().place(Anchor::CENTER);
    band->add<toolkit::ScaleImage>(ui::textureOf("pve_dialogue.band"))->fill();

    const auto content = band->add<SimpleGroup>();
    content->setSize(CONTENT_WIDTH, BAND_HEIGHT);
    content->center();
    _speakersArea = content->add<SimpleGroup>();
    _speakersArea->setSize(CONTENT_WIDTH, BAND_HEIGHT);
    _text = content->add<GameTextField>(BitmapTextFormats::MEDIUM_50_WHITE.centred());
}

void PveDialogueScreen::addButtons() {
    const auto anywhere = add<ButtonComponent>();
    anywhere->fill();
    anywhere->addEventListener(ButtonComponent::TRIGGERED, {this, &PveDialogueScreen::goOn});
    const auto skip = add<ui::SmallGreenTextButton>();
    skip->setTextKey("pve_dialogues.skip");
    skip->place(Anchor::TOP_LEFT, {.left = BACK_BUTTON_WIDTH, .top = 30});
    skip->addEventListener(ButtonComponent::TRIGGERED, {this, &PveDialogueScreen::finish});
}

void PveDialogueScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    if (const auto* own = dynamic_cast<const combat::PveDialogueScreenParams*>(params.get())) {
        _combatId = own->pveCombatId;
        header.needBackButton = own->showBackButton;
    }
    _line = 0;
    _isFinished = false;
    _speakersArea->removeAllChildren(true);
    _speakers.clear();
    for (const auto& line : dic().getPveDialogue(_combatId)) { // All at once: nobody waits between two lines.
        const int position = line->text_position();
        const bool isRight = position == AVATAR_RIGHT;
        const auto speaker = _speakersArea->add<ui::RecordImage>(position == NO_AVATAR ? "" : line->image());
        speaker->setScale(AVATAR_SCALE);
        speaker->setFlipHorizontally(isRight);
        speaker->place(Anchor::CENTER,
            {.left = isRight ? AVATAR_MARGIN : 0, .right = isRight ? 0 : AVATAR_MARGIN, .bottom = 2 * AVATAR_RISE});
        _speakers.push_back(speaker);
    }
    showLine();
}

void PveDialogueScreen::showLine() {
    const auto& lines = dic().getPveDialogue(_combatId);
    if (_line >= lines.size())
        return;
    for (size_t i = 0; i < _speakers.size(); ++i)
        _speakers[i]->setAlpha(i == _line ? 1 : 0);
    const int position = lines[_line]->text_position();
    const bool isWide = position != AVATAR_LEFT && position != AVATAR_RIGHT;
    _text->setTextProvider([combatId = _combatId, line = _line]() -> std::string {
        const auto& all = dic().getPveDialogue(combatId);
        return line < all.size() ? all[line]->text() : "";
    });
    _text->setWidth(isWide ? CONTENT_WIDTH : CONTENT_WIDTH - AVATAR_WIDTH);
    _text->place(position == AVATAR_LEFT ? Anchor::RIGHT : Anchor::LEFT);
}

void PveDialogueScreen::goOn() {
    if (_line + 1 >= _speakers.size()) {
        finish();
        return;
    }
    ++_line;
    showLine();
}

void PveDialogueScreen::finish() {
    if (!std::exchange(_isFinished, true))
        PveManager::getInstance().startPveCombat(_combatId);
}

/// Refused, or promised and never begun. Back is open now even to who came without it: he may not be locked in.
void PveDialogueScreen::handleCombatState() {
    if (combat::Combat::getState().currentStateId() != CombatState::OUT || !std::exchange(_isFinished, false))
        return;
    header.needBackButton = true;
    navigation::ScreenManager::getInstance().setBackButtonVisible(true);
}

} // namespace game::screens
