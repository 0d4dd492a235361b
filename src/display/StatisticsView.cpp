#include "display/StatisticsView.h"

#include "display/Stage.h"
#include "platform/device/Device.h"

#include <cmath>
#include <cstdio>

namespace display {

void StatisticsView::initInstance() {
    VectorTextField::initInstance();
    setFormat({.size = 9, .color = 0xFFFFFF});
    setMultiline(true);
    setBackground(0);
    setScale(2);
    setTouchable(false);
}

void StatisticsView::count(double now, int drawCalls) {
    ++_frames;
    if (now - _since < 0.5)
        return;
    char text[64];
    std::snprintf(text, sizeof text, "FPS %.1f\nDRW %d\nMEM %.0f", _frames / (now - _since), drawCalls,
        double(platform::Device::processMemory()) / (1 << 20));
    setText(text);
    setPosition(std::floor(stage()->width() - width()), std::floor((stage()->height() - height()) / 2));
    _since = now;
    _frames = 0;
}

} // namespace display
