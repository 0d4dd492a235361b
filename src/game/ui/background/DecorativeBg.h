#pragma once

#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/SmartImage.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

#include <string>

namespace game::ui {

/// A plate of any size with ornaments on its upper edge and below its lower one. They lie outside its box: touches
/// there are not ours.
class DecorativeBg : public toolkit::SmartDisplayObjectContainer {
public:
    /// So that the ornaments do not touch each other.
    double calculateMinWidth() const;

    display::DisplayObject* hitTest(display::Point local, bool isForTouch = false) override;

protected:
    /// By their keys in the dictionary; the one at the side stands in two corners, once turned by half.
    DecorativeBg(const std::string& bgKey, const std::string& decorTopKey, const std::string& decorSideKey);
    void createChildren() override;
    void handleSizeUpdated() override;

private:
    toolkit::TexturePtr _bgTexture;
    toolkit::TexturePtr _topTexture;
    toolkit::TexturePtr _sideTexture;
    std::shared_ptr<toolkit::ScaleImage> _bg;
    std::shared_ptr<toolkit::SmartImage> _decorCenter;
    std::shared_ptr<toolkit::SmartImage> _decorRightTop;
    std::shared_ptr<toolkit::SmartImage> _decorLeftBottom;
};

} // namespace game::ui
