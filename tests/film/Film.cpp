// film WHAT WIDTHxHEIGHT FRAMES_A_SECOND LANGUAGE SOUND: plays by itself, without a screen, and writes each frame to
// the standard output, 4 bytes a pixel, and what is heard into the file SOUND, as the mixer's samples. tools/film makes
// a film of them.

#include "game/combat/model/CheaterManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "platform/Timer.h"
#include "platform/audio/Audio.h"
#include "platform/device/Device.h"
#include "proto/combat.pb.h"
#include "tests/game/main/DuelClient.h"

#include <cstdio>
#include <cstdlib>
#include <fstream>

namespace tests {

namespace {

class Film : public DuelClient {
public:
    Film(int width, int height, int framesASecond, const std::string& language, const std::string& sound)
        : _width(width), _height(height), _pause(1000 / framesASecond), _sound(sound, std::ios::binary) {
        platform::Device::setLanguage(language);
    }

    /// False when there is no such film.
    bool shoot(const std::string& what) {
        constexpr int PIECE = 20; // Milliseconds, as sound cards ask for.
        _microphone.startRepeating(PIECE, [this] { listen(); });
        using Action = proto::combat::adminCombatAction::request::ActionType;
        if (what == "introduction")
            server->orders().at("training").second("again");
        start(_width, _height);
        if (what == "introduction") {
            begin();
            for (int combat = 0; combat < 2; ++combat)
                playTraining();
            run(3);
            return true;
        }
        if (!runToHome())
            return false;
        if (what == "home") {
            begin();
            run(10);
            return true;
        }
        if (what == "tour") {
            begin();
            lookAround();
            return true;
        }
        if (what != "duel" && what != "victory" && what != "defeat")
            return false;
        enterArena();
        begin();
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
    /// A minute of what one does between duels, and a chest.
    void lookAround() {
        using game::navigation::ScreenNames;
        run(8);
        for (const char* screen :
            {ScreenNames::SHOP, ScreenNames::RATING, ScreenNames::PVE_MAP, ScreenNames::MEDALS, ScreenNames::USER}) {
            game::navigation::ScreenManager::getInstance().openScreenByName(screen);
            run(7);
            goHome();
            run(3);
        }
        server->orders().at("chest").second("503");
        run(4);
        for (int taps = 0; taps < 10; ++taps) {
            tap(440, 480);
            run(1.5);
        }
        goHome();
        run(5);
    }
    void begin() {
        _camera.startRepeating(_pause, [this] {
            const auto picture = display->takePicture();
            std::fwrite(picture.pixels.data(), 1, picture.pixels.size(), stdout);
        });
    }
    /// Also before the film begins: what plays goes on meanwhile.
    void listen() {
        using platform::Recording;
        const auto due = size_t(loop.now() - _start) * Recording::RATE / 1000;
        std::vector<int16_t> heard((due - _framesHeard) * Recording::CHANNELS);
        platform::Audio::current().mixer()->mix(heard.data(), due - _framesHeard);
        _framesHeard = due;
        if (_camera.isRunning())
            _sound.write(reinterpret_cast<const char*>(heard.data()), std::streamsize(heard.size() * sizeof(int16_t)));
    }

    int _width;
    int _height;
    int _pause;
    platform::Timer _camera;
    std::ofstream _sound;
    platform::Timer _microphone;
    int64_t _start = loop.now();
    size_t _framesHeard = 0;
};

} // namespace

} // namespace tests

int main(int count, char** arguments) {
    int width = 0;
    int height = 0;
    if (count != 6 || std::sscanf(arguments[2], "%dx%d", &width, &height) != 2)
        return 2;
    testing::InitGoogleTest();
    return tests::Film(width, height, std::atoi(arguments[3]), arguments[4], arguments[5]).shoot(arguments[1]) ? 0 : 1;
}
