#pragma once

#include "toolkit/buttons/ButtonComponent.h"

namespace toolkit {

/// A button that is chosen rather than triggered.
class SelectableItem : public ButtonComponent {
public:
    /// Bubbles, with the new value.
    static constexpr std::string_view SELECT = "select";

    bool toggle = false; ///< A second tap takes the choice back.

    bool selected() const { return _isSelected; }
    virtual void setSelected(bool isSelected);

protected:
    SelectableItem() = default;
    bool checkEnabled() const override { return enabled() && (!_isSelected || toggle); }
    void handleTriggered() override;
    void dispatchRequiredEvent() override {}

private:
    bool _isSelected = false;
};

} // namespace toolkit
