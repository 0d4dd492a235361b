#include "game/combat/tutorial/TutorialHintParameters.h"

#include "platform/Error.h"
#include "proto/dictionary/campaign.pb.h"

namespace game::combat {

std::string TutorialHintParameters::signature() const {
    std::string names;
    for (const auto& name : _names)
        names += (names.empty() ? "(" : ", ") + name;
    return names + ")";
}

void TutorialHintParameters::fail(const std::string& subject, const std::string& reason) const {
    throw platform::Error("Error in pve hint " + std::to_string(_record->hint_id()) + ". " + subject + reason);
}

void TutorialHintParameters::fail(const std::string& reason) const {
    fail("Hint parameters: " + signature() + ". ", reason);
}

void TutorialHintParameters::require(size_t count, const std::string& specialCase) const {
    if (size_t(_record->parameters_size()) < count)
        fail(_kind + " hint must have ", (count < _names.size() ? "at least " : "") + std::to_string(count) +
                                             " parameter" + (count == 1 ? "" : "s") + specialCase + " " + signature() +
                                             ".");
}

int TutorialHintParameters::number(size_t index) const {
    require(index + 1);
    return _record->parameters(int(index));
}

int TutorialHintParameters::number(size_t index, int least, int most) const {
    const int value = number(index);
    if (value < least || value > most)
        fail(_names[index] + " must be " +
             (value < least ? ">= " + std::to_string(least) : "<= " + std::to_string(most)) + ".");
    return value;
}

bool TutorialHintParameters::isLeftPlayer(size_t index) const {
    const int side = number(index);
    if (side != 1 && side != 2)
        fail("Parameter " + _names[index] + " must be 1 for left player or 2 for right player.");
    return side == 1;
}

} // namespace game::combat
