// Signs of the duel: whose turn it is, what changed, where to look.

#include "sandbox/content/Plays.h"
#include "sandbox/content/moving/Light.h"

namespace sandbox::content {

namespace {

Picture painted(const std::string& recipe, std::vector<std::string> words) {
    return allRecipes().at(recipe).paint(Words(std::move(words)));
}

/// turns FORMAT MINE THEIRS: the words that say whose turn it is.
Files turns(const Script& script) {
    Puppet puppet;
    puppet.pictures["shine"] = star(256, 0xFFC860, 21);
    const auto addSign = [&](const std::string& name, const std::string& text, const std::string& material) {
        puppet.pictures[name] = painted("lettering", {text, "54", material});
        puppet.bones.push_back({name, "root", {}, 0, 0});
        puppet.slots.push_back({name + "_shine", name, "shine", {}, 0, {1.7, 0.55}, {1, 1, 1, 0.5}, true, false});
        puppet.slots.push_back({name, name, name, {}, 0, {1, 1}, {1, 1, 1, 1}, false, false});

        const auto state = [&](const std::string& end, double seconds, Track scale, Track alpha, bool isLoop) {
            Puppet::State made{name + end, seconds};
            made.isLoop = isLoop;
            made.bones[name].scale = std::move(scale);
            made.slots[name].shown = {{0, {1}, STEP}, {seconds, {1}, STEP}};
            made.slots[name].tint = alpha;
            made.slots[name + "_shine"].shown = made.slots[name].shown;
            for (Key& key : alpha)
                key.values[3] *= 0.5;
            made.slots[name + "_shine"].tint = std::move(alpha);
            puppet.states.push_back(std::move(made));
        };
        state("_start", 0.5, {{0, {1.9, 1.9}, LEAVE}, {0.22, {0.93, 0.93}}, {0.36, {1.04, 1.04}}, {0.5, {1, 1}}},
              {{0, {1, 1, 1, 0}, LEAVE}, {0.2, {1, 1, 1, 1}}, {0.5, {1, 1, 1, 1}}}, false);
        state("_loop", 2.4, {{0, {1, 1}}, {1.2, {1.035, 1.035}}, {2.4, {1, 1}}},
              {{0, {1, 1, 1, 1}}, {1.2, {1, 1, 1, 0.92}}, {2.4, {1, 1, 1, 1}}}, true);
        state("_end", 0.25, {{0, {1, 1}, LEAVE}, {0.25, {0.6, 0.6}}}, {{0, {1, 1, 1, 1}, LEAVE}, {0.25, {1, 1, 1, 0}}},
              false);
    };
    addSign("you", script.words.text(1), "gold");
    addSign("enemy", script.words.text(2), "ruby");
    return perform(puppet, script.words.text(0));
}

} // namespace

void addSigns(Plays& plays) {
    plays["turns"] = {turns};
}

} // namespace sandbox::content
