#pragma once

#include "game/ui/buttons/CloseButton.h"
#include "game/ui/buttons/GameButton.h"
#include "game/ui/windows/LayoutPopupContainer.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/TiledImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::ui {

/// Frames that all windows of their kind share.
std::shared_ptr<toolkit::TiledImage> createTiledScrollBg();
std::shared_ptr<toolkit::TiledImage> createTiledPopupTitle();
/// A thin line between two texts.
std::shared_ptr<toolkit::HScale3Bar> createHorizontalSpacer(double width = 220);

/// Tells the player something. It is put together from above to below, and any of its buttons closes it:
///
///     const auto window = create<InfoWindow>();
///     window->setTitle(getText("mobile_exit.question"));
///     window->addButton(getText("mobile_exit.exit"), {this, &Main::exit});
///     window->open();
class InfoWindow : public LayoutPopupContainer {
public:
    /// Stands above everything, whenever it is set.
    void setTitle(const std::string& text);
    void setHeaderIcon(const toolkit::TexturePtr& texture);
    void addContentText(const std::string& text);
    /// Above the buttons.
    void addContentObject(std::shared_ptr<display::DisplayObject> object);
    /// Side by side.
    void addComposedViews(const std::vector<std::shared_ptr<display::DisplayObject>>& views);
    /// The handler runs before the window closes and may open another one.
    std::shared_ptr<GameButton> addButton(const std::string& label, platform::Callback<void()> handler = {});
    /// In the frame's corner.
    void addBackButton();
    /// Of the frame, instead of the middle of the stage.
    void setWindowPos(display::Point position);

protected:
    InfoWindow() {
        showBg = true;
        mostScale = READABLE_SCALE;
    }
    void createChildren() override;
    void updateContentRect() override;

private:
    void closeByButton(const platform::Callback<void()>& handler);

    std::shared_ptr<toolkit::SimpleGroup> _window;
    std::shared_ptr<toolkit::VerticalGroup> _contentGroup;
    std::shared_ptr<GameTextField> _titleTF;
    std::shared_ptr<toolkit::HorizontalGroup> _buttonsGroup;
    std::shared_ptr<CloseButton> _backButton;
};

} // namespace game::ui
