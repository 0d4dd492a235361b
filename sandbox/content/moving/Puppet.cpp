/*
 * Holds the geometry of a puppet and the lookup of its bones by name. Bones stand in screen
 * places, and placeInParent() works out from them the offsets relative to a parent.
 */
#include "sandbox/content/moving/Puppet.h"

#include <numbers>
#include <stdexcept>

namespace sandbox::content {

double Point::angle() const {
    return std::atan2(y, x) * 180 / std::numbers::pi;
}

Point Point::turned(double degrees) const {
    const double radians = degrees * std::numbers::pi / 180;
    return {x * std::cos(radians) - y * std::sin(radians), x * std::sin(radians) + y * std::cos(radians)};
}

size_t Puppet::boneNumber(const std::string& name) const {
    for (size_t i = 0; i < bones.size(); ++i)
        if (bones[i].name == name)
            return i;
    throw std::runtime_error("there is no bone '" + name + "'");
}

void Puppet::addCloud(const std::string& name, const std::string& parent, Point place,
    std::map<std::string, std::string> archive, CloudPlace options) {
    const std::string carrier = "$p:" + name;
    // Slots name the bone that carries them, so the cloud gets a bone of its own, with a prefix
    // that sets it apart.
    bones.push_back({carrier, parent, place, 0, 0});
    slots.push_back({.name = "emission:" + name, .bone = carrier, .picture = "", .tint = {1, 1, 1, 0}});
    if (options.isBelow)
        slots.push_back({.name = "below:" + name, .bone = carrier, .picture = ""});
    if (options.isInWorld)
        slots.push_back({.name = "worldSpace:" + name, .bone = carrier, .picture = ""});
    clouds[name] = std::move(archive);
}

Point Puppet::placeInParent(const Bone& child) const {
    // The offset is turned back by the parent's angle: a child 10 below a parent that is turned by
    // 90 degrees gets (10, 0).
    return child.parent.empty() ? child.place : (child.place - bone(child.parent).place).turned(-parentAngle(child));
}

} // namespace sandbox::content
