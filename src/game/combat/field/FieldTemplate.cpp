#include "game/combat/field/FieldTemplate.h"

#include "game/combat/model/SpellModel.h"

namespace game::combat {

namespace {

constexpr uint32_t GLOW = 0x102040;

} // namespace

FieldTemplate::FieldTemplate(const FieldTemplateData& data) : _points(data.points) {}

void FieldTemplate::initInstance() {
    _bg = platform::create<TemplateBackground>(_points, GLOW);
    _border = platform::create<TemplateBorder>(_points);
}

void FieldTemplate::destroy() {
    _bg->removeFromParent(true);
    _border->removeFromParent(true);
}

} // namespace game::combat
