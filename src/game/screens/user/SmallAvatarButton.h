#pragma once

#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "game/ui/buttons/PlainButton.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// One avatar among others: whether it can be played, how many of its cards are missing, and whether one of them can
/// grow now. It follows the player's cards wherever it stands.
class SmallAvatarButton : public ui::PlainButton {
public:
    static constexpr double SIZE = 160;

    int cultId() const { return _cultId; }
    void setSelected(bool isSelected);

protected:
    explicit SmallAvatarButton(int cultId) : _cultId(cultId) {}
    void createChildren() override;
    void initInstance() override;

private:
    void update();

    int _cultId;
    bool _isSelected = false;
    std::shared_ptr<ui::GameImage> _background;
    std::shared_ptr<ui::RecordImage> _picture;
    std::shared_ptr<ui::GameImage> _upgradeIndicator;
    std::shared_ptr<toolkit::SimpleGroup> _progress;
    std::shared_ptr<ui::GameTextField> _progressText;
};

} // namespace game::screens
