#pragma once

#include <string_view>

namespace platform {

/// Without a graphics card a driver draws inside this program: on threads of its own, with pictures in our memory.
/// Called before the first window.
void prepareSoftwareDriver();

/// Who draws, as OpenGL names him, with each new context.
void noticeDriver(std::string_view name);
bool isSoftwareDriver();

} // namespace platform
