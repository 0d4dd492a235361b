#pragma once

#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::combat {

struct FieldTemplateData;

/// The drawn shape of the cells that a spell takes: a glow inside, a line around it. Who shows it adds both: `bg` lies
/// by `bgOffset` from the `border`.
class FieldTemplate : public platform::Object {
public:
    const std::shared_ptr<const FieldTemplateData>& data() const { return _data; }
    const std::shared_ptr<display::DisplayObject>& bg() const { return _bg; }
    const std::shared_ptr<display::DisplayObject>& border() const { return _border; }
    display::Point bgOffset() const { return _bgOffset; }
    /// Where the border stands in a container that shall hold the whole shape.
    display::Point leftTopCornerOffset() const { return _leftTopCornerOffset; }

protected:
    explicit FieldTemplate(std::shared_ptr<const FieldTemplateData> data) : _data(std::move(data)) {}
    void initInstance() override;

private:
    std::shared_ptr<const FieldTemplateData> _data;
    std::shared_ptr<display::DisplayObject> _bg;
    std::shared_ptr<display::DisplayObject> _border;
    display::Point _bgOffset;
    display::Point _leftTopCornerOffset;
};

} // namespace game::combat
