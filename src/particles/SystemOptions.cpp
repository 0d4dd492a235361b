/*
 * Reads an effect's XML configuration into a `SystemOptions` whose numbers are bounded and in the
 * units that the particle system works with. `read` fills plain numbers and angles from two
 * tables, then pairs, flags and colours, then the blending factors, and last picks the pictures
 * from the atlas. Text that is no XML and unknown blending factors throw; an absent number falls
 * back instead. `blendMode` translates the file's two factors for pictures whose colours are
 * already multiplied by their alpha.
 */
#include "particles/SystemOptions.h"

#include "display/TextureAtlas.h"
#include "platform/Error.h"
#include "platform/formats/NumberText.h"

#include <pugixml.hpp>

#include <algorithm>
#include <cctype>
#include <numbers>

namespace particles {

using display::BlendFactor;
using display::BlendMode;
using display::TexturePtr;
using platform::parseInt;
using platform::parseNumber;
using pugi::xml_node;

namespace {

constexpr double LARGEST = 1e6; // Of all numbers: beyond it nothing can be seen.
// More than a system holds at once, yet not without effect: `defaultEmissionRate` divides this
// number by the lifespan, so a higher one still means faster births.
constexpr int MOST_PARTICLES = 10'000;
constexpr int MOST_LOOPS = 1000;

struct Number {
    const char* element;
    double SystemOptions::*field;
    const char* otherElement = ""; ///< Designers of different makers don't write all names alike.
};

constexpr std::array NUMBERS{
    Number{"particleLifeSpan", &SystemOptions::lifespan, "particleLifespan"},
    Number{"particleLifespanVariance", &SystemOptions::lifespanVariance, "particleLifeSpanVariance"},
    Number{"startParticleSize", &SystemOptions::startParticleSize},
    Number{"startParticleSizeVariance", &SystemOptions::startParticleSizeVariance},
    Number{"finishParticleSize", &SystemOptions::finishParticleSize},
    Number{"finishParticleSizeVariance", &SystemOptions::finishParticleSizeVariance, "FinishParticleSizeVariance"},
    Number{"speed", &SystemOptions::speed},
    Number{"speedVariance", &SystemOptions::speedVariance},
    Number{"radialAcceleration", &SystemOptions::radialAcceleration},
    Number{"radialAccelVariance", &SystemOptions::radialAccelerationVariance},
    Number{"tangentialAcceleration", &SystemOptions::tangentialAcceleration},
    Number{"tangentialAccelVariance", &SystemOptions::tangentialAccelerationVariance},
    Number{"maxRadius", &SystemOptions::maxRadius},
    Number{"maxRadiusVariance", &SystemOptions::maxRadiusVariance},
    Number{"minRadius", &SystemOptions::minRadius},
    Number{"minRadiusVariance", &SystemOptions::minRadiusVariance},
    Number{"spawnTime", &SystemOptions::spawnTime},
    Number{"fadeInTime", &SystemOptions::fadeInTime},
    Number{"fadeOutTime", &SystemOptions::fadeOutTime},
};

// Apart from the others because the file has them in degrees. Only the first spelling is looked up
// for these.
constexpr std::array ANGLES{
    Number{"angle", &SystemOptions::angle},
    Number{"angleVariance", &SystemOptions::angleVariance},
    Number{"rotationStart", &SystemOptions::rotationStart},
    Number{"rotationStartVariance", &SystemOptions::rotationStartVariance},
    Number{"rotationEnd", &SystemOptions::rotationEnd},
    Number{"rotationEndVariance", &SystemOptions::rotationEndVariance},
    Number{"rotatePerSecond", &SystemOptions::rotatePerSecond},
    Number{"rotatePerSecondVariance", &SystemOptions::rotatePerSecondVariance},
};

struct Factor {
    int number; ///< That of OpenGL.
    std::string_view name;
    BlendFactor factor;
};

constexpr std::array FACTORS{
    Factor{0, "ZERO", BlendFactor::ZERO},
    Factor{1, "ONE", BlendFactor::ONE},
    Factor{768, "SOURCE_COLOR", BlendFactor::SOURCE_COLOR},
    Factor{769, "ONE_MINUS_SOURCE_COLOR", BlendFactor::ONE_MINUS_SOURCE_COLOR},
    Factor{770, "SOURCE_ALPHA", BlendFactor::SOURCE_ALPHA},
    Factor{771, "ONE_MINUS_SOURCE_ALPHA", BlendFactor::ONE_MINUS_SOURCE_ALPHA},
    Factor{772, "DESTINATION_ALPHA", BlendFactor::DESTINATION_ALPHA},
    Factor{773, "ONE_MINUS_DESTINATION_ALPHA", BlendFactor::ONE_MINUS_DESTINATION_ALPHA},
    Factor{774, "DESTINATION_COLOR", BlendFactor::DESTINATION_COLOR},
    Factor{775, "ONE_MINUS_DESTINATION_COLOR", BlendFactor::ONE_MINUS_DESTINATION_COLOR},
};

// pugixml gives an empty text for an absent element or attribute, never null, so no check is
// needed on the way. The pointer is good only as long as the document lives.
const char* valueOf(const xml_node& root, const char* element) {
    return root.child(element).attribute("value").value();
}

double numberOf(std::string_view text, double fallback = 0) {
    return std::clamp(parseNumber(text, fallback), -LARGEST, LARGEST);
}

bool flagOf(std::string text) {
    // `std::tolower` is undefined for negative values other than EOF, hence the unsigned char. In
    // the end "TRUE" and "1" count as true, "0" and "-1" do not.
    std::transform(text.begin(), text.end(), text.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return text == "true" || parseInt(text) > 0;
}

// An absent element or coordinate gives 0, whatever the field held before.
void readPair(const xml_node& element, double& x, double& y) {
    x = numberOf(element.attribute("x").value());
    y = numberOf(element.attribute("y").value());
}

// Unlike in `readPair`, an absent share keeps the value that the field came with: 0 for the
// variances.
void readColor(const xml_node& element, ColorArgb& color) {
    const auto read = [&](const char* name, float& share) {
        share = float(numberOf(element.attribute(name).value(), share));
    };
    read("red", color.red);
    read("green", color.green);
    read("blue", color.blue);
    read("alpha", color.alpha);
}

BlendFactor factorOf(std::string_view text) {
    const auto named = std::find_if(FACTORS.begin(), FACTORS.end(), [&](const auto& f) { return f.name == text; });
    if (named != FACTORS.end())
        return named->factor;
    // Names have to match letter for letter; the rest is taken as a number. 770 gives the same
    // factor as "SOURCE_ALPHA", while 5 is in no row and throws.
    const int number = parseInt(text);
    const auto known = std::find_if(FACTORS.begin(), FACTORS.end(), [&](const auto& f) { return f.number == number; });
    if (known == FACTORS.end())
        throw platform::Error("unsupported blending function: " + std::to_string(number));
    return known->factor;
}

/// Those of the atlas through which particles pass, in its order.
void readFrames(
    const xml_node& animation, const TexturePtr& texture, std::string_view atlasXml, SystemOptions& options) {
    // Stays the answer when there is no atlas or it lists no pictures: the whole texture as the
    // only frame.
    options.frames = {texture};
    pugi::xml_document description;
    if (atlasXml.empty())
        return;
    if (!description.load_buffer(atlasXml.data(), atlasXml.size()))
        throw platform::Error("The description of the particles' pictures is no XML");
    const display::TextureAtlas atlas(texture, atlasXml);
    std::vector<std::string> names;
    for (const auto picture : description.first_child().children("SubTexture"))
        names.emplace_back(picture.attribute("name").value());
    if (names.empty())
        return;

    const int last = int(names.size()) - 1;
    const auto indexOf = [&](const char* element, int fallback) {
        const std::string text = valueOf(animation, element);
        const auto named = std::find_if(
            names.begin(), names.end(), [&](const auto& name) { return name == text || name == text + ".png"; });
        // A name wins over a number, with or without its ending. Of 3 pictures, 7 becomes 2, the
        // last; a negative number becomes the fallback.
        const int index = named != names.end() ? int(named - names.begin()) : parseInt(text, fallback);
        return index < 0 ? fallback : std::min(index, last);
    };
    const int firstFrame = indexOf("firstFrame", 0);
    int lastFrame = std::max(firstFrame, indexOf("lastFrame", last));
    // When present, this element takes precedence over `lastFrame`. The clamp keeps the result
    // between the first frame and the last picture.
    if (const auto count = animation.child("numberOfAnimatedFrames"))
        lastFrame = std::clamp(parseInt(count.attribute("value").value()), 0, last - firstFrame) + firstFrame;
    options.isAnimated = flagOf(valueOf(animation, "isAnimated")) && lastFrame > firstFrame;
    options.randomStartFrames = flagOf(valueOf(animation, "randomStartFrames")) && lastFrame > firstFrame;
    // At least 1, as `render` subtracts 1 from loops times frames and must not get below 0.
    options.loops = std::clamp(parseInt(valueOf(animation, "loops"), 1), 1, MOST_LOOPS);
    options.frames.clear();
    // Runs at least once, as `firstFrame` is at most `last`. `render` takes a modulo by the number
    // of frames, so there must be one.
    for (int i = firstFrame; i <= (options.isAnimated || options.randomStartFrames ? lastFrame : firstFrame); ++i)
        options.frames.push_back(atlas.region(names[size_t(i)]));
}

} // namespace

SystemOptions SystemOptions::read(std::string_view xml, const TexturePtr& texture, std::string_view atlasXml) {
    pugi::xml_document document;
    if (const auto result = document.load_buffer(xml.data(), xml.size()); !result)
        throw platform::Error(std::string("The configuration of particles is no XML: ") + result.description());
    const auto root = document.document_element();

    SystemOptions options;
    // The first spelling wins over the second. Found under neither, a number becomes 0, even where
    // the struct starts with another value, such as 20 for the sizes.
    for (const auto& [element, field, otherElement] : NUMBERS)
        options.*field = numberOf(valueOf(root, element), numberOf(valueOf(root, otherElement)));
    for (const auto& [element, field, otherElement] : ANGLES)
        options.*field = numberOf(valueOf(root, element)) * std::numbers::pi / 180;
    readPair(root.child("sourcePosition"), options.sourceX, options.sourceY);
    readPair(root.child("sourcePositionVariance"), options.sourceVarianceX, options.sourceVarianceY);
    readPair(root.child("gravity"), options.gravityX, options.gravityY);
    // Has to come after the table, which leaves 0 for an absent lifespan.
    options.lifespan = std::max(options.lifespan, SHORTEST_LIFESPAN);
    for (double* share : {&options.spawnTime, &options.fadeInTime, &options.fadeOutTime})
        *share = std::clamp(*share, 0.0, 1.0);

    options.emitterType = parseInt(valueOf(root, "emitterType")) == 1 ? EmitterType::RADIAL : EmitterType::GRAVITY;
    options.maxParticles = std::clamp(parseInt(valueOf(root, "maxParticles")), 0, MOST_PARTICLES);
    // Absent means -1, an emission without end; a 0 in the file ends it before the first birth.
    options.duration = numberOf(valueOf(root, "duration"), -1);
    options.emitAngleAlignedRotation = flagOf(valueOf(root, "emitAngleAlignedRotation"));
    readColor(root.child("startColor"), options.startColor);
    readColor(root.child("startColorVariance"), options.startColorVariance);
    readColor(root.child("finishColor"), options.finishColor);
    readColor(root.child("finishColorVariance"), options.finishColorVariance);
    // Asked for first, so that an absent element keeps the struct's default of true.
    if (root.child("tinted"))
        options.tinted = flagOf(valueOf(root, "tinted"));
    options.blendFuncSource = factorOf(valueOf(root, "blendFuncSource"));
    options.blendFuncDestination = factorOf(valueOf(root, "blendFuncDestination"));
    readFrames(root.child("animation"), texture, atlasXml, options);
    return options;
}

BlendMode SystemOptions::blendMode() const {
    // The colours are multiplied by alpha already, and SOURCE_ALPHA would do it again: white at
    // half alpha arrives as 0.5 and would count as 0.25. Only this copy changes; the fields stay
    // as the file has them.
    BlendMode mode{blendFuncSource, blendFuncDestination};
    // The screen counts as opaque. A picture that is drawn into is not, and would stay empty.
    if (mode.source == BlendFactor::SOURCE_ALPHA || mode.source == BlendFactor::DESTINATION_ALPHA ||
        mode.source == BlendFactor::ONE_MINUS_DESTINATION_ALPHA)
        mode.source = BlendFactor::ONE;
    // A target that counts as opaque has alpha 1, so this factor is 1.
    if (mode.destination == BlendFactor::DESTINATION_ALPHA)
        mode.destination = BlendFactor::ONE;
    if (mode.destination == BlendFactor::ONE_MINUS_DESTINATION_ALPHA)
        mode.destination = BlendFactor::ONE_MINUS_SOURCE_ALPHA;
    // From the file, 770 and 771 come out as ONE and ONE_MINUS_SOURCE_ALPHA, which covers what
    // lies below; 770 and 1 come out as ONE and ONE, which adds light to it.
    return mode;
}

} // namespace particles
