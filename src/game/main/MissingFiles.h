#pragma once

namespace game::main {

/// Brings into the storage, bit by bit while the player looks around, what the content of the start does without: the
/// faces and the atlas that every search shows, the light on what is won, and all that can be heard. Whoever pays for
/// each megabyte gets only what he hears.
void fetchMissingFiles();

} // namespace game::main
