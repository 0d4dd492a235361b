#include "tests/services/ServicesTest.h"

#include "platform/Files.h"
#include "platform/LocalStore.h"
#include "services/Configuration.h"
#include "services/InternetAccessTester.h"
#include "services/SmartURLLoader.h"
#include "services/files/FilesManager.h"

#include <unistd.h>

#include <filesystem>

using namespace services;

ServicesTest::ServicesTest() : folder(testing::TempDir() + "services_test" + std::to_string(getpid())) {
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder + "/package");
    platform::Files::setRoots(folder + "/package", folder + "/storage");
    platform::LocalStore::getInstance().reload();

    std::string xml;
    platform::create<SmartURLLoader>([&](const std::string&, std::string& answer) {
        xml = answer;
    })->smartLoad(host.address(), "mobile/client_config/1.0");
    EXPECT_TRUE(until([&] { return !xml.empty(); }));
    EXPECT_TRUE(Configuration::getInstance().processConfig(xml));
    Configuration::getInstance().init();
}

ServicesTest::~ServicesTest() {
    host.behave();
    pass(1000); // Requests that nobody waits for hold themselves until they have ended.
    FilesManager::destroyInstance();
    InternetAccessTester::destroyInstance();
    Configuration::destroyInstance();
    std::filesystem::remove_all(folder);
}

void ServicesTest::pass(int64_t milliseconds) {
    constexpr int64_t STEP = 250;
    for (; milliseconds > 0; milliseconds -= STEP) {
        loop.advance(std::min(milliseconds, STEP));
        while (loop.turn(1)) // Answers that are on their way arrive in the time that belongs to them.
            ;
    }
}
