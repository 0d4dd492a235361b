#pragma once

#include "game/data/EventData.h"
#include "game/data/EventTags.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/BaseScreen.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "game/ui/text/BottomTextPanel.h"

namespace game::screens {

/// Something happened to the player: who tells it stands on the left, what it was about beside him, the words below.
/// Its rewards are taken when it opens, and it counts as read when it is gone.
class BaseEventScreen : public BaseScreen {
public:
    using Params = navigation::BaseEventScreenParams;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;
    void show(platform::Callback<void()> callback) override;

protected:
    /// Of the light behind a picture. Behind a plate it would cost more than a duel, and hardly be seen.
    static constexpr double LIGHT = 0.8;

    /// Without the teller there is more room.
    explicit BaseEventScreen(bool hasTeller = true);
    void destroy() override;

    /// What stands in the middle. The event is known by now.
    virtual void addContent(toolkit::SimpleGroup& area) = 0;
    virtual std::string descriptionText() const;
    std::string titleText() const;

    const std::shared_ptr<data::EventData>& event() const { return _event; }
    /// A number of the event by its meaning, of `EventsConsts`; 0 when it has none.
    int tag(int meta, size_t place = 0) const;
    /// For analytics, on top of all that is known of the player. Returns what was told.
    static corelib::Properties count(
        const std::string& name, const corelib::Properties& more, const char* category = "window");

private:
    const proto::main::dictionaryData::EventTemplate& eventTemplate() const;
    std::string parsed(const std::string& text) const;
    void addRegions();

    bool _hasTeller;
    bool _isSoundPlayed = false;
    std::shared_ptr<data::EventData> _event;
    data::EventTags::Values _tags;
    std::shared_ptr<ui::BottomTextPanel> _description;
    std::shared_ptr<ui::GreenPriceButton> _button;
};

} // namespace game::screens
