#include "sandbox/content/Recipes.h"
#include "sandbox/content/paint/Icons.h"
#include "sandbox/content/paint/Material.h"
#include "sandbox/content/paint/Shapes.h"

#include <stdexcept>

namespace sandbox::content {

namespace {

/// How a button looks while it is left alone, pointed at, pressed, or out of use.
struct State {
    float light;
    int sunk; ///< Pixels that its face has gone down.
    bool isGrey = false;

    static State named(const std::string& name) {
        if (name == "up")
            return {1, 0};
        if (name == "over")
            return {1.12f, 0};
        if (name == "down")
            return {0.82f, 2};
        if (name == "off")
            return {0.8f, 0, true};
        throw std::runtime_error("a button is up, over, down or off, not '" + name + "'");
    }

    Picture applied(Picture face) const {
        for (int y = 0; y < face.height(); ++y)
            for (int x = 0; x < face.width(); ++x) {
                Colour& pixel = face.at(x, y);
                if (isGrey) {
                    const float grey = (pixel.r * 0.3f + pixel.g * 0.55f + pixel.b * 0.15f) * 0.8f;
                    pixel = mix(pixel, {grey, grey, grey * 1.08f, pixel.a}, 0.85f);
                }
                pixel = {std::min(pixel.a, pixel.r * light), std::min(pixel.a, pixel.g * light),
                    std::min(pixel.a, pixel.b * light), pixel.a};
            }
        return face;
    }
};

/// For dark letters: lighter than any jewel.
const Material LIME{.ramp = {0x2E5A1E, 0x5E9A34, 0x9CD24E, 0xC6EE74, 0xE2FBA0, 0xFBFFE2},
    .shine = 0.4f,
    .polish = 30,
    .glow = 0x2A8A3A};

/// A body of glass or enamel in a golden setting, that stands on a dark foot.
Picture body(int width, int height, float margin, float radius, const std::string& material, const State& state) {
    const float rim = std::max(3.0f, float(height) * 0.035f);
    const float foot = float(height) * 0.05f;
    const auto shape = [=](float inset) {
        return Mask::drawn(width, height, [=](cairo_t* cairo) {
            const double d = double(margin + inset);
            roundedPath(cairo, d, d + state.sunk * FINE, width - 2 * d, height - 2 * d - double(foot),
                std::max(2.0, double(radius - inset)));
            cairo_fill(cairo);
        });
    };
    const Mask setting = shape(0);
    const Mask face = shape(rim);
    const Mask base = setting.joined(setting.moved(0, int(foot) - state.sunk * FINE));

    Picture picture(width, height);
    picture.draw(shadow(base, margin * 0.45f, margin * 0.25f, 0.7f));
    picture.draw(filled(base.grown(float(FINE) * 0.75f), rgb(0x14081A)));
    picture.draw(relief(base, Material::named("bronze"), rim * 1.4f).resized(width, height));
    Picture top(width, height);
    top.draw(relief(setting, Material::named("gold"), rim * 0.9f));
    top.draw(filled(face.grown(float(FINE) * 0.5f), rgb(0x2A0F16, 0.85f)));
    top.draw(relief(face, material == "lime" ? LIME : Material::named(material), float(height) * 0.16f, 0.85f));

    // The lamp's reflection lies on the upper half.
    const float gap = float(height) * 0.035f;
    const Mask gloss = Mask::drawn(width, height, [=](cairo_t* cairo) {
        const double d = double(margin + rim + gap);
        roundedPath(cairo, d, d + state.sunk * FINE, width - 2 * d, (height - 2 * d) * 0.42, double(radius) * 0.75);
        cairo_fill(cairo);
    });
    Picture shine(width, height);
    for (int y = 0; y < height; ++y) {
        const float strength = 0.34f * (1 - smooth(float(margin), float(height) * 0.52f, float(y)) * 0.75f);
        for (int x = 0; x < width; ++x)
            shine.at(x, y) = rgb(0xFFFFFF) * (gloss.at(x, y) * strength);
    }
    top.shine(shine);
    picture.draw(state.applied(top));
    return picture;
}

/// button WIDTH HEIGHT MARGIN RADIUS MATERIAL STATE [ICON SIZE MATERIAL [ASIDE]]: the icon in the middle, or so far
/// to the right of it.
Picture button(const Words& words) {
    const State state = State::named(words.text(5));
    const int width = words.number(0) * FINE;
    const int height = words.number(1) * FINE;
    Picture picture =
        body(width, height, float(words.number(2) * FINE), float(words.number(3) * FINE), words.text(4), state);
    if (const std::string icon = words.text(6, ""); !icon.empty()) {
        const int size = words.number(7) * FINE;
        const Mask shape = Icons::shape(icon, size, 4);
        const int x = (width - shape.width()) / 2 + words.number(9, 0) * FINE;
        const int y = (height - shape.height()) / 2 + (state.sunk - 1) * FINE;
        picture.draw(shadow(shape, float(size) * 0.04f, float(size) * 0.04f, 0.7f), x, y);
        picture.draw(state.applied(relief(shape, Material::named(words.text(8)), float(size) * 0.05f)), x, y);
    }
    return fine(picture);
}

/// inscribed "NAME" SIZE "CALL" RECIPE...: what another recipe paints, with its name above and a button below, for
/// pictures that are all one sees of an offer. Without a call there is no button. The price is the store's to tell.
Picture inscribed(const Words& words) {
    Picture picture = allRecipes().at(words.text(3)).paint(words.from(4));
    const auto write = [&](const std::string& text, int middle) {
        const Picture line = allRecipes().at("lettering").paint(Words({text, words.text(1), "cream"}));
        picture.draw(line, (picture.width() - line.width()) / 2, middle - line.height() / 2);
        return line.width();
    };
    const int size = words.number(1);
    const std::string& call = words.text(2);
    write(words.text(0), size + picture.height() / 30);
    if (call.empty())
        return picture;
    const int middle = picture.height() - size - picture.height() / 20;
    const int width = write(call, middle) + 2 * size, height = size * 9 / 4;
    const Picture plate = fine(
        body(width * FINE, height * FINE, float(3 * FINE), float(size * FINE) * 0.6f, "emerald", State::named("up")));
    picture.draw(plate, (picture.width() - width) / 2, middle - height / 2);
    write(call, middle - size / 20);
    return picture;
}

} // namespace

void addButtons(Recipes& recipes) {
    recipes["button"] = {button};
    recipes["inscribed"] = {inscribed};
}

} // namespace sandbox::content
