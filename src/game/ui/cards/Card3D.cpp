#include "game/ui/cards/Card3D.h"

#include "display/Display.h"
#include "display/Tween.h"
#include "game/ui/GameImage.h"
#include "game/ui/Glint.h"

#include <cmath>
#include <numbers>

namespace game::ui {

using display::Container3D;
using display::FrameClock;
using display::Matrix;
using display::TransitionFunctions;
using toolkit::IDisplayObject;

namespace {

constexpr display::Point MIDDLE{Card3D::CARD_WIDTH / 2, Card3D::CARD_HEIGHT / 2};

// How it waits to be turned up.
constexpr double WAITING_X = 85;
constexpr double WAITING_Y = 22;
constexpr double WAITING_Z = 100;
constexpr double WAITING_TILT_DEGREES = 10;

constexpr double HIGHLIGHT_SIZE_DEGREES = 50;
constexpr double HIGHLIGHT_INTENSITY = 0.15;

constexpr double LIFTED_Z = -150;
constexpr double LIFT_SECONDS = 0.3;
constexpr double SETTLE_AT_SECONDS = 0.7;
constexpr double SETTLE_SECONDS = 0.6;
constexpr double TAKE_SECONDS = 0.3;
constexpr double TAKE_WAY = 110;
constexpr double SPIN_SECONDS = 1.1;
constexpr double NEW_FACE_AT_SECONDS = 0.33; // Its back is seen then.

/// Slow at first, a little too far, and back.
const display::CurveTransition SPIN{
    {0, 0, 0.017591, 0.017591}, {0.4592752, 0.7660858, 1.492798, 1.492798}, {1, 1, 0.01166078, 0.01166078}};

// The picture of the card is a little larger than the card, for what stands out and for smooth edges, and sharp also
// when the card comes nearer.
constexpr double PICTURE_MARGIN = 12;
constexpr double PICTURE_SHARPNESS = 1.2;

} // namespace

Card3D::Card3D(CardPtr card, std::string backTextureDicLink)
    : _card(std::move(card)), _backLink(std::move(backTextureDicLink)) {}

void Card3D::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    _back = textureOfLink(_backLink);
    _space = add<Container3D>();
    _face = _space->add<toolkit::TintImage>(_back);
}

void Card3D::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setSize(CARD_WIDTH, CARD_HEIGHT);
    _space->setPosition(MIDDLE.x + WAITING_X, MIDDLE.y + WAITING_Y);
    _space->setZ(WAITING_Z);
    _space->setRotation(radians(WAITING_TILT_DEGREES));
    setRotationY(radians(-180));
    setContentReady(false);
    checkReady();
}

void Card3D::destroy() {
    if (_card)
        _card->dispose();
    _face->dispose();
    SmartDisplayObjectContainer::destroy();
}

void Card3D::stopTweens() {
    FrameClock::game().removeTweens(this);
    FrameClock::game().removeTweens(_space.get());
}

void Card3D::checkReady() {
    if (!_card)
        return;
    auto& textures = toolkit::TexturesManager::getInstance();
    _card->removeEventListener(IDisplayObject::EVENT_READY, {this, &Card3D::checkReady});
    if (!_card->isReadyToShow())
        _card->addEventListener(IDisplayObject::EVENT_READY, {this, &Card3D::checkReady});
    else if (!textures.isReady(_back))
        textures.addReadyCallback(_back, {this, &Card3D::checkReady});
    else
        setContentReady(true);
}

// --- The card and its picture ---

void Card3D::setCard(CardPtr card) {
    if (card == _card)
        return;
    if (_card)
        _card->dispose();
    _card = std::move(card);
    if (!_isFrozen) {
        _card->setPosition(-MIDDLE.x, -MIDDLE.y);
        _space->addChild(_card);
    }
}

Card3D::CardPtr Card3D::takeCard() {
    if (_card)
        _card->removeFromParent();
    return std::exchange(_card, nullptr);
}

void Card3D::freeze() {
    if (std::exchange(_isFrozen, true))
        return;
    _card->removeFromParent();
    drawFront();
    _space->addChild(_face);
}

void Card3D::unfreeze() {
    if (!_card || !std::exchange(_isFrozen, false))
        return;
    _face->removeFromParent();
    _card->setPosition(-MIDDLE.x, -MIDDLE.y);
    _space->addChild(_card);
}

void Card3D::updateFrozenCard() {
    if (isDisposed())
        return;
    unfreeze();
    freeze();
}

void Card3D::drawFront() {
    if (!_card)
        return;
    constexpr double scale = PICTURE_SHARPNESS; // The texture itself is as sharp as the screen.
    if (!_front)
        _front = std::make_unique<display::RenderTexture>(std::ceil((CARD_WIDTH + 2 * PICTURE_MARGIN) * scale),
            std::ceil((CARD_HEIGHT + 2 * PICTURE_MARGIN) * scale), false);
    _card->updateSize();
    _front->draw(*_card, Matrix::scaling(scale, scale) * Matrix::translation(PICTURE_MARGIN, PICTURE_MARGIN));
    showSide();
}

// --- How it lies in space ---

void Card3D::setRotationY(double angle) {
    _angle = angle;
    _space->setRotationY(angle);
    showSide();
    showGlint();
}

bool Card3D::isBackSeen() const {
    if (stage())
        return _space->cameraPosition().z >= 0;
    const double turned = degrees(_space->rotationY());
    return turned < -90 || turned > 90;
}

void Card3D::showSide() {
    const bool isBack = isBackSeen() || !_front;
    const double margin = isBack ? 0 : PICTURE_MARGIN;
    _face->setTexture(isBack ? _back : _front->texture());
    _face->setSize(CARD_WIDTH + 2 * margin, CARD_HEIGHT + 2 * margin);
    _face->setPosition(-MIDDLE.x - margin, -MIDDLE.y - margin);
    _face->setFlipHorizontally(isBack);
}

void Card3D::showGlint() {
    _face->setTintAmount(HIGHLIGHT_INTENSITY * glintAt(degrees(_space->rotationY()), HIGHLIGHT_SIZE_DEGREES));
}

/// The new face comes out of the turn as pure light.
void Card3D::showSpinGlint() {
    const double turned = degrees(_space->rotationY());
    if (turned > 0 && turned < 90)
        _face->setTintAmount(std::pow(turned / 90, 0.75));
}

void Card3D::showFrontSide() {
    _space->setPosition(MIDDLE.x, MIDDLE.y);
    _space->setZ(0);
    _space->setRotationX(0);
    _space->setRotation(0);
    setRotationY(0);
    unfreeze();
}

// --- How it moves ---

void Card3D::playRotateAnimation(Handler completeCallback) {
    _turned = std::move(completeCallback);
    if (_isFrozen)
        drawFront();
    auto& clock = FrameClock::game();
    clock.tween(this, 2.5, TransitionFunctions::elasticOut).animate(&Card3D::rotationY, &Card3D::setRotationY, 0);
    clock.tween(_space, LIFT_SECONDS, TransitionFunctions::easeOut)
        .moveTo(MIDDLE.x, MIDDLE.y)
        .rotateTo(0)
        .animate(&Container3D::z, &Container3D::setZ, LIFTED_Z)
        .animate(&Container3D::rotationX, &Container3D::setRotationX, radians(-5));
    clock.tween(_space, SETTLE_SECONDS, TransitionFunctions::bounceOut)
        .delay(SETTLE_AT_SECONDS)
        .animate(&Container3D::z, &Container3D::setZ, 0)
        .animate(&Container3D::rotationX, &Container3D::setRotationX, 0)
        .onComplete({this, &Card3D::completeTurn});
}

void Card3D::completeTurn() {
    FrameClock::game().removeTweens(this); // It may still swing a little.
    setRotationY(0);
    unfreeze();
    std::exchange(_turned, nullptr)();
}

void Card3D::playTakeAnimation(Handler completeCallback) {
    stopTweens();
    freeze();
    auto& clock = FrameClock::game();
    clock.tween(_space, TAKE_SECONDS)
        .moveTo(_space->x(), height() / 2 + TAKE_WAY)
        .fadeTo(0)
        .onComplete(std::move(completeCallback));
    clock.tween(_space, TAKE_SECONDS, TransitionFunctions::easeIn)
        .animate(&Container3D::rotationX, &Container3D::setRotationX, radians(-45))
        .animate(&Container3D::z, &Container3D::setZ, LIFTED_Z);
    clock.tween(this, TAKE_SECONDS, TransitionFunctions::easeIn).animate(&Card3D::rotationY, &Card3D::setRotationY, 0);
}

void Card3D::playUpgradeAnimation(Handler completeCallback) {
    _turned = std::move(completeCallback);
    stopTweens();
    freeze();
    auto& clock = FrameClock::game();
    clock.tween(_space, LIFT_SECONDS, TransitionFunctions::easeOut)
        .animate(&Container3D::rotationX, &Container3D::setRotationX, radians(-2))
        .animate(&Container3D::z, &Container3D::setZ, LIFTED_Z);
    clock.tween(_space, SETTLE_SECONDS, TransitionFunctions::bounceOut)
        .delay(SETTLE_AT_SECONDS)
        .animate(&Container3D::rotationX, &Container3D::setRotationX, 0)
        .animate(&Container3D::z, &Container3D::setZ, 0);
    clock.tween(this, SPIN_SECONDS, SPIN)
        .animate(&Card3D::rotationY, &Card3D::setRotationY, radians(-360))
        .onUpdate({this, &Card3D::showSpinGlint})
        .onComplete({this, &Card3D::completeTurn});
    clock.delayCall({this, &Card3D::updateFrozenCard}, NEW_FACE_AT_SECONDS);
}

} // namespace game::ui
