#pragma once

namespace toolkit {

/// Hears of every new size of the stage, in logical pixels.
class IStageResizeListener {
public:
    /// Takes itself out of the list.
    virtual ~IStageResizeListener();
    virtual void handleStageResize(int width, int height) = 0;
};

/// Maps the size for which the game is designed onto the device's screen: the stage covers all of it and is nowhere
/// smaller than the design. Every layout takes the stage's size from here.
class StageSizeProcessor {
public:
    /// Once, when the display exists.
    static void init(int nominalWidth, int nominalHeight);

    static int width();
    static int height();
    static double halfWidth();
    static double halfHeight();

    /// In the order of registration.
    static void registerListener(IStageResizeListener* listener);
    static void unregisterListener(IStageResizeListener* listener);

    /// False: a device smaller than the design gets a smaller stage.
    static void setUpscaleHeight(bool isUpscaling);
};

} // namespace toolkit
