#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/progress/ImageProgressBar.h"

namespace game::ui {

/// A bar with its value written over it: "3/10", or what there is to say once it is full.
class GreenProgressBarWithText : public toolkit::SimpleGroup {
public:
    /// Instead of the numbers, from the next value on.
    void setMaximumTextKey(std::string key) { _maximumTextKey = std::move(key); }

    /// At once. The maximum is above 0.
    void showValue(int value, int maximum);
    /// The numbers count along. Nothing happens when it is on its way there already.
    void animateTo(int newValue, double seconds, double delaySeconds = 0);

protected:
    explicit GreenProgressBarWithText(std::string lineTextureKey = "progressbar.line")
        : _lineTextureKey(std::move(lineTextureKey)) {}
    void createChildren() override;

private:
    void updateText(double shown);

    std::string _lineTextureKey;
    std::string _maximumTextKey;
    std::shared_ptr<toolkit::ImageProgressBar> _progressBar;
    std::shared_ptr<GameTextField> _progressText;
};

} // namespace game::ui
