#include "sandbox/content/Plays.h"

#include <stdexcept>

namespace sandbox::content {

const Plays& allPlays() {
    static const Plays ALL = [] {
        Plays all;
        const std::pair<const char*, void (*)(Plays&)> files[] = {
            {"Figures.cpp", addFigures}, {"Effects.cpp", addEffects}};
        for (const auto& [file, add] : files) {
            Plays plays;
            add(plays);
            for (auto& [name, play] : plays)
                all[name] = {std::move(play.make), file};
        }
        return all;
    }();
    return ALL;
}

Files perform(const Puppet& puppet, const std::string& format) {
    std::set<std::string> names;
    for (const auto& [name, picture] : puppet.pictures)
        names.insert(name);
    for (const auto& slot : puppet.slots)
        if (!slot.vertices.empty()) // A mesh covers the whole picture.
            names.erase(slot.picture);
    const Atlas atlas = Atlas::pack(puppet.pictures, names);
    if (format == "bones") {
        Files files = boneFormat(puppet, atlas);
        for (const auto& [name, cloud] : puppet.clouds)
            files[name + ".zip"] = archive(cloud);
        return files;
    }
    if (format == "armature")
        return armatureFormat(puppet, atlas);
    throw std::runtime_error("there is no format '" + format + "'");
}

} // namespace sandbox::content
