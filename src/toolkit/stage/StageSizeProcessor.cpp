#include "toolkit/stage/StageSizeProcessor.h"

#include "corelib/StageProvider.h"
#include "corelib/console/Console.h"
#include "display/Display.h"

#include <algorithm>
#include <string>
#include <vector>

namespace toolkit {

using corelib::Logger;
using corelib::LogSource;
using display::Display;

namespace {

// Ahead of the views, which hear the same notice at priority 0.
constexpr int RESIZE_PRIORITY = 10;
constexpr uint32_t LOG_COLOR = 0xFFAAAA;

struct State {
    int nominalWidth = 1720;
    int nominalHeight = 1080;
    int deviceWidth = 0;
    int deviceHeight = 0;
    int width = 0;
    int height = 0;
    bool isUpscaling = true;
    std::vector<IStageResizeListener*> listeners;
};

State& state() {
    static auto* instance = new State; // Listeners may outlive static objects.
    return *instance;
}

void processStageSize() {
    auto* display = Display::current();
    if (!display)
        return;
    const auto source = LogSource::ofClass<StageSizeProcessor>();
    const auto valueOf = [](const char* name, auto value) { return name + std::to_string(value); };
    const auto isTrue = [](const char* name, bool value) { return name + std::string(value ? "true" : "false"); };
    Logger::logInfo(source, isTrue("processStageSize() contextValid: ", display->isContextValid()),
        isTrue("isStageActive: ", corelib::StageProvider::isActive()));
    if (!display->isContextValid())
        return; // The next context's notice brings us here again.
    const int deviceWidth = display->window().width();
    const int deviceHeight = display->window().height();
    Logger::logInfo(source, valueOf("stageWidth: ", deviceWidth), valueOf("stageHeight: ", deviceHeight));
    auto& current = state();
    if (deviceWidth == 0 || deviceHeight == 0 ||
        (deviceWidth == current.deviceWidth && deviceHeight == current.deviceHeight))
        return;
    current.deviceWidth = deviceWidth;
    current.deviceHeight = deviceHeight;

    double scale = std::max(double(current.nominalWidth) / deviceWidth, double(current.nominalHeight) / deviceHeight);
    if (!current.isUpscaling)
        scale = std::min(scale, 1.0);
    current.width = int(deviceWidth * scale);
    current.height = int(deviceHeight * scale);
    display->setStageSize(current.width, current.height);
    display->setViewPort({0, 0, double(deviceWidth), double(deviceHeight)});
    Logger::logInfo(source, valueOf("newWidth: ", current.width), valueOf("newHeight: ", current.height));
    for (auto* listener : std::vector(current.listeners))
        if (std::find(current.listeners.begin(), current.listeners.end(), listener) != current.listeners.end())
            listener->handleStageResize(current.width, current.height);
}

} // namespace

IStageResizeListener::~IStageResizeListener() {
    StageSizeProcessor::unregisterListener(this);
}

void StageSizeProcessor::init(int nominalWidth, int nominalHeight) {
    state() = {};
    state().nominalWidth = nominalWidth;
    state().nominalHeight = nominalHeight;
    corelib::Console::setTagColorBySource(LogSource::ofClass<StageSizeProcessor>(), LOG_COLOR);
    auto& display = *Display::current();
    const platform::EventHandler handler(&processStageSize);
    display.stage().addEventListener(display::Stage::RESIZE, handler, RESIZE_PRIORITY);
    display.addEventListener(Display::CONTEXT_CREATED, handler, RESIZE_PRIORITY);
    processStageSize();
}

int StageSizeProcessor::width() {
    return state().width;
}
int StageSizeProcessor::height() {
    return state().height;
}
double StageSizeProcessor::halfWidth() {
    return state().width / 2.0;
}
double StageSizeProcessor::halfHeight() {
    return state().height / 2.0;
}

void StageSizeProcessor::registerListener(IStageResizeListener* listener) {
    auto& listeners = state().listeners;
    if (std::find(listeners.begin(), listeners.end(), listener) == listeners.end())
        listeners.push_back(listener);
}

void StageSizeProcessor::unregisterListener(IStageResizeListener* listener) {
    std::erase(state().listeners, listener);
}

void StageSizeProcessor::setUpscaleHeight(bool isUpscaling) {
    state().isUpscaling = isUpscaling;
}

} // namespace toolkit
