#pragma once

#include "game/combat/model/CombatMessageData.h"
#include "toolkit/component/groups/Group.h"

namespace game::combat {

/// Builds what scripted messages and the hints of the search consist of.
class MessageViewFactory {
public:
    MessageViewFactory() = delete;

    /// In a column texts break at the width.
    static std::shared_ptr<toolkit::Group> createMessageView(const MessageContent& content, double textWidth = 300);
};

} // namespace game::combat
