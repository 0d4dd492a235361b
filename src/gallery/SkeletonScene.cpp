/*
 * Shows one skeleton that puts mesh bending, second colours, clipping and blend modes on a single
 * page. The figure is JSON text held in the code and its atlas is a few lines more, so the page
 * reads no skeleton file. buildSkeletons() parses both, hangs the skeleton on the page and writes
 * captions between its rows.
 */
#include "Materials.h"
#include "Scenes.h"
#include "skeleton/Skeleton.h"

namespace gallery {

namespace {

constexpr uint32_t CAPTION = 0xB9C4D6;

// All in one page: a flag that bends with three bones, four pictures with a second colour, one that is cut to a star,
// and four that meet what lies below them in their own way.
constexpr std::string_view FIGURE = R"({
    "bones": [{"name": "root"}, {"name": "flag", "parent": "root", "x": 40, "y": -60},
        {"name": "middle", "parent": "flag", "x": 100, "rotation": 8}, {"name": "end", "parent": "middle", "x": 100, "rotation": -35}],
    "slots": [
        {"name": "flag", "bone": "flag", "attachment": "page"},
        {"name": "plain", "bone": "root", "attachment": "page", "color": "ff8080ff"},
        {"name": "flash", "bone": "root", "attachment": "page", "dark": "c00000"},
        {"name": "white", "bone": "root", "attachment": "page", "dark": "ffffff", "color": "ffffff80"},
        {"name": "negative", "bone": "root", "attachment": "page", "dark": "ffffff", "color": "000000ff"},
        {"name": "star", "bone": "root", "attachment": "star"},
        {"name": "starred", "bone": "root", "attachment": "page"},
        {"name": "ground", "bone": "root", "attachment": "page"},
        {"name": "normal", "bone": "root", "attachment": "gem"},
        {"name": "light", "bone": "root", "attachment": "gem", "blend": "additive"},
        {"name": "shadow", "bone": "root", "attachment": "gem", "blend": "multiply"},
        {"name": "screen", "bone": "root", "attachment": "gem", "blend": "screen"}],
    "skins": {"default": {
        "flag": {"page": {"type": "mesh", "triangles": [0, 1, 4, 1, 5, 4, 1, 2, 5, 2, 6, 5, 2, 3, 6, 3, 7, 6],
            "uvs": [0, 0, 0.33, 0, 0.67, 0, 1, 0, 0, 1, 0.33, 1, 0.67, 1, 1, 1],
            "vertices": [1, 1, 0, 50, 1, 2, 1, 100, 50, 0.5, 2, 0, 50, 0.5, 2, 2, 100, 50, 0.5, 3, 0, 50, 0.5, 1, 3, 100, 50, 1,
                1, 1, 0, -50, 1, 2, 1, 100, -50, 0.5, 2, 0, -50, 0.5, 2, 2, 100, -50, 0.5, 3, 0, -50, 0.5, 1, 3, 100, -50, 1]}},
        "plain": {"page": {"x": 80, "y": -220, "width": 100, "height": 100}},
        "flash": {"page": {"x": 190, "y": -220, "width": 100, "height": 100}},
        "white": {"page": {"x": 300, "y": -220, "width": 100, "height": 100}},
        "negative": {"page": {"x": 410, "y": -220, "width": 100, "height": 100}},
        "star": {"star": {"type": "clipping", "end": "starred", "vertexCount": 10,
            "vertices": [560, -20, 583, -68, 636, -75, 597, -112, 607, -165, 560, -140, 513, -165, 523, -112, 484, -75, 537, -68]}},
        "starred": {"page": {"x": 560, "y": -95, "width": 170, "height": 170}},
        "ground": {"page": {"x": 280, "y": -370, "width": 480, "height": 120}},
        "normal": {"gem": {"path": "page", "x": 100, "y": -370, "width": 80, "height": 80, "rotation": 20}},
        "light": {"gem": {"path": "page", "x": 220, "y": -370, "width": 80, "height": 80, "rotation": 20}},
        "shadow": {"gem": {"path": "page", "x": 340, "y": -370, "width": 80, "height": 80, "rotation": 20}},
        "screen": {"gem": {"path": "page", "x": 460, "y": -370, "width": 80, "height": 80, "rotation": 20}}}}})";

} // namespace

// A mesh vertex is listed as its number of bones, then bone, x, y and weight for each. The second
// one has 100, 50 on bone 1 and 0, 50 on bone 2, half each. Bone 2 is turned by 8 degrees, so
// these are two places, and the vertex lands midway between them.
void buildSkeletons(display::Container& page) {
    constexpr int SIZE = 128;
    // The first "page" names the picture, the second the region that attachments look up. The
    // region spans the whole picture, and its numbers are written by hand: they must follow SIZE.
    const auto atlas = skeleton::Atlas::readText("page\nsize: 128,128\npage\nbounds: 0,0,128,128\n");
    const auto data = skeleton::SkeletonData::read(FIGURE, atlas, SIZE, SIZE);
    // Heights in the figure count upwards, so the row at -220 has its middle at 50 + 220 = 270 on
    // the page. Moving the skeleton means moving the captions too.
    page.add<skeleton::Skeleton>(data, landscape(SIZE, SIZE))->setPosition(0, 50);
    addText(page, "a mesh over three bones, a picture cut to a star", 30, 20, 18, CAPTION);
    // In "negative" the first colour is black and the second white, so light and dark change
    // places.
    addText(page, "a tint, and a second colour that black becomes", 30, 195, 18, CAPTION);
    // The slot "ground" comes before the four gems, because blending needs something already drawn
    // below.
    addText(page, "normal, added, multiplied, screened", 30, 335, 18, CAPTION);
}

} // namespace gallery
