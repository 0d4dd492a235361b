#include "game/ui/rewards/ChestImage.h"

#include "game/audio/SoundsManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary/items.pb.h"

namespace game::ui {

namespace {

constexpr const char* OPEN_CHEST = "items.open_chest";
constexpr double ANIMATION_SCALE = 2;
constexpr double CHANGE_IMAGE_DELAY = 0.5333333; // The lid is hidden by light then.

} // namespace

void ChestImage::createChildren() {
    SimpleGroup::createChildren();
    _picture = add<RecordImage>();
    _picture->center();
    _animation = add<animation::AnimationContainer>(OPEN_CHEST);
    _animation->center();
    _animation->setScale(ANIMATION_SCALE);
}

void ChestImage::destroy() {
    animation::AnimationManager::getInstance().unload(dic().getAnimation(OPEN_CHEST));
    SimpleGroup::destroy();
}

void ChestImage::setChest(ArtikulPtr chest) {
    _chest = std::move(chest);
    _picture->setLink(_chest ? _chest->container().close_container_pic() : "");
    _openPicture = _chest ? textureOfLink(_chest->container().open_container_pic()) : nullptr;
    animation::AnimationManager::getInstance().preload(dic().getAnimation(OPEN_CHEST), true);
}

void ChestImage::startOpenAnimation(platform::Callback<void()> completeCallback) {
    _opened = std::move(completeCallback);
    _animation->play(
        {.startCallback = {this, &ChestImage::handleStarted}, .completeCallback = {this, &ChestImage::complete}});
}

void ChestImage::handleStarted() {
    audio::SoundsManager::getInstance().playSoundEffect(OPEN_CHEST);
    display::FrameClock::game().delayCall({this, &ChestImage::showOpen}, CHANGE_IMAGE_DELAY);
}

void ChestImage::showOpen() {
    _picture->setLink(_chest ? _chest->container().open_container_pic() : "");
}

void ChestImage::complete() {
    _animation->stop();
    showOpen();
    std::exchange(_opened, nullptr)();
}

} // namespace game::ui
