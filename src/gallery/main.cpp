#include "Materials.h"
#include "Scenes.h"
#include "display/Display.h"
#include "display/FrameClock.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <string>

using namespace display;

namespace gallery {

constexpr const char* HELP = R"(gallery                  shows every kind of object in a window; a tap turns the page
gallery write FOLDER     writes each page as a picture
gallery check FOLDER     compares each page with its picture there, before and after a lost context; what looks
                         different is written to the present folder
)";

/// Turns the pages of a display.
class Gallery : public platform::Object {
public:
    void show(const Scene& scene) {
        FrameClock::game().purge();
        _display->setFocus(nullptr);
        _display->overlay().removeAllChildren(true);
        _page->removeAllChildren(true);
        scene.build(*_page);
    }
    void showNext() { show(scenes()[_next++ % scenes().size()]); }

protected:
    explicit Gallery(std::shared_ptr<Display> display) : _display(std::move(display)) {}
    void initInstance() override {
        registerFonts();
        _display->setStageSize(WIDTH, HEIGHT);
        _display->stage().setColor(0x151B28);
        _page = _display->createRoot<Sprite>();
        _display->start();
        _display->overlay().addEventListener(TouchEvent::TOUCH, {this, &Gallery::handleTouch});
        showNext();
    }

private:
    void handleTouch(TouchEvent& event) {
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
    constexpr int VISIBLE = 24;
    size_t differing = 0;
    for (size_t i = 0; i < a.pixels.size(); i += 4)
        for (size_t channel = 0; channel < 3; ++channel)
            if (std::abs(a.pixels[i + channel] - b.pixels[i + channel]) > VISIBLE) {
                ++differing;
                break;
            }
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
        if (scene.isLostWithContext)
            pages->show(scene);
        else
            display->stop(); // The same moment once more.
        loop.advance(SECOND);
        const auto pictureAfterLoss = display->takePicture();
        display->start();
        for (const auto& [what, found] :
             {std::pair("", &picture), std::pair(" after a lost context", &pictureAfterLoss)}) {
            const double share = expected ? differingShare(*expected, *found) : 1;
            if (share <= MOST_DIFFERING)
                continue;
            ++faults;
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

} // namespace gallery

int main(int count, char** arguments) {
    const std::string command = count > 1 ? arguments[1] : "";
    if (count == 1)
        return gallery::showWindow();
    if (count == 3 && (command == "write" || command == "check"))
        return gallery::writeOrCheck(arguments[2], command == "check");
    std::fputs(gallery::HELP, command == "--help" ? stdout : stderr);
    return command == "--help" ? EXIT_SUCCESS : EXIT_FAILURE;
}
