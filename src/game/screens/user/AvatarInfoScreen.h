#pragma once

#include "display/FrameClock.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/BaseScreen.h"
#include "game/screens/user/AvatarSpellCardButton.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "game/ui/text/BottomTextPanel.h"

#include <vector>

namespace proto::main::dictionaryData {
class Cult;
class EventTemplate;
} // namespace proto::main::dictionaryData

namespace game::screens {

/// An avatar with all of its cards. Cards that the player has just won are turned up one after the other. It is also
/// how an avatar is announced that has become playable.
class AvatarInfoScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::AVATAR_INFO;

    /// It takes the parameters of an event too.
    static bool accepts(const navigation::BaseScreenParams* params);

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;
    void show(platform::Callback<void()> callback) override;

protected:
    AvatarInfoScreen();
    void completeShow() override;
    void destroy() override;

private:
    using EventPtr = std::shared_ptr<data::EventData>;

    void readEvent(const EventPtr& event);
    void addRegions();
    void addPicture();
    void addDescription(toolkit::Group& column);
    void addBottom(toolkit::Group& column);
    void addAction(toolkit::Group& row);

    void update();
    void showTitle();
    void showProgress();
    void showCards();
    void layOutCards(const std::vector<std::shared_ptr<AvatarSpellCardButton>>& cards);
    void completeReveal();
    const proto::main::dictionaryData::EventTemplate& eventTemplate() const;
    std::string parsed(const std::string& text) const;

    std::shared_ptr<const proto::main::dictionaryData::Cult> _cult;
    EventPtr _event; ///< Null when the player came by himself.
    std::vector<int> _newArtikulIds;
    std::vector<std::shared_ptr<AvatarSpellCardButton>> _newCards; ///< Still to be turned up.
    bool _isRevealing = false;
    bool _isRevealPlayed = false;
    bool _isSoundPlayed = false;
    bool _areCardsOutdated = false; ///< They changed while new ones were turned up.

    std::shared_ptr<toolkit::Group> _cardsRow;
    std::shared_ptr<ui::BottomTextPanel> _bottomPanel;
};

} // namespace game::screens
