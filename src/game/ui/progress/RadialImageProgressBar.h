#pragma once

#include "game/ui/GameImage.h"
#include "toolkit/component/RadialFillQuad.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

/// A picture of which so much is seen as a clock's hand has swept, from below by the left. All of it, until there is a
/// value.
class RadialImageProgressBar : public toolkit::SimpleGroup {
public:
    /// At once. Of nothing, nothing is reached.
    void showValue(int value, int maximum);
    /// Of the same maximum.
    void animateTo(int value, double seconds);

protected:
    explicit RadialImageProgressBar(std::string textureKey) : _textureKey(std::move(textureKey)) {}
    void createChildren() override;

private:
    double shareOf(int value) const { return _maximum > 0 ? double(value) / _maximum : 0; }

    std::string _textureKey;
    std::shared_ptr<toolkit::RadialFillQuad> _mask;
    int _value = 0;
    int _maximum = 0;
};

} // namespace game::ui
