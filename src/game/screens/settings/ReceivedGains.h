#pragma once

#include "platform/Callback.h"

#include <vector>

namespace platform {
class Event;
}
namespace game::data {
class ItemData;
}

namespace game::screens {

/// What has reached the player since this was made, in the order in which it came. Made before the server is asked, it
/// misses nothing, however late it is shown.
class ReceivedGains : public platform::Object {
public:
    struct Gain {
        std::shared_ptr<data::ItemData> item; ///< Null for a resource.
        int resourceId;
        int amount;
    };

    /// Calls for each that has come, and for each that will.
    void tell(platform::Callback<void(const Gain&)> listener);

protected:
    ReceivedGains() = default;
    void initInstance() override;

private:
    void handleNewItem(platform::Event& event);
    void handleResources(platform::Event& event);
    void add(Gain gain);

    std::vector<Gain> _gains;
    platform::Callback<void(const Gain&)> _listener;
};

} // namespace game::screens
