#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::combat {

/// The badge on a bar that tells how much has come or gone. Its origin is the end of the bar's line.
class CombatProgressBarHint : public toolkit::SmartDisplayObjectContainer {
public:
    void setValue(int value);
    /// On which side of the line's end it lies.
    void setToTheRight(bool isToTheRight);
    double length() const { return _bg->width(); }
    /// Where it begins and ends beside its origin.
    double left() const { return _bg->scaleX() > 0 ? _bg->x() : _bg->x() - length(); }
    double right() const { return left() + length(); }

protected:
    CombatProgressBarHint(std::string bgKey, std::string sparkKey)
        : _bgKey(std::move(bgKey)), _sparkKey(std::move(sparkKey)) {}
    void initInstance() override;
    void createChildren() override;

private:
    std::string _bgKey;
    std::string _sparkKey;
    std::shared_ptr<toolkit::ScaleImage> _bg;
    std::shared_ptr<ui::GameTextField> _valueText;
};

} // namespace game::combat
