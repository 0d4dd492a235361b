#pragma once

#include "platform/Object.h"

namespace game::combat {

/// A new player's first minutes: a word of the story, then the first combat of the campaign. Over as soon as that
/// combat is behind the player, or can't be had.
class IntroductionManager : public platform::Object {
protected:
    IntroductionManager() = default;
    void initInstance() override;
    void destroy() override;

private:
    static constexpr int FIRST_COMBAT_ID = 1;

    void startCombat();
};

} // namespace game::combat
