#pragma once

#include "game/screens/BaseScreen.h"
#include "toolkit/component/groups/scrollable/BaseScrollableGroup.h"
#include "toolkit/stage/StageSizeProcessor.h"

namespace display {
class TouchEvent;
}
namespace proto::main::dictionaryData {
class PveCombat;
class PveSegment;
} // namespace proto::main::dictionaryData

namespace game::screens {

class PveMapNode;

/// A part of the campaign: a country that is dragged sideways, and a mark for each combat that can be had there.
class PveMapScreen : public BaseScreen, public toolkit::IStageResizeListener {
public:
    static constexpr const char* NAME = ScreenNames::PVE_MAP;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;
    void prepareForShow() override;
    void handleStageResize(int width, int height) override;

protected:
    PveMapScreen();
    void createChildren() override;
    void completeShow() override;

private:
    class Picture;
    using CombatPtr = std::shared_ptr<const proto::main::dictionaryData::PveCombat>;

    void addButtons();
    void addNode(const CombatPtr& combat);
    void showPlayCombat();
    void handleTouch(display::TouchEvent& event);
    void showPictures(double windowBegin, double distance);
    /// The latest that can be fought; when all are won, the last.
    CombatPtr findPlayCombat() const;

    std::shared_ptr<const proto::main::dictionaryData::PveSegment> _segment;
    std::shared_ptr<toolkit::BaseScrollableGroup> _window;
    std::shared_ptr<toolkit::SimpleGroup> _map;
    std::shared_ptr<toolkit::Group> _country;
    std::vector<std::shared_ptr<Picture>> _pictures; ///< Of the country, from the left to the right.
    std::vector<std::shared_ptr<PveMapNode>> _nodes;
    std::shared_ptr<display::DisplayObject> _arenaButton;
    std::shared_ptr<display::DisplayObject> _playButton;
    CombatPtr _playCombat;
};

} // namespace game::screens
