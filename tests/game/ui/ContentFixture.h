#pragma once

#include "game/assets/GameTexturesManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/fonts/BitmapFonts.h"
#include "platform/Files.h"
#include "sandbox/Files.h"
#include "services/AtfHelper.h"
#include "services/files/MobileFilesManager.h"
#include "tests/display/DisplayFixture.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"
#include "toolkit/stage/StageSizeProcessor.h"

#include <filesystem>
#include <fstream>

namespace tests {

/// An empty stage with all of the game's art and texts, and no server. With DUEL_PICTURES=FOLDER each `takePicture`
/// writes one there.
class ContentFixture : public display::DisplayFixture {
protected:
    static constexpr int WIDTH = 1720;
    static constexpr int HEIGHT = 1080;

    ContentFixture()
        : DisplayFixture(WIDTH, HEIGHT), _folder(testing::TempDir() + "content_" + std::to_string(getpid())) {
        std::filesystem::remove_all(_folder);
        std::filesystem::create_directories(_folder);
        std::filesystem::create_directory_symlink(CONTENT_FOLDER "/static/assets", _folder + "/assets");
        platform::Files::setRoots(CONTENT_FOLDER "/app", _folder);
        services::MobileFilesManager::init();
        services::AtfHelper::getInstance().setCanUseAtfTextures(false); // Only plain files lie here.
        game::assets::GameTexturesManager::getInstance();
        toolkit::StageSizeProcessor::init(WIDTH, HEIGHT);
        root = display->createRoot<toolkit::SmartDisplayObjectContainer>();
        display->start();
        game::fonts::registerMainEmbeds();
        game::fonts::BitmapFonts::init({});
        setLanguage("en");
        settle();
    }
    ~ContentFixture() override {
        root->dispose();
        services::FilesManager::destroyInstance();
        std::filesystem::remove_all(_folder);
    }

    static void setLanguage(const std::string& code) {
        const std::string bytes = sandbox::readFile(CONTENT_FOLDER "/dictionaries/dictionary_" + code + ".bin");
        auto& dictionaries = game::dictionary::DictionariesManager::getInstance();
        dictionaries.setDictionary(proto::Dictionary::read(bytes).dictionary, code);
        dictionaries.dispatchEventWith(game::dictionary::DictionariesManager::PROCESSED); // No session has begun.
    }

    /// Until all pictures are there.
    void settle() {
        EXPECT_TRUE(loop.turnUntil([&] { return frames(1), root->isReadyToShow(); }));
    }

    void takePicture(const std::string& name) {
        if (const char* folder = std::getenv("DUEL_PICTURES"))
            std::ofstream(std::string(folder) + "/" + name + ".png", std::ios::binary)
                << platform::encodePng(display->takePicture());
    }

    std::shared_ptr<toolkit::SmartDisplayObjectContainer> root;

private:
    std::string _folder;
};

} // namespace tests
