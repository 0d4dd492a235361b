#pragma once

#include "platform/Loop.h"
#include "sandbox/web/WebHost.h"
#include "tests/TurnUntil.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

/// A client's services against a real web host, with a storage of their own and a clock that the test turns.
class ServicesTest : public testing::Test {
protected:
    ServicesTest();
    ~ServicesTest() override;

    bool until(const std::function<bool()>& isDone) { return tests::turnUntil(loop, isDone); }
    /// Lets so much time go by on the client's clock.
    void pass(int64_t milliseconds);

    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};
    sandbox::web::WebHost host{{}};
    std::string folder;
};
