#pragma once

#include "game/combat/model/SpellModel.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace game::combat {

/// The button of one thing that can be cast. It can always be tapped: what comes of it others decide.
class BaseSpellView : public toolkit::ButtonComponent {
public:
    const std::shared_ptr<SpellModel>& spellModel() const { return _spellModel; }
    /// Once.
    void init(const std::shared_ptr<SpellModel>& spellModel);

    /// The player may act now.
    bool isActive() const { return _isActive; }
    void setActive(bool isActive);
    void setSelected(bool isSelected);
    /// The spell could be cast if the player may act.
    bool isActiveState() const { return _spellModel && _spellModel->state() == SpellModel::STATE_ACTIVE; }

protected:
    BaseSpellView() = default;

    /// Builds what is seen of the model.
    virtual void showView() = 0;
    virtual void handleSpellChanged() { updateUseIndicator(); }
    /// Another tap casts it.
    virtual void setUseIndicatorVisible(bool /*isVisible*/) {}

private:
    void updateUseIndicator();

    std::shared_ptr<SpellModel> _spellModel;
    bool _isActive = false;
    bool _isSelected = false;
};

} // namespace game::combat
