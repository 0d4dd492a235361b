// film WHAT WIDTHxHEIGHT FRAMES_A_SECOND: plays by itself, without a screen, and writes each frame to the standard
// output, 4 bytes a pixel. tools/film makes a film of them.

#include "game/combat/model/CheaterManager.h"
#include "platform/Timer.h"
#include "proto/combat.pb.h"
#include "tests/game/main/DuelClient.h"

#include <cstdio>
#include <cstdlib>

namespace tests {

namespace {

class Film : public DuelClient {
public:
    Film(int width, int height, int framesASecond) : _width(width), _height(height), _pause(1000 / framesASecond) {}

    /// False when there is no such film.
    bool shoot(const std::string& what) {
        using Action = proto::combat::adminCombatAction::request::ActionType;
        if (what == "introduction")
            server->orders().at("training").second("again");
        start(_width, _height);
        if (what == "introduction") {
            _camera.startRepeating(_pause, [this] { takeFrame(); });
            run(60);
            return true;
        }
        if (!runToHome())
            return false;
        if (what == "home") {
            _camera.startRepeating(_pause, [this] { takeFrame(); });
            run(10);
            return true;
        }
        if (what != "duel" && what != "victory" && what != "defeat")
            return false;
        enterArena();
        _camera.startRepeating(_pause, [this] { takeFrame(); });
        if (what != "duel") {
            run(10);
            game::combat::CheaterManager::getInstance().requestAdminCombatAction(what == "victory" ? Action::WIN
                                                                                                   : Action::LOSE);
        }
        playToTheEnd();
        run(3);
        return true;
    }

private:
    void TestBody() override {}
    void takeFrame() {
        const auto picture = display->takePicture();
        std::fwrite(picture.pixels.data(), 1, picture.pixels.size(), stdout);
    }

    int _width;
    int _height;
    int _pause;
    platform::Timer _camera;
};

} // namespace

} // namespace tests

int main(int count, char** arguments) {
    int width = 0;
    int height = 0;
    if (count != 4 || std::sscanf(arguments[2], "%dx%d", &width, &height) != 2)
        return 2;
    testing::InitGoogleTest();
    return tests::Film(width, height, std::atoi(arguments[3])).shoot(arguments[1]) ? 0 : 1;
}
