#pragma once

#include "display/FrameClock.h"
#include "display/Image.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/SmartImage.h"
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
    void destroy() override;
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

/// As wide as it is told, in colours of its own.
class HScaleProgressBar : public BaseProgressBar {
public:
    void setBgBarColor(uint32_t rgb) { _bgBar->setColor(rgb); }
    void setLineBarColor(uint32_t rgb) { _lineBar->setColor(rgb); }

protected:
    HScaleProgressBar(TexturePtr lineTexture, TexturePtr bgTexture, bool fromLeftToRight = true);
    std::shared_ptr<display::DisplayObject> createBgBar() override { return _bgBar; }
    std::shared_ptr<display::DisplayObject> createLineBar() override { return _lineBar; }
    void updateWidth() override;

private:
    std::shared_ptr<HScale3Bar> _bgBar;
    std::shared_ptr<HScale3Bar> _lineBar;
};

/// As large as its pictures.
class ImageProgressBar : public BaseProgressBar {
protected:
    explicit ImageProgressBar(TexturePtr lineTexture, TexturePtr bgTexture = nullptr, bool fromLeftToRight = true,
                              bool showShadow = false)
        : BaseProgressBar(fromLeftToRight, showShadow), _lineTexture(std::move(lineTexture)),
          _bgTexture(std::move(bgTexture)) {}
    std::shared_ptr<display::DisplayObject> createBgBar() override;
    std::shared_ptr<display::DisplayObject> createLineBar() override;

private:
    TexturePtr _lineTexture;
    TexturePtr _bgTexture;
};

/// The part of its size that a clock's hand has swept, from below to the left and on. Used as a mask.
class RadialFillQuad : public Smart<display::DisplayObject> {
public:
    double fillAmount() const { return _fillAmount; }
    /// Of a full turn.
    void setFillAmount(double share) { set(_fillAmount, share); }

    display::Rectangle bounds(const display::DisplayObject* target) const override;
    void render(display::Painter& painter) override;

protected:
    explicit RadialFillQuad(double width = 10, double height = 10, uint32_t rgb = 0xFFFFFF) : _rgb(rgb) {
        setOriginalSize(width, height);
    }

private:
    uint32_t _rgb;
    double _fillAmount = 1;
};

} // namespace toolkit
