#pragma once

#include "game/screens/user/runes/RuneSlot.h"
#include "game/ui/offers/TilesStrip.h"

namespace game::screens {

/// The runes that nobody wears, in a strip.
class UserRunesList : public toolkit::SimpleGroup {
public:
    /// With the rune's `ItemPtr`.
    static constexpr std::string_view RUNE_SELECTED_EVENT = "runeSelectedEvent";

    /// It is remembered also while the rune is not here.
    void setSelectedArtifactId(int artifactId);

protected:
    UserRunesList() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void updateRunes();

    int _selectedArtifactId = 0;
    std::shared_ptr<ui::TilesStrip> _strip;
    std::shared_ptr<ui::GameTextField> _emptyText;
};

} // namespace game::screens
