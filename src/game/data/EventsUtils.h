#pragma once

#include "game/data/EventData.h"
#include "game/data/EventTags.h"

#include <functional>
#include <string>

namespace game::data {

/// Fills the texts of an event's template with its numbers and words.
class EventsUtils {
public:
    using Values = data::EventTags::Values;
    static Values parseMeta(const EventData& event);

    /// What stands between "$(" and ")$". What is no text (a picture, a price of the store) is given to the function:
    /// it answers the text that belongs there, or none.
    using CreateElement = std::function<std::string(const std::string& tag)>;
    static std::string parseText(
        const std::string& raw, const EventData& event, const CreateElement& createElement = {});
};

} // namespace game::data
