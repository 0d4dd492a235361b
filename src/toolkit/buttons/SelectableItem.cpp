#include "toolkit/buttons/SelectableItem.h"

namespace toolkit {

void SelectableItem::setSelected(bool isSelected) {
    if (std::exchange(_isSelected, isSelected) != isSelected && (toggle || isSelected))
        dispatchEventWith(SELECT, true, isSelected);
}

void SelectableItem::handleTriggered() {
    const bool isChosen = !_isSelected;
    if (!isChosen && !toggle)
        return;
    setSelected(isChosen);
    ButtonComponent::handleTriggered();
}

} // namespace toolkit
