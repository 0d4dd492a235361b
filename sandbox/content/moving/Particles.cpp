/*
 * Turns a line of words into the two files of a particle effect: its settings as XML and its
 * picture. particles() first fills a Configuration with defaults, then lets each word of the form
 * name=course replace some of them, and finally paints the texture through Light. Course reads the
 * numbers for both particles() and longestLife(), so a life means the same in both.
 */
#include "sandbox/content/moving/Particles.h"

#include "sandbox/content/moving/Light.h"

#include <sstream>
#include <stdexcept>

namespace sandbox::content {

namespace {

/// "20~5>4~1": a value and its spread, at birth and at the end.
struct Course {
    double birth = 0;
    double birthSpread = 0;
    double end = 0;
    double endSpread = 0;

    // Without an arrow the end is like the birth, spread included. With one, the end has its own
    // spread, which is 0 if not given: "20~5>4" ends at 4 exactly.
    explicit Course(const std::string& text) {
        const size_t arrow = text.find('>');
        read(text.substr(0, arrow), birth, birthSpread);
        end = birth;
        endSpread = birthSpread;
        if (arrow != std::string::npos)
            read(text.substr(arrow + 1), end, endSpread);
    }

private:
    static void read(const std::string& text, double& value, double& spread) {
        const size_t wave = text.find('~');
        // Reads up to the first character that is not part of the number, so "20~5" gives 20. Text
        // that does not begin with a number throws.
        value = std::stod(text);
        spread = wave == std::string::npos ? 0 : std::stod(text.substr(wave + 1));
    }
};

// The name picks the shape and its size in pixels; an unknown one throws.
Picture particle(const std::string& name, uint32_t colour) {
    if (name == "glow")
        return glow(64, colour);
    if (name == "star")
        return twinkle(64, colour);
    if (name == "ring")
        return ring(128, colour);
    if (name == "mist")
        return mist(128, 128, colour, 7);
    throw std::runtime_error("there is no particle '" + name + "'");
}

/// Elements with a "value", in the order in which they were set; later ones replace earlier ones.
class Configuration {
public:
    void set(const std::string& element, double value) {
        std::ostringstream text;
        text << "value=\"" << value << '"';
        setAttributes(element, text.str());
    }
    void setPair(const std::string& element, double x, double y) {
        std::ostringstream text;
        text << "x=\"" << x << "\" y=\"" << y << '"';
        setAttributes(element, text.str());
    }
    // One value serves red, green and blue: it tints nothing and leaves the colour to the texture.
    void setColour(const std::string& element, double alpha, double white) {
        std::ostringstream text;
        text << "red=\"" << white << "\" green=\"" << white << "\" blue=\"" << white << "\" alpha=\"" << alpha << '"';
        setAttributes(element, text.str());
    }
    std::string text() const {
        std::string all = "<particleEmitterConfig>\n";
        for (const auto& [element, attributes] : _elements)
            all += "  <" + element + " " + attributes + "/>\n";
        return all + "</particleEmitterConfig>\n";
    }

private:
    void setAttributes(const std::string& element, const std::string& attributes) {
        for (auto& [name, old] : _elements)
            if (name == element) {
                // Replaced where it stands, so a setting keeps its place in the file however often
                // it changes.
                old = attributes;
                return;
            }
        _elements.emplace_back(element, attributes);
    }

    std::vector<std::pair<std::string, std::string>> _elements;
};

} // namespace

// Expects the name of the particle at `from`, its colour after it, and then settings up to the
// first empty word.
Files particles(const Words& words, size_t from) {
    constexpr int SOURCE_ALPHA = 770;
    constexpr int ONE = 1;
    constexpr int ONE_MINUS_SOURCE_ALPHA = 771;

    // Defaults for whatever the words leave out. Sizes, rotation and fade times have none here and
    // appear in the file only if a word sets them.
    Configuration file;
    file.setPair("sourcePosition", 0, 0);
    file.setPair("sourcePositionVariance", 0, 0);
    file.set("speed", 0);
    file.set("speedVariance", 0);
    file.set("particleLifeSpan", 1);
    file.set("particleLifespanVariance", 0);
    file.set("angle", 0);
    file.set("angleVariance", 180);
    file.setPair("gravity", 0, 0);
    file.set("radialAcceleration", 0);
    file.set("tangentialAcceleration", 0);
    file.set("radialAccelVariance", 0);
    file.set("tangentialAccelVariance", 0);
    file.setColour("startColor", 1, 1);
    file.setColour("startColorVariance", 0, 0);
    // Particles turn fully transparent by their end, unless "alpha" says otherwise.
    file.setColour("finishColor", 0, 1);
    file.setColour("finishColorVariance", 0, 0);
    file.set("maxParticles", 30);
    file.set("duration", -1);
    file.set("emitterType", 0);
    file.set("blendFuncSource", SOURCE_ALPHA);
    // Adds the particle's light to what is behind it; "covers" changes this to ordinary blending.
    file.set("blendFuncDestination", ONE);

    // Each entry takes from the course only what it needs. For "area" and "fall" the number after
    // the wave is no spread but the y value: "area=40~10" reaches 40 sideways and 10 up and down.
    const std::map<std::string, std::function<void(const Course&)>> meanings{
        {"most", [&](const Course& c) { file.set("maxParticles", c.birth); }},
        {"for", [&](const Course& c) { file.set("duration", c.birth); }},
        {"life",
            [&](const Course& c) {
                file.set("particleLifeSpan", c.birth);
                file.set("particleLifespanVariance", c.birthSpread);
            }},
        {"size",
            [&](const Course& c) {
                file.set("startParticleSize", c.birth);
                file.set("startParticleSizeVariance", c.birthSpread);
                file.set("finishParticleSize", c.end);
                file.set("finishParticleSizeVariance", c.endSpread);
            }},
        {"speed",
            [&](const Course& c) {
                file.set("speed", c.birth);
                file.set("speedVariance", c.birthSpread);
            }},
        {"angle",
            [&](const Course& c) {
                // "angle=90" without a spread also sets the variance to 0, so the default of 180,
                // all directions, is gone.
                file.set("angle", c.birth);
                file.set("angleVariance", c.birthSpread);
            }},
        {"area", [&](const Course& c) { file.setPair("sourcePositionVariance", c.birth, c.birthSpread); }},
        {"fall", [&](const Course& c) { file.setPair("gravity", c.birth, c.birthSpread); }},
        {"away", [&](const Course& c) { file.set("radialAcceleration", c.birth); }},
        {"around", [&](const Course& c) { file.set("tangentialAcceleration", c.birth); }},
        {"turn",
            [&](const Course& c) {
                file.set("rotationStart", c.birth);
                file.set("rotationStartVariance", c.birthSpread);
                file.set("rotationEnd", c.end);
                file.set("rotationEndVariance", c.endSpread);
            }},
        {"fade",
            [&](const Course& c) {
                // The wave separates two times here: "fade=0.1~0.4" fades in for 0.1 and out for
                // 0.4.
                file.set("fadeInTime", c.birth);
                file.set("fadeOutTime", c.birthSpread);
            }},
        {"alpha", [&](const Course& c) {
             // "alpha=0.8" alone holds to the end, as a course without an arrow ends as it began;
             // "alpha=0.8>0" fades out.
             file.setColour("startColor", c.birth, 1);
             file.setColour("finishColor", c.end, 1);
         }}};
    // Words apply from left to right, so of two with the same name the later one counts.
    for (size_t i = from + 2; !words.text(i, "").empty(); ++i) {
        const std::string& word = words.text(i);
        // The one word without a value, so it must be caught before the check for '='.
        if (word == "covers") {
            file.set("blendFuncDestination", ONE_MINUS_SOURCE_ALPHA);
            continue;
        }
        // Without '=' the whole word is looked up, and the test below rejects it even if the name
        // is known. A misspelt word thus stops the export instead of being ignored.
        const size_t sign = word.find('=');
        const auto meaning = meanings.find(word.substr(0, sign));
        if (sign == std::string::npos || meaning == meanings.end())
            throw std::runtime_error("particles have no '" + word + "'");
        meaning->second(Course(word.substr(sign + 1)));
    }
    return {{"particle.pex", file.text()}, {"texture.png", particle(words.text(from), words.colour(from + 1)).png()}};
}

// The longest time that one particle can last: "life=2~0.5" gives 2.5. The 1 it starts from
// matches the default life span in particles(), and the two must change together.
double longestLife(const Words& words) {
    double longest = 1;
    for (size_t i = 0; !words.text(i, "").empty(); ++i)
        if (words.text(i).starts_with("life=")) {
            const Course life(words.text(i).substr(5));
            // Assigned, not compared: the last "life" counts, as it does in particles().
            longest = life.birth + life.birthSpread;
        }
    return longest;
}

} // namespace sandbox::content
