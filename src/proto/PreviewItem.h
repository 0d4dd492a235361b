#pragma once

namespace proto::common {
class ArtifactInfoFull;
}

namespace proto {

struct Dictionary;

/// An item that nobody owns, made from its definition alone: for rewards, shops and cards. Items that the player owns
/// come from the server with their own values.
class PreviewItem {
public:
    /// Its bonuses are scaled by its quality, its definition and `globalScaler`.
    static common::ArtifactInfoFull make(const Dictionary& dictionary, int artikulId, double globalScaler);
    /// With what its levels add, up to the first that is missing.
    static common::ArtifactInfoFull makeWithLevel(const Dictionary& dictionary, int artikulId, int level,
                                                  double globalScaler);
};

} // namespace proto
