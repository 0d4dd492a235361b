#pragma once

#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// How a chest lies on the screen, and what else there is to be had: below the header the thing itself or its cards,
/// beside them what there is to tell, and at the foot what comes next.
class ChestFrame : public toolkit::VerticalGroup {
public:
    static constexpr double GAP = 20; ///< To the edges of the screen.

    /// It has all the room that the side leaves.
    const std::shared_ptr<toolkit::SimpleGroup>& body() const { return _body; }
    /// As wide as what lies in it, unless it is given a width.
    const std::shared_ptr<toolkit::SimpleGroup>& side() const { return _side; }

    template <class Foot, class... Args>
    std::shared_ptr<Foot> addFoot(Args&&... args) {
        const auto foot = add<Foot>(std::forward<Args>(args)...);
        foot->fillWidth().margin().setTo(GAP, GAP, 0, GAP);
        return foot;
    }

protected:
    ChestFrame() = default;
    void createChildren() override;
    void initInstance() override;

private:
    std::shared_ptr<toolkit::SimpleGroup> _body;
    std::shared_ptr<toolkit::SimpleGroup> _side;
};

} // namespace game::screens
