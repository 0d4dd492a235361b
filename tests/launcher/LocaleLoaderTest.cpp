#include "launcher/locales/LocaleLoader.h"

#include <gtest/gtest.h>

namespace launcher {

TEST(LocaleLoader, readsKeysAndValuesAsTheyStand) {
    LocaleTexts texts;
    LocaleLoader::parse("key=upper\r\nkey=lower\nsum=a=b\n=nobody\nno sign\n blank = kept \nlines=one\\ntwo", texts);
    EXPECT_EQ(texts, LocaleTexts({{"key", "upper"}, {"sum", "a=b"}, {" blank ", " kept "}, {"lines", "one\ntwo"}}));
    LocaleLoader::parse("key=later file", texts);
    EXPECT_EQ(texts["key"], "later file");
}

} // namespace launcher
