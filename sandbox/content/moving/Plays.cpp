/*
 * Collects the plays that four functions register into one table, and writes a puppet as the files
 * of a chosen format. The table is built on the first call of allPlays() and shared from then on;
 * pictures are packed into an atlas before either format is written.
 */
#include "sandbox/content/moving/Plays.h"

#include <stdexcept>

namespace sandbox::content {

namespace {

// Written by Paintings::open() and read by load() without a lock, so open the folder before
// threads load portraits.
std::string paintings;

} // namespace

const Plays& allPlays() {
    static const Plays ALL = [] {
        Plays all;
        const std::pair<const char*, void (*)(Plays&)> files[] = {{"Figures.cpp", addFigures},
                                                                  {"Effects.cpp", addEffects},
                                                                  {"Particles.cpp", addParticles},
                                                                  {"Signs.cpp", addSigns}};
        for (const auto& [file, add] : files) {
            Plays plays;
            add(plays);
            // A name that two files register ends up with the play of the later one in the list.
            for (auto& [name, play] : plays)
                all[name] = {std::move(play.make), file};
        }
        return all;
    }();
    return ALL;
}

Files perform(const Puppet& puppet, const std::string& format) {
    const Atlas atlas = Atlas::pack(puppet.pictures);
    if (format == "bones")
        return boneFormat(puppet, atlas);
    if (format == "armature")
        return armatureFormat(puppet, atlas);
    throw std::runtime_error("there is no format '" + format + "'");
}

void Paintings::open(const std::string& folder) {
    paintings = folder;
}

Picture Paintings::load(const std::string& name) {
    return Picture::load(paintings + "/portraits/" + name + ".png");
}

} // namespace sandbox::content
