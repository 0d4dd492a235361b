#pragma once

#include "game/ui/GameImage.h"
#include "game/ui/buttons/ContentMarks.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/component/HScale3Bar.h"

namespace game::screens {

/// A button that stands for a page. It shows a lock while the page is closed to the player, and a badge for news.
class ScreenTabButton : public toolkit::ButtonComponent {
public:
    void setTitleKey(const std::string& key) { _textField->setTextKey(key); }
    void setActive(bool isActive);
    /// Which page is closed to the player, and what tells of news on it.
    ui::ContentMarks& marks() { return *_marks; }

protected:
    ScreenTabButton() = default;
    void createChildren() override;

private:
    void updateMarks();

    std::shared_ptr<toolkit::HScale3Bar> _bgScaleBar;
    std::shared_ptr<ui::GameTextField> _textField;
    std::shared_ptr<ui::GameImage> _lockedImage;
    std::shared_ptr<ui::GameImage> _indicatorImage;
    toolkit::TexturePtr _bgTexture;
    toolkit::TexturePtr _activeBgTexture;
    std::shared_ptr<ui::ContentMarks> _marks;
};

} // namespace game::screens
