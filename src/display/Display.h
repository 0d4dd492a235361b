#pragma once

#include "display/FormerPicture.h"
#include "display/Stage.h"
#include "display/TouchProcessor.h"
#include "platform/Window.h"
#include "platform/formats/Picture.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <string>

namespace display {

class Painter;
class StatisticsView;
class TextInputField;

/// The picture in a window: the game's stage, and above it the overlay, which goes on working while the game is
/// stopped, locked or not there yet. Both are drawn by one painter in the same logical pixels.
///
/// Each frame of the window is one step: touches, "enterFrame", the two clocks; then sizes settle, and the picture is
/// drawn if anything in it has changed.
///
/// After ten seconds in the background the GPU's memory is given back, since phones close the largest program first.
/// Who returns sees what he left until that memory is filled again; then time and touches go on.
class Display : public platform::EventDispatcher {
public:
    static constexpr std::string_view ROOT_CREATED = "rootCreated";
    /// At the first and at every later context.
    static constexpr std::string_view CONTEXT_CREATED = "contextCreated";
    /// Another field has the keyboard, or none.
    static constexpr std::string_view FOCUS_CHANGED = "focusChanged";

    ~Display() override;

    /// The one that was made last; null before and after its life.
    static Display* current();

    platform::Window& window() const { return *_window; }
    Stage& stage() const { return *_stage; }
    Stage& overlay() const { return *_overlay; }
    TouchProcessor& touches() { return _touches; }
    TouchProcessor& overlayTouches() { return _overlayTouches; }

    /// The lowest child of the stage, on which everything of the game stands.
    template <class T, class... Args>
    std::shared_ptr<T> createRoot(Args&&... args) {
        auto root = platform::create<T>(std::forward<Args>(args)...);
        _root = root;
        _stage->addChildAt(root, 0);
        dispatchEventWith(ROOT_CREATED);
        return root;
    }
    DisplayObject* root() const { return _root.get(); }

    /// Time begins to run: nothing moves before.
    void start();
    /// The game's time stands and its stage takes no touches. With drawing suspended, its picture stays as it is too.
    void stop(bool isDrawingSuspended = false);
    bool isStarted() const { return _isStarted; }

    /// The size in which views are laid out. Until it is set, that of the window.
    void setStageSize(double width, double height);
    /// Where the stage lies in the window, in device pixels. Until it is set, all of the window.
    const Rectangle& viewPort() const { return _viewPort; }
    void setViewPort(const Rectangle& viewPort);
    /// Device pixels for each logical one.
    double contentScale() const { return _viewPort.width / _stage->width(); }
    Point toStage(Point devicePixels) const;
    Point toWindow(Point onStage) const;

    /// The field of the overlay that the player types into, or null. Tapping beside it takes the keyboard away.
    const std::shared_ptr<TextInputField>& focus() const { return _focus; }
    void setFocus(std::shared_ptr<TextInputField> field);

    bool isContextValid() const;
    /// Throws the context away, as a device does at its worst moments; the next frame makes another.
    void loseContext();
    std::string driverInfo() const;
    std::string profile() const;

    /// What is in the window, or only the game's part of it, at the size of the window.
    platform::Bitmap takePicture(bool withOverlay = true);

    /// Frames a second, draw calls and memory, at the right edge.
    bool isStatisticsShown() const { return _statistics != nullptr; }
    void setStatisticsShown(bool isShown);
    /// Edges of triangles instead of pictures.
    void setWireFrame(bool isWireFrame);
    /// One colour (ARGB) for all that is drawn, so that it darkens where much lies above each other.
    void setOverdrawColor(std::optional<uint32_t> argb);

protected:
    explicit Display(std::shared_ptr<platform::Window> window);
    void initInstance() override;
    void destroy() override;

private:
    void handleFrame();
    void handleResize();
    void handlePointer(platform::PointerEvent& event);
    void cancelTouches();
    void handleKey(platform::KeyEvent& event);
    void handleText(platform::TextInputEvent& event);
    void handleOverlayTouch(TouchEvent& event);

    void followContext();
    void handleActivity();
    void rest();
    bool canGoOn() const;
    void showFormerPicture();
    void uncover();
    void followWindowSize();
    void skipTime();
    double takeElapsed();
    void advance(double seconds);
    bool settle();
    void drawAllAgain(int frames = 1) { _outdatedFrames = std::max(_outdatedFrames, frames); }
    void showPicture();
    bool draw(bool withOverlay, int bufferAge);

    std::shared_ptr<platform::Window> _window;
    std::shared_ptr<Stage> _stage;
    std::shared_ptr<Stage> _overlay;
    std::shared_ptr<DisplayObject> _root;
    TouchProcessor _touches;
    TouchProcessor _overlayTouches;
    std::unique_ptr<Painter> _painter;
    std::shared_ptr<TextInputField> _focus;
    std::shared_ptr<StatisticsView> _statistics;
    int _drawCalls = 0; ///< Of the last picture.

    Rectangle _viewPort;
    bool _hasOwnSize = false;
    bool _hasOwnViewPort = false;
    bool _isStarted = false;
    bool _isDrawingSuspended = false;
    int _outdatedFrames = 1; ///< So long the window may show something else than it should.
    int _contextNumber = 0;  ///< 0 while there is none.
    bool _isContextThrownAway = false;
    platform::Timer _restTimer;
    FormerPicture _formerPicture;
    bool _isCovered = false; ///< By that.
    int _framesInVain = 0;   ///< Since the player or a picture came.
    platform::Timer _returnTimer;
    double _frameTime = 0;   ///< Seconds on the loop's clock.
    uint64_t _settledAt = 0; ///< The count of changes when sizes settled the last time,
    uint64_t _drawnAt = 0;   ///< and what it had become when the picture was drawn.
};

} // namespace display
