/*
 * Picks a command from the arguments and either opens a window or takes pictures under a clock
 * that is moved by hand. The commands that draw keep one order: first a Loop, then a window, a
 * Display on it, and the Gallery or AnimationStage that fills the display. Gallery swaps the
 * contents of a single page sprite, so it serves both the window and the comparison of pictures.
 * The exit code tells whether a check found differences.
 */
#include "AnimationStage.h"
#include "Materials.h"
#include "Scenes.h"
#include "SkeletonFile.h"
#include "display/Display.h"
#include "display/FrameClock.h"
#include "platform/formats/NumberText.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <functional>
#include <iterator>
#include <string>

using namespace display;

namespace gallery {

constexpr uint32_t BACKGROUND = 0x151B28;

constexpr const char* HELP = R"(gallery                  shows every kind of object in a window; a tap turns the page
gallery write FOLDER     writes each page as a picture
gallery check FOLDER     compares each page with its picture there, before and after a lost context; what looks
                         different is written to the present folder

gallery FILE.zip                     plays an animation, each state twice; a tap plays the next one
gallery moments FILE.zip PICTURE     writes a picture of six moments of each state
gallery pose FILE.zip STATE SECONDS  tells where everything stands, to compare with the editor
)";

/// Turns the pages of a display.
class Gallery : public platform::Object {
public:
    // Clears what the former page left behind before the new one is built. The clock goes first,
    // so that no delayed call is left over when the old objects are removed.
    void show(const Scene& scene) {
        FrameClock::game().purge();
        _display->setFocus(nullptr);
        _display->overlay().removeAllChildren(true);
        _page->removeAllChildren(true);
        scene.build(*_page);
    }
    // Goes round: with 3 scenes _next runs 0, 1, 2, 3 and picks 0, 1, 2, 0. There must be at least
    // one scene, or the remainder divides by zero.
    void showNext() { show(scenes()[_next++ % scenes().size()]); }

protected:
    explicit Gallery(std::shared_ptr<Display> display) : _display(std::move(display)) {}
    void initInstance() override {
        registerFonts();
        _display->setStageSize(WIDTH, HEIGHT);
        _display->stage().setColor(BACKGROUND);
        _page = _display->createRoot<Sprite>();
        _display->start();
        _display->overlay().addEventListener(TouchEvent::TOUCH, {this, &Gallery::handleTouch});
        showNext();
    }

private:
    void handleTouch(TouchEvent& event) {
        // Only the end of a touch on the overlay itself turns the page; when the target is another
        // object, the page stays.
        if (event.touch().phase == TouchPhase::ENDED && event.touch().target().get() == &_display->overlay())
            showNext();
    }

    std::shared_ptr<Display> _display;
    std::shared_ptr<Sprite> _page;
    size_t _next = 0;
};

std::string readFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return std::string(std::istreambuf_iterator<char>(file), {});
}

void writePicture(const std::string& path, const platform::Bitmap& picture) {
    std::ofstream(path, std::ios::binary) << platform::encodePng(picture);
}

/// How much of a picture looks different: drivers round differently, and edges of letters vary with the library.
double differingShare(const platform::Bitmap& a, const platform::Bitmap& b) {
    if (a.width != b.width || a.height != b.height)
        return 1;
    // A channel may be off by exactly 24; 25 makes the pixel count. The fourth byte of a pixel is
    // not compared.
    constexpr int VISIBLE = 24;
    size_t differing = 0;
    for (size_t i = 0; i < a.pixels.size(); i += 4)
        for (size_t channel = 0; channel < 3; ++channel)
            if (std::abs(a.pixels[i + channel] - b.pixels[i + channel]) > VISIBLE) {
                ++differing;
                // One channel is enough: a pixel counts once, even if all three differ.
                break;
            }
    // The array holds four bytes for a pixel, hence the 4: 2 differing pixels of 100 give 2 * 4 /
    // 400 = 0.02.
    return double(differing) * 4 / double(a.pixels.size());
}

int writeOrCheck(const std::string& folder, bool isChecking) {
    constexpr double MOST_DIFFERING = 0.002;
    constexpr int64_t SECOND = 1000; // Whole seconds only: each page meets the frames at the same beat.
    const auto clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop(clock);
    const auto window = platform::create<platform::Window>("gallery", WIDTH, HEIGHT);
    const auto display = platform::create<Display>(window);
    const auto pages = platform::create<Gallery>(display);
    int faults = 0;
    for (const auto& scene : scenes()) {
        const std::string path = folder + "/" + scene.name;
        pages->show(scene);
        loop.advance(SECOND);
        const auto picture = display->takePicture();
        if (!isChecking) {
            writePicture(path + ".png", picture);
            continue;
        }
        const auto expected = platform::decodePicture(readFile(path + ".png"));
        display->loseContext();
        // A page marked isLostWithContext is built anew and gets its second again. The others stay
        // on a stopped display, so the second below doesn't move them on and the same expected
        // picture fits.
        if (scene.isLostWithContext)
            pages->show(scene);
        else
            display->stop(); // The same moment once more.
        loop.advance(SECOND);
        const auto pictureAfterLoss = display->takePicture();
        display->start();
        for (const auto& [what, found] :
            {std::pair("", &picture), std::pair(" after a lost context", &pictureAfterLoss)}) {
            // Without an expected picture the share is 1, so both pictures are reported as 100.00
            // % different and written.
            const double share = expected ? differingShare(*expected, *found) : 1;
            if (share <= MOST_DIFFERING)
                continue;
            ++faults;
            // Leaves out the folder: a scene named "lists" gives "lists.png" and "lists after a
            // lost context.png" in the present folder.
            const std::string foundPath = std::string(scene.name) + what + ".png";
            std::printf("%.2f %% of a page looks different: %s\n", share * 100, foundPath.c_str());
            writePicture(foundPath, *found);
        }
    }
    pages->dispose();
    display->dispose();
    window->dispose();
    return faults == 0 ? EXIT_SUCCESS : EXIT_FAILURE;
}

int showWindow() {
    platform::Loop loop;
    const auto window = platform::create<platform::Window>("Gallery", WIDTH, HEIGHT);
    const auto display = platform::create<Display>(window);
    const auto pages = platform::create<Gallery>(display);
    window->addEventListener(platform::Window::CLOSE, [&loop] { loop.stop(); });
    loop.run();
    return EXIT_SUCCESS;
}

int playAnimation(const std::string& path) {
    constexpr double SHORTEST_LOOK = 2; // Seconds.
    platform::Loop loop;
    const auto window = platform::create<platform::Window>("Gallery", WIDTH, HEIGHT);
    const auto display = platform::create<Display>(window);
    registerFonts();
    display->stage().setColor(BACKGROUND);
    display->start();
    const auto animation = platform::create<AnimationStage>(display, path, readFile(path));
    // Captures the locals, itself included, by reference. That holds because the loop that calls
    // it runs inside this function.
    const std::function<void()> playNext = [&] {
        animation->playNext();
        // Drops the call still waiting; otherwise a tap would leave the old timer running beside
        // the new one, and states would change too early.
        FrameClock::game().purge();
        // Twice the state's length, but at least 2 seconds: 0.7 gives 1.4 and so 2, while 1.5
        // gives 3.
        FrameClock::game().delayCall(playNext, std::max(SHORTEST_LOOK, 2 * animation->seconds()));
    };
    // The state shown at the start gets its time too: only the call after it is set up here.
    FrameClock::game().delayCall(playNext, std::max(SHORTEST_LOOK, 2 * animation->seconds()));
    display->overlay().addEventListener(TouchEvent::TOUCH, {[&](TouchEvent& event) {
        if (event.touch().phase == TouchPhase::ENDED)
            playNext();
    }});
    window->addEventListener(platform::Window::CLOSE, [&loop] { loop.stop(); });
    loop.run();
    return EXIT_SUCCESS;
}

/// A row for each state, from its beginning to its end.
int writeMoments(const std::string& path, const std::string& picturePath) {
    constexpr int MOMENTS = 6;
    constexpr int CELL_WIDTH = 300;
    constexpr int CELL_HEIGHT = 360;
    const auto clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop(clock);
    const auto window = platform::create<platform::Window>("gallery", CELL_WIDTH, CELL_HEIGHT);
    const auto display = platform::create<Display>(window);
    registerFonts();
    display->stage().setColor(BACKGROUND);
    display->start();
    const auto animation = platform::create<AnimationStage>(display, path, readFile(path));
    loop.advance(1000); // Until its pictures are there.
    const size_t rows = std::max<size_t>(1, animation->states().size());
    platform::Bitmap sheet(CELL_WIDTH * MOMENTS, CELL_HEIGHT * int(rows));
    for (size_t row = 0; row < rows; ++row) {
        animation->play(row);
        for (int moment = 0; moment < MOMENTS; ++moment) {
            const auto picture = display->takePicture(moment == 0);
            // Copies line by line into the cell: moment 2 of row 1 starts at x = 600, y = 360 of
            // the sheet.
            for (int y = 0; y < CELL_HEIGHT; ++y)
                std::copy_n(
                    picture.at(0, y), CELL_WIDTH * 4, sheet.at(moment * CELL_WIDTH, int(row) * CELL_HEIGHT + y));
            // Six moments have five gaps: a state of 2 seconds is taken at 0, 400, 800, 1200, 1600
            // and 2000 ms. Fractions of a millisecond are dropped.
            loop.advance(int64_t(animation->seconds() * 1000 / (MOMENTS - 1)));
        }
    }
    writePicture(picturePath, sheet);
    animation->dispose();
    display->dispose();
    window->dispose();
    return EXIT_SUCCESS;
}

int tellPose(const std::string& path, const std::string& state, const std::string& seconds) {
    std::printf("%s\n", describePose(readFile(path), state, platform::parseNumber(seconds)).c_str());
    return EXIT_SUCCESS;
}

int run(const std::vector<std::string>& arguments) {
    const size_t count = arguments.size();
    const std::string command = count > 0 ? arguments[0] : "";
    if (count == 0)
        return showWindow();
    if (count == 2 && (command == "write" || command == "check"))
        return writeOrCheck(arguments[1], command == "check");
    if (count == 1 && command.ends_with(".zip"))
        return playAnimation(command);
    if (count == 3 && command == "moments")
        return writeMoments(arguments[1], arguments[2]);
    if (count == 4 && command == "pose")
        return tellPose(arguments[1], arguments[2], arguments[3]);
    // Asked for, the help goes to stdout and counts as success; after a wrong call it goes to
    // stderr and counts as failure.
    std::fputs(HELP, command == "--help" ? stdout : stderr);
    return command == "--help" ? EXIT_SUCCESS : EXIT_FAILURE;
}

} // namespace gallery

int main(int count, char** arguments) {
    try {
        // Skips the program's name, so that arguments[0] is the command in run().
        return gallery::run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return EXIT_FAILURE;
    }
}
