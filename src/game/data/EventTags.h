#pragma once

#include <map>
#include <vector>

namespace game::data {

/// What the numbers of a player's event mean: its kind names a tag for each of them, or for several together.
class EventTags {
public:
    static constexpr int META_MEDAL = 8;      ///< A medal and its level.
    static constexpr int META_RESOURCES = 25; ///< Amounts of the first five.

    using Values = std::map<int, std::vector<int>>;

    /// Numbers by tag. The layout ends with the numbers; where a tag comes twice, the later one counts.
    template <class Sequence, class Parameters>
    static Values read(const Sequence& tagSequence, const Parameters& parameters) {
        Values values;
        auto next = parameters.begin();
        for (const int tag : tagSequence) {
            if (next == parameters.end())
                break;
            auto& ofTag = values[tag];
            ofTag.clear();
            for (int count = sizeOf(tag); count > 0 && next != parameters.end(); --count)
                ofTag.push_back(*next++);
        }
        return values;
    }

private:
    static int sizeOf(int tag) { return tag == META_MEDAL ? 2 : tag == META_RESOURCES ? 5 : 1; }
};

} // namespace game::data
