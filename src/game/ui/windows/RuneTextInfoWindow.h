#pragma once

#include "game/ui/windows/FramedWindow.h"

#include <string>

namespace game::ui {

/// Why something can't be done with a rune or a pet, or how it ended. It says the texts KEY.title and KEY.description.
class RuneTextInfoWindow : public FramedWindow {
public:
    static constexpr const char* NO_FREE_RUNE_SLOTS = "runes.no_slots";
    static constexpr const char* NO_FREE_PET_SLOTS = "pets.no_slots";
    static constexpr const char* PET_IS_HUNGRY = "pets.is_hungry";
    static constexpr const char* NO_RUNES = "no_runes";
    static constexpr const char* NO_PETS = "no_pets";
    static constexpr const char* RUNE_BROKEN = "runes.broken";
    static constexpr const char* RUNE_UPGRADE_FAILED = "runes.upgrade_failed";

protected:
    explicit RuneTextInfoWindow(std::string key) : _key(std::move(key)) {}
    void createChildren() override;

private:
    std::string _key;
};

} // namespace game::ui
