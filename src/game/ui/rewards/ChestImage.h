#pragma once

#include "display/FrameClock.h"
#include "game/animation/AnimationContainer.h"
#include "game/ui/RecordImage.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace proto::main::dictionaryData {
class ItemArtikul;
}

namespace game::ui {

/// A chest, closed until it is opened.
class ChestImage : public toolkit::SimpleGroup {
public:
    using ArtikulPtr = std::shared_ptr<const proto::main::dictionaryData::ItemArtikul>;

    void setChest(ArtikulPtr chest);
    /// The callback comes when it stands open, whatever of its pictures and sounds can be had.
    void startOpenAnimation(platform::Callback<void()> completeCallback);

protected:
    ChestImage() = default;
    void createChildren() override;

private:
    void handleStarted();
    void showOpen();
    void complete();

    ArtikulPtr _chest;
    std::shared_ptr<RecordImage> _picture;
    std::shared_ptr<animation::AnimationContainer> _animation;
    platform::Callback<void()> _opened;
};

} // namespace game::ui
