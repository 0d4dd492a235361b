#pragma once

namespace toolkit {

/// Shows which groups lay themselves out anew, by the console's "debug layout log on" and "debug layout overlay on".
class LayoutDebugger {
public:
    static void init();
};

} // namespace toolkit
