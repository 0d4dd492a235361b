#pragma once

#include "game/ui/GameImage.h"
#include "game/ui/buttons/StateButton.h"
#include "game/ui/text/GameTextField.h"

namespace game::ui {

class HeaderCounterLayout : public StateButton {
protected:
    HeaderCounterLayout();
    void createChildren() override;

    std::shared_ptr<GameImage> _iconImage;
    std::shared_ptr<AutoFitTextField> _valueField;
    std::shared_ptr<toolkit::SmartImage> _plusImage;
};

/// An amount in the header, which counts up and down to where it has to be. With a plus sign one can buy more.
class HeaderCounter : public HeaderCounterLayout {
public:
    /// Whether it follows its amount. What changes meanwhile is counted when it does again.
    virtual void setAutoUpdate(bool isFollowing) = 0;

    int count() const { return _count; }
    void setCount(int count);
    void moveTo(int value);

protected:
    HeaderCounter() = default;
    void initInstance() override;
    void destroy() override;
    void handleStateChanged() override { _plusImage->setTexture(stateTexture()); }
    void setButton(bool isButton);

private:
    static constexpr int NOTHING_SHOWN = -1;
    int _count = NOTHING_SHOWN;
};

class ResourceCounter : public HeaderCounter {
public:
    void setAutoUpdate(bool isFollowing) override;

protected:
    explicit ResourceCounter(int resourceId) : _resourceId(resourceId) {}
    void initInstance() override;
    void handleTriggered() override;

private:
    void update();

    int _resourceId;
};

/// Any other type is refused with an error.
std::shared_ptr<HeaderCounter> createHeaderCounter(std::string_view type);

} // namespace game::ui
