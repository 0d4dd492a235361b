#pragma once

#include "tests/game/main/ClientTest.h"

#include <random>

namespace tests {

/// A client on whom everything may fall at once: hosts and lines, the phone, the player's own fingers.
class UnluckyClient : public ClientTest {
protected:
    explicit UnluckyClient(unsigned seed) : _random(seed) {}

    void sufferSomething();
    void everythingIsWellAgain();
    /// Some messages ask for it: then nothing else is expected to help.
    void startAgainIfAsked();
    /// What the client shows is what the server has written down.
    void expectBothSidesToAgree();

    int below(int end) { return int(_random() % unsigned(end)); }

    std::string faults; ///< What happened, for whoever looks for the reason.

private:
    void spoilAnAnswer();

    std::mt19937 _random;
};

} // namespace tests
