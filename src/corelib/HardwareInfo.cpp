#include "corelib/HardwareInfo.h"

#include "corelib/Logger.h"

namespace corelib {

Properties& HardwareInfo::getHardwareInfo() {
    static Properties info = {{"isDebugger", Logger::isDebugger()}};
    return info;
}

} // namespace corelib
