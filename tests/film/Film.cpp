// film WHAT WIDTHxHEIGHT FRAMES_A_SECOND LANGUAGE: plays by itself, without a screen, and writes each frame to the
// standard output, 4 bytes a pixel. tools/film makes a film of them.

#include "game/combat/model/CheaterManager.h"
#include "platform/Timer.h"
#include "platform/device/Device.h"
#include "proto/combat.pb.h"
#include "tests/game/main/DuelClient.h"

#include <cstdio>
#include <cstdlib>

namespace tests {

namespace {

class Film : public DuelClient {
public:
    Film(int width, int height, int framesASecond, const std::string& language)
        : _width(width), _height(height), _pause(1000 / framesASecond) {
        platform::Device::setLanguage(language);
    }

    /// False when there is no such film.
    bool shoot(const std::string& what) {
        using Action = proto::combat::adminCombatAction::request::ActionType;
        if (what == "introduction")
            server->orders().at("training").second("again");
        start(_width, _height);
        if (what == "introduction") {
            _camera.startRepeating(_pause, [this] { takeFrame(); });
            for (int combat = 0; combat < 2; ++combat)
                playTraining();
            run(3);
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
            game::combat::CheaterManager::getInstance().requestAdminCombatAction(
                what == "victory" ? Action::WIN : Action::LOSE);
        }
        playToTheEnd();
        run(3);
        return true;
    }

private:
    void TestBody() override {}
    /// As somebody does who is new here, and reads what he is told.
    void playTraining() {
        for (int taps = 0; taps < 60 && !isInGame(); ++taps) {
            run(2);
            tap(860, 900);
        }
        while (isInGame()) {
            run(2);
            act();
        }
    }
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
    if (count != 5 || std::sscanf(arguments[2], "%dx%d", &width, &height) != 2)
        return 2;
    testing::InitGoogleTest();
    return tests::Film(width, height, std::atoi(arguments[3]), arguments[4]).shoot(arguments[1]) ? 0 : 1;
}
