#pragma once

#include "platform/Callback.h"

namespace toolkit {

/// Lets work that needs the GPU wait until there is one again.
class GpuContextUtils {
public:
    /// False while all is well. True: the call was kept and runs with the next context, if its owner still lives; the
    /// caller returns.
    ///
    ///     if (GpuContextUtils::contextIsLost({this, &Window::open}))
    ///         return;
    static bool contextIsLost(platform::Callback<void()> retry);
};

} // namespace toolkit
