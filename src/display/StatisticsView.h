#pragma once

#include "display/VectorTextField.h"

namespace display {

/// A small panel that tells how the picture is doing: frames a second, draw calls, megabytes. It stands in the middle
/// of the stage's right edge.
class StatisticsView : public VectorTextField {
public:
    /// Called with each frame of the window.
    void count(double now, int drawCalls);

protected:
    StatisticsView() : VectorTextField(60, 36) {}
    void initInstance() override;

private:
    double _since = 0;
    int _frames = 0;
};

} // namespace display
