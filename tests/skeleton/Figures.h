#pragma once

#include "skeleton/Skeleton.h"

#include <cmath>
#include <sstream>

namespace skeleton {

/// "upper 10,100 x 0.259,-0.966 y 0.966,0.259": numbers as a page of calculations has them.
inline std::string rounded(double number) {
    std::ostringstream text;
    text << std::round(number * 1000) / 1000 + 0.0;
    return text.str();
}
inline std::string rounded(display::Point point) {
    return rounded(point.x) + "," + rounded(point.y);
}

inline std::shared_ptr<const SkeletonData> readFigure(const std::string& json) {
    // Ten pictures of 40 x 10 would fit; "cut" is one of 40 x 16 of which 30 x 12 are left, lying on its side.
    static const auto atlas = Atlas::readText("page.png\nsize: 100,100\nhand\nbounds: 0,0,40,10\n"
                                              "cut\nbounds: 10,20,30,12\noffsets: 4,1,40,16\nrotate: 90\n");
    return SkeletonData::read(json, atlas, 100, 100);
}

inline std::string placeOf(const SkeletonData& data, const Pose& pose, const std::string& name) {
    for (size_t bone = 0; bone < data.bones().size(); ++bone)
        if (data.bones()[bone].name == name) {
            const auto& m = pose.place(bone);
            return rounded({m.tx, m.ty}) + " x " + rounded({m.a, m.b}) + " y " + rounded({m.c, m.d});
        }
    return "none";
}

/// Where a bone stands in a state; without one, in the setup.
inline std::string placeOf(const SkeletonData& data, const std::string& bone, double time = 0) {
    Pose pose(data.armature());
    if (!data.states().empty())
        pose.set(&data.states()[0], time);
    return placeOf(data, pose, bone);
}

/// "hand: hand 27.376,-54.012 45.846,-18.532", from back to front.
inline std::string shown(const Skeleton& skeleton) {
    std::string all;
    for (const auto& slot : skeleton.shownSlots()) {
        all += (all.empty() ? "" : "; ") + slot.slot + ": " + slot.picture;
        for (const auto& point : slot.points)
            all += " " + rounded(point);
    }
    return all;
}

} // namespace skeleton
