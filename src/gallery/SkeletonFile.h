#pragma once

#include "skeleton/SkeletonData.h"

namespace gallery {

/// The skeleton in an archive, in either format. Throws when there is none.
std::shared_ptr<const skeleton::SkeletonData> readSkeleton(std::string_view archive);

/// Where everything stands so many seconds after the state began, as JSON: {"slots": [{"slot": …, "shows": …, "points":
/// [x, y, …]}, …]}, from back to front. The points are the first four of what a slot draws: the corners of a picture,
/// or vertices of a mesh in the order of the file. Throws when there is no such state.
std::string describePose(std::string_view archive, const std::string& state, double seconds);

} // namespace gallery
