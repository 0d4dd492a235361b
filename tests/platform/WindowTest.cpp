#include "platform/Window.h"

#include "platform/Application.h"
#include "platform/LocalStore.h"
#include "tests/platform/support/TemporaryRoots.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <SDL2/SDL.h>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include <csignal>
#include <cstring>
#include <deque>
#include <thread>

using namespace platform;

namespace {

// What a phone's driver says of itself; null: it is this machine's own.
const char* phonesExtensions = nullptr;
int timesResized = 0;
std::deque<SDL_Event> inventedEvents; // Not pushed into SDL: its newest takes no text and no wheel from anybody.

template <typename Function>
Function* systems(const char* name) {
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

} // namespace

// The linker takes these before the system's.
extern "C" {

const char* eglQueryString(EGLDisplay screen, EGLint name) {
    return phonesExtensions && name == EGL_EXTENSIONS ? phonesExtensions
                                                      : systems<decltype(eglQueryString)>(__func__)(screen, name);
}

EGLBoolean eglQuerySurface(EGLDisplay screen, EGLSurface surface, EGLint attribute, EGLint* value) {
    if (!phonesExtensions || attribute != EGL_BUFFER_AGE_EXT)
        return systems<decltype(eglQuerySurface)>(__func__)(screen, surface, attribute, value);
    *value = 3;
    return EGL_TRUE;
}

void SDL_SetWindowSize(SDL_Window* window, int width, int height) {
    ++timesResized;
    systems<decltype(SDL_SetWindowSize)>(__func__)(window, width, height);
}

int SDL_PollEvent(SDL_Event* event) {
    if (inventedEvents.empty())
        return systems<decltype(SDL_PollEvent)>(__func__)(event);
    *event = inventedEvents.front();
    inventedEvents.pop_front();
    return 1;
}

const char* SDL_GetCurrentVideoDriver() {
    return phonesExtensions ? "Android" : systems<decltype(SDL_GetCurrentVideoDriver)>(__func__)();
}
}

namespace {

class WindowTest : public testing::Test {
protected:
    Loop loop{std::make_shared<ManualClock>()};
    std::shared_ptr<Window> window = create<Window>("test", 320, 200);
    std::string heard;

    ~WindowTest() override { window->dispose(); }

    void hear(std::string_view type) {
        window->addEventListener(type, [this](Event& event) { heard += std::string(event.type()) + " "; });
    }
    int framesDuring(int milliseconds) {
        int frames = 0;
        const EventHandler count([&] { ++frames; });
        window->addEventListener(Window::FRAME, count);
        loop.advance(milliseconds);
        window->removeEventListener(Window::FRAME, count);
        return frames;
    }
    static void press(SDL_Keycode key, bool isDown = true, bool isRepeat = false) {
        SDL_Event event{};
        event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
        event.key.keysym.sym = key;
        event.key.repeat = isRepeat;
        inventedEvents.push_back(event);
    }
    static void touch(SDL_EventType type, int finger, float x) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = finger;
        event.tfinger.x = event.tfinger.y = x;
        inventedEvents.push_back(event);
    }
    static void change(SDL_WindowEventID what) {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = uint8_t(what);
        inventedEvents.push_back(event);
    }
};

} // namespace

TEST_F(WindowTest, framesKeepTheRateThatWasAskedFor) {
    framesDuring(100);
    EXPECT_EQ(framesDuring(10'000), 600);
    window->setFrameRate(4);
    EXPECT_EQ(framesDuring(10'000), 40);
    window->setFrameRate(30);
    EXPECT_EQ(framesDuring(10'000), 300);
}

TEST_F(WindowTest, aKeyHeldDownTypesOnButDecidesOnce) {
    std::vector<int> codes;
    window->addEventListener(
        KeyEvent::DOWN, [&](Event& event) { codes.push_back(static_cast<KeyEvent&>(event).code); });
    for (const auto key : {SDLK_AC_BACK, SDLK_ESCAPE, SDLK_KP_ENTER, SDLK_UP, SDLK_x, SDLK_F5}) {
        press(key);
        press(key, true, true);
        press(key, false);
    }
    loop.advance(20);
    EXPECT_EQ(codes, (std::vector{16777238, 27, 13, 38, 38, 'X' + 0, 'X' + 0}));
}

TEST_F(WindowTest, shortcutsKeepTheirPlaceInOtherAlphabets) {
    window->addEventListener(
        KeyEvent::DOWN, [this](Event& event) { heard += char(static_cast<KeyEvent&>(event).code) + std::string(" "); });
    window->addEventListener(
        TextInputEvent::TEXT, [this](Event& event) { heard += static_cast<TextInputEvent&>(event).text + " "; });
    for (const auto modifier : {KMOD_LCTRL, KMOD_NONE}) {
        SDL_Event key{};
        key.type = SDL_KEYDOWN;
        key.key.keysym = {.scancode = SDL_SCANCODE_V, .sym = 0x43C, .mod = uint16_t(modifier), .unused = 0};
        inventedEvents.push_back(key);
        SDL_Event text{};
        text.type = SDL_TEXTINPUT;
        std::strcpy(text.text.text, "м"); // X11 says so with Control, too.
        inventedEvents.push_back(text);
    }
    loop.advance(20);
    EXPECT_EQ(heard, "V V м ");
}

TEST_F(WindowTest, aNotchOfTheWheelIsThreeLines) {
    window->addEventListener(PointerEvent::WHEEL,
        [this](Event& event) { heard += std::to_string(static_cast<PointerEvent&>(event).delta) + " "; });
    for (const int notches : {-1, 0, 2}) { // None: a touchpad has not turned far enough yet.
        SDL_Event wheel{};
        wheel.type = SDL_MOUSEWHEEL;
        wheel.wheel.y = notches;
        inventedEvents.push_back(wheel);
    }
    loop.advance(20);
    EXPECT_EQ(heard, "-3 6 ");
}

/// Once it is open the desktop decides. Some refuse another size, and SDL does not notice.
TEST_F(WindowTest, opensNoLargerThanTheScreenAndStaysSo) {
    SDL_Rect room{};
    SDL_GetDisplayUsableBounds(0, &room);
    timesResized = 0;
    EXPECT_EQ(create<Window>("asked for", room.w * 2, room.h)->width(), room.w * 2);
    EXPECT_LE(create<Window>("by itself", room.w * 2, room.h, Window::Size::AT_MOST)->width(), room.w);
    EXPECT_EQ(timesResized, 0);
}

TEST_F(WindowTest, aRestingFingerDoesNotMakeTheGameDeaf) {
    for (const auto type : {PointerEvent::DOWN, PointerEvent::MOVE, PointerEvent::UP})
        window->addEventListener(type, [this](Event& event) {
            heard += std::string(event.type()) + std::to_string(int(static_cast<PointerEvent&>(event).x)) + " ";
        });
    touch(SDL_FINGERDOWN, 0, 0);
    loop.advance(600);
    touch(SDL_FINGERDOWN, 1, 0.5);
    touch(SDL_FINGERMOTION, 1, 0.75);
    touch(SDL_FINGERUP, 1, 1);
    loop.advance(100);
    EXPECT_EQ(heard, "pointerDown0 pointerDown159 pointerMove239 pointerUp319 ");

    heard.clear(); // The system has taken the screen away from a finger that moved something.
    touch(SDL_FINGERDOWN, 2, 0.5);
    touch(SDL_FINGERMOTION, 2, 0.75);
    change(SDL_WINDOWEVENT_MINIMIZED);
    change(SDL_WINDOWEVENT_RESTORED);
    touch(SDL_FINGERDOWN, 3, 0);
    loop.advance(100);
    EXPECT_EQ(heard, "pointerDown159 pointerMove239 pointerDown0 ");
}

TEST_F(WindowTest, outOfSightIsTheBackground) {
    auto& application = Application::getInstance();
    hear(Window::HIDDEN);
    hear(Window::SHOWN);
    const EventHandler hearApplication([&](Event& event) { heard += std::string(event.type()) + " "; });
    application.addEventListener(Application::ACTIVATE, hearApplication);
    application.addEventListener(Application::DEACTIVATE, hearApplication);
    window->setFrameRate(4);
    change(SDL_WINDOWEVENT_MINIMIZED);
    change(SDL_WINDOWEVENT_MINIMIZED);
    loop.advance(50); // Notices don't wait for the next of the rare frames.
    EXPECT_FALSE(application.isActive());
    change(SDL_WINDOWEVENT_RESTORED);
    loop.advance(50);
    EXPECT_TRUE(application.isActive());
    EXPECT_EQ(heard, "hidden deactivate hidden shown activate ");
    application.removeEventListeners();
}

TEST_F(WindowTest, theVirtualKeyboardIsToldOnceUpAndOnceDown) {
    hear(Window::KEYBOARD_SHOWN);
    hear(Window::KEYBOARD_HIDDEN);
    window->startTextInput();
    window->stopTextInput();
    EXPECT_EQ(heard, "");
    Window::pretendVirtualKeyboard(true);
    window->stopTextInput();
    window->startTextInput();
    window->startTextInput();
    window->stopTextInput();
    Window::pretendVirtualKeyboard(false);
    EXPECT_EQ(heard, "keyboardShown keyboardHidden ");
}

TEST_F(WindowTest, aNewContextHasANewNumberAndCanBeShown) {
    const int before = window->contextNumber();
    window->present();
    window->recreateContext();
    window->present();
    EXPECT_NE(window->contextNumber(), before);
    const auto second = create<Window>("second", 10, 10);
    EXPECT_NE(second->contextNumber(), window->contextNumber());
    second->dispose();
}

TEST_F(WindowTest, withoutAScreenThePictureStaysWhereItWasDrawn) {
    window->present();
    EXPECT_EQ(window->bufferAge(), 1);
}

TEST_F(WindowTest, aPictureIsDrawnOverOnlyWhereTheDriverHasPromisedToKeepIt) {
    const std::pair<const char*, int> phones[] = {
        {"EGL_KHR_partial_update EGL_KHR_swap_buffers_with_damage", 0},
        {"EGL_EXT_buffer_age EGL_KHR_partial_update", 3},
        {"EGL_KHR_image", 0},
    };
    for (const auto& [extensions, age] : phones) {
        phonesExtensions = extensions;
        EXPECT_EQ(window->bufferAge(), age) << extensions;
    }
    phonesExtensions = nullptr;
}

TEST(Application, keepsWhatWasStoredWhenItLeavesOrGoesToTheBackground) {
    const tests::TemporaryRoots roots;
    Loop loop;
    auto& application = Application::getInstance();
    auto& store = LocalStore::getInstance();
    const auto survives = [&](int value) {
        store.reload();
        const auto* kept = store.find("settings", "value");
        return kept && *kept == value;
    };
    store.set("settings", "value", 1);
    application.setActive(false);
    EXPECT_TRUE(survives(1));
    application.setActive(true);

    store.set("settings", "value", 2);
    loop.post([&] { application.exit(); });
    loop.run();
    EXPECT_TRUE(survives(2));

    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        std::signal(signal, SIG_DFL); // Whoever runs the tests may ignore it.
        application.exitOnSignals();
        store.set("settings", "value", signal);
        std::thread system([signal] { kill(getpid(), signal); });
        loop.run();
        system.join();
        EXPECT_TRUE(survives(signal)) << strsignal(signal);
    }
}

TEST(Application, keepsWhatWasStoredWhenALibraryEndsTheProgram) {
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // A program of its own.
    constexpr int KEPT = 7;
    const auto loseXServer = [] {
        static tests::TemporaryRoots* const roots = new tests::TemporaryRoots;
        static LocalStore& store = LocalStore::getInstance();
        std::atexit([] { // After all that registers later.
            store.reload();
            const bool isKept = store.find("settings", "value");
            delete roots;
            _exit(isKept ? KEPT : 0);
        });
        Loop loop;
        Application::getInstance().exitOnSignals();
        store.set("settings", "value", 1);
        std::exit(1);
    };
    EXPECT_EXIT(loseXServer(), testing::ExitedWithCode(KEPT), "");
}

TEST(Application, opensOnlyAddressesOfTheWebAndTheStore) {
    auto& application = Application::getInstance();
    for (const char* address :
        {"", "file:///etc/passwd", "javascript:alert(1)", "ftp://x", "-http://x", "/bin/sh", "http:x"})
        EXPECT_FALSE(application.openAddress(address)) << address;
}
