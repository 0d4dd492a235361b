#pragma once

#include "proto/combat.pb.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace game::combat {

class SpellModel;

/// The button of one thing that can be cast.
class BaseSpellView : public toolkit::ButtonComponent {
public:
    const std::shared_ptr<SpellModel>& spellModel() const { return _spellModel; }
    void init(const std::shared_ptr<SpellModel>& spellModel) { _spellModel = spellModel; }

    /// The player may act now.
    bool isActive() const { return _isActive; }
    void setActive(bool isActive) { _isActive = isActive; }
    /// A second tap casts it.
    void setSelected(bool isSelected) { _isSelected = isSelected; }

protected:
    BaseSpellView() = default;

private:
    std::shared_ptr<SpellModel> _spellModel;
    bool _isActive = false;
    bool _isSelected = false;
};

} // namespace game::combat
