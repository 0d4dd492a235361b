#pragma once

#include "game/combat/speech/PointMessagesLayer.h"

namespace game::combat {

struct CombatMessageData;

/// The layer of texts that float up and are gone.
class ScriptTextContainer : public PointMessagesLayer {
public:
    void add(const std::shared_ptr<const CombatMessageData>& message);

protected:
    ScriptTextContainer() = default;
    Stands place(const std::string&) const override { return Stands::ON; }
};

} // namespace game::combat
