#pragma once

namespace platform {

/// Without a graphics card a driver draws inside this program: on threads of its own, with pictures in our memory.
/// Called before the first window.
void prepareSoftwareDriver();

} // namespace platform
