#include "platform/Window.h"

#include "platform/Application.h"
#include "platform/Error.h"
#include "platform/SoftwareDriver.h"
#include "platform/formats/Picture.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES2/gl2.h>
#include <SDL2/SDL.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace platform {

namespace {

bool pretendsVirtualKeyboard = false;

int keyCode(const SDL_Keysym& key) {
    switch (key.sym) {
    case SDLK_BACKSPACE:
        return Key::BACKSPACE;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        return Key::ENTER;
    case SDLK_LCTRL:
    case SDLK_RCTRL:
        return Key::CONTROL;
    case SDLK_ESCAPE:
        return Key::ESCAPE;
    case SDLK_END:
        return Key::END;
    case SDLK_HOME:
        return Key::HOME;
    case SDLK_LEFT:
        return Key::LEFT;
    case SDLK_UP:
        return Key::UP;
    case SDLK_RIGHT:
        return Key::RIGHT;
    case SDLK_DOWN:
        return Key::DOWN;
    case SDLK_DELETE:
        return Key::DELETE;
    case SDLK_AC_BACK:
        return Key::BACK;
    default:
        break;
    }
    if (key.sym >= '0' && key.sym <= '9')
        return key.sym;
    if (key.sym >= 'a' && key.sym <= 'z')
        return key.sym - 'a' + 'A';
    // Other alphabets have no shortcuts of their own: there the key's place counts, as in all programs.
    const bool isForeignLetter = key.sym > 0x7F && key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
    return isForeignLetter ? key.scancode - SDL_SCANCODE_A + 'A' : 0;
}

// A key held down goes on typing and moving the caret; what it decides, it decides once.
bool repeats(int code) {
    return code != Key::BACK && code != Key::ESCAPE && code != Key::ENTER && code != Key::CONTROL;
}

void startVideo() {
    if (SDL_WasInit(SDL_INIT_VIDEO))
        return;
    prepareSoftwareDriver();
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1"); // The other way offers no OpenGL ES everywhere.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0"); // KDE would end the effects of the whole desktop.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // Its one finger is the first, for as long as that one stays.
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1"); // Else what is composed is cut after 31 bytes.
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");  // It is a key of ours and never leaves by itself.
    SDL_SetHint(SDL_HINT_ANDROID_BLOCK_ON_PAUSE, "0");    // In the background there is still something to give back.
    const bool hasScreen = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
    if (!hasScreen && !std::getenv("SDL_VIDEODRIVER"))
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw Error(std::string("No window system: ") + SDL_GetError());
}

bool isWithoutScreen() {
    return std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen";
}

} // namespace

void Window::initInstance() {
    startVideo();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    SDL_Rect room{0, 0, _width, _height};
    if (_size == Size::AT_MOST && SDL_GetDisplayUsableBounds(0, &room) == 0)
        room.h -= 40; // The title's.
    const bool isCramped = _width > room.w || _height > room.h;
    // Once it is open the desktop decides. Some refuse another size, and SDL does not notice.
    auto* window = SDL_CreateWindow(_title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
        std::min(_width, room.w), std::min(_height, room.h),
        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | (isCramped ? SDL_WINDOW_MAXIMIZED : 0));
    if (!window)
        throw Error(std::string("No window: ") + SDL_GetError());
    _window = window;
    createContext();
    SDL_GL_GetDrawableSize(window, &_width, &_height);
    SDL_StopTextInput();
    _nextFrame = double(Loop::current().now());
    scheduleFrame();
}

void Window::destroy() {
    _frameTimer.reset();
    _inputTimer.stop();
    EventDispatcher::destroy();
    deleteContext();
    if (_window)
        SDL_DestroyWindow(static_cast<SDL_Window*>(std::exchange(_window, nullptr)));
}

void Window::createContext() {
    _context = SDL_GL_CreateContext(static_cast<SDL_Window*>(_window));
    if (!_context)
        throw Error(std::string("No OpenGL ES context: ") + SDL_GetError());
    const auto* driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    noticeDriver(driver ? driver : "");
    SDL_GL_SetSwapInterval(0); // The loop keeps the pace; waiting for the screen would hold up everything else.
    countContext();
}

void Window::countContext() {
    static int contextCount = 0; // Of all windows: GPU names of one context must never pass for those of another.
    _contextNumber = ++contextCount;
}

void Window::recreateContext() {
    deleteContext();
    createContext();
}

void Window::deleteContext() {
    if (_context)
        SDL_GL_DeleteContext(std::exchange(_context, nullptr));
}

void Window::present() {
    SDL_GL_SwapWindow(static_cast<SDL_Window*>(_window));
    if (isWithoutScreen())
        glFinish(); // Nothing is swapped there: frames, and the memory that they need, would pile up in the driver.
}

int Window::bufferAge() const {
    const EGLDisplay screen = eglGetCurrentDisplay();
    const EGLSurface surface = eglGetCurrentSurface(EGL_DRAW);
    if (!surface)
        return 0;
    const char* extensions = eglQueryString(screen, EGL_EXTENSIONS);
    EGLint age = 0;
    // Most phones have only EGL_KHR_partial_update, which tells an age too, but promises nothing of the old picture.
    if (std::strstr(extensions, "_buffer_age"))
        return eglQuerySurface(screen, surface, EGL_BUFFER_AGE_EXT, &age) ? age : 0;
    // What has no screen keeps its picture by itself; X11 without a graphics card does when it is asked to.
    const bool isKept =
        isWithoutScreen() || (std::string_view(SDL_GetCurrentVideoDriver()) == "x11" &&
                                 eglSurfaceAttrib(screen, surface, EGL_SWAP_BEHAVIOR, EGL_BUFFER_PRESERVED));
    return isKept ? 1 : 0;
}

void Window::setIcon(Bitmap picture) {
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
        picture.pixels.data(), picture.width, picture.height, 32, picture.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(static_cast<SDL_Window*>(_window), surface);
    SDL_FreeSurface(surface);
}

void Window::resize(int width, int height) {
    SDL_SetWindowSize(static_cast<SDL_Window*>(_window), width, height);
    _width = width;
    _height = height;
    dispatchEventWith(RESIZE);
}

void Window::setFrameRate(double framesPerSecond) {
    if (framesPerSecond == _frameRate)
        return;
    _frameRate = framesPerSecond;
    _nextFrame = double(Loop::current().now()) + 1000 / _frameRate;
    scheduleFrame();
}

void Window::scheduleFrame() {
    _frameTimer = Loop::current().at(int64_t(_nextFrame), [this] { runFrame(); });
    // In the background frames are rare, but whoever comes back must not wait for the next one.
    constexpr int PATIENCE_MILLISECONDS = 50;
    if (1000 / _frameRate > 2 * PATIENCE_MILLISECONDS)
        _inputTimer.startRepeating(PATIENCE_MILLISECONDS, {this, &Window::pollEvents});
    else
        _inputTimer.stop();
}

void Window::runFrame() {
    const auto self = shared_from_this();
    // Frames that came too late are left out, so that the clock's beat is kept without a rush to catch up.
    const double now = double(Loop::current().now());
    _nextFrame = std::max(_nextFrame + 1000 / _frameRate, now);
    scheduleFrame();
    pollEvents();
    watchKeyboard();
    if (!isDisposed())
        dispatchEventWith(FRAME);
}

bool Window::isFullScreen() const {
    return SDL_GetWindowFlags(static_cast<SDL_Window*>(_window)) & SDL_WINDOW_FULLSCREEN;
}

void Window::setFullScreen(bool isFullScreen) {
    if (isFullScreen == this->isFullScreen())
        return;
    SDL_SetWindowFullscreen(static_cast<SDL_Window*>(_window), isFullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    dispatchEventWith(FULL_SCREEN);
}

void Window::startTextInput() {
    SDL_StartTextInput();
    noticeKeyboard(hasVirtualKeyboard());
}

void Window::stopTextInput() {
    SDL_StopTextInput();
    noticeKeyboard(false);
}

void Window::setTextInputArea(int x, int y, int width, int height) {
    const SDL_Rect area{x, y, width, height};
    SDL_SetTextInputRect(&area);
}

// The player can put the keyboard away without ending the input, and the system has no event for it.
void Window::watchKeyboard() {
    if (!_isKeyboardShown || pretendsVirtualKeyboard)
        return;
    const bool isInSight = SDL_IsScreenKeyboardShown(static_cast<SDL_Window*>(_window));
    if (std::exchange(_wasKeyboardInSight, isInSight) && !isInSight)
        noticeKeyboard(false);
}

void Window::noticeKeyboard(bool isShown) {
    if (std::exchange(_isKeyboardShown, isShown) != isShown)
        dispatchEventWith(isShown ? KEYBOARD_SHOWN : KEYBOARD_HIDDEN);
}

bool Window::hasVirtualKeyboard() {
    return pretendsVirtualKeyboard || SDL_HasScreenKeyboardSupport();
}

void Window::pretendVirtualKeyboard(bool isThere) {
    pretendsVirtualKeyboard = isThere;
}

void Window::noticeVisibility(bool isShown) {
    _finger.forget();
    dispatchEventWith(isShown ? SHOWN : HIDDEN);
    Application::getInstance().setActive(isShown);
}

void Window::handleFinger(std::string_view type, double x, double y) {
    PointerEvent event(type, x * (_width - 1), y * (_height - 1)); // 1 is on the last pixel.
    event.isFinger = true;
    dispatchEvent(event);
}

void Window::pollEvents() {
    const auto pixels = [this](int position) {
        int points = _width;
        SDL_GetWindowSize(static_cast<SDL_Window*>(_window), &points, nullptr);
        return points > 0 ? double(position) * _width / points : position;
    };
    const auto raise = [this](Event&& event) { dispatchEvent(event); };

    bool isShortcut = false;
    SDL_Event event;
    while (!isDisposed() && SDL_PollEvent(&event)) {
        switch (event.type) {
        case SDL_QUIT:
            dispatchEventWith(CLOSE);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            isShortcut = event.type == SDL_KEYDOWN && (event.key.keysym.mod & KMOD_CTRL) &&
                         !(event.key.keysym.mod & (KMOD_ALT | KMOD_MODE));
            if (const int code = keyCode(event.key.keysym); code && (!event.key.repeat || repeats(code)))
                raise(KeyEvent(event.type == SDL_KEYDOWN ? KeyEvent::DOWN : KeyEvent::UP, code,
                    event.key.keysym.mod & KMOD_CTRL, event.key.keysym.mod & KMOD_SHIFT));
            break;
        case SDL_TEXTINPUT:
            if (!std::exchange(isShortcut, false)) // X11 types a Cyrillic letter with Control, too.
                raise(TextInputEvent(event.text.text));
            break;
        case SDL_TEXTEDITING:
            raise(TextInputEvent(event.edit.text, TextInputEvent::COMPOSING));
            break;
        case SDL_TEXTEDITING_EXT:
            raise(TextInputEvent(event.editExt.text, TextInputEvent::COMPOSING));
            SDL_free(event.editExt.text);
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT)
                raise(PointerEvent(event.type == SDL_MOUSEBUTTONDOWN ? PointerEvent::DOWN : PointerEvent::UP,
                    pixels(event.button.x), pixels(event.button.y)));
            break;
        case SDL_MOUSEMOTION:
            raise(PointerEvent(PointerEvent::MOVE, pixels(event.motion.x), pixels(event.motion.y)));
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            _finger.handle(event.type == SDL_FINGERDOWN ? PointerEvent::DOWN
                           : event.type == SDL_FINGERUP ? PointerEvent::UP
                                                        : PointerEvent::MOVE,
                event.tfinger.fingerId, event.tfinger.x, event.tfinger.y);
            break;
        case SDL_MOUSEWHEEL: {
            constexpr int LINES = 3; // To a notch, as everywhere.
            int x = 0;
            int y = 0;
            SDL_GetMouseState(&x, &y);
            if (event.wheel.y != 0) // A touchpad turns by parts of a notch, which add up.
                raise(PointerEvent(PointerEvent::WHEEL, pixels(x), pixels(y), event.wheel.y * LINES));
            break;
        }
        case SDL_APP_DIDENTERBACKGROUND:
            noticeVisibility(false);
            break;
        case SDL_APP_WILLENTERFOREGROUND:
            noticeVisibility(true);
            break;
        case SDL_RENDER_DEVICE_RESET: // The system had taken the context and has made another.
            _context = SDL_GL_GetCurrentContext();
            countContext();
            break;
        case SDL_WINDOWEVENT:
            switch (event.window.event) {
            case SDL_WINDOWEVENT_SIZE_CHANGED: {
                const std::pair before(_width, _height);
                SDL_GL_GetDrawableSize(static_cast<SDL_Window*>(_window), &_width, &_height);
                if (before != std::pair(_width, _height))
                    dispatchEventWith(RESIZE);
                break;
            }
            case SDL_WINDOWEVENT_EXPOSED:
                dispatchEventWith(EXPOSED);
                break;
            case SDL_WINDOWEVENT_LEAVE:
                raise(PointerEvent(PointerEvent::LEAVE, -1, -1));
                break;
            case SDL_WINDOWEVENT_FOCUS_GAINED:
                dispatchEventWith(FOCUS_IN);
                break;
            case SDL_WINDOWEVENT_FOCUS_LOST:
                dispatchEventWith(FOCUS_OUT);
                break;
            case SDL_WINDOWEVENT_MINIMIZED:
                noticeVisibility(false);
                break;
            case SDL_WINDOWEVENT_RESTORED:
                noticeVisibility(true);
                break;
            default:
                break;
            }
            break;
        default:
            break;
        }
    }
}

} // namespace platform
