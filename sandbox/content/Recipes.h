#pragma once

#include "sandbox/content/paint/Picture.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace sandbox::content {

/// The words behind a recipe's name in the list. Reading one that is missing or no number says so.
class Words {
public:
    explicit Words(std::vector<std::string> words) : _words(std::move(words)) {}

    const std::string& text(size_t index) const;
    std::string text(size_t index, const std::string& otherwise) const {
        return index < _words.size() ? _words[index] : otherwise;
    }
    int number(size_t index) const;
    uint32_t colour(size_t index) const; ///< As "F6CE62".
    int number(size_t index, int otherwise) const { return index < _words.size() ? number(index) : otherwise; }
    /// All from there on: those of another recipe.
    Words from(size_t index) const { return Words({_words.begin() + std::ptrdiff_t(index), _words.end()}); }

private:
    std::vector<std::string> _words;
};

/// All pictures of the game come from these: what a line of pictures.list names, and how it is painted.
struct Recipe {
    std::function<Picture(const Words&)> paint;
    std::string file{}; ///< Where it stands: pictures are painted anew when this changes.
};
using Recipes = std::map<std::string, Recipe>;

void addEmblems(Recipes& recipes);
void addPlates(Recipes& recipes);
void addButtons(Recipes& recipes);
void addDuel(Recipes& recipes);
void addDuelViews(Recipes& recipes);
void addGems(Recipes& recipes);
void addScenes(Recipes& recipes);
void addStones(Recipes& recipes);

const Recipes& allRecipes();

/// Small things are painted so many times larger than they will be.
constexpr int FINE = 2;

inline Picture fine(const Picture& large) {
    return large.resized(large.width() / FINE, large.height() / FINE);
}

} // namespace sandbox::content
