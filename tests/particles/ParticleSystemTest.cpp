#include "display/Image.h"
#include "display/RenderTexture.h"
#include "particles/QuarnParticleSystem.h"
#include "platform/Error.h"
#include "tests/display/DisplayFixture.h"

using namespace particles;
using display::BlendFactor;
using display::Texture;

namespace {

constexpr double FRAME = 1.0 / 60;

display::TexturePtr white() {
    static const auto texture = Texture::fromColor(8, 8, 0xFFFFFFFF);
    return texture;
}

/// White particles that stay where they are born.
SystemOptions still(int count, double lifespan = 1) {
    SystemOptions options;
    options.frames = {white()};
    options.maxParticles = count;
    options.lifespan = lifespan;
    options.speed = 0;
    return options;
}

class ParticleSystemTest : public display::DisplayFixture {
protected:
    ParticleSystemTest() { root = display->createRoot<display::Container>(); }

    std::shared_ptr<QuarnParticleSystem> show(const SystemOptions& options) {
        const auto system = root->add<QuarnParticleSystem>(options);
        system->addEventListener(QuarnParticleSystem::COMPLETE, [this] { ++completions; });
        system->setPosition(100, 50);
        system->start();
        return system;
    }
    static void run(QuarnParticleSystem& system, double seconds, double frame = FRAME) {
        for (; seconds > 0; seconds -= frame)
            system.advanceTime(frame);
    }

    std::shared_ptr<display::Container> root;
    int completions = 0;
};

} // namespace

TEST_F(ParticleSystemTest, keepsItsPlacesTakenAndCompletesWhenTheLastParticleIsGone) {
    const auto system = show(still(20));
    run(*system, 0.5);
    EXPECT_NEAR(system->numParticles(), 10, 1);
    run(*system, 5);
    EXPECT_GE(system->numParticles(), 19);

    system->stop();
    run(*system, 0.5);
    EXPECT_NEAR(system->numParticles(), 10, 1);
    EXPECT_EQ(completions, 0);
    run(*system, 2);
    EXPECT_EQ(completions, 1);

    system->start();
    run(*system, 0.5);
    EXPECT_NEAR(system->numParticles(), 10, 1);
}

TEST_F(ParticleSystemTest, emitsForItsTimeAndNeverMoreThanTheLimit) {
    auto options = still(5000, 10);
    options.duration = 0.5;
    const auto system = show(options);
    run(*system, 1);
    EXPECT_EQ(system->numParticles(), QuarnParticleSystem::CAPACITY_LIMIT);
    run(*system, 10);
    EXPECT_EQ(completions, 1);
}

TEST_F(ParticleSystemTest, flowsEvenlyHoweverLongTheFramesAre) {
    // One birth each 10 pixels of the way, in frames of any length.
    for (const double frame : {0.01, 0.1, 0.35}) {
        auto options = still(10);
        options.speed = 100;
        options.startParticleSize = options.finishParticleSize = 4;
        const auto system = show(options);
        system->setX(0);
        run(*system, 1.4, frame);
        frames(1);
        int gaps = 0;
        const auto picture = display->takePicture();
        for (int x = 1; x < 90; ++x)
            gaps += picture.at(x - 1, 50)[0] > 127 && picture.at(x, 50)[0] < 127;
        EXPECT_NEAR(gaps, 9, 1) << frame;
        system->removeFromParent(true);
    }
}

TEST_F(ParticleSystemTest, livesThatAreOverBeforeTheyAreSeenTakeNoPlace) {
    auto options = still(100, 0.1);
    options.lifespanVariance = 5; // More than the life itself, as half of all designers leave it.
    const auto system = show(options);
    system->advanceTime(10);
    system->stop();
    system->advanceTime(0.0001); // Those without a life would leave now.
    EXPECT_GT(system->numParticles(), 50);
}

TEST_F(ParticleSystemTest, theRateMayFallToNothingAndRiseAgain) {
    const auto system = show(still(10));
    system->options().emissionRate = 0;
    run(*system, 3);
    EXPECT_EQ(system->numParticles(), 0);
    system->options().emissionRate = 10;
    run(*system, 0.55);
    EXPECT_NEAR(system->numParticles(), 5, 1);

    system->options().emissionRate.reset();
    system->options().lifespan = 0; // Bones weaken whatever they like.
    run(*system, 1);
    EXPECT_EQ(system->numParticles(), 0);
}

TEST_F(ParticleSystemTest, alphaCountsOnceWhateverTheFactorsAre) {
    using enum BlendFactor;
    struct Case {
        BlendFactor source;
        BlendFactor destination;
        uint32_t overGrey;
    };
    const std::array cases{
        Case{ONE, ONE_MINUS_SOURCE_ALPHA, 0xA0},
        Case{SOURCE_ALPHA, ONE_MINUS_SOURCE_ALPHA, 0xA0},
        Case{SOURCE_ALPHA, ONE, 0xC0},
        Case{ONE, ONE, 0xC0},
        Case{DESTINATION_ALPHA, ONE_MINUS_SOURCE_ALPHA, 0xA0},
        Case{ONE_MINUS_DESTINATION_ALPHA, DESTINATION_ALPHA, 0xC0},
    };
    root->add<display::Quad>(200, 100, 0x404040);
    for (const auto& [source, destination, overGrey] : cases) {
        auto options = still(1);
        options.startColor.alpha = options.finishColor.alpha = 0.5;
        options.blendFuncSource = source;
        options.blendFuncDestination = destination;
        const auto system = show(options);
        system->advanceTime(FRAME);
        frames(1);
        EXPECT_NEAR(pixel(100, 50) & 0xFF, overGrey, 2) << int(source) << " " << int(destination);

        // Into an empty picture it is drawn all the same.
        display::RenderTexture target(20, 20);
        target.draw(*system, display::Matrix::translation(10, 10));
        const auto image = root->add<display::Image>(target.texture());
        frames(1);
        EXPECT_GT(pixel(10, 10) & 0xFF, 0x80) << int(source) << " " << int(destination);
        image->removeFromParent(true);
        system->removeFromParent(true);
    }
}

TEST_F(ParticleSystemTest, coloursBeyondTheirRangeStayAtItsEnd) {
    auto options = still(1);
    options.startColor = options.finishColor = {3, -2, 0.5, 7};
    const auto system = show(options);
    system->advanceTime(FRAME);
    frames(1);
    EXPECT_EQ(pixel(100, 50), 0xFF0080u);
}

// --- The configuration ---

namespace {

SystemOptions read(const std::string& elements, std::string_view atlas = {}) {
    return SystemOptions::read("<particleEmitterConfig>" + elements + "</particleEmitterConfig>", white(), atlas);
}

} // namespace

TEST(ParticleConfiguration, readsWhatDesignersOfAllKindsWrite) {
    const auto options = read(R"(
        <sourcePosition x="3.5" y="-4"/>
        <maxParticles value="500.00"/>
        <emitterType value="1.00"/>
        <particleLifespan value="2"/>
        <particleLifeSpanVariance value="1.5"/>
        <FinishParticleSizeVariance value="7px"/>
        <angle value="-90"/>
        <startColor red="0.5" alpha="0.25"/>
        <tinted value="FALSE"/>
        <blendFuncSource value="ONE_MINUS_DESTINATION_COLOR"/>
        <blendFuncDestination value="771"/>)");
    EXPECT_EQ(options.sourceX, 3.5);
    EXPECT_EQ(options.sourceY, -4);
    EXPECT_EQ(options.sourceVarianceX, 0);
    EXPECT_EQ(options.maxParticles, 500);
    EXPECT_EQ(options.emitterType, SystemOptions::EmitterType::RADIAL);
    EXPECT_EQ(options.lifespan, 2);
    EXPECT_EQ(options.lifespanVariance, 1.5);
    EXPECT_EQ(options.finishParticleSizeVariance, 7);
    EXPECT_NEAR(options.angle, -1.5708, 1e-4);
    EXPECT_EQ(options.startColor, (ColorArgb{0.5, 1, 1, 0.25}));
    EXPECT_FALSE(options.tinted);
    EXPECT_EQ(options.blendFuncSource, BlendFactor::ONE_MINUS_DESTINATION_COLOR);
    EXPECT_EQ(options.blendFuncDestination, BlendFactor::ONE_MINUS_SOURCE_ALPHA);
    EXPECT_LT(options.duration, 0) << "Without one it has no end.";
    EXPECT_EQ(options.frames, std::vector{white()});
}

TEST(ParticleConfiguration, refusesWhatItCanNotShow) {
    EXPECT_THROW(SystemOptions::read("<particle", white()), platform::Error);
    EXPECT_THROW(read(R"(<blendFuncSource value="776"/>)"), platform::Error);
    EXPECT_THROW(read("", "<TextureAtlas"), platform::Error);
    EXPECT_EQ(read(R"(<maxParticles value="4000000000"/>)").maxParticles, 0);
    EXPECT_EQ(read(R"(<maxParticles value="2000000000"/>)").maxParticles, 10'000);
    EXPECT_GT(read(R"(<particleLifeSpan value="0"/>)").lifespan, 0);
}

TEST(ParticleConfiguration, particlesPassThroughPicturesOfAnAtlas) {
    std::string atlas = "<TextureAtlas>";
    for (int i = 0; i < 8; ++i)
        atlas += "<SubTexture name='flame" + std::to_string(8 - i) + ".png' x='" + std::to_string(i) +
                 "' y='0' width='1' height='8'/>";
    atlas += "</TextureAtlas>";
    const auto firstAndCount = [&](const std::string& animation) {
        const auto frames = read("<animation>" + animation + "</animation>", atlas).frames;
        return std::pair(int(frames.at(0)->region().x), int(frames.size()));
    };
    const std::string isOn = "<isAnimated value='1'/>";
    EXPECT_EQ(firstAndCount(""), std::pair(0, 1));
    EXPECT_EQ(firstAndCount(isOn), std::pair(0, 8));
    EXPECT_EQ(firstAndCount(isOn + "<firstFrame value='2'/><numberOfAnimatedFrames value='3'/>"), std::pair(2, 4));
    EXPECT_EQ(firstAndCount(isOn + "<firstFrame value='flame6'/><lastFrame value='flame5.png'/>"), std::pair(2, 2));
    EXPECT_EQ(firstAndCount(isOn + "<firstFrame value='6'/><lastFrame value='-1'/>"), std::pair(6, 2));
    EXPECT_EQ(firstAndCount(isOn + "<firstFrame value='99'/>"), std::pair(7, 1));
}
