#pragma once

namespace toolkit {

/// Writes all touches of the stage to the log, by the console's "debug touch on". Only in debug builds.
class TouchDebugger {
public:
    static void init();
};

} // namespace toolkit
