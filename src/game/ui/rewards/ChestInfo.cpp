#include "game/ui/rewards/ChestInfo.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/AvatarsManager.h"
#include "game/managers/TriggersManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "game/ui/text/GameTextField.h"
#include "game/ui/tooltips/ResourceTooltip.h"
#include "proto/Amounts.h"
#include "proto/dictionary/items.pb.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::ui {

using proto::Amounts;
using toolkit::HorizontalAlign;
using toolkit::HorizontalGroup;
using toolkit::VerticalAlign;
using toolkit::VerticalGroup;
using Container = proto::main::dictionaryData::itemArtikul_Container;

namespace {

constexpr double TEXT_WIDTH = 740;
constexpr double PADDING = 40;
constexpr double GAP = 24;
constexpr double LINES_GAP = 6;
constexpr double ICON_BOX = 40;
constexpr double ICON_GAP = 12;

std::shared_ptr<HorizontalGroup> addLine(
    VerticalGroup& lines, const std::string& iconLink, const std::string& name, const std::string& amount) {
    const auto line = lines.add<HorizontalGroup>(ICON_GAP, VerticalAlign::CENTER);
    const auto box = line->add<toolkit::SimpleGroup>();
    box->setSize(ICON_BOX, ICON_BOX);
    box->add<RecordImage>(iconLink, ICON_BOX)->center();
    line->add<GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE)->setText(name + ":");
    line->add<GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE)->setText(amount);
    return line;
}

/// Several of them have a form of their own in some languages.
std::string nameOfMany(const proto::main::dictionaryData::ItemQuality& quality) {
    return getText("items.quality.many." + std::to_string(quality.quality_id()), quality.title());
}

void addQualities(VerticalGroup& lines, const Container& container) {
    for (int id = 1; id <= container.quality_guarantee_size(); ++id)
        if (const int count = Amounts::at(container.quality_guarantee(), id); count != 0)
            if (const auto quality = dic().getItemQuality(id))
                addLine(lines, quality->card_icon(), nameOfMany(*quality), std::to_string(count));
}

void addResources(VerticalGroup& lines, const Container& container) {
    const int count = std::max(container.resourses_from_size(), container.resourses_to_size());
    for (int id = 1; id <= count; ++id) {
        const int least = Amounts::at(container.resourses_from(), id), most = Amounts::at(container.resourses_to(), id);
        const auto resource = least != 0 || most != 0 ? dic().getResource(id) : nullptr;
        if (!resource)
            continue;
        const std::string upTo = most == 0 || most == least ? "" : " - " + std::to_string(most);
        addLine(lines, resource->small_icon(), resource->title(), std::to_string(least) + upTo)
            ->setTooltip<ResourceTooltip>(id);
    }
}

} // namespace

void ChestInfo::initInstance() {
    SimpleGroup::initInstance();
    setWidth(WIDTH);
}

void ChestInfo::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::ScaleImage>(textureOf("round_bg.small"))->fill();
    const auto artikul = dic().getItemArtikul(_item->artikulId()); // In the language of now.
    if (!artikul)
        return;
    const auto column = add<VerticalGroup>(GAP, HorizontalAlign::LEFT);
    column->place(toolkit::Anchor::CENTER, {.top = PADDING, .bottom = PADDING});
    const auto addText = [&](const TextFormat& format, const std::string& text) {
        if (text.empty())
            return;
        const auto field = column->add<GameTextField>(format);
        field->setWidth(TEXT_WIDTH);
        field->setText(text);
    };
    addText(BitmapTextFormats::MEDIUM_54_WHITE, artikul->title());
    addText(BitmapTextFormats::MEDIUM_30_WHITE, artikul->description());
    if (!artikul->has_container())
        return;
    const auto& container = artikul->container();
    using managers::TriggersManager, managers::TriggerConsts;
    const bool isFirstOfDay = TriggersManager::getInstance().getTriggerValue(TriggerConsts::CHESTS_OPENED_TODAY) == 0;
    if (container.maximum_items() > 0 && isFirstOfDay && managers::AvatarsManager::getInstance().areCardsWanted())
        addText(BitmapTextFormats::MEDIUM_30_WHITE, getText("items.first_of_day", ""));
    if (container.maximum_items() > 0) {
        const std::string cards = getText("items.max_items");
        const bool isRolled = container.roll_rewards_size() > 0; // There may be anything in it.
        addText(BitmapTextFormats::MEDIUM_36_WHITE,
            (isRolled ? getText("items.max_prizes", cards) : cards) + " " + std::to_string(container.maximum_items()));
    }
    const auto lines = column->add<VerticalGroup>(LINES_GAP);
    addQualities(*lines, container);
    addResources(*lines, container);
    lines->setVisible(lines->childCount() > 0);
}

} // namespace game::ui
