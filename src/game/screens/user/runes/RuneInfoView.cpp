#include "game/screens/user/runes/RuneInfoView.h"

#include "game/data/ItemsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/screens/user/runes/NameRibbon.h"
#include "proto/combat.pb.h"
#include "proto/dictionary/items.pb.h"

namespace game::screens {

using data::ItemsUtils;
using toolkit::Anchor;
using toolkit::SimpleGroup;
using ui::BitmapTextFormats;
using ui::GameImage;
using ui::GameTextField;
using UserSkills = proto::combat::UserSkills;

namespace {

constexpr double SKILLS_WIDTH = 638, SKILLS_HEIGHT = 426;
constexpr double PICTURE_SCALE = 1.6;
constexpr double BADGE_SIZE = 64;
constexpr double BADGE_MARGIN = 46; // From the corners of the medallion's box to its sockets.
constexpr double BUTTON_HEIGHT = 72;
constexpr double GROWING_SECONDS = 0.5;

} // namespace

void RuneInfoView::createChildren() {
    SimpleGroup::createChildren();
    add<GameImage>("runes.circle")->center();

    const auto column = add<toolkit::VerticalGroup>(0, toolkit::HorizontalAlign::CENTER);
    column->center();
    const auto ribbon = addRibbon(*column);
    _name = ribbon->add<GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE);
    _level = ribbon->add<GameTextField>(BitmapTextFormats::MEDIUM_30_GRADIENT);

    const auto place = column->add<SimpleGroup>();
    place->setSize(SKILLS_WIDTH, SKILLS_HEIGHT);
    addMedallion(*place);
    addSkills(*place);

    const auto buttonPlace = column->add<SimpleGroup>(); // The rune stands still when the button comes and goes.
    buttonPlace->setHeight(BUTTON_HEIGHT);
    _equipButton = buttonPlace->add<ui::SmallGreenTextButton>();
    _equipButton->center();
    _equipButton->setTextKey("user.runes.equip");
    _equipButton->addEventListener(
        ui::SmallGreenTextButton::TRIGGERED, {this, [this] { dispatchEventWith(EQUIP_BUTTON_PRESSED_EVENT); }});
}

void RuneInfoView::addMedallion(toolkit::Group& place) {
    const auto medallion = place.add<SimpleGroup>();
    medallion->center();
    medallion->add<GameImage>("runes.card")->center();
    _levelRing = medallion->add<ui::RadialImageProgressBar>("runes.round_progress_bar");
    _levelRing->center();
    _picture = medallion->add<ui::RecordImage>();
    _picture->setScale(PICTURE_SCALE);
    _picture->center();
    _quality = medallion->add<ui::RecordImage>("", BADGE_SIZE);
    _quality->place(Anchor::TOP_LEFT, {.left = BADGE_MARGIN, .top = BADGE_MARGIN});
    _type = medallion->add<ui::RecordImage>("", BADGE_SIZE);
    _type->place(Anchor::TOP_RIGHT, {.right = BADGE_MARGIN, .top = BADGE_MARGIN});
}

void RuneInfoView::addSkills(toolkit::Group& place) {
    for (const auto& [skillId, corner] :
        {std::pair(UserSkills::US_WILL, Anchor::TOP_LEFT), {UserSkills::US_ATTACK, Anchor::TOP_RIGHT},
            {UserSkills::US_MAX_HEALTH, Anchor::BOTTOM_LEFT}, {UserSkills::US_HEALING, Anchor::BOTTOM_RIGHT}}) {
        _skills.push_back(place.add<RuneSkillView>(skillId));
        _skills.back()->place(corner);
    }
}

void RuneInfoView::initInstance() {
    SimpleGroup::initInstance();
    fill();
}

void RuneInfoView::setSelectedRuneData(const data::SelectedRuneData& rune) {
    const auto former = std::exchange(_rune, rune).itemData;
    const auto& item = *rune.itemData;
    if (former && former->artifactId() == item.artifactId())
        _levelRing->animateTo(item.level(), GROWING_SECONDS);
    else
        _levelRing->showValue(item.level(), ItemsUtils::getTotalRuneLevels(item));

    _name->setTextProvider([id = item.artikulId()] {
        const auto artikul = dic().getItemArtikul(id);
        return artikul ? artikul->title() : std::string();
    });
    _level->setTextKey("user.runes.level", std::to_string(item.level()));
    _picture->setLink(item.artikulDic()->picture());
    if (const auto quality = dic().getItemQuality(item.qualityId()))
        _quality->setLink(quality->card_icon());
    if (const auto type = dic().getItemType(item.typeId()); type && !type->icon().empty())
        _type->setLink(type->icon());
    for (const auto& skill : _skills)
        skill->showValueOf(item);
    updateEquipButton();
}

void RuneInfoView::setEquipButtonVisible(bool isVisible) {
    _isEquipButtonVisible = isVisible;
    updateEquipButton();
}

void RuneInfoView::updateEquipButton() {
    _equipButton->setVisible(_isEquipButtonVisible && !_rune.isEquipped());
}

} // namespace game::screens
