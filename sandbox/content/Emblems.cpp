#include "sandbox/content/Recipes.h"
#include "sandbox/content/paint/Icons.h"
#include "sandbox/content/paint/Lettering.h"
#include "sandbox/content/paint/Material.h"
#include "sandbox/content/paint/Shapes.h"

namespace sandbox::content {

namespace {

/// emblem ICON SIZE MATERIAL [BASE]: the icon as a solid thing with a dark outline and a shadow; its gaps show the
/// base.
Picture emblem(const Words& words) {
    const int size = words.number(1) * FINE;
    const int margin = size / 12;
    const Mask shape = Icons::shape(words.text(0), size - 2 * margin, margin);
    const std::string baseMaterial = words.text(3, "");
    const Mask base = baseMaterial.empty() ? shape : shape.closed(float(size) * 0.05f);
    const Mask outline = base.grown(float(size) * 0.016f + 1);
    Picture picture(size, size);
    picture.draw(shadow(outline, float(size) * 0.035f, float(size) * 0.03f, 0.75f));
    picture.draw(filled(outline, rgb(0x150A22)));
    if (!baseMaterial.empty()) {
        picture.draw(relief(base, Material::named(baseMaterial), float(size) * 0.08f, 0.6f));
        picture.draw(shadow(shape, float(size) * 0.012f, float(size) * 0.012f, 0.8f));
    }
    picture.draw(relief(shape, Material::named(words.text(2)), float(size) * 0.045f));
    return fine(picture);
}

/// hoard SIZE MATERIAL BASE: an open chest of that material, full of gold.
Picture hoard(const Words& words) {
    using Outline = std::vector<std::pair<double, double>>;
    // Where the gold lies in the icon, whose drawing does not tell it apart from the chest: traced by hand over a
    // picture of 840 x 840. Another icon needs corners of its own.
    static const std::vector<Outline> TREASURE{
        {{180, 432}, {215, 390}, {258, 340}, {285, 322}, {330, 335}, {365, 315}, {410, 340}, {442, 342}, {452, 392},
            {500, 424}, {560, 418}, {600, 380}, {648, 412}, {575, 478}, {480, 472}, {300, 440}},
        {{476, 280}, {500, 345}, {541, 298}, {554, 345}, {608, 330}, {578, 395}, {530, 416}, {470, 388}, {454, 350}},
        {{318, 460}, {400, 468}, {400, 572}, {318, 566}}, {{100, 688}, {190, 700}, {190, 736}, {100, 736}},
        {{612, 708}, {668, 706}, {672, 682}, {738, 682}, {738, 712}, {672, 740}, {612, 740}}};
    const int size = words.number(0);
    const auto chestOf = [&](const std::string& material) {
        return emblem(Words({"open-treasure-chest", words.text(0), material, words.text(2)}));
    };
    const Mask treasure = Mask::drawn(size, size, [&](cairo_t* cairo) {
        cairo_scale(cairo, size / 840.0, size / 840.0);
        for (const Outline& outline : TREASURE) {
            for (const auto& [x, y] : outline)
                cairo_line_to(cairo, x, y);
            cairo_close_path(cairo);
            cairo_fill(cairo);
        }
    });
    Picture picture = chestOf(words.text(1));
    const Picture gold = chestOf("gold");
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            picture.at(x, y) = mix(picture.at(x, y), gold.at(x, y), treasure.at(x, y));
    return picture;
}

/// glyph ICON SIZE MATERIAL: the same without outline, for the faces of buttons.
Picture glyph(const Words& words) {
    const int size = words.number(1) * FINE;
    const int margin = size / 16;
    const Mask shape = Icons::shape(words.text(0), size - 2 * margin, margin);
    Picture picture(size, size);
    picture.draw(shadow(shape, float(size) * 0.03f, float(size) * 0.035f, 0.65f));
    picture.draw(relief(shape, Material::named(words.text(2)), float(size) * 0.04f));
    return fine(picture);
}

/// medal ICON SIZE MATERIAL GROUND: the icon on a round ground with a golden rim.
Picture medal(const Words& words) {
    const int size = words.number(1) * FINE;
    const double middle = size / 2.0;
    const double radius = size * 0.44;
    const Mask rim = disc(size, size, middle, middle * 0.97, radius);
    const Mask ground = disc(size, size, middle, middle * 0.97, radius * 0.84);
    const int iconSize = int(radius * 1.16);
    const Mask icon = Icons::shape(words.text(0), iconSize, (size - iconSize) / 2).moved(0, -size / 66);
    Picture picture(size, size);
    picture.draw(shadow(rim, float(size) * 0.03f, float(size) * 0.03f, 0.8f));
    picture.draw(filled(rim.grown(float(FINE)), rgb(0x1A0C1E)));
    picture.draw(relief(rim, Material::named("gold"), float(radius) * 0.16f));
    picture.draw(filled(ground.grown(float(FINE)), rgb(0x2A1020)));
    picture.draw(relief(ground, Material::named(words.text(3)), float(radius) * 0.5f, 0.45f));
    picture.draw(shadow(icon, float(size) * 0.02f, float(size) * 0.02f, 0.7f));
    picture.draw(relief(icon, Material::named(words.text(2)), float(size) * 0.03f));
    return fine(picture);
}

/// saying ICON SIZE MATERIAL GROUND: the icon in a bubble that somebody below it says.
Picture saying(const Words& words) {
    const int size = words.number(1) * FINE;
    const double middle = size / 2.0, radius = size * 0.43, top = size * 0.45;
    const auto bubble = [=](double inset) {
        return Mask::drawn(size, size, [=](cairo_t* cairo) {
            const double round = radius - inset;
            cairo_arc(cairo, middle, top, round, 0.62 * std::numbers::pi, 2.38 * std::numbers::pi);
            cairo_line_to(cairo, middle, size * 0.97 - inset * 1.9);
            cairo_close_path(cairo);
            cairo_fill(cairo);
        });
    };
    const Mask rim = bubble(0), ground = bubble(size * 0.045);
    const int iconSize = int(radius * 1.42);
    const Mask icon = Icons::shape(words.text(0), iconSize, 0);
    const int left = (size - icon.width()) / 2, above = int(top) - icon.height() / 2;
    const Mask outline = icon.closed(float(size) * 0.02f);
    Picture picture(size, size);
    picture.draw(shadow(rim, float(size) * 0.02f, float(size) * 0.015f, 0.8f));
    picture.draw(filled(rim.grown(float(FINE) * 0.6f), rgb(0x1A0C1E)));
    picture.draw(relief(rim, Material::named("gold"), float(size) * 0.03f));
    picture.draw(filled(ground.grown(float(FINE) * 0.6f), rgb(0x2A1020)));
    picture.draw(relief(ground, Material::named(words.text(3)), float(size) * 0.2f, 0.4f));
    picture.draw(shadow(outline, float(size) * 0.02f, float(size) * 0.02f, 0.8f), left, above);
    picture.draw(relief(icon, Material::named(words.text(2)), float(size) * 0.03f), left, above);
    return fine(picture);
}

/// lettering "TEXT" SIZE MATERIAL [shaded]: large words with a dark outline; shaded ones can be read on anything.
Picture lettering(const Words& words) {
    const double size = words.number(1) * FINE;
    const bool isShaded = words.text(3, "") == "shaded";
    const double textWidth = Lettering::width(words.text(0), size);
    const int width = int(textWidth + size * (isShaded ? 2 : 0.5)) / FINE * FINE;
    const int height = int(size * (isShaded ? 2.4 : 1.35)) / FINE * FINE;
    const Mask shape = Lettering::shape(words.text(0), width, height, size);
    const Mask outline = shape.grown(float(size) * 0.05f);
    Picture picture(width, height);
    if (isShaded)
        picture.draw(shadow(rounded(width, height, size * 0.7, size * 0.5), float(size) * 0.3f, 0, 0.8f));
    picture.draw(shadow(outline, float(size) * 0.05f, float(size) * 0.05f, 0.8f));
    picture.draw(filled(outline.joined(outline.moved(0, int(size * 0.035))), rgb(0x3A1208)));
    picture.draw(relief(shape, Material::named(words.text(2)), float(size) * 0.05f));
    return fine(picture);
}

} // namespace

void addEmblems(Recipes& recipes) {
    recipes["emblem"] = {emblem};
    recipes["glyph"] = {glyph};
    recipes["hoard"] = {hoard};
    recipes["lettering"] = {lettering};
    recipes["medal"] = {medal};
    recipes["saying"] = {saying};
}

} // namespace sandbox::content
