#pragma once

#include "display/Image.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace toolkit {

/// Shows where a value lies between two others by a line that is seen only so far. The shown value may take its time to
/// move to a new one.
class BaseProgressBar : public SmartDisplayObjectContainer {
public:
    double minimum = 0; ///< Counts from the next value that is shown.
    double maximum = 1;
    platform::Callback<void()> moveCompleteHandler;
    platform::Callback<void(double shown)> valueUpdatedCallback;

    void setFromLeftToRight(bool is);

    /// Where the last move leads.
    double currentValue() const { return _currentValue; }
    void moveTo(double value, double seconds = 0, double delaySeconds = 0);

    double displayedValue() const { return _displayedValue; }
    void setDisplayedValue(double value);
    /// The line's end that moves.
    double lineOffsetX() const;

    void setWidth(double width) override;

protected:
    explicit BaseProgressBar(bool fromLeftToRight, bool showShadow)
        : _isFromLeft(fromLeftToRight), _hasShadow(showShadow) {}
    void initInstance() override;
    void createChildren() override;
    void handleSizeUpdated() override;

    virtual std::shared_ptr<display::DisplayObject> createBgBar() = 0; ///< May be null.
    virtual std::shared_ptr<display::DisplayObject> createLineBar() = 0;
    /// To our own width.
    virtual void updateWidth() {}
    void display();

private:
    void completeMoving();

    bool _isFromLeft;
    bool _hasShadow;
    double _currentValue = 0;
    double _displayedValue = 0;
    double _progress = 0;
    std::shared_ptr<display::DisplayObject> _line;
    std::shared_ptr<display::Quad> _maskQuad; ///< Over the reached part of the line, in its coordinates.
    std::shared_ptr<display::Quad> _shadow;
};

} // namespace toolkit
