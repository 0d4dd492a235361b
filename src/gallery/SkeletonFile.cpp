/*
 * Loads a skeleton from a zip archive and tells as JSON where its slots stand at a given moment.
 * describePose() reads through readSkeleton(), starts the state, walks the clock forward and lists
 * what the slots then show. Damaged archives, absent entries and unknown states end in a
 * platform::Error.
 */
#include "SkeletonFile.h"

#include "platform/Error.h"
#include "platform/formats/Archive.h"
#include "platform/formats/Picture.h"
#include "skeleton/Skeleton.h"

#include <nlohmann/json.hpp>

#include <cmath>

namespace gallery {

using skeleton::Atlas;
using skeleton::Skeleton;
using skeleton::SkeletonData;

std::shared_ptr<const SkeletonData> readSkeleton(std::string_view archive) {
    const auto content = platform::ZipArchive::read(archive);
    if (!content)
        throw platform::Error("The archive is damaged");
    // The reference points into content, so it must not outlive this call.
    const auto entry = [&](const char* name) -> const std::string& {
        const auto* found = content->find(name);
        if (!found)
            throw platform::Error("The archive has no " + std::string(name));
        return found->bytes;
    };
    // The presence of texture.json chooses the atlas format; skeleton.json is read either way.
    const bool isArmature = content->find("texture.json") != nullptr;
    const auto atlas = isArmature ? Atlas::readJson(entry("texture.json")) : Atlas::readText(entry("skeleton.atlas"));
    return SkeletonData::read(entry("skeleton.json"), atlas, 1, 1); // Nothing is drawn of it.
}

std::string describePose(std::string_view archive, const std::string& state, double seconds) {
    constexpr double STEP = 1.0 / 64; // Nested armatures begin when they appear. Adding it up loses no digit.
    constexpr double MOST_IN_STEPS = 600;
    constexpr size_t MOST_POINTS = 4;
    constexpr double DIGITS = 1e4;
    const auto shown = platform::create<Skeleton>(readSkeleton(archive), nullptr);
    if (!shown->playState(state))
        throw platform::Error("There is no state \"" + state + "\"");
    // For 700.5 seconds, one leap reaches 100 and steps cover the rest. The floor keeps now a
    // multiple of STEP.
    double now = std::floor(std::max(0.0, seconds - MOST_IN_STEPS));
    shown->advanceTime(now);
    // For 1.0 this stops at 63/64, leaving 1/64 for the last call.
    for (; now + STEP < seconds; now += STEP)
        shown->advanceTime(STEP);
    shown->advanceTime(seconds - now);

    auto slots = nlohmann::ordered_json::array();
    for (const auto& [slot, picture, points] : shown->shownSlots()) {
        auto numbers = nlohmann::ordered_json::array();
        for (size_t i = 0; i < std::min(MOST_POINTS, points.size()); ++i)
            for (const double number : {points[i].x, points[i].y})
                numbers.push_back(std::round(number * DIGITS) / DIGITS);
        slots.push_back({{"slot", slot}, {"shows", picture}, {"points", std::move(numbers)}});
    }
    // A name that is not valid UTF-8 gets replacement characters; by default dump() would throw.
    return nlohmann::ordered_json{{"slots", std::move(slots)}}.dump(
        4, ' ', false, nlohmann::json::error_handler_t::replace);
}

} // namespace gallery
