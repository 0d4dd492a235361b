#pragma once

#include "display/Container3D.h"
#include "display/RenderTexture.h"
#include "game/ui/cards/Card.h"
#include "toolkit/component/TintImage.h"

namespace game::ui {

/// A flat card in space: it turns, flies and falls, and has a back.
///
/// While it moves one sees a picture of it ("frozen"), which also keeps showing the old face when the card is exchanged
/// in the middle of a turn. At rest the card itself is there. A new one lies face down and a little aside, waiting for
/// `playRotateAnimation()`.
class Card3D : public toolkit::SmartDisplayObjectContainer {
public:
    static constexpr double CARD_WIDTH = Card::WIDTH;
    static constexpr double CARD_HEIGHT = Card::HEIGHT;
    using CardPtr = std::shared_ptr<toolkit::SmartDisplayObjectContainer>;
    using Handler = platform::Callback<void()>;

    const CardPtr& card() const { return _card; }
    /// Disposes the former one. While we are frozen, the new one is seen from the next turn of events on.
    void setCard(CardPtr card);
    /// Hands the flat card on. Without it there is nothing to see any more.
    CardPtr takeCard();

    /// At rest, front towards the player.
    void showFrontSide();
    /// Turns it up.
    void playRotateAnimation(Handler completeCallback = {});
    /// Throws it away.
    void playTakeAnimation(Handler completeCallback);
    /// Turns it once about itself. A card that is exchanged or changed right after this call comes out of the turn as
    /// the new one.
    void playUpgradeAnimation(Handler completeCallback = {});
    void updateFrozenCard();

    /// Radians about its upright axis. The side that is seen and the light on it follow.
    double rotationY() const { return _angle; }
    void setRotationY(double radians);

protected:
    Card3D(CardPtr card, std::string backTextureDicLink);
    void createChildren() override;
    void initInstance() override;
    void destroy() override;

private:
    void checkReady();
    void freeze();
    void unfreeze();
    void drawFront();
    bool isBackSeen() const;
    void showSide();
    void showGlint();
    void showSpinGlint();
    void completeTurn();
    void stopTweens();

    CardPtr _card;
    std::string _backLink;
    std::unique_ptr<display::RenderTexture> _front; ///< The picture of the card; made with the first movement.
    toolkit::TexturePtr _back;
    std::shared_ptr<display::Container3D> _space;
    std::shared_ptr<toolkit::TintImage> _face;
    double _angle = 0; ///< As it was set, for the tweens: -180 degrees are not 180.
    bool _isFrozen = true;
    Handler _turned;
};

} // namespace game::ui
