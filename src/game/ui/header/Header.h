#pragma once

#include "game/ui/header/HeaderCounter.h"
#include "game/ui/header/HeaderData.h"
#include "game/ui/header/HeaderLayout.h"
#include "platform/Window.h"

namespace game::ui {

/// The bar above all screens: the way back, a title, what the player has. It is hidden until a screen wants it.
class Header : public HeaderLayout {
public:
    /// Counters that the former screen showed too stay and go on counting.
    void setHeaderData(const HeaderData& data);
    void setTitleText(const std::string& text);
    void setBackButtonVisible(bool isVisible) { backButton->setVisible(isVisible); }

    static constexpr int ALL_AMOUNTS = 0;
    /// False: amounts stay as they are while something is played that leads to the new ones.
    void setAutoUpdate(bool isFollowing, int resourceId = ALL_AMOUNTS);
    /// The same for as long as somebody keeps this.
    static std::shared_ptr<void> holdAmounts(int resourceId = ALL_AMOUNTS);
    /// Null when it is not shown.
    std::shared_ptr<HeaderCounter> getCounterByType(const std::string& type) const;

protected:
    Header() = default;
    void initInstance() override;

private:
    void handleKey(platform::KeyEvent& event);
    void showCounters(const std::vector<std::string>& types);

    std::map<std::string, std::shared_ptr<HeaderCounter>> _counters;
};

} // namespace game::ui
