#include "game/combat/speech/MessageViewFactory.h"

#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::combat {

using toolkit::HorizontalAlign;
using toolkit::VerticalAlign;
using ui::BitmapTextFormats;

namespace {

constexpr double GAP = 10;

std::string_view alignOf(const std::string& align) {
    for (const std::string_view known : {"left", "right"})
        if (align == known)
            return known;
    return "center";
}

} // namespace

std::shared_ptr<toolkit::Group> MessageViewFactory::createMessageView(const MessageContent& content, double textWidth) {
    std::shared_ptr<toolkit::Group> group;
    if (content.isRow)
        group = platform::create<toolkit::HorizontalGroup>(GAP, VerticalAlign::CENTER);
    else
        group = platform::create<toolkit::VerticalGroup>(GAP, HorizontalAlign::CENTER);
    for (const auto& element : content.elements) {
        if (element.type == MessageContent::Element::Type::IMAGE) {
            group->add<ui::GameImage>(element.key);
            continue;
        }
        const ui::TextFormat format{
            BitmapTextFormats::GOTHAM_MEDIUM_GRADIENT, element.size, element.color, alignOf(element.align)};
        const auto text = group->add<ui::GameTextField>(format, element.key);
        if (!content.isRow)
            text->setWidth(textWidth);
    }
    return group;
}

} // namespace game::combat
