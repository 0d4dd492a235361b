#pragma once

#include "game/ui/RecordImage.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/component/groups/SimpleGroup.h"

#include <functional>

namespace game::ui {

/// A small square with an icon and, for several, how many: a reward, an item in its slot. A tap tells more about it.
class CommonItemView : public toolkit::ButtonComponent {
public:
    static constexpr double SIZE = 104;

    int count() const { return _count; }
    /// 0 hides the number.
    void setCount(int count);

protected:
    using OpenInfo = std::function<void()>;
    /// With nothing to open, a tap leaves its tooltip on the screen.
    explicit CommonItemView(toolkit::TexturePtr icon, int count = 0, OpenInfo openInfo = {})
        : _icon(std::move(icon)), _count(count), _openInfo(std::move(openInfo)) {}
    void createChildren() override;
    void initInstance() override;
    void handleTriggered() override;

private:
    toolkit::TexturePtr _icon;
    int _count;
    OpenInfo _openInfo;
    std::shared_ptr<toolkit::SimpleGroup> _counter;
    std::shared_ptr<GameTextField> _counterText;
};

} // namespace game::ui
