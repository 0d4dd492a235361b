#pragma once

#include "game/ui/header/HeaderCounterLayout.h"

namespace game::ui {

/// An amount in the header, which counts up and down to where it has to be. With a plus sign one can buy more.
class HeaderCounter : public HeaderCounterLayout {
public:
    /// Whether it follows its amount. What changes meanwhile is counted when it does again.
    void setAutoUpdate(bool isFollowing);

    /// 0: it counts something else.
    virtual int resourceId() const { return 0; }

    int count() const { return _count; }
    void setCount(int count);
    void moveTo(int value);

protected:
    HeaderCounter() = default;
    void initInstance() override;
    void handleStateChanged() override { plusImage->setTexture(stateTexture()); }
    void setButton(bool isButton);
    /// For whatever tells that the amount may be another one.
    void follow();

private:
    virtual void update() = 0;

    static constexpr int NOTHING_SHOWN = -1;
    int _count = NOTHING_SHOWN;
    bool _isFollowing = true;
};

} // namespace game::ui
