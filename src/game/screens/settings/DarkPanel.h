#pragma once

#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// A dark panel of a certain size in a page or window, with a column in its middle.
class DarkPanel : public toolkit::SimpleGroup {
public:
    toolkit::VerticalGroup& column() { return *_column; }

protected:
    DarkPanel(double width, double height) : _panelWidth(width), _panelHeight(height) {}
    void createChildren() override;
    void initInstance() override;

private:
    double _panelWidth;
    double _panelHeight;
    std::shared_ptr<toolkit::VerticalGroup> _column;
};

} // namespace game::screens
