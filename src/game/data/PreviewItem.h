#pragma once

namespace proto {
struct Dictionary;
namespace common {
class ArtifactInfoFull;
}
} // namespace proto

namespace game::data {

/// An item that nobody owns, made from its definition alone: for rewards, shops and cards. Items that the player owns
/// come from the server with their own values.
class PreviewItem {
public:
    /// Its bonuses are scaled by its quality, its definition and `globalScaler`.
    static proto::common::ArtifactInfoFull make(
        const proto::Dictionary& dictionary, int artikulId, double globalScaler);
    /// With what its levels add, up to the first that is missing.
    static proto::common::ArtifactInfoFull makeWithLevel(
        const proto::Dictionary& dictionary, int artikulId, int level, double globalScaler);
};

} // namespace game::data
