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

    /// As many rows as this, each of the class; those that are there stay.
    template <class Row, class Show, class... Args>
    void showRows(int count, Show show, const Args&... args) {
        rows->addOrRemoveItems([&] { return platform::create<Row>(args...); }, count);
        for (int i = 0; i < count; ++i)
            show(static_cast<Row&>(*rows->children()[size_t(i)]), i);
    }

    /// Brings it to the middle, as far as the list reaches.
    void scrollToRow(int index, double rowHeight);

    std::shared_ptr<toolkit::VerticalGroup> rows;

private:
    double _rowWidth;
    std::string _titleKey;
    std::shared_ptr<toolkit::VerticalScrollableGroup> _window;
};

} // namespace game::screens
