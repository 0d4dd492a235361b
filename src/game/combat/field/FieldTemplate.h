#pragma once

#include "game/combat/field/TemplateBackground.h"
#include "game/combat/field/TemplateBorder.h"

namespace game::combat {

struct FieldTemplateData;

/// The drawn shape of the cells that a spell takes: a glow in them and a line around them. Who shows it adds both to
/// his layers, with the upper left corner of the aimed cell at their origin.
class FieldTemplate : public platform::Object {
public:
    const std::vector<Position>& points() const { return _points; }
    const std::shared_ptr<TemplateBackground>& bg() const { return _bg; }
    const std::shared_ptr<TemplateBorder>& border() const { return _border; }
    /// All cells and the aimed one, without the line, as seen from that corner.
    display::Rectangle area() const { return _bg->bounds(nullptr); }

protected:
    explicit FieldTemplate(const FieldTemplateData& data);
    void initInstance() override;
    void destroy() override;

private:
    std::vector<Position> _points;
    std::shared_ptr<TemplateBackground> _bg;
    std::shared_ptr<TemplateBorder> _border;
};

} // namespace game::combat
