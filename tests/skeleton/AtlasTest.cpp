/*
 * Reads atlas text in an older and a newer dialect and compares the regions found by name, written
 * out as one line each.
 */
#include "skeleton/Atlas.h"

#include <gtest/gtest.h>

#include <sstream>

using namespace skeleton;

namespace {

// A name that is not found becomes "none", so absence is compared like any other result.
std::string drawn(const Atlas& atlas, std::string_view name) {
    const auto* region = atlas.find(name);
    if (!region)
        return "none";
    const auto& r = *region;
    std::ostringstream text;
    text << r.left << "," << r.top << " " << r.width << "x" << r.height << " cut " << r.cutLeft << "," << r.cutTop
         << " of " << r.fullWidth << "x" << r.fullHeight << " turned " << r.quarterTurns;
    return text.str();
}

} // namespace

TEST(Atlas, bothDialectsOfTheTextTellTheSame) {
    // The offset counts from the bottom and cutTop from the top: 16 - 1 - 12 = 3. A region without
    // an original size is its own full size. One name contains a colon and must not be taken for a
    // property.
    const auto older = Atlas::readText("\nhero.png\r\nsize: 512,256\r\nformat: RGBA8888\r\nfilter: Linear,Linear\r\n"
                                       "repeat: none\r\narm/upper: left\r\n  rotate: true\r\n  xy: 10, 20\r\n"
                                       "  size: 30, 12\r\n  orig: 40, 16\r\n  offset: 4, 1\r\n  index: -1\r\n"
                                       "eye.png\r\n  rotate: false\r\n  xy: 2, 3\r\n  size: 5, 6\r\n"
                                       "\r\nsecond.png\r\nsize: 8,8\r\nlast\r\n xy: 1,1\r\n size: 2,2\r\n");
    // Region properties are not indented here, so indentation cannot tell them from names.
    const auto newer = Atlas::readText("hero.png\n\tsize:512,256\n\tpma:true\narm/upper: left\nbounds:10,20,30,12\n"
                                       "offsets:4,1,40,16\nrotate:90\neye.png\nbounds:2,3,5,6\n");
    for (const auto* atlas : {&older, &newer}) {
        EXPECT_EQ(drawn(*atlas, "arm/upper: left"), "10,20 30x12 cut 4,3 of 40x16 turned 1");
        EXPECT_EQ(drawn(*atlas, "eye"), "2,3 5x6 cut 0,0 of 5x6 turned 0");
        EXPECT_EQ(drawn(*atlas, "hero.png"), "none");
    }
    EXPECT_EQ(drawn(older, "last"), "1,1 2x2 cut 0,0 of 2x2 turned 0");
    EXPECT_FALSE(older.isPremultiplied());
    EXPECT_TRUE(newer.isPremultiplied());
}
