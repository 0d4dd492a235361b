#pragma once

#include "game/core/Waiting.h"
#include "game/screens/events/BaseEventScreen.h"
#include "game/ui/buttons/SmallGreenButton.h"

namespace proto::main::dictionaryData {
class Avatar;
}

namespace game::screens {

/// An avatar has a new look, which it can put on at once if it can be played.
class EventNewSkinScreen : public BaseEventScreen {
public:
    static constexpr const char* NAME = ScreenNames::EVENT_NEW_SKIN;

    void show(platform::Callback<void()> callback) override;

protected:
    EventNewSkinScreen() : BaseEventScreen(false) {}
    void addContent(toolkit::SimpleGroup& area) override;
    std::string descriptionText() const override;

private:
    bool isPlayable() const;
    /// What the player has to do before he can fight in it; empty when nothing is missing.
    std::string nextStep() const;
    void equip();

    std::shared_ptr<const proto::main::dictionaryData::Avatar> _avatar;
    std::shared_ptr<ui::SmallGreenTextButton> _equipButton;
    core::Waiting _waiting;
};

} // namespace game::screens
