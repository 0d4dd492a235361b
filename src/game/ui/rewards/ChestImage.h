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

    /// What it takes to show it open is fetched at once.
    void setChest(ArtikulPtr chest);
    /// Calls when it can spring open.
    void prepareToOpen(platform::Callback<void()> prepared) { _animation->prepare(std::move(prepared)); }
    /// The callback comes when it stands open, whatever of its pictures and sounds can be had.
    void startOpenAnimation(platform::Callback<void()> completeCallback);

protected:
    ChestImage() = default;
    void createChildren() override;
    void destroy() override;

private:
    void handleStarted();
    void showOpen();
    void complete();

    ArtikulPtr _chest;
    std::shared_ptr<RecordImage> _picture;
    toolkit::TexturePtr _openPicture; ///< Kept until it is needed.
    std::shared_ptr<animation::AnimationContainer> _animation;
    platform::Callback<void()> _opened;
};

} // namespace game::ui
