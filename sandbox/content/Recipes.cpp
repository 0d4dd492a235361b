#include "sandbox/content/Recipes.h"

#include "sandbox/content/Arena.h"
#include "sandbox/content/Cards.h"
#include "sandbox/content/Journeys.h"
#include "sandbox/content/Runes.h"
#include "sandbox/content/Shop.h"

#include <stdexcept>

namespace sandbox::content {

const std::string& Words::text(size_t index) const {
    if (index >= _words.size())
        throw std::runtime_error("word " + std::to_string(index + 1) + " is missing");
    return _words[index];
}

int Words::number(size_t index) const {
    try {
        return std::stoi(text(index));
    } catch (const std::invalid_argument&) {
        throw std::runtime_error("'" + text(index) + "' should be a number");
    }
}

uint32_t Words::colour(size_t index) const {
    size_t read = 0;
    const std::string& word = text(index);
    const unsigned long colour = std::stoul("0" + word, &read, 16);
    if (read != 7 || word.size() != 6)
        throw std::runtime_error("'" + word + "' should be a colour of six digits");
    return uint32_t(colour);
}

const Recipes& allRecipes() {
    static const Recipes ALL = [] {
        Recipes all;
        const std::pair<const char*, void (*)(Recipes&)> files[] = {{"Arena.cpp", addArena},
            {"Buttons.cpp", addButtons}, {"Cards.cpp", addCards}, {"Duel.cpp", addDuel},
            {"DuelViews.cpp", addDuelViews}, {"Emblems.cpp", addEmblems}, {"Gems.cpp", addGems},
            {"Journeys.cpp", addJourneys}, {"Plates.cpp", addPlates}, {"Runes.cpp", addRunes},
            {"Scenes.cpp", addScenes}, {"Shop.cpp", addShop}, {"Stones.cpp", addStones}};
        for (const auto& [file, add] : files) {
            Recipes recipes;
            add(recipes);
            for (auto& [name, recipe] : recipes)
                all[name] = {std::move(recipe.paint), file};
        }
        return all;
    }();
    return ALL;
}

} // namespace sandbox::content
