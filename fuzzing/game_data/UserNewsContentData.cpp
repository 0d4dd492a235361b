#include "game/data/UserNewsContentData.h"

#include <cstdint>
#include <cstdlib>

/// News may say anything. A button leads to a screen, or into the web and nowhere else.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string content(reinterpret_cast<const char*>(data), size);
    for (const char* language : {"en", "ru"}) {
        const game::data::UserNewsContentData news(content, language);
        if (news.isMissing && news.hasButton())
            std::abort();
    }
    return 0;
}
