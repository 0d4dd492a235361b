/*
 * Builds signs from a fixed table when they are asked for and keeps them by action name in one
 * static map, which all the methods share. A view that was disposed of stays in the map until
 * getActionView() replaces it, so the other lookups pass it over. destroyViews() empties the map,
 * after which signs are built anew.
 */
#include "game/combat/animation/CombatActionManager.h"

#include <map>

namespace game::combat {

namespace {

using Stays = CombatActionView::Stays;

struct Action {
    const char* name;
    const char* textureKey;
    CombatActionView::Motion motion;
    Stays stays;
};

// Names must differ, since the search takes the first match. A row with UNTIL_HIDDEN needs a later
// hide(), or its sign stays on the screen.
constexpr Action ACTIONS[] = {
    {CombatActionManager::FIELD_MATCH5, "combat.battle_indicator.5_in_a_row", CombatActionView::ON_FIELD,
        Stays::FOR_A_MOMENT},
    {CombatActionManager::FIELD_REFILL, "combat.battle_indicator.no_turns", CombatActionView::ON_FIELD,
        Stays::FOR_A_MOMENT},
    {CombatActionManager::FIELD_PARALYSIS, "", CombatActionView::ON_FIELD, Stays::UNTIL_HIDDEN},
    {CombatActionManager::PLAYER_SILENCE, "combat.battle_indicator.silence", CombatActionView::ON_PLAYER,
        Stays::FOR_A_MOMENT},
    {CombatActionManager::PLAYER_PARALYSIS, "", CombatActionView::ON_PLAYER, Stays::UNTIL_HIDDEN},
    {CombatActionManager::PLAYER_STUN, "combat.battle_indicator.stun", CombatActionView::ON_PLAYER,
        Stays::UNTIL_HIDDEN},
};

std::map<std::string, std::shared_ptr<CombatActionView>>& views() {
    static std::map<std::string, std::shared_ptr<CombatActionView>> views;
    return views;
}

} // namespace

std::shared_ptr<CombatActionView> CombatActionManager::getActionView(const std::string& action) {
    // The layer on which a view stood may have taken it with it.
    if (const auto known = views().find(action); known != views().end() && !known->second->isDisposed())
        return known->second;
    for (const auto& [name, textureKey, motion, stays] : ACTIONS)
        if (action == name)
            return views()[action] = platform::create<CombatActionView>(textureKey, motion, stays);
    // An unknown name leaves no entry behind, so the loops over the map need no check for it.
    return nullptr;
}

void CombatActionManager::hideActionView(const std::string& action) {
    if (const auto known = views().find(action); known != views().end() && !known->second->isDisposed())
        known->second->hide();
}

std::optional<display::Rectangle> CombatActionManager::areaAt(display::Point point) {
    // The point must equal the view's own place; one that merely lies within its area does not
    // count. If two signs stand at the same place, the first by name wins: "match5" before
    // "refill".
    for (const auto& [action, view] : views())
        if (!view->isDisposed() && view->parent() && display::Point{view->x(), view->y()} == point &&
            !view->area().isEmpty())
            return view->area();
    return {};
}

void CombatActionManager::destroyViews() {
    // The map is emptied before the first view is removed. Should a removal lead to a call back
    // into this class, that call would not change the map being walked here.
    for (const auto& [action, view] : std::exchange(views(), {}))
        view->removeFromParent(true);
}

} // namespace game::combat
