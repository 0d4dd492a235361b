#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"

namespace game::screens {

/// A list below its title, as long as it likes: what does not fit is scrolled.
class TitledList : public toolkit::VerticalGroup {
protected:
    /// Without a key it has no title.
    explicit TitledList(double width, std::string titleKey = {})
        : VerticalGroup(10, toolkit::HorizontalAlign::CENTER), _rowWidth(width), _titleKey(std::move(titleKey)) {}
    void createChildren() override;
    void initInstance() override;

    /// Brings it to the middle, as far as the list reaches.
    void scrollToRow(int index, double rowHeight);

    std::shared_ptr<toolkit::VerticalGroup> rows;

private:
    double _rowWidth;
    std::string _titleKey;
    std::shared_ptr<toolkit::VerticalScrollableGroup> _window;
};

} // namespace game::screens
